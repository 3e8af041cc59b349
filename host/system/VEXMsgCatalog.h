#pragma once

#include <map>
#include <memory>
#include <string>

#include "VEXUnicodeString.h"

/// The texts that people read, by dotted key. Catalogues are built into the libraries; files of the same name (with the
/// ending .msg) along "VEXMsgPath" override them, key by key. Texts take no parameters.
class VEXMsgCatalog {
public:
  int LoadMsgCatalog(const VEXString& name);                 // 0 when unknown
  int GetMsg(const VEXString& key, VEXUnicodeString&) const; // 0 and untouched without the key
  VEXUnicodeString GetCatalogMsg(const VEXString& key, const VEXUnicodeString& byDefault = "") const;

  static VEXUnicodeString BuildMessage(const VEXString& catalogue, const VEXString& key,
                                       const VEXUnicodeString& byDefault = "");

  /// Lines "key = text"; a line that begins with # is a comment. In a text \n is a new line, and \s a blank that stays
  /// at its beginning or end, since callers append to texts.
  static void Define(const char* catalogue, const char* content);

private:
  using Texts = std::map<std::string, VEXUnicodeString, std::less<>>;
  std::shared_ptr<const Texts> _texts;
};
