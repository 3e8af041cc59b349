/*
 * Passes the host's release of its representation on to the analysis's combs, then to the base
 * class.
 */
#include "VEXKyCurvatureAnalysisVisu.h"

#include "VEXIKyCurvatureAnalysis.h"

void VEXKyCurvatureAnalysisVisu::UnreferenceRep() {
  if (const VEXIKyCurvatureAnalysis_var analysis(GetImpl()); analysis)
    analysis->UnreferenceCurvatureCombRep();
  VEXExtIVisu::UnreferenceRep();
}
