#pragma once

#include <source_location>
#include <stdexcept>

/// An assertion that did not hold. It is no VEXError, so no protected block holds it.
class VEXFatalError : public std::logic_error {
public:
  VEXFatalError(const char* expression, const std::source_location& place);
  const char* GetFile() const { return _place.file_name(); }
  int GetLine() const { return static_cast<int>(_place.line()); }

private:
  std::source_location _place;
};

/// Throws a VEXFatalError whose text is "AssertionFailed:" and the expression.
inline void VEXAssert(bool holds, const char* expression,
                      std::source_location place = std::source_location::current()) {
  if (!holds)
    throw VEXFatalError(expression, place);
}
