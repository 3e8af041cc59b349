/*
 * Defines the strings for feature types, their names, start-up catalogues and the attributes of
 * the fill feature, as global constants with no logic between them. Most entries are pairs, a Type
 * and a Name. They are built during static initialisation in the order written here, so a global
 * object in another file must not read them in its constructor. A constant at namespace scope is
 * private to its file unless it is declared extern, so a new entry needs a declaration in the
 * header as well.
 */
#include "VEXKyFeatureVocabulary.h"

// Analyses
const VEXUnicodeString VEXKyCCKAnalysisFeatType("KyCCKAnalysisFeature");
// The regular spelling, which holds for this whole group: take VEX off the constant and write
// Feature for FeatType, and VEXKyCCKAnalysisFeatType gives "KyCCKAnalysisFeature". The name string
// keeps VEX and ends in FeatureName.
const VEXUnicodeString VEXKyCCKAnalysisFeatName("VEXKyCCKAnalysisFeatureName");
const VEXUnicodeString VEXKyColorScaleFeatType("KyColorScaleFeature");
const VEXUnicodeString VEXKyColorScaleFeatName("VEXKyColorScaleFeatureName");
const VEXUnicodeString VEXKyConnectCheckerFeatType("KyConnectCheckerFeature");
const VEXUnicodeString VEXKyConnectCheckerFeatName("VEXKyConnectCheckerFeatureName");
const VEXUnicodeString VEXKyCurveCCKFeatType("KyCurveCCKFeature");
const VEXUnicodeString VEXKyCurveCCKFeatName("VEXKyCurveCCKFeatureName");
const VEXUnicodeString VEXKyCuttingPlaneFeatType("KyCuttingPlaneFeature");
const VEXUnicodeString VEXKyCuttingPlaneFeatName("VEXKyCuttingPlaneFeatureName");
// One letter parts this pair from the one above, in the constants and in both strings. Either
// compiles in place of the other, so check the plural when using them.
const VEXUnicodeString VEXKyCuttingPlanesFeatType("KyCuttingPlanesFeature");
const VEXUnicodeString VEXKyCuttingPlanesFeatName("VEXKyCuttingPlanesFeatureName");
const VEXUnicodeString VEXKyDynCurvatureFeatType("KyDynCurvatureFeature");
const VEXUnicodeString VEXKyDynCurvatureFeatName("VEXKyDynCurvatureFeatureName");
const VEXUnicodeString VEXKyDynDistanceFeatType("KyDynDistanceFeature");
const VEXUnicodeString VEXKyDynDistanceFeatName("VEXKyDynDistanceFeatureName");
const VEXUnicodeString VEXKyEnvironmentMappingFeatType("KyEnvironmentMappingFeature");
const VEXUnicodeString VEXKyEnvironmentMappingFeatName("VEXKyEnvironmentMappingFeatureName");
const VEXUnicodeString VEXKyHighlightLinesFeatType("KyHighlightLinesFeature");
const VEXUnicodeString VEXKyHighlightLinesFeatName("VEXKyHighlightLinesFeatureName");
const VEXUnicodeString VEXKyInflectionLinesFeatType("KyInflectionLinesFeature");
const VEXUnicodeString VEXKyInflectionLinesFeatName("VEXKyInflectionLinesFeatureName");
const VEXUnicodeString VEXKyIsoparamAnalysisFeatType("KyIsoparamAnalysisFeature");
const VEXUnicodeString VEXKyIsoparamAnalysisFeatName("VEXKyIsoparamAnalysisFeatureName");
const VEXUnicodeString VEXKyIsophotesMappingFeatType("KyIsophotesMappingFeature");
const VEXUnicodeString VEXKyIsophotesMappingFeatName("VEXKyIsophotesMappingFeatureName");
const VEXUnicodeString VEXKyModelQualityCheckerFeatType("KyModelQualityCheckerFeature");
const VEXUnicodeString VEXKyModelQualityCheckerFeatName("VEXKyModelQualityCheckerFeatureName");
const VEXUnicodeString VEXKyPorcupineCurvatureFeatType("KyPorcupineCurvatureFeature");
const VEXUnicodeString VEXKyPorcupineCurvatureFeatName("VEXKyPorcupineCurvatureFeatureName");
const VEXUnicodeString VEXKyReflectLinesFeatType("KyReflectLinesFeature");
const VEXUnicodeString VEXKyReflectLinesFeatName("VEXKyReflectLinesFeatureName");

