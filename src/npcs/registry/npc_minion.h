#pragma once
#include <string>

#include "engine/objects/component.h"

class CharacterSystem;
class ConsumePack;

// On one whom the player can take along. Dialogs, option menus and the follower panel call these by name.
class NPCMinion : public Component {
 public:
  Ref<CharacterSystem> character;
  bool IsProp = false;

  std::string Path() const;
  std::string UID() const;

  void SetFollow(Ref<Object> player);
  void SetFollow();
  void FollowMe() { SetFollow(); }
  void Release();  // it stays in this scene
  void OnSetLeader(bool hasleader);

  void ReceiveItemPack(ConsumePack& pack);  // what it picks is for the player

  void NPCRelationUp();
  void RelationUp();
  void NPCLove();
  void NPCBuba();

  void created() override;

 private:
  void follow(const Ref<Object>& player);
  void befriend(const char* logLine);
};
