/*
 * Builds maps made of three columns and a translation from axis systems, mirrors and rotations,
 * then combines, inverts and applies them. A column is the image of a unit vector, so the helpers
 * only need to say where those three go. Points take the translation, vectors and directions do
 * not.
 */
#include "VEXMathTransformation.h"

#include "VEXError.h"

namespace {

/// From the coordinates in an axis to those of the model.
VEXMathTransformation OutOf(const VEXMathAxis& axis) {
  return {axis.GetFirstDirection(), axis.GetSecondDirection(), axis.GetThirdDirection(),
          axis.GetOrigin() - VEXMathPoint()};
}

/// The linear map that this function describes, keeping a point where it is.
template <class F> VEXMathTransformation About(const VEXMathPoint& fixed, F map) {
  // The translation p - L(p) makes p its own image, since L(p) + p - L(p) = p.
  const VEXMathVector from = fixed - VEXMathPoint();
  return {map(VEXMathVector(1, 0, 0)), map(VEXMathVector(0, 1, 0)), map(VEXMathVector(0, 0, 1)), from - map(from)};
}

} // namespace

// The inverse acts first and yields the coordinates in the first axis; the second axis then places
// those same numbers in the model.
VEXMathTransformation::VEXMathTransformation(const VEXMathAxis& from, const VEXMathAxis& to)
    : VEXMathTransformation(OutOf(to) * OutOf(from).GetInverse()) {}

VEXMathTransformation::VEXMathTransformation(const VEXMathPlane& mirror)
    : VEXMathTransformation(About(mirror.GetOrigin(), [normal = mirror.GetNormal()](const VEXMathVector& v) {
        // Takes away the part along the normal twice: with normal (0, 0, 1), (1, 2, 3) becomes (1,
        // 2, -3).
        return v - normal * (2 * (v * normal));
      })) {}

VEXMathTransformation::VEXMathTransformation(const VEXMathLine& about, double degrees)
    : VEXMathTransformation(About(about.GetOrigin(), [&](VEXMathVector v) {
        return v.Rotate(about.GetDirection(), degrees * VEXDegreeToRadian);
      })) {}

// The comparison is exact, so a product that is off by one rounding is not an identity.
int VEXMathTransformation::IsIdentity() const {
  const VEXMathTransformation identity;
  return std::equal(_columns, _columns + 3, identity._columns) && _translation == identity._translation;
}

VEXMathTransformation VEXMathTransformation::GetInverse() const {
  const auto& [a, b, c] = _columns;
  const double determinant = (a ^ b) * c;
  // Measuring the determinant against the column lengths makes the test independent of scale: a
  // uniform scaling by 0.001 has 1e-9 for both and passes. Written as a negation, it also refuses
  // NaN and null columns.
  const double size = a.Norm() * b.Norm() * c.Norm();
  if (!(std::abs(determinant) > 1e-12 * size))
    throw VEXError("This transformation cannot be undone");
  // These are the rows of the inverse: row1 gives 1 with a and 0 with b and c. The constructor
  // takes columns, hence the regrouping.
  const VEXMathVector row1 = (b ^ c) / determinant, row2 = (c ^ a) / determinant, row3 = (a ^ b) / determinant;
  VEXMathTransformation inverse({row1.x, row2.x, row3.x}, {row1.y, row2.y, row3.y}, {row1.z, row2.z, row3.z}, {});
  // From q = L(p) + t follows p = L'(q) - L'(t), where L' is the inverse linear part; Map uses the
  // columns alone, so they must be set by now.
  inverse._translation = -inverse.Map(_translation);
  return inverse;
}

VEXMathLine VEXMathTransformation::operator*(const VEXMathLine& line) const {
  // The step goes through Map as a plain vector, so a scaling changes its length too.
  return VEXMathLine::WithStep(*this * line.GetOrigin(), Map(line.GetStep()));
}

VEXMathPlane VEXMathTransformation::operator*(const VEXMathPlane& plane) const {
  return {*this * plane.GetOrigin(), *this * plane.GetFirstDirection(), *this * plane.GetSecondDirection()};
}

VEXMathAxis VEXMathTransformation::operator*(const VEXMathAxis& axis) const {
  return {*this * axis.GetOrigin(), *this * axis.GetFirstDirection(), *this * axis.GetSecondDirection(),
          *this * axis.GetThirdDirection()};
}

VEXMathTransformation VEXMathTransformation::operator*(const VEXMathTransformation& first) const {
  return {Map(first._columns[0]), Map(first._columns[1]), Map(first._columns[2]),
          Map(first._translation) + _translation};
}
