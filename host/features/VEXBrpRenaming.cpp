#include "VEXBrpRenaming.h"

#include <algorithm>
#include <map>
#include <queue>

#include "VEXPartTolerance.h"
#include "VEXSpecObject.h"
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
    for (const int dimension : {1, 2})
      KeepPlaces(dimension);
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

/// Whether there are as many cells as before, each with the same borders in their order.
bool VEXBrpRenaming::HangsTogether() const {
  const auto isPair = [](const NewCell& made, const VEXBrpNode* name) {
    return name->GetCell() && made.cell->GetDimension() == name->GetDimension();
  };
  const auto present = std::find_if(_names.begin(), _names.end(), [](const auto* name) { return !name->GetCell(); });
  if (!std::equal(_cells.begin(), _cells.end(), _names.begin(), present, isPair))
    return false;
  std::map<const VEXCell*, std::size_t> former, now;
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    former[_names[i]->GetCell()] = i;
    now[_cells[i].cell] = i;
  }
  const auto bordersOf = [](const VEXCell* cell, const std::map<const VEXCell*, std::size_t>& order) {
    std::set<std::size_t> borders;
    for (const VEXCellIterator::Entry& border : cell->GetBorders()) {
      const auto known = order.find(border.cell); // a former cell may have been given others meanwhile
      borders.insert(known == order.end() ? order.size() : known->second);
    }
    return borders;
  };
  for (std::size_t i = 0; i < _cells.size(); ++i)
    if (bordersOf(_names[i]->GetCell(), former) != bordersOf(_cells[i].cell, now))
      return false;
  return true;
}

/// Whether most of the faces that lie exactly where there was one have another one's place. Those of one size may have
/// moved on in their row.
bool VEXBrpRenaming::AreExchanged() const {
  const auto isFace = [](const NewCell& made) { return made.cell->GetDimension() == 2; };
  if (std::count_if(_cells.begin(), _cells.end(), isFace) < 2)
    return false;
  std::vector<std::pair<VEXCellPlace, VEXCellPlace>> faces; // former and new ones
  for (std::size_t i = 0; i < _cells.size(); ++i)
    if (isFace(_cells[i]))
      faces.emplace_back(_names[i]->GetCell(), _cells[i].cell);
  const double near = VEXToleranceOf(_cells.front().cell).GetResolution();
  int exchanged = 0;
  for (const auto& [former, now] : faces)
    if (former.IsSame(now))
      --exchanged;
    else if (std::abs(former.GetSize() - now.GetSize()) > near &&
             std::any_of(faces.begin(), faces.end(),
                         [&now = now](const auto& other) { return other.first.IsSame(now); }))
      ++exchanged;
  return exchanged > 0;
}

/// What a feature builds by itself has the same cells in the same order, wherever they lie, unless its faces have
/// changed places. So has a body that was only moved. Where a hand has changed a shape the nearest cells tell enough.
bool VEXBrpRenaming::KeepOrder(const VEXBrpScope& scope) {
  if (!HangsTogether())
    return false;
  const bool isMoved = IsMoved();
  if (!isMoved && AreExchanged())
    return false;
  for (std::size_t i = 0; i < _cells.size() && (isMoved || scope.GetFeature()->HasBuild()); ++i)
    Take(_names[i], _cells[i]);
  return true;
}

/// Edges or faces that lie where a former one did go on as that.
void VEXBrpRenaming::KeepPlaces(int dimension) {
  FormerPlaces former;
  NewPlaces now;
  for (NewCell& made : _cells)
    if (!made.name && made.former.empty() && made.cell->GetDimension() == dimension)
      now.emplace_back(&made, made.cell);
  for (VEXBrpNode* name : now.empty() ? Names() : _names)
    if (name->GetCell() && name->GetDimension() == dimension)
      former.emplace_back(name, name->GetCell());
  for (const auto& [name, before] : former) // most are as they were, and need no search
    for (const auto& [made, after] : now)
      if (!made->name && !_taken.contains(name) && before.IsSame(after))
        Take(name, *made);
  constexpr double aLittle = 0.03; // of the smaller one's size: what follows others has moved meanwhile
  TakeCommon(former, now, 0);
  TakeCommon(former, now, aLittle);
  FindPieces(former, now);
}

/// Those that have most in common first, and of these the largest: what an opening leaves of a border comes before the
/// borders of the opening.
void VEXBrpRenaming::TakeCommon(const FormerPlaces& former, const NewPlaces& now, double reach) {
  struct Pair {
    double common, size;
    VEXBrpNode* name;
    NewCell* made;
  };
  std::vector<Pair> pairs;
  for (const auto& [name, before] : former)
    for (const auto& [made, after] : now)
      if (const double far = reach * std::min(before.GetSize(), after.GetSize());
          !made->name && !_taken.contains(name) && before.IsNear(after, far))
        if (const double common = before.GetCommonPart(after, far); common > 0.5)
          pairs.push_back({common, std::min(before.GetSize(), after.GetSize()), name, made});
  std::stable_sort(pairs.begin(), pairs.end(), [](const Pair& a, const Pair& b) {
    return std::pair(a.common, a.size) > std::pair(b.common, b.size);
  });
  for (const Pair& pair : pairs)
    Take(pair.name, *pair.made);
}

/// What lies on a former cell is a piece of it; what former ones lie on was put together from them, and they stand for
/// nothing else.
void VEXBrpRenaming::FindPieces(const FormerPlaces& former, const NewPlaces& now) {
  for (const auto& [name, before] : former)
    for (const auto& [made, after] : now)
      if (before.IsNear(after) &&
          ((!made->name && after.GetPartOn(before) == 1) || (!_taken.contains(name) && before.GetPartOn(after) == 1))) {
        made->former.push_back(name);
        _taken.insert(name);
      }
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
  if (cells.size() == 1 && names.size() == 1 && limit == VEXMathInfinite) { // the middle of a solid is long to find
    Take(names.front(), *cells.front());
    return;
  }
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
