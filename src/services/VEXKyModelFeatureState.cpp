// The state of features: shown, modifiable, the same, how high their dimension is.

#include "VEXBRepAccess.h"
#include "VEXBRepDecode.h"
#include "VEXCldBody.h"
#include "VEXCloudOfPoints.h"
#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXGmoUtilitiesServices.h"
#include "VEXIGeometricalElement.h"
#include "VEXIInputDescription.h"
#include "VEXIKyDynAnalysisRootNode.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIMechanicalImportInternal.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIMf3DBehavior.h"
#include "VEXIMfBRep.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIModelEvents.h"
#include "VEXIProperty.h"
#include "VEXIPrtPart.h"
#include "VEXISpecAttrAccess.h"
#include "VEXIUpdateError.h"
#include "VEXIVisProperties.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXMmiImplementServicesAccess.h"
#include "VEXModelNotifications.h"
#include "VEXPlane.h"
#include "VEXXHContext.h"

namespace {

// The event goes out after the change has been accepted; a refused change ends without one. The
// earlier state is whatever the caller states, as it is not read here.
HRESULT SetShow(const VEXISpecObject_var& feature, VEXIVisProperties& properties, VEXShowAttribut now,
                VEXShowAttribut before) {
  VEXVisPropertiesValues values;
  values.SetShow(now);
  if (FAILED(properties.SetPropertiesAtt(values, VEXIVisProperties::Show)))
    return S_OK;
  if (const VEXIModelEvents_var events(feature); events) {
    VEXModifyShowAttribut event(feature, now, before, 0);
    events->Dispatch(event);
  }
  return S_OK;
}

// Without visual properties show is left alone, so callers give it a starting value that holds
// when nothing can be read.
HRESULT ReadShow(const VEXBaseUnknown_var& object, VEXShowAttribut& show) {
  const VEXIVisProperties_var properties(object);
  if (!properties)
    return E_NOINTERFACE;
  VEXVisPropertiesValues values;
  const HRESULT result = properties->GetPropertiesAtt(values, VEXIVisProperties::Show);
  return FAILED(result) ? result : values.GetShowAttr(show);
}

// Takes over the reference that GetFather returns. The feature must not be null.
VEXISpecObject_var FatherOf(const VEXISpecObject_var& feature) {
  return VEXISpecObject_var::Take(feature->GetFather());
}

} // namespace

HRESULT HideSpec(const VEXISpecObject_var& feature) {
  const VEXIVisProperties_var properties(feature);
  VEXShowAttribut show = VEXShown;
  // A feature known to be hidden is skipped, which spares listeners an empty event. If the state
  // cannot be read, the feature is hidden all the same.
  if (properties && (FAILED(ReadShow(VEXBaseUnknown_var(feature), show)) || show != VEXHidden))
    SetShow(feature, *properties, VEXHidden, VEXShown);
  return S_OK;
}

HRESULT ShowSpec(const VEXISpecObject_var& feature) {
  // Unlike HideSpec, this does not read the state first, so a feature that is already shown is set
  // again and announced too.
  if (const VEXIVisProperties_var properties(feature); properties)
    SetShow(feature, *properties, VEXShown, VEXHidden);
  return S_OK;
}

HRESULT GetAnalysisShowAttribute(const VEXISpecObject_var& analysis, VEXShowAttribut& show) {
  // An analysis that is null or has no father counts as hidden, and the call still succeeds.
  show = VEXHidden;
  VEXISpecObject_var father = analysis ? FatherOf(analysis) : VEXISpecObject_var();
  if (!father)
    return S_OK;
  show = VEXShown;
  // Climbs while the fathers are root nodes and stops at the first of another kind. One hidden
  // node on the way hides the analysis, whatever its own attribute says.
  for (; father && VEXIKyDynAnalysisRootNode_var(father); father = FatherOf(father)) {
    // Reset for each father, so one whose state cannot be read counts as shown and the climb goes
    // on.
    VEXShowAttribut above = VEXShown;
    const HRESULT result = ReadShow(VEXBaseUnknown_var(father), above);
    if (above == VEXHidden) {
      show = VEXHidden;
      return result;
    }
  }
  // Reached when no root node above is hidden; the analysis then decides for itself. If it has no
  // visual properties, show stays VEXShown and E_NOINTERFACE is returned.
  return ReadShow(VEXBaseUnknown_var(analysis), show);
}

