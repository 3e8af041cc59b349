#pragma once

#include "VEXBodyContacts.h"
#include "VEXTopOperator.h"

/// What two bodies have in common: points, wires, faces; a domain for each connected part. Null when they
/// miss by more than the resolution.
class VEXHybIntersect : public VEXTopOperator {
public:
  VEXHybIntersect(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second)
      : VEXTopOperator(factory, data), _first(first), _second(second) {}
  void SetBoundaryResultMode(int mode) { _ends = mode; } // 1: an overlap of curves is given by its end points
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  bool MeetInPoints();
  VEXPoint* MakePoint(const VEXBodyContact&) const;

  VEXBody_var _first, _second;
  int _ends = 0;
  std::shared_ptr<void> _history;
  std::vector<std::pair<VEXCell_var, VEXVertex_var>> _made; // by hand: from which cell
};

VEXHybIntersect* VEXCreateTopIntersect(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody*);

/// Lays wires or points onto a support: what lies on it, cut at the borders of its faces, with curves on them.
class VEXLayDownOperator : public VEXTopOperator {
public:
  VEXLayDownOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXBody* support, int = 1)
      : VEXTopOperator(factory, data), _body(body), _support(support), _tolerance(factory->GetResolution()) {}
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  int Run() override;
  int GetDiagnostic() const { return _diagnostic; } // 302 all was laid, 301 not

private:
  VEXBody_var _body, _support;
  double _tolerance;
  int _diagnostic = 301;
};

VEXLayDownOperator* VEXCreateTopLayDown(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody* support);
