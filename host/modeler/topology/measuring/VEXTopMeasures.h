#pragma once

#include "VEXTopOperator.h"

/// The smallest distance between two bodies, with the cells that carry its ends.
class VEXDistanceMinBodyBody : public VEXTopOperator {
public:
  VEXDistanceMinBodyBody(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second)
      : VEXTopOperator(factory, data), _bodies{first, second} {}
  void SetPointComputationMode(int) {} // the points are always known
  int Run() override;

  double GetDistance();
  /// New points that know their curve or surface.
  void GetPoints(VEXPoint*& onFirst, VEXPoint*& onSecond);
  void GetSupportCells(VEXCell*& ofFirst, VEXCell*& ofSecond); // the lowest that hold the points

private:
  struct Foot {
    VEXMathPoint point;
    VEXCell_var cell;
  };
  void Need() {
    if (_distance < 0)
      Run();
  }
  bool MeasurePoint(int body); // a body that is one point, by hand
  VEXPoint* PointOn(const Foot&) const;

  VEXBody_var _bodies[2];
  Foot _feet[2];
  double _distance = -1;
};

VEXDistanceMinBodyBody* VEXCreateDistanceMinTopo(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody*, VEXSkillValue = 0);
VEXDistanceMinBodyBody* CreateDistanceMinTopo(VEXGeoFactory*, VEXBody*, VEXBody*, VEXSkillValue = 0);

/// Positions along a wire body: 0 at its start, 1 at its end, by length.
struct VEXPGMStaticGlobalRatio {
  static int VEXMathPointFromGR(const VEXBody*, VEXTopData*, double ratio, VEXMathPoint&); // 1 done
  static int VEXGRFromMathPoint(const VEXBody*, VEXTopData*, const VEXMathPoint&,
                                double& ratio); // a point off the wire answers its foot
  /// The edge there, and the part of its length from its start vertex.
  static int VEXLocaleFromGR(const VEXBody*, double ratio, VEXEdge*& edge, double& local);
};

/// The length along a wire from one vertex to another, signed.
class VEXLengthFromBodyOnWire : public VEXTopOperator {
public:
  VEXLengthFromBodyOnWire(VEXGeoFactory*, VEXTopData*, VEXVertex* from, VEXVertex* to, VEXWire*, VEXSkillValue);
  int Run() override;
  double GetDistance() const { return _distance; }

private:
  VEXVertex_var _from, _to;
  VEXWire_var _wire;
  double _distance = 0;
};

/// The same between bodies that are points.
VEXLengthFromBodyOnWire* VEXCreateLengthFromBodyOnWire(VEXGeoFactory*, VEXTopData*, VEXBody* from, VEXBody* to,
                                                       VEXBody* wire);

/// The point at a length along a wire, ready at once.
class VEXBodyFromLengthOnWire : public VEXTopOperator {
public:
  VEXBodyFromLengthOnWire(VEXGeoFactory*, VEXTopData*, VEXWire*, VEXVertex* from, double length, int = 1,
                          VEXSkillValue = 0);
};

/// Mass properties of a body or an edge.
class VEXMassProperties3D : public VEXHDKVirtual {
public:
  explicit VEXMassProperties3D(const VEXGeometry*);
  VEXMathPoint GetCentreOfGravity() const { return _centre; }
  double GetLength() const { return _length; }
  double GetArea() const { return _area; }

private:
  VEXMathPoint _centre;
  double _length = 0, _area = 0;
};
VEXMassProperties3D* VEXDynCreateMassProperties3D(VEXTopData*, VEXGeometry*);
VEXMassProperties3D* VEXDynCreateMassProperties1DOnEdge(VEXTopData*, VEXEdge*);

/// Is a body, or its geometry, shared with another one?
class VEXIsolateAnalysis {
public:
  explicit VEXIsolateAnalysis(VEXBody* body) : _body(body) {}
  int IsIsolated() const;
  int IsIsolated(const VEXGeometry*) const;

private:
  VEXBody_var _body;
};

struct VEXCXTools {
  static VEXSurParam EstimateCenterParamOnFace(VEXFace*);
  static void EstimateCenterParamOnShell(VEXShell*, VEXFace*&, VEXSurParam&);
};
