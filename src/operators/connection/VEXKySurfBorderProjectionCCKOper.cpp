/*
 * Measures how a border of a first face meets a second face. Given a second edge, Run compares
 * with it directly; otherwise it projects the border onto the second face and compares with each
 * edge that results. Compare merges the two curves, settles on which side the second face lies and
 * hands a checker to the base class, which holds the readings. The first measured part replaces
 * the readings, later parts are joined to them and use the side that the first one fixed.
 */
#include "VEXKySurfBorderProjectionCCKOper.h"

#include "VEXHybProject.h"
#include "VEXKyBorderChecker.h"
#include "VEXKyBorderOrientation.h"
#include "VEXKyCouple.h"
#include "VEXKyNearestPlace.h"
#include "VEXKyPairOfBorders.h"
#include "VEXKyTopologyServices.h"
#include "VEXScopeExit.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

namespace {

/// Into a face, across one of its borders at a place of that.
VEXMathVector GetWayIn(const VEXFace* face, VEXPCurve* border, const VEXCrvParam& at, short orientation) {
  // The border must be a curve on the surface of this face, as its point is evaluated in surface
  // parameters. With normal (0,0,1), derivative (1,0,0) and orientation -1 the result is (0,-1,0).
  // Its length is not normalized, so only its direction is of use.
  VEXSurParam on;
  border->EvalParam(at, on);
  VEXMathDirection normal;
  face->GetSurface()->EvalNormal(on, normal);
  return (VEXMathVector(normal) ^ border->EvalFirstDeriv(at)) * orientation;
}

/// On which side of a curve that runs on a face, but is no border, most of the face lies: away from the nearest border,
/// which may run either way.
short GetOrientationBesideBorder(VEXFace* face, VEXPCurve* curve, const VEXCrvParam& middle) {
  const VEXMathPoint point = curve->EvalPoint(middle);
  double nearest = VEXMathInfinite;
  VEXMathVector wayIn;
  for (const VEXCellIterator::Entry& entry : face->GetBorders()) {
    auto* edge = dynamic_cast<VEXEdge*>(entry.cell);
    VEXCrvParam start, end;
    VEXPCurve* border = edge ? edge->GetPCurve(face, 0, &start, &end) : nullptr;
    if (!border)
      continue;
    const auto distance = VEXKyFindNearest(point, border, start, end);
    // Of equally near borders the first one stays.
    if (distance->GetDistance() >= nearest)
      continue;
    nearest = distance->GetDistance();
    wayIn = GetWayIn(face, border, distance->GetParam(),
                     VEXKyGetOrientationOfBorder(edge, face, border, VEXKyGetSideOfBorder(edge, face, border)));
  }
  // The way in from the nearest border also points away from it. If it is (0,1,0) and the curve's
  // own is (0,-2,0), the product is -2 and the answer -1; a product of 0 gives 1.
  return GetWayIn(face, curve, middle, 1) * wayIn < 0 ? -1 : 1;
}

class VEXKySurfBorderProjectionCCKOperImpl : public VEXKySurfBorderProjectionCCKOper {
public:
  using VEXKySurfBorderProjectionCCKOper::VEXKySurfBorderProjectionCCKOper;
  HRESULT SetFaces(VEXFace* first, VEXFace* second) override { return _faces.Set(first, second); }
  HRESULT SetBorderEdge(VEXEdge* border) override { return _edges.SetFirst(border); }
  HRESULT SetEdges(VEXEdge* first, VEXEdge* second) override { return _edges.Set(first, second); }
  HRESULT SetNeighborsTolerance(double tolerance) override {
    _tolerance = tolerance;
    return S_OK;
  }

