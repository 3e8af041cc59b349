#include "VEXSysSettingRepository.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <type_traits>

#include "VEXFreshStart.h"
#include "VEXSettingFile.h"

namespace {

using Kind = VEXSettingValue::Kind;

template <class T> constexpr Kind KindOf() {
  if constexpr (std::is_same_v<T, int>)
    return Kind::Int;
  else if constexpr (std::is_same_v<T, unsigned>)
    return Kind::Unsigned;
  else if constexpr (std::is_same_v<T, float>)
    return Kind::Float;
  else if constexpr (std::is_same_v<T, double>)
    return Kind::Double;
  else
    return Kind::Text;
}

/// Between whole numbers the bits stay, since colours are written as one kind and read as the other. Anything else
/// becomes whole by cutting and stays inside the range.
template <class T> T Convert(double number, Kind stored) {
  if constexpr (!std::is_integral_v<T>)
    return static_cast<T>(number);
  else if (stored == Kind::Int || stored == Kind::Unsigned)
    return static_cast<T>(static_cast<std::int64_t>(number));
  else if (number != number)
    return 0;
  else
    return static_cast<T>(std::clamp<double>(number, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

const char* TypeName(Kind kind) {
  switch (kind) {
  case Kind::Int:
    return "int";
  case Kind::Unsigned:
    return "unsigned int";
  case Kind::Float:
    return "float";
  case Kind::Double:
    return "double";
  case Kind::Text:
    break;
  }
  return "string";
}

/// Never destroyed, since pointers to its members stay good for the life of the process.
std::map<std::string, VEXSysSettingRepository*>& AllRepositories() {
  static auto& all = *new std::map<std::string, VEXSysSettingRepository*>;
  return all;
}

using Entries = std::map<std::string, VEXSettingValue>;

/// What a repository had when it was last read or saved here. Other applications may have changed its file since.
Entries& GetLastSaved(const std::string& name) {
  static auto& all = *new std::map<std::string, Entries>;
  return all[name];
}

std::optional<VEXSettingValue> FindIn(const Entries& entries, const std::string& key) {
  const auto found = entries.find(key);
  return found == entries.end() ? std::nullopt : std::optional(found->second);
}

/// Of two lists of texts that have both changed, all that either has got and neither has lost. One that is gone has
/// lost all that it had.
std::optional<VEXSettingValue> Join(const std::optional<VEXSettingValue>& theirs,
                                    const std::optional<VEXSettingValue>& ours,
                                    const std::optional<VEXSettingValue>& before) {
  const auto isList = [](const std::optional<VEXSettingValue>& value) { return !value || value->kind == Kind::Text; };
  if (theirs == before || !isList(theirs) || !isList(ours) || !isList(before))
    return ours;
  const auto has = [](const std::optional<VEXSettingValue>& list, const VEXUnicodeString& text) {
    return list && std::find(list->texts.begin(), list->texts.end(), text) != list->texts.end();
  };
  VEXSettingValue joined = theirs.value_or(VEXSettingValue{.kind = Kind::Text});
  std::erase_if(joined.texts, [&](const VEXUnicodeString& text) { return has(before, text) && !has(ours, text); });
  for (const VEXUnicodeString& text : ours ? ours->texts : std::vector<VEXUnicodeString>())
    if (!has(before, text) && !has(theirs, text))
      joined.texts.push_back(text);
  return joined.IsEmpty() && !joined.locked ? std::nullopt : std::optional(joined);
}

} // namespace

VEXSysSettingRepository* VEXSysSettingRepository::GetRepository(const VEXString& name) {
  auto& all = AllRepositories();
  const auto known = all.find(name.ConvertToChar());
  if (known != all.end())
    return known->second;
  auto made = std::unique_ptr<VEXSettingRepository>(new VEXSettingRepository(name.ConvertToChar()));
  if (name.IsEmpty())
    return nullptr;
  made->Load(); // from a file that can't be read it gets nothing, and never writes over it
  return all[name.ConvertToChar()] = made.release();
}

VEXSettingRepository* VEXSettingRepository::GetRepository(const VEXString& name) {
  return static_cast<VEXSettingRepository*>(VEXSysSettingRepository::GetRepository(name));
}

void VEXSysSettingRepository::StartAfresh() {
  for (const auto& [name, repository] : AllRepositories())
    repository->Load();
  VEXFreshStart::Run();
}

bool VEXSysSettingRepository::Load() {
  VEXSettingFile::Entries entries;
  const std::string path = VEXSettingFile::PathOf(_name);
  const bool good = path.empty() || VEXSettingFile::Read(path, entries);
  _values.clear();
  for (auto& [key, value] : entries)
    _values[key] = std::move(value);
  _committed = _values;
  GetLastSaved(_name) = Entries(_values.begin(), _values.end());
  return good;
}

VEXSettingValue* VEXSysSettingRepository::Find(std::string_view key) {
  const auto found = _values.find(key);
  return found == _values.end() ? nullptr : &found->second;
}

template <class T> int VEXSysSettingRepository::ReadAttr(std::string_view key, T* values, int count) {
  const VEXSettingValue* stored = Find(key);
  if (!stored || stored->IsEmpty() || !values)
    return -1;
  if constexpr (KindOf<T>() == Kind::Text) {
    const int read = std::min<int>(count, static_cast<int>(stored->texts.size()));
    std::copy_n(stored->texts.begin(), std::max(read, 0), values);
    return stored->kind == Kind::Text ? read : -1;
  } else {
    const int read = std::min<int>(count, static_cast<int>(stored->numbers.size()));
    for (int i = 0; i < read; ++i)
      values[i] = Convert<T>(stored->numbers[i], stored->kind);
    return stored->kind == Kind::Text ? -1 : read;
  }
}

template <class T> int VEXSysSettingRepository::WriteAttr(const char* key, const T* values, int count) {
  if (!key || !*key || !values || count < 1)
    return -1;
  if (const VEXSettingValue* stored = Find(key); stored && stored->locked)
    return -1;
  VEXSettingValue value{.kind = KindOf<T>()};
  if constexpr (KindOf<T>() == Kind::Text)
    value.texts.assign(values, values + count);
  else
    value.numbers.assign(values, values + count);
  _values[key] = std::move(value);
  return count;
}

template int VEXSysSettingRepository::ReadAttr(std::string_view, int*, int);
template int VEXSysSettingRepository::ReadAttr(std::string_view, unsigned*, int);
template int VEXSysSettingRepository::ReadAttr(std::string_view, float*, int);
template int VEXSysSettingRepository::ReadAttr(std::string_view, double*, int);
template int VEXSysSettingRepository::ReadAttr(std::string_view, VEXUnicodeString*, int);
template int VEXSysSettingRepository::WriteAttr(const char*, const int*, int);
template int VEXSysSettingRepository::WriteAttr(const char*, const unsigned*, int);
template int VEXSysSettingRepository::WriteAttr(const char*, const float*, int);
template int VEXSysSettingRepository::WriteAttr(const char*, const double*, int);
template int VEXSysSettingRepository::WriteAttr(const char*, const VEXUnicodeString*, int);

int VEXSysSettingRepository::IsPresent(const char* key, const char* type) {
  const VEXSettingValue* stored = Find(key);
  return stored && !stored->IsEmpty() && (!type || std::string_view(type) == TypeName(stored->kind));
}

int VEXSysSettingRepository::DeleteAttr(const char* key) {
  const VEXSettingValue* stored = Find(key);
  if (!stored || stored->locked)
    return -1;
  _values.erase(key);
  return 1;
}

std::vector<std::string> VEXSysSettingRepository::GetKeys() const {
  std::vector<std::string> keys;
  for (const auto& [key, value] : _values)
    if (!value.IsEmpty())
      keys.push_back(key);
  std::sort(keys.begin(), keys.end());
  return keys;
}

int VEXSysSettingRepository::Commit() {
  _committed = _values;
  return 1;
}

int VEXSysSettingRepository::Rollback() {
  _values = _committed;
  return 0;
}

/// Only what was changed here goes into the file.
int VEXSysSettingRepository::SaveRepository() {
  Commit();
  const std::string path = VEXSettingFile::PathOf(_name);
  VEXSettingFile::Entries read;
  if (path.empty())
    return 0;
  if (!VEXSettingFile::Read(path, read))
    return -1;
  Entries file(read.begin(), read.end()), &before = GetLastSaved(_name);
  const Entries now(_values.begin(), _values.end());
  Entries known = before;
  known.insert(now.begin(), now.end());
  for (const auto& [key, any] : known) {
    const auto ours = FindIn(now, key), last = FindIn(before, key);
    if (ours == last)
      continue;
    if (const auto joined = Join(FindIn(file, key), ours, last))
      file[key] = *joined;
    else
      file.erase(key);
  }
  if (!VEXSettingFile::Write(path, {file.begin(), file.end()}))
    return -1;
  before = now;
  return 0;
}

int VEXSysSettingRepository::ResetToAdminValues(const VEXString* keys, int count) {
  if (!keys)
    std::erase_if(_values, [](const auto& entry) { return !entry.second.locked; });
  for (int i = 0; keys && i < count; ++i)
    DeleteAttr(keys[i].ConvertToChar());
  return 1;
}

int VEXSysSettingRepository::Lock(const char* key) {
  if (!key || !*key)
    return -1;
  VEXSettingValue& stored = _values[key];
  stored.locked = true;
  _committed[key] = stored;
  return 1;
}

int VEXSysSettingRepository::Unlock(const char* key) {
  VEXSettingValue* stored = Find(key);
  if (!stored)
    return -1;
  if (stored->IsEmpty()) {
    _committed.erase(key);
    _values.erase(key);
  } else if (stored->locked) {
    stored->locked = _committed[key].locked = false;
  }
  return 1;
}

int VEXSysSettingRepository::GetInfo(const char* key, VEXSettingInfo& info) {
  const VEXSettingValue* stored = Find(key);
  if (!stored)
    return -1;
  info.lock = stored->locked ? 'L' : 'V';
  info.count = static_cast<int>(stored->numbers.size() + stored->texts.size());
  return 1;
}
