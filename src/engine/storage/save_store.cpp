#include "engine/storage/save_store.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <filesystem>
#include <memory>

#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/storage/ciphers.h"
#include "engine/time/engine_part.h"
#include "engine/time/frame.h"

namespace fs = std::filesystem;

namespace {
using Value = SaveStore::Value;
using Values = SaveStore::Values;

constexpr auto kPauseAfterFailure = std::chrono::seconds(2);

// --- the plain text: a head line with a checksum, then a line a value: kind, key, tab, value
constexpr std::string_view kMark = "SAVE1 ";
constexpr size_t kHead = kMark.size() + 64 + 1;

void appendEscaped(std::string& to, std::string_view text) {
  for (size_t special; (special = text.find_first_of("\\\n\t")) != text.npos; text.remove_prefix(special + 1)) {
    to += text.substr(0, special);
    to += '\\';
    to += text[special] == '\n' ? 'n' : text[special] == '\t' ? 't' : '\\';
  }
  to += text;
}

std::string unescaped(std::string_view text) {
  std::string plain;
  for (size_t at; (at = text.find('\\')) != text.npos && at + 1 < text.size(); text.remove_prefix(at + 2)) {
    plain += text.substr(0, at);
    plain += text[at + 1] == 'n' ? '\n' : text[at + 1] == 't' ? '\t' : '\\';
  }
  return plain += text;
}

template <class T>
void appendNumber(std::string& to, T value) {
  char buffer[32];
  to.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

template <class T>
std::optional<Value> number(std::string_view text) {
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc{} || end != text.data() + text.size()) return {};
  return Value(value);
}

std::string linesOf(const Values& values) {
  std::string lines;
  lines.reserve(values.size() * 48);
  for (const auto& [key, value] : values) {
    lines += "tif"[value.index()];
    appendEscaped(lines, key);
    lines += '\t';
    if (auto text = std::get_if<std::string>(&value)) appendEscaped(lines, *text);
    if (auto whole = std::get_if<int32_t>(&value)) appendNumber(lines, *whole);
    if (auto real = std::get_if<float>(&value)) appendNumber(lines, *real);
    lines += '\n';
  }
  return lines;
}

std::string withHead(const std::string& lines) {
  std::string text;
  text.reserve(kHead + lines.size());
  return text.append(kMark).append(Ciphers::ToHex(Ciphers::Sha256(lines))).append("\n").append(lines);
}

std::optional<Value> valueOf(char kind, std::string_view text) {
  if (kind == 't') return Value(unescaped(text));
  if (kind == 'i') return number<int32_t>(text);
  if (kind == 'f') return number<float>(text);
  return {};
}

// --- all open stores, for the frame's end. Never freed: stores may be static objects themselves.
std::vector<SaveStore*>& openStores() {
  static std::vector<SaveStore*>& stores = *std::make_unique<std::vector<SaveStore*>>().release();
  return stores;
}

std::string backupOf(const std::string& file) { return file + ".last"; }

bool isMissing(const std::string& file) {
  std::error_code problem;
  return !fs::exists(fs::symlink_status(file, problem)) &&
         (!problem || problem == std::errc::no_such_file_or_directory);
}

bool setAside(const std::string& file) {
  std::string place = file + ".damaged";
  for (int i = 2; !isMissing(place); i++) place = Str(file, ".damaged", i);
  bool done = std::rename(file.c_str(), place.c_str()) == 0;
  Log::Error(file, " can't be read", done ? " and is kept as " + place : std::string(" and stays as it is"));
  return done;
}
}  // namespace

SaveStore::~SaveStore() {
  Write();
  std::erase(openStores(), this);
}

SaveStore& SaveStore::Lasting() { return *std::make_unique<SaveStore>().release(); }

std::optional<Values> SaveStore::read(const std::string& file) const {
  auto sealed = Storage::ReadFile(file);
  auto text = sealed ? Ciphers::Open(*sealed, password_) : std::nullopt;
  return text ? Parse(*text) : std::nullopt;
}

SaveStore::State SaveStore::Open(const std::string& file, const std::string& password) {
  Write();
  if (std::ranges::find(openStores(), this) == openStores().end()) openStores().push_back(this);
  values_.clear();
  file_ = file;
  password_ = password;
  problem_.clear();
  failed_ = false;
  written_ = changes_;
  nextTry_ = {};

  bool damaged = false;
  for (const std::string& copy : {file, backupOf(file)}) {
    if (isMissing(copy)) continue;
    if (auto values = read(copy)) {
      values_ = std::move(*values);
      if (copy != file) change();  // the file itself is to hold it again
      if (damaged) problem_ = "The save was damaged. The last good copy was taken.";
      return damaged ? State::FromBackup : State::Good;
    }
    damaged = true;
    if (!setAside(copy)) file_.clear();  // what can't be moved out of the way must not be written over
  }
  if (damaged) problem_ = "The save is damaged and was set aside.";
  return damaged ? State::Damaged : State::New;
}

