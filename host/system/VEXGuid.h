/*
 * Defines a 16-byte identifier and two constexpr ways to make one: parsing its registry form, or
 * hashing a name, so that equal names give equal identifiers in every run. Equality and a hash
 * functor let identifiers serve as keys of unordered maps.
 */
#pragma once

#include <cstddef>
#include <cstdint>

/// The identifier of a class or an interface.
struct GUID {
  std::uint32_t Data1 = 0;
  std::uint16_t Data2 = 0;
  std::uint16_t Data3 = 0;
  std::uint8_t Data4[8] = {};

  friend constexpr bool operator==(const GUID&, const GUID&) = default;
};

namespace vex_guid {
constexpr int DigitOf(char c) {
  if (c >= '0' && c <= '9')
    return c - '0';
  if (c >= 'A' && c <= 'F')
    return c - 'A' + 10;
  if (c >= 'a' && c <= 'f')
    return c - 'a' + 10;
  return -1;
}
} // namespace vex_guid

/// Reads the registry form, "{7B03CDDC-5D99-457F-A22B-191FBB5FA1D1}".
constexpr GUID VEXGuid(const char* registryForm) {
  std::uint8_t bytes[16] = {};
  int digits = 0;
  for (; *registryForm && digits < 32; ++registryForm) {
    const int digit = vex_guid::DigitOf(*registryForm);
    // Braces and hyphens are skipped, as is any other character that is no hex digit. With fewer
    // than 32 digits the remaining bytes stay zero.
    if (digit < 0)
      continue;
    // Two digits fill a byte: "7B" gives 7, then 7 * 16 + 11 = 123.
    bytes[digits / 2] = static_cast<std::uint8_t>(bytes[digits / 2] * 16 + digit);
    ++digits;
  }
  GUID id;
  id.Data1 = std::uint32_t(bytes[0]) << 24 | std::uint32_t(bytes[1]) << 16 | std::uint32_t(bytes[2]) << 8 | bytes[3];
  id.Data2 = static_cast<std::uint16_t>(bytes[4] << 8 | bytes[5]);
  id.Data3 = static_cast<std::uint16_t>(bytes[6] << 8 | bytes[7]);
  for (int i = 0; i < 8; ++i)
    id.Data4[i] = bytes[8 + i];
  return id;
}

/// The identifier of a class that has none of its own: it follows from the name.
constexpr GUID VEXGuidOfName(const char* name) {
  // Two separate running hashes supply 64 bits each. Changing a constant changes the identifiers
  // of all named classes.
  std::uint64_t high = 14695981039346656037ull, low = 1099511628211ull;
  for (; *name; ++name) {
    high = (high ^ static_cast<unsigned char>(*name)) * 1099511628211ull;
    low = (low + static_cast<unsigned char>(*name)) * 6364136223846793005ull + 1442695040888963407ull;
  }
  GUID id;
  id.Data1 = static_cast<std::uint32_t>(high >> 32);
  id.Data2 = static_cast<std::uint16_t>(high >> 16);
  id.Data3 = static_cast<std::uint16_t>(high);
  for (int i = 0; i < 8; ++i)
    id.Data4[i] = static_cast<std::uint8_t>(low >> (8 * i));
  return id;
}

struct VEXGuidHash {
  std::size_t operator()(const GUID& id) const {
    std::size_t value = std::size_t(id.Data1) << 32 | std::size_t(id.Data2) << 16 | id.Data3;
    for (std::uint8_t byte : id.Data4)
      value = value * 1099511628211ull ^ byte;
    return value;
  }
};
