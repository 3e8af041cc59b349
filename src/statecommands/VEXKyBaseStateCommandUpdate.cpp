// How features get the bodies that a command has made.

#include <algorithm>

#include "VEXGmoDatumServices.h"
#include "VEXIDescendants.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCstRootNode.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIKyFeature.h"
#include "VEXIKyShapeOptimization.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIMechanicalTool.h"
#include "VEXIMf3DBehavior.h"
#include "VEXIMfProcReport.h"
#include "VEXIMmiContextualManager.h"
#include "VEXIPHKFeatureType.h"
#include "VEXIPHKTool.h"
#include "VEXIPrtContainer.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyJournalServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyUpdateFeatures.h"
#include "VEXMuiShapeBodyServices.h"
#include "VEXNurbs.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

namespace {

/// What a cell of a spline stands on; null for others.
VEXGeometry* FindSpline(VEXCell* cell) {
  VEXListPtrVEXGeometry geometries;
  DecodeGeometryInTopology(cell, geometries);
  VEXGeometry* const first = geometries[1];
  return dynamic_cast<VEXNurbsCurve*>(first) || dynamic_cast<VEXNurbsSurface*>(first) ? first : nullptr;
}

} // namespace

// The target is _editedFeature, not an argument, so callers such as WriteInto set it first. There
// are three ways on: a feature that is no VEXIKyFeature, or a missing factory, gets the body
// written directly; one in edit mode or with a father is updated by its factory; a new one is
// inserted. Only the first way uses the body.
void VEXKyBaseStateCommand::UpdateFeature(unsigned char emptySelection, const VEXBody_var& body) {
  const VEXISpecObject_var feature = _editedFeature;
  if (!feature)
    return;
  VEXMuiShapeBodyServices::ManageObjectInShapeBody(feature->GetImpl(), 0);
  // Pairs with the call above on every way out. It holds the feature by reference, so it has to be
  // declared after it.
  const VEXScopeExit back([&] { VEXMuiShapeBodyServices::ManageObjectInShapeBody(feature->GetImpl(), 1); });
  if (!VEXIKyFeature_var(feature) || !_featuresFactory || !_datumFactory)
    WriteBody(feature, body);
  else if (_editMode || VEXISpecObject_var::Take(feature->GetFather()))
    _featuresFactory->Update(feature);
  else
    InsertNew(feature, emptySelection);
}

/// With the journal, so that references to its cells hold. Without one that tells of all cells it begins anew.
void VEXKyBaseStateCommand::WriteBody(const VEXISpecObject_var& feature, const VEXBody_var& body) {
  // Features without a report, and dynamic analyses, take no body this way and are left untouched.
  const VEXIMfProcReport_var report = feature;
  if (!report || VEXIKyDynAnalysis_var(feature))
    return;
  report->SetSoftwareConfiguration(GetTopData()->GetSoftwareConfiguration());
  VEXHDKJournalList* const journal = report->GetJournal();
  if (journal && GetTopData()->GetJournal()) {
    journal->Copy(GetTopData()->GetJournal(), 1);
    journal->Tass();
    // The number handed over is the position among the copies, and at least 1: the third copy
    // gives 3, while a feature that is not in the list still gives 1.
    if (!IsToConvert(feature)) // a copy has the journal of its original
      CreateJournalForKeepOriginal(journal, std::max(_keepOriginalCopies.Locate(feature), 1));
    // Only after the copy above, which reads this same journal.
    CleanTopDataJournal(GetTopData());
  }
  StoreBody(feature, body);
}

void VEXKyBaseStateCommand::StoreBody(const VEXISpecObject_var& feature, const VEXBody_var& body) {
  const VEXIMfProcReport_var report = feature;
  if (!report || !body)
    return;
  // The return inside leaves only the lambda. A body refused by the journal check therefore still
  // reaches the comparison below, where the other way of storing it is tried.
  VEXXHContext::Run([&] {
    if (!VEXKyJournalServices().IsValid(report->GetJournal(), VEXBody_var(FindBodyInSpec(feature)), body,
                                        VEXKyLastObjects))
      return;
    report->StoreBody(body, 7);
    VEXKyUpdateFeatures({feature}, 0);
  });
  // Success is judged by what the feature now holds, not by a result code, so a refused check and
  // a store without effect are treated alike. In both cases the report is reset and the datum
  // factory gets the body.
  if (FindBodyInSpec(feature) == body)
    return;
  report->Reset();
  unsigned char changed = 0;
  if (_datumFactory)
    _datumFactory->UpdateDatum(feature, body, 0, 0, changed);
}