// Without a root node show is not touched and E_FAIL is returned.
HRESULT GetAnalysisRootNodeShowAttribute(VEXShowAttribut& show, VEXDocument* document) {
  const auto root = VEXIKyDynAnalysisRootNode_var::Take(GetKyDynAnalysisRootNode(document));
  return root ? ReadShow(VEXBaseUnknown_var(root), show) : E_FAIL;
}

unsigned char IsFeatureModifiable(const VEXISpecObject_var& feature, ErrorType& error) {
  // Sets the reason and gives the 0 to return, so a refusal with a reason takes one line.
  const auto refuse = [&error](ErrorType why) {
    error = why;
    return 0;
  };
  if (!feature)
    return refuse(ErrorType::NoElement);
  // Set before the tests below, because a missing part or active part returns 0 without a reason.
  // Callers must therefore go by the return value, not by the error alone.
  error = ErrorType::None;
  const VEXIMechanicalFeature_var mechanical(feature);
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  const VEXISpecObject_var part = mechanical ? mechanical->GetPart() : VEXISpecObject_var();
  const VEXBaseUnknown_var active =
      editor ? editor->GetUIActivePath().Search(VEXIPrtPart::ClassId()) : VEXBaseUnknown_var();
  if (!part || !active)
    return 0;
  // The feature must belong to the part that the user is working in; being modifiable in its own
  // part is not enough.
  if (!part->IsEqual(active))
    return refuse(ErrorType::DatumNotInTheActivePart);
  // A feature without 3D behaviour is treated like one that is no datum: both are refused as
  // results.
  if (const VEXIMf3DBehavior_var behaviour(feature); !behaviour || FAILED(behaviour->IsDatum()))
    return refuse(ErrorType::DatumIsAResultFeature);
  // Stays 0 for a feature without properties, which then passes the bridge test.
  int bridge = 0;
  if (const VEXIProperty_var property(feature); property)
    property->GetValue("datum_with_bridge", bridge);
  if (VEXIMechanicalImportInternal_var(feature) || bridge == 1)
    return refuse(ErrorType::DatumSharedWithSeveralDocuments);
  return 1;
}

unsigned char IsBodyModifiable(const VEXISpecObject_var& feature) {
  // The reason for a refusal is not passed on; callers that need it use IsFeatureModifiable.
  ErrorType error;
  if (!IsFeatureModifiable(feature, error))
    return 0;
  VEXListValVEXISpecObject_var dependents;
  if (const VEXIGeometricalElement_var element(feature); element)
    element->GetDependents(dependents);
  // One dependent is enough to refuse.
  if (dependents.Size())
    return 0;
  const VEXISpecAttrAccess_var attributes(feature);
  if (!attributes)
    return 1;
  // The returned list belongs to this function, hence the owning pointer.
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> pointing(
      attributes->GetPointingObjects(VEXISpecObject::ClassName()));
  // One pointing object is tolerated, two are not. A null list counts as empty, as does a feature
  // without attribute access above.
  return !pointing || pointing->Size() < 2;
}

unsigned char IsFeatureAbsorbed(const VEXISpecObject_var& feature) {
  if (!feature || !VEXGmoUtilitiesServices::IsFeatureInShapeBody(feature))
    return 0;
  const auto sets = VEXVar<VEXMmiSetServices>::Take(VEXMmiImplementServicesAccess::CreateMmiSetServices());
  const auto absorption =
      VEXVar<VEXMmiAbsorptionServices>::Take(VEXMmiImplementServicesAccess::CreateMmiAbsorptionServices());
  VEXListValVEXISpecObject_var absorbing;
  // Both services are tested before use, since the chain stops at the first failure. A failed
  // query and an empty list both mean not absorbed.
  return sets && absorption && SUCCEEDED(absorption->GetAbsorbing(feature, sets->GetSet(feature), absorbing)) &&
         absorbing.Size();
}

