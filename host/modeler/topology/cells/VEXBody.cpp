/*
 * Keeps bodies as lists of domains and domains as lists of oriented cells, and answers what they
 * contain. Links downwards are VEXVar handles, links upwards plain pointers, so adding, removing
 * and destroying must keep both sides in step. Collect is the common walk from a domain down
 * through the borders, and the cell lists of domains and bodies are built on it. Inside a
 * container, adding or removing a part adjusts its uses at once, while Enter and Leave do so for
 * the whole list.
 */
#include "VEXBody.h"

#include <algorithm>
#include <unordered_set>

#include "VEXKernelBridge.h"

VEXCell* VEXCellHashTable::Next(VEXCell* after) const {
  const auto place = after ? std::find(_cells.begin(), _cells.end(), after) : _cells.begin() - 1;
  // A cell that is not in the table ends the walk, just as the last one does.
  return place == _cells.end() || place + 1 == _cells.end() ? nullptr : *(place + 1);
}

// Domains

VEXDomain::~VEXDomain() {
  // Cells may live on in other domains, so the plain pointers back to this one have to go.
  for (Entry& entry : _cells)
    std::erase(entry.cell->_domains, this);
}

VEXCell* VEXDomain::GetCell(int i) const {
  return i >= 1 && i <= GetNumberOfCells() ? static_cast<VEXCell*>(_cells[static_cast<std::size_t>(i - 1)].cell)
                                           : nullptr;
}

short VEXDomain::GetCellOrientation(int i) const {
  return i >= 1 && i <= GetNumberOfCells() ? _cells[static_cast<std::size_t>(i - 1)].orientation : short(0);
}

short VEXDomain::GetCellOrientation(const VEXCell* cell) const {
  // A cell that is listed twice answers with the orientation of its first entry.
  for (const Entry& entry : _cells)
    if (entry.cell == cell)
      return entry.orientation;
  return 0;
}

// The same cell may be added again, as a seam edge is. It then has two entries and, inside a
// container, two uses, but one pointer back to the domain. An orientation of 0 is stored as 1.
void VEXDomain::AddCell(VEXCell* cell, int, short orientation) {
  if (!cell)
    return;
  if (!std::count(cell->_domains.begin(), cell->_domains.end(), this))
    cell->_domains.push_back(this);
  _cells.push_back({cell, orientation < 0 ? short(-1) : short(1)});
  if (GetContainer())
    cell->AddUse();
  Change();
}

void VEXDomain::RemoveCell(VEXCell* cell) {
  // Erasing the entries can drop the last reference to the cell, which is still needed below.
  const VEXCell_var kept(cell);
  const auto removed = std::erase_if(_cells, [cell](const Entry& entry) { return entry.cell == cell; });
  if (!removed)
    return;
  std::erase(cell->_domains, this);
  // AddCell counted one use for each entry, so as many go as entries were erased.
  if (GetContainer())
    for (std::size_t i = 0; i < removed; ++i)
      cell->RemoveUse();
  Change();
}

void VEXDomain::Invert() {
  for (Entry& entry : _cells)
    entry.orientation = static_cast<short>(-entry.orientation);
  _orientation = static_cast<short>(-_orientation);
  Change();
}

// Either the body lists this domain itself, or the cell that the domain bounds belongs to the
// body. A loop is found that way: from its face to the shell that lists the face, and on to the
// body.
int VEXDomain::IsIn(const VEXBody* body) const {
  return std::count(_bodies.begin(), _bodies.end(), body) || (_owner && _owner->BelongsTo(body));
}

// Walks level by level and marks cells as seen when they are queued, so an edge between two faces
// comes once, at the place where it was first met.
std::vector<VEXCell*> VEXDomain::Collect(int dimension) const {
  std::vector<VEXCell*> all, level;
  std::unordered_set<const VEXCell*> seen;
  for (const Entry& entry : _cells)
    if (seen.insert(entry.cell).second)
      level.push_back(entry.cell);
  while (!level.empty()) { // down through the borders, one dimension after the other
    std::vector<VEXCell*> next;
    for (VEXCell* cell : level) {
      if (dimension < 0 || cell->GetDimension() == dimension)
        all.push_back(cell);
      // Borders are opened only above the wanted dimension. With 1 asked of a shell, its faces are
      // opened for their edges, but the edges are not opened for their vertices. With -1 the walk
      // goes down to the vertices.
      if (cell->GetDimension() > std::max(dimension, 0))
        for (const auto& border : cell->GetBorders())
          if (seen.insert(border.cell).second)
            next.push_back(border.cell);
    }
    level = std::move(next);
  }
  return all;
}

VEXCellHashTable* VEXDomain::GetCells(int dimension) const {
  std::vector<VEXCell*> cells = Collect(dimension);
  return cells.empty() ? nullptr : new VEXCellHashTable(std::move(cells));
}

