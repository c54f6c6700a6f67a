#include "day.h"

#include <memory>

#include "life.h"
#include "trades.h"

std::vector<std::string> Day::Rows() {
  std::vector<std::string> rows;
  for (const auto& [name, maker] : Trade::All()) {
    if (maker.From > 55) rows.push_back(Str(name, ' ', maker.From));
    for (const int32_t level : {3, 10, 20, 35, 55})
      if (level >= maker.From) rows.push_back(Str(name, ' ', level));
  }
  return rows;
}

Takings Day::Play(const std::string& activity, int32_t level, int32_t job) {
  Life::Begin(level, job);
  Skills skills(job);
  Takings day{.Activity = activity, .Level = level, .Minutes = Quorvel.timer->SecPerDay / 60};
  const std::unique_ptr<Trade> trade = Trade::All().at(activity).Make(level);
  trade->Prepare();
  Ledger ledger;
  ledger.Open();
  const int64_t start = Quorvel.timer->GameTime;
  while (Quorvel.timer->GameTime - start < static_cast<int64_t>(Quorvel.timer->SecPerDay * trade->Days)) {
    trade->Work(day);
    skills.Use();
    if (Quorvel.TimeScale <= 0) Quorvel.Player()->CloseAll();
    Frame::Run(false);
    ledger.Watch();
  }
  trade->Finish();
  ledger.CloseInto(day);
  for (double* sum : {&day.Earned, &day.Spent, &day.Experience}) *sum /= trade->Days;
  Life::End();
  return day;
}
