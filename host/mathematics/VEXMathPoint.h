/*
 * Defines points in space and in a plane for a chosen number type, apart from vectors: two points
 * subtract to a vector, and a vector moves a point, while adding two points is not offered.
 * Coordinates start at 0. Distances go through the difference vector and take the root last, so
 * squares serve where lengths need just comparing.
 */
#pragma once

#include "VEXMathVector.h"

/// A point in space. An object is its coordinates and nothing else, so an array of points is an array of numbers.
template <class T> struct VEXPoint3 {
  T x = 0, y = 0, z = 0;

  constexpr VEXPoint3() = default;
  constexpr VEXPoint3(T x, T y, T z) : x(x), y(y), z(z) {}
  // Reads three numbers from the address, so there must be that many.
  explicit constexpr VEXPoint3(const T* xyz) : x(xyz[0]), y(xyz[1]), z(xyz[2]) {}
  // Float to double happens by itself; double to float may lose digits and must be written out.
  template <class U>
  explicit(sizeof(U) > sizeof(T)) constexpr VEXPoint3(const VEXPoint3<U>& p)
      : x(static_cast<T>(p.x)), y(static_cast<T>(p.y)), z(static_cast<T>(p.z)) {}

  void GetCoord(T* xyz) const { xyz[0] = x, xyz[1] = y, xyz[2] = z; }
  void GetCoord(T& ox, T& oy, T& oz) const { ox = x, oy = y, oz = z; }
  void SetCoord(T nx, T ny, T nz) { x = nx, y = ny, z = nz; }

  constexpr VEXPoint3& operator+=(const VEXVector3<T>& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
  constexpr VEXPoint3& operator-=(const VEXVector3<T>& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
  friend constexpr VEXPoint3 operator+(VEXPoint3 p, const VEXVector3<T>& v) { return p += v; }
  friend constexpr VEXPoint3 operator-(VEXPoint3 p, const VEXVector3<T>& v) { return p -= v; }
  // Start first, then end: the vector leads from q to p, so (3, 0, 0) - (1, 0, 0) is (2, 0, 0).
  friend constexpr VEXVector3<T> operator-(const VEXPoint3& p, const VEXPoint3& q) { return {q, p}; }
  // Exact comparison without a tolerance: 0.1 + 0.2 differs from 0.3 in double.
  friend constexpr bool operator==(const VEXPoint3&, const VEXPoint3&) = default;

  constexpr T SquareDistanceTo(const VEXPoint3& q) const { return (*this - q).SquareNorm(); }
  T DistanceTo(const VEXPoint3& q) const { return std::sqrt(SquareDistanceTo(q)); }
  /// To the nearest of many: its index from 0, the first of equal ones; -1 and index -1 when there is none.
  T DistanceTo(const VEXPoint3* points, int count, int& nearest) const {
    // Also marks least as not set yet, so the first point is taken whatever its distance.
    nearest = -1;
    T least = 0;
    for (int i = 0; i < count; ++i)
      if (const T square = SquareDistanceTo(points[i]); nearest < 0 || square < least) {
        least = square;
        nearest = i;
      }
    // Squares 9, 4 and 4 leave index 1 and least 4, so the answer is 2.
    return nearest < 0 ? T(-1) : std::sqrt(least);
  }
};

/// A point in a plane.
template <class T> struct VEXPoint2 {
  T x = 0, y = 0;

  constexpr VEXPoint2() = default;
  constexpr VEXPoint2(T x, T y) : x(x), y(y) {}
  explicit constexpr VEXPoint2(const T* xy) : x(xy[0]), y(xy[1]) {}
  // As in space, the narrowing conversion is the one to be written out.
  template <class U>
  explicit(sizeof(U) > sizeof(T)) constexpr VEXPoint2(const VEXPoint2<U>& p)
      : x(static_cast<T>(p.x)), y(static_cast<T>(p.y)) {}

  void GetCoord(T* xy) const { xy[0] = x, xy[1] = y; }
  void GetCoord(T& ox, T& oy) const { ox = x, oy = y; }
  void SetCoord(T nx, T ny) { x = nx, y = ny; }

  constexpr VEXPoint2& operator+=(const VEXVector2<T>& v) { return *this = {x + v.x, y + v.y}; }
  constexpr VEXPoint2& operator-=(const VEXVector2<T>& v) { return *this = {x - v.x, y - v.y}; }
  friend constexpr VEXPoint2 operator+(VEXPoint2 p, const VEXVector2<T>& v) { return p += v; }
  friend constexpr VEXPoint2 operator-(VEXPoint2 p, const VEXVector2<T>& v) { return p -= v; }
  friend constexpr VEXVector2<T> operator-(const VEXPoint2& p, const VEXPoint2& q) { return {q, p}; }
  friend constexpr bool operator==(const VEXPoint2&, const VEXPoint2&) = default;

  constexpr T SquareDistanceTo(const VEXPoint2& q) const { return (*this - q).SquareNorm(); }
  T DistanceTo(const VEXPoint2& q) const { return std::sqrt(SquareDistanceTo(q)); }
};

using VEXMathPoint = VEXPoint3<double>;
using VEXMathPointf = VEXPoint3<float>;
using VEXMathPoint2D = VEXPoint2<double>;
using VEXMathPoint2Df = VEXPoint2<float>;

using VEXListPtrVEXMathPoint = VEXListPtr<VEXMathPoint>;
using VEXListValVEXMathPoint = VEXListVal<VEXMathPoint>;

// The origin, made of the zeros that the members start with.
constexpr VEXMathPoint VEXMathO;
