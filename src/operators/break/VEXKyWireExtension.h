#pragma once

#include "VEXKyGlobalBreakOperImpl.h"

/// Makes wires longer: those that miss each other until they meet, those on a surface or above it as far as its border.
class VEXKyWireExtension {
  using Oper = VEXKyGlobalBreakOperImpl;
  using Temporary = VEXTemporary<VEXBody>;

public:
  explicit VEXKyWireExtension(Oper& oper)
      : _oper(oper), _factory(oper._factory), _context(oper._context), _mode(oper._extrapolation) {}

  VEXBody* MakeMeet(int body, int cutting, Oper::Growth&);
  bool CutAtOldEnds(const VEXBody*, const Oper::Growth&, VEXBody* cut);
  VEXBody* LengthenOnSurface(const VEXBody* wires, VEXBody* surface, bool mayLieOff);

private:
  struct WireEnd {
    int domain;
    bool atEnd; // of the wire, else at its start
  };
  Temporary Hold(VEXBody* body) { return _oper.Hold(body); }
  Temporary NewBody() { return _oper.NewBody(); }
  Temporary Isolate(VEXDomain*);

  double DistanceTo(VEXBody*, VEXVertex*);
  std::vector<WireEnd> FindNearestEnds(const VEXBody* wires, VEXBody* other);
  bool Meets(const VEXBody*, const VEXBody* cutting);
  bool LiesOn(VEXBody* wire, VEXBody* surface);
  double MeasureWayToBorder(VEXBody* wire, VEXBody* surface, VEXBody* border, const VEXVertex* foot);

  template <class Limit> VEXBody* Extrapolate(VEXBody* wire, VEXBody* surface, VEXVertex* end, const Limit&);
  VEXBody* Lengthen(VEXBody* wire, VEXVertex* end, double length);
  VEXBody* LengthenFar(const VEXBody* wires, WireEnd);
  VEXBody* LengthenCutting(const VEXBody* cutting, int side, VEXBody* target);
  VEXBody* LengthenToBorder(VEXBody* wire, VEXBody* surface, VEXBody* border, bool mayLieOff);
  VEXBody* GoOnAlong(VEXBody* wire, VEXBody* surface, VEXBody* border, VEXVertex* end);
  VEXBody* GoOnAbove(VEXBody* wire, VEXBody* surface, VEXBody* border, VEXVertex* end);

  Oper& _oper;
  VEXGeoFactory* _factory;
  VEXTopData& _context; // of the body that is being broken
  int _mode;
};
