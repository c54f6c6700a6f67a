#include "npcs/registry/npc_places.h"

#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "engine/data/scenes.h"
#include "engine/drawing/shapes.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(NPCCounter, Component) { FIELDS(NumberText) }
DESCRIBE(NPCHitDestroy, Component) {}
DESCRIBE(KeepAloneNPC, Component) { FIELDS(NPCKey) }

void NPCCounter::frame() {
  if (!NumberText) NumberText = Get<WorldText>();
  const Ref<LevelConfig> config = Quorvel.SceneConfig;
  if (!NumberText || !config || !Quorvel.npcManger || !Quorvel.sceneLoader) return;
  const int count = Quorvel.npcManger->CountStaying(Scenes::Current(), Quorvel.sceneLoader->SceneKey);
  NumberText->Text = config->IsFarm ? Str(count, "/", config->MinionDropLimited) : "";
}

void NPCHitDestroy::touchBegan(const Touch& touch) {
  const Ref<NPCCharacter> npc = touch.OtherObject ? touch.OtherObject->Get<NPCCharacter>() : nullptr;
  if (!npc || npc->IsPlayerTeam || npc->IsPet || npc->Record() || npc->object().GetBelow<InteractiveTrigger>()) return;
  npc->object().Destroy();
}

void KeepAloneNPC::frame() {
  Ref<NPCCharacter> former;
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
    if (npc->NPCKey != NPCKey || npc->object().IsDoomed()) continue;
    if (former) former->object().Destroy();
    former = npc;
  }
}
