#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class ItemData;

// One of the two whom the player can marry, with the event flags that tell how far it has come.
struct Bride {
  const char *Key, *ReadyFlag, *WedFlag, *WaitingId;
  const char* Title;    // what the English proposal calls her
  const char* LogName;  // and the log

  bool IsWed() const;
  static const Bride* Of(std::string_view key);  // none for everybody else
};

inline constexpr std::array<Bride, 2> kBrides{{
    {"JAY", "READYWEDDING", "WEDDED", "jaywedding", "wife", "Jay"},
    {"CHIN", "READYWEDDINGCHIN", "WEDDEDCHIN", "chinwedding", "mate", "Chin"},
}};

// On a bride: keeps the flag that offers the proposal, while the player has a house and holds the ring.
class ReadyWedding : public Component {
 public:
  std::string NPCKey;
  Ref<ItemData> ItemRing;

  void frame() override;
};

// In the house: shows the guests to a pair that comes from its wedding.
class WeddingParty : public Component {
 public:
  std::vector<Ref<Object>> Guests;

  void created() override;
};
