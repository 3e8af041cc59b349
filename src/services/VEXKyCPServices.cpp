/*
 * Reads control points, knots and weights out of geometry or of a feature, and writes changed
 * grids back. Readers on a feature open its geometry through `VEXKyGeometryReading` and pass it to
 * the readers on geometry; a grid for manipulation comes as plain control points or as Bezier
 * patches, as the settings say. Writers run inside `Attempt`, which turns a refusal of the modeler
 * into a failure code and, if wanted, a message. The writer on a feature also goes through the
 * component behind `VEXIKyCPServices`. `RetieveModifFromCPGrids` tells what changed between two
 * grids.
 */
#include "VEXKyCPServices.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "VEXControlPoints.h"
#include "VEXDistanceMin.h"
#include "VEXFatalError.h"
#include "VEXFillDictionary.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyErrorManager.h"
#include "VEXKyGeometryReading.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyKnotsOfGrid.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyRoundAxis.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMargins.h"
#include "VEXXHContext.h"

namespace {

/// What has control points, seen alike.
struct ControlPoints {
  // `u` stays null when the geometry is null or of another kind. The readers test it before they
  // use the rest, as `WeightAt` and `PointAt` take a curve on a surface for granted when the two
  // other pointers are null. Without `v` there is one column, so loops over both directions serve
  // curves too.
  explicit ControlPoints(const VEXGeometry* geometry)
      : surface(dynamic_cast<const VEXNurbsSurface*>(geometry)), curve(dynamic_cast<const VEXNurbsCurve*>(geometry)),
        onSurface(dynamic_cast<const VEXPNurbs*>(geometry)) {
    if (surface)
      u = surface->GetKnotVectorU(), v = surface->GetKnotVectorV();
    else if (curve)
      u = curve->GetKnotVector();
    else if (onSurface)
      u = onSurface->GetKnotVector();
  }
  int CountU() const { return u ? u->GetNumberOfVertices() : 1; }
  int CountV() const { return v ? v->GetNumberOfVertices() : 1; }
  bool IsRational() const {
    return surface ? surface->IsRational() : curve ? curve->IsRational() : onSurface && onSurface->IsRational();
  }
  double WeightAt(int i, int j) const {
    return surface ? surface->GetOneWeight(i, j) : curve ? curve->GetOneWeight(i) : onSurface->GetOneWeight(i);
  }
  VEXMathPoint PointAt(int i, int j) const {
    VEXMathPoint point;
    if (surface)
      surface->GetOneControlPoint(i, j, point);
    else if (curve)
      curve->GetOneControlPoint(i, point);
    else {
      // The control points of such a curve are parameters of its surface, so each is evaluated
      // there to get a point in space.
      VEXSurParam param;
      onSurface->GetOneControlPoint(i, param);
      point = onSurface->GetSurface()->EvalPoint(param);
    }
    return point;
  }

