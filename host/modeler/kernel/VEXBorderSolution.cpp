#include "VEXBorderSolution.h"

#include <Bnd_Box.hxx>

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "VEXBorderBend.h"
#include "VEXBorderEquations.h"
#include "VEXBorderStretch.h"
#include "VEXKernelGuard.h"
#include "VEXSplineDegree.h"

void VEXTurnToStart(const Handle(Geom_BSplineSurface) & surface, const VEXSide& side) {
  if (side.isAlongU)
    surface->ExchangeUV();
  if (side.isHigh)
    surface->UReverse();
  if (side.isReversed)
    surface->VReverse();
}

void VEXTurnBack(const Handle(Geom_BSplineSurface) & surface, const VEXSide& side) {
  if (side.isReversed)
    surface->VReverse();
  if (side.isHigh)
    surface->UReverse();
  if (side.isAlongU)
    surface->ExchangeUV();
}

namespace {

using Net = Handle(Geom_BSplineSurface);
using Lines = std::vector<VEXBorderLine>;
using Corners = std::vector<VEXBorderCorner>;

/// How far a border is off on a net, in each of its arcs, in parts of what is allowed.
std::vector<double> MeasureLine(const Net& net, const Net& turned, const VEXBorderLine& line) {
  // Nobody sees a slightly larger angle, least of all a jump of curvature, and every control point that less would
  // take is one more to edit.
  const double manyPoints = 80, more = std::clamp(net->NbUPoles() * net->NbVPoles() / manyPoints, 1.0, 4.0);
  VEXBorderMatch match = line.match;
  for (std::size_t order = 1; order < match.allowed.size(); ++order)
    match.allowed[order] *= order < 2 ? more : more * more;
  return VEXMeasureBorder(*line.target, line.breaks, *turned, match, line.ends);
}

struct NewKnot : VEXBorderKnot {
  bool isAlongU;
};

/// How far the borders are off on a net at most, and what it lacks for them.
struct Finding {
  double worst = 0;
  std::vector<NewKnot> knots;
  int degreeU = 0, degreeV = 0;