HRESULT ComputeDeactivatedBuild(const VEXISpecObject_var& feature) {
  const VEXIMechanicalProperties_var activity(feature);
  // Refuses features that are active, so the build below is for deactivated ones.
  if (!activity || !activity->GetDeactivationState())
    return E_FAIL;
  // Cleared before the test for a main input, so features with and without one both lose their old
  // error.
  if (const VEXIUpdateError_var error(feature); error)
    error->Reset();
  // With a main input there is nothing to build here, and that is a success.
  if (const VEXIInputDescription_var inputs(feature); inputs && inputs->GetMainInput())
    return S_OK;
  if (const VEXIGeometricalElement_var element(feature); element)
    element->BuildDeactivated();
  return S_OK;
}

namespace {
/// The first one that its list of cells would have.
const VEXCell* FirstCellOf(const VEXBody& body) {
  // Skips domains of a lower dimension. In a body of dimension 2 with a wire as domain 1 and a
  // shell as domain 2, the answer is the first cell of the shell.
  const int dimension = body.GetDimension();
  for (int i = 1; i <= body.GetNumberOfDomains(); ++i)
    if (const VEXDomain* domain = body.GetDomain(i); domain->GetDimension() == dimension)
      return domain->GetCell(1);
  return nullptr;
}
} // namespace

// Different features are equal too when their bodies hold the same cells. The tests go from cheap
// to dear: identity, first cell, then the whole lists.
unsigned char IsEqualTo(const VEXISpecObject_var& first, const VEXISpecObject_var& second) {
  if (!first || !second)
    return 0;
  if (first->IsEqual(second))
    return 1;
  const VEXBody *one = FindBodyInSpec(first), *two = FindBodyInSpec(second);
  if (!one || !two || FirstCellOf(*one) != FirstCellOf(*two))
    return 0;
  VEXListPtrVEXCell cells, others;
  one->GetAllCells(cells);
  two->GetAllCells(others);
  // Compares cell pointers, not shapes, so two boxes of equal size in separate bodies differ.
  // Number and order must match as well. A null in the first list matches whatever stands
  // opposite.
  return std::equal(cells.begin(), cells.end(), others.begin(), others.end(),
                    [](const VEXCell* cell, const VEXCell* other) { return !cell || cell == other; });
}

unsigned char GetElementFromLabel(VEXISpecObject_var& feature, VEXNamingReference* label, VEXCell_var& cell) {
  if (!feature || !label)
    return 0;
  VEXListValVEXBaseUnknown_var accesses;
  VEXBRepDecode(label, VEXIGeometricalElement_var(feature), accesses);
  // Several accesses may come back and the first is used. The size is tested first because an
  // empty list has no element 1.
  const VEXIBRepAccess_var access(accesses.Size() ? accesses[1] : VEXBaseUnknown_var());
  if (access)
    cell = VEXCell_var::Take(access->GetSelectedCell());
  // Without an access the cell keeps the caller's value, so a cell that is set proves nothing; the
  // result has to be tested.
  return access && cell;
}

// The way back from GetElementFromLabel. On failure the label is left as it was.
unsigned char GetLabelFromElement(VEXISpecObject_var& feature, VEXCell_var& cell, VEXNamingReference*& label) {
  const VEXIGeometricalElement_var element(feature);
  const VEXIBRepAccess_var access(element && cell ? VEXBRepDecode(cell, element) : VEXBaseUnknown_var());
  if (access)
    label = access->GetNamingReference();
  return bool(access);
}

