/*
 * Builds the rep of an object when first asked, keeps it, and hides or shows it as the object's
 * properties say.
 */
#include "VEXExtIVisu.h"

#include "VEXIVisProperties.h"
#include "VEXModelNotifications.h"
#include "VEXNewRep.h"

VEXRep* VEXExtIVisu::GiveRep() {
  if (!_rep) {
    _rep = BuildRep();
    FollowShow();
    // Called once _rep is set and its show mode known, so the hook finds both.
    if (_rep && VEXNewRep)
      VEXNewRep(GetImpl());
  }
  return _rep;
}

int VEXExtIVisu::ModifyRep(const VEXNotification& event) {
  if (!event.IsAKindOf(VEXModifyShowAttribut::ClassName()))
    return 0;
  FollowShow();
  return 1;
}

void VEXExtIVisu::FollowShow() {
  const VEXIVisProperties_var properties(GetImpl());
  VEXVisPropertiesValues values;
  VEXShowAttribut show;
  if (_rep && properties && SUCCEEDED(properties->GetPropertiesAtt(values, VEXIVisProperties::Show)) &&
      SUCCEEDED(values.GetShow(show)))
    _rep->SetShowMode(show == VEXHidden);
}
