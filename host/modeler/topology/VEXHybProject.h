#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Puts wires onto a support that they lie on: the parts inside its faces, with curves on them.
class VEXHybProject : public VEXTopOperator {
public:
  VEXHybProject(VEXGeoFactory*, VEXTopData*, VEXBody* wire, VEXBody* support);
  void SetCoveredFaces(VEXFace* face) { _face = face; } // only what lies on this one
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  std::vector<VEXFace*> GetFaces() const;
  bool LiesOnSurfaceOf(const VEXFace*) const;

  VEXBody_var _wire, _support;
  VEXFace_var _face;
  std::unique_ptr<VEXTopOperator> _laid; // tells what was made of which part of the wire
  VEXCellHistory _made;                  // likewise, without it
};

VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory*, VEXTopData*, VEXBody* wire, VEXBody* support);
