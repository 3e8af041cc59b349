#pragma once

#include <map>

#include "VEXIVisProperties.h"

/// Visual properties ready made: data extensions of shown objects derive from it. What is set is seen at the next
/// drawing; nothing is published.
class VEXVisProperties : public VEXClass<VEXVisProperties, VEXIVisProperties> {
public:
  HRESULT GetPropertiesAtt(VEXVisPropertiesValues&, int kind, int geometry = 0, VEXPathElement* = nullptr,
                           int = 0) override;
  HRESULT SetPropertiesAtt(const VEXVisPropertiesValues&, int kind, int geometry = 0, VEXPathElement* = nullptr,
                           int = 0) override;

  /// What is set for a time masks what is stored, and is never saved.
  void SetTemporary(const VEXVisPropertiesValues&, int kind);
  void ResetTemporary();

private:
  using Values = std::map<std::pair<int, int>, VEXVisPropertiesValues>; // by kind and geometry
  void TellChange(int kind);
  Values _values, _temporary;
};
