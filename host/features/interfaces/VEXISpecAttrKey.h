#pragma once

/// An attribute of a feature: kind 23 a feature, 25 a list. The feature owns it.
class VEXISpecAttrKey {
public:
  virtual ~VEXISpecAttrKey() = default;
  virtual int GetKind() const = 0;
  virtual int GetElementKind() const = 0;
};
