#include "VEXBorderEquations.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace {

std::size_t Entry(int i) { return static_cast<std::size_t>(i); }

VEXEnvelopeSystem::Block ToBlock(const gp_Mat& m) {
  return {m(1, 1), m(1, 2), m(1, 3), m(2, 1), m(2, 2), m(2, 3), m(3, 1), m(3, 2), m(3, 3)};
}

/// The sides of a net that are single points, by the places of their control points.
std::vector<std::vector<std::pair<int, int>>> FindPointSides(const Geom_BSplineSurface& net) {
  std::vector<std::vector<std::pair<int, int>>> sides;
  for (const bool exchanges : {false, true})
    for (const bool atHigh : {false, true}) {
      VEXBorderLine line{};
      line.turn = {exchanges, atHigh, false};
      std::vector<std::pair<int, int>> places;
      for (int k = 0; k < (exchanges ? net.NbUPoles() : net.NbVPoles()); ++k)
        places.push_back(line.Find(net, 0, k));
      const auto isNear = [&](const std::pair<int, int>& at) {
        constexpr double near = 1e-6;
        const auto& [u, v] = places.front();
        return net.Pole(at.first + 1, at.second + 1).Distance(net.Pole(u + 1, v + 1)) <= near;
      };
      if (std::all_of(places.begin(), places.end(), isNear))
        sides.push_back(std::move(places));
    }
  return sides;
}

/// What the control points count in a rational surface, where they are told for each derivative as if it were none: the
/// rule for quotients.
void DivideByWeights(std::array<std::vector<double>, 4>& factors, std::size_t orders) {
  constexpr double times[4][4] = {{1}, {1, 1}, {1, 2, 1}, {1, 3, 3, 1}};
  double sums[4];
  for (std::size_t k = 0; k < orders; ++k) {
    sums[k] = std::accumulate(factors[k].begin(), factors[k].end(), 0.0);
    for (std::size_t m = 0; m < factors[k].size(); ++m) {
      for (std::size_t l = 1; l <= k; ++l)
        factors[k][m] -= times[k][l] * sums[l] * factors[k - l][m];
      factors[k][m] /= sums[0];
    }
  }
}

} // namespace

