#pragma once

#include "VEXUnicodeString.h"

/// A text that writes numbers short: five digits at most, and an exponent in steps of three.
class VEXKyUnicodeString {
public:
  VEXKyUnicodeString() = default;
  VEXKyUnicodeString(const VEXUnicodeString& text) : _text(text) {}
  explicit VEXKyUnicodeString(double value) { Set(value); }
  virtual ~VEXKyUnicodeString() = default;
  VEXKyUnicodeString(const VEXKyUnicodeString&) = default;
  VEXKyUnicodeString& operator=(const VEXKyUnicodeString&) = default;

  void Set(double value) { CreateNumericalText(value, _text); }
  operator const VEXUnicodeString&() const { return _text; }
  /// 12345.6 gives 12.345e3: digits are cut off, not rounded.
  static void CreateNumericalText(double value, VEXUnicodeString& text);

private:
  VEXUnicodeString _text;
};
