/*
 * Cuts each domain of a body where the cutting body lies on it and gathers all fragments in one
 * result. Sheets go to VEXShellParting with the cut's edges, wires to CutWire with its vertices,
 * and domains of other dimensions are taken over as they are. Both ways of cutting write to one
 * history, which Run clears first and Report passes on.
 */
#include "VEXHybDisconnect.h"

#include "VEXShellParting.h"
#include "VEXTemporary.h"
#include "VEXWirePath.h"

namespace {

VEXBody* CutWire(VEXGeoFactory* factory, const VEXDomain* wire, const VEXBody* cut, VEXCellHistory& history) {
  const VEXWirePath path(wire);
  VEXListPtrVEXCell points;
  cut->GetAllCells(points, 0);
  std::vector<VEXWirePlace> places;
  // Vertices of the cut farther off than the resolution don't belong to this wire and are passed
  // over.
  for (const VEXCell* point : points)
    if (const VEXWirePlace place = path.Find(static_cast<const VEXVertex*>(point)->GetMathPoint());
        place.distance <= factory->GetResolution())
      places.push_back(place);
  // The stretches are strung together again into a single list, so the wire gains vertices but
  // doesn't fall apart.
  VEXWirePath::Steps steps;
  for (const VEXWirePath::Steps& stretch : path.Part(factory, places))
    steps.insert(steps.end(), stretch.begin(), stretch.end());
  return VEXWirePath::MakeBody(factory, {steps}, history);
}

} // namespace

int VEXHybDisconnect::Run() {
  _made = {};
  SetResult(nullptr);
  VEXTemporary<VEXBody> all(GetFactory()->CreateBody());
  VEXListPtrVEXCell edges;
  _cut->GetAllCells(edges, 1);
  for (int i = 1; i <= _body->GetNumberOfDomains(); ++i) {
    VEXDomain* domain = _body->GetDomain(i);
    if (domain->GetDimension() != 1 && domain->GetDimension() != 2) {
      all->AddDomain(domain);
      continue;
    }
    const VEXTemporary<VEXBody> part([&] {
      if (domain->GetDimension() == 1)
        return CutWire(GetFactory(), domain, _cut, _made);
      const VEXShellParting parting(GetFactory(), domain, edges);
      return parting.MakeBody(parting.GetPieces(), _made);
    }());
    for (int k = 1; k <= part->GetNumberOfDomains(); ++k)
      all->AddDomain(part->GetDomain(k));
  }
  SetResult(all.Keep());
  return 0;
}

VEXHybDisconnect* VEXCreateTopDisconnect(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXBody*,
                                         VEXBody* cut) {
  return new VEXHybDisconnect(factory, data, body, cut);
}
