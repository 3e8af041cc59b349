/*
 * Builds small surfaces and curves, matches a border of one to a neighbour and measures the
 * outcome. Typically a line on the border of a sheet and an edge on its neighbour go into a match
 * object, the wanted continuity is set, and Run or RunTogether then changes the sheet in place.
 * The result is read back through the same sheet and border line: as gaps in distance, angle and
 * curvature, as a number of control points, or against a state saved earlier. Settings therefore
 * go in between creation and run, and whatever serves for comparison is read before the run.
 */
#include <gtest/gtest.h>

#include <GeomAdaptor_Surface.hxx>
#include <GeomConvert.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>

#include <numeric>

#include "VEXAnalyticMatchSurface.h"
#include "VEXBorderError.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXGeometricMatchSurface.h"
#include "VEXMatchCurve.h"
#include "VEXSplineApproximation.h"
#include "host/modeler/geometry/BorderGaps.h"
#include "host/modeler/geometry/RoundLid.h"

namespace {

// GoogleTest makes a new fixture for each test, so no geometry is carried over from one to the
// next. Members are built in the order written and destroyed in reverse: the event scope is there
// before the factory and outlasts it.
class Match : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  // Takes over a raw pointer from one of the creating functions. A result that is kept lives to
  // the end of its scope; one that is used as a temporary is deleted at the end of the full
  // expression, after any Run called on it there.
  template <class T> static std::unique_ptr<T> Own(T* made) { return std::unique_ptr<T>(made); }
  // Prepares a match against the full length of the edge but does not run it. The final 1 leaves
  // the work to a later run, which gives the caller time for more settings; tests that pass 0
  // there find the border moved without calling Run.
  std::unique_ptr<VEXAnalyticMatchSurface> MatchTo(VEXPLine* border, VEXCurve* edge, int order) {
    VEXCrvLimits whole;
    edge->GetLimits(whole);
    auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge, whole, 1));
    match->SetContinuity(order);
    return match;
  }

  /// A wavy sheet over [x, x + 60] × [0, 50], turned about the y axis through its start.
  VEXNurbsSurface* Sheet(double x, double z, double degrees, const VEXKnotVector& u, const VEXKnotVector& v,
                         bool rational = false) {
    // The size of the net follows from the knot vectors, so it cannot disagree with them: a cubic
    // with one arc gives 4 rows, and VEXKnotVector(3, 0, 2) gives 5, one more for the second arc.
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    std::vector<double> weights;
    const double c = std::cos(degrees * VEXDegreeToRadian), s = std::sin(degrees * VEXDegreeToRadian);
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j) {
        // The wave is laid over the unturned sheet first and both parts are turned afterwards.
        // With 4 rows, row 1 has along = 20, and in column 0 it has up = 3 * sin(0.9), about 2.35.
        const double along = 60.0 * i / (grid.GetNbRows() - 1), up = 3 * std::sin(0.9 * i + 0.5 * j);
        grid(i, j) = {x + along * c - up * s, 50.0 * j / (grid.GetNbColumns() - 1), z + along * s + up * c};
      }
    // The weights go round through 1, 1.3 and 1.6. In a net of 4 by 4 the corners are numbers 0,
    // 3, 12 and 15, all divisible by 3, so each corner has weight 1 whether the net is read by
    // rows or by columns.
    for (int k = 0; k < grid.GetNbRows() * grid.GetNbColumns(); ++k)
      weights.push_back(1 + 0.3 * (k % 3));
    return factory.CreateNurbsSurface(u, v, rational, grid, weights.data());
  }

  // Ranks start at 1 and v runs fastest, so point (i, j) is found at (i - 1) * columns + j - 1.
  // The last entry is thus the corner where both u and v end, which the tests use as the point
  // across from a border at u = 0.
  static std::vector<VEXMathPoint> Poles(const VEXNurbsSurface* s) {
    std::vector<VEXMathPoint> poles;
    for (int i = 1; i <= s->GetKnotVectorU()->GetNumberOfVertices(); ++i)
      for (int j = 1; j <= s->GetKnotVectorV()->GetNumberOfVertices(); ++j) {
        poles.emplace_back();
        s->GetOneControlPoint(i, j, poles.back());
      }
    return poles;
  }
  // Gives the largest distance between points of equal rank. Nets of different size give infinity,
  // so a check that nothing moved also fails when the match has inserted control points, even if
  // the shape is the same.
  static double Moved(const std::vector<VEXMathPoint>& a, const std::vector<VEXMathPoint>& b) {
    if (a.size() != b.size())
      return VEXMathInfinite;
    double most = 0;
    for (std::size_t i = 0; i < a.size(); ++i)
      most = std::max(most, a[i].DistanceTo(b[i]));
    return most;
  }
};

} // namespace

// Goes through 16 combinations of rational or not, four continuities and two diffusion settings,
// with a new sheet for each so that no result builds on another. The target ends at about x = -2
// and two lower, so the border has a real gap to close.
TEST_F(Match, BordersTakePositionAngleAndCurvatureOfTheirTarget) {
  VEXNurbsSurface* target = Sheet(-62, -2, 0, VEXKnotVector(3, 0, 2), VEXKnotVector(3, 0, 3));
  // In these parameters the second number is u and the fourth is v. The edge goes from v = 1 to v
  // = 0 while the border goes from 0 to 1, so the match has to find out for itself which ends
  // belong together.
  VEXPLine* edge = factory.CreatePLine(target, {0, 1, 0, 1}, {0, 1, 0, 0}); // runs against the border
  const VEXCrvLimits whole(edge->CreateParam(0), edge->CreateParam(1));
  for (const bool rational : {false, true})
    for (const int order : {0, 1, 2, 3})
      for (const int diffusion : {0, 1}) {
        VEXNurbsSurface* sheet = Sheet(0, 0, 20, VEXKnotVector(3), VEXKnotVector(3), rational);
        // Read before the match, as the sheet is changed in place.
        const VEXMathPoint corner = Poles(sheet).back();
        VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
        auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge, whole, 1));
        match->SetContinuity(order);
        match->SetDiffusion(diffusion, 1);
        match->Run();
        const BorderGaps gaps(border, edge);
        const std::string which = std::to_string(order) + (rational ? " rational" : "") + (diffusion ? " spread" : "");
        EXPECT_LE(gaps.distance, 1e-3) << which;
        // Each order includes the ones below it: the angle counts from 1 on and the curvature from
        // 2 on. For order 3 the same three gaps are checked as for 2.
        if (order > 0) {
          EXPECT_LE(gaps.angle, 1e-3) << which;
        }
        if (order > 1) {
          EXPECT_LE(gaps.curvature, 1e-5) << which;
        }
        EXPECT_LE(Poles(sheet).back().DistanceTo(corner), 1e-9) << which; // the side across stays
      }
}

// Matches each of the four sides in turn to a free curve, on a fresh sheet. The degrees and arcs
// differ between u and v, so a mix-up of the two directions would not cancel out, and two of the
// sides are drawn backwards, from 1 to 0.
TEST_F(Match, EverySideCanBeMatchedAndKeepsItsCurves) {
  const VEXKnotVector u(3, 0, 2), v(2, 0, 3);
  const struct {
    double from[2], to[2];
  } sides[] = {{{0, 0}, {0, 1}}, {{1, 1}, {1, 0}}, {{0, 0}, {1, 0}}, {{1, 1}, {0, 1}}};
  for (const auto& side : sides) {
    // The copy stays unmatched and serves as the record of the old shape, both for the border and
    // for the corner across.
    VEXNurbsSurface *sheet = Sheet(0, 0, 0, u, v), *source = factory.CreateNurbsSurface(sheet);
    VEXPLine* border = factory.CreatePLine(sheet, {0, side.from[0], 0, side.from[1]}, {0, side.to[0], 0, side.to[1]});
    VEXPLine* old = factory.CreatePLine(source, {0, side.from[0], 0, side.from[1]}, {0, side.to[0], 0, side.to[1]});
    // Evaluated now because the border moves with the sheet later; the target is built from these
    // old ends.
    const VEXMathPoint start = border->EvalPoint(border->CreateParam(0)),
                       end = border->EvalPoint(border->CreateParam(1));
    // A parabola over the old ends. Its ends lie 1 above them and its middle pole 9 above the
    // chord, so halfway it is 0.25 * 1 + 0.5 * 9 + 0.25 * 1 = 5 above the chord. The temporary
    // vector behind the pointer lives until the whole call has returned.
    VEXCurve* target =
        factory.CreateNurbsCurve(VEXKnotVector(2), 0,
                                 {3, std::vector<VEXMathPoint>{start + VEXMathVector(0, 0, 1),
                                                               start + (end - start) * 0.5 + VEXMathVector(0, 0, 9),
                                                               end + VEXMathVector(0, 0, 1)}
                                         .data()},
                                 nullptr);
    VEXCrvLimits whole;
    target->GetLimits(whole);
    // With 0 as the last argument creation already does the match, so there is no Run here. The
    // match object is deleted at once, and the sheet has to keep its new shape without it.
    Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, target, whole, 0));
    // Compares points at equal parameters, not nearest points, so the border has to run along the
    // target in the same direction and at the same pace.
    for (const double t : {0.0, 0.3, 1.0})
      EXPECT_LE(border->EvalPoint(border->CreateParam(t)).DistanceTo(target->EvalPoint(target->CreateParam(t))), 1e-3);
    // Guards against a test that passes because nothing moved, or because the copy moved along
    // with the sheet.
    EXPECT_GT(old->EvalPoint(old->CreateParam(0.5)).DistanceTo(border->EvalPoint(border->CreateParam(0.5))), 1);
    const VEXSurParam across(0, 1 - side.from[0], 0, 1 - side.from[1]); // the corner across has not moved
    EXPECT_LE(sheet->EvalPoint(across).DistanceTo(source->EvalPoint(across)), 1e-9);
  }
}

