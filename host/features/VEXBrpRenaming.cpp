#include "VEXBrpRenaming.h"

#include <algorithm>
#include <map>
#include <queue>

#include "VEXPartTolerance.h"
#include "VEXSpecObject.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

bool Contains(const std::vector<VEXBrpNode*>& names, const VEXBrpNode* name) {
  return std::find(names.begin(), names.end(), name) != names.end();
}

bool Meet(const std::vector<VEXBrpNode*>& some, const std::vector<VEXBrpNode*>& others) {
  return std::any_of(some.begin(), some.end(), [&](const VEXBrpNode* name) { return Contains(others, name); });
}

} // namespace

VEXBrpRenaming::VEXBrpRenaming(Names names, const VEXBrpScope& scope, const VEXBody* body,
                               const VEXHDKJournalList* journal, const std::vector<VEXBrpScope*>& inputs)
    : _names(std::move(names)), _journal(journal), _hasInputs(!inputs.empty()) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells);
  for (VEXCell* cell : cells)
    FindSources(_cells.emplace_back(NewCell{cell}), scope, inputs);
  KeepSame(scope);
  if (!journal && !KeepOrder(scope))
    FindPieces(scope, body);
  FollowFormer();
  FollowOrigins();
  FollowDivided();
  StayInPlace();
}

void VEXBrpRenaming::FindSources(NewCell& made, const VEXBrpScope& scope,
                                 const std::vector<VEXBrpScope*>& inputs) const {
  VEXListPtrVEXGeometry sources;
  if (_journal)
    _journal->FindFirsts(made.cell, sources);
  if (!sources.Size()) // features may share cells
    sources.Append(made.cell);
  for (const VEXGeometry* source : sources) {
    Names own, ofInputs, ofOthers;
    for (VEXBrpNode* name : VEXBrpNode::FindAll(source)) {
      const bool isInput = std::count(inputs.begin(), inputs.end(), &name->GetScope());
      (&name->GetScope() == &scope ? own : isInput ? ofInputs : ofOthers).push_back(name);
    }
    if (own.empty() && ofInputs.empty() && !ofOthers.empty())
      ofInputs = {ofOthers.front()};
    made.former.insert(made.former.end(), own.begin(), own.end());
    made.origins.insert(made.origins.end(), ofInputs.begin(), ofInputs.end());
  }
  std::sort(made.origins.begin(), made.origins.end());
  made.origins.erase(std::unique(made.origins.begin(), made.origins.end()), made.origins.end());
}

namespace {
/// Where a face ends in a point. It lies on all edges that meet there, and is no piece of them.
bool HasNoLength(const VEXCell* cell) {
  auto* edge = dynamic_cast<VEXEdge*>(const_cast<VEXCell*>(cell));
  return edge && IsEdgeDegenerate(nullptr, edge, VEXToleranceOf(cell).GetResolution());
}

/// Of its own dimension.
std::vector<VEXCell*> CarriersOf(const VEXCell* cell, const VEXBody* body) {
  VEXListPtrVEXCell carriers;
  VEXXHContext::Run([&] {
    if (!HasNoLength(cell))
      cell->GetSupportCells(body, carriers);
  });
  std::vector<VEXCell*> found(carriers.begin(), carriers.end());
  std::erase_if(found, [cell](const VEXCell* one) { return one->GetDimension() != cell->GetDimension(); });
  return found;
}
} // namespace

/// Whether vertices and edges lie to one another as the former ones do, in the same order, but not all in their places.
bool VEXBrpRenaming::IsMoved() const {
  std::vector<VEXMathPoint> from, to;
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    VEXMathPoint former, now;
    if (_cells[i].cell->GetDimension() < 2 && VEXXHContext::Run([&] { // an edge without a curve has no middle
          _names[i]->GetCell()->GetCentre(former);
          _cells[i].cell->GetCentre(now);
        })) {
      from.push_back(former);
      to.push_back(now);
    }
  }
  const double near = to.empty() ? 0 : VEXToleranceOf(_cells.front().cell).GetResolution();
  for (std::size_t i = 0; i < to.size(); ++i)
    for (std::size_t j = i - std::min<std::size_t>(i, 3); j < i; ++j) // three distances tell a place
      if (std::abs(from[i].DistanceTo(from[j]) - to[i].DistanceTo(to[j])) > near)
        return false;
  const auto isSame = [near](const VEXMathPoint& a, const VEXMathPoint& b) { return a.DistanceTo(b) <= near; };
  return !std::equal(from.begin(), from.end(), to.begin(), isSame) && // most are as they were, and need no search
         std::any_of(from.begin(), from.end(), [&](const VEXMathPoint& place) {
           return std::none_of(to.begin(), to.end(), [&](const VEXMathPoint& other) { return isSame(place, other); });
         });
}

