/*
 * Makes a wavy spline surface, and a face cut from a surface by three circles.
 */
#pragma once

#include <cmath>
#include <memory>

#include "VEXGeoFactory.h"
#include "VEXTopCreation.h"

/// 120 by 100, up and down.
inline VEXNurbsSurface* MakeSurface(VEXGeoFactory* factory) {
  // The grid has to fit the knot vectors below: at degree 3, four segments take 7 poles and three
  // take 6.
  VEXMathGridOfPoints poles(7, 6);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 6; ++j)
      poles.SetPoint(i, j, {20.0 * i, 20.0 * j, 16 * std::sin(i * 0.9) * std::cos(j * 0.8)});
  return factory->CreateNurbsSurface(VEXKnotVector(3, 0, 4), VEXKnotVector(3, 0, 3), 0, poles, nullptr);
}

/// An oval piece of a surface with two round holes.
inline VEXBody* MakeHoledFace(VEXGeoFactory* factory, VEXSurface* surface) {
  const auto circle = [&](double u, double v, double radius) {
    return factory->CreatePCircle(surface, surface->CreateParam(u, v), radius);
  };
  // The outer loop comes first and must enclose the others: the first hole reaches 0.158 + 0.12 =
  // 0.278 from the middle, short of 0.45.
  VEXPCurve* loops[] = {circle(0.5, 0.5, 0.45), circle(0.35, 0.4, 0.12), circle(0.68, 0.6, 0.1)};
  VEXTopData data;
  const std::unique_ptr<VEXTopSkin> skin(
      VEXCreateTopSkin(factory, &data, surface, static_cast<int>(std::size(loops)), loops, nullptr, nullptr));
  skin->Run();
  return skin->GetResult();
}
