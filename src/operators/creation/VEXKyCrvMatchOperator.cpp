/*
 * Draws one end of a NURBS curve to a point or to another curve with the host's match operator.
 * Picking the match edge and the reference notes the curve, which of its ends moves and the anchor
 * on the target; Compute then changes the curve in place. Two shapes are remembered: the curve as
 * picked, from which a new operator starts, and the curve as last left, which shows whether it was
 * edited in between. Both continuities are read from the settings at the start and written back at
 * the end.
 */
#include "VEXKyCrvMatchOperator.h"

#include "VEXCrvDegreeModification.h"
#include "VEXDistanceMin.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXSettingRepository.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

VEXKyCrvMatchOperator::VEXKyCrvMatchOperator(VEXGeoFactory* factory)
    : _factory(factory), _settings(VEXSettingRepository::GetRepository("VEXKyCrvMatch")) {
  if (!_settings)
    return;
  _settings->ReadSetting("CrvFixedContinuity", &_fixed);
  _settings->ReadSetting("CrvMatchedContinuity", &_matched);
  _settings->SaveRepository();
}

VEXKyCrvMatchOperator::~VEXKyCrvMatchOperator() {
  // The target point was created in the factory by this class, so it has to be removed here or it
  // would stay behind.
  RemoveTargetPoint();
  if (!_settings)
    return;
  _settings->WriteSetting("CrvFixedContinuity", &_fixed);
  _settings->WriteSetting("CrvMatchedContinuity", &_matched);
  _settings->SaveRepository();
}

// What is drawn

void VEXKyCrvMatchOperator::SetMatchEdge(VEXEdge_var& edge, VEXBody* body, VEXMathPoint& pick) {
  // A body with several domains is turned away, and the earlier pick stays.
  if (!body || body->GetNumberOfDomains() != 1)
    return;
  VEXVertex* end = GetClosestVertex(edge, pick);
  if (end)
    _otherEnd = (end == edge->GetStartVertex() ? edge->GetEndVertex() : edge->GetStartVertex())->GetMathPoint();
  TakeMatchEdge(edge, end, body);
}

namespace {

// An edge curve can stand for several curves; the first NURBS curve among them is the one that
// gets changed. Null leaves the operator without a curve, and Compute then does nothing.
VEXNurbsCurve* FindNurbsCurve(const VEXEdge* edge) {
  VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  if (!curve)
    return nullptr;
  VEXEdgeCurveIterator members(curve);
  members.SetRepetitions(0);
  members.SetLeafScan(1);
  while (VEXCurve* member = members.Next())
    if (auto* nurbs = dynamic_cast<VEXNurbsCurve*>(member))
      return nurbs;
  return nullptr;
}

/// The wire that holds an edge; a body's only domain, whatever it holds.
const VEXDomain* FindDomain(const VEXBody* body, const VEXEdge* edge) {
  if (body->GetNumberOfDomains() <= 1)
    return body->GetDomain(1);
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    if (edge && edge->BelongsTo(body->GetDomain(i)))
      return body->GetDomain(i);
  return nullptr;
}

bool BoundsSeveralEdges(VEXVertex* vertex, VEXBody* body) {
  VEXListPtrVEXEdge edges;
  GetEdges(vertex, body, edges);
  return edges.Size() > 1;
}

} // namespace

/// An end that is picked again goes on from where it was at first, unless its curve was edited since.
void VEXKyCrvMatchOperator::TakeMatchEdge(VEXEdge* edge, VEXVertex* end, VEXBody* body) {
  VEXNurbsCurve* curve = end ? FindNurbsCurve(edge) : nullptr;
  VEXCrvParam start, last, at;
  bool isHigh = true;
  if (curve) {
    edge->GetParams(start, last);
    end->GetParam(edge, at);
    // An edge can run against its curve, so the start vertex isn't always the low end. With start
    // 5 and last 2, a vertex at 5 is the high end.
    isHigh = at != std::min(start, last);
    _end = end->GetPointOnEdge(edge, end->GetSide(edge));
  }
  _edge = edge;
  // Joined also covers a closed edge, whose end meets its own start. Compute lets such an end turn
  // but not move away.
  _isJoined = end && (BoundsSeveralEdges(end, body) || edge->GetStartVertex() == edge->GetEndVertex());
  const VEXKyNurbsShape present(curve);
  // The same end in the shape last left keeps its operator and its picked shape; all else starts
  // afresh below.
  if (curve == _curve && isHigh == _isHigh && present.IsSameAs(_left))
    return;
  _curve = curve;
  _isHigh = isHigh;
  _isDrawn = false;
  _operator.reset();
  _picked = _left = present;
  _degree = curve ? curve->GetKnotVector()->GetDegree() : 0;
}

