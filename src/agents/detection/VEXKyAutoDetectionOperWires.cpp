/*
 * Computes the wire result of a detection and the axes that stand at a result. ComputeWire either
 * keeps the detected edge, extends it by propagation, or hands over to ComputeIsoparameter for a
 * line at a constant parameter of a face. That line needs a place in the face's parameters first,
 * then the motion of the mouse up to it, and last an orientation of 1 or 2. _orientation, _motion
 * and _last persist between calls, so a result can depend on the moves before it.
 */
#include <cmath>

#include "VEXKyAutoDetectionOper.h"
#include "VEXKyPropagationOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"

int VEXKyAutoDetectionOper::ComputeWire(const unsigned* options) {
  if (options && options[2])
    return ComputeIsoparameter();
  EraseOTFBody();
  EraseOTFPoint();
  if (!_reference.edge && !_remote.edge)
    return HasNoSolution();
  // The result is an edge, so a vertex found on the way must not stand beside it.
  _reference.vertex = nullptr;
  _remote.vertex = nullptr;
  return options && PropagateAlongEdges(options[3]) ? HasNoSolution() : 0;
}

int VEXKyAutoDetectionOper::PropagateAlongEdges(unsigned type) {
  // Other types, and a missing factory, count as success: no body is made and the detected edge
  // remains the result.
  if ((type != 4 && type != 8) || !_factory)
    return 0;
  SetOTFBody(VEXKyPropagationOper(_factory).PropagateAlongEdge(_remoteBody, _remote.edge, type));
  return _madeBody ? 0 : 1;
}

// Lines at a constant parameter

int VEXKyAutoDetectionOper::ComputeIsoparameter() {
  const bool isOnSupport = _reference.face || _reference.edge || _reference.vertex;
  // Cells of the support go before the picked ones; the two sets are never mixed.
  Cells cells = isOnSupport ? _reference : _remote;
  if (isOnSupport && !cells.face && _supportFaces.size() == 1)
    cells.face = _supportFaces.front();
  Place place;
  if (!cells.face || !FindPlace(cells.face, cells.edge, cells.vertex, place))
    return HasNoSolution();
  // The motion is followed even while the orientation is frozen, so it is up to date once that
  // ends. It has to precede FindOrientation, which reads _motion.
  FollowMotion(place.point);
  if (!FindOrientation(cells.face->GetSurface(), place))
    return HasNoSolution();
  SetOTFBody(CreateIsoparameter(cells.face, place.param, place.point, _orientation));
  return _madeBody ? 0 : HasNoSolution();
}

/// The found point in the parameters of the face.
bool VEXKyAutoDetectionOper::FindPlace(VEXFace* face, VEXEdge* edge, VEXVertex* vertex, Place& place) {
  VEXSurface* surface = face->GetSurface();
  VEXTemporary<VEXPointOnSurface> atVertex;
  if (vertex)
    atVertex = VEXTemporary<VEXPointOnSurface>(CreatePointFromVertex(vertex, face));
  // A vertex goes before the point made earlier, as long as it yields a point on this face.
  VEXPoint* point = atVertex ? static_cast<VEXPoint*>(atVertex) : static_cast<VEXPoint*>(_madePoint);
  if (const auto* onSurface = dynamic_cast<VEXPointOnSurface*>(point)) {
    place = {onSurface->GetParam(), onSurface->GetMathPoint(), true, false};
    return onSurface->GetSurface() == surface;
  }
  const auto* onCurve = dynamic_cast<VEXPointOnCurve*>(point);
  if (!onCurve)
    return false;
  VEXCrvParam at = onCurve->GetParam();
  const auto* curve = dynamic_cast<VEXPCurve*>(onCurve->GetCurve());
  // An edge curve is shared by several surfaces. The leaf lying on this one is looked up and the
  // parameter converted to it, since the same place may have another parameter on each leaf.
  if (auto* shared = dynamic_cast<VEXEdgeCurve*>(onCurve->GetCurve())) {
    VEXEdgeCurveIterator leaves(shared);
    leaves.SetLeafScan(1);
    leaves.AppendMandatorySurface(surface);
    curve = dynamic_cast<VEXPCurve*>(leaves.Next());
    if (curve && !shared->GetParamOn(curve, onCurve->GetParam(), at))
      return false;
  }
  if (!curve || curve->GetSurface() != surface)
    return false;
  VEXMathVector2D along;
  curve->EvalParam(at, place.param, &along);
  place.point = onCurve->GetMathPoint();
  place.isOnSurface = false;
  place.isDirected = edge && !_isOrientationFrozen;
  // Compares how far the edge runs in each surface parameter, regardless of sign: (3, 1) gives 1,
  // (0, -2) gives 2, and a tie gives 1.
  if (place.isDirected)
    _orientation = std::abs(along.x) >= std::abs(along.y) ? 1 : 2; // across the edge
  return true;
}

