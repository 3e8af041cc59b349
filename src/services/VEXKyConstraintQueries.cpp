// Kinds and continuity of match constraints.

#include <memory>

#include "VEXIGeometricalElement.h"
#include "VEXIKyFeatureModelingProxy.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXISpecAttrAccess.h"
#include "VEXKyConstraintElements.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXPlane.h"

// Answers questions about a match constraint: its kind, the continuity it asks for, what is asked
// on the opposite border, and whether its source and target may change places.
// VEXKyConstraintElements decides which element is source and which is target. Continuity travels
// as a bit mask that GetConstraintContinuity selects and GetMaxContinuity turns into a level. For
// the opposite side, the constraint's own Borders are kept while those of other constraints that
// point to the same feature are built one by one and compared with them.
int GetMatchConstraintType(const VEXIKyCstMatch_var& constraint) {
  if (!constraint)
    return 0;
  const VEXKyConstraintElements elements(constraint);
  unsigned char plane = 0;
  constraint->GetPlaneTarget(plane);
  const VEXFace* face = plane == 1 ? VEXKyOnlyCellOf<VEXFace>(elements.target) : nullptr;
  if (face && dynamic_cast<VEXPlane*>(face->GetSurface()))
    return 3;
  const VEXISpecObject_var designated =
      elements.source ? elements.source->GetDesignatedFeature() : VEXISpecObject_var();
  return VEXIMfBiDimResult_var(designated) ? 2 : VEXIMfMonoDimResult_var(designated) ? 1 : 0;
}

void GetConstraintContinuity(const VEXIKyCstMatch_var& constraint, int& mask, int& level, int& side) {
  if (constraint) {
    int first = 0, second = 0;
    constraint->GetFirstContinuity(first);
    constraint->GetSecondContinuity(second);
    VEXListValVEXISpecObject_var features;
    constraint->GetFeatures(features);
    // Two features make the second mask count even if the first is set. With a first of 1 and a
    // second of 2 and no such pair, the larger is taken: mask 2, side 2 and, below, level 1.
    if (features.Size() == 2 || (!first && second))
      mask = second, side = 0;
    else if (first && !second)
      mask = first, side = 1;
    else
      mask = std::max(first, second), side = 2;
  }
  // Runs for a null constraint as well, and then reads the mask that the caller passed in.
  level = GetMaxContinuity(mask);
}

int GetMaxContinuity(int mask) {
  // The highest set bit from 3 down to 0 is the level: mask 5 has bits 0 and 2 and gives 2. Mask 0
  // gives -1, and so does 16, whose bit is not looked at.
  for (int level = 3; level >= 0; --level)
    if (mask & 1 << level)
      return level;
  return -1;
}

namespace {

/// The border curves of a match constraint and the features that own them, for as long as they are compared.
class Borders {
public:
  explicit Borders(const VEXIKyCstMatch_var& constraint)
      : _factory(VEXGeoFactory_var::Take(GetGeometricalFactory(GetDocumentFromSpec(VEXISpecObject_var(constraint))))) {
    const VEXKyConstraintElements elements(constraint);
    int ownTarget = 0;
    if (constraint)
      constraint->GetTargetElementFlag(ownTarget);
    sourceFeature = VEXKyOwnerOf(elements.source);
    // Without the flag the target feature stays empty, and FindOppositeLevel then leaves the
    // target level as it was.
    if (ownTarget)
      targetFeature = VEXKyOwnerOf(elements.target);
    VEXCrvLimits onSource, onTarget;
    GetSurfaceMatchCurvesAndLimits(constraint, source, _createdSource, onSource, _target, _createdTarget, onTarget, 1);
    // The curve is kept twice: as it came, for removal, and as a curve on a surface, for
    // comparison, which is null for other kinds.
    target = dynamic_cast<VEXPCurve*>(_target);
  }
  ~Borders() {
    if (_factory && _createdSource && source)
      _factory->Remove(source, 0);
    if (_factory && _createdTarget && _target)
      _factory->Remove(_target, 0);
  }
  Borders(const Borders&) = delete;
  Borders& operator=(const Borders&) = delete;

  /// Whether one of its borders lies opposite to this one of a feature.
  bool IsOpposite(const VEXISpecObject_var& feature, VEXPCurve* border) const {
    // The feature may be the source in one constraint and the target in another, so owner and
    // curve are tested as a pair on both sides.
    const auto isIt = [&](const VEXISpecObject_var& owner, VEXPCurve* curve) {
      return owner && owner->IsEqual(feature) && curve && AreOppositeCurves(curve, border);
    };
    return isIt(sourceFeature, source) || isIt(targetFeature, target);
  }

