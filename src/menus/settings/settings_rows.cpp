#include "menus/settings/settings_rows.h"

#include "core/quorvel.h"

std::string SettingsRows::Percent(float share) {
  return Str(Numbers::Fixed(static_cast<double>(share) * 100, 0), " %");
}

void SettingsRows::Flip(bool& value) {
  Quorvel.PlayButtonSound();
  value = !value;
}

void SettingsRows::ShowSwitch(bool on, const Ref<Image>& mark, const Ref<Label>& text, std::string_view onEnglish,
                              std::string_view onThai, std::string_view offEnglish, std::string_view offThai) {
  if (mark) mark->object().Show(on);
  SetText(text, on ? Tr(onEnglish, onThai) : Tr(offEnglish, offThai));
}

void SettingsRows::ShowEquipChoices(const Ref<Dropdown>& choices) {
  if (!choices) return;
  choices->SetOptions({Tr("None", "ไม่ยุ่ง"), Tr("Ask first", "ถามก่อน"), Tr("Auto Equip", "สวมใส่เลย")});
  choices->Set(Quorvel.SureBetterEquip);
}
