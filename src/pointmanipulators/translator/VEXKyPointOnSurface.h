/*
 * Ties a translated point to a surface, with its place held as a VEXSurParam in the _place of the
 * base class. MoveBy and Step choose a new parameter, and Place then puts the point there.
 * MeasureWayTo and GetPlaceAfter are counterparts: one turns a place into parts along the two
 * directions, the other turns such parts back into a place.
 */
#pragma once

#include "VEXKyPointSupport.h"
#include "VEXSurface.h"
#include "VEXTemporary.h"

/// A point on a surface, or on the part of it that a face covers: it moves along two directions of the parameters.
class VEXKyPointOnSurface : public VEXKyPointSupport {
public:
  static std::unique_ptr<VEXKyPointSupport> Create(VEXGeometry*);
  VEXKyPointOnSurface(VEXSurface*, const VEXSurLimits&);
  std::unique_ptr<VEXKyPointSupport> Copy() const override { return std::make_unique<VEXKyPointOnSurface>(*this); }

  int GetDirectionMode() const override { return 1; }
  bool HasLengths() const override { return true; }
  bool Place(VEXKyTranslatedPoint&, const VEXKyPlace&) override;
  void MoveBy(VEXKyTranslatedPoint&, const VEXMathVector& way, bool staysInLimits) override;
  void Step(VEXKyTranslatedPoint&, double, bool staysInLimits) override;
  std::optional<VEXKyPlace> GetPlaceAfter(const VEXKyTranslatedPoint&) const override;
  void MeasureWayTo(VEXKyTranslatedPoint&, const VEXKyPlace&, short direction) const override;
  bool BringIntoLimits(VEXKyPlace&) const override;

  void SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short direction, const VEXCurve_var& crossing,
              VEXMathPoint& result, VEXKyPlace&) const override;
  static void FindNearest(const VEXSurface*, const VEXSurLimits*, const VEXMathPoint& target, VEXMathPoint& result,
                          VEXSurParam&);
  const VEXSurLimits& GetLimits() const { return _limits; }

  TypeOfParameter GetTypeOfParameter() const override { return ParameterOnSurface; }
  void ShowIn(VEXKyPointTranslatorDialog&, const VEXKyTranslatedPoint&, bool full) const override;
  std::vector<VEX3DRep*> DrawWay(const VEXKyTranslatedPoint&) const override;

protected:
  bool Eval(const VEXKyPlace&, VEXMathPoint&) const override;

private:
  // The inner cast takes the plain pointer out of the handle. The outer one checks nothing and
  // relies on the constructor, which accepts only a VEXSurface.
  VEXSurface* GetSurface() const { return static_cast<VEXSurface*>(static_cast<VEXGeometry*>(_geometry)); }
  // std::get throws std::bad_variant_access for any other kind of place, so _place must hold a
  // VEXSurParam at all times.
  const VEXSurParam& GetParam() const { return std::get<VEXSurParam>(_place); }
  /// The line through a place from border to border. Null when it only touches them.
  VEXTemporary<VEXPLine> DrawLine(const VEXSurParam&, const VEXMathDirection2D&) const;
  VEXMathVector2D GetMove(const VEXSurParam& through, const VEXMathDirection2D&, double length) const;
  void GoBy(VEXKyTranslatedPoint&, const VEXMathVector2D& first, const VEXMathVector2D& second, bool staysInLimits);

  // Held by value, so the reference from GetLimits is good only as long as this support lives.
  VEXSurLimits _limits;
  VEXMathVector2D _spans;
};
