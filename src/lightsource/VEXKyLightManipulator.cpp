/*
 * Creates the two notifications about a turned light, sends them to the father and gives them up
 * for deletion when the transaction ends.
 */
#include "VEXKyLightManipulator.h"

#include <utility>

#include "VEXCleaner.h"
#include "VEXKyLightSourceNotifications.h"

VEXKyLightManipulator::VEXKyLightManipulator(VEXCommand* father, const VEXString& name)
    : VEXClass(father, name), _modified(new VEXKyDirectionModified), _endModified(new VEXKyDirectionEndModified) {}

void VEXKyLightManipulator::ReleaseNotifications() {
  // The slots become null, so a later Tell with them sends nothing.
  for (VEXNotification** notification : {&_modified, &_endModified})
    VEXCleaner::DeleteOnTransactionEnd(std::exchange(*notification, nullptr));
}

void VEXKyLightManipulator::Tell(VEXNotification* notification) {
  if (notification && GetFather())
    SendNotification(GetFather(), notification);
}
