#pragma once

/// Behaviour flags: old or new variants of commands, analyses and algorithms, chosen by variables of the environment.
/// What a variable holds does not matter, only whether it is defined. It is looked up anew at every call.
class VEXKyRWQLevelManager {
public:
  static bool GetVEXDRQTest();
  static bool GetCCKResultAsCldBody();
  static bool GetDRQNKV();
  static bool GetDRQOldColorScale();
  static bool GetCPADDITIONALLAWS();
  static bool GetCPKeepInputElementSelection();
  static bool GetCPManipulationBezier();
  static bool GetCPRepFromTesselation();
  static bool GetCancelCtrlPts();
  static bool GetColorScaleNoOptimisation();
  static bool GetDraftMultiMappingAnalysisMode();
  static bool GetQMOldCpt();
  static bool GetQMSR19IntersectCommand();
  static bool GetVorlineTips();
  static bool GetJWBSurfCurvSymmGaussianTypeHL();
  static bool GetIndividualDressUpV1();
  static bool GetIsoparamAnalysis();
  static bool GetMatchingConstraintNoDivergenceMode();
  static bool GetMatchingConstraintZBufferMode();
  static bool GetMirrorAnalysis();
  static bool GetMultiMappingAnalysisMode();
  static bool GetNew4PtsPatch();
  static bool GetNewCCKCommands();
  static bool GetNewPatchType();
  static bool GetNewStylingExtrapolate();
  static bool GetNewTrapSelectionMode();
  static bool GetNoIsophotesUserEyeAutoMode();
  static bool GetNoJumpToNextSelection();
  static bool GetOld2DDiagram();
  static bool GetOldCCKCommands();
  static bool GetOldCCKUIMode();
  static bool GetOldColorScaleForDistanceAnalysis();
  static bool GetOldColorScaleForDraftAnalysis();
  static bool GetOldCompassTB();
  static bool GetOldCuttingPlaneCommand();
  static bool GetOldDashBoard();
  static bool GetOldDistanceAnalysis();
  static bool GetOldMultiMappingAnalysisMode();
  static bool GetOldPatchCreationCommands();
  static bool GetOldSurfacicCurvatureUI();
  static bool GetR16CCKAnalysisOnAnalysis();
  static bool GetR21CCKResultAsCldBody();
  static bool GetSOVisuEventsOpt();
  static bool GetKyBreakFeature();
  static bool GetKyCPPostLawAdj();
  static bool GetKyCstNewContDisplayMode();
  static bool GetKyDraftAnalysisOnMeshes();
  static bool GetKyDraftStepAlgo();
  static bool GetKyFilletGetResult();
  static bool GetKyIsoParamTempSolution();
  static bool GetKyOldEdgeFillet();
  static bool GetKyUnifiedPatchCloudSelection();
  static bool GetKyVariableAutomaticAmplitude();
  static bool GetUnifiedPatchFurtherImprovementHL();
  static bool GetUnitManagementServices();

  // On unless their variable is defined
  static bool GetBreakIsoparam();
  static bool GetNQRR19SP6();
  static bool GetNQRK9R19DressUpNewDefaultVariant();
  static bool GetR18SP1UserDirectionGapMatching();

  // Levels that also hand over a copy of what their variable holds, for free()
  static bool GetQXT_EXPORT(char** value);
  static bool GetQXT_OUTPUT(char** value);

private:
  static bool IsEnvVariableSet(const char* name);
  static bool IsEnvVariableSet(const char* name, char** value);
};
