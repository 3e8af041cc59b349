#pragma once

#include "VEXKyPointSupport.h"

/// A point that stands on nothing: it moves along its directions.
class VEXKyFreePoint : public VEXKyPointSupport {
public:
  static std::unique_ptr<VEXKyPointSupport> Create(VEXGeometry*);
  explicit VEXKyFreePoint(const VEXMathPoint& at = {}) : VEXKyPointSupport(nullptr, at) {}
  std::unique_ptr<VEXKyPointSupport> Copy() const override { return std::make_unique<VEXKyFreePoint>(*this); }

  bool Place(VEXKyTranslatedPoint&, const VEXKyPlace&) override;
  void MoveBy(VEXKyTranslatedPoint&, const VEXMathVector& way, bool staysInLimits) override;
  std::optional<VEXKyPlace> GetPlaceAfter(const VEXKyTranslatedPoint&) const override;
  void MeasureWayTo(VEXKyTranslatedPoint&, const VEXKyPlace&, short direction) const override;
  void SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short direction, const VEXCurve_var& crossing,
              VEXMathPoint& result, VEXKyPlace&) const override;

  TypeOfParameter GetTypeOfParameter() const override { return PointInSpace; }
  void ShowIn(VEXKyPointTranslatorDialog&, const VEXKyTranslatedPoint&, bool full) const override;
  std::vector<VEX3DRep*> DrawWay(const VEXKyTranslatedPoint&) const override;

protected:
  VEXKyFreePoint(VEXGeometry* geometry, const VEXMathPoint& at) : VEXKyPointSupport(geometry, at) {}
  bool Eval(const VEXKyPlace&, VEXMathPoint&) const override;
};
