#pragma once

#include <unordered_set>

#include "VEXISpecObject.h"

/// Features, each once, in the order in which they came.
class VEXOsmSetOfVEXISpecObject {
public:
  int Contains(const VEXISpecObject_var& feature) const { return feature && _objects.contains(feature->GetImpl()); }
  void Add(const VEXISpecObject_var& feature) {
    if (feature && _objects.insert(feature->GetImpl()).second)
      _features.Append(feature);
  }
  void Add(const VEXOsmSetOfVEXISpecObject& others) {
    for (const VEXISpecObject_var& feature : others._features)
      Add(feature);
  }
  const VEXListValVEXISpecObject_var& GetFeatures() const { return _features; }

private:
  VEXListValVEXISpecObject_var _features;
  std::unordered_set<const VEXBaseUnknown*> _objects; // the same, to find them
};
