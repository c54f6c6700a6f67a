/*
 * Puts saves through what can happen to them on a real disk: kills, damage, wrong passwords, full
 * disks, missing permissions and a second running game. Most tests write whole saves with one
 * number in every key, so numberIn() shows which save was read and whether it is complete. Each
 * test of the fixture has its own temporary folder. Tests that move the storage folder change it
 * for the whole process. Where a process must die or live under a limit, a child does the writing
 * and the parent inspects the file afterwards.
 */
#include "engine/storage/save_store.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <limits>
#include <thread>

#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/storage/ciphers.h"
#include "engine/temporary_folder.h"

namespace fs = std::filesystem;
using State = SaveStore::State;

namespace {
constexpr int kKeys = 300;

// A save whose keys all tell the same number: a mixture of two saves shows at once.
void fill(SaveStore& store, int number) {
  for (int i = 0; i < kKeys; i++) store.Set(Str("key", i), number);
}
// The number that all keys tell, or -1.
int numberIn(const SaveStore& store) {
  const auto* first = store.Find("key0");
  for (int i = 0; i < kKeys; i++) {
    const auto* value = store.Find(Str("key", i));
    if (!value || *value != *first) return -1;
  }
  return std::get<int32_t>(*first);
}

class Saves : public testing::Test {
 protected:
  TemporaryFolder folder;
  std::string file = folder / "SaveFile";

  // Each call replaces the save of the call before, which stays behind as the backup. A failed
  // ASSERT ends only this helper, not the test that called it.
  void save(int number) {
    SaveStore store;
    store.Open(file, "secret");
    fill(store, number);
    ASSERT_TRUE(store.Write());
  }
  State open(SaveStore& store) { return store.Open(file, "secret"); }
  size_t filesSetAside() {
    size_t count = 0;
    for (const auto& entry : fs::directory_iterator(folder.Path()))
      count += entry.path().string().find(".damaged") != std::string::npos;
    return count;
  }
};
}  // namespace

TEST_F(Saves, KeepTheKindOfEachValue) {
  // The whole number 1, the real 1.0 and the text "1" must stay apart. Tabs, line breaks and
  // backslashes are there because the text form separates its fields and lines with such
  // characters.
  const std::map<std::string, SaveStore::Value> values = {
      {"whole", 1},  {"real", 1.0f}, {"least", std::numeric_limits<int32_t>::min()}, {"small", 1e-45f},
      {"text", "1"}, {"", ""},       {"tab\tline\nback\\slash\\", "\\n\n\t ข้าว \\"},
  };
  {
    SaveStore store;
    EXPECT_EQ(open(store), State::New);
    for (const auto& [key, value] : values) store.Set(key, value);
  }  // what is changed is written at the latest when the store is gone
  SaveStore store;
  EXPECT_EQ(open(store), State::Good);
  EXPECT_EQ(store.Size(), values.size());
  for (const auto& [key, value] : values) EXPECT_EQ(*store.Find(key), value) << key;
  EXPECT_FALSE(store.IsChanged());
  store.Set("whole", 1);
  EXPECT_FALSE(store.IsChanged()) << "the same value is no change";
  store.Set("whole", 1.0f);
  EXPECT_TRUE(store.IsChanged()) << "another kind is one";
}

TEST_F(Saves, TravelAsTextThatIsTakenWholeOrNotAtAll) {
  SaveStore store, other;
  open(store);
  store.Set("LANGUAGE", "TH");
  fill(store, 5);
  std::string text = store.Export();
  EXPECT_NE(text.find("LANGUAGE"), text.npos);
  other.Set("mine", 1);
  // Nothing at all, a cut end, a line added and a character put in front: each must be refused
  // without touching what the store holds.
  for (std::string bad : {std::string(), text.substr(0, text.size() - 10), text + "ikey\t1\n", "x" + text})
    EXPECT_FALSE(other.Import(bad));
  text.back() = ' ';
  EXPECT_FALSE(other.Import(text));
  EXPECT_TRUE(other.Has("mine"));
  EXPECT_TRUE(other.Import(store.Export()));
  EXPECT_EQ(numberIn(other), 5);
  EXPECT_FALSE(other.Has("mine"));
}

// The frame never waits for the disk; one write is under way at most, and the last change gets there.
TEST_F(Saves, AreWrittenBesideTheFrames) {
  SaveStore store;
  open(store);
  for (int frame = 0; frame < 50; frame++) {
    fill(store, frame);
    store.frameEnd();
  }
  // The loop above runs faster than a disk may write, so the last number can still be waiting.
  // Further frames, for about five seconds at most, let it through.
  for (int i = 0; store.IsChanged() && i < 5000; i++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    store.frameEnd();
  }
  SaveStore again;
  EXPECT_EQ(open(again), State::Good);
  EXPECT_EQ(numberIn(again), 49);
}

