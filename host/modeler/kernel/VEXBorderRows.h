#pragma once

#include <algorithm>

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

/// By how much two targets disagree where their borders meet: for each order of continuity, in parts of what is
/// allowed.
using VEXBorderDiscord = std::array<double, 4>;

/// Beside the start and the end of a border only those orders count on which others agree.
struct VEXBorderEnds {
  static constexpr double beside = 0.15; // of the border
  std::array<VEXBorderDiscord, 2> discords = {};
  int Count(double ratio) const { return ratio < beside ? CountAt(0) : ratio > 1 - beside ? CountAt(1) : 4; }
  int CountAt(int end) const {
    const VEXBorderDiscord& discord = discords[static_cast<std::size_t>(end)];
    const auto disagrees = [](double parts) { return parts > 1; };
    return static_cast<int>(std::find_if(discord.begin(), discord.end(), disagrees) - discord.begin());
  }
};

/// For each arc along the border the largest error, in parts of what is allowed. Jumps of curvature count by their
/// root: who sees one hardly sees how large it is.
std::vector<double> VEXMeasureBorder(const VEXBorderTarget&, const std::vector<VEXFitBreak>&,
                                     const Geom_BSplineSurface&, const VEXBorderMatch&, const VEXBorderEnds& = {});

/// What an arc along the border that is so far off lacks to follow a target of this degree: the joints that this has
/// there. An arc that has them, and the degree, is halved; beside a far longer one it takes what that one lacks.
std::vector<VEXBorderKnot> VEXSplitArc(const Geom_BSplineSurface&, int arc, double error, int degree,
                                       const std::vector<VEXFitBreak>&);
