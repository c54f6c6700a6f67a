#include "npcs/screens/npc_details.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/ui/controls.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"
#include "items/definitions/item_data.h"
#include "items/trade/npc_like_item_list.h"
#include "npcs/character/brides.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/relationships/relationship_manager.h"

DESCRIBE(GUINPCdetail, Component) {
  FIELDS(Icon, Name, Condition, HP, Hungry, Production, Product)
  METHODS(Close)
}
DESCRIBE(NPCDetails, Component) { FIELDS(Img, Name, Where, Heart) }
DESCRIBE(NPCFollowerDetail, Component) {
  FIELDS(Instance, Canvas, Nobody)
  METHODS(LoadInstance, Close)
}
DESCRIBE(RenamePanel, Component) {
  FIELDS(InputName)
  METHODS(Ok, Cancel, closeAll)
}

// --- a closer look

namespace {
std::string closeness(const std::string& key) {
  const RelationPreset* level = Quorvel.relationshipManager ? Quorvel.relationshipManager->GetPreset(key) : nullptr;
  return level ? Tr("To you: " + level->NameENG, "กับเรา: " + level->Name) : "";
}

std::string likes(const NPCCharacter& npc) {
  constexpr size_t kMost = 3;
  std::vector<std::string> names;
  if (const Ref<NPCLikeItemList> list = npc.Get<NPCLikeItemList>())
    for (const LikedItem& liked : list->ItemsLiked)
      if (liked.Item && names.size() < kMost) names.push_back(liked.Item->NameNow());
  return names.empty() ? "" : Tr("Likes: ", "ชอบ: ") + Texts::Join(names, ", ");
}

std::string hoursAndPlaces(const NPCCharacter& npc) {
  if (npc.Record()) return "";  // lives with the player
  std::vector<std::string> places;
  for (const NPCOnTime& row : Quorvel.npcManger->NpcOnTime)
    if (row.Key == npc.NPCKey) places.push_back(Str(Quorvel.GetLevelName(row.Scene), " ", row.Hours()));
  return places.empty() ? "" : Tr("Found at: ", "เจอได้ที่: ") + Texts::Join(places, ", ");
}

std::string worthKnowing(const NPCCharacter& npc) {
  std::vector<std::string> lines{closeness(npc.NPCKey), likes(npc), hoursAndPlaces(npc)};
  std::erase(lines, "");
  return Texts::Join(lines, "\n");
}
}  // namespace

void GUINPCdetail::SetDetail(Ref<Object> obj) {
  npc = obj ? obj->Get<NPCCharacter>() : nullptr;
  pet = npc && npc->IsPet ? npc : nullptr;
  frame();
}

void GUINPCdetail::frame() {
  character = npc ? npc : pet;
  if (!character) return;
  if (HP) HP->SetBar(character->HealthPoint, character->HealthPointMax);
  SetText(Name, IsEnglish() ? character->NameENG : character->Name);
  if (Icon) Icon->Shown = character->Icon;
  if (pet && Production) Production->ValueMax = 100;
  SetText(Condition, condition());
}

std::string GUINPCdetail::condition() const {
  const NPCFollower* record = npc ? npc->Record() : nullptr;
  if (!record || record->FoodTag.empty()) return npc && Quorvel.npcManger ? worthKnowing(*npc) : "";
  std::string feeds;
  for (const std::string& key : record->FoodTag)
    if (const Ref<ItemData> feed = Quorvel.GetItemByKey(key))
      feeds += Str(feeds.empty() ? "" : Tr(" or ", " หรือ"), Tr(feed->NameENG, feed->Name));
  const std::string state = record->IsSicked > 0 ? Tr("Sick, and wants medicine", "ไม่สบาย ต้องกินยา")
                            : record->IsHungry ? Tr("Hungry", "หิวแล้ว")
                                               : Tr("Well and fed", "สบายดี อิ่มท้อง");
  return Str(state, "\n", Tr("Eats ", "กิน"), feeds);
}

// --- companions

void NPCDetails::EnableNPC(const NPCFollower& fnpc) {
  NPCKey = fnpc.NPCKey;
  if (RelationShip* record =
          Quorvel.relationshipManager ? Quorvel.relationshipManager->GetRelationship(NPCKey) : nullptr) {
    // The maximum of a new acquaintance is still 0, which must not cost the level.
    if (record->LevelMax > 0) record->Level = std::min(record->Level, record->LevelMax);
    if (Heart) Heart->SetBar(static_cast<float>(record->Level), 10);
  }
  if (Ref<NPCCharacter> person = NPCManager::FindNPCObjectResourceByKey(NPCKey)) {
    if (Img) Img->Shown = person->Icon;
    SetText(Name, Tr(person->NameENG, person->Name));
  }
  SetText(Where, Quorvel.GetLevelName(fnpc.SceneStay));
}

void NPCFollowerDetail::LoadInstance() {
  if (!Canvas || !Instance || !Quorvel.npcManger) return;
  clearCanvas();
  int row = 0;
  for (const NPCFollower& follower : Quorvel.npcManger->FollowerList)
    if (Bride::Of(follower.NPCKey) || follower.NPCKey == "BEAR") addNPC(follower, row++);
  Show(Nobody, row == 0);
}

void NPCFollowerDetail::clearCanvas() { Rows::Clear(Canvas); }

void NPCFollowerDetail::addNPC(const NPCFollower& follower, int i) {
  const Ref<NPCDetails> card = Rows::Add(Canvas, Instance);
  if (!card) return;
  card->EnableNPC(follower);
  const Ref<UiRect> rect = card->object().Need<UiRect>();
  rect->At = {0, -(rect->Height() + 2) * static_cast<float>(i)};
}

void NPCFollowerDetail::Close() {
  object().Hide();
  Quorvel.PlayButtonSound(false, "Close");
}

// --- a pet's name

void PlayerHUD::SetRenamePet(Ref<NPCCharacter> pet) {
  if (SetNamePanel) SetNamePanel->SetStartup(pet);
}

void RenamePanel::SetStartup(Ref<NPCCharacter> npc) {
  My = npc;
  object().Show();
  if (My && InputName) InputName->Set(Tr(My->NameENG, My->Name));
}

void RenamePanel::Ok() {
  Quorvel.PlayButtonSound();
  if (My && InputName) {
    My->Name = My->NameENG = Texts::AsTyped(InputName->Text);
    if (NPCFollower* record = My->Record()) record->Name = My->Name;
    if (Ref<SaveNPCName> keeper = My->Get<SaveNPCName>()) keeper->Save();
  } else {
    Log::Info("<color=red>Null</color> NPC");
  }
  if (My) Notice("Changed Name!", "เปลี่ยนชื่อแล้ว", My->Icon, "rename", 3, false);
  Quorvel.PlayPaperSound(true);
  closeAll();
}

void RenamePanel::Cancel() {
  Quorvel.PlayButtonSound();
  closeAll();
}

void RenamePanel::closeAll() {
  object().Hide();
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
}
