#include "characters/looks/character_emotion_manager.h"

#include "core/ext/effects.h"

DESCRIBE(CharacterEmotion, Component) { FIELDS(EmotionTextures, Renderer) }
DESCRIBE(CharacterEmotionManager, Component) { FIELDS(EmotionsObject) }

void CharacterEmotionManager::AddEmotion(Ref<Object> parent, Vec3 offset, int index, float duration) {
  Ref<Object> made = SpawnEffect(EmotionsObject, offset, duration);
  Ref<CharacterEmotion> emotion = made ? made->Get<CharacterEmotion>() : nullptr;
  if (!emotion) return;
  emotion->Owner = parent;
  emotion->Offset = offset;
  emotion->Index = index;
}

void CharacterEmotion::frame() {
  if (Ref<Object> parent = object().Parent())
    object().SetScale({parent->Scale().x < 0 ? -1.0f : 1.0f, object().Scale().y, object().Scale().z});
  if (!Renderer) return;
  bool known =
      Index >= 0 && static_cast<size_t>(Index) < EmotionTextures.size() && EmotionTextures[static_cast<size_t>(Index)];
  if (known) {
    Renderer->Image = EmotionTextures[static_cast<size_t>(Index)];
  } else {
    Log::Info("<color=red>No Emotion textures</color>");
    object().Destroy();
  }
}

void CharacterEmotion::lateFrame() {
  if (Owner) object().SetPosition(Owner->Position() + Offset);
}
