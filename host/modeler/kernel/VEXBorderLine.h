#pragma once

#include "VEXBorderArcs.h"
#include "VEXBorderSolution.h"

// Borders as their common solution sees them, and how their targets come to terms where two of them meet.

/// By what a border yields: its point, and the derivatives across.
using VEXBorderMoves = std::array<gp_Vec, 3>;

/// At an end where another target wants something else. There the first derivative also changes along the border.
struct VEXBorderYield {
  VEXBorderMoves moves;
  gp_Vec twist;
  int rows = 1; // of control points that it takes
};

struct VEXBorderLine : VEXMatchedBorder {
  /// The part of a border, from such an end on, in which it yields. That is seen a little farther.
  static constexpr double yielding = 0.8 * VEXBorderEnds::beside;

  std::vector<VEXFitBreak> breaks;
  VEXBorderEnds ends;
  std::array<VEXBorderYield, 2> yields; // at its start and end

  /// Of the net, turned, only the rows of control points on which the border and its derivatives depend. Its range
  /// across stays.
  Handle(Geom_BSplineSurface) Cut(const Geom_BSplineSurface& net) const;
  /// What the target demands, less what it yields to others there.
  VEXBorderDemands GetDemands(double at, const VEXBorderJet& own, const VEXBorderMoves& yielded) const;
  /// The place in the net, from 0 on, of a control point that lies in such a row beside the border.
  std::pair<int, int> Find(const Geom_BSplineSurface& net, int row, int column) const;
};

/// How a border comes back to its target from ends where it yields. Only control points that reach no farther take
/// part: so a net with room for them has it exactly, and farther on nothing is left of it.
class VEXBorderReturn {
public:
  VEXBorderReturn(const VEXBorderLine&, int degree); // of the net along the border
  VEXBorderMoves GetYielded(double ratio);

private:
  struct Side {
    VEXSplineBasis basis;
    std::vector<double> poles;
  };
  std::vector<Side> _sides; // from the start and from the end
};

/// Where two borders meet: at which end of each. The first one runs along v.
struct VEXBorderCorner {
  VEXBorderLine *a, *b;
  int endOfA, endOfB;
  bool bendsApart = false; // their targets have the same tangent planes there, but not the same curvature
  bool isApart = false;    // they have not even one place and tangent plane there
  /// Whether a net that is so far off lacks room there, for what their targets disagree on. The two aren't compared, as
  /// that would change in the midst of a drag, when such knots move the surface much. Where the targets meet, a net
  /// whose borders aren't near them yet would get dents from it.
  bool LacksRoom(double error, bool isNear) const {
    if (!isApart && !isNear)
      return false;
    constexpr double little = 5;                       // any other knot mends that
    const std::size_t order = CountRows() > 3 ? 0 : 1; // more rows so close together would crumple it sooner
    return bendsApart || std::min(error, a->ends.discords[static_cast<std::size_t>(endOfA)][order]) > little;
  }
  int CountRows() const { return 1 + std::max(a->match.order, b->match.order); } // that both move there
};
std::vector<VEXBorderCorner> VEXFindCorners(std::vector<VEXBorderLine>&);

/// Tells both borders how they yield to each other, and on what they disagree at the corner.
void VEXComeToTerms(VEXBorderCorner&, const Handle(Geom_BSplineSurface) & net);
