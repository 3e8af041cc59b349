#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// A strip that leaves a support along the first edge of a border, away from its face.
class VEXTopologicalBlend : public VEXTopOperator {
public:
  VEXTopologicalBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* border, VEXBody* support)
      : VEXTopOperator(factory, data), _border(border), _support(support) {}
  void SetContinuity(int /*border*/, int continuity) { _continuity = continuity; } // 1 straight on, 2 as it bends
  void SetCurvatureMode(int) {} // the strip always takes the curvature where it leaves the support
  void SetBorderMode(int) {}    // and as much of the edge as there is
  void SetSide(int /*border*/, int side) { _side = side < 0 ? -1 : 1; } // -1: to the other side, over the face
  void SetWidthLaw(VEXLaw* law) { _width = law; }                       // over the edge, from 0 to 1
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  VEXBody_var _border, _support;
  VEXVar<VEXLaw> _width;
  int _continuity = 1, _side = 1;
  VEXCellHistory _made;
};

VEXTopologicalBlend* VEXCreateTopologicalBlend(VEXGeoFactory*, VEXTopData*, VEXBody* border, VEXBody* support);
