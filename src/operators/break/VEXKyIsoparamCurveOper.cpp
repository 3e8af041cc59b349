/*
 * Turns the given support, point and direction into a starting face with parameters, and lets
 * VEXKyIsoparamWalk build the line from there. Run reads a level from the software configuration,
 * and that level decides how strictly the input is checked, how the face is chosen and how the
 * parameters are found. CheckInput goes first and throws for input that gives no line, so the walk
 * starts only from a face and parameters that have passed it.
 */
#include "VEXKyIsoparamCurveOper.h"

#include "VEXDistanceMin.h"
#include "VEXInputError.h"
#include "VEXKyIsoparamOwnResult.h"
#include "VEXKyIsoparamWalk.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

template <class T> HRESULT Store(T* given, VEXVar<T>& kept) {
  if (!given)
    return E_FAIL;
  kept = given;
  return S_OK;
}

class VEXKyIsoparamCurveOperImpl : public VEXKyIsoparamOwnResult<VEXKyIsoparamCurveOper> {
public:
  using VEXKyIsoparamOwnResult::VEXKyIsoparamOwnResult;

  HRESULT SetSupport(VEXBody* support) override { return Store(support, _support); }
  HRESULT SetPointBody(VEXBody* body) override { return Store(body, _pointBody); }
  // Null is refused without being stored, so a reference cell once set cannot be taken back and
  // holds for later runs too.
  HRESULT SetReferenceCell(VEXFace* face) override { return Store(face, _referenceCell); }
  HRESULT SetPoint(const VEXMathPoint& point) override {
    _point = point;
    return S_OK;
  }
  HRESULT SetTransverseCells(const VEXListPtrVEXCell& cells) override {
    _transverseCells = cells;
    return S_OK;
  }
  int Run() override;

private:
  struct Start {
    VEXFace* face;
    VEXSurParam at;
  };
  Start CheckInput(VEXTopData&, int level);
  VEXFace* ChooseFace(VEXTopData&, VEXBody* pointBody, int level) const;
  VEXCell* FindCarrier(VEXTopData&, VEXBody* pointBody) const;
  VEXFace* ChooseAmong(const std::vector<VEXFace*>&, const VEXCell* carrier, int level) const;
  VEXSurParam FindParameters(VEXTopData&, VEXBody* pointBody, VEXFace*, int level) const;

  VEXBody_var _support, _pointBody;
  VEXFace_var _referenceCell;
  VEXListPtrVEXCell _transverseCells;
  VEXMathPoint _point;
};

[[noreturn]] void Refuse(const char* key) { throw VEXInputError(key, "VEXKyIsoparamOperator"); }

int VEXKyIsoparamCurveOperImpl::Run() {
  // The old result goes first, so a run that throws or returns 0 leaves none behind.
  DropResult();
  if (!HasContext())
    return 0;
  VEXSoftwareConfiguration_var configuration = GetTopData()->GetSoftwareConfiguration();
  // Without a configuration a default one is made, because the level has to be read from
  // somewhere.
  if (!configuration)
    configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData data(configuration, GetTopData()->GetJournal());
  const int level = VEXKyGetLevel(configuration, ModifIsoparamCurve);
  const Start start = CheckInput(data, level);
  // This has to come before the level is asked for below, which decides whether the walk keeps
  // only the chain.
  if (VEXKyRWQLevelManager::GetKyIsoParamTempSolution())
    ModifIsoparamTempSolution.SetCurrentLevel(1);
  VEXKyIsoparamWalk walk(GetFactory(), &data, _support, level);
  walk.SetTransverseCells(_transverseCells);
  if (VEXKyGetLevel(configuration, ModifIsoparamTempSolution) == 1)
    walk.KeepOnlyChain();
  VEXBody* result = nullptr;
  const HRESULT status =
      walk.BuildCurve(start.face, start.at.GetU(), start.at.GetV(), GetDirection(), IsTransverse(), result);
  SetResult(result);
  return SUCCEEDED(status);
}

VEXKyIsoparamCurveOperImpl::Start VEXKyIsoparamCurveOperImpl::CheckInput(VEXTopData& data, int level) {
  if (!_support)
    Refuse("NullSupportErrorKey");
  const VEXTemporary<VEXPoint> point(GetFactory()->CreatePoint(_point));
  const std::unique_ptr<VEXTopVertex> vertex(VEXCreateTopVertex(GetFactory(), &data, point));
  vertex->Run();
  const VEXTemporary<VEXBody> made(vertex->GetResult());
  // Taken out of the member at once, the body counts for this run alone, even if a check below
  // throws. The local handle holds it meanwhile.
  const VEXBody_var given = std::exchange(_pointBody, nullptr);
  VEXBody* pointBody = given;
  if (!pointBody)
    pointBody = made;
  if (!pointBody)
    Refuse("NullPointErrorKey");
  // From here on _point agrees with the body, which matters for the levels up to 3, where the
  // parameters are measured from _point. It also stays set for later runs.
  if (const VEXPoint* first = GetPointFromBody(pointBody))
    _point = first->GetMathPoint();
  VEXFace* face = ChooseFace(data, pointBody, level);
  const VEXSurParam at = FindParameters(data, pointBody, face, level);
  // A direction along the normal has no part in the tangent plane and so favours neither u nor v.
  VEXMathDirection normal;
  if (face->EvalNormal(at, normal) && normal.IsParallel(GetDirection()))
    Refuse("LineNormalToSurfaceErrorKey");
  return {face, at};
}

