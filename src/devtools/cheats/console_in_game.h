#pragma once
#include <string>

#include "engine/base/log.h"
#include "engine/objects/component.h"

class PlayerCharacter;
class TextField;

// The page of the settings that shows the player's id and takes developers' codes. A code is a prefix followed by the
// setting "codePassword"; without one there are no codes. What is typed is never logged.
class ConsoleInGame : public Component {
 public:
  Ref<TextField> UIDText, InputField;
  Ref<Object> GUISetting;

  void Apply();
  void CopyUID();
  // Hears of its own errors only: those of the game say nothing about a code.
  void HandleLog(const std::string& logString, const std::string& stackTrace, Log::Level type);

  void created() override;
  void enabled() override;

 private:
  bool obey(const std::string& typed, PlayerCharacter& player);  // false: that is no code
  void cheaded() { answer("Cheated!!!", "โกง!!!"); }
  void answer(std::string_view english, std::string_view thai);
  static void drawLoot();

  std::string password;
};
