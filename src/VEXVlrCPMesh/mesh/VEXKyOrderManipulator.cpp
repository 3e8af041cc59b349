#include "VEXKyOrderManipulator.h"

#include "VEXDiaNoEngine.h"
#include "VEXIKy3DCurve.h"
#include "VEXIKyFeatureModelingProxy.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIMfBiDimResult.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyClone.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyGeometryAnnouncement.h"
#include "VEXKyTopologicalContext.h"
#include "VEXSpecObjServices.h"
#include "VEXXHContext.h"

namespace {

constexpr int followedWithEnd = 7; // changes, undo and redo, and the end of the support
constexpr int besideHandles = 7;   // a tag can be hit 5 mm to either side and would take clicks on the nearest point

bool IsModelled(const VEXISpecObject_var& feature) { return bool(VEXIKyFeatureModelingProxy_var(feature)); }
bool IsSurface(const VEXISpecObject_var& feature) { return bool(VEXVar<VEXIMfBiDimResult>(feature)); }

VEXListPtrVEXCell MainCells(const VEXBody& body) {
  VEXListPtrVEXCell cells;
  body.GetAllCells(cells, body.GetDimension());
  return cells;
}

/// Match constraints that would pull at the feature while it is written. Those that slept before sleep on.
class SleepingMatches {
public:
  SleepingMatches() {
    VEXListValVEXBaseUnknown_var matches;
    GetAllMatchConstraints(matches);
    for (const VEXBaseUnknown_var& match : matches)
      if (const VEXIMechanicalProperties_var activity(match); activity && !activity->IsInactive()) {
        activity->Inactivate();
        _put.push_back(activity);
      }
  }
  ~SleepingMatches() {
    for (const VEXIMechanicalProperties_var& activity : _put)
      activity->Activate();
  }
  SleepingMatches(const SleepingMatches&) = delete;
  SleepingMatches& operator=(const SleepingMatches&) = delete;

private:
  std::vector<VEXIMechanicalProperties_var> _put;
};

} // namespace

VEXKyOrderManipulator::VEXKyOrderManipulator(VEXCommand* father, unsigned char linkOption)
    : VEXClass(nullptr, nullptr, father, 1, 0, 1, 1, 0, linkOption) {
  _tagDistance = besideHandles;
}

VEXKyOrderManipulator::VEXKyOrderManipulator(const VEXCommand* father, const VEXString& name, unsigned char linkOption)
    : VEXClass(father, name, linkOption) {
  _tagDistance = besideHandles;
}

VEXKyOrderManipulator::~VEXKyOrderManipulator() { CleanDependencies(); }

HRESULT VEXKyOrderManipulator::CleanDependencies() {
  const HRESULT cleaned = VEXKyDegreeModification::CleanDependencies();
  _clone = {};
  _cloneSurface = {};
  _reading.reset();
  _shownNet = nullptr;
  _unwritten.clear();
  return cleaned;
}

// The feature

/// A modelled feature takes back one curve or surface, no more.
bool VEXKyOrderManipulator::IsRefused(const VEXISpecObject_var& feature) const {
  const VEXBody* body = IsModelled(feature) ? FindBodyInSpec(feature) : nullptr;
  return body && MainCells(*body).Size() > 1;
}

HRESULT VEXKyOrderManipulator::SetSupport(const VEXISpecObject_var& feature) {
  if (_feature)
    RemoveSpecReaction(_feature);
  _feature = nullptr;
  _unwritten.clear();
  if (!feature || IsRefused(feature))
    return E_FAIL;
  _feature = feature;
  AddSpecReaction(_feature, followedWithEnd);
  return ReadSupport();
}

/// The tags go with the feature, and come back with it.
void VEXKyOrderManipulator::ManageSpecModification(const VEXISpecObject_var& feature, int what) {
  constexpr int removed = 4;
  if (!_feature || !_feature->IsEqual(feature))
    return;
  if (what == removed || !VEXISpecObject_var::Take(_feature->GetFather()))
    EndTags();
  else
    ReadSupport();
}

HRESULT VEXKyOrderManipulator::ReadSupport() {
  auto reading = std::make_unique<VEXKyGeometryReading>(_feature, true);
  if (!reading->geometry)
    return FAILED(reading->result) ? reading->result : E_FAIL;
  SetGeometry(reading->geometry);
  // What the tags stood on goes now that they don't need it any more.
  std::swap(_reading, reading);
  _clone = {};
  _cloneSurface = {};
  return _reading->result;
}

/// What the feature itself stands on must not change before it is written. A hand that drags its control points changes
/// it at each step: copies wait until there is another order.
void VEXKyOrderManipulator::CopyGeometry() {
  if (IsModelled(_feature) && !_clone) {
    _clone = VEXTemporary<VEXGeometry>(VEXKyClone(_factory, GetGeometry()));
    if (_clone)
      ReplaceGeometry(_clone);
  }
  if (!IsSurface(_feature))
    return;
  _cloneSurface = VEXTemporary<VEXBody>(CopySupport(), 1);
  if (const VEXListPtrVEXCell cells = _cloneSurface ? MainCells(*_cloneSurface) : VEXListPtrVEXCell();
      cells.Size() == 1)
    ReplaceGeometry(cells[1]->GetGeometry());
}

