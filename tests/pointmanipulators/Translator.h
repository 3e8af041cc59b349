/*
 * Sets up a scene with one point translator that reports to the listener, and supplies the curves
 * and flat sheets for it to run on. The translator has no position of its own choosing until a
 * test frees it in directions or gives it a geometry.
 */
#pragma once

#include "PointHand.h"
#include "VEXKyPointTranslator.h"

/// A translator in a part that is shown as it is placed.
struct TranslatorHand : PointHand {
  explicit TranslatorHand(const VEXMathTransformation& placement = {}) : PointHand(placement) {
    VEXString suffix("OfTest");
    point = new VEXKyPointTranslator(&ear, suffix, VEXSymbolType(5), 1, 0);
  }
  void Free(const VEXMathPoint& at, const VEXMathDirection* d1 = &VEXMathI, const VEXMathDirection* d2 = &VEXMathJ) {
    point->Set(at, d1, d2, nullptr, nullptr, 1);
  }
  /// Everything that it leaves in the factory.
  int CountObjects() const { return hand.Factory()->GetNumberOfObjects(); }
  // The degree is one less than the number of poles, so two poles give a straight line.
  VEXCurve* AddArc(const std::vector<VEXMathPoint>& poles) {
    VEXMathSetOfPoints set(static_cast<int>(poles.size()), poles.data());
    return hand.Factory()->CreateNurbsCurve(VEXKnotVector(set.GetNumberOfPoints() - 1), 0, set, nullptr);
  }
  VEXSurface* AddFlat(double width, double height) {
    VEXMathGridOfPoints poles(2, 2);
    // The sheet is centred on the origin, so the parameters (0.5, 0.5) lead there.
    for (int k = 0; k < 4; ++k)
      poles.SetPoint(k / 2, k % 2, VEXMathPoint(k / 2 ? width / 2 : -width / 2, k % 2 ? height / 2 : -height / 2, 0));
    return hand.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr);
  }
  VEXKyPointTranslator* point;
};
