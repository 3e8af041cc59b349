// What is selected is made fit for editing: shapes that belong to the command and that nobody else uses.

#include "VEXFace.h"
#include "VEXIMechanicalProperties.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPURTransaction.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyElementCells.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyToldErrors.h"
#include "VEXKyTopologyServices.h"
#include "VEXNurbs.h"
#include "VEXPlane.h"
#include "VEXScopeExit.h"

/// A selected element, and what is known of it.
struct VEXKyBaseStateCommand::Input {
  int index;               // in the selection, from 1
  VEXPathElement_var path; // as it is selected
  VEXISpecObject_var feature;
  VEXBody* body;
  VEXCell* cell;
  VEXGeometry* geometry;        // of the cell
  int dimension = 0, count = 0; // of the body's faces or else edges
  bool isFromCell = false;      // a new element, made of one cell

  VEXEdge* GetEdge() const { return dynamic_cast<VEXEdge*>(cell); }
  // An edge picked on a body that has faces, not a curve of its own.
  bool IsBorder() const { return dimension == 2 && GetEdge(); }
  bool IsUnlimitedPlane() const {
    const auto* face = dynamic_cast<VEXFace*>(cell);
    return face && dynamic_cast<VEXPlane*>(geometry) && face->IsInfinite();
  }
};

namespace {

using Type = ErrorType;

// Gives dimension 2 for faces and 1 for edges; a body without either gives null, dimension 1 and
// count 0.
VEXCell* FindCells(const VEXBody* body, int& dimension, int& count) {
  const VEXListPtrVEXCell cells = VEXKyFacesOrEdges(body);
  VEXCell* first = cells[1];
  dimension = first ? first->GetDimension() : 1;
  count = cells.Size();
  return first;
}

VEXGeometry* FirstGeometry(VEXCell* cell) {
  VEXListPtrVEXGeometry geometries;
  DecodeGeometryInTopology(cell, geometries);
  return geometries[1];
}

// An error of the feature outweighs one of its shape. If neither names a known cause, the reason
// found for an earlier element stays.
Type ReasonFor(Type featureError, Type deformationError, Type before) {
  switch (featureError) {
  case Type::DatumNotInTheActivePart:
    return Type::ANewDatumCreatedBecauseOfNotInTheActivePart;
  case Type::DatumIsAResultFeature:
    return Type::ANewDatumCreatedBecauseOfFeatureResult;
  case Type::DatumSharedWithSeveralDocuments:
    return Type::ANewDatumCreatedBecauseOfShared;
  default:
    break;
  }
  // Relies on the order of the enumerators: what lies between these two counts as a body of
  // several cells.
  return deformationError >= Type::MultiFacesBodyWithSeveralGeometry &&
                 deformationError <= Type::EdgeOwnedByAMultiFaceBody
             ? Type::ANewDatumCreatedBecauseOfMultiCell
             : before;
}

} // namespace

unsigned char VEXKyBaseStateCommand::StateApproximationOn(void*) {
  // The way in and the way back test the same agent, so without the reset the state would be left
  // again at once.
  _approximationAgent->InitializeAcquisition();
  _isConversionCancelled = _conversionState = 0;
  _conversionResult = 1;
  _createdDatumCount = 0;
  _reason = Type::None;
  _toConvert.clear();
  _results.clear();
  _replacements.clear();
  if (!VEXKyTellErrors([this] { ConvertSelection(); })) {
    // With 0 the way out takes no results over; the value set below still leads back.
    _conversionState = 0;
    _results.clear();
    TakeBackConversion();
  }
  // Convert sets the state to 1. If it wasn't called, there is nothing to wait for and the command
  // goes straight back.
  if (!_conversionState)
    _approximationAgent->SetValuation();
  return 1;
}

void VEXKyBaseStateCommand::ConvertSelection() {
  VEXListPtrVEXBody bodies;
  // _toConvert grows in step with these bodies, since Prepare adds an entry exactly when it
  // returns true. Excluded features are not even prepared.
  for (Input& input : FindInputs())
    if (!_excludedFromConversion.Locate(input.feature) && Prepare(input))
      bodies.Append(input.body);
  // Datums may have been made without any conversion, and then they are announced here; otherwise
  // StateApproximationOff sees to it.
  if (bodies.Size())
    Convert(bodies);
  else if (_createdDatumCount)
    Announce(_createdDatumCount > 1 ? Type::NewDatumsCreated : _reason, true);
}

std::vector<VEXKyBaseStateCommand::Input> VEXKyBaseStateCommand::FindInputs() {
  VEXListValVEXISpecObject_var features;
  VEXListPtrVEXBody bodies;
  VEXListPtrVEXCell cells;
  VEXListPtrVEXGeometry geometries;
  VEXListPtrVEXPathElement paths;
  FindGeometryInCSO(nullptr, features, bodies, cells, geometries, VEXKyEdgeKind | VEXKyFaceKind, &paths);
  std::vector<Input> inputs;
  // The lists run in parallel from 1. A gap is skipped but the index stays that of the selection,
  // as _originalFeatures and the copies are found by it: with no body at 2, inputs 1 and 3 remain.
  for (int i = 1; i <= geometries.Size(); ++i)
    if (features[i] && bodies[i] && cells[i] && geometries[i])
      inputs.push_back({i, paths[i], features[i], bodies[i], cells[i], geometries[i]});
  return inputs;
}

