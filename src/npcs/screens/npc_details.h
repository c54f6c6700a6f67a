#pragma once
#include <string>

#include "engine/objects/component.h"

class CharacterSystem;
class Image;
class Label;
class NPCCharacter;
class TextField;
class ValueBar;
struct NPCFollower;

// Name, picture and health of one at whom the player takes a closer look.
class GUINPCdetail : public Component {
 public:
  Ref<Image> Icon, Product;
  Ref<Label> Name, Condition;  // the second: how an animal is, or what is worth knowing of a person
  Ref<ValueBar> HP, Hungry, Production;
  Ref<NPCCharacter> pet, npc;
  Ref<CharacterSystem> character;

  void SetDetail(Ref<Object> obj);
  void Close() { object().Hide(); }

  void frame() override;

 private:
  std::string condition() const;
};

// The card of one companion: who, where, and how close.
class NPCDetails : public Component {
 public:
  Ref<Image> Img;
  Ref<Label> Name, Where;
  Ref<ValueBar> Heart;
  std::string NPCKey;

  void EnableNPC(const NPCFollower& fnpc);
};

// The cards of the companions who live with the player.
class NPCFollowerDetail : public Component {
 public:
  Ref<NPCDetails> Instance;
  Ref<Object> Canvas;
  Ref<Object> Nobody;  // shown in place of an empty list

  void LoadInstance();
  void clearCanvas();
  void addNPC(const NPCFollower& follower, int i);
  void Close();

  void enabled() override { LoadInstance(); }
};

// Where the player gives a pet its name.
class RenamePanel : public Component {
 public:
  Ref<TextField> InputName;
  Ref<NPCCharacter> My;

  void SetStartup(Ref<NPCCharacter> npc);
  void Ok();
  void Cancel();
  void closeAll();
};
