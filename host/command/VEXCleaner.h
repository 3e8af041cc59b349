#pragma once

#include <type_traits>

#include "VEXBaseUnknown.h"

/// Takes over what must stay readable until the event is over. Null is ignored, the same object twice counts once.
class VEXCleaner {
public:
  template <class T> static void DeleteOnTransactionEnd(T* object) {
    static_assert(std::has_virtual_destructor_v<T>);
    if constexpr (std::is_base_of_v<VEXBaseUnknown, T>)
      Keep(object, [](void* it) { static_cast<T*>(it)->Release(); }); // its first reference
    else
      Keep(object, [](void* it) { delete static_cast<T*>(it); });
  }

private:
  static void Keep(void* object, void (*end)(void*));
};
