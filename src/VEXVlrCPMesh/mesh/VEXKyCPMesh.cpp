/*
 * Holds a net of control points together with its helpers: tags for orders and continuities, the
 * identificator of the directions, and two visual aids. Support, position, enabling and show mode
 * come in here and are passed on to the helpers as well as to the base class. ForEachTag and
 * ForEachAid pick the helpers that take part. After CleanDependancies the aids are gone, and the
 * calls that show them return E_FAIL.
 */
#include "VEXKyCPMesh.h"

#include <climits>

#include "VEXCleaner.h"
#include "VEXKyEndComponent.h"

VEXKyCPMesh::VEXKyCPMesh(VEXCommand* father, unsigned char showOrderTags, unsigned char showContinuityTags,
                         unsigned char stackTransactions, unsigned char withSnapRep)
    : VEXClass(father, "VEXKyCPMesh", 0, withSnapRep), _segmentRow(INT_MAX), _segmentColumn(INT_MAX), // none yet
      _orders(new VEXKyOrderManipulator(this, 1)), _continuities(new VEXKyCPContinuityModification(this)),
      _showOrderTags(showOrderTags), _showContinuityTags(showContinuityTags),
      _directions(new VEXKyCPUVIdentificator(this)) {
  if (_showOrderTags) {
    AddAnalyseNotificationCB(_orders, _orders->GetDegreeModifNotification(), &VEXKyCPMesh::ModifyOrder);
    AddAnalyseNotificationCB(_orders, _orders->GetDegreePreactivateNotification(), &VEXKyCPMesh::ForwardToFather);
  } else {
    // The component exists even when its tags are not wanted. It is disabled once here, and as
    // ForEachTag passes it over, a later Enable of the mesh does not wake it.
    _orders->Disable(nullptr, nullptr);
  }
  _orders->StackURTransactions(stackTransactions);
  _orders->SetShownNet(&_grid);
  if (_showContinuityTags)
    AddAnalyseNotificationCB(_continuities, _continuities->GetContinuityModifNotification(),
                             &VEXKyCPMesh::ModifyContinuity);
  else
    _continuities->Disable(nullptr, nullptr);
}

// In a destructor the call goes to this class's own version. A derived class that cleans up in its
// destructor has already been through it, so cleaning must bear being run twice.
VEXKyCPMesh::~VEXKyCPMesh() { CleanDependancies(); }

void VEXKyCPMesh::CleanDependancies() {
  VEXKyEndComponent(_orders);
  VEXKyEndComponent(_continuities);
  VEXKyEndComponent(_directions);
  _inflexions.reset();
  _planes.reset();
  // The exchange leaves null behind, so a second cleaning does not hand over the same notification
  // again.
  VEXCleaner::DeleteOnTransactionEnd(std::exchange(_resetReference, nullptr));
  VEXKySetOfPTs::CleanDependancies();
  _lines[0] = _lines[1] = nullptr; // they went with the main figure
}

// The cast to the common base lets one lambda serve both kinds of tags.
template <class F> void VEXKyCPMesh::ForEachTag(F act) const {
  if (_orders && _showOrderTags)
    act(static_cast<VEXKyTaggedComponent&>(*_orders));
  if (_continuities && _showContinuityTags)
    act(static_cast<VEXKyTaggedComponent&>(*_continuities));
}

template <class F> void VEXKyCPMesh::ForEachAid(F act) const {
  if (_inflexions)
    act(static_cast<VEXKyCPVisualAid&>(*_inflexions));
  if (_planes)
    act(static_cast<VEXKyCPVisualAid&>(*_planes));
}

void VEXKyCPMesh::ForwardToFather(VEXCommand*, VEXNotification* notification, void*) {
  SendNotification(GetFather(), notification);
}

// Both tag components get the feature even when their tags are not shown. The aids are not redrawn
// here: the inflexions fetch the body from _feature at their next refresh.
HRESULT VEXKyCPMesh::SetSupport(const VEXISpecObject_var& feature) {
  _feature = feature;
  if (_orders)
    _orders->SetSupport(feature);
  if (_continuities)
    _continuities->SetSupport(feature);
  if (_directions)
    _directions->SetSupport(feature);
  return S_OK;
}

