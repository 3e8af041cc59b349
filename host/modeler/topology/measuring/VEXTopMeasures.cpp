/*
 * Tells whether a body shares domains, cells or geometry with others, and picks points within
 * faces and shells to stand for their centres. The check of a body goes from its domains to the
 * domains of its cells, and for a wire on to the surfaces under its curves, where it calls the
 * check of a single geometry. The centre of a shell is chosen among the centres of its faces.
 */
#include "VEXTopMeasures.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <IntTools_Context.hxx>
#include <TopoDS.hxx>

#include <algorithm>
#include <set>

#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"

// Sharing

namespace {

/// Whether a wire lies where surfaces of others meet: it can't follow all of them.
bool LiesBetweenOthers(const VEXIsolateAnalysis& analysis, const VEXBody* body, const VEXListPtrVEXCell& cells) {
  if (body->GetDimension() != 1)
    return false;
  for (const VEXCell* cell : cells) {
    const auto* several = dynamic_cast<const VEXEdgeCurve*>(cell->GetGeometry());
    std::set<const VEXSurface*> surfaces;
    for (const VEXCurve* curve = several ? several->GetNext() : nullptr; curve; curve = several->GetNext(curve))
      if (const auto* on = dynamic_cast<const VEXPCurve*>(curve))
        surfaces.insert(on->GetSurface());
    // One surface alone is no obstacle. From two on, a single surface that cells outside the body
    // also use is enough.
    if (surfaces.size() > 1 && std::any_of(surfaces.begin(), surfaces.end(),
                                           [&](const VEXSurface* surface) { return !analysis.IsIsolated(surface); }))
      return true;
  }
  return false;
}

} // namespace

int VEXIsolateAnalysis::IsIsolated() const {
  for (int i = 1; i <= _body->GetNumberOfDomains(); ++i)
    if (_body->GetDomain(i)->GetBodies().size() > 1)
      return 0;
  VEXListPtrVEXCell cells;
  _body->GetAllCells(cells);
  // A cell is shared when one of its domains has a container but lies outside the body. Domains
  // without a container don't count.
  for (const VEXCell* cell : cells)
    for (const VEXDomain* domain : cell->GetDomains())
      if (domain->GetContainer() && !domain->IsIn(_body))
        return 0;
  return LiesBetweenOthers(*this, _body, cells) ? 0 : 1;
}

int VEXIsolateAnalysis::IsIsolated(const VEXGeometry* geometry) const {
  // Null, or geometry without a home, answers 0, as there are no members to search for users.
  if (!geometry || !geometry->GetHome())
    return 0;
  VEXListPtrVEXCell mine;
  _body->GetAllCells(mine);
  // Whatever in the part stands on this geometry must belong to the body.
  for (const VEXGeometry* member : geometry->GetHome()->GetMembers()) {
    const auto* cell = dynamic_cast<const VEXCell*>(member);
    if (!cell || mine.Locate(const_cast<VEXCell*>(cell)))
      continue;
    const VEXGeometry* stands = cell->GetGeometry();
    bool uses = stands == geometry;
    // An edge curve can hold several curves, so the geometry may be one of them or the surface
    // under one of them.
    if (const auto* several = dynamic_cast<const VEXEdgeCurve*>(stands))
      for (const VEXCurve* curve = several->GetNext(); curve && !uses; curve = several->GetNext(curve)) {
        const auto* on = dynamic_cast<const VEXPCurve*>(curve);
        uses = curve == geometry || (on && on->GetSurface() == geometry);
      }
    if (uses)
      return 0;
  }
  return 1;
}

// Centres

VEXSurParam VEXCXTools::EstimateCenterParamOnFace(VEXFace* face) {
  VEXSurLimits limits;
  face->GetLimits(limits);
  VEXSurParam middle;
  middle.SetParam(0.5, 0.5, limits);
  // The middle of the limits can fall into a hole or beyond a concave border. Only a strictly
  // negative position takes it, and the kernel looks for another point otherwise.
  if (VEXPositionOnFace(face, middle.GetU(), middle.GetV()) < 0)
    return face->GetSurface()->CreateParam(middle.GetU(), middle.GetV());
  return VEXGuard([&] {
    gp_Pnt inside;
    gp_Pnt2d uv;
    const Handle(IntTools_Context) context = new IntTools_Context;
    if (BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(VEXShape(face)), inside, uv, context) != 0)
      throw VEXError("No point was found inside this face");
    return face->GetSurface()->CreateParam(uv.X(), uv.Y());
  });
}

void VEXCXTools::EstimateCenterParamOnShell(VEXShell* shell, VEXFace*& face, VEXSurParam& param) {
  VEXMathBox box;
  shell->GetBoundingBox(box);
  const VEXMathPoint centre = box.GetLow() + (box.GetHigh() - box.GetLow()) / 2;
  // A negative value means that no face was taken yet. On equal distances the earlier face stays:
  // of 5, 3 and 3 the second wins. A shell without cells leaves both results as they were.
  double least = -1;
  for (int i = 1; i <= shell->GetNumberOfCells(); ++i) {
    auto* candidate = static_cast<VEXFace*>(shell->GetCell(i));
    const VEXSurParam at = EstimateCenterParamOnFace(candidate);
    const double distance = candidate->GetSurface()->EvalPoint(at).DistanceTo(centre);
    if (least >= 0 && distance >= least)
      continue;
    least = distance;
    face = candidate;
    param = at;
  }
}
