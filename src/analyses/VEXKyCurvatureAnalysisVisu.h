#pragma once

#include "VEXExtIVisu.h"

/// Lets the host treat a curvature analysis as an object that is shown. It has no rep of its own: its combs come by
/// other ways.
class VEXKyCurvatureAnalysisVisu : public VEXClass<VEXKyCurvatureAnalysisVisu, VEXExtIVisu> {
public:
  static constexpr const char* Extends = "VEXKyCurvatureAnalysis";
  VEXRep* BuildRep() override { return nullptr; }
  void UnreferenceRep() override;
};
