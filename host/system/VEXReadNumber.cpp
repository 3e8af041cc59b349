#include "VEXReadNumber.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <cstring>
#include <string>

const char* VEXReadNumber(const char* text, double& number) {
  constexpr const char* blanks = " \t\n\r\f\v\u00A0\u202F"; // the last two stand between thousands
  const char* first = text + std::strspn(text, blanks);
  if (*first == '+' && first[1] != '-')
    ++first;
  const char* const last = first + std::strspn(first, "-+0123456789.,eE");
  std::string plain(first, last);
  if (const std::size_t comma = plain.find(',');
      comma != std::string::npos && comma > 0 && std::isdigit(plain[comma - 1]) && plain.find('.') == std::string::npos)
    plain[comma] = '.';
  double read = 0;
  const auto result = std::from_chars(plain.data(), plain.data() + plain.size(), read);
  if (result.ec != std::errc() || !std::isfinite(read))
    return nullptr;
  const char* end = first + (result.ptr - plain.data());
  if (*end == ',' || *end == '.' || end[-1] == ',')
    return nullptr;
  if (const char* next = end + std::strspn(end, blanks); next > end && std::isdigit(static_cast<unsigned char>(*next)))
    return nullptr; // 1 234 isn't 1
  number = read;
  return end;
}
