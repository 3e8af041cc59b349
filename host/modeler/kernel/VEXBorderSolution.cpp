#include "VEXBorderSolution.h"

#include <algorithm>
#include <limits>

#include "VEXBorderBend.h"
#include "VEXBorderEquations.h"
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
using Lines = std::vector<VEXBorderLine>;
using Corners = std::vector<VEXBorderCorner>;

VEXSplineKnots KnotsIn(const Net& net, bool isAlongU) { return isAlongU ? VEXKnotsAcross(*net) : VEXKnotsAlong(*net); }

/// The same net, or one with degrees and knots that let neighbours disagree at corners and nowhere else.
Net GiveRoom(const Net& net, const Corners& corners) {
  if (std::all_of(corners.begin(), corners.end(), [](const VEXBorderCorner& corner) { return corner.AreAgreed(); }))
    return net;
  const auto degree = [&](bool isAlongU) {
    const VEXSplineKnots knots = KnotsIn(net, isAlongU);
    return std::max(knots.degree, knots.CountArcs() == 1 ? 5 : 3);
  };
  const Net roomy = VEXChangeDegree(net, degree(true), degree(false));
  for (const VEXBorderCorner& corner : corners)
    if (!corner.AreAgreed()) {
      VEXGiveRoomBeside(roomy, true, corner.a->turn.reversesU, corner.CountRows(), VEXBorderLine::yielding);
      VEXGiveRoomBeside(roomy, false, corner.b->turn.reversesU, corner.CountRows(), VEXBorderLine::yielding);
    }
  return roomy;
}

struct NewKnot : VEXBorderKnot {
  bool isAlongU;
};

/// How far the borders are off on a net, in parts of what is allowed, and what the net lacks for them.
struct Finding {
  double worst = 0;
  std::vector<NewKnot> knots;
  int degreeU = 0, degreeV = 0;

  Finding() = default;
  Finding(const Net& net, const Lines& lines, std::size_t& atFault) : degreeU(net->UDegree()), degreeV(net->VDegree()) {
    for (atFault = 0; atFault < lines.size(); ++atFault)
      Read(net, lines[atFault]);
    atFault = 0;
  }

private:
  void Read(const Net& net, const VEXBorderLine& line) {
    const Net turned = line.Cut(*net);
    // Nobody sees a slightly larger angle, least of all a jump of curvature, and every control point that less would
    // take is one more to edit.
    const double manyPoints = 80, more = std::clamp(net->NbUPoles() * net->NbVPoles() / manyPoints, 1.0, 4.0);
    VEXBorderMatch match = line.match;
    for (std::size_t order = 1; order < match.allowed.size(); ++order)
      match.allowed[order] *= order < 2 ? more : more * more;
    const std::vector<double> errors = VEXMeasureBorder(*line.target, line.breaks, *turned, match, line.ends);
    const int arcs = static_cast<int>(errors.size()), best = line.target->GetDegree(arcs);
    for (int arc = 1; arc <= arcs; ++arc)
      if (const double error = errors[static_cast<std::size_t>(arc - 1)]; error > 1) {
        const double ends = turned->VKnot(1) + turned->VKnot(turned->NbVKnots());
        for (const VEXBorderKnot& knot : VEXSplitArc(*turned, arc, error, best, line.breaks))
          knots.push_back({{line.turn.reversesV ? ends - knot.at : knot.at, knot.times}, line.turn.exchanges});
        worst = std::max(worst, error);
        int& degree = line.turn.exchanges ? degreeU : degreeV;
        degree = std::max(degree, best);
      }
  }
};

/// Whether nothing is to be done. Beside corners where neighbours disagree the surface is to come to terms with them.
bool AreHeld(const Net& net, Lines lines, std::size_t& atFault) {
  for (VEXBorderLine& line : lines)
    for (int& orders : line.ends.orders)
      orders = std::max(orders, 1);
  return Finding(net, lines, atFault).worst <= 1;
}

Net RefineNet(const Net& net, const Finding& found) {
  const Net refined = VEXChangeDegree(net, found.degreeU, found.degreeV);
  for (const NewKnot& knot : found.knots)
    VEXInsertKnot(refined, knot.isAlongU, knot.at, knot.times);
  return refined;
}

/// The first border that is too far from its target, or their number. Corners where others want something else don't
/// count.
std::size_t FindGap(const Net& net, const Lines& lines) {
  constexpr double most = 10; // tolerances
  const auto gapes = [&](const VEXBorderLine& line) {
    VEXBorderMatch position = line.match;
    position.order = 0;
    const std::vector<double> gaps = VEXMeasureBorder(*line.target, line.breaks, *line.Cut(*net), position, line.ends);
    return *std::max_element(gaps.begin(), gaps.end()) > most;
  };
  return static_cast<std::size_t>(std::find_if(lines.begin(), lines.end(), gapes) - lines.begin());
}

