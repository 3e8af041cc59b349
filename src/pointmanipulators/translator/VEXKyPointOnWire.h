/*
 * Declares the support that holds a point on a wire body, whose place and reference are both
 * doubles in the variant of the base class. MoveBy, Step and StopAtEnd only choose a ratio within
 * 0 to 1; Place carries the point there. Limits are simply the two ends of the wire, so no limits
 * are stored.
 */
#pragma once

#include "VEXBody.h"
#include "VEXKyPointSupport.h"

/// A point on a wire body: a ratio of its length, from 0 to 1.
class VEXKyPointOnWire : public VEXKyPointSupport {
public:
  static std::unique_ptr<VEXKyPointSupport> Create(VEXGeometry*);
  // Both the place and the reference begin at ratio 0; the point isn't moved until Place is
  // called.
  explicit VEXKyPointOnWire(VEXBody* wire) : VEXKyPointSupport(wire, 0.) {}
  std::unique_ptr<VEXKyPointSupport> Copy() const override { return std::make_unique<VEXKyPointOnWire>(*this); }

  bool IsLedByArrows() const override { return false; } // the arrows would hold it at a corner
  bool Place(VEXKyTranslatedPoint&, const VEXKyPlace&) override;
  void MoveBy(VEXKyTranslatedPoint&, const VEXMathVector& way, bool staysInLimits) override;
  void Step(VEXKyTranslatedPoint&, double, bool staysInLimits) override;
  void MeasureWayTo(VEXKyTranslatedPoint&, const VEXKyPlace&, short direction) const override;
  // Unlike BringIntoLimits, which corrects the place it is given, this one changes the support's
  // own place.
  bool StopAtEnd(const VEXKyPlace&, double tolerance) override;
  bool BringIntoLimits(VEXKyPlace&) const override;
  bool IsAtEnd(double tolerance) const override;

  void SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short direction, const VEXCurve_var& crossing,
              VEXMathPoint& result, VEXKyPlace&) const override;
  bool IsOn(const VEXCurve*) const override;
  /// The nearest place, of the crossings with a curve when there are any.
  static void FindNearest(VEXBody* wire, const VEXMathPoint& target, const VEXCurve_var& crossing, VEXMathPoint& result,
                          double& ratio);

  TypeOfParameter GetTypeOfParameter() const override { return RatioOnWire; }
  void ShowIn(VEXKyPointTranslatorDialog&, const VEXKyTranslatedPoint&, bool full) const override;

protected:
  bool Eval(const VEXKyPlace&, VEXMathPoint&) const override;

private:
  // The cast is unchecked; it holds because the constructor takes nothing but a VEXBody.
  VEXBody* GetWire() const { return static_cast<VEXBody*>(static_cast<VEXGeometry*>(_geometry)); }
  double GetRatio() const { return std::get<double>(_place); }
  void GoTo(VEXKyTranslatedPoint&, double ratio);
};
