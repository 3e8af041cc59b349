#include "VEXBorderEquations.h"

#include <algorithm>
#include <cmath>

namespace {

std::size_t Entry(int i) { return static_cast<std::size_t>(i); }

using Block = VEXEnvelopeSystem::Block;

Block ToBlock(const gp_Mat& m) {
  return {m(1, 1), m(1, 2), m(1, 3), m(2, 1), m(2, 2), m(2, 3), m(3, 1), m(3, 2), m(3, 3)};
}

/// Whether two control points of a net, by their places, are one point.
bool LieTogether(const Geom_BSplineSurface& net, const std::pair<int, int>& a, const std::pair<int, int>& b) {
  constexpr double near = 1e-6;
  return net.Pole(a.first + 1, a.second + 1).Distance(net.Pole(b.first + 1, b.second + 1)) <= near;
}

/// The sides of a net that are single points, by the places of their control points.
std::vector<std::vector<std::pair<int, int>>> FindPointSides(const Geom_BSplineSurface& net) {
  std::vector<std::vector<std::pair<int, int>>> sides;
  for (const bool isAlongU : {false, true})
    for (const bool isHigh : {false, true}) {
      VEXBorderLine line{};
      line.side = {isAlongU, isHigh};
      std::vector<std::pair<int, int>> places;
      for (int k = 0; k < (isAlongU ? net.NbUPoles() : net.NbVPoles()); ++k)
        places.push_back(line.Find(net, 0, k));
      const auto isNear = [&](const std::pair<int, int>& at) { return LieTogether(net, at, places.front()); };
      if (std::all_of(places.begin(), places.end(), isNear))
        sides.push_back(std::move(places));
    }
  return sides;
}

bool HaveCorners(const std::vector<VEXBorderLine>& lines) {
  return std::any_of(lines.begin(), lines.end(),
                     [&](const VEXBorderLine& line) { return line.side.isAlongU != lines.front().side.isAlongU; });
}

/// Whether the target of a border lets its ends lie together.
bool FollowsRing(const Geom_BSplineSurface& net, const VEXBorderLine& line) {
  const Handle(Geom_BSplineSurface) turned = line.Cut(net);
  const auto findTarget = [&](double at) { return line.target->GetAcross(at, VEXReadBorder(*turned, at, 0)).front(); };
  constexpr double near = 1e-6;
  return (findTarget(turned->VKnot(1)) - findTarget(turned->VKnot(turned->NbVKnots()))).Magnitude() <= near;
}

/// What a control point counts at a place: in the point there, and in each derivative across.
using Share = std::array<double, 4>;

/// The rule for quotients, where the shares are told for each derivative as if the surface weren't rational.
void DivideByWeights(std::vector<Share>& shares, std::size_t orders) {
  constexpr double times[4][4] = {{1}, {1, 1}, {1, 2, 1}, {1, 3, 3, 1}};
  double sums[4] = {};
  for (const Share& share : shares)
    for (std::size_t k = 0; k < orders; ++k)
      sums[k] += share[k];
  for (Share& share : shares)
    for (std::size_t k = 0; k < orders; ++k) {
      for (std::size_t l = 1; l <= k; ++l)
        share[k] -= times[k][l] * sums[l] * share[k - l];
      share[k] /= sums[0];
    }
}

/// From what the control points count across the border and along it.
std::vector<Share> GetShares(const Geom_BSplineSurface& turned, const std::vector<std::vector<double>>& across,
                             const std::vector<double>& along, int first) {
  const bool isRational = turned.IsURational() || turned.IsVRational();
  std::vector<Share> shares;
  shares.reserve(across.size() * along.size());
  for (std::size_t row = 0; row < across.size(); ++row)
    for (std::size_t k = 0; k < along.size(); ++k) {
      const int column = first + static_cast<int>(k) + 1;
      const double factor = isRational ? along[k] * turned.Weight(static_cast<int>(row) + 1, column) : along[k];
      Share& share = shares.emplace_back();
      for (std::size_t order = 0; order < across.size(); ++order)
        share[order] = across[order][row] * factor;
    }
  if (isRational)
    DivideByWeights(shares, across.size());
  return shares;
}

} // namespace

