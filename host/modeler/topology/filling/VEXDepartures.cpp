/*
 * Tells, for a place on an edge, how a surface leaves across it: the direction, the normal and the
 * curvature that way. The constructor settles the surface, marks the ends where it is drawn
 * together, and only then probes with At on which side the face lies, since At reads those marks.
 * At takes a raw Frame from GetFrame, has TakePlaneFromBeside replace a degenerate plane, and
 * derives the departure from the result.
 */
#include "VEXDepartures.h"

#include "VEXFacePosition.h"
#include "VEXLocalAnalysis.h"
#include "VEXPartTolerance.h"
#include "VEXSearch.h"
#include "VEXXHContext.h"

namespace {

/// The face of a body that an edge lies on.
VEXFace* FindFace(const VEXEdge* edge, const VEXBody* support) {
  VEXListPtrVEXCell faces;
  edge->GetUsers(support, faces);
  if (faces.Size() > 0)
    return static_cast<VEXFace*>(faces[1]);
  VEXMathPoint middle;
  edge->GetCentre(middle);
  support->GetAllCells(faces, 2);
  VEXFace *nearest = nullptr, *below = nullptr;
  // Starts at the resolution of the edge and shrinks with each hit, so the closest face wins; only
  // the middle of the edge is tested.
  double least = VEXToleranceOf(edge).GetResolution();
  for (VEXCell* cell : faces) {
    auto* face = static_cast<VEXFace*>(cell);
    if (edge->GetCurve()->GetCurveOn(face->GetSurface()))
      below = face; // though it may end a little beside the edge
    VEXMathBox box;
    face->GetBoundingBox(box);
    if (!box.IsIntersecting(VEXMathBox(middle, middle), least))
      continue;
    if (const auto foot = VEXSearch(face->GetSurface()).Find(middle);
        foot.distance <= least && VEXPositionOnFace(face, foot.u, foot.v) <= 0)
      nearest = face, least = foot.distance;
  }
  if (!nearest && !below)
    throw VEXError("The support does not carry this border");
  return nearest ? nearest : below;
}

} // namespace

VEXDepartures::VEXDepartures(const VEXEdge* edge, const VEXBody* support) : _edge(edge) {
  if (!support) {
    const auto* on = dynamic_cast<VEXPCurve*>(edge->GetCurve()->GetReferenceCurve());
    if (!on)
      throw VEXError("Nothing tells how to leave this border");
    _surface = on->GetSurface();
    LookAtCorners();
    return;
  }
  _face = FindFace(edge, support);
  _surface = _face->GetSurface();
  LookAtCorners();
  VEXCrvParam start, end, middle;
  edge->GetParams(start, end);
  middle.SetParam(0.5, start, end);
  // Must run while the sign is still 1, for the probes below decide it: when this direction leads
  // inside, it becomes -1, and later departures lead off the face.
  const VEXDeparture there = At(middle.GetParam());
  const double step = 20 * VEXToleranceOf(_face).GetResolution();
  const auto leadsInside = [&](double way) { // a small step
    const auto foot = VEXSearch(_surface).Find(there.from + there.away * way);
    // Past the rim of the surface the foot stays behind, a whole step away, and doesn't count as
    // inside.
    return foot.distance <= step / 2 && VEXPositionOnFace(_face, foot.u, foot.v) < 0;
  };
  const bool isInside = leadsInside(step);
  _oneSide = isInside != leadsInside(-step);
  _sign = isInside ? -1 : 1;
}

VEXPCurve* VEXDepartures::GetCurveOnSurface() const {
  VEXPCurve* border = _face ? _edge->GetPCurve(_face) : nullptr;
  return border ? border : _edge->GetCurve()->GetCurveOn(_surface);
}

std::optional<VEXMathVector> VEXDepartures::FindSide(double t) const {
  if (!_face)
    return {};
  const VEXDeparture leave = At(t);
  const double near = 10 * VEXToleranceOf(_face).GetResolution();
  for (const VEXCellIterator::Entry& border : _face->GetBorders()) {
    const auto* side = dynamic_cast<VEXEdge*>(border.cell);
    if (!side || side == _edge)
      continue;
    VEXCrvParam ends[2];
    side->GetParams(ends[0], ends[1]);
    for (const int i : {0, 1}) {
      if (side->GetCurve()->EvalPoint(ends[i]).DistanceTo(leave.from) > near)
        continue;
      VEXMathVector out = side->GetCurve()->EvalFirstDeriv(ends[i]);
      // At its lower end the derivative leads into the side; reversed, it leads on beyond the
      // corner, as it does at the upper end. It isn't made a unit vector.
      if (ends[i] < ends[1 - i])
        out = -out;
      if (out * leave.away > 0.2 * out.Norm()) // not one that runs along this border
        return out;
    }
  }
  return {};
}

