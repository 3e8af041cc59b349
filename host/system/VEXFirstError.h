#pragma once

#include <exception>
#include <utility>

/// For acts that must all be done, whatever becomes of the others: the first exception goes on at the end.
class VEXFirstError {
public:
  template <class Act> void Run(Act act) {
    try {
      act();
    } catch (...) {
      Keep();
    }
  }
  void Keep() { // inside a handler
    if (!_first)
      _first = std::current_exception();
  }
  void Throw() {
    if (_first)
      std::rethrow_exception(std::exchange(_first, nullptr));
  }

private:
  std::exception_ptr _first;
};