VEXBorderEquations::Numbers::Numbers(const Geom_BSplineSurface& net, const std::vector<VEXBorderLine>& lines)
    : _columns(net.NbVPoles()), _numbers(Entry(net.NbUPoles() * net.NbVPoles()), -1) {
  constexpr int next = -2;
  const int nu = net.NbUPoles(), nv = net.NbVPoles();
  for (const VEXBorderLine& line : lines)
    for (int row = 0; row <= line.match.order; ++row)
      for (int column = 0; column < (line.side.isAlongU ? nu : nv); ++column)
        _numbers[Place(line.Find(net, row, column))] = next;
  for (const auto& side : FindPointSides(net))
    if (std::any_of(side.begin(), side.end(), [&](const auto& at) { return Get(at) != -1; })) {
      for (const auto& at : side)
        _numbers[Place(at)] = _count;
      ++_count;
    }
  for (const VEXBorderLine& line : lines)
    if (!HaveCorners(lines) && FollowsRing(net, line))
      for (int row = 0; row <= line.match.order; ++row) { // where the surface is closed, it stays so
        const auto start = line.Find(net, row, 0), end = line.Find(net, row, (line.side.isAlongU ? nu : nv) - 1);
        if (Get(start) == next && Get(end) == next && LieTogether(net, start, end))
          _numbers[Place(start)] = _numbers[Place(end)] = _count++;
      }
  // Neighbours get near numbers: line after line across the net, but rows that move whole along their border.
  const bool isLong = nu > nv;
  const int length = std::max(nu, nv), width = std::min(nu, nv);
  const auto get = [&](int i, int j) -> int& { return _numbers[Place(isLong ? std::pair(i, j) : std::pair(j, i))]; };
  const auto number = [&](int i, int j) {
    if (get(i, j) == next)
      get(i, j) = _count++;
  };
  const auto movesWhole = [&](int i) { return i < length && get(i, width / 2) != -1; };
  for (int i = 0, end; i < length; i = end) {
    for (end = i + 1; movesWhole(i) && movesWhole(end);)
      ++end;
    if (end - i < width)
      for (int j = 0; j < width; ++j)
        for (int k = i; k < end; ++k)
          number(k, j);
    else
      for (int k = i; k < end; ++k)
        for (int j = 0; j < width; ++j)
          number(k, j);
  }
}

VEXBorderEquations::VEXBorderEquations(const Handle(Geom_BSplineSurface) & net, const std::vector<VEXBorderLine>& lines,
                                       Way way)
    : _net(net), _lines(lines), _way(way), _numbers(*net, lines), _wishes(Entry(_numbers.GetCount())),
      _still(_wishes.size(), way == Way::Rough ? 0 : 0.1) {
  for (std::size_t i = 0; i < lines.size(); ++i)
    VEXAtBorder(i, [&] {
      const Handle(Geom_BSplineSurface) turned = lines[i].Cut(*net);
      if (way == Way::Rough)
        AddWishes(lines[i], turned);
      AddArcs(i, *turned);
    });
  Factorize();
}

/// Each border knows best how far along it a control point lies. How far across it belongs to others, too.
void VEXBorderEquations::AddWishes(const VEXBorderLine& line, const Handle(Geom_BSplineSurface) & turned) {
  constexpr double across = 0.2; // weight; along the border 1
  const VEXBorderRows rows(turned, *line.target, line.match.order);
  const int last = turned->NbVPoles() - 1;
  for (int column = 0; column <= last; ++column) {
    const gp_Vec along(rows.GetPoint(0, std::max(0, column - 1)), rows.GetPoint(0, std::min(last, column + 1)));
    gp_Mat weights;
    weights.SetDiagonal(across, across, across);
    if (const double square = along.SquareMagnitude(); square > gp::Resolution())
      for (int i = 1; i <= 3; ++i)
        for (int j = 1; j <= 3; ++j)
          weights(i, j) += (1 - across) / square * along.Coord(i) * along.Coord(j);
    for (int row = 0; row <= line.match.order; ++row) {
      Wish& wish = _wishes[Entry(_numbers.Get(line.Find(*_net, row, column)))];
      wish.weights += weights;
      wish.force += gp_Vec(turned->Pole(row + 1, column + 1), rows.GetPoint(row, column)).XYZ().Multiplied(weights);
    }
  }
}

