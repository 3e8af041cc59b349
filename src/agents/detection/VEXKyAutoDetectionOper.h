#pragma once

#include <vector>

#include "VEXBody.h"
#include "VEXMathAxis.h"
#include "VEXMathLine.h"

/// Finds the point that a person means on a picked element: the place under the mouse, or the corner, border, control
/// point or patch border nearest to it. It relates that point to a support given beforehand, makes a wire through it if
/// wanted, and tells the axes there.
///
/// What it creates lives in the factory until the next reset or the operator's end. Reset it before each decoding.
class VEXKyAutoDetectionOper {
public:
  VEXKyAutoDetectionOper() = default;
  VEXKyAutoDetectionOper(const VEXKyAutoDetectionOper&) = delete; // both would remove what was created
  VEXKyAutoDetectionOper& operator=(const VEXKyAutoDetectionOper&) = delete;
  virtual ~VEXKyAutoDetectionOper();

  // Decoding. Five numbers make the options; null stands for zeros:
  // 0: where on the element, as bits: 1 under the mouse, 2 corner, 4 border, 8 control point, 16 border of a patch
  // 1: how it is related to the support, as bits: 2 anywhere on it, 4 on its border
  // 2: not 0: the wire is a parameter line of the face
  // 3: else it runs on along edges: 4 or 8, the type of propagation
  // 4: not 0: the surface counts beyond the borders of the face
  // All answer 0, or 1 after a reset when nothing was found.

  /// Mode 0 finds a point, 1 a wire. The first element that is there counts.
  int Decode(VEXGeoFactory*, VEXBody*, VEXFace*, VEXEdge*, VEXVertex*, VEXGeometry*, const VEXMathLine& mouse,
             const VEXMathPoint& picked, int mode, const unsigned* options);
  /// Also 100 (the factory is gone) and 200 (the mouse misses the face), both without a reset.
  int GetPositionOnFace(VEXBody*, VEXFace*, const VEXMathLine& mouse, const VEXMathPoint& picked,
                        const unsigned* options);
  int GetPositionOnEdge(VEXBody*, VEXEdge*, const VEXMathPoint& picked, const unsigned* options);
  int GetPositionOnVertex(VEXBody*, VEXVertex*, const unsigned* options);
  int GetPositionOnGeometry(VEXGeometry*, const VEXMathPoint& picked, const unsigned* options);
  int PropagateAlongEdges(unsigned type);

  // The result. Remote is what was picked, reference what it lies on of the support.
  void GetPosition(VEXMathPoint&, int which) const; // 1 of the mouse, 2 on the element, 3 on the support
  void GetOrientation(VEXMathAxis*) const;
  VEXBody_var GetOnTheFlyBody() const { return _madeBody; } // a vertex or a wire
  VEXBody_var GetReferenceBody() const { return _supportBody; }
  VEXFace_var GetReferenceFace() const { return _reference.face; }
  VEXEdge_var GetReferenceEdge() const { return _reference.edge; }
  VEXVertex_var GetReferenceVertex() const { return _reference.vertex; }
  VEXBody_var GetRemoteBody() const { return _remoteBody; }
  VEXFace_var GetRemoteFace() const { return _remote.face; }
  VEXEdge_var GetRemoteEdge() const { return _remote.edge; }
  VEXVertex_var GetRemoteVertex() const { return _remote.vertex; }
  VEXGeometry_var GetRemoteGeo() const { return _remoteGeometry; }
  unsigned GetRemoteMode() const { return _remoteMode; }           // the bit of option 0 that was followed
  unsigned GetReferenceOperator() const { return _referenceMode; } // likewise of option 1; 0: it lay there already
  unsigned char HasASolution() const { return _hasSolution; }
  unsigned char IsAnExtendedMode() const { return _isExtended; }
  void ResetResult(); // all but the positions and the support
  int ResetRemoteBody(long = 0);

