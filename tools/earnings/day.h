#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What a game day of one activity has brought and cost, and how the fights in it went.
struct Takings {
  std::string Activity;
  int32_t Level = 0;
  double Minutes = 0;  // of play in a game day
  double Earned = 0;   // what the shops pay for all that the day has added to the bag
  double Spent = 0;    // what they ask for all that it has used up
  double Experience = 0;
  int32_t Foes = 0, Falls = 0, Swings = 0, Wounds = 0;
  double FightSeconds = 0, BarsLost = 0;
  std::vector<std::string> Goods;  // what came and went, for who wonders
};

// Of one piece.
namespace Worth {
bool IsOnAShelf(const std::string& key);
double Sold(const std::string& key);
double Bought(const std::string& key);  // what no shop has was made or found, and could have been sold
}  // namespace Worth

// The played character's bag and experience, from the start of a day to its end.
class Ledger {
 public:
  void Open();
  void Watch();  // once a frame
  void CloseInto(Takings& day) const;

 private:
  static std::map<std::string, int32_t> count();

  std::map<std::string, int32_t> had_;
  int32_t money_ = 0;
  double experience_ = 0;
  float lastExperience_ = 0, lastMost_ = 0;
};

// Plays one activity for a game day, with the outfit of that level, and by the keys where a player would use them. With
// a job, all its points are spent, and each of its skills is used whenever it is ready.
namespace Day {
std::vector<std::string> Rows();  // "hunting 35": each activity, at the levels at which it is looked at
Takings Play(const std::string& activity, int32_t level, int32_t job);
}  // namespace Day
