#pragma once

#include "VEXKy3DTextOption.h"

/// A component that is seen by its tags: they are enabled, shown and hidden with it.
class VEXKyTaggedComponent : public VEXKyBaseComponent {
public:
  using VEXKyBaseComponent::VEXKyBaseComponent;

  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char force) override;
  HRESULT SetShowMode(unsigned char mode) override;
  HRESULT RemoveDashboardReaction(int mask) override;

protected:
  using Texts = std::vector<VEXUnicodeString>;
  template <class Owner> using Handler = void (Owner::*)(VEXCommand*, VEXNotification*, void* number);

  virtual std::vector<VEXKy3DTextOption*> GetTags() const = 0;                                  // those there are
  template <class Parts> static std::vector<VEXKy3DTextOption*> GetTagsOf(const Parts& parts) { // with a tag or none
    std::vector<VEXKy3DTextOption*> tags;
    for (const auto& part : parts)
      if (part.tag)
        tags.push_back(part.tag);
    return tags;
  }
  /// A new tag with a menu, and what it shows for each item. Both handlers get a number of the owner's.
  template <class Owner>
  VEXKy3DTextOption* CreateTag(const VEXMathPoint& position, const Texts& items, const Texts& shown, bool hasLink,
                               Handler<Owner> chosen, Handler<Owner> preactivated, int number) {
    auto* tag = CreateTag(position, items, shown, hasLink);
    AddAnalyseNotificationCB(tag, tag->GetItemSelectedNotification(), chosen, VEXDataOfInt(number));
    if (hasLink)
      AddAnalyseNotificationCB(tag, tag->GetContextMenuNotification(), chosen, VEXDataOfInt(number));
    AddAnalyseNotificationCB(tag, tag->GetItemPreactivatedNotification(), preactivated, VEXDataOfInt(number));
    return tag;
  }
  /// A new tag follows the setting by which it is shown (0: none), unless the owner has taken that over.
  void Adopt(VEXKy3DTextOption*, int shownBy);
  void End(VEXVar<VEXKy3DTextOption>&); // also in the middle of its own event

private:
  VEXKy3DTextOption* CreateTag(const VEXMathPoint&, const Texts& items, const Texts& shown, bool hasLink);
};
