/*
 * Gathers border edges and makes a body of wires from them. Run collects the free edges, lets
 * Continue replace them with a chain from the given edge unless the mode is 0, and passes their
 * shapes on in one compound. Report needs the result that Run has set.
 */
#include "VEXTopBoundary.h"

#include <BRep_Builder.hxx>

#include "VEXKernelBridge.h"
#include "VEXSmoothness.h"

// A cell that is no edge becomes null here, which Run refuses only when the mode is not 0.
VEXTopBoundary::VEXTopBoundary(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXDomain* domain,
                               VEXCell* cell, int mode)
    : VEXTopOperator(factory, data), _body(body), _domain(domain), _edge(dynamic_cast<VEXEdge*>(cell)), _mode(mode) {}

namespace {

/// An edge with what joins it among the others. A corner where several go on smoothly takes the straightest.
std::vector<VEXCell*> Continue(VEXEdge* first, const VEXListPtrVEXCell& among, const VEXBody* body, bool smoothly) {
  // Both the result and the queue: edges appended below are visited in their turn, so the loop
  // counts by index, as push_back may invalidate iterators.
  std::vector<VEXCell*> found = {first};
  for (std::size_t i = 0; i < found.size(); ++i) {
    auto* edge = static_cast<VEXEdge*>(found[i]);
    for (VEXVertex* vertex : {edge->GetStartVertex(), edge->GetEndVertex()}) {
      VEXListPtrVEXCell users;
      vertex->GetUsers(body, users);
      std::vector<VEXCell*> next;
      for (VEXCell* user : users)
        if (user != edge && among.Locate(user) &&
            (!smoothly || VEXGoesOnSmoothly(edge, static_cast<VEXEdge*>(user), vertex)))
          next.push_back(user);
      // Halves the angle until one edge is left. Of two that bend by 0.4 and 0.1 of
      // VEXSmoothAngle, both pass at a half, but only the second at a quarter. Where none passes,
      // nothing is erased, so the list never runs empty.
      for (double angle = VEXSmoothAngle / 2; smoothly && next.size() > 1 && angle > 1e-9; angle /= 2) {
        const auto isStraight = [&](VEXCell* user) {
          return VEXGoesOnSmoothly(edge, static_cast<VEXEdge*>(user), vertex, angle);
        };
        if (std::any_of(next.begin(), next.end(), isStraight))
          next.erase(std::remove_if(next.begin(), next.end(), std::not_fn(isStraight)), next.end());
      }
      // Edges that even the smallest angle can't tell apart: the first one found wins.
      if (smoothly && next.size() > 1)
        next.resize(1);
      for (VEXCell* user : next)
        if (std::find(found.begin(), found.end(), user) == found.end())
          found.push_back(user);
    }
  }
  return found;
}

/// The free edges of a shell, all of a wire.
void FindBorders(const VEXDomain* domain, VEXListPtrVEXCell& borders) {
  VEXListPtrVEXCell free;
  VEXTopBodyTools::GetDomainBoundingCells(domain, 1, free);
  for (VEXCell* edge :
       domain->GetDimension() == 1 ? domain->Collect(1) : std::vector<VEXCell*>(free.begin(), free.end()))
    borders.Append(edge);
}

} // namespace

int VEXTopBoundary::Run() {
  SetResult(nullptr);
  VEXListPtrVEXCell free;
  if (_domain)
    FindBorders(_domain, free);
  for (int i = 1; !_domain && _body && i <= _body->GetNumberOfDomains(); ++i)
    FindBorders(_body->GetDomain(i), free);
  std::vector<VEXCell*> edges(free.begin(), free.end());
  if (_mode != 0) {
    // A chain needs its domain too: a body alone is enough only for mode 0.
    if (!_edge || !_domain || !_edge->BelongsTo(_domain))
      throw VEXError("This edge is no border of the body");
    VEXListPtrVEXCell among = free;
    // An edge that isn't free continues only along others that aren't, so a chain never mixes
    // borders with inner edges.
    if (!free.Locate(_edge)) {
      among.RemoveAll();
      for (VEXCell* edge : _domain->Collect(1))
        if (!free.Locate(edge))
          among.Append(edge);
    }
    edges = Continue(_edge, among, _body, _mode == 2);
  }
  VEXGuard([&] {
    TopoDS_Compound all;
    BRep_Builder builder;
    builder.MakeCompound(all);
    for (const VEXCell* edge : edges)
      builder.Add(all, VEXShape(edge));
    SetResult(VEXBodyOf(GetFactory(), all));
  });
  return 0;
}

/// The borders are still those of the body.
void VEXTopBoundary::Report(VEXHDKJournalList* journal) {
  VEXListPtrVEXCell cells;
  Result()->GetAllCells(cells);
  for (VEXCell* cell : cells)
    journal->ReportKeeping(cell);
}

VEXTopBoundary* VEXCreateTopBoundary(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXDomain* domain,
                                     VEXCell* cell, int mode) {
  return new VEXTopBoundary(factory, data, body, domain, cell, mode);
}
