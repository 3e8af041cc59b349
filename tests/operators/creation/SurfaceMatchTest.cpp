/*
 * These tests build small spline surfaces in a part, have an operator reshape one of them so that
 * its border meets a target, and then measure the result on the geometry itself. Sheet makes a
 * surface from a formula and gives access to its borders, tangents and poles, while the fixture
 * holds one sheet to move, one target and the operator. The usual order is border, then target and
 * options, then Run, because setting the border drops the target. Run changes the surface in
 * place, so the same Sheet shows the shape before and after, and RefreshMathOper brings an earlier
 * shape back. Exact comparison of poles shows that nothing moved, and tolerances are used where a
 * fit is expected.
 */
#include "VEXDriver.h"
#include "VEXHybAssemble.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySurfaceMatchingOper.h"
#include "VEXKyTopologyServices.h"
#include "host/modeler/geometry/BorderGaps.h"

namespace {

using Place = std::function<VEXMathPoint(double u, double v)>;

/// A surface over u and v from 0 to 1, shown in a part.
struct Sheet {
  VEXISpecObject_var feature;
  VEXFace* face;
  // Taken from the face once and not fetched again. The tests rely on Run changing this very
  // object, so At, Across and Poles give the new shape.
  VEXNurbsSurface* surface;

  Sheet(VEXDriver& driver, const Place& place, int number = 6) {
    VEXMathGridOfPoints poles(number, number);
    // The formula gives the poles, not points of the surface. A curved formula is therefore only
    // approached inside, while the corners lie on it. With 6 poles the places are 0, 0.2, 0.4 and
    // so on up to 1.
    for (int i = 0; i < number; ++i)
      for (int j = 0; j < number; ++j)
        poles(i, j) = place(double(i) / (number - 1), double(j) / (number - 1));
    feature = driver.AddSurface(poles, 3, 3);
    VEXListPtrVEXCell faces;
    FindBodyInSpec(feature)->GetAllCells(faces, 2);
    // The modeler's lists count from 1, so this is the first and, for a single surface, the only
    // face.
    face = static_cast<VEXFace*>(faces[1]);
    surface = dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
  }
  VEXMathPoint At(double u, double v) const { return surface->EvalPoint(surface->CreateParam(u, v)); }
  // Picks the edge whose centre lies nearest to the place, so a place halfway along a border, such
  // as (0, 0.5), is the clear choice. A corner would be about as near to two edges.
  VEXEdge* Border(double u, double v) const { // the one through this place
    VEXListPtrVEXCell edges;
    FindBodyInSpec(feature)->GetAllCells(edges, 1);
    const auto distance = [point = At(u, v)](VEXCell* edge) {
      VEXMathPoint middle;
      edge->GetCentre(middle);
      return middle.DistanceTo(point);
    };
    return static_cast<VEXEdge*>(*std::min_element(edges.begin(), edges.end(),
                                                   [&](VEXCell* a, VEXCell* b) { return distance(a) < distance(b); }));
  }
  // Gives the border as a curve on this face, the form in which BorderGaps compares two surfaces.
  VEXPCurve* Line(double u, double v) const { return Border(u, v)->GetPCurve(face); }
  VEXMathVector Across(double v) const { // the tangent with which it leaves u = 0
    VEXMathVector du, dv;
    surface->EvalFirstDeriv(surface->CreateParam(0, v), du, dv);
    return du;
  }
  // Goes through the rows in u and, within them, along v, with indices from 1. Two results can be
  // compared with == only if the numbers of poles and their order agree too, so a changed degree
  // also counts as a change.
  std::vector<VEXMathPoint> Poles() const {
    std::vector<VEXMathPoint> poles;
    for (int i = 1; i <= surface->GetKnotVectorU()->GetNumberOfVertices(); ++i)
      for (int j = 1; j <= surface->GetKnotVectorV()->GetNumberOfVertices(); ++j)
        surface->GetOneControlPoint(i, j, poles.emplace_back());
    return poles;
  }
};

// A shallow wave 3 high that depends on x and y alone. Sheets made from it over neighbouring areas
// nearly continue each other, yet are curved enough for tangency and curvature to matter.
VEXMathPoint Wave(double x, double y) { return {x, y, 3 * std::sin(0.09 * x + 0.05 * y)}; }

class SurfaceMatch : public testing::Test {
protected:
  // Members are built in the order in which they stand here, so the driver has to come before the
  // sheets and the operator that use it.
  VEXDriver driver;
  // Its border at u = 0 runs from y = 1 to y = 51 at x = 2 and is lifted by 2. It misses the
  // target's border in all three coordinates.
  Sheet moved{driver, [](double u, double v) { return Wave(2 + 60 * u, 1 + 50 * v) + VEXMathVector(0, 0, 2 + 9 * u); }};
  // The border at u = 0 lies at x = 0 and runs from y = 50 down to 0, against the direction of the
  // moved one. The operator has to find out by itself which ends belong together.
  Sheet target{driver, [](double u, double v) { return Wave(-60 * u, 50 * (1 - v)); }};
  VEXKySurfaceMatchingOper match{driver.Factory()};
  double values[3] = {};
  VEXMathPoint places[3];
  VEXMathDirection normals[3];

