#pragma once

#include <Bnd_Box2d.hxx>
#include <Geom2d_Curve.hxx>
#include <gp_Pnt2d.hxx>

#include "VEXFace.h"

/// The rectangle of parameters round a face. Where the face fills it, nobody need search for its borders.
class VEXFaceRectangle {
public:
  explicit VEXFaceRectangle(const VEXFace*);
  static const VEXFaceRectangle& Of(const VEXFace*); // kept until the face changes

  bool IsFilled() const { return _isFilled; }
  bool IsRound(const gp_Pnt2d&) const; // borders included
  /// Whether a part of a curve lies in a filled one for sure.
  bool Holds(const Handle(Geom2d_Curve) &, double low, double high) const;

private:
  bool IsOnSide(const Bnd_Box2d&) const;

  double _low[2] = {}, _high[2] = {}, _near[2] = {};
  bool _isFilled = false;
};
