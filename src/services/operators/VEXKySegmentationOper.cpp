/*
 * Brings edges and faces into NURBS form and cuts them into polynomial segments. Edges go through
 * a list of curves and a segmentation object, faces through one surface or an offset operator, and
 * _onFace tells which of the two halves counts. Some constructors only set up the operator that
 * Run starts later, others leave finished curves or a finished surface, for which Run does
 * nothing. GetResult then builds a body from that state and passes it through Isolate. Counts and
 * deviations are read from the same state, so they too need Run first where work is still due.
 */
#include "VEXKySegmentationOper.h"

#include <cmath>

#include "VEXConvertCrvToNurbsCrv.h"
#include "VEXDistanceMin.h"
#include "VEXFrFNurbsBipar.h"
#include "VEXKyCloneManager.h"
#include "VEXKyElementCells.h"
#include "VEXKyModelServices.h"
#include "VEXKyOffsetOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXScopeExit.h"
#include "VEXSegmentation.h"
#include "VEXSurFittingToNurbsSur.h"

namespace {

// The image is looked up by its source after the run. It is null if the copy is not of the wanted
// type.
template <class Geometry> Geometry* CopyOf(VEXGeoFactory* factory, Geometry* source) {
  VEXKyCloneManager clones(factory, nullptr, 1);
  clones.Add(source);
  clones.Run();
  return dynamic_cast<Geometry*>(clones.ReadImage(source));
}

/// The part of its first curve that an edge covers. Where that is not all of the curve it is a copy with those limits.
VEXTemporary<VEXCurve> CurveAlong(VEXEdge* edge, VEXGeoFactory* factory, VEXCurve*& curve) {
  // On return curve may point at the copy that the returned handle holds, so the handle has to be
  // kept for as long as curve is used. An empty handle means that curve is the edge's own, or null
  // if it has none.
  curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
    return VEXTemporary<VEXCurve>();
  // An edge can run against its curve, so the two ends are sorted. The braces matter: with a list,
  // minmax returns values, whereas two plain temporaries would leave dangling references.
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  double from, to;
  limits.GetExtremities(from, to);
  // The margin grows with the edge: for parameters 0 to 10 it is 0.00001.
  const double near = 1e-6 * (high - low);
  if (std::abs(low - from) <= near && std::abs(high - to) <= near)
    return VEXTemporary<VEXCurve>();
  VEXTemporary<VEXCurve> part(CopyOf(factory, curve));
  if (const auto* on = dynamic_cast<VEXPCurve*>(curve)) // a copy comes with its own surface
    static_cast<VEXPCurve*>(static_cast<VEXCurve*>(part))->SetSurface(on->GetSurface());
  // The limits are built from parameters that the copy itself creates, not from those of the
  // original curve.
  part->SetLimits(VEXCrvLimits(part->CreateParam(low), part->CreateParam(high)));
  curve = part;
  return part;
}

// Also true for an edge without a curve, so callers test for the curve first.
bool CoversItsCurve(VEXEdge* edge, VEXGeoFactory* factory) {
  VEXCurve* curve = nullptr;
  return !CurveAlong(edge, factory, curve);
}

} // namespace

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, VEXTopData* data)
    : _factory(factory), _body(factory ? body : nullptr), _data(data) {} // nothing can be made without a factory

VEXKySegmentationOper::~VEXKySegmentationOper() { // what results stand on stays with them
  // After a plain conversion both lists hold the same curves. Skipping the shared ones here means
  // that each is removed once, by the next loop.
  for (VEXCurve* curve : _curves)
    if (_factory && !_converted.Locate(curve))
      _factory->Remove(curve);
  for (VEXCurve* curve : _converted)
    if (_factory)
      _factory->Remove(curve);
  if (_factory && _surface)
    _factory->Remove(_surface);
}

double VEXKySegmentationOper::GetResolution() const { return _factory ? _factory->GetResolution() : 0.001; }

// Edges of several bodies

