#pragma once

#include <locale>

/// While it lives, the application speaks as many do that write 1.234,5.
struct DecimalCommas {
  struct Commas : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
  };
  const std::locale before = std::locale::global(std::locale(std::locale(), new Commas));
  ~DecimalCommas() { std::locale::global(before); }
};
