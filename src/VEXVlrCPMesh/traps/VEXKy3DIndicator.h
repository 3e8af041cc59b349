#pragma once

#include "VEX3DIndicator.h"

class VEXKyCPTrapSelection;

/// Lets the trap selection hear the drags in a view. When it ends, the view has its former indicator again.
class VEXKy3DIndicator : public VEXClass<VEXKy3DIndicator, VEX3DIndicator> {
public:
  VEXKy3DIndicator(VEXKyCPTrapSelection* listener, const VEXString& name, VEX3DViewpoint* viewpoint)
      : VEXClass(nullptr, name, viewpoint), _listener(listener) {}
  void SetListener(VEXKyCPTrapSelection* listener) { _listener = listener; } // not held; null possible
  void SetPreviousIndicator(VEXIndicator* indicator, int mode) { _previous = indicator, _previousMode = mode; }

  void Tell(VEXVueNotification&, VEXVueSender& part) override;
  void BeginManipulate(VEXNotification*) override;
  void Manipulate(VEXNotification*) override;
  void EndManipulate(VEXNotification*) override;
  void RequestDelayedDestruction() override;

private:
  bool HearsAll() const;

  VEXKyCPTrapSelection* _listener;
  VEXIndicator_var _previous;
  int _previousMode = 0;
  bool _mayClick = false; // the button that is down
};