VEXDepartures::Frame VEXDepartures::GetFrame(double t) const {
  const VEXEdgeCurve* curve = _edge->GetCurve();
  Frame frame{curve->EvalPoint({t, 0, 0})};
  if (const VEXPCurve* on = GetCurveOnSurface()) {
    on->EvalParam({t, 0, 0}, frame.at);
  } else {
    const auto foot = VEXSearch(_surface).Find(frame.point);
    frame.at = _surface->CreateParam(foot.u, foot.v);
  }
  frame.along = curve->EvalFirstDeriv({t, 0, 0});
  _surface->EvalFirstDeriv(frame.at, frame.du, frame.dv);
  // Not normalized, for GetWidth needs its length: with du and dv at right angles, 1 and 0.01
  // long, the width is 0.01.
  frame.normal = frame.du ^ frame.dv;
  return frame;
}

namespace {

constexpr double narrow = 3e-6;
constexpr double beside = 0.01; // of the way along the edge

} // namespace

void VEXDepartures::LookAtCorners() {
  VEXCrvParam ends[2];
  _edge->GetParams(ends[0], ends[1]);
  for (const int i : {0, 1}) { // a side that is drawn together is seldom exactly a point
    const double from = ends[i].GetParam(), next = from + beside * (ends[1 - i].GetParam() - from);
    const double width = GetFrame(from).GetWidth();
    // An exact pole, of width 0, isn't marked; TakePlaneFromBeside catches it by its width. On an
    // edge from 0 to 10, the widths at 0 and 0.1 are compared, and those at 10 and 9.9.
    _isDrawnTogether[i] = width > 1e-12 && width < GetFrame(next).GetWidth() / 100;
  }
}

/// At a pole the surface goes on from the planes next to it; so it does all the way beside a side that is nearly a
/// point, and looks anywhere.
void VEXDepartures::TakePlaneFromBeside(double t, Frame& frame) const {
  VEXCrvParam ends[2];
  _edge->GetParams(ends[0], ends[1]);
  const double middle = (ends[0].GetParam() + ends[1].GetParam()) / 2;
  const int corner = t < middle ? 0 : 1;
  const double from = ends[corner].GetParam(), inwards = middle - from, gone = (t - from) / inwards;
  const bool isBesideSide = _isDrawnTogether[corner] && gone < beside;
  if (!isBesideSide && frame.HasPlane() && frame.GetWidth() > narrow)
    return;
  const double step = isBesideSide ? beside : 1e-4, start = isBesideSide ? from : t;
  const VEXMathVector along = frame.along;
  const Frame next = GetFrame(start + 2 * step * inwards);
  // Replaces at, du and dv as well, so At takes the curvature from beside t; it has kept the point
  // itself before.
  frame = GetFrame(start + step * inwards);
  if (!frame.HasPlane() || !next.HasPlane())
    throw VEXError("The support has no tangent plane along this border");
  // Extrapolates from two places, where back counts the steps to t. On an edge from 0 to 10 with t
  // = 0.02, gone is 0.004 and back 0.6; the places are 0.05 and 0.1, and the result is 1.6 near
  // less 0.6 far. At gone = 0.01 back is 0, so the normals go on without a jump.
  const auto goOn = [back = isBesideSide ? 1 - gone / beside : 1](VEXMathVector near, VEXMathVector far) {
    near.Normalize(), far.Normalize();
    return near * (1 + back) - far * back;
  };
  frame.normal = goOn(frame.normal, next.normal);
  frame.along = isBesideSide ? along : goOn(frame.along, next.along);
}

VEXDeparture VEXDepartures::At(double t, double turn) const {
  Frame frame = GetFrame(t);
  const VEXMathPoint point = frame.point;
  TakePlaneFromBeside(t, frame);
  VEXMathVector normal = frame.normal, away = normal ^ frame.along;
  if (away.Norm() < 1e-15 * frame.along.Norm())
    throw VEXError("The support has no tangent plane along this border");
  normal.Normalize();
  away.Normalize();
  away *= _sign;
  if (turn != 0)
    away = away * std::cos(turn) + (normal ^ away) * std::sin(turn);
  const VEXMathVector &du = frame.du, &dv = frame.dv;
  const double uu = du * du, uv = du * dv, vv = dv * dv, area = uu * vv - uv * uv;
  // Solves away = stepU * du + stepV * dv by dot products. With du = (2, 0, 0), dv = (0, 1, 0) and
  // away = (1, 0, 0), area is 4, stepU 2 / 4 = 0.5 and stepV 0. The plane ensured above keeps area
  // from being zero.
  const double stepU = ((away * du) * vv - (away * dv) * uv) / area,
               stepV = ((away * dv) * uu - (away * du) * uv) / area;
  double curvature = 0; // where the surface folds it has none
  VEXXHContext::Run([&] { curvature = VEXLocalAnalysis2D(_surface, frame.at).GetNormalCurvature(stepU, stepV); });
  return {point, away, normal, curvature};
}