/// What a feature builds by itself has the same cells in the same order, wherever they lie. So has a body that was only
/// moved.
bool VEXBrpRenaming::KeepOrder(const VEXBrpScope& scope) {
  const auto isPair = [](const NewCell& made, const VEXBrpNode* name) {
    return name->GetCell() && made.cell->GetDimension() == name->GetDimension();
  };
  const auto present = std::find_if(_names.begin(), _names.end(), [](const auto* name) { return !name->GetCell(); });
  if (!std::equal(_cells.begin(), _cells.end(), _names.begin(), present, isPair) ||
      !(scope.GetFeature()->HasBuild() || IsMoved()))
    return false;
  for (std::size_t i = 0; i < _cells.size(); ++i)
    Take(_names[i], _cells[i]);
  return true;
}

/// What lies on a former cell is a piece of it; what former ones lie on was put together from them. While a hand
/// changes a shape there are as many cells as before, and nothing to look for.
void VEXBrpRenaming::FindPieces(const VEXBrpScope& scope, const VEXBody* body) {
  if (static_cast<std::size_t>(scope.GetNbNodes()) == _cells.size())
    return;
  const auto add = [](NewCell& made, VEXBrpNode* name) {
    if (name && !Contains(made.former, name))
      made.former.push_back(name);
  };
  std::map<const VEXCell*, NewCell*> wholes;
  for (NewCell& made : _cells)
    if (made.cell->GetDimension() > 0 && made.former.empty()) {
      wholes[made.cell] = &made;
      for (const VEXCell* carrier : CarriersOf(made.cell, scope.GetFeature()->GetBody()))
        add(made, scope.FindNode(carrier));
    }
  if (wholes.empty())
    return;
  for (VEXBrpNode* name : _names)
    if (name->GetCell() && name->GetDimension() > 0)
      for (const VEXCell* carrier : CarriersOf(name->GetCell(), body))
        if (const auto whole = wholes.find(carrier); whole != wholes.end())
          add(*whole->second, name);
}

bool VEXBrpRenaming::Take(VEXBrpNode* name, NewCell& made) {
  if (made.name || name->GetDimension() != made.cell->GetDimension() || !_taken.insert(name).second)
    return false;
  made.name = name;
  return true;
}

void VEXBrpRenaming::KeepSame(const VEXBrpScope& scope) {
  for (NewCell& made : _cells)
    if (VEXBrpNode* name = scope.FindNode(made.cell))
      Take(name, made);
}

/// Of several successors the first keeps the name.
void VEXBrpRenaming::FollowFormer() {
  for (NewCell& made : _cells)
    for (VEXBrpNode* name : made.former)
      Take(name, made);
}

/// What comes from the same cells as a former one takes its place. Several of that kind follow each other in cell
/// order.
void VEXBrpRenaming::FollowOrigins() {
  using Kind = std::pair<int, Names>;
  std::map<Kind, std::pair<Cells, Names>> kinds;
  for (NewCell& made : _cells)
    if (!made.name && !made.origins.empty())
      kinds[{made.cell->GetDimension(), made.origins}].first.push_back(&made);
  for (VEXBrpNode* name : _names)
    if (!_taken.contains(name)) {
      Names parents = name->GetParents();
      std::sort(parents.begin(), parents.end());
      if (const auto kind = kinds.find({name->GetDimension(), parents}); kind != kinds.end())
        kind->second.second.push_back(name);
    }
  for (auto& [kind, both] : kinds) {
    auto& [cells, names] = both;
    const auto gone = std::find_if(names.begin(), names.end(), [](const VEXBrpNode* name) { return !name->GetCell(); });
    if (const Names present(names.begin(), gone); present.size() != cells.size())
      TakeNearest(cells, present, VEXMathInfinite); // one has come or gone, the others stay
    auto next = names.begin();
    for (NewCell* made : cells)
      for (; !made->name && next != names.end(); ++next)
        Take(*next, *made);
  }
}

