/*
 * Lays a border of a surface onto a target with a match operator of the host, which is built on
 * the surface's first shape and then given the options and laws. A border and a usable target or
 * plane must be set first, else no operator is made and Run changes nothing. _first holds the
 * shape that matches start from, and _isDeformed tells that the surface may have left it. Run
 * measures the neighbours before and after the match and takes the match back when it would pull
 * them apart.
 */
#include "VEXKySurfaceMatchingOper.h"

#include "VEXAnalyticMatchSurface.h"
#include "VEXApplicationFrame.h"
#include "VEXGeometricMatchSurface.h"
#include "VEXKyClosedSides.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

VEXKySurfaceMatchingOper::VEXKySurfaceMatchingOper(VEXGeoFactory* factory) : _factory(factory) {
  if (!factory)
    return;
  _angle = VEXTemporary(factory->CreateLaw(0, 0, 1, 0));
  _ratio = VEXTemporary(factory->CreateLaw(0, 1, 1, 1));
}

// The factory is cleared as well, which keeps later calls from making a border or an operator:
// both places test it first.
void VEXKySurfaceMatchingOper::CleanTemporaryGeometry() {
  CleanTarget();
  _border = {};
  _angle = {};
  _ratio = {};
  _borderEdge = nullptr;
  _factory = nullptr;
}

// The border

namespace {

// An edge can carry curves on several surfaces, so the surface has to be the very same object.
VEXPCurve* FindCurveOn(VEXEdge* edge, const VEXSurface* surface) {
  VEXListPtrVEXGeometry carried;
  DecodeGeometryInTopology(edge, carried);
  for (VEXGeometry* one : carried)
    if (auto* curve = dynamic_cast<VEXPCurve*>(one); curve && curve->GetSurface() == surface)
      return curve;
  return nullptr;
}

/// The side of its box that lies on the outside, where it misses the surface's own side by no more than the tolerance.
VEXPLine* MakeBorderLine(VEXGeoFactory* factory, const VEXPCurve* curve) {
  VEXSurface* surface = curve->GetSurface();
  VEXSurLimits box, whole;
  curve->GetBox(box);
  surface->GetLimits(whole);
  double low[2], high[2], least[2], most[2];
  box.GetExtremities(low[0], low[1], high[0], high[1]);
  whole.GetExtremities(least[0], least[1], most[0], most[1]);
  // The border runs along the longer side of its box, and across is the other direction: a box 1
  // wide in u and 0.02 in v gives 1, which is v.
  const int across = high[1] - low[1] >= high[0] - low[0] ? 0 : 1;
  // Flattens the box onto its outer side. On a surface from 0 to 1, a box from 0.9 to 0.95 lies
  // above the middle 0.5, so atLow is false and both ends become 0.95.
  const bool atLow = (least[across] + most[across]) / 2 >= low[across];
  (atLow ? high : low)[across] = (atLow ? low : high)[across];
  for (int i = 0; i < 2; ++i)
    for (double* end : {&low[i], &high[i]})
      for (const double side : {least[i], most[i]})
        if (std::abs(*end - side) <= factory->GetResolution())
          *end = side;
  return factory->CreatePLine(surface, surface->CreateParam(low[0], low[1]), surface->CreateParam(high[0], high[1]));
}

} // namespace

// What belonged to the old border goes first, so when no curve of the edge lies on the face's
// surface, the object is left without a border. Otherwise the present shape of the surface becomes
// the first one.
void VEXKySurfaceMatchingOper::SetBoundaryEdge(VEXEdge* const edge, VEXFace* const face, VEXISpecObject_var& feature) {
  CleanTarget();
  _border = {};
  _borderEdge = edge;
  _borderFace = face;
  _borderFeature = feature;
  const VEXPCurve* curve = _factory && edge && face ? FindCurveOn(edge, face->GetSurface()) : nullptr;
  if (!curve)
    return;
  VEXXHContext::Run([&] { _border = VEXTemporary(MakeBorderLine(_factory, curve)); });
  _first.SetGeometry(face->GetSurface(), nullptr);
  _isDeformed = false;
}

