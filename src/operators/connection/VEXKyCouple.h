/*
 * Set stores two pointers together or clears both: when either is null, neither is kept, and the
 * answer is still S_OK.
 */
#pragma once

#include "VEXGeoFactory.h"

/// Two inputs that only count together.
template <class T> class VEXKyCouple {
public:
  HRESULT Set(T* first, T* second) {
    _first = second ? first : nullptr;
    _second = first ? second : nullptr;
    return S_OK;
  }
  HRESULT SetFirst(T* first) {
    _first = first;
    return S_OK;
  }
  T* GetFirst() const { return _first; }
  T* GetSecond() const { return _second; }

private:
  VEXVar<T> _first, _second;
};
