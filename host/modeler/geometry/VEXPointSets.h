#pragma once

#include <algorithm>

#include "VEXMathSetOfPointsND.h"
#include "VEXPointRow.h"
#include "VEXSurface.h"

/// The first coordinates of each point, or chosen ones; what a point lacks is 0.
inline VEXPointRow VEXRowOf(const VEXMathSetOfPointsND& set, const std::vector<int>& coordinates) {
  VEXPointRow row{static_cast<int>(coordinates.size()), {}};
  const double* point = set.GetCoord();
  for (int i = 0; i < set.GetNumberOfPoints(); ++i, point += set.GetDimension())
    for (const int coordinate : coordinates)
      row.points.push_back(coordinate >= 0 && coordinate < set.GetDimension() ? point[coordinate] : 0);
  return row;
}

/// Points in (u, v), as far from each other as their places on the surface are. Beside a pole a short way may lead far
/// in (u, v) and needs its time there too: half of what it would take where the surface is widest.
inline VEXPointRow VEXRowOn(const VEXSurface& surface, VEXPointRow row) {
  double wideU = 0, wideV = 0;
  for (int i = 0; i < row.CountPoints(); ++i) {
    const std::vector<double> at = row.GetPoint(i);
    VEXMathVector du, dv;
    surface.EvalFirstDeriv(surface.CreateParam(at[0], at[1]), du, dv);
    wideU = std::max(wideU, du.Norm());
    wideV = std::max(wideV, dv.Norm());
  }
  constexpr int chords = 8; // of the way between two of them, which may lead all round the surface
  row.ways.clear();
  for (int i = 1; i < row.CountPoints(); ++i) {
    const std::vector<double> from = row.GetPoint(i - 1), to = row.GetPoint(i);
    const auto place = [&](double ratio) {
      return surface.EvalPoint(
          surface.CreateParam(from[0] + ratio * (to[0] - from[0]), from[1] + ratio * (to[1] - from[1])));
    };
    double way = std::hypot((to[0] - from[0]) * wideU, (to[1] - from[1]) * wideV) / 2;
    for (int k = 1; k <= chords; ++k)
      way += place((k - 1.0) / chords).DistanceTo(place(static_cast<double>(k) / chords));
    row.ways.push_back(way);
  }
  if (std::all_of(row.ways.begin(), row.ways.end(), [](double way) { return way == 0; }))
    row.ways.clear();
  return row;
}
