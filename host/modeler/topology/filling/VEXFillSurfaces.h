#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <gp_Ax2.hxx>

#include "VEXBorderWay.h"
#include "VEXPatch.h"

// Surfaces inside a closed contour. Patches have no normal where two of their borders meet too flat or too sharp: there
// is none then, unless it is allowed.

/// One side of the contour, in the sense in which they follow each other. Next to its ends it is moved a little, onto
/// the corners.
struct VEXFillSide {
  VEXBorderWay way;
  bool isTangent;
  VEXMathPoint start, end; // the corners

  VEXMathPoint GetPoint(double ratio) const {
    return way.GetPoint(ratio) + (start - way.GetPoint(0)) * (1 - ratio) + (end - way.GetPoint(1)) * ratio;
  }
  VEXPatchSide AsPatchSide(double from, double to) const; // a part; the side outlives it
};
using VEXFillSides = std::vector<VEXFillSide>;

/// A patch with four sides as its borders; one or two sides are divided for it. Null for another number.
Handle(Geom_BSplineSurface)
    VEXFillWithPatch(const VEXFillSides&, const VEXMathPoint* through, double tolerance, bool mayLackNormals);

/// The plane that the contour encloses the largest area in, with its middle; VEXError when it encloses nothing.
gp_Ax2 VEXFindContourPlane(const VEXFillSides&);

/// A surface over the plane of the contour, and where each side runs on it.
struct VEXLid {
  static constexpr double sureLean = 0.01; // more leaves a doubt

  Handle(Geom_BSplineSurface) surface;
  std::vector<Handle(Geom2d_BSplineCurve)> sides;
  double lean = 0;     // the most, against what it touches
  bool isBowl = false; // it touches nothing, and goes far beyond the heights of the contour
};
/// Null where the contour, or what it touches, rises too steeply from that plane, or where no lid comes within the
/// tolerance.
VEXLid VEXFillOverPlane(const gp_Ax2&, const VEXFillSides&, const VEXMathPoint* through, double tolerance);
/// The same for a contour across a sharp bend, over the plane to which its neighbours are least steep. It takes long.
VEXLid VEXFillOverBend(const gp_Ax2&, const VEXFillSides&, const VEXMathPoint* through, double tolerance);

/// The sides, of which those that no lid can go on from are only met.
VEXFillSides VEXMeetWhereNoLidFollows(const gp_Ax2&, const VEXFillSides&);

/// Whether patches round the middle would lie inside the contour: a bent one may go round it.
bool VEXIsSeenFromMiddle(const VEXFillSides&);
/// A patch for each corner. They meet in the middle and along lines that lead there from the middles of the sides. None
/// for less than three sides.
std::vector<Handle(Geom_BSplineSurface)> VEXFillRoundMiddle(const VEXFillSides&, const VEXMathPoint* through,
                                                            double tolerance, bool mayLackNormals);
