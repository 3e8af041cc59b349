/*
 * Asks the kernel, face by face, whether two wires of the face cross each other and then whether
 * one of them crosses itself. Both loops stop at the first crossing.
 */
#include "VEXFaceBoundaryIntersectionChecker.h"

#include <BRepCheck_Face.hxx>
#include <BRepCheck_Wire.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "VEXKernelBridge.h"
#include "VEXKernelGuard.h"

int VEXFaceBoundaryIntersectionChecker::Run() {
  // Cleared first, because the loops go on only while it is 0 and Run may be called again.
  _crosses = 0;
  VEXGuard([&] {
    for (TopExp_Explorer faces(VEXShape(_body), TopAbs_FACE); faces.More() && !_crosses; faces.Next()) {
      const TopoDS_Face face = TopoDS::Face(faces.Current().Oriented(TopAbs_FORWARD));
      _crosses = Handle(BRepCheck_Face)(new BRepCheck_Face(face))->IntersectWires() == BRepCheck_IntersectingWires;
      for (TopExp_Explorer wires(face, TopAbs_WIRE); wires.More() && !_crosses; wires.Next()) {
        TopoDS_Edge first, second;
        const Handle(BRepCheck_Wire) wire = new BRepCheck_Wire(TopoDS::Wire(wires.Current()));
        _crosses = wire->SelfIntersect(face, first, second) == BRepCheck_SelfIntersectingWire;
      }
    }
  });
  // The return value says nothing about crossings; GetLogicalResult does.
  return 0;
}

VEXFaceBoundaryIntersectionChecker* VEXCreateFaceBoundaryIntersectionChecker(VEXBody* body) {
  return new VEXFaceBoundaryIntersectionChecker(body);
}
