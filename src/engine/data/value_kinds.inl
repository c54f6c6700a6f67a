// The value kinds every class can have as fields. Included by value.h only.

void ReadBool(bool& into, const Data&, Reading&);
void ReadWhole(int64_t& into, const Data&, Reading&, int64_t least, int64_t most);
void ReadNumber(double& into, const Data&, Reading&);
void ReadText(std::string& into, const Data&, Reading&);
bool ReadNumbers(float* into, int least, int most, const Data&, Reading&, const char* expected);  // how many were given

template <>
struct ValueOf<bool> {
  static void read(bool& v, const Data& d, Reading& r) { ReadBool(v, d, r); }
};
template <class T>
struct ValueOf<T, std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>> {
  static void read(T& v, const Data& d, Reading& r) {
    int64_t whole = static_cast<int64_t>(v);
    ReadWhole(whole, d, r, static_cast<int64_t>(std::numeric_limits<T>::min()),
              sizeof(T) == 8 ? INT64_MAX : static_cast<int64_t>(std::numeric_limits<T>::max()));
    v = static_cast<T>(whole);
  }
};
template <class T>
struct ValueOf<T, std::enable_if_t<std::is_floating_point_v<T>>> {
  static void read(T& v, const Data& d, Reading& r) {
    double number = v;
    ReadNumber(number, d, r);
    v = static_cast<T>(number);
  }
};
template <>
struct ValueOf<std::string> {
  static void read(std::string& v, const Data& d, Reading& r) { ReadText(v, d, r); }
};
template <>
struct ValueOf<Vec2> {
  static void read(Vec2& v, const Data& d, Reading& r) { ReadNumbers(&v.x, 2, 2, d, r, "two numbers [x, y]"); }
};
template <>
struct ValueOf<Vec3> {
  static void read(Vec3& v, const Data& d, Reading& r) { ReadNumbers(&v.x, 2, 3, d, r, "numbers [x, y] or [x, y, z]"); }
};
template <>
struct ValueOf<Color> {
  static void read(Color& v, const Data& d, Reading& r);
};
template <class T>
struct ValueOf<T, std::enable_if_t<std::is_enum_v<T>>> {
  static void read(T& v, const Data& d, Reading& r) {
    int64_t value = static_cast<int64_t>(v);
    if (NamesOf<T>().Read(d, value))
      v = static_cast<T>(value);
    else
      r.Fail(d, "one of " + NamesOf<T>().List());
  }
};
template <class T>
struct ValueOf<Ref<T>> {
  static void read(Ref<T>& v, const Data& d, Reading& r) {
    if constexpr (std::is_same_v<T, Object>)
      r.WantObject(d, v);
    else
      r.WantComponent(d, ClassOf<T>(), v);
  }
  static void adopt(Ref<T>& v, const Adoption& a) { a.Adopt(v); }
};
template <class T>
struct ValueOf<std::vector<T>> {
  static void read(std::vector<T>& v, const Data& d, Reading& r) {
    if (!d.Is(Data::Kind::List)) return r.Fail(d, "a list [...]");
    v.clear();
    v.resize(d.items.size());  // sized once: names that are resolved later keep pointing to their entries
    for (size_t i = 0; i < d.items.size(); ++i) {
      if constexpr (std::is_same_v<T, bool>) {
        bool entry = false;
        ReadBool(entry, d.items[i], r);
        v[i] = entry;
      } else {
        ValueOf<T>::read(v[i], d.items[i], r);
      }
    }
  }
  static void adopt(std::vector<T>& v, const Adoption& a) {
    if constexpr (requires(T & entry) { ValueOf<T>::adopt(entry, a); })
      for (T& entry : v) ValueOf<T>::adopt(entry, a);
  }
};
template <class T>
struct ValueOf<std::map<std::string, T>> {  // { "any name": value, ... }
  static void read(std::map<std::string, T>& v, const Data& d, Reading& r) {
    if (!d.Is(Data::Kind::Map)) return r.Fail(d, "{ names and values }");
    v.clear();
    for (const auto& [name, value] : d.members) ValueOf<T>::read(v[name], value, r);
  }
  static void adopt(std::map<std::string, T>& v, const Adoption& a) {
    if constexpr (requires(T & entry) { ValueOf<T>::adopt(entry, a); })
      for (auto& [name, entry] : v) ValueOf<T>::adopt(entry, a);
  }
};
template <class T, size_t N>
struct ValueOf<std::array<T, N>> {
  static void read(std::array<T, N>& v, const Data& d, Reading& r) {
    if (!d.Is(Data::Kind::List) || d.items.size() > N) return r.Fail(d, "a list of at most " + std::to_string(N));
    for (size_t i = 0; i < d.items.size(); ++i) ValueOf<T>::read(v[i], d.items[i], r);
  }
  static void adopt(std::array<T, N>& v, const Adoption& a) {
    if constexpr (requires(T & entry) { ValueOf<T>::adopt(entry, a); })
      for (T& entry : v) ValueOf<T>::adopt(entry, a);
  }
};
template <class T>
struct ValueOf<std::shared_ptr<T>> {  // a record of its own for each copy
  static void read(std::shared_ptr<T>& v, const Data& d, Reading& r) {
    v = std::make_shared<T>();
    ValueOf<T>::read(*v, d, r);
  }
  static void adopt(std::shared_ptr<T>& v, const Adoption& a) {
    if (!v) return;
    v = std::make_shared<T>(*v);
    if constexpr (requires { ValueOf<T>::adopt(*v, a); }) ValueOf<T>::adopt(*v, a);
  }
};
template <class T>
struct ValueOf<Shared<T>> {
  static void read(Shared<T>& v, const Data& d, Reading& r) {
    v.record = std::make_shared<T>();
    ValueOf<T>::read(*v.record, d, r);
  }
};
template <class T>
const ValueKind& KindOf() {
  static const ValueKind kind{
      [](void* into, const Data& d, Reading& r) { ValueOf<T>::read(*static_cast<T*>(into), d, r); },
      [](void* into, const void* from) { *static_cast<T*>(into) = *static_cast<const T*>(from); },
      [] {
        using Adopt = void (*)(void*, const Adoption&);
        if constexpr (requires(T & v, const Adoption& a) { ValueOf<T>::adopt(v, a); })
          return Adopt([](void* v, const Adoption& a) { ValueOf<T>::adopt(*static_cast<T*>(v), a); });
        else
          return Adopt(nullptr);
      }()};
  return kind;
}