  const VEXNurbsSurface* surface;
  const VEXNurbsCurve* curve;
  const VEXPNurbs* onSurface;
  const VEXKnotVector *u = nullptr, *v = nullptr;
};

// Null unless there is exactly one, so a body of several faces is treated like none.
VEXFace* OnlyFaceOf(const VEXBody* body) {
  VEXListPtrVEXCell faces;
  if (body)
    body->GetAllCells(faces, 2);
  return faces.Size() == 1 ? static_cast<VEXFace*>(faces[1]) : nullptr;
}

VEXIKyCPServices_var GetServices() {
  VEXIKyCPServices* services = nullptr;
  VEXCreateKyCPServices(services);
  return VEXIKyCPServices_var::Take(services);
}

bool WantsBezier() {
  // Bezier patches need both the user's mode and the level manager's consent; without settings the
  // mode stays 0 and the answer is no.
  int mode = 0;
  if (VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings())
    settings->GetBezierManipulationMode(mode);
  return mode == 1 && VEXKyRWQLevelManager::GetCPManipulationBezier();
}

HRESULT DecodeGrid(const VEXGeometry* geometry, VEXMathGridOfPoints& grid, bool asBezier) {
  int degreeU = 0, degreeV = 0;
  return asBezier
             ? VEXKyCPServices::DecodeBezierGeometryGrid(const_cast<VEXGeometry*>(geometry), grid, degreeU, degreeV)
             : VEXKyCPServices::DecodeGeometryGrid(geometry, grid);
}

VEXSurface* MakeDeextrapolated(const VEXNurbsSurface& surface, const VEXISpecObject_var& feature) {
  if (!VEXHidesMargins(&surface))
    return nullptr;
  VEXBody* body = FindBodyInSpec(feature);
  VEXFace* face = OnlyFaceOf(body);
  // The services are asked for only when there is one face. Otherwise `made` stays null, and
  // `GetDeextrapolatedGeometry` falls back to the feature's own surface.
  const VEXIKyCPServices_var services = face ? GetServices() : VEXIKyCPServices_var();
  VEXSurface* made = nullptr;
  const VEXKyTopologicalContext context;
  if (services)
    services->GetDeextrapolatedSurface(surface.GetContainer(), context, body, face, nullptr, nullptr, nullptr, made);
  return made;
}

/// As far as its edge reaches, which may be less than the curve did.
VEXCurve* MakeDeextrapolated(const VEXNurbsCurve& curve, const VEXISpecObject_var& feature) {
  VEXListPtrVEXCell edges;
  if (VEXBody* body = VEXHidesMargins(&curve) ? FindBodyInSpec(feature) : nullptr)
    body->GetAllCells(edges, 1);
  auto* whole = const_cast<VEXNurbsCurve*>(&curve);
  VEXCurve *on = whole, *made = nullptr;
  VEXCrvParam start, end;
  if (edges.Size() != 1 || !GetLimitsOfEdge(static_cast<VEXEdge*>(edges[1]), on, start, end))
    return nullptr;
  // An edge may run against its curve, so its start can have the greater parameter; the limits are
  // put in rising order.
  const VEXCrvLimits seen(std::min(start, end), std::max(start, end));
  VEXXHContext::Run(
      [&] { made = VEXFrFNurbsMultiForm(nullptr, whole, &seen).ConvertToNurbsCurve(curve.GetContainer()); });
  return made;
}

} // namespace

HRESULT VEXCreateKyCPServices(VEXIKyCPServices*& services) {
  // A pointer that is already set is refused, so that it is not overwritten; callers start with
  // null.
  if (services)
    return E_INVALIDARG;
  void* made = nullptr;
  const HRESULT result = VEXInstantiateComponent("VEXKyServicesImpl", VEXIKyCPServices::ClassId(), &made);
  if (FAILED(result))
    return result;
  VEXAssert(made, "opiKyCPServices");
  services = dynamic_cast<VEXIKyCPServices*>(static_cast<VEXBaseUnknown*>(made));
  return result;
}

// What comes out through the pointers is new and belongs to the caller: knots made with `new`,
// weights with `new[]`. `v` is not touched when there is one direction, so the caller sets it to
// null first.
HRESULT VEXKyCPServices::DecodeGeometryData(const VEXGeometry* geometry, VEXKnotVector*& u, VEXKnotVector*& v,
                                            unsigned char& rational, double*& weights) {
  const ControlPoints points(geometry);
  if (!points.u)
    return E_FAIL;
  u = new VEXKnotVector(*points.u, 1.0, 0.0);
  if (points.v)
    v = new VEXKnotVector(*points.v, 1.0, 0.0);
  rational = points.IsRational();
  weights = nullptr;
  if (!rational)
    return S_OK;
  weights = new double[static_cast<std::size_t>(points.CountU()) * static_cast<std::size_t>(points.CountV())];
  double* next = weights;
  // Rows run fastest: with 4 rows, the weight of row 2, column 3 lands at 2 * 4 + 1 = 9.
  for (int j = 1; j <= points.CountV(); ++j)
    for (int i = 1; i <= points.CountU(); ++i)
      *next++ = points.WeightAt(i, j);
  return S_OK;
}

