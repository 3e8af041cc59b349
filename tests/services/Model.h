#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "Cells.h"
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
  static gp_Pnt ToKernel(const VEXMathPoint& p) { return {p.x, p.y, p.z}; }
};
