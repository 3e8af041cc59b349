#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "VEXUnicodeString.h"

/// The administrator's hold on a setting, and how many values it has.
struct VEXSettingInfo {
  signed char lock = 'V'; // 'V' free, 'L' locked
  int count = 0;
};

/// One stored value: numbers of one kind, or texts.
struct VEXSettingValue {
  enum class Kind : char { Int = 'i', Unsigned = 'u', Float = 'f', Double = 'd', Text = 't' };
  Kind kind = Kind::Int;
  std::vector<double> numbers;
  std::vector<VEXUnicodeString> texts;
  bool locked = false;

  bool IsEmpty() const { return numbers.empty() && texts.empty(); } // only a lock

  friend bool operator==(const VEXSettingValue&, const VEXSettingValue&) = default;
};

/// A named store of settings. All who ask for a name share one object, never freed, so a write is seen everywhere at
/// once. The stores live in text files in the folder of the environment variable "VEXSettingPath"; without it nothing
/// touches the disk and saving succeeds.
class VEXSysSettingRepository {
public:
  static VEXSysSettingRepository* GetRepository(const VEXString& name); // null when it cannot be opened

  /// How many values were read; -1 and untouched without the key. T is int, unsigned, float, double, VEXUnicodeString;
  /// numbers convert into each other.
  template <class T> int ReadAttr(std::string_view key, T* values, int count = 1);
  template <class T> int ReadAttr(const char* key, T* values, int count = 1) { // inline: a literal's length is known
    return key ? ReadAttr(std::string_view(key), values, count) : -1;
  }
  /// -1 when the key is locked or the arguments are no good.
  template <class T> int WriteAttr(const char* key, const T* values, int count = 1);
  int IsPresent(const char* key, const char* type); // type: "int", "unsigned int", "float", "double", "string", or null
  int DeleteAttr(const char* key);
  std::vector<std::string> GetKeys() const; // in order

  int Commit();         // 1: the mark to which Rollback returns
  int Rollback();       // 0
  int SaveRepository(); // commits and writes the file; 0, or -1 when it could not be written
  /// Keeps the administrator's values, those of locked keys, and removes the others; without keys all of them. 1
  int ResetToAdminValues(const VEXString* keys = nullptr, int count = 0);

  /// A locked value stays, whatever is written, rolled back or reset; without one, readers keep their default.
  int Lock(const char* key);
  int Unlock(const char* key);
  int GetInfo(const char* key, VEXSettingInfo&);

  void Release() {} // repositories are never freed

  /// All repositories as at the start of a process; pointers stay good.
  static void StartAfresh();

protected:
  explicit VEXSysSettingRepository(const std::string& name) : _name(name) {}

private:
  struct Hash { // settings are read at mouse moves
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const {
      std::uint64_t hash = text.size();
      const auto mix = [&hash](const char* part, auto letters) {
        std::memcpy(&letters, part, sizeof letters);
        hash = (hash ^ letters) * 0x9E3779B97F4A7C15;
        hash ^= hash >> 32;
      };
      const char *at = text.data(), *end = at + text.size();
      if (text.size() >= 8) {
        for (; end - at > 8; at += 8)
          mix(at, std::uint64_t());
        mix(end - 8, std::uint64_t()); // some letters twice
      } else {
        for (; at < end; ++at)
          mix(at, std::uint8_t());
      }
      return hash;
    }
  };
  using Values = std::unordered_map<std::string, VEXSettingValue, Hash, std::equal_to<>>;

  bool Load();
  VEXSettingValue* Find(std::string_view key);
  VEXSettingValue* Find(const char* key) { return key ? Find(std::string_view(key)) : nullptr; }

  std::string _name;
  Values _values, _committed; // a locked value is the same in both
};

/// The same store under its other names.
class VEXSettingRepository : public VEXSysSettingRepository {
public:
  static VEXSettingRepository* GetRepository(const VEXString& name);
  template <class T> int ReadSetting(const char* key, T* values, int count = 1) { return ReadAttr(key, values, count); }
  template <class T> int WriteSetting(const char* key, const T* values, int count = 1) {
    return WriteAttr(key, values, count);
  }

private:
  friend class VEXSysSettingRepository;
  using VEXSysSettingRepository::VEXSysSettingRepository;
};
