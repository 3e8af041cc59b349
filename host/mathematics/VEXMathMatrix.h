#pragma once

#include <array>
#include <vector>

#include "VEXMathVector.h"

/// A matrix of numbers, zeros at first; rows and columns count from 0.
class VEXMathMxNMatrix {
public:
  VEXMathMxNMatrix(int rows, int columns)
      : _rows(rows), _columns(columns), _values(static_cast<std::size_t>(rows) * static_cast<std::size_t>(columns)) {}
  int GetNbRows() const { return _rows; }
  int GetNbColumns() const { return _columns; }
  double Get(int i, int j) const { return _values.at(At(i, j)); }
  void Set(int i, int j, double value) { _values.at(At(i, j)) = value; }

private:
  std::size_t At(int i, int j) const { return static_cast<std::size_t>(i * _columns + j); }

  int _rows, _columns;
  std::vector<double> _values;
};

class VEXMathMxNFullMatrix : public VEXMathMxNMatrix {
public:
  using VEXMathMxNMatrix::VEXMathMxNMatrix;
};

class VEXMath3x3Matrix {
public:
  VEXMath3x3Matrix(double a11, double a12, double a13, double a21, double a22, double a23, double a31, double a32,
                   double a33)
      : _rows{VEXMathVector(a11, a12, a13), {a21, a22, a23}, {a31, a32, a33}} {}

  double InfiniteNorm() const; // the largest sum of a row's sizes
  friend VEXMath3x3Matrix operator/(VEXMath3x3Matrix m, double divisor) {
    for (VEXMathVector& row : m._rows)
      row /= divisor;
    return m;
  }
  VEXMathVector operator*(const VEXMathVector& v) const { return {_rows[0] * v, _rows[1] * v, _rows[2] * v}; }

  /// Of a symmetric matrix: unit vectors, the one of the least value first, each with its largest component positive,
  /// so that a plane fitted twice does not flip.
  void EigenVectors(VEXMathVector out[3], double* values = nullptr) const;

private:
  std::array<VEXMathVector, 3> _rows;
};
