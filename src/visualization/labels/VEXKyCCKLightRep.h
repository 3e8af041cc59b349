#pragma once

#include <array>

#include "VEX3DCustomRep.h"
#include "VEXKy3DAnnotationTextGP.h"
#include "VEXKyCCKLightType.h"

/// What a quick check of a connection found, as labels: gap in millimetres, angle in degrees, change of curvature in
/// percent. Between surfaces each stands at its own point; otherwise they are stacked at one they have in common.
///
/// A point belongs to the type that was in force when it was given; null keeps the former one.
class VEXKyCCKLightRep : public VEX3DCustomRep {
public:
  enum Kind { Distance, Angle, Curvature };

  VEXKyCCKLightRep();
  void SetDistance(double value, const VEXMathPoint* point) { Set(Distance, value, point); }
  void SetAngle(double value, const VEXMathPoint* point) { Set(Angle, value, point); }
  void SetCurvature(double value, const VEXMathPoint* point) { Set(Curvature, value, point); }
  void SetText(Kind, const VEXUnicodeString&, const VEXMathPoint*); // with its unit, whatever it says
  void SetDisplay(int which);                                       // adds up: 1 distance, 2 angle, 4 curvature
  void SetVisibility(int visible);                                  // has no say between surfaces
  void SetType(VEXKyCCKLightType type) { _type = type; }            // seen from the next change on
  VEXKyCCKLightRep(const VEXKyCCKLightRep&) = delete;

private:
  struct Value {
    VEXUnicodeString text, unit;
    VEXMathPoint point;
  };
  void Set(Kind, double value, const VEXMathPoint*);
  void Refresh();

  std::array<Value, 3> _values; // by kind
  VEXMathPoint _commonPoint;
  VEXKyCCKLightType _type = VEXKyCCKSurfaces;
  int _shown = 1 << Distance;
  bool _isVisible = true;
};