/// The first net that is good enough, or the last one that was worth its control points: people edit them. Each one
/// adds to the coarser one before only what is still missing there, so that a surface doesn't jump when it takes a
/// finer net.
Net SearchNet(Net net, const Lines& lines, VEXBorderEquations::Start start, std::size_t& atFault) {
  Net best;
  double least = std::numeric_limits<double>::infinity();
  constexpr double gain = 3;
  // Errors may rise at first, while nets are coarse. Those of a border alone mostly go in the end.
  const int patience = lines.size() > 1 ? 3 : 6, mostIdle = 12;
  const int mostKnots = net->NbUKnots() + net->NbVKnots() + 200;
  for (int idle = 0;; ++idle) {
    VEXBorderEquations equations(net, lines, start, atFault);
    start = VEXBorderEquations::Start::AsItIs;
    equations.Solve();
    Net made;
    Finding found;
    for (int twice = 0; twice < 2 && (twice == 0 || found.worst > 1); ++twice) {
      equations.Solve();
      equations.Solve();
      made = equations.GetMoved();
      found = Finding(made, lines, atFault);
    }
    if (found.worst <= 1)
      return made;
    if (found.worst <= least / gain) {
      least = found.worst;
      best = made;
      idle = 0;
    }
    if (idle >= patience) {
      const std::size_t gaping = FindGap(best, lines);
      if (gaping == lines.size())
        return best;
      if (idle >= mostIdle || made->NbUKnots() + made->NbVKnots() > mostKnots) {
        atFault = gaping;
        throw VEXError("The border cannot follow its target within the tolerances of the part");
      }
    }
    net = RefineNet(equations.GetMoved(1), found); // later rounds strain a coarse net for the last micron
  }
}

/// Roughly: later rounds strain a coarse net for the last micron.
Net SolveOnce(const Net& net, const Lines& lines, VEXBorderEquations::Start start, std::size_t& atFault) {
  VEXBorderEquations equations(net, lines, start, atFault);
  equations.Solve();
  return equations.GetMoved();
}

/// Whether another solution would leave the net where it is. Errors alone don't tell: beside corners where neighbours
/// disagree they are passed over, also those that somebody has made by hand.
bool IsAtRest(const Net& net, const Lines& lines, std::size_t& atFault) {
  const Net moved = SolveOnce(net, lines, VEXBorderEquations::Start::AsItIs, atFault);
  constexpr double few = 5; // tolerances
  const double near = few * lines.front().match.allowed[0];
  for (int i = 1; i <= net->NbUPoles(); ++i)
    for (int j = 1; j <= net->NbVPoles(); ++j)
      if (net->Pole(i, j).Distance(moved->Pole(i, j)) > near)
        return false;
  return true;
}

/// Of two nets with the same knots, so much of the second one.
Net Mix(const Net& a, const Net& b, double part) {
  const Net mixed = Net::DownCast(a->Copy());
  for (int i = 1; i <= a->NbUPoles(); ++i)
    for (int j = 1; j <= a->NbVPoles(); ++j)
      mixed->SetPole(i, j, a->Pole(i, j).Translated(gp_Vec(a->Pole(i, j), b->Pole(i, j)) * part));
  return mixed;
}

/// The net with as much curvature at its borders as it bears, and with knots for the rest; null if it bears all.
Net BendGradually(const Net& net, const Lines& lines, std::size_t& atFault) {
  Lines tangent = lines; // but for those whose curvature the net bears
  std::vector<VEXBorderBend> bends;
  double least = 1;
  for (VEXBorderLine& line : tangent) {
    const VEXBorderBend& bend = bends.emplace_back(*net, line);
    least = std::min(least, bend.ownPart);
    if (bend.ownPart < 1)
      line.match.order = 1;
  }
  if (least == 1)
    return {};
  constexpr auto alone = VEXBorderEquations::Start::Alone;
  const Net whole = SolveOnce(net, lines, alone, atFault);
  Net bent = RefineNet(Mix(SolveOnce(net, tangent, alone, atFault), whole, least), Finding(whole, lines, atFault));
  for (std::size_t i = 0; i < lines.size(); ++i)
    if (bends[i].ownPart < 1)
      bent = VEXGiveRoomToBend(bent, lines[i], bends[i]);
  return bent;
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
      lines.push_back({border, border.target->GetBreaks(), {}, {}});
      net = VEXPrepareAcross(net, border.match, border.turn.exchanges);
    }
    atFault = 0;
    const Corners corners = VEXFindCorners(lines);
    for (const VEXBorderCorner& corner : corners)
      VEXComeToTerms(corner, net);
    if (AreHeld(net, lines, atFault) && IsAtRest(net, lines, atFault))
      return surface;
    if (const Net bent = BendGradually(net, lines, atFault))
      return SearchNet(GiveRoom(bent, corners), lines, VEXBorderEquations::Start::AsItIs, atFault);
    auto start = VEXBorderEquations::Start::Alone;
    const Net roomy = GiveRoom(net, corners);
    if (roomy->NbUPoles() > net->NbUPoles() || roomy->NbVPoles() > net->NbVPoles()) {
      VEXBorderEquations coarse(net, lines, start, atFault);
      for (int round = 0; round < 3; ++round)
        coarse.Solve();
      const Net made = coarse.GetMoved();
      const double worst = Finding(made, lines, atFault).worst;
      if (worst <= 1) // neighbours that hardly disagree need no room
        return made;
      constexpr double near = 30; // what is farther off is bent by the exact solution, and begins with a rough one
      net =
          GiveRoom(worst > near ? SolveOnce(net, lines, VEXBorderEquations::Start::Rough, atFault) : coarse.GetMoved(1),
                   corners);
      start = VEXBorderEquations::Start::AsItIs;
    }
    return SearchNet(net, lines, start, atFault);
  });
}