  VEXISpecObject_var sourceFeature, targetFeature;
  VEXPCurve *source = nullptr, *target = nullptr;

private:
  VEXGeoFactory_var _factory;
  VEXCurve* _target = nullptr;
  unsigned char _createdSource = 0, _createdTarget = 0;
};

/// The level that other constraints of a feature ask for on the border opposite to this one.
void FindOppositeLevel(const VEXIKyCstMatch_var& constraint, const VEXISpecObject_var& feature, VEXPCurve* border,
                       int& level) {
  const VEXISpecAttrAccess_var attributes(feature);
  if (!attributes || !border)
    return;
  // The list is released here and may be null, which the loop tests each time round.
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> users(
      attributes->GetPointingObjects(VEXIKyCstMatch::ClassName()));
  for (int i = 1; users && i <= users->Size(); ++i) {
    const VEXIKyCstMatch_var other((*users)[i]);
    // The constraint itself is among the users and is skipped. The temporary Borders ends with
    // this condition, so curves made for one user are removed before the next is looked at.
    if (!other || other->IsEqual(constraint) || !Borders(other).IsOpposite(feature, border))
      continue;
    int mask = 0, side = 0;
    // Each match overwrites the level, so the last one counts; without a match the caller's value
    // stays.
    GetConstraintContinuity(other, mask, level, side);
  }
}

} // namespace

void GetOppositeSideConinuity(const VEXIKyCstMatch_var& constraint, int& sourceLevel, int& targetLevel) {
  const Borders own(constraint);
  FindOppositeLevel(constraint, own.sourceFeature, own.source, sourceLevel);
  FindOppositeLevel(constraint, own.targetFeature, own.target, targetLevel);
}

int GetCstSourceDimension(const VEXIKyCstMatch_var& constraint) {
  const VEXKyConstraintElements elements(constraint);
  // One is added to the dimension of the element, so an edge, of dimension 1, gives 2.
  return elements.source ? elements.source->GetDimension() + 1 : 0;
}

unsigned char IsOffsetGapMode(const VEXIKyCstMatch_var& constraint) {
  if (!constraint)
    return 0;
  int gap = 0, first = 0, second = 0;
  constraint->GetGapMode(gap);
  constraint->GetFirstContinuity(first);
  constraint->GetSecondContinuity(second);
  // Bit 1 of the second mask must be set and bit 0 clear, whatever the higher bits are: 6 & 3 is 2
  // and passes, 3 & 3 is 3 and does not.
  return (second & 3) == 2 && first == 0 && (gap == 2 || gap == 3);
}

namespace {

/// Whether the only cell of an element is an edge that runs inside its surface.
bool IsInsideSurface(const VEXIMfBRep_var& element) {
  auto* edge = VEXKyOnlyCellOf<VEXEdge>(element);
  auto* curve = dynamic_cast<VEXPCurve*>(edge ? GetRefCurve(edge) : nullptr);
  return curve && !IsAKindOfSurfaceBorder(curve);
}

/// Whether a target could be moved like the source: one polynomial cell of the same dimension.
bool CanBeSource(const VEXIMfBRep_var& target, int dimension) {
  const VEXISpecObject_var feature = VEXKyOwnerOf(target);
  // Such a feature is exempt from the test for being modifiable and from the look at its body
  // below.
  const bool isModeling = bool(VEXIKyFeatureModelingProxy_var(feature));
  ErrorType why;
  if (!IsFeatureModifiable(feature, why) && !isModeling)
    return false;
  if (VEXKyCellsOf(target).Size() > 1)
    return false;
  // A dimension of -1, for a source that is neither surface nor curve, passes this test.
  if (feature &&
      ((dimension == 2 && !VEXIMfBiDimResult_var(feature)) || (dimension == 1 && !VEXIMfMonoDimResult_var(feature))))
    return false;
  const VEXIGeometricalElement_var element(feature);
  if (!element || isModeling)
    return true;
  VEXBody* body = nullptr;
  VEXXHContext::Run([&] { body = element->GetBody(); });
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells, dimension);
  // A body that could not be read refuses the inversion, as does one with more than one cell of
  // this dimension.
  return body && cells.Size() <= 1 && IsANupbsBody(body, 1);
}

} // namespace

unsigned char IsBasicSurfaceNeeded(const VEXIKyCstMatch_var& constraint) {
  return IsInsideSurface(VEXKyConstraintElements(constraint).source);
}

unsigned char IsInversionPossible(const VEXIKyCstMatch_var& constraint) {
  if (!constraint)
    return 1;
  // Extra elements on either side rule out an inversion before the target is looked at.
  VEXBaseUnknown_var extra, another;
  constraint->GetFirstExtraElement(extra);
  constraint->GetSecondExtraElement(another);
  if (extra || another)
    return 0;
  const VEXKyConstraintElements elements(constraint);
  if (!elements.target)
    return 1;
  const VEXISpecObject_var source = VEXKyOwnerOf(elements.source);
  const int dimension = VEXIMfBiDimResult_var(source) ? 2 : VEXIMfMonoDimResult_var(source) ? 1 : -1;
  if (!CanBeSource(elements.target, dimension))
    return 0;
  unsigned char basic = 0;
  constraint->GetBasicSurface(basic);
  // A target edge inside its surface would become the source, so it is accepted only if the basic
  // surface is already in use.
  return basic || !IsInsideSurface(elements.target);
}