/// False when an edge could not be converted.
bool VEXKySegmentationOper::CollectCurves(const VEXListPtrVEXBody& bodies, double tolerance, bool inSpace, bool oneArc,
                                          int maxDegree, bool convertWires) {
  bool all = _factory != nullptr;
  for (const VEXBody* body : bodies) {
    // A body that does not start with an edge is passed over without counting as a failure, and it
    // takes no index: with edge, face, edge the last one has index 1.
    auto* edge = dynamic_cast<VEXEdge*>(VEXKyFirstCell(body));
    if (!edge || !_factory)
      continue;
    VEXCurve *first = GetFirstCurve(edge), *made = nullptr;
    // An exact conversion is ruled out when a curve on a surface has to become a curve in space;
    // that case goes to the general conversion below.
    const bool leavesItsSurface = inSpace && dynamic_cast<VEXPCurve*>(first);
    if (first && dynamic_cast<VEXNurbsCurve*>(first) && CoversItsCurve(edge, _factory)) {
      made = CopyOf(_factory, first);
    } else if (first && convertWires && !leavesItsSurface && body->GetDomain(1)->GetNumberOfCells() > 1) {
      // This also redirects first to the limited copy, so that the conversion covers no more than
      // the edge. The handle has to live until the conversion has run.
      const VEXTemporary<VEXCurve> part = CurveAlong(edge, _factory, first);
      VEXConvertCrvToNurbsCrv* conversion = CreateConvertCrvToNurbsCrv(_factory, first, 1);
      const VEXScopeExit done([&] { Remove(conversion); });
      conversion->Run();
      made = conversion->GetCurve();
    } else {
      made = ConvertCurveIntoNurbsCurve(edge, _factory, tolerance, inSpace, oneArc, maxDegree);
    }
    // The source is read from the edge again because first may name a copy whose handle is gone by
    // now. Both lists grow together, so one index serves for a curve and its source.
    if (made)
      _converted.Append(made), _sources.emplace_back(GetFirstCurve(edge));
    all &= made != nullptr;
  }
  return all;
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, const VEXListPtrVEXBody& bodies, int segments,
                                             unsigned char inSpace)
    : VEXKySegmentationOper(factory, nullptr, nullptr) {
  // The outcome is ignored on purpose of what follows: the edges that could be converted are still
  // segmented, even if others failed.
  CollectCurves(bodies, GetResolution(), inSpace, false, VEXKyHighestDegree, false);
  if (_converted.Size())
    _segmentation.reset(CreateSegmentation(factory, _converted, segments, 1));
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, const VEXListPtrVEXBody& bodies, double tolerance,
                                             int segmentation, unsigned char oneArc, int maxDegree,
                                             unsigned char inSpace)
    : VEXKySegmentationOper(factory, nullptr, nullptr) {
  // Here a single failure means no result at all. Curves converted until then stay in _converted
  // and are removed by the destructor.
  if (!CollectCurves(bodies, tolerance, inSpace, oneArc, maxDegree, true) || !_converted.Size())
    return;
  if (segmentation == 1)
    _segmentation.reset(CreateSegmentation(factory, _converted, tolerance, 1));
  else
    _curves.assign(_converted.begin(), _converted.end());
}

