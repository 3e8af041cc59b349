/*
 * Presents a curve between fixed limits as a geometry object. Uses and changes pass through to the
 * curve.
 */
#pragma once

#include "VEXCurve.h"

/// A part of a curve as an object of the model, to be matched with.
class VEXFrFCompositeCurve : public VEXClass<VEXFrFCompositeCurve, VEXGeometry> {
public:
  // The curve must not be null, as the methods below use it without a check.
  VEXFrFCompositeCurve(VEXCurve* curve, const VEXCrvLimits& limits) : _curve(curve), _limits(limits) {}
  VEXCurve* GetCurve() const { return _curve; }
  const VEXCrvLimits& GetLimits() const { return _limits; }
  void GetBoundingBox(VEXMathBox& box) const override { _curve->GetBoundingBox(_limits, box); }
  std::uint64_t GetChangeCount() const override {
    // The greater count is taken so that a change of the curve itself also shows on this part.
    return std::max(VEXGeometry::GetChangeCount(), _curve->GetChangeCount());
  }

protected:
  unsigned GetTypeCode() const override { return 0; }
  void Enter() override { _curve->AddUse(); }
  void Leave(int mode, VEXHDKJournalList* journal) override { _curve->RemoveUse(mode, journal); }

private:
  VEXCurve_var _curve;
  VEXCrvLimits _limits;
};
using VEXFrFCompositeCurve_var = VEXVar<VEXFrFCompositeCurve>;
