#include "engine/data/template_store.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/data_files.h"
#include "engine/data/templates.h"
#include "engine/data/tree_reader.h"
#include "engine/objects/world.h"

namespace fs = std::filesystem;

TemplateStore& TemplateStore::Get() {
  static TemplateStore* store = new TemplateStore;
  return *store;
}

const std::vector<std::string>& TemplateStore::paths() {
  if (!known_) readFolder();
  return paths_;
}

void TemplateStore::Forget() {
  known_ = false;
  promised_.clear();
  entries_.clear();
  paths_.clear();
  documents_.clear();
}

void TemplateStore::readFolder() {
  known_ = true;
  for (const std::string& file : DataFiles::Below("templates")) {
    fs::path path(file);
    std::string folder = path.parent_path().string();
    if (path.extension() == ".json") readFile(file, folder, path.stem().string());
    if (path.extension() == ".tsv") readTable(file, folder);
  }
}

void TemplateStore::add(std::string path, const std::string& file, const Data& description) {
  auto [entry, isNew] = entries_.try_emplace(path);
  if (!isNew) {
    DataFiles::Mistake(file, description.line,
                       Str("the template \"", path, "\" exists already, in ", entry->second.file));
    return;
  }
  entry->second.path = path;
  entry->second.file = file;
  entry->second.description = &description;
  paths_.push_back(std::move(path));
}

void TemplateStore::readFile(const std::string& file, const std::string& folder, const std::string& stem) {
  std::unique_ptr<Data> document = DataFiles::Load("templates/" + file);
  if (!document) return;
  std::string prefix = folder.empty() ? "" : folder + "/";
  if (const Data* family = document->Find("templates")) {
    for (const auto& [name, description] : family->members) add(prefix + name, "templates/" + file, description);
  } else {
    add(prefix + stem, "templates/" + file, *document);
  }
  documents_.push_back(std::move(document));
}

static Data cellValue(const std::string& cell, int line, std::string& error) {
  Data value = Data::Of(cell);
  if (cell[0] == '[' || cell[0] == '{') {
    if (std::unique_ptr<Data> parsed = Data::Parse(cell, error)) value = std::move(*parsed);
  }
  value.loose = true;
  value.line = line;
  return value;
}

// "ItemData.Mod.Food" stands for the field Food of the record Mod of the component ItemData.
static void put(Data& row, const std::string& column, Data value) {
  Data* at = &row;
  for (const std::string& key : Texts::Split(column, '.')) {
    at->kind = Data::Kind::Map;
    at->line = value.line;
    auto member = std::ranges::find_if(at->members, [&](const auto& m) { return m.key == key; });
    if (member == at->members.end()) member = at->members.insert(member, {key, Data{}});
    at = &member->value;
  }
  *at = std::move(value);
}

// A row becomes the same description that a JSON file would hold.
Data TemplateStore::readRow(const std::string& file, int line, const std::vector<std::string>& columns,
                            const std::vector<std::string>& cells) {
  if (cells.size() > columns.size())
    DataFiles::Mistake(file, line, Str("has ", cells.size(), " cells for ", columns.size(), " columns"));
  Data row;
  row.kind = Data::Kind::Map;
  row.line = line;
  for (size_t i = 0; i < cells.size() && i < columns.size(); ++i) {
    if (cells[i].empty() || columns[i] == "name") continue;
    std::string error;
    Data value = cellValue(cells[i], line, error);
    if (!error.empty()) DataFiles::Mistake(file, line, columns[i] + ": " + error);
    if (columns[i] == "tag" || columns[i] == "from") value.loose = false;
    put(row, columns[i], std::move(value));
  }
  return row;
}

// A heading that begins with a dot names a further field of the record that the one before it has named.
static std::vector<std::string> fullHeadings(std::vector<std::string> columns) {
  for (size_t i = 1; i < columns.size(); ++i)
    if (columns[i].starts_with('.')) columns[i].insert(0, columns[i - 1], 0, columns[i - 1].rfind('.'));
  return columns;
}

void TemplateStore::readTable(const std::string& file, const std::string& folder) {
  std::ifstream in(DataFiles::Path("templates/" + file));
  auto document = std::make_unique<Data>();
  document->kind = Data::Kind::Map;
  std::vector<std::string> columns, usual;
  std::string text;
  for (int line = 1; std::getline(in, text); ++line) {
    if (line == 1 && text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);  // some editors begin a file with it
    if (!text.empty() && text.back() == '\r') text.pop_back();
    if (text.empty() || text[0] == '#') continue;
    std::vector<std::string> cells = Texts::Split(text, '\t');
    if (columns.empty()) {
      columns = fullHeadings(std::move(cells));
      continue;
    }
    size_t nameColumn = static_cast<size_t>(std::ranges::find(columns, "name") - columns.begin());
    std::string name = nameColumn < cells.size() ? cells[nameColumn] : "";
    if (name == "*") {
      usual = cells;
      continue;
    }
    cells.resize(std::max(cells.size(), usual.size()));
    for (size_t i = 0; i < usual.size(); ++i)
      if (cells[i].empty())
        cells[i] = Texts::Replace(Texts::Replace(usual[i], "{NAME}", name), "{name}", Texts::Lower(name));
    std::ranges::replace(cells, std::string("-"), std::string());
    if (name.empty() || name.find(' ') != name.npos)
      DataFiles::Mistake("templates/" + file, line, "needs a name without spaces, and tabs between its cells");
    else
      document->members.push_back({name, readRow("templates/" + file, line, columns, cells)});
  }
  for (const auto& [name, row] : document->members)
    add(folder.empty() ? name : folder + "/" + name, "templates/" + file, row);
  documents_.push_back(std::move(document));
}

