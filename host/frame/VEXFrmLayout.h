#pragma once

#include "VEXCallbackManager.h"

class VEXFrmWindow;

/// The windows of the application and which of them is current.
class VEXFrmLayout : public VEXClass<VEXFrmLayout, VEXCallbackManager> {
public:
  static VEXFrmLayout* GetCurrentLayout(); // null without an application
  VEXFrmWindow* GetCurrentWindow() const { return _windows.empty() ? nullptr : _windows.back(); }

  // Published when another window becomes current.
  static inline const char* const WINDOW_ACTIVATED = "VEXFrmLayout::WINDOW_ACTIVATED";
  static inline const char* const VIEWPOINT_CHANGED = "VEXFrmLayout::VIEWPOINT_CHANGED";

  void Activate(VEXFrmWindow*);
  void Leave(VEXFrmWindow*);

private:
  void Announce();
  std::vector<VEXFrmWindow*> _windows; // the current one last
};
using VEXFrmLayout_var = VEXVar<VEXFrmLayout>;
