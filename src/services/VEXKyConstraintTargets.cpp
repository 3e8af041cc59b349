// Curves, limits and parameters of match constraints.

#include <memory>

#include "VEXDistanceMin.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyConstraintElements.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXProjection.h"
#include "VEXTemporary.h"
#include "VEXTryConfusionCrvCrv.h"

namespace {

VEXGeoFactory_var FactoryOf(const VEXIKyCstMatch_var& constraint) {
  return VEXGeoFactory_var::Take(GetGeometricalFactory(GetDocumentFromSpec(VEXISpecObject_var(constraint))));
}

// The flag starts at 0, so a constraint that does not set it counts as not on the basic surface.
bool IsOnBasicSurface(const VEXIKyCstMatch_var& constraint) {
  unsigned char basic = 0;
  constraint->GetBasicSurface(basic);
  return basic == 1;
}

// The ends may come in either order, since a curve can run against the one it was measured on; 7
// and 3 become the limits 3 to 7.
VEXCrvLimits LimitsBetween(const VEXCrvParam& one, const VEXCrvParam& other) {
  return {std::min(one, other), std::max(one, other)};
}

/// The border of the source and what it is held on.
struct Sides {
  // The pointers below are null before this call runs, and what is not found stays as it was, so a
  // missing side can be told by its null pointer.
  Sides(const VEXIKyCstMatch_var& constraint, int target) {
    GetSurfaceMatchConstraintData(constraint, sourceEdge, sourceFace, sourceCurve, targetEdge, targetFace, targetCurve,
                                  target);
  }
  VEXEdge *sourceEdge = nullptr, *targetEdge = nullptr;
  VEXFace *sourceFace = nullptr, *targetFace = nullptr;
  VEXPCurve* sourceCurve = nullptr;
  VEXCurve* targetCurve = nullptr;
};

// A curve that was not created here is part of existing geometry and must stay, which is why the
// flag is tested as well as the pointer.
void RemoveCreated(const VEXGeoFactory_var& factory, VEXCurve* curve, unsigned char created) {
  if (factory && created && curve)
    factory->Remove(curve, 0);
}

} // namespace

// Gives a newly created line with its full limits on the basic surface, and elsewhere the existing
// target curve with the span of its edge. The flag is set to 1 in the first case and never
// cleared, so callers have to pass it in as 0.
void GetCstTargetCurve(const VEXIKyCstMatch_var& constraint, VEXCurve*& curve, unsigned char& created,
                       VEXCrvLimits& limits, int number) {
  if (!constraint || (number == 2 && !VEXKyConstraintElements(constraint).alternative))
    return;
  Sides sides(constraint, number);
  if (IsOnBasicSurface(constraint)) {
    // The flag is set even if no line comes back; RemoveCreated therefore tests the curve too.
    curve = CreatePLineOnBasicSurface(FactoryOf(constraint), sides.targetEdge, sides.targetFace);
    created = 1;
    if (curve)
      curve->GetLimits(limits);
    return;
  }
  curve = sides.targetCurve;
  // Without an edge there is no span to look for, and the limits stay as the caller passed them.
  if (sides.targetEdge && curve)
    VEXKyFindSpan(sides.targetEdge, curve, limits);
}

