#pragma once

#include <utility>

#include "VEXCommand.h"

/// Leads to a command that may end first, and then nowhere. It holds nothing back: a reference would keep alive what
/// that command ends when it goes.
template <class T = VEXCommand> class VEXCommandLink {
public:
  VEXCommandLink(T* to = nullptr) : _to(to), _mark(to ? new VEXCommand(to, "Link") : nullptr) {}
  VEXCommandLink(const VEXCommandLink&) = delete;
  VEXCommandLink& operator=(T* to) {
    VEXCommandLink other(to);
    std::swap(_to, other._to);
    std::swap(_mark, other._mark);
    return *this;
  }
  ~VEXCommandLink() {
    if (_mark)
      _mark->RequestDelayedDestruction();
  }
  T* Get() const { return _mark && !_mark->IsEnding() ? _to : nullptr; }
  operator T*() const { return Get(); }

private:
  T* _to;
  VEXCommand_var _mark; // stands below the command and is ended with it
};
