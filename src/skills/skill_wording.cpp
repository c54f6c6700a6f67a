#include "skills/skill_wording.h"

#include "characters/status/character_status.h"
#include "items/definitions/item_data.h"

DESCRIBE(SkillWording, Component) { FIELDS(Lines, Duration) }

namespace {
float valueOf(const SkillLine& line, const SkilledValuesData& level) {
  const FieldEntry* field = FieldsOf<SkilledValuesData>().Find(line.Value);
  return field ? *static_cast<const float*>(field->In(&level)) : 0;
}

std::string asText(const SkillLine& line, const SkilledValuesData& level, const char* seconds) {
  const float value = (valueOf(line, level) + line.Plus) / line.Usual;
  switch (line.Form) {
    case SkillLine::Forms::Percent:
      return Numbers::Percent(value, 1);
    case SkillLine::Forms::Seconds:
      return Numbers::Short(value, 2) + seconds;
    case SkillLine::Forms::Times:
      return "x" + Numbers::Short(value, 2);
    default:
      return Numbers::Short(value, 1);
  }
}

void addLine(std::string& page, const std::string& label, const std::string& now, const std::string& next) {
  page += Str(page.empty() ? "" : "\n", label, " ", now);
  if (next != now) page += Str(" <color=#2F6B4F>» ", next, "</color>");
}
}  // namespace

std::vector<SkillLine> SkillWording::linesOf(const SkillData& skill) const {
  std::vector<SkillLine> lines = skill.Lines;
  if (skill.IsBuff) lines.push_back(Duration);
  for (const SkillLine& line : Lines)
    if (std::ranges::count(lines, line.Value, &SkillLine::Value) == 0) lines.push_back(line);
  std::erase_if(lines, [&](const SkillLine& line) {
    return line.English.empty() || valueOf(line, skill.SkillActives.LevelValues.back()) == 0;
  });
  return lines;
}

void SkillWording::Describe(const SkillData& skill) const {
  const std::vector<SkilledValuesData>& levels = skill.SkillActives.LevelValues;
  if (!skill.Skill || levels.empty()) return;
  std::vector<DescriptionSkill> pages(levels.size());
  const int opensAt = skill.OpensAt - (skill.ClassIndex - 1) * CharacterStatus::kJobLevelsAClass;  // as the bar counts
  if (const std::string level = Str(opensAt); opensAt > 0) {
    addLine(pages[0].EngText, "From job level", level, level);
    addLine(pages[0].ThaiText, "เปิดที่ระดับอาชีพ", level, level);
  }
  for (const SkillLine& line : linesOf(skill))
    for (size_t level = 0; level < levels.size(); ++level) {
      const SkilledValuesData &now = levels[level], &next = levels[std::min(level + 1, levels.size() - 1)];
      addLine(pages[level].EngText, line.English, asText(line, now, " s"), asText(line, next, " s"));
      addLine(pages[level].ThaiText, line.Thai, asText(line, now, " วิ"), asText(line, next, " วิ"));
    }
  skill.Skill->DescriptionsSkill = std::move(pages);
}
