#pragma once

#include "VEXNearestOnCurve.h"
#include "VEXNearestOnSurface.h"

// Curves against each other and against surfaces.

/// What counts of a curve, ends included.
struct VEXCurvePart {
  const VEXNearestOnCurve& search;
  VEXNearestOnCurve::Range range;
};

/// A place where both come near each other.
struct VEXApproach {
  double t[2] = {};
  VEXMathPoint point[2];
  double distance = -1;
};

VEXApproach VEXFindClosest(const VEXCurvePart&, const VEXCurvePart&);

/// Where they come within a tolerance, each place once, in the order of the first curve. Of a common stretch the ends.
std::vector<VEXApproach> VEXFindMeetings(const VEXCurvePart&, const VEXCurvePart&, double tolerance);

/// The longest stretch over which both run together.
struct VEXCommonStretch {
  double from[2] = {}, to[2] = {}; // on either curve; falling on the second when it runs back
  double length = 0;               // 0: there is none, a point is none
};
VEXCommonStretch VEXFindCommonStretch(const VEXCurvePart&, const VEXCurvePart&, double tolerance);

/// A place where a curve touches or pierces a surface.
struct VEXContact {
  double t = 0;
  VEXNearestOnSurface::Answer foot;
};
/// All of them in their order. Of a stretch on the surface the ends.
std::vector<VEXContact> VEXFindContacts(const VEXCurvePart&, const VEXNearestOnSurface&, double tolerance);