  void SetBorder() { match.SetBoundaryEdge(moved.Border(0, 0.5), moved.face, moved.feature); }
  void SetTarget() { match.SetTargetEdge(target.Border(0, 0.5), target.face, target.feature); }
  // Measures the gaps apart from the operator's own figures. Angle counts from continuity 1 on and
  // curvature from 2 on; below that a 0 takes their place and passes.
  void IsMatched(int continuity, const std::string& which = {}) {
    const BorderGaps gaps(moved.Line(0, 0.5), target.Line(0, 0.5));
    EXPECT_LE(gaps.distance, 1e-3) << which;
    EXPECT_LE(continuity > 0 ? gaps.angle / VEXDegreeToRadian : 0, 0.1) << which;
    EXPECT_LE(continuity > 1 ? gaps.curvature : 0, 1e-3) << which;
  }
};

TEST_F(SurfaceMatch, TheBorderIsReachedInWhateverOrderTheOptionsCome) {
  const std::vector<VEXMathPoint> first = moved.Poles(), others = target.Poles();
  SetBorder();
  for (const int mode : {0, 1})
    for (const int continuity : {0, 1, 2, 3})
      for (const int order : {0, 1, 2}) {
        const auto set = [&] { match.SetTransitionContinuity(continuity); };
        VEXISpecObject_var none;
        // Takes the target of the round before away, so that the options set before SetTarget
        // really come while there is none.
        match.SetTargetEdge(nullptr, nullptr, none);
        if (order == 0)
          set();
        match.SetMatchMode(static_cast<VEXKyMatchMode>(mode));
        if (order == 1)
          set();
        SetTarget();
        if (order == 2)
          set();
        // The mode was set while there was no target and has to hold once there is one.
        EXPECT_EQ(match.GetMatchMode(), mode);
        match.Run();
        // Continuity 3 is held only to the tangency of 1, not to equal curvature. The label reads,
        // for example, 12b for mode 1, continuity 2 and the second order.
        IsMatched(continuity == 3 ? 1 : continuity,
                  std::to_string(mode) + std::to_string(continuity) + char('a' + order));
        match.GetCCValues(values, places, normals);
        EXPECT_LE(values[0], 1e-3);
        EXPECT_LE(continuity ? values[1] : 0, 0.1);
      }
  EXPECT_EQ(target.Poles(), others);
  // One call has to undo all 24 runs, back to the poles from before the first of them.
  match.RefreshMathOper();
  EXPECT_EQ(moved.Poles(), first);
}

TEST_F(SurfaceMatch, AFaceAnEdgeOnItAPlaneAndACurveInSpaceAreTargetsToo) {
  // Counted before the floor and the wire are made, for the comparison at the end.
  const int before = driver.Factory()->GetNumberOfObjects();
  Sheet floor(driver, [](double u, double v) { return Wave(-20 + 60 * u, -20 + 90 * v); });
  const VEXISpecObject_var wire = driver.AddCurve({{0, 0, 0}, {-3, 20, 5}, {0, 50, 0}});
  VEXListPtrVEXCell edges;
  FindBodyInSpec(wire)->GetAllCells(edges, 1);
  auto* edge = static_cast<VEXEdge*>(edges[1]);
  VEXISpecObject_var feature = floor.feature, other = wire;
  const int shown = driver.Factory()->GetNumberOfObjects();
  SetBorder();
  match.SetTransitionContinuity(1);

  // Returns the largest distance of four border points from the floor and raises *angle to the
  // largest angle in degrees between the normals there. The caller must set *angle first. The
  // length of the cross product is the sine, which equals the angle when small and does not mind
  // normals that point opposite ways.
  const auto liesOn = [&](double* angle) { // the floor
    double most = 0;
    for (const double v : {0.0, 0.3, 0.7, 1.0}) {
      const VEXTemporary foot(CreateProjectionOnSur(floor.surface, moved.At(0, v)));
      VEXMathDirection one, two;
      floor.surface->EvalNormal(foot->GetParam(), one);
      moved.surface->EvalNormal(moved.surface->CreateParam(0, v), two);
      most = std::max(most, foot->GetMathPoint().DistanceTo(moved.At(0, v)));
      *angle = std::max(*angle, (one ^ two).Norm() / VEXDegreeToRadian);
    }
    return most;
  };
  const VEXMathDirection down(0, 0, -1);
  // Without a direction and with one straight down, the border has to land on the floor
  // tangentially.
  for (const VEXMathDirection* way : {static_cast<const VEXMathDirection*>(nullptr), &down}) {
    double angle = 0;
    match.SetTargetFace(floor.face, way);
    match.Run();
    EXPECT_LE(liesOn(&angle), 1e-3);
    EXPECT_LE(angle, 0.1);
  }
  // The tangent before the inversion is kept as a reference; a negative product with it means that
  // the surface now leaves the other way.
  const VEXMathVector on = moved.Across(0.5);
  match.InvertTangencyDirection();
  for (const VEXMathDirection* way :
       {&down, static_cast<const VEXMathDirection*>(nullptr)}) { // for this face it stays so
    match.SetTargetFace(floor.face, way);
    match.Run();
    EXPECT_LT(moved.Across(0.5) * on, 0);
  }
  match.SetTargetEdgeToProject(edge, floor.face, feature);
  match.Run();
  // A target of another kind ends the inversion, so the surface leaves the first way again.
  EXPECT_GT(moved.Across(0.5) * on, 0);
  double angle = 0;
  EXPECT_LE(liesOn(&angle), 1e-3);
  EXPECT_LE(angle, 0.1);
  // The border began at x = 2, so a negative x shows that it followed the projected edge and did
  // not just drop onto the floor.
  EXPECT_LE(moved.At(0, 0.5).x, -0.5); // where the edge runs
  match.GetCCValues(values, places, normals);
  EXPECT_LE(values[0], 1e-3);
  EXPECT_LE(values[1], 0.1);

  match.SetTargetEdge(edge, nullptr, other); // no more than its place
  match.Run();
  const VEXTemporary foot(CreateProjectionOnCrv(GetFirstCurve(edge), moved.At(0, 0.4)));
  EXPECT_LE(foot->GetMathPoint().DistanceTo(moved.At(0, 0.4)), 1e-3);
  match.GetCCValues(values, places, normals);
  EXPECT_LE(values[0], 1e-3);
  // Continuity 1 is still set, but an edge without a face has no tangent plane to compare with, so
  // the angle is exactly 0.
  EXPECT_EQ(values[1], 0);

  // The plane through the origin along y and z, that is x = 0. Tangency to a plane means here that
  // the lines leave it squarely, along x.
  match.SetTargetPlane(VEXMathPlane(VEXMathO, VEXMathJ, VEXMathK));
  match.Run();
  for (const double v : {0.0, 0.6, 1.0}) {
    EXPECT_LE(std::abs(moved.At(0, v).x), 1e-3);
    EXPECT_LE(moved.Across(v).GetAngleTo(VEXMathI) / VEXDegreeToRadian, 0.1);
  }
  match.CleanTemporaryGeometry();
  // The operator's helper objects must be gone by now. The last line shows that the count does
  // react to new objects, without which this comparison would say little.
  EXPECT_LE(driver.Factory()->GetNumberOfObjects(), shown);
  EXPECT_GT(shown, before);
}

TEST_F(SurfaceMatch, EachEndLeavesTheBorderAsItIsTold) {
  // Over 40 degrees, round the z axis. The border is as good as an arc, and its ends are met at a right angle.
  const auto outwards = [](double v) {
    return VEXMathVector(std::cos(40 * v * VEXDegreeToRadian), std::sin(40 * v * VEXDegreeToRadian), 0);
  };
  // Gives the four poles of a cubic that stands for the arc. The inner ones lie along the end
  // tangents at 4/3 tan(40/4 degrees), about 0.235 of the radius. For radius 101 and v = 1/3 that
  // is (101, 23.7, 0).
  const auto arc = [&](double radius, double v) {
    const VEXMathVector from = outwards(v > 0.5), along = (VEXMathK ^ from) * (v > 0.5 ? -1 : 1);
    const double pull = v > 0 && v < 1 ? 4.0 / 3 * std::tan(10 * VEXDegreeToRadian) : 0;
    return VEXMathO + (from + along * pull) * radius;
  };
  for (const bool turned : {false, true})
    for (const int mode : {0, 1}) {
      // Four poles at degree 3 make one single piece, which is what the arc formula needs. The
      // radii 101 and 100 leave a gap of 1 to close.
      Sheet out(
          driver, [&](double u, double v) { return arc(101 + 40 * u, v); }, 4);
      Sheet in(
          driver, [&](double u, double v) { return arc(100 - 40 * u, turned ? 1 - v : v); }, 4);
      // A new operator for each round, in place of the fixture's, so that angles and ratios told
      // in one round do not reach the next.
      VEXKySurfaceMatchingOper match(driver.Factory());
      match.SetBoundaryEdge(out.Border(0, 0.5), out.face, out.feature);
      match.SetTargetEdge(in.Border(0, 0.5), in.face, in.feature);
      match.SetMatchMode(static_cast<VEXKyMatchMode>(mode));
      match.SetTransitionContinuity(1);
      match.Run();
      // The lengths after a plain run, with no angle or ratio imposed, are the measure for the
      // factors further down.
      const double lengths[] = {out.Across(0).Norm(), out.Across(1).Norm()};
      // Compares both what the operator reports and what the surface does. The report has a sign,
      // whereas the angle between two vectors has none, hence std::abs.
      const auto isAt = [&](double start, double end) {
        const double wanted[] = {start, end};
        for (const int i : {0, 1}) {
          const auto location = static_cast<VEXKyCstLocation>(i);
          VEXMathVector tangent;
          VEXMathDirection normal;
          // Starts from values no result can have, so an output that is not filled in fails.
          double angle = 999, ratio = 999;
          match.GetTangents(tangent, normal, angle, ratio, location);
          EXPECT_NEAR(angle, wanted[i], 0.1) << turned << mode << i;
          // 0.99 is the cosine of about 8 degrees. With 20 degrees imposed, the tangent handed
          // back must therefore be the unturned one from which the angle is counted.
          EXPECT_GT(tangent * outwards(i), 0.99 * tangent.Norm());
          EXPECT_NEAR(out.Across(i).GetAngleTo(outwards(i)) / VEXDegreeToRadian, std::abs(wanted[i]), 0.1);
        }
      };
      isAt(0, 0);
      match.SetLocalTgAngle(VEXKyImposeValue, 20, VEXKyBorderEnd);
      match.Run();
      // Only the end was told, so the start keeps its 0.
      isAt(0, 20);
      match.SetLocalTgAngle(VEXKyImposeValue, -10, VEXKyBorderStart);
      match.SetTargetEdge(in.Border(0, 0.5), in.face, in.feature); // what was told outlasts a new target
      match.Run();
      isAt(-10, 20);
      match.SetLocalTgAngle(VEXKyReleaseValue, 0, VEXKyBorderEnd);
      // Releasing and going back to the default both lead to 0 degrees; the 5 given along with the
      // default has no effect.
      match.SetLocalTgAngle(VEXKyImposeDefault, 5, VEXKyBorderStart);
      match.SetLocalTgRatio(VEXKyImposeValue, 0.6, VEXKyBorderEnd); // 2.4 times
      match.Run();
      isAt(0, 0);
      // The ratio at one end must not lengthen the tangent at the other.
      EXPECT_NEAR(out.Across(0).Norm() / lengths[0], 1, 0.01);
      EXPECT_NEAR(out.Across(1).Norm() / lengths[1], 2.4, 0.02);
      match.SetLocalTgRatio(VEXKyImposeDefault, 0, VEXKyBorderEnd);
      match.SetGlobalTgRatio(0.3); // 0.65 times
      // Goes back to the first shape, so that the new length comes from the same start as the
      // lengths measured first.
      match.RefreshMathOper();
      match.Run();
      EXPECT_NEAR(out.Across(0.5).Norm() / lengths[0], 0.65, 0.01);
      EXPECT_LE(BorderGaps(out.Line(0, 0.5), in.Line(0, 0.5)).angle / VEXDegreeToRadian, 0.1);
    }
}

TEST_F(SurfaceMatch, AnAngleIsKeptAgainstWhateverTargetComesNext) {
  const auto sheet = [](double slant, double to) { // its lines leave the border aslant
    return [=](double u, double v) { return VEXMathPoint(to * u, 40 * v + slant * u, 0); };
  };
  // The lines of the first sheet lean by 20 over 40, about 27 degrees from the normal of its
  // border, and those of the second stand square on it.
  Sheet out(driver, sheet(20, 40)), in(driver, sheet(0, -40));
  // Its border leans by 10 over 40, about 14 degrees, so the same 10 degrees mean another
  // direction in space than for the straight target.
  Sheet bent(driver, [](double u, double v) { return VEXMathPoint(-40 * u - 10 * v, 40 * v, 0); });
  match.SetBoundaryEdge(out.Border(0, 0.5), out.face, out.feature);
  match.SetTransitionContinuity(1);
  match.SetLocalTgAngle(VEXKyImposeValue, 10, VEXKyBorderStart); // before there is a target
  match.SetLocalTgAngle(VEXKyImposeValue, 10, VEXKyBorderEnd);
  // The straight target comes back last, to show that the angle neither adds up nor keeps a part
  // of what the bent one needed.
  for (Sheet* target : {&in, &bent, &in}) {
    match.SetTargetEdge(target->Border(0, 0.5), target->face, target->feature);
    match.Run();
    for (const auto end : {VEXKyBorderStart, VEXKyBorderEnd}) {
      VEXMathVector tangent;
      VEXMathDirection normal;
      double angle = 999, ratio = 999;
      match.GetTangents(tangent, normal, angle, ratio, end);
      EXPECT_NEAR(angle, 10, 0.1) << (target == &bent) << end;
    }
  }
}

/// At its corners, written with three digits, the borders run on as one line.
TEST_F(SurfaceMatch, ARoundLidInAWallIsLeftAtTheAngleAskedFor) {
  // Turns the drawing by 0.3 radians and scales it in the plane x = 0, so that the corner (1, 1)
  // lies 50 from the centre. Rounding keeps the tangents at the corners from being exactly
  // parallel.
  const auto onWall = [](double x, double y) {
    const auto written = [](double each) { return std::round(each * 1000) / 1000; };
    const double r = 50 / std::sqrt(2.0), c = std::cos(0.3), s = std::sin(0.3);
    return VEXMathPoint(0, written(r * (c * x - s * y)), written(r * (s * x + c * y)));
  };
  const Sheet lid(
      driver,
      [&](double u, double v) {
        // A square blown up to a round shape. From the corner (1, 1) the next poles along the two
        // borders are (5/3, 1/3) and (1/3, 5/3), which lie in opposite directions. The two
        // derivatives there are thus nearly parallel and hardly define a normal.
        const double x = 1 - 2 * u, y = 2 * v - 1;
        return onWall(x * (7 - 3 * y * y) / 4, y * (7 - 3 * x * x) / 4);
      },
      4);
  const Sheet out(
      driver,
      [&](double u, double v) {
        // At u = 0 this is the lid's border at u = 0 made 1.03 times as large, so the corners are
        // about 1.5 apart. It widens to 1.53 times at u = 1.
        const double y = 2 * v - 1, scale = 1.03 + 0.5 * u;
        return onWall(scale * (7 - 3 * y * y) / 4, scale * y);
      },
      4);
  VEXISpecObject_var own = out.feature, other = lid.feature;
  match.SetBoundaryEdge(out.Border(0, 0.5), out.face, own);
  match.SetTargetEdge(lid.Border(0, 0.5), lid.face, other);
  match.SetTransitionContinuity(1);
  for (const double asked : {0, 15}) {
    match.SetLocalTgAngle(VEXKyImposeValue, asked, VEXKyBorderStart);
    match.Run();
    VEXMathVector tangent;
    VEXMathDirection normal;
    double angle = 999, ratio = 999;
    match.GetTangents(tangent, normal, angle, ratio, VEXKyBorderStart);
    EXPECT_NEAR(angle, asked, 0.1);
  }
}

TEST_F(SurfaceMatch, DegreeArcsAndReachAreThoseAskedFor) {
  SetBorder();
  SetTarget();
  const VEXMathPoint middle = moved.At(0.5, 0.5);
  VEXMathVector before, after, along;
  // The derivative at u = 1, the side away from the border, where the effect of diffusion and of
  // the opposite constraint shows.
  moved.surface->EvalFirstDeriv(moved.surface->CreateParam(1, 0.5), before, along);
  match.SetTransitionContinuity(1);
  match.SetTransversalDegree(5);
  match.SetHomogenization(12);
  match.Run();
  EXPECT_EQ(moved.surface->GetKnotVectorU()->GetDegree(), 5);
  EXPECT_EQ(moved.surface->GetKnotVectorV()->GetNumberOfArcs(), 12);
  // How far the middle moved without diffusion being asked for, as the base for the comparison
  // below.
  const double near = moved.At(0.5, 0.5).DistanceTo(middle);
  match.SetHomogenization(-1);
  match.SetDiffusion(1);
  match.Run();
  // With -1 the fixed number of arcs is given up again, and the surface must not stay at 12.
  EXPECT_LT(moved.surface->GetKnotVectorV()->GetNumberOfArcs(), 12);
  EXPECT_GT(moved.At(0.5, 0.5).DistanceTo(middle), near + 0.3); // the rows between give way too
  // The angle by which the far side has turned from its first direction.
  const auto bend = [&] {
    moved.surface->EvalFirstDeriv(moved.surface->CreateParam(1, 0.5), after, along);
    return after.GetAngleTo(before);
  };
  EXPECT_GT(bend(), 1e-3);
  // Diffusion stays on, so the constraint alone has to hold the far tangent, and the matched
  // border must still be tangential afterwards.
  match.SetOppositeConstraint(1);
  match.Run();
  EXPECT_LT(bend(), 1e-6);
  IsMatched(1);
}

TEST_F(SurfaceMatch, PartsOfTheTargetStayOnItsEdge) {
  SetBorder();
  SetTarget();
  const VEXCrvLimits whole = match.GetTargetCurveLimits();
  const double low = whole.GetLow().GetParam(), size = whole.GetHigh().GetParam() - low;
  // Fractions of the edge's length: partly past the end, wholly past it, wholly before the start,
  // partly before it, empty, and turned round. What comes back has to be ordered, not empty and
  // within the edge in all of them. The last pair stays in force for the run.
  const double cases[][2] = {{0.97, 3}, {2, 3}, {-3, -2}, {-1, 0.5}, {0, 0}, {0.6, 0.2}};
  for (const auto& [from, to] : cases) {
    VEXCrvLimits wanted;
    wanted.SetExtremities(low + from * size, low + to * size, whole.GetLow());
    match.SetTargetCurveLimits(wanted);
    const VEXCrvLimits given = match.GetTargetCurveLimits();
    EXPECT_TRUE(given.GetLow().GetParam() >= low && given.GetLow() < given.GetHigh());
    EXPECT_LE(given.GetHigh().GetParam(), low + size);
  }
  match.Run();
  // The range from 0.6 to 0.2 is used as 0.2 to 0.6. Since the borders run against each other, v =
  // 0 of the moved sheet meets 0.6, near y = 20, and v = 1 meets 0.2, near y = 40.
  EXPECT_LE(moved.At(0, 0).DistanceTo(target.At(0, 0.6)), 1e-3); // it runs the other way
  EXPECT_LE(moved.At(0, 1).DistanceTo(target.At(0, 0.2)), 1e-3);
  match.SetProjectionMode(VEXKyWholeEdge);
  match.Run();
  EXPECT_NEAR(std::abs(moved.At(0, 0).y - moved.At(0, 1).y), 50, 1e-3);
  match.SetProjectionMode(VEXKyProjectLimits); // the border begins 1 further
  match.Run();
  // The ends of the original border, y = 1 and y = 51, are projected. The first lands near 1,
  // though not exactly because the edge is wavy, and the second is held at the edge's end at 50.
  // The run before had put the start near 0, so the first shape must be what counts.
  EXPECT_NEAR(moved.At(0, 0).y, 1, 0.5);
  EXPECT_NEAR(moved.At(0, 1).y, 50, 1e-3);
}

TEST_F(SurfaceMatch, APartOfAProjectedEdgeCanBecomeLongerAgain) {
  Sheet floor(driver, [](double u, double v) { return VEXMathPoint(-40 + 80 * u, -10 + 80 * v, 0); });
  const VEXISpecObject_var wire = driver.AddCurve({{0, 0, 5}, {0, 25, 9}, {0, 50, 5}});
  VEXListPtrVEXCell edges;
  FindBodyInSpec(wire)->GetAllCells(edges, 1);
  SetBorder();
  match.SetTargetEdgeToProject(static_cast<VEXEdge*>(edges[1]), floor.face, floor.feature);
  // Kept before the edge is shortened, as the limits asked for later are then those of the part.
  const VEXCrvLimits whole = match.GetTargetCurveLimits();
  VEXCrvParam middle;
  middle.SetParam(0.5, whole);
  match.SetTargetCurveLimits({whole.GetLow(), middle});
  match.SetMatchMode(VEXKyAnalyticMatch);
  EXPECT_EQ(match.GetMatchMode(), VEXKyAnalyticMatch);
  match.Run();
  // The wire is symmetrical about y = 25, so half of it projected straight down covers 25 of the
  // 50.
  EXPECT_NEAR(std::abs(moved.At(0, 0).y - moved.At(0, 1).y), 25, 1e-3);
  match.SetTargetCurveLimits(whole);
  match.Run();
  EXPECT_LE(moved.At(0, 0).DistanceTo({0, 0, 0}), 1e-3);
  EXPECT_LE(moved.At(0, 1).DistanceTo({0, 50, 0}), 1e-3);
}

TEST_F(SurfaceMatch, AClosedBorderRunsAllRoundItsTarget) {
  const auto tube = [](double from, double to, double radius) {
    return [=](double u, double v) {
      return VEXMathPoint(radius * std::cos(VEX2PI * v), radius * std::sin(VEX2PI * v), from + (to - from) * u);
    };
  };
  struct Case {
    int mode;
    double rise; // of the target, from its start to its end
    double gap;
  };
  // In the first mode a straight line stands for the target. Ends that lie apart are met in their middle.
  for (const auto& [mode, rise, gap] : {Case{0, 0, 0.02}, {1, 0, 1e-3}, {0, 0.0005, 0.02}, {1, 0.0005, 0.02}}) {
    // The two tubes have different numbers of poles, a gap of 1 along z and radii that differ by
    // 1. Both close in v, since v = 0 and v = 1 give the same place.
    const Sheet lower(driver, tube(0, -30, 10), 13), upper(driver, tube(1, 31, 11), 9);
    VEXISpecObject_var own = upper.feature, other = lower.feature;
    VEXKySurfaceMatchingOper match(driver.Factory());
    match.SetBoundaryEdge(upper.Border(0, 0.5), upper.face, own);
    // Poles of a parabola in the parameters of the lower tube. With a rise of 0 its middle lies
    // 0.00025 off the straight line in u. With a rise of 0.0005 the ends are that far apart, so
    // their middle is again 0.00025 from either, which is why both cases allow the same gap of
    // 0.02.
    const double nearlyStraight[] = {0, 0, 0.0005, 0.5, rise, 1}; // in u and v
    VEXEdge* target = nullptr;
    CreateEdgeFromCurve(driver.Factory(),
                        driver.Factory()->CreatePNurbs(VEXKnotVector(2), 0, nearlyStraight, nullptr, lower.surface),
                        target);
    match.SetTargetEdge(target, nullptr, other);
    match.SetMatchMode(static_cast<VEXKyMatchMode>(mode));
    EXPECT_EQ(match.GetMatchMode(), mode);
    match.Run();
    const BorderGaps gaps(upper.Line(0, 0.5), static_cast<VEXPCurve*>(GetFirstCurve(target)));
    EXPECT_LE(gaps.distance, gap) << mode << " " << rise;
    // The rows between have to stay closed as well, not only the border that was moved.
    for (const double u : {0., 0.1, 0.5, 1.})
      EXPECT_LT(upper.At(u, 0).DistanceTo(upper.At(u, 1)), 1e-6) << "the seam at " << u << ", mode " << mode;
  }
}

TEST_F(SurfaceMatch, ATubeGoesOnFromOneWhoseSeamIsACornerElsewhere) {
  const auto tube = [](double from, double to, double radius, double start) {
    return [=](double u, double v) {
      const double angle = start + VEX2PI * v;
      return VEXMathPoint(radius * std::cos(angle), radius * std::sin(angle), from + (to - from) * u);
    };
  };
  // The upper seam is turned by 120 degrees, so the lower one meets it at v = 2/3, inside its
  // range. With 12 steps of 30 degrees the first and last legs of the lower poles differ by 30
  // degrees, which makes a corner at that seam.
  const Sheet lower(driver, tube(0, -30, 10, 0), 13), upper(driver, tube(1, 31, 11, VEX2PI / 3), 13);
  VEXISpecObject_var own = upper.feature, other = lower.feature;
  match.SetBoundaryEdge(upper.Border(0, 0.5), upper.face, own);
  match.SetTargetEdge(lower.Border(0, 0.5), lower.face, other);
  match.SetTransitionContinuity(1);
  match.Run();
  const BorderGaps gaps(upper.Line(0, 0.5), lower.Line(0, 0.5));
  EXPECT_LE(gaps.distance, 1e-3);
}

TEST_F(SurfaceMatch, TheConnectionWithTheTargetIsMeasuredNotTheFirstOne) {
  const auto flat = [](double x0, double x1, double z) {
    return [=](double u, double v) { return VEXMathPoint(x0 + u * (x1 - x0), 30 * v, z); };
  };
  // The lid touches the left wing at x = 0 without a gap and faces the right one at x = 30, where
  // the heights differ by 0.25.
  const Sheet left(driver, flat(-30, 0, 0)), right(driver, flat(60, 30, 0.25)), lid(driver, flat(0, 30, 0));
  VEXListPtrVEXBody wings;
  VEXTopData data;
  wings.Append(FindBodyInSpec(left.feature));
  wings.Append(FindBodyInSpec(right.feature));
  VEXBody* both = driver.Factory()->CreateBody();
  // Puts both wings into one body with the left one first, so a measurement that took the first
  // neighbour it found would give 0.
  for (VEXBody* wing : wings)
    both->AddDomain(wing->GetDomain(1));
  VEXISpecObject_var feature = driver.Add(both), own = lid.feature;
  match.SetBoundaryEdge(lid.Border(1, 0.5), lid.face, own);
  match.SetTargetEdge(right.Border(1, 0.5), right.face, feature);
  // Without an array for the normals no values are delivered, and the 0 from the fixture is still
  // there. There has been no Run either: the measurement is of the sheets as they stand.
  match.GetCCValues(values, places, nullptr);
  EXPECT_EQ(values[0], 0);
  match.GetCCValues(values, places, normals);
  EXPECT_NEAR(values[0], 0.25, 1e-6);
  EXPECT_NEAR(values[1], 0, 1e-3);
  EXPECT_NEAR(places[0].x, 30, 1e-6);
  EXPECT_NEAR(std::abs(normals[0].z), 1, 1e-9);
}

TEST_F(SurfaceMatch, TheSurfaceGoesOnTheOtherWayOrInPlanesWhenAsked) {
  SetBorder();
  SetTarget();
  match.SetTransitionContinuity(1);
  match.Run();
  const VEXMathVector on = moved.Across(0.5);
  match.InvertTangencyDirection();
  match.SetMatchMode(VEXKyAnalyticMatch); // for the same target it stays so
  match.Run();
  EXPECT_LT(moved.Across(0.5) * on, 0);
  // The second inversion cancels the first.
  match.InvertTangencyDirection();
  VEXMathDirection up = VEXMathK;
  match.SetPlanarOption(&up);
  // A run without tangency gives the direction the lines have by themselves. Together with up it
  // spans the plane in which they must remain once tangency is asked for, and aside is the normal
  // of that plane.
  match.SetTransitionContinuity(0);
  match.Run();
  const VEXMathDirection aside(moved.Across(0.5) ^ up);
  match.SetTransitionContinuity(1);
  match.Run();
  EXPECT_NEAR(moved.Across(0.5) * aside, 0, 1e-3 * on.Norm());
  IsMatched(1);
  // From here on the present shape is the one RefreshMathOper returns to, instead of the very
  // first.
  match.UseNewGeometry();
  const std::vector<VEXMathPoint> accepted = moved.Poles();
  match.SetPlanarOption(nullptr);
  match.SetTransitionContinuity(0);
  match.SetDiffusion(1);
  match.SetTargetCurveLimits({match.GetTargetCurveLimits().GetLow(), target.Line(0, 0.5)->CreateParam(0.5)});
  match.Run();
  // Makes sure that the shape did change, as going back would otherwise prove nothing.
  EXPECT_NE(moved.Poles(), accepted);
  match.RefreshMathOper();
  EXPECT_EQ(moved.Poles(), accepted);
}

TEST_F(SurfaceMatch, WhatWasTriedBeforeLeavesNothingBehind) {
  using Match = VEXKySurfaceMatchingOper;
  Sheet sheet(
      driver, [](double u, double v) { return Wave(2 + 60 * u, 1 + 50 * v) + VEXMathVector(0, 0, 2 + 9 * u); }, 4);
  // Its border covers only y = 20 to 32, much less than the sheet's 1 to 51, while the large one
  // reaches beyond it on both sides.
  Sheet small(driver, [](double u, double v) { return Wave(-60 * u, 20 + 12 * v); });
  Sheet large(driver, [](double u, double v) { return Wave(-5 - 60 * u, 90 * v - 20); });
  Sheet floor(driver, [](double u, double v) { return VEXMathPoint(120 * u - 60, 120 * v - 40, -20); });
  const auto goTo = [](Sheet& other, int continuity) {
    return [&other, continuity](Match& match) {
      match.SetTargetEdge(other.Border(0, 0.5), other.face, other.feature);
      match.SetProjectionMode(VEXKyProjectLimits);
      match.SetMatchMode(VEXKyAnalyticMatch);
      match.SetTransitionContinuity(continuity);
    };
  };
  const auto fall = [&floor](double aside) {
    // The direction is held inside the closure, so the address handed to the operator stays good
    // as long as the table of cases exists.
    return [&floor, way = VEXMathDirection(aside, 0, -1)](Match& match) { match.SetTargetFace(floor.face, &way); };
  };
  const auto keepToPlanes = [](bool isOn) {
    return [isOn](Match& match) {
      VEXMathDirection plane = VEXMathJ;
      match.SetPlanarOption(isOn ? &plane : nullptr);
    };
  };
  const auto goOn = [](int continuity) {
    return [continuity](Match& match) { match.SetTransitionContinuity(continuity); };
  };
  const auto takeLowDegree = [&](Match& match) {
    goTo(large, 2)(match);
    match.SetTransversalDegree(3);
    match.SetOppositeConstraint(2);
  };
  const auto nothing = [](Match&) {};
  // What always applies is set in both passes, what is tried is set and run only in the second,
  // and what is wanted is set last in both. In the last case the trial is just one more run with
  // the same settings.
  const struct {
    const char* name;
    std::function<void(Match&)> always, tried, wanted;
  } cases[] = {{"a short edge", nothing, goTo(small, 0), goTo(large, 0)},
               {"another direction", nothing, fall(-1), fall(0.5)},
               {"planes", goTo(large, 1), keepToPlanes(true), keepToPlanes(false)},
               {"gentle tangency", goTo(large, 2), goOn(3), goOn(2)},
               {"the same with a low degree", takeLowDegree, nothing, nothing}};
  for (const auto& [name, always, tried, wanted] : cases) {
    std::vector<VEXMathPoint> made[2];
    for (const bool isTried : {false, true}) {
      Match match(driver.Factory());
      match.SetBoundaryEdge(sheet.Border(0, 0.5), sheet.face, sheet.feature);
      always(match);
      if (isTried) {
        tried(match);
        match.Run();
      }
      wanted(match);
      match.Run();
      // Samples a grid of 9 by 9 points: k / 9 is a whole-number division that gives the row, so k
      // = 40 is row 4 and column 4, the place (0.5, 0.5).
      for (int k = 0; k < 81; ++k)
        made[isTried].push_back(sheet.At(k / 9 / 8.0, k % 9 / 8.0));
      // Both passes use the same sheet, so the second must find it as the first did.
      match.RefreshMathOper();
    }
    for (std::size_t k = 0; k < made[0].size(); ++k)
      EXPECT_LE(made[0][k].DistanceTo(made[1][k]), 0.01) << name << " " << k;
  }
}

TEST_F(SurfaceMatch, WhatIsMissingChangesNothing) {
  const std::vector<VEXMathPoint> first = moved.Poles();
  VEXISpecObject_var none;
  // Neither a border nor a target is there yet; the next run has only a target.
  match.Run();
  SetTarget();
  match.Run();
  match.SetTargetFace(target.face, nullptr);
  match.SetBoundaryEdge(nullptr, nullptr, none);
  match.SetTargetPlane(VEXMathPlane());
  match.Run();
  SetBorder(); // takes the target away
  match.Run();
  EXPECT_EQ(match.GetMatchMode(), VEXKyNoMatch);
  SetTarget();
  // After this the operator no longer works, even though border and target are both set: the
  // options and the run below must leave the sheet alone.
  match.CleanTemporaryGeometry();
  match.SetTransitionContinuity(1);
  match.SetLocalTgRatio(VEXKyImposeValue, 1, VEXKyBorderStart);
  match.GetCCValues(values, places, normals);
  match.Run();
  EXPECT_EQ(moved.Poles(), first);
}

} // namespace