void VEXDomain::GetBoundingBox(VEXMathBox& box) const {
  box = VEXMathBox();
  for (const Entry& entry : _cells) {
    VEXMathBox part;
    entry.cell->GetBoundingBox(part);
    box.Add(part);
  }
}

// The highest count among the domain and its cells. A changed cell thus shows here without having
// to notify the domains that list it.
std::uint64_t VEXDomain::GetChangeCount() const {
  std::uint64_t count = VEXGeometry::GetChangeCount();
  for (const Entry& entry : _cells)
    count = std::max(count, entry.cell->GetChangeCount());
  return count;
}

void VEXDomain::Enter() {
  for (Entry& entry : _cells)
    entry.cell->AddUse();
}

// LoseUser instead of RemoveUse, so that the journal hears of cells that lose their last use here.
void VEXDomain::Leave(int mode, VEXHDKJournalList* journal) {
  for (Entry& entry : _cells)
    entry.cell->LoseUser(mode, journal);
}

// Lists the vertices in the order of travel; the cells must all be edges. An edge A to B followed
// by an edge C to B with orientation -1 gives A, B, C. A closed wire repeats its first vertex at
// the end, which the callers below allow for.
std::vector<VEXVertex*> VEXWire::Vertices() const {
  std::vector<VEXVertex*> vertices;
  for (int i = 1; i <= GetNumberOfCells(); ++i) {
    const auto* edge = static_cast<VEXEdge*>(GetCell(i));
    VEXVertex *start = edge->GetStartVertex(), *end = edge->GetEndVertex();
    if (GetCellOrientation(i) < 0)
      std::swap(start, end);
    // The start is left out when the previous edge ended there. Across a gap both vertices are
    // listed.
    if (vertices.empty() || vertices.back() != start)
      vertices.push_back(start);
    vertices.push_back(end);
  }
  return vertices;
}

void VEXWire::GetExtremities(VEXVertex*& start, VEXVertex*& end) const {
  const std::vector<VEXVertex*> vertices = Vertices();
  // A wire without edges counts as closed, so it too gives two nulls.
  const bool closed = vertices.empty() || vertices.front() == vertices.back();
  start = closed ? nullptr : vertices.front();
  end = closed ? nullptr : vertices.back();
}

int VEXWire::GetNumberOfVertices() const {
  const std::vector<VEXVertex*> vertices = Vertices();
  // A closed triangle is listed as A, B, C, A, which is 4 entries less 1, so 3 vertices.
  const bool closed = vertices.size() > 1 && vertices.front() == vertices.back();
  return static_cast<int>(vertices.size()) - closed;
}

VEXVertex* VEXWire::GetVertex(int rank) const {
  // The limit is the number of distinct places, so the repeated last vertex of a closed wire
  // cannot be asked for.
  return rank >= 1 && rank <= GetNumberOfVertices() ? Vertices()[static_cast<std::size_t>(rank - 1)] : nullptr;
}

int VEXWire::GetRank(const VEXVertex* vertex) const {
  const std::vector<VEXVertex*> vertices = Vertices();
  // The first match counts: the vertex where a closed wire begins and ends has rank 1.
  const auto place = std::find(vertices.begin(), vertices.end(), vertex);
  return place == vertices.end() ? 0 : static_cast<int>(place - vertices.begin()) + 1;
}

int VEXShell::Locate(const VEXFace* face, short& orientation) const {
  const short found = GetCellOrientation(face);
  // For a face that is not in the shell the caller's orientation stays as it was.
  if (found != 0)
    orientation = found;
  return found != 0;
}

// Bodies

VEXBody::~VEXBody() {
  // Domains can be shared with other bodies and outlive this one, so they must forget it.
  for (VEXDomain* domain : _domains)
    std::erase(domain->_bodies, this);
}

VEXDomain* VEXBody::GetDomain(int i) const {
  return i >= 1 && i <= GetNumberOfDomains() ? static_cast<VEXDomain*>(_domains[static_cast<std::size_t>(i - 1)])
                                             : nullptr;
}

// Any dimension other than 0, 1 or 2 gives a plain domain of dimension 3.
VEXDomain* VEXBody::CreateDomain(int dimension, int, int) {
  VEXDomain* made = dimension == 0   ? new VEXVertexInVolume
                    : dimension == 1 ? static_cast<VEXDomain*>(new VEXWire)
                    : dimension == 2 ? new VEXShell
                                     : new VEXDomain(3);
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(made);
  // Callers get a plain pointer, so the body holds the domain until AddDomain moves it to the real
  // list.
  _made.push_back(VEXDomain_var::Take(made));
  return made;
}

void VEXBody::AddDomain(VEXDomain* domain, int) {
  if (!domain || std::count(domain->_bodies.begin(), domain->_bodies.end(), this))
    return;
  domain->_bodies.push_back(this);
  // Listed first and only then dropped from the made ones, so that the body holds a reference
  // throughout.
  _domains.emplace_back(domain);
  std::erase_if(_made, [domain](VEXDomain* made) { return made == domain; });
  if (GetContainer())
    domain->AddUse();
  Change();
}

