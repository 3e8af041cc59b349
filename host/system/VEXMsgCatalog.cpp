/*
 * Loads the texts of a catalogue from its built-in content, then from a .msg file, and looks up
 * keys in the result. Define only stores content; GetTexts parses it when a catalogue is first
 * loaded, and later loads share the map. A shared map is never changed: additions go into a copy,
 * so objects that loaded it earlier keep their texts.
 */
#include "VEXMsgCatalog.h"

#include <fstream>
#include <sstream>
#include <utility>

#include "VEXByteOrderMark.h"
#include "VEXEnvironment.h"
#include "VEXSettingFile.h"

namespace {

using Texts = std::map<std::string, VEXUnicodeString, std::less<>>;

std::string Trim(const std::string& text) {
  const std::size_t first = text.find_first_not_of(" \t\r");
  return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

std::string Unescape(const std::string& text) {
  static constexpr std::string_view signs = "ns\\", meant = "\n \\";
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // The two strings run in parallel: for a backslash and n, sign is 0 and meant[0] is a newline.
    // An unknown escape or a backslash at the very end stays as written.
    const std::size_t sign = text[i] == '\\' && i + 1 < text.size() ? signs.find(text[i + 1]) : signs.npos;
    plain += sign == signs.npos ? text[i] : meant[sign];
    i += sign != signs.npos;
  }
  return plain;
}

void Parse(std::istream& lines, Texts& texts) {
  for (std::string line; std::getline(lines, line);) {
    const std::size_t sign = line.find('=');
    const std::string key = Trim(line.substr(0, sign));
    // Trimming comes before unescaping, or the blanks that \s stands for would be cut off again.
    // When a key recurs, the later line wins.
    if (sign != std::string::npos && !key.empty() && key[0] != '#')
      texts.insert_or_assign(key, VEXUnicodeString(Unescape(Trim(line.substr(sign + 1))).c_str()));
  }
}

/// A built-in catalogue. Most are never asked for, and all are defined while libraries are loaded: it is read when
/// first needed.
class BuiltIn {
public:
  static BuiltIn* Find(std::string_view name) {
    const auto found = All().find(name);
    return found == All().end() ? nullptr : &found->second;
  }
  // The added newline keeps the last line of one content apart from the first of the next when a
  // catalogue is defined in several pieces.
  static void Define(const char* name, const char* content) { All()[name]._unread.append(content) += '\n'; }

  std::shared_ptr<const Texts> GetTexts() {
    if (!_unread.empty()) {
      // Content defined after an earlier read is parsed on top of a copy of the texts read so far.
      const auto texts = _texts ? std::make_shared<Texts>(*_texts) : std::make_shared<Texts>();
      std::istringstream lines(std::exchange(_unread, {}));
      Parse(lines, *texts);
      _texts = texts;
    }
    return _texts;
  }

private:
  using Catalogues = std::map<std::string, BuiltIn, std::less<>>;
  static Catalogues& All() {
    static Catalogues& all = *new Catalogues;
    return all;
  }
  std::string _unread;
  std::shared_ptr<const Texts> _texts;
};

} // namespace

void VEXMsgCatalog::Define(const char* catalogue, const char* content) { BuiltIn::Define(catalogue, content); }

int VEXMsgCatalog::LoadMsgCatalog(const VEXString& name) {
  // Drops the former catalogue first, so a failed load leaves no texts behind.
  _texts.reset();
  if (name.IsEmpty())
    return 0;
  if (BuiltIn* builtIn = BuiltIn::Find(name.ConvertToChar()))
    _texts = builtIn->GetTexts();
  const VEXString file =
      VEXFindPath((VEXSettingFile::NameOf(name.ConvertToChar()) + ".msg").c_str(), VEXGetEnv("VEXMsgPath"));
  if (!file.IsEmpty()) {
    // The file's lines go over a copy of the built-in texts, so keys that the file lacks keep
    // their built-in text.
    const auto texts = _texts ? std::make_shared<Texts>(*_texts) : std::make_shared<Texts>();
    std::ifstream lines(file.ConvertToChar());
    VEXSkipByteOrderMark(lines);
    Parse(lines, *texts);
    _texts = texts;
  }
  return _texts != nullptr;
}

int VEXMsgCatalog::GetMsg(const VEXString& key, VEXUnicodeString& text) const {
  if (!_texts)
    return 0;
  const auto found = _texts->find(std::string_view(key.ConvertToChar()));
  if (found == _texts->end())
    return 0;
  text = found->second;
  return 1;
}

VEXUnicodeString VEXMsgCatalog::GetCatalogMsg(const VEXString& key, const VEXUnicodeString& byDefault) const {
  VEXUnicodeString text = byDefault;
  // The result can be ignored: without the key, text still holds the default.
  GetMsg(key, text);
  return text;
}

VEXUnicodeString VEXMsgCatalog::BuildMessage(const VEXString& catalogue, const VEXString& key,
                                             const VEXUnicodeString& byDefault) {
  VEXMsgCatalog texts;
  texts.LoadMsgCatalog(catalogue);
  return texts.GetCatalogMsg(key, byDefault);
}