  Finding() = default;
  Finding(const Net& net, const Lines& lines) : degreeU(net->UDegree()), degreeV(net->VDegree()) {
    for (std::size_t i = 0; i < lines.size(); ++i)
      VEXAtBorder(i, [&] { Read(net, lines[i]); });
  }

private:
  void Read(const Net& net, const VEXBorderLine& line) {
    const Net turned = line.Cut(*net);
    const std::vector<double> errors = MeasureLine(net, turned, line);
    const int arcs = static_cast<int>(errors.size()), itsArcs = static_cast<int>(line.breaks.size()) - 1;
    const int best = std::max(line.match.GetSmoothDegree(), // a single arc takes all those of the target at once
                              line.target->GetDegree(*turned, arcs > 1 ? arcs : itsArcs));
    for (int arc = 1; arc <= arcs; ++arc)
      if (const double error = errors[static_cast<std::size_t>(arc - 1)]; error > 1) {
        const double ends = turned->VKnot(1) + turned->VKnot(turned->NbVKnots());
        for (const VEXBorderKnot& knot : VEXSplitArc(*turned, arc, error, best, line.breaks))
          knots.push_back({{line.side.isReversed ? ends - knot.at : knot.at, knot.times}, line.side.isAlongU});
        worst = std::max(worst, error);
        int& degree = line.side.isAlongU ? degreeU : degreeV;
        degree = std::max(degree, best);
      }
  }
};

/// Whether nothing is to be done. Beside corners where neighbours disagree the surface is to come to terms with them.
bool AreHeld(const Net& net, Lines lines) {
  for (std::size_t i = 0; i < lines.size(); ++i) {
    for (VEXBorderDiscord& discord : lines[i].ends.discords)
      discord[0] = 0;
    const std::vector<double> errors = VEXAtBorder(i, [&] { return MeasureLine(net, lines[i].Cut(*net), lines[i]); });
    if (*std::max_element(errors.begin(), errors.end()) > 1)
      return false;
  }
  return true;
}

bool HasMorePoints(const Net& net, const Net& than) {
  return net->NbUPoles() > than->NbUPoles() || net->NbVPoles() > than->NbVPoles();
}

/// The degree with which a net of one arc bends far enough. Where it only has to be tangent, joints of cubic targets
/// give it room: with a higher degree each of them would take more knots.
int GetRoomyDegree(const Net& net, const Lines& lines, bool isAlongU) {
  constexpr int cubic = 3, roomy = 5;
  const auto hasCubicJoints = [&](const VEXBorderLine& line) {
    const int arcs = static_cast<int>(line.breaks.size()) - 1;
    return line.side.isAlongU == isAlongU && line.match.order < 2 && arcs > 1 &&
           line.target->GetDegree(*line.Cut(*net), arcs) <= cubic;
  };
  const VEXSplineKnots knots = isAlongU ? VEXKnotsAcross(*net) : VEXKnotsAlong(*net);
  const bool getsJoints = knots.CountArcs() > 1 || std::any_of(lines.begin(), lines.end(), hasCubicJoints);
  return std::max(knots.degree, getsJoints ? cubic : roomy);
}

/// The first border that is too far from its target, or their number. Corners where others want something else don't
/// count.
std::size_t FindGap(const Net& net, const Lines& lines, double most) { // tolerances
  const auto gapes = [&](const VEXBorderLine& line) {
    VEXBorderMatch position = line.match;
    position.order = 0;
    const std::vector<double> gaps = VEXMeasureBorder(*line.target, line.breaks, *line.Cut(*net), position, line.ends);
    return *std::max_element(gaps.begin(), gaps.end()) > most;
  };
  return static_cast<std::size_t>(std::find_if(lines.begin(), lines.end(), gapes) - lines.begin());
}

/// With degrees that let it bend in few arcs, then with knots that let it go between neighbours that disagree at a
/// corner: so these add little to what it does without them. Alone, a border follows the arcs of its target with fewer
/// control points.
Net GiveRoom(const Net& net, const Lines& lines, const Corners& corners, double error) {
  constexpr double near = 100; // tolerances
  const bool isNear = FindGap(net, lines, near) == lines.size();
  const auto lacksRoom = [&](const VEXBorderCorner& corner) { return corner.LacksRoom(error, isNear); };
  const auto isStiff = [&](const VEXBorderCorner& corner) { return corner.CountRows() > 2 || lacksRoom(corner); };
  const auto bends = [](const VEXBorderLine& line) { return line.match.order > 1 && line.breaks.size() == 2; };
  if (std::none_of(corners.begin(), corners.end(), isStiff) && std::none_of(lines.begin(), lines.end(), bends))
    return net;
  const Net roomy = VEXChangeDegree(net, GetRoomyDegree(net, lines, true), GetRoomyDegree(net, lines, false));
  if (HasMorePoints(roomy, net))
    return roomy;
  for (const VEXBorderCorner& corner : corners)
    if (lacksRoom(corner)) {
      VEXGiveRoomBeside(roomy, true, corner.a->side.isHigh, corner.CountRows(), VEXBorderLine::yielding);
      VEXGiveRoomBeside(roomy, false, corner.b->side.isHigh, corner.CountRows(), VEXBorderLine::yielding);
    }
  return roomy;
}

/// With what it lacks for its borders: room, or else knots where they are off.
Net RefineNet(const Net& net, const Lines& lines, const Corners& corners, const Finding& found) {
  const Net roomy = GiveRoom(net, lines, corners, found.worst);
  if (HasMorePoints(roomy, net))
    return roomy;
  const Net refined = VEXChangeDegree(net, found.degreeU, found.degreeV);
  for (const NewKnot& knot : found.knots)
    VEXInsertKnot(refined, knot.isAlongU, knot.at, knot.times);
  return refined;
}

/// The first border beside which control points have gone farther away than the surface and its borders are large, or
/// their number. The curvature of a crumpled target may ask for that.
std::size_t FindRunaway(const Net& net, const Net& start, const Lines& lines) {
  Bnd_Box box;
  for (int i = 1; i <= start->NbUPoles(); ++i)
    for (int j = 1; j <= start->NbVPoles(); ++j)
      box.Add(start->Pole(i, j));
  for (const VEXBorderLine& line : lines) {
    const Net turned = line.Cut(*net);
    for (int column = 1; column <= turned->NbVPoles(); ++column)
      box.Add(turned->Pole(1, column));
  }
  box.Enlarge(std::sqrt(box.SquareExtent()));
  const auto hasRunaway = [&](const VEXBorderLine& line) {
    const Net turned = line.Cut(*net);
    for (int row = 2; row <= turned->NbUPoles(); ++row)
      for (int column = 1; column <= turned->NbVPoles(); ++column)
        if (box.IsOut(turned->Pole(row, column)))
          return true;
    return false;
  };
  return static_cast<std::size_t>(std::find_if(lines.begin(), lines.end(), hasRunaway) - lines.begin());
}

/// Roughly on the targets, so that what is left to do moves little.
Net GoNear(const Net& net, const Lines& lines) {
  VEXBorderEquations equations(net, lines, VEXBorderEquations::Way::Rough);
  equations.Solve();
  const Net moved = equations.GetMoved();
  VEXStretchBetween(moved, net, lines);
  return moved;
}

/// Near its targets, but at each border with no more curvature than the net bears there, and with knots for the rest.
Net BendGradually(const Net& net, const Lines& lines) {
  std::vector<std::pair<VEXBorderBend, std::size_t>> bends; // of borders that ask for more, the worst first
  for (std::size_t i = 0; i < lines.size(); ++i)
    if (const VEXBorderBend bend = VEXAtBorder(i, [&] { return VEXBorderBend(*net, lines[i]); }); bend.ownPart < 1)
      bends.emplace_back(bend, i);
  std::stable_sort(bends.begin(), bends.end(),
                   [](const auto& a, const auto& b) { return a.first.ownPart < b.first.ownPart; });
  Net bent = GoNear(net, lines);
  Lines milder = lines; // one after the other is only tangent
  for (std::size_t i = 0; i < bends.size(); ++i) {
    const auto& [bend, line] = bends[i];
    milder[line].match.order = 1;
    const double next = i + 1 < bends.size() ? bends[i + 1].first.ownPart : 1;
    if (bend.ownPart < next)
      bent = VEXMixNets(GoNear(net, milder), bent, bend.ownPart / next);
  }
  for (const auto& [bend, line] : bends)
    bent = VEXGiveRoomToBend(bent, lines[line], bend);
  return bent;
}

/// How much of a solution counts that is so far off: as much as it is better than a rough one.
double GetTrust(double worst, double rough) {
  const double useless = std::max(rough / 2, 2.0);
  constexpr double least = 0.2;
  return std::clamp(1 - std::log(std::max(worst, 1.0)) / std::log(useless), least, 1.0);
}

int CountRows(const Net& net) { return net->NbUPoles() + net->NbVPoles(); }
int CountPoints(const Net& net) { return net->NbUPoles() * net->NbVPoles(); }

/// That are worth a try: each joint of a target takes some.
int CountMostRows(const Net& net, const Lines& lines) {
  std::size_t joints = 0;
  for (const VEXBorderLine& line : lines)
    joints += line.breaks.size();
  return CountRows(net) + 100 + 3 * static_cast<int>(joints);
}

[[noreturn]] void Refuse(std::size_t border) {
  throw VEXBorderError(VEXError("The border cannot follow its target within the tolerances of the part"), border);
}

/// What a net can make of its borders.
struct Attempt {
  Net once, made; // by one round, and by all that are worth it
  Finding found;  // of what is made

