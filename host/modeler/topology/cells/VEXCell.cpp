/*
 * Answers how cells are connected and where they lie, for cells in general and for vertices and
 * volumes in particular. Going up, a cell knows the domains that list it, a domain its owner, and
 * a vertex its edges; GetUserCells and BelongsTo climb these links, while GetBorders goes down. A
 * vertex takes its place from its own point or, without one, from the curves of its edges. Change
 * counts are gathered from the parts on demand, and Enter and Leave hand uses on to them.
 */
#include "VEXBody.h"

#include <BRepGProp.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXKernelBridge.h"
#include "VEXPointOutside.h"

VEXCell* VEXCellIterator::Next(VEXLoop** loop) {
  // At the end the caller's loop pointer is left as it was.
  if (_next >= _cells.size())
    return nullptr;
  if (loop)
    *loop = _cells[_next].loop;
  return _cells[_next++].cell;
}

void VEXCellIterator::Reset(VEXCell* after) {
  _next = 0;
  // The index moves on before the comparison is judged, so it stops just behind the cell. With a,
  // b, c and after = b it ends at 2, and Next gives c. A cell that is not there leaves it at the
  // end.
  while (after && _next < _cells.size() && _cells[_next++].cell != after)
    ;
}

VEXCellIterator* VEXCell::CreateBoundaryIterator() const { return new VEXCellIterator(GetBorders()); }

std::vector<VEXCell*> VEXCell::GetUserCells() const {
  std::vector<VEXCell*> users;
  const auto add = [&users](VEXCell* user) {
    if (user && !std::count(users.begin(), users.end(), user))
      users.push_back(user);
  };
  // A domain that bounds nothing, such as a free wire, has no owner; the null is skipped.
  for (const VEXDomain* domain : _domains)
    add(domain->GetOwner());
  // Edges hold their vertices directly and not through a domain, so they have to be added
  // separately.
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(this))
    for (VEXEdge* edge : vertex->_edges)
      add(edge);
  return users;
}

void VEXCell::LoseUser(int mode, VEXHDKJournalList* journal) {
  RemoveUse(mode, journal);
  // Checked after the use is gone: as long as another use keeps the cell in the container, it is
  // not reported as deleted.
  if (!journal || GetContainer())
    return;
  VEXListPtrVEXGeometry gone;
  gone.Append(this);
  journal->ReportDeletion(gone);
}

void VEXCell::GetUsers(const VEXBody* body, VEXListPtrVEXCell& users) const {
  users.RemoveAll();
  // Without a body, users that have been removed from the container are left out.
  for (VEXCell* user : GetUserCells())
    if (body ? user->BelongsTo(body) : user->GetContainer() != nullptr)
      users.Append(user);
}

// Climbs one step at a time: from a vertex to its edges, from an edge by its loop to the face,
// then by the shell to the body. IsIn does the step from a domain to its owner and calls back
// here.
int VEXCell::BelongsTo(const VEXBody* body) const {
  if (!body)
    return 0;
  for (const VEXDomain* domain : _domains)
    if (domain->IsIn(body))
      return 1;
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(this))
    for (const VEXEdge* edge : vertex->_edges)
      if (edge->BelongsTo(body))
        return 1;
  return 0;
}

int VEXCell::BelongsTo(const VEXDomain* domain) const {
  if (!domain)
    return 0;
  if (std::count(_domains.begin(), _domains.end(), domain))
    return 1;
  // The recursion ends because users are of a higher dimension than the cell.
  const std::vector<VEXCell*> users = GetUserCells();
  return std::any_of(users.begin(), users.end(), [domain](const VEXCell* user) { return user->BelongsTo(domain); });
}

void VEXCell::GetCommonBorder(const VEXCell* other, VEXListPtrVEXCell& common) const {
  common.RemoveAll();
  if (!other)
    return;
  const std::vector<VEXCellIterator::Entry> mine = GetBorders(), its = other->GetBorders();
  for (const auto& border : mine)
    if (std::any_of(its.begin(), its.end(), [&](const auto& entry) { return entry.cell == border.cell; }))
      common.Append(border.cell);
}

// Vertices