// Both strips lie in the plane z = 0 and share the border x = 0, so they are tangent from the
// start and nothing needs to move. Going on along the leaning lines of the target would carry the
// far end aside by 88 * tan(15°), about 23.6, on a strip only 1.5 wide.
TEST_F(Match, ALongStripDoesNotSwingAsideWithLinesThatLean) {
  // The lean shifts y in proportion to x, so at x = 0 it vanishes and both strips have the same
  // border points there, whatever the lean.
  const auto strip = [&](double from, double length, double lean) {
    VEXMathGridOfPoints grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {from + length * i / 3, 0.5 * j + lean * (from + length * i / 3), 0};
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
  };
  VEXNurbsSurface *source = strip(0, 88, 0), *target = strip(-10, 10, std::tan(15 * VEXDegreeToRadian));
  const std::vector<VEXMathPoint> before = Poles(source);
  VEXPLine *border = factory.CreatePLine(source, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  auto match = MatchTo(border, edge, 1);
  match->Run();
  EXPECT_LE(Moved(before, Poles(source)), 1e-6);
}

// Flat sheets in one plane are tangent and free of curvature whatever the direction of their
// lines, so a match of order 1 or 2 has no reason to move a control point.
TEST_F(Match, AFlatSheetStaysBesideAFlatOneHoweverTheirLinesLean) {
  const auto sheet = [&](double from, double leanAtStart, double leanAtEnd) {
    VEXMathGridOfPoints grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // The lean goes evenly from one end of the border to the other. In the last case it is 15
        // at j = 3, so that side rises from (0, 30) to (30, 480) and makes a corner of about 176
        // degrees with the border.
        const double x = from + 10 * i, lean = leanAtStart + (leanAtEnd - leanAtStart) * j / 3;
        grid(i, j) = {x, 10 * j + lean * x, 0};
      }
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
  };
  const struct {
    double its, atStart, atEnd;
  } cases[] = {{1.7, -1, -1}, {-1.7, 3, 3}, {0, 0, 15}}; // the last one has a very wide corner
  for (const auto& [its, atStart, atEnd] : cases)
    for (const int order : {1, 2}) {
      VEXNurbsSurface *source = sheet(0, atStart, atEnd), *target = sheet(-30, its, its);
      const std::vector<VEXMathPoint> before = Poles(source);
      const auto match = MatchTo(factory.CreatePLine(source, {0, 0, 0, 0}, {0, 0, 0, 1}),
                                 factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1}), order);
      // Runs a single match through the joint solver, which has to leave the sheet alone just as
      // Run does; the size of the net must stay the same too, or Moved gives infinity.
      VEXMatchSurface::RunTogether({match.get()});
      EXPECT_LE(Moved(before, Poles(source)), 1e-3) << its << " " << atEnd << " " << order;
    }
}

/// Two control points would do for the border itself.
TEST_F(Match, AFlatSheetTurnsWithItsTargetAlongAStraightBorder) {
  // Row 1 is the straight border at x = 0 and the same for both sheets; row 0 gives each its
  // direction away from it. With a height of 30 the target has z = 0, 25.2, 27.3 and 4.2 in row 0,
  // only 10 away, so its tangent plane turns strongly along a border that is itself a plain line.
  const auto sheet = [&](double from, const VEXKnotVector& along, double lean, double height) {
    VEXMathGridOfPoints grid(2, along.GetNumberOfVertices());
    for (int j = 0; j < grid.GetNbColumns(); ++j) {
      const double y = 30.0 * j / (grid.GetNbColumns() - 1);
      grid(0, j) = {from, y + lean, height * std::sin(j)};
      grid(1, j) = {0, y, 0};
    }
    return factory.CreateNurbsSurface(VEXKnotVector(1), along, 0, grid, nullptr);
  };
  const struct {
    int degree; // of the target
    double lean, height;
  } cases[] = {{3, 0, 2}, {3, 0, 30}, {1, 1, 30}};
  for (const auto& [degree, lean, height] : cases) {
    // The source starts with two control points along the border. These describe the border
    // exactly but not the turning tangent plane, so the match has to add some for the sake of the
    // angle alone.
    VEXNurbsSurface *target = sheet(-10, VEXKnotVector(degree), 0, height),
                    *source = sheet(100, VEXKnotVector(1), lean, 0);
    VEXPLine *border = factory.CreatePLine(source, {0, 1, 0, 0}, {0, 1, 0, 1}),
             *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
    const auto match = MatchTo(border, edge, 1);
    VEXMatchSurface::RunTogether({match.get()});
    EXPECT_LE(BorderGaps(border, edge).angle, 2e-3) << degree << " " << height;
    // A step of 0.2 in u away from the border, which was 20 long before, being a fifth of 100. The
    // match may turn it about the border but not squash it, stretch it or push it along the
    // border: its y has to stay near 0.2 * lean.
    const VEXMathVector beside = source->EvalPoint({0, 0.8, 0, 0.1}) - source->EvalPoint({0, 1, 0, 0.1});
    EXPECT_NEAR(beside.Norm(), 20, 10) << degree << " " << height; // as wide as before
    EXPECT_NEAR(beside.y, 0.2 * lean, 0.5) << degree << " " << height;
  }
}

// The rounding has a radius of 1 and the sheet is 100 long. Curvature 1 lowers a surface by about
// x * x / 2, which is 0.5 at x = 1 already, so the bend has to die out close to the border or the
// whole sheet would be carried off.
TEST_F(Match, AFlatSheetStaysFlatBesideATightRounding) {
  // The axis lies at z = -1 and angle 0 points up, so the line at u = 0 runs along y at z = 0,
  // right on the border. The angle grows towards negative x, which puts the rounding on the other
  // side of the border from the sheet.
  const Handle(Geom_Surface) pipe = new Geom_CylindricalSurface(gp_Ax3({0, 0, -1}, -gp::DY(), gp::DZ()), 1);
  VEXSurface* target =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(
                                                     new Geom_RectangularTrimmedSurface(pipe, 0.0, 1.0, -30.0, 0.0)))));
  // The axis points along -y, so the parameter going from 0 to -30 means y going from 0 to 30, the
  // same way as the border.
  VEXPLine* edge = factory.CreatePLine(target, target->CreateParam(0, 0), target->CreateParam(0, -30));
  for (const int order : {2, 3}) {
    VEXMathGridOfPoints grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {100.0 * i / 3, 10.0 * j, 0};
    VEXNurbsSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
    VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
    const auto match = MatchTo(border, edge, order);
    match->Run();
    EXPECT_LE(BorderGaps(border, edge).curvature, 1e-3) << order;
    // Takes the largest distance from the old plane at 51 points along the middle of the sheet,
    // not just at the border, as a swing may come up anywhere in between.
    double height = 0;
    for (int i = 0; i <= 50; ++i)
      height = std::max(height, std::abs(sheet->EvalPoint({0, i / 50.0, 0, 0.5}).z));
    EXPECT_LE(height, 0.5) << order;
  }
}

// The radii close in on 5, so the curvature at both ends goes from 0.204 to 0.2 in ever smaller
// steps. A solution that depends on such tiny differences, for instance with far more control
// points for one of them, would show up at one of the radii.
TEST_F(Match, AFlatSheetBendsBetweenTwoRoundings) {
  for (const double radius : {4.9, 4.95, 4.98, 4.9975, 4.99999997, 5.0}) {
    // The top line of the pipe is at z = 0 above x, where the angle is 0, and the angle grows
    // towards positive x. So the range -1 to 0 lies to the left of the sheet and 0 to 1 to the
    // right, each touching it along its top line.
    const auto rounding = [&](double x, double from, double to) {
      const Handle(Geom_Surface) pipe =
          new Geom_CylindricalSurface(gp_Ax3(gp_Pnt(x, 0, -radius), gp::DY(), gp::DZ()), radius);
      VEXSurface* surface = factory.Hold<VEXSurface>(
          VEXWrap(&factory, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(
                                new Geom_RectangularTrimmedSurface(pipe, from, to, 0.0, 30.0)))));
      return factory.CreatePLine(surface, surface->CreateParam(0, 0), surface->CreateParam(0, 30));
    };
    VEXMathGridOfPoints grid(6, 4);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {6.0 * i, 10.0 * j, 0};
    VEXNurbsSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(3), 0, grid, nullptr);
    VEXPLine *borders[] = {factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
                           factory.CreatePLine(sheet, {0, 1, 0, 0}, {0, 1, 0, 1})},
             *edges[] = {rounding(0, -1, 0), rounding(30, 0, 1)};
    std::unique_ptr<VEXAnalyticMatchSurface> matches[2];
    for (int i = 0; i < 2; ++i) {
      matches[i] = MatchTo(borders[i], edges[i], 2);
      matches[i]->SetOppositeConstraint(1, 2);
    }
    // Both matches change the same sheet, so they are solved in one go; run one after the other,
    // the second could undo what the first has reached.
    VEXMatchSurface::RunTogether({matches[0].get(), matches[1].get()});
    for (int i = 0; i < 2; ++i)
      EXPECT_LE(BorderGaps(borders[i], edges[i]).angle, 1e-3) << radius;
    // The sheet starts with 6 * 4 = 24 control points.
    EXPECT_LE(Poles(sheet).size(), 60U) << radius;
  }
}