  int Run() override {
    // Done before the inputs are checked, so a run that fails leaves no readings of an earlier
    // one.
    ForgetReadings();
    bool isMeasured = false;
    if (VEXEdge* second = _edges.GetSecond(); _edges.GetFirst() && _faces.GetFirst())
      VEXXHContext::Run([&] { isMeasured = second ? Compare(second) : CompareWithProjection(); });
    return isMeasured;
  }

private:
  bool CompareWithProjection() {
    VEXBody *border = nullptr, *face = nullptr;
    CreateBodyFromCell(GetFactory(), _edges.GetFirst(), 0, border, GetTopData());
    CreateBodyFromCell(GetFactory(), _faces.GetSecond(), 0, face, GetTopData());
    // Declared before the projection, so both bodies outlive the operator that works on them.
    const VEXTemporary<VEXBody> what(border), onto(face);
    if (!what || !onto)
      return false;
    VEXTopData data(GetTopData()->GetSoftwareConfiguration());
    const std::unique_ptr<VEXHybProject> projection(VEXCreateTopProject(GetFactory(), &data, what, onto));
    projection->Run();
    const VEXTemporary<VEXBody> projected(projection->GetResult(), 1);
    VEXListPtrVEXCell edges;
    if (projected)
      projected->GetAllCells(edges, 1);
    bool isMeasured = false;
    // The argument is read before the result is merged in. If the first of three edges fails and
    // the others succeed, the calls get false, false and true, so the second edge starts the
    // readings and the third joins them.
    for (VEXCell* edge : edges)
      isMeasured |= Compare(static_cast<VEXEdge*>(edge), isMeasured);
    return isMeasured;
  }

  bool Compare(VEXEdge* second, bool isFurther = false) {
    const auto pair =
        VEXKyCreatePairOfBorders(_edges.GetFirst(), _faces.GetFirst(), second, _faces.GetSecond(), _tolerance);
    if (!pair || !pair->UpdateMergedCurve(2))
      return false;
    // Runs on every return from here on. The checker is declared later and so destroyed earlier,
    // while the merged curve still exists.
    const VEXScopeExit tidyUp([&pair] { pair->RemoveMergedCurve(); });
    short into2 = 1;
    pair->GetOrientationMat2(into2);
    auto* curve2 = static_cast<VEXPCurve*>(pair->GetCurve2());
    // The edge does not bound the second face here, so topology cannot tell the side and the
    // nearest border has to, judged in the middle of the common part.
    if (second->GetSide(_faces.GetSecond()) == 0) {
      VEXCrvParam start, end, middle;
      pair->GetStartLimitCurve2(start);
      pair->GetEndLimitCurve2(end);
      middle.SetParam(0.5, start, end);
      VEXEdgeCurve* merged = nullptr;
      pair->GetMergedCurve(merged);
      const short along = merged->GetRelativeOrientation(curve2);
      // The side is kept relative to the merged curve, since the second curves of several parts
      // may run in opposite ways. With along -1 and an orientation of 1 beside the border, _side
      // is -1 and into2 becomes 1 again; a further part with along 1 gets -1.
      if (!isFurther)
        _side = along * GetOrientationBesideBorder(_faces.GetSecond(), curve2, middle);
      into2 = along * _side;
    }
    const auto checker = VEXKyCreateBorderChecker(*pair, pair->GetCurve1(), curve2, into2,
                                                  GetTopData()->GetSoftwareConfiguration(), true);
    return checker && SUCCEEDED(isFurther ? AddOperator(checker.get()) : RunOperator(checker.get()));
  }

  VEXKyCouple<VEXFace> _faces;
  VEXKyCouple<VEXEdge> _edges;
  double _tolerance = 0.3;
  short _side = 1; // of the merged curve on which the second face counts; the first part of a projection tells it
};

} // namespace

VEXKySurfBorderProjectionCCKOper* VEXCreateKySurfBorderProjectionCCKOper(VEXGeoFactory* factory, VEXTopData* data) {
  return factory && data ? new VEXKySurfBorderProjectionCCKOperImpl(factory, data) : nullptr;
}
