#include "VEXSelector.h"

#include <cmath>

#include "VEXCommandSelector.h"
#include "VEXFrmEditor.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXIPathAccess.h"
#include "VEXISubElements.h"
#include "VEXMouseEvent.h"
#include "VEXRep.h"
#include "VEXViewer.h"

namespace {

constexpr float Still = 2; // pixels that a click may move

VEXBaseUnknown* ObjectOf(const VEXPick& pick) {
  for (auto rep = pick.reps.rbegin(); rep != pick.reps.rend(); ++rep)
    if (VEXBaseUnknown* object = (*rep)->GetId().GetObject())
      return object;
  return nullptr;
}

/// The active path, without the document, goes on with the object's own from their first common element.
void Join(VEXPathElement& path, const VEXPathElement& active) {
  const auto& upper = active.GetElements();
  std::size_t common = upper.size();
  for (std::size_t i = 1; i < upper.size() && common == upper.size(); ++i)
    if (path.GetSize() && upper[i]->IsEqual(path.GetElement(1)))
      common = i;
  for (std::size_t i = common; i-- > 1;)
    path.AddFather(upper[i]);
}

bool IsCommandRunning() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector && selector->GetRunningCommand();
}

} // namespace

VEXSelector::VEXSelector(VEXFrmEditor& editor, VEXViewer& viewer) : _editor(editor), _viewer(viewer) {
  AddCallback(viewer.GetSupport(), VEXGraphicWindow::DEVICE_ACTION, &VEXSelector::Follow);
}

VEXPathElement* VEXSelector::MakePath(const VEXFrmEditor& editor, const VEXPick& pick) {
  VEXBaseUnknown* object = ObjectOf(pick);
  const VEXIPathAccess_var access(object);
  if (!access)
    return nullptr;
  const auto path = VEXPathElement_var::Take(access->GetPath());
  Join(*path, editor.GetUIActivePath());
  if (const VEXISubElements_var parts(object); parts && pick.object)
    path->AddChild(VEXBaseUnknown_var::Take(parts->GetSubElement(pick.object)));
  const auto point = VEXBaseUnknown_var::Take(new VEXGraphicElementIntersection(pick.point));
  return new VEXGraphicPathElement(*path, point);
}

VEXPathElement_var VEXSelector::UnderMouse() {
  for (const VEXPick& pick : _viewer.GetPicks())
    if (auto path = VEXPathElement_var::Take(MakePath(_editor, pick)))
      return path;
  return {};
}

void VEXSelector::Follow(const char*, void*, VEXNotification* notification, void*, int) {
  const auto* event = dynamic_cast<VEXMouseEvent*>(notification);
  if (!event || IsCommandRunning())
    return;
  if (event->GetAct() == VEXMouseEvent::Move)
    Preselect(UnderMouse());
  else if (event->GetAct() == VEXMouseEvent::Press)
    _pressed = event->GetPosition();
  else if (event->GetAct() == VEXMouseEvent::Release &&
           std::hypot(event->GetPosition().x - _pressed.x, event->GetPosition().y - _pressed.y) <= Still)
    Select(UnderMouse(), event->GetModifier() & 4);
}

void VEXSelector::Preselect(VEXPathElement* path) {
  if (path && _editor.GetPSO()->IsMember(path))
    return;
  _editor.GetPSO()->Empty();
  _editor.GetPSO()->AddElement(path);
}

void VEXSelector::Select(VEXPathElement* path, bool toggle) {
  const bool goes = toggle && path && _editor.GetCSO()->IsMember(path);
  for (VEXXSO* set : {static_cast<VEXXSO*>(_editor.GetCSO()), static_cast<VEXXSO*>(_editor.GetHSO())}) {
    if (!toggle)
      set->Empty();
    if (goes)
      set->RemoveElement(path);
    else
      set->AddElement(path);
    set->EndOfChanges();
  }
}
