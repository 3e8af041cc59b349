#pragma once

#include "VEXBody.h"
#include "VEXKyColouredBagRep.h"
#include "VEXKySegmentWords.h"

/// Shows how a curve is cut into arcs. Modes add up: 0x8 tells its control points, order and arcs, 0x10 has markers in
/// place of ticks, 0x20 leaves the line out, 0x80 adds the caller's text, 0x100 leaves out all but that.
class VEXKyMultiArcCurveRep : public VEXKyColouredBagRep {
public:
  VEXKyMultiArcCurveRep(const VEXCurve*, int mode);
  void Modify(const VEXCurve*);
  void Modify(const VEXEdge*);                  // the part of its first curve that it covers
  void Modify(const VEXCurve*, const VEXEdge*); // the same of another of its curves
  void SetMode(int);
  /// Position 1 is near the start, 2 near the end, any other the middle. The text stays the caller's.
  void SetCustomTextRep(int shiftInMillimetres, int position, VEXUnicodeString*);

protected:
  bool IsColoured(const VEXRep* rep) const override { return rep == _markers; } // lines have none of their own

private:
  void CreateReps();
  void AddInformation(const VEXCrvLimits&);
  void AddTicks(const VEXCrvLimits&);
  void AddTick(const VEXCrvParam& at, const VEXCrvLimits& arc, double scale);
  void AddFreeText();
  void AddUnpickable(VEXRep*);
  VEXCrvLimits GetShown() const;

  const VEXKySegmentWords _words{"VEXKyMultiArcCurveRep"};
  VEXCurve* _curve = nullptr;
  VEXEdge* _edge = nullptr;
  int _mode;
  int _shift = 0, _position = 0;
  VEXUnicodeString* _text = nullptr;
  VEXRep *_freeText = nullptr, *_markers = nullptr;
};
