// Features that stand for what was picked, or extract it.

#include "LifeCycleObject.h"
#include "VEXIBRepAccess.h"
#include "VEXICatalogManager.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIMfBRep.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIPHKFactory.h"
#include "VEXIPrtContainer.h"
#include "VEXIStructureAnalyse.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyFeatureVocabulary.h"
#include "VEXKyModelServices.h"
#include "VEXXHContext.h"

namespace {

/// What was picked: a cell of a feature, or a feature.
struct Picked {
  // Reads the path once, so that the tests and makers handed to Reach work on the same data. With
  // no access in the path the other fields stay empty. Without a selected cell the dimension falls
  // back to 2, so faces are gathered.
  explicit Picked(VEXPathElement* path) : access(path ? path->Search(VEXIBRepAccess::ClassId()) : nullptr) {
    if (!access)
      return;
    body = VEXBody_var::Take(access->GetBody());
    cell = VEXCell_var::Take(access->GetSelectedCell());
    support = access->GetFeature();
    if (body)
      body->GetAllCells(alike, cell ? cell->GetDimension() : 2);
  }
  VEXIBRepAccess_var access;
  VEXBody_var body;
  VEXCell_var cell;
  VEXISpecObject_var support;
  // The body's cells of the picked cell's dimension, the picked one included. An edge picked on a
  // box gives 12 entries; the border of a lone disc gives 1.
  VEXListPtrVEXCell alike;
};

// Two null features do not count as the same, so the loop in TakeWhole ends as soon as a fallback
// gives nothing.
bool AreSame(const VEXISpecObject_var& one, const VEXISpecObject_var& other) {
  return one && other && one->IsEqual(other);
}

/// The only cell stands for its feature, which then stands on what it was made from.
bool TakeWhole(const Picked& picked, VEXISpecObject_var& feature, VEXISpecObject_var& support) {
  feature = picked.access->GetSelectedFeature();
  support = picked.support;
  // Asks for fallback 1, then 2, but goes on only while the support is still the feature itself.
  for (int fallback = 1; fallback <= 2 && AreSame(support, feature); ++fallback)
    support = picked.access->GetFallbackFeature(fallback);
  // Both fallbacks may still name the feature. An empty support then lets Reach look for one among
  // the components.
  if (AreSame(support, feature))
    support = VEXISpecObject_var();
  return bool(feature);
}

// A support that is already set is kept: the structure is then built from null and the list stays
// empty. Just one surface makes a clear choice; with 0 or 2 the support is left as it was.
bool FindSupportAmongComponents(const VEXISpecObject_var& feature, VEXISpecObject_var& support) {
  const VEXIStructureAnalyse_var structure(support ? VEXISpecObject_var() : feature);
  VEXListValVEXISpecObject_var surfaces;
  if (structure)
    structure->GetComponents(VEXIMfBiDimResult::ClassName(), surfaces);
  if (surfaces.Size() != 1)
    return false;
  support = surfaces[1];
  return true;
}

/// A feature that stands for the picked cell; its support becomes the one that it names itself.
VEXISpecObject_var StandFor(const Picked& picked, VEXIKyFeaturesFactory& factory, VEXISpecObject_var& support) {
  // Writes the caller's support even when no feature can be made, so a caller that gives up has to
  // clear it again.
  support = picked.support;
  const VEXISpecObject_var brep =
      support && picked.cell ? factory.CreateBRepFeature(picked.cell, support) : VEXISpecObject_var();
  if (const VEXIMfBRep_var cells(brep); cells)
    support = cells->GetSupport();
  return brep;
}

// Does nothing for a null feature, so failed creations can be passed in unchecked.
void RemoveFeature(const VEXISpecObject_var& feature) {
  if (const LifeCycleObject_var life(feature); life)
    life->remove();
}

/// Updates an extract, the second time without following its neighbours; false and gone when both fail.
bool Complete(const VEXISpecObject_var& extract, VEXIPHKExtractSolide& definition,
              VEXIPHKExtractSolidePropag propagation) {
  constexpr VEXIPHKExtractSolidePropag cellAlone = 3;
  if (VEXXHContext::Run([&] { extract->Update(nullptr); }))
    return true;
  // A second try makes sense only if the first used another mode. GetSpecFromPath passes 2, so its
  // failed update is repeated with 3; a caller that passed 3 goes straight to the removal.
  if (propagation != cellAlone) {
    definition.SetPropagation(cellAlone);
    if (VEXXHContext::Run([&] { extract->Update(nullptr); }))
      return true;
  }
  RemoveFeature(extract);
  return false;
}

/// Both ways to reach a feature go this way; make is asked for one that stands for a single cell of several.
template <class IsPart, class Make>
unsigned char Reach(VEXPathElement* path, VEXISpecObject_var& feature, VEXISpecObject_var& support, int& created,
                    IsPart isPart, Make make) {
  // Emptied before the path is read, so an early return 0 leaves no results of an earlier call.
  feature = support = VEXISpecObject_var();
  created = 0;
  const Picked picked(path);
  // Four cases in order: no access takes the feature in the path; an access without a body fails;
  // a part, or a cell without a selected feature, is made anew; otherwise the existing feature is
  // used. Only the third can set created to 1.
  if (!picked.access)
    feature = GetFeature(path);
  else if (!picked.body)
    return 0;
  else if (isPart(picked) || !picked.access->GetSelectedFeature()) // as the only border of a disc
    created = bool(feature = make(picked));
  else
    TakeWhole(picked, feature, support);
  if (!feature)
    return 0;
  // Has to follow the choice of the feature, whose components it searches. The result is ignored,
  // because a feature without a support is still a success.
  FindSupportAmongComponents(feature, support);
  return 1;
}

} // namespace