void VEXBorderEquations::AddArcs(std::size_t number, const Geom_BSplineSurface& turned) {
  const VEXBorderLine& line = _lines[number];
  const VEXSplineKnots along = VEXKnotsAlong(turned);
  const double low = along.at.front(), high = along.at.back();
  VEXSplineBasis basisAcross(VEXKnotsAcross(turned)), basisAlong(along);
  std::vector<std::vector<double>> across;
  for (int k = 0, first; k <= line.match.order; ++k)
    across.push_back(basisAcross.GetWeights(turned.UKnot(1), first, k));
  LetFollow(line, across);
  const VEXSideReader side(turned, {}, line.match.order);
  VEXBorderReturn fromCorners(line, along.degree);
  for (std::size_t i = 0; i + 1 < along.at.size(); ++i) {
    Arc& arc = _arcs.emplace_back(Arc{number, across.size(), {}, {}});
    std::vector<double> places;
    if (i == 0)
      places.push_back(low);
    for (int k = 0; k <= along.degree; ++k)
      places.push_back(along.at[i] + (k + 0.5) / (along.degree + 1) * (along.at[i + 1] - along.at[i]));
    if (i + 2 == along.at.size())
      places.push_back(high);
    arc.places.reserve(places.size());
    for (const double at : places) {
      const double ratio = (at - low) / (high - low);
      int first;
      const std::vector<double> factors = basisAlong.GetWeights(at, first);
      if (arc.points.empty())
        arc.points = FindPoints(line, first, first + along.degree);
      Place& place =
          arc.places.emplace_back(Place{at, fromCorners.GetYielded(ratio), VEXReadBorder(side, at, line.match.order),
                                        GetWeights(line, ratio), GetShares(turned, across, factors, first)});
      for (std::size_t k = 0; k < across.size(); ++k) // a unit is a move of the row that the derivative sees first
        place.weights[k] /= across[k][k] * across[k][k];
      if (line.match.order > 0 && !line.match.mayFold)
        place.side = line.target->GetSide(at);
      Ask(line, place);
    }
  }
}

/// Rows that lie very close to a border go where it goes: if they lagged behind, the surface would turn aside there. At
/// corners others want something of them, too.
void VEXBorderEquations::LetFollow(const VEXBorderLine& line, const std::vector<std::vector<double>>& across) {
  if (HaveCorners(_lines))
    return;
  const auto [rows, columns] = line.side.isAlongU ? std::pair(_net->NbVPoles(), _net->NbUPoles())
                                                  : std::pair(_net->NbUPoles(), _net->NbVPoles());
  const VEXSplineKnots knots = line.side.isAlongU ? VEXKnotsAlong(*_net) : VEXKnotsAcross(*_net);
  const double close = 0.2 * (knots.at.back() - knots.at.front()) / (rows - 1);
  for (int row = 1; row <= line.match.order; ++row) {
    const double distance = std::pow(across[Entry(row)][Entry(row)], -1.0 / row);
    for (int column = 0; column < columns && distance < close; ++column)
      _still[Entry(_numbers.Get(line.Find(*_net, row, column)))] *= std::pow(distance / close, 2);
  }
}

/// Row by row.
std::vector<VEXBorderEquations::Point> VEXBorderEquations::FindPoints(const VEXBorderLine& line, int first,
                                                                      int last) const {
  std::vector<Point> points;
  for (int row = 0; row <= line.match.order; ++row)
    for (int column = first; column <= last; ++column)
      points.push_back({_numbers.Get(line.Find(*_net, row, column)), Entry(row)});
  return points;
}