// Analyses that are spelt their own way
const VEXUnicodeString VEXKyColorScaleInterpolColorType("KyColorScaleInterpolColorType");
// This constant and the one before it have no Name partner, and their strings end in Type where
// the regular ones end in Feature.
const VEXUnicodeString VEXKyColorScaleInterpolValueType("KyColorScaleInterpolValueType");
// The type string gains Feature, which the constant lacks, but the name string does not: it ends
// in RootNodeName.
const VEXUnicodeString VEXKyDynAnalysisRootNodeType("KyDynAnalysisRootNodeFeature");
const VEXUnicodeString VEXKyDynAnalysisRootNodeName("VEXKyDynAnalysisRootNodeName");
// Here the type string is the constant without VEX, and the name string is its constant unchanged.
// The other two super types further down follow the same rule.
const VEXUnicodeString VEXKyDynAnalysisSuperType("KyDynAnalysisSuperType");
const VEXUnicodeString VEXKyDynAnalysisSuperTypeName("VEXKyDynAnalysisSuperTypeName");
// Only the constants are unusual in this pair and the next: they write Feature in full, while the
// strings have the regular form.
const VEXUnicodeString VEXKyDynDraftFeatureType("KyDynDraftFeature");
const VEXUnicodeString VEXKyDynDraftFeatureName("VEXKyDynDraftFeatureName");
const VEXUnicodeString VEXKyDynSurfCurvFeatureType("KyDynSurfCurvFeature");
const VEXUnicodeString VEXKyDynSurfCurvFeatureName("VEXKyDynSurfCurvFeatureName");
// The string ends in Internal, with neither Type nor Feature after it.
const VEXUnicodeString VEXKyDynSurfacicCurvatureLocalValueInternalType("KyDynSurfacicCurvatureLocalValueInternal");
const VEXUnicodeString
    VEXKyDynSurfacicCurvatureLocalValueInternalName("VEXKyDynSurfacicCurvatureLocalValueInternalName");
// From here to VEXKyNewColorScaleFeatureName the name strings have no VEX in front, unlike those
// above. The two cutting plane pairs also end in Feat and FeatName, not in Feature and
// FeatureName.
const VEXUnicodeString VEXKyMainCuttingPlaneAnalysisFeatType("KyMainCuttingPlaneAnalysisFeat");
const VEXUnicodeString VEXKyMainCuttingPlaneAnalysisFeatName("KyMainCuttingPlaneAnalysisFeatName");
const VEXUnicodeString VEXKySubCuttingPlaneAnalysisFeatType("KySubCuttingPlaneAnalysisFeat");
const VEXUnicodeString VEXKySubCuttingPlaneAnalysisFeatName("KySubCuttingPlaneAnalysisFeatName");
// The constants of the main and the sub mirror contain Analysis and their strings do not, so a
// search for the string must leave that word out.
const VEXUnicodeString VEXKyMainMirrorAnalysisFeatType("KyMainMirrorFeature");
const VEXUnicodeString VEXKyMainMirrorAnalysisFeatName("KyMainMirrorFeatureName");
const VEXUnicodeString VEXKySubMirrorAnalysisFeatType("KySubMirrorFeature");
const VEXUnicodeString VEXKySubMirrorAnalysisFeatName("KySubMirrorFeatureName");
const VEXUnicodeString VEXKyMirrorPlaneFeatType("KyMirrorPlaneFeature");
const VEXUnicodeString VEXKyMirrorPlaneFeatName("KyMirrorPlaneFeatureName");
// A type of its own beside "KyColorScaleFeature" above. The two strings differ, so a comparison
// with one does not match the other.
const VEXUnicodeString VEXKyNewColorScaleFeatureType("KyNewColorScaleFeature");
const VEXUnicodeString VEXKyNewColorScaleFeatureName("KyNewColorScaleFeatureName");
const VEXUnicodeString VEXKySingleLightBandFeatType("KySingleLightBandFeature");
// VEX is back in front, but the ending is FeatName and not FeatureName; the visual symmetry pair
// below does the same. Their type strings are regular.
const VEXUnicodeString VEXKySingleLightBandFeatName("VEXKySingleLightBandFeatName");
const VEXUnicodeString VEXKyVisualSymmetryFeatType("KyVisualSymmetryFeature");
const VEXUnicodeString VEXKyVisualSymmetryFeatName("VEXKyVisualSymmetryFeatName");