  Attempt(const Net& net, const Lines& lines) {
    VEXBorderEquations equations(net, lines, VEXBorderEquations::Way::Exact);
    equations.Solve();
    once = equations.GetMoved();
    for (int twice = 0; twice < 2 && (twice == 0 || found.worst > 1); ++twice) {
      equations.Solve();
      equations.Solve();
      made = equations.GetMoved();
      found = Finding(made, lines);
    }
    if (found.worst > 1)
      return;
    equations.Solve(); // what is just good enough gets better
    made = equations.GetMoved();
  }
};

/// The first net that is good enough, or the last one that was worth its control points: people edit them. The better a
/// coarse net does, the more of its solution stays, and a finer one adds only what is still missing: so a surface
/// doesn't jump when it takes another net.
Net SearchNet(Net net, const Lines& lines, const Corners& corners) {
  std::optional<double> rough; // how far off it is now
  Net best;
  double least = std::numeric_limits<double>::infinity();
  constexpr double gain = 3;
  constexpr int fewPoints = 150, mostIdle = 12; // errors may rise at first, while nets are coarse
  const int mostRows = CountMostRows(net, lines);
  for (int idle = 0;; ++idle) {
    const auto [once, made, found] = Attempt(net, lines);
    if (found.worst <= 1)
      return made;
    if (found.worst <= least / gain) {
      least = found.worst;
      best = made;
      idle = 0;
    }
    const bool isHopeless = idle >= mostIdle || CountRows(made) > mostRows;
    if (isHopeless || CountPoints(made) > 2 * std::max(CountPoints(best), fewPoints)) {
      const std::size_t gaping = FindGap(best, lines, 10);
      if (gaping == lines.size())
        return best;
      if (isHopeless)
        Refuse(gaping);
    }
    if (!rough)
      rough = Finding(net, lines).worst;
    // Where borders want what a net can't have, more rounds only strain it.
    const double trust = GetTrust(found.worst, *rough);
    constexpr double bearable = 10; // times as far off as allowed
    const Net base = corners.empty() ? made : VEXMixNets(once, made, std::min(trust, bearable / found.worst));
    net = RefineNet(VEXMixNets(net, base, trust), lines, corners, found);
  }
}

/// Whether another solution would leave the net where it is. Errors alone don't tell: beside corners where neighbours
/// disagree they are passed over, also those that somebody has made by hand.
bool IsAtRest(const Net& net, Lines lines) {
  for (VEXBorderLine& line : lines)
    line.match.mayFold = true; // errors tell that: ways that lead nearly along a border, as in wide corners, may stay
  VEXBorderEquations equations(net, lines, VEXBorderEquations::Way::Exact);
  equations.Solve();
  const Net moved = equations.GetMoved();
  constexpr double few = 5; // tolerances
  const double near = few * lines.front().match.allowed[0];
  for (int i = 1; i <= net->NbUPoles(); ++i)
    for (int j = 1; j <= net->NbVPoles(); ++j)
      if (net->Pole(i, j).Distance(moved->Pole(i, j)) > near)
        return false;
  return true;
}

} // namespace

Handle(Geom_BSplineSurface)
    VEXMatchBorders(const Handle(Geom_BSplineSurface) & surface, const std::vector<VEXMatchedBorder>& borders) {
  return VEXGuard([&] {
    Lines lines;
    Net net = surface;
    for (const VEXMatchedBorder& border : borders)
      VEXAtBorder(lines.size(), [&] {
        if (border.match.order > border.target->GetHighestOrder())
          throw VEXError("The target of a border cannot give it this continuity");
        lines.push_back({border, border.target->GetBreaks(), {}, {}});
        lines.back().match.mayFold = false;
        net = VEXPrepareAcross(net, border.match, border.side.isAlongU);
      });
    Corners corners = VEXFindCorners(lines);
    for (VEXBorderCorner& corner : corners)
      VEXComeToTerms(corner, net);
    if (AreHeld(net, lines) && IsAtRest(net, lines))
      return surface;
    const Net made = SearchNet(BendGradually(net, lines), lines, corners);
    if (const std::size_t runaway = FindRunaway(made, net, lines); runaway < lines.size())
      Refuse(runaway);
    return made;
  });
}
