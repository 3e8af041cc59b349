#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Lays wires or points onto a support: what lies on it, with points and curves of the support. Wires end exactly at
/// its borders and holes and are parted where they pass from face to face. The journal leads to each piece from what
/// was laid and from the faces below it.
class VEXLayDownOperator : public VEXTopOperator {
public:
  VEXLayDownOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXBody* support, int = 1)
      : VEXTopOperator(factory, data), _body(body), _support(support), _tolerance(factory->GetResolution()) {}
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  int Run() override;
  int GetDiagnostic() const { return _diagnostic; } // 302 all was laid, 301 not

protected:
  void Report(VEXHDKJournalList*) override;

private:
  void LayPoints();
  void LayWiresOnFaces();
  void LayWiresOnWires();
  VEXPoint* FindPlace(const VEXMathPoint&, VEXCell*& carrier) const; // a new point, or null

  VEXBody_var _body, _support;
  double _tolerance;
  int _diagnostic = 301;
  VEXCellHistory _made;
  std::vector<VEXCell_var> _missed; // that don't lie on the support at all
};

VEXLayDownOperator* VEXCreateTopLayDown(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody* support);
