#pragma once

#include <vector>

#include "VEXMathVector.h"
#include "VEXTolerance.h"

class VEXCrvLimits;

/// A parameter on a curve: a number, the arc it belongs to, and the mark of its curve. Parameters compare by number; on
/// a knot the arc says which side is meant. It may outlive its curve, and on another curve its number counts.
class VEXCrvParam {
public:
  VEXCrvParam() = default;
  VEXCrvParam(double number, int arc, unsigned mark) : _number(number), _arc(arc), _mark(mark) {}

  double GetParam() const { return _number; }
  int GetArc() const { return _arc; } // from 1; 0 when no curve has told it
  int IsAttached() const { return _mark != 0; }
  unsigned GetMark() const { return _mark; }

  // Between two parameters; ratios outside 0..1 are allowed.
  void SetParam(double ratio, const VEXCrvLimits&);
  void SetParam(double ratio, const VEXCrvParam& at0, const VEXCrvParam& at1);

  friend bool operator==(const VEXCrvParam& a, const VEXCrvParam& b) { return a._number == b._number; }
  friend auto operator<=>(const VEXCrvParam& a, const VEXCrvParam& b) { return a._number <=> b._number; }

private:
  double _number = 0;
  int _arc = 0;
  unsigned _mark = 0;
};

/// A part of a curve, from low to high, kept in the order they are given.
class VEXCrvLimits {
public:
  VEXCrvLimits() = default; // undefined
  VEXCrvLimits(const VEXCrvParam& low, const VEXCrvParam& high, int = 1) : _low(low), _high(high), _defined(true) {}

  int GetStatus() const { return _defined ? 0 : 1; } // 0: defined
  const VEXCrvParam& GetLow() const { return _low; }
  const VEXCrvParam& GetHigh() const { return _high; }
  void GetExtremities(VEXCrvParam& low, VEXCrvParam& high) const { low = _low, high = _high; }
  void GetExtremities(double& low, double& high) const { low = _low.GetParam(), high = _high.GetParam(); }
  void GetLocalExtremities(int& arc0, int& arc1) const { arc0 = _low.GetArc(), arc1 = _high.GetArc(); }
  void SetExtremities(double low, double high, const VEXCrvParam& reference);
  int IsContaining(const VEXCrvParam&, double tolerance = 0) const;

private:
  VEXCrvParam _low, _high;
  bool _defined = false;
};

class VEXSurLimits;

/// A parameter on a surface, with the patch it belongs to.
class VEXSurParam {
public:
  VEXSurParam() = default;
  VEXSurParam(int patchU, double u, int patchV, double v) : _u(u), _v(v), _patchU(patchU), _patchV(patchV) {}

  double GetU() const { return _u; }
  double GetV() const { return _v; }
  int GetPatchU() const { return _patchU; }
  int GetPatchV() const { return _patchV; }
  void SetParam(double ratioU, double ratioV, const VEXSurLimits&);

  friend VEXSurParam operator+(const VEXSurParam& p, const VEXMathVector2D& d) {
    return {p._patchU, p._u + d.x, p._patchV, p._v + d.y};
  }
  friend bool operator==(const VEXSurParam& a, const VEXSurParam& b) { return a._u == b._u && a._v == b._v; }

private:
  double _u = 0, _v = 0;
  int _patchU = 0, _patchV = 0;
};

/// A rectangle of parameters.
class VEXSurLimits {
public:
  VEXSurLimits() = default; // undefined
  VEXSurLimits(const VEXSurParam& low, const VEXSurParam& high, int = 1) : _low(low), _high(high), _defined(true) {}

  int GetStatus() const { return _defined ? 0 : 1; }
  const VEXSurParam& GetLow() const { return _low; }
  const VEXSurParam& GetHigh() const { return _high; }
  void GetExtremities(double& uLow, double& vLow, double& uHigh, double& vHigh) const {
    uLow = _low.GetU(), vLow = _low.GetV(), uHigh = _high.GetU(), vHigh = _high.GetV();
  }
  void SetExtremities(const VEXSurParam& low, const VEXSurParam& high) { *this = VEXSurLimits(low, high); }
  int IsContaining(const VEXSurParam&, double tolerance = 0) const;

private:
  VEXSurParam _low, _high;
  bool _defined = false;
};

/// Parameters of one curve, from 0.
class VEXSetOfCrvParams {
public:
  explicit VEXSetOfCrvParams(int size = 0) : _params(static_cast<std::size_t>(size)) {}
  void SetSize(int size) { _params.resize(static_cast<std::size_t>(size)); }
  int GetSize() const { return static_cast<int>(_params.size()); }
  void SetParam(int i, const VEXCrvParam& param) { _params.at(static_cast<std::size_t>(i)) = param; }
  const VEXCrvParam& GetParam(int i) const { return _params.at(static_cast<std::size_t>(i)); }

private:
  std::vector<VEXCrvParam> _params;
};
