#pragma once

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepLib.hxx>
#include <Geom2d_Circle.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>

/// A face on a surface with the parameters 0 to 1, with a round hole beside its middle.
inline TopoDS_Face HoledFace(const Handle(Geom_Surface) & surface) {
  const Handle(Geom2d_Circle) ring = new Geom2d_Circle(gp_Ax2d(gp_Pnt2d(0.6, 0.4), gp_Dir2d(1, 0)), 0.15);
  BRepBuilderAPI_MakeFace face(surface, 1e-7);
  face.Add(TopoDS::Wire(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(ring, surface)).Wire().Reversed()));
  BRepLib::BuildCurves3d(face);
  return face.Face();
}