// A run starts from the sheet as it was before the match, not from the last result, until
// AcceptResult makes that result the new starting point. This lets a match be run again and again
// while its target or its settings change.
TEST_F(Match, RunsDontAddUpUntilTheResultIsAccepted) {
  VEXNurbsSurface *sheet = Sheet(0, 0, 10, VEXKnotVector(3), VEXKnotVector(3)),
                  *target = Sheet(-62, -2, 0, VEXKnotVector(3), VEXKnotVector(3));
  VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  VEXFrFCompositeCurve* part =
      factory.CreateCompositeCurve(edge, VEXCrvLimits(edge->CreateParam(0), edge->CreateParam(1)));
  auto match = Own(VEXPGMCreateGeometricMatchSurface(nullptr, &factory, border, part, 1));
  match->SetContinuity(1);
  match->Run();
  const std::vector<VEXMathPoint> once = Poles(sheet);
  match->Run();
  // Exactly equal, not just close: the second run has to start from the same input and take the
  // same steps.
  EXPECT_EQ(Moved(once, Poles(sheet)), 0);
  match->AcceptResult();
  match->Run();
  EXPECT_LE(Moved(once, Poles(sheet)), 1e-3); // it is there already

  std::vector<VEXMathPoint> raised = Poles(target);
  // Undoes the order used by Poles: entry 6 of the 16 goes to row 6 / 4 + 1 = 2 and column 6 % 4 +
  // 1 = 3. The whole target rises by 1 and keeps its shape.
  for (int i = 0; i < 16; ++i)
    target->SetOneControlPoint(i / 4 + 1, i % 4 + 1, raised[static_cast<std::size_t>(i)] + VEXMathVector(0, 0, 1));
  // Taken after the earlier runs, so it already lies on the old target, and the next run has to
  // lift it by the same 1. That works only if Run reads the target anew each time.
  const VEXMathPoint before = border->EvalPoint(border->CreateParam(0.4));
  match->Run();
  EXPECT_LE(border->EvalPoint(border->CreateParam(0.4)).DistanceTo(before + VEXMathVector(0, 0, 1)), 2e-3);
  EXPECT_LE(BorderGaps(border, edge).angle, 1e-3);
}

// Bends the target a little further 90 times and runs the same match after each step. The sheet
// has to follow in steps as small as the cause; a jump would mean that the solver switches to
// another solution on the way.
TEST_F(Match, ASheetBendsEvenlyWithItsTarget) {
  const auto flat = [&](double x, int arcs) {
    VEXMathGridOfPoints grid(3 + arcs, 4);
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {x + 30.0 * i / (grid.GetNbRows() - 1), 10.0 * j, 0};
    return factory.CreateNurbsSurface(VEXKnotVector(3, 0, arcs), VEXKnotVector(3), 0, grid, nullptr);
  };
  VEXNurbsSurface *target = flat(-30, 1), *sheet = flat(0, 3);
  VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  const auto match = MatchTo(border, edge, 2);
  double last = 0;
  for (int step = 0; step < 90; ++step) {
    // Row 2 of 4 is the third one counted from the edge at u = 1. It has no part in position or
    // tangent there, only in the curvature, so the edge stays flat and level while its curvature
    // grows. After all steps the row is 90 * 0.2 = 18 higher.
    for (int j = 1; j <= 4; ++j) {
      VEXMathPoint pole;
      target->GetOneControlPoint(2, j, pole);
      target->SetOneControlPoint(2, j, pole + VEXMathVector(0, 0, 0.2));
    }
    match->Run();
    const double height = sheet->EvalPoint({0, 0.2, 0, 0.5}).z;
    // The exchange stores the new height and hands back the previous one, so each step is compared
    // with the one before. The first is compared with 0, the height of the flat sheet.
    EXPECT_LE(std::abs(height - std::exchange(last, height)), 0.2) << step;
  }
  EXPECT_LE(sheet->GetKnotVectorU()->GetNumberOfVertices(), 8);
}

// The target has 60 arcs along the border and a bump that touches a few of them, while the sheet
// has a single arc. The sheet has to be divided where the bump is, wherever that may be, or the
// angle there is missed.
TEST_F(Match, BordersFollowEachArcOfTheirTarget) {
  const auto flat = [&](double x, int arcs) { // with even parameters
    VEXMathGridOfPoints grid(4, arcs + 3);
    // Gives the knots with the ends repeated: anything below 0 counts as 0 and anything above 1 as
    // 1.
    const auto knot = [&](int k) { return std::clamp(static_cast<double>(k) / arcs, 0.0, 1.0); };
    // Each pole sits at the mean of three successive knots, which makes y exactly 200 * v. For 60
    // arcs the second pole has the knots 0, 0 and 1/60, so y = 200 / 180, about 1.11. Evenly
    // spaced poles would make the parameter run unevenly near the ends.
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {x + 20.0 * i, 200 * (knot(j - 2) + knot(j - 1) + knot(j)) / 3, 0};
    return factory.CreateNurbsSurface(VEXKnotVector(3), {3, 0, arcs}, 0, grid, nullptr);
  };
  for (const int bump : {6, 13, 36, 59}) {
    VEXNurbsSurface *target = flat(-60, 60), *sheet = flat(0, 1);
    VEXMathPoint pole;
    // Row 3 is next to the edge, so lifting one of its poles tilts the tangent plane near that
    // place but leaves the edge itself straight.
    target->GetOneControlPoint(3, bump, pole);
    target->SetOneControlPoint(3, bump, pole + VEXMathVector(0, 0, 5));
    VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
             *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
    const auto match = MatchTo(border, edge, 1);
    match->Run();
    EXPECT_LE(BorderGaps(border, edge).angle, 2e-3) << bump;
  }
}

TEST_F(Match, CurvatureLeavesNoAngleWhereTheFitStraysMost) {
  const auto sheet = [&](double x, double rise) { // bent near the start of its border
    VEXMathGridOfPoints grid(6, 6);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        grid(i, j) = {x + 12.0 * i, 10.0 * j, j == 1 ? rise * (5 - i) : 0};
    return factory.CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(5), 0, grid, nullptr);
  };
  for (const double rise : {6.2, 8.3}) {
    VEXNurbsSurface *target = sheet(-60, rise), *matched = sheet(0, 0);
    VEXPLine *border = factory.CreatePLine(matched, {0, 0, 0, 0}, {0, 0, 0, 1}),
             *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
    const auto match = Own(VEXPGMCreateAnalyticMatchSurface(
        &factory, nullptr, border, edge, VEXCrvLimits(edge->CreateParam(0), edge->CreateParam(1)), 1));
    match->SetContinuity(2);
    match->Run();
    // A match of order 2 must not pay for the curvature with the angle, so the limit here is half
    // of the 1e-3 that other tests allow.
    EXPECT_LE(BorderGaps(border, edge).angle, 5e-4) << rise;
  }
}

// Runs the same task alone and through the joint solver, as both have to be sparing. The sheet
// begins with 4 or 5 control points along the border and the target has 6, so 8 leaves room for
// little more than the arcs of the target.
TEST_F(Match, CurvatureTakesFewControlPoints) {
  for (const int arcs : {1, 2})
    for (const bool together : {false, true}) {
      VEXNurbsSurface *target = Sheet(-62, -2, 0, VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3)),
                      *sheet = Sheet(0, 0, 0, VEXKnotVector(3, 0, arcs), VEXKnotVector(3, 0, arcs));
      VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
               *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
      const auto match = MatchTo(border, edge, 2);
      // Both branches of the conditional need the type void, hence the cast of what Run returns.
      together ? VEXMatchSurface::RunTogether({match.get()}) : static_cast<void>(match->Run());
      EXPECT_LE(sheet->GetKnotVectorV()->GetNumberOfVertices(), 8) << arcs << together;
      EXPECT_LE(BorderGaps(border, edge).curvature, 1e-4) << arcs << together;
    }
}

// The target has degree 8 along the edge and the sheet is a cubic with ten arcs. Raising the sheet
// to degree 8 while keeping its smoothness at the 9 inner knots would take 9 + 9 * 6 = 63 control
// points, so the limit of 40 rules this way out.
TEST_F(Match, ABorderOfManyArcsStaysCubic) {
  VEXNurbsSurface *target = Sheet(-62, -2, 0, VEXKnotVector(3), VEXKnotVector(8, 0, 3)),
                  *sheet = Sheet(0, 0, 0, VEXKnotVector(3), VEXKnotVector(3, 0, 10));
  VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  const auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge,
                                                          VEXCrvLimits(edge->CreateParam(0), edge->CreateParam(1)), 1));
  match->SetContinuity(1);
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(sheet->GetKnotVectorV()->GetNumberOfVertices(), 40);
  EXPECT_LE(BorderGaps(border, edge).angle, 1e-3);
}

// Four neighbours surround one flat sheet, which has to meet all of them with order 3 at once. The
// hard places are its corners, where two neighbours make demands on the same control points.
TEST_F(Match, ASheetTakesTheHighestContinuityOnAllSides) {
  const auto sheet = [&](double fromX, double fromY, const VEXKnotVector& knots, double height) {
    VEXMathGridOfPoints grid(knots.GetNumberOfVertices(), knots.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j) {
        // All neighbours take their poles from one wave over x and y, so they agree where they
        // meet. At (30, 0), for instance, both neighbours have the height 3 * sin(30 / 11), about
        // 1.2, and the corner of the sheet has one place to go to.
        const double x = fromX + 30.0 * i / (grid.GetNbRows() - 1), y = fromY + 30.0 * j / (grid.GetNbColumns() - 1);
        grid(i, j) = {x, y, height * std::sin(x / 11) * std::cos(y / 12)};
      }
    return factory.CreateNurbsSurface(knots, knots, 0, grid, nullptr);
  };
  VEXNurbsSurface* matched = sheet(0, 0, VEXKnotVector(3), 0);
  const struct {
    double x, y;
    VEXSurParam from, to, itsFrom, itsTo;
  } sides[] = {{-30, 0, {0, 0, 0, 0}, {0, 0, 0, 1}, {0, 1, 0, 0}, {0, 1, 0, 1}},
               {30, 0, {0, 1, 0, 0}, {0, 1, 0, 1}, {0, 0, 0, 0}, {0, 0, 0, 1}},
               {0, -30, {0, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 0, 1}, {0, 1, 0, 1}},
               {0, 30, {0, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 0, 0}, {0, 1, 0, 0}}};
  // The first list owns the matches and the second holds the plain pointers that the joint run
  // takes. Growing the first list moves its owners but not the matches, so the pointers stay
  // valid; the owners have to live until the run is over.
  std::vector<std::unique_ptr<VEXAnalyticMatchSurface>> owned;
  std::vector<VEXMatchSurface*> matches;
  std::vector<std::pair<VEXPLine*, VEXPLine*>> joints;
  for (const auto& side : sides) {
    VEXPLine *border = factory.CreatePLine(matched, side.from, side.to),
             *edge = factory.CreatePLine(sheet(side.x, side.y, VEXKnotVector(3, 0, 2), 3), side.itsFrom, side.itsTo);
    VEXCrvLimits whole;
    edge->GetLimits(whole);
    matches.push_back(
        owned.emplace_back(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge, whole, 1)).get());
    matches.back()->SetContinuity(3);
    joints.emplace_back(border, edge);
  }
  VEXMatchSurface::RunTogether(matches);
  EXPECT_LE(Poles(matched).size(), 200U);
  for (const auto& [border, edge] : joints)
    EXPECT_LE(BorderGaps(border, edge).curvature, 0.01);
}

