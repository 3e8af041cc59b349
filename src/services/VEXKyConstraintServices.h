#pragma once

#include "VEXBody.h"
#include "VEXIKyCstMatch.h"
#include "VEXIKyCstRootNode.h"
#include "VEXRawColl.h"

// Match constraints of the edited part. Outputs that are not found stay as they are. Targets count from 1. Curves that
// a function says it has created are the caller's to remove.

// Access and application
VEXIKyCstRootNode_var GetFreeFormConstraintRootNode(); // null handle without one
VEXIKyCstRootNode_var CreateAndInsertCstRootNode(const VEXIKyCstRootNode_var& parent);
void GetAllMatchConstraints(VEXListValVEXBaseUnknown_var&);      // appends
unsigned char GetCstInactivityStatus(const VEXIKyCstMatch_var&); // its own, or that of a node above it
HRESULT GetCstUpdateStamp(const VEXIKyCstMatch_var&, VEXRawCollVEXLONG32& stamps); // source, target, alternative target
void ApplyConstraint(const VEXIKyCstMatch_var&);                                   // alone
void ApplyNetwork(const VEXIKyCstMatch_var&);                                      // with all of its block

// What a constraint joins
void GetSurfaceMatchConstraintData(const VEXIKyCstMatch_var&, VEXEdge*& sourceEdge, VEXFace*& sourceFace,
                                   VEXPCurve*& sourceCurve, VEXEdge*& targetEdge, VEXFace*& targetFace,
                                   VEXCurve*& targetCurve, int target);
void GetCurveMatchConstraintData(const VEXIKyCstMatch_var&, VEXEdge*& sourceEdge, VEXCurve*& sourceCurve,
                                 VEXMathPoint& sourcePoint, VEXCrvLimits& sourceLimits, VEXCrvParam& sourceParam,
                                 VEXEdge*& targetEdge, VEXCurve*& targetCurve, VEXMathPoint& targetPoint,
                                 VEXCrvLimits& targetLimits, VEXCrvParam& targetParam);

// Curves, limits, parameters
void GetCstTargetCurve(const VEXIKyCstMatch_var&, VEXCurve*&, unsigned char& created, VEXCrvLimits&, int target);
void GetSurfaceMatchCurvesAndLimits(const VEXIKyCstMatch_var&, VEXPCurve*& source, unsigned char& sourceCreated,
                                    VEXCrvLimits& sourceLimits, VEXCurve*& target, unsigned char& targetCreated,
                                    VEXCrvLimits& targetLimits, int targetNumber);
/// Cuts the limits of the targets back to what a partly constraint uses. Without curves both are found first.
HRESULT UpdateTargetCrvLimitsForPartly(const VEXIKyCstMatch_var&, VEXCurve*& first, VEXCurve*& second,
                                       VEXCrvLimits& firstLimits, VEXCrvLimits& secondLimits);
/// Where an end of one curve is an end of the other.
HRESULT GetTargetCrvParamAtCommonPoint(const VEXIKyCstMatch_var&, VEXCrvParam& onFirst, VEXCrvParam& onSecond);
HRESULT GetTargetCrvParamAtCommonPoint(VEXCurve*, VEXCurve*, VEXCrvLimits, VEXCrvLimits, VEXCrvParam& onFirst,
                                       VEXCrvParam& onSecond);
void GetCstPartlyParamFromPoint(const VEXIKyCstMatch_var&, const VEXISpecObject_var& point, double& param, int target);
void GetCstParamOfProjection(VEXGeoFactory*, VEXPoint*, VEXCurve*, VEXCrvParam&);
HRESULT KyProjectLimits(VEXCurve* from, const VEXCrvParam& start, const VEXCrvParam& end, VEXCurve* onto,
                        VEXCrvParam& ontoStart, VEXCrvParam& ontoEnd);
/// The line of constant parameter on a face that a curve projects onto.
void GetNormalProjectionCurveAndLimits(VEXGeoFactory*, VEXCurve*, VEXFace*, VEXPCurve*& line, VEXCrvLimits&);

// Kinds and continuity. Masks have bits 1, 2, 4, 8 for point, tangency, curvature and one more; levels are 0 to 3.
int GetMatchConstraintType(const VEXIKyCstMatch_var&); // 1 of curves, 2 of surfaces, 3 onto a plane
void GetConstraintContinuity(const VEXIKyCstMatch_var&, int& mask, int& level, int& side);
int GetMaxContinuity(int mask); // the level of a mask; -1 for none
/// What other constraints ask for on the opposite borders.
void GetOppositeSideConinuity(const VEXIKyCstMatch_var&, int& sourceLevel, int& targetLevel);
int GetCstSourceDimension(const VEXIKyCstMatch_var&); // one more than that of the source; 0 without
unsigned char IsOffsetGapMode(const VEXIKyCstMatch_var&);
unsigned char IsBasicSurfaceNeeded(const VEXIKyCstMatch_var&);
unsigned char IsInversionPossible(const VEXIKyCstMatch_var&); // source and target may change places

// Display
void GetVisuAnchorPoint(const VEXIKyCstMatch_var&, VEXMathPoint&);
void GetVisuAnchorPoint(VEXCell*, VEXMathPoint&);
void GetGlobalTensionPosition(VEXIKyCstMatch_var&, VEXMathPoint&, VEXMathDirection& normal,
                              VEXMathDirection& direction);
void GetLocalTensionPosition(VEXIKyCstMatch_var&, VEXMathPoint& start, VEXMathDirection& startNormal,
                             VEXMathDirection& startDirection, VEXMathPoint& end, VEXMathDirection& endNormal,
                             VEXMathDirection& endDirection);
/// Directions across the border on both sides, new for the caller to delete. Cells: the borders, then their supports.
void GetArrowsDirections(VEXCell* border1, VEXCell* border2, VEXCell* support1, VEXCell* support2, VEXMathPoint&,
                         VEXMathDirection*& first, VEXMathDirection*& second, VEXMathDirection& normal);
/// Turns a direction round where the border lies at the upper end of its support.
void OrientDirection(const VEXCell* support, const VEXMathVector&, const VEXCell* border, const VEXCurve*,
                     const VEXMathVector&, VEXMathVector&);

// Connections and lengths
HRESULT AssembleBodies(VEXListPtrVEXBody&, VEXBody*& result, VEXGeoFactory*);
unsigned char IsConnectionG1(VEXBody*, VEXBody*, VEXGeoFactory*);
unsigned char IsConnectionG1(VEXCurve*, VEXCurve*);
unsigned char IsConnectionG1(VEXEdge*, VEXEdge*);
HRESULT ComputeLength(VEXCurve*&, VEXCrvParam& start, VEXCrvParam& end, double& length);
HRESULT CorrectionInParam(VEXCurve*, double length, VEXCrvParam& start,
                          VEXCrvParam& result); // the parameter so far along
void ConvertEdgeRatioIntoMM(VEXEdge*, VEXFace*, double ratio, double& length);
unsigned char IsElementValidForConstraint(const VEXCell*); // on NURBS geometry
