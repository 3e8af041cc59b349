#include "VEXBorderSolution.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "VEXBorderRows.h"
#include "VEXEnvelopeSystem.h"
#include "VEXKernelGuard.h"
#include "VEXSplineDegree.h"

void VEXSurfaceTurn::Apply(const Handle(Geom_BSplineSurface) & surface) const {
  if (exchanges)
    surface->ExchangeUV();
  if (reversesU)
    surface->UReverse();
  if (reversesV)
    surface->VReverse();
}

void VEXSurfaceTurn::Undo(const Handle(Geom_BSplineSurface) & surface) const {
  if (reversesV)
    surface->VReverse();
  if (reversesU)
    surface->UReverse();
  if (exchanges)
    surface->ExchangeUV();
}

namespace {

using Net = Handle(Geom_BSplineSurface);

/// The part of a border, from a corner where targets disagree, in which it gives way. That is seen a little farther.
constexpr double Yielding = 0.8 * VEXBorderEnds::beside;

std::size_t Index(int i) { return static_cast<std::size_t>(i); }

Net CopyOf(const Net& net) { return Handle(Geom_BSplineSurface)::DownCast(net->Copy()); }

/// A border as the solution sees it.
struct Line : VEXMatchedBorder {
  std::vector<VEXFitBreak> breaks;
  VEXBorderEnds ends;

  Net Turn(const Net& net) const {
    const Net turned = CopyOf(net);
    turn.Apply(turned);
    return turned;
  }
  /// The place in the net, from 0 on, of a control point that lies in such a row beside the border.
  std::pair<int, int> Find(const Net& net, int row, int column) const {
    const int nu = net->NbUPoles(), nv = net->NbVPoles();
    const int across = turn.reversesU ? (turn.exchanges ? nv : nu) - 1 - row : row;
    const int along = turn.reversesV ? (turn.exchanges ? nu : nv) - 1 - column : column;
    return turn.exchanges ? std::pair(along, across) : std::pair(across, along);
  }
};
using Lines = std::vector<Line>;

// Corners

/// Where two borders meet: at which end of each.
struct Corner {
  Line *a, *b;
  int endOfA, endOfB;
};

std::vector<Corner> FindCorners(Lines& lines) {
  std::vector<Corner> corners;
  for (Line& a : lines)
    for (Line& b : lines)
      if (!a.turn.exchanges && b.turn.exchanges)
        corners.push_back({&a, &b, b.turn.reversesU != a.turn.reversesV, a.turn.reversesU != b.turn.reversesV});
  return corners;
}

/// A target near a corner, at parts of the border from there on.
class Leaving {
public:
  Leaving(const Line& line, const Net& net, int end) : _line(line), _turned(line.Turn(net)), _end(end) {
    const double low = _turned->VKnot(1), high = _turned->VKnot(_turned->NbVKnots());
    _start = end ? high : low;
    _length = end ? low - high : high - low;
    _width = _turned->UKnot(_turned->NbUKnots()) - _turned->UKnot(1);
    VEXBorderJet own = VEXReadBorder(*_turned, _start, std::max(1, GetOrder()));
    _along = own.along;
    _across = line.target->GetAcross(_start, own);
    if (_across.size() < 2)
      _across.push_back(own.across[1]);
    double scale = 1;
    for (gp_Vec& derivative : _across)
      derivative *= std::exchange(scale, scale * _width);
  }
  int GetOrder() const { return std::min(_line.match.order, _line.target->GetHighestOrder()); }
  double At(double ratio) const { return _start + ratio * _length; }
  const gp_Vec& GetPoint() const { return _across[0]; }

