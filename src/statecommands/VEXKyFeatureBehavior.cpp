/*
 * Builds a table of feature types, each with the attributes that may be replaced and the
 * interfaces that a replacement may have, and answers questions from it. The constructor fills the
 * table in three steps and later methods only read it. Names are matched exactly and the first
 * entry wins. A type with no attributes still says something: it is known, but has no input to
 * replace, which is a different answer from that for an unknown type.
 */
#include "VEXKyFeatureBehavior.h"

#include <algorithm>

#include "VEXCurve.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIREdge.h"
#include "VEXIRSur.h"
#include "VEXKyFeatureVocabulary.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXLine.h"
#include "VEXPlane.h"
#include "VEXPoint.h"
#include "VEXSurface.h"

namespace {

using Zero = VEXIMfZeroDimResult;
using Mono = VEXIMfMonoDimResult;
using Bi = VEXIMfBiDimResult;

// The list holds the addresses of the interfaces' own identifiers, not copies, so whoever gets it
// must neither delete them nor write through them. The order is that of the arguments: Any<Zero,
// VEXPoint>() gives Zero first.
template <class... Interfaces> VEXRawCollPV Any() {
  VEXRawCollPV identifiers;
  (identifiers.Append(const_cast<GUID*>(&Interfaces::ClassId())), ...);
  return identifiers;
}

} // namespace

VEXKyFeatureBehavior::VEXKyFeatureBehavior() {
  AddShapes();
  AddRelations();
  AddAnalyses();
}

void VEXKyFeatureBehavior::AddShapes() {
  // The first three lists also take plain geometry, the last three only results of one dimension.
  // So a "Guide" of the sweep may be a VEXLine, while "SpecToUntrim" of the curve untrim asks for
  // Mono alone.
  const VEXRawCollPV wire = Any<Mono, VEXCurve, VEXLine>(), sheet = Any<Bi, VEXSurface>(),
                     point = Any<Zero, VEXPoint>(), anySheet = Any<Bi>(), anyWire = Any<Mono>(), anyPoint = Any<Zero>();
  // This assignment replaces the whole table, so AddShapes has to run before the other two steps,
  // which append to it.
  _types = {
      {VEXKyFrfSweepFeatType,
       {{"Profile", wire},
        {"ProfileComponent", wire},
        {"Spine", wire},
        {"SpineComponent", wire},
        {"Guide", wire},
        {"GuideComponent", wire},
        {"ReferenceProfiles", wire},
        {"ReferenceProfilesComponent", wire},
        {"ProfileSupport", sheet},
        {"SpineSupport", sheet},
        {"GuideSupport", sheet},
        {"ReferenceProfilesSupport", sheet}}},
      {VEXKyQMLoftFeatType,
       {{"Profiles", wire}, {"Guides", wire}, {"ProfilesSupports", sheet}, {"GuidesSupports", sheet}}},
      {VEXKy3DCurveFeatType,
       {{"ConstructionPoints", point},
        {"Supports", Any<Zero, Mono, Bi>()},
        {"ExistingSupport", Any<Zero, Mono, Bi>()}}},
      {VEXKyCrvFilletFeatType, {{"OriginalCurves", wire}}},
      {VEXKyUntrimFeatType, {{"SpecToUntrim", anySheet}}},
      {VEXKyCrvUntrimFeatType, {{"SpecToUntrim", anyWire}}},
      {VEXKyFillFeatType,
       {{VEXKyFillFeatBoundAttr, wire},
        {VEXKyFillFeatBoundaryWireAttr, wire},
        {VEXKyFillFeatBoundarySupportAttr, Any<Bi, VEXSurface, VEXPlane>()},
        {VEXKyFillFeatConstraintAttr, point}}},
      {VEXKyIsoparamCurveFeatType,
       {{"Support", anySheet},
        {"Position", anyPoint},
        {"Direction", Any<VEXLine, Mono>()},
        {"ChildrenList", Any<Zero, VEXLine>()}}},
      {VEXKyTopoFilletFeatType,
       {{"SelSet1", anySheet},
        {"SelSet2", anySheet},
        {"SelSet3", anyWire},
        {"SelSet4", anyWire},
        {"SelSet5", anyWire},
        {"PointOnSpine", anyPoint},
        {"SelListEdgeFillet", Any<VEXIREdge, VEXIRSur>()}}},
      {VEXKyTopoTypeFeatType, {{"ChildrenList", Any<Bi, Mono, Zero>()}}},
      {VEXKyIntersectPhkFeatType, {{"ToIntersect1", Any<Bi, Mono>()}, {"ToIntersect2", Any<Bi, Mono>()}}},
      {VEXKyPatchFeatType,
       {{"ReferenceSupport", Any<Bi, Mono, VEXPlane, VEXSurface>()},
        {"Point1", anyPoint},
        {"Point2", anyPoint},
        {"Point3", anyPoint},
        {"Point4", anyPoint}}},
  };
}