// One body

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, int segments, int maxDegreeU,
                                             int maxDegreeV, double tolerance)
    : VEXKySegmentationOper(factory, body, nullptr) {
  VEXCell* cell = VEXKyFirstCell(_body);
  if (auto* edge = dynamic_cast<VEXEdge*>(cell)) {
    VEXCurve* curve = nullptr;
    const VEXTemporary<VEXCurve> part = CurveAlong(edge, factory, curve);
    if (curve)
      _segmentation.reset(CreateSegmentation(factory, curve, segments, 1));
  } else if (const auto* face = dynamic_cast<VEXFace*>(cell)) {
    // Set before the early return, so that a face asked for several segments is still treated as a
    // face: it has no result and its counts are 0.
    _onFace = true;
    if (segments != 1)
      return;
    // A wanted degree of 0 keeps the surface's own, for example 5 on a surface of degree 5.
    // Without a knot vector the 0 is passed on.
    const auto degree = [](int wanted, const VEXKnotVector* own) {
      return wanted == 0 && own ? own->GetDegree() : wanted;
    };
    const VEXSurface* surface = face->GetSurface();
    // With offsets of zero the operator rebuilds the same shape, which makes it serve as a fit
    // with one patch.
    double offsets[4] = {};
    _offset = std::make_unique<VEXKyOffsetOper>(factory, body, offsets, std::max(GetResolution(), tolerance),
                                                degree(maxDegreeU, surface->GetKnotVectorU()),
                                                degree(maxDegreeV, surface->GetKnotVectorV()), 0, nullptr);
  }
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, int segments, int numberOfParams,
                                             VEXCrvParam* params)
    : VEXKySegmentationOper(factory, body, nullptr) {
  VEXCurve* curve = nullptr;
  const VEXTemporary<VEXCurve> part = CurveAlong(dynamic_cast<VEXEdge*>(VEXKyFirstCell(_body)), factory, curve);
  if (curve)
    _segmentation.reset(CreateSegmentation(factory, curve, segments, numberOfParams, params, 1));
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, double tolerance,
                                             int numberOfParams, VEXCrvParam* params)
    : VEXKySegmentationOper(factory, body, nullptr) {
  VEXCurve* curve = nullptr;
  const VEXTemporary<VEXCurve> part = CurveAlong(dynamic_cast<VEXEdge*>(VEXKyFirstCell(_body)), factory, curve);
  if (curve)
    _segmentation.reset(CreateSegmentation(factory, curve, tolerance, numberOfParams, params, 1));
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, double tolerance, int segmentation,
                                             unsigned char oneSegment, int maxDegreeU, int maxDegreeV)
    : VEXKySegmentationOper(factory, body, nullptr) {
  VEXCell* cell = VEXKyFirstCell(_body);
  // The switch concerns edges only. An edge without it falls through to the test for a face, fails
  // there, and nothing is prepared.
  if (auto* edge = dynamic_cast<VEXEdge*>(cell); edge && segmentation == 1) {
    VEXCurve* curve = nullptr;
    const VEXTemporary<VEXCurve> part = CurveAlong(edge, factory, curve);
    if (curve)
      _segmentation.reset(CreateSegmentation(factory, curve, tolerance, 1));
  } else if (auto* face = dynamic_cast<VEXFace*>(cell)) {
    PrepareFace(face, tolerance, oneSegment, maxDegreeU, maxDegreeV);
  }
}

namespace {

/// The surface as far as the face reaches: many have no ends of their own.
VEXNurbsSurface* FitUnder(VEXGeoFactory* factory, VEXFace* face, double tolerance) {
  VEXSurLimits limits;
  face->GetLimits(limits);
  VEXSurFittingToNurbsSur* fitting =
      VEXCreateSurFittingToNurbsSur(factory, nullptr, face->GetSurface(), limits, tolerance, 0, 0);
  const VEXScopeExit done([&] { Remove(fitting); });
  // The surface has to be fetched before the fitting operator is removed on leaving.
  return dynamic_cast<VEXNurbsSurface*>(fitting->GetSurface());
}

} // namespace

