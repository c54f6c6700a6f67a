#include "engine/data/tree_reader.h"

#include <algorithm>

#include "engine/data/data_files.h"
#include "engine/data/template_store.h"
#include "engine/objects/floor.h"
#include "engine/objects/world.h"

static std::string pathOf(const Object* object) {
  std::string path;
  for (Ref<Object> o = const_cast<Object*>(object); o; o = o->Parent())
    path = o->Name() + (path.empty() ? "" : "/" + path);
  return path;
}

void TreeReader::mistake(const Data& at, const std::string& what) {
  if (isBorrowed_) return;
  DataFiles::Mistake(
      file_, at.line,
      Str(object_ ? pathOf(object_) : "", object_ ? ": " : "", field_, field_.empty() ? "" : ": ", what));
}
void TreeReader::Fail(const Data& at, const std::string& expected) {
  mistake(at, Str("expected ", expected, "; found ", at.Describe()));
}

std::unique_ptr<Object> TreeReader::Read(const Data& description, bool isTemplate) {
  World& world = World::Get();
  std::unique_ptr<Object> object;
  if (const Data* from = description.Find("from")) {
    Object* original = from->Is(Data::Kind::Text) ? TemplateStore::Get().Built(from->text) : nullptr;
    if (original)
      object = world.CopyTree(*original, isTemplate);
    else
      BadFrom(*from);
  }
  if (!object) object = world.Build("Object", isTemplate);
  Fill(*object, description);
  return object;
}

void TreeReader::BadFrom(const Data& from) {
  field_ = "from";
  if (!from.Is(Data::Kind::Text)) return Fail(from, "the path of a template");
  mistake(from, TemplateStore::Get().Exists(from.text) ? Str("\"", from.text, "\" would be made from itself")
                                                       : Str("there is no template \"", from.text, "\""));
}

void TreeReader::Fill(Object& object, const Data& description) {
  Object* outer = std::exchange(object_, &object);
  if (!description.Is(Data::Kind::Map)) Fail(description, "an object { ... }");
  for (const auto& [key, value] : description.members) {
    field_ = key;
    if (key[0] >= 'a' && key[0] <= 'z')
      fillOwn(object, key, value);
    else
      fillComponent(object, key, value);
    object_ = &object;
  }
  field_.clear();
  object_ = outer;
}

void TreeReader::fillOwn(Object& object, const std::string& key, const Data& value) {
  if (key == "name") {
    std::string name;
    ReadText(name, value, *this);
    object.SetName(name);
  } else if (key == "tag") {
    std::string tag;
    ReadText(tag, value, *this);
    object.SetTag(tag);
  } else if (key == "layer") {
    int layer = 0;
    ValueOf<int>::read(layer, value, *this);
    object.SetLayer(layer);
  } else if (key == "at") {
    Vec3 at = object.LocalPosition();
    ValueOf<Vec3>::read(at, value, *this);
    object.SetLocalPosition(at);
  } else if (key == "on") {
    readStanding(object, value);
  } else if (key == "turn") {
    float turn = 0;
    ValueOf<float>::read(turn, value, *this);
    object.SetLocalRotation(turn);
  } else if (key == "scale") {
    Vec3 scale{1, 1, 1};
    if (value.Is(Data::Kind::List))
      ValueOf<Vec3>::read(scale, value, *this);
    else
      ValueOf<float>::read(scale.x, value, *this), scale = Vec3{scale.x, scale.x, scale.x};
    object.SetScale(scale);
  } else if (key == "hidden" || key == "lasting") {
    bool on = false;
    ReadBool(on, value, *this);
    key == "hidden" ? object.Show(!on) : object.SetLasting(on);
  } else if (key == "children") {
    if (!value.Is(Data::Kind::List)) return Fail(value, "a list of objects");
    for (const Data& child : value.items) World::Get().Attach(Read(child, object.IsTemplate()), &object);
  } else if (key == "change") {
    if (!value.Is(Data::Kind::Map)) return Fail(value, "{ \"Child/Path\": { ... } }");
    for (const auto& [path, change] : value.members) {
      field_ = key;
      if (Ref<Object> child = object.Child(path))
        Fill(*child, change);
      else
        mistake(change, Str("there is no child \"", path, "\""));
    }
  } else if (key == "with") {
    if (!value.Is(Data::Kind::List)) return fillWith(object, value);
    for (const Data& path : value.items) fillWith(object, path);
  } else if (key != "from") {
    Fail(value,
         "name, from, with, tag, layer, at, on, turn, scale, hidden, lasting, children, change or the name of a "
         "component");
  }
}

// The other template's own mistakes are told under its own name, so only its path can be wrong here.
void TreeReader::fillWith(Object& object, const Data& path) {
  const Data* description = path.Is(Data::Kind::Text) ? TemplateStore::Get().Description(path.text) : nullptr;
  if (!description || description->Find("from") || description->Find("with"))
    return Fail(path, "the path of a template that stands on its own");
  isBorrowed_ = true;  // such a template has no "with" itself
  Fill(object, *description);
  isBorrowed_ = false;
}

