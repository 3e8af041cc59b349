#pragma once

#include <utility>

#include "VEXGeoFactory.h"

/// Geometry or a body that only a computation needs: it leaves its factory with the block, unless it is kept.
template <class T> class VEXTemporary {
public:
  VEXTemporary() = default;
  explicit VEXTemporary(T* object, int mode = 0, VEXHDKJournalList* journal = nullptr)
      : _object(object), _mode(mode), _journal(journal) {}
  VEXTemporary(VEXTemporary&&) noexcept = default;
  VEXTemporary& operator=(VEXTemporary other) noexcept { // the former one leaves
    std::swap(_object, other._object);
    std::swap(_mode, other._mode);
    std::swap(_journal, other._journal);
    return *this;
  }
  ~VEXTemporary() {
    if (VEXGeoFactory* factory = _object ? _object->GetContainer() : nullptr)
      factory->Remove(_object, _mode, _journal);
  }
  T* Keep() {
    T* kept = _object;
    _object = nullptr;
    return kept;
  }
  operator T*() const { return _object; }
  T* operator->() const { return _object.operator->(); }

private:
  VEXVar<T> _object;
  int _mode = 0;
  VEXHDKJournalList* _journal = nullptr;
};