void GetSurfaceMatchCurvesAndLimits(const VEXIKyCstMatch_var& constraint, VEXPCurve*& source,
                                    unsigned char& sourceCreated, VEXCrvLimits& sourceLimits, VEXCurve*& target,
                                    unsigned char& targetCreated, VEXCrvLimits& targetLimits, int number) {
  // A null constraint clears curves and limits, whereas asking for a second target that does not
  // exist leaves them untouched.
  if (!constraint) {
    source = nullptr, target = nullptr;
    sourceLimits = targetLimits = VEXCrvLimits();
    return;
  }
  if (number == 2 && !VEXKyConstraintElements(constraint).alternative)
    return;
  Sides sides(constraint, number);
  const VEXGeoFactory_var factory = FactoryOf(constraint);
  const bool basic = IsOnBasicSurface(constraint) && factory;
  if (basic) {
    // The source is the same for both targets. A caller that passes the line created for target 1
    // along with its flag gets that line back for target 2, not a second one to remove.
    const bool isThere = number == 2 && sourceCreated == 1 && source;
    sides.sourceCurve = isThere ? source : CreatePLineOnBasicSurface(factory, sides.sourceEdge, sides.sourceFace);
    sourceCreated = 1;
    // Only a target that is a curve on a surface is replaced by a line on the basic surface.
    // Another kind of curve is kept, and its flag stays as it came in.
    if (dynamic_cast<VEXPCurve*>(sides.targetCurve)) {
      sides.targetCurve = CreatePLineOnBasicSurface(factory, sides.targetEdge, sides.targetFace);
      targetCreated = 1;
    }
  }
  VEXCrvLimits onSource, onTarget;
  int partly = 0;
  constraint->GetPartly(partly);
  if (sides.targetEdge && sides.targetCurve) {
    VEXKyFindSpan(sides.targetEdge, sides.targetCurve, onTarget);
    if (partly) {
      // Both targets are needed even though one is asked for, because each is cut relative to the
      // point they share. Both start as null so that the function finds them itself.
      VEXCurve *first = nullptr, *second = nullptr;
      VEXCrvLimits firstLimits, secondLimits;
      if (SUCCEEDED(UpdateTargetCrvLimitsForPartly(constraint, first, second, firstLimits, secondLimits)))
        onTarget = number == 1 ? firstLimits : secondLimits;
      // These curves are new exactly when the constraint is on the basic surface, so that
      // condition stands in for the created flag, which the call above does not hand back.
      for (VEXCurve* own : {first, second}) // only found to be measured
        RemoveCreated(factory, own, basic);
    }
  }
  if (sides.sourceCurve)
    VEXKyFindSpan(sides.sourceEdge, sides.sourceCurve, onSource);
  source = sides.sourceCurve, sourceLimits = onSource;
  target = sides.targetCurve, targetLimits = onTarget;
}

namespace {

/// One end of the limits stays at the common point, the other goes to where the constraint ends.
VEXCrvLimits CutBack(const VEXCurve& curve, const VEXCrvLimits& limits, const VEXCrvParam& common, double until,
                     bool isPartly, bool basic) {
  // Takes the common point to be the upper end unless it equals the lower one. With limits 0 to 10
  // and an end at 4, a common point at 0 gives 0 to 4, and one at 10 gives 4 to 10.
  VEXCrvParam start = std::min(limits.GetLow(), limits.GetHigh()), end = std::max(limits.GetLow(), limits.GetHigh());
  const VEXCrvParam to = curve.CreateParam(until);
  VEXCrvLimits whole;
  curve.GetLimits(whole);
  // On the basic surface the cut is made only if it does not pass the curve's own end: on a curve
  // from 0 to 10, an end at 12 leaves the upper limit alone. Elsewhere it is made as soon as one
  // of the two partly parameters is not zero.
  if (start == common) {
    if (basic ? to <= whole.GetHigh() : isPartly)
      end = to;
  } else if (basic ? whole.GetLow() <= to : isPartly)
    start = to;
  return {start, end};
}

} // namespace

HRESULT UpdateTargetCrvLimitsForPartly(const VEXIKyCstMatch_var& constraint, VEXCurve*& first, VEXCurve*& second,
                                       VEXCrvLimits& firstLimits, VEXCrvLimits& secondLimits) {
  if (!constraint)
    return E_FAIL;
  double ends[2] = {0, 0};
  constraint->GetPartlyParameters(ends[0], ends[1]);
  // Curves passed in are used together with their limits, which must then be filled already. If
  // just one is passed, the other is not looked for.
  if (!first && !second) {
    unsigned char created = 0;
    GetCstTargetCurve(constraint, first, created, firstLimits, 1);
    GetCstTargetCurve(constraint, second, created, secondLimits, 2);
  }
  if (!first)
    return E_FAIL;
  const bool done = VEXXHContext::Run([&] {
    // With one target both parameters lie on the same curve, so 2 and 8 give the limits 2 to 8.
    // With two, the first parameter lies on the first curve and the second on the other, and the
    // constraint runs from one to the other through the common point.
    if (!second) {
      firstLimits = VEXCrvLimits(first->CreateParam(ends[0]), first->CreateParam(ends[1]));
      return;
    }
    VEXCrvParam onFirst, onSecond;
    GetTargetCrvParamAtCommonPoint(first, second, firstLimits, secondLimits, onFirst, onSecond);
    const bool isPartly = ends[0] != 0 || ends[1] != 0, basic = IsOnBasicSurface(constraint);
    firstLimits = CutBack(*first, firstLimits, onFirst, ends[0], isPartly, basic);
    secondLimits = CutBack(*second, secondLimits, onSecond, ends[1], isPartly, basic);
  });
  return done ? S_OK : E_FAIL;
}