HRESULT VEXKyCPServices::DecodeGeometryGrid(const VEXGeometry* geometry, VEXMathGridOfPoints& grid) {
  const ControlPoints points(geometry);
  if (!points.u)
    return E_FAIL;
  if (points.surface) {
    VEXReadControlPoints(*points.surface, grid);
    return S_OK;
  }
  grid.Resize(points.CountU(), points.CountV());
  for (int i = 1; i <= points.CountU(); ++i)
    for (int j = 1; j <= points.CountV(); ++j)
      grid.SetPoint(i - 1, j - 1, points.PointAt(i, j));
  return S_OK;
}

HRESULT VEXKyCPServices::DecodeManipulatedGrid(const VEXGeometry* geometry, VEXMathGridOfPoints& grid) {
  return geometry ? DecodeGrid(geometry, grid, WantsBezier()) : E_FAIL;
}

HRESULT VEXKyCPServices::DecodeSpecData(const VEXISpecObject_var& feature, VEXKnotVector*& u, VEXKnotVector*& v,
                                        unsigned char& rational, double*& weights, unsigned char deextrapolated) {
  const VEXKyGeometryReading read(feature, deextrapolated);
  // A reading that succeeds without geometry still ends as E_FAIL, since `DecodeGeometryData`
  // finds no knots in null.
  return FAILED(read.result) ? read.result : DecodeGeometryData(read.geometry, u, v, rational, weights);
}

HRESULT VEXKyCPServices::DecodeSpecGrid(const VEXISpecObject_var& feature, VEXMathGridOfPoints& grid,
                                        unsigned char deextrapolated, unsigned char bezierAllowed) {
  const VEXKyGeometryReading read(feature, deextrapolated);
  if (!read.geometry)
    return FAILED(read.result) ? read.result : E_FAIL;
  // The caller and the settings must both agree to Bezier patches, and `bezierAllowed` counts only
  // when it is exactly 1.
  return DecodeGrid(read.geometry, grid, bezierAllowed == 1 && WantsBezier());
}

HRESULT VEXKyCPServices::DecodeAndUpdateSpecGrid(const VEXISpecObject_var& feature, VEXMathGridOfPoints& grid) {
  if (!feature)
    return E_INVALIDARG;
  const VEXKyGeometryReading read(feature, true);
  return read.geometry ? DecodeGrid(read.geometry, grid, WantsBezier()) : read.result;
}

HRESULT VEXKyCPServices::GetDeextrapolatedGeometry(const VEXISpecObject_var& feature, const VEXGeometry*& out,
                                                   unsigned char) {
  // `out` must be null on entry. Later S_OK says that it holds a geometry made for this call,
  // S_FALSE that it is the feature's own one, so the caller has to tell the two codes apart.
  if (!feature || out)
    return E_INVALIDARG;
  VEXGeometry* own = nullptr;
  const HRESULT result = GetGeometryFromSpec(feature, own);
  if (FAILED(result) || !own)
    return FAILED(result) ? result : E_UNEXPECTED;
  if (const auto* surface = dynamic_cast<VEXNurbsSurface*>(own))
    out = MakeDeextrapolated(*surface, feature);
  else if (const auto* curve = dynamic_cast<VEXNurbsCurve*>(own))
    out = MakeDeextrapolated(*curve, feature);
  if (out)
    return S_OK;
  out = own;
  return S_FALSE;
}

