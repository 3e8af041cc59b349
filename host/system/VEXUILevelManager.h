#pragma once

/// Named levels of the user interface, all off at first: "PHV_TOLVAN", "ShapeBody", "MirrorAnalysis".
class VEXUILevelManager {
public:
  static int IsActive(const char* level);
  static void SetActive(const char* level, int active);
  static int PHV_TOLVAN() { return IsActive("PHV_TOLVAN"); } // design grids
};
