#pragma once

#include "VEXKyFreePoint.h"

/// A point on a cloud of points: it follows the hand in the plane that fits the points around it.
class VEXKyPointOnCloud : public VEXKyFreePoint {
public:
  static std::unique_ptr<VEXKyPointSupport> Create(VEXGeometry*);
  explicit VEXKyPointOnCloud(VEXGeometry* cloud);
  ~VEXKyPointOnCloud() override;
  std::unique_ptr<VEXKyPointSupport> Copy() const override { return std::make_unique<VEXKyPointOnCloud>(*this); }

  int GetDirectionMode() const override { return 1; }
  bool IsLedByArrows() const override { return false; }
  bool Place(VEXKyTranslatedPoint&, const VEXKyPlace&) override;
  void MoveBy(VEXKyTranslatedPoint&, const VEXMathVector& way, bool staysInLimits) override;
  std::optional<VEXKyPlace> GetPlaceAfter(const VEXKyTranslatedPoint&) const override { return {}; }
  void SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short direction, const VEXCurve_var& crossing,
              VEXMathPoint& result, VEXKyPlace&) const override;
};