namespace {

/// Writes geometry. When the modeler refuses, the user reads why, if wanted.
template <class Write> bool Attempt(Write write, unsigned char reportErrors) {
  return VEXXHContext::Run(std::move(write), [&](const VEXError& error) {
    if (reportErrors == 1)
      VEXVar<VEXKyErrorManager>::Take(new VEXKyErrorManager(error.GetText(), MessageType::Error));
  });
}

/// Where a point of a surface has several parameters, at a seam or a pole, those nearest to others.
VEXSurParam TakeNearest(const VEXSurface& surface, const VEXSurParam& param, const VEXSurParam& near) {
  VEXSurLimits limits;
  surface.GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  const VEXMathPoint point = surface.EvalPoint(param);
  const double u = param.GetU(), v = param.GetV(), roundU = uHigh - uLow, roundV = vHigh - vLow;
  const auto distance = [&near](double toU, double toV) { return std::hypot(toU - near.GetU(), toV - near.GetV()); };
  std::pair nearest(u, v);
  // Tries the parameter itself, a round less, a round more and the other's own value in both
  // directions, 16 pairs in all. On a surface closed in u from 0 to 10, a foot at 0 with `near` at
  // 9.5 becomes 10. At a pole, where u makes no difference, the u of `near` wins. The test of the
  // distance throws out shifts that lead to another point, as on a surface that is not closed.
  for (const double toU : {u, u - roundU, u + roundU, near.GetU()})
    for (const double toV : {v, v - roundV, v + roundV, near.GetV()})
      if (distance(toU, toV) < distance(nearest.first, nearest.second) &&
          surface.EvalPoint(surface.CreateParam(toU, toV)).DistanceTo(point) <= 1e-9)
        nearest = {toU, toV};
  return surface.CreateParam(nearest.first, nearest.second);
}

/// Where the surface ends at its seam: whole turns keep the distances of control points from one to the next. The row
/// lies where a point rests, else where its middle is in range; what then is beyond the seam stops there.
void KeepInTurn(std::vector<double>& uv, const std::vector<double>& old, const std::vector<bool>& rests, bool isU,
                const VEXKyRoundAxis& axis) {
  if (!axis.EndsAtSeam())
    return;
  constexpr double kept = 2. / 3; // with all of it, what has been led through the middle comes back the other way
  const double low = axis.GetLow(), high = axis.GetHigh(), round = high - low;
  const std::size_t first = isU ? 0 : 1;
  // The values lie as u, v, u, v, so one direction is every second one from `first`. At least one
  // point is needed.
  double least = uv[first], greatest = least;
  for (std::size_t i = first + 2; i < uv.size(); i += 2) {
    // Example with a round of 10: old values 8 and 9 now have feet at 9.5 and 0.4. The second is
    // expected near 9.5 + 2/3, so one turn is added and it becomes 10.4, next to its neighbour
    // instead of a whole surface away.
    uv[i] += round * std::round((uv[i - 2] + kept * (old[i] - old[i - 2]) - uv[i]) / round);
    least = std::min(least, uv[i]), greatest = std::max(greatest, uv[i]);
  }
  const auto resting = static_cast<std::size_t>(std::ranges::find(rests, true) - rests.begin());
  const double middle = (least + greatest) / 2;
  // The row is turned as a whole, so that its distances stay. A middle at 12 in a range from 0 to
  // 10 moves by -1 turn to 2, one at -3 by +1 to 7. The first resting point has precedence over
  // the middle.
  const double turns = resting < rests.size() ? std::round((old[first + 2 * resting] - uv[first + 2 * resting]) / round)
                       : middle < low || middle > high ? -std::floor((middle - low) / round)
                                                       : 0;
  // Resting points take their old number exactly, instead of a sum that may be off in the last
  // digits; moved ones are cut at the limits, as 10.4 at 10.
  for (std::size_t i = first; i < uv.size(); i += 2)
    uv[i] = rests[i / 2] ? old[i] : std::clamp(uv[i] + turns * round, low, high);
}

/// Control points of a curve on a surface: the feet of the grid's points there. They may lie beyond the border, where
/// no foot tells them: one that did not move keeps its parameters, a moved one by how much it lay beyond.
void SetOnSurface(VEXPNurbs& curve, const VEXMathGridOfPoints& grid, const VEXKnotVector& knots, unsigned char rational,
                  const double* weights) {
  VEXSurface* surface = curve.GetSurface();
  const std::unique_ptr<VEXDistanceMinPtSur> foot(
      VEXCreateDistanceMin(curve.GetContainer(), VEXMathPoint(), surface, 1, 1));
  const auto findFoot = [&](const VEXMathPoint& point) {
    foot->SetPoint(point);
    foot->Run();
    return foot->GetParam();
  };
  // Old control points can be paired with rows of the grid only when the numbers agree. Otherwise
  // the first one gives the starting point, and each further foot is sought near the one before.
  const bool hasOld = curve.GetKnotVector()->GetNumberOfVertices() == grid.GetNbRows();
  constexpr double same = 1e-9;
  VEXSurParam near;
  std::vector<double> uv, before;
  std::vector<bool> rests;
  for (int i = 0; i < grid.GetNbRows(); ++i) {
    if (i == 0 || hasOld)
      curve.GetOneControlPoint(i + 1, near);
    before.push_back(hasOld ? near.GetU() : 0);
    before.push_back(hasOld ? near.GetV() : 0);
    const VEXMathPoint old = surface->EvalPoint(near);
    rests.push_back(hasOld && old.DistanceTo(grid(i, 0)) <= same);
    if (!rests.back()) {
      // `GetDistance` speaks of the last run, so the old point's foot must be found before the
      // next line reads it. If the old u was 10.5 with its foot at 10, `beyond` is 0.5, and a new
      // foot at 9.8 ends as 10.3.
      const VEXSurParam held = hasOld ? findFoot(old) : near;
      const VEXMathVector2D beyond = hasOld && foot->GetDistance() > same
                                         ? VEXMathVector2D(near.GetU() - held.GetU(), near.GetV() - held.GetV())
                                         : VEXMathVector2D(0, 0);
      near = TakeNearest(*surface, findFoot(grid(i, 0)), near) + beyond;
    }
    uv.push_back(near.GetU());
    uv.push_back(near.GetV());
  }
  for (const bool isU : {true, false})
    KeepInTurn(uv, before, rests, isU, VEXKyRoundAxis(*surface, isU));
  curve.Set(knots, rational, uv.data(), weights, surface, 0);
}

} // namespace

