#pragma once

#include <BRepTools_History.hxx>
#include <Geom_Plane.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>

#include <vector>

#include "VEXBody.h"

/// Surfaces, mostly planes, that stand in for others while bodies are cut.
class VEXStandInPlanes {
public:
  /// The plane of a flat surface, or of a sheet between four corners; null for any other surface.
  static Handle(Geom_Plane) Find(const Handle(Geom_Surface) &);

  /// The smooth parts of faces with creases: the kernel finds sections only where a surface is smooth.
  TopoDS_Shape PartAtCreases(const TopoDS_Shape&, BRepTools_History&);
  /// For flat sheets: with splines the kernel takes many times as long, and misses stretches now and then.
  TopoDS_Shape ReplaceSheets(const TopoDS_Shape&, BRepTools_History&);
  /// For planes that hardly miss a flat face of the body that they cut: they are laid on it. Those through its corners
  /// are moved aside by less than anybody sees.
  TopoDS_Shape LayOnFaces(const TopoDS_Shape& planes, const VEXBody* ofPlanes, const VEXBody* cut, double near,
                          BRepTools_History&);
  /// What was cut out lies on the replaced surfaces again.
  void Return(const TopoDS_Edge&) const;
  void Return(const TopoDS_Face&) const;

private:
  struct StandIn {
    Handle(Geom_Surface) surface, replaced;
    double distance = 0; // between the two
    bool isPart = false; // of what it replaces, with the same parameters
  };
  std::vector<StandIn> _planes;
};