// The workbench's own family of analyses
const VEXUnicodeString VEXKyQMSCCKConnectionFeatType("QMSCCKConnectionFeat");
// In this group the strings drop VEXKy altogether and begin with QMS. The type string keeps the
// ending Feat, and the name string is the type string with Name added: "QMSCCKConnectionFeat" and
// "QMSCCKConnectionFeatName".
const VEXUnicodeString VEXKyQMSCCKConnectionFeatName("QMSCCKConnectionFeatName");
const VEXUnicodeString VEXKyQMSIsoparametricAnalysisFeatType("QMSIsoparametricAnalysisFeat");
const VEXUnicodeString VEXKyQMSIsoparametricAnalysisFeatName("QMSIsoparametricAnalysisFeatName");
const VEXUnicodeString VEXKyQMSMainCCKAnalysisFeatType("QMSMainCCKAnalysisFeat");
const VEXUnicodeString VEXKyQMSMainCCKAnalysisFeatName("QMSMainCCKAnalysisFeatName");
const VEXUnicodeString VEXKyQMSMainDistanceAnalysisFeatType("QMSMainDistanceAnalysisFeat");
const VEXUnicodeString VEXKyQMSMainDistanceAnalysisFeatName("QMSMainDistanceAnalysisFeatName");
// Stands beside "QMSCCKConnectionFeat" as a separate type, as the New sub-analysis below stands
// beside "QMSSubCCKAnalysisFeat". The main analysis has a single entry, so code that handles both
// sub-analyses has one main type to deal with.
const VEXUnicodeString VEXKyQMSNewCCKConnectionFeatType("QMSNewCCKConnectionFeat");
const VEXUnicodeString VEXKyQMSNewCCKConnectionFeatName("QMSNewCCKConnectionFeatName");
const VEXUnicodeString VEXKyQMSNewSubCCKAnalysisFeatType("QMSNewSubCCKAnalysisFeat");
const VEXUnicodeString VEXKyQMSNewSubCCKAnalysisFeatName("QMSNewSubCCKAnalysisFeatName");
const VEXUnicodeString VEXKyQMSSubCCKAnalysisFeatType("QMSSubCCKAnalysisFeat");
const VEXUnicodeString VEXKyQMSSubCCKAnalysisFeatName("QMSSubCCKAnalysisFeatName");
const VEXUnicodeString VEXKyQMSSubDistanceAnalysisFeatType("QMSSubDistanceAnalysisFeat");
const VEXUnicodeString VEXKyQMSSubDistanceAnalysisFeatName("QMSSubDistanceAnalysisFeatName");

// Late types
const VEXUnicodeString VEXKyQMSMainLTType("QMSMainLT");
// The type strings of this group end in LT, without the Type of their constants, and the name
// strings add Name to that.
const VEXUnicodeString VEXKyQMSMainLTName("QMSMainLTName");
const VEXUnicodeString VEXKyQMSMainElementLTType("QMSMainElementLT");
const VEXUnicodeString VEXKyQMSMainElementLTName("QMSMainElementLTName");
const VEXUnicodeString VEXKyQMSCommonAnalysisLTType("QMSCommonAnalysisLT");
const VEXUnicodeString VEXKyQMSCommonAnalysisLTName("QMSCommonAnalysisLTName");
const VEXUnicodeString VEXKyQMSCommonAnalysisElementLTType("QMSCommonAnalysisElementLT");
const VEXUnicodeString VEXKyQMSCommonAnalysisElementLTName("QMSCommonAnalysisElementLTName");
const VEXUnicodeString VEXKyQMSRelayLTType("QMSRelayLT");
const VEXUnicodeString VEXKyQMSRelayLTName("QMSRelayLTName");
// The exception in this group: the constants say CommonGeomLT, the strings "QMSCommonLT" and
// "QMSCommonLTName". The word Geom is in the constants alone.
const VEXUnicodeString VEXKyQMSCommonGeomLTType("QMSCommonLT");
const VEXUnicodeString VEXKyQMSCommonGeomLTName("QMSCommonLTName");