// When one border of several fails, the error names it by its place in the list handed to
// RunTogether, counting from 0. The same two matches are tried in both orders, so a number that
// came from the order of creation would be found out.
TEST_F(Match, AnErrorTellsWhichBorderCannotBeMatched) {
  const VEXKnotVector knots(3);
  VEXNurbsSurface* sheet = Sheet(0, 0, 0, knots, knots);
  // Side 0 gets a neighbour on the left, from x = -62 to -2, and side 1 one on the right, starting
  // at x = 62. In both cases the neighbour offers its opposite side, 1 - side.
  const auto follow = [&](double side, double x, int order) {
    return MatchTo(factory.CreatePLine(sheet, {0, side, 0, 0}, {0, side, 0, 1}),
                   factory.CreatePLine(Sheet(x, 0, 0, knots, knots), {0, 1 - side, 0, 0}, {0, 1 - side, 0, 1}), order);
  };
  constexpr int highest = 3;
  const auto able = follow(0, -62, 1), unable = follow(1, 62, highest + 1);
  // Gives -1 if the run succeeds. An exception that is not a border error passes through and fails
  // the test.
  const auto findError = [](const std::vector<VEXMatchSurface*>& matches) {
    try {
      VEXMatchSurface::RunTogether(matches);
    } catch (const VEXBorderError& error) {
      return static_cast<int>(error.border);
    }
    return -1;
  };
  EXPECT_EQ(findError({able.get(), unable.get()}), 1);
  EXPECT_EQ(findError({unable.get(), able.get()}), 0);
}

// One side of the sheet has shrunk to a point, and the border at u = 0 ends in it. Normals and
// curvatures have no meaning at that point, so a solver that divides by the width of the sheet has
// to cope with a width of 0.
TEST_F(Match, APointedSheetTakesTheHighestContinuity) {
  const auto sheet = [&](double fromX, double fromY, double height, bool isPointed) {
    VEXMathGridOfPoints grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // For j = 3 all four poles get x = 0 and the same y, which closes the side v = 1 to a
        // single point at the end of the border x = 0.
        const double x = isPointed && j == 3 ? 0 : fromX + 10 * i, y = fromY + 10 * j;
        grid(i, j) = {x, y, height * std::sin(x / 11) * std::cos(y / 12)};
      }
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
  };
  VEXNurbsSurface *matched = sheet(0, 0, 0, true), *left = sheet(-30, 0, 2, false), *below = sheet(0, -30, 2, false);
  VEXPLine *borders[] = {factory.CreatePLine(matched, {0, 0, 0, 0}, {0, 0, 0, 1}),
                         factory.CreatePLine(matched, {0, 0, 0, 0}, {0, 1, 0, 0})},
           *edges[] = {factory.CreatePLine(left, {0, 1, 0, 0}, {0, 1, 0, 1}),
                       factory.CreatePLine(below, {0, 0, 0, 1}, {0, 1, 0, 1})};
  std::unique_ptr<VEXAnalyticMatchSurface> matches[2];
  for (int i = 0; i < 2; ++i) {
    matches[i] = MatchTo(borders[i], edges[i], 3);
  }
  VEXMatchSurface::RunTogether({matches[0].get(), matches[1].get()});
  // The match has run over the whole border; only the measurement leaves out the last twentieth.
  borders[0]->SetLimits(
      VEXCrvLimits(borders[0]->CreateParam(0), borders[0]->CreateParam(0.95))); // a pole has no normal
  for (int i = 0; i < 2; ++i)
    EXPECT_LE(BorderGaps(borders[i], edges[i]).angle, 0.01) << i;
}

// The target is a curve across the inside of a surface, not one of its sides. The match has to
// take tangent plane and curvature from the surface at places where both u and v change along the
// curve.
TEST_F(Match, AnyCurveOnASurfaceCanBeTheTarget) {
  VEXNurbsSurface *sheet = Sheet(0, 0, 10, VEXKnotVector(3), VEXKnotVector(3)),
                  *target = Sheet(-50, -2, 0, VEXKnotVector(3, 0, 2), VEXKnotVector(3, 0, 2));
  // Pairs of u and v for the four poles of a curve drawn in the parameters of the target: it
  // starts at (0.8, 0), swings to larger and then to smaller u, and ends at (0.8, 1).
  const double uv[] = {0.8, 0, 0.9, 0.4, 0.7, 0.7, 0.8, 1};
  VEXPNurbs* curve = factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, target);
  VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
  auto match = Own(VEXPGMCreateGeometricMatchSurface(
      nullptr, &factory, border,
      factory.CreateCompositeCurve(curve, VEXCrvLimits(curve->CreateParam(0), curve->CreateParam(1))), 1));
  match->SetContinuity(2);
  match->Run();
  const BorderGaps gaps(border, curve);
  EXPECT_LE(gaps.distance, 1e-3);
  EXPECT_LE(gaps.angle, 1e-3);
  EXPECT_LE(gaps.curvature, 1e-4);
}

// An arc on a long, arched sheet is the edge, and a flat cap inside the arc has to take over its
// curvature. The measure covers the ends of the arc too.
TEST_F(Match, AnArcOnALongSheetGivesItsCurvatureUpToItsEnds) {
  constexpr double length = 400, width = 40; // its parameters run ten times as fast along it as across
  const double arc[4][2] = {{0, -15}, {20, -15}, {20, 15}, {0, 15}};
  VEXMathGridOfPoints bent(4, 4), flat(4, 4);
  double uv[8];
  for (int j = 0; j < 4; ++j) {
    // Turns distances from the middle of the sheet into parameters: the second pole (20, -15)
    // becomes u = 0.5 + 20 / 400 = 0.55 and v = 0.5 - 15 / 40 = 0.125.
    uv[2 * j] = 0.5 + arc[j][0] / length, uv[2 * j + 1] = 0.5 + arc[j][1] / width;
    for (int i = 0; i < 4; ++i) {
      // The two inner columns are raised, so the height is 36 * v * (1 - v): 9 along the middle
      // and about 3.9 where the arc begins and ends. The cap lies level at 7, so its border has to
      // go down at the ends and up in between.
      bent(i, j) = {length * (i / 3.0 - 0.5), width * (j / 3.0 - 0.5), j % 3 ? 12.0 : 0};
      // Row 0 has the same x and y as the arc. Each further row shrinks by another 0.2 towards the
      // middle of the sheet, down to 0.4 of the size.
      flat(i, j) = {arc[j][0] * (1 - 0.2 * i), arc[j][1] * (1 - 0.2 * i), 7};
    }
  }
  const VEXKnotVector knots(3);
  VEXNurbsSurface *target = factory.CreateNurbsSurface(knots, knots, 0, bent, nullptr),
                  *sheet = factory.CreateNurbsSurface(knots, knots, 0, flat, nullptr);
  VEXPNurbs* edge = factory.CreatePNurbs(knots, 0, uv, nullptr, target);
  VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
  const auto match = MatchTo(border, edge, 2);
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(BorderGaps(border, edge).curvature, 1e-3);
}

// Two closed tubes are joined, one above the other, with a gap of 1 in height and 1 in radius.
// Their borders start at different angles, so the start of one must not simply be tied to the
// start of the other.
TEST_F(Match, TubesMeetWhereverTheirSeamsAre) {
  const auto tube = [&](double radius, double z, double seam) {
    // Turning the reference direction about the axis moves the seam without changing the shape of
    // the tube.
    const gp_Ax3 at(gp_Pnt(0, 0, z), gp::DZ(), gp_Dir(std::cos(seam), std::sin(seam), 0));
    const Handle(Geom_Surface) whole = new Geom_CylindricalSurface(at, radius);
    const Handle(Geom_Surface) spline =
        GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(whole, 0.0, VEX2PI, 0.0, 30.0));
    return dynamic_cast<VEXNurbsSurface*>(factory.Hold<VEXSurface>(VEXWrap(&factory, spline)));
  };
  const auto round = [&](VEXSurface* surface, bool atTop) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const double v = (atTop ? limits.GetHigh() : limits.GetLow()).GetV();
    return factory.CreatePLine(surface, surface->CreateParam(limits.GetLow().GetU(), v),
                               surface->CreateParam(limits.GetHigh().GetU(), v));
  };
  for (const double seam : {0.0, 2 * VEXPI / 3, 4.0}) {
    VEXPLine *border = round(tube(11, 31, seam), false), *target = round(tube(10, 0, 0), true);
    VEXCrvLimits whole;
    target->GetLimits(whole);
    const auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, target, whole, 1));
    match->Run();
    EXPECT_LE(BorderGaps(border, target).distance, 1e-3) << seam;
    VEXSurLimits limits;
    border->GetSurface()->GetLimits(limits);
    // Walks over a grid of 20 by 20 points: the remainder gives the place in u and the whole
    // quotient the place in v, each divided by 19 to reach from 0 to 1.
    for (int i = 0; i < 400; ++i) {
      VEXSurParam at;
      at.SetParam(i % 20 / 19.0, i / 20 / 19.0, limits);
      const VEXMathPoint point = border->GetSurface()->EvalPoint(at);
      // If points were paired at wrong angles, the tube would be twisted and its wall drawn in
      // towards the axis. Staying outside the smaller radius of 10, but for a hundredth, shows
      // that this has not happened, which the gap at the border alone would not tell.
      EXPECT_GE(std::hypot(point.x, point.y), 9.99) << seam;
    }
  }
}