void VEXKyFeatureBehavior::AddRelations() {
  // The level is asked once, while the object is built. Without it the break type is missing from
  // the table, so a lookup treats it like an unknown type and leaves the caller's list alone.
  if (VEXKyRWQLevelManager::GetKyBreakFeature())
    _types.push_back(
        {VEXKyBreakSurfaceFeatType, {{"CutElement", Any<Bi>()}, {"CuttingElement", Any<Mono, VEXIREdge>()}}});
  _types.push_back({VEXKyContinuityCstFeatType, {{"elts", Any<Mono, Bi>()}}});
  _types.push_back(
      {VEXKyCstMatchFeatType,
       {{"elts", Any<Mono, Bi>()}, {"ProjectionSupport", Any<VEXPlane>()}, {"OffsetDir", Any<VEXLine>()}}});
  // Listed with no attributes on purpose: the type stays known, and GetReplacableIID empties the
  // caller's list for it.
  _types.push_back({VEXKyIntersectionFeatType, {}});
  _types.push_back({VEXKyDirectionOnGeomFeatType, {{"GeometrySupport", Any<Mono>()}}});
}

/// None of their inputs may be replaced.
void VEXKyFeatureBehavior::AddAnalyses() {
  // They have to be listed all the same: Knows finds them here, and without an entry
  // GetReplacableIID would leave old identifiers in the caller's list instead of emptying it.
  for (const VEXUnicodeString& analysis : {VEXKyReflectLinesFeatType,
                                           VEXKyInflectionLinesFeatType,
                                           VEXKyCuttingPlaneFeatType,
                                           VEXKyDynCurvatureFeatType,
                                           VEXKyDynDistanceFeatType,
                                           VEXKyConnectCheckerFeatType,
                                           VEXKyCurveCCKFeatType,
                                           VEXKyDynDraftFeatureType,
                                           VEXKyDynSurfCurvFeatureType,
                                           VEXKyHighlightLinesFeatType,
                                           VEXKyEnvironmentMappingFeatType,
                                           VEXKyIsoparamAnalysisFeatType,
                                           VEXKyModelQualityCheckerFeatType,
                                           VEXKyIsophotesMappingFeatType,
                                           VEXKyVisualSymmetryFeatType,
                                           VEXKySingleLightBandFeatType,
                                           VEXKyCuttingPlanesFeatType,
                                           VEXKyPorcupineCurvatureFeatType,
                                           VEXKyCCKAnalysisFeatType,
                                           VEXKyQMSMainCCKAnalysisFeatType,
                                           VEXKyMainMirrorAnalysisFeatType,
                                           VEXKyMainCuttingPlaneAnalysisFeatType})
    _types.push_back({analysis, {}});
}

// The result points into _types, so it holds only as long as the table is neither changed nor
// destroyed. Null means that the type is unknown.
const VEXKyFeatureBehavior::Type* VEXKyFeatureBehavior::Find(const VEXUnicodeString& type) const {
  const auto found = std::ranges::find(_types, type, &Type::name);
  return found == _types.end() ? nullptr : &*found;
}

void VEXKyFeatureBehavior::GetReplacableIID(const VEXUnicodeString& type, const VEXUnicodeString& attribute,
                                            VEXRawCollPV& interfaces) const {
  const Type* known = Find(type);
  if (!known)
    return;
  // With no attributes the search below finds nothing, so the list stays empty.
  if (known->attributes.empty())
    interfaces.RemoveAll();
  // A hit replaces the list as a whole, it doesn't add to it: VEXKyFillFeatConstraintAttr of the
  // fill type gives Zero and VEXPoint, whatever stood there before. An unlisted attribute of the
  // same type leaves the caller's entries.
  const auto found = std::ranges::find(known->attributes, attribute, &Attribute::name);
  if (found != known->attributes.end())
    interfaces = found->interfaces;
}

bool VEXKyFeatureBehavior::Knows(const VEXISpecObject_var& feature) const {
  // The table is asked first, by the exact type name. Only a miss leads to the class test, which
  // also accepts classes derived from the late type. A null feature is unknown.
  return feature && (Find(feature->GetType()) || feature->GetImpl()->IsAKindOf(VEXKyQMSMainLTType.ConvertToChar()));
}