/// Where cells of other features were divided or merged, what came from them is divided or merged as well.
void VEXBrpRenaming::FollowDivided() {
  std::map<const VEXBrpNode*, Cells> madeFrom;
  for (NewCell& made : _cells)
    for (const VEXBrpNode* origin : made.origins)
      madeFrom[origin].push_back(&made);
  for (VEXBrpNode* name : _names) {
    const Names parents = name->GetCell() ? name->GetParents() : Names();
    std::vector<Names> standing;
    for (const VEXBrpNode* parent : parents)
      standing.push_back(parent->GetStanding());
    const auto isWhole = [&](std::size_t i) { return standing[i].size() == 1 && standing[i][0] == parents[i]; };
    std::size_t whole = 0;
    while (whole < parents.size() && isWhole(whole))
      ++whole;
    if (whole == parents.size())
      continue;
    const auto comesFromThem = [&](const NewCell& made) {
      return made.cell->GetDimension() == name->GetDimension() &&
             std::all_of(standing.begin(), standing.end(),
                         [&](const Names& some) { return Meet(some, made.origins); }) &&
             std::all_of(made.origins.begin(), made.origins.end(), [&](const VEXBrpNode* origin) {
               return std::any_of(standing.begin(), standing.end(),
                                  [&](const Names& some) { return Contains(some, origin); });
             });
    };
    for (const VEXBrpNode* origin : standing[whole])
      for (NewCell* made : madeFrom[origin])
        if (!Contains(made->former, name) && comesFromThem(*made)) {
          Take(name, *made);
          made->former.push_back(name);
        }
  }
}

/// Without a journal the nearest cell takes a name. With one, this is left to cells that come from strangers: what the
/// journal doesn't mention is new.
void VEXBrpRenaming::StayInPlace() {
  const auto isMentioned = [this](const VEXCell* cell) {
    VEXListPtrVEXHDKJournal orders;
    if (_journal)
      _journal->GetOrders(cell, orders);
    return orders.Size() > 0;
  };
  const auto isOpen = [&](const VEXBrpNode* name) {
    return name->GetCell() && !_taken.contains(name) && !isMentioned(name->GetCell());
  };
  for (int dimension = 3; dimension >= 0; --dimension) {
    Cells cells;
    for (NewCell& made : _cells)
      if (!made.name && made.former.empty() && made.cell->GetDimension() == dimension &&
          (!_journal || isMentioned(made.cell)))
        cells.push_back(&made);
    Names names;
    for (VEXBrpNode* name : cells.empty() ? Names() : _names)
      if (name->GetDimension() == dimension && isOpen(name))
        names.push_back(name);
    if (names.empty())
      continue;
    if (const VEXGeoFactory* factory = cells.front()->cell->GetHome(); _journal && factory) {
      TakeNearest(cells, names, factory->GetResolution());
      std::erase_if(names, [this](const VEXBrpNode* name) { return _hasInputs && !name->GetParents().empty(); });
    }
    TakeNearest(cells, names, VEXMathInfinite);
  }
}

/// The closest pair first, each once.
void VEXBrpRenaming::TakeNearest(const Cells& cells, const Names& names, double limit) {
  struct Place {
    VEXBrpNode* name; // null: taken
    VEXMathPoint at;
  };
  std::vector<Place> places;
  for (VEXBrpNode* name : names)
    if (VEXMathPoint at; !_taken.contains(name) && VEXXHContext::Run([&] { name->GetCell()->GetCentre(at); }))
      places.push_back({name, at});
  using Pair = std::tuple<double, std::size_t, std::size_t>; // distance, cell, place
  std::priority_queue<Pair, std::vector<Pair>, std::greater<>> pairs;
  std::vector<VEXMathPoint> centres(cells.size());
  const auto findNearest = [&](std::size_t cell) {
    Pair nearest(limit, cell, places.size());
    for (std::size_t i = 0; i < places.size(); ++i)
      if (const double distance = places[i].at.DistanceTo(centres[cell]);
          places[i].name && distance < std::get<0>(nearest))
        nearest = {distance, cell, i};
    if (std::get<2>(nearest) < places.size())
      pairs.push(nearest);
  };
  for (std::size_t i = 0; i < cells.size(); ++i)
    if (!cells[i]->name && VEXXHContext::Run([&] { cells[i]->cell->GetCentre(centres[i]); }))
      findNearest(i);
  while (!pairs.empty()) {
    const auto [distance, cell, place] = pairs.top();
    pairs.pop();
    if (places[place].name)
      Take(std::exchange(places[place].name, nullptr), *cells[cell]);
    else
      findNearest(cell);
  }
}
