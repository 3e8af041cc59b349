/*
 * Answers yes or no questions about which variant of a behaviour is wanted, by looking up one
 * environment variable for each. The public getters pass a fixed name to IsEnvVariableSet, which
 * makes the actual lookup through VEXGetEnvValue. Most report true when the variable is found, a
 * small group near the end reports the reverse, and the last two also pass the value out. Nothing
 * is cached here and no getter consults another, so keeping related flags consistent is left to
 * the callers.
 */
#include "VEXKyRWQLevelManager.h"

#include "VEXEnvironment.h"
#include "VEXUILevelManager.h"

// Passes no place for the value, for getters that only need to know whether the variable exists.
bool VEXKyRWQLevelManager::IsEnvVariableSet(const char* name) { return IsEnvVariableSet(name, nullptr); }
// VEXGetEnvValue reports success as 0, hence the comparison. Only that result decides the flag, so
// a variable defined as "0" switches its flag on just as "1" does.
bool VEXKyRWQLevelManager::IsEnvVariableSet(const char* name, char** value) { return VEXGetEnvValue(name, value) == 0; }

bool VEXKyRWQLevelManager::GetVEXDRQTest() { return IsEnvVariableSet("VEXDRQTest"); }
bool VEXKyRWQLevelManager::GetCCKResultAsCldBody() { return IsEnvVariableSet("VEXKyCCKResultAsCldBody"); }
// The ending is part of the name that is looked up. Defining VEXDRQNKV alone does not switch this
// on, and the same holds for the other names that end this way.
bool VEXKyRWQLevelManager::GetDRQNKV() { return IsEnvVariableSet("VEXDRQNKV_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetDRQOldColorScale() { return IsEnvVariableSet("VEXDRQOldColorScale_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetCPADDITIONALLAWS() { return IsEnvVariableSet("CP_ADDITIONAL_LAWS_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetCPKeepInputElementSelection() {
  return IsEnvVariableSet("VEXKyCPKeepInputElementSelection_DEPRECATED");
}
bool VEXKyRWQLevelManager::GetCPManipulationBezier() { return IsEnvVariableSet("VEXKyCPManipulationBezier"); }
bool VEXKyRWQLevelManager::GetCPRepFromTesselation() {
  return IsEnvVariableSet("VEXKyCPRepFromTesselation_DEPRECATED");
}
bool VEXKyRWQLevelManager::GetCancelCtrlPts() { return IsEnvVariableSet("VEXQMSCancelCtrlPts_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetColorScaleNoOptimisation() {
  return IsEnvVariableSet("VEXKyColorScaleNoOptimisation_DEPRECATED");
}
// The variable's name is shorter than the getter's: it lacks the word Analysis, unlike the one
// that GetMultiMappingAnalysisMode reads.
bool VEXKyRWQLevelManager::GetDraftMultiMappingAnalysisMode() { return IsEnvVariableSet("VEXKyDraftMultiMappingMode"); }
bool VEXKyRWQLevelManager::GetQMOldCpt() { return IsEnvVariableSet("VEXQMOldCpt"); }
bool VEXKyRWQLevelManager::GetQMSR19IntersectCommand() { return IsEnvVariableSet("VEXKyQMSR19IntersectCommand"); }
bool VEXKyRWQLevelManager::GetVorlineTips() { return IsEnvVariableSet("VEXVorlineTips_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetJWBSurfCurvSymmGaussianTypeHL() {
  return IsEnvVariableSet("JWB_SurfCurv_SymmGaussianType");
}
bool VEXKyRWQLevelManager::GetIndividualDressUpV1() { return IsEnvVariableSet("VEXKyIndividualDressUpV1_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetIsoparamAnalysis() { return IsEnvVariableSet("VEXKyIsoparamAnalysis"); }
bool VEXKyRWQLevelManager::GetMatchingConstraintNoDivergenceMode() {
  return IsEnvVariableSet("VEXKyMatchingConstraintNoDivergenceMode");
}
// Independent of GetMatchingConstraintNoDivergenceMode: both, one or neither can be on.
bool VEXKyRWQLevelManager::GetMatchingConstraintZBufferMode() {
  return IsEnvVariableSet("VEXKyMatchingConstraintZBufferMode_TEMP_FOR_VORTAG");
}
// The one flag with a second source: when the variable is not defined, the user interface level of
// that name is asked, and only an answer of exactly 1 counts. Defining the variable therefore
// switches the flag on whatever the level says, but removing it does not necessarily switch it
// off.
bool VEXKyRWQLevelManager::GetMirrorAnalysis() {
  return IsEnvVariableSet("VEXKyMirrorAnalysis") || VEXUILevelManager::IsActive("MirrorAnalysis") == 1;
}
bool VEXKyRWQLevelManager::GetMultiMappingAnalysisMode() { return IsEnvVariableSet("VEXKyMultiMappingAnalysisMode"); }
bool VEXKyRWQLevelManager::GetNew4PtsPatch() { return IsEnvVariableSet("VEXKyNew4PtsPatch_DEPRECATED"); }
// Not the opposite of GetOldCCKCommands. The two read separate variables, so both can be true or
// both false, and a caller that uses both must settle which one wins.
bool VEXKyRWQLevelManager::GetNewCCKCommands() { return IsEnvVariableSet("VEXKyNewCCKCommands"); }
// The variable ends in Patch, without the word Type.
bool VEXKyRWQLevelManager::GetNewPatchType() { return IsEnvVariableSet("VEXKyNewPatch"); }
bool VEXKyRWQLevelManager::GetNewStylingExtrapolate() { return IsEnvVariableSet("VEXKyNewStylingExtrapolate"); }
// Getter and variable share little but the word Selection here, so search for the string when
// tracing what a setting does.
bool VEXKyRWQLevelManager::GetNewTrapSelectionMode() { return IsEnvVariableSet("VEXSelectionK9R16SP2_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetNoIsophotesUserEyeAutoMode() {
  return IsEnvVariableSet("VEXKyNoIsophotesUserEyeAutoMode");
}
bool VEXKyRWQLevelManager::GetNoJumpToNextSelection() { return IsEnvVariableSet("VEXKyNoJumpToNextSelection"); }
bool VEXKyRWQLevelManager::GetOld2DDiagram() { return IsEnvVariableSet("VEXKyOld2DDiagram"); }
bool VEXKyRWQLevelManager::GetOldCCKCommands() { return IsEnvVariableSet("VEXKyOldCCKCommands"); }
bool VEXKyRWQLevelManager::GetOldCCKUIMode() { return IsEnvVariableSet("VEXKyOldCCKUIMode"); }
// This flag covers the colour scale only. GetOldDistanceAnalysis has a variable of its own, and
// setting one leaves the other as it was.
bool VEXKyRWQLevelManager::GetOldColorScaleForDistanceAnalysis() {
  return IsEnvVariableSet("VEXKyOldColorScaleDistAnalysis_DEPRECATED");
}
bool VEXKyRWQLevelManager::GetOldColorScaleForDraftAnalysis() {
  return IsEnvVariableSet("VEXKyOldColorScaleDraftAnalysis_DEPRECATED");
}
bool VEXKyRWQLevelManager::GetOldCompassTB() { return IsEnvVariableSet("VEXKyOldCompassTB"); }
bool VEXKyRWQLevelManager::GetOldCuttingPlaneCommand() { return IsEnvVariableSet("VEXKyOldCuttingPlaneCommand"); }
bool VEXKyRWQLevelManager::GetOldDashBoard() { return IsEnvVariableSet("VEXKyOldDashBoard"); }
bool VEXKyRWQLevelManager::GetOldDistanceAnalysis() { return IsEnvVariableSet("VEXKyOldDistAnalysis"); }
// Separate from GetMultiMappingAnalysisMode: with neither variable defined both are false, so
// false here does not mean that the other mode is on.
bool VEXKyRWQLevelManager::GetOldMultiMappingAnalysisMode() {
  return IsEnvVariableSet("VEXKyOldMultiMappingAnalysisMode");
}
bool VEXKyRWQLevelManager::GetOldPatchCreationCommands() { return IsEnvVariableSet("VEXKyOldPatchCreation"); }
bool VEXKyRWQLevelManager::GetOldSurfacicCurvatureUI() {
  return IsEnvVariableSet("VEXKyOldSurfacicCurvatureUI_DEPRECATED");
}
// The release number sits in a different place in the variable (CCKR16) than in the getter
// (R16CCK).
bool VEXKyRWQLevelManager::GetR16CCKAnalysisOnAnalysis() { return IsEnvVariableSet("VEXKyCCKR16AnalysisOnAnalysis"); }
// Does not imply GetCCKResultAsCldBody, which reads a variable without the R21.
bool VEXKyRWQLevelManager::GetR21CCKResultAsCldBody() { return IsEnvVariableSet("VEXKyR21CCKResultAsCldBody"); }
bool VEXKyRWQLevelManager::GetSOVisuEventsOpt() { return IsEnvVariableSet("VEXKySOVisuEventsOpt_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetKyBreakFeature() { return IsEnvVariableSet("VEXKyBreakFeature"); }
bool VEXKyRWQLevelManager::GetKyCPPostLawAdj() { return IsEnvVariableSet("VEXKyCPPostLawAdj"); }
bool VEXKyRWQLevelManager::GetKyCstNewContDisplayMode() { return IsEnvVariableSet("VEXKyCstNewContDisplayMode"); }
bool VEXKyRWQLevelManager::GetKyDraftAnalysisOnMeshes() { return IsEnvVariableSet("VEXKyDraftAnalysisOnMeshes"); }
bool VEXKyRWQLevelManager::GetKyDraftStepAlgo() { return IsEnvVariableSet("VEXKyDraftStepAlgo_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetKyFilletGetResult() { return IsEnvVariableSet("VEXKyFilletGetResult"); }
// Read apart from GetIsoparamAnalysis. The spelling differs as well, with a capital P in this
// variable.
bool VEXKyRWQLevelManager::GetKyIsoParamTempSolution() { return IsEnvVariableSet("VEXKyIsoParamTempSolution"); }
bool VEXKyRWQLevelManager::GetKyOldEdgeFillet() { return IsEnvVariableSet("VEXKyOldEdgeFillet"); }
bool VEXKyRWQLevelManager::GetKyUnifiedPatchCloudSelection() {
  return IsEnvVariableSet("VEXKyUnifiedPatchCloudSelection");
}
bool VEXKyRWQLevelManager::GetKyVariableAutomaticAmplitude() {
  return IsEnvVariableSet("VEXKyVariableAutomaticAmplitude");
}
// Its variable lacks the usual prefix, and it is independent of GetKyUnifiedPatchCloudSelection.
bool VEXKyRWQLevelManager::GetUnifiedPatchFurtherImprovementHL() {
  return IsEnvVariableSet("TARVO_YUSK_UNIFIED_PATCH_IMPROVEMENTS");
}
bool VEXKyRWQLevelManager::GetUnitManagementServices() { return IsEnvVariableSet("VEXKyUnitManagementServices"); }

// From here the answer is negated: the behaviour is on in a plain environment, and defining the
// variable returns to the other variant. Dropping the negation would turn these four off for
// everyone who has set nothing.
bool VEXKyRWQLevelManager::GetBreakIsoparam() { return !IsEnvVariableSet("VEXKyBreakIsoparam_OLD_DEPRECATED"); }
// The variable says K9R19SP6 where the getter says R19SP6.
bool VEXKyRWQLevelManager::GetNQRR19SP6() { return !IsEnvVariableSet("NQR_K9R19SP6_OLD_DEPRECATED"); }
bool VEXKyRWQLevelManager::GetNQRK9R19DressUpNewDefaultVariant() {
  return !IsEnvVariableSet("VEXKyDressUpNewDefaultVariant_OLD_DEPRECATED");
}
bool VEXKyRWQLevelManager::GetR18SP1UserDirectionGapMatching() {
  return !IsEnvVariableSet("VEXKyR18SP1UserDirectionGapMatching_OLD_DEPRECATED");
}

// The caller's pointer goes straight to the lookup and the result still tells only whether the
// variable exists. Check it before using the text, since nothing is written to the pointer here.
bool VEXKyRWQLevelManager::GetQXT_EXPORT(char** value) { return IsEnvVariableSet("QXT_EXPORT_DEPRECATED", value); }
// Looked up separately from QXT_EXPORT, so either can be present without the other, and each
// successful call hands over its own copy to release.
bool VEXKyRWQLevelManager::GetQXT_OUTPUT(char** value) { return IsEnvVariableSet("QXT_OUTPUT_DEPRECATED", value); }
