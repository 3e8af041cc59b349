/*
 * Keeps a face as a surface with a sense and a list of loops, and answers questions about its
 * limits, normals, neighbours and box. Without loops the face is its whole surface, and the
 * surface answers for limits, centre and box; with loops the kernel's shape of the face is asked.
 * Surface and loops count their uses only while the face is in a container, so the methods that
 * exchange them must keep that count in step with entering and leaving.
 */
#include "VEXBody.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <IntTools_Context.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXKernelBox.h"
#include "VEXKernelBridge.h"
#include "VEXSurfaceExtremes.h"

namespace {

/// Of a plane face the kernel takes the borders as they run in space, which may be beside it.
Bnd_Box BoxOf(const TopoDS_Face& face) {
  // A plane face is boxed by its edges alone, taken on the face and without tolerance. Other faces
  // try their surface's extremes first and leave the rest to the kernel, which is told not to use
  // a triangulation.
  Bnd_Box box;
  const bool isPlane = GeomAdaptor_Surface(BRep_Tool::Surface(face)).GetType() == GeomAbs_Plane;
  for (TopExp_Explorer edge(face, TopAbs_EDGE); isPlane && edge.More(); edge.Next())
    BndLib_Add3dCurve::Add(BRepAdaptor_Curve(TopoDS::Edge(edge.Current()), face), 0, box);
  if (!isPlane && !VEXAddExtremes(BRepAdaptor_Surface(face), box))
    BRepBndLib::Add(face, box, false);
  return box;
}

} // namespace

VEXFace::VEXFace(VEXSurface* surface, short sense) : _surface(surface), _sense(sense) {}

VEXFace::~VEXFace() {
  // Loops can outlive the face through other references and must not point back to it.
  for (VEXLoop* loop : _loops)
    loop->SetOwner(nullptr);
}

VEXSurface* VEXFace::GetSurface(short* sense) const {
  if (sense)
    *sense = _sense;
  return _surface;
}

void VEXFace::SetSurface(VEXSurface* surface, short sense) {
  // Holds the former surface until its use is taken back.
  const VEXSurface_var old = _surface;
  _surface = surface;
  _sense = sense;
  if (GetContainer()) {
    // The new use comes before the old one goes, so setting the same surface again never drops its
    // count to zero in between.
    surface->AddUse();
    old->RemoveUse();
  }
  Change();
}

void VEXFace::GetLimits(VEXSurLimits& limits) const {
  if (_loops.empty())
    return _surface->GetLimits(limits);
  double uLow, uHigh, vLow, vHigh;
  VEXGuard([&] { BRepTools::UVBounds(TopoDS::Face(VEXShape(this)), uLow, uHigh, vLow, vHigh); });
  VEXSurLimits whole; // rounding errors of the box end at the surface
  _surface->GetLimits(whole);
  double u0, v0, u1, v1;
  whole.GetExtremities(u0, v0, u1, v1);
  // A bound within 1e-7 of the surface's range is set exactly to the surface's own: for u from 0
  // to 2, a box that begins at -1e-8 begins at 0.
  const auto snap = [](double t, double to, double range) { return std::abs(t - to) <= 1e-7 * range ? to : t; };
  uLow = snap(uLow, u0, u1 - u0), uHigh = snap(uHigh, u1, u1 - u0);
  vLow = snap(vLow, v0, v1 - v0), vHigh = snap(vHigh, v1, v1 - v0);
  limits = VEXSurLimits(_surface->CreateParam(uLow, vLow), _surface->CreateParam(uHigh, vHigh));
}

VEXLoop* VEXFace::GetDomain(int i) const {
  // Loops are counted from 1; other numbers give null.
  return i >= 1 && i <= GetNumberOfDomains() ? static_cast<VEXLoop*>(_loops[static_cast<std::size_t>(i - 1)]) : nullptr;
}

void VEXFace::AddDomain(VEXDomain* domain, int) {
  auto* loop = dynamic_cast<VEXLoop*>(domain);
  // Domains other than loops, and loops that are listed already, are ignored and do not count as a
  // change.
  if (!loop || std::any_of(_loops.begin(), _loops.end(), [loop](VEXLoop* other) { return other == loop; }))
    return;
  loop->SetOwner(this);
  _loops.emplace_back(loop);
  if (GetContainer())
    loop->AddUse();
  Change();
}

void VEXFace::RemoveDomain(VEXDomain* domain, int) {
  // The list may hold the last reference, and the loop is still needed after it is erased there.
  const VEXVar<VEXDomain> kept(domain);
  if (!std::erase_if(_loops, [domain](VEXLoop* other) { return other == domain; }))
    return;
  domain->SetOwner(nullptr);
  if (GetContainer())
    domain->RemoveUse();
  Change();
}