// Both tubes start from the same circle of radius 20 at z = 0, one going down and one up, so the
// position fits already and the work lies in angle and curvature. These change all the way round
// because the upper tube is cut off at a slant.
TEST_F(Match, AMitredTubeGivesItsCurvatureAllRound) {
  const auto tube = [&](double height, double slope, double bulge) { // its end rises from the seam on
    const Handle(Geom_Surface) whole = new Geom_CylindricalSurface(gp_Ax3(), 20);
    const Handle(Geom_BSplineSurface) spline =
        GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(whole, 0.0, VEX2PI, 0.0, 1.0));
    // A periodic surface would treat the seam as no border at all; from here on start and end have
    // poles of their own. The number of poles changes with it, so this has to come before the loop
    // that counts them.
    spline->SetUNotPeriodic();
    spline->IncreaseDegree(spline->UDegree(), 3);
    for (int i = 1; i <= spline->NbUPoles(); ++i)
      for (int j = 1; j <= 4; ++j) {
        const gp_Pnt pole = spline->Pole(i, j);
        const double wide = j == 2 || j == 3 ? bulge : 1;
        // Row 1 stays at z = 0 and row 4 gets the full height. For the slanted tube that is 30 -
        // 1.35 * x, so 3 on the side of the seam, at x = 20, and 57 on the opposite side.
        spline->SetPole(i, j, {pole.X() * wide, pole.Y() * wide, (height - slope * pole.X()) * (j - 1) / 3});
      }
    return factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(spline)));
  };
  VEXSurface *own = tube(-30, 0, 1.2), *other = tube(30, 1.35, 1);
  VEXPLine *border = factory.CreatePLine(own, own->CreateParam(0, 0), own->CreateParam(VEX2PI, 0)),
           *target = factory.CreatePLine(other, other->CreateParam(0, 0), other->CreateParam(VEX2PI, 0));
  MatchTo(border, target, 2)->Run();
  EXPECT_LE(BorderGaps(border, target).curvature, 1e-4);
  EXPECT_LE(Poles(dynamic_cast<VEXNurbsSurface*>(own)).size(), 30U);
}

// The target is 10 wide at one end and 110 at the other. Its curvature across the edge is close to
// 4 * slope / width, about 0.0035 at the narrow end and 0.0003 at the wide one. This steep but
// tiny change must not lure the match into adding control points.
TEST_F(Match, BesideATargetThatNearlyEndsInAPointASheetTakesFewControlPoints) {
  const double slope = std::tan(0.5 * VEXDegreeToRadian);
  VEXMathGridOfPoints pointed(4, 4), flat(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) {
      const double x = 100 * i / 3.0, width = x + 10;
      // Lowering the second pole in proportion to the width keeps the tilt at the edge at half a
      // degree everywhere, so only the curvature varies along it.
      pointed(i, j) = {x, width * j / 3, j == 1 ? -width * slope / 3 : 0};
      flat(i, j) = {x, -20.0 * j, 0};
    }
  const VEXKnotVector knots(3);
  VEXNurbsSurface *target = factory.CreateNurbsSurface(knots, knots, 0, pointed, nullptr),
                  *sheet = factory.CreateNurbsSurface(knots, knots, 0, flat, nullptr);
  MatchTo(factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 1, 0, 0}),
          factory.CreatePLine(target, {0, 0, 0, 0}, {0, 1, 0, 0}), 2)
      ->Run();
  EXPECT_LE(Poles(sheet).size(), 30U);
}

// The neighbour already fits the lid, so the match has next to nothing to do. It is held to the
// old shape over its whole area and not just at the border, as a disturbance from the corners
// would spread inwards.
TEST_F(Match, ASheetStaysWhereItIsBesideTheFlatCornersOfALid) {
  const RoundLid round;
  const VEXKnotVector knots(2);
  VEXNurbsSurface* lid = factory.CreateNurbsSurface(knots, knots, 0, round.lid, nullptr);
  for (const int order : {1, 2}) {
    VEXNurbsSurface *next = factory.CreateNurbsSurface(VEXKnotVector(1), knots, 0, round.next, nullptr),
                    *before = factory.CreateNurbsSurface(next);
    const auto match = MatchTo(factory.CreatePLine(next, {0, 0, 0, 0}, {0, 0, 0, 1}),
                               factory.CreatePLine(lid, {0, 1, 0, 0}, {0, 1, 0, 1}), order);
    VEXMatchSurface::RunTogether({match.get()});
    EXPECT_LE(Poles(next).size(), 40U) << order;
    for (int k = 0; k < 121; ++k) {
      // Goes over 11 by 11 points in steps of a tenth: k = 25 gives u = 0.2 and v = 0.3.
      const VEXSurParam at(0, k / 11 / 10.0, 0, k % 11 / 10.0);
      EXPECT_LE(next->EvalPoint(at).DistanceTo(before->EvalPoint(at)), 0.05) << order << " " << k;
    }
  }
}

// The lower edges of two shells follow one line on either side. The second shell has to go on from
// the first and at the same time keep both its side edges where they are.
TEST_F(Match, AShellGoesOnBetweenTwoLinesWithoutDents) {
  // The first shell uses points 0 to 2 and the second points 2 to 4. Point 2 is halfway between
  // its neighbours, as in (141 + 210) / 2 = 175.5, so the two curved side lines run into each
  // other without a kink.
  const VEXMathPoint line[] = {{112, 20, 34}, {141, 40, 21}, {175.5, 37.5, 14.25}, {210, 35, 7.5}, {250, 10, 7}};
  const VEXKnotVector quadratic(2), cubic(3), across(3, 0, 5);
  const int last = across.GetNumberOfVertices() - 1;
  for (const int order : {1, 2}) {
    VEXMathGridOfPoints first(3, last + 1), next(3, 4); // both upright where they start from the lines
    for (int i = 0; i < 3; ++i) {
      const VEXMathPoint &a = line[i], &b = line[i + 2];
      for (int j = 0; j <= last; ++j) {
        // The second pole from each side gets the same y as the first, so the shell leaves its
        // line straight upwards. A plain cosine would tilt it inwards from the start.
        const double angle = VEXPI * j / last, side = j == 1 ? 1 : j == last - 1 ? -1 : std::cos(angle);
        first(i, j) = {a.x, a.y * side, a.z + 7 * std::sin(angle)};
      }
      for (int j = 0; j < 4; ++j)
        next(i, j) = {b.x, j < 2 ? b.y : -b.y, b.z + (j % 3 ? 9 - 2 * i : 0)};
    }
    VEXNurbsSurface *target = factory.CreateNurbsSurface(quadratic, across, 0, first, nullptr),
                    *sheet = factory.CreateNurbsSurface(quadratic, cubic, 0, next, nullptr);
    const auto top = MatchTo(factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
                             factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1}), order);
    std::vector<std::unique_ptr<VEXAnalyticMatchSurface>> sides;
    for (const double side : {0, 1}) {
      // These are the outer poles of the sheet itself, so the curves built from them coincide with
      // its side borders. Matching with order 0 thus pins both sides in place during the joint
      // run.
      const VEXMathPoint poles[] = {next(0, side ? 3 : 0), next(1, side ? 3 : 0), next(2, side ? 3 : 0)};
      sides.push_back(MatchTo(factory.CreatePLine(sheet, {0, 0, 0, side}, {0, 1, 0, side}),
                              factory.CreateNurbsCurve(quadratic, 0, {3, poles}, nullptr), 0));
    }
    // The owners of all three matches are still in scope here, as the list holds plain pointers.
    VEXMatchSurface::RunTogether({sides[0].get(), sides[1].get(), top.get()});
    EXPECT_LE(Poles(sheet).size(), 200U) << order;
    double lean = 0;
    for (int i = 0; i <= 20; ++i) {
      VEXMathDirection normal;
      // A wall that stands upright has a level normal with z = 0, and the arcsine of z is the
      // lean. It is watched along one side over the first fifth behind the joint, where a dent
      // would tip the wall over.
      sheet->EvalNormal({0, i / 100.0, 0, 0}, normal);
      lean = std::max(lean, std::abs(std::asin(normal.z)) / VEXDegreeToRadian);
    }
    EXPECT_LE(lean, 6) << order;
  }
}