VEXMathPoint VEXVertex::GetMathPoint() const {
  // Its own point takes precedence over the edges. Without one, the first edge that has a curve
  // decides, evaluated at the parameter of the end where this vertex sits.
  if (_own)
    return _own->GetMathPoint();
  for (const VEXEdge* edge : _edges)
    for (const VEXEdge::End& end : edge->_ends)
      if (end.vertex == this)
        if (const VEXEdgeCurve* curve = edge->GetCurve())
          return curve->EvalPoint({end.param, 0, 0});
  throw VEXError("This vertex has no point");
}

void VEXVertex::NeedOwnPoint() {
  // Applies only to a vertex with a kernel shape but neither a point nor edges; otherwise nothing
  // happens.
  if (_own || !_edges.empty() || !_shape.Get())
    return;
  const TopoDS_Vertex shape = TopoDS::Vertex(VEXShapeOf(_shape, TopAbs_VERTEX));
  _own = VEXPoint_var::Take(new VEXCartesianPoint(VEXFromKernel(BRep_Tool::Pnt(shape))));
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(_own);
  // Enter could not count a point that did not exist yet, so its use is added now, to match the
  // one that Leave removes.
  if (GetContainer())
    _own->AddUse();
}

VEXPoint* VEXVertex::GetPoint() const {
  if (_own)
    return _own;
  for (const VEXEdge* edge : _edges)
    if (VEXPoint* point = GetPointOnEdge(edge, GetSide(edge)))
      return point;
  return nullptr;
}

VEXGeometry* VEXVertex::GetGeometry(short* sense) const {
  if (sense)
    *sense = 1;
  // The points that should be known now. Both ends of each edge are tried, since a closed edge
  // meets this vertex twice and gives a point for each end.
  std::vector<VEXPoint_var> points;
  if (_own)
    points.push_back(_own);
  for (const VEXEdge* edge : _edges)
    for (const short end : {1, -1})
      if (edge->GetEnd(end).vertex == this)
        if (VEXPoint* point = GetPointOnEdge(edge, end))
          points.emplace_back(point);
  if (points.empty())
    return nullptr;
  if (!_gathered) {
    _gathered = VEXVar<VEXMacroPoint>::Take(new VEXMacroPoint(points)); // outside the part: asking changes nothing
    if (VEXGeoFactory* home = GetHome())
      home->Adopt(_gathered);
    return _gathered;
  }
  // The gathering point is kept between calls and only brought up to date, so callers see the same
  // object. If it knows p and q and the edges now give q and r, r is appended here and p removed
  // below.
  for (const VEXPoint_var& point : points) {
    VEXPoint* known = nullptr;
    while ((known = _gathered->GetNext(known)) && known != point)
      ;
    if (!known)
      _gathered->Append(point);
  }
  for (VEXPoint* known = _gathered->GetNext(); known;) {
    // Fetched before the removal, because the walk cannot go on from a point that has left the
    // list.
    VEXPoint* next = _gathered->GetNext(known);
    if (!std::count_if(points.begin(), points.end(), [known](VEXPoint* point) { return point == known; }))
      _gathered->Remove(known);
    known = next;
  }
  return _gathered;
}

// On a closed edge, where the vertex is both start and end, the answer is 1.
short VEXVertex::GetSide(const VEXEdge* edge) const {
  return !edge                            ? short(0)
         : edge->GetStartVertex() == this ? short(1)
         : edge->GetEndVertex() == this   ? short(-1)
                                          : short(0);
}

VEXPointOnEdgeCurve* VEXVertex::GetPointOnEdge(const VEXEdge* edge, short end) const {
  if (!edge || edge->GetEnd(end).vertex != this)
    return nullptr;
  VEXEdgeCurve* curve = edge->GetCurve();
  const VEXEdge::End& at = edge->GetEnd(end);
  if (!curve)
    return nullptr;
  // The point is kept with the edge's end and made anew once the edge's own change count has
  // moved. The qualified call leaves out what GetChangeCount of the edge would add.
  if (!at.point || at.pointAt != edge->VEXGeometry::GetChangeCount()) {
    VEXGeoFactory* home = edge->GetHome();
    if (!home)
      return nullptr;
    at.point = VEXMakePointOutside(*home, curve, curve->CreateParam(at.param));
    at.pointAt = edge->VEXGeometry::GetChangeCount();
  }
  return at.point;
}

