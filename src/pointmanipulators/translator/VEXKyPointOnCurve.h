#pragma once

#include "VEXKyPointSupport.h"

/// A point on a curve, or on the part of it that an edge covers.
class VEXKyPointOnCurve : public VEXKyPointSupport {
public:
  static std::unique_ptr<VEXKyPointSupport> Create(VEXGeometry*);
  VEXKyPointOnCurve(VEXCurve*, const VEXCrvLimits&, bool isEdge);
  std::unique_ptr<VEXKyPointSupport> Copy() const override { return std::make_unique<VEXKyPointOnCurve>(*this); }
  bool IsLike(const VEXKyPointSupport&) const override;

  bool HasLengths() const override { return true; }
  bool Place(VEXKyTranslatedPoint&, const VEXKyPlace&) override;
  void MoveBy(VEXKyTranslatedPoint&, const VEXMathVector& way, bool staysInLimits) override;
  void Step(VEXKyTranslatedPoint&, double, bool staysInLimits) override;
  void MeasureWayTo(VEXKyTranslatedPoint&, const VEXKyPlace&, short direction) const override;
  bool StopAtEnd(const VEXKyPlace&, double tolerance) override;
  bool BringIntoLimits(VEXKyPlace&) const override;
  bool IsAtEnd(double tolerance) const override;
  std::optional<VEXKyPlace> FindEnd(const VEXMathPoint& near, double reach) const override;

  void SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short direction, const VEXCurve_var& crossing,
              VEXMathPoint& result, VEXKyPlace&) const override;
  void SnapToVertex(const VEXBody_var&, const VEXVertex_var&, VEXMathPoint& result, VEXKyPlace&) const override;
  static void FindNearest(const VEXCurve*, const VEXCrvLimits*, const VEXMathPoint& target, VEXMathPoint& result,
                          VEXCrvParam&);
  bool IsOn(const VEXCurve* curve) const override { return curve == _geometry; }
  const VEXCrvLimits& GetLimits() const { return _limits; }

  TypeOfParameter GetTypeOfParameter() const override { return ParameterOnCurve; }
  void ShowIn(VEXKyPointTranslatorDialog&, const VEXKyTranslatedPoint&, bool full) const override;

protected:
  bool Eval(const VEXKyPlace&, VEXMathPoint&) const override;

private:
  VEXCurve* GetCurve() const { return static_cast<VEXCurve*>(static_cast<VEXGeometry*>(_geometry)); }
  const VEXCrvParam& GetParam() const { return std::get<VEXCrvParam>(_place); }
  void GoTo(VEXKyTranslatedPoint&, double number);

  VEXCrvLimits _limits;
  double _low = 0, _high = 0;
  bool _isEdge;
};