// Features that shape curves and surfaces
const VEXUnicodeString VEXKy2DCurveBaseFeatType("Ky2DCurveBaseFeature");
// This group returns to the regular spelling and keeps it down to VEXKyUntrimFeatName:
// VEXKy2DCurveBaseFeatType gives "Ky2DCurveBaseFeature".
const VEXUnicodeString VEXKy2DCurveBaseFeatName("VEXKy2DCurveBaseFeatureName");
const VEXUnicodeString VEXKy3DCurveFeatType("Ky3DCurveFeature");
const VEXUnicodeString VEXKy3DCurveFeatName("VEXKy3DCurveFeatureName");
const VEXUnicodeString VEXKyApproximationFeatType("KyApproximationFeature");
const VEXUnicodeString VEXKyApproximationFeatName("VEXKyApproximationFeatureName");
const VEXUnicodeString VEXKyBiDimFeatType("KyBiDimFeature");
const VEXUnicodeString VEXKyBiDimFeatName("VEXKyBiDimFeatureName");
const VEXUnicodeString VEXKyBreakSurfaceFeatType("KyBreakSurfaceFeature");
const VEXUnicodeString VEXKyBreakSurfaceFeatName("VEXKyBreakSurfaceFeatureName");
const VEXUnicodeString VEXKyContinuityCstFeatType("KyContinuityCstFeature");
const VEXUnicodeString VEXKyContinuityCstFeatName("VEXKyContinuityCstFeatureName");
const VEXUnicodeString VEXKyCrvFilletFeatType("KyCrvFilletFeature");
const VEXUnicodeString VEXKyCrvFilletFeatName("VEXKyCrvFilletFeatureName");
// Not the same type as "KyUntrimFeature" at the end of this group; the Crv in the middle is the
// whole difference.
const VEXUnicodeString VEXKyCrvUntrimFeatType("KyCrvUntrimFeature");
const VEXUnicodeString VEXKyCrvUntrimFeatName("VEXKyCrvUntrimFeatureName");
const VEXUnicodeString VEXKyCstMatchFeatType("KyCstMatchFeature");
const VEXUnicodeString VEXKyCstMatchFeatName("VEXKyCstMatchFeatureName");
const VEXUnicodeString VEXKyDirectionOnGeomFeatType("KyDirectionOnGeomFeature");
const VEXUnicodeString VEXKyDirectionOnGeomFeatName("VEXKyDirectionOnGeomFeatureName");
// Differs from "KyLoftFeature" further down by the letters QM, so the two must be compared as
// whole strings.
const VEXUnicodeString VEXKyQMLoftFeatType("KyQMLoftFeature");
const VEXUnicodeString VEXKyQMLoftFeatName("VEXKyQMLoftFeatureName");
const VEXUnicodeString VEXKyFillFeatType("KyFillFeature");
const VEXUnicodeString VEXKyFillFeatName("VEXKyFillFeatureName");
const VEXUnicodeString VEXKyFrfSweepFeatType("KyFrfSweepFeature");
const VEXUnicodeString VEXKyFrfSweepFeatName("VEXKyFrfSweepFeatureName");
// Distinct from "KyIntersectionFeature" right below, though both begin with KyIntersect; a test on
// the beginning alone would take one for the other.
const VEXUnicodeString VEXKyIntersectPhkFeatType("KyIntersectPhkFeature");
const VEXUnicodeString VEXKyIntersectPhkFeatName("VEXKyIntersectPhkFeatureName");
const VEXUnicodeString VEXKyIntersectionFeatType("KyIntersectionFeature");
const VEXUnicodeString VEXKyIntersectionFeatName("VEXKyIntersectionFeatureName");
const VEXUnicodeString VEXKyIsoparamCurveFeatType("KyIsoparamCurveFeature");
const VEXUnicodeString VEXKyIsoparamCurveFeatName("VEXKyIsoparamCurveFeatureName");
const VEXUnicodeString VEXKyLoftFeatType("KyLoftFeature");
const VEXUnicodeString VEXKyLoftFeatName("VEXKyLoftFeatureName");
const VEXUnicodeString VEXKyMonoDimFeatType("KyMonoDimFeature");
const VEXUnicodeString VEXKyMonoDimFeatName("VEXKyMonoDimFeatureName");
const VEXUnicodeString VEXKyOptimizerFeatType("KyOptimizerFeature");
const VEXUnicodeString VEXKyOptimizerFeatName("VEXKyOptimizerFeatureName");
// Begins like "KyOptimizerFeature" above and is a type of its own.
const VEXUnicodeString VEXKyOptimizerLinkFeatType("KyOptimizerLinkFeature");
const VEXUnicodeString VEXKyOptimizerLinkFeatName("VEXKyOptimizerLinkFeatureName");
const VEXUnicodeString VEXKyPatchFeatType("KyPatchFeature");
const VEXUnicodeString VEXKyPatchFeatName("VEXKyPatchFeatureName");
const VEXUnicodeString VEXKySurfaceMatchFeatType("KySurfaceMatchFeature");
const VEXUnicodeString VEXKySurfaceMatchFeatName("VEXKySurfaceMatchFeatureName");
const VEXUnicodeString VEXKyTopoFilletFeatType("KyTopoFilletFeature");
const VEXUnicodeString VEXKyTopoFilletFeatName("VEXKyTopoFilletFeatureName");
const VEXUnicodeString VEXKyTopoTypeFeatType("KyTopoTypeFeature");
const VEXUnicodeString VEXKyTopoTypeFeatName("VEXKyTopoTypeFeatureName");
const VEXUnicodeString VEXKyUntrimFeatType("KyUntrimFeature");
const VEXUnicodeString VEXKyUntrimFeatName("VEXKyUntrimFeatureName");

