/*
 * Defines the points of the model, which differ in where their place comes from: stored
 * coordinates, a parameter on a curve or surface, or the first of several gathered points.
 * Coordinates and bounding box both go through GetMathPoint, so a new kind of point has to supply
 * only that. Points that lie on geometry evaluate it at each call and count it as used between
 * Enter and Leave.
 */
#pragma once

#include <vector>

#include "VEXPCurve.h"

/// A point as an object of the model.
class VEXPoint : public VEXClass<VEXPoint, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x04000002;
  virtual VEXMathPoint GetMathPoint() const = 0;
  void GetCoord(double& x, double& y, double& z) const { GetMathPoint().GetCoord(x, y, z); }
  // A point has no extent, so both corners of the box are the same place.
  void GetBoundingBox(VEXMathBox& box) const override { box = VEXMathBox(GetMathPoint(), GetMathPoint()); }
};
using VEXPoint_var = VEXVar<VEXPoint>;
using VEXListPtrVEXPoint = VEXListPtr<VEXPoint>;

class VEXCartesianPoint : public VEXClass<VEXCartesianPoint, VEXPoint> {
public:
  static constexpr unsigned TypeCode = 0x04100003;
  explicit VEXCartesianPoint(const VEXMathPoint& point) : _point(point) {}
  VEXMathPoint GetMathPoint() const override { return _point; }
  void SetCoord(double x, double y, double z) {
    _point = {x, y, z};
    // Has to follow each new place, so that whatever compares change counts notices the move.
    Change();
  }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  VEXMathPoint _point;
};

class VEXPointOnCurve : public VEXClass<VEXPointOnCurve, VEXPoint> {
public:
  static constexpr unsigned TypeCode = 0x04300003;
  VEXPointOnCurve(VEXCurve* curve, const VEXCrvParam& param) : _curve(curve), _param(param) {}
  VEXCurve* GetCurve() const { return _curve; }
  VEXCrvParam GetParam() const { return _param; }
  // Nothing is stored but the parameter, so the point moves along when its curve changes.
  VEXMathPoint GetMathPoint() const override { return _curve->EvalPoint(_param); }
  std::uint64_t GetChangeCount() const override {
    // The later of the two counts: if the point stands at 4 and its curve at 9, the answer is 9.
    // Without the curve's count, a change of the curve would not show in the point.
    return std::max(VEXGeometry::GetChangeCount(), _curve->GetChangeCount());
  }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override { _curve->AddUse(); }
  void Leave(int mode, VEXHDKJournalList* journal) override { _curve->RemoveUse(mode, journal); }

private:
  VEXCurve_var _curve;
  VEXCrvParam _param;
};

class VEXPointOnSurface : public VEXClass<VEXPointOnSurface, VEXPoint> {
public:
  static constexpr unsigned TypeCode = 0x04200003;
  VEXPointOnSurface(VEXSurface* surface, const VEXSurParam& param) : _surface(surface), _param(param) {}
  VEXSurface* GetSurface() const { return _surface; }
  VEXSurParam GetParam() const { return _param; }
  VEXMathPoint GetMathPoint() const override { return _surface->EvalPoint(_param); }
  // As for a point on a curve, a change of the surface counts as a change of the point.
  std::uint64_t GetChangeCount() const override {
    return std::max(VEXGeometry::GetChangeCount(), _surface->GetChangeCount());
  }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  // Paired with RemoveUse in Leave; the two must stay balanced.
  void Enter() override { _surface->AddUse(); }
  void Leave(int mode, VEXHDKJournalList* journal) override { _surface->RemoveUse(mode, journal); }

private:
  VEXSurface_var _surface;
  VEXSurParam _param;
};

/// Several points that are one: a vertex gathers those of its edges and faces.
class VEXGatheredPoints {
public:
  VEXPoint* GetNext(VEXPoint* after = nullptr) const; // null at the end

protected:
  // GetNext follows this order, and a macro point takes its place from the first entry.
  std::vector<VEXPoint_var> _points;
};

class VEXMacroPoint : public VEXClass<VEXMacroPoint, VEXPoint>, public VEXGatheredPoints {
public:
  static constexpr unsigned TypeCode = 0x04400003;
  // The list belongs to a base class, so it is filled in the body and not among the initializers.
  // It needs at least one point, because GetMathPoint reads the first.
  explicit VEXMacroPoint(std::vector<VEXPoint_var> points) { _points = std::move(points); }
  VEXMathPoint GetMathPoint() const override { return _points.front()->GetMathPoint(); }
  void Append(VEXPoint*);
  void Remove(VEXPoint*);

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;
};

/// A point on an edge curve, with one on each of its members.
class VEXPointOnEdgeCurve : public VEXClass<VEXPointOnEdgeCurve, VEXPointOnCurve>, public VEXGatheredPoints {
public:
  static constexpr unsigned TypeCode = 0x04310004;
  // Its place comes from the edge curve and the parameter, as for any point on a curve; the points
  // on the members are only there to be walked with GetNext.
  VEXPointOnEdgeCurve(VEXCurve* edgeCurve, const VEXCrvParam& param, std::vector<VEXPoint_var> onMembers)
      : VEXClass(edgeCurve, param) {
    _points = std::move(onMembers);
  }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};
