#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/data.h"
#include "engine/objects/object.h"

// Knows all files of data/templates and builds templates when they are first wanted. Templates may refer to each other
// in circles: a reference only needs the other's empty object, which is filled before anybody outside can see it.
class TemplateStore {
 public:
  static TemplateStore& Get();

  bool Exists(std::string_view path);
  const Data* Description(std::string_view path);
  std::string FileOf(std::string_view path);
  Object* Built(std::string_view path);     // whole; none when there is none
  Object* Promised(std::string_view path);  // filled soon
  Component* PromisedComponent(std::string_view path, const ClassTable& kind);
  const std::vector<std::string>& Paths() { return paths(); }
  void Forget();  // reads the folder anew; living templates vanish

  // Until the last of these is gone, promised templates wait to be filled.
  class Work {
   public:
    Work() { ++Get().depth_; }
    ~Work() {
      if (--Get().depth_ == 0) Get().fillPromised();
    }
  };

 private:
  struct Entry {
    std::string path, file;
    const Data* description = nullptr;
    std::unique_ptr<Object> object;
    enum { Untouched, Promised, Filling, Whole } state = Untouched;
  };
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
  };

  const std::vector<std::string>& paths();
  void readFolder();
  void readFile(const std::string& file, const std::string& folder, const std::string& stem);
  void readTable(const std::string& file, const std::string& folder);
  static Data readRow(const std::string& file, int line, const std::vector<std::string>& columns,
                      const std::vector<std::string>& cells);
  void add(std::string path, const std::string& file, const Data& description);
  Entry* find(std::string_view path);
  void fill(Entry& entry);
  void fillPromised();
  ClassTable* componentClass(std::string_view path, const ClassTable& kind, int depth = 0);

  bool known_ = false;
  int depth_ = 0;
  std::vector<std::unique_ptr<Data>> documents_;
  std::vector<std::string> paths_;
  std::unordered_map<std::string, Entry, Hash, std::equal_to<>> entries_;
  std::vector<Entry*> promised_;
};
