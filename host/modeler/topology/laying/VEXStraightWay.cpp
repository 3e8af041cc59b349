/*
 * Cuts a straight segment in the parameters of a face into pieces and tells which of them lie in
 * the face. Cheap answers come first: an infinite face, or a filled rectangle with both ends in
 * it, holds the whole way. Otherwise the segment is met with the parameter curves of the borders,
 * and the middle of a piece between two neighbouring meetings decides for that piece.
 */
#include "VEXStraightWay.h"

#include <GCE2d_MakeSegment.hxx>
#include <Geom2dAPI_InterCurveCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>

#include <algorithm>

#include "VEXFacePosition.h"
#include "VEXFaceRectangle.h"
#include "VEXKernel.h"

namespace {

/// Where it meets the borders, along ones that it runs along their ends.
std::vector<double> FindBounds(const Handle(Geom2d_TrimmedCurve) & way, double length, const VEXFace* face) {
  // The segment has its length as parameter, so its ends are 0 and length, and the meetings are
  // lengths from the start.
  std::vector<double> bounds = {0, length};
  const double near = 1e-9 * length;
  for (const auto& border : face->GetBorders()) {
    const auto* edge = static_cast<const VEXEdge*>(border.cell);
    VEXCrvParam start, end;
    const VEXPCurve* on = edge->GetPCurve(face, 0, &start, &end);
    if (!on || edge->GetPCurve(face, 1) != edge->GetPCurve(face, -1)) // the face goes on behind a seam
      continue;
    // The parameters may fall from start to end; the trim gets them rising.
    const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
    const Geom2dAPI_InterCurveCurve meeting(way, new Geom2d_TrimmedCurve(VEXKernelCurve2d(on), low, high), near);
    const Geom2dInt_GInter& all = meeting.Intersector();
    for (int i = 1; i <= all.NbPoints(); ++i)
      bounds.push_back(all.Point(i).ParamOnFirst());
    // Both ends of an overlap become bounds, so that the stretch along a border is judged as a
    // piece of its own.
    for (int i = 1; i <= all.NbSegments(); ++i) {
      if (all.Segment(i).HasFirstPoint())
        bounds.push_back(all.Segment(i).FirstPoint().ParamOnFirst());
      if (all.Segment(i).HasLastPoint())
        bounds.push_back(all.Segment(i).LastPoint().ParamOnFirst());
    }
  }
  std::sort(bounds.begin(), bounds.end());
  return bounds;
}

} // namespace

std::optional<std::vector<std::pair<double, double>>>
VEXPartsOfStraightWay(const VEXFace* face, const VEXSurParam& from, const VEXSurParam& to) {
  const gp_Pnt2d start(from.GetU(), from.GetV()), end(to.GetU(), to.GetV());
  const double length = start.Distance(end);
  if (face->IsInfinite())
    return {{{0, 1}}};
  const VEXFaceRectangle& round = VEXFaceRectangle::Of(face);
  const bool isWithin = round.IsRound(start) && round.IsRound(end);
  if (isWithin && round.IsFilled())
    return {{{0, 1}}};
  return VEXGuard([&]() -> std::optional<std::vector<std::pair<double, double>>> {
    const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
    // Beyond the limits of a closed surface the parameters repeat after a turn, so the position
    // test would not settle it.
    if (!isWithin && (surface->IsUClosed() || surface->IsVClosed()))
      return std::nullopt;
    const std::vector<double> bounds = FindBounds(GCE2d_MakeSegment(start, end).Value(), length, face);
    std::vector<std::pair<double, double>> parts;
    for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
      if (bounds[i + 1] - bounds[i] <= 1e-9 * length)
        continue;
      // With length 10 and bounds 0, 4, 7, 10 the middles are 0.2, 0.55 and 0.85; if 0.55 is
      // outside, 0 to 0.4 and 0.7 to 1 remain. The clamp takes off what a meeting lies beyond the
      // ends.
      const double low = std::max(0.0, bounds[i] / length), high = std::min(1.0, bounds[i + 1] / length),
                   middle = (low + high) / 2;
      const gp_XY at = start.XY() * (1 - middle) + end.XY() * middle;
      if (VEXPositionOnFace(face, at.X(), at.Y()) > 0)
        continue;
      // Pieces parted just by a touched border become one again.
      if (!parts.empty() && low - parts.back().second <= 1e-9)
        parts.back().second = high;
      else
        parts.emplace_back(low, high);
    }
    return parts;
  });
}