HRESULT GetTargetCrvParamAtCommonPoint(const VEXIKyCstMatch_var& constraint, VEXCrvParam& onFirst,
                                       VEXCrvParam& onSecond) {
  VEXCurve* curves[2] = {};
  VEXCrvLimits limits[2];
  unsigned char created[2] = {};
  // Targets count from 1 and the arrays from 0. Without a second target its curve stays null and
  // the answer is E_FAIL, but a first curve created on the way is still removed below.
  for (int i = 0; i < 2; ++i)
    GetCstTargetCurve(constraint, curves[i], created[i], limits[i], i + 1);
  const HRESULT result = GetTargetCrvParamAtCommonPoint(curves[0], curves[1], limits[0], limits[1], onFirst, onSecond);
  for (int i = 0; i < 2; ++i)
    RemoveCreated(FactoryOf(constraint), curves[i], created[i]);
  return result;
}

HRESULT GetTargetCrvParamAtCommonPoint(VEXCurve* first, VEXCurve* second, VEXCrvLimits firstLimits,
                                       VEXCrvLimits secondLimits, VEXCrvParam& onFirst, VEXCrvParam& onSecond) {
  if (!second)
    return E_FAIL;
  // Errors in evaluating are caught here, so that one bad end does not stop the comparison of the
  // others.
  const auto eval = [](const VEXCurve* curve, const VEXCrvParam& param) {
    VEXMathPoint point;
    if (curve)
      VEXXHContext::Run([&] { point = curve->EvalPoint(param); });
    return point;
  };
  const double near = VEXKyGetResolution();
  // Compares the four pairs of ends, low ends first, and takes the first pair closer than the
  // resolution. Curves that meet at both ends thus give only one of the two places. Without a
  // match both outputs keep their values.
  for (const VEXCrvParam& one : {firstLimits.GetLow(), firstLimits.GetHigh()})
    for (const VEXCrvParam& other : {secondLimits.GetLow(), secondLimits.GetHigh()})
      if (eval(first, one).DistanceTo(eval(second, other)) < near) {
        onFirst = one, onSecond = other;
        return S_OK;
      }
  return E_FAIL;
}

namespace {

VEXVertex* VertexOf(const VEXISpecObject_var& feature) {
  const VEXIGeometricalElement_var element(feature);
  if (!element)
    return VEXKyOnlyCellOf<VEXVertex>(VEXIMfBRep_var(feature));
  VEXListPtrVEXCell vertices;
  VEXXHContext::Run([&] {
    if (const VEXBody* body = element->GetBody())
      body->GetAllCells(vertices, 0);
  });
  // The body is used only if it has exactly one vertex. A line with two ends, for example, does
  // not say which point is meant, so the search goes on through the boundary representation.
  if (vertices.Size() == 1)
    return dynamic_cast<VEXVertex*>(vertices[1]);
  return VEXKyOnlyCellOf<VEXVertex>(VEXIMfBRep_var(feature));
}

} // namespace

void GetCstPartlyParamFromPoint(const VEXIKyCstMatch_var& constraint, const VEXISpecObject_var& point, double& param,
                                int target) {
  // The factory is needed twice, to measure and to remove a created target curve, so nothing is
  // started without it.
  const VEXGeoFactory_var factory = constraint ? FactoryOf(constraint) : VEXGeoFactory_var();
  if (!factory)
    return;
  VEXCurve* curve = nullptr;
  unsigned char created = 0;
  VEXCrvLimits limits;
  GetCstTargetCurve(constraint, curve, created, limits, target);
  // Without a target curve or a single vertex the parameter keeps the value it came with.
  if (const VEXVertex* vertex = curve ? VertexOf(point) : nullptr) {
    VEXCrvParam on;
    GetCstParamOfProjection(factory, vertex->GetPoint(), curve, on);
    param = on.GetParam();
  }
  RemoveCreated(factory, curve, created);
}