  /// Where the surface leaves the corner across the border.
  gp_Vec GoAcross(double ratio) const {
    gp_Vec point = _across[0];
    double factor = 1;
    for (std::size_t k = 1; k < _across.size(); ++k)
      point += _across[k] * (factor *= ratio / static_cast<double>(k));
    return point;
  }
  /// The point of the target next to one.
  gp_Vec GoAlong(double ratio, const gp_Vec& near) const {
    return _line.target->GetAcross(At(ratio), {{near}, _along}).front();
  }
  std::vector<VEXBorderDemand> GetDemands(double ratio, const VEXBorderJet& own, int order) const {
    return _line.target->GetDemands(At(ratio), own, order);
  }
  const VEXBorderMatch& GetMatch() const { return _line.match; }

private:
  const Line& _line;
  Net _turned;
  int _end;
  double _start, _length, _width;
  gp_Vec _along;
  std::vector<gp_Vec> _across;
};

/// The orders of continuity that two targets let a surface have at the corner between them.
int CountAgreed(const Leaving& a, const Leaving& b) {
  constexpr double step = 1e-3;
  const auto wayAlong = [](const Leaving& one, const Leaving& other) {
    gp_Vec at[4];
    for (int k = 0; k < 4; ++k)
      at[k] = one.GoAlong(k * step, other.GoAcross(k * step));
    return VEXBorderJet{{at[0],
                         (at[0] * -3 + at[1] * 4 - at[2]) / (2 * step),
                         (at[0] * 2 - at[1] * 5 + at[2] * 4 - at[3]) / (step * step),
                         {}},
                        {}};
  };
  const VEXBorderJet ways[] = {wayAlong(a, b), wayAlong(b, a)};
  const auto& [alongA, alongB] = ways;
  if ((alongA.across[0] - alongB.across[0]).Magnitude() > a.GetMatch().allowed[0])
    return 0;
  const gp_Vec normal = alongA.across[1].Crossed(alongB.across[1]).Normalized();
  double bends[2] = {};
  int agreed = 4;
  for (const int k : {0, 1}) {
    const Leaving& one = k ? b : a;
    const VEXBorderJet& way = ways[1 - k]; // the other border leads across this one
    const double length = way.across[1].Magnitude();
    const int order = std::min(one.GetOrder(), 2);
    const std::vector<VEXBorderDemand> here = one.GetDemands(0, way, order), next = one.GetDemands(step, way, order);
    for (std::size_t i = 0; i < here.size(); ++i) {
      const gp_Vec& derivative = way.across[Index(here[i].order)];
      const double error = std::abs(here[i].along * derivative - here[i].value) / std::pow(length, here[i].order);
      if (here[i].order > 0 && error > one.GetMatch().allowed[Index(here[i].order)])
        agreed = std::min(agreed, here[i].order);
      if (here[i].order == 1)
        bends[k] += here[i].along * normal * ((next[i].along - here[i].along) * derivative) / step;
    }
  }
  const double shorter = std::min(alongA.across[1].Magnitude(), alongB.across[1].Magnitude());
  if (a.GetOrder() > 0 && b.GetOrder() > 0 &&
      std::abs(bends[0] - bends[1]) * VEXBorderEnds::beside / shorter > a.GetMatch().allowed[1])
    agreed = std::min(agreed, 1);
  return agreed;
}

// Equations

/// The control points that may move, numbered. A side that is a single point is one.
class Numbers {
public:
  Numbers(const Net& net, const Lines& lines)
      : _nu(net->NbUPoles()), _nv(net->NbVPoles()), _numbers(Index(_nu * _nv), -1) {
    constexpr int unnumbered = -2;
    for (const Line& line : lines)
      for (int row = 0; row <= line.match.order; ++row)
        for (int column = 0; column < (line.turn.exchanges ? _nu : _nv); ++column)
          At(line.Find(net, row, column)) = unnumbered;
    for (const auto& point : FindPoints(net))
      if (std::any_of(point.begin(), point.end(), [&](const auto& at) { return At(at) != -1; })) {
        for (const auto& at : point)
          At(at) = _count;
        ++_count;
      }
    const bool isLong = _nu > _nv; // neighbours get near numbers
    for (int i = 0; i < std::max(_nu, _nv); ++i)
      for (int j = 0; j < std::min(_nu, _nv); ++j)
        if (int& number = At(isLong ? std::pair(i, j) : std::pair(j, i)); number == unnumbered)
          number = _count++;
  }
  int GetCount() const { return _count; }
  int Get(const std::pair<int, int>& at) const { return _numbers[Index(at.first * _nv + at.second)]; }

private:
  int& At(const std::pair<int, int>& at) { return _numbers[Index(at.first * _nv + at.second)]; }
  static std::vector<std::vector<std::pair<int, int>>> FindPoints(const Net& net) {
    std::vector<std::vector<std::pair<int, int>>> points;
    for (const bool exchanges : {false, true})
      for (const bool atHigh : {false, true}) {
        Line side{};
        side.turn = {exchanges, atHigh, false};
        const int length = exchanges ? net->NbUPoles() : net->NbVPoles();
        std::vector<std::pair<int, int>> places;
        double size = 0;
        for (int k = 0; k < length; ++k) {
          places.push_back(side.Find(net, 0, k));
          size = std::max(size, net->Pole(places[0].first + 1, places[0].second + 1)
                                    .Distance(net->Pole(places.back().first + 1, places.back().second + 1)));
        }
        if (size <= 1e-6)
          points.push_back(std::move(places));
      }
    return points;
  }