const Value* SaveStore::Find(std::string_view key) const {
  auto found = values_.find(key);
  return found == values_.end() ? nullptr : &found->second;
}

void SaveStore::Set(std::string_view key, Value value) {
  auto place = values_.lower_bound(key);
  if (place == values_.end() || place->first != key) {
    values_.emplace_hint(place, key, std::move(value));
  } else if (place->second != value) {
    place->second = std::move(value);
  } else {
    return;
  }
  change();
}

void SaveStore::Delete(std::string_view key) {
  auto found = values_.find(key);
  if (found == values_.end()) return;
  values_.erase(found);
  change();
}

void SaveStore::DeleteAll() {
  if (!values_.empty()) change();
  values_.clear();
}

std::vector<std::string> SaveStore::Keys() const {
  std::vector<std::string> keys;
  keys.reserve(values_.size());
  for (const auto& [key, value] : values_) keys.push_back(key);
  return keys;
}

std::string SaveStore::write(const std::string& lines) const {
  std::string problem;
  if (file_.empty()) return "There is no place to save in.";
  Storage::WriteFileSafely(file_, Ciphers::Seal(withHead(lines), password_), &problem, backupOf(file_));
  return problem;
}

void SaveStore::finish(const std::string& problem) {
  if (problem.empty()) {
    if (failed_) problem_.clear();
    failed_ = false;
    written_ = writingUpTo_;
    return;
  }
  if (!failed_) Log::Error(problem);
  problem_ = problem;
  failed_ = true;
  nextTry_ = std::chrono::steady_clock::now() + kPauseAfterFailure;
}

// Nothing is sealed with a key that isn't safe on the disk: the next start could never open it.
bool SaveStore::beginWrite() {
  if (const std::string problem = file_.empty() ? "" : Storage::KeepSecret(password_); !problem.empty()) {
    finish(problem);
    return false;
  }
  writingUpTo_ = changes_;
  writesBegun_++;
  return true;
}

bool SaveStore::Write() {
  if (writing_.valid()) finish(writing_.get());
  if (!IsChanged()) return true;
  if (beginWrite()) finish(write(linesOf(values_)));
  return !failed_;
}

// The disk may take longer than a frame, so the file is written on the side; what changes meanwhile goes with the next.
void SaveStore::frameEnd() {
  if (writing_.valid()) {
    if (Frame::WaitsForAll()) writing_.wait();
    if (writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    finish(writing_.get());
  }
  if (held_ > 0 || !IsChanged() || std::chrono::steady_clock::now() < nextTry_ || !beginWrite()) return;
  writing_ = std::async(std::launch::async, [this, lines = linesOf(values_)] { return write(lines); });
}

void SaveStore::WriteAll() {
  for (SaveStore* store : openStores()) store->Write();
}

std::string SaveStore::Export() const { return withHead(linesOf(values_)); }

bool SaveStore::Import(std::string_view text) {
  auto values = Parse(text);
  if (!values) return false;
  values_ = std::move(*values);
  change();
  return true;
}

std::optional<Values> SaveStore::Parse(std::string_view text) {
  if (text.size() < kHead || !text.starts_with(kMark) || text[kHead - 1] != '\n') return {};
  std::string_view checksum = text.substr(kMark.size(), 64);
  text.remove_prefix(kHead);
  if (Ciphers::ToHex(Ciphers::Sha256(text)) != checksum) return {};
  Values values;
  for (size_t end; !text.empty(); text.remove_prefix(end + 1)) {
    end = text.find('\n');
    size_t tab = text.find('\t');
    if (end == text.npos || tab == 0 || tab > end) return {};
    auto value = valueOf(text[0], text.substr(tab + 1, end - tab - 1));
    if (!value) return {};
    values.emplace_hint(values.end(), unescaped(text.substr(1, tab - 1)), std::move(*value));
  }
  return values;
}

static const bool storagePart = EnginePart::Add([] {
  EnginePart part("storage", PartPlace::Base);
  part.start = [](const StartOptions& options) {
    if (!options.saveFolder.empty()) Storage::SetFolder(options.saveFolder);
    return true;
  };
  part.frameEnd = [] {
    for (SaveStore* store : openStores()) store->frameEnd();
  };
  part.stop = SaveStore::WriteAll;
  return part;
}());
