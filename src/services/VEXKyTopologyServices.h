#pragma once

#include "VEXBody.h"
#include "VEXCurveAffineSupport.h"
#include "VEXTopData.h"

class VEXIProgressTaskUI;
class VEXISpecObject;
class VEXMathGridOfPoints;
class VEXMathTransformation;
using VEXISpecObject_var = VEXVar<VEXISpecObject>;

// Geometry into topology and back. Functions without a context of the caller work under a private one. What they create
// belongs to the factory and is the caller's to remove; arrays are new[], the caller's. Null inputs and errors of the
// modeler give null, 0 or the failure that is stated.

constexpr int VEXKyHighestDegree = 14; // of the splines that shapes become

// Creation
int CreateBodyFromCell(VEXGeoFactory*, VEXCell_var, unsigned char extract, VEXBody*&, VEXTopData* = nullptr,
                       const VEXBody* holder = nullptr); // 1 done
VEXBody* CreateEdgeFromCurve(VEXGeoFactory*, VEXCurve*, VEXEdge*&, VEXBody* support = nullptr, VEXTopData* = nullptr);
VEXBody* CreateFaceFromSurface(VEXGeoFactory*, VEXSurface*, VEXFace*&, VEXBody* = nullptr, unsigned char freeze = 1,
                               VEXTopData* = nullptr);
VEXBody* CreateVertexFromPoint(VEXPoint*);
VEXBody* CreateWireFromEdge(VEXBody*, VEXEdge*, VEXFace* = nullptr); // on a copy of the edge's curve
VEXBody* CreateCloneFromBody(VEXBody*, VEXMathTransformation*);
void EraseBody(VEXBody*);

// Curves of an edge
int GetNumberOfSupports(VEXEdge*);
VEXCurve** GetCurves(VEXEdge*, int& count);
VEXCurve* GetFirstCurve(VEXEdge*);
/// The parameters of the ends on a curve of the edge; a null curve becomes the edge's own. 1 found.
unsigned char GetLimitsOfEdge(VEXEdge*, VEXCurve*&, VEXCrvParam& start, VEXCrvParam& end);

// Navigation
VEXEdge** GetFaceBoundaries(VEXFace*, int& count);  // the first 30
VEXFace** GetFaces(VEXEdge*, VEXBody*, int& count); // the first 2
void GetEdges(VEXVertex*, VEXBody*, VEXListPtrVEXEdge&);
VEXEdge** GetInternalEdges(VEXBody*, int& count); // the first 10 between two faces of the first domain
VEXVertex** GetVertices(VEXEdge**, int number, int& count);
VEXVertex* GetClosestVertex(VEXEdge*, const VEXMathPoint&);
VEXVertex* GetExtremity(VEXWire*, int end); // 0 start
VEXMathPoint GetExtremityPosition(VEXEdge*, int end);
VEXCurve* GetRefCurve(VEXEdge*, VEXSurface* = nullptr);
VEXCurve* GetRefCurve(VEXISpecObject_var);
VEXPoint* GetPointFromBody(VEXBody*);
VEXSurface* GetSurfaceFromBody(VEXBody*);

// Centres
VEXPoint* GetCenter(VEXEdge*);
VEXPoint* GetCenter(VEXWire*);
void GetCenter(VEXSurface*, VEXMathPoint&);
HRESULT GetCenterOfGravity(const VEXBody_var&, VEXMathPoint&);
void EstimateBodyGravity(VEXGeoFactory*, VEXBody*, VEXMathPoint&); // the mean of a tessellation
void EstimateCellGravity(VEXGeoFactory*, VEXCell*, VEXMathPoint&);
void EstimateMedianPlane(VEXGeoFactory*, VEXBody*, VEXMathPlane&);
void EstimateWireMiddle(VEXBody*, VEXMathPoint&, VEXMathDirection&);

// Classification. A basic cell covers the whole of its curve or surface.