TEST_F(Saves, SurviveBeingKilledWhileWriting) {
  save(0);
  int last = 0;
  for (int round = 0; round < 40; round++) {
    int told[2];
    ASSERT_EQ(pipe(told), 0);
    pid_t writer = fork();
    if (writer == 0) {
      SaveStore store;
      open(store);
      // The child writes one save after the other and reports each number through the pipe only
      // once its write has succeeded. It goes on until it is killed.
      for (int number = last + 1;; number++) {
        fill(store, number);
        if (!store.Write() || write(told[1], &number, sizeof number) != sizeof number) _exit(1);
      }
    }
    // The parent must give up its own writing end, or the reading loop below would never see the
    // end of the pipe after the child's death.
    close(told[1]);
    int written = 0, next = 0;
    // Waits for the first report, so that the kill comes while later saves are being written.
    ASSERT_EQ(read(told[0], &written, sizeof written), static_cast<ssize_t>(sizeof written));
    usleep(static_cast<useconds_t>(Chance::Whole(0, 4000)));
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    while (read(told[0], &next, sizeof next) == sizeof next) written = next;
    close(told[0]);

    SaveStore store;
    ASSERT_EQ(open(store), State::Good);
    last = numberIn(store);
    // The kill may fall between a finished write and its report: if 7 was the last number told,
    // the file may hold 7 or 8, but nothing older and no mixture.
    ASSERT_TRUE(last == written || last == written + 1) << last << " instead of " << written;
  }
  EXPECT_EQ(filesSetAside(), 0u);
}

TEST_F(Saves, ThatAreDamagedGiveWayToTheLastGoodCopy) {
  const auto damages = std::map<std::string, void (*)(std::string&)>{
      {"cut short", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }},
      {"emptied", [](std::string& bytes) { bytes.clear(); }},
      {"one bit", [](std::string& bytes) { bytes[bytes.size() / 3] ^= 4; }},
      {"all zeros", [](std::string& bytes) { bytes.assign(bytes.size(), '\0'); }},
  };
  size_t aside = 0;
  for (const auto& [name, damage] : damages) {
    SCOPED_TRACE(name);
    // Two saves are needed: the second is damaged, and the first is then the backup that must come
    // back.
    save(1);
    save(2);
    std::string bytes = *Storage::ReadFile(file);
    damage(bytes);
    // The stream is a temporary and closes at the end of this statement, so the damage is on the
    // disk before the store opens the file.
    std::ofstream(file, std::ios::binary) << bytes;

    SaveStore store;
    EXPECT_EQ(open(store), State::FromBackup);
    EXPECT_EQ(numberIn(store), 1);
    EXPECT_NE(store.Problem(), "");
    // The folder is shared by all rounds, so each one adds one file set aside.
    EXPECT_EQ(filesSetAside(), ++aside);
  }
}

TEST_F(Saves, ThatCantBeReadAtAllAreKept) {
  save(1);
  save(2);
  std::string good = *Storage::ReadFile(file);
  {
    SaveStore store;
    // With the wrong password neither the save nor its backup can be read, so the store starts
    // empty and two files are set aside.
    EXPECT_EQ(store.Open(file, "another password"), State::Damaged);
    EXPECT_EQ(store.Size(), 0u);
    fill(store, 3);
    EXPECT_TRUE(store.Write());
  }
  EXPECT_EQ(filesSetAside(), 2u);
  // The new save has taken the old name, yet the old bytes are still there unchanged.
  EXPECT_EQ(Storage::ReadFile(file + ".damaged"), good);
}

// A limit on the size of files stands for the full disk: both end a write in the middle.
TEST_F(Saves, StayAsTheyWereOnAFullDisk) {
  save(1);
  pid_t writer = fork();
  if (writer == 0) {
    // By default this signal would end the process; ignored, it leaves the write to fail with an
    // error that the store can report.
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit{1000, 1000};
    // Set in the child alone, because a lowered hard limit can't normally be raised again and
    // would hinder the tests that follow.
    setrlimit(RLIMIT_FSIZE, &limit);
    SaveStore store;
    open(store);
    fill(store, 2);
    // A failed write must say so, name a problem and keep the change for another try. The answer
    // travels as an exit code, as expectations failing in the child wouldn't reach the parent.
    bool refused = !store.Write() && !store.Problem().empty() && store.IsChanged();
    _exit(refused ? 0 : 1);
  }
  int outcome = -1;
  waitpid(writer, &outcome, 0);
  EXPECT_EQ(outcome, 0);
  SaveStore store;
  EXPECT_EQ(open(store), State::Good);
  EXPECT_EQ(numberIn(store), 1);
}

