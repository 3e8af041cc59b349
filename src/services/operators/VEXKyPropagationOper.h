#pragma once

#include "VEXBody.h"

/// Finds the edges that continue an edge smoothly.
class VEXKyPropagationOper {
public:
  explicit VEXKyPropagationOper(VEXGeoFactory* factory) : _factory(factory) {}
  virtual ~VEXKyPropagationOper() = default;
  VEXBody* PropagateAlongEdge(VEXBody*, VEXEdge*, unsigned int); // a wire; null unless the body has one domain

private:
  VEXGeoFactory_var _factory;
};
