/*
 * Finds representative points, planes and directions of curves, surfaces, cells and bodies:
 * middles in parameter space, a centre of gravity from mass properties, and cheaper estimates
 * averaged from samples. The body estimates dissolve the body into points through PointsOf, first
 * without and then with border points, and stop at the first usable set. The face estimate instead
 * evaluates a grid of surface parameters and drops those outside the face. Functions that fill a
 * reference leave the caller's value alone when their input is null or no sample is usable.
 */
#include <memory>
#include <vector>

#include "VEXFacePosition.h"
#include "VEXKyDiscretiseOper.h"
#include "VEXKyLibraryName.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

// Points are summed as vectors from the origin and divided by their number, so x values 1, 2 and 6
// give 3. The list must not be empty; both callers test that first.
VEXMathPoint MeanOf(const std::vector<VEXMathPoint>& points) {
  VEXMathVector sum;
  for (const VEXMathPoint& point : points)
    sum += point - VEXMathPoint();
  return VEXMathPoint() + sum / static_cast<double>(points.size());
}

// The diagonal of the bounding box, from which the sampling steps are derived; 0 when the box
// cannot be computed.
double SizeOf(const VEXBody* body) {
  VEXMathBox box;
  const bool known = VEXXHContext::Run([&] { body->GetBoundingBox(box); });
  return known ? box.GetDiagonal() : 0;
}

/// A body dissolved with this sag and step: into points inside its faces, or into those on their borders as well.
std::vector<VEXMathPoint> PointsOf(VEXBody* body, double sag, double step, bool withBorders) {
  VEXTessSettings settings(sag, step, VEXPI / 16, 0, 2, 3, VEXKyLibraryName);
  VEXKyDiscretiseOper discretise;
  VEXListPtrVEXCell faces;
  // Added as a whole, the body gives points inside its faces; added once per face, it gives those
  // on the borders too. The list of faces stays empty in the first case, so the loop below then
  // adds nothing.
  if (withBorders)
    body->GetAllCells(faces, 2);
  else
    discretise.AddElement(body, &settings, 1);
  for (VEXCell* face : faces)
    discretise.AddElement(body, &settings, static_cast<VEXFace*>(face));
  // A null set ends the loop at once and so becomes an empty result.
  const VEXMathSetOfPointsND* set = discretise.GetSetOfPoints();
  std::vector<VEXMathPoint> points;
  for (int i = 0; set && i < set->GetNumberOfPoints(); ++i)
    set->GetPoint(i, points.emplace_back());
  return points;
}

} // namespace

// The middle is halfway in the parameter, not in length: limits 2 and 6 give 4, wherever that
// falls along the edge. Null when the edge has no curve, the curve no container, or the limits
// cannot be found.
VEXPoint* GetCenter(VEXEdge* edge) {
  VEXCurve* curve = GetFirstCurve(edge);
  VEXGeoFactory* factory = curve ? curve->GetContainer() : nullptr;
  VEXCrvParam start, end, middle;
  if (!factory || !GetLimitsOfEdge(edge, curve, start, end))
    return nullptr;
  middle.SetParam(0.5, start, end);
  const auto* on = dynamic_cast<VEXPCurve*>(curve);
  if (!on)
    return factory->CreatePoint(curve->EvalPoint(middle));
  // A curve on a surface yields surface parameters here, so the new point is tied to that surface
  // rather than being a free point in space.
  VEXSurParam param;
  on->EvalParam(middle, param);
  return factory->CreatePointOnSurface(on->GetSurface(), param);
}

VEXPoint* GetCenter(VEXWire* wire) { return wire ? GetCenter(dynamic_cast<VEXEdge*>(wire->GetCell(1))) : nullptr; }

void GetCenter(VEXSurface* surface, VEXMathPoint& point) {
  if (!surface)
    return;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXSurParam middle;
  middle.SetParam(0.5, 0.5, limits);
  point = surface->EvalPoint(middle);
}

HRESULT GetCenterOfGravity(const VEXBody_var& body, VEXMathPoint& point) {
  if (!body)
    return E_FAIL;
  const VEXKyTopologicalContext context;
  const bool done = VEXXHContext::Run([&] {
    const std::unique_ptr<VEXMassProperties3D> mass(VEXDynCreateMassProperties3D(context, body));
    point = mass->GetCentreOfGravity();
  });
  return done ? S_OK : E_FAIL;
}

// The step is a tenth of the diagonal, so a body of diagonal 200 is sampled every 20. If neither
// pass yields points, the caller's point stays as it was.
void EstimateBodyGravity(VEXGeoFactory*, VEXBody* body, VEXMathPoint& point) {
  if (!body)
    return;
  const double step = SizeOf(body) / 10;
  for (const bool withBorders : {false, true}) // narrow faces have no points inside
    if (const std::vector<VEXMathPoint> points = PointsOf(body, 1, step, withBorders); !points.empty()) {
      point = MeanOf(points);
      return;
    }
}

