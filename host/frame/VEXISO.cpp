/*
 * Keeps a list of objects in step with the viewers registered by ShowIn: adding or removing an
 * object is passed on to the visualization manager for each of them, and a viewer that joins late
 * gets the objects already there. Objects are compared with IsEqual, so an object that is in the
 * list already is not attached twice.
 */
#include "VEXISO.h"

#include <algorithm>

#include "VEXFillDictionary.h"
#include "VEXModelEvents.h"
#include "VEXVisManager.h"

namespace {

constexpr int Layer = 1; // over the scene

class EventsOfSet : public VEXClass<EventsOfSet, VEXModelEvents> {
public:
  static constexpr const char* Extends = "VEXISO";
};
const VEXFillDictionary events(EventsOfSet::MetaObject(), VEXIModelEvents::MetaObject());

} // namespace

int VEXISO::IsMember(VEXBaseUnknown* object) const {
  return std::any_of(_elements.begin(), _elements.end(),
                     [&](const VEXBaseUnknown_var& one) { return one->IsEqual(object); });
}

void VEXISO::AddElement(VEXBaseUnknown* object) {
  if (!object || IsMember(object))
    return;
  _elements.push_back(VEXBaseUnknown_var(object));
  for (VEXVizViewer* viewer : _viewers)
    VEXVisManager::GetVisManager()->Attach(object, viewer, Layer);
}

void VEXISO::RemoveElement(VEXBaseUnknown* object, int) {
  // Holds the object until the end, since the list may have had the last reference and Detach
  // still needs it.
  const VEXBaseUnknown_var kept = object;
  if (!std::erase_if(_elements, [&](const VEXBaseUnknown_var& one) { return one->IsEqual(object); }))
    return;
  for (VEXVizViewer* viewer : _viewers)
    VEXVisManager::GetVisManager()->Detach(object, viewer, Layer);
}

void VEXISO::UpdateElement(VEXBaseUnknown* object, int) {
  if (IsMember(object))
    VEXVisManager::GetVisManager()->Refresh(object);
}

void VEXISO::ShowIn(VEXVizViewer* viewer) {
  _viewers.push_back(viewer);
  for (const VEXBaseUnknown_var& object : _elements)
    VEXVisManager::GetVisManager()->Attach(object, viewer, Layer);
}

void VEXISO::LeaveViewer(VEXVizViewer* viewer) { std::erase(_viewers, viewer); }
