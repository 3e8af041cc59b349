/*
 * Keeps a set of numbers in two 64-bit words, one bit for each, so that union and intersection are
 * plain bit operations.
 */
#pragma once

#include <cstdint>

/// A set of menu items, by their numbers from 0 to 127.
class VEXKyContextualMenuData {
public:
  VEXKyContextualMenuData() = default;
  // The range is tested before the shift, since shifting by a negative count or by 64 and more is
  // undefined. Item 70 becomes bit 6 of _high.
  VEXKyContextualMenuData(const int& item) // any other number: none
      : _high(item >= 64 && item < 128 ? std::uint64_t(1) << (item - 64) : 0),
        _low(item >= 0 && item < 64 ? std::uint64_t(1) << item : 0) {}

  // Tells whether the set has an item, so a & b can be tested directly for a common one.
  operator unsigned char() const { return (_high | _low) != 0; }
  friend VEXKyContextualMenuData operator|(const VEXKyContextualMenuData& a, const VEXKyContextualMenuData& b) {
    return {a._high | b._high, a._low | b._low};
  }
  friend VEXKyContextualMenuData operator&(const VEXKyContextualMenuData& a, const VEXKyContextualMenuData& b) {
    return {a._high & b._high, a._low & b._low};
  }

private:
  VEXKyContextualMenuData(std::uint64_t high, std::uint64_t low) : _high(high), _low(low) {}

  std::uint64_t _high = 0, _low = 0;
};
