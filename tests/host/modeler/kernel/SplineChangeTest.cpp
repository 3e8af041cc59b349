/*
 * Changes splines and control nets and checks what has to survive: degrees go up and down, end
 * arcs are extended, and a net of values is smoothed. The changes are made in place on VEXSpline
 * and VEXNet, so the tests keep or rebuild a source to compare with. VEXMakeSpline turns the plain
 * data into kernel curves for measuring. Exact operations are held to rounding errors, while lossy
 * ones are held to kept ends, a distance or a least sum.
 */
#include <gtest/gtest.h>

#include <GeomConvert.hxx>
#include <Geom_SphericalSurface.hxx>

#include "VEXError.h"
#include "VEXNetSmoothing.h"
#include "VEXSplineCut.h"
#include "VEXSplineDegree.h"
#include "VEXSplineExtension.h"

namespace {

// The multiplicities add up to 18, and 18 - 5 - 1 gives the 12 control points. Their coordinates
// are stored one after the other, three for each.
VEXSpline Quintic() { // 4 arcs, 12 control points
  VEXSpline spline{{5, {0, 1, 2, 3, 4}, {6, 2, 2, 2, 6}}, 3, {}};
  for (int i = 0; i < 12; ++i)
    spline.poles.insert(spline.poles.end(), {10.0 * i, 7 * std::sin(1.3 * i), 3 * std::cos(0.8 * i)});
  return spline;
}

// Compares points at equal parameters, so a curve of the same shape that is run through at another
// pace counts as apart.
double Apart(const Geom_Curve& a, const Geom_Curve& b, double low, double high) {
  double most = 0;
  for (int i = 0; i <= 1000; ++i)
    most = std::max(most, a.Value(low + (high - low) * i / 1000).Distance(b.Value(low + (high - low) * i / 1000)));
  return most;
}

} // namespace

TEST(SplineChange, DegreesRiseExactlyAndFallOntoAsManyArcs) {
  const Handle(Geom_BSplineCurve) source = VEXMakeSpline(Quintic());
  VEXSpline spline = Quintic();
  VEXChangeDegree(spline, 7);
  // Two degrees more need two more control points on each of the 4 arcs, since the inner knots
  // gain as much multiplicity as the degree to keep their smoothness.
  EXPECT_EQ(spline.knots.CountPoles(), 12 + 2 * 4);
  VEXChangeDegree(spline, 5);
  EXPECT_LE(Apart(*source, *VEXMakeSpline(spline), 0, 4), 1e-9);
  VEXChangeDegree(spline, 4);
  // 8 is the 5 of a single quartic arc plus one for each of the three inner knots, so these are
  // now single.
  EXPECT_EQ(spline.knots.CountPoles(), 8);
  const Handle(Geom_BSplineCurve) lower = VEXMakeSpline(spline);
  for (const double end : {0.0, 4.0})
    for (int k = 0; k <= 1; ++k)
      EXPECT_LE(k == 0 ? lower->Value(end).Distance(source->Value(end))
                       : (lower->DN(end, k) - source->DN(end, k)).Magnitude(),
                1e-10);
  EXPECT_LE(Apart(*source, *lower, 0, 4), 1.5); // as near as so few control points can come
  // Lowering the inner multiplicities along with the degree once more would take them from 1 to 0.
  // The call has to throw and leave the spline usable as it was.
  EXPECT_THROW(VEXChangeDegree(spline, 3), VEXError);
  EXPECT_EQ(spline.knots.degree, 4); // and nothing has changed
}

TEST(SplineChange, OneEndKeepsMoreWhereTheOtherNeedsLess) {
  const VEXSpline source{{4, {0, 1}, {5, 5}}, 2, {0, 0, 25, 0, 50, 20, 75, 40, 100, 20}};
  // A parabola has three control points: one end's point and first derivative and the other end's
  // point use up all of them.
  for (const VEXKeptDerivatives kept : {VEXKeptDerivatives{1, 0}, VEXKeptDerivatives{0, 1}}) {
    VEXSpline spline = source;
    VEXChangeDegree(spline, 2, kept);
    // The knots run from 0 to 1, so `kept.end` also serves as the parameter at which to compare.
    const auto eval = [&](const VEXSpline& of, int derivative) {
      return VEXSplineBasis(of.knots).Eval(of.poles, 2, kept.end, derivative);
    };
    for (int k = 0; k <= 1; ++k)
      EXPECT_THAT(eval(spline, k), testing::Pointwise(testing::DoubleNear(1e-10), eval(source, k))) << kept.end;
  }
}