// Compares features one by one; an empty list gives false.
bool VEXKyBaseStateCommand::IsToConvert(const VEXISpecObject_var& feature) const {
  return std::ranges::any_of(_toConvert, [&](const Converted& one) { return one.feature == feature; });
}

/// The body leaves its owner when the feature has taken it.
void VEXKyBaseStateCommand::WriteInto(const VEXISpecObject_var& feature, VEXTemporary<VEXBody>& body,
                                      unsigned char emptySelection) {
  // UpdateFeature reads its target from the member, so the feature is lent to it for this one
  // call. The former value is caught before the assignment and comes back on every way out.
  const VEXScopeExit edited([this, former = _editedFeature] { _editedFeature = former; });
  _editedFeature = feature;
  UpdateFeature(emptySelection, VEXBody_var(static_cast<VEXBody*>(body)));
  // Ownership is given up only if the feature really holds this very body. Otherwise the temporary
  // remains its owner, and callers must not hand out pointers into it.
  if (FindBodyInSpec(feature) == body)
    body.Keep();
}

// New features

void VEXKyBaseStateCommand::InsertNew(const VEXISpecObject_var& feature, unsigned char emptySelection) {
  VEXISpecObject_var inserted;
  _featuresFactory->Insert(feature, 1, inserted);
  // Mode 0 shows the feature itself. In other modes the feature only carries the result: an
  // existing datum is updated from it, and with no datum yet it waits in _featuresToReplace.
  if (_datumMode == 0) {
    ShowNew(feature, emptySelection);
  } else if (_datum) {
    // The datum must be updated before the feature is removed from its father, because the update
    // reads the feature.
    _datumFactory->UpdateDatum(_datum, feature, 0, 0);
    if (const VEXIDescendants_var father = VEXISpecObject_var::Take(feature->GetFather()); father)
      father->Remove(feature);
  } else {
    _featuresToReplace.Append(feature);
  }
}

void VEXKyBaseStateCommand::ShowNew(const VEXISpecObject_var& feature, unsigned char emptySelection) {
  // The member is cleared before the deletion, so it never points to a deleted datum.
  if (const VEXISpecObject_var datum = std::exchange(_datum, nullptr); datum)
    _datumFactory->Delete(datum);
  if (emptySelection)
    EmptySO();
  if (GetStartMode() == 1)
    ActivateInContext(feature);
  const VEXIMf3DBehavior_var current = _previousCurrent;
  const VEXIDescendants_var siblings = VEXISpecObject_var::Take(feature->GetFather());
  // The new feature takes the place of the one that was current: if that stood at position 3, the
  // new one is set to 3. Datums and both sorts of tool are no such place, and a current feature
  // that is not among the siblings changes nothing.
  if (siblings && current && FAILED(current->IsDatum()) && !VEXIPHKTool_var(current) &&
      !VEXIMechanicalTool_var(current))
    if (const int position = siblings->GetPosition(_previousCurrent); position > 0)
      siblings->SetPosition(feature, position);
  VEXPathElement_var::Take(AddInCSO(feature));
}

void VEXKyBaseStateCommand::ActivateInContext(const VEXISpecObject_var& feature) const {
  // The two ways exclude each other: with contextual aggregation, a feature without a contextual
  // manager is not activated through its type instead.
  if (_info && _info->GetContextualAggregation() == 1) {
    if (const VEXIMmiContextualManager_var context = feature; context)
      context->Activate(1);
  } else if (const VEXIPHKFeatureType_var type = feature; type) {
    type->Activate(1);
  }
}

