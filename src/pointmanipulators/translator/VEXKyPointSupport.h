#pragma once

#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "VEXBody.h"
#include "VEXKyPointTranslatorDialog.h"
#include "VEXKyTranslatedPoint.h"

class VEX3DRep;
class VEXKyPointTranslator;

/// A place on what a point stands on: in space, a ratio along a wire, a parameter of a curve or of a surface.
using VEXKyPlace = std::variant<VEXMathPoint, double, VEXCrvParam, VEXSurParam>;

/// What a translated point stands on, with its place there, the reference of relative places and the limits. Each kind
/// is a class of its own, named in Create.
class VEXKyPointSupport {
public:
  /// Null geometry: the point is free. Answers null for what no point can stand on.
  static std::unique_ptr<VEXKyPointSupport> Create(VEXGeometry*);
  virtual ~VEXKyPointSupport() = default;
  virtual std::unique_ptr<VEXKyPointSupport> Copy() const = 0;
  virtual bool IsLike(const VEXKyPointSupport&) const; // of the same kind

  VEXGeometry* GetGeometry() const { return _geometry; } // null: free
  const VEXKyPlace& GetPlace() const { return _place; }
  const VEXKyPlace& GetReference() const { return _reference; }
  bool Fits(const VEXKyPlace& place) const { return place.index() == _place.index(); }
  void SetReference(VEXKyTranslatedPoint&, const VEXKyPlace&);

  // What it lets its point do
  virtual int GetDirectionMode() const { return 0; } // at first
  virtual bool HasLengths() const { return false; }  // ways along it can be measured
  virtual bool IsLedByArrows() const { return true; }

  // Moving. Only Place moves the point; the others choose the place for it.
  /// Puts the point there and turns its directions. False: it can't be there, and nothing is changed.
  virtual bool Place(VEXKyTranslatedPoint&, const VEXKyPlace&) = 0;
  /// Follows a way in space, of which the point holds the parts along its directions; these become parameters.
  virtual void MoveBy(VEXKyTranslatedPoint&, const VEXMathVector& way, bool staysInLimits) = 0;
  /// Goes on by a part of its whole extent, in the sense of these parts.
  virtual void Step(VEXKyTranslatedPoint& point, double, bool staysInLimits) { MoveBy(point, {}, staysInLimits); }
  /// Where such parts lead, without one where they mean nothing.
  virtual std::optional<VEXKyPlace> GetPlaceAfter(const VEXKyTranslatedPoint&) const { return {}; }
  /// The parts of the way to another place; direction: that of the drag, -1 none.
  virtual void MeasureWayTo(VEXKyTranslatedPoint&, const VEXKyPlace&, short direction) const = 0;

  // Limits
  virtual bool StopAtEnd(const VEXKyPlace&, double tolerance) { return false; } // true: that lay beyond
  virtual bool IsAtEnd(double tolerance) const { return false; }
  virtual std::optional<VEXKyPlace> FindEnd(const VEXMathPoint& near, double reach) const { return {}; }
  virtual bool BringIntoLimits(VEXKyPlace&) const { return false; } // to the nearest place; false: it has none

  // Snapping
  /// Where a target leads the point: to itself, or to its place on what the point is bound to.
  virtual void SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short direction, const VEXCurve_var& crossing,
                      VEXMathPoint& result, VEXKyPlace&) const = 0;
  /// The same, when that vertex ends the very edge.
  virtual void SnapToVertex(const VEXBody_var&, const VEXVertex_var&, VEXMathPoint& result, VEXKyPlace&) const {}
  virtual bool IsOn(const VEXCurve*) const { return false; } // that curve is a part of it

  // Showing
  virtual TypeOfParameter GetTypeOfParameter() const = 0;
  virtual void ShowIn(VEXKyPointTranslatorDialog&, const VEXKyTranslatedPoint&, bool full) const = 0;
  /// New lines that lead from the reference to the place along the directions.
  virtual std::vector<VEX3DRep*> DrawWay(const VEXKyTranslatedPoint&) const { return {}; }

protected:
  VEXKyPointSupport(VEXGeometry* geometry, const VEXKyPlace& place)
      : _geometry(geometry), _place(place), _reference(place) {}
  VEXKyPointSupport(const VEXKyPointSupport&) = default;
  virtual bool Eval(const VEXKyPlace&, VEXMathPoint&) const = 0;

  VEXGeometry_var _geometry;
  VEXKyPlace _place, _reference;
};
