#pragma once

#include <ios>
#include <locale>

/// While it lives, a stream writes and reads numbers as files have them, whatever the language of the application.
class VEXPlainNumbers {
public:
  explicit VEXPlainNumbers(std::ios& stream) : _stream(stream), _before(stream.imbue(std::locale::classic())) {}
  VEXPlainNumbers(const VEXPlainNumbers&) = delete;
  ~VEXPlainNumbers() { _stream.imbue(_before); }

private:
  std::ios& _stream;
  const std::locale _before;
};
