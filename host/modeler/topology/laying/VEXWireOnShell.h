#pragma once

#include "VEXWirePath.h"

// Wires that lie on the faces of a body, and how they go on.

int VEXLiesOn(const VEXBody* wire, const VEXBody* faces, double tolerance); // some of it at least

/// Whether this end of a wire stops inside a shell, away from its free border.
int VEXStopsInside(const VEXVertex* end, const VEXDomain* shell, double tolerance);

/// What follows an end of a wire: curves within their limits that lead away from it.
struct VEXWayOn {
  std::vector<VEXCurve_var> curves;
  bool hasMet = false; // the length or the limit
};

/// Straight on in space, for a length or to the first place where a limit is met.
VEXWayOn VEXGoOnInSpace(VEXGeoFactory*, const VEXMathPoint& from, const VEXMathVector& along, double length,
                        const VEXBody* limit);

/// Straight on in the parameters of each face, from face to face, to the free border of a body; or until the length is
/// used up or the limit is met. Nothing when the way leads off the faces at once.
VEXWayOn VEXGoOnOnFaces(VEXGeoFactory*, const VEXMathPoint& from, const VEXMathVector& along, const VEXBody* faces,
                        double length, const VEXBody* limit);

/// The end of a wire with the way on from there.
struct VEXWireEnd {
  VEXVertex* vertex;
  VEXMathPoint point;
  VEXMathVector away; // the tangent, outwards
};
VEXWireEnd VEXGetWireEnd(const VEXWirePath&, bool atStart);

/// The edges of a wire with new ones before and behind.
VEXWirePath::Steps VEXProlong(VEXGeoFactory*, const VEXWirePath&, const VEXWayOn& atStart, const VEXWayOn& atEnd);

/// A new body of wires that end at the border of the shells they lie on: ends that stop inside go on. Null when none
/// has to.
VEXBody* VEXExtendOnShell(VEXGeoFactory*, const VEXBody* wires, const VEXBody* shells);
