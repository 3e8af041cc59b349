/*
 * Turns picks into paths below the document and, while no command runs, uses them to keep the sets
 * of the editor. A notification from a shown object comes in through Tell, one from the background
 * through HearGround; both hand KeepSets the path under the mouse, or null, and KeepSets chooses
 * between Preselect and Select. Tell passes the notification on to the base manipulator in either
 * case. MakePath also serves the function installed at start-up that makes picked objects by class
 * name.
 */
#include "VEXSelector.h"

#include <cstring>

#include "VEXCommandSelector.h"
#include "VEXFrmEditor.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXISubElements.h"
#include "VEXIndicator.h"
#include "VEXMakePickedObject.h"
#include "VEXMouseEvent.h"
#include "VEXViewer.h"

namespace {

// Skips picks for which MakePath gives null, so the result is empty only when no pick leads to a
// path.
VEXPathElement_var NearestPath(const VEXFrmEditor& editor, const std::vector<VEXPick>& picks) {
  for (const VEXPick& pick : picks)
    if (auto path = VEXPathElement_var::Take(VEXSelector::MakePath(editor, pick)))
      return path;
  return {};
}

VEXBaseUnknown* MakePickedObject(const char* className, const std::vector<VEXPick>& picks) {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  if (!editor || !className)
    return nullptr;
  // For a set, the paths of all picks go in. Otherwise the name may be that of
  // VEXGraphicPathElement or of a class it derives from, and the first pick with a path decides.
  if (std::strcmp(className, VEXSO::ClassName()) != 0)
    return VEXGraphicPathElement::MetaObject()->IsAKindOf(className) ? NearestPath(*editor, picks).Give() : nullptr;
  auto* all = new VEXSO;
  for (const VEXPick& pick : picks)
    all->AddElement(VEXPathElement_var::Take(VEXSelector::MakePath(*editor, pick)));
  return all;
}
// The comma expression stores the function while this constant is initialised, so nobody has to
// call anything to install it.
const bool supplied = (VEXMakePickedObject = &MakePickedObject, true);

} // namespace

VEXSelector::VEXSelector(VEXFrmEditor& editor, VEXViewer& viewer)
    : VEXClass(VEXCommandSelector::GetCommandSelectorInstance(), "Selector"), _editor(editor) {
  viewer.SetSelector(this);
  viewer.GetBackgroundIndicator()->SetFather(GetFather());
}

/// The active path, without the document, goes on with the object's own from their first common element.
VEXPathElement* VEXSelector::MakePath(const VEXFrmEditor& editor, VEXIPathAccess& access) {
  const auto own = VEXPathElement_var::Take(access.GetPath());
  std::vector<VEXBaseUnknown_var> path;
  // With an active path of document, P, A and an own path of A, F, the document is skipped, P is
  // kept, and at A the own path takes over: P, A, F. Without a common element the whole own path
  // follows.
  for (const VEXBaseUnknown_var& upper : editor.GetUIActivePath().GetElements()) {
    if (upper == editor.GetDocument())
      continue;
    const auto& lower = own->GetElements();
    const auto common = std::find(lower.begin(), lower.end(), upper);
    if (common != lower.end()) {
      path.insert(path.end(), common, lower.end());
      return new VEXPathElement(path);
    }
    path.push_back(upper);
  }
  path.insert(path.end(), own->GetElements().begin(), own->GetElements().end());
  return new VEXPathElement(path);
}

VEXPathElement* VEXSelector::MakePath(const VEXFrmEditor& editor, const VEXPick& pick) {
  VEXBaseUnknown* object = pick.GetObject();
  const VEXIPathAccess_var access(object);
  if (!access)
    return nullptr;
  const auto path = VEXPathElement_var::Take(MakePath(editor, *access));
  // The sub-element has to be added before the graphic path is built from this path.
  if (const VEXISubElements_var parts(object); parts && pick.object)
    path->AddChild(VEXBaseUnknown_var::Take(parts->GetSubElement(pick.object)));
  const auto point = VEXBaseUnknown_var::Take(new VEXGraphicElementIntersection(pick.point));
  return new VEXGraphicPathElement(*path, point);
}

bool VEXSelector::IsCommandRunning() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector && selector->GetRunningCommand();
}

void VEXSelector::Tell(VEXVueNotification& notification, VEXVueSender& part) {
  if (!IsCommandRunning())
    KeepSets(notification, NearestPath(_editor, notification.GetAct()->GetPicks()));
  VEXManipulator::Tell(notification, part);
}

void VEXSelector::HearGround(VEXVueNotification& notification) {
  if (!IsCommandRunning())
    KeepSets(notification, nullptr);
}

void VEXSelector::KeepSets(VEXVueNotification& notification, VEXPathElement* under) {
  const VEXViewAct& act = *notification.GetAct();
  if (notification.IsAKindOf(GetVEXPreactivate()) || notification.IsAKindOf(GetVEXMove()))
    Preselect(under);
  else if (notification.IsAKindOf(GetVEXEndPreactivate()))
    Preselect(nullptr);
  else if (notification.IsAKindOf(GetVEXEndManipulate()) && !act.GetDrag().moved)
    Select(_editor, under, act.GetMouse()->GetModifier());
}

void VEXSelector::Preselect(VEXPathElement* path) {
  // A path that is already a member leaves the set alone, so moving within one object doesn't
  // empty and refill it.
  if (path && _editor.GetPSO()->IsMember(path))
    return;
  _editor.GetPSO()->Empty();
  _editor.GetPSO()->AddElement(path);
}

void VEXSelector::Select(VEXFrmEditor& editor, VEXPathElement* path, unsigned keys) {
  const bool toggle = keys & VEXControl;
  // Asked before the loop, because its first pass changes the CSO; both sets then get the same
  // removal or addition.
  const bool goes = toggle && path && editor.GetCSO()->IsMember(path);
  for (VEXXSO* set : {static_cast<VEXXSO*>(editor.GetCSO()), static_cast<VEXXSO*>(editor.GetHSO())}) {
    if (!toggle)
      set->Empty();
    if (goes)
      set->RemoveElement(path);
    else
      set->AddElement(path);
    set->EndOfChanges();
  }
}