/// Why something is not basic. The tests write it only when they have a reason, into what is not null.
enum VEXKyBasicElementType : int {
  VEXKyNoBasicElement = 0,
  VEXKySeveralDomains = 1,
  VEXKySeveralCells = 2,
  VEXKyOnPlane = 7,
  VEXKyMoreThanFourBorders = 8,
  VEXKyBorderNotIsoparametric = 11,
  VEXKyBorderInsideSurface = 12
};

unsigned char IsABasicBody(VEXBody*, int dimension, VEXKyBasicElementType* = nullptr);
unsigned char IsABasicCell(VEXCell*, VEXKyBasicElementType* = nullptr);
unsigned char IsABasicEdge(VEXEdge*); // not on a line
unsigned char IsABasicFace(VEXFace*, VEXKyBasicElementType* = nullptr, int allowMoreBorders = 0);
unsigned char IsABreakableBody(VEXBody*);                        // one edge or one face
unsigned char IsABodyIsolated(VEXBody*, VEXGeometry* = nullptr); // shares nothing with other bodies
/// Between two whole faces, each with its other borders on those of its surface.
unsigned char IsACrossFullShellEdge(VEXBody*, VEXEdge*);
unsigned char IsACrossPCurve(VEXPCurve*); // from border to opposite border, not from a corner
unsigned char IsAKindOfIsopar(VEXPCurve*);
unsigned char IsAKindOfIsopar(VEXEdge*);
unsigned char IsAKindOfSurfaceBorder(VEXPCurve*, VEXKyBasicElementType* = nullptr);
unsigned char IsAnEdgeToEdgeCurve(VEXPCurve*);
unsigned char IsANupbsBody(VEXBody*, unsigned char curvesOnly); // polynomial splines throughout
unsigned char IsAnExtrapolatedSurface(VEXSurface*);
void IsAPlaneCurve(VEXCurve*, double tolerance, VEXCurveAffineSupport::AffineSpace&, unsigned char& planar,
                   VEXMathPlane&, VEXSoftwareConfiguration* = nullptr);
unsigned char AreConfusedSurfaces(VEXSurface*, VEXSurface*);   // the same points at the same ratios
unsigned char AreOppositeCurves(VEXPCurve*, VEXPCurve*);       // on opposite borders
int GetInfoPositionOnSegment(VEXSurface*, const VEXSurParam&); // 1 on a u bound of its patch, 2 on a v bound, 3 both
int GetDegreeAlongPCurve(VEXPCurve*);                          // of the surface; 0 when it is no NURBS surface

// Points on geometry
VEXPointOnCurve* CreateProjectionOnCrv(VEXCurve*, const VEXMathPoint&); // the nearest point
VEXPointOnCurve* CreateProjectionOnCrv(VEXCurve*, const VEXMathPoint&, const VEXCrvLimits&);
VEXPointOnSurface* CreateProjectionOnSur(VEXSurface*, const VEXMathPoint&);
VEXPointOnSurface* CreateProjectionOnSur(VEXSurface*, const VEXMathPoint&, const VEXSurLimits&);
/// The point of a face's border nearest a position. 0 found, 1 no border, 2 nothing found.
int CreatePointOnClosestEdge(VEXFace*, const VEXMathPoint&, VEXEdge*&, VEXPointOnCurve*&);
/// The nearest point of some edges: a vertex, or a point between the vertices. 0 found, 1 not.
int CreatePointOnClosestEdge(VEXFace*, VEXEdge** edges, int number, const VEXMathPoint&, VEXEdge*&, VEXVertex*&,
                             VEXPointOnCurve*&);
VEXPointOnSurface* CreatePointFromVertex(VEXVertex*, VEXFace*);
/// The hit of a line nearest a reference point. 0 when it lies inside a face, else 1.
int CreateIntersection(VEXBody*, const VEXMathLine&, const VEXMathPoint& reference, VEXCell*&, VEXSurParam&);
int CreateIntersection(VEXSurface*, const VEXMathLine&, const VEXMathPoint& reference, VEXSurParam&);
/// Likewise; a line that runs along the body leaves the cell as it was and answers the foot of the reference point.
int FindClosestIntersectionPoint(VEXBody*, const VEXMathLine&, const VEXMathPoint& reference, VEXCell*&, VEXSurParam&);
/// Where a small circle round a direction meets the body. 1 for a null body, else 0.
int OffsetPointOnBody(VEXGeoFactory*, VEXBody*, const VEXMathPoint&, const VEXMathDirection&, VEXMathPoint&);