/// The face on which the line starts: the one that was asked for, when the point lies on it.
VEXFace* VEXKyIsoparamCurveOperImpl::ChooseFace(VEXTopData& data, VEXBody* pointBody, int level) const {
  std::vector<VEXFace*> faces;
  VEXFace* located = nullptr;
  VEXXHContext::Run([&] {
    const VEXCell* carrier = FindCarrier(data, pointBody);
    if (!carrier)
      return;
    // Faces around a vertex are reached through several of its edges, so one that is already
    // listed is skipped.
    const auto addFaces = [&](const VEXCell* edge) {
      VEXListPtrVEXCell users;
      edge->GetUsers(_support, users);
      for (VEXCell* user : users)
        if (auto* face = static_cast<VEXFace*>(user); !std::count(faces.begin(), faces.end(), face))
          faces.push_back(face);
    };
    if (carrier->GetDimension() == 2) {
      faces.push_back(const_cast<VEXFace*>(static_cast<const VEXFace*>(carrier)));
    } else if (carrier->GetDimension() == 1) {
      addFaces(carrier);
    } else if (carrier->GetDimension() == 0) {
      VEXListPtrVEXCell edges;
      carrier->GetUsers(_support, edges);
      for (const VEXCell* edge : edges)
        addFaces(edge);
    }
    located = ChooseAmong(faces, carrier, level);
  });
  // The reference cell counts from level 9 on. If it does not hold the point, levels 9 and 10 fall
  // back to the located face, and from level 11 on the input is refused.
  if (level >= 9 && std::count(faces.begin(), faces.end(), _referenceCell))
    return _referenceCell;
  if (!located)
    Refuse("PointNotOnSupportErrorKey");
  if (level >= 11 && _referenceCell)
    Refuse("PointNotOnReferenceCellErrorKey");
  return located;
}

/// The lowest cell of the support that holds the point; null when none is near enough.
VEXCell* VEXKyIsoparamCurveOperImpl::FindCarrier(VEXTopData& data, VEXBody* pointBody) const {
  if (!GetPointFromBody(pointBody))
    return nullptr;
  const std::unique_ptr<VEXDistanceMinBodyBody> between(
      VEXCreateDistanceMinTopo(GetFactory(), &data, pointBody, _support, 1));
  between->Run();
  // Written as a negation so that a distance that is not a number is refused as well.
  if (!(between->GetDistance() <= GetFactory()->GetToleranceObject().GetLengthTolerance()))
    return nullptr;
  VEXCell *vertex = nullptr, *carrier = nullptr;
  // The cells come in the order of the bodies given above: first that of the point, then that of
  // the support.
  between->GetSupportCells(vertex, carrier);
  return carrier;
}

VEXFace* VEXKyIsoparamCurveOperImpl::ChooseAmong(const std::vector<VEXFace*>& faces, const VEXCell* carrier,
                                                 int level) const {
  // Null makes ChooseFace refuse the point. A vertex at which three faces meet is refused at level
  // 8, while level 9 takes the first of them.
  if (faces.empty() || (level < 9 && faces.size() > 2))
    return nullptr;
  const auto* edge = dynamic_cast<const VEXEdge*>(carrier);
  if (level >= 9 || !edge)
    return faces.front();
  // Below level 9 a point on an edge belongs to the face on side 1 of it. If no face lies there, a
  // single face on the other side is accepted from level 3 on and refused at level 2.
  const auto onFirstSide =
      std::find_if(faces.begin(), faces.end(), [edge](VEXFace* face) { return edge->GetSide(face) == 1; });
  return onFirstSide != faces.end() ? *onFirstSide : level >= 3 && faces.size() == 1 ? faces.front() : nullptr;
}

VEXSurParam VEXKyIsoparamCurveOperImpl::FindParameters(VEXTopData& data, VEXBody* pointBody, VEXFace* face,
                                                       int level) const {
  VEXSurface* surface = face->GetSurface();
  // Measures against the whole surface, so the borders of the face play no part.
  const auto nearest = [&](const VEXMathPoint& point) {
    return std::unique_ptr<VEXDistanceMinPtSur>(
               VEXCreateDistanceMin(GetFactory(), data.GetSoftwareConfiguration(), point, surface, 1, 0))
        ->GetParam();
  };
  VEXSurParam at;
  VEXXHContext::Run([&] {
    // Up to level 3 the nearest place on the surface is taken. Up to level 8 the nearest point of
    // the support counts: if it lies inside a face it brings its own parameters, and from level 5
    // on a point on an edge or vertex is measured against the surface. Higher levels look at the
    // chosen face alone.
    if (level <= 3) {
      at = nearest(_point);
    } else if (level <= 8) {
      const std::unique_ptr<VEXDistanceMinBodyBody> between(
          VEXCreateDistanceMinTopo(GetFactory(), &data, _support, pointBody, 1));
      between->SetPointComputationMode(1);
      between->Run();
      VEXPoint *onSupport = nullptr, *there = nullptr;
      between->GetPoints(onSupport, there);
      // Both points are made by the measurement, so the one that is not needed is held as well.
      const VEXTemporary<VEXPoint> foot(onSupport), unused(there);
      if (const auto* inside = dynamic_cast<const VEXPointOnSurface*>(onSupport))
        at = inside->GetParam();
      else if (level >= 5)
        at = nearest(onSupport->GetMathPoint());
    } else {
      // These data carry no journal, unlike those of Run, so the helper bodies of the search are
      // not given one to report to.
      VEXTopData silent(data.GetSoftwareConfiguration());
      const auto place = VEXKyIsoparamDirections(GetFactory(), &silent, level)
                             .ComputePointParametersOnFace(GetPointFromBody(pointBody), face);
      at = surface->CreateParam(place.u, place.v);
    }
  });
  return at;
}

} // namespace

VEXKyIsoparamCurveOper* VEXCreateKyIsoparamCurveOper(VEXGeoFactory* factory, VEXTopData* data) {
  return new VEXKyIsoparamCurveOperImpl(factory, data);
}
