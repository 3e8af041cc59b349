/*
 * Leads one decoding from the picked element to its result and owns what is created on the way.
 * Decode finds the position on the element, relates it to the support and then makes a wire or a
 * vertex, or leaves it at the position. A failure in the first two steps clears the result through
 * HasNoSolution.
 */
#include "VEXKyAutoDetectionOper.h"

#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"

VEXKyAutoDetectionOper::~VEXKyAutoDetectionOper() {
  ResetResult();
  ResetSupport();
}

int VEXKyAutoDetectionOper::Decode(VEXGeoFactory* factory, VEXBody* body, VEXFace* face, VEXEdge* edge,
                                   VEXVertex* vertex, VEXGeometry* geometry, const VEXMathLine& mouse,
                                   const VEXMathPoint& picked, int mode, const unsigned* options) {
  _factory = factory;
  _hasSolution = true;
  const int missed = face       ? GetPositionOnFace(body, face, mouse, picked, options)
                     : edge     ? GetPositionOnEdge(body, edge, picked, options)
                     : vertex   ? GetPositionOnVertex(body, vertex, options)
                     : geometry ? GetPositionOnGeometry(geometry, picked, options)
                                : 1;
  // Any answer but 0 ends here, so the 100 and 200 of a face reach the caller as 1.
  if (missed || DecodeOnSupport(options))
    return HasNoSolution();
  if (mode == 1)
    return ComputeWire(options);
  if (mode != 0)
    return 0;
  if (_madePoint) {
    SetOTFBody(CreateVertexFromPoint(_madePoint)); // the vertex stands on the point
    const VEXTemporary<VEXPoint> released(_madePoint, 1);
    // Cleared so that a later EraseOTFPoint does not touch the point under the vertex.
    _madePoint = nullptr;
  } else if (!_reference.vertex) {
    // No point was made, so the picked vertex itself becomes the reference, unless the support has
    // already given one.
    _reference.vertex = _remote.vertex;
  }
  return 0;
}

// For 3, the element's point is the answer when there is neither a reference cell nor a made body.
// Numbers other than 1 to 3 leave the point unchanged.
void VEXKyAutoDetectionOper::GetPosition(VEXMathPoint& point, int which) const {
  const bool isRelated = _reference.face || _reference.edge || _reference.vertex || _madeBody;
  if (which == 1)
    point = _inputPosition;
  else if (which == 2 || (which == 3 && !isRelated))
    point = _elementPosition;
  else if (which == 3)
    point = _supportPosition;
}

void VEXKyAutoDetectionOper::ResetResult() {
  EraseOTFBody();
  EraseOTFPoint();
  _remoteGeometry = nullptr;
  _remoteBody = nullptr;
  _remote = _reference = {};
  _remoteMode = _referenceMode = 0;
  _hasSolution = false;
}

int VEXKyAutoDetectionOper::ResetRemoteBody(long) {
  _remoteBody = nullptr;
  return 0;
}

int VEXKyAutoDetectionOper::HasNoSolution() {
  ResetResult();
  return 1;
}

void VEXKyAutoDetectionOper::EraseOTFBody() {
  EraseBody(_madeBody);
  _madeBody = nullptr;
}

void VEXKyAutoDetectionOper::EraseOTFPoint() {
  const VEXTemporary<VEXPoint> erased(_madePoint);
  _madePoint = nullptr;
}

void VEXKyAutoDetectionOper::SetOTFBody(VEXBody* body) {
  EraseOTFBody();
  _madeBody = body;
}

void VEXKyAutoDetectionOper::SetOTFPoint(VEXPoint* point) {
  EraseOTFPoint();
  _madePoint = point;
}