void GetCstParamOfProjection(VEXGeoFactory* factory, VEXPoint* point, VEXCurve* curve, VEXCrvParam& param) {
  if (factory && point && curve)
    VEXXHContext::Run([&] {
      // The projection is the nearest point of the curve, whose parameter is taken. Null input
      // leaves the output as it is.
      const std::unique_ptr<VEXDistanceMinPtCrv> distance(VEXCreateDistanceMin(factory, point, curve));
      param = distance->GetParam();
    });
}

HRESULT KyProjectLimits(VEXCurve* from, const VEXCrvParam& start, const VEXCrvParam& end, VEXCurve* onto,
                        VEXCrvParam& ontoStart, VEXCrvParam& ontoEnd) {
  const auto factory = GetCurrentGeoFactory();
  if (!factory)
    return E_FAIL;
  // S_OK does not tell that the parameters were set: without one of the curves they stay as they
  // were.
  if (!from || !onto)
    return S_OK;
  const bool done = VEXXHContext::Run([&] {
    const auto foot = [&](const VEXCrvParam& param) {
      const std::unique_ptr<VEXDistanceMinPtCrv> distance(VEXCreateDistanceMin(factory, from->EvalPoint(param), onto));
      return distance->GetParam();
    };
    // The ends are projected one by one and not sorted. Where the curves run in opposite
    // directions, the start comes out above the end.
    ontoStart = foot(start);
    ontoEnd = foot(end);
  });
  return done ? S_OK : E_FAIL;
}

namespace {

/// The line of constant parameter through the middle of a curve, across the whole surface.
VEXPLine* LineAlong(VEXGeoFactory& factory, const VEXPCurve& curve) {
  VEXSurface* surface = curve.GetSurface();
  VEXSurLimits box, limits;
  curve.GetBox(box);
  surface->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh, u0, v0, u1, v1;
  box.GetExtremities(uLow, vLow, uHigh, vHigh);
  limits.GetExtremities(u0, v0, u1, v1);
  // The direction with the smaller spread is held at its middle. A box with u from 2 to 4 and v
  // from 0 to 10 gives a line at u = 3 over the full v range of the surface; equal spreads also
  // hold u.
  if (vHigh - vLow >= uHigh - uLow)
    u0 = u1 = (uLow + uHigh) / 2;
  else
    v0 = v1 = (vLow + vHigh) / 2;
  return factory.CreatePLine(surface, surface->CreateParam(u0, v0), surface->CreateParam(u1, v1));
}

} // namespace

void GetNormalProjectionCurveAndLimits(VEXGeoFactory* factory, VEXCurve* curve, VEXFace* face, VEXPCurve*& line,
                                       VEXCrvLimits& limits) {
  if (!factory || !curve || !face)
    return;
  VEXXHContext::Run([&] {
    constexpr double tolerance = 0.1;
    VEXCrvLimits ofCurve, ofLine, ofProjected;
    VEXSurLimits ofSurface;
    curve->GetLimits(ofCurve);
    face->GetSurface()->GetLimits(ofSurface);
    const std::unique_ptr<VEXProjection> projection(
        VEXCreateProjection(factory, nullptr, curve, ofCurve, face->GetSurface(), ofSurface));
    if (!projection->GetNumberOfSolutions())
      return;
    const VEXTemporary<VEXPCurve> projected(projection->GetCurve());
    VEXTemporary<VEXPCurve> found(LineAlong(*factory, *projected));
    found->GetLimits(ofLine);
    projected->GetLimits(ofProjected);
    // The line stands for the projection only if the two coincide within the tolerance. A curve
    // that crosses the surface at a slant fails here, and the outputs stay unchanged.
    const std::unique_ptr<VEXTryConfusionCrvCrv> same(
        VEXCreateTryConfusionCrvCrv(factory, nullptr, found, ofLine, projected, ofProjected, tolerance));
    VEXCrvParam start, end;
    if (!same->GetConfusion() || FAILED(ComputeInitialLimits(factory, curve, found, start, end)))
      return;
    // Kept only now that the ends are known, since the returns above rely on the temporary to
    // remove the line.
    line = found.Keep();
    limits = LimitsBetween(start, end);
  });
}
