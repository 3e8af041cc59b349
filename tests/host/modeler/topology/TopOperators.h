/*
 * A test fixture that owns a factory, a journal and the data passed to the operators, and wraps
 * the usual steps: make an operator, run it, take its body and list its cells.
 */
#pragma once

#include <gtest/gtest.h>

#include "VEXEventScope.h"
#include "VEXTopCreation.h"

/// A part with makers of simple bodies.
class TopOperators : public testing::Test {
protected:
  // Declared first and so destroyed last: the event closes after the factory and the journal are
  // gone.
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXHDKJournalList journal;
  // Points at the journal, which therefore stands before it and outlives it.
  VEXTopData data{nullptr, &journal};

  // A null body gives an empty list, so a size can be checked without a crash.
  static VEXListPtrVEXCell All(const VEXBody* body, int dimension) {
    VEXListPtrVEXCell cells;
    if (body)
      body->GetAllCells(cells, dimension);
    return cells;
  }
  template <class T> static std::unique_ptr<T> Own(T* made) { return std::unique_ptr<T>(made); }
  // The operator is deleted on return; the body stays.
  template <class T> static VEXBody* Run(T* made) {
    const std::unique_ptr<T> own(made);
    own->Run();
    return own->GetResult();
  }
  VEXBody* Square(double x, double z = 0, bool turned = false) { // 10 by 10
    VEXMathGridOfPoints grid(2, 2);
    // Turned swaps the two directions of the grid, which reverses the surface's normal.
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {x + 10.0 * (turned ? j : i), 10.0 * (turned ? i : j), z};
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXBody* body = Run(VEXCreateTopSkin(&factory, &data, surface, limits));
    factory.Remove(surface);
    return body;
  }
  VEXBody* Line(const VEXMathPoint& p, const VEXMathPoint& q, short orientation = 1) {
    VEXCurve* line = factory.CreateLine(p, q);
    // A line's parameter is the length from p.
    VEXCrvLimits limits(line->CreateParam(0), line->CreateParam(p.DistanceTo(q)));
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &line, &limits, &orientation));
    factory.Remove(line);
    return wire;
  }
  VEXBody* Point(const VEXMathPoint& p) { return Run(VEXCreateTopVertex(&factory, &data, factory.CreatePoint(p))); }
};
