#include <gtest/gtest.h>

#include "engine/base/log.h"

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  Log::SetTerminal(false);
  return RUN_ALL_TESTS();
}