void VEXKySegmentationOper::PrepareFace(VEXFace* face, double tolerance, bool oneSegment, int maxDegreeU,
                                        int maxDegreeV) {
  // A fit and the knots that are dropped afterwards share the tolerance.
  double left = tolerance;
  if (auto* nurbs = dynamic_cast<VEXNurbsSurface*>(face->GetSurface())) {
    // The surface is copied because later steps change or remove it, and the face must keep its
    // own. A copy costs no tolerance, so all of it is left for dropping knots.
    _surface = CopyOf(_factory, nurbs);
  } else {
    // With a resolution of 0.001, a tolerance of 0.01 gives 0.005 to the fit and leaves 0.005 for
    // the knots. A tolerance of 0.001 goes to the fit entirely, and no knots are dropped.
    const double half = std::max(tolerance / 2, GetResolution());
    _surface = FitUnder(_factory, face, half);
    left -= half;
  }
  // Without a surface _onFace stays false and there are no curves either, so results are null and
  // counts 0.
  if (!_surface)
    return;
  _onFace = true;
  if (oneSegment) {
    // A face that had another surface is taken as it was: its points run at an even pace, which one patch can follow.
    VEXFace* copy = nullptr;
    VEXBody* whole = nullptr;
    if (dynamic_cast<VEXNurbsSurface*>(face->GetSurface()))
      whole = CreateFaceFromSurface(_factory, _surface, copy);
    else
      CreateBodyFromCell(_factory, face, 0, whole);
    double offsets[4] = {};
    _offset = std::make_unique<VEXKyOffsetOper>(_factory, whole, offsets, std::max(GetResolution(), tolerance),
                                                std::min(maxDegreeU, VEXKyHighestDegree),
                                                std::min(maxDegreeV, VEXKyHighestDegree), 0, nullptr);
    _offset->Run();
    // The body goes first, since its face can stand on the surface that is removed next. Both are
    // needed until the offset operator has run.
    _factory->Remove(whole);
    _factory->Remove(_surface);
    const VEXTemporary<VEXBody> made(_offset->GetResult(nullptr, nullptr, nullptr)); // only its surface counts
    const auto* patch = dynamic_cast<VEXFace*>(VEXKyFirstCell(made));
    // From here on _surface is the new patch, which also keeps Run from starting the offset
    // operator a second time.
    _surface = patch ? dynamic_cast<VEXNurbsSurface*>(patch->GetSurface()) : nullptr;
  } else if (left > 0) {
    const VEXKyTopologicalContext context;
    VEXFrFNurbsBipar form(context.GetSoftwareConfiguration(), _surface);
    form.OptimiseContinuities(left);
    form.SetGlobalNurbsSurface(_surface, 1);
  }
}

// Running and results

void VEXKySegmentationOper::Run() {
  if (!_onFace && _segmentation) {
    _segmentation->Run();
    // The array is freed here, but the curves in it are kept in _curves until the destructor
    // removes them.
    const std::unique_ptr<VEXCurve*[]> curves(_segmentation->GetCurves());
    _curves.assign(curves.get(), curves.get() + _segmentation->GetNumberOfCurves());
  } else if (_onFace && _offset && !_surface) {
    _offset->Run();
  }
}

// Null for a face, before Run has filled the list, and for an index outside it: with three curves,
// index 3 gives null. The counts and results build on that.
const VEXCurve* VEXKySegmentationOper::GetCurve(int index) const {
  return !_onFace && index >= 0 && index < static_cast<int>(_curves.size()) ? _curves[static_cast<std::size_t>(index)]
                                                                            : nullptr;
}

VEXBody* VEXKySegmentationOper::GetResult() {
  if (!_onFace && !_curves.empty())
    return GetResult(0);
  // The surface comes first because a face made into one patch has both a surface and an offset
  // operator. Each call builds a new face on it.
  VEXFace* face = nullptr;
  if (_surface)
    _result = CreateFaceFromSurface(_factory, _surface, face);
  else if (_offset)
    _result = _offset->GetResult(nullptr, nullptr, nullptr);
  return Isolate();
}

VEXBody* VEXKySegmentationOper::GetResult(int index) {
  // For a face the index does not matter: the first call builds the body and later ones return
  // that same body.
  if (_surface && !_result)
    return GetResult();
  VEXEdge* edge = nullptr;
  if (!_onFace && !_curves.empty()) {
    auto* curve = const_cast<VEXCurve*>(GetCurve(index));
    // An index out of range clears the last result, so that an earlier edge is not handed out in
    // its place.
    _result = curve ? CreateEdgeFromCurve(_factory, curve, edge) : nullptr;
  }
  return Isolate();
}

namespace {

/// What carries the control points of a body: surfaces, and curves of its wires.
void AppendCarriers(const VEXBody* body, VEXListPtrVEXGeometry& carriers) {
  // Domains count from 1. A volume, of dimension 3, is searched for its faces, a wire for its
  // edges, and a domain of dimension 0 is skipped.
  for (int i = 1; body && i <= body->GetNumberOfDomains(); ++i)
    if (const int dimension = std::min<int>(body->GetDomain(i)->GetDimension(), 2); dimension > 0)
      for (VEXCell* cell : body->GetDomain(i)->Collect(dimension))
        DecodeGeometryInTopology(cell, carriers);
}

} // namespace

