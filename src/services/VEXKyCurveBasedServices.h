#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

class VEXISpecObject;
class VEXMathSetOfPointsND;
using VEXISpecObject_var = VEXVar<VEXISpecObject>;

// Points, ratios and parameters on wires; shells and their normals. A global ratio is the part of a wire's length from
// its start, 0 to 1.

// Bodies of features
HRESULT GetBodyFromSpec(const VEXISpecObject_var&, VEXBody_var&);
VEXBody* GetBodyFromSpec(const VEXISpecObject_var&); // with a reference for the caller; null without a body
VEXBody* FindBodyInSpec(const VEXISpecObject_var&);  // without one
/// What the only cell stands on; null for several cells. The geometry must be null on entry.
HRESULT GetGeometryFromSpec(const VEXISpecObject_var&, VEXGeometry*&, unsigned char deextrapolate = 0,
                            unsigned char = 0);
unsigned char IsLyingOn(const VEXISpecObject_var&); // whether a wire lies on a surface
HRESULT GetSupport(const VEXISpecObject_var&, VEXISpecObject_var& support);

// On wires
HRESULT GetBodyFromMathPoint(const VEXMathPoint&, VEXBody_var&, const VEXGeoFactory_var&); // a vertex
HRESULT GetBodyFromLength(VEXWire*, const VEXGeoFactory_var&, const VEXVertex_var& start, double length, VEXBody_var&,
                          VEXTopData* = nullptr);
VEXCurve* GetCurveFromBody(const VEXBody*, double ratio, VEXCrvParam&); // with a reference for the caller
/// The feature's own curve nearest a point and the parameter there. A feature of one edge answers no body and no ratio,
/// unless forced.
VEXCurve* GetParamFromPt(const VEXISpecObject_var&, const VEXMathPoint&, VEXCrvParam&, VEXBody*&, double& ratio,
                         unsigned char forceGlobal);
HRESULT GetParamFromWire(const VEXBody_var&, double ratio, VEXCrvParam&);
HRESULT GetRatioFromMathPoint(const VEXMathPoint&, VEXWire*, VEXVertex* start, VEXGeoFactory*, double& ratio,
                              VEXSoftwareConfiguration* = nullptr);
/// The domain that a point lies on, and the cell.
HRESULT GetDomainOnWireFromMathPoint(VEXBody*, const VEXMathPoint&, VEXDomain*&, VEXCell** = nullptr);
/// Where two curve features meet.
HRESULT FindIntersection(VEXGeoFactory*, const VEXISpecObject_var&, const VEXISpecObject_var&, double& firstRatio,
                         double& secondRatio);
HRESULT FindIntersection(VEXGeoFactory*, const VEXISpecObject_var&, const VEXISpecObject_var&, VEXMathPoint&);
void GetAllExtremities(const VEXBody_var&, VEXListValVEXMathPoint&);  // appends the ends of open wires
void GetAllMiddlePoints(const VEXBody_var&, VEXListValVEXMathPoint&); // appends the middles of edges
HRESULT GetMinDistBodyBody(const VEXBody_var&, const VEXBody_var&, const VEXGeoFactory_var&, double&,
                           VEXMathPoint& onFirst, VEXMathPoint& onSecond);

// On shells
HRESULT GetShellCenterNormaleUI(const VEXBody_var&, VEXMathPoint&, VEXMathDirection&, VEXFace* = nullptr);
HRESULT GetShellNormalAtParam(const VEXBody_var&, const VEXSurParam&, VEXFace*, VEXMathPoint&, VEXMathDirection&);
/// A point on the body's faces right beside the middle of an edge.
HRESULT GetPointClosestToEdgeAndOnFace(VEXGeoFactory*, VEXTopData*, VEXCell* edge, const VEXBody*, VEXMathPoint&);

// On rows of control points
/// One arc, or evenly spaced ones when that would take a higher order than allowed (0: 16).
VEXKnotVector GetKnotsOfControlPoints(VEXTopData*, int number, int maximalOrder);
/// Changes those next to the ends so that the polynomial curve on these knots has the given derivatives there; null
/// leaves an end free.
HRESULT GetControlPointsFromVectors(VEXTopData*, const VEXMathSetOfPointsND&, const VEXMathVector* startTangent,
                                    const VEXMathVector* startSecond, const VEXMathVector* endTangent,
                                    const VEXMathVector* endSecond, VEXMathSetOfPointsND& result, int maximalOrder);