/// A four-sided lid closes a three-cornered opening, so its straight side is drawn in two.
TEST_F(Match, SheetsOnBothSidesOfAFlatCornerGoOnFromEachOther) {
  // With 1e-3 a value such as -66.66667 is written as -66.667. The sheets then fit each other only
  // to that digit, and the corner is treated the same way as with nearly exact points.
  for (const double digit : {1e-9, 1e-3}) { // with which their control points are written
    const auto at = [digit](double x, double y) {
      const auto written = [digit](double each) { return std::round(each / digit) * digit; };
      return VEXMathPoint(written(100 * x), written(100 * y), written(-20 * x * (x + y)));
    };
    VEXMathGridOfPoints lid(4, 4), first(4, 4), second(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        const double u = i / 3.0, v = j / 3.0;
        // For u = 1 this gives x = 1 with y from -1 to 0, and for v = 1 it gives x = 1 with y from
        // 1 to 0. The two sides lie on one straight line in plan and meet at (1, 0), a corner of
        // 180 degrees.
        lid(i, j) = at(1 - 2 * (1 - u) * (1 - v), v - u);
        // Both outer sheets begin at x = 1 on one half of that line and end, for v = 1, on the
        // common line y = 0 that leads away from the corner.
        first(i, j) = at(1 + 0.6 * u, v - 1);
        second(i, j) = at(1 + 0.6 * u, 1 - v);
      }
    const auto create = [&](const VEXMathGridOfPoints& net) {
      return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, net, nullptr);
    };
    VEXNurbsSurface *middle = create(lid), *one = create(first), *other = create(second);
    const auto line = [&](VEXSurface* sheet, double u, double v) { // to the corner
      return factory.CreatePLine(sheet, {0, u, 0, v}, {0, 1, 0, 1});
    };
    const auto beside = [&](VEXSurface* sheet) { return factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}); };
    const auto outwards = [&](VEXSurface* sheet) { return factory.CreatePLine(sheet, {0, 0, 0, 1}, {0, 1, 0, 1}); };
    // The first sheet is fitted to the lid before the second is fitted to both, so the second sees
    // the final shape of its neighbour. The temporary match lives until the end of this statement,
    // thus through the run.
    VEXMatchSurface::RunTogether({MatchTo(beside(one), line(middle, 1, 0), 2).get()});
    VEXPLine *joint = outwards(other), *target = outwards(one);
    const auto toLid = MatchTo(beside(other), line(middle, 0, 1), 2), toOne = MatchTo(joint, target, 2);
    VEXMatchSurface::RunTogether({toLid.get(), toOne.get()});
    // Both sheets follow the lid on their own side of the corner, so their joint tells whether the
    // two answers agree there.
    EXPECT_LE(BorderGaps(joint, target).angle, 0.3 * VEXDegreeToRadian) << digit;
  }
}

// The tube is closed at its lower border but split along the seam above it. The match has to go
// all round the border without closing the slit or relying on both ends of the sheet to be the
// same.
TEST_F(Match, ASlitTubeIsMatchedAllRound) {
  constexpr int corners = 8, rows = 4;
  const auto tube = [&](double radius, double z, double slit) { // closed below
    TColgp_Array2OfPnt poles(1, corners, 1, rows);
    for (int i = 1; i <= corners; ++i)
      for (int j = 1; j <= rows; ++j) {
        // The poles sit at eight equal angles, and radius and height grow with each row, so the
        // tube widens upwards. The source starts at z = 21 and the target ends at z = 20.
        const double angle = VEX2PI * i / corners;
        poles(i, j) = {(radius + j) * std::cos(angle), (radius + j) * std::sin(angle), z + 5 * j};
      }
    TColStd_Array1OfReal round(1, corners + 1), up(1, 2);
    TColStd_Array1OfInteger once(1, corners + 1), atEnds(1, 2);
    std::iota(round.begin(), round.end(), 0);
    std::iota(up.begin(), up.end(), 0);
    once.Init(1);
    atEnds.Init(rows);
    const Handle(Geom_BSplineSurface) spline =
        new Geom_BSplineSurface(poles, round, up, once, atEnds, 3, rows - 1, true, false);
    spline->SetUNotPeriodic();
    const int last = spline->NbUPoles();
    // Lifts the last column only, from the second row on. With a slit of 3 the rows rise by 3, 6
    // and 9, while the lowest row stays joined to the first column.
    for (int j = 2; j <= rows; ++j)
      spline->SetPole(last, j, spline->Pole(last, j).Translated({0, 0, slit * (j - 1)}));
    return factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(spline)));
  };
  VEXSurface *source = tube(14, 16, 3), *target = tube(10, 0, 0);
  VEXPLine *border = factory.CreatePLine(source, source->CreateParam(0, 0), source->CreateParam(corners, 0)),
           *edge = factory.CreatePLine(target, target->CreateParam(0, 1), target->CreateParam(corners, 1));
  const auto match = MatchTo(border, edge, 1);
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(BorderGaps(border, edge).angle, 1e-3);
}

// The tubes have five sharp edges, so the normal jumps at each corner and no smooth tangent plane
// exists there. The match is asked for order 1 all the same: it must not give up, and the distance
// has to fit.
TEST_F(Match, TubesWithCornersMeetWhereverTheirSeamsAre) {
  constexpr int corners = 5;
  const auto border = [&](double radius, double z, int seam, bool atTop) {
    VEXMathGridOfPoints grid(corners + 1, 2);
    std::vector<double> knots;
    std::vector<int> times(corners + 1, 1);
    times.front() = times.back() = 2;
    for (int i = 0; i <= corners; ++i) {
      // The remainder brings the last pole back to exactly the same corner as the first. With the
      // seam at 2 the corners are 2, 3, 4, 0, 1 and 2 again.
      const double angle = (i + seam) % corners * VEX2PI / corners;
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {radius * std::cos(angle), radius * std::sin(angle), z + 30 * j};
      knots.push_back(i);
    }
    VEXNurbsSurface* tube =
        factory.CreateNurbsSurface(VEXKnotVector(1, knots, times), VEXKnotVector(1), 0, grid, nullptr);
    const double v = atTop;
    return factory.CreatePLine(tube, tube->CreateParam(0, v), tube->CreateParam(corners, v));
  };
  for (int seam = 0; seam < corners; ++seam) {
    VEXPLine *own = border(11, 31, seam, false), *target = border(10, 0, 0, true);
    const auto match = MatchTo(own, target, 1);
    EXPECT_NO_THROW(match->Run()) << seam;
    EXPECT_LE(BorderGaps(own, target).distance, 2e-3) << seam;
  }
}

// The lines of the target spread out: for j = 0 all have x = 30, and for j = 4 they reach from 0
// to 60, next to the border. The directions across the edge therefore change along it, which makes
// the higher derivatives harder to follow.
TEST_F(Match, TheThirdDerivativeOfAFanIsFollowed) {
  VEXMathGridOfPoints own(5, 5), fan(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j) {
      own(i, j) = {15.0 * i, 10.0 * j, 1.0 * j};
      fan(i, j) = {30 + 15.0 * (i - 2) * j / 4, 10.0 * j - 42, 3 * std::sin(0.7 * i + 0.4 * j)};
    }
  const VEXKnotVector knots(3, 0, 2);
  VEXNurbsSurface *sheet = factory.CreateNurbsSurface(knots, knots, 0, own, nullptr),
                  *target = factory.CreateNurbsSurface(knots, knots, 0, fan, nullptr);
  VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 1, 0, 0}),
           *edge = factory.CreatePLine(target, {0, 0, 0, 1}, {0, 1, 0, 1});
  const auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge,
                                                          VEXCrvLimits(edge->CreateParam(0), edge->CreateParam(1)), 1));
  match->SetContinuity(3);
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(BorderGaps(border, edge).curvature, 1e-4);
  EXPECT_LE(sheet->GetKnotVectorU()->GetNumberOfVertices(), 15);
}

// The tube is fitted to a cylinder and then matched all round with order 2. Its two ends at the
// seam have separate control points, and the match has to move them alike or the tube opens.
TEST_F(Match, ATubeStaysClosed) {
  const auto tube = [&](double radius, double z, double tolerance) {
    const Handle(Geom_Surface) whole = new Geom_CylindricalSurface(gp_Ax3(gp_Pnt(0, 0, z), gp::DZ()), radius);
    const Handle(Geom_Surface) spline =
        VEXFitSurfaceSimply(new GeomAdaptor_Surface(whole, 0, VEX2PI, 0, 30), tolerance, 3, 3, 50, 50).surface;
    return factory.Hold<VEXSurface>(VEXWrap(&factory, spline));
  };
  VEXSurface *own = tube(12, 31, 0.05), *other = tube(10, 0, 1e-4);
  VEXPLine *border = factory.CreatePLine(own, own->CreateParam(0, 0), own->CreateParam(VEX2PI, 0)),
           *target = factory.CreatePLine(other, other->CreateParam(0, 30), other->CreateParam(VEX2PI, 30));
  const auto match = MatchTo(border, target, 2);
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(BorderGaps(border, target).angle, 1e-3);
  // Compares both ends of the tube at several heights, not just at the border, since the match
  // also moves rows further up.
  for (const double v : {0.0, 5.0, 10.0, 20.0})
    EXPECT_LE(own->EvalPoint(own->CreateParam(0, v)).DistanceTo(own->EvalPoint(own->CreateParam(VEX2PI, v))), 1e-6);
}

// Lets the border end in a point of either the sheet or its target. The point has to remain one
// point after the match, although its control points belong to a row that the match may change.
TEST_F(Match, BordersMayEndInAPole) {
  for (const bool ofTarget : {false, true})
    for (const int order : {1, 2}) {
      if (ofTarget && order == 2) // its curvature has no bounds there
        continue;
      VEXNurbsSurface *sheet = Sheet(0, 0, 10, VEXKnotVector(3), VEXKnotVector(3)),
                      *target = Sheet(-62, -2, 0, VEXKnotVector(3), VEXKnotVector(3));
      VEXMathPoint corner;
      VEXNurbsSurface* pointed = ofTarget ? target : sheet;
      // Picks the end of the border at v = 1: row 1 on the sheet, whose border is at u = 0, and
      // row 4 on the target, whose edge is at u = 1. All poles of that side are then moved there.
      pointed->GetOneControlPoint(ofTarget ? 4 : 1, 4, corner);
      for (int i = 1; i <= 4; ++i)
        pointed->SetOneControlPoint(i, 4, corner);
      VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
               *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
      auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge,
                                                        VEXCrvLimits(edge->CreateParam(0), edge->CreateParam(1)), 1));
      match->SetContinuity(order);
      match->Run();
      for (const double u : {0.3, 1.0}) // it stays one point
        EXPECT_LE(pointed->EvalPoint({0, u, 0, 1}).DistanceTo(pointed->EvalPoint({0, 0, 0, 1})), 1e-6);
      border->SetLimits(VEXCrvLimits(border->CreateParam(0), border->CreateParam(0.95))); // a pole has no normal
      const BorderGaps gaps(border, edge);
      EXPECT_LE(gaps.distance, 1e-3) << ofTarget << order;
      EXPECT_LE(gaps.angle, 2e-3) << ofTarget << order;
    }
}

