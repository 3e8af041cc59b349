#pragma once

#include "VEXIndicationSegment.h"
#include "VEXVueSender.h"

/// Hears what the mouse does where nothing is hit or, in front, whatever it does in a view. It moves nothing. Without a
/// father it reports to that of the viewer's own indicator.
class VEXIndicator : public VEXClass<VEXIndicator, VEXVueSender> {
public:
  VEXIndicator(VEXCommand* father, const VEXString& name, VEXViewpoint* viewpoint)
      : VEXClass(father, name), _viewpoint(viewpoint) {}

  VEXViewpoint* GetViewpoint() const { return _viewpoint; }
  void SetMultiSelectionBehavior(int) {}
  /// What lay under the pointer; null for a notification that comes from no viewer.
  const VEXIndicationSegment* GetIndicateEvent(VEXNotification*);

  // A drag; each sends its notification.
  virtual void BeginManipulate(VEXNotification* notification) { Report(notification); }
  virtual void Manipulate(VEXNotification* notification) { Report(notification); }
  virtual void EndManipulate(VEXNotification* notification) { Report(notification); }

  bool HearsEachMove() const override { return true; }
  void Tell(VEXVueNotification&, VEXVueSender& part) override;

private:
  void Report(VEXNotification*);

  VEXViewpoint_var _viewpoint;
  VEXIndicationSegment_var _segment;
};
using VEXIndicator_var = VEXVar<VEXIndicator>;