// Asking twice for curve 0 shows how it works: both edges stand on the same curve, which is in
// _taken after the first call, so the second edge is replaced by a copy. A result that was already
// given last is returned as it is.
VEXBody* VEXKySegmentationOper::Isolate() {
  if (!_result || _isolate != 1 || _result == _isolated)
    return _result;
  VEXListPtrVEXGeometry own;
  if (!_isolated)
    AppendCarriers(_body, _taken);
  AppendCarriers(_result, own);
  if (!IsABodyIsolated(_result) || own.Intersection(_taken).Size())
    ReplaceByCopy();
  // Read again after the possible replacement, because the copy has geometry of its own. Later
  // results are compared with it too.
  AppendCarriers(_result, _taken);
  _isolated = _result;
  return _result;
}

void VEXKySegmentationOper::ReplaceByCopy() {
  // The variable goes in as the body to duplicate and comes back as the copy. If it comes back
  // null or unchanged, the result is kept and nothing is removed.
  VEXBody* copy = _result;
  VEXCell* cell = nullptr;
  VEXGeometry* geometry = nullptr;
  DuplicateBody(_factory, copy, cell, geometry, _data);
  if (copy && copy != _result) {
    const VEXKyTopologicalContext context(_data);
    VEXTopologicalOperator(_factory, context).RemoveBody(_result);
    _result = copy;
  }
}

int VEXKySegmentationOper::GetNbSegments(int index) const {
  const VEXCurve* curve = GetCurve(index);
  return curve ? curve->GetNumberOfArcs() : 0;
}

int VEXKySegmentationOper::CountPatches(const VEXKnotVector* knots) const {
  // Without knots there is no surface yet; a face that waits in the offset operator counts as the
  // one patch it is to become.
  return knots ? knots->GetNumberOfArcs() : _onFace && _offset ? 1 : 0;
}

// For edges both directions give the segments of the first curve.
int VEXKySegmentationOper::GetNbSegmentsU() const {
  return !_onFace ? GetNbSegments(0) : CountPatches(_surface ? _surface->GetKnotVectorU() : nullptr);
}

int VEXKySegmentationOper::GetNbSegmentsV() const {
  return !_onFace ? GetNbSegments(0) : CountPatches(_surface ? _surface->GetKnotVectorV() : nullptr);
}

double VEXKySegmentationOper::Cut(double deviation) const {
  // Cuts down and never rounds up: 0.0127 becomes 0.012.
  return GetResolution() > deviation ? 0 : std::trunc(deviation * 1000) / 1000;
}

/// From the curve that it stands for.
double VEXKySegmentationOper::MeasureConverted(int index) const {
  const VEXCurve* curve = GetCurve(index);
  // Curves that a segmentation made are not in the list and give 0. Those that are listed have the
  // same index in _sources, because _curves was filled from _converted in order.
  if (!curve || !_converted.Locate(const_cast<VEXCurve*>(curve)))
    return 0;
  constexpr int stepsPerArc = 64;
  // A curve of 3 arcs is sampled at 193 points, both ends included. The result is the largest
  // distance found at these points, and the real maximum can lie a little higher between them.
  const int steps = stepsPerArc * curve->GetNumberOfArcs();
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  // One search object serves all samples; only its point changes from step to step.
  const std::unique_ptr<VEXDistanceMinPtCrv> distance(
      VEXCreateDistanceMin(_factory, VEXMathPoint(), _sources[static_cast<std::size_t>(index)], 1));
  double most = 0;
  for (int i = 0; i <= steps; ++i) {
    VEXCrvParam at;
    at.SetParam(i / static_cast<double>(steps), limits);
    distance->SetPoint(curve->EvalPoint(at));
    distance->Run();
    most = std::max(most, distance->GetDistance());
  }
  return most;
}

double VEXKySegmentationOper::GetDeviation() const {
  double deviation = 0;
  if (_onFace && _offset)
    _offset->GetResult(&deviation, nullptr, nullptr);
  return _onFace ? Cut(deviation) : GetDeviation(0);
}

double VEXKySegmentationOper::GetDeviation(int index) const {
  // A segmentation reports its own deviation. Only curves that were merely converted are measured
  // here.
  return Cut(!_onFace && _segmentation ? _segmentation->GetDeviation(index) : MeasureConverted(index));
}