/// Cut back to its face, and with geometry of its own.
VEXBody* VEXKyOrderManipulator::CopySupport() const {
  const VEXKyTopologicalContext context;
  VEXKyGeomFilter filter(_factory, context);
  filter.SetSpecObject(_feature);
  filter.SetIsolateMode(1);
  VEXBody* body = nullptr;
  if (SUCCEEDED(filter.Run()) && SUCCEEDED(filter.GetFilteredBody(body)) && body)
    return body;
  return VEXKyClone(_factory, FindBodyInSpec(_feature));
}

// A change

void VEXKyOrderManipulator::BeforeDegreesChange() {
  if (!_feature)
    return;
  CopyGeometry();
  if (_stackTransactions)
    RecordChange();
  PutShownNetIn();
}

void VEXKyOrderManipulator::RecordChange() {
  _step = VEXDiaNoEngine::NewTransaction();
  if (IsModelled(_feature))
    return;
  VEXMathGridOfPoints grid;
  if (FAILED(VEXKyCPServices::DecodeSpecGrid(_feature, grid, 1, 1)))
    return;
  const VEXKyCPNetData data(_feature);
  _record = new VEXKyCPURTransaction(_feature, grid, data.u.get(), data.v.get(), data.rational, data.weights.get());
  if (SUCCEEDED(_record->IsOK()))
    return; // the first reference is the transaction's
  _record->Release();
  _record = nullptr;
}

/// What a hand has made, and nobody has written yet. It is in the record of the step, too.
void VEXKyOrderManipulator::PutShownNetIn() {
  VEXMathGridOfPoints own;
  if (!_shownNet || VEXIKy3DCurve_var(_feature) || FAILED(VEXKyCPServices::DecodeManipulatedGrid(GetGeometry(), own)) ||
      own.GetNbRows() != _shownNet->GetNbRows() || own.GetNbColumns() != _shownNet->GetNbColumns() ||
      VEXKyIsSameGrid(own, *_shownNet))
    return;
  const VEXKyCPNetData data(GetGeometry());
  const VEXMathGridOfPoints shown = *_shownNet;
  if (VEXSpecTransaction* step = _stackTransactions ? VEXSpecObjServices::GetCurrentTransaction(_feature) : nullptr) {
    const auto unwritten = VEXVar<VEXKyUnwrittenNet>::Take(new VEXKyUnwrittenNet(_feature, shown));
    step->Register(VEXVar(unwritten).Give());
    _unwritten.push_back(unwritten);
  }
  VEXKyCPServices::ModifyGeometry(GetGeometry(), shown, data.u.get(), data.v.get(), data.rational, data.weights.get(),
                                  1, 1);
}

/// Of several changes that were undone at once the first one counts.
bool VEXKyOrderManipulator::TakeFormerNet(VEXMathGridOfPoints& net) {
  bool isFound = false;
  for (const VEXVar<VEXKyUnwrittenNet>& unwritten : _unwritten)
    if (unwritten->ComesBack() && !std::exchange(isFound, true))
      net = unwritten->GetNet();
  return isFound;
}

void VEXKyOrderManipulator::AfterDegreesChange() {
  if (!_feature)
    return;
  if (_cloneSurface) {
    const VEXVar<VEXBody> written = _cloneSurface.Keep(); // the feature's from now on; the tags get another copy
    const VEXKyTopologicalContext context;
    VEXKyCPServices::UpdateDatum(_feature, written, context);
  }
  if (!_stackTransactions)
    return;
  if (_applyConstraints) {
    WriteIntoModel();
  } else {
    const SleepingMatches asleep;
    WriteIntoModel();
  }
  VEXMathGridOfPoints grid;
  if (const auto record = std::exchange(_record, nullptr);
      record && SUCCEEDED(VEXKyCPServices::DecodeSpecGrid(_feature, grid, 1, 1))) {
    const VEXKyCPNetData data(_feature);
    record->SetRedoData(grid, data.u.get(), data.v.get(), data.rational, data.weights.get());
  }
  if (_step && VEXDiaNoEngine::GetCurrentTransaction() != _step)
    VEXDiaNoEngine::CommitTransaction(_step);
  _step = nullptr;
}

void VEXKyOrderManipulator::WriteIntoModel() const {
  const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  if (const VEXIKyFeatureModelingProxy_var model(_feature); model) {
    VEXMathGridOfPoints grid;
    if (FAILED(VEXKyCPServices::DecodeGeometryGrid(GetGeometry(), grid)))
      return;
    const VEXKyCPNetData data(GetGeometry());
    if (IsSurface(_feature))
      model->SetSurface(0, grid, data.u.get(), data.v.get(), data.rational, data.weights.get());
    else
      model->SetCurve(0, grid, data.u.get(), data.rational, data.weights.get());
  }
  VEXKyAnnounceGeometry(_feature, factory, 0);
}
