/*
 * Defines vectors and unit vectors, in space and in a plane, for a chosen number type. Between two
 * vectors * is the dot product and ^ the cross product, which in a plane is a single signed
 * number. The plain operators work on a copy through the compound ones. Directions inherit all
 * this but normalise when constructed and delete the operators that would change their length, so
 * adding or scaling them yields plain vectors. The coordinates stay public, so writing to them
 * directly bypasses that rule.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "VEXList.h"
#include "VEXMathConstant.h"
#include "VEXResult.h"

// Declared only, which is enough for the constructors that take two points; whoever calls those
// needs the full definitions.
template <class T> struct VEXPoint3;
template <class T> struct VEXPoint2;

/// A vector in space. An object is its coordinates and nothing else. Single precision widens by itself; narrowing is
/// written out.
template <class T> struct VEXVector3 {
  T x = 0, y = 0, z = 0;

  constexpr VEXVector3() = default;
  constexpr VEXVector3(T x, T y, T z) : x(x), y(y), z(z) {}
  explicit constexpr VEXVector3(const T* xyz) : x(xyz[0]), y(xyz[1]), z(xyz[2]) {}
  // Leads from the first point to the second: (1, 1, 1) to (3, 1, 0) gives (2, 0, -1).
  constexpr VEXVector3(const VEXPoint3<T>& from, const VEXPoint3<T>& to)
      : x(to.x - from.x), y(to.y - from.y), z(to.z - from.z) {}
  template <class U>
  explicit(sizeof(U) > sizeof(T)) constexpr VEXVector3(const VEXVector3<U>& v)
      : x(static_cast<T>(v.x)), y(static_cast<T>(v.y)), z(static_cast<T>(v.z)) {}

  void GetCoord(T* xyz) const { xyz[0] = x, xyz[1] = y, xyz[2] = z; }
  void GetCoord(T& ox, T& oy, T& oz) const { ox = x, oy = y, oz = z; }
  void SetCoord(T nx, T ny, T nz) { x = nx, y = ny, z = nz; }

  constexpr VEXVector3 operator-() const { return {-x, -y, -z}; }
  // All three sums are formed before the assignment, so adding a vector to itself works.
  constexpr VEXVector3& operator+=(const VEXVector3& w) { return *this = {x + w.x, y + w.y, z + w.z}; }
  constexpr VEXVector3& operator-=(const VEXVector3& w) { return *this = {x - w.x, y - w.y, z - w.z}; }
  constexpr VEXVector3& operator*=(T factor) { return *this = {x * factor, y * factor, z * factor}; }
  constexpr VEXVector3& operator/=(T divisor) { return *this = {x / divisor, y / divisor, z / divisor}; }
  friend constexpr VEXVector3 operator+(VEXVector3 v, const VEXVector3& w) { return v += w; }
  friend constexpr VEXVector3 operator-(VEXVector3 v, const VEXVector3& w) { return v -= w; }
  // As friends defined in the class these are not templates themselves, so the factor converts: an
  // int can scale a vector of doubles.
  friend constexpr VEXVector3 operator*(VEXVector3 v, T factor) { return v *= factor; }
  friend constexpr VEXVector3 operator*(T factor, VEXVector3 v) { return v *= factor; }
  friend constexpr VEXVector3 operator/(VEXVector3 v, T divisor) { return v /= divisor; }
  friend constexpr T operator*(const VEXVector3& v, const VEXVector3& w) { return v.x * w.x + v.y * w.y + v.z * w.z; }
  // Right-handed: (1, 0, 0) ^ (0, 1, 0) is (0, 0, 1), and swapping the two flips the sign.
  friend constexpr VEXVector3 operator^(const VEXVector3& v, const VEXVector3& w) {
    return {v.y * w.z - v.z * w.y, v.z * w.x - v.x * w.z, v.x * w.y - v.y * w.x};
  }
  friend constexpr bool operator==(const VEXVector3&, const VEXVector3&) = default;

  constexpr T SquareNorm() const { return *this * *this; }
  T Norm() const { return std::sqrt(SquareNorm()); }
  /// A vector of squared length exactly 1 stays as it is, a null vector becomes (1, 0, 0).
  constexpr VEXVector3& Normalize() {
    const T square = SquareNorm();
    if (square == T(1))
      return *this;
    // A vector so short that its square underflows to 0 is treated as null as well. Otherwise (3,
    // 0, 4) has square 25 and becomes (0.6, 0, 0.8).
    return *this = square == T(0) ? VEXVector3(1, 0, 0) : *this / std::sqrt(square);
  }

  int IsParallel(const VEXVector3& w) const { // within 1e-6 rad, sign ignored; a null vector is neither
    const T lengths = Norm() * w.Norm();
    // The cross product has the length of both lengths times the sine of the angle, so the bound
    // is on the sine, whatever the lengths.
    return lengths > 0 && (*this ^ w).Norm() <= T(1e-6) * lengths;
  }
  int IsOrthogonal(const VEXVector3& w) const {
    const T lengths = Norm() * w.Norm();
    // Here the bound is on the cosine, which near a right angle is about the deviation in radians.
    return lengths > 0 && std::abs(*this * w) <= T(1e-6) * lengths;
  }
  // Using both sine and cosine keeps small angles and those near pi accurate, where an arc cosine
  // loses digits.
  double GetAngleTo(const VEXVector3& w) const { return std::atan2((*this ^ w).Norm(), *this * w); } // 0 to pi
  double GetAngleTo(const VEXVector3& w, const VEXVector3& about) const {                            // 0 up to 2 pi
    const double angle = GetAngleTo(w);
    // Only the side on which the third vector lies matters, not its length: from x to y is a
    // quarter turn about z, and three quarters about -z.
    const double turned = (*this ^ w) * about < 0 ? VEX2PI - angle : angle;
    return turned < VEX2PI ? turned : 0; // the whole turn that is left of a tiny angle
  }
  double AngleTo(const VEXVector3& w, const VEXVector3& about) const { // the same in degrees
    return GetAngleTo(w, about) * VEXRadianToDegree;
  }
  // Turns by the right-hand rule, in radians. The axis is taken by value because it is normalised
  // here; a null axis becomes (1, 0, 0).
  VEXVector3& Rotate(VEXVector3 about, double angle) {
    about.Normalize();
    const T c = static_cast<T>(std::cos(angle)), s = static_cast<T>(std::sin(angle));
    // Rodrigues' formula: the part along the axis stays and the rest turns. For x about z by a
    // quarter turn, c is 0 and s is 1, which leaves z ^ x = y.
    return *this = *this * c + (about ^ *this) * s + about * ((about * *this) * (1 - c));
  }
};

/// A vector of length 1, (1, 0, 0) unless told otherwise.
template <class T> struct VEXDirection3 : VEXVector3<T> {
  constexpr VEXDirection3() : VEXVector3<T>(1, 0, 0) {}
  constexpr VEXDirection3(T x, T y, T z) : VEXDirection3(VEXVector3<T>(x, y, z)) {}
  explicit constexpr VEXDirection3(const T* xyz) : VEXDirection3(VEXVector3<T>(xyz)) {}
  // Not explicit, so a plain vector given where a direction is expected is normalised on the way:
  // (0, 0, 5) arrives as (0, 0, 1).
  constexpr VEXDirection3(const VEXVector3<T>& v) : VEXVector3<T>(v) { this->Normalize(); }
  // Normalises again after narrowing, since rounding the coordinates can move the length off 1.
  template <class U>
  explicit(sizeof(U) > sizeof(T)) constexpr VEXDirection3(const VEXDirection3<U>& d)
      : VEXDirection3(VEXVector3<T>(d)) {}
  constexpr VEXDirection3 operator-() const { return VEXDirection3(VEXVector3<T>::operator-()); }

  // Hides the inherited setter, which would store the numbers without normalising them.
  void SetCoord(T x, T y, T z) { *this = VEXDirection3(x, y, z); }
  void operator+=(const VEXVector3<T>&) = delete; // what would change the length
  void operator-=(const VEXVector3<T>&) = delete;
  void operator*=(T) = delete;
  void operator/=(T) = delete;
};

/// A vector in a plane.
template <class T> struct VEXVector2 {
  T x = 0, y = 0;

  constexpr VEXVector2() = default;
  constexpr VEXVector2(T x, T y) : x(x), y(y) {}
  explicit constexpr VEXVector2(const T* xy) : x(xy[0]), y(xy[1]) {}
  constexpr VEXVector2(const VEXPoint2<T>& from, const VEXPoint2<T>& to) : x(to.x - from.x), y(to.y - from.y) {}
  template <class U>
  explicit(sizeof(U) > sizeof(T)) constexpr VEXVector2(const VEXVector2<U>& v)
      : x(static_cast<T>(v.x)), y(static_cast<T>(v.y)) {}

  void GetCoord(T* xy) const { xy[0] = x, xy[1] = y; }
  void GetCoord(T& ox, T& oy) const { ox = x, oy = y; }
  void SetCoord(T nx, T ny) { x = nx, y = ny; }

  constexpr VEXVector2 operator-() const { return {-x, -y}; }
  constexpr VEXVector2& operator+=(const VEXVector2& w) { return *this = {x + w.x, y + w.y}; }
  constexpr VEXVector2& operator-=(const VEXVector2& w) { return *this = {x - w.x, y - w.y}; }
  constexpr VEXVector2& operator*=(T factor) { return *this = {x * factor, y * factor}; }
  constexpr VEXVector2& operator/=(T divisor) { return *this = {x / divisor, y / divisor}; }
  friend constexpr VEXVector2 operator+(VEXVector2 v, const VEXVector2& w) { return v += w; }
  friend constexpr VEXVector2 operator-(VEXVector2 v, const VEXVector2& w) { return v -= w; }
  friend constexpr VEXVector2 operator*(VEXVector2 v, T factor) { return v *= factor; }
  friend constexpr VEXVector2 operator*(T factor, VEXVector2 v) { return v *= factor; }
  friend constexpr VEXVector2 operator/(VEXVector2 v, T divisor) { return v /= divisor; }
  friend constexpr T operator*(const VEXVector2& v, const VEXVector2& w) { return v.x * w.x + v.y * w.y; }
  // Positive when w lies counterclockwise from v: (1, 0) ^ (0, 1) is 1.
  friend constexpr T operator^(const VEXVector2& v, const VEXVector2& w) { return v.x * w.y - v.y * w.x; }
  friend constexpr bool operator==(const VEXVector2&, const VEXVector2&) = default;

  constexpr T SquareNorm() const { return *this * *this; }
  T Norm() const { return std::sqrt(SquareNorm()); }
  constexpr VEXVector2& Normalize() {
    const T square = SquareNorm();
    if (square == T(1))
      return *this;
    return *this = square == T(0) ? VEXVector2(1, 0) : *this / std::sqrt(square);
  }
  int IsParallel(const VEXVector2& w) const { // as in space
    const T lengths = Norm() * w.Norm();
    // The cross product is signed here, so its absolute value is what ignores the sense.
    return lengths > 0 && std::abs(*this ^ w) <= T(1e-6) * lengths;
  }
  int IsOrthogonal(const VEXVector2& w) const {
    const T lengths = Norm() * w.Norm();
    return lengths > 0 && std::abs(*this * w) <= T(1e-6) * lengths;
  }
  double GetAngleTo(const VEXVector2& w) const { // signed, above -pi up to pi
    const double angle = std::atan2(*this ^ w, *this * w);
    // The arc tangent can give -pi when the cross product is a negative zero; folding it leaves
    // one answer for opposite vectors. From (1, 0) to (0, -1) the result is -pi/2.
    return angle <= -VEXPI ? VEXPI : angle;
  }
};

// The plane's counterpart of VEXDirection3, with the same rule on length; a null vector becomes
// (1, 0).
template <class T> struct VEXDirection2 : VEXVector2<T> {
  constexpr VEXDirection2() : VEXVector2<T>(1, 0) {}
  constexpr VEXDirection2(T x, T y) : VEXDirection2(VEXVector2<T>(x, y)) {}
  constexpr VEXDirection2(const VEXVector2<T>& v) : VEXVector2<T>(v) { this->Normalize(); }
  constexpr VEXDirection2 operator-() const { return VEXDirection2(VEXVector2<T>::operator-()); }

  void SetCoord(T x, T y) { *this = VEXDirection2(x, y); }
  void operator+=(const VEXVector2<T>&) = delete; // what would change the length
  void operator-=(const VEXVector2<T>&) = delete;
  void operator*=(T) = delete;
  void operator/=(T) = delete;
};

using VEXMathVector = VEXVector3<double>;
using VEXMathVectorf = VEXVector3<float>;
using VEXMathVector2D = VEXVector2<double>;
using VEXMathVector2Df = VEXVector2<float>;
using VEXMathDirection = VEXDirection3<double>;
using VEXMathDirectionf = VEXDirection3<float>;
using VEXMathDirection2D = VEXDirection2<double>;

using VEXListPtrVEXMathVector = VEXListPtr<VEXMathVector>;
using VEXListPtrVEXMathDirection = VEXListPtr<VEXMathDirection>;
using VEXListValVEXMathVector = VEXListVal<VEXMathVector>;

// These can be constants because their squared length is exactly 1: Normalize then returns before
// std::sqrt, which need not be usable at compile time.
constexpr VEXMathDirection VEXMathI(1, 0, 0), VEXMathJ(0, 1, 0), VEXMathK(0, 0, 1);

/// The unit vector along first ^ second; E_FAIL when they are parallel.
inline HRESULT Binormal(const VEXMathVector& first, const VEXMathVector& second, VEXMathVector& out) {
  const VEXMathVector across = first ^ second;
  // IsParallel says no for a null vector, so the zero test must catch that case before the
  // division. On failure, out is left as it was.
  if (across.SquareNorm() == 0 || first.IsParallel(second))
    return E_FAIL;
  out = across / across.Norm();
  return S_OK;
}