void VEXVertex::SetPointOnEdge(VEXEdge* edge, short end, VEXCurve*, const VEXCrvParam& param) {
  if (!edge)
    return;
  auto& at = const_cast<VEXEdge::End&>(edge->GetEnd(end));
  // End 1 is the start, which is the low slot when the edge's sense is 1 and the high slot when it
  // is -1.
  const bool atLow = &at == edge->_ends;
  // The index is the opposite slot: 1 when this end is the low one, 0 when it is the high one.
  VEXVertex* other = edge->_ends[atLow].vertex;
  edge->SetEnds(atLow ? this : other, atLow ? other : this);
  at.param = param.GetParam();
  edge->SetRange(edge->_ends[0].param, edge->_ends[1].param);
}

VEXCurve* VEXVertex::GetParam(const VEXEdge* edge, VEXCrvParam& param, short end) const {
  if (end == 2)
    end = GetSide(edge);
  // An end of 0 must be turned away here, since GetEnd would treat it like -1.
  if (!edge || end == 0 || edge->GetEnd(end).vertex != this)
    return nullptr;
  VEXEdgeCurve* curve = edge->GetCurve();
  if (curve)
    param = curve->CreateParam(edge->GetEnd(end).param);
  return curve;
}

std::uint64_t VEXVertex::GetChangeCount() const {
  std::uint64_t count = VEXGeometry::GetChangeCount();
  // With its own point the vertex does not depend on the edges, so their changes do not count.
  if (_own)
    return std::max(count, _own->GetChangeCount());
  for (const VEXEdge* edge : _edges)
    count = std::max(count, edge->GetChangeCount());
  return count;
}

void VEXVertex::Enter() {
  if (_own)
    _own->AddUse();
}

void VEXVertex::Leave(int mode, VEXHDKJournalList* journal) {
  if (_own)
    _own->RemoveUse(mode, journal);
}

// Volumes

VEXVolume::VEXVolume(std::vector<VEXDomain_var> shells) : _shells(std::move(shells)) {
  // Makes the volume reachable from its faces, which see it as a user through the owner of their
  // shell.
  for (VEXDomain* shell : _shells)
    shell->SetOwner(this);
}

VEXVolume::~VEXVolume() {
  // The shells may be held elsewhere and outlive the volume, so they must not keep pointing to it.
  for (VEXDomain* shell : _shells)
    shell->SetOwner(nullptr);
}

std::vector<VEXCellIterator::Entry> VEXVolume::GetBorders() const {
  std::vector<VEXCellIterator::Entry> borders;
  for (const VEXDomain* shell : _shells)
    for (int i = 1; i <= shell->GetNumberOfCells(); ++i)
      borders.push_back({shell->GetCell(i), nullptr});
  return borders;
}

// This is the centre of mass, which for a hollow or bent solid can lie outside the material.
void VEXVolume::GetCentre(VEXMathPoint& point) const {
  VEXGuard([&] {
    GProp_GProps mass;
    BRepGProp::VolumeProperties(VEXShape(this), mass);
    point = VEXFromKernel(mass.CentreOfMass());
  });
}

void VEXVolume::GetBoundingBox(VEXMathBox& box) const {
  box = VEXMathBox();
  for (const VEXDomain* shell : _shells) {
    VEXMathBox part;
    shell->GetBoundingBox(part);
    box.Add(part);
  }
}

std::uint64_t VEXVolume::GetChangeCount() const {
  std::uint64_t count = VEXGeometry::GetChangeCount();
  for (const VEXDomain* shell : _shells)
    count = std::max(count, shell->GetChangeCount());
  return count;
}

void VEXVolume::Enter() {
  for (VEXDomain* shell : _shells)
    shell->AddUse();
}

// Only the shells lose a use here; a shell passes the loss on to its faces in its own Leave.
void VEXVolume::Leave(int mode, VEXHDKJournalList* journal) {
  for (VEXDomain* shell : _shells)
    shell->RemoveUse(mode, journal);
}
