/*
 * Switches off the control points and segments that a feature draws itself while it is edited, and
 * gives them back afterwards. Hiding remembers each feature in one list for points and one for
 * segments; showing consults these lists, so what was off beforehand stays off. Each change is
 * announced along the feature's path, so that viewers redraw and undo can reverse it. The drawing
 * of points by the dress-up is switched separately, in both directions.
 */
#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCtrlPointsVisu.h"
#include "VEXIKySegmentVisu.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIModelEvents.h"
#include "VEXIMultiVisuPersistent.h"
#include "VEXIPathAccess.h"
#include "VEXKyDressUpServices.h"
#include "VEXKyDressUpURTransaction.h"
#include "VEXKySetOfCPs.h"

// What a feature shows of its control points itself. While it is edited, the mesh of the set stands there instead.

namespace {

/// Viewers follow, and the step that is open can take it back.
void Announce(const VEXISpecObject_var& feature, VEXVisuModeType type, VEXPathElement* path, unsigned char points,
              unsigned char segments) {
  // Without an actual change there is nothing to take back, and a feature without model events has
  // no viewers to tell.
  if (!(points || segments) || !VEXIModelEvents_var(feature))
    return;
  const auto record =
      VEXVar<VEXKyDressUpURTransaction>(new VEXKyDressUpURTransaction(feature, type, path, points, segments));
  record->UpdateDressUpShowMode(type);
  // The record is given up here only when it reports a failure.
  if (FAILED(record->IsOK()))
    record->Release();
}

} // namespace

void VEXKySetOfCPs::HideDressUp(const VEXISpecObject_var& feature) {
  if (!feature)
    return;
  const VEXIMultiVisuPersistent_var modes(feature);
  const auto path = VEXVar<VEXPathElement>::Take(GetPath(feature));
  // Answers 1 only if the mode was on and is now off. That answer goes into the undo record, which
  // so covers just what really changed.
  const auto hide = [&](const char* mode, VEXListValVEXISpecObject_var& hidden) -> unsigned char {
    if (modes->GetMode(mode) != VEXVisuModeOn)
      return 0;
    modes->SetMode(mode, VEXVisuModeOff);
    // A feature hidden several times is still listed once.
    if (!hidden.Locate(feature))
      hidden.Append(feature);
    return 1;
  };
  if (modes && path) {
    // Points are switched in a statement of their own, before the segments.
    const unsigned char points = hide(VEXIKyCtrlPointsVisu::ClassName(), _hiddenControlPoints);
    Announce(feature, VEXVisuModeOff, path, points, hide(VEXIKySegmentVisu::ClassName(), _hiddenSegments));
  }
  // Runs even where modes or path are absent, since it depends on neither.
  SetCtrlPtVisuForDressUp(feature, 0);
}

void VEXKySetOfCPs::ShowDressUp(const VEXISpecObject_var& feature) {
  if (!feature)
    return;
  const VEXIMultiVisuPersistent_var modes(feature);
  const auto path = VEXVar<VEXPathElement>::Take(GetPath(feature));
  const auto show = [&](const char* mode, const VEXListValVEXISpecObject_var& hidden) -> unsigned char {
    // A feature not in the list had this mode off before editing and keeps it off. The list is not
    // shortened here, so hiding and showing can alternate.
    if (modes->GetMode(mode) == VEXVisuModeOn || !hidden.Locate(feature))
      return 0;
    modes->SetMode(mode, VEXVisuModeOn);
    return 1;
  };
  if (modes && path) {
    const unsigned char points = show(VEXIKyCtrlPointsVisu::ClassName(), _hiddenControlPoints);
    Announce(feature, VEXVisuModeOn, path, points, show(VEXIKySegmentVisu::ClassName(), _hiddenSegments));
  }
  SetCtrlPtVisuForDressUp(feature, 1);
}

void VEXKySetOfCPs::SetDressUpShowMode(unsigned char show) {
  // Only 1 shows; other values hide.
  for (const VEXISpecObject_var& feature : _edited.GetFeatures())
    show == 1 ? ShowDressUp(feature) : HideDressUp(feature);
}

HRESULT VEXKySetOfCPs::SetCtrlPtVisuForDressUp(const VEXISpecObject_var& feature, unsigned char on) {
  const auto tuning = VEXIKyDressUpVisuTunning_var::Take(GetDressUpVisuTunning(feature));
  if (!tuning)
    return E_FAIL;
  tuning->SetControlPointsDrawn(on);
  const VEXISpecObject_var data(tuning);
  // The change is dispatched as a modification of the tuning object itself, not of the feature, so
  // that its drawing is renewed.
  if (const VEXIModelEvents_var events(data); events) {
    VEXModify redrawn(data, VEXBaseUnknown::ClassId(), 1);
    events->Dispatch(redrawn);
  }
  return S_OK;
}

/// From the product that the editor shows, if there is one, down to the feature.
VEXPathElement* VEXKySetOfCPs::GetPath(const VEXISpecObject_var& feature) const {
  // The path is handed over to the caller, who has to release it; both callers here do so through
  // Take. Null means that there is no editor or that the feature is of another kind.
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  const VEXIPathAccess_var access(feature);
  if (!editor || !access || !VEXIMechanicalFeature_var(feature) || !VEXIGeometricalElement_var(feature))
    return nullptr;
  VEXPathElement above(editor->GetUIActivePath());
  // A document at the top is no part of the product path and is taken off.
  if (VEXBaseUnknown* top = above.GetElement(1); VEXVar<VEXDocument>(top))
    above.RemoveElement(top);
  VEXPathElement* path = access->GetPath();
  // Goes from the innermost element outwards, since each father is put on top: A, B above feature
  // F gives first B, F and then A, B, F.
  for (int i = above.GetSize(); path && i > 0; --i)
    path->AddFather(above.GetElement(i));
  return path;
}