// Unlike InsertNew, this passes 0 to Insert, leaves datums and selection alone, and activates
// without asking _info. The answer is that of the insertion; the steps after it do not change it.
HRESULT VEXKyBaseStateCommand::InsertInProceduralView(const VEXISpecObject_var& feature) {
  if (!feature || !_featuresFactory)
    return E_FAIL;
  VEXISpecObject_var inserted;
  const HRESULT result = _featuresFactory->Insert(feature, 0, inserted);
  VEXGmoDatumServices::SetDatum(feature->GetImpl(), 0);
  if (const VEXIMmiContextualManager_var context = feature; context && GetStartMode() == 1)
    context->Activate(1);
  return result;
}

// Geometry

int VEXKyBaseStateCommand::DesextrapolateGeometry(const VEXISpecObject_var& feature, VEXBody*& body, VEXCell*& cell,
                                                  VEXGeometry*& geometry) {
  // Body, cell and geometry are read as well as written, so all three must be set on entry. Up to
  // the check that the feature took the new body they keep their values; after it they are
  // replaced even if the answer is 0.
  if (!feature || !body || !cell || !geometry || !_geoFactory || !_datumFactory)
    return 0;
  VEXKyGeomFilter filter(_geoFactory, GetTopData());
  filter.SetBody(body, cell);
  if (_agentFlags & Isolates)
    filter.SetIsolateMode(1);
  VEXBody* cut = nullptr;
  if (FAILED(filter.Run()) || FAILED(filter.GetFilteredBody(cut)) || !cut)
    return 0;
  // Owns the cut body until WriteInto finds it in the feature, so the early return below does not
  // leak it.
  VEXTemporary<VEXBody> result(cut, 1);
  VEXListPtrVEXGeometry images;
  VEXListPtrVEXCell cells;
  filter.GetCorrespondingGeometry(cell, images);
  // Restricted to the dimension of the old cell, so that the substitute is of the same kind: a
  // face is replaced by a face, an edge by an edge.
  cut->GetAllCells(cells, cell->GetDimension());
  auto* const image = dynamic_cast<VEXCell*>(images[1]);
  RetrieveSubElements();
  WriteInto(feature, result);
  // The cut body still belongs to the temporary here and goes with it, so no pointer to it may
  // reach the caller.
  if (FindBodyInSpec(feature) != cut)
    return 0;
  body = cut;
  // The image of the old cell is preferred; if the filter names none, the first cell of that
  // dimension stands in.
  cell = image ? image : cells[1];
  geometry = FindSpline(cell);
  // Answers 1 only if the new cell stands on a spline; for a plane, say, geometry is null and the
  // answer 0.
  return geometry != nullptr;
}

// Answers whether the feature is a shape optimisation, not whether geometry was found. Each output
// is overwritten only when there is something to put in it, so a caller may get 1 with its former
// body, cell and geometry.
int VEXKyBaseStateCommand::FindShapeOptimisationFeature(const VEXISpecObject_var& feature, VEXISpecObject_var& input,
                                                        VEXBody*& body, VEXCell*& cell, VEXGeometry*& geometry) {
  const VEXIKyShapeOptimization_var optimisation = feature;
  if (!optimisation)
    return 0;
  if (const VEXISpecObject_var optimised = optimisation->GetInputFeature(); optimised)
    input = optimised;
  else
    return 1;
  VEXListPtrVEXCell cells;
  VEXListPtrVEXGeometry geometries;
  if (VEXBody* found = FindBodyInSpec(input)) {
    body = found;
    found->GetAllCells(cells);
  }
  if (cells.Size())
    cell = cells[1];
  if (cells.Size() && DecodeGeometryInTopology(cells[1], geometries))
    geometry = geometries[1];
  return 1;
}

void VEXKyBaseStateCommand::SetConstraintActivity(unsigned char active) {
  const VEXIPrtContainer_var container = GetPartContainer(nullptr);
  const VEXIDescendants_var part = container ? container->GetPart() : nullptr;
  VEXListValVEXISpecObject_var roots;
  if (part)
    part->GetChildren(VEXIKyCstRootNode::ClassName(), roots);
  // Acts only when the part has exactly one root node of constraints; with none, or with two,
  // nothing happens.
  const VEXIMechanicalProperties_var constraints = roots.Size() == 1 ? roots[1] : nullptr;
  // Only 1 activates; any other value, 2 as well as 0, inactivates.
  if (constraints && active == 1)
    constraints->Activate();
  else if (constraints)
    constraints->Inactivate();
}