/// True: its body is to be converted.
bool VEXKyBaseStateCommand::Prepare(Input& input) {
  FindCells(input.body, input.dimension, input.count);
  // Done before anything replaces input.feature, so that the selected element is what is noted.
  _originals.Take(input.index, input.feature);
  Type featureError = Type::None, deformationError = Type::None;
  bool isModifiable = IsFeatureModifiable(input.feature, featureError);
  bool isDeformable =
      CheckBodyDeformation(input.body, input.dimension == 1 ? input.GetEdge() : nullptr, deformationError);
  // A body of several faces or edges takes the way of a datum even where CheckBodyDeformation has
  // no objection.
  if (isDeformable && deformationError == Type::None && input.count > 1) {
    isDeformable = false;
    deformationError = Type::MultiEdgesBodyWithSeveralGeometry;
  }
  if (!isModifiable && isDeformable && featureError == Type::DatumIsAResultFeature)
    isModifiable = TakeOptimisedShape(input);
  if (!input.geometry)
    return false;
  isModifiable = isModifiable || input.IsUnlimitedPlane();
  // A modifiable feature is judged by its shape, another one by its own error. Without a stated
  // error it goes on as it is.
  if (isModifiable ? !isDeformable && deformationError != Type::None : featureError != Type::None) {
    _reason = ReasonFor(isModifiable ? Type::None : featureError, deformationError, _reason);
    if (!ReplaceByDatum(input))
      return false;
  }
  const bool isPart = input.IsBorder() || input.body->GetDimension() == 3; // its sheet or solid stays out of this
  // The picked cell alone is taken out into a datum. After that, input describes the datum, and
  // the same question is asked again below.
  if (isPart && NeedsConversion(input)) {
    _reason = Type::ANewDatumCreatedBecauseOfNot3DNupbs;
    if (!ReplaceByDatum(input))
      return false;
  }
  if (NeedsConversion(input)) {
    _toConvert.push_back({input.feature, input.isFromCell, input.index});
    RemoveElementToCSO(*input.path);
    return true;
  }
  // Collected before the steps below change shapes. AddShape notes them afterwards, so that these
  // steps don't pass for work of people.
  const std::vector<VEXKyKeptOriginals::Seen*> untouched = _originals.FindUntouched(input.feature);
  if (!IsOriginalKept()) // else the copy is cut back
    CutBack(input);
  if (!input.isFromCell)
    PrepareForEditing(input);
  // Here the copy is cut, not the original. If KeepCopy made none, the feature is still the
  // original and is left alone.
  if (IsOriginalKept() && input.feature != _originalFeatures[input.index])
    CutBack(input);
  for (VEXKyKeptOriginals::Seen* one : untouched) // by people, still
    one->AddShape();
  return false;
}

bool VEXKyBaseStateCommand::IsOriginalKept() const {
  return (_agentFlags & KeepsOriginals) && _globalSettings && _globalSettings->GetKeepOriginal();
}

bool VEXKyBaseStateCommand::TakeOptimisedShape(Input& input) {
  VEXISpecObject_var optimised;
  VEXBody* body = nullptr;
  VEXCell* cell = nullptr;
  VEXGeometry* geometry = nullptr;
  FindShapeOptimisationFeature(input.feature, optimised, body, cell, geometry);
  if (!optimised)
    return false;
  // All four change together, or the cell would belong to another feature's body.
  input.feature = optimised;
  input.body = body, input.cell = cell, input.geometry = geometry;
  return true;
}

/// What can't be changed where it is gives its cell to a new element, which is selected in its place.
bool VEXKyBaseStateCommand::ReplaceByDatum(Input& input) {
  VEXBody* made = nullptr;
  CreateBodyFromCell(_geoFactory, input.cell, 1, made, GetTopData());
  VEXTemporary<VEXBody> body(made, 1);
  // The temporary still owns the body here; it is kept only once a datum has it.
  if (!body || !_datumFactory)
    return false;
  RetrieveSubElements();
  const VEXISpecObject_var datum = _datumFactory->CreateDatum("", body, 1, 0);
  CleanTopDataJournal(GetTopData());
  if (!datum)
    return false;
  body.Keep();
  _geometryModified = 1;
  // The old path has to be removed before the next line overwrites it.
  RemoveElementToCSO(*input.path);
  input.path = VEXPathElement_var::Take(AddInCSO(datum));
  _createdDatums.Append(datum);
  _replacements.push_back({_originalFeatures[input.index], datum});
  // GiveUpDatums deletes as many from the end of _createdDatums as this counts, so the two must
  // grow together.
  ++_createdDatumCount;
  input.feature = datum;
  input.body = made;
  // Dimension and count now describe the new body, which NeedsConversion goes by.
  input.cell = FindCells(made, input.dimension, input.count);
  input.geometry = FirstGeometry(input.cell);
  input.isFromCell = true;
  return input.path && input.geometry;
}

