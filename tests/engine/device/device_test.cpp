#include "engine/device/device.h"

#include <sys/stat.h>

#include <fstream>

#include "engine/storage/save_store.h"
#include "engine/temporary_folder.h"
#include "engine/world_test.h"

using DeviceTest = WorldTest;

TEST_F(DeviceTest, OpensWebPagesOnlyAndWithoutAShell) {
  TemporaryFolder folder;
  std::string opened = folder / "opened";
  std::ofstream(folder / "xdg-open") << "#!/bin/sh\nprintf %s \"$1\" > " << opened << ".new\nmv " << opened << ".new "
                                     << opened << "\n";
  chmod((folder / "xdg-open").c_str(), 0700);
  std::string path = getenv("PATH");
  setenv("PATH", (folder.Path() + ":" + path).c_str(), 1);
  std::string mark = folder / "broken_out";
  const std::vector<std::string> others = {
      "", "--help", "file:///etc/passwd", "javascript:alert(1)", "http://a b", "https://x\n; touch " + mark};
  for (const std::string& bad : others) EXPECT_FALSE(Device::OpenWebPage(bad)) << bad;
  std::string good = "https://example.org/?a=$(touch${IFS}" + mark + ")&b=';x;'";
  EXPECT_TRUE(Device::OpenWebPage(good));
  for (int i = 0; i < 2000 && !std::filesystem::exists(opened); i++) usleep(1000);
  EXPECT_EQ(Storage::ReadFile(opened), good);
  EXPECT_FALSE(std::filesystem::exists(mark));
  setenv("PATH", path.c_str(), 1);
}

TEST_F(DeviceTest, KnowsItselfAndKeepsTheClipboard) {
  EXPECT_EQ(Device::Id().size(), 32u);
  EXPECT_EQ(Device::Id(), Device::Id());
  EXPECT_GT(Device::UsedMemory(), 1 << 20);
  Device::SetClipboard("ข้าว");
  EXPECT_EQ(Device::Clipboard(), "ข้าว");
}
