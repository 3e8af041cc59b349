#include "VEXText.h"

#include <algorithm>
#include <array>

namespace {

bool IsContinuation(char c) { return (static_cast<unsigned char>(c) & 0xC0) == 0x80; }

/// The length of the valid UTF-8 sequence that starts here, 0 when there is none.
std::size_t SequenceLength(std::string_view bytes) {
  const auto lead = static_cast<unsigned char>(bytes[0]);
  const std::size_t length = lead < 0x80                   ? 1
                             : lead >= 0xC2 && lead < 0xE0 ? 2
                             : (lead & 0xF0) == 0xE0       ? 3
                             : lead >= 0xF0 && lead < 0xF5 ? 4
                                                           : 0;
  if (length == 0 || bytes.size() < length || !std::all_of(bytes.begin() + 1, bytes.begin() + length, IsContinuation))
    return 0;
  const auto second = length > 1 ? static_cast<unsigned char>(bytes[1]) : 0;
  const bool overlong = (lead == 0xE0 && second < 0xA0) || (lead == 0xF0 && second < 0x90);
  const bool outside = (lead == 0xED && second >= 0xA0) || (lead == 0xF4 && second >= 0x90);
  return overlong || outside ? 0 : length;
}

void AppendCodePoint(std::string& text, unsigned code) {
  if (code < 0x80) {
    text += static_cast<char>(code);
  } else if (code < 0x800) {
    text += static_cast<char>(0xC0 | code >> 6);
    text += static_cast<char>(0x80 | (code & 0x3F));
  } else {
    text += static_cast<char>(0xE0 | code >> 12);
    text += static_cast<char>(0x80 | (code >> 6 & 0x3F));
    text += static_cast<char>(0x80 | (code & 0x3F));
  }
}

unsigned FromWindows1252(unsigned char byte) {
  static constexpr std::array<unsigned short, 32> high = {
      0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
      0x2039, 0x0152, 0x8D,   0x017D, 0x8F,   0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
      0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178};
  return byte >= 0x80 && byte < 0xA0 ? high[byte - 0x80] : byte;
}

/// Where character number `position` (from 1) begins; the end of the text past the last one.
std::size_t OffsetOf(const std::string& bytes, int position) {
  std::size_t offset = 0;
  for (int character = 1; character < position && offset < bytes.size(); ++character)
    do
      ++offset;
    while (offset < bytes.size() && IsContinuation(bytes[offset]));
  return offset;
}

int CountCharacters(std::string_view bytes) {
  return static_cast<int>(std::count_if(bytes.begin(), bytes.end(), [](char c) { return !IsContinuation(c); }));
}

} // namespace

std::string VEXText::ToUtf8(std::string_view bytes) {
  if (std::all_of(bytes.begin(), bytes.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; }))
    return std::string(bytes);
  std::string text;
  while (!bytes.empty()) {
    std::size_t length = SequenceLength(bytes);
    if (length > 0)
      text.append(bytes.substr(0, length));
    else
      AppendCodePoint(text, FromWindows1252(static_cast<unsigned char>(bytes[0])));
    bytes.remove_prefix(std::max<std::size_t>(length, 1));
  }
  return text;
}

int VEXText::GetLength() const { return CountCharacters(_bytes); }

int VEXText::Find(const char* part) const {
  const std::size_t offset = part ? _bytes.find(ToUtf8(part)) : std::string::npos;
  return offset == std::string::npos ? 0 : CountCharacters(std::string_view(_bytes).substr(0, offset)) + 1;
}

void VEXText::Insert(const char* part, int position) {
  if (part)
    _bytes.insert(OffsetOf(_bytes, position), ToUtf8(part));
}

void VEXText::CutTo(int length) { _bytes.erase(OffsetOf(_bytes, length + 1)); }
