#pragma once

#include "VEXGraphicElementIntersection.h"
#include "VEXMathTransformation.h"
#include "VEXPathElement.h"

// What feature agents have for a value: the way to a feature or to a sub-element of one. Nothing comes from other parts
// here, so that neither how it was brought over nor the transformation of its part matters.

class VEXFeaturePath : public VEXClass<VEXFeaturePath, VEXPathElement> {
public:
  VEXFeaturePath(VEXPathElement& path, unsigned long, const VEXMathTransformation&, unsigned char, int)
      : VEXClass(path.GetElements()) {}

protected:
  VEXPathElement* Copy() const override { return new VEXFeaturePath(*this); }
};

/// Picked in a view. It keeps where.
class VEXFeatureGraphicPath : public VEXClass<VEXFeatureGraphicPath, VEXGraphicPathElement> {
public:
  VEXFeatureGraphicPath(VEXGraphicPathElement& path, unsigned long, const VEXMathTransformation&, unsigned char, int)
      : VEXClass(path, path.Search(VEXGraphicElementIntersection::ClassId())) {}

protected:
  VEXPathElement* Copy() const override { return new VEXFeatureGraphicPath(*this); }
};
