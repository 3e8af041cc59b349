#include "VEXBorderLine.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <utility>

namespace {

std::size_t End(int end) { return static_cast<std::size_t>(end); }

/// A target near a corner. Ways and derivatives are told for the whole length of the side that they lead along.
class LeftCorner {
public:
  LeftCorner(const VEXBorderLine& line, const Handle(Geom_BSplineSurface) & net, int end) : _line(line) {
    const Handle(Geom_BSplineSurface) turned = line.Cut(*net);
    const double low = turned->VKnot(1), high = turned->VKnot(turned->NbVKnots());
    _start = end ? high : low;
    _length = end ? low - high : high - low;
    _width = turned->UKnot(turned->NbUKnots()) - turned->UKnot(1);
    const VEXBorderJet own = VEXReadBorder(*turned, _start, std::max(1, line.match.order));
    _along = own.along;
    _across = line.target->GetAcross(_start, own);
    if (_across.size() < 2)
      _across.push_back(own.across[1]);
    double scale = 1;
    for (gp_Vec& derivative : _across)
      derivative *= std::exchange(scale, scale * _width);
  }
  const VEXBorderMatch& GetMatch() const { return _line.match; }
  double GetWidth() const { return _width; } // of the surface, in its parameter

  /// Where the target lies next to the way on which the surface leaves the other border.
  gp_Vec GoAlong(double ratio, const LeftCorner& other) const {
    gp_Vec near = other._across[0];
    double factor = 1;
    for (std::size_t k = 1; k < other._across.size(); ++k)
      near += other._across[k] * (factor *= ratio / static_cast<double>(k));
    return _line.target->GetAcross(_start + ratio * _length, {{near}, _along}).front();
  }
  VEXBorderDemands GetDemands(double ratio, const VEXBorderJet& own) const {
    return _line.target->GetDemands(_start + ratio * _length, own, std::min(_line.match.order, 2));
  }

private:
  const VEXBorderLine& _line;
  double _start, _length, _width;
  gp_Vec _along;
  VEXBorderValues _across;
};

constexpr double cornerStep = 1e-3;

/// The border as it leaves the corner: its point and two derivatives.
VEXBorderJet GetWay(const LeftCorner& one, const LeftCorner& other) {
  gp_Vec at[4];
  for (int k = 0; k < 4; ++k)
    at[k] = one.GoAlong(k * cornerStep, other);
  return {{at[0], (at[0] * -3 + at[1] * 4 - at[2]) / (2 * cornerStep),
           (at[0] * 2 - at[1] * 5 + at[2] * 4 - at[3]) / (cornerStep * cornerStep)},
          {}};
}

/// The surface must leave one border as the other one runs. Returns how the normal derivative would have to change
/// along the border for it, and adds to the discord where that isn't what the target wants.
double YieldAcross(const LeftCorner& one, const VEXBorderJet& way, const gp_Vec& normal, VEXBorderYield& yield,
                   VEXBorderDiscord& discord) {
  const VEXBorderDemands here = one.GetDemands(0, way), next = one.GetDemands(cornerStep, way);
  double bend = 0;
  for (std::size_t i = 0; i < here.size(); ++i) {
    const auto order = static_cast<std::size_t>(here[i].order);
    if (order == 0)
      continue;
    const double missing = here[i].Read(way.across) - here[i].value;
    yield.moves[order] += here[i].along * (missing / std::pow(one.GetWidth(), order));
    const double allowed = one.GetMatch().allowed[order] * std::pow(way.across[1].Magnitude(), order);
    discord[order] = std::max(discord[order], std::abs(missing) / allowed);
    if (order == 1)
      bend += here[i].along * normal * ((next[i].along - here[i].along) * way.across[1]) / cornerStep;
  }
  return bend;
}

/// How much the target turns to and fro beside the corner, as one does that has come to terms with others itself, in
/// parts of what can be seen: nobody wants to take that over.
double GetRoughness(const LeftCorner& one, const VEXBorderJet& way) {
  constexpr double visible = 0.05;
  gp_Vec bends;
  for (const auto& [part, factor] : {std::pair(0.0, 1.0), {1.0, -2.0}, {2.0, 1.0}})
    for (const VEXBorderDemand& demand : one.GetDemands(part * VEXBorderLine::yielding, way))
      if (demand.order == 1)
        bends += demand.along * factor;
  return bends.Magnitude() / visible;
}

void Reverse(VEXSplineKnots& knots) {
  const double ends = knots.at.front() + knots.at.back();
  std::reverse(knots.at.begin(), knots.at.end());
  std::reverse(knots.times.begin(), knots.times.end());
  for (double& at : knots.at)
    at = ends - at;
}

/// For the first `degree + 1` control points. The last one counts at the start in no derivative, so that its knot may
/// be the end.
void KeepStart(VEXSplineKnots& knots) {
  std::vector<double> flat = knots.GetFlat();
  flat.erase(flat.begin() + 2 * knots.degree + 1, flat.end() - 1);
  knots.at.clear();
  knots.times.clear();
  for (const double at : flat)
    if (knots.at.empty() || at > knots.at.back()) {
      knots.at.push_back(at);
      knots.times.push_back(1);
    } else {
      ++knots.times.back();
    }
}

/// From 0 to 1, those that a net gets beside a corner for so many control points.
VEXSplineKnots KnotsOfReturn(int degree, int rows) {
  std::vector<VEXBorderKnot> beside = VEXKnotsBeside(degree, rows); // from 1 on
  beside.front().times = degree + 1;
  beside.push_back({0, degree + 1});
  VEXSplineKnots knots{degree, {}, {}};
  for (auto knot = beside.rbegin(); knot != beside.rend(); ++knot) {
    knots.at.push_back(knot->at);
    knots.times.push_back(knot->times);
  }
  return knots;
}

} // namespace

