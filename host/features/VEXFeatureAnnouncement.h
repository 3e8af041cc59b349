#pragma once

class VEXSpecObject;

/// Tells the world that features have new results.
struct VEXFeatureAnnouncement {
  /// The update-stamp event first, then what shows the feature is brought up to date.
  static void Send(VEXSpecObject&);
};
