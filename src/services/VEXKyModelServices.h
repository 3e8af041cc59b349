#pragma once

#include "VEXBody.h"
#include "VEXIPHKExtractSolide.h"
#include "VEXKyErrorManager.h"
#include "VEXPathElement.h"
#include "VEXTopData.h"
#include "VEXVisPropertiesValues.h"

class VEXDocument;
class VEXFrmEditor;
class VEXHSO;
class VEXIKyFeaturesFactory;
class VEXIPHKFactory;
class VEXNamingReference;
class VEXSO;

// What the user works on: the selection and its paths, the state of features, their bodies. Null inputs give null, 0 or
// the failure that is stated.

// Selection. A set that is null is the editor's selection; kinds of topology are bits.
enum VEXKyTypeOfGeometry { VEXKyVertexKind = 1, VEXKyEdgeKind = 2, VEXKyFaceKind = 4 };
using VEXKyTypeOfDecode = int;

/// Adds a cell of the feature, all cells of a dimension of the body (-1: of its own), or the feature itself.
int AddElementToCSO(VEXISpecObject_var&, VEXBody* = nullptr, VEXCell* = nullptr, int dimension = -1, VEXSO* = nullptr,
                    VEXHSO* = nullptr);
int RemoveElementToCSO(VEXPathElement&);
void DumpCSO(); // has no effect
int FindGeometryInCSO(VEXSO*, VEXListValVEXISpecObject_var&, VEXListPtrVEXBody&, VEXListPtrVEXCell&,
                      VEXListPtrVEXGeometry&, int kinds, VEXListPtrVEXPathElement* = nullptr);
int FindTopologyInCSO(VEXSO*, VEXListPtrVEXPathElement&, VEXListValVEXISpecObject_var&, int dimension,
                      VEXListPtrVEXBody&, VEXListPtrVEXCell&, int kinds);
/// Gathers what answers one of n interfaces; pointers to their identifiers follow. Features are listed like geometry:
/// take an object as a VEXBaseUnknown and ask it.
int GetListOfObjectsInCSO(VEXSO*, VEXListPtrVEXGeometry&, int n, ...);

// Paths
VEXPathElement* BuildPathFromSpec(const VEXISpecObject_var&, VEXFrmEditor* = nullptr); // a new one
VEXISpecObject_var GetFeature(VEXPathElement*);
VEXBody_var GetBodyFromPath(VEXPathElement*);
void GetBodyAndCellFromPath(VEXPathElement*, VEXCell_var&, VEXBody_var&); // untouched when no cell was picked
int DecodeGeometryInTopology(VEXGeometry*, VEXListPtrVEXGeometry&);       // appends what the cells stand on
int DecodeGeometryInPath(VEXPathElement*, VEXListPtrVEXGeometry&, VEXKyTypeOfDecode = 0);
int IsGeometryInPath(VEXPathElement*, VEXString typeName);
int FindGeometryInPath(VEXPathElement*, VEXISpecObject_var&, VEXBody_var&, VEXCell_var&, VEXListPtrVEXGeometry&,
                       const VEXKyTypeOfGeometry&);
int FindTopologyInPath(VEXPathElement*, VEXISpecObject_var&, int dimension, VEXBody_var&, VEXListPtrVEXCell&, int kinds,
                       unsigned char strict);

/// The feature that a path leads to; for one cell of several a new feature that stands for it, or extracts it.
unsigned char GetBrepWithSupportFromPath(VEXPathElement*, VEXIKyFeaturesFactory*, VEXISpecObject_var& brep,
                                         VEXISpecObject_var& support, int& created);
unsigned char GetExtractedSpecFromPath(VEXPathElement*, VEXIKyFeaturesFactory*, VEXIPHKFactory*,
                                       VEXIPHKExtractSolidePropag, VEXISpecObject_var& extracted,
                                       VEXISpecObject_var& support, int& created);
HRESULT GetSpecFromPath(VEXPathElement*, VEXISpecObject_var& extracted, VEXISpecObject_var& support,
                        unsigned char& created);
