#pragma once

#include <Geom_Surface.hxx>

#include <vector>

#include "VEXMathGridOfPoints.h"

/// A rectangle in the parameters of a surface.
struct VEXSurfaceRange {
  double uLow, uHigh, vLow, vHigh;
  bool operator==(const VEXSurfaceRange&) const = default;
};

/// Where a surface is sampled along one of its parameters.
struct VEXSampleLines {
  std::vector<double> at;
  std::vector<double> sharp; // where the surface has an edge
  double low = 0, high = 0;  // the ends; where all of a border is one point the samples begin beside it
  double scale = 1;          // times that a parameter is as long as in space, roughly
  bool isClosed = false;

  int Size() const { return static_cast<int>(at.size()); }
  double Place(int rank) const { return at[static_cast<std::size_t>(rank)] * scale; }
  bool HasBorderAt(int rank) const {
    return (rank == 0 && at.front() == low) || (rank + 1 == Size() && at.back() == high);
  }
  bool IsSharpAt(int rank) const;
  void Insert(const std::vector<double>& more);
};

/// Points of a part of a surface, row by row, close enough together to show how it runs.
class VEXSurfaceSamples {
public:
  VEXSurfaceSamples(const Handle(Geom_Surface) &, const VEXSurfaceRange&);
  const VEXSampleLines& GetU() const { return _u; }
  const VEXSampleLines& GetV() const { return _v; }
  const VEXMathPoint* GetPoints() const { return _points.GetPointArray(); }

  void Insert(const std::vector<double>& u, const std::vector<double>& v); // more lines
  void Halve();                                                            // twice as many either way

private:
  void Evaluate();
  void Measure();

  Handle(Geom_Surface) _surface;
  VEXSampleLines _u, _v;
  VEXMathGridOfPoints _points;
};
