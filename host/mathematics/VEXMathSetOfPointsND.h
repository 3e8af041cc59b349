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
  VEXMathSetOfPointsND& operator=(const VEXMathSetOfPointsND&);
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
  void Reset() { Resize(0); } // keeps room and dimension
  void Resize(int number);
  void Pack() { _coordinates.shrink_to_fit(); }

  void RemoveMultiplePoints(double tolerance, int = 0);         // keeps the first of each, in order
  int AddNewPoint(const double* coordinates, double tolerance); // only when none lies that near; 1 when added
  int AddNewPoint(const VEXMathPoint&, double tolerance);
  int IsIncludedIn(const double* coordinates, double tolerance, int& index,
                   const VEXTolerance&) const; // of the first near one

protected:
  VEXMathSetOfPointsND(int dimension, int room, bool withVectors);

private:
  friend class VEXMathSetOfPointsNDWithVectors;
  using Rows = std::vector<double>; // `dimension` numbers for each point

  auto Row(Rows& rows, int i) const { return rows.begin() + static_cast<std::ptrdiff_t>(i) * _dimension; }
  auto Row(const Rows& rows, int i) const { return rows.begin() + static_cast<std::ptrdiff_t>(i) * _dimension; }
  template <class F> void ForAllRows(F change) {
    change(_coordinates);
    if (_withVectors)
      change(_vectors);
  }
  void MakeRoom(int i); // for one point of zeros
  bool IsNear(int i, const double* coordinates, double tolerance) const;
  int FindNear(const double* coordinates, double tolerance) const; // -1 when none
  int FindWidestDirection() const;

  int _dimension;
  bool _withVectors = false;
  Rows _coordinates, _vectors;
};

using VEXListPtrVEXMathSetOfPointsND = VEXListPtr<VEXMathSetOfPointsND>;

/// Points that each have a vector of the same dimension, null unless given. It goes where its point goes.
class VEXMathSetOfPointsNDWithVectors : public VEXMathSetOfPointsND {
public:
  explicit VEXMathSetOfPointsNDWithVectors(int dimension, int room = 0) : VEXMathSetOfPointsND(dimension, room, true) {}
  int IsAKindOf(const char* className) const override;
  using VEXMathSetOfPointsND::AddPoint;
  void AddPoint(const double* point, const double* vector);
  void GetVector(int i, double* vector) const;
  void ReplaceVector(int i, const double* vector);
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
