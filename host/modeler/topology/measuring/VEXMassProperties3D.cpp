#include <BRepAdaptor_Surface.hxx>
#include <BRepGProp.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXBasisSurface.h"
#include "VEXExactSpline.h"
#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"
#include "VEXSplineApproximation.h"
#include "VEXTopMeasures.h"

namespace {

VEXListPtrVEXCell CellsOf(const VEXGeometry* object, int dimension) {
  VEXListPtrVEXCell cells;
  if (const auto* body = dynamic_cast<const VEXBody*>(object))
    body->GetAllCells(cells, dimension);
  else
    cells.Append(static_cast<VEXCell*>(const_cast<VEXGeometry*>(object)));
  return cells;
}

/// The kernel integrates between the knots of a spline, and looks at few places in each arc: where there are few arcs
/// it gets more knots.
std::vector<double> FindMoreKnots(const TColStd_Array1OfReal& knots) {
  constexpr int enough = 8, parts = 4;
  std::vector<double> more;
  for (int i = knots.Lower(); knots.Length() <= enough && i < knots.Upper(); ++i)
    for (int k = 1; k < parts; ++k)
      more.push_back(knots(i) + (knots(i + 1) - knots(i)) * k / parts);
  return more;
}

/// On the part of a surface that a face takes up.
Handle(Geom_BSplineSurface) MakeSpline(const Handle(Geom_Surface) & surface, const TopoDS_Face& face) {
  double u[2], v[2];
  BRepTools::UVBounds(face, u[0], u[1], v[0], v[1]);
  const Handle(Geom_BSplineSurface) exact = VEXExactSpline(surface, u, v);
  if (!exact.IsNull() && VEXKeepsParameters(surface, exact, u, v, 1e-7))
    return exact;
  constexpr int mostArcs = 100;
  return VEXFitSurface(new GeomAdaptor_Surface(surface, u[0], u[1], v[0], v[1]), 5, 5, 1e-5, mostArcs, mostArcs)
      .surface;
}

/// The same face on a spline of enough arcs, where the kernel would miss how the surface is bent. One that is extruded
/// or offset has no knots of its own.
TopoDS_Face OnSpline(const TopoDS_Face& face) {
  const GeomAbs_SurfaceType type = BRepAdaptor_Surface(face, false).GetType();
  if (type != GeomAbs_BSplineSurface && type != GeomAbs_BezierSurface && type != GeomAbs_SurfaceOfExtrusion &&
      type != GeomAbs_OffsetSurface)
    return face;
  TopLoc_Location at;
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face, at);
  const auto own = Handle(Geom_BSplineSurface)::DownCast(VEXBasisOf(surface));
  const Handle(Geom_BSplineSurface) whole = own.IsNull() ? MakeSpline(surface, face) : own;
  const std::vector<double> moreU = FindMoreKnots(whole->UKnots()), moreV = FindMoreKnots(whole->VKnots());
  if (whole == own && moreU.empty() && moreV.empty())
    return face;
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(whole->Copy());
  for (const double u : moreU)
    spline->InsertUKnot(u, 1, 0);
  for (const double v : moreV)
    spline->InsertVKnot(v, 1, 0);
  VEXShapeCopier copier(VEXShapeCopier::Geometry::Keep);
  copier.Replace(surface, spline);
  return TopoDS::Face(copier.Copy(face));
}

GProp_GProps PropertiesOfFaces(const TopoDS_Shape& shape) {
  GProp_GProps all;
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
    GProp_GProps one;
    BRepGProp::SurfaceProperties(OnSpline(TopoDS::Face(face.Current())), one, 1e-8); // it keeps less than it promises
    all.Add(one);
  }
  return all;
}

GProp_GProps PropertiesOfSolids(const TopoDS_Shape& shape) { // sheets beside them enclose nothing
  GProp_GProps all;
  for (TopExp_Explorer solid(shape, TopAbs_SOLID); solid.More(); solid.Next()) {
    GProp_GProps one;
    BRepGProp::VolumeProperties(solid.Current(), one, 1e-5); // without, splines are off by a hundredth
    all.Add(one);
  }
  return all;
}

} // namespace

VEXMassProperties3D::VEXMassProperties3D(const VEXGeometry* object) {
  VEXGuard([&] {
    const auto* body = dynamic_cast<const VEXBody*>(object);
    const auto* cell = dynamic_cast<const VEXCell*>(object);
    if (!body && !cell)
      throw VEXError("Only bodies and cells have mass properties");
    const TopoDS_Shape shape = body ? VEXShape(body) : VEXShape(cell);
    const int dimension = body ? body->GetDimension() : cell->GetDimension();
    GProp_GProps lines, faces, volume;
    BRepGProp::LinearProperties(shape, lines);
    if (dimension >= 2)
      faces = PropertiesOfFaces(shape);
    if (dimension == 3)
      volume = PropertiesOfSolids(shape);
    _length = lines.Mass();
    if (dimension == 1) { // by its own count the kernel is off on bent curves
      _length = 0;
      for (const VEXCell* edge : CellsOf(object, 1))
        _length += static_cast<const VEXEdge*>(edge)->GetLength();
    }
    _area = faces.Mass();
    if (dimension == 0) {
      const VEXListPtrVEXCell points = CellsOf(object, 0);
      VEXMathVector sum;
      for (const VEXCell* point : points)
        sum += static_cast<const VEXVertex*>(point)->GetMathPoint() - VEXMathPoint();
      _centre = VEXMathPoint() + sum / std::max(1, points.Size());
    } else {
      _centre = VEXFromKernel((dimension == 3 ? volume : dimension == 2 ? faces : lines).CentreOfMass());
    }
  });
}

VEXMassProperties3D* VEXDynCreateMassProperties3D(VEXTopData*, VEXGeometry* object) {
  return new VEXMassProperties3D(object);
}
VEXMassProperties3D* VEXDynCreateMassProperties1DOnEdge(VEXTopData*, VEXEdge* edge) {
  return new VEXMassProperties3D(edge);
}