  int _nu, _nv, _count = 0;
  std::vector<int> _numbers;
};

/// Where a border is asked: how its point and its derivatives across follow from the moves of control points.
struct Place {
  const Line* line;
  double at;
  std::array<double, 4> weights;
  VEXBorderJet own;
  std::vector<int> points;
  std::vector<std::vector<double>> factors; // for each order, of each of these points
  std::vector<double> missing;              // of each demand, and what counts again for it
  std::vector<VEXBorderDemand> demands;
};

class Equations {
public:
  Equations(const Net& net, const Lines& lines, bool isFirst) : _net(net), _numbers(net, lines) {
    _wish.resize(Index(3 * _numbers.GetCount()));
    _wishWeights.resize(Index(_numbers.GetCount()));
    for (const Line& line : lines) {
      const Net turned = line.Turn(net);
      if (isFirst)
        AddWishes(line, turned, lines);
      AddPlaces(line, turned);
    }
    if (!isFirst)
      std::fill(_wishWeights.begin(), _wishWeights.end(), 1);
    Factorize();
  }

  /// Once more; what was missing in the rounds before counts again.
  void Solve() {
    std::vector<double> right = _wish;
    for (const Place& place : _places)
      for (std::size_t i = 0; i < place.demands.size(); ++i) {
        const VEXBorderDemand& demand = place.demands[i];
        const gp_Vec force = demand.along * (place.weights[Index(demand.order)] * place.missing[i]);
        for (std::size_t m = 0; m < place.points.size(); ++m)
          if (const int point = place.points[m]; point >= 0)
            for (int d = 0; d < 3; ++d)
              right[Index(3 * point + d)] += place.factors[Index(demand.order)][m] * force.Coord(d + 1);
      }
    _moves = _system->Solve(right);
    for (Place& place : _places)
      Miss(place);
  }

  Net GetMoved() const {
    const Net moved = CopyOf(_net);
    for (int i = 0; i < moved->NbUPoles(); ++i)
      for (int j = 0; j < moved->NbVPoles(); ++j)
        if (const int point = _numbers.Get({i, j}); point >= 0)
          moved->SetPole(i + 1, j + 1, moved->Pole(i + 1, j + 1).Translated(GetMove(point)));
    return moved;
  }

private:
  gp_Vec GetMove(int point) const {
    const double* const move = &_moves[Index(3 * point)];
    return {move[0], move[1], move[2]};
  }

