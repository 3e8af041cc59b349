#pragma once

#include "VEXClass.h"
#include "VEXVisPropertiesValues.h"

class VEXPathElement;

/// Reads and writes how an object wants to be seen, one property at a time.
class VEXIVisProperties : public VEXClass<VEXIVisProperties, VEXBaseUnknown> {
public:
  enum Kind { Colour = 0, Opacity = 1, Show = 7 };
  enum Geometry { Object = 0, Surfaces = 1, Lines = 2, Points = 3 };

  /// Only that property of the values is written. Surfaces, lines and points without a value have that of the object.
  virtual HRESULT GetPropertiesAtt(VEXVisPropertiesValues&, int kind, int geometry = 0, VEXPathElement* = nullptr,
                                   int = 0) = 0;
  virtual HRESULT SetPropertiesAtt(const VEXVisPropertiesValues&, int kind, int geometry = 0, VEXPathElement* = nullptr,
                                   int = 0) = 0;
};

using VEXIVisProperties_var = VEXVar<VEXIVisProperties>;
