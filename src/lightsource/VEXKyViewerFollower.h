#pragma once

#include <functional>

#include "VEXEventSubscriber.h"

class VEXNotification;
class VEXViewer;

/// Stays with the viewer that is current at first until it closes, then goes on to the next one, at once or as soon as
/// one opens.
class VEXKyViewerFollower : public VEXClass<VEXKyViewerFollower, VEXEventSubscriber> {
public:
  /// Called with each viewer, at once with the first; null while none is open. The former one is still whole then.
  explicit VEXKyViewerFollower(std::function<void(VEXViewer*)> enter);

private:
  void Follow();
  void ViewerClosed(const char*, void*, VEXNotification*, void*, int) { Follow(); }
  void WindowActivated(const char*, void*, VEXNotification*, void*, int);

  std::function<void(VEXViewer*)> _enter;
  bool _hasViewer = false;
};
