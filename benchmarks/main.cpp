#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <map>
#include <regex>
#include <vector>

#include "engine/base/log.h"
#include "figures.h"
#include "quests/unasked.h"

using bench::Figure;
using bench::Measure;

static std::vector<Figure>& Figures() {
  static std::vector<Figure> figures;
  return figures;
}
static std::vector<Measure>& Measures() {
  static std::vector<Measure> measures;
  return measures;
}
bool Figure::Add() const {
  Figures().push_back(*this);
  return true;
}
bool Measure::Add() const {
  Measures().push_back(*this);
  return true;
}

// Keeps the fastest of all repetitions: other things run on this machine too.
class Fastest : public benchmark::BenchmarkReporter {
 public:
  std::map<std::string, double> nanoseconds;
  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.run_type != Run::RT_Iteration || run.iterations == 0) continue;
      double time = run.cpu_accumulated_time / static_cast<double>(run.iterations) * 1e9;
      auto [at, isNew] = nanoseconds.try_emplace(run.run_name.function_name, time);
      if (!isNew) at->second = std::min(at->second, time);
    }
  }
};

static std::string Time(double ns) {
  char text[40];
  const char* unit = ns < 1e3 ? "ns" : ns < 1e6 ? "us" : "ms";
  std::snprintf(text, sizeof text, "%.4g %s", ns < 1e3 ? ns : ns < 1e6 ? ns / 1e3 : ns / 1e6, unit);
  return text;
}
static void Row(const std::string& name, const std::string& figure, const std::string& baseline,
                const std::string& limit, bool ok) {
  std::printf("%-66s %16s %12s %19s   %s\n", name.c_str(), figure.c_str(), baseline.c_str(), limit.c_str(),
              ok ? "ok" : "over");
}

static bool IsWanted(const std::string& name) {
  const std::string filter = benchmark::GetBenchmarkFilter();
  return filter.empty() || filter == "all" || std::regex_search(name, std::regex(filter));
}

// Each in a process of its own: none finds what another one left in memory.
static double TakeAlone(const Measure& measure) {
  int ends[2];
  if (pipe(ends) != 0) return NAN;
  const pid_t child = fork();
  if (child == 0) {
    const double value = measure.measure();
    _exit(write(ends[1], &value, sizeof value) == sizeof value ? 0 : 1);
  }
  close(ends[1]);
  double value = NAN;
  if (read(ends[0], &value, sizeof value) != sizeof value) value = NAN;
  close(ends[0]);
  waitpid(child, nullptr, 0);
  return value;
}

int main(int count, char** arguments) {
  Log::SetTerminal(false);
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // each row as soon as it is known
  Unasked::MaySpeak = false;
  benchmark::Initialize(&count, arguments);
  std::vector<std::pair<Measure, double>> measured;
  for (const Measure& m : Measures())
    if (IsWanted(m.name)) measured.emplace_back(m, TakeAlone(m));
  Fastest fastest;
  benchmark::RunSpecifiedBenchmarks(&fastest);
  Row("", "figure", "baseline", "limit", true);
  bool allOk = true;
  for (const Figure& f : Figures()) {
    auto timing = fastest.nanoseconds.find(f.timing), baseline = fastest.nanoseconds.find(f.baseline);
    if (timing == fastest.nanoseconds.end()) continue;  // left out by a filter
    double bare = baseline == fastest.nanoseconds.end() ? 0 : baseline->second;
    bool ok = f.mostTimes > 0 ? bare > 0 && timing->second <= f.mostTimes * bare : timing->second <= f.mostNanoseconds;
    char limit[40];
    std::snprintf(limit, sizeof limit, "%.3g x", f.mostTimes);
    Row(f.name, Time(timing->second), bare > 0 ? Time(bare) : "-", f.mostTimes > 0 ? limit : Time(f.mostNanoseconds),
        ok);
    allOk &= ok;
  }
  for (const auto& [m, value] : measured) {
    bool ok = m.atLeast ? value >= m.limit : value <= m.limit;
    char figure[40], limit[40];
    std::snprintf(figure, sizeof figure, "%.4g %s", value, m.unit.c_str());
    std::snprintf(limit, sizeof limit, "%s %.4g %s", m.atLeast ? ">=" : "<=", m.limit, m.unit.c_str());
    Row(m.name, figure, "-", limit, ok);
    allOk &= ok;
  }
  return allOk ? 0 : 1;
}