void VEXKyAutoDetectionOper::FollowMotion(const VEXMathPoint& point) {
  _current = point;
  // _last stays put on small moves, so they add up. With a tolerance of 0.001, straight steps of
  // 0.0004 change the motion at the third, 0.0012 away. It also keeps a vector of almost no length
  // from being normalized.
  if (_current.DistanceTo(_last) <= GetTolerance())
    return;
  _motion = (_current - _last).Normalize();
  _last = _current;
}

/// On the border of a patch the line runs along it, elsewhere across the motion of the mouse.
bool VEXKyAutoDetectionOper::FindOrientation(VEXSurface* surface, const Place& place) {
  if (_isOrientationFrozen || place.isDirected)
    return true;
  if (_remoteMode == 16 && place.isOnSurface) {
    // Only 1 and 2 name a border to run along; any other answer ends without a line.
    const int border = GetInfoPositionOnSegment(surface, place.param);
    if (border != 1 && border != 2)
      return false;
    _orientation = border;
    return true;
  }
  VEXMathVector du, dv;
  surface->EvalFirstDeriv(place.param, du, dv);
  // Normalizing leaves only the angles to count, not how fast the surface is parameterized. For du
  // = (10, 0, 0), dv = (0, 1, 0) and a motion of (0.6, 0.8, 0), 0.6 against 0.8 gives 2; the raw
  // lengths would give 6 against 0.8 and so 1.
  _orientation = std::abs(_motion * du.Normalize()) > std::abs(_motion * dv.Normalize()) ? 1 : 2;
  return true;
}

// The axes at the result

void VEXKyAutoDetectionOper::GetOrientation(VEXMathAxis* axis) const {
  if (!axis)
    return;
  const VEXPoint* point = _madeBody        ? GetPointFromBody(_madeBody)
                          : _remote.vertex ? _remote.vertex->GetPoint()
                                           : nullptr;
  // Without a point only the origin is set; the directions of the caller's axis stay as they were.
  if (!point) {
    axis->SetOrigin(_elementPosition);
    return;
  }
  VEXMathDirection first = VEXMathI, second = VEXMathJ, third = VEXMathK;
  const auto stand = [&](const VEXMathDirection& upright, const VEXMathDirection& along) {
    // The order of the product makes the axes right-handed: upright ^ (along ^ upright) gives
    // along again when the two are perpendicular.
    first = upright, second = along ^ upright, third = along;
  };
  if (const auto* onCurve = dynamic_cast<const VEXPointOnCurve*>(point)) {
    const VEXCurve* curve = onCurve->GetCurve()->GetReferenceCurve();
    VEXCrvEvalResult at;
    curve->Eval(onCurve->GetParam(), EvalUpToSecondDerivative, at);
    const VEXMathDirection along = at.first;
    const VEXMathVector bend = at.first ^ at.second;
    VEXSurParam param;
    VEXMathDirection normal;
    if (const auto* onSurface = dynamic_cast<const VEXPCurve*>(curve)) {
      onSurface->EvalParam(onCurve->GetParam(), param);
      onSurface->GetSurface()->EvalNormal(param, normal);
      // On a surface its normal is upright; a free curve uses the normal of the plane it bends in,
      // and a straight one needs a substitute.
      stand(normal, along);
    } else if (at.second.Norm() > GetTolerance() && bend.Norm() > GetTolerance()) {
      stand(bend, along);
    } else if (along.x == 0 && along.y == 0) {
      // Parallel to z, the horizontal vector used below would be null.
      stand(VEXMathI, along);
    } else {
      // The first vector is horizontal and perpendicular to the line. For along = (1, 0, 0) it is
      // (0, -1, 0), and the product gives (0, 0, 1) as upright.
      stand(VEXMathVector(along.y, -along.x, 0) ^ along, along);
    }
  } else if (const auto* onSurface = dynamic_cast<const VEXPointOnSurface*>(point)) {
    VEXMathVector du, dv;
    onSurface->GetSurface()->EvalFirstDeriv(onSurface->GetParam(), du, dv);
    VEXMathDirection normal;
    onSurface->GetSurface()->EvalNormal(onSurface->GetParam(), normal);
    first = du, second = normal ^ first, third = normal;
  }
  if (!first.IsOrthogonal(third)) // at a tip
    first = VEXMathI, second = VEXMathJ, third = VEXMathK;
  axis->SetOrigin(point->GetMathPoint());
  axis->SetFirstDirection(first);
  axis->SetSecondDirection(second);
  axis->SetThirdDirection(third);
}