HRESULT VEXKyCPServices::ModifyGeometry(VEXGeometry* geometry, const VEXMathGridOfPoints& grid, const VEXKnotVector* u,
                                        const VEXKnotVector* v, unsigned char rational, const double* weights,
                                        VEXParameterizationOption, unsigned char reportErrors) {
  auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry);
  auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry);
  auto* onSurface = dynamic_cast<VEXPNurbs*>(geometry);
  // A surface needs both knot vectors, the two kinds of curve just `u`; a grid without an array of
  // points is refused.
  if (!u || !grid.GetPointArray() || (surface && !v) || !(surface || curve || onSurface))
    return E_FAIL;
  const auto write = [&] {
    // Surface and curve are written with the knots and weights that `own` holds, a curve on a
    // surface with those given. `own` is made inside the write, so an error while making it is
    // caught as well.
    const VEXKyKnotsOfGrid own(grid, u, v, weights);
    if (surface)
      surface->Set(*own.u, *own.v, rational, grid, own.weights, 0);
    else if (curve)
      curve->Set(*own.u, rational, VEXMathSetOfPoints(grid.GetNbRows(), grid.GetPointArray()), own.weights, 0);
    else
      SetOnSurface(*onSurface, grid, *u, rational, weights);
  };
  return Attempt(write, reportErrors) ? S_OK : E_FAIL;
}

HRESULT VEXKyCPServices::ModifyGeometry(const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid,
                                        const VEXKnotVector* u, const VEXKnotVector* v, unsigned char rational,
                                        const double* weights, VEXParameterizationOption option,
                                        unsigned char reportErrors) {
  VEXGeometry* geometry = nullptr;
  if (const HRESULT result = GetGeometryFromSpec(feature, geometry); !geometry)
    return FAILED(result) ? result : E_FAIL;
  const auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry);
  if (surface && (!u || !v))
    return E_FAIL;
  // The services take no weights: a surface keeps those that it has.
  if (!surface || (rational ? weights != nullptr : surface->IsRational() != 0)) {
    // A curve is written here in any case. A surface is written only when its weights must change:
    // new ones are given, or it is rational and must not be. A rational surface with null weights
    // goes straight to the services and keeps its own.
    const HRESULT written = ModifyGeometry(geometry, grid, u, v, rational, weights, option, reportErrors);
    if (FAILED(written))
      return written;
  }
  VEXBody* body = FindBodyInSpec(feature);
  VEXFace* face = OnlyFaceOf(body);
  const VEXIKyCPServices_var services = GetServices();
  if (!services || (surface && !face))
    return E_UNEXPECTED;
  const VEXKyTopologicalContext context;
  // Stays E_FAIL unless the services are reached; a refusal by the modeler gives E_FAIL as well,
  // whatever stands here.
  HRESULT result = E_FAIL;
  const auto write = [&] {
    const VEXKyKnotsOfGrid own(grid, u, v, nullptr);
    result = surface ? services->ModifySurface(geometry->GetContainer(), context, body, face, grid, own.u, own.v,
                                               nullptr, &reportErrors)
                     : services->UpdateDatum(feature, nullptr, context); // written above
  };
  return Attempt(write, reportErrors) ? result : E_FAIL;
}

