#pragma once

#include <vector>

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

struct VEXFillSide;

/// A face inside borders that together close a contour. A border that lies on a surface may be met tangentially.
class VEXTopologicalFill : public VEXTopOperator {
public:
  VEXTopologicalFill(VEXGeoFactory*, VEXTopData*, int n, VEXBody** wires, VEXBody** supports);
  void SetOption1(int) {} // the filling chooses its own precision
  void SetOption2(int) {}
  void SetContinuity(int border, int continuity); // from 1; 0 met, 1 tangent
  bool IsOnlyMet(int border) const;               // though it was to be tangent
  void SetPassingPoint(VEXVertex* vertex) { _through = vertex; }
  void GetPoint(VEXVertex* vertex) const; // moves it onto the surface
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  std::vector<VEXFillSide> TakeSides() const;
  VEXBody* FillEvenly();
  VEXBody* FillAnyhow() const;

  struct Border {
    VEXBody_var wire, support;
    bool isTangent = false, isOnlyMet = false;
  };
  std::vector<Border> _borders;
  VEXVertex_var _through;
  VEXCellHistory _made;
};

VEXTopologicalFill* VEXCreateTopologicalFill(VEXGeoFactory*, VEXTopData*, int n, VEXBody** wires, VEXBody** supports);
