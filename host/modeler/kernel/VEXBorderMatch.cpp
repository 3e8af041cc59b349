/*
 * Puts the low u end of a surface on its target by moving control points, measuring what is still
 * wrong and refining until the errors are within tolerance. Each round of VEXMatchBorder moves a
 * copy, which is returned once it fits, while `surface` itself only gathers degrees and knots for
 * the next round. The degree along the border is raised before more knots go in, and too many
 * knots end in VEXError.
 */
#include "VEXBorderMatch.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "VEXBorderBend.h"
#include "VEXKernelGuard.h"
#include "VEXNetSmoothing.h"
#include "VEXSplineDegree.h"

namespace {

using Surface = Handle(Geom_BSplineSurface);

/// The longest arcs along the border are halved until there are so many.
void DivideAlong(const Surface& surface, int arcs) {
  while (surface->NbVKnots() <= arcs) {
    int longest = 1;
    // Arcs that differ only by rounding count as equal, and the first one wins: knots 0 and 1 with
    // three arcs asked for become 0, 0.25, 0.5, 1.
    for (int i = 2; i < surface->NbVKnots(); ++i)
      if (surface->VKnot(i + 1) - surface->VKnot(i) >
          (surface->VKnot(longest + 1) - surface->VKnot(longest)) * (1 + 1e-9))
        longest = i;
    surface->InsertVKnot((surface->VKnot(longest) + surface->VKnot(longest + 1)) / 2, 1, 0, false);
  }
}

/// The surface with the rows that the target asks for, and with others that give way for them.
Surface Move(const Surface& surface, const VEXBorderTarget& target, const VEXBorderMatch& match) {
  const VEXBorderRows rows(surface, target, match.order);
  const Surface made = Handle(Geom_BSplineSurface)::DownCast(surface->Copy());
  const int across = match.spread ? made->NbUPoles() : match.order + 1;
  // The first `order + 1` rows have their moves from the target and, with `spread`, the last
  // `opposite + 1` stay, so only the rows between are left to VEXSmooth.
  std::vector<char> mayMove(static_cast<std::size_t>(across), true);
  std::fill_n(mayMove.begin(), match.order + 1, false);
  if (match.spread)
    std::fill(mayMove.end() - match.opposite - 1, mayMove.end(), false);
  for (int j = 1; j <= made->NbVPoles(); ++j) {
    VEXNet moves{across, 1, std::vector<VEXMathVector>(static_cast<std::size_t>(across))};
    for (int i = 0; i <= match.order; ++i)
      moves.values[static_cast<std::size_t>(i)] = VEXFromKernel(gp_Vec(made->Pole(i + 1, j), rows.GetPoint(i, j - 1)));
    if (match.spread) // as far as the net goes
      VEXSmooth(moves, mayMove, std::pow(across, 4));
    // Rows that each move by their own amount would pull the single point apart, so the whole
    // column takes the point of row 0.
    if ((j == 1 || j == made->NbVPoles()) && VEXIsPole(*surface, j)) { // it goes along whole
      const gp_Pnt pole = rows.GetPoint(0, j - 1);
      for (int i = 1; i <= made->NbUPoles(); ++i)
        made->SetPole(i, j, pole);
      continue;
    }
    for (int i = 1; i <= across; ++i)
      made->SetPole(i, j, made->Pole(i, j).Translated(VEXToKernel(moves.values[static_cast<std::size_t>(i - 1)])));
  }
  return made;
}

} // namespace

Handle(Geom_BSplineSurface)
    VEXMatchBorder(Handle(Geom_BSplineSurface) & surface, const VEXBorderTarget& target, const VEXBorderMatch& match) {
  if (match.order > target.GetHighestOrder())
    throw VEXError("The target of a border cannot give it this continuity");
  return VEXGuard([&] {
    // Knots inserted further on change the object behind this handle, which is still the caller's
    // own if nothing had to be prepared.
    surface = VEXPrepareAcross(surface, match);
    const VEXBorderLine line{{{}, &target, match}, {}, {}, {}};
    const VEXBorderBend bend(*surface, line);
    DivideAlong(surface, match.arcs);
    const std::vector<VEXFitBreak> breaks = target.GetBreaks();
    const int mostArcs = surface->NbVKnots() + 200;
    double before = std::numeric_limits<double>::infinity();
    while (surface->NbVKnots() <= mostArcs) {
      Surface made = Move(surface, target, match);
      if (bend.ownPart < 1 && !match.spread)
        made = VEXMixNets(Move(VEXGiveRoomToBend(surface, line, bend), target, match),
                          VEXGiveRoomToBend(made, line, bend), bend.ownPart);
      const std::vector<double> errors = VEXMeasureBorder(target, breaks, *made, match);
      const double worst = *std::max_element(errors.begin(), errors.end());
      if (worst <= 1)
        return made;
      // A new degree is measured before any knot is added for it, and `before` isn't touched until
      // knots are the means.
      const int degree = std::max(match.GetSmoothDegree(), target.GetDegree(*surface, surface->NbVKnots() - 1));
      if (surface->VDegree() < degree) {
        surface = VEXChangeDegree(surface, surface->UDegree(), degree);
        continue;
      }
      // What hardly gets better comes from beside: then few arcs are all halved, of many those next to it.
      constexpr int few = 50;
      // From 10 to 8 is poor progress, as 8 > 2.5, but from 10 to 2 is not. At first `before` is
      // infinite, so only arcs that are off themselves are split.
      const bool comesFromBeside = worst > std::exchange(before, worst) / 4;
      const int arcs = static_cast<int>(errors.size());
      const auto isOff = [&](int arc) {
        return arc >= 1 && arc <= arcs && errors[static_cast<std::size_t>(arc - 1)] > 1;
      };
      std::vector<VEXBorderKnot> knots; // of all arcs as they are now: one may get a knot because of another
      for (int arc = 1; arc <= arcs; ++arc)
        if (isOff(arc) || (comesFromBeside && (arcs <= few || isOff(arc - 1) || isOff(arc + 1))))
          for (const VEXBorderKnot& knot :
               VEXSplitArc(*surface, arc, errors[static_cast<std::size_t>(arc - 1)], degree, breaks))
            knots.push_back(knot);
      // With `false` a knot is raised to `times`, not by it, so a place that two arcs ask for
      // doesn't count twice.
      for (const VEXBorderKnot& knot : knots)
        surface->InsertVKnot(knot.at, knot.times, 0, false);
    }
    throw VEXError("The border cannot follow its target within the tolerances of the part");
  });
}
