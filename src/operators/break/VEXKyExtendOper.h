#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXFrFExtrapolNurbsCrv.h"
#include "VEXFrFExtrapolNurbsSur.h"
#include "VEXTemporary.h"

class VEXHDKJournalList;

/// Makes a wire or a face longer or shorter on one side: where a parameter lies on its curve, or on a border of its
/// surface. The types:
/// - 1 by its own formula: the parameter runs on by the value, or ends earlier by a percentage of its range when the
///   value is negative
/// - 5 smoothly on by a length
/// - 0 of a wire: its tangent alone, a straight wire as long as the value
/// - 0, 2, 3, 4 of a border on a second body: a strip as wide as the value that leaves that body along the border,
///   straight on (0, 3) or as it bends (2, 4)
/// What cannot be done, and a value that is no number, give no result. Copies share a result until somebody takes it.
class VEXKyExtendOper {
public:
  // Parameters stay the caller's. The report says what GetLength tells: 0 nothing, 2 how much of a wire lies beyond the
  // origin parameters, else what was gained.
  VEXKyExtendOper(VEXGeoFactory*, VEXBody*, VEXBody* second, int type, double value, VEXSurParam*, int report);
  VEXKyExtendOper(VEXGeoFactory*, VEXBody*, int type, double value, VEXCrvParam*, int report);
  VEXKyExtendOper(VEXGeoFactory*, VEXBody*, int type, VEXCrvParam*, VEXCurveSide, double length, int bothSides,
                  int report);
  VEXKyExtendOper(VEXGeoFactory*, VEXBody*, int type, VEXSurParam*, VEXSurfaceSide, double length, int bothSides,
                  int report);

  void SetWOriginParams(double low, double high) { _origin[0] = low, _origin[1] = high; }
  void Run();
  VEXBody* GetResult();                        // the caller's from then on
  double* GetLength() const;                   // new, the caller's; null when nothing is reported
  void WriteReport(VEXHDKJournalList*&) const; // a new face and its borders get the names that the old ones have

private:
  struct WireEnd;

  VEXBody* ExtendWire();
  WireEnd FindEnd() const;
  VEXBody* CreateTangent(const WireEnd&);
  VEXNurbsCurve* ChangeCurve(VEXTemporary<VEXNurbsCurve>, bool atHigh, bool atBoth) const;
  double Measure(VEXNurbsCurve*, double before) const;

  VEXBody* ExtendFace();
  VEXNurbsSurface* ExtrapolateSurface(VEXNurbsSurface*);
  VEXNurbsSurface* ChangeRange(const VEXNurbsSurface*);
  VEXBody* CreateStrip();

  VEXGeoFactory* _factory;
  VEXBody_var _body, _second;
  int _dimension, _type, _report;
  double _value = 0, _extrapolation = 0;
  VEXCrvParam* _curveParam = nullptr;
  VEXSurParam* _surfaceParam = nullptr;
  int _side = 0, _bothSides = 0;
  double _origin[2] = {};

  VEXBody_var _result;
  std::shared_ptr<VEXTemporary<VEXBody>> _untaken; // removes the result with the last copy
  double _length = 0;
};