TEST(SplineChange, RationalSurfacesReturnFromHigherDegrees) {
  const Handle(Geom_BSplineSurface) ball =
      GeomConvert::SurfaceToBSplineSurface(new Geom_SphericalSurface(gp_Ax3(), 10));
  VEXOpen(ball);
  const Handle(Geom_BSplineSurface) back = VEXChangeDegree(VEXChangeDegree(ball, 4, 5), 2, 2);
  // Weights are compared as well as points, so a result with all weights scaled, though the same
  // shape, would not pass.
  for (int i = 1; i <= ball->NbUPoles(); ++i)
    for (int j = 1; j <= ball->NbVPoles(); ++j) {
      EXPECT_LE(back->Pole(i, j).Distance(ball->Pole(i, j)), 1e-9);
      EXPECT_NEAR(back->Weight(i, j), ball->Weight(i, j), 1e-10);
    }
}

TEST(SplineChange, EndArcsRunOnExactly) {
  VEXSpline spline = Quintic();
  VEXExtend(spline, -0.5, 4.75);
  EXPECT_EQ(spline.knots.CountPoles(), 12);
  const Handle(Geom_BSplineCurve) longer = VEXMakeSpline(spline), source = VEXMakeSpline(Quintic());
  EXPECT_LE(Apart(*source, *longer, 0, 4), 1e-9);
  // An arc of degree 5 equals its Taylor series up to the fifth derivative, so the series about
  // the old end tells where the extended arc must be.
  for (const double beyond : {-0.5, 4.75}) { // where the arcs' own series leads
    const double end = beyond < 0 ? 0 : 4;
    gp_XYZ sum = source->Value(end).XYZ();
    // `power` runs through d^k / k! for the distance d from the old end: for d = -0.5 it is -0.5,
    // 0.125, -0.0208 and so on.
    double power = 1;
    for (int k = 1; k <= 5; ++k)
      sum += source->DN(end, k).XYZ() * (power *= (beyond - end) / k);
    EXPECT_LE((sum - longer->Value(beyond).XYZ()).Modulus(), 1e-8);
  }
}

TEST(SplineChange, NetsLoseTheirBendsWhereTheyMayMove) {
  VEXNet net{5, 7, {}};
  // Values are stored row by row, seven to a row, so the single bump at i = 2, j = 3 has index 17.
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 7; ++j)
      net.values.emplace_back(i, j, i == 2 && j == 3 ? 1 : 0);
  const VEXNet source = net;
  std::vector<char> mayMove(35, 1);
  // With a weight of 0 nothing asks for smoothness, so the values must stay exactly equal.
  VEXSmooth(net, mayMove, 0);
  for (std::size_t k = 0; k < 35; ++k)
    EXPECT_EQ((net.values[k] - source.values[k]).Norm(), 0);
  mayMove[0] = 0;
  VEXSmooth(net, mayMove, 1000);
  EXPECT_EQ(net.values[0].z, 0);
  EXPECT_LT(net.values[17].z, 0.2);
  for (std::size_t k = 0; k < 35; ++k) // a plane even net stays as it is
    EXPECT_LE(std::hypot(net.values[k].x - source.values[k].x, net.values[k].y - source.values[k].y), 1e-10);

  // No small move of a free value makes the sum less.
  const auto cost = [&](const VEXNet& n) {
    double sum = 0;
    for (std::size_t k = 0; k < 35; ++k)
      sum += (n.values[k] - source.values[k]).SquareNorm();
    const auto z = [&](int i, int j) { return n.values[static_cast<std::size_t>(7 * i + j)].z; };
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 7; ++j) {
        sum += i > 0 && i < 4 ? 1000 * std::pow(z(i - 1, j) - 2 * z(i, j) + z(i + 1, j), 2) : 0;
        sum += j > 0 && j < 6 ? 1000 * std::pow(z(i, j - 1) - 2 * z(i, j) + z(i, j + 1), 2) : 0;
      }
    return sum;
  };
  // Value 0 is held and so left out. The sum is quadratic and convex, so it is enough to try each
  // value by itself, both ways.
  for (std::size_t k = 1; k < 35; ++k)
    for (const double step : {1e-4, -1e-4}) {
      VEXNet moved = net;
      moved.values[k].z += step;
      EXPECT_GT(cost(moved), cost(net)) << k;
    }
}
