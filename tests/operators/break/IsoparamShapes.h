#pragma once

#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <gp_Pln.hxx>

#include <functional>

#include "services/Model.h"

/// Bodies for lines of constant parameter.
class IsoparamShapes : public Model {
protected:
  static TopoDS_Shape Square(double x, double y, double size = 100) {
    return BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), x, x + size, y, y + size).Face();
  }
  static TopoDS_Shape Column(double x, double y, double radius) {
    return BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(x, y, -5), gp::DZ()), radius, 10).Shape();
  }
  /// From 80 to 160 along x, with a hole from 105 to 135.
  static TopoDS_Shape PunchedSquare() { return BRepAlgoAPI_Cut(Square(80, 0, 80), Column(120, 30, 15)).Shape(); }
  VEXBody* Sewn(const std::vector<TopoDS_Shape>& faces) {
    BRepBuilderAPI_Sewing sewing(1e-3);
    for (const TopoDS_Shape& face : faces)
      sewing.Add(face);
    sewing.Perform();
    return BodyOf(sewing.SewedShape());
  }
  /// A spline face over a part of the ground plan, as high as a function says; its u may run along y.
  TopoDS_Shape Patch(double x, double y, double size, const std::function<double(double, double)>& height,
                     bool isSwapped = false) {
    constexpr int n = 13;
    VEXMathGridOfPoints grid(n, n);
    for (int i = 0; i < n; ++i)
      for (int j = 0; j < n; ++j) {
        const double px = x + size * (isSwapped ? j : i) / (n - 1), py = y + size * (isSwapped ? i : j) / (n - 1);
        grid(i, j) = {px, py, height(px, py)};
      }
    const VEXNurbsSurface* surface =
        factory.CreateNurbsSurface(VEXKnotVector(n - 1), VEXKnotVector(n - 1), 0, grid, nullptr);
    return BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Face();
  }
};
