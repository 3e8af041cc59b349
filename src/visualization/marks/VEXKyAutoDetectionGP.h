#pragma once

#include "VEXKyAutoDetectAcquType.h"
#include "VEXKyScreenGP.h"

/// Shows what the pointer has found: the point with a marker or a circle around it, and a line to it from where the
/// pointer is, when it snapped.
class VEXKyAutoDetectionGP : public VEXClass<VEXKyAutoDetectionGP, VEXKyScreenGP, VEXDynamicGP> {
public:
  explicit VEXKyAutoDetectionGP(VEXKyAutoDetectAcquType type) : _type(type) {}

  void Modify(const VEXMathPoint& pointer, const VEXMathPoint& found);
  void Modify(const VEXMathPoint& pointer, const VEXMathPoint& found, int status);
  void Modify(const VEXMathPoint& found, unsigned char withCircle); // right under the pointer

protected:
  VEXMathPointf GetAnchor() const override { return _found; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  enum Status { Unknown = -1, Direct = 0, OnVertex = 2, OnBorder = 4 };

  const VEXKyAutoDetectAcquType _type;
  int _status = Unknown;
  VEXMathPointf _pointer, _found;
  bool _hasCircle = false;
};