unsigned char GetBrepWithSupportFromPath(VEXPathElement* path, VEXIKyFeaturesFactory* factory, VEXISpecObject_var& brep,
                                         VEXISpecObject_var& support, int& created) {
  if (!factory)
    return 0;
  // The lambda writes to the same support variable that Reach received, which is how the support
  // found in StandFor gets back to the caller.
  return Reach(
      path, brep, support, created, [](const Picked& picked) { return picked.alike.Size() >= 2; },
      [&](const Picked& picked) { return StandFor(picked, *factory, support); });
}

unsigned char GetExtractedSpecFromPath(VEXPathElement* path, VEXIKyFeaturesFactory* factory, VEXIPHKFactory* shapes,
                                       VEXIPHKExtractSolidePropag propagation, VEXISpecObject_var& extracted,
                                       VEXISpecObject_var& support, int& created) {
  if (!factory || !shapes)
    return 0;
  // Here a body with several domains also counts as a part. A body of one face and one loose wire
  // has a single face, yet two domains, so the face is extracted.
  return Reach(
      path, extracted, support, created,
      [](const Picked& picked) { return picked.alike.Size() >= 2 || picked.body->GetNumberOfDomains() > 1; },
      [&](const Picked& picked) {
        const VEXISpecObject_var brep = StandFor(picked, *factory, support);
        const auto definition =
            VEXIPHKExtractSolide_var::Take(brep ? shapes->CreateExtract(brep, propagation) : nullptr);
        const VEXISpecObject_var extract(definition);
        // When Complete fails it has already removed the extract, so only the feature beneath it
        // is left to undo.
        if (extract && Complete(extract, *definition, propagation))
          return extract;
        RemoveFeature(brep);
        support = VEXISpecObject_var();
        return VEXISpecObject_var();
      });
}

HRESULT GetSpecFromPath(VEXPathElement* path, VEXISpecObject_var& extracted, VEXISpecObject_var& support,
                        unsigned char& created) {
  // A null path leaves extracted empty, but support and created keep the caller's values.
  extracted = VEXISpecObject_var();
  if (!path)
    return E_FAIL;
  const auto factory = VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr));
  const VEXIPrtContainer_var part = GetPartContainer(nullptr);
  const VEXIContainer_var container = part ? part->GetContainer() : VEXIContainer_var();
  // The catalogue is opened before the factory is asked for features. What the call returns is
  // taken and released at once.
  if (const VEXICatalogManager_var catalogues(container); catalogues)
    VEXBaseUnknown_var::Take(catalogues->OpenCatalogue(VEXKyFeaturesSUCatName, VEXIContainer::ClassName()));
  int made = 0;
  // Without a part the container is null and so is the shape factory, which makes this call return
  // 0 and the result E_FAIL.
  const bool found =
      GetExtractedSpecFromPath(path, factory, VEXIPHKFactory_var(container), 2, extracted, support, made);
  created = made != 0;
  if (!found)
    extracted = VEXISpecObject_var();
  return found ? S_OK : E_FAIL;
}

// Drops the support and the created flag. Use the longer form when it matters whether the feature
// is new and may have to be removed again.
HRESULT GetSpecFromPath(VEXPathElement* path, VEXISpecObject_var& extracted) {
  VEXISpecObject_var support;
  unsigned char created = 0;
  return GetSpecFromPath(path, extracted, support, created);
}
