#include "VEXKyOnTheFlyFeatureAgent.h"

#include "VEXCleaner.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyPickedPoint.h"
#include "VEXVueNotification.h"

VEXKyOnTheFlyFeatureAgent::VEXKyOnTheFlyFeatureAgent(const VEXString& name, const char* typeName,
                                                     std::uint64_t behaviour, unsigned long filterFlags,
                                                     const VEXBaseUnknown_var& filter, unsigned long extraFlags)
    : VEXKyFeatureImportAgent(name, typeName, behaviour, filterFlags, filter, extraFlags),
      _moveOverElement(new VEXKyMoveOverElementNotif), _editor(GetEditor()) {
  SetBehaviorOnNotify(VEXPreactivate::ClassName(), 0);
  SetBehaviorOnNotify(VEXMove::ClassName(), 0);
}

VEXKyOnTheFlyFeatureAgent::~VEXKyOnTheFlyFeatureAgent() { VEXKyOnTheFlyFeatureAgent::CleanUpDependencies(); }

void VEXKyOnTheFlyFeatureAgent::CleanUpDependencies() {
  VEXCleaner::DeleteOnTransactionEnd(std::exchange(_moveOverElement, nullptr));
}

void* VEXKyOnTheFlyFeatureAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  _isMove = notification && notification->IsAKindOf(VEXMove::ClassName());
  return VEXFeatureAgent::DecodeNotification(sender, notification);
}

void VEXKyOnTheFlyFeatureAgent::FollowPick(VEXPathElement* path) {
  if (const auto point = VEXKyGetPickedPoint(path))
    _onTheFlyPoint = *point;
}

VEXPathElement* VEXKyOnTheFlyFeatureAgent::CheckPath(VEXPathElement* path, int mode) {
  auto checked = VEXPathElement_var::Take(VEXFeatureAgent::CheckPath(path, mode));
  if (dynamic_cast<VEXGraphicPathElement*>(static_cast<VEXPathElement*>(checked)))
    FollowPick(checked);
  else if (_onTheFlyMode)
    return nullptr;
  return checked.Give();
}

VEXMathPoint VEXKyOnTheFlyFeatureAgent::GetOTFPointOnSpec() {
  FollowPick(GetValue());
  return _onTheFlyPoint;
}
