#pragma once

class VEXNotification;
class VEXSpecObject;
class VEXSurfacicRep;

/// The further ways in which features show themselves.
struct VEXFeatureModes {
  static void Follow(const VEXNotification&);        // modes that are being switched, one or several
  static void Draw(VEXSpecObject&, VEXSurfacicRep&); // what those that are on add
};