void VEXBody::RemoveDomain(VEXDomain* domain) {
  // The list may have held the last reference, and the domain is still used below.
  const VEXDomain_var kept(domain);
  if (!std::erase_if(_domains, [domain](VEXDomain* other) { return other == domain; }))
    return;
  std::erase(domain->_bodies, this);
  if (GetContainer())
    domain->RemoveUse();
  _made.push_back(kept); // it lives on with its maker
  Change();
}

// Returning a plain pointer works because the entry in the new domain goes on holding the vertex
// after the local handle is gone.
VEXVertex* VEXBody::AddVertex(VEXPoint* point) {
  const VEXVertex_var vertex = VEXVertex_var::Take(new VEXVertex(point));
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(vertex);
  VEXDomain* domain = CreateDomain(0);
  domain->AddCell(vertex);
  AddDomain(domain);
  return vertex;
}

void VEXBody::GetAllCells(VEXListPtrVEXCell& cells, int dimension) const {
  cells.RemoveAll();
  // Here -1 does not mean all, as it does in Collect: it leaves the list empty.
  if (dimension < 0 || dimension > 3)
    return;
  // Collect drops repeats within one domain; this set drops those between domains that share
  // cells.
  std::unordered_set<const VEXCell*> seen;
  for (const VEXDomain* domain : _domains)
    for (VEXCell* cell : domain->Collect(dimension))
      if (seen.insert(cell).second)
        cells.Append(cell);
}

void VEXBody::GetAllCells(VEXListPtrVEXCell& cells) const {
  cells.RemoveAll();
  // Volumes come first and vertices last. A cell has one dimension, so the four lists cannot
  // overlap.
  for (int dimension = 3; dimension >= 0; --dimension) {
    VEXListPtrVEXCell some;
    GetAllCells(some, dimension);
    cells.Append(some);
  }
}

int VEXBody::GetDimension() const {
  int dimension = -1;
  for (const VEXDomain* domain : _domains)
    dimension = std::max<int>(dimension, domain->GetDimension());
  return dimension;
}

// Called for its effect; the shape that comes back is not needed here.
void VEXBody::Complete() { VEXShape(this); }

void VEXBody::GetBoundingBox(VEXMathBox& box) const {
  box = VEXMathBox();
  for (const VEXDomain* domain : _domains) {
    VEXMathBox part;
    domain->GetBoundingBox(part);
    box.Add(part);
  }
}

// Reaches down through the domains to their cells, so a change to a cell raises the count of each
// body that holds it.
std::uint64_t VEXBody::GetChangeCount() const {
  std::uint64_t count = VEXGeometry::GetChangeCount();
  for (const VEXDomain* domain : _domains)
    count = std::max(count, domain->GetChangeCount());
  return count;
}

void VEXBody::Enter() {
  for (VEXDomain* domain : _domains)
    domain->AddUse();
}

void VEXBody::Leave(int mode, VEXHDKJournalList* journal) {
  for (VEXDomain* domain : _domains)
    domain->RemoveUse(mode, journal);
}

// A cell bounds the domain when exactly one use of it is found there. In a wire A, B, C the vertex
// B ends one edge and starts the next, which makes 2, while A and C have 1 each and are taken.
void VEXTopBodyTools::GetDomainBoundingCells(const VEXDomain* domain, int dimension, VEXListPtrVEXCell& cells) {
  cells.RemoveAll();
  if (!domain)
    return;
  for (VEXCell* cell : domain->Collect(dimension)) {
    // Uses are counted, not users: a seam stands twice in the loops of one face, and a closed edge
    // has the same vertex at both ends. Counting users would give 1 and take them for free.
    int uses = 0; // of a seam two
    for (VEXCell* user : cell->GetUserCells()) {
      // Users outside the domain do not count, so an edge shared with a face of another domain can
      // still be free in this one.
      if (!user->BelongsTo(domain))
        continue;
      if (const auto* edge = dynamic_cast<VEXEdge*>(user))
        uses += (edge->GetStartVertex() == cell) + (edge->GetEndVertex() == cell);
      else if (const auto* face = dynamic_cast<VEXFace*>(user))
        for (int i = 1; i <= face->GetNumberOfDomains(); ++i)
          for (int k = 1; k <= face->GetDomain(i)->GetNumberOfCells(); ++k)
            uses += face->GetDomain(i)->GetCell(k) == cell;
    }
    if (uses == 1)
      cells.Append(cell);
  }
}

void VEXTopBodyTools::GetDomainBoundingCells(const VEXBody* body, int dimension, VEXListPtrVEXCell& cells) {
  cells.RemoveAll();
  // Each domain is judged by itself: an edge where two shells meet with one face each bounds both.
  for (int i = 1; body && i <= body->GetNumberOfDomains(); ++i) {
    VEXListPtrVEXCell some;
    GetDomainBoundingCells(body->GetDomain(i), dimension, some);
    cells.Append(some);
  }
}
