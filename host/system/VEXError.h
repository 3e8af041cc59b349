#pragma once

#include "VEXResult.h"
#include "VEXUnicodeString.h"

#include <exception>

/// A failure that the host reports: thrown by value, caught by reference.
class VEXError : public std::exception {
public:
  VEXError(const VEXUnicodeString& text, int number = 0) : _text(text), _number(number) {}
  static VEXError OutOfMemory();

  const VEXUnicodeString& GetText() const { return _text; }
  int GetNumber() const { return _number; }
  int IsOutOfMemory() const { return _result == E_OUTOFMEMORY; }
  HRESULT GetReturn() const { return _result; } // E_OUTOFMEMORY or E_FAIL
  const char* what() const noexcept override { return _text.ConvertToChar(); }

private:
  VEXUnicodeString _text;
  int _number;
  HRESULT _result = E_FAIL;
};

/// The tolerances of a part cannot be trusted.
class VEXToleranceError : public VEXError {
public:
  using VEXError::VEXError;
};
