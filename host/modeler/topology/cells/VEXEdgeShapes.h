#pragma once

#include <BRepTools_History.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Vertex.hxx>

#include <vector>

#include "VEXBody.h"

// Edges of the kernel on our curves.

/// Vertices for new edges: ends that touch share one.
class VEXCorners {
public:
  explicit VEXCorners(double tolerance) : _tolerance(tolerance) {}
  void Add(const VEXVertex*); // of a body that is there already
  /// An end that is joined to a corner: if it lies farther off than the tolerance, it has that vertex all the same.
  void Add(const VEXMathPoint& end, const VEXMathPoint& corner);
  TopoDS_Vertex At(const VEXMathPoint&);

private:
  double _tolerance;
  std::vector<std::pair<VEXMathPoint, TopoDS_Vertex>> _vertices; // with the places where they are met
};

/// On a curve between two parameters.
TopoDS_Edge VEXMakeEdgeShape(const VEXCurve*, double low, double high, VEXCorners&);

/// An edge on several curves that are one keeps them all.
void VEXKeepMembers(VEXGeoFactory*, const VEXCurve*, const TopoDS_Edge&);

/// Edges whose ends touch share a vertex. They are added in their order.
void VEXJoinEnds(const std::vector<TopoDS_Shape>& edges, double tolerance, TopoDS_Compound& all,
                 const Handle(BRepTools_History) &);