namespace {

/// Hands a copy of the feature's body, in polynomial segments, to the datum factory. What no datum takes is removed.
template <class Take> HRESULT GiveSegmented(const VEXISpecObject_var& feature, Take take) {
  VEXBody_var body;
  if (const HRESULT result = GetBodyFromSpec(feature, body); !body)
    return result;
  constexpr int tangency = 1;
  const VEXKyTopologicalContext context;
  VEXBody* segmented = nullptr;
  VEXXHContext::Run([&] {
    VEXKySegmentationOper segmentation(body->GetContainer(), body, nullptr, tangency, 0, 0, 0.001, 0, 0, 0, context);
    segmentation.SetIsolateMode(1);
    segmentation.Run();
    segmented = segmentation.GetResult();
  });
  // Set up before the factory is asked for, so that the copy is cared for on each way out.
  const VEXTemporary<VEXBody> given = context.Temporary(segmented);
  const auto factory = VEXIKyDatumFactory_var::Take(segmented ? GetKyDatumFactory(nullptr) : nullptr);
  return factory && take(*factory, segmented) ? S_OK : E_FAIL;
}

} // namespace

HRESULT VEXKyCPServices::CreateManipulableDatum(VEXISpecObject_var& feature, VEXISpecObject_var& datum) {
  return GiveSegmented(feature, [&](VEXIKyDatumFactory& factory, VEXBody* body) {
    const VEXISpecObject_var made = factory.CreateDatum("", body, 0, 1);
    // The caller's datum is replaced only by one that was really made.
    if (made)
      datum = made;
    return bool(made);
  });
}

HRESULT VEXKyCPServices::ModifyManipulableDatum(VEXISpecObject_var& feature, VEXISpecObject_var& datum) {
  return GiveSegmented(feature, [&](VEXIKyDatumFactory& factory, VEXBody* body) {
    unsigned char changed = 0;
    return SUCCEEDED(factory.UpdateDatum(datum, body, 1, 0, changed));
  });
}

HRESULT VEXKyCPServices::UpdateDatum(VEXISpecObject_var& datum, const VEXBody* body, const VEXTopData* data) {
  VEXIKyCPServices* made = nullptr;
  const HRESULT result = VEXCreateKyCPServices(made);
  const auto services = VEXIKyCPServices_var::Take(made);
  return services ? services->UpdateDatum(datum, body, data) : result;
}

HRESULT VEXKyCPServices::RetieveModifFromCPGrids(const VEXMathGridOfPoints& now, const VEXMathGridOfPoints& before,
                                                 VEXRawCollint& rows, VEXRawCollint& columns,
                                                 VEXListValVEXMathVector& moves) {
  if (now.GetNbRows() != before.GetNbRows() || now.GetNbColumns() != before.GetNbColumns() || now.IsEmpty())
    return E_FAIL;
  // Two equal grids also give E_FAIL: S_OK means that at least one point moved.
  HRESULT result = E_FAIL;
  const auto differ = [](double a, double b) { return !VEXGetDefaultTolerance().AreEqual(a, b); };
  for (int i = 0; i < now.GetNbRows(); ++i)
    for (int j = 0; j < now.GetNbColumns(); ++j) {
      const VEXMathPoint &a = now(i, j), &b = before(i, j);
      if (!differ(a.x, b.x) && !differ(a.y, b.y) && !differ(a.z, b.z))
        continue;
      // The three lists grow in step and are not emptied first, so they must come in with equal
      // lengths. Rows and columns count from 0. Points are taken row by row, which matters to
      // `ModifyCPBezierWithTensor`, where the first move of a group wins.
      moves.Append(a - b);
      rows.Append(i);
      columns.Append(j);
      result = S_OK;
    }
  return result;
}