VEXCrvParam VEXKySurfaceMatchingOper::GetBorderEnd(VEXKyCstLocation location) const {
  VEXCrvLimits limits;
  _border->GetLimits(limits);
  return location == VEXKyBorderStart ? limits.GetLow() : limits.GetHigh();
}

// Clearing the flag along with the test makes a second call do nothing.
void VEXKySurfaceMatchingOper::Restore() {
  if (std::exchange(_isDeformed, false))
    _first.Refresh();
}

/// Whatever was matched since; then the present shape returns.
void VEXKySurfaceMatchingOper::OnFirstShape(const std::function<void()>& act) {
  // The present shape is saved only when it differs from the first; otherwise the surface already
  // stands as act needs it, and nothing has to be written back.
  const VEXKyNurbsShape present(_isDeformed ? _border->GetSurface() : nullptr);
  if (_isDeformed)
    _first.Refresh();
  VEXXHContext::Run(act);
  if (_isDeformed)
    present.WriteInto(_border->GetSurface());
}

// Restore has to come first: with _isDeformed still set, OnFirstShape would write the deformed
// shape back once the operator is made.
void VEXKySurfaceMatchingOper::RefreshMathOper() {
  Restore();
  CreateFrFMatchOperator();
}

// Once the backup is taken anew and the flag cleared, Restore can no longer undo the matches made
// so far.
void VEXKySurfaceMatchingOper::UseNewGeometry() {
  if (_operator)
    _operator->AcceptResult();
  if (_border)
    _first.SetGeometry(_border->GetSurface(), nullptr);
  _isDeformed = false;
}

// The host's operator

void VEXKySurfaceMatchingOper::SetMatchMode(VEXKyMatchMode mode) {
  // The matched shape is dropped only when the mode in use changes. A wish that comes to the same
  // mode keeps it, though the operator is made anew in both cases.
  _wanted = mode;
  if (ComputeMatchMode() != _mode)
    Restore();
  CreateFrFMatchOperator();
}

// The operator goes before _part, the curve it was given as its target in the geometric way.
void VEXKySurfaceMatchingOper::RemoveFrFMatchOperator() {
  _operator.reset();
  _startsInPlace = false;
  _part = {};
  _mode = VEXKyNoMatch;
}

/// The operator starts from the first shape of the surface, whatever was matched since.
void VEXKySurfaceMatchingOper::CreateFrFMatchOperator() {
  const VEXKyMatchMode mode = ComputeMatchMode();
  RemoveFrFMatchOperator();
  // Set after the removal, which resets it to VEXKyNoMatch.
  _mode = mode;
  // A target whose used part has no length counts as none; then only a plane can serve.
  const bool hasTarget = _target && !IsCrvLimitsLenghtNull(_limits);
  if (!_factory || !_border || (!hasTarget && !_plane))
    return;
  OnFirstShape([&] {
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    if (!hasTarget) {
      _operator.reset(VEXPGMCreateAnalyticMirrorMatch(_factory, _border, _plane, nullptr, 1));
    } else if (mode == VEXKyAnalyticMatch) {
      // _limits are parameters of _target, so the iso line, a curve with its own parameters, has
      // to bring its own limits.
      VEXCurve* curve = _isoTarget ? static_cast<VEXCurve*>(_isoTarget) : static_cast<VEXCurve*>(_target);
      VEXCrvLimits part = _limits;
      if (_isoTarget)
        _isoTarget->GetLimits(part);
      _operator.reset(VEXPGMCreateAnalyticMatchSurface(_factory, configuration, _border, curve, part, 1));
    } else {
      _part = VEXTemporary(_factory->CreateCompositeCurve(_target, _limits));
      _operator.reset(VEXPGMCreateGeometricMatchSurface(configuration, _factory, _border, _part, 1));
    }
  });
  if (!_operator)
    return;
  // A new operator knows none of the earlier settings, so they are handed over again here; this is
  // how they outlast a change of target. The inversion is a toggle and is therefore applied just
  // once.
  PassOptions();
  PassLaws();
  if (_isInverted)
    _operator->InvertTangency();
}