TEST_F(SurfaceMatch, AFaceIsNotTornOffTheOneBesideIt) {
  // Makes a flat sheet with x from 2 to 52 and y over 50. Starting at 0 and at 50, the two share
  // the border y = 50, which the assembly turns into a common edge.
  const auto sheet = [this](double y) {
    VEXMathGridOfPoints poles(6, 6);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        poles(i, j) = {2.0 + 10 * i, y + 10 * j, 0};
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        driver.Factory(),
        driver.Factory()->CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3), 0, poles, nullptr), face);
  };
  VEXListPtrVEXBody sheets;
  sheets.Append(sheet(0));
  sheets.Append(sheet(50));
  const std::unique_ptr<VEXHybAssemble> joining(VEXCreateTopAssemble(driver.Factory(), nullptr, sheets));
  joining->Run();
  VEXISpecObject_var joined = driver.Add(joining->GetResult());
  VEXListPtrVEXCell faces, edges;
  FindBodyInSpec(joined)->GetAllCells(faces, 2);
  auto* face = static_cast<VEXFace*>(faces[1]);
  VEXEdge* outer = nullptr;
  // Finds the edge at x = 2 by its centre; the centres of the other three lie at x = 27 or 52.
  for (const auto& border : face->GetBorders())
    if (VEXMathPoint middle; border.cell->GetCentre(middle), middle.x < 3)
      outer = static_cast<VEXEdge*>(border.cell);
  match.SetBoundaryEdge(outer, face, joined);
  SetTarget();
  match.Run();
  VEXMathPoint corner;
  // Row 1, column 6 is the end of the moved border at the common edge, (2, 50, 0).
  dynamic_cast<VEXNurbsSurface*>(face->GetSurface())->GetOneControlPoint(1, 6, corner);
  EXPECT_EQ(corner, VEXMathPoint(2, 50, 0)); // as the other face has it
  match.GetCCValues(values, places, normals);
  // Because that corner is held, the border cannot reach the target, and the measurement has to
  // say so.
  EXPECT_GT(values[0], 1);
}

TEST_F(SurfaceMatch, APoleIsNotOpened) {
  // At u = 0 the factor u makes y zero for any v, so the whole border shrinks to the point (5, 0,
  // 0).
  const Sheet fan(driver, [](double u, double v) { return VEXMathPoint(5 + 40 * u, 50 * u * (v - 0.5), 0); });
  VEXISpecObject_var own = fan.feature;
  const std::vector<VEXMathPoint> first = fan.Poles();
  for (const int continuity : {0, 1}) {
    match.SetBoundaryEdge(fan.Border(0, 0.5), fan.face, own);
    match.SetTransitionContinuity(continuity);
    // Has to be repeated in each round, as setting the border has dropped the target.
    SetTarget();
    match.Run();
    EXPECT_EQ(fan.Poles(), first) << continuity;
    match.GetCCValues(values, places, normals);
    // The largest gap is reported: the target's start at y = 50 is about 50 away from the point,
    // its other end only 5.
    EXPECT_NEAR(values[0], fan.At(0, 0).DistanceTo(target.At(0, 0)), 1e-3) << continuity;
  }
}