std::array<double, 4> VEXBorderEquations::GetWeights(const VEXBorderLine& line, double ratio) const {
  std::array<double, 4> weights = {1e4, 100, 100, 100};
  if (_way == Way::Rough)
    weights = {100, 1, 0.1, 0.1};
  constexpr double atEnds = 100, least = 0.1; // the more others disagree, the less it counts
  const double fromEnd = std::min(ratio, 1 - ratio);
  if (fromEnd <= 0)
    for (double& weight : weights)
      weight *= atEnds;
  if (fromEnd < VEXBorderLine::yielding)
    for (std::size_t order = 0; order < weights.size(); ++order)
      weights[order] *= std::clamp(1 / std::sqrt(line.ends.discords[ratio > 0.5][order]), least, 1.0);
  return weights;
}

/// By what the first derivative across lacks to lead away from the target. Null if it does.
gp_Vec VEXBorderEquations::Place::GetTurnAhead() const {
  if (side.SquareMagnitude() == 0)
    return {};
  constexpr double least = 0.1; // of its length
  const gp_Vec& cross = own.across[1];
  const double length = cross.Magnitude(), missing = least * length - cross * side;
  return missing > 0 ? (cross + side * (2 * missing)).Normalized() * length - cross : gp_Vec();
}

/// A surface that folds back over its target is as tangent to it as one that goes ahead, and would stay so: it is asked
/// for what is right ahead, and to turn there.
///
/// Where the third row lies much farther away than the second one, only the third one is asked for the curvature: this
/// would push the second one about, and leave a kink.
void VEXBorderEquations::Ask(const VEXBorderLine& line, Place& place) {
  VEXBorderJet own = place.own;
  const gp_Vec turn = place.GetTurnAhead();
  if (line.match.order > 0)
    own.across[1] += turn;
  place.demands = line.GetDemands(place.at, own, place.yielded);
  if (turn.SquareMagnitude() > 0) {
    const gp_Vec along = turn / own.across[1].Magnitude(); // the farther, the more it counts
    place.demands.push_back({1, along, along * own.across[1]});
  }
  // Alone, a surface that vanished beside its border, or slid along it, would be tangent to anything: so it counts a
  // little that it goes on as it does. At corners others see to that.
  constexpr double little = 0.05;
  if (line.match.order == 1 && !HaveCorners(_lines))
    for (const gp_Vec axis : {gp_Vec(little, 0, 0), gp_Vec(0, little, 0), gp_Vec(0, 0, little)})
      place.demands.push_back({1, axis, axis * own.across[1]});
  const auto tangent = std::find_if(place.demands.begin(), place.demands.end(),
                                    [](const VEXBorderDemand& demand) { return demand.order == 1; });
  for (VEXBorderDemand& demand : place.demands)
    if (demand.order == 2) {
      const std::size_t columns = place.shares.size() / Entry(line.match.order + 1);
      const auto sumUp = [&](std::size_t row, std::size_t order) {
        double sum = 0;
        for (std::size_t i = row * columns; i < (row + 1) * columns; ++i)
          sum += place.shares[i][order];
        return sum;
      };
      constexpr double usual = 4;
      const double second = sumUp(1, 2), excess = std::abs(second) - usual * std::abs(sumUp(2, 2));
      if (excess <= 0)
        continue;
      const double part = std::copysign(excess, second) / sumUp(1, 1) * (demand.along * tangent->along);
      demand.lower[0] -= tangent->along * part;
      demand.value -= tangent->value * part;
    }
  Miss(place);
}

void VEXBorderEquations::Miss(Place& place) {
  for (std::size_t i = 0; i < place.demands.size(); ++i)
    place.missing[i] = place.demands[i].value - place.demands[i].Read(place.own.across);
}