namespace {

double DimensionOfCloud(const VEXCldBody& cloud) {
  constexpr unsigned anyCell = 0x0D200003;
  VEXListPtrVEXCldCell cells;
  cloud.GetCells(cells, anyCell, 1);
  // The second code depends on how many cells were collected: 0.8 for one, 1.2 for more. With two
  // cells of the first type and one of the second the codes are 0.5, 0.5 and 1.2, so the cloud
  // gets 1.2.
  const std::pair<unsigned, double> codes[] = {{0x0D212005, 0.5}, {0x0D222005, cells.Size() > 1 ? 1.2 : 0.8},
                                               {0x0D213005, 1.5}, {0x0D223005, 1.5},
                                               {0x0D211005, 1.5}, {0x0D214005, 1.8}};
  // Starting from 0 means that a cloud without a matching cell gives 0, not the -1 of an unknown
  // feature.
  double highest = 0;
  for (const VEXCldCell* cell : cells)
    for (const auto& [type, code] : codes)
      if (cell->IsATypeOf(type)) {
        highest = std::max(highest, code);
        // The first matching row decides for a cell, so the order of the table matters if a cell
        // is of several of these types.
        break;
      }
  return highest;
}

// A null body simply has no infinite cell, so DimensionOf can pass on what FindBodyInSpec returns.
bool HasInfiniteCell(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells);
  return std::any_of(cells.begin(), cells.end(), [](const VEXCell* cell) { return cell->IsInfinite(); });
}

double DimensionOf(const VEXISpecObject_var& feature) {
  if (const VEXCldBody_var cloud(feature); cloud)
    return DimensionOfCloud(*cloud);
  // Stays -1 if nothing below tells the dimension.
  double dimension = -1;
  if (const VEXIMfBRep_var brep(feature); brep)
    dimension = brep->GetDimension();
  // The declared result overrides the dimension of the boundary feature. The lowest one is tested
  // first, so a feature with both a one- and a two-dimensional result gives 1.
  if (VEXIMfZeroDimResult_var(feature))
    dimension = 0;
  else if (VEXIMfMonoDimResult_var(feature))
    dimension = 1;
  else if (VEXIMfBiDimResult_var(feature))
    dimension = 2;
  else if (VEXIMfTriDimResult_var(feature))
    dimension = 3;
  else
    VEXXHContext::Run([&] {
      // Runs guarded, so if the query fails the dimension found so far stands. The maximum lifts a
      // lower value to 1.8 but keeps a 2 or 3 read from the boundary feature.
      const std::unique_ptr<VEXListValVEXBaseUnknown_var> clouds(feature->GetObjects(VEXCloudOfPoints::ClassName()));
      if (clouds && clouds->Size() && (*clouds)[1]->IsAKindOf(VEXCloudOfPoints::ClassName()))
        dimension = std::max(dimension, 1.8);
    });
  // An infinite plane becomes 2.1, which ranks it above a bounded surface and below a solid at 3.
  return dimension == 2 && VEXVar<VEXPlane>(feature) && HasInfiniteCell(FindBodyInSpec(feature)) ? 2.1 : dimension;
}

} // namespace

// Gives -1 for an empty list or one of nulls. A line at 1 and an infinite plane give 2.1, so the
// result must stay a double: as an int the plane would look like a bounded face.
double GetMaxDimensionListeSpecs(const VEXListValVEXISpecObject_var& features) {
  double highest = -1;
  for (const VEXISpecObject_var& feature : features)
    if (feature)
      highest = std::max(highest, DimensionOf(feature));
  return highest;
}

HRESULT UpdateBoundingBox(VEXISpecObject_var feature, VEXGeoFactory* factory) {
  // The body is looked up only when there is a factory; lacking either ends in E_FAIL.
  VEXBody* body = factory ? FindBodyInSpec(feature) : nullptr;
  if (!body)
    return E_FAIL;
  VEXTopologicalOperator(factory, VEXKyTopologicalContext(), body).ResetBoxes();
  return S_OK;
}
