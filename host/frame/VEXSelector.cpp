#include "VEXSelector.h"

#include <cmath>
#include <cstring>

#include "VEXCommandSelector.h"
#include "VEXFrmEditor.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXISubElements.h"
#include "VEXMakePickedObject.h"
#include "VEXMouseEvent.h"
#include "VEXRep.h"
#include "VEXViewer.h"

namespace {

constexpr float Still = 2; // pixels that a click may move
constexpr unsigned Control = 4;

VEXBaseUnknown* ObjectOf(const VEXPick& pick) {
  for (auto rep = pick.reps.rbegin(); rep != pick.reps.rend(); ++rep)
    if (VEXBaseUnknown* object = (*rep)->GetId().GetObject())
      return object;
  return nullptr;
}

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
  if (std::strcmp(className, VEXSO::ClassName()) != 0)
    return VEXGraphicPathElement::MetaObject()->IsAKindOf(className) ? NearestPath(*editor, picks).Give() : nullptr;
  auto* all = new VEXSO;
  for (const VEXPick& pick : picks)
    all->AddElement(VEXPathElement_var::Take(VEXSelector::MakePath(*editor, pick)));
  return all;
}
const bool supplied = (VEXMakePickedObject = &MakePickedObject, true);

} // namespace

VEXSelector::VEXSelector(VEXFrmEditor& editor, VEXViewer& viewer) : _editor(editor), _viewer(viewer) {
  AddCallback(viewer.GetSupport(), VEXGraphicWindow::DEVICE_ACTION, &VEXSelector::Follow);
}

/// The active path, without the document, goes on with the object's own from their first common element.
VEXPathElement* VEXSelector::MakePath(const VEXFrmEditor& editor, VEXIPathAccess& access) {
  const auto own = VEXPathElement_var::Take(access.GetPath());
  std::vector<VEXBaseUnknown_var> path;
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
  VEXBaseUnknown* object = ObjectOf(pick);
  const VEXIPathAccess_var access(object);
  if (!access)
    return nullptr;
  const auto path = VEXPathElement_var::Take(MakePath(editor, *access));
  if (const VEXISubElements_var parts(object); parts && pick.object)
    path->AddChild(VEXBaseUnknown_var::Take(parts->GetSubElement(pick.object)));
  const auto point = VEXBaseUnknown_var::Take(new VEXGraphicElementIntersection(pick.point));
  return new VEXGraphicPathElement(*path, point);
}

bool VEXSelector::IsCommandRunning() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector && selector->GetRunningCommand();
}

VEXPathElement_var VEXSelector::UnderMouse() { return NearestPath(_editor, _viewer.GetPicks()); }

void VEXSelector::Follow(const char*, void*, VEXNotification* notification, void*, int) {
  const auto* event = dynamic_cast<VEXMouseEvent*>(notification);
  if (!event)
    return;
  const auto pressed = event->GetAct() == VEXMouseEvent::Move ? _pressed : std::exchange(_pressed, std::nullopt);
  if (IsCommandRunning())
    return;
  const VEXMathPoint2Df& at = event->GetPosition();
  if (event->GetAct() == VEXMouseEvent::Move)
    Preselect(UnderMouse());
  else if (event->GetAct() == VEXMouseEvent::Press)
    _pressed = at;
  else if (event->GetAct() == VEXMouseEvent::Release && pressed &&
           std::hypot(at.x - pressed->x, at.y - pressed->y) <= Still)
    Select(_editor, UnderMouse(), event->GetModifier());
}

void VEXSelector::Preselect(VEXPathElement* path) {
  if (path && _editor.GetPSO()->IsMember(path))
    return;
  _editor.GetPSO()->Empty();
  _editor.GetPSO()->AddElement(path);
}

void VEXSelector::Select(VEXFrmEditor& editor, VEXPathElement* path, unsigned keys) {
  const bool toggle = keys & Control;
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
