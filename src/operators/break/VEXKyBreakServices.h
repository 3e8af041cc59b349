#pragma once

#include "VEXBody.h"
#include "VEXMathDirection.h"
#include "VEXPieceToKeep.h"
#include "VEXRawColl.h"
#include "VEXTopData.h"

/// What breaking bodies rests on. Above all it rebuilds a body of one face or one edge whose geometry reaches beyond it
/// on new geometry that ends where the cell ends: the body is relimited. Results are new bodies, the caller's.
class VEXKyBreakServices {
public:
  /// Relimits each body that can be; the answer is that of the last one tried. Pieces to keep run parallel to the
  /// bodies: what yields nothing loses its own, which is deleted. The deviation is that of the last body.
  static int RelimitBodiesGeometry(VEXGeoFactory*, VEXTopData*, const VEXListPtrVEXBody&, int orderU, int orderV,
                                   VEXListPtrVEXBody& made, unsigned char computeDeviation, double& deviation,
                                   VEXMathPoint& deviationPoint, unsigned char keepOwnOrders,
                                   VEXListPtrVEXPieceToKeep** pieces);
  /// 1 when a new body was made. The deviation of its borders is measured only in a context with a journal.
  static int BreakBody(VEXGeoFactory*, VEXTopData*, const VEXBody*, int orderU, int orderV, VEXBody*& made,
                       unsigned char computeDeviation, double& deviation, VEXMathPoint& deviationPoint,
                       unsigned char keepOwnOrders);
  static unsigned char IsAValidBody(const VEXBody*); // one domain: a wire with two vertices, a shell with four edges
  static int GetDimension(const VEXBody*);           // the largest of its domains; -1 without any

  /// Where two bodies meet, brought onto the second; the first result stays null. With mode 0 they meet in space, else
  /// as seen along the direction. 1 when they meet.
  static int DefineIntersectionObject(VEXGeoFactory*, VEXTopData*, unsigned char mode, const VEXMathDirection*,
                                      const VEXBody* first, const VEXBody* second, VEXBody*& onFirst,
                                      VEXBody*& onSecond);

  // The steps of cutting a surface along the edges of its face.

  /// The curves that do not run along a border of the surface, with their edges and these edges' places in the list.
  /// An edge between two faces has a curve on each surface; without a surface its first one is taken.
  static unsigned char IsSurfaceBreakable(VEXGeoFactory*, const VEXListPtrVEXCell& edges, VEXListPtrVEXPCurve&,
                                          VEXRawCollint& places, VEXListPtrVEXCell& cuttingEdges,
                                          const VEXSurface* = nullptr);
  /// Follows the cutting edges from a first one on. What is tangent throughout is one cut: its curves move from the
  /// list of all to those of the chain and leave empty places. With a sharp corner a face of four edges sets the flag,
  /// and is cut out between them; any other loses these curves.
  static void GetConnectedEdges(VEXEdge_var start, const VEXBody*, const VEXListPtrVEXCell& cuttingEdges,
                                VEXListPtrVEXPCurve& curves, VEXListPtrVEXPCurve& chainCurves,
                                VEXListPtrVEXCell*& chainEdges, int numberOfEdges, unsigned char& hasCorner);
  /// How far a new edge lies from what it was cut along. The lists are those of GetConnectedEdges, one for each cut.
  static HRESULT ComputeEdgeDeviation(VEXGeoFactory*, const VEXListPtrVEXCell& edges, const VEXRawCollint& places,
                                      int place, const VEXMathPoint& pointOfNewEdge, VEXEdge* newEdge,
                                      double& deviation, VEXMathPoint& deviationPoint, const VEXRawCollPV& chains);

private:
  class FaceCut;
  static VEXBody* BreakEdge(VEXGeoFactory*, VEXTopData*, VEXEdge*);
  static HRESULT GetPointOnFace(VEXGeoFactory*, VEXTopData*, VEXCell* edge, const VEXBody*, VEXMathPoint&);
  static HRESULT ConvertToNurbsBody(VEXGeoFactory*&, VEXTopData*&, VEXBody*&, VEXBody*& converted);
};