// Goes round the loop that has the edge, by 1 or -1. Adding n keeps the remainder from going
// negative: from the first of 4 edges, -1 leads to (0 - 1 + 4) % 4 + 1 = 4. An edge that is passed
// twice is taken at its first place.
VEXEdge* VEXFace::Step(const VEXEdge* edge, int by) const {
  for (const VEXLoop* loop : _loops) {
    const int n = loop->GetNumberOfCells();
    for (int i = 1; i <= n; ++i)
      if (loop->GetCell(i) == edge)
        return static_cast<VEXEdge*>(loop->GetCell((i - 1 + by + n) % n + 1));
  }
  return nullptr;
}

VEXEdge* VEXFace::GetNextEdge(const VEXEdge* edge) const { return Step(edge, 1); }
VEXEdge* VEXFace::GetPreviousEdge(const VEXEdge* edge) const { return Step(edge, -1); }

// Takes the first user of the edge in this body other than the face itself, so where more than two
// faces meet the rest are not seen. Null at an open border.
VEXFace* VEXFace::GetNeighbour(const VEXEdge* edge, const VEXBody* body) const {
  if (!edge)
    return nullptr;
  VEXListPtrVEXCell faces;
  edge->GetUsers(body, faces);
  for (VEXCell* face : faces)
    if (face != this)
      return dynamic_cast<VEXFace*>(face);
  return nullptr;
}

int VEXFace::EvalNormal(const VEXSurParam& param, VEXMathDirection& normal) const {
  if (!_surface->EvalNormal(param, normal))
    return 0;
  // The surface knows nothing of the face's sense, so a negative one turns the normal here.
  if (_sense < 0)
    normal = -normal;
  return 1;
}

// Both normals are taken at the same parameter of the edge, through its curve on each face. If
// such a curve or a normal is absent, it throws. Flat neighbours with equal normals on opposite
// sides of the edge give 0.
double VEXFace::GetAngle(const VEXFace* other, const VEXEdge* edge, const VEXCrvParam& param) const {
  const auto normalAt = [&](const VEXFace* face) {
    const VEXPCurve* on = edge->GetPCurve(face);
    VEXSurParam uv;
    VEXMathDirection normal;
    if (!on || (on->EvalParam(param, uv), !face->EvalNormal(uv, normal)))
      throw VEXError("These faces have no angle here");
    return normal;
  };
  // Neighbours run along their common edge in opposite directions; else one of them is turned over.
  const VEXMathDirection mine = normalAt(this), its = normalAt(other);
  return mine.GetAngleTo(edge->GetSide(this) == edge->GetSide(other) ? -its : its);
}

void VEXFace::GetCentre(VEXMathPoint& point) const {
  if (_loops.empty()) {
    VEXSurLimits limits;
    _surface->GetLimits(limits);
    VEXSurParam middle;
    middle.SetParam(0.5, 0.5, limits);
    point = _surface->EvalPoint(middle);
    return;
  }
  // The middle of the limits could lie in a hole or outside the border, so the kernel looks for
  // some point inside. It need not be the centre of area.
  VEXGuard([&] {
    gp_Pnt inside;
    gp_Pnt2d uv;
    const Handle(IntTools_Context) context = new IntTools_Context;
    if (BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(VEXShape(this)), inside, uv, context) != 0)
      throw VEXError("No point was found inside this face");
    point = VEXFromKernel(inside);
  });
}

void VEXFace::GetBoundingBox(VEXMathBox& box) const {
  if (_loops.empty())
    return _surface->GetBoundingBox(box);
  box = Derive<VEXMathBox>([this] {
    return VEXGuard([this] {
      return std::make_shared<const VEXMathBox>(
          VEXFromKernel(BoxOf(TopoDS::Face(VEXShape(this))), VEXOffsetOf(VEXKernelSurface(_surface))));
    });
  });
}

// The newest change of the face, its surface and its loops counts, so a change in a loop is seen
// here although the face itself was not touched.
std::uint64_t VEXFace::GetChangeCount() const {
  std::uint64_t count = std::max(VEXGeometry::GetChangeCount(), _surface->GetChangeCount());
  for (const VEXLoop* loop : _loops)
    count = std::max(count, loop->GetChangeCount());
  return count;
}

// Lists each edge once, with the first loop that has it, even if the face passes it twice as at a
// seam.
std::vector<VEXCellIterator::Entry> VEXFace::GetBorders() const {
  std::vector<VEXCellIterator::Entry> borders;
  for (VEXLoop* loop : _loops)
    for (int i = 1; i <= loop->GetNumberOfCells(); ++i) {
      VEXCell* edge = loop->GetCell(i);
      if (std::none_of(borders.begin(), borders.end(), [edge](const auto& entry) { return entry.cell == edge; }))
        borders.push_back({edge, loop});
    }
  return borders;
}

// Uses are taken here and given back in Leave for the same objects; a use on one side alone would
// leave the count wrong.
void VEXFace::Enter() {
  _surface->AddUse();
  for (VEXLoop* loop : _loops)
    loop->AddUse();
}

void VEXFace::Leave(int mode, VEXHDKJournalList* journal) {
  _surface->RemoveUse(mode, journal);
  for (VEXLoop* loop : _loops)
    loop->RemoveUse(mode, journal);
}
