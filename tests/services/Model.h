#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXTopologicalOperator.h"
#include "host/modeler/topology/Bodies.h"

/// A model with a factory, and short ways to its contents.
class Model : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  VEXBody* BodyOf(const TopoDS_Shape& shape) { return VEXBodyOf(&factory, shape); }
  template <class Cell> static std::vector<Cell*> All(const VEXBody* body) {
    VEXListPtrVEXCell cells;
    if (body)
      body->GetAllCells(cells);
    std::vector<Cell*> found;
    for (VEXCell* cell : cells)
      if (auto* one = dynamic_cast<Cell*>(cell))
        found.push_back(one);
    return found;
  }
  static gp_Pnt ToKernel(const VEXMathPoint& p) { return {p.x, p.y, p.z}; }
};