namespace {

/// Is there more of the surface than of the face? Planes always reach farther.
bool IsTrimmed(VEXFace* face) {
  if (!face->GetSurface() || dynamic_cast<VEXPlane*>(face->GetSurface()))
    return true;
  // More than four borders, or one whose curve on the face does not follow a surface border, mean
  // that the grid may hold points outside the face. A border without a curve on this face does not
  // count.
  const std::vector<VEXCellIterator::Entry> borders = face->GetBorders();
  return borders.size() > 4 || std::any_of(borders.begin(), borders.end(), [face](const auto& border) {
           const auto* edge = static_cast<VEXEdge*>(border.cell);
           VEXPCurve* on = edge->GetPCurve(face, edge->GetSide(face));
           return on && !IsAKindOfSurfaceBorder(on);
         });
}

/// Where a face is sampled: all of its surface, but where that is endless only as far as the face reaches.
VEXSurLimits ExtentOf(const VEXGeoFactory* factory, const VEXFace* face) {
  const VEXSurface* surface = face->GetSurface();
  const double endless = (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetModelSize();
  VEXSurLimits ofSurface, ofFace;
  surface->GetLimits(ofSurface);
  face->GetLimits(ofFace);
  double u0, v0, u1, v1, faceU0, faceV0, faceU1, faceV1;
  ofSurface.GetExtremities(u0, v0, u1, v1);
  ofFace.GetExtremities(faceU0, faceV0, faceU1, faceV1);
  // Each direction is judged by itself: with a model size of 1000, a u range of 0 to 6 stays whole
  // while a v range of -5000 to 5000 shrinks to that of the face.
  if (u1 - u0 >= endless)
    u0 = faceU0, u1 = faceU1;
  if (v1 - v0 >= endless)
    v0 = faceV0, v1 = faceV1;
  return {surface->CreateParam(u0, v0), surface->CreateParam(u1, v1)};
}

/// The mean of 8 by 8 points of the surface, of those that lie in the face.
bool AverageFace(VEXGeoFactory* factory, VEXFace* face, VEXMathPoint& point) {
  VEXSurface* surface = face->GetSurface();
  if (!surface)
    return false;
  const VEXSurLimits limits = ExtentOf(factory, face);
  // The grid uses the ratios 0.1 to 0.8 in both directions, so a range of 0 to 10 is sampled at 1,
  // 2 and so on up to 8.
  std::vector<VEXSurParam> params;
  for (int i = 1; i <= 8; ++i)
    for (int j = 1; j <= 8; ++j)
      params.emplace_back().SetParam(i / 10.0, j / 10.0, limits);
  // Locations stay null for an untrimmed face, which keeps all points without the cost of the
  // operator. The operator is held outside the block because its array is read further down.
  const unsigned short* locations = nullptr;
  std::unique_ptr<VEXPositionPtFaceOperator> positions;
  if (IsTrimmed(face)) {
    const VEXKyTopologicalContext context;
    positions.reset(VEXCreatePositionPtFaceOperator(factory, context.GetSoftwareConfiguration(),
                                                    static_cast<int>(params.size()), params.data(), face));
    positions->Run();
    locations = positions->GetLocations();
  }
  constexpr unsigned short inside = 65535;
  std::vector<VEXMathPoint> points;
  for (std::size_t i = 0; i < params.size(); ++i)
    if (!locations || locations[i] == inside)
      points.push_back(surface->EvalPoint(params[i]));
  // False, with the point untouched, makes the caller fall back on the centre that the cell itself
  // gives.
  if (!points.empty())
    point = MeanOf(points);
  return !points.empty();
}

} // namespace

// Faces are sampled first and ask the cell for its centre only if no sample lies inside; edges ask
// at once. Cells of other kinds are ignored.
void EstimateCellGravity(VEXGeoFactory* factory, VEXCell* cell, VEXMathPoint& point) {
  auto* face = dynamic_cast<VEXFace*>(cell);
  if (!face && !dynamic_cast<VEXEdge*>(cell))
    return;
  VEXXHContext::Run([&] {
    if (!face || !AverageFace(factory, face, point))
      cell->GetCentre(point);
  });
}

void EstimateMedianPlane(VEXGeoFactory*, VEXBody* body, VEXMathPlane& plane) {
  if (!body)
    return;
  const double size = SizeOf(body);
  for (const bool withBorders : {false, true}) { // the few points inside may lie on a line
    const std::vector<VEXMathPoint> points = PointsOf(body, size, size / 2, withBorders);
    VEXMathPoint origin;
    VEXMathVector directions[3];
    int kind = 2;
    VEXMathSetOfPoints(static_cast<int>(points.size()), points.data()).GetAffineSpace(origin, directions, kind);
    // The kind starts at 2, so the number of points is tested as well: fewer than three cannot
    // span a plane. A rejected first pass leads to the one with border points.
    if (points.size() > 2 && kind >= 2) {
      plane = VEXMathPlane(origin, directions[0], directions[1]);
      return;
    }
  }
}

void EstimateWireMiddle(VEXBody* body, VEXMathPoint& point, VEXMathDirection& direction) {
  const VEXDomain* wire = body ? body->GetDomain(1) : nullptr;
  if (!wire || wire->GetDimension() != 1)
    return;
  const VEXKyTopologicalContext context;
  VEXXHContext::Run([&] {
    // Both points go into locals first, so a failed evaluation changes neither output. The
    // direction is the short chord between the ratios 0.5 and 0.501, which stands in for the
    // tangent.
    VEXMathPoint middle, next;
    VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, context, 0.5, middle);
    VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, context, 0.501, next);
    point = middle;
    direction = next - middle; // (1, 0, 0) when they are one
  });
}
