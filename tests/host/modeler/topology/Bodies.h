/*
 * Builds solids with the kernel and can write one to a temporary file for as long as an object
 * lives. Nothing here depends on the classes under test, so the shapes serve as independent input.
 */
#pragma once

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRepTools.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <filesystem>
#include <string>
#include <unistd.h>

/// Shapes for tests, made by the kernel.
namespace bodies {

/// A plate with holes and studs, its upper edges rounded: some hundred faces.
inline TopoDS_Shape Plate(int rows, int columns) {
  TopoDS_Shape plate = BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 20.0 * rows, 20.0 * columns, 5).Shape();
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j) {
      // Where i + j is odd the cylinder runs from -1 to 9, right through the plate, and makes a
      // hole. Where it is even it runs from 4 to 10: it sinks 1 into the plate, so that the two
      // fuse, and stands out 5.
      const gp_Ax2 at(gp_Pnt(20 * i + 10, 20 * j + 10, (i + j) % 2 ? -1 : 4), gp::DZ());
      if ((i + j) % 2)
        plate = BRepAlgoAPI_Cut(plate, BRepPrimAPI_MakeCylinder(at, 4, 10).Shape()).Shape();
      else
        plate = BRepAlgoAPI_Fuse(plate, BRepPrimAPI_MakeCylinder(at, 4, 6).Shape()).Shape();
    }
  BRepFilletAPI_MakeFillet fillet(plate);
  for (TopExp_Explorer edge(plate, TopAbs_EDGE); edge.More(); edge.Next()) {
    TopoDS_Vertex a, b;
    TopExp::Vertices(TopoDS::Edge(edge.Current()), a, b);
    // One vertex at both ends marks a full circle, and a height above 9 leaves only the stud tops
    // at 10, not the hole rims at 5.
    if (a.IsSame(b) && BRep_Tool::Pnt(a).Z() > 9)
      fillet.Add(0.5, TopoDS::Edge(edge.Current()));
  }
  return fillet.Shape();
}

/// A file in the kernel's text format, gone with the object.
struct File {
  // The process id keeps test programs that run side by side apart. Within one process the name is
  // the same each time, so only one object may live at once.
  std::string name = (std::filesystem::temp_directory_path() / ("body-" + std::to_string(getpid()) + ".brep")).string();
  explicit File(const TopoDS_Shape& shape) { BRepTools::Write(shape, name.c_str()); }
  ~File() { std::filesystem::remove(name); }
};

} // namespace bodies
