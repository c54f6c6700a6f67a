#include "engine/animation/animator_machine.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "engine/base/numbers.h"
#include "engine/base/texts.h"
#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/objects/component.h"

RECORD(AnimatorState) {
  FIELDS(name, motion, on, tag, next, when, until, calls, blend, speed, lasts, rounds, stays, yields, ends)
}
RECORD(AnimatorMachine) { FIELDS(states, motions) }

const AnimatorMachine* AnimatorMachine::Load(const std::string& name) {
  static std::unordered_map<std::string, std::unique_ptr<AnimatorMachine>> machines;
  auto [entry, isNew] = machines.try_emplace(name);
  if (isNew) {
    auto machine = std::make_unique<AnimatorMachine>();
    std::string file = "animations/" + name + ".json";
    if (ReadRecord(file, *machine)) {
      machine->prepare(file);
      entry->second = std::move(machine);
    }
  }
  return entry->second.get();
}

int AnimatorMachine::Parameter(std::string_view name) const {
  auto found = std::ranges::find(parameters, name);
  return found == parameters.end() ? -1 : static_cast<int>(found - parameters.begin());
}
int AnimatorMachine::parameter(const std::string& name) {
  if (Parameter(name) < 0) parameters.push_back(name);
  return Parameter(name);
}

const AnimatorState* AnimatorMachine::Find(std::string_view state) const {
  auto found = std::ranges::find_if(states, [&](const AnimatorState& s) { return s.name == state; });
  return found == states.end() ? nullptr : &*found;
}

void AnimatorMachine::prepare(const std::string& file) {
  moves.Build(motions);
  for (AnimatorState& state : states) {
    if (state.motion.empty()) state.motion = state.name;
    if (!state.on.empty()) state.trigger = parameter(state.on);
    if (state.on.starts_with('!')) parameter(state.on.substr(1));
    state.needs = tests(state.when, file);
    state.stops = tests(state.until, file);
  }
  for (size_t i = 0; i < parameters.size(); ++i) goneTriggers.push_back(Parameter("!" + parameters[i]));
}

std::vector<AnimatorTest> AnimatorMachine::tests(const std::vector<std::string>& texts, const std::string& file) {
  std::vector<AnimatorTest> tests;
  for (const std::string& text : texts) {
    std::vector<std::string> words = Texts::Split(text, ' ');
    AnimatorTest test;
    if (words.size() == 1) {
      bool isNot = words[0].starts_with('!');
      test.parameter = parameter(words[0].substr(isNot ? 1 : 0));
      test.sign = isNot ? AnimatorTest::Sign::IsNot : AnimatorTest::Sign::Is;
    } else if (words.size() == 3 && (words[1] == "=" || words[1] == ">" || words[1] == "<")) {
      test.parameter = parameter(words[0]);
      test.sign = words[1] == "="   ? AnimatorTest::Sign::Equal
                  : words[1] == ">" ? AnimatorTest::Sign::Above
                                    : AnimatorTest::Sign::Below;
      for (const std::string& value : Texts::Split(words[2], '|')) test.values.push_back(Numbers::FloatOr0(value));
    } else {
      DataFiles::Mistake(file, 0, Str("\"", text, "\" is no test; write \"Name\", \"!Name\" or \"Name > 1\""));
      continue;
    }
    tests.push_back(std::move(test));
  }
  return tests;
}

static const bool animationsAreChecked = DataFiles::AddReader("animations/", [] {
  for (const std::string& file : DataFiles::Below("animations")) AnimatorMachine::Load(file.substr(0, file.rfind('.')));
});
