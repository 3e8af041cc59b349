#include "VEXBorderBend.h"

#include <algorithm>
#include <cmath>

namespace {

using Net = Handle(Geom_BSplineSurface);

/// Of a border at the low end of u. Near its ends others may count.
struct Demand {
  double length = 0; // of the border
  double speed = 0;  // across, at most
  double change = 0; // of the second derivative across, for what the target asks

  Demand(const Geom_BSplineSurface& turned, const VEXBorderTarget& target) {
    constexpr int samples = 5;
    constexpr double inside = 1 - 2 * VEXBorderEnds::beside;
    const VEXSideReader side(turned, {}, 2);
    const double start = turned.VKnot(1), range = turned.VKnot(turned.NbVKnots()) - start;
    gp_Vec last;
    for (int k = 0; k < samples; ++k) {
      const double at = start + range * (VEXBorderEnds::beside + inside * k / (samples - 1));
      const VEXBorderJet own = VEXReadBorder(side, at, 2);
      for (const VEXBorderDemand& demand : target.GetDemands(at, own, 2))
        if (demand.order == 2) // a middle plane leaves it free
          change += (target.GetAcross(at, own)[2] - own.across[2]).Magnitude() / samples;
      speed = std::max(speed, own.across[1].Magnitude());
      length += k > 0 ? (own.across[0] - last).Magnitude() / inside : 0;
      last = own.across[0];
    }
  }
};

} // namespace

VEXBorderBend::VEXBorderBend(const Geom_BSplineSurface& net, const VEXBorderLine& line) {
  if (line.match.order < 2)
    return;
  const Net turned = line.Cut(net);
  const Demand demand(*turned, *line.target);
  const int degree = turned->UDegree();
  const std::vector<double> knots = VEXKnotsAcross(*turned).GetFlat();
  const auto next = knots.begin() + degree + 1;
  const double first = next[0] - knots.front(), second = next[1] - knots.front();
  const double reach = demand.speed * std::sqrt(first * second);
  constexpr double point = 1e-3, modest = 0.3;
  if (demand.length <= point || reach <= point || demand.change <= 0)
    return;
  // The third row may move by a modest part of its reach, in a narrow strip, which sways soon, by less.
  const double most = modest * degree * (degree - 1) * demand.speed * demand.speed / demand.change;
  const double bearable = std::min(most, std::pow(most * std::pow(demand.length, 3), 0.25));
  const double part = bearable / reach;
  if (part >= 1)
    return;
  ownPart = std::pow(part, 4);
  const double product = first * second * std::pow(part, 3); // of both distances: by it the third row moves
  const double farther = std::min(second, std::sqrt(2 * product));
  room = {product / farther, farther};
  if (line.match.order > 2)
    room.push_back(std::min(next[2] - knots.front(), 1.5 * farther));
}

Net VEXMixNets(const Net& a, const Net& b, double part) {
  const Net mixed = Net::DownCast(a->Copy());
  for (int i = 1; i <= a->NbUPoles(); ++i)
    for (int j = 1; j <= a->NbVPoles(); ++j)
      mixed->SetPole(i, j, a->Pole(i, j).Translated(gp_Vec(a->Pole(i, j), b->Pole(i, j)) * part));
  return mixed;
}

Net VEXGiveRoomToBend(const Net& net, const VEXBorderLine& line, const VEXBorderBend& bend) {
  const Net roomy = Net::DownCast(net->Copy());
  const VEXSplineKnots knots = line.side.isAlongU ? VEXKnotsAlong(*net) : VEXKnotsAcross(*net);
  const double part = line.match.opposite > 0 ? 0.9 : 1; // the border across needs room, too
  const double most = part * (knots.at.back() - knots.at.front());
  for (const double from : bend.room)
    if (from < most)
      VEXInsertKnot(roomy, !line.side.isAlongU, line.side.isHigh ? knots.at.back() - from : knots.at.front() + from, 1);
  return roomy;
}
