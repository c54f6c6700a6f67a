#pragma once

// How an opener leaves the screen: which of the large panels are shown (all others are hidden), what remains of the
// controls, and what is remembered as the player's last action.
struct Arrangement {
  enum Panel { kBag = 1, kOthers = 2, kStatus = 4, kWorn = 8, kRecipes = 16, kTalk = 32 };
  enum class Controls { WithoutTop, OnlyTheMain, None };
  enum class View { Stays, OnTheThing };

  const char* Action;  // none: the last action stays as it is
  int Shown;
  Controls Left = Controls::WithoutTop;
  View Camera = View::Stays;
};
