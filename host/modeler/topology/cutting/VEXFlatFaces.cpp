/*
 * Collects the planes of a body's finite flat faces and finds the one that a given plane nearly
 * coincides with. The constructor gathers the planes and the eight corners of the body's box; Find
 * measures the gap between two planes at these corners. Without flat faces both lists stay empty
 * and Find returns nothing.
 */
#include "VEXFlatFaces.h"

#include <Geom_BSplineSurface.hxx>
#include <Precision.hxx>
#include <gp_Pln.hxx>

#include <algorithm>
#include <cmath>

#include "VEXKernelBridge.h"

namespace {

/// Splines may be flat too.
std::optional<VEXMathPlane> FindPlane(const VEXSurface* surface) {
  if (const auto* plane = dynamic_cast<const VEXPlane*>(surface))
    return plane->GetMathPlane();
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(surface));
  if (spline.IsNull())
    return {};
  const gp_Pnt corner = spline->Pole(1, 1);
  const gp_Vec normal =
      gp_Vec(corner, spline->Pole(spline->NbUPoles(), 1)).Crossed(gp_Vec(corner, spline->Pole(1, spline->NbVPoles())));
  // Poles in one line, or a side shrunk to a point, give no normal to test with.
  if (normal.Magnitude() <= gp::Resolution())
    return {};
  const gp_Pln plane(corner, gp_Dir(normal));
  // A spline surface stays within the hull of its poles, so it is flat when they all lie in the
  // plane.
  for (int i = 1; i <= spline->NbUPoles(); ++i)
    for (int j = 1; j <= spline->NbVPoles(); ++j)
      if (plane.Distance(spline->Pole(i, j)) > Precision::Confusion())
        return {};
  return VEXMathPlane(VEXFromKernel(corner), VEXFromKernel(plane.Axis().Direction()));
}

} // namespace

VEXFlatFaces::VEXFlatFaces(const VEXBody* body) {
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  for (const VEXCell* face : faces)
    if (const auto plane = FindPlane(static_cast<const VEXFace*>(face)->GetSurface()); plane && !face->IsInfinite())
      _planes.push_back(*plane);
  if (_planes.empty())
    return;
  VEXMathBox box;
  body->GetBoundingBox(box);
  const VEXMathPoint ends[] = {box.GetLow(), box.GetHigh()};
  for (const VEXMathPoint& x : ends)
    for (const VEXMathPoint& y : ends)
      for (const VEXMathPoint& z : ends)
        _corners.emplace_back(x.x, y.y, z.z);
}

std::optional<VEXFlatFaces::Nearest> VEXFlatFaces::Find(const VEXMathPlane& wanted, double near) const {
  std::optional<Nearest> nearest;
  const VEXMathVector up = wanted.GetNormal();
  for (const VEXMathPlane& plane : _planes) {
    VEXMathVector normal = plane.GetNormal();
    // Both normals must point to the same side. Otherwise the heights of a corner would add up
    // instead of cancelling.
    if (normal * up < 0)
      normal = -normal;
    double most = 0;
    // The difference of the two heights is linear in space, so it is greatest at a corner of the
    // box. For planes at z = 0 and z = 0.001 it is 0.001 at each corner.
    for (const VEXMathPoint& corner : _corners)
      most = std::max(most, std::abs((corner - wanted.GetOrigin()) * up - (corner - plane.GetOrigin()) * normal));
    if (most <= (nearest ? nearest->distance : near))
      nearest = {plane, most};
  }
  return nearest;
}
