/*
 * Remembers which opposite sides of a surface coincide along a face's seam, and joins them again
 * after the surface has changed. The constructor measures the sides, so it has to run before the
 * deformation. Afterwards AreTorn tells whether a gap has grown too wide, and Close moves the
 * control points of the surface in place.
 */
#include "VEXKyClosedSides.h"

#include <algorithm>

#include "VEXEdge.h"
#include "VEXEdgeCurve.h"
#include "VEXFace.h"
#include "VEXNurbsSurface.h"
#include "VEXPCurve.h"

namespace {

/// Whether a face meets itself: one of its borders has two curves on its surface.
bool HasSeam(const VEXFace* face) {
  for (const auto& border : face ? face->GetBorders() : std::vector<VEXCellIterator::Entry>()) {
    const VEXEdgeCurve* curve = static_cast<const VEXEdge*>(border.cell)->GetCurve();
    int sides = 0;
    for (VEXCurve* one = curve->GetNext(); one; one = curve->GetNext(one)) {
      const auto* on = dynamic_cast<const VEXPCurve*>(one);
      // Only curves on this face's own surface count, since a border shared with a neighbour also
      // has a curve on the neighbour's surface.
      sides += on && on->GetSurface() == face->GetSurface();
    }
    if (sides > 1)
      return true;
  }
  return false;
}

/// The control points on two opposite sides of a surface, across U or across V.
struct Sides {
  // With 4 rows and 6 columns, across U pairs (1, k) with (4, k) for k from 1 to 6.
  Sides(const VEXNurbsSurface& surface, bool acrossU)
      : rows(surface.GetKnotVectorU()->GetNumberOfVertices()), columns(surface.GetKnotVectorV()->GetNumberOfVertices()),
        acrossU(acrossU), count(acrossU ? columns : rows) {}
  std::pair<int, int> First(int k) const { return acrossU ? std::pair(1, k) : std::pair(k, 1); }
  std::pair<int, int> Last(int k) const { return acrossU ? std::pair(rows, k) : std::pair(k, columns); }
  // Declared before count, whose initial value is read from them.
  int rows, columns;
  bool acrossU;
  int count;
};

VEXMathPoint PoleOf(const VEXNurbsSurface& surface, const std::pair<int, int>& at) {
  VEXMathPoint pole;
  surface.GetOneControlPoint(at.first, at.second, pole);
  return pole;
}

double GetOpening(const VEXNurbsSurface& surface, bool acrossU) {
  const Sides sides(surface, acrossU);
  // The widest pair decides, so a single distant pair is enough to make the sides count as open.
  double most = 0;
  for (int k = 1; k <= sides.count; ++k)
    most = std::max(most, PoleOf(surface, sides.First(k)).DistanceTo(PoleOf(surface, sides.Last(k))));
  return most;
}

void Close(VEXNurbsSurface& surface, bool acrossU) {
  const Sides sides(surface, acrossU);
  for (int k = 1; k <= sides.count; ++k) {
    const VEXMathPoint first = PoleOf(surface, sides.First(k));
    const VEXMathPoint middle = first + (PoleOf(surface, sides.Last(k)) - first) / 2;
    for (const auto& [row, column] : {sides.First(k), sides.Last(k)})
      surface.SetOneControlPoint(row, column, middle);
  }
}

} // namespace

VEXKyClosedSides::VEXKyClosedSides(const VEXFace* face, VEXNurbsSurface* surface, double resolution)
    : _surface(surface), _resolution(resolution) {
  // Sides that merely touch without a seam are not taken. A null surface leaves the list empty, so
  // the other methods don't reach for it.
  if (surface && HasSeam(face))
    for (const bool acrossU : {true, false})
      if (GetOpening(*surface, acrossU) <= resolution)
        _closed.push_back(acrossU);
}

bool VEXKyClosedSides::AreTorn() const {
  // With a resolution of 0.001, sides up to 0.1 apart can still be closed.
  return std::ranges::any_of(_closed,
                             [this](bool acrossU) { return GetOpening(*_surface, acrossU) > 100 * _resolution; });
}

void VEXKyClosedSides::Close() {
  for (const bool acrossU : _closed)
    ::Close(*_surface, acrossU);
}
