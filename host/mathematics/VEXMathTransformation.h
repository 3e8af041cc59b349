#pragma once

#include "VEXMathAxis.h"
#include "VEXMathPlane.h"

/// A linear map and a translation.
class VEXMathTransformation {
public:
  VEXMathTransformation() = default; // identity
  /// The motion that carries one axis system onto the other: (axis, VEXMathOIJK) gives the coordinates that a point of
  /// the model has in the axis, (VEXMathOIJK, axis) leads back.
  VEXMathTransformation(const VEXMathAxis& from, const VEXMathAxis& to);
  explicit VEXMathTransformation(const VEXMathVector& translation) : _translation(translation) {}
  explicit VEXMathTransformation(const VEXMathPlane& mirror);
  VEXMathTransformation(const VEXMathLine& about, double degrees);
  VEXMathTransformation(const VEXMathVector& column1, const VEXMathVector& column2, const VEXMathVector& column3,
                        const VEXMathVector& translation)
      : _columns{column1, column2, column3}, _translation(translation) {}

  int IsIdentity() const;
  VEXMathTransformation GetInverse() const; // VEXError when there is none
  void Invert() { *this = GetInverse(); }
  const VEXMathVector& GetColumn(int i) const { return _columns[i]; } // from 0
  const VEXMathVector& GetTranslation() const { return _translation; }

  VEXMathPoint operator*(const VEXMathPoint& p) const {
    return VEXMathPoint() + Map(p - VEXMathPoint()) + _translation;
  }
  VEXMathVector operator*(const VEXMathVector& v) const { return Map(v); } // not moved
  VEXMathDirection operator*(const VEXMathDirection& d) const { return Map(d); }
  VEXMathLine operator*(const VEXMathLine&) const;
  VEXMathPlane operator*(const VEXMathPlane&) const;
  VEXMathAxis operator*(const VEXMathAxis&) const;
  VEXMathTransformation operator*(const VEXMathTransformation& first) const; // the right one acts first

private:
  VEXMathVector Map(const VEXMathVector& v) const { return _columns[0] * v.x + _columns[1] * v.y + _columns[2] * v.z; }

  VEXMathVector _columns[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  VEXMathVector _translation;
};
