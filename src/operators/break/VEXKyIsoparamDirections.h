#pragma once

#include <optional>

#include "VEXTopOperator.h"

/// Which way a line of constant parameter runs on a face, and how it goes on over a border. Stored lines come back with
/// the algorithm level that they were made with.
class VEXKyIsoparamDirections {
public:
  struct Run {
    bool isAlongU;
    bool isReversed = false; // against rising parameters
  };
  /// A place on a face.
  struct Place {
    bool isFound = false;
    double u = -1, v = -1;
    std::optional<VEXMathVector> border; // how the border of the face runs there, if one does
  };

  /// The context has no journal.
  VEXKyIsoparamDirections(VEXGeoFactory* factory, VEXTopData* data, int level)
      : _factory(factory), _data(data), _level(level) {}

  /// On the face that holds the picked point.
  Run ChooseRun(const VEXMathVector& direction, const VEXMathVector& dU, const VEXMathVector& dV, bool isTransverse,
                bool isMismatched) const;
  Place ComputePointParametersOnFace(const VEXPoint*, VEXFace*) const;
  /// From the end of a piece to the next face: the place there, and the direction that chooses how the line runs on.
  HRESULT TransferDirection(VEXVertex* end, VEXFace* next, VEXBody* piece, Place&, VEXMathVector& direction) const;

private:
  struct Arrival; // of a piece at its end
  Run ChooseParameterDirection(const VEXMathVector& direction, VEXMathVector dU, VEXMathVector dV, bool isTransverse,
                               bool isMismatched) const;
  bool IsParallelWithinTolerance(const VEXMathVector&, const VEXMathVector&) const;
  const VEXPCurve* ChooseLeaf(VEXEdgeCurve*, const VEXSurface* next) const;
  std::optional<Arrival> Arrive(VEXVertex*, const std::vector<VEXEdge*>&, VEXFace* next) const;
  void TransferAtLevel19(const Arrival&, VEXMathVector& direction) const;
  void TransferByDerivatives(const Arrival&, VEXMathVector& direction) const;
  void TransferBelowLevel17(const Arrival&, VEXMathVector& direction) const;

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  int _level;
};