void VEXBorderEquations::Factorize() {
  std::vector<int> first(Entry(_numbers.GetCount()));
  for (int i = 0; i < _numbers.GetCount(); ++i)
    first[Entry(i)] = i;
  for (const Arc& arc : _arcs) {
    int lowest = _numbers.GetCount();
    for (const Point& point : arc.points)
      lowest = std::min(lowest, point.number);
    for (const Point& point : arc.points)
      first[Entry(point.number)] = std::min(first[Entry(point.number)], lowest);
  }
  _system.emplace(std::move(first));
  for (int point = 0; point < _numbers.GetCount(); ++point)
    _system->Add(point, point, ToBlock(_wishes[Entry(point)].weights));
  KeepShape();
  for (const Arc& arc : _arcs)
    AddToSystem(arc);
  _system->Factorize();
}

/// Control points move as little as they can, and those that lie one behind the other alike: else the lines across the
/// border turn aside until the surface folds.
void VEXBorderEquations::KeepShape() {
  const double alike = _way == Way::Rough ? 3 : 0.1;
  const auto add = [&](int point, int other, double by) {
    _system->Add(std::max(point, other), std::min(point, other), {by, 0, 0, 0, by, 0, 0, 0, by});
  };
  for (int point = 0; point < _numbers.GetCount(); ++point)
    add(point, point, _still[Entry(point)]);
  for (const VEXBorderLine& line : _lines)
    for (int column = 0; column < (line.side.isAlongU ? _net->NbUPoles() : _net->NbVPoles()); ++column)
      for (int row = 0; row < line.match.order; ++row) {
        const int point = _numbers.Get(line.Find(*_net, row, column)),
                  next = _numbers.Get(line.Find(*_net, row + 1, column));
        if (point == next)
          continue;
        add(point, point, alike);
        add(next, next, alike);
        add(point, next, -alike);
      }
}

void VEXBorderEquations::AddToSystem(const Arc& arc) {
  const std::size_t points = arc.points.size();
  std::vector<Block> sums(points * (points + 1) / 2); // of each control point with those before it
  for (const Place& place : arc.places) {
    Block weights[4][4] = {}; // of each derivative with each other one
    for (const VEXBorderDemand& demand : place.demands)
      for (int k = demand.GetLowest(); k <= demand.order; ++k)
        for (int l = demand.GetLowest(); l <= demand.order; ++l) {
          const gp_Vec own = demand.GetAlong(l) * place.weights[Entry(demand.order)], &other = demand.GetAlong(k);
          for (int i = 0; i < 3; ++i)
            for (int j = 0; j < 3; ++j)
              weights[k][l][Entry(3 * i + j)] += own.Coord(i + 1) * other.Coord(j + 1);
        }
    auto sum = sums.begin();
    for (std::size_t m = 0; m < points; ++m) {
      Block forces[4];
      for (std::size_t k = 0; k < arc.orders; ++k) {
        Block force = {};
        for (std::size_t l = k > 0; l < (k > 0 ? arc.orders : 1); ++l) // nothing mixes with the point itself
          for (std::size_t i = 0; i < force.size(); ++i)
            force[i] += weights[k][l][i] * place.shares[m][l];
        forces[k] = force;
      }
      for (std::size_t n = 0; n <= m; ++n, ++sum) {
        Block added = *sum;
        for (std::size_t k = arc.points[n].row; k < arc.orders; ++k)
          for (std::size_t i = 0; i < added.size(); ++i)
            added[i] += forces[k][i] * place.shares[n][k];
        *sum = added;
      }
    }
  }
  auto sum = sums.begin();
  for (std::size_t m = 0; m < points; ++m)
    for (std::size_t n = 0; n <= m; ++n, ++sum) {
      const auto& [xx, xy, xz, yx, yy, yz, zx, zy, zz] = *sum;
      const int own = arc.points[m].number, other = arc.points[n].number;
      if (own >= other)
        _system->Add(own, other, *sum);
      if (own < other || (own == other && m != n))
        _system->Add(other, own, {xx, yx, zx, xy, yy, zy, xz, yz, zz});
    }
}

