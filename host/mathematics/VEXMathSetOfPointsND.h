#pragma once

#include <vector>

#include "VEXMathPoint.h"
#include "VEXMathSetOfLongs.h"

class VEXTolerance;

/// Points of any dimension, from 0, all in one array of numbers.
class VEXMathSetOfPointsND {
public:
  explicit VEXMathSetOfPointsND(int dimension, int room = 0);
  virtual ~VEXMathSetOfPointsND() = default;
  VEXMathSetOfPointsND(const VEXMathSetOfPointsND&) = default;
  VEXMathSetOfPointsND& operator=(const VEXMathSetOfPointsND&) = default;
  virtual int IsAKindOf(const char* className) const;

  int GetDimension() const { return _dimension; }
  int GetNumberOfPoints() const { return static_cast<int>(_coordinates.size()) / _dimension; }
  void GetPoint(int i, double* coordinates) const;
  void GetPoint(int i, VEXMathPoint&) const; // what the dimension lacks is 0
  const double* GetCoord() const { return _coordinates.data(); }

  void AddPoint(const double* coordinates) { InsertPoint(GetNumberOfPoints(), coordinates); }
  void AddPoint(const VEXMathPoint& point) { InsertPoint(GetNumberOfPoints(), point); }
  void InsertPoint(int i, const double* coordinates);
  void InsertPoint(int i, const VEXMathPoint&);
  void ReplacePoint(int i, const double* coordinates);
  void ReplacePoint(int i, const VEXMathPoint&);
  void ReplacePoints(int number, const double* coordinates); // all of them
  void RemovePoints(const VEXMathSetOfLongs& indices);       // as they were before the call

  void AddSet(const VEXMathSetOfPointsND&, int = 0);
  void AutoInvert();
  void Reset() { _coordinates.clear(); } // keeps room and dimension
  void Resize(int number) { _coordinates.resize(static_cast<std::size_t>(number) * _dimension); }
  void Pack() { _coordinates.shrink_to_fit(); }

  void RemoveMultiplePoints(double tolerance, int = 0);      // keeps the first of each, in order
  int AddNewPoint(const double* coordinates, double tolerance); // only when none lies that near; 1 when added
  int AddNewPoint(const VEXMathPoint&, double tolerance);
  int IsIncludedIn(const double* coordinates, double tolerance, int& index, const VEXTolerance&) const; // of the first near one

protected:
  int FindNear(const double* coordinates, double tolerance, int before) const; // -1 when none

private:
  auto At(int i) { return _coordinates.begin() + static_cast<std::ptrdiff_t>(i) * _dimension; }

  int _dimension;
  std::vector<double> _coordinates;
};

using VEXListPtrVEXMathSetOfPointsND = VEXListPtr<VEXMathSetOfPointsND>;

/// Points that each have a vector of the same dimension.
class VEXMathSetOfPointsNDWithVectors : public VEXMathSetOfPointsND {
public:
  explicit VEXMathSetOfPointsNDWithVectors(int dimension, int room = 0)
      : VEXMathSetOfPointsND(dimension, room), _vectors(dimension, room) {}
  int IsAKindOf(const char* className) const override;
  void AddPoint(const double* point, const double* vector);
  void GetVector(int i, double* vector) const { _vectors.GetPoint(i, vector); }
  void ReplaceVector(int i, const double* vector) { _vectors.ReplacePoint(i, vector); }

private:
  VEXMathSetOfPointsND _vectors;
};

/// Points with a tangent at either end; a null vector leaves that end free.
class VEXMathSetOfPointsNDTwoTangents : public VEXMathSetOfPointsND {
public:
  VEXMathSetOfPointsNDTwoTangents(int dimension, int room, const VEXMathVector& start, const VEXMathVector& end)
      : VEXMathSetOfPointsND(dimension, room), _start(start), _end(end) {}
  int IsAKindOf(const char* className) const override;
  void GetTangents(VEXMathVector& start, VEXMathVector& end) const { start = _start, end = _end; }

private:
  VEXMathVector _start, _end;
};
