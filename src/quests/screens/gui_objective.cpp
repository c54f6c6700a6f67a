#include "quests/screens/gui_objective.h"

#include <algorithm>

#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/texts.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_bikes.h"
#include "quests/screens/list_parts.h"

DESCRIBE(GUIObjective, Component) {
  FIELDS(Passed, ItemGUI, Label, Number, Icon, Timeoff, IconMoney, IconWait, IconMap, IconJay, IconRocket, IconGift,
         AnyTask, AnyTaskENG, ColorFader, Index)
  METHODS(See, FindMarker, OpenView, ShowDetail)
}

namespace {
const NPC* catalogued(std::string_view key) { return Quorvel.npcManger ? Quorvel.npcManger->GetNPCData(key) : nullptr; }

// One decimal, unless it is a 0.
std::string briefly(double number) {
  std::string text = Numbers::Grouped(std::max(number, 0.0), 1);
  if (text.ends_with(".0")) text.resize(text.size() - 2);
  return text;
}
}  // namespace

void GUIObjective::OpenType(const QuestObjective& questObj, QuestRef quest) {
  if (QuestKey.empty()) return;
  MyQuest = std::move(quest);
  currentObjective = questObj;
  if (QuestBikes::Is(questObj.Item)) Log::Info("Open Type");
  bindItem();
  refresh();
}

void GUIObjective::bindItem() {
  if (!ItemGUI) return;
  const bool isItem = currentObjective->Is(QuestObjectiveType::Item) && currentObjective->Item;
  ItemGUI->SetEnabled(isItem);
  if (isItem) ItemGUI->SetupItem(currentObjective->Item);
}

void GUIObjective::frame() {
  refresh();
  if (const Ref<UiRect> rect = Get<UiRect>(); rect && Index != -1)
    rect->SetLocalPosition({0, -(rect->Height() + 5) * static_cast<float>(Index)});
  if (Timeoff && currentObjective && Quorvel.npcManger)
    Timeoff->Show(Passed && !Passed->IsShown() && !Quorvel.npcManger->IsNPCInTime(OwnerOf(currentObjective->Key)));
}

// --- what it says

void GUIObjective::refresh() {
  if (!currentObjective || !MyQuest || !Quorvel.playerQuest) return;
  const QuestObjective& objective = *currentObjective;
  const ObjectiveProgress progress = Quorvel.playerQuest->ProgressOf(objective, MyQuest->QuestKey);
  const bool isByEvent = !MyQuest->PassedEventKey.empty() && HasHappened(MyQuest->PassedEventKey);
  const bool showsOwnState = !objective.Is(QuestObjectiveType::Follow) && !objective.Is(QuestObjectiveType::All) &&
                             (objective.Item || !objective.Is(QuestObjectiveType::Item));
  const bool isMet = isByEvent || (progress.IsMet && showsOwnState);
  Wording wording = word(progress);
  if (isMet) sendBackToGiver(progress, wording);

  Show(Passed, isMet);
  if (wording.icon) ShowPicture(Icon, wording.icon);
  if (wording.label) SetText(Label, *wording.label);
  if (wording.number) SetText(Number, *wording.number);
  if (Label && Number && std::exchange(arrangedFor_, Label->Text + Number->Text) != arrangedFor_) shareRow();
}

// The label gives way to a short number; a long one gets a line of its own.
void GUIObjective::shareRow() {
  constexpr float kGap = 10, kSmall = 0.78f;
  UiRect &task = *Label->Get<UiRect>(), &count = *Number->Get<UiRect>();
  if (fontSize_ == 0) fontSize_ = Label->FontSize;
  Label->FontSize = Number->FontSize = fontSize_;
  const float room = count.Width(), taken = Number->Text.empty() ? 0 : Number->NeededWidth() + kGap;
  const bool isStacked = taken > room / 3 && Label->NeededWidth() + taken > room;
  if (isStacked) Label->FontSize = Number->FontSize = fontSize_ * kSmall;
  task.At.y = isStacked ? fontSize_ * kSmall / 2 + 1 : 0;
  count.At.y = -task.At.y;
  task.SetOffsetMax({count.OffsetMax().x - (isStacked ? 0 : taken), task.OffsetMax().y});
}

GUIObjective::Wording GUIObjective::word(const ObjectiveProgress& progress) const {
  const QuestObjective& objective = *currentObjective;
  switch (objective.ObjectiveType) {
    case QuestObjectiveType::Item:
      if (!objective.Item) return {{}, "Null", ""};
      return {objective.Item->Icon, objective.Item->NameNow(), counter(progress)};
    case QuestObjectiveType::Kill:
      return aboutPerson("Kill ", "สังหาร ", counter(progress));
    case QuestObjectiveType::Contact:
      return aboutPerson("Contact ", " ติดต่อ ", "");
    case QuestObjectiveType::Complete:
      return aboutPerson("Complete ", " สำเร็จภารกิจ ", "");
    case QuestObjectiveType::Money:
      return {IconMoney, Tr("Get Money ", "เก็บตังให้ได้"), counter(progress, true)};
    case QuestObjectiveType::Reached:
      return {IconMap, Tr("Go to", "ไปเยือน "), Quorvel.GetLevelName(objective.Key)};
    case QuestObjectiveType::Event:
      return aboutEvent();
    case QuestObjectiveType::Relationship:
      return aboutPerson("Relationship with ", "ความสัมพันธ์ ", levelOfFriendship());
    case QuestObjectiveType::Wait:
      return {IconWait, Tr("Wait", "รอ "), SecToDay(progress.Have, true) + " / " + SecToDay(progress.Need, true)};
    case QuestObjectiveType::Jay:
      return {IconJay, Tr("Until next month", "กินเจให้ถึงสิ้นเดือน"), ""};
    default:
      return aboutAnythingElse();
  }
}