// A folder in the way of the temporary file refuses the write, whoever runs the test.
TEST_F(Saves, StayAsTheyWereWithoutPermissionAndGoOnWhenItIsBack) {
  save(1);
  SaveStore store;
  open(store);
  // The folder has something in it, so it can be neither opened for writing nor replaced by a
  // file.
  fs::create_directories(file + ".new/x");
  fill(store, 2);
  EXPECT_FALSE(store.Write());
  EXPECT_NE(store.Problem(), "");
  {
    SaveStore other;
    EXPECT_EQ(open(other), State::Good);
    EXPECT_EQ(numberIn(other), 1);
  }
  fs::remove_all(file + ".new");
  EXPECT_TRUE(store.Write());
  EXPECT_EQ(store.Problem(), "");

  // Root may write in spite of the permissions, so this part would prove nothing there.
  if (geteuid() != 0) {
    fs::permissions(folder.Path(), fs::perms::owner_read | fs::perms::owner_exec);
    fill(store, 3);
    EXPECT_FALSE(store.Write());
    // Needed for the second try, and also for the temporary folder to be cleared away later.
    fs::permissions(folder.Path(), fs::perms::owner_all);
    EXPECT_TRUE(store.Write());
  }
}

TEST_F(Saves, HaveSecretsAndPreferencesThatLast) {
  std::string before = Storage::Folder();
  Storage::SetFolder(folder.Path());
  std::string secret = Storage::OwnSecret("save", 7);
  EXPECT_EQ(secret.size(), 7u);
  Preferences::Set("token", "the player's own token");
  // Another folder has its own secret and preferences; going back to the first brings the old ones
  // back.
  Storage::SetFolder(folder / "other");
  EXPECT_EQ(Preferences::Get("token", "none"), "none");
  EXPECT_NE(Storage::OwnSecret("save", 7), secret);
  Storage::SetFolder(folder.Path());
  EXPECT_EQ(Preferences::Get("token"), "the player's own token");
  // The token must not stand readable in any file of the folder. An entry that gives no content
  // counts as empty.
  for (const auto& entry : fs::directory_iterator(folder.Path()))
    EXPECT_EQ(Storage::ReadFile(entry.path()).value_or("").find("the player's own token"), std::string::npos);
  Storage::SetFolder(before);
}

TEST_F(Saves, OfTheGameThatCameFirstAreNotUndoneByASecondOne) {
  std::string before = Storage::Folder();
  // The test plays the first game by locking the folder. Such a lock belongs to the opened
  // descriptor, so it also shuts out a second one opened in the same process.
  int first = ::open(folder.Path().c_str(), O_RDONLY | O_DIRECTORY);
  ASSERT_EQ(flock(first, LOCK_EX), 0);
  save(1);
  Storage::SetFolder(folder.Path());
  {
    SaveStore second;
    EXPECT_EQ(open(second), State::Good);
    EXPECT_EQ(numberIn(second), 1);
    fill(second, 2);
    EXPECT_FALSE(second.Write());
  }
  // Closing the descriptor releases the lock; the folder is set again only after that, and writing
  // then works.
  close(first);
  Storage::SetFolder(folder.Path());
  SaveStore third;
  open(third);
  EXPECT_EQ(numberIn(third), 1);
  fill(third, 3);
  EXPECT_TRUE(third.Write());
  Storage::SetFolder(before);
}

// Folders stand where the key's files are to be written, as long as the disk is "full".
TEST(OwnSecret, NothingIsSealedWithAKeyThatNeverReachedTheDisk) {
  TemporaryFolder folder;
  Storage::SetFolder(folder / "");
  // Both files of the key are blocked. OwnSecret still returns a key, but a save sealed with it
  // would be unreadable at the next start, so Write must refuse and leave no file.
  for (const char* file : {"late.key.new/full", "late.key.copy.new/full"})
    std::filesystem::create_directories(folder / file);
  const std::string key = Storage::OwnSecret("late", 32);
  SaveStore store;
  store.Open(folder / "save", key);
  store.Set("a", 1);
  EXPECT_FALSE(store.Write());
  EXPECT_FALSE(Storage::ReadFile(folder / "save"));

  // Only one of the two ways is cleared, and that is enough. No other call comes in between, so
  // the write itself brings the key to the disk first.
  std::filesystem::remove_all(folder / "late.key.new");
  EXPECT_TRUE(store.Write());
  EXPECT_TRUE(Storage::ReadFile(folder / "late.key").value_or("").starts_with(key));
}

TEST(LastingStoreDeathTest, AGameWhoseLastWriteFailedEndsWell) {
  const auto failAndEnd = [] {
    static SaveStore& store = SaveStore::Lasting();
    store.Open("/no/such/folder/save", "password");
    store.Set("a", 1);
    // Write returns false here, which makes the exit code 0; a write that succeeded would give 1.
    // std::exit also destroys static objects, so a crash while ending shows up too.
    std::exit(store.Write());
  };
  // This style starts the test program anew for the child instead of going on from a plain fork,
  // which is unreliable once other threads run.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(failAndEnd(), testing::ExitedWithCode(0), "");
}