void VEXKyCrvMatchOperator::TransformToGeometry(VEXEdge_var& matchEdge, VEXEdge_var& refEdge, VEXBody* matchBody,
                                                VEXBody* refBody, VEXMathPoint& matchPick, VEXMathPoint& refPick,
                                                int project) {
  const VEXDomain* domain = matchBody && refBody ? FindDomain(matchBody, matchEdge) : nullptr;
  if (!domain)
    return;
  VEXEdge* edge = matchEdge;
  VEXVertex* end = nullptr;
  const auto* wire = dynamic_cast<const VEXWire*>(domain);
  if (!wire || wire->GetNumberOfCells() < 2) {
    end = GetClosestVertex(edge, matchPick);
  } else {
    VEXVertex *first = wire->GetVertex(1), *last = wire->GetVertex(wire->GetNumberOfVertices());
    // A wire is taken at a free end. If both are free the one nearer to the pick wins, so
    // distances 2 and 5 choose the first; if the first is joined, the last is taken.
    const bool atStart = !BoundsSeveralEdges(first, matchBody) &&
                         (BoundsSeveralEdges(last, matchBody) ||
                          first->GetMathPoint().DistanceTo(matchPick) < last->GetMathPoint().DistanceTo(matchPick));
    end = atStart ? first : last;
    // The edge at the chosen end replaces the one that was picked.
    edge = static_cast<VEXEdge*>(wire->GetCell(atStart ? 1 : wire->GetNumberOfCells()));
  }
  TakeMatchEdge(edge, end, matchBody);
  TakeReference(refEdge, refPick, project);
}

// Where it goes

void VEXKyCrvMatchOperator::SetReferenceEdge(VEXEdge_var& edge, VEXBody* body, VEXMathPoint& pick, int project,
                                             int rebuild) {
  if (!body)
    return;
  TakeReference(edge, pick, project);
  _rebuild = rebuild != 0;
}

void VEXKyCrvMatchOperator::RemoveTargetPoint() {
  if (_targetPoint && _factory)
    _factory->Remove(_targetPoint);
  _targetPoint = nullptr;
}

void VEXKyCrvMatchOperator::TakeReference(VEXEdge* edge, const VEXMathPoint& pick, int project) {
  RemoveTargetPoint();
  _targetCurve = GetFirstCurve(edge);
  _reference = VEXCrvLimits();
  // With no edge the pick itself is the target, as a point that this class owns until the next
  // reference.
  if (!edge) {
    _targetPoint = _factory ? _factory->CreatePoint(pick) : nullptr;
    return;
  }
  VEXCurve* curve = _targetCurve;
  VEXCrvParam start, end;
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
    return;
  // Put in rising order because std::clamp needs it later: start 5 and end 2 give 2 to 5.
  _reference = VEXCrvLimits(std::min(start, end), std::max(start, end));
  // Without projection the anchor jumps to the end of the edge nearest to the pick, else to the
  // point of the curve nearest to it.
  if (!project)
    _anchor = GetClosestVertex(edge, pick) == edge->GetStartVertex() ? start : end;
  else
    VEXXHContext::Run([&] {
      const std::unique_ptr<VEXDistanceMinPtCrv> nearest(VEXCreateDistanceMin(_factory, pick, curve));
      _anchor = nearest->GetParam();
    });
}

int VEXKyCrvMatchOperator::ProjectEndPoint(int mode) {
  // A target point has no parameter to slide along, so this needs a curve.
  if (!_curve || !_targetCurve || !_end)
    return 0;
  return VEXXHContext::Run([&] {
    // Mode 1 takes the nearest point, held within the edge. Any other mode moves the anchor to the
    // closer end of the edge.
    if (mode == 1) {
      const std::unique_ptr<VEXDistanceMinPtCrv> nearest(
          VEXCreateDistanceMin(_factory, _end->GetMathPoint(), _targetCurve));
      _anchor = VerifyEndPosition(nearest->GetParam());
      return;
    }
    const VEXMassProperties1D along(_targetCurve, nullptr);
    // Measured as length along the curve, since steps in parameter needn't match distance.
    const auto distance = [&](const VEXCrvParam& end) { return std::abs(along.GetLengthFromParams(end, _anchor)); };
    _anchor =
        distance(_reference.GetLow()) < distance(_reference.GetHigh()) ? _reference.GetLow() : _reference.GetHigh();
  });
}