Handle(Geom_BSplineSurface) VEXBorderLine::Cut(const Geom_BSplineSurface& net) const {
  VEXSplineKnots across = VEXKnotsAcross(net), along = VEXKnotsAlong(net);
  if (side.isAlongU)
    std::swap(across, along);
  if (side.isHigh)
    Reverse(across);
  if (side.isReversed)
    Reverse(along);
  KeepStart(across);
  TColgp_Array2OfPnt poles(1, across.degree + 1, 1, along.CountPoles());
  TColStd_Array2OfReal weights(1, poles.ColLength(), 1, poles.RowLength());
  for (int row = 1; row <= poles.ColLength(); ++row)
    for (int column = 1; column <= poles.RowLength(); ++column) {
      const auto [u, v] = Find(net, row - 1, column - 1);
      poles(row, column) = net.Pole(u + 1, v + 1);
      weights(row, column) = net.Weight(u + 1, v + 1);
    }
  return new Geom_BSplineSurface(poles, weights, across.GetKnots(), along.GetKnots(), across.GetTimes(),
                                 along.GetTimes(), across.degree, along.degree);
}

VEXBorderDemands VEXBorderLine::GetDemands(double at, const VEXBorderJet& own, const VEXBorderMoves& yielded) const {
  VEXBorderDemands demands = target->GetDemands(at, own, match.order);
  for (VEXBorderDemand& demand : demands)
    if (demand.order < 3)
      demand.value += demand.along * yielded[End(demand.order)];
  return demands;
}

std::pair<int, int> VEXBorderLine::Find(const Geom_BSplineSurface& net, int row, int column) const {
  const int nu = net.NbUPoles(), nv = net.NbVPoles();
  const int across = side.isHigh ? (side.isAlongU ? nv : nu) - 1 - row : row;
  const int along = side.isReversed ? (side.isAlongU ? nu : nv) - 1 - column : column;
  return side.isAlongU ? std::pair(along, across) : std::pair(across, along);
}

