#pragma once

#include "VEXEdge.h"

/// Two ends of curves that meet. It only names what it is given.
class VEXKyPairOfVertices {
public:
  VEXKyPairOfVertices(VEXPoint* point1, VEXPoint* point2) : _sides{{point1}, {point2}} {}
  VEXKyPairOfVertices(const VEXKyPairOfVertices&) = default;
  VEXKyPairOfVertices& operator=(const VEXKyPairOfVertices&) = default;
  virtual ~VEXKyPairOfVertices() = default;

  VEXPoint* GetPoint1() const { return _sides[0].point; }
  VEXPoint* GetPoint2() const { return _sides[1].point; }
  void SetPoint1(VEXPoint* point) { _sides[0].point = point; }
  void SetPoint2(VEXPoint* point) { _sides[1].point = point; }
  VEXEdgeCurve* GetEdgeCurve1() const { return _sides[0].curve; }
  VEXEdgeCurve* GetEdgeCurve2() const { return _sides[1].curve; }
  void SetEdgeCurve1(VEXEdgeCurve* curve) { _sides[0].curve = curve; }
  void SetEdgeCurve2(VEXEdgeCurve* curve) { _sides[1].curve = curve; }

  // Vertex and edge tell the orientations, once the point of that side is known.
  void GetVertexAndEdge1(VEXVertex*& vertex, VEXEdge*& edge) const { vertex = _sides[0].vertex, edge = _sides[0].edge; }
  void GetVertexAndEdge2(VEXVertex*& vertex, VEXEdge*& edge) const { vertex = _sides[1].vertex, edge = _sides[1].edge; }
  void SetVertexAndEdge1(VEXVertex* vertex, VEXEdge* edge) { _sides[0].SetVertexAndEdge(vertex, edge, 1); }
  void SetVertexAndEdge2(VEXVertex* vertex, VEXEdge* edge) { _sides[1].SetVertexAndEdge(vertex, edge, -1); }

  /// Orientations, 1 or -1, for the curve of the point and for the edge curve. Times their derivatives, the first side
  /// leads to where they meet and the second away from it.
  void GetOrientationPt1(short& orientation) const { orientation = _sides[0].onCurve; }
  void GetOrientationPt2(short& orientation) const { orientation = _sides[1].onCurve; }
  void GetOrientationMat1(short& orientation) const { orientation = _sides[0].material; }
  void GetOrientationMat2(short& orientation) const { orientation = _sides[1].material; }

  /// The same points, in whatever order.
  int IsEqualTo(const VEXKyPairOfVertices*) const;

private:
  struct Side {
    VEXPoint* point;
    VEXEdgeCurve* curve = nullptr;
    VEXVertex* vertex = nullptr;
    VEXEdge* edge = nullptr;
    short onCurve = 1, material = 1;

    void SetVertexAndEdge(VEXVertex*, VEXEdge*, short sideThatTurns);
  };
  Side _sides[2];
};
using VEXListPtrVEXKyPairOfVertices = VEXListPtr<VEXKyPairOfVertices>;
