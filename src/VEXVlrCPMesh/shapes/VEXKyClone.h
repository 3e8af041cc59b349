#pragma once

#include "VEXCloneManager.h"
#include "VEXXHContext.h"

/// A copy in the factory with geometry of its own; null where there can't be one.
template <class T> T* VEXKyClone(VEXGeoFactory* factory, T* original) {
  VEXGeometry* image = nullptr;
  VEXXHContext::Run([&] {
    VEXCloneManager copy(factory, 100);
    copy.Add(original);
    copy.Run();
    image = copy.ReadImage(original);
  });
  return dynamic_cast<T*>(image);
}