int VEXKyCrvMatchOperator::UpdateAnchorPoint(const VEXCrvParam& anchor) {
  _anchor = anchor;
  return 1;
}

VEXCrvParam VEXKyCrvMatchOperator::VerifyEndPosition(const VEXCrvParam& param) const {
  // Limits 2 to 5 turn 7 into 5. A status other than 0 lets the parameter through unchanged.
  return _reference.GetStatus() ? param : std::clamp(param, _reference.GetLow(), _reference.GetHigh());
}

void VEXKyCrvMatchOperator::GetRefParam(VEXCrvParam* param) const {
  if (param)
    *param = _anchor;
}

void VEXKyCrvMatchOperator::GetReferencePoint(VEXMathPoint& point) const {
  if (_targetPoint)
    point = _targetPoint->GetMathPoint();
}

int VEXKyCrvMatchOperator::UpdateDirection() const {
  bool against = false;
  if (_end && _targetCurve)
    VEXXHContext::Run([&] {
      // A negative product means that the tangents point more against each other than along. At a
      // right angle, or with an end or curve missing, the answer is 0.
      against = _end->GetCurve()->EvalFirstDeriv(_end->GetParam()) * _targetCurve->EvalFirstDeriv(_anchor) < 0;
    });
  return against;
}

// How

void VEXKyCrvMatchOperator::SetTension(double tension, int which) {
  const double ratio = std::min(tension, 1.0);
  // Two straight pieces that meet at 1: 0 gives 0.1, 0.25 gives 0.55, 0.5 gives 1, 0.75 gives 5.5
  // and 1 gives 10. Below 0 it stays at 0.1, above 1 at 10.
  _tension = ratio < 0 ? 0.1 : ratio <= 0.5 ? 1.8 * ratio + 0.1 : 18 * ratio - 8;
  // Asking twice before the next Compute cancels the turn, and any other value drops one that is
  // waiting.
  _turn = which == 2 && !_turn;
}

void VEXKyCrvMatchOperator::SetDegree(int degree) {
  if (!_curve || !VEXXHContext::Run([&] { ModifyMatchCurveDegree(_curve, degree); }))
    return;
  _degree = degree;
  // Noted as left by this class, so that picking the end again doesn't take the new degree for an
  // edit from outside.
  _left = VEXKyNurbsShape(_curve);
  _rebuild = true;
}

void VEXKyCrvMatchOperator::ModifyMatchCurveDegree(VEXNurbsCurve* curve, int degree) const {
  const std::unique_ptr<VEXCrvDegreeModification> change(CreateCrvDegreeModification(_factory, curve, degree, 1));
  change->SetContinuities(2, 2);
  change->Run();
}

namespace {

// Level 1 is position, 2 adds direction and 3 curvature, as KeepsEnds compares them. Level 0
// leaves the host operator's own setting alone.
int LevelOf(int continuity) { return continuity == 8 ? 3 : continuity == 1 || continuity == 2 ? continuity : 0; }

} // namespace

int VEXKyCrvMatchOperator::Compute() {
  // Missing input also answers 0, so 0 alone doesn't say that something was drawn.
  if (!_factory || !_curve || !_end || (!_targetPoint && !_targetCurve))
    return 0;
  if (!IsABasicEdge(_edge)) // its end lies inside the curve
    return 1;
  // Taken before anything is changed, so that a failed or refused drawing can be undone.
  const VEXKyNurbsShape before(_curve);
  const VEXMathPoint from = _end->GetMathPoint();
  const auto draw = [&] {
    PrepareOperator();
    if (const int fixed = LevelOf(_fixed))
      _operator->SetFixedContinuity(fixed);
    // A point has no direction or curvature to match, so only position is asked for.
    if (const int matched = _targetPoint ? 1 : LevelOf(_matched))
      _operator->SetMatchedContinuity(matched);
    _operator->SetTension(_tension);
    // The request is used up here, or each further Compute would turn the curve back. What lasts
    // is _isTurned, for operators made later.
    if (std::exchange(_turn, false)) {
      _operator->SetDirection(-_operator->GetDirection());
      _isTurned = !_isTurned;
    }
    _operator->SetAnchor(_anchor);
    _operator->Run();
  };
  const bool isDone = VEXXHContext::Run(draw);
  // Other edges hang on a joined end, so a shift beyond the resolution would open a gap. The curve
  // gets its old shape back instead.
  if (!isDone || (_isJoined && _end->GetMathPoint().DistanceTo(from) > _factory->GetResolution())) {
    before.WriteInto(_curve);
    return 1;
  }
  _isDrawn = true;
  // Has to come before the shape is noted, or the lowered degree would look like an edit at the
  // next pick.
  ConvertToInitialOrder();
  _left = VEXKyNurbsShape(_curve);
  return 0;
}

