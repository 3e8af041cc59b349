#pragma once

#include "VEX3DBagRep.h"
#include "VEXKyMAManipNotifications.h"
#include "VEXManipulator.h"
#include "VEXRawColl.h"

class VEXDlgContextualMenu;

/// Makes the pieces of a display pickable and offers two lists of orders in the contextual menu there. The father is
/// told which order was chosen for which piece.
class VEXKyMAManipulator : public VEXCommand {
public:
  VEXKyMAManipulator();
  ~VEXKyMAManipulator() override;

  void SetRep(VEXRep*); // a VEXKyLocalRep numbers its pieces; what is no bag in space leaves none
  void SetContextualMenuItems(const VEXListValVEXUnicodeString& titles, int list); // 1: the first list, else the second

  void ContextCB(VEXCommand*, VEXNotification*, void*);
  void ItemCB(VEXCommand*, VEXNotification*, void* number);
  void ItemPlusCB(VEXCommand*, VEXNotification*, void* number);

private:
  using ItemCallback = void (VEXKyMAManipulator::*)(VEXCommand*, VEXNotification*, void*);
  void TakeCB(VEXCommand*, VEXNotification*, void*) {} // the father hears of orders only
  int FindPiece(VEXNotification*) const;
  void AddItem(VEXDlgContextualMenu*, const VEXString& name, const VEXUnicodeString& title, ItemCallback, int number);
  void Tell(VEXKyNotification*, void* number);

  VEXVar<VEX3DBagRep> _rep;
  VEXKyMAManipDropNotification* _dropNotification;
  VEXKyMAManipNotification* _notification;
  VEXManipulator* _manipulator;
  VEXListValVEXUnicodeString _firstItems, _secondItems;
};
