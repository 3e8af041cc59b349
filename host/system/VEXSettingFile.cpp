#include "VEXSettingFile.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <limits>
#include <optional>
#include <sstream>
#include <unistd.h>

#include "VEXByteOrderMark.h"

namespace {

namespace fs = std::filesystem;

constexpr char hexDigits[] = "0123456789ABCDEF";

/// Percent-encodes what `isPlain` refuses.
template <class F> std::string Encode(std::string_view text, F isPlain) {
  std::string encoded;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    if (isPlain(byte))
      encoded += c;
    else
      encoded.append({'%', hexDigits[byte >> 4], hexDigits[byte & 15]});
  }
  return encoded;
}

bool IsWordCharacter(unsigned char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_' || c == '-';
}

/// One word of a line: no blanks, nothing that cannot be printed.
std::string ToWord(std::string_view text) {
  return "'" + Encode(text, [](unsigned char c) { return c > ' ' && c != '%' && c != 0x7F; });
}

std::optional<std::string> FromWord(const std::string& word) {
  if (word.empty() || word[0] != '\'')
    return std::nullopt;
  std::string text;
  for (std::size_t i = 1; i < word.size(); ++i) {
    if (word[i] != '%') {
      text += word[i];
      continue;
    }
    unsigned byte = 0;
    const char* digits = word.data() + i + 1;
    if (i + 2 >= word.size() || std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2)
      return std::nullopt;
    text += static_cast<char>(byte);
    i += 2;
  }
  return text;
}

std::string NumberWord(double number) {
  char buffer[32];
  return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}

bool IsWhole(double number) {
  return std::trunc(number) == number && number >= std::numeric_limits<int>::min() &&
         number <= std::numeric_limits<unsigned>::max();
}

std::optional<double> ReadNumber(const std::string& word, VEXSettingValue::Kind kind) {
  double number = 0;
  const auto result = std::from_chars(word.data(), word.data() + word.size(), number);
  const bool mustBeWhole = kind == VEXSettingValue::Kind::Int || kind == VEXSettingValue::Kind::Unsigned;
  if (result.ec != std::errc() || result.ptr != word.data() + word.size() || !std::isfinite(number) ||
      (mustBeWhole && !IsWhole(number)))
    return std::nullopt;
  return number;
}

/// kind lock 'key count value … ;   the last word tells a whole line from one that was cut off
std::string ToLine(const std::string& key, const VEXSettingValue& value) {
  std::ostringstream line;
  line.imbue(std::locale::classic());
  line << static_cast<char>(value.kind) << ' ' << (value.locked ? 'L' : 'V') << ' ' << ToWord(key) << ' '
       << value.numbers.size() + value.texts.size();
  for (const double number : value.numbers)
    line << ' ' << NumberWord(number);
  for (const VEXUnicodeString& text : value.texts)
    line << ' ' << ToWord(text.ConvertToChar());
  line << " ;\n";
  return line.str();
}

std::optional<std::pair<std::string, VEXSettingValue>> FromLine(const std::string& line) {
  std::istringstream words(line);
  words.imbue(std::locale::classic());
  std::string kind, lock, key, word;
  std::size_t count = 0;
  if (!(words >> kind >> lock >> key >> count) || (count == 0 && lock != "L") || kind.size() != 1 ||
      !std::strchr("iufdt", kind[0]) || (lock != "L" && lock != "V"))
    return std::nullopt;
  VEXSettingValue value{.kind = static_cast<VEXSettingValue::Kind>(kind[0]), .locked = lock == "L"};
  for (; count > 0 && words >> word; --count) {
    if (value.kind == VEXSettingValue::Kind::Text) {
      const auto text = FromWord(word);
      if (!text)
        return std::nullopt;
      value.texts.emplace_back(text->c_str());
    } else {
      const auto number = ReadNumber(word, value.kind);
      if (!number)
        return std::nullopt;
      value.numbers.push_back(*number);
    }
  }
  const auto name = FromWord(key);
  if (count > 0 || !name || !(words >> word) || word != ";" || words >> word)
    return std::nullopt;
  return std::pair(*name, value);
}

/// Where links lead, also when nothing is there yet.
fs::path FollowLinks(fs::path path) {
  constexpr int most = 40; // they may lead in a circle
  std::error_code problem;
  for (int links = 0; links < most && fs::is_symlink(path, problem); ++links)
    path = path.parent_path() / fs::read_symlink(path, problem);
  return path;
}

} // namespace

std::string VEXSettingFile::NameOf(std::string_view repository) { return Encode(repository, IsWordCharacter); }

std::string VEXSettingFile::PathOf(const std::string& repository) {
  const char* folder = std::getenv("VEXSettingPath");
  if (!folder || !*folder)
    return {};
  return (fs::path(folder) / (NameOf(repository) + ".settings")).string();
}

bool VEXSettingFile::Read(const std::string& path, Entries& entries) {
  std::error_code problem;
  if (!fs::exists(path, problem))
    return !problem;
  std::ifstream file(path, std::ios::binary);
  if (!fs::is_regular_file(path, problem) || !file)
    return false;
  VEXSkipByteOrderMark(file);
  for (std::string line; std::getline(file, line);)
    if (auto entry = FromLine(line))
      entries.push_back(*std::move(entry));
  return !file.bad();
}

bool VEXSettingFile::Write(const std::string& path, const Entries& entries) {
  std::error_code problem;
  if (fs::exists(path, problem) && !std::fstream(path, std::ios::in | std::ios::out))
    return false; // protected: a new file in its place would pass over that
  const fs::path target = FollowLinks(path);
  fs::create_directories(target.parent_path(), problem);
  const std::string draft = target.string() + "." + std::to_string(getpid());
  std::ofstream file(draft, std::ios::binary | std::ios::trunc);
  for (const auto& [key, value] : entries)
    file << ToLine(key, value);
  file.close();
  if (file)
    fs::rename(draft, target, problem);
  if (file && !problem)
    return true;
  fs::remove(draft, problem);
  return false;
}
