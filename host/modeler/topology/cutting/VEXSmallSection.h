#pragma once

#include <BRepTools_History.hxx>
#include <TopoDS_Shape.hxx>

/// In large bodies, and in those far from the origin, the kernel loses stretches of sections. So this brings both
/// bodies to the origin and makes them small, and the section goes back to its place, onto the surfaces of the bodies.
class VEXSmallSection {
public:
  /// Ends of a section inside the bodies, where it should go on.
  static int CountGaps(const TopoDS_Shape& section, const TopoDS_Shape& first, const TopoDS_Shape& second, double near);

  /// The size is the diagonal of the second body then: the smaller, the looser its edges may be joined.
  VEXSmallSection(const TopoDS_Shape& first, const TopoDS_Shape& second, double size);
  const TopoDS_Shape& GetShape() const { return _shape; }
  const Handle(BRepTools_History) & GetHistory() const { return _history; }

private:
  TopoDS_Shape _shape;
  Handle(BRepTools_History) _history = new BRepTools_History;
};
