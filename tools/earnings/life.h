#pragma once
#include <cstdint>
#include <memory>
#include <vector>

class SkillData;

// A character as strong as one is at some level, with food and tonics for a long day in the quick slots and an endless
// bag.
namespace Life {
void Begin(int32_t level, int32_t job, uint32_t seed = 1);
void End();
}  // namespace Life

// Those of a job, each used whenever it is ready. Each point goes to the weakest of them.
class Skills {
 public:
  explicit Skills(int32_t job);
  void KeepThreeForFights();  // drinks take the other two quick slots
  void Use();

 private:
  std::vector<std::shared_ptr<SkillData>> all_;
  int frame_ = 0;
};
