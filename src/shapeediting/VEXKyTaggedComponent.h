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
  virtual std::vector<VEXKy3DTextOption*> GetTags() const = 0; // those there are
  /// A new tag follows the setting by which it is shown (0: none), unless the owner has taken that over.
  void Adopt(VEXKy3DTextOption*, int shownBy);
  void End(VEXVar<VEXKy3DTextOption>&); // also in the middle of its own event
};