HRESULT GetSpecFromPath(VEXPathElement*, VEXISpecObject_var& extracted);

// State
HRESULT HideSpec(const VEXISpecObject_var&);
HRESULT ShowSpec(const VEXISpecObject_var&);
HRESULT GetAnalysisShowAttribute(const VEXISpecObject_var&, VEXShowAttribut&); // hidden with its root
HRESULT GetAnalysisRootNodeShowAttribute(VEXShowAttribut&, VEXDocument* = nullptr);
unsigned char IsFeatureModifiable(const VEXISpecObject_var&, ErrorType&);
unsigned char IsBodyModifiable(const VEXISpecObject_var&);
unsigned char IsFeatureAbsorbed(const VEXISpecObject_var&);
HRESULT ComputeDeactivatedBuild(const VEXISpecObject_var&);
unsigned char IsEqualTo(const VEXISpecObject_var&, const VEXISpecObject_var&); // the same cells
unsigned char GetElementFromLabel(VEXISpecObject_var&, VEXNamingReference*, VEXCell_var&);
unsigned char GetLabelFromElement(VEXISpecObject_var&, VEXCell_var&, VEXNamingReference*&);
/// -1 nothing, 0 point, 1 wire, 2 surface, 2.1 unlimited plane, 3 volume; 0.5 to 1.8 for clouds.
double GetMaxDimensionListeSpecs(const VEXListValVEXISpecObject_var&);
HRESULT UpdateBoundingBox(VEXISpecObject_var, VEXGeoFactory*);

// Bodies
/// A copy that may be changed; cell and geometry become those of the copy.
void DuplicateBody(VEXGeoFactory*, VEXBody*&, VEXCell*&, VEXGeometry*&, VEXTopData* = nullptr);
HRESULT DisassembleBody(VEXGeoFactory*, VEXTopData*, VEXBody*&, VEXListPtrVEXBody&, unsigned char mode);
HRESULT GetAssembledBody(VEXGeoFactory*, VEXTopData*, VEXListPtrVEXBody&, VEXBody*& result, unsigned char useResolution,
                         double tolerance);
HRESULT RemoveBody(VEXGeoFactory*, VEXTopData*, VEXBody*); // writes the journal
HRESULT GetInvertedList(VEXListPtrVEXCell&, VEXListPtrVEXCell& reversed);
/// Gives an edge of one face another curve there: the one given, or a spline like its own. 1 replaced.
int ReplaceEdgeCurve(VEXGeoFactory*, VEXFace*, VEXEdge*, VEXCrvParam& start, VEXCrvParam& end, VEXPCurve* = nullptr);
int GetNumberOfIntersections(VEXGeoFactory*, VEXEdge*, VEXListPtrVEXEdge*); // -1 for bad input
unsigned char CheckBodyDeformation(VEXBody*, VEXEdge*, ErrorType&);
int IsEdgeGeometryShared(VEXFace*, VEXEdge*); // how many edges of the face stand on its curve
HRESULT GetEdgeFilletData(VEXGeoFactory*, VEXTopData*, VEXISpecObject_var fillet, VEXListPtrVEXCell& neighbours,
                          VEXListPtrVEXCell& borders, VEXListPtrVEXDomain&);
HRESULT RemoveDuplicateCellsWithSameGenericNaming(VEXListPtrVEXCell&, VEXListValVEXISpecObject_var&,
                                                  VEXListPtrVEXCell& kept, VEXListPtrVEXCell& removed);

// Bitmaps
enum VEXKyPathType { VEXKyPlainIcon = 0, VEXKyP2Icon = 1, VEXKyFIcon = 2, VEXKyPIcon = 3 };
VEXString BuildIconName(const VEXString& name, VEXKyPathType); // of a variant
VEXString AddPrefix(const VEXString& name, const char* prefix);
VEXString FindImagePath(const VEXString& name, VEXKyPathType); // the name itself when there is no such file