// Curves on faces
/// The line along the border of the surface that a curve lies next to.
VEXPLine* CreatePLineOnBasicSurface(VEXGeoFactory*, VEXEdge*, VEXFace*);
VEXPLine* CreatePLineOnBasicSurface(VEXGeoFactory*, VEXPCurve*);
VEXPNurbs* CreatePNurbsCurve(VEXGeoFactory*, const VEXSurParam& first, const VEXSurParam& second, VEXSurface*,
                             int degree); // straight
VEXBody* CreateIsoparameter(VEXFace*, const VEXSurParam&, const VEXMathPoint& picked,
                            int direction); // 2: v constant, else u
/// The piece of a curve that crosses the face at the picked point.
VEXBody* CreateWireOnFace(VEXFace*, VEXPCurve*, const VEXMathPoint& picked, int&, VEXTopData* = nullptr);
unsigned char SplitCell(VEXFace*, VEXPCurve*); // 1 when the face was split

// Splines and their control points. Grids are new, the caller's; a curve is one column.
int CastSurfIntoNurbsSurf(VEXSurface&, VEXGeoFactory*, double tolerance, VEXSurface** result); // 1 done
int CastSurfIntoNurbsSurf(VEXSurface&, VEXGeoFactory*, VEXSurface** result);
/// A new spline along an edge, in space or on its surface; one polynomial arc of bounded degree, if asked.
VEXCurve* ConvertCurveIntoNurbsCurve(VEXCell_var, VEXGeoFactory*, double tolerance, unsigned char inSpace,
                                     unsigned char oneArc, int maxDegree);
/// Of a curve on a surface also the control points in parameters, in a new array.
VEXMathGridOfPoints* GetControlPoints(VEXGeometry*, VEXSurParam*& params);
VEXMathGridOfPoints* ReadControlPoints(VEXGeometry*, int& nbU, int& nbV, unsigned char& isSurface);
unsigned char GetGeomParameters(VEXGeometry*, int, int& arcsU, int& arcsV, int& orderU, int& orderV,
                                unsigned char& rational);
/// The end control point that a vertex sits on, of an edge on a surface: 1, the last one, or -1.
void GetCorrespondingControlPoint(VEXVertex*, VEXEdge*, VEXBody*, double tolerance, int& index);
int GetCurvatures(VEXBody*, double& minimum, double& maximum); // of a wire of one edge; 1 done
/// Cuts the surface of a face back to what it was before it was extrapolated. 1 when it was.
unsigned char DesextrapolateSurface(VEXGeoFactory*, VEXFace*);

// Limits of changed curves, and the ribbons of fillets
/// Where the ends of a curve lie on a reference curve.
HRESULT ComputeInitialLimits(VEXGeoFactory*, VEXCurve*, VEXCurve* reference, VEXCrvParam& start, VEXCrvParam& end);
HRESULT ComputeInitialLimits(VEXGeoFactory*, const VEXISpecObject_var& modified, const VEXISpecObject_var& reference,
                             VEXFace*, VEXCurve*& referenceCurve, VEXCrvParam& start, VEXCrvParam& end);
HRESULT GetTopoFilletRibbonFaces(const VEXISpecObject_var&, VEXListPtrVEXCell&);
/// Orders and arcs grow to the largest of the ribbon.
HRESULT ComputeOutputResultParameter(VEXGeoFactory*, VEXTopData*, VEXBody*, int& numberOfFaces, int& orderU,
                                     int& orderV, int& arcsU, int& arcsV, int& numberOfDomains,
                                     const VEXISpecObject_var&);

// Disassembly
/// A body for each cell or each domain. 1 when nothing failed.
int DeassembleBody(VEXBody*, VEXListPtrVEXBody*, unsigned char byDomains, VEXIProgressTaskUI* = nullptr,
                   VEXListPtrVEXGeometry* failed = nullptr, VEXTopData* = nullptr);
