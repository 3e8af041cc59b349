/*
 * Measures how an end of the first edge meets a place along the second. The setters only store
 * their input; Run checks that there is enough of it and calls Measure within VEXXHContext.
 * Measure picks the end of the first edge, projects it onto the second, puts that foot in place of
 * the second edge's own end and leaves the comparison to VEXKyMeetingEnds. The getters copy what
 * was stored.
 */
#include "VEXKyCrvExtremityProjectionCCKOper.h"

#include "VEXKyBorderOrientation.h"
#include "VEXKyCleanValue.h"
#include "VEXKyCouple.h"
#include "VEXKyMeetingEnds.h"
#include "VEXKyNearestPlace.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

namespace {

/// The vertex of an edge that lies nearer to a point, the first when both do.
VEXVertex* GetNearerVertex(const VEXEdge* edge, const VEXMathPoint& point) {
  VEXVertex *start = edge->GetStartVertex(), *end = edge->GetEndVertex();
  return end->GetMathPoint().DistanceTo(point) < start->GetMathPoint().DistanceTo(point) ? end : start;
}

VEXKyMeetingEnds::End GetEnd(VEXEdge* edge, const VEXMathPoint& point) {
  VEXVertex* vertex = GetNearerVertex(edge, point);
  // The side is 1 at the start vertex and -1 at the other, then multiplied by the orientation on
  // the edge: at the end vertex, an orientation of -1 gives a material of 1.
  const short side = vertex == edge->GetStartVertex() ? 1 : -1;
  return {.point = vertex->GetPointOnEdge(edge, side),
          .curve = edge->GetCurve(),
          .vertex = vertex,
          .edge = edge,
          .material = static_cast<short>(side * VEXKyGetOrientationOnEdge(edge, nullptr))};
}

/// The nearest place of an edge.
VEXCrvParam Project(const VEXMathPoint& point, const VEXEdge* edge) {
  // The search is bounded by the parameters of the edge, so the place cannot fall on a part of the
  // curve beyond it.
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  return VEXKyFindNearest(point, edge->GetCurve(), start, end)->GetParam();
}

class VEXKyCrvExtremityProjectionCCKOperImpl : public VEXKyCrvExtremityProjectionCCKOper {
public:
  using VEXKyCrvExtremityProjectionCCKOper::VEXKyCrvExtremityProjectionCCKOper;
  HRESULT SetEdges(VEXEdge* first, VEXEdge* second) override { return _edges.Set(first, second); }
  HRESULT SetExtremityVertex(VEXVertex* vertex) override {
    _vertex = vertex;
    return S_OK;
  }
  HRESULT SetPoints(VEXPoint* extremity, VEXPoint* projected) override { return _points.Set(extremity, projected); }
  HRESULT SetTypeOfEvaluation(int type) override {
    _evaluation = type;
    return S_OK;
  }

  int Run() override {
    // Clearing first means that a run that fails, or lacks input, leaves default values instead of
    // those measured before.
    _found = {};
    bool isMeasured = false;
    // Testing the first edge is enough, since the couple never holds it without the second;
    // Measure relies on this when it uses the stem unchecked.
    if (_edges.GetFirst() && (_points.GetFirst() || _vertex))
      VEXXHContext::Run([&] { isMeasured = Measure(); });
    return isMeasured;
  }

  HRESULT GetNormalVector(VEXMathVector& normal) override { return Answer(_normal, normal); }
  HRESULT GetDistance(double& distance) override { return Answer(_found.distance, distance); }
  HRESULT GetAngle(double& angle) override { return Answer(_found.angle, angle); }
  HRESULT GetCurvature(double& curvature) override { return Answer(_found.curvature, curvature); }
  HRESULT GetCurvatureAngle(double& angle) override { return Answer(_found.rectifying, angle); }
  HRESULT GetCurvatureCombAngle(double& angle) override { return Answer(_found.comb, angle); }
  HRESULT GetOverlap(double& overlap) override { return Answer(_found.overlap, overlap); }
  HRESULT GetPoint(VEXMathPoint& point) override { return Answer(_point, point); }
  HRESULT GetSingularityStatus(unsigned char& status) override { return Answer(_isSingular, status); }

private:
  template <class T, class U> static HRESULT Answer(const T& value, U& out) {
    out = value;
    return S_OK;
  }

  bool Measure() {
    const VEXPoint *point = _points.GetFirst(), *projected = _points.GetSecond();
    VEXEdge* stem = _edges.GetSecond();
    const VEXMathPoint extremity = point ? point->GetMathPoint() : _vertex->GetMathPoint();
    VEXKyMeetingEnds ends;
    ends.first = GetEnd(_edges.GetFirst(), extremity);
    // A given projected point only guides the search: its nearest place on the second edge is
    // used, not the point itself.
    const VEXCrvParam place = Project(projected ? projected->GetMathPoint() : extremity, stem);
    // This supplies the vertex, edge and material of the stem's end nearer to the foot. Its point
    // is replaced below, so that the measurement takes place at the foot and not at that vertex.
    ends.second = GetEnd(stem, stem->GetCurve()->EvalPoint(place));
    const VEXTemporary<VEXPointOnCurve> foot(GetFactory()->CreatePointOnCurve(ends.second.curve, place));
    ends.second.point = static_cast<VEXPointOnEdgeCurve*>(static_cast<VEXPointOnCurve*>(foot));
    // Stored before the measurement, so it belongs to this run even if the checker fails.
    _point = ends.GetPoint();
    const auto found = ends.Measure(GetFactory(), GetTopData()->GetSoftwareConfiguration(), _evaluation);
    if (!found)
      return false;
    _found = *found;
    // VEXKyMeetingEnds passes a least value of 0 for this angle, so the threshold is applied here.
    _found.rectifying = VEXKyCleanValue(_found.rectifying, VEXKyLeastAngle);
    _normal = found->normal;
    // Added to the earlier status and not reset by Run: once true, it stays true for the life of
    // this operator.
    _isSingular |= found->isSingular;
    return true;
  }

  VEXKyCouple<VEXEdge> _edges;
  VEXVertex_var _vertex;
  VEXKyCouple<VEXPoint> _points;
  int _evaluation = 7;
  VEXKyMeetingEnds::Found _found;
  VEXMathPoint _point;
  VEXMathVector _normal;
  bool _isSingular = false;
};

} // namespace

VEXKyCrvExtremityProjectionCCKOper* VEXCreateKyCrvExtremityProjectionCCKOper(VEXGeoFactory* factory, VEXTopData* data) {
  return factory && data ? new VEXKyCrvExtremityProjectionCCKOperImpl(factory, data) : nullptr;
}
