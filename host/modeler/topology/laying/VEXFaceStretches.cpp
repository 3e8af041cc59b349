/*
 * Cuts a curve in surface parameters where it meets the borders of a face, and keeps the parts
 * that are not outside. VEXFindStretches first tries the face's rectangle, which may settle the
 * matter at once. Otherwise VEXFindCrossings collects meetings in space with each border curve and
 * thins them out, and the middle of each interval between them decides for the whole interval.
 */
#include "VEXFaceStretches.h"

#include <Adaptor3d_CurveOnSurface.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <ShapeConstruct_ProjectCurveOnSurface.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXCurveMeeting.h"
#include "VEXFacePosition.h"
#include "VEXFaceRectangle.h"
#include "VEXKernelBridge.h"
#include "VEXPartTolerance.h"
#include "VEXSearch.h"

namespace {

VEXMathBox BoxOf(const VEXCurvePart& part) {
  VEXMathBox box;
  for (const VEXCurvePiece& piece : VEXPiecesOf(part)) {
    // What leaves the line between the two ends by no more than the stray is still inside the box.
    const VEXMathVector stray(piece.stray, piece.stray, piece.stray);
    for (const VEXMathPoint& point : {piece.start, piece.end})
      box.Add(VEXMathBox(point - stray, point + stray));
  }
  return box;
}

/// Where a curve comes as near to the border of a face as counts as on it. What runs along a border does so over one
/// stretch, of which the ends count.
std::vector<VEXApproach> FindMeetingsWithBorder(const VEXCurvePart& part, const VEXFace* face, double near) {
  std::vector<VEXApproach> all;
  const VEXMathBox box = BoxOf(part);
  for (const auto& border : face->GetBorders()) {
    VEXCrvParam start, end;
    const VEXPCurve* on = static_cast<const VEXEdge*>(border.cell)->GetPCurve(face, 0, &start, &end);
    if (!on)
      continue;
    const VEXCurvePart other = VEXPartOf(on, VEXCrvLimits(start, end));
    if (!box.IsIntersecting(BoxOf(other), near))
      continue;
    const std::vector<VEXApproach> some = VEXFindMeetings(part, other, near);
    all.insert(all.end(), some.begin(), some.end());
  }
  // VEXFindCrossings compares a meeting only with the last one kept, so they have to come in
  // rising order.
  std::sort(all.begin(), all.end(), [](const VEXApproach& a, const VEXApproach& b) { return a.t[0] < b.t[0]; });
  return all;
}

} // namespace

Handle(Geom2d_Curve) VEXCurveInParameters(const VEXEdge* edge, const VEXSurface* surface) {
  if (const VEXPCurve* own = edge->GetCurve()->GetCurveOn(surface))
    return VEXKernelCurve2d(own);
  double low, high;
  // A null curve, as an edge without one in space gives, ends in the error below.
  Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(VEXShape(edge)), low, high); // also of a border
  Handle(Geom2d_Curve) projected;
  ShapeConstruct_ProjectCurveOnSurface project;
  project.Init(VEXKernelSurface(surface), 1e-5);
  if (!curve || !project.Perform(curve, low, high, projected) || projected.IsNull())
    throw VEXError("This edge does not lie on the face");
  return projected;
}

std::vector<double> VEXFindCrossings(const Handle(Geom2d_Curve) & curve, double low, double high, const VEXFace* face) {
  const double near = VEXToleranceOf(face).GetResolution();
  const VEXNearestOnCurve search(
      new Adaptor3d_CurveOnSurface(new Geom2dAdaptor_Curve(curve, low, high), VEXAdaptor(face->GetSurface())));
  const VEXCurvePart part{search, {low, high}};
  // The way goes through the middle so that a closed curve isn't taken for a point: round a circle
  // of radius 5 the ends coincide, but the two chords add up to 20.
  const auto areOne = [&](double from, double to) { // by the length between them
    const VEXMathPoint middle = VEXPointAt(part, (from + to) / 2);
    return VEXPointAt(part, from).DistanceTo(middle) + middle.DistanceTo(VEXPointAt(part, to)) <= near;
  };
  // Meetings at either end of the range cut nothing off and are dropped. Of several that are one,
  // the nearest to the border stays.
  std::vector<VEXApproach> crossings;
  for (const VEXApproach& meeting : FindMeetingsWithBorder(part, face, near))
    if (areOne(low, meeting.t[0]) || areOne(meeting.t[0], high))
      continue;
    else if (crossings.empty() || !areOne(crossings.back().t[0], meeting.t[0]))
      crossings.push_back(meeting);
    else if (meeting.distance < crossings.back().distance)
      crossings.back() = meeting;
  std::vector<double> at;
  for (const VEXApproach& crossing : crossings)
    at.push_back(crossing.t[0]);
  return at;
}

std::vector<std::pair<double, double>> VEXFindStretches(const Handle(Geom2d_Curve) & curve, double low, double high,
                                                        const VEXFace* face) {
  if (face->IsInfinite() || VEXFaceRectangle::Of(face).Holds(curve, low, high))
    return {{low, high}};
  std::vector<double> bounds = {low};
  for (const double t : VEXFindCrossings(curve, low, high, face))
    bounds.push_back(t);
  bounds.push_back(high);
  std::vector<std::pair<double, double>> stretches;
  // With bounds 0, 3, 7 and 10 the middles 1.5, 5 and 8.5 are tested; if only 5 is in the face,
  // {3, 7} is left. A curve that just touches the border at 4 gives {0, 4} and {4, 10}, which are
  // joined to {0, 10} again.
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    const gp_Pnt2d middle = curve->Value((bounds[i] + bounds[i + 1]) / 2);
    if (VEXPositionOnFace(face, middle.X(), middle.Y()) > 0)
      continue;
    if (!stretches.empty() && stretches.back().second == bounds[i])
      stretches.back().second = bounds[i + 1];
    else
      stretches.emplace_back(bounds[i], bounds[i + 1]);
  }
  return stretches;
}
