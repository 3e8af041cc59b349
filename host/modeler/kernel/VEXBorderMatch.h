#pragma once

#include <algorithm>
#include <array>

#include "VEXShortList.h"
#include "VEXSideReader.h"
#include "VEXSplineApproximation.h"

/// At a place of a border: the point, then the derivatives of the surface across.
using VEXBorderValues = VEXShortList<gp_Vec, 4>;

struct VEXBorderJet {
  VEXBorderValues across;
  gp_Vec along; // the border's own first derivative
};

/// Of the border at the low end of u, with so many derivatives.
VEXBorderJet VEXReadBorder(const Geom_BSplineSurface& surface, double at, int order);
VEXBorderJet VEXReadBorder(const VEXSideReader& side, double at, int order);

/// What makes a smooth joint: along this direction a derivative across has this value.
struct VEXBorderDemand {
  int order; // 0 the point itself
  gp_Vec along;
  double value;
  std::array<gp_Vec, 2> lower = {}; // what is right depends on the first and second one: so much of them counts, too

  int GetLowest() const { return std::min(order, 1); } // of the derivatives that count
  const gp_Vec& GetAlong(int derivative) const {
    return derivative == order ? along : lower[static_cast<std::size_t>(derivative - 1)];
  }
  double Read(const VEXBorderValues& across) const {
    double sum = 0;
    for (int k = GetLowest(); k <= order; ++k)
      sum += GetAlong(k) * across[static_cast<std::size_t>(k)];
    return sum;
  }
};
using VEXBorderDemands = VEXShortList<VEXBorderDemand, 8>;

/// What a border is to follow, asked at parameters along it.
class VEXBorderTarget {
public:
  virtual ~VEXBorderTarget() = default;
  /// The values across that the surface is to have, as many as it has of its own.
  virtual VEXBorderValues GetAcross(double at, const VEXBorderJet& own) const = 0;
  /// What of these values counts, up to such an order: higher derivatives only have to suit the lower ones that the
  /// border has. Up to order 1 they don't depend on these.
  virtual VEXBorderDemands GetDemands(double at, const VEXBorderJet& own, int order) const = 0;
  /// Of length 1, at right angles to the border: to there the surface leaves it. Null at a curve, which has no sides.
  virtual gp_Vec GetSide(double) const { return {}; }
  /// How far a surface of such a range across is off there, for each order that it tells: a distance, an angle, which
  /// is more than a right one where the surface folds back over the target, curvatures.
  virtual VEXShortList<double, 4> GetErrors(double at, const VEXBorderJet& matched, double range) const = 0;
  virtual std::vector<VEXFitBreak> GetBreaks() const = 0;
  /// With which the border of such a surface follows it in so many arcs with few control points.
  virtual int GetDegree(const Geom_BSplineSurface& surface, int arcs) const = 0;
  virtual int GetHighestOrder() const { return 3; } // of the continuity that it can give
};

struct VEXBorderMatch {
  int order = 0;                                            // of continuity with the target
  std::array<double, 4> allowed = {1e-3, 1e-3, 1e-6, 1e-6}; // errors, for each order
  int opposite = 0;                                         // of what the border across keeps
  bool spread = false;                                      // the rows between give way too
  int degree = 0;                                           // across; 0: its own, if it is high enough
  int arcs = 0;                                             // along, at least
  bool mayFold = true;                                      // back over the target, if that is where it is to go

  /// Along the border: with a lower one, knots would be creases in the surface.
  int GetSmoothDegree() const { return std::min(order + 1, 3); }
  bool operator==(const VEXBorderMatch&) const = default;
};

/// The surface with its border at the low end of u on the target; where that can't be, VEXError. The given one, of the
/// same shape as before, gets the degrees and knots that this takes, so that they need not be looked for again.
Handle(Geom_BSplineSurface)
    VEXMatchBorder(Handle(Geom_BSplineSurface) & surface, const VEXBorderTarget&, const VEXBorderMatch&);