  /// Each border wishes its rows where it would put them alone.
  void AddWishes(const Line& line, const Net& turned, const Lines& lines) {
    const VEXBorderRows rows(turned, *line.target, line.match.order);
    for (int row = 0; row <= line.match.order; ++row)
      for (int column = 0; column < turned->NbVPoles(); ++column) {
        const auto at = line.Find(_net, row, column);
        const int point = _numbers.Get(at);
        constexpr double farther = 0.1;
        const double weight = IsNearer(at, row, lines) ? farther : 1;
        const gp_Vec way(turned->Pole(row + 1, column + 1), rows.GetPoint(row, column));
        _wishWeights[Index(point)] += weight;
        for (int d = 0; d < 3; ++d)
          _wish[Index(3 * point + d)] += weight * way.Coord(d + 1);
      }
  }
  /// Whether a control point lies nearer to another border than by so many rows.
  bool IsNearer(const std::pair<int, int>& at, int rows, const Lines& lines) const {
    return std::any_of(lines.begin(), lines.end(), [&](const Line& line) {
      for (int row = 0; row < std::min(rows, line.match.order + 1); ++row)
        if (const auto place = line.Find(_net, row, 0);
            line.turn.exchanges ? place.second == at.second : place.first == at.first)
          return true;
      return false;
    });
  }

  void AddPlaces(const Line& line, const Net& turned) {
    const int order = line.match.order;
    const VEXSplineKnots along = VEXKnotsAlong(*turned);
    VEXSplineBasis basisAcross(VEXKnotsAcross(*turned)), basisAlong(along);
    std::vector<std::vector<double>> across;
    for (int k = 0, first; k <= order; ++k)
      across.push_back(basisAcross.GetWeights(turned->UKnot(1), first, k));
    std::vector<double> places = VEXFitParameters(along);
    places.insert(places.end(), {along.at.front(), along.at.back()});
    for (const double at : places) {
      Place place{&line, at, GetWeights(line, along, at), VEXReadBorder(*turned, at, order), {}, {}, {}, {}};
      place.factors.resize(Index(order + 1));
      int first;
      const std::vector<double> factors = basisAlong.GetWeights(at, first);
      for (int row = 0; row <= order; ++row)
        for (std::size_t k = 0; k < factors.size(); ++k) {
          place.points.push_back(_numbers.Get(line.Find(_net, row, first + static_cast<int>(k))));
          for (int d = 0; d <= order; ++d)
            place.factors[Index(d)].push_back(across[Index(d)][Index(row)] * factors[k]);
        }
      place.demands = line.target->GetDemands(at, place.own, order);
      for (int d = 0; d <= order; ++d) // a unit is a move of the row that the derivative sees first
        place.weights[Index(d)] /= across[Index(d)][Index(d)] * across[Index(d)][Index(d)];
      place.missing.resize(place.demands.size());
      for (std::size_t i = 0; i < place.demands.size(); ++i)
        place.missing[i] = GetMissing(place, place.demands[i], place.own);
      _places.push_back(std::move(place));
    }
  }
  static std::array<double, 4> GetWeights(const Line& line, const VEXSplineKnots& along, double at) {
    std::array<double, 4> weights = {1e4, 100, 10, 10};
    const double ratio = (at - along.at.front()) / (along.at.back() - along.at.front());
    const double fromEnd = std::min(ratio, 1 - ratio);
    if (fromEnd <= 0)
      for (double& weight : weights)
        weight *= 100;
    const double fading = std::min(1.0, fromEnd / Yielding);
    for (int order = line.ends.Count(ratio); order < 4; ++order)
      weights[Index(order)] *= fading < 1 ? 1e-3 : 1;
    return weights;
  }
  static double GetMissing(const Place& place, const VEXBorderDemand& demand, const VEXBorderJet& jet) {
    return demand.value - demand.along * jet.across[Index(demand.order)];
  }

