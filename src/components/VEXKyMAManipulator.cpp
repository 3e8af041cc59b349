/*
 * Turns a choice in the contextual menu of a display into an order for the father. Opening the
 * menu stores the index of the piece in both notifications and appends the two lists of items;
 * choosing an item adds its number to the notification of its list and sends that. Both
 * notifications are made once and used again, so what they carry holds only until the next menu or
 * choice.
 */
#include "VEXKyMAManipulator.h"

#include "VEXCleaner.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXKyLocalRep.h"
#include "VEXKyOpenedMenu.h"

VEXKyMAManipulator::VEXKyMAManipulator()
    : VEXCommand(nullptr, "VEXKyMAManipulator"), _dropNotification(new VEXKyMAManipDropNotification),
      _notification(new VEXKyMAManipNotification), _manipulator(new VEXManipulator(this, "VEXKyMAManipulator_Manip")) {
  AddAnalyseNotificationCB(_manipulator, VEXManipulator::GetVURAzavova(), &VEXKyMAManipulator::ContextCB);
  for (const char* taken :
       {VEXManipulator::GetVEXPreactivate(), VEXManipulator::GetVEXMove(), VEXManipulator::GetVEXEndPreactivate(),
        VEXManipulator::GetVEXActivate(), VEXManipulator::GetVEXBeginManipulate(), VEXManipulator::GetVEXManipulate(),
        VEXManipulator::GetVEXEndManipulate()})
    AddAnalyseNotificationCB(_manipulator, taken, &VEXKyMAManipulator::TakeCB);
}

VEXKyMAManipulator::~VEXKyMAManipulator() {
  // The display is taken off the manipulator while that still exists.
  SetRep(nullptr);
  VEXCleaner::DeleteOnTransactionEnd(_dropNotification);
  VEXCleaner::DeleteOnTransactionEnd(_notification);
  _manipulator->Destroy();
}

void VEXKyMAManipulator::SetRep(VEXRep* rep) {
  if (_rep)
    _manipulator->RemoveRepToManipulate(_rep);
  // A rep of another kind becomes null in the cast, and then nothing is manipulated.
  _rep = dynamic_cast<VEX3DBagRep*>(rep);
  if (_rep)
    _manipulator->AddRepToManipulate(_rep);
}

void VEXKyMAManipulator::SetContextualMenuItems(const VEXListValVEXUnicodeString& titles, int list) {
  (list == 1 ? _firstItems : _secondItems) = titles;
}

// Goes from the notification to the viewer event and on to the path under the mouse, whose next
// child the display looks up. Where a link is missing, or the display is no VEXKyLocalRep, the
// answer is -1.
int VEXKyMAManipulator::FindPiece(VEXNotification* notification) const {
  auto* told = dynamic_cast<VEXVueNotification*>(notification);
  auto* event = told ? dynamic_cast<VEXViewerEvent*>(told->GetDataNotification()) : nullptr;
  VEXRepPath* path = event ? event->GetPickPathUnder() : nullptr;
  const auto* pieces = dynamic_cast<VEXKyLocalRep*>(static_cast<VEX3DBagRep*>(_rep));
  return path && pieces ? pieces->GetIndex(path->NextChildRep()) : -1;
}

void VEXKyMAManipulator::ContextCB(VEXCommand*, VEXNotification* notification, void*) {
  // Stored now, even if no menu is found, because the item callbacks are handed just their own
  // number and not the place of the mouse.
  void* piece = VEXDataOfInt(FindPiece(notification));
  _dropNotification->SetData(piece);
  _notification->SetData(piece);

  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  if (!menu)
    return;
  for (int i = 1; i <= _firstItems.Size(); ++i)
    AddItem(menu, VEXString("DropContext") + VEXString(i), _firstItems[i], &VEXKyMAManipulator::ItemCB, i);
  if (_secondItems.Size() > 0)
    new VEXDlgSeparatorItem(menu, "SeparatorContext");
  for (int i = 1; i <= _secondItems.Size(); ++i)
    AddItem(menu, "DropContext", _secondItems[i], &VEXKyMAManipulator::ItemPlusCB, i);
}

void VEXKyMAManipulator::AddItem(VEXDlgContextualMenu* menu, const VEXString& name, const VEXUnicodeString& title,
                                 ItemCallback callback, int number) {
  auto* item = new VEXDlgPushItem(menu, name);
  item->SetTitle(title);
  item->SetFather(this);
  AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), callback, VEXDataOfInt(number));
}

void VEXKyMAManipulator::ItemCB(VEXCommand*, VEXNotification*, void* number) { Tell(_dropNotification, number); }

void VEXKyMAManipulator::ItemPlusCB(VEXCommand*, VEXNotification*, void* number) { Tell(_notification, number); }

// With piece 3 under the mouse, the second item of the first list sends _dropNotification with
// value 2 and data 3. Without a father the value is set but nothing is sent.
void VEXKyMAManipulator::Tell(VEXKyNotification* notification, void* number) {
  notification->SetValue(VEXIntOfData(number));
  if (GetFather())
    SendNotification(GetFather(), notification);
}