/// After a change of its limits.
void VEXKySurfaceMatchingOper::PassTarget() {
  // Only the target's own curve can take _limits directly in the analytic way. With an iso line in
  // its place, or with a plane, the operator is built again.
  if (auto* analytic = dynamic_cast<VEXAnalyticMatchSurface*>(_operator.get()); analytic && !_isoTarget) {
    analytic->SetTargetLimits(_limits);
  } else if (auto* geometric = dynamic_cast<VEXGeometricMatchSurface*>(_operator.get())) {
    // The new part is handed over before the move lets go of the old one, so the operator changes
    // targets while both exist.
    VEXTemporary part(_factory->CreateCompositeCurve(_target, _limits));
    geometric->SetTarget(part);
    _part = std::move(part);
  } else {
    CreateFrFMatchOperator();
  }
}

void VEXKySurfaceMatchingOper::CleanDatas() {
  if (_mode == VEXKyGeometricMatch && _operator && _target && !IsCrvLimitsLenghtNull(_limits))
    PassTarget();
}

/// Where the face comes apart from those beside it: its surface is drawn alone.
double VEXKySurfaceMatchingOper::GetGapToNeighbours() const {
  double most = 0;
  for (const auto& border : _borderFace ? _borderFace->GetBorders() : std::vector<VEXCellIterator::Entry>()) {
    const auto* edge = static_cast<const VEXEdge*>(border.cell);
    const VEXEdgeCurve* curve = edge->GetCurve();
    const VEXCurve* own = curve->GetCurveOn(_borderFace->GetSurface());
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    // An edge without a curve on the face's surface adds nothing to the gap.
    for (VEXCurve* other = curve->GetNext(); own && other; other = curve->GetNext(other)) {
      const auto* on = dynamic_cast<const VEXPCurve*>(other);
      for (const double ratio : {0.0, 0.25, 0.5, 0.75, 1.0}) {
        // The same place on the edge may have another parameter on each curve, so the ratio is
        // first taken on the edge and then carried over to both.
        VEXCrvParam at, here, there;
        at.SetParam(ratio, start, end);
        curve->GetParamOn(own, at, here);
        curve->GetParamOn(other, at, there);
        if (!on || on->GetSurface() != _borderFace->GetSurface()) // a seam is a border on both sides
          most = std::max(most, own->EvalPoint(here).DistanceTo(other->EvalPoint(there)));
      }
    }
  }
  return most;
}

/// Whether a border that begins and ends in one corner, as a ring or a pole does, has been drawn open.
bool VEXKySurfaceMatchingOper::IsOpened() const {
  const VEXEdge* edge = _borderEdge;
  const VEXCurve* own = edge->GetCurve()->GetCurveOn(_border->GetSurface());
  // With two different vertices the border was open from the start, so there is nothing to tear.
  if (!own || edge->GetStartVertex() != edge->GetEndVertex())
    return false;
  VEXCrvParam ends[2];
  edge->GetParams(ends[0], ends[1]);
  for (VEXCrvParam& end : ends)
    edge->GetCurve()->GetParamOn(own, end, end);
  // A wide margin, so that small deviations don't count: at a resolution of 0.001 the ends must be
  // more than 0.1 apart.
  return own->EvalPoint(ends[0]).DistanceTo(own->EvalPoint(ends[1])) > 100 * _factory->GetResolution();
}

/// Not where the neighbours, which can't go along, would be torn off.
void VEXKySurfaceMatchingOper::Run() {
  if (VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame())
    frame->SetBusyCursor();
  // A planar run accepted a shape halfway, so its operator no longer starts from the first shape
  // and has to be replaced. This may leave none, hence the test after it.
  if (_startsInPlace)
    CreateFrFMatchOperator();
  if (!_operator)
    return;
  // The shape to return to if the match is refused. It can be the result of an earlier match, not
  // just the first shape.
  const VEXKyNurbsShape before(_border->GetSurface());
  double gap = 0;
  std::optional<VEXKyClosedSides> closed;
  VEXXHContext::Run([&] {
    // Measured beforehand so that a gap that was already there isn't held against the match: with
    // 0.02 before and a resolution of 0.001, only more than 0.021 afterwards takes it back.
    gap = GetGapToNeighbours();
    closed.emplace(_borderFace, dynamic_cast<VEXNurbsSurface*>(_border->GetSurface()), _factory->GetResolution());
  });
  // Set before the match, so that one that ends halfway still counts as a change and Restore can
  // undo it.
  _isDeformed = true;
  Match();
  VEXXHContext::Run([&] {
    if ((closed && closed->AreTorn()) || IsOpened() || GetGapToNeighbours() > gap + _factory->GetResolution())
      before.PutBackInto(_border->GetSurface());
    else if (closed)
      closed->Close();
  });
}