  void Miss(Place& place) const {
    VEXBorderJet jet = place.own;
    for (std::size_t m = 0; m < place.points.size(); ++m)
      if (const int point = place.points[m]; point >= 0)
        for (std::size_t k = 0; k < jet.across.size(); ++k)
          jet.across[k] += GetMove(point) * place.factors[k][m];
    const std::vector<VEXBorderDemand> demands = place.line->target->GetDemands(place.at, jet, place.line->match.order);
    for (std::size_t i = 0; i < demands.size(); ++i)
      place.missing[i] += GetMissing(place, demands[i], jet);
  }

  void Factorize() {
    std::vector<int> first(Index(3 * _numbers.GetCount()));
    for (int i = 0; i < static_cast<int>(first.size()); ++i)
      first[Index(i)] = i / 3 * 3;
    for (const Place& place : _places) {
      int lowest = std::numeric_limits<int>::max();
      for (const int point : place.points)
        lowest = point >= 0 ? std::min(lowest, point) : lowest;
      for (const int point : place.points)
        for (int d = 0; point >= 0 && d < 3; ++d)
          first[Index(3 * point + d)] = std::min(first[Index(3 * point + d)], 3 * lowest);
    }
    _system.emplace(first);
    for (int i = 0; i < _system->GetCount(); ++i)
      _system->Add(i, i, _wishWeights[Index(i / 3)]);
    for (const Place& place : _places)
      for (const VEXBorderDemand& demand : place.demands)
        AddDemand(place, demand);
    _system->Factorize();
  }
  void AddDemand(const Place& place, const VEXBorderDemand& demand) {
    std::vector<std::pair<int, double>> parts;
    for (std::size_t m = 0; m < place.points.size(); ++m)
      for (int d = 0; d < 3; ++d)
        if (const double part = place.factors[Index(demand.order)][m] * demand.along.Coord(d + 1);
            place.points[m] >= 0 && part != 0)
          parts.emplace_back(3 * place.points[m] + d, part);
    for (const auto& [i, a] : parts)
      for (const auto& [j, b] : parts)
        if (j <= i)
          _system->Add(i, j, place.weights[Index(demand.order)] * a * b);
  }

  Net _net;
  Numbers _numbers;
  std::vector<double> _wish, _wishWeights, _moves;
  std::vector<Place> _places;
  std::optional<VEXEnvelopeSystem> _system;
};

// Nets

struct Split {
  bool isAlongU;
  double at;
  int times;
};

/// The errors of a border on a net, and where it would need finer arcs.
struct Finding {
  double worst = 0;
  std::vector<Split> splits;
};

Finding Measure(const Line& line, const Net& made) {
  const Net turned = line.Turn(made);
  const std::vector<double> errors = VEXMeasureBorder(*line.target, line.breaks, *turned, line.match, line.ends);
  Finding found{*std::max_element(errors.begin(), errors.end()), {}};
  for (int arc = 1; arc < turned->NbVKnots(); ++arc)
    if (errors[Index(arc - 1)] > 1) {
      const auto [at, times] = VEXSplitOf(*turned, arc, line.breaks);
      const double ends = turned->VKnot(1) + turned->VKnot(turned->NbVKnots());
      found.splits.push_back({line.turn.exchanges, line.turn.reversesV ? ends - at : at, times});
    }
  return found;
}

void Insert(const Net& net, const Split& split) {
  const double near = 1e-9 * (split.isAlongU ? net->UKnot(net->NbUKnots()) - net->UKnot(1)
                                             : net->VKnot(net->NbVKnots()) - net->VKnot(1));
  if (split.isAlongU)
    net->InsertUKnot(split.at, split.times, near, false);
  else
    net->InsertVKnot(split.at, split.times, near, false);
}

/// Beside a corner so many rows of control points are to reach no farther than its neighbours may disagree. False if
/// they do already.
bool PartCorner(const Net& net, bool isAlongU, bool isHigh, int rows) {
  const VEXSplineKnots knots = isAlongU ? VEXKnotsAcross(*net) : VEXKnotsAlong(*net);
  const double length = knots.at.back() - knots.at.front(), beside = Yielding * length;
  const double place = isHigh ? knots.at.back() - beside : knots.at.front() + beside;
  for (std::size_t i = 1; i + 1 < knots.at.size(); ++i)
    if (isHigh ? knots.at[i] >= place - 1e-6 * length : knots.at[i] <= place + 1e-6 * length)
      rows -= knots.times[i];
  if (rows <= 0)
    return false;
  const double near = 1e-9 * length;
  if (isAlongU)
    net->InsertUKnot(place, rows, near, true);
  else
    net->InsertVKnot(place, rows, near, true);
  return true;
}

} // namespace