/// The host's operator starts from the curve as it finds it, so a new one gets the curve as it was picked.
void VEXKyCrvMatchOperator::PrepareOperator() {
  const Inputs inputs{_curve, _targetCurve, _targetPoint, _isHigh};
  // The anchor isn't compared, because Compute hands it over before every run.
  if (_operator && !_rebuild && inputs == _made)
    return;
  // A turn belongs to the target it was made for. This has to be asked before _made takes the new
  // inputs.
  if (inputs.targetCurve != _made.targetCurve || inputs.targetPoint != _made.targetPoint)
    _isTurned = false;
  _operator.reset();
  if (_isDrawn) {
    _picked.WriteInto(_curve);
    // The picked shape still has the degree it was picked with: picked at 3 and set to 5 since, it
    // must be raised again.
    if (_curve->GetKnotVector()->GetDegree() != _degree)
      ModifyMatchCurveDegree(_curve, _degree);
  }
  _operator.reset(_targetPoint ? VEXPGMCreateMatchCurve(_factory, _end, _curve, _targetPoint, 1)
                               : VEXPGMCreateMatchCurve(_factory, _end, _curve, _targetCurve, _anchor, 1));
  if (_isTurned)
    _operator->SetDirection(-_operator->GetDirection());
  _made = inputs;
  _rebuild = false;
}

/// The degree had to rise where the curve had too few control points for both ends. It falls again when neither loses
/// what was asked of it.
void VEXKyCrvMatchOperator::ConvertToInitialOrder() {
  if (_curve->GetKnotVector()->GetDegree() <= _degree)
    return;
  VEXXHContext::Run([&] {
    // Tried on a copy, so that the drawn curve stays untouched if an end would suffer.
    const VEXTemporary<VEXNurbsCurve> form(_factory->CreateNurbsCurve(_curve));
    ModifyMatchCurveDegree(form, _degree);
    if (KeepsEnds(*form))
      VEXKyNurbsShape(form).WriteInto(_curve);
  });
}

bool VEXKyCrvMatchOperator::KeepsEnds(const VEXNurbsCurve& form) const {
  constexpr double near = 1e-6;
  VEXCrvLimits limits;
  _curve->GetMaxLimits(limits);
  const auto keeps = [&](const VEXCrvParam& end, int level) {
    VEXCrvEvalResult was, is;
    _curve->Eval(end, EvalUpToSecondDerivative, was);
    form.Eval(end, EvalUpToSecondDerivative, is);
    const auto direction = [](const VEXCrvEvalResult& at) { return at.first / at.first.Norm(); };
    const auto curvature = [](const VEXCrvEvalResult& at) {
      // Curvature as a vector, which doesn't depend on how fast the parameter runs: derivatives
      // (2, 0, 0) and (0, 4, 0) give (0, 0, 8) / 8 = (0, 0, 1).
      return (at.first ^ at.second) / std::pow(at.first.Norm(), 3);
    };
    return was.point.DistanceTo(is.point) <= near && (level < 2 || (direction(was) - direction(is)).Norm() <= near) &&
           (level < 3 || (curvature(was) - curvature(is)).Norm() <= near);
  };
  const int drawn = _targetPoint ? 1 : LevelOf(_matched), fixed = LevelOf(_fixed);
  // The moved end is held to the matched continuity and the opposite one to the fixed; _isHigh
  // tells which is which.
  return keeps(limits.GetLow(), _isHigh ? fixed : drawn) && keeps(limits.GetHigh(), _isHigh ? drawn : fixed);
}