  // The support stays until it is changed.
  VEXGeometry* GetSupport() const { return _supportGeometry; }
  void SetSupport(VEXGeometry*); // a line or a plane
  void SetSupport(VEXBody*, VEXFace*);
  void SetSupport(VEXBody*, VEXEdge*);
  void ResetSupport();

  // Parameter lines follow the motion of the mouse, unless their direction is frozen.
  void SetIsoparOrientation(int orientation) { _orientation = orientation; } // 1: u constant, 2: v constant
  void FreezeIsoparOrientation(int frozen) { _isOrientationFrozen = frozen != 0; }

private:
  struct Cells {
    VEXFace_var face;
    VEXEdge_var edge;
    VEXVertex_var vertex;
  };
  struct Hit {
    VEXSurParam param;
    bool isProjected = false; // the mouse misses the surface
  };

  int HasNoSolution();
  void EraseOTFBody();
  void EraseOTFPoint();
  void SetOTFBody(VEXBody*); // the former one goes
  void SetOTFPoint(VEXPoint*);
  void SetRemote(VEXBody*, unsigned mode, const VEXMathPoint& input, const VEXMathPoint& onElement);

  int HitFace(VEXBody*, VEXFace*, const VEXMathLine& mouse, const VEXMathPoint& picked, VEXSurParam&) const;
  bool HitSurface(VEXSurface*, const VEXMathLine& mouse, const VEXMathPoint& picked, Hit&) const;
  int SnapOnBorder(VEXBody*, VEXFace*, const VEXMathPoint& hit, const VEXMathPoint& picked);
  int SnapOnCorner(VEXBody*, VEXFace*, const VEXMathPoint& hit, const VEXMathPoint& picked);
  int SnapOnControlPoint(VEXBody*, VEXFace*, const VEXMathLine& mouse, const VEXMathPoint& picked);
  int SnapOnPatchBorder(VEXBody*, VEXFace*, const VEXSurParam&);
  VEXCurve* GetWorkingCurve(VEXEdge*) const;
  int ProjectOnEdge(VEXBody*, VEXEdge*, VEXCurve*, const VEXMathPoint& picked);
  int SnapOnControlPoint(VEXBody*, VEXEdge*, VEXCurve*, const VEXMathPoint& picked);
  int SnapOnArcEnd(VEXBody*, VEXEdge*, VEXCurve*, const VEXMathPoint& picked);
  int SnapOnEnd(VEXBody*, VEXEdge*, const VEXMathPoint& picked);

  int DecodeOnSupport(const unsigned* options);
  int ProjectOnGeometry(unsigned flags);
  void FindReference();
  int ProjectOnSupportFace();
  int ProjectOnSupportEdges(unsigned mode);

  struct Place { // where a parameter line starts
    VEXSurParam param;
    VEXMathPoint point;
    bool isOnSurface; // as against one of its edges
    bool isDirected;  // the edge has told the direction of the line
  };
  int ComputeWire(const unsigned* options);
  int ComputeIsoparameter();
  bool FindPlace(VEXFace*, VEXEdge*, VEXVertex*, Place&);
  void FollowMotion(const VEXMathPoint&);
  bool FindOrientation(VEXSurface*, const Place&);
  double GetTolerance() const { return _factory ? _factory->GetResolution() : 0.001; }

  VEXGeoFactory_var _factory;

  VEXGeometry_var _supportGeometry;
  VEXBody_var _supportBody;
  std::vector<VEXFace_var> _supportFaces;
  std::vector<VEXEdge_var> _supportEdges;
  std::vector<VEXVertex_var> _supportVertices;

  VEXMathPoint _inputPosition, _elementPosition, _supportPosition;
  VEXGeometry_var _remoteGeometry;
  VEXBody_var _remoteBody;
  Cells _remote, _reference;
  unsigned _remoteMode = 0, _referenceMode = 0;
  bool _hasSolution = false, _isExtended = false;
  VEXPoint_var _madePoint;
  VEXBody_var _madeBody;

  VEXMathVector _motion = VEXMathVector(1, 0, 0);
  VEXMathPoint _last, _current;
  int _orientation = 1;
  bool _isOrientationFrozen = false;
};
