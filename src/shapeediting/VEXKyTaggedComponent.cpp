/*
 * Passes what happens to a component on to its tags, and makes, adjusts and ends such tags. The
 * overrides ask GetTags afresh at each call and return the base class's result; what the tags
 * answer is dropped. A new tag comes from CreateTag, goes through Adopt and leaves through End.
 */
#include "VEXKyTaggedComponent.h"

HRESULT VEXKyTaggedComponent::Enable(VEXCommand* from, VEXNotification* notification) {
  const HRESULT result = VEXKyBaseComponent::Enable(from, notification);
  for (VEXKy3DTextOption* tag : GetTags())
    tag->Enable(from, notification);
  return result;
}

HRESULT VEXKyTaggedComponent::Disable(VEXCommand* from, VEXNotification* notification) {
  const HRESULT result = VEXKyBaseComponent::Disable(from, notification);
  for (VEXKy3DTextOption* tag : GetTags())
    tag->Disable(from, notification);
  return result;
}

HRESULT VEXKyTaggedComponent::SetShowMode(unsigned char mode) {
  const HRESULT result = VEXKyBaseComponent::SetShowMode(mode);
  for (VEXKy3DTextOption* tag : GetTags())
    tag->SetShowMode(mode);
  return result;
}

HRESULT VEXKyTaggedComponent::SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char force) {
  const HRESULT result = VEXKyBaseComponent::SetShowMode(mode, kinds, apply, force);
  for (VEXKy3DTextOption* tag : GetTags())
    tag->SetShowMode(mode, kinds, apply, force); // it knows whether it is meant
  return result;
}

// Here the tags come first, before the base class changes the component's own reactions.
HRESULT VEXKyTaggedComponent::RemoveDashboardReaction(int mask) {
  for (VEXKy3DTextOption* tag : GetTags())
    tag->RemoveDashboardReaction(mask);
  return VEXKyBaseComponent::RemoveDashboardReaction(mask);
}

VEXKy3DTextOption* VEXKyTaggedComponent::CreateTag(const VEXMathPoint& position, const Texts& items, const Texts& shown,
                                                   bool hasLink) {
  // This count serves both lists, so shown needs at least as many texts as items.
  const int count = static_cast<int>(items.size());
  auto* tag = new VEXKy3DTextOption(this, position, count, items.data(), 0, 1, 1, VEXMiddleCenter, 1, hasLink);
  tag->SetShortText(count, shown.data(), 0);
  return tag;
}

void VEXKyTaggedComponent::Adopt(VEXKy3DTextOption* tag, int shownBy) {
  if (shownBy)
    tag->SetDashboardReaction(shownBy);
  // Comes after the setting above, so a reaction that the component reports as removed is also
  // taken from a tag that has just been given it.
  int removed = 0;
  GetDashboardReactionToTakeIntoAccount(removed);
  tag->RemoveDashboardReaction(removed);
  tag->ManageShowMode(this);
}

void VEXKyTaggedComponent::End(VEXVar<VEXKy3DTextOption>& ended) {
  // The owner's variable is emptied first: a second End finds nothing, and GetTagsOf skips the
  // part from here on. The local variable keeps the tag for the steps below.
  const auto tag = std::exchange(ended, nullptr);
  if (!tag)
    return;
  // The callbacks go before the tag does, or its events could still reach the owner's handlers.
  // The menu's callback was added only for tags with a link, yet it is removed here for all.
  for (VEXNotification* heard :
       {tag->GetItemSelectedNotification(), tag->GetItemPreactivatedNotification(), tag->GetContextMenuNotification()})
    if (heard)
      RemoveAnalyseNotificationCB(tag, heard);
  tag->CleanDependencies();
  tag->RequestDelayedDestruction();
}
