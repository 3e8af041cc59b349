#pragma once

#include <map>

#include "VEXIVisProperties.h"

/// Visual properties ready made: data extensions of shown objects derive from it.
class VEXVisProperties : public VEXClass<VEXVisProperties, VEXIVisProperties> {
public:
  HRESULT GetPropertiesAtt(VEXVisPropertiesValues&, int kind, int geometry = 0, VEXPathElement* = nullptr,
                           int = 0) override;
  HRESULT SetPropertiesAtt(const VEXVisPropertiesValues&, int kind, int geometry = 0, VEXPathElement* = nullptr,
                           int = 0) override;

private:
  std::map<std::pair<int, int>, VEXVisPropertiesValues> _values; // by kind and geometry
};
