/*
 * Two containers, one of points and one of vectors, get their size on construction and are then
 * read and overwritten by index. An index outside the size throws std::out_of_range.
 */
#pragma once

#include <vector>

#include "VEXMathPoint.h"

/// A fixed number of points, from 0.
class VEXMathSetOfPoints {
public:
  // The number must not be negative: the cast would turn -1 into a huge size, which the vector
  // refuses by throwing.
  explicit VEXMathSetOfPoints(int number) : _points(static_cast<std::size_t>(number)) {}
  // Copies the points, so the caller's array need not outlive the call.
  VEXMathSetOfPoints(int number, const VEXMathPoint* points) : _points(points, points + number) {}

  int GetNumberOfPoints() const { return static_cast<int>(_points.size()); }
  VEXMathPoint GetPoint(int i) const { return _points.at(static_cast<std::size_t>(i)); }
  void SetPoint(int i, const VEXMathPoint& point) { _points.at(static_cast<std::size_t>(i)) = point; }
  // SetPoint overwrites in place, so this pointer stays valid across it and shows the new value.
  const VEXMathPoint* GetPointArray() const { return _points.data(); }

  /// The mean and three directions, the one of the widest spread first; kind 0 point, 1 line, 2 plane, 3 space.
  void GetAffineSpace(VEXMathPoint& origin, VEXMathVector three[3], int& kind) const;

private:
  std::vector<VEXMathPoint> _points;
};

class VEXMathSetOfVectors {
public:
  explicit VEXMathSetOfVectors(int number) : _vectors(static_cast<std::size_t>(number)) {}
  VEXMathSetOfVectors(int number, const VEXMathVector* vectors) : _vectors(vectors, vectors + number) {}

  int GetNumberOfVectors() const { return static_cast<int>(_vectors.size()); }
  VEXMathVector GetVector(int i) const { return _vectors.at(static_cast<std::size_t>(i)); }
  void SetVector(int i, const VEXMathVector& vector) { _vectors.at(static_cast<std::size_t>(i)) = vector; }

private:
  std::vector<VEXMathVector> _vectors;
};
