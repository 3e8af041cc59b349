#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

/// Sorts the wires of a line while it is being made: those that hang together with the one through the picked point,
/// and the others.
class VEXKyIsoparamChain {
public:
  VEXKyIsoparamChain(VEXGeoFactory* factory, VEXTopData* data) : _factory(factory), _data(data) {}

  /// The wires of the first piece. The one that passes through the point starts the chain, else the one that ends
  /// nearest to it.
  void Start(const VEXBody* piece, const VEXMathPoint&);
  void Add(const VEXBody* piece);
  /// The chain alone, a domain for each wire.
  VEXBody* MakeBody() const;

  static double GetDistance(const VEXDomain* wire, const VEXMathPoint&);

private:
  bool Touch(VEXDomain*, VEXDomain*) const;
  void MoveTouchingDomains();

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  std::vector<VEXDomain_var> _chain, _others;
};
