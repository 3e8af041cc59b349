#pragma once

#include "VEXStartUp.h"

/// The types of features that every part knows.
struct VEXFeatureTypes {
  static constexpr const char* DeleteEvent = "VEXISpecEvents::DELETE";

  static VEXStartUp& Part();
  static VEXStartUp& GeometricalSet();
  static VEXStartUp& Datum(); // geometry without history
};
