#pragma once

#include <string>
#include <string_view>

/// What both kinds of text do. Texts are UTF-8; positions and lengths count characters, from 1.
class VEXText {
public:
  int IsEmpty() const { return _bytes.empty(); }
  int GetLength() const;
  const char* ConvertToChar() const { return _bytes.c_str(); } // valid until the text changes
  int Find(const char* part) const;                            // 0 = absent
  void Insert(const char* part, int position);                 // before that character
  void CutTo(int length);                                      // drops what follows so many characters

  /// The bytes as they are when they are valid UTF-8; otherwise what is not is read as Windows-1252.
  static std::string ToUtf8(std::string_view bytes);

protected:
  VEXText() = default;
  explicit VEXText(const char* text) {
    if (text)
      _bytes = ToUtf8(text);
  }

  std::string _bytes;
};

/// The operators of a kind of text.
template <class Text> class VEXTextOf : public VEXText {
public:
  Text& Append(const Text& other) {
    _bytes += other._bytes;
    return static_cast<Text&>(*this);
  }
  Text& operator+=(const Text& other) { return Append(other); }
  friend Text operator+(Text left, const Text& right) { return left.Append(right); }
  friend bool operator==(const Text& left, const Text& right) { return left._bytes == right._bytes; }
  friend bool operator<(const Text& left, const Text& right) { return left._bytes < right._bytes; }

protected:
  using VEXText::VEXText;
};