// The target is an exact cylinder piece and so rational, as no polynomial draws a circular arc
// exactly. The polynomial surface can only come close, and the match must accept that within its
// tolerance instead of giving up, also for long arcs.
TEST_F(Match, PolynomialBordersFollowRationalOnes) {
  for (const double angle : {2.0, 4.0, 6.0}) {
    const Handle(Geom_Surface) pipe = new Geom_CylindricalSurface(gp_Ax3(), 10);
    const Handle(Geom_Surface) spline =
        GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(pipe, 0.0, angle, -30.0, 0.0));
    VEXSurface* target = factory.Hold<VEXSurface>(VEXWrap(&factory, spline));
    const VEXFittedSurface piece =
        VEXFitSurfaceSimply(new GeomAdaptor_Surface(pipe, 0, angle, 0, 30), 0.01, 5, 5, 50, 50);
    VEXSurface* surface = factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(piece.surface)));
    const auto line = [&](VEXSurface* on, double v) {
      return factory.CreatePLine(on, on->CreateParam(0, v), on->CreateParam(angle, v));
    };
    VEXPLine *border = line(surface, 0), *edge = line(target, 0);
    const auto match = MatchTo(border, edge, 1);
    EXPECT_NO_THROW(match->Run()) << angle;
    EXPECT_LE(BorderGaps(border, edge).angle, 1e-3) << angle;
  }
}

// The sheet is rational and its target is not, the reverse of the case above. Weights along the
// border make it harder to reproduce a plain curve, and this must not end in a flood of control
// points.
TEST_F(Match, RationalBordersTakeFewControlPointsToFollowOthers) {
  VEXNurbsSurface *target = Sheet(-62, -2, 0, VEXKnotVector(2), VEXKnotVector(2)),
                  *sheet = Sheet(0, 0, 0, VEXKnotVector(3), VEXKnotVector(2, 0, 2), true);
  VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  const VEXCrvLimits whole(edge->CreateParam(0), edge->CreateParam(1));
  const auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge, whole, 1));
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(sheet->GetKnotVectorV()->GetNumberOfVertices(), 12);
  EXPECT_LE(BorderGaps(border, edge).distance, 1e-3);
}

TEST_F(Match, BordersTakeFewControlPointsToFollowAPipe) {
  const auto pipe = [&](double radius, double z, double angle) {
    const Handle(Geom_Surface) whole = new Geom_CylindricalSurface(gp_Ax3(gp_Pnt(0, 0, z), gp::DZ()), radius);
    return Handle(Geom_Surface)(new Geom_RectangularTrimmedSurface(whole, 0.0, angle, 0.0, 30.0));
  };
  const auto hold = [&](const Handle(Geom_Surface) & surface) {
    return factory.Hold<VEXSurface>(VEXWrap(&factory, surface));
  };
  // Returns how many control points the sheet has along the border after the match. The borders
  // may have different parameter ranges, from 0 to own and from 0 to angle.
  const auto match = [&](VEXSurface* sheet, VEXSurface* target, double own, double angle) {
    VEXPLine *border = factory.CreatePLine(sheet, sheet->CreateParam(0, 0), sheet->CreateParam(own, 0)),
             *edge = factory.CreatePLine(target, target->CreateParam(0, 30), target->CreateParam(angle, 30));
    VEXCrvLimits whole;
    edge->GetLimits(whole);
    const auto made = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge, whole, 1));
    made->SetContinuity(1);
    made->Run();
    EXPECT_LE(BorderGaps(border, edge).distance, 1e-3);
    return dynamic_cast<VEXNurbsSurface*>(sheet)->GetKnotVectorU()->GetNumberOfVertices();
  };
  VEXMathGridOfPoints grid(2, 2);
  // A flat sheet over the chord from (10, 0) to (0, 10). The middle of the chord is only 7.07 from
  // the axis, so the border has to bulge out by almost 3 to reach the circle of radius 10.
  grid(0, 0) = {10, 0, 30}, grid(0, 1) = {10, 0, 60}, grid(1, 0) = {0, 10, 30}, grid(1, 1) = {0, 10, 60};
  VEXNurbsSurface* flat = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  EXPECT_LE(match(flat, hold(GeomConvert::SurfaceToBSplineSurface(pipe(10, 0, 1.5))), 1, 1.5), 11);
  const Handle(Geom_Surface) round =
      VEXFitSurfaceSimply(new GeomAdaptor_Surface(pipe(11, 31, 4)), 0.01, 3, 3, 50, 50).surface;
  EXPECT_LE(match(hold(round), hold(pipe(10, 0, 4)), 4, 4), 19);
}

// The ratio law scales the length of the tangents across the border and the angle law turns them,
// each with its own value at the start and at the end. Both are measured against directions and
// lengths read from the match before the run.
TEST_F(Match, LawsStretchAndTurnTheTangents) {
  VEXNurbsSurface *sheet = Sheet(0, 0, 10, VEXKnotVector(3), VEXKnotVector(3)),
                  *target = Sheet(-60, 0, 0, VEXKnotVector(3), VEXKnotVector(3));
  VEXPLine *border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, edge,
                                                    VEXCrvLimits(edge->CreateParam(0), edge->CreateParam(1)), 1));
  match->SetContinuity(1);
  VEXMathDirection references[2];
  double lengths[2] = {};
  match->GetReferenceDirections(references, lengths);
  match->SetRatioLaw(factory.CreateLaw(0, 1, 1, 2.5));
  match->SetAngleLaw(1, 0, factory.CreateLaw(0, 0.4, 1, 0.3)); // the start stays unturned
  match->Run();
  for (const int end : {0, 1}) {
    VEXMathVector across, along;
    sheet->EvalFirstDeriv({0, 0, 0, double(end)}, across, along);
    // At the end the tangent has to be 2.5 times as long as the reference and turned by 0.3. At
    // the start it keeps length and direction, although the angle law has 0.4 there.
    EXPECT_NEAR(across.Norm(), lengths[end] * (end ? 2.5 : 1), 0.01 * lengths[end]);
    EXPECT_NEAR(across.GetAngleTo(references[end]), end ? 0.3 : 0, 1e-3);
  }
  // The turned tangents still have to lie in the tangent plane of the target, so the laws must not
  // spoil the continuity.
  EXPECT_LE(BorderGaps(border, edge).angle, 1e-3);
}

// There is no second surface here: the partner is the mirror image in the plane x = 0. The border
// has to come from about x = 2 onto the plane and cross it at a right angle, since only then does
// the image go on in the same direction.
TEST_F(Match, MirroredSurfacesGoOnSmoothly) {
  VEXNurbsSurface* sheet = Sheet(2, 0, 20, VEXKnotVector(3), VEXKnotVector(3));
  VEXPlane* plane = factory.CreatePlane(VEXMathPlane(VEXMathO, VEXMathJ, VEXMathK));
  VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
  auto match = Own(VEXPGMCreateAnalyticMirrorMatch(&factory, border, plane, nullptr, 1));
  match->SetContinuity(1);
  match->Run();
  for (const double v : {0.0, 0.3, 0.8, 1.0}) {
    VEXMathVector across, along;
    sheet->EvalFirstDeriv({0, 0, 0, v}, across, along);
    EXPECT_LE(std::abs(sheet->EvalPoint({0, 0, 0, v}).x), 1e-3);
    EXPECT_LE(across.GetAngleTo(VEXMathI), 1e-3);
  }
}

/// Where a tiny arc is off, the long one beside it is the cause.
TEST_F(Match, ATinyArcIsNotDividedBecauseOfALongOne) {
  // With a multiplicity of 6 at the ends and 4 inside, degree 5 gives 6 + 4 = 10 control points
  // for one inner knot and 14 for two. The limits thus leave room for one more inner knot of that
  // kind in the first two cases and for two more points in the last.
  const struct {
    std::vector<double> knots;
    int most; // control points along the border
  } cases[] = {{{0, 0.0005, 1}, 14}, {{0, 0.9995, 1}, 14}, {{0, 0.3, 0.3005, 1}, 16}};
  const Handle(Geom_Surface) whole = new Geom_CylindricalSurface(gp_Ax3(gp_Pnt(0, 0, 0), gp::DX()), 600);
  VEXSurface* target = factory.Hold<VEXSurface>(
      VEXWrap(&factory, Handle(Geom_Surface)(new Geom_RectangularTrimmedSurface(whole, 0.0, 2.0, -500.0, 0.0))));
  VEXPLine* edge = factory.CreatePLine(target, target->CreateParam(0, 0), target->CreateParam(2, 0));
  for (const auto& [knots, most] : cases)
    for (const bool together : {false, true}) {
      std::vector<int> times(knots.size(), 4);
      times.front() = times.back() = 6;
      const VEXKnotVector along(5, knots, times);
      VEXMathGridOfPoints grid(3, along.GetNumberOfVertices());
      for (int i = 0; i < 3; ++i)
        for (int j = 0; j < grid.GetNbColumns(); ++j)
          grid(i, j) = {500.0 * i, 1000 * along.ParameterAssociatedToVertexRank(j + 1), 0};
      VEXNurbsSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(2), along, 0, grid, nullptr);
      VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
      const auto match = MatchTo(border, edge, 1);
      if (together)
        VEXMatchSurface::RunTogether({match.get()});
      else
        match->Run();
      EXPECT_LE(sheet->GetKnotVectorV()->GetNumberOfVertices(), most) << knots[1] << together;
      EXPECT_LE(BorderGaps(border, edge).angle, 1e-3) << knots[1] << together;
    }
}

