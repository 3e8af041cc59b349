/*
 * Chooses which bodies or cells are compared, builds the finder that suits their dimension, and
 * lets it live only if it has found a connection. CreateFinder sets it up, FindInside and
 * FindOutside then impose the sub-cells where its cells may meet, and RunFinder comes last, since
 * what is imposed has to be known before the run.
 */
#include <algorithm>

#include "VEXKyBoxTest.h"
#include "VEXKyConnectionTopologyManager.h"
#include "VEXKyCrvConnectionOper.h"
#include "VEXKySurCrvConnectionOper.h"
#include "VEXKySurfConnectionOper.h"

// What the map of connections searches, and with which finder.

/// Between bodies or between cells; null for other dimensions.
template <class Place>
VEXKyConnectionTopologyManager::Finder VEXKyConnectionTopologyManager::CreateFinder(int dimension, Place* first,
                                                                                    Place* second) const {
  if (dimension == 2) {
    auto surfaces = std::make_unique<VEXKySurfConnectionOper>(first, second, _data);
    surfaces->SetToleranceMode(_mode);
    surfaces->SetNeighborsTolerance(_tolerance);
    surfaces->SetIgnoreFreeEdgeMode(_ignoreFreeEdges);
    return surfaces;
  }
  if (dimension == 1) {
    auto curves = std::make_unique<VEXKyCrvConnectionOper>(first, second);
    curves->SetToleranceMode(_mode);
    curves->SetNeighborsTolerance(_tolerance);
    return curves;
  }
  if (dimension == 3) {
    auto both = std::make_unique<VEXKySurCrvConnectionOper>(first, second);
    both->SetNeighborsTolerance(_tolerance);
    return both;
  }
  return nullptr;
}

namespace {

/// Null unless it has found something.
std::unique_ptr<VEXKyConnectionOper> RunFinder(std::unique_ptr<VEXKyConnectionOper> finder) {
  if (finder)
    finder->Run();
  return finder && finder->AreNeighbors() ? std::move(finder) : nullptr;
}

} // namespace

VEXKyConnectionTopologyManager::Finder VEXKyConnectionTopologyManager::FindBetween(VEXBody* first,
                                                                                   VEXBody* second) const {
  int dimension = _dimension;
  if (dimension == 0) {
    const int one = first->GetDimension(), other = second->GetDimension();
    // Two surfaces give 2, two wires 1, a wire and a surface 3. Any other body, a solid for
    // instance, gives 0, for which CreateFinder returns null.
    const bool areKnown = std::min(one, other) >= 1 && std::max(one, other) <= 2;
    dimension = !areKnown ? 0 : one == other ? one : 3;
  }
  return RunFinder(CreateFinder(dimension, first, second));
}

/// Where two cells of the body share a border.
void VEXKyConnectionTopologyManager::FindInside(VEXBody* body, const VEXListPtrVEXCell& inner,
                                                std::vector<Finder>& found) const {
  for (VEXCell* border : inner) {
    VEXListPtrVEXCell around;
    border->GetUsers(body, around);
    // A border counts only if exactly two cells use it; one shared by three is left out.
    if (around.Size() != 2)
      continue;
    Finder finder = CreateFinder(_dimension, around[1], around[2]);
    // The finder isn't null here, as ConnectWithin fills the list only for dimension 1 or 2.
    finder->ImposeCommonSubCell(border);
    if (Finder kept = RunFinder(std::move(finder)))
      found.push_back(std::move(kept));
  }
}

/// Where free borders of the body come back to each other.
void VEXKyConnectionTopologyManager::FindOutside(VEXBody* body, const VEXListPtrVEXCell& bounding,
                                                 std::vector<Finder>& found) const {
  const auto findBetween = [&](VEXCell* border, VEXCell* other) -> Finder {
    VEXListPtrVEXCell around, aroundOther;
    border->GetUsers(body, around);
    other->GetUsers(body, aroundOther);
    for (VEXCell* cell : around)
      for (VEXCell* otherCell : aroundOther) {
        // A cell isn't compared with itself, even if two of its own borders come back to each
        // other.
        if (cell == otherCell)
          continue;
        Finder finder = CreateFinder(_dimension, cell, otherCell);
        finder->ImposeCorrespondingSubCells(border, other);
        if (Finder kept = RunFinder(std::move(finder)))
          return kept;
      }
    return nullptr;
  };
  // Each pair of borders is tried once: with three of them 1-2, 1-3 and 2-3. findBetween stops at
  // its first hit, so a pair adds at most one finder.
  for (int i = 1; i <= bounding.Size(); ++i)
    for (int k = i + 1; k <= bounding.Size(); ++k)
      if (Finder finder = findBetween(bounding[i], bounding[k]))
        found.push_back(std::move(finder));
}