HRESULT VEXKyCPMesh::SetPosition(const VEXMathGridOfPoints& grid) {
  // The base comes first because the aids are drawn from _grid and not from the argument.
  const HRESULT result = VEXKySetOfPTs::SetPosition(grid);
  // The aids' results are dropped: the inflexions answer E_FAIL merely for being inactive, which
  // says nothing about the position.
  if (_inflexions)
    _inflexions->Refresh(_grid, GetSupportBody());
  if (_planes)
    _planes->Refresh(_grid);
  return result;
}

// Enabled and shown

HRESULT VEXKyCPMesh::Enable(VEXCommand* from, VEXNotification* notification) {
  ForEachTag([&](auto& tags) { tags.Enable(from, notification); });
  if (_directions)
    _directions->Enable(from, notification);
  // Aids are suspended and resumed rather than switched, so this does not go through SetActive.
  ForEachAid([](auto& aid) { aid.Resume(); });
  return VEXKySetOfPTs::Enable(from, notification);
}

HRESULT VEXKyCPMesh::Disable(VEXCommand* from, VEXNotification* notification) {
  ForEachTag([&](auto& tags) { tags.Disable(from, notification); });
  if (_directions)
    _directions->Disable(from, notification);
  ForEachAid([](auto& aid) { aid.Suspend(); });
  return VEXKySetOfPTs::Disable(from, notification);
}

HRESULT VEXKyCPMesh::SetShowMode(unsigned char mode) {
  ForEachTag([&](auto& tags) { tags.SetShowMode(mode); });
  return ShowNet(mode);
}

HRESULT VEXKyCPMesh::SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char extra) {
  ForEachTag([&](auto& tags) { tags.SetShowMode(mode, kinds, apply, extra); });
  // The tags get the call in any case; the net follows only when apply is exactly 1.
  if (apply == 1)
    ShowNet(mode);
  return S_OK;
}

/// All but the tags.
HRESULT VEXKyCPMesh::ShowNet(unsigned char mode) {
  if (_directions)
    _directions->SetShowMode(mode);
  ForEachAid([mode](auto& aid) { aid.Show(mode); });
  return VEXKySetOfPTs::SetShowMode(mode);
}

HRESULT VEXKyCPMesh::RemoveDashboardReaction(int mask) {
  ForEachTag([&](auto& tags) { tags.RemoveDashboardReaction(mask); });
  return VEXKySetOfPTs::RemoveDashboardReaction(mask);
}

// Aids

VEXBody_var VEXKyCPMesh::GetSupportBody() const { return VEXBody_var::Take(GetBodyFromSpec(_feature)); }

HRESULT VEXKyCPMesh::ShowInflexions(unsigned char on) {
  if (!_inflexions)
    return E_FAIL;
  // The switch comes before the refresh, which draws nothing while the aid is inactive.
  _inflexions->SetActive(on);
  return _inflexions->Refresh(_grid, GetSupportBody());
}

HRESULT VEXKyCPMesh::ShowHarmonizationPlanes(unsigned char on) {
  if (!_planes)
    return E_FAIL;
  _planes->SetActive(on);
  return _planes->Refresh(_grid);
}

HRESULT VEXKyCPMesh::SetHarmonizationPlaneMode(unsigned char on, int mode) {
  // The mode is set first so that the refresh below already draws by it. It is kept even when the
  // planes are being switched off.
  if (_planes)
    _planes->SetMode(mode);
  return ShowHarmonizationPlanes(on);
}

HRESULT VEXKyCPMesh::SetHarmonizationPlaneIndices(unsigned char on, int row, int column, int otherRow,
                                                  int otherColumn) {
  // The indices matter only in mode 2; in mode 1 the refresh does not read them.
  if (_planes)
    _planes->SetIndices(row, column, otherRow, otherColumn);
  return ShowHarmonizationPlanes(on);
}
