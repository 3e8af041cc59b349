/*
 * Converts axis systems and transformations to a display placement and back: the columns become
 * the directions, the translation the origin. Digits lost to single precision stay lost.
 */
#include "VEX4x4Matrix.h"

VEX4x4Matrix::VEX4x4Matrix(const VEXMathAxis& axis)
    : VEX4x4Matrix(VEXMathTransformation(axis.GetFirstDirection(), axis.GetSecondDirection(), axis.GetThirdDirection(),
                                         axis.GetOrigin() - VEXMathPoint())) {}

VEX4x4Matrix::VEX4x4Matrix(const VEXMathTransformation& t)
    : _x(t.GetColumn(0)), _y(t.GetColumn(1)), _z(t.GetColumn(2)), _origin(VEXMathPoint() + t.GetTranslation()) {}

VEXMathTransformation VEX4x4Matrix::GetTransformation() const {
  return {_x, _y, _z, VEXMathPoint(_origin) - VEXMathPoint()};
}