TemplateStore::Entry* TemplateStore::find(std::string_view path) {
  paths();
  auto found = entries_.find(path);
  return found == entries_.end() ? nullptr : &found->second;
}
bool TemplateStore::Exists(std::string_view path) { return find(path); }

const Data* TemplateStore::Description(std::string_view path) {
  const Entry* entry = find(path);
  return entry ? entry->description : nullptr;
}

std::string TemplateStore::FileOf(std::string_view path) {
  const Entry* entry = find(path);
  return entry ? entry->file : "";
}

Object* TemplateStore::Promised(std::string_view path) {
  Entry* entry = find(path);
  if (!entry) return nullptr;
  if (entry->state == Entry::Untouched) {
    entry->object = World::Get().Build(fs::path(entry->path).filename().string(), true);
    entry->state = Entry::Promised;
    promised_.push_back(entry);
  }
  return entry->object.get();
}

// Which class will answer for `kind` on a template that may not have been read yet: what comes with `from` stands
// first.
ClassTable* TemplateStore::componentClass(std::string_view path, const ClassTable& kind, int depth) {
  Entry* entry = find(path);
  if (!entry || depth > 20) return nullptr;
  if (const Data* from = entry->description->Find("from"))
    if (ClassTable* found = componentClass(from->text, kind, depth + 1)) return found;
  for (const auto& [key, value] : entry->description->members) {
    ClassTable* table = value.Is(Data::Kind::None) ? nullptr : ClassTable::Find(key.substr(0, key.find('#')));
    if (table && table->Is(kind)) return table;
  }
  return nullptr;
}

Component* TemplateStore::PromisedComponent(std::string_view path, const ClassTable& kind) {
  Object* object = Promised(path);
  if (!object) return nullptr;
  for (const Ref<Component>& c : object->Components())
    if (c->Class().Is(kind)) return c.get();
  if (find(path)->state == Entry::Whole) return nullptr;
  ClassTable* table = componentClass(path, kind);
  return table ? World::Get().PromiseComponent(*object, *table) : nullptr;
}

void TemplateStore::fill(Entry& entry) {
  entry.state = Entry::Filling;
  Object& object = *entry.object;
  TreeReader reader(entry.file);
  if (const Data* from = entry.description->Find("from")) {
    Entry* source = from->Is(Data::Kind::Text) ? find(from->text) : nullptr;
    if (!source || source->state == Entry::Filling) {
      reader.BadFrom(*from);
    } else {
      std::string name = object.Name();
      Built(from->text);
      World::Get().FillFrom(object, *source->object);
      object.SetName(name);
    }
  }
  reader.Fill(object, *entry.description);
  reader.Resolve({&object});
  entry.state = Entry::Whole;
}

void TemplateStore::fillPromised() {
  ++depth_;
  while (!promised_.empty()) {
    Entry* entry = promised_.back();
    promised_.pop_back();
    if (entry->state == Entry::Promised) fill(*entry);
  }
  --depth_;
}

Object* TemplateStore::Built(std::string_view path) {
  Entry* entry = find(path);
  if (!entry) return nullptr;
  Work work;
  Promised(path);
  if (entry->state == Entry::Promised) fill(*entry);
  return entry->state == Entry::Whole ? entry->object.get() : nullptr;  // none: it is being made just now
}

// --- what the game sees

static std::string_view Folder(std::string_view folder) {
  while (!folder.empty() && folder.back() == '/') folder.remove_suffix(1);
  while (!folder.empty() && folder.front() == '/') folder.remove_prefix(1);
  return folder;
}

Ref<Object> Templates::Load(std::string_view path) {
  Object* found = TemplateStore::Get().Built(path);
  if (!found) Log::Warning("There is no template \"", path, "\"");
  return found;
}
bool Templates::Exists(std::string_view path) { return TemplateStore::Get().Exists(path); }

std::vector<std::string> Templates::Paths(std::string_view folder) {
  folder = Folder(folder);
  std::vector<std::string> found;
  for (const std::string& path : TemplateStore::Get().Paths())
    if (folder.empty() || (path.size() > folder.size() && path[folder.size()] == '/' && path.starts_with(folder)))
      found.push_back(path);
  return found;
}

std::vector<Ref<Object>> Templates::AllWith(std::string_view folder, const ClassTable& table) {
  TemplateStore::Work work;
  std::vector<Ref<Object>> found;
  for (const std::string& path : Paths(folder)) {
    Ref<Object> object = TemplateStore::Get().Built(path);
    for (const Ref<Component>& c : object->Components())
      if (c->Class().Is(table)) {
        found.push_back(object);
        break;
      }
  }
  return found;
}

static const bool templatesAreChecked = DataFiles::AddReader("templates/", [] {
  for (const std::string& path : Templates::Paths("")) TemplateStore::Get().Built(path);
});