GUIObjective::Wording GUIObjective::aboutPerson(std::string_view english, std::string_view thai,
                                                std::optional<std::string> number) const {
  const NPC* npc = catalogued(currentObjective->Key);
  if (!npc) return {{}, aboutAnythingElse().label, number};
  return {npc->Icon, Tr(Str(english, npc->NameENG), Str(thai, npc->Name)), number};
}

GUIObjective::Wording GUIObjective::aboutEvent() const {
  const std::string& flag = currentObjective->Key;
  if (Texts::Contains(flag, "GIFT")) return {IconGift, Tr("Get some gift", "เก็บของขวัญ"), ""};
  if (Texts::Contains(flag, "ROCKET")) return {IconRocket, Tr("Launch Big Rocket", "จุดบั่งไฟ"), ""};
  if (!Texts::Contains(flag, "KRATONG")) return aboutAnythingElse();
  const Ref<ItemData> kratong = Quorvel.GetItemByKey("KRATONG");
  return {kratong ? kratong->Icon : Picture(), Tr("Float Krathong", "พาไปลอยกระทง"), ""};
}

GUIObjective::Wording GUIObjective::aboutAnythingElse() const { return {{}, Tr(AnyTaskENG, AnyTask), ""}; }

std::optional<std::string> GUIObjective::levelOfFriendship() const {
  const RelationPreset* level =
      Quorvel.relationshipManager ? Quorvel.relationshipManager->GetPreset(currentObjective->Key) : nullptr;
  if (!level) return {};
  return Tr(" Level " + level->NameENG, " ในระดับ " + level->Name);
}

void GUIObjective::sendBackToGiver(const ObjectiveProgress& progress, Wording& wording) const {
  const NPC* giver = catalogued(MyQuest->QuestKey);
  if (!giver) return;
  const bool showsKills = currentObjective->Is(QuestObjectiveType::Kill) && progress.IsMet;
  wording.label = (showsKills ? Str("<color=grey>(", progress.Have, ")</color>") : "") +
                  Tr(" Back to " + giver->NameENG, " กลับไปหา " + giver->Name);
  wording.number = "";
}

std::string GUIObjective::counter(const ObjectiveProgress& progress, bool isMoney) const {
  const auto written = [isMoney](int64_t number) { return isMoney ? Numbers::Grouped(number) : Str(number); };
  return Str(getNumberColor(progress.Have, progress.Need), written(progress.Have), "</color>/", written(progress.Need));
}

std::string GUIObjective::getNumberColor(int64_t have, int64_t need) const {
  if (ColorFader.empty()) return "<color=#FFFFFF>";
  const float done = need > 0 ? std::clamp(static_cast<float>(have) / static_cast<float>(need), 0.0f, 1.0f) : 1;
  const float place = done * static_cast<float>(ColorFader.size() - 1);
  const size_t below = static_cast<size_t>(place), above = std::min(below + 1, ColorFader.size() - 1);
  return Str("<color=#", Lerp(ColorFader[below], ColorFader[above], place - static_cast<float>(below)).Hex(), ">");
}

std::string GUIObjective::SecToDay(int64_t sec, bool unit) {
  const double days = static_cast<double>(sec) / static_cast<double>(Quorvel.timer ? Quorvel.timer->SecPerDay : 600);
  if (days > 1) return briefly(Numbers::RoundEven(days)) + (unit ? Tr(" Days", " วัน") : "");
  return briefly(days * 24) + (unit ? Tr(" Hours", " ชั่วโมง") : "");
}

// --- taps

void GUIObjective::See() {
  if (Quorvel.ShowOption || !currentObjective) return;
  Quorvel.PlayButtonSound(false, "See");
  const bool isSaving = currentObjective->Is(QuestObjectiveType::Money) && !IsShown(Passed);
  if (!isSaving && !currentObjective->Is(QuestObjectiveType::Jay)) FindMarker();
}

void GUIObjective::FindMarker() {
  if (!Quorvel.HUD || !currentObjective) return;
  const QuestObjective objective = *currentObjective;
  std::string target = OwnerOf(objective.Key);
  if (objective.Item && (target.empty() || objective.Is(QuestObjectiveType::Item))) target = objective.Item->ItemKey;
  if (IsShown(Passed)) target = OwnerOf(QuestKey);
  Quorvel.HUD->NPCCloseAll();
  Quorvel.HUD->FindMarker(target, objective.ObjectiveType);
}

void GUIObjective::OpenView() {
  if (ItemGUI && ItemGUI->Item)
    ShowDetail();
  else
    See();
}

void GUIObjective::ShowDetail() {
  if (ItemGUI && Quorvel.HUD && Quorvel.HUD->itemDetail) Quorvel.HUD->itemDetail->ShowDetail(ItemGUI);
}