/// What is missing pulls at the control points.
std::vector<double> VEXBorderEquations::GetForces() const {
  std::vector<double> all(Entry(3 * _numbers.GetCount()));
  for (const Arc& arc : _arcs)
    for (const Place& place : arc.places) {
      gp_Vec forces[4]; // by order
      for (std::size_t i = 0; i < place.demands.size(); ++i) {
        const VEXBorderDemand& demand = place.demands[i];
        const double force = place.weights[Entry(demand.order)] * place.missing[i];
        for (int k = demand.GetLowest(); k <= demand.order; ++k)
          forces[k] += demand.GetAlong(k) * force;
      }
      for (std::size_t m = 0; m < arc.points.size(); ++m) {
        gp_Vec sum;
        for (std::size_t k = arc.points[m].row; k < arc.orders; ++k)
          sum += forces[k] * place.shares[m][k];
        for (int d = 0; d < 3; ++d)
          all[Entry(3 * arc.points[m].number + d)] += sum.Coord(d + 1);
      }
    }
  return all;
}

VEXBorderValues VEXBorderEquations::GetChange(const Arc& arc, const Place& place, const std::vector<double>& moves) {
  VEXBorderValues across;
  for (std::size_t k = 0; k < arc.orders; ++k)
    across.push_back({});
  for (std::size_t m = 0; m < arc.points.size(); ++m) {
    const gp_Vec move = GetMove(moves, arc.points[m].number);
    for (std::size_t k = arc.points[m].row; k < arc.orders; ++k)
      across[k] += move * place.shares[m][k];
  }
  return across;
}

/// How far to go on with such moves so that least is missing.
double VEXBorderEquations::GetBestLength() const {
  double gain = 0, square = 0;
  for (const Arc& arc : _arcs)
    for (const Place& place : arc.places)
      for (std::size_t i = 0; i < place.demands.size(); ++i) {
        const double weight = place.weights[Entry(place.demands[i].order)], got = place.demands[i].Read(place.change);
        gain += weight * got * place.missing[i];
        square += weight * got * got;
      }
  return square > 0 ? gain / square : 0;
}

/// The places go along with the last moves.
void VEXBorderEquations::GoAlong() {
  const std::size_t few = HaveCorners(_lines) ? 2 : 1; // so far nothing that is asked depends on what the border has
  for (Arc& arc : _arcs)
    VEXAtBorder(arc.line, [&] {
      for (Place& place : arc.places) {
        for (std::size_t k = 0; k < arc.orders; ++k)
          place.own.across[k] += place.change[k] * _length;
        arc.orders > few ? Ask(_lines[arc.line], place) : Miss(place);
      }
    });
}

void VEXBorderEquations::Solve() {
  const bool isFirst = _moves.empty();
  if (!isFirst)
    GoAlong();
  std::vector<double> forces = GetForces();
  for (std::size_t point = 0; isFirst && point < _wishes.size(); ++point)
    for (std::size_t d = 0; d < 3; ++d)
      forces[3 * point + d] += _wishes[point].force.Coord(static_cast<int>(d) + 1);
  const std::vector<double> moves = _system->Solve(std::move(forces));
  for (Arc& arc : _arcs)
    for (Place& place : arc.places)
      place.change = GetChange(arc, place, moves);
  _length = isFirst ? 1 : GetBestLength();
  _moves.resize(moves.size());
  for (std::size_t i = 0; i < moves.size(); ++i)
    _moves[i] += _length * moves[i];
}

gp_Vec VEXBorderEquations::GetMove(const std::vector<double>& moves, int point) {
  const double* const move = &moves[Entry(3 * point)];
  return {move[0], move[1], move[2]};
}

Handle(Geom_BSplineSurface) VEXBorderEquations::GetMoved() const {
  const Handle(Geom_BSplineSurface) moved = Handle(Geom_BSplineSurface)::DownCast(_net->Copy());
  for (int i = 0; i < moved->NbUPoles(); ++i)
    for (int j = 0; j < moved->NbVPoles(); ++j)
      if (const int point = _numbers.Get({i, j}); point >= 0)
        moved->SetPole(i + 1, j + 1, moved->Pole(i + 1, j + 1).Translated(GetMove(_moves, point)));
  return moved;
}
