#pragma once

#include "VEXFeaturePath.h"
#include "VEXISpecObject.h"

/// The way to a detected element, or to a new point, that also knows the support it was detected on.
class VEXKyAutoDetectResult : public VEXClass<VEXKyAutoDetectResult, VEXFeaturePath> {
public:
  VEXKyAutoDetectResult(VEXPathElement& path, VEXPathElement* support, unsigned long mode,
                        const VEXMathTransformation& transformation, unsigned char flag, int value)
      : VEXClass(path, mode, transformation, flag, value), _support(support) {}

  HRESULT GetSupportPath(VEXPathElement*& support); // a reference for the caller; null possible
  VEXPathElement* GetSupportPath() const { return _support; }
  VEXISpecObject_var GetSupportValue() const; // the feature of the support

protected:
  VEXPathElement* Copy() const override { return new VEXKyAutoDetectResult(*this); }

private:
  VEXPathElement_var _support;
};
