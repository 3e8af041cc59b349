#pragma once

#include "VEXBorderMatch.h"

// What the match of a single border and that of several have in common. The border lies at the low end of u.

VEXSplineKnots VEXKnotsAcross(const Geom_BSplineSurface&);
VEXSplineKnots VEXKnotsAlong(const Geom_BSplineSurface&);

/// The surface with control points for both borders, and a degree that can bend so far. They may lie at the ends of v.
Handle(Geom_BSplineSurface)
    VEXPrepareAcross(const Handle(Geom_BSplineSurface) &, const VEXBorderMatch&, bool isAcrossV = false);

/// Counts so many times in the end. One that is there already gets only what it lacks.
void VEXInsertKnot(const Handle(Geom_BSplineSurface) &, bool isAlongU, double at, int times);

/// A knot that is to count so many times.
struct VEXBorderKnot {
  double at;
  int times;
};

/// How far from the end of a spline it takes knots, the farthest first, so that so many of its control points reach no
/// farther than 1.
std::vector<VEXBorderKnot> VEXKnotsBeside(int degree, int rows);

/// These knots beside a border: so many rows of control points reach no farther than this part of the surface.
void VEXGiveRoomBeside(const Handle(Geom_BSplineSurface) &, bool isAlongU, bool atHigh, int rows, double part);

/// The rows of control points next to a border that its target asks for, on the knots of the surface.
class VEXBorderRows {
public:
  VEXBorderRows(const Handle(Geom_BSplineSurface) & surface, const VEXBorderTarget& target, int order);
  gp_Pnt GetPoint(int row, int column) const; // from 0 on

private:
  int GetDimension() const { return 3 + _rational; }
  void Append(double at, std::vector<double>& values) const;
  Handle(Geom_BSplineSurface) MakeWeights() const;

  Handle(Geom_BSplineSurface) _surface, _weights;
  VEXSideReader _side;
  const VEXBorderTarget& _target;
  int _order;
  bool _rational;
  std::vector<std::vector<double>> _fromDerivatives; // at the border, for each row
  std::vector<double> _fitted;
};

/// Whether the side of a surface across its border is a single point, which is one end of the border.
bool VEXIsPole(const Geom_BSplineSurface&, int column);