// Features, constraints and laws that are spelt their own way
const VEXUnicodeString VEXKyContinuityType("KyContinuityFeature");
// Like the entry before it, this one has no Name constant. The string before it,
// "KyContinuityFeature", is also distinct from "KyContinuityCstFeature" in the group above.
const VEXUnicodeString VEXKyContinuityLevelType("KyContinuityLevelFeature");
// Has no Name constant, unlike the root node of the dynamic analyses.
const VEXUnicodeString VEXKyCstRootNodeFeatType("KyCstRootNodeFeature");
const VEXUnicodeString VEXKyCstSuperType("KyCstSuperType");
const VEXUnicodeString VEXKyCstSuperTypeName("VEXKyCstSuperTypeName");
const VEXUnicodeString VEXKyFeatureSuperType("KyFeatureSuperType");
const VEXUnicodeString VEXKyFeatureSuperTypeName("VEXKyFeatureSuperTypeName");
const VEXUnicodeString VEXKyMappingLawType("KyMappingLawFeature");
// Easy to confuse with VEXKyMovingFrameType below. This constant holds "KyQMSMovingFrameFeature",
// while the regular spelling of its name, "KyMovingFrameFeature", is the value of the other one.
// The name string that follows has no QMS either.
const VEXUnicodeString VEXKyMovingFrameFeatType("KyQMSMovingFrameFeature");
const VEXUnicodeString VEXKyMovingFrameFeatName("VEXKyMovingFrameFeatureName");
const VEXUnicodeString VEXKyMovingFrameType("KyMovingFrameFeature");
const VEXUnicodeString VEXKyWeightFunctionType("KyWeightFunctionFeature");

// Start-up catalogues
const VEXUnicodeString VEXKyDynAnalysisSUCatName("VEXKyDynAnalysisStartUps.feat");
// File names without a directory, in which SUCat is written StartUps.
// VEXKyExtFactory::OSMKyStartUpHandler takes a catalogue first and a type second; both are
// VEXUnicodeString, so swapped arguments still compile.
const VEXUnicodeString VEXKyCommonSUCatName("VEXKyCommonStartUps.feat");
const VEXUnicodeString VEXKyConstraintsSUCatName("VEXKyConstraintsStartUps.feat");
const VEXUnicodeString VEXKyFeaturesSUCatName("VEXKyFeaturesStartUps.feat");
const VEXUnicodeString VEXKyRelaySUCatName("VEXKyRelayStartUps.feat");

// Attributes of the fill feature
const VEXUnicodeString VEXKyFillFeatBoundAttr("Boundary");
// The attribute strings are plain words without the Ky or VEX of the types. This one drops the
// Boundary of its constant, whereas "BoundaryWire" below keeps it.
const VEXUnicodeString VEXKyFillFeatBoundarySupportAttr("Support");
const VEXUnicodeString VEXKyFillFeatBoundaryWireAttr("BoundaryWire");
// VEXKyExtFactory::SetSpecObject takes its attribute as a const char*, so these constants need a
// conversion before they can be passed there.
const VEXUnicodeString VEXKyFillFeatConstraintAttr("Constraint");
