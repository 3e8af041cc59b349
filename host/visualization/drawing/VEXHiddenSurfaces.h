#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "VEXMathPoint.h"

/// A triangle on the screen, its depth measured in pixels as well.
struct VEXScreenTriangle {
  std::array<VEXMathPoint, 3> corners;
  std::array<float, 3> light;
  int item = 0; // it belongs to
  bool translucent = false;
  std::array<float, 3> along{}; // the image that it is painted with
};

/// Sorts triangles so that painting one after the other gives what is seen, and leaves out those that are hidden. A
/// raster of depths tells which is in front; triangles that cross each other are cut up along the crossing.
class VEXHiddenSurfaces {
public:
  VEXHiddenSurfaces(std::vector<VEXScreenTriangle>, int width, int height);

  const std::vector<VEXScreenTriangle>& GetPainted() const { return _triangles; } // in this order
  /// By an opaque triangle in front of it? An outline is covered only where nothing beside it lies farther.
  bool IsCovered(const VEXMathPoint& pixel, bool outline = false) const;

private:
  struct Spot {
    double depth;
    int owner; // -1: none
  };
  struct Plane { // of a triangle: its depth anywhere
    double atOrigin, alongX, alongY, least, most;
    double DepthAt(double x, double y) const { return std::clamp(atOrigin + alongX * x + alongY * y, least, most); }
  };
  using Pair = std::pair<int, int>; // the first is painted before the second

  static Plane PlaneOf(const VEXScreenTriangle&);
  template <class F> void ForEachSpot(const VEXScreenTriangle&, const Plane&, F f);
  void Fill();
  Spot SpotAt(double x, double y) const;
  std::vector<Pair> Compare(); // drops the hidden ones from the order
  bool CutCrossing(const std::vector<Pair>&);
  void Sort(const std::vector<Pair>&);

  int _width, _height;
  std::vector<VEXScreenTriangle> _triangles;
  std::vector<Spot> _spots;
  std::vector<Plane> _planes; // of the owners
  std::vector<char> _seen;
};
