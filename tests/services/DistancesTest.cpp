/*
 * Measures point sets against geometry with three operators: distances to a mixed list of
 * elements, distances to one surface, and the comparison of two face borders by distance, angle,
 * curvature and overlap. The Distances fixture supplies lines, surfaces and a brute-force
 * reference. Borders builds on it: BorderOf picks an edge with its curve and orientation, and
 * Compare samples one border and prepares the operator against the other. The two distance
 * operators have their results once constructed, whereas the border comparison yields them only
 * after Run.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <gp_Cylinder.hxx>
#include <gp_Pln.hxx>
#include <gp_Sphere.hxx>

#include "VEXKyDistanceOper.h"
#include "VEXKyPtsToCrvDistOper.h"
#include "VEXKyPtsToSurfDistOper.h"

namespace {

using Points = std::vector<VEXMathPoint>;

VEXMathSetOfPointsND SetOf(const Points& points) {
  VEXMathSetOfPointsND set(3);
  for (const VEXMathPoint& point : points)
    set.AddPoint(point);
  return set;
}

VEXMathPoint At(const VEXMathSetOfPointsND& set, int i) {
  VEXMathPoint point;
  set.GetPoint(i, point);
  return point;
}

class Distances : public Model {
protected:
  // The temporary vector lives until the call returns, so its data pointer is valid just for the
  // duration of CreateNurbsCurve.
  VEXNurbsCurve* Line(const VEXMathPoint& from, const VEXMathPoint& to) {
    return factory.CreateNurbsCurve(VEXKnotVector(1), 0, {2, Points{from, to}.data()}, nullptr);
  }
  // Uses at(0), so a body without faces ends the test with an exception instead of reading past
  // the end.
  VEXSurface* SurfaceOf(const TopoDS_Face& face) { return All<VEXFace>(BodyOf(face)).at(0)->GetSurface(); }
  /// A sheet bent like a hairpin: both legs 2 apart.
  VEXNurbsSurface* Hairpin() {
    VEXMathGridOfPoints grid(6, 2);
    const Points profile = {{0, 0, 0}, {40, 0, 0}, {80, 0, 0}, {80, 0, 2}, {40, 0, 2}, {0, 0, 2}};
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = profile[static_cast<std::size_t>(i)] + VEXMathVector(0, 10.0 * j, 0);
    // The knots have to suit the grid: 6 points at degree 3 leave 6 - 3 = 3 spans. Adding a row to
    // the profile means changing the knots as well.
    return factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(1), 0, grid, nullptr);
  }
  // Evaluates a grid of 2001 by 21 points on the surface. A sample can miss the true foot but
  // never be nearer than it, so the result is an upper bound of the distance.
  static double BruteForce(const VEXSurface* surface, const VEXMathPoint& point) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    double least = VEXMathInfinite;
    for (int i = 0; i <= 2000; ++i)
      for (int j = 0; j <= 20; ++j) {
        VEXSurParam param;
        param.SetParam(i / 2000.0, j / 20.0, limits);
        least = std::min(least, surface->EvalPoint(param).DistanceTo(point));
      }
    return least;
  }
};

} // namespace

TEST_F(Distances, TheNearerElementCounts) {
  VEXNurbsCurve* curve = Line({0, 0, 5}, {10, 0, 5});
  VEXSurface* floor = SurfaceOf(BRepBuilderAPI_MakeFace(gp_Pln(), 0, 10, -5, 5).Face());
  // The second and the last point are both 0.5 below the curve and share the minimum. The fourth
  // lies beyond the end of the curve, 4 away from it, which is the maximum.
  const Points points = {{2, 0, 1}, {3, 0, 4.5}, {4, 1, 1}, {14, 0, 5}, {5, 0, 4.5}};
  const Points expected = {{2, 0, 0}, {3, 0, 5}, {4, 1, 0}, {10, 0, 5}, {5, 0, 5}};
  VEXMathSetOfPointsND set = SetOf(points);
  VEXListPtrVEXGeometry geometry;
  // It coincides with the first sample; if it counted, the distance there would be 0 instead of
  // the 1 to the floor.
  geometry.Append(factory.CreatePoint({2, 0, 1})); // has no distances
  geometry.Append(curve);
  geometry.Append(floor);
  const int before = factory.GetNumberOfObjects();
  // The second turn reverses the list, since the outcome must not depend on the order of the
  // elements.
  for (int turn = 0; turn < 2; ++turn, std::reverse(geometry.begin(), geometry.end())) {
    const VEXKyDistanceOper distances(&factory, geometry, &set, 0.1);
    ASSERT_EQ(distances.GetProjectionPoints()->GetNumberOfPoints(), 5);
    for (int i = 0; i < 5; ++i) {
      const auto at = static_cast<std::size_t>(i);
      EXPECT_LE(distances.GetProjectionPoint(i).DistanceTo(expected[at]), 1e-6) << i;
      EXPECT_NEAR(distances.GetDistance(i), points[at].DistanceTo(expected[at]), 1e-6) << i;
    }
    EXPECT_EQ(distances.GetIndexMin(), 1); // the first of equal ones
    EXPECT_EQ(distances.GetPointMax(), points[3]);
  }
  // Whatever the operator creates for its search must be gone from the factory again.
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(Distances, TheNearestSurfaceNeedNotLieInTheNearestBox) {
  // The spheres share their centre, so their boxes are nested. A sample at radius 12, (7.2, 0,
  // 9.6), is inside all three boxes, and these alone cannot tell that the sphere of radius 10 is
  // the nearest.
  VEXListPtrVEXGeometry balls;
  for (const double radius : {30, 10, 20})
    balls.Append(SurfaceOf(BRepBuilderAPI_MakeFace(gp_Sphere(gp::XOY(), radius)).Face()));
  Points points;
  for (int i = 1; i < 80; ++i)
    points.push_back(VEXMathPoint() + VEXMathVector(0.6, 0, 0.8) * (0.5 * i));
  VEXMathSetOfPointsND set = SetOf(points);
  const VEXKyDistanceOper distances(&factory, balls, &set, 0.1);
  for (int i = 0; i < 79; ++i) {
    // Rounds to the next multiple of 10 and keeps it within the existing radii: 17 gives 20 and a
    // distance of 3, 2 gives 10 and a distance of 8. Halfway, as at 15, either sphere is 5 away.
    const double radius = 0.5 * (i + 1), nearest = std::clamp(10 * std::round(radius / 10), 10.0, 30.0);
    EXPECT_NEAR(distances.GetDistance(i), std::abs(radius - nearest), 1e-6) << radius;
  }
}

TEST_F(Distances, APointThatIsNoPlaceCostsOnlyItsOwn) {
  VEXSurface* floor = SurfaceOf(BRepBuilderAPI_MakeFace(gp_Pln(), 0, 10, -5, 5).Face());
  VEXNurbsCurve* curve = Line({0, 0, 5}, {10, 0, 5});
  // The last value is finite, but its square overflows a double, so a test for finite coordinates
  // alone would let it through.
  for (const double no : {std::nan(""), HUGE_VAL, 1e300}) {
    VEXMathSetOfPointsND set = SetOf({{2, 0, 4}, {no, 0, 4}, {3, 0, 1}});
    // Bit 1 puts the curve into the list and bit 2 the floor. The first point is 1 from the curve
    // and 4 from the floor, the third the other way round.
    for (const int with : {1, 2, 3}) {
      VEXListPtrVEXGeometry geometry;
      if (with & 1)
        geometry.Append(curve);
      if (with & 2)
        geometry.Append(floor);
      const VEXKyDistanceOper distances(&factory, geometry, &set, 0);
      EXPECT_NEAR(distances.GetDistance(0), with & 1 ? 1 : 4, 1e-6);
      EXPECT_EQ(distances.GetDistance(1), -1);
      EXPECT_NEAR(distances.GetDistance(2), with & 2 ? 1 : 4, 1e-6);
      // The unusable point keeps its slot, so indices of projections and samples still match.
      EXPECT_EQ(distances.GetProjectionPoints()->GetNumberOfPoints(), 3);
    }
  }
}

TEST_F(Distances, WithoutGeometryThereAreNone) {
  VEXMathSetOfPointsND one = SetOf({{1, 2, 3}}), none = SetOf({});
  VEXListPtrVEXGeometry geometry;
  const VEXKyDistanceOper nothing(&factory, geometry, &one, 0);
  EXPECT_EQ(nothing.GetDistance(0), -1);
  // Index 0 is also returned when nothing was measured; it does not prove that there is a nearest
  // or farthest point.
  EXPECT_EQ(nothing.GetIndexMax(), 0);
  geometry.Append(Hairpin());
  const VEXKyDistanceOper withoutFactory(nullptr, geometry, &one, 0);
  EXPECT_EQ(withoutFactory.GetDistance(0), -1);
  const VEXKyDistanceOper empty(&factory, geometry, &none, 0);
  EXPECT_EQ(empty.GetIndexMin(), 0);
}

TEST_F(Distances, APathCrossesToTheNearerSideOfAClosedSurface) {
  VEXSurface* pipe = SurfaceOf(BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, VEX2PI, 0, 20).Face());
  VEXNurbsSurface* hairpin = Hairpin();
  Points throughPipe, throughHairpin;
  for (int i = 0; i <= 100; ++i) {
    // The path crosses the pipe close to its axis, where the foot swings from one side to the
    // other. An offset of 0.2 keeps it off the axis itself, where every direction is equally near.
    // The last samples rise to z = 23, above the face's 20, and are still expected to be measured
    // radially.
    throughPipe.push_back({-15 + 0.3 * i, 0.2, 3 + 0.2 * i});
    throughHairpin.push_back({12 + 0.1 * i, -2 + 0.1 * i, -1 + 0.04 * i}); // from beside it
  }
  throughPipe.push_back({12, 0, 10});
  // A search that only continues from the previous foot would stay on the side of x = 10 and find
  // 22 instead of 2.
  throughPipe.push_back({-12, 0, 10}); // far from the last one
  for (const double tolerance : {0.0, 1.0}) {
    VEXMathSetOfPointsND set = SetOf(throughPipe), projections(3);
    std::vector<double> distances(throughPipe.size());
    // The constructor does the whole work and writes into the caller's arrays, so the temporary
    // object need not be kept.
    VEXKyPtsToSurfDistOper(&factory, pipe, &set, distances.data(), &projections, nullptr, tolerance);
    for (std::size_t i = 0; i < throughPipe.size(); ++i) {
      const VEXMathPoint& p = throughPipe[i];
      const double expected = std::abs(std::hypot(p.x, p.y) - 10);
      EXPECT_NEAR(distances[i], expected, 1e-6) << i;
      EXPECT_NEAR(At(projections, static_cast<int>(i)).DistanceTo(p), expected, 1e-6) << i;
    }
    set = SetOf(throughHairpin);
    // The array still holds distances from the pipe. With no selection given, they have to be
    // overwritten, not taken as already measured.
    VEXKyPtsToSurfDistOper(&factory, hairpin, &set, distances.data(), nullptr, nullptr, tolerance);
    // Takes every fifth sample only, because each reference value costs about 42000 evaluations.
    for (std::size_t i = 0; i < throughHairpin.size(); i += 5) {
      const double sampled = BruteForce(hairpin, throughHairpin[i]); // 0.1 apart
      EXPECT_LE(distances[i], sampled + 1e-9) << i;
      EXPECT_GE(distances[i], sampled - 0.1) << i;
    }
  }
}

TEST_F(Distances, APathOverWavesFindsTheNearestOne) {
  VEXMathGridOfPoints grid(60, 60);
  for (int i = 0; i < 60; ++i)
    for (int j = 0; j < 60; ++j)
      grid(i, j) = {1.0 * i, 1.0 * j, 3 * std::sin(0.2 * i + 0.1 * j)};
  VEXNurbsSurface* waves =
      factory.CreateNurbsSurface(VEXKnotVector(3, 0, 57), VEXKnotVector(3, 0, 57), 0, grid, nullptr);
  Points path;
  for (int i = 0; i < 1600; ++i) // enough for several cores
    path.push_back({5 + 0.03 * i, 30 + 5 * std::sin(0.0125 * i), 5});
  VEXMathSetOfPointsND set = SetOf(path);
  std::vector<double> distances(path.size());
  // The whole path is measured at once, where a foot can serve the search for the next point. The
  // loop below repeats each point in isolation to show that this changes no result.
  VEXKyPtsToSurfDistOper(&factory, waves, &set, distances.data(), nullptr, nullptr, 1);
  for (std::size_t i = 0; i < path.size(); ++i) {
    const std::unique_ptr<VEXDistanceMinPtSur> alone(VEXCreateDistanceMin(&factory, path[i], waves));
    EXPECT_NEAR(distances[i], alone->GetDistance(), 1e-6) << i;
  }
}

TEST_F(Distances, OnlyChosenPointsWithoutDistanceAreMeasured) {
  VEXSurface* floor = SurfaceOf(BRepBuilderAPI_MakeFace(gp_Pln(), 0, 10, 0, 10).Face());
  Points points;
  for (int i = 0; i < 40; ++i)
    points.push_back({0.2 * i, 1, 1.0 + i});
  // Projections start as copies of the samples, so an entry that was not written still has z = 1 +
  // i, while a measured one has z = 0.
  VEXMathSetOfPointsND set = SetOf(points), projections = SetOf(points);
  std::vector<double> distances(40, -1);
  distances[33] = 7;
  // One bit per point, 32 to a word: bit 1 of the second word is point 33, bit 3 is point 35.
  // Point 33 is selected but already has the distance 7 and must keep it.
  int selection[2] = {1 << 5, (1 << 1) | (1 << 3)}; // 5, 33, 35
  const VEXKyPtsToSurfDistOper measured(&factory, floor, &set, distances.data(), &projections, selection, 0);
  for (int i = 0; i < 40; ++i) {
    const bool isMeasured = i == 5 || i == 35;
    EXPECT_NEAR(distances[static_cast<std::size_t>(i)], isMeasured ? 1.0 + i : i == 33 ? 7 : -1, 1e-9) << i;
    EXPECT_NEAR(At(projections, i).z, isMeasured ? 0 : 1.0 + i, 1e-9) << i;
  }
  // Entries of -1 must not win the minimum; point 5 gives it with 6, and point 35 the maximum with
  // 36.
  EXPECT_NEAR(measured.GetDistanceMin(), 6, 1e-9);
  EXPECT_EQ(measured.GetPointMax(), points[35]);
}

// Borders of faces against each other

namespace {

class Borders : public Distances {
protected:
  struct Border {
    VEXFace* face = nullptr;
    VEXEdge* edge = nullptr;
    VEXCurve* curve = nullptr;
    short orientation = 1;
  };
  static Border BorderOf(VEXFace* face, VEXEdge* edge) { // the surface lies to its left
    short edgeSense = 1, faceSense = 1;
    face->GetSurface(&faceSense);
    Border border{face, edge, edge->GetCurve(&edgeSense)};
    // Each sign tells of one reversal: of the curve in the edge, of the surface in the face, and
    // of the side the face lies on. Two reversals cancel out, so only the product matters.
    border.orientation = static_cast<short>(edgeSense * faceSense * edge->GetSide(face));
    return border;
  }
  /// The border of a face that passes nearest a point.
  Border BorderOf(const TopoDS_Face& shape, const VEXMathPoint& at = {0, 5, 0}) {
    // Edges are judged by their centres alone. The default point is the centre of a border along x
    // = 0 from y = 0 to 10, the one that the shapes below share.
    VEXBody* body = BodyOf(shape);
    std::vector<VEXEdge*> edges = All<VEXEdge>(body);
    const auto distance = [&](const VEXEdge* edge) {
      VEXMathPoint middle;
      edge->GetCentre(middle);
      return middle.DistanceTo(at);
    };
    return BorderOf(All<VEXFace>(body)[0], *std::min_element(edges.begin(), edges.end(), [&](VEXEdge* a, VEXEdge* b) {
                      return distance(a) < distance(b);
                    }));
  }
  /// Runs along the border of the first face and compares with the second.
  std::unique_ptr<VEXKyPtsToCrvDistOper> Compare(const Border& sampled, const Border& target, int samples = 7) {
    VEXCrvParam start, end;
    sampled.edge->GetParams(start, end);
    // Parameters and points are filled together because Run rejects samples and parameters of
    // different number. Both are members of the fixture and passed by address, so finish with one
    // comparison before preparing the next.
    params.SetSize(samples);
    points.Reset();
    for (int i = 0; i < samples; ++i) {
      VEXCrvParam param;
      // The division spreads the samples from end to end and needs at least two of them.
      param.SetParam(i / (samples - 1.0), start, end);
      params.SetParam(i, param);
      points.AddPoint(sampled.curve->EvalPoint(param));
    }
    // In each pair of arguments the target comes before the sampled border. Nothing is measured
    // until the caller invokes Run.
    return std::make_unique<VEXKyPtsToCrvDistOper>(
        &factory, target.curve, &points, sampled.curve, &params, target.face->GetSurface(), sampled.face->GetSurface(),
        target.orientation, sampled.orientation, target.edge, sampled.edge, target.face, sampled.face);
  }
  /// A plane from x = 0 along a slope, or from there to the left; its normal up or down.
  static TopoDS_Face Slope(double degrees, bool up = true) {
    const double a = degrees * VEXDegreeToRadian;
    const gp_Dir normal(-std::sin(a), 0, std::cos(a)), along(std::cos(a), 0, std::sin(a));
    // Reversing the normal also reverses the local y axis. The second range below therefore runs
    // from -10 to 0, which covers the same strip y = 0 to 10.
    const gp_Ax3 axes(gp::Origin(), up ? normal : -normal, along);
    return BRepBuilderAPI_MakeFace(gp_Pln(axes), 0, 10, up ? 0 : -10, up ? 10 : 0);
  }
  static TopoDS_Face Floor(double low, double high, double z = 0) {
    return BRepBuilderAPI_MakeFace(gp_Pln(gp_Ax3(gp_Pnt(0, 0, z), gp::DZ(), gp::DX())), low, high, 0, 10);
  }
  /// A part of a cylinder that is tangent to the floor at x = 0 and goes to the left or to the right from there.
  static TopoDS_Face Arch(double radius, bool right, bool upwards) {
    // The angle 0 of the cylinder points from its centre to the origin, which makes it tangent to
    // the floor there. The sign of the axis decides whether growing angles lead to the left or to
    // the right, and the range along the axis follows it, so that y stays within 0 to 10.
    const double side = right == upwards ? -1 : 1;
    const gp_Ax3 axes(gp_Pnt(0, 0, upwards ? radius : -radius), gp_Dir(0, side, 0), gp_Dir(0, 0, upwards ? -1 : 1));
    return BRepBuilderAPI_MakeFace(gp_Cylinder(axes, radius), 0, 1, side > 0 ? 0 : -10, side > 0 ? 10 : 0);
  }

  VEXMathSetOfPointsND points{3};
  VEXSetOfCrvParams params;
};

} // namespace

TEST_F(Borders, AnglesAreThoseBetweenTheFaces) {
  const Border floor = BorderOf(Floor(-10, 0));
  // At 0 degrees the slope continues the floor smoothly. The 0.004 is small enough to count as no
  // angle at all, and -120 is reported without its sign. Turning the normal must change nothing,
  // as the orientation of the border makes up for it.
  for (const double degrees : {0.0, 0.004, 30.0, 90.0, -120.0})
    for (const bool up : {true, false}) {
      const auto comparison = Compare(floor, BorderOf(Slope(degrees, up)));
      ASSERT_EQ(comparison->Run(), 1);
      const VEXKyCCKResults& found = *comparison->GetResults();
      const double expected = degrees == 0.004 ? 0 : std::abs(degrees);
      EXPECT_NEAR(found.GetAngleMin(), expected, 1e-6) << degrees << up;
      EXPECT_NEAR(found.GetAngleMax(), expected, 1e-6) << degrees << up;
      EXPECT_EQ(found.GetCurvatureMax(), 0);
      EXPECT_EQ(found.GetDistanceMax(), 0);
      EXPECT_EQ(found.GetDACArray()->GetNumberOfPoints(), 7);
      EXPECT_EQ(found.GetOverlappingResult()->Size(), 7);
    }
}

TEST_F(Borders, FacesOfOneBodyShareTheCurveOfTheirEdge) {
  // The sphere ends at a latitude of 30 degrees. Its surface arrives there 60 degrees steeper than
  // the lid, which continues horizontally.
  VEXBody* bowl = BodyOf(BRepPrimAPI_MakeSphere(gp_Ax2(), 10, -VEXPIBY2, VEXPI / 6).Shape()); // with a flat lid
  for (VEXEdge* edge : All<VEXEdge>(bowl)) {
    VEXListPtrVEXCell faces;
    edge->GetUsers(bowl, faces);
    // The list of faces counts from 1. Edges that do not join two faces, such as the seam of the
    // sphere, are passed over.
    if (faces.Size() != 2)
      continue;
    const Border one = BorderOf(static_cast<VEXFace*>(faces[1]), edge);
    const Border other = BorderOf(static_cast<VEXFace*>(faces[2]), edge);
    for (const auto& [sampled, target] : {std::pair(one, other), {other, one}}) {
      const auto comparison = Compare(sampled, target);
      ASSERT_EQ(comparison->Run(), 1);
      EXPECT_NEAR(comparison->GetResults()->GetAngleMin(), 60, 1e-6);
      EXPECT_NEAR(comparison->GetResults()->GetAngleMax(), 60, 1e-6);
      // A flat lid against a curvature of 0.1 differs by 0.1 with a mean of 0.05, that is 200
      // percent.
      EXPECT_NEAR(comparison->GetResults()->GetCurvatureMin(), 200, 1e-6);
    }
    return;
  }
  // Reached only if no edge joins two faces; otherwise the test would pass without having compared
  // anything.
  FAIL() << "the lid has no border";
}

TEST_F(Borders, CurvaturesAreComparedAcross) {
  // The percentage is the difference of the curvatures over the mean of their sizes. Radii 20 and
  // 10 give 0.05 and 0.1, so 0.05 / 0.075. Bent to opposite sides they differ by 0.15, which gives
  // 200.
  const struct {
    TopoDS_Face sampled, target;
    double percent;
  } cases[] = {{Floor(-10, 0), Arch(10, true, true), 200},
               {Arch(20, false, true), Arch(10, true, true), 100 * 0.05 / 0.075},
               {Arch(20, false, true), Arch(10, true, false), 200}, // like an S
               {Arch(15, false, false), Arch(15, true, false), 0}};
  for (const auto& [sampled, target, percent] : cases) {
    const auto comparison = Compare(BorderOf(sampled), BorderOf(target));
    ASSERT_EQ(comparison->Run(), 1);
    EXPECT_NEAR(comparison->GetResults()->GetCurvatureMin(), percent, 1e-6);
    EXPECT_NEAR(comparison->GetResults()->GetCurvatureMax(), percent, 1e-6);
    EXPECT_NEAR(comparison->GetResults()->GetAngleMax(), 0, 1e-6);
  }
}

TEST_F(Borders, FacesOverlapBesideTheirCommonBorder) {
  const Border floor = BorderOf(Floor(-10, 0));
  // The floor lies left of x = 0. A second sheet overlaps it if it reaches across that border, as
  // from -0.5, or if it extends to the same side, as from -10. Touching at 0 is no overlap.
  const struct {
    double low, high;
    int overlaps;
  } cases[] = {{-10, 0.5, 1}, {0.5, 10, 0}, {0, 10, 0}, {-0.5, 10, 1}};
  for (const auto& [low, high, overlaps] : cases) {
    // Chooses the end of the sheet near x = 0 as its border. At 0.5 aside and 1 above, the
    // distance is hypot(1, 0.5).
    const auto comparison = Compare(floor, BorderOf(Floor(low, high, 1), {std::abs(low) < 1 ? low : high, 5, 1}));
    ASSERT_EQ(comparison->Run(), 1);
    EXPECT_NEAR(comparison->GetResults()->GetDistanceMax(), std::hypot(1, std::abs(low) < 1 ? low : high), 1e-9);
    EXPECT_EQ((*comparison->GetResults()->GetOverlappingResult())[4], overlaps) << low;
  }
}

TEST_F(Borders, AMergedCurveTellsWhatCorresponds) {
  const Border floor = BorderOf(Floor(-10, 0));
  const Border longer = BorderOf(BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(0, 0, 1), gp::DZ()), 0, 10, 0, 14), {0, 7, 1});
  VEXListPtrVEXCurve curves;
  curves.Append(floor.curve);
  curves.Append(longer.curve);
  VEXRawCollint orientations;
  for (const Border& border : {floor, longer})
    orientations.Append(border.curve->EvalFirstDeriv({1, 0, 0}).y > 0 ? 1 : -1);
  // Declared before the comparison and thus destroyed after it, so the operator's pointer stays
  // valid.
  const VEXVar<VEXEdgeCurve> merged = VEXVar<VEXEdgeCurve>::Take(new VEXEdgeCurve);
  merged->SetCurves(curves, nullptr, orientations);
  const auto comparison = Compare(floor, longer);
  // Without the merged curve the nearest point counts, straight above at a distance of 1. With it,
  // equal fractions correspond: y = 10 on one border belongs to y = 14 on the other, hence
  // hypot(4, 1), while the starts are still 1 apart.
  for (const bool isMerged : {false, true}) {
    comparison->SetMergedCurve(isMerged ? static_cast<VEXEdgeCurve*>(merged) : nullptr);
    ASSERT_EQ(comparison->Run(), 1);
    EXPECT_NEAR(comparison->GetResults()->GetDistanceMax(), isMerged ? std::hypot(4, 1) : 1, 1e-6); // end to end
    EXPECT_NEAR(comparison->GetResults()->GetDistanceMin(), 1, 1e-6);
  }
}

TEST_F(Borders, PolesAreMeasuredBesideThem) {
  const auto slice = [](double from, double to) {
    return BRepBuilderAPI_MakeFace(gp_Sphere(gp::XOY(), 10), from, to, 0, VEXPIBY2).Face();
  };
  // The middle of the common meridian, a quarter circle from the equator to the pole. At the pole
  // the derivative along the longitude vanishes, so the normal cannot be taken from the
  // derivatives there.
  const VEXMathPoint meridian(10 * VEXINVSQRT2, 0, 10 * VEXINVSQRT2);
  const auto comparison = Compare(BorderOf(slice(-1, 0), meridian), BorderOf(slice(0, 1), meridian));
  ASSERT_EQ(comparison->Run(), 1);
  EXPECT_EQ(comparison->GetResults()->GetAngleMax(), 0);
  EXPECT_EQ(comparison->GetResults()->GetCurvatureMax(), 0);

  // A border that is nothing but the pole has no direction.
  const Border whole = BorderOf(slice(0, 1), meridian);
  VEXSurface* sphere = whole.face->GetSurface();
  VEXPLine* pole = factory.CreatePLine(sphere, {0, 0, 0, VEXPIBY2}, {0, 1, 0, VEXPIBY2});
  VEXCrvLimits limits;
  pole->GetLimits(limits);
  for (int i = 0; i < params.GetSize(); ++i) {
    VEXCrvParam param;
    param.SetParam(i / 6.0, limits);
    params.SetParam(i, param);
    // Replacing works because Compare has left as many points as there are parameters.
    points.ReplacePoint(i, VEXMathPoint(0, 0, 10));
  }
  comparison->SetDistOperParams(whole.curve, &points, pole, &params, sphere, sphere, 1, 1, whole.edge, nullptr,
                                whole.face, whole.face);
  EXPECT_EQ(comparison->Run(), 0);
  EXPECT_EQ(comparison->GetErrorCode(), 1);
}

TEST_F(Borders, WhereABorderStandsStillItsNeighbourCounts) {
  const Border floor = BorderOf(Floor(-10, 0));
  VEXSurface* plane = floor.face->GetSurface();
  // The first two and the last two control points coincide, so the first derivative of this cubic
  // is zero at both ends. The five samples include these ends, and their direction has to come
  // from beside them.
  const double uv[] = {0, 0, 0, 0, 0, 10, 0, 10};
  VEXPNurbs* border = factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, plane); // without speed at its ends
  params.SetSize(5);
  for (int i = 0; i < 5; ++i) {
    params.SetParam(i, border->CreateParam(i / 4.0));
    points.AddPoint(border->EvalPoint(params.GetParam(i)));
  }
  for (const bool up : {true, false}) { // the angle is the same on either side of the slope
    const Border slope = BorderOf(Slope(30, up));
    VEXKyPtsToCrvDistOper comparison(&factory, slope.curve, &points, border, &params, slope.face->GetSurface(), plane,
                                     slope.orientation, 1, slope.edge, floor.edge, slope.face, floor.face);
    ASSERT_EQ(comparison.Run(), 1);
    EXPECT_NEAR(comparison.GetResults()->GetAngleMin(), 30, 1e-6) << up;
    EXPECT_NEAR(comparison.GetResults()->GetAngleMax(), 30, 1e-6) << up;
  }
}

TEST_F(Borders, ASlowTargetHasADirection) {
  const Border floor = BorderOf(Floor(-10, 0)), slope = BorderOf(Slope(30, false));
  VEXSurface* plane = slope.face->GetSurface();
  VEXCrvParam ends[2];
  slope.edge->GetParams(ends[0], ends[1]);
  double uv[4];
  for (int i = 0; i < 2; ++i) {
    // Finds the surface parameters of the edge's two ends, so that the new curve runs along the
    // same border in the same sense and the orientation copied from slope remains right.
    const std::unique_ptr<VEXDistanceMinPtSur> place(
        VEXCreateDistanceMin(&factory, slope.curve->EvalPoint(ends[i]), plane));
    uv[2 * i] = place->GetParam().GetU();
    uv[2 * i + 1] = place->GetParam().GetV();
  }
  Border slow = slope;
  // The 1e5 in the knots stretches the parameter range, so the derivative is tiny though not zero
  // and must still count as a direction.
  slow.curve = factory.CreatePNurbs(VEXKnotVector(1, 0, 1, 0, 1e5), 0, uv, nullptr, plane);
  const auto comparison = Compare(floor, slow);
  ASSERT_EQ(comparison->Run(), 1);
  EXPECT_NEAR(comparison->GetResults()->GetAngleMax(), 30, 1e-6);
}

TEST_F(Borders, WhatCannotBeMeasuredFails) {
  const Border floor = BorderOf(Floor(-10, 0)), slope = BorderOf(Slope(45));
  const auto comparison = Compare(floor, slope);
  const auto given = [&](VEXCurve* target, VEXMathSetOfPointsND* samples, VEXSurface* targetSurface) {
    comparison->SetDistOperParams(target, samples, floor.curve, &params, targetSurface, floor.face->GetSurface(), 1, 1,
                                  nullptr, nullptr, nullptr, nullptr);
    return comparison->Run();
  };
  VEXMathSetOfPointsND none(3), three = SetOf({{0, 1, 0}, {0, 2, 0}, {0, 3, 0}});
  // This call has all it needs and shows that edges and faces may be null. Each failure after it
  // is therefore due to the one argument that changed.
  EXPECT_EQ(given(slope.curve, &points, slope.face->GetSurface()), 1);
  EXPECT_EQ(given(slope.curve, &points, nullptr), 0);
  EXPECT_EQ(given(slope.curve, nullptr, slope.face->GetSurface()), 0);
  EXPECT_EQ(given(slope.curve, &three, slope.face->GetSurface()), 0); // as many parameters as samples
  EXPECT_EQ(given(nullptr, &points, slope.face->GetSurface()), 0);
  // An empty set is no failure, even though the parameters still number seven; the maximum is then
  // 0.
  EXPECT_EQ(given(slope.curve, &none, slope.face->GetSurface()), 1);
  EXPECT_EQ(comparison->GetResults()->GetDistanceMax(), 0);
}

TEST_F(Borders, DistancesAloneNeedNoSurfaces) {
  VEXNurbsCurve* target = Line({0, 0, 0}, {10, 0, 0});
  VEXMathSetOfPointsND set = SetOf({{1, 2, 0}, {5, 0, 1e-4}, {12, 0, 0}, {8, 0, 2}});
  VEXKyPtsToCrvDistOper toLine(&factory, target, &set, nullptr, nullptr, nullptr, nullptr, 1, 1, nullptr, nullptr,
                               nullptr, nullptr);
  // Both algorithms have to agree, and a repeated run must replace the lists of the previous one,
  // not append to them.
  for (const int iterative : {0, 1, 0}) {
    toLine.SetIterativeAlgo(iterative);
    ASSERT_EQ(toLine.Run(), 1);
    const VEXKyCCKResults& found = *toLine.GetResults();
    EXPECT_EQ(found.GetIndexDistanceMax(), 0); // the first of equal ones
    EXPECT_EQ(found.GetIndexDistanceMin(), 1);
    EXPECT_EQ(found.GetDistanceMin(), 0); // below the resolution
    EXPECT_LE(At(*found.GetProjectedSetOfPoints(), 2).DistanceTo({10, 0, 0}), 1e-9);
    EXPECT_EQ(toLine.GetResults()->GetListOfGapVectors()->Size(), 4); // of this run alone
    EXPECT_EQ(toLine.GetResults()->GetListOfNormalVectors()->Size(), 0);
    // The gap vectors count from 1, unlike the samples. The first one leads from (1, 2, 0) to its
    // foot (1, 0, 0) and is reduced to length 1.
    EXPECT_LE((*(*toLine.GetResults()->GetListOfGapVectors())[1] - VEXMathVector(0, -1, 0)).Norm(), 1e-9);
  }
}