VEXBorderEquations::Numbers::Numbers(const Geom_BSplineSurface& net, const std::vector<VEXBorderLine>& lines)
    : _columns(net.NbVPoles()), _numbers(Entry(net.NbUPoles() * net.NbVPoles()), -1) {
  constexpr int next = -2;
  const int nu = net.NbUPoles(), nv = net.NbVPoles();
  for (const VEXBorderLine& line : lines)
    for (int row = 0; row <= line.match.order; ++row)
      for (int column = 0; column < (line.turn.exchanges ? nu : nv); ++column)
        _numbers[Place(line.Find(net, row, column))] = next;
  for (const auto& side : FindPointSides(net))
    if (std::any_of(side.begin(), side.end(), [&](const auto& at) { return Get(at) != -1; })) {
      for (const auto& at : side)
        _numbers[Place(at)] = _count;
      ++_count;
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
                                       Start start, std::size_t& atFault)
    : _net(net), _lines(lines), _start(start), _atFault(atFault), _numbers(*net, lines),
      _wishes(Entry(_numbers.GetCount())) {
  for (_atFault = 0; _atFault < lines.size(); ++_atFault) {
    const Handle(Geom_BSplineSurface) turned = lines[_atFault].Cut(*net);
    if (start != Start::AsItIs)
      AddWishes(lines[_atFault], turned);
    AddPlaces(_atFault, *turned);
  }
  _atFault = 0;
  constexpr double stays = 0.1; // weight
  if (start == Start::AsItIs)
    for (Wish& wish : _wishes)
      wish.weights.SetDiagonal(stays, stays, stays);
  Factorize();
}

/// Each border knows best how far along it a control point lies. How far across it belongs to others, too.
void VEXBorderEquations::AddWishes(const VEXBorderLine& line, const Handle(Geom_BSplineSurface) & turned) {
  constexpr double across = 0.1; // weight; along the border 1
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

void VEXBorderEquations::AddPlaces(std::size_t number, const Geom_BSplineSurface& turned) {
  const VEXBorderLine& line = _lines[number];
  const int order = line.match.order;
  const VEXSplineKnots along = VEXKnotsAlong(turned);
  const double low = along.at.front(), high = along.at.back();
  VEXSplineBasis basisAcross(VEXKnotsAcross(turned)), basisAlong(along);
  std::vector<std::vector<double>> across;
  for (int k = 0, first; k <= order; ++k)
    across.push_back(basisAcross.GetWeights(turned.UKnot(1), first, k));
  const VEXSideReader side(turned, {}, order);
  std::vector<double> places = {low, high};
  for (std::size_t arc = 0; arc + 1 < along.at.size(); ++arc)
    for (int k = 0; k <= along.degree; ++k)
      places.push_back(along.at[arc] + (k + 0.5) / (along.degree + 1) * (along.at[arc + 1] - along.at[arc]));
  for (const double at : places) {
    const double ratio = (at - low) / (high - low);
    Place place{number, at, ratio, VEXReadBorder(side, at, order), GetWeights(line, ratio), {}, {}, {}, {}};
    int first;
    const std::vector<double> factors = basisAlong.GetWeights(at, first);
    for (int row = 0; row <= order; ++row)
      for (std::size_t k = 0; k < factors.size(); ++k) {
        place.points.push_back(_numbers.Get(line.Find(*_net, row, first + static_cast<int>(k))));
        const double weight = turned.Weight(row + 1, first + static_cast<int>(k) + 1);
        for (std::size_t d = 0; d < across.size(); ++d)
          place.factors[d].push_back(across[d][Entry(row)] * factors[k] * weight);
      }
    if (turned.IsURational() || turned.IsVRational())
      DivideByWeights(place.factors, across.size());
    for (std::size_t d = 0; d < across.size(); ++d) // a unit is a move of the row that the derivative sees first
      place.weights[d] /= across[d][d] * across[d][d];
    place.demands = line.GetDemands(at, ratio, place.own, along.degree);
    place.missing.resize(place.demands.size());
    Miss(place, place.own);
    _places.push_back(std::move(place));
  }
}

std::array<double, 4> VEXBorderEquations::GetWeights(const VEXBorderLine& line, double ratio) const {
  std::array<double, 4> weights = {1e4, 100, 10, 10};
  if (_start == Start::Rough)
    weights = {100, 1, 0.1, 0.1};
  constexpr double atEnds = 100, whereItYields = 0.01;
  const double fromEnd = std::min(ratio, 1 - ratio);
  if (fromEnd <= 0)
    for (double& weight : weights)
      weight *= atEnds;
  if (fromEnd < VEXBorderLine::yielding)
    for (int order = line.ends.Count(ratio); order < 4; ++order)
      weights[Entry(order)] *= whereItYields;
  return weights;
}

void VEXBorderEquations::Miss(Place& place, const VEXBorderJet& jet) const {
  for (std::size_t i = 0; i < place.demands.size(); ++i)
    place.missing[i] += place.demands[i].value - place.demands[i].along * jet.across[Entry(place.demands[i].order)];
}

void VEXBorderEquations::Factorize() {
  std::vector<int> first(Entry(_numbers.GetCount()));
  for (int i = 0; i < _numbers.GetCount(); ++i)
    first[Entry(i)] = i;
  for (const Place& place : _places) {
    int lowest = std::numeric_limits<int>::max();
    for (const int point : place.points)
      lowest = point >= 0 ? std::min(lowest, point) : lowest;
    for (const int point : place.points)
      if (point >= 0)
        first[Entry(point)] = std::min(first[Entry(point)], lowest);
  }
  _system.emplace(first);
  for (int point = 0; point < _numbers.GetCount(); ++point)
    _system->Add(point, point, ToBlock(_wishes[Entry(point)].weights));
  for (const Place& place : _places)
    AddToSystem(place);
  _system->Factorize();
}

void VEXBorderEquations::AddToSystem(const Place& place) {
  std::array<VEXEnvelopeSystem::Block, 4> weights{};
  for (const VEXBorderDemand& demand : place.demands)
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        weights[Entry(demand.order)][Entry(3 * i + j)] +=
            place.weights[Entry(demand.order)] * demand.along.Coord(i + 1) * demand.along.Coord(j + 1);
  const std::size_t orders = place.own.across.size();
  for (std::size_t m = 0; m < place.points.size(); ++m)
    for (std::size_t n = 0; n <= m; ++n) {
      if (place.points[m] < 0 || place.points[n] < 0)
        continue;
      const auto [low, high] = std::minmax(place.points[m], place.points[n]);
      const double times = low == high && m != n ? 2 : 1;
      VEXEnvelopeSystem::Block sum{};
      for (std::size_t k = 0; k < orders; ++k)
        if (const double factor = times * place.factors[k][m] * place.factors[k][n]; factor != 0)
          for (std::size_t i = 0; i < sum.size(); ++i)
            sum[i] += weights[k][i] * factor;
      _system->Add(high, low, sum);
    }
}

void VEXBorderEquations::Solve() {
  std::vector<double> right;
  for (const Wish& wish : _wishes)
    right.insert(right.end(), {wish.force.X(), wish.force.Y(), wish.force.Z()});
  for (const Place& place : _places)
    for (std::size_t i = 0; i < place.demands.size(); ++i) {
      const std::size_t order = Entry(place.demands[i].order);
      const gp_Vec force = place.demands[i].along * (place.weights[order] * place.missing[i]);
      for (std::size_t m = 0; m < place.CountSeen(order); ++m)
        if (const int point = place.points[m]; point >= 0)
          for (int d = 0; d < 3; ++d)
            right[Entry(3 * point + d)] += place.factors[order][m] * force.Coord(d + 1);
    }
  const std::vector<double>& moves = _moves.emplace_back(_system->Solve(std::move(right)));
  ++_rounds;

  for (Place& place : _places) {
    _atFault = place.line;
    VEXBorderJet jet = place.own;
    for (std::size_t k = 0; k < jet.across.size(); ++k)
      for (std::size_t m = 0; m < place.CountSeen(k); ++m)
        if (const int point = place.points[m]; point >= 0)
          jet.across[k] += GetMove(moves, point) * place.factors[k][m];
    if (jet.across.size() > 2 && _rounds <= 2) // lower orders don't depend on what the border has, later it stays
      place.demands = _lines[place.line].GetDemands(place.at, place.ratio, jet, GetDegreeAlong(_lines[place.line]));
    Miss(place, jet);
  }
}

gp_Vec VEXBorderEquations::GetMove(const std::vector<double>& moves, int point) {
  const double* const move = &moves[Entry(3 * point)];
  return {move[0], move[1], move[2]};
}

Handle(Geom_BSplineSurface) VEXBorderEquations::GetMoved(int round) const {
  const Handle(Geom_BSplineSurface) moved = Handle(Geom_BSplineSurface)::DownCast(_net->Copy());
  for (int i = 0; i < moved->NbUPoles(); ++i)
    for (int j = 0; j < moved->NbVPoles(); ++j)
      if (const int point = _numbers.Get({i, j}); point >= 0)
        moved->SetPole(i + 1, j + 1, moved->Pole(i + 1, j + 1).Translated(GetMove(_moves[Entry(round - 1)], point)));
  return moved;
}
