#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

#include "VEXBaseUnknown.h"

[[noreturn]] void VEXThrowNullHandle(const char* className);

/// A counted handle. Made from an object of another type it asks it for its own interface and is null without answer.
template <class T> class VEXVar {
public:
  VEXVar() = default;
  VEXVar(std::nullptr_t) {}
  VEXVar(const VEXVar& other) : VEXVar(other._object) {}
  VEXVar(VEXVar&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
  template <class U> VEXVar(U* object) : _object(Ask(object)) {}
  template <class U> VEXVar(const VEXVar<U>& other) : _object(Ask(static_cast<U*>(other))) {}
  ~VEXVar() {
    if (_object)
      _object->Release();
  }
  VEXVar& operator=(VEXVar other) noexcept {
    std::swap(_object, other._object);
    return *this;
  }

  operator T*() const { return _object; }
  T* operator->() const { // VEXError on null
    if (!_object)
      VEXThrowNullHandle(T::ClassName());
    return _object;
  }

  static VEXVar Take(T* object) { // takes over a reference
    VEXVar taken;
    taken._object = object;
    return taken;
  }
  T** Out() { // for out-parameters that hand over a reference
    *this = VEXVar();
    return &_object;
  }
  T* Give() { return std::exchange(_object, nullptr); } // hands the reference to the caller

private:
  template <class U> static T* Ask(U* object) {
    if (!object)
      return nullptr;
    if constexpr (std::is_convertible_v<U*, T*>) {
      object->AddRef();
      return object;
    } else {
      void* answer = nullptr;
      if (FAILED(object->QueryInterface(T::ClassId(), &answer)) || !answer)
        return nullptr;
      auto* found = static_cast<VEXBaseUnknown*>(answer);
      auto* typed = dynamic_cast<T*>(found);
      if (!typed)
        found->Release();
      return typed;
    }
  }

  T* _object = nullptr;
};

/// The same object, whatever the interfaces.
template <class T, class U> bool operator==(const VEXVar<T>& left, const VEXVar<U>& right) {
  return left == static_cast<U*>(right);
}
template <class T, class U> bool operator==(const VEXVar<T>& left, U* right) {
  const VEXBaseUnknown* a = static_cast<T*>(left);
  const VEXBaseUnknown* b = right;
  return a == b || (a && b && a->IsEqual(b));
}
template <class T> bool operator==(const VEXVar<T>& left, std::nullptr_t) { return !static_cast<T*>(left); }
