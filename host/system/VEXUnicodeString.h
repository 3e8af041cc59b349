#pragma once

#include "VEXString.h"

#include <vector>

/// What users read.
class VEXUnicodeString : public VEXTextOf<VEXUnicodeString> {
public:
  VEXUnicodeString(const char* text = nullptr) : VEXTextOf(text) {}
  VEXUnicodeString(const VEXString& text) : VEXTextOf(text.ConvertToChar()) {}

  /// Replaces the text by the number. The format is plain text with exactly one conversion that fits the number;
  /// anything else counts as the default one.
  void BuildFromNum(int number, const char* format = "%d");
  void BuildFromNum(double number, const char* format = "%g");
  static bool IsFormatOfDouble(const char* format);
  /// 1 when the text starts with a finite number, after blanks; the number is untouched otherwise.
  int ConvertToNum(double& number) const;

  void Strip(); // blanks at both ends
  std::vector<VEXUnicodeString> Split(char separator) const;
};

using VEXSysTSUnicodeString = VEXUnicodeString;
