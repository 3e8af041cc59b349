#pragma once

#include "VEXISpecObject.h"

/// Features, each once, in the order in which they came.
class VEXOsmSetOfVEXISpecObject {
public:
  int Contains(const VEXISpecObject_var& feature) const { return _features.Locate(feature) != 0; }
  void Add(const VEXISpecObject_var& feature) {
    if (feature && !Contains(feature))
      _features.Append(feature);
  }
  void Add(const VEXOsmSetOfVEXISpecObject& others) {
    for (const VEXISpecObject_var& feature : others._features)
      Add(feature);
  }
  const VEXListValVEXISpecObject_var& GetFeatures() const { return _features; }

private:
  VEXListValVEXISpecObject_var _features;
};
