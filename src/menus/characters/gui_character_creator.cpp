#include "menus/characters/gui_character_creator.h"

#include <algorithm>

#include "characters/looks/player_appearance.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "hud/panels/gui_pop_up.h"
#include "items/inventory/character_inventory.h"
#include "menus/characters/gui_character_start.h"
#include "menus/gui_mainmenu.h"
#include "persistence/game/character_manager.h"

RECORD(ChatText) { FIELDS(Text, TextENG) }
DESCRIBE(CharboxCreatorWarn, Component) { FIELDS(ChatTexts, ChatText, ChatBox, FontSize, BG) }
DESCRIBE(GUICharacterCreator, Component) {
  FIELDS(Preview, Name, STRTest, AGIText, INTText, PointText, Mainmenu, Tutorial, EnabledImg, AdvancedIcon,
         AdvancedSelector, WarnerChat, CharacterInfoTab, CharacterStarter, SoundCreate)
  FIELDS(IconJob, IconJobClass, WinBrutalObject, WinBrutalObjectFinal, WinAdvancedObject, WinAdvancedObjectFinal)
  METHODS(ChangeFace, ChangeEye, ChangeHair, UpSTR, UpAGI, UpINT, SelectedGameMode, ChooseAdvanced, ResetAllCharacter,
          Create)
}

void GUICharacterCreator::created() {
  Ref<GUIMainmenu> menu = object().GetUpward<GUIMainmenu>();
  if (!menu) return;
  if (!Mainmenu) Mainmenu = menu->object();
  if (!CharacterStarter) CharacterStarter = menu->CreateStarter;
}

void GUICharacterCreator::enabled() {
  if (Preview) Preview->object().Show();
  ResetAllCharacter();
}

void GUICharacterCreator::ResetAllCharacter() {
  if (IconJob) IconJob->Image = {};
  Show(IconJobClass, false);
  if (Preview) {
    Preview->Face = Preview->Eye = Preview->Hair = 0;
    redraw();
    if (Ref<CharacterInventory> inventory = Preview->Get<CharacterInventory>()) inventory->Clear();
  }
  if (Name) Name->Set(suggestedName());
  for (const Ref<Object>& flag : {WinBrutalObject, WinBrutalObjectFinal, WinAdvancedObject, WinAdvancedObjectFinal})
    Show(flag, false);
  Quorvel.GameMode = 1;
  SelectedGameMode(false);  // back to the easy life
}

void GUICharacterCreator::frame() {
  const bool forGood = Quorvel.GameMode > 0;
  Show(AdvancedIcon, Quorvel.GameMode > 1);
  Show(AdvancedSelector, forGood);
  Show(EnabledImg, forGood);
  buttonDelay = std::max(0.0f, buttonDelay - Clock::FrameTime());
  Ref<CharacterManager> manager = Quorvel.character;
  if (!manager) return;
  SetText(STRTest, Str(manager->STR + manager->StartSTR));
  SetText(AGIText, Str(manager->AGI + manager->StartAGI));
  SetText(INTText, Str(manager->INT + manager->StartINT));
  SetText(PointText, Str(manager->StartPoint));
}

// Every point is spent, and there is a name.
bool GUICharacterCreator::isReady() const {
  return Quorvel.character && Quorvel.character->StartPoint <= 0 && Name && !Name->Text.empty();
}

// --- the name

std::string GUICharacterCreator::suggestedName() { return Tr("Rozevozu", "แตงไทย"); }

// --- the look

void GUICharacterCreator::redraw() {
  if (Preview) Preview->ApplyAppear(false);
}

void GUICharacterCreator::step(int& index, int plus, size_t count) {
  index += plus;
  if (index >= static_cast<int>(count)) index = 0;
  if (index < 0) index = std::max(0, static_cast<int>(count) - 1);
  redraw();
  Quorvel.PlayButtonSound();
}

void GUICharacterCreator::ChangeFace(int plus) {
  if (Preview && Quorvel.character) step(Preview->Face, plus, Quorvel.character->Faces.size());
}
void GUICharacterCreator::ChangeEye(int plus) {
  if (Preview && Quorvel.character) step(Preview->Eye, plus, Quorvel.character->Eyes.size());
}
// The last six styles must be earned or bought.
void GUICharacterCreator::ChangeHair(int plus) {
  constexpr size_t kBought = 6;
  if (!Preview || !Quorvel.character) return;
  const size_t all = Quorvel.character->Hairs.size();
  step(Preview->Hair, plus, all > kBought ? all - kBought : all);
}