// The target has a joint at 0.3 where its curvature jumps. The sheet has a tiny first arc up to
// 0.0005 and a long one that contains this joint. The long arc has to be divided right at the
// joint, which needs only two more control points.
TEST_F(Match, ALongArcBesideATinyOneGetsTheJointOfItsTarget) {
  const auto sheet = [&](double from, double to, const VEXKnotVector& along, double joint, double bend) {
    VEXMathGridOfPoints grid(2, along.GetNumberOfVertices());
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j) {
        const double y = along.ParameterAssociatedToVertexRank(j + 1);
        // Level up to the joint and rising with the square of the distance behind it, at most 40 *
        // 0.49 = 19.6. Both rows rise alike, so the edge itself is bent and a match of order 0 has
        // something to follow.
        grid(i, j) = {i ? to : from, 100 * y, bend * std::pow(std::max(0.0, y - joint), 2)};
      }
    return factory.CreateNurbsSurface(VEXKnotVector(1), along, 0, grid, nullptr);
  };
  constexpr double joint = 0.3;
  VEXNurbsSurface *target = sheet(-30, 0, VEXKnotVector(3, {0, joint, 1}, {4, 2, 4}), joint, 40),
                  *source = sheet(0, 60, VEXKnotVector(3, {0, 0.0005, 1}, {4, 1, 4}), 0, 0);
  VEXPLine *border = factory.CreatePLine(source, {0, 0, 0, 0}, {0, 0, 0, 1}),
           *edge = factory.CreatePLine(target, {0, 1, 0, 0}, {0, 1, 0, 1});
  const auto match = MatchTo(border, edge, 0);
  VEXMatchSurface::RunTogether({match.get()});
  EXPECT_LE(source->GetKnotVectorV()->GetNumberOfVertices(), 7); // 4, one for the tiny arc, two for the joint
  EXPECT_LE(BorderGaps(border, edge).distance, 1e-3);
}

// A surface goes on smoothly into its mirror image if, seen as a function of the distance from the
// plane, it has no odd derivatives there. Order 3 therefore asks for the first and the third to
// vanish.
TEST_F(Match, TheCurvatureOfMirroredSurfacesChangesSmoothly) {
  VEXPlane* plane = factory.CreatePlane(VEXMathPlane(VEXMathO, VEXMathJ, VEXMathK));
  for (const bool together : {false, true}) {
    VEXNurbsSurface* sheet = Sheet(2, 0, 20, VEXKnotVector(3), VEXKnotVector(3));
    VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
    auto match = Own(VEXPGMCreateAnalyticMirrorMatch(&factory, border, plane, nullptr, 1));
    match->SetContinuity(3);
    together ? VEXMatchSurface::RunTogether({match.get()}) : static_cast<void>(match->Run());
    const Handle(Geom_Surface) kernel = VEXKernelSurface(sheet);
    for (const double v : {0.0, 0.3, 0.8, 1.0}) {
      const gp_Vec first = kernel->DN(0, v, 1, 0), second = kernel->DN(0, v, 2, 0), third = kernel->DN(0, v, 3, 0);
      // Turns derivatives by u into one by x. The first derivative has no part beside the plane
      // normal, so the third one by x is (third - 3 * second * x'' / x') / x'^3; the cube follows
      // in the division below. Only y and z matter, as x is the distance itself.
      const gp_Vec odd = third - second * (3 * second.X() / first.X()); // by the distance from the plane
      EXPECT_LE(std::hypot(odd.Y(), odd.Z()) / std::pow(first.X(), 3), together ? 1e-6 : 1e-8) << v;
    }
  }
}

// Two requests that have no answer: a tangent plane from a bare line, and a line at u = 0.5, which
// is not a border of the sheet. Both have to fail in Run, and the sheet must come out with exactly
// its old control points, not half changed.
TEST_F(Match, WhatCannotBeMatchedStaysAsItWas) {
  VEXNurbsSurface* sheet = Sheet(0, 0, 10, VEXKnotVector(3), VEXKnotVector(3));
  const std::vector<VEXMathPoint> before = Poles(sheet);
  VEXCurve* line = factory.CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(0, 50, 0));
  VEXPLine* border = factory.CreatePLine(sheet, {0, 0, 0, 0}, {0, 0, 0, 1});
  const VEXCrvLimits part(line->CreateParam(0), line->CreateParam(50));
  auto match = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, line, part, 1));
  match->SetContinuity(1); // a line has no tangent plane
  EXPECT_THROW(match->Run(), VEXError);
  VEXPLine* inside = factory.CreatePLine(sheet, {0, 0.5, 0, 0}, {0, 0.5, 0, 1});
  auto wrong = Own(VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, inside, line, part, 1));
  EXPECT_THROW(wrong->Run(), VEXError);
  EXPECT_EQ(Moved(before, Poles(sheet)), 0);
}

// A curve can be moved at its end but not at a point inside it. The failed attempt at 0.75 must
// leave the end at (40, 0, 0); the same call at 1 then brings it to the target point.
TEST_F(Match, OnlyWholeCurvesAreMatched) {
  const VEXMathPoint poles[] = {{0, 0, 0}, {40.0 / 3, 0, 0}, {80.0 / 3, 0, 0}, {40, 0, 0}};
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  VEXPoint* target = factory.CreatePoint({32, 3, 0});
  const auto match = [&](double end) {
    VEXPointOnCurve* point = factory.CreatePointOnCurve(curve, curve->CreateParam(end));
    Own(VEXPGMCreateMatchCurve(&factory, point, curve, target, 1))->Run();
  };
  EXPECT_THROW(match(0.75), VEXError);
  EXPECT_LE(curve->EvalPoint(curve->CreateParam(1)).DistanceTo({40, 0, 0}), 1e-9);
  match(1);
  EXPECT_LE(curve->EvalPoint(curve->CreateParam(1)).DistanceTo({32, 3, 0}), 1e-9);
}

// Levels count differently from the orders of surfaces: 1 is the point, 2 adds the tangent and 3
// the curvature. Each is tried at both ends of the curve, while the other end has to keep its
// point and its first derivative.
TEST_F(Match, CurvesTakePointTangentAndCurvature) {
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < 4; ++i)
    poles.push_back({10.0 * i, 4 * std::sin(1.5 * i), 0});
  const double weights[] = {1, 2, 1, 1};
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane({-10, 5, 3}, VEXMathI, VEXMathK), 8);
  for (const bool rational : {false, true})
    for (const bool atEnd : {false, true})
      for (const int level : {1, 2, 3}) {
        VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), rational, {4, poles.data()}, weights);
        const VEXCrvParam at = curve->CreateParam(atEnd), other = curve->CreateParam(!atEnd),
                          anchor = circle->CreateParam(1);
        VEXCrvEvalResult own, fixed, matched, kept, target;
        curve->Eval(at, EvalUpToFirstDerivative, own);
        curve->Eval(other, EvalUpToFirstDerivative, fixed);
        auto match =
            Own(VEXPGMCreateMatchCurve(&factory, factory.CreatePointOnCurve(curve, at), curve, circle, anchor, 1));
        match->SetMatchedContinuity(level);
        match->SetFixedContinuity(2);
        match->SetTension(2);
        const int direction = match->GetDirection();
        // Runs the same match for both senses along the circle. The tangent is twice the old one
        // after either run and not four times after the second, so the second run does not build
        // on the first.
        for (const int sense : {direction, -direction}) {
          match->SetDirection(sense);
          match->Run();
          circle->Eval(anchor, EvalUpToSecondDerivative, target);
          curve->Eval(at, EvalUpToSecondDerivative, matched);
          curve->Eval(other, EvalUpToFirstDerivative, kept);
          EXPECT_LE(matched.point.DistanceTo(target.point), 1e-9);
          EXPECT_LE(kept.point.DistanceTo(fixed.point) + (kept.first - fixed.first).Norm(), 1e-8);
          if (level > 1) {
            EXPECT_NEAR(matched.first.Norm(), 2 * own.first.Norm(), 1e-8);
            EXPECT_NEAR(matched.first * target.first / matched.first.Norm() / target.first.Norm(), sense, 1e-12);
          }
          if (level > 2) {
            // The cross product of first and second derivative, divided by the cube of the speed,
            // gives the curvature as a vector that does not depend on how fast the parameter runs.
            // For a circle of radius 8 its length is 1 / 8.
            const VEXMathVector curvature = (matched.first ^ matched.second) / std::pow(matched.first.Norm(), 3);
            EXPECT_NEAR(curvature.Norm(), 1 / 8.0, 1e-9);
            // The circle has a speed of 8, so its own cross product is divided by 8 cubed: 64 /
            // 512 = 1 / 8. Running the other way turns this vector round, hence the factor sense.
            EXPECT_LE((curvature - (target.first ^ target.second) * (sense / std::pow(8.0, 3))).Norm(), 1e-9);
          }
        }
      }
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles.data()}, nullptr);
  VEXCartesianPoint* point = factory.CreatePoint({-5, 2, 1});
  auto match =
      Own(VEXPGMCreateMatchCurve(&factory, factory.CreatePointOnCurve(curve, curve->CreateParam(0)), curve, point, 0));
  // Created with 0, so the end lies on the point without a Run. A point has no tangent, which is
  // why asking for level 2 afterwards has to fail.
  EXPECT_LE(curve->EvalPoint(curve->CreateParam(0)).DistanceTo({-5, 2, 1}), 1e-12);
  match->SetMatchedContinuity(2);
  EXPECT_THROW(match->Run(), VEXError);
}