bool VEXKyBaseStateCommand::NeedsConversion(const Input& input) const {
  if (dynamic_cast<VEXPCurve*>(input.geometry)) {
    int count = 0;
    const std::unique_ptr<VEXFace*[]> faces(GetFaces(input.GetEdge(), input.body, count));
    // A curve on exactly one face can stay; an edge between two faces gives 2 and is converted.
    // WithCurvesOnFaces also converts the border of a single face.
    return count != 1 || (input.dimension == 2 && (_conversionFlags & WithCurvesOnFaces));
  }
  if (dynamic_cast<VEXCurve*>(input.geometry))
    return !IsANupbsBody(input.body, (_conversionFlags & In3D) != 0);
  // Geometry that is no surface either is converted too; an unlimited plane is not.
  return !dynamic_cast<VEXSurface*>(input.geometry) || (!IsANupbsBody(input.body, 0) && !input.IsUnlimitedPlane());
}

/// A spline may reach beyond its cell; whoever edits it sees only what belongs to the cell.
void VEXKyBaseStateCommand::CutBack(Input& input) {
  if (!dynamic_cast<VEXNurbsCurve*>(input.geometry) && !dynamic_cast<VEXNurbsSurface*>(input.geometry))
    return;
  VEXMathGridOfPoints before, after;
  // Grid and net are taken from the old geometry now, because DesextrapolateGeometry may change
  // input.geometry.
  VEXKyCPServices::DecodeGeometryGrid(input.geometry, before);
  const VEXKyCPNetData dataBefore(input.geometry);
  if (!DesextrapolateGeometry(input.feature, input.body, input.cell, input.geometry))
    return;
  VEXKyCPServices::DecodeGeometryGrid(input.geometry, after);
  const VEXKyCPNetData dataAfter(input.geometry);
  auto* record = new VEXKyCPURTransaction(input.feature, before, dataBefore.u.get(), dataBefore.v.get(),
                                          dataBefore.rational, dataBefore.weights.get());
  record->SetRedoData(after, dataAfter.u.get(), dataAfter.v.get(), dataAfter.rational, dataAfter.weights.get());
  // Released here only if it isn't usable; otherwise it is left for undo and redo.
  if (FAILED(record->IsOK()))
    record->Release();
  _geometryModified = 1;
}

/// The command works on a copy, or on the element itself with geometry that nobody else uses.
void VEXKyBaseStateCommand::PrepareForEditing(Input& input) {
  const bool keeps = IsOriginalKept();
  // With Isolates a duplicate is made even of geometry that nobody shares.
  if (!keeps && IsABodyIsolated(input.body, input.geometry) && !(_agentFlags & Isolates))
    return;
  const VEXBody* const own = input.body;
  DuplicateBody(_geoFactory, input.body, input.cell, input.geometry, GetTopData());
  // DuplicateBody changes the pointers in input; the same body as before means that there is no
  // duplicate.
  if (!input.body || input.body == own)
    return;
  VEXTemporary<VEXBody> copy(input.body, 1);
  RetrieveSubElements();
  if (keeps)
    KeepCopy(input, copy);
  else
    ReplaceBody(input, copy);
}

void VEXKyBaseStateCommand::KeepCopy(Input& input, VEXTemporary<VEXBody>& body) {
  // The journal still holds the way from the original to the copy. It must be noted before it is
  // cleaned, as ReturnToOriginal needs it.
  CreateJournalForKeepOriginal(GetTopData()->GetJournal(), input.index);
  VEXISpecObject_var copy = _datumFactory ? _datumFactory->CreateDatum("", body, 1, 1) : nullptr;
  CleanTopDataJournal(GetTopData());
  // Written even if null, so that the place doesn't keep an older copy.
  _keepOriginalCopies[input.index] = copy;
  if (!copy)
    return;
  body.Keep();
  _replacements.push_back({_originalFeatures[input.index], copy});
  RemoveElementToCSO(*input.path);
  AddElementToCSO(copy);
  input.feature = copy;
}

void VEXKyBaseStateCommand::ReplaceBody(Input& input, VEXTemporary<VEXBody>& body) {
  RemoveElementToCSO(*input.path);
  const VEXIMechanicalProperties_var constraints = GetFreeFormConstraintRootNode();
  // A missing root counts as active. Constraints that were off before stay off after the write.
  const bool areActive = !constraints || constraints->IsInactive() == 0;
  if (areActive)
    SetConstraintActivity(0);
  {
    // Switches the constraints on again even if WriteInto throws, and before the element is
    // selected again.
    const VEXScopeExit active([&] {
      if (areActive)
        SetConstraintActivity(1);
    });
    WriteInto(input.feature, body);
  }
  _geometryModified = 1;
  AddElementToCSO(input.feature, input.body, input.cell, input.dimension);
}
