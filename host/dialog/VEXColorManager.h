#pragma once

#include "VEXCallbackManager.h"

/// Holds the colour that VEXVisColorEditorPanel edits, 0 to 1 each. The application has one.
class VEXColorManager : public VEXClass<VEXColorManager, VEXCallbackManager> {
public:
  VEXColorManager();
  ~VEXColorManager() override;
  static VEXColorManager* GetColorManager(); // null without an application

  void SetInitialColor(float, float, float) {}
  void SetCurrentColor(float red, float green, float blue) { _current = {red, green, blue}; }
  void GetCurrentColor(float& red, float& green, float& blue) const { _current.Get(red, green, blue); }

  static const char* NEW_COLOR_CHANGED() { return "VEXColorManager::NEW_COLOR_CHANGED"; } // at every pick

private:
  struct Color {
    float red = 0, green = 0, blue = 0;
    void Get(float& r, float& g, float& b) const { r = red, g = green, b = blue; }
  };
  Color _current;
};
