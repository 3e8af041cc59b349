/*
 * Turns numbers into text and back, and trims and splits the text held in _bytes. A caller's
 * format is checked before it reaches snprintf, and one that does not fit gives way to the
 * default. Printing runs under the "C" locale, so the decimal sign is a point whatever the user's
 * settings.
 */
#include "VEXUnicodeString.h"

#include <cmath>
#include <cstdio>
#include <cstring>
#include <locale.h>

#include "VEXReadNumber.h"
#include "VEXScopeExit.h"

namespace {

constexpr const char* blanks = " \t\r\n\f\v";

/// Plain text with one conversion of the given kinds, without "*" and length modifiers?
bool HasOneConversion(const char* format, const char* kinds) {
  int conversions = 0;
  for (const char* c = format; *c; ++c) {
    if (*c != '%')
      continue;
    // "%%" prints a percent sign and takes no argument, so it does not count as a conversion.
    ++c;
    if (*c == '%')
      continue;
    c += std::strspn(c, "-+ #0");
    const std::size_t width = std::strspn(c, "0123456789");
    c += width;
    std::size_t precision = 0;
    if (*c == '.')
      c += 1 + (precision = std::strspn(c + 1, "0123456789"));
    // "%5.2f" passes for the kind f; "%ld" stops at the l and "%*d" at the star, and both are
    // refused. The end of the text is tested first because strchr would find the terminating null
    // in kinds.
    if (width > 3 || precision > 3 || !*c || !std::strchr(kinds, *c))
      return false;
    ++conversions;
  }
  return conversions == 1;
}

/// printf without regard to the locale
template <class Number> std::string Print(const char* format, Number number) {
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
  // uselocale affects only the calling thread, and the scope exit puts the former locale back on
  // every way out.
  const locale_t before = uselocale(plain);
  const VEXScopeExit restore([before] { uselocale(before); });
  // The first call only measures: 42 with "%d" gives 2. The second writes, with one more byte for
  // the terminating null.
  std::string text(static_cast<std::size_t>(std::snprintf(nullptr, 0, format, number)), '\0');
  std::snprintf(text.data(), text.size() + 1, format, number);
  return text;
}

} // namespace

void VEXUnicodeString::BuildFromNum(int number, const char* format) {
  _bytes = ToUtf8(Print(format && HasOneConversion(format, "di") ? format : "%d", number));
}

bool VEXUnicodeString::IsFormatOfDouble(const char* format) { return format && HasOneConversion(format, "eEfFgG"); }

void VEXUnicodeString::BuildFromNum(double number, const char* format) {
  const char* safe = IsFormatOfDouble(format) ? format : "%g";
  std::string text = Print(safe, number);
  // For example, -0.001 with "%.1f" gives "-0.0", which has no digit from 1 to 9 and is printed
  // again as "0.0".
  if (std::signbit(number) && std::isfinite(number) && text.find_first_of("123456789") == std::string::npos)
    text = Print(safe, 0.0); // what reads as zero has no sign
  _bytes = ToUtf8(text);
}

int VEXUnicodeString::ConvertToNum(double& number) const { return VEXReadNumber(_bytes.c_str(), number) != nullptr; }

void VEXUnicodeString::Strip() {
  // For text of blanks alone the search gives npos, and npos + 1 wraps to 0, so everything is
  // erased.
  _bytes.erase(_bytes.find_last_not_of(blanks) + 1);
  _bytes.erase(0, _bytes.find_first_not_of(blanks));
}

std::vector<VEXUnicodeString> VEXUnicodeString::Split(char separator) const {
  std::vector<VEXUnicodeString> parts;
  std::size_t begin = 0;
  // Empty parts are kept: "a;;b" gives "a", "" and "b", and an empty text gives one empty part.
  for (std::size_t end; (end = _bytes.find(separator, begin)) != std::string::npos; begin = end + 1)
    parts.emplace_back(_bytes.substr(begin, end - begin).c_str());
  parts.emplace_back(_bytes.substr(begin).c_str());
  return parts;
}
