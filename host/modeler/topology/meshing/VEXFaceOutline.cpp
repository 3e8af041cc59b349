/*
 * Turns the borders of a face into closed polygons in the parameters of its surface, and tells by
 * them whether a place lies inside. Each edge adds its points in the direction of the loop; once a
 * loop is complete they are joined, the last to the first.
 */
#include "VEXFaceOutline.h"

#include <algorithm>

#include "VEXEdgeParts.h"
#include "VEXKernel.h"

VEXFaceOutline::VEXFaceOutline(const VEXFace& face) {
  for (int i = 1; i <= face.GetNumberOfDomains(); ++i)
    AddLoop(face, *face.GetDomain(i));
}

bool VEXFaceOutline::Contains(double u, double v) const {
  bool isInside = false;
  // Counts the pieces on the side of larger u: an odd number is inside, so holes need no care. A
  // piece level with v does not count, so nothing is divided by zero.
  for (const auto& [from, to] : _pieces)
    if ((from.Y() > v) != (to.Y() > v) && u < from.X() + (to.X() - from.X()) * (v - from.Y()) / (to.Y() - from.Y()))
      isInside = !isInside;
  return isInside;
}

void VEXFaceOutline::AddLoop(const VEXFace& face, const VEXLoop& loop) {
  const std::size_t first = _points.size();
  for (int k = 1; k <= loop.GetNumberOfCells(); ++k)
    AddEdge(face, static_cast<const VEXEdge&>(*loop.GetCell(k)), loop.GetCellOrientation(k));
  for (std::size_t k = first; k < _points.size(); ++k)
    _pieces.emplace_back(_points[k], _points[k + 1 < _points.size() ? k + 1 : first]);
}

void VEXFaceOutline::AddEdge(const VEXFace& face, const VEXEdge& edge, short orientation) {
  const VEXPCurve* on = edge.GetPCurve(&face, orientation); // a seam has two
  if (!on)
    throw VEXError("A border of this face has no curve on its surface");
  constexpr int pieces = 32;
  const auto [low, high] = VEXRangeOf(&edge);
  const Handle(Geom2d_Curve) curve = VEXKernelCurve2d(on);
  const bool isForwards = orientation * edge.GetSense() > 0;
  // The end is left out, as the next edge starts there: 0/32 to 31/32, or backwards 32/32 to 1/32.
  for (int i = 0; i < pieces; ++i) {
    const double ratio = static_cast<double>(isForwards ? i : pieces - i) / pieces;
    const gp_Pnt2d at = curve->Value(low + (high - low) * ratio);
    _points.push_back(at);
    _box = {std::min(_box.uLow, at.X()), std::max(_box.uHigh, at.X()), std::min(_box.vLow, at.Y()),
            std::max(_box.vHigh, at.Y())};
  }
}
