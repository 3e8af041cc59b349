#include "VEXKyCstMatchPull.h"

#include <algorithm>
#include <valarray>

#include "VEXDiaNoEngine.h"
#include "VEXKyCstMatchedShape.h"
#include "VEXKyNurbsComparison.h"

namespace {

/// The control points of a surface as they were, and as a hand has pulled them.
class Pull {
public:
  Pull(const VEXNurbsSurface& from, const VEXNurbsSurface& to, const std::vector<VEXKyMatchedBorder>& borders)
      : _surface(from), _borders(borders), _from(ReadNet(from)), _to(ReadNet(to)) {}
  bool IsOfTheWhole() const;
  VEXVar<VEXNurbsSurface> Stop(); // null: it has taken none that is held, or the whole surface

private:
  struct Place { // in the net
    int i, j;
  };
  struct Hold {   // of a control point
    Place border; // beside it on the borders
    int borders = 0;
    bool isFirm = false; // it lies on one itself
  };
  static VEXMathGridOfPoints ReadNet(const VEXNurbsSurface&);
  Hold FindHold(const Place&) const;
  double GetKnot(const Place&, bool isAlongU) const;
  bool LeadsOff(const Place&) const;
  double GetShare(const Place&, int di, int dj) const;

  static constexpr double hair = 1e-6;
  const VEXNurbsSurface& _surface;
  const std::vector<VEXKyMatchedBorder>& _borders;
  VEXMathGridOfPoints _from, _to;
};

VEXMathGridOfPoints Pull::ReadNet(const VEXNurbsSurface& surface) {
  VEXMathGridOfPoints net(surface.GetKnotVectorU()->GetNumberOfVertices(),
                          surface.GetKnotVectorV()->GetNumberOfVertices());
  for (int i = 0; i < net.GetNbRows(); ++i)
    for (int j = 0; j < net.GetNbColumns(); ++j)
      surface.GetOneControlPoint(i + 1, j + 1, net(i, j));
  return net;
}

/// Nothing rests; or little does, and all was turned, mirrored, stretched or sheared about that: the new coordinates
/// are linear in the old ones.
bool Pull::IsOfTheWhole() const {
  const int count = _from.GetNbRows() * _from.GetNbColumns();
  const VEXMathPoint *from = _from.GetPointArray(), *to = _to.GetPointArray();
  int resting = 0;
  for (int k = 0; k < count; ++k)
    resting += from[k].DistanceTo(to[k]) <= hair;
  if (resting == 0 || 2 * resting >= count) // a single row that lies higher than the rest may be pulled aside
    return resting == 0;
  std::vector<std::valarray<double>> known{std::valarray<double>(1 / std::sqrt(count), count)}; // at right angles
  const auto isKnown = [&](const VEXMathPoint* net, double VEXMathPoint::*axis) {
    std::valarray<double> values(count);
    std::transform(net, net + count, std::begin(values), [axis](const VEXMathPoint& at) { return at.*axis; });
    for (const std::valarray<double>& one : known)
      values -= one * (one * values).sum();
    const double unknown = std::sqrt((values * values).sum());
    if (unknown > hair)
      known.push_back(values / unknown);
    return unknown <= hair;
  };
  const auto axes = {&VEXMathPoint::x, &VEXMathPoint::y, &VEXMathPoint::z};
  for (const auto axis : axes)
    isKnown(from, axis);
  return std::all_of(axes.begin(), axes.end(), [&](const auto axis) { return isKnown(to, axis); });
}

Pull::Hold Pull::FindHold(const Place& at) const {
  Hold hold{at};
  for (const auto& [side, rows] : _borders) {
    const int end = side.isHigh ? (side.isAlongU ? _from.GetNbColumns() : _from.GetNbRows()) - 1 : 0;
    const Place border = side.isAlongU ? Place{at.i, end} : Place{end, at.j};
    hold.isFirm = hold.isFirm || _from(border.i, border.j).DistanceTo(_from(at.i, at.j)) <= hair;
    if (std::abs(end - (side.isAlongU ? at.j : at.i)) > rows)
      continue;
    (side.isAlongU ? hold.border.j : hold.border.i) = end;
    ++hold.borders;
  }
  return hold;
}

double Pull::GetKnot(const Place& at, bool isAlongU) const {
  return isAlongU ? _surface.GetKnotVectorU()->ParameterAssociatedToVertexRank(at.i + 1)
                  : _surface.GetKnotVectorV()->ParameterAssociatedToVertexRank(at.j + 1);
}

/// Matches would take back what goes off the surface.
bool Pull::LeadsOff(const Place& at) const {
  constexpr double little = 0.2; // of a pull
  const Place border = FindHold(at).border;
  const VEXMathVector pull = _to(at.i, at.j) - _from(at.i, at.j);
  VEXMathDirection normal;
  return _surface.EvalNormal(_surface.CreateParam(GetKnot(border, true), GetKnot(border, false)), normal) &&
         (pull ^ normal).Norm() < little * pull.Norm();
}

/// How much of its way a control point can go until it is too near to its neighbour: it keeps a part of the room
/// between that one and the one across. In corners that is more, so that nets stay small.
double Pull::GetShare(const Place& at, int di, int dj) const {
  const auto find = [&](int i, int j) { // beyond the net it is the last one
    return Place{std::clamp(at.i + i, 0, _from.GetNbRows() - 1), std::clamp(at.j + j, 0, _from.GetNbColumns() - 1)};
  };
  const Place next = find(di, dj), across = find(-di, -dj);
  if (FindHold(next).borders == 0)
    return 1;
  const auto knot = [&](const Place& place) { return GetKnot(place, di != 0); };
  const double part = (FindHold(at).borders == 1 ? 0.4 : 0.67) * (knot(next) - knot(at)) / (knot(next) - knot(across));
  const VEXMathVector width = _from(next.i, next.j) - _from(across.i, across.j);
  const auto room = [&](const VEXMathGridOfPoints& net) { return (net(next.i, next.j) - net(at.i, at.j)) * width; };
  const double before = room(_from), after = room(_to), least = std::min(before, part * width.SquareNorm());
  const bool goAlike = before - after <= hair * width.SquareNorm();
  return goAlike || after >= least ? 1 : (before - least) / (before - after);
}

/// All go the same share: if some stayed behind, what is one point would be torn open.
VEXVar<VEXNurbsSurface> Pull::Stop() {
  if (IsOfTheWhole())
    return {};
  std::vector<Place> firm, held;
  for (int i = 0; i < _from.GetNbRows(); ++i)
    for (int j = 0; j < _from.GetNbColumns(); ++j)
      if (_from(i, j).DistanceTo(_to(i, j)) > hair) {
        const Hold hold = FindHold({i, j});
        if (hold.isFirm || hold.borders > 0)
          (hold.isFirm ? firm : held).push_back({i, j});
      }
  if (firm.empty() && held.empty())
    return {};
  const auto putBack = [this](const Place& at) { _to(at.i, at.j) = _from(at.i, at.j); };
  std::for_each(firm.begin(), firm.end(), putBack);
  if (std::all_of(held.begin(), held.end(), [this](const Place& at) { return LeadsOff(at); }))
    std::for_each(held.begin(), held.end(), putBack);
  double share = 1;
  for (const Place& at : held)
    for (const auto& [di, dj] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}})
      share = std::min(share, GetShare(at, di, dj));
  const VEXVar<VEXNurbsSurface> stopped = VEXKyCstMatchedShape<VEXNurbsSurface>::Copy(_surface);
  for (int i = 0; i < _from.GetNbRows(); ++i)
    for (int j = 0; j < _from.GetNbColumns(); ++j)
      stopped->SetOneControlPoint(i + 1, j + 1, _from(i, j) + (_to(i, j) - _from(i, j)) * share);
  return stopped;
}

} // namespace

bool VEXKyCstMatchPull::IsOfTheWhole(const VEXNurbsSurface& before, const VEXNurbsSurface& pulled) {
  return VEXKyHaveSameFrame(before, pulled) && Pull(before, pulled, {}).IsOfTheWhole();
}

void VEXKyCstMatchPull::Stop(const VEXVar<VEXNurbsSurface>& left, const FindBorders& findBorders,
                             VEXNurbsSurface& pulled) {
  const int step = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number;
  const bool goesOn = _from && _step == step && VEXKyCountMoved(*_from, pulled) <= VEXKyCountMoved(*left, pulled);
  if (!goesOn)
    _from = left;
  _step = step;
  if (!VEXKyHaveSameFrame(*_from, pulled))
    return;
  if (const VEXVar<VEXNurbsSurface> stopped = Pull(*_from, pulled, findBorders()).Stop(); stopped)
    pulled.Set(stopped->GetKernel());
}
