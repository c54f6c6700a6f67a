#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/storage/save_store.h"
#include "engine/temporary_folder.h"
#include "engine/text/line_breaks.h"

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  Log::SetTerminal(false);
  TemporaryFolder saves;  // tests never touch a player's own
  Storage::SetFolder(saves.Path());
  // Read now: the game's own settings and words hold, whatever data a test brings.
  Storage::Setting("");
  FindLineBreaks({});
  return RUN_ALL_TESTS();
}
