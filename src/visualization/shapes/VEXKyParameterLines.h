#pragma once

#include <vector>

#include "VEXCell.h"

/// The lines of constant u or v over a part of a surface as chains of points. On a face they end at its borders and
/// holes, so that one line can be several chains, or none.
class VEXKyParameterLines {
public:
  using Chain = std::vector<VEXMathPoint>;
  using Line = std::vector<Chain>;
  enum Constant { U, V };

  VEXKyParameterLines(const VEXSurface*, const VEXSurLimits&);
  explicit VEXKyParameterLines(VEXFace*); // within its own limits

  std::vector<Line> Find(Constant, const std::vector<double>& values) const;
  const VEXKnotVector* GetKnots(Constant constant) const { // null possible
    return constant == U ? _surface->GetKnotVectorU() : _surface->GetKnotVectorV();
  }
  /// Between which the values lie.
  std::vector<double> GetLimits(Constant constant) const {
    return constant == U ? std::vector{_uLow, _uHigh} : std::vector{_vLow, _vHigh};
  }

private:
  std::vector<Chain> Evaluate(Constant, const std::vector<double>& values, const std::vector<double>& along) const;

  const VEXSurface* _surface;
  VEXFace* _face = nullptr;
  double _uLow = 0, _uHigh = 0, _vLow = 0, _vHigh = 0;
};