// --- the first strengths

void GUICharacterCreator::spend(int32_t& stat, int plus) {
  int32_t& left = Quorvel.character->StartPoint;
  const bool canMove = plus > 0 ? left > 0 : plus < 0 && stat > 0;
  if (!canMove) return;
  left -= plus;
  stat += plus;
  if (buttonDelay > 0) return;  // a held button clicks, it doesn't rattle
  Quorvel.PlayButtonSound();
  buttonDelay = 0.2f;
}

void GUICharacterCreator::UpSTR(int plus) {
  if (Quorvel.character) spend(Quorvel.character->STR, plus);
}
void GUICharacterCreator::UpAGI(int plus) {
  if (Quorvel.character) spend(Quorvel.character->AGI, plus);
}
void GUICharacterCreator::UpINT(int plus) {
  if (Quorvel.character) spend(Quorvel.character->INT, plus);
}

// --- how hard it shall be

void GUICharacterCreator::SelectedGameMode(bool sfx) {
  if (sfx) Quorvel.PlayButtonSound();
  const bool isOneLife = Quorvel.GameMode == 0;
  Quorvel.GameMode = isOneLife ? 1 : 0;
  if (isOneLife) warn();
  if (const Ref<PlayerAppearance> figure = Find::First<PlayerAppearance>()) figure->BrutalOn(isOneLife);
}

void GUICharacterCreator::warn() {
  if (!Quorvel.gameData) return;
  Ref<GUIPopUp>& dialog = Quorvel.gameData->PopUpDialog;
  if (!dialog)
    if (const Ref<Object> named = Find::NamedWithHidden("PermaconfirmPopUp")) dialog = named->Get<GUIPopUp>();
  if (!dialog) return;
  if (Name) Name->Deselect();  // what is typed now isn't meant for it
  dialog->JustShow(Tr("Are you sure? this mode will be very difficult", "ศัตรูจะเลือดเยอะขึ้นและพลังโจมตีมากขึ้น คุณแน่ใจแล้วนะ?"));
}

void GUICharacterCreator::ChooseAdvanced() {
  Quorvel.PlayButtonSound();
  Quorvel.GameMode = Quorvel.GameMode > 1 ? 1 : 3;
  if (Quorvel.GameMode == 3 && WarnerChat) WarnerChat->Warning();
}

// --- done

void GUICharacterCreator::Create() {
  if (!isReady()) {
    Show(Tutorial);
    Quorvel.PlayErrorSound();
    return;
  }
  if (Ref<SceneLoader> loader = Quorvel.sceneLoader) {
    loader->PreviousScene = loader->HomeScene;
    loader->SceneKey.clear();
  }
  Quorvel.IsNewPlayer = true;
  if (CharacterStarter) {
    CharacterStarter->Created = true;
    CharacterStarter->SetBackHome(true);
    CharacterStarter->ResetTimeColor();
  }
  Show(CharacterInfoTab, false);
  Quorvel.Play2DSound(SoundCreate);
  if (Quorvel.character->Create(Preview, Texts::AsTyped(Name->Text), Quorvel.GameMode) && Mainmenu)
    Mainmenu->Send("OpenPage", "Start");
  for (const Ref<Object>& button : Find::Tagged("ButtonCreate")) button->Hide();
  if (CharacterStarter) CharacterStarter->MustShowNewIndex();
  Quorvel.GenerateNewSaveID();
}

// --- the bubble

void CharboxCreatorWarn::enabled() { index = Chance::Whole(0, static_cast<int>(ChatTexts.size())); }

void CharboxCreatorWarn::Warning() {
  if (ChatTexts.empty()) return;
  index = std::clamp(index, 0, static_cast<int>(ChatTexts.size()) - 1);
  const ::ChatText& chosen = ChatTexts[static_cast<size_t>(index)];
  const std::string text = Tr(chosen.TextENG, chosen.Text);
  SetText(ChatText, text);
  const float letters = static_cast<float>(Texts::Length(text));
  if (BG) BG->SetWidth(FontSize * letters);
  timeTmp = letters / 3;
  index = (index + 1) % static_cast<int>(ChatTexts.size());
}

void CharboxCreatorWarn::frame() {
  timeTmp -= Clock::FrameTime();
  Show(ChatBox, timeTmp > 0);
}
