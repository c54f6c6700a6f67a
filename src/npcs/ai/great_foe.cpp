#include "npcs/ai/great_foe.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/sound/audio_manager.h"
#include "engine/base/chance.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/panels/spoils_banner.h"
#include "hud/player_hud.h"
#include "hud/widgets/gauges.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

DESCRIBE(GreatFoe, Component) {
  FIELDS(Song, Bar, End, LastWord)
  METHODS(OnDead)
}
DESCRIBE(Triumph, Component) {
  FIELDS(Song, SongTime, SparksTime, SparksAtOnce, LastWordTime, Sparks, Cheers, Banner, BubblePath)
}

bool IsGreatFoeAbout() {
  return Find::First<Triumph>() || Find::First<SpoilsBanner>() ||
         std::ranges::any_of(Find::All<GUIHPTarget>(), [](const Ref<GUIHPTarget>& bar) { return !bar->Follows; });
}

// --- while he stands

bool GreatFoe::fightsPlayer() const {
  constexpr float kNear = 16;
  const Ref<AIController> brain = Get<AIController>();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return brain && player && player->IsAlive && brain->ChoosedEnemy.get() == player.get() &&
         Distance(player->object().Position(), object().Position()) < kNear;
}

void GreatFoe::frame() {
  constexpr float kCalmed = 8;
  const Ref<NPCCharacter> self = Get<NPCCharacter>();
  if (!self || !self->IsAlive || !Quorvel.HUD) return;
  const bool isFight = fightsPlayer();
  if (const Ref<NPCChatbox> mouth = Get<NPCChatbox>(); mouth && mouth->myChatBox)
    mouth->myChatBox->OfGreatFoe = isFight;
  if (!isFight) {
    calm_ += GameFrameTime();
    if (calm_ > kCalmed) stopSong();
    return;
  }
  calm_ = 0;
  if (const Ref<BGMController> music = Quorvel.BGMusic; music && Song >= 0 && music->CurrentIndexSong != Song) {
    songBefore_ = music->CurrentIndexSong;
    music->PlaySong(Song);
  }
  if (bar_ && self->HPBar == bar_) return bar_->SetTimeDuration();
  if (!Bar) return;
  if (self->HPBar) self->HPBar->object().Destroy();  // the small one over his head
  if (const Ref<Object> bar = Object::Copy(Bar, Quorvel.HUD->GreatFoesPlace)) {
    self->HPBar = bar_ = bar->Get<GUIHPTarget>();
    bar_->SetTarget(self);
  }
}

void GreatFoe::stopSong() {
  if (Quorvel.BGMusic && Song >= 0 && songBefore_ >= 0 && Quorvel.BGMusic->CurrentIndexSong == Song)
    Quorvel.BGMusic->PlaySong(songBefore_);
  songBefore_ = -1;
}

void GreatFoe::disabled() { stopSong(); }

void GreatFoe::OnDead() {
  const Ref<NPCCharacter> self = Get<NPCCharacter>();
  const Ref<Object> made = self && self->LastHit ? SpawnEffect(End, object().Position()) : nullptr;
  if (!made) return;
  const Ref<Triumph> triumph = made->Get<Triumph>();
  triumph->LastWord = LastWord;
  triumph->Foe = {self->Name, self->NameENG};
  triumph->Mouth = Vec3(0, std::min(self->SelfFXOffset.y * 0.75f, 2.9f));  // below the buttons at the top
  triumph->Experience = self->EXPGive;
  if (Quorvel.BGMusic) triumph->SongAfter = songBefore_ >= 0 ? songBefore_ : Quorvel.BGMusic->CurrentIndexSong;
  songBefore_ = -1;
}

// --- and when he has fallen

void Triumph::started() {
  Run(celebrating());
  for (int i = 0; i < SparksAtOnce; ++i) throwSparks();
  object().Destroy(SongTime);
}

// First he is heard, then one reads what it has brought. What lies about is counted before it is picked up.
Routine Triumph::celebrating() {
  if (Quorvel.BGMusic) Quorvel.BGMusic->PlaySong(Song);
  co_await Seconds(0.4f);
  const Ref<Object> told = Quorvel.HUD ? Object::Copy(Banner, Quorvel.HUD->GreatFoesPlace) : nullptr;
  if (told) {
    told->Get<SpoilsBanner>()->Tell(Foe.Text, Foe.TextENG, Experience, object().Position());
    told->Hide();
  }
  const Ref<Object> bubble = Templates::Exists(BubblePath) && !LastWord.Text.empty()
                                 ? Object::Copy(Templates::Load(BubblePath), object().Position() + Mouth)
                                 : nullptr;
  if (bubble) {
    const Ref<ChatBox> mouth = bubble->Get<ChatBox>();
    mouth->Owner = object();
    mouth->CanChat = false;
    co_await NextFrame();
    mouth->Say(LastWord);
    mouth->SeeTime = std::max(mouth->SeeTime, LastWordTime);
    co_await Until([&mouth] { return !mouth || !mouth->isVisible; });
  }
  PlayOneOf(Cheers, object().Position());
  Show(told);
}

void Triumph::frame() {
  time_ += GameFrameTime();
  sparkWait_ -= GameFrameTime();
  if (time_ < SparksTime && sparkWait_ <= 0) throwSparks();
}

void Triumph::throwSparks() {
  sparkWait_ = Chance::Real(0.15f, 0.35f);
  const Vec3 aside(Chance::Real(-2.5f, 2.5f), Chance::Real(0.5f, 3.5f));
  SpawnEffect(Chance::Pick(Sparks), object().Position() + aside, 1.2f);
}

void Triumph::disabled() {
  if (Quorvel.BGMusic && Song >= 0 && Quorvel.BGMusic->CurrentIndexSong == Song && SongAfter >= 0)
    Quorvel.BGMusic->PlaySong(SongAfter);
}