void TreeReader::fillComponent(Object& object, const std::string& key, const Data& value) {
  size_t mark = key.find('#');
  std::string className = key.substr(0, mark);
  int which = mark == std::string::npos ? 1 : std::max(1, std::atoi(key.c_str() + mark + 1));
  ClassTable* table = ClassTable::Find(className);
  if (!table) return mistake(value, "there is no component class of this name");
  Component* component = World::Get().ComponentToFill(object, *table, which);
  if (!component) return mistake(value, "this class is only a base for others");
  if (value.Is(Data::Kind::None)) return World::Get().TakeAway(*component);
  if (!value.Is(Data::Kind::Map)) return Fail(value, "{ ... } with fields");
  for (const auto& [name, fieldValue] : value.members) {
    field_ = key + "." + name;
    if (const FieldEntry* field = table->FindField(name)) {
      field->kind->read(field->In(component), fieldValue, *this);
    } else if (name == "off") {
      bool off = false;
      ReadBool(off, fieldValue, *this);
      component->SetEnabled(!off);
    } else {
      mistake(fieldValue, "there is no such field");
    }
  }
}

// --- standing on the floor

// An x, or [x, height above the floor].
void TreeReader::readStanding(Object& object, const Data& value) {
  if (object.IsTemplate()) return mistake(value, "only a scene has a floor to stand on");
  Vec3 at;
  if (value.Is(Data::Kind::List))
    ValueOf<Vec3>::read(at, value, *this);
  else
    ValueOf<float>::read(at.x, value, *this);
  object.SetLocalPosition(at);
  standing_.push_back({&value, &object});
}

void TreeReader::standOnFloors(const std::vector<Object*>& tops) {
  if (standing_.empty()) return;
  std::vector<Ref<Floor>> floors;
  for (Object* top : tops)
    for (const Ref<Floor>& floor : top->GetAllBelow<Floor>()) floors.push_back(floor);
  for (const auto& [where, object] : std::exchange(standing_, {})) {
    object_ = object;
    field_ = "on";
    const Vec3 at = object->Position();
    if (const std::optional<float> height = Floor::Highest(floors, at.x))
      object->SetPosition({at.x, *height + object->LocalPosition().y, at.z});
    else
      mistake(*where, "there is no floor at this x");
  }
}

// --- references

void TreeReader::WantObject(const Data& name, AnyRef& into) { want(name, nullptr, into); }
void TreeReader::WantComponent(const Data& name, const ClassTable& kind, AnyRef& into) { want(name, &kind, into); }

void TreeReader::want(const Data& name, const ClassTable* kind, AnyRef& into) {
  into = {};
  if (name.Is(Data::Kind::None)) return;
  if (!name.Is(Data::Kind::Text)) return Fail(name, "the name of an object in this file, or the path of a template");
  if (!name.text.empty()) wants_.push_back({&name, kind, &into, object_, field_, isBorrowed_});
}

static Object* findBelow(Object& from, std::string_view name) {
  if (Ref<Object> child = from.Child(name)) return child.get();
  for (const Ref<Object>& child : from.Children())
    if (Object* found = findBelow(*child, name)) return found;
  return nullptr;
}

// Nearest first: what lies below the holder, then around it, then anywhere in the file.
Object* TreeReader::find(const Want& w, const std::vector<Object*>& tops) const {
  const std::string& name = w.name->text;
  if (name == ".") return w.holder;
  if (name == "..") return w.holder->Parent().get();
  for (Object* o = w.holder; o; o = o->Parent().get()) {
    if (o->Name() == name) return o;
    if (Object* found = findBelow(*o, name)) return found;
  }
  for (Object* top : tops) {
    if (top->Name() == name) return top;
    if (size_t slash = name.find('/'); slash != name.npos && top->Name() == name.substr(0, slash))
      if (Ref<Object> found = top->Child(std::string_view(name).substr(slash + 1))) return found.get();
    if (Object* found = findBelow(*top, name)) return found;
  }
  return nullptr;
}

void TreeReader::Resolve(const std::vector<Object*>& tops) {
  standOnFloors(tops);
  TemplateStore& store = TemplateStore::Get();
  std::vector<Want> wants;
  wants.swap(wants_);
  for (const Want& w : wants) {
    const std::string& name = w.name->text;
    object_ = w.holder;
    field_ = w.field;
    isBorrowed_ = w.isBorrowed;
    // A path with a slash that names a template means that template; looking through the whole file for it would only
    // cost.
    bool isTemplate = name.find('/') != name.npos && store.Exists(name);
    Object* object = isTemplate ? nullptr : find(w, tops);
    if (!object && store.Exists(name)) {
      Referable* promised = nullptr;
      if (w.kind)
        promised = store.PromisedComponent(name, *w.kind);
      else
        promised = store.Promised(name);
      if (promised)
        *w.into = AnyRef(promised);
      else
        mistake(*w.name, Str("the template has no ", w.kind->name));
      continue;
    }
    if (!object) {
      mistake(*w.name, Str("there is no object \"", name, "\" here, nor such a template"));
      continue;
    }
    if (!w.kind) {
      *w.into = AnyRef(object);
      continue;
    }
    std::vector<Ref<Component>> all = object->Components();
    auto found = std::ranges::find_if(all, [&](const auto& c) { return c->Class().Is(*w.kind); });
    if (found != all.end())
      *w.into = *found;
    else
      mistake(*w.name, Str("the object \"", name, "\" has no ", w.kind->name));
  }
  object_ = nullptr;
  field_.clear();
  isBorrowed_ = false;
}
