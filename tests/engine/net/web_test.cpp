/*
 * Sends real requests to a small local server and checks what comes back through Web. `answer`
 * picks the reply by path and otherwise echoes the request, so a test can compare exactly what was
 * sent. `await` runs frames until a request has ended, because answers arrive while the game goes
 * on.
 */
#include "engine/net/web.h"

#include <SDL_image.h>

#include "engine/small_server.h"
#include "engine/world_test.h"

using WebTest = WorldTest;

namespace {
// Runs frames until the answer is there.
template <class T>
T await(const Answer<T>& answer) {
  // The sleep gives the network real time, since frames alone may pass much faster. The bound of
  // 5000 rounds, at least 5 seconds, ends a test whose answer never comes.
  for (int i = 0; i < 5000 && !answer.IsThere(); i++) {
    Frame::Run(false);
    usleep(1000);
  }
  EXPECT_TRUE(answer.IsThere());
  return answer.IsThere() ? answer.Value() : T{};
}

// Makes a picture file in memory. The position of the stream after saving is the length of the
// file, so it must be read before the stream is closed, and the buffer is cut to it.
std::string drawn(int width, int height, int save(SDL_Surface*, SDL_RWops*)) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24);
  std::string bytes(1 << 20, 0);
  SDL_RWops* file = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  EXPECT_EQ(save(surface, file), 0);
  bytes.resize(static_cast<size_t>(SDL_RWtell(file)));
  SDL_RWclose(file);
  SDL_FreeSurface(surface);
  return bytes;
}
// The 0 keeps the stream open after saving, as `drawn` still asks for its position and closes it
// itself.
int asPng(SDL_Surface* surface, SDL_RWops* file) { return IMG_SavePNG_RW(surface, file, 0); }
int asJpeg(SDL_Surface* surface, SDL_RWops* file) { return IMG_SaveJPG_RW(surface, file, 0, 80); }

SmallServer::Reply answer(const SmallServer::Request& request) {
  if (request.path == "/png") return {200, drawn(30, 20, asPng)};
  if (request.path == "/jpeg") return {200, drawn(30, 20, asJpeg)};
  if (request.path == "/vast") return {200, drawn(5000, 20, asPng)};
  // Compared by its beginning, because one test adds a query with a token.
  if (request.path.starts_with("/missing")) return {404, "no"};
  if (request.path == "/moved") return {302, "", "Location: /there\r\n"};
  if (request.path == "/away") return {302, "", "Location: file:///etc/passwd\r\n"};
  if (request.path == "/round") return {302, "", "Location: /round\r\n"};
  if (request.path == "/huge") return {200, std::string(20 << 20, 'x')};
  if (request.path == "/slow") return {200, "late", "", 3000};
  return {200, request.method + " " + request.path + " " + request.body};
}
}  // namespace

TEST_F(WebTest, EncodesWhatItSends) {
  SmallServer server(answer);
  // The query in the address stays and the fields are joined to it with "&". Each Thai character
  // becomes three escaped UTF-8 bytes, and an empty value still leaves "x=". The blank at the end
  // is the echo's own, before an empty body.
  EXPECT_EQ(await(Web::Get(server.Address("/a?b=1"), {{"name", "ข้าว & co"}, {"x", ""}})).body,
            "GET /a?b=1&name=%E0%B8%82%E0%B9%89%E0%B8%B2%E0%B8%A7%20%26%20co&x= ");
  EXPECT_EQ(await(Web::Post(server.Address("/form"), {{"text", "a+b=c\n"}})).body, "POST /form text=a%2Bb%3Dc%0A");
  EXPECT_EQ(await(Web::Get(server.Address("/moved"))).body, "GET /there ");
}

TEST_F(WebTest, TellsWhatWentWrongAndKeepsSecretsOutOfTheLog) {
  SmallServer server(answer);
  Log::Clear();
  WebAnswer missing = await(Web::Get(server.Address("/missing")));
  EXPECT_FALSE(missing.ok);
  EXPECT_EQ(missing.status, 404);
  std::string withPassword = server.Address("/missing?token=hush");
  withPassword.insert(7, "me:hush@");
  std::vector<std::string> bad = {
      server.Address("/away"), server.Address("/round"), server.Address("/huge"), withPassword, "", "hush",
      "file:///etc/passwd",    "ftp://127.0.0.1/"};
  for (const std::string& url : bad) {
    WebAnswer result = await(Web::Get(url));
    EXPECT_FALSE(result.ok) << url;
    EXPECT_NE(result.error, "") << url;
  }
  // "/text" gets the echo with status 200: the request succeeds, but its body is no picture.
  EXPECT_FALSE(await(Web::GetPicture(server.Address("/text"))).ok);
  // The word was sent in a query, as a password and as a whole address, and no log line since the
  // clearing may hold it.
  for (const Log::Line& line : Log::Lines()) EXPECT_EQ(line.text.find("hush"), std::string::npos) << line.text;
}

TEST_F(WebTest, ReadsPicturesThatAreNotTooLarge) {
  SmallServer server(answer);
  for (const char* path : {"/png", "/jpeg"}) {
    const WebAnswer result = await(Web::GetPicture(server.Address(path)));
    ASSERT_TRUE(result.ok) << path;
    EXPECT_EQ(result.picture.Size(), Vec2(30, 20));
    EXPECT_EQ(result.picture, await(Web::GetPicture(server.Address(path))).picture) << "it takes no more room";
  }
  // A sound PNG that is 5000 wide: it is refused for its size alone.
  EXPECT_FALSE(await(Web::GetPicture(server.Address("/vast"))).ok);
}

TEST_F(WebTest, NeverHoldsUpAFrameAndGivesUpInTime) {
  SmallServer server(answer);
  // The limit of half a second runs out before the server replies, so the answer must come as a
  // failure.
  Answer<WebAnswer> late = Web::Get(server.Address("/slow"), {}, 0.5f);
  Frame::Run(false);
  EXPECT_FALSE(late.IsThere());
  EXPECT_FALSE(await(late).ok);
}