VEXBorderReturn::VEXBorderReturn(const VEXBorderLine& line, int degree) {
  for (const VEXBorderYield& yield : line.yields) {
    const VEXSplineKnots knots = KnotsOfReturn(degree, yield.rows);
    const std::vector<double> flat = knots.GetFlat();
    std::vector<double> poles;
    for (int pole = 0; pole < knots.CountPoles(); ++pole) {
      const auto first = flat.begin() + pole + 1;
      const double from = VEXBorderLine::yielding * std::accumulate(first, first + degree, 0.0) / degree;
      const double part = pole < yield.rows ? 1 : 0;
      for (const gp_Vec& move : {yield.moves[0], yield.moves[1] + yield.twist * from, yield.moves[2]})
        poles.insert(poles.end(), {part * move.X(), part * move.Y(), part * move.Z()});
    }
    _sides.push_back({VEXSplineBasis(knots), std::move(poles)});
  }
}

VEXBorderMoves VEXBorderReturn::GetYielded(double ratio) {
  VEXBorderMoves moves;
  for (const int end : {0, 1})
    if (const double from = end ? 1 - ratio : ratio; from < VEXBorderLine::yielding) {
      Side& side = _sides[End(end)];
      const std::vector<double> values = side.basis.Eval(side.poles, 9, from / VEXBorderLine::yielding);
      for (std::size_t order = 0; order < moves.size(); ++order)
        moves[order] = gp_Vec(values[3 * order], values[3 * order + 1], values[3 * order + 2]);
    }
  return moves;
}

std::vector<VEXBorderCorner> VEXFindCorners(std::vector<VEXBorderLine>& lines) {
  std::vector<VEXBorderCorner> corners;
  for (VEXBorderLine& a : lines)
    for (VEXBorderLine& b : lines)
      if (!a.side.isAlongU && b.side.isAlongU)
        corners.push_back({&a, &b, b.side.isHigh != a.side.isReversed, a.side.isHigh != b.side.isReversed});
  return corners;
}

void VEXComeToTerms(VEXBorderCorner& corner, const Handle(Geom_BSplineSurface) & net) {
  const LeftCorner a(*corner.a, net, corner.endOfA), b(*corner.b, net, corner.endOfB);
  const VEXBorderJet alongA = GetWay(a, b), alongB = GetWay(b, a);
  gp_Vec normal = alongA.across[1].Crossed(alongB.across[1]);
  if (normal.Magnitude() <= gp::Resolution()) // a border is a single point
    return;
  normal.Normalize();
  VEXBorderYield &ofA = corner.a->yields[End(corner.endOfA)], &ofB = corner.b->yields[End(corner.endOfB)];
  ofA.rows = ofB.rows = corner.CountRows();
  const gp_Vec gap = alongB.across[0] - alongA.across[0];
  ofA.moves[0] = gap / 2;
  ofB.moves[0] = gap / -2;
  VEXBorderDiscord discord = {gap.Magnitude() / a.GetMatch().allowed[0]};
  const double bendOfA = YieldAcross(a, alongB, normal, ofA, discord),
               bendOfB = YieldAcross(b, alongA, normal, ofB, discord);
  if (a.GetMatch().order > 0 && b.GetMatch().order > 0) {
    const double twist = bendOfA - bendOfB; // the one derivative that both tell of
    ofA.twist = normal * (twist / 2 / a.GetWidth());
    ofB.twist = normal * (twist / -2 / b.GetWidth());
    const double shorter = std::min(alongA.across[1].Magnitude(), alongB.across[1].Magnitude());
    discord[1] = std::max(discord[1], std::abs(twist) * VEXBorderEnds::beside / (a.GetMatch().allowed[1] * shorter));
  }
  corner.isApart = std::max(discord[0], discord[1]) > 1;
  discord[1] = std::max({discord[1], GetRoughness(a, alongB), GetRoughness(b, alongA)});
  corner.bendsApart = discord[2] > 1 && std::max(discord[0], discord[1]) <= 1;
  if (a.GetMatch().order > 1 && b.GetMatch().order > 1) // how it changes along one border tells against the other
    discord[2] = std::numeric_limits<double>::infinity();
  for (std::size_t order = 1; order < discord.size(); ++order) // a higher one depends on those below
    discord[order] = std::max(discord[order], discord[order - 1]);
  corner.a->ends.discords[End(corner.endOfA)] = corner.b->ends.discords[End(corner.endOfB)] = discord;
}
