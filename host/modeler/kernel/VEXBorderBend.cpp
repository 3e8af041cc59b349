#include "VEXBorderBend.h"

#include <algorithm>
#include <cmath>

namespace {

using Net = Handle(Geom_BSplineSurface);

/// Of a border at the low end of u. Near its ends others may count.
struct Bend {
  double length = 0; // of the border
  double speed = 0;  // across, at most
  double change = 0; // of the second derivative across, for what the target asks

  Bend(const Geom_BSplineSurface& turned, const VEXBorderTarget& target) {
    constexpr int samples = 5;
    constexpr double inside = 1 - 2 * VEXBorderEnds::beside;
    const VEXSideReader side(turned, {}, 2);
    const double start = turned.VKnot(1), range = turned.VKnot(turned.NbVKnots()) - start;
    gp_Vec last;
    for (int k = 0; k < samples; ++k) {
      const double at = start + range * (VEXBorderEnds::beside + inside * k / (samples - 1));
      const VEXBorderJet own = VEXReadBorder(side, at, 2);
      change += (target.GetAcross(at, own)[2] - own.across[2]).Magnitude() / samples;
      speed = std::max(speed, own.across[1].Magnitude());
      length += k > 0 ? (own.across[0] - last).Magnitude() / inside : 0;
      last = own.across[0];
    }
  }
};

} // namespace

double VEXFindBearableBend(const Geom_BSplineSurface& net, const VEXBorderLine& line) {
  if (line.match.order < 2)
    return 1;
  const Net turned = line.Cut(net);
  const Bend bend(*turned, *line.target);
  const int degree = turned->UDegree();
  const std::vector<double> knots = VEXKnotsAcross(*turned).GetFlat();
  const auto next = knots.begin() + degree + 1;
  const double first = next[0] - knots.front(), second = next[1] - knots.front();
  const double moved = bend.change * first * second / (degree * (degree - 1)); // the third row
  const double reach = bend.speed * (first + second) / 2;
  constexpr double point = 1e-3, modest = 0.3;
  if (bend.length <= point || reach <= point)
    return 1;
  const double most = modest * reach * std::pow(std::min(1.0, bend.length / reach), 3); // a narrow strip sways soon
  return std::clamp(3 - 2 * moved / most, 0.0, 1.0);
}

Net VEXGiveRoomToBend(const Net& net, const VEXBorderLine& line, double least) {
  constexpr double shortest = 1e-3; // part of the surface
  for (double part = 0.5; part > shortest; part /= 2) {
    const Net roomy = Net::DownCast(net->Copy());
    VEXGiveRoomBeside(roomy, !line.turn.exchanges, line.turn.reversesU, line.match.order, part);
    const bool isNew = roomy->NbUPoles() > net->NbUPoles() || roomy->NbVPoles() > net->NbVPoles();
    if (isNew && VEXFindBearableBend(*roomy, line) >= least)
      return roomy;
  }
  return net;
}
