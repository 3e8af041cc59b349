#include "VEXReadNumber.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <cstring>
#include <string>

const char* VEXReadNumber(const char* text, double& number) {
  const char* first = text + std::strspn(text, " \t\n\r\f\v");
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
  number = read;
  return end;
}
