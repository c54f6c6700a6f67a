#include "engine/net/web.h"

#include "engine/small_server.h"
#include "engine/world_test.h"

using WebTest = WorldTest;

namespace {
// Runs frames until the answer is there.
template <class T>
T await(const Answer<T>& answer) {
  for (int i = 0; i < 5000 && !answer.IsThere(); i++) {
    Frame::Run(false);
    usleep(1000);
  }
  EXPECT_TRUE(answer.IsThere());
  return answer.IsThere() ? answer.Value() : T{};
}

SmallServer::Reply answer(const SmallServer::Request& request) {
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
  EXPECT_FALSE(await(Web::GetPicture(server.Address("/text"))).ok);
  for (const Log::Line& line : Log::Lines()) EXPECT_EQ(line.text.find("hush"), std::string::npos) << line.text;
}

TEST_F(WebTest, NeverHoldsUpAFrameAndGivesUpInTime) {
  SmallServer server(answer);
  Answer<WebAnswer> late = Web::Get(server.Address("/slow"), {}, 0.5f);
  Frame::Run(false);
  EXPECT_FALSE(late.IsThere());
  EXPECT_FALSE(await(late).ok);
}
