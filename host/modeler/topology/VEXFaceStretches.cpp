/*
 * Finds which parts of a curve in a surface's parameters belong to a face. An edge is first
 * brought into those parameters, by the curve it already carries there or by projection. The curve
 * is then cut where it meets the borders of the face, and one point in the middle of each piece
 * decides for the whole piece. The limits low and high are parameters of the curve itself, with
 * low below high, and so are the answers.
 */
#include "VEXFaceStretches.h"

#include <BRep_Tool.hxx>
#include <Geom2dAPI_InterCurveCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <ShapeConstruct_ProjectCurveOnSurface.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"

namespace {

/// The border of a face, as often as the surface repeats itself round the place: a curve may run on over the seam.
std::vector<Handle(Geom2d_Curve)> FindBorders(const VEXFace* face) {
  const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
  // A period of zero stands for a direction in which the surface does not repeat.
  const double roundU = surface->IsUPeriodic() ? surface->UPeriod() : 0,
               roundV = surface->IsVPeriodic() ? surface->VPeriod() : 0;
  std::vector<Handle(Geom2d_Curve)> borders;
  for (const auto& border : face->GetBorders()) {
    const auto* edge = static_cast<const VEXEdge*>(border.cell);
    const VEXPCurve* first = nullptr;
    // An edge that is no seam may answer the same curve for both sides; the comparison with first
    // keeps it from being entered twice.
    for (const short side : {1, -1}) { // a seam has two curves
      VEXCrvParam start, end;
      const VEXPCurve* on = edge->GetPCurve(face, side, &start, &end);
      if (!on || on == first)
        continue;
      first = on;
      // The edge may run against its curve, so that start has the larger parameter; trimming needs
      // them ascending.
      const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
      const Handle(Geom2d_Curve) curve = VEXKernelCurve2d(on);
      // With a period of 6.28 in U alone the border is laid down at -6.28, 0 and 6.28; with
      // periods both ways there are nine copies.
      for (int i = roundU > 0 ? -1 : 0; i <= (roundU > 0 ? 1 : 0); ++i)
        for (int j = roundV > 0 ? -1 : 0; j <= (roundV > 0 ? 1 : 0); ++j)
          borders.push_back(new Geom2d_TrimmedCurve(
              Handle(Geom2d_Curve)::DownCast(curve->Translated(gp_Vec2d(i * roundU, j * roundV))), low, high));
    }
  }
  return borders;
}

} // namespace

Handle(Geom2d_Curve) VEXCurveInParameters(const VEXEdge* edge, const VEXSurface* surface) {
  // A curve that the edge already has on this surface is taken as it is; projection is an
  // approximation within 1e-5.
  if (const VEXPCurve* own = edge->GetCurve()->GetCurveOn(surface))
    return VEXKernelCurve2d(own);
  double low, high;
  Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(VEXShape(edge)), low, high); // also of a border
  Handle(Geom2d_Curve) projected;
  ShapeConstruct_ProjectCurveOnSurface project;
  project.Init(VEXKernelSurface(surface), 1e-5);
  if (!curve || !project.Perform(curve, low, high, projected) || projected.IsNull())
    throw VEXError("This edge does not lie on the face");
  return projected;
}

std::vector<double> VEXFindCrossings(const Handle(Geom2d_Curve) & whole, double low, double high, const VEXFace* face) {
  std::vector<double> at;
  const Handle(Geom2d_Curve) curve = new Geom2d_TrimmedCurve(whole, low, high);
  // Crossings this close to an end are dropped, as they would cut off an empty piece. A length of
  // 1 gives 1e-7; a length of 1e10 would give 1000 and is held at 1e-6.
  const double near = std::min(1e-7 * (high - low), 1e-6); // lines may be endless
  const auto add = [&](double t) {
    if (t > low + near && t < high - near)
      at.push_back(t);
  };
  for (const Handle(Geom2d_Curve) & border : FindBorders(face)) {
    const Geom2dAPI_InterCurveCurve meeting(curve, border, 1e-9);
    for (int i = 1; i <= meeting.NbPoints(); ++i)
      add(meeting.Intersector().Point(i).ParamOnFirst());
    // Where the curve runs along a border there is no single crossing, so both ends of the common
    // part become cuts.
    for (int i = 1; i <= meeting.NbSegments(); ++i) {
      const IntRes2d_IntersectionSegment& common = meeting.Intersector().Segment(i);
      if (common.HasFirstPoint())
        add(common.FirstPoint().ParamOnFirst());
      if (common.HasLastPoint())
        add(common.LastPoint().ParamOnFirst());
    }
  }
  std::sort(at.begin(), at.end());
  // Each value is compared with the last one kept, not with its neighbour: with near at 1e-7, of
  // 0.5, 0.50000009 and 0.50000018 the first and the third stay.
  at.erase(std::unique(at.begin(), at.end(), [near](double a, double b) { return b - a <= near; }), at.end());
  return at;
}

std::vector<std::pair<double, double>> VEXFindStretches(const Handle(Geom2d_Curve) & curve, double low, double high,
                                                        const VEXFace* face) {
  if (face->IsInfinite())
    return {{low, high}};
  std::vector<double> bounds = {low};
  for (const double t : VEXFindCrossings(curve, low, high, face))
    bounds.push_back(t);
  bounds.push_back(high);
  std::vector<std::pair<double, double>> stretches;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    const gp_Pnt2d middle = curve->Value((bounds[i] + bounds[i + 1]) / 2);
    if (VEXPositionOnFace(face, middle.X(), middle.Y()) > 0)
      continue;
    // Exact comparison is right here, since both numbers are copies of the same bound. Bounds 0,
    // 2, 5, 9 with the first two pieces in and the third out give the one stretch 0 to 5.
    if (!stretches.empty() && stretches.back().second == bounds[i])
      stretches.back().second = bounds[i + 1];
    else
      stretches.emplace_back(bounds[i], bounds[i + 1]);
  }
  return stretches;
}