Handle(Geom_BSplineSurface) VEXMatchBorders(const Handle(Geom_BSplineSurface) & surface,
                                            const std::vector<VEXMatchedBorder>& borders, std::size_t& atFault) {
  return VEXGuard([&] {
    Lines lines;
    Net net = surface;
    for (atFault = 0; atFault < borders.size(); ++atFault) {
      const VEXMatchedBorder& border = borders[atFault];
      if (border.match.order > border.target->GetHighestOrder())
        throw VEXError("The target of a border cannot give it this continuity");
      lines.push_back({border, border.target->GetBreaks(), {}});
      const Net turned = VEXPrepareAcross(lines.back().Turn(net), border.match);
      border.turn.Undo(turned);
      net = turned;
    }
    const std::vector<Corner> corners = FindCorners(lines);
    for (const Corner& corner : corners) {
      const int agreed = CountAgreed({*corner.a, net, corner.endOfA}, {*corner.b, net, corner.endOfB});
      corner.a->ends.orders[Index(corner.endOfA)] = corner.b->ends.orders[Index(corner.endOfB)] = agreed;
    }
    double before = std::numeric_limits<double>::infinity();
    int idle = 0;
    for (int round = 0;; ++round) {
      Equations equations(net, lines, round == 0);
      equations.Solve();
      const Net base = equations.GetMoved();
      for (int again = 0; again < 2; ++again)
        equations.Solve();
      const Net made = equations.GetMoved();
      std::vector<Finding> found;
      double worst = 0;
      for (const Line& line : lines) {
        found.push_back(Measure(line, made));
        worst = std::max(worst, found.back().worst);
      }
      if (worst <= before / 3) {
        before = worst;
        idle = 0;
      }
      const bool allAgree = std::all_of(corners.begin(), corners.end(), [](const Corner& corner) {
        return corner.a->ends.orders[Index(corner.endOfA)] == 4;
      });
      if (worst <= 1 || idle++ >= (allAgree ? 4 : 2))
        return made;
      net = base;
      int degreeU = net->UDegree(), degreeV = net->VDegree();
      for (std::size_t i = 0; i < lines.size(); ++i) {
        int& degree = lines[i].turn.exchanges ? degreeU : degreeV;
        const int arcs = lines[i].turn.exchanges ? net->NbUKnots() - 1 : net->NbVKnots() - 1;
        if (found[i].worst > 1)
          degree = std::max(degree, arcs == 1 || (lines[i].match.order > 1 && arcs <= 3) ? 5 : 3);
      }
      if (degreeU > net->UDegree() || degreeV > net->VDegree()) {
        net = VEXChangeDegree(net, degreeU, degreeV);
        continue;
      }
      bool isParted = false;
      for (const Corner& corner : corners)
        if (corner.a->ends.orders[Index(corner.endOfA)] < 4)
          for (const bool isAlongU : {false, true})
            isParted |= PartCorner(net, isAlongU, isAlongU ? corner.a->turn.reversesU : corner.b->turn.reversesU,
                                   1 + std::max(corner.a->match.order, corner.b->match.order));
      if (!isParted)
        for (const Finding& one : found)
          for (const Split& split : one.splits)
            Insert(net, split);
    }
  });
}