void VEXKySurfaceMatchingOper::Match() {
  VEXXHContext::Run([this] {
    // Without planes a single run does both, placing the border and giving the continuity.
    if (!_isPlanar) {
      _operator->SetContinuity(_continuity);
      TakeAngles();
      _operator->Run();
      return;
    }
    // Into place first; from there the planes tell how it goes on.
    _operator->SetContinuity(0);
    _operator->SetPlanarConstraint(0, nullptr);
    _operator->Run();
    // Accepting makes the placed shape the start of the second run. _startsInPlace notes this for
    // the next call of Run.
    _operator->AcceptResult();
    _startsInPlace = true;
    _operator->SetContinuity(_continuity);
    _operator->SetPlanarConstraint(2, &_planar);
    TakeAngles();
    // At continuity 0 the first run has already done all that was asked.
    if (_continuity > 0)
      _operator->Run();
  });
}

// Options

void VEXKySurfaceMatchingOper::PassOptions() {
  // A target that is no parameter curve lies on no known surface, so there is no tangent plane to
  // go on from and only the position can be matched.
  const bool isInSpace = _target && !dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(_target));
  const int asked = _options.continuity.value_or(0);
  // 3 is tangency with a variant: the host gets 1, and an analytic operator is told of the variant
  // separately. For a curve in space both 2 and 3 become 0.
  _continuity = isInSpace ? 0 : asked == 3 ? 1 : asked;
  if (!_operator)
    return;
  _operator->SetContinuity(_continuity);
  if (auto* analytic = dynamic_cast<VEXAnalyticMatchSurface*>(_operator.get()))
    analytic->SetTangencyVariant(asked == 3);
  if (_options.degree)
    _operator->SetTransversalDegree(*_options.degree);
  if (_options.homogenization) {
    // -1 leaves the number of arcs to the host; 4 switches that off and passes 4.
    _operator->SetAutoHomogenization(*_options.homogenization == -1);
    if (*_options.homogenization != -1)
      _operator->SetHomogenization(*_options.homogenization);
  }
  if (_options.diffusion)
    _operator->SetDiffusion(*_options.diffusion != 0, *_options.diffusion);
  // 0 switches the constraint off, and 3 is passed as 1, as for the border itself.
  if (_options.opposite)
    _operator->SetOppositeConstraint(*_options.opposite != 0, *_options.opposite == 3 ? 1 : *_options.opposite);
}

// This and the setters after it store the wish before passing it on. Without an operator it waits
// in _options until the next one is made.
void VEXKySurfaceMatchingOper::SetTransitionContinuity(int continuity) {
  _options.continuity = continuity;
  PassOptions();
}
void VEXKySurfaceMatchingOper::SetTransversalDegree(int degree) {
  _options.degree = degree;
  PassOptions();
}
void VEXKySurfaceMatchingOper::SetHomogenization(int arcs) {
  _options.homogenization = arcs;
  PassOptions();
}
void VEXKySurfaceMatchingOper::SetDiffusion(unsigned char diffusion) {
  _options.diffusion = diffusion;
  PassOptions();
}
void VEXKySurfaceMatchingOper::SetOppositeConstraint(int continuity) {
  _options.opposite = continuity;
  PassOptions();
}

void VEXKySurfaceMatchingOper::SetPlanarOption(VEXMathDirection* direction) {
  if (!_operator)
    return;
  _isPlanar = direction != nullptr;
  // Kept as a copy because Match hands its address to the operator later, when the caller's
  // direction may be gone.
  _planar = direction ? *direction : VEXMathK;
  _operator->SetPlanarConstraint(_isPlanar ? 2 : 0, direction);
}

void VEXKySurfaceMatchingOper::InvertTangencyDirection() {
  if (!_operator)
    return;
  // Remembered so that an operator made later is inverted too; a second call cancels the first.
  _isInverted = !_isInverted;
  _operator->InvertTangency();
}
