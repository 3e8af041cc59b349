/*
 * These tests check where a set of parallel or crossing planes ends up for each way of asking for
 * it: between two values, across bodies and point clouds, on the planes of faces, and along curves
 * by step, number, point or length. Mode 2 divides by a number of planes and mode 3 goes by a
 * step. Results are compared as heights along the reference normal or as origins on a curve.
 * Several tests update one set repeatedly, so they also check that new planes replace the old, and
 * some count the factory's objects to see that nothing is left behind.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKySetOfPlanes.h"
#include "VEXTopCreation.h"

namespace {

class SetOfPlanes : public testing::Test {
protected:
  VEXDriver hand;
  VEXMathPlane level;
  VEXListValVEXISpecObject_var features, points;

  VEXBody* Sheet(VEXSurface* surface, double size) { // square
    VEXSurLimits limits(surface->CreateParam(0, 0), surface->CreateParam(size, size));
    // The operator is deleted on return, while the body it made is handed on.
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(hand.Factory(), nullptr, surface, limits));
    skin->Run();
    return skin->GetResult();
  }
  /// An upright plate that reaches from one height to another.
  VEXBody* Plate(double from, double to) {
    // The plane's second direction is z and its origin lies at the lower height, so a square of
    // size to - from spans just that range: Plate(2.5, 3.5) is 1 wide and 1 high.
    const VEXMathPlane side({0, 0, from}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 0, 1));
    return Sheet(hand.Factory()->CreatePlane(side), to - from);
  }
  // Signed distances along the normal of the given plane, so a tilted reference can be tested with
  // plain numbers.
  static std::vector<double> Heights(const VEXKySetOfPlanes& set, const VEXMathPlane& over = {}) {
    std::vector<double> heights;
    for (int i = 0; i < set.GetNumberOfPlanes(); ++i)
      heights.push_back((set.GetPlane(i)->GetOrigin() - over.GetOrigin()) * over.GetNormal());
    return heights;
  }
};

MATCHER_P(Spaced, expected, "") {
  return arg.size() == expected.size() && std::equal(arg.begin(), arg.end(), expected.begin(),
                                                     [](double a, double b) { return std::abs(a - b) < 1e-6; });
}
using Places = std::vector<double>;

} // namespace

TEST_F(SetOfPlanes, RunsFromOnePlaceTowardsAnother) {
  // Both ends count here: 5 planes from 0 to 10 stand 10 / 4 = 2.5 apart. From 10 down to 0 a step
  // of 3 becomes -3 and stops at 1, since -2 would pass the end. A single plane, or a step that is
  // too small, leaves one at the start with a stored step of 0.
  const struct {
    double start, end;
    int mode;
    double step;
    int number;
    Places places;
    double stored;
  } cases[] = {{0, 10, 2, 0, 5, {0, 2.5, 5, 7.5, 10}, 2.5},
               {3, 10, 2, 0, 1, {3}, 0},
               {10, 0, 3, 3, 0, {10, 7, 4, 1}, -3},
               {0, 0.3, 3, 0.1, 0, {0, 0.1, 0.2, 0.3}, 0.1}, // no rounding error takes the last
               {1, 9, 3, 1e-7, 0, {1}, 0},
               {1, 9, 4, 2, 3, {}, 0}}; // no such mode
  const VEXMathPlane tilted({1, 2, 3}, VEXMathDirection(1, 1, 0), VEXMathDirection(0, 1, 1));
  VEXKySetOfPlanes set(hand.Factory());
  const int before = hand.Factory()->GetNumberOfObjects();
  for (const auto& wanted : cases) {
    VEXMathPlane reference = tilted;
    set.Update(reference, wanted.start, wanted.end, wanted.mode, wanted.step, wanted.number);
    EXPECT_THAT(Heights(set, tilted), Spaced(wanted.places));
    EXPECT_NEAR(set.GetStepBetweenPlanes(), wanted.stored, 1e-12);
    VEXListPtrVEXBody bodies;
    set.GetPlaneBodies(bodies);
    EXPECT_EQ(bodies.Size(), set.GetNumberOfPlanes());
  }
  // The count can be equal only if each update removed the planes of the one before, because the
  // last case leaves the set empty.
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before); // the last one made none
}

TEST_F(SetOfPlanes, CrossesBodiesAndCloudsAtMultiplesOfTheStep) {
  // Places are multiples of the step from the reference, not from the shape: -3.5 to 7 with step 2
  // starts at -2 and ends at 6. By number, the extent is divided by it: 10 / 5 = 2. A single plane
  // stands at the reference itself, and a step of 0 gives one at the low end.
  const struct {
    double low, high;
    int mode;
    double step;
    int number;
    Places places;
  } cases[] = {{0.5, 10.5, 3, 2, 0, {2, 4, 6, 8, 10}},
               {-3.5, 7, 3, 2, 0, {-2, 0, 2, 4, 6}},
               {-9, -3, 3, 2, 0, {-8, -6, -4}},
               {2.5, 3.5, 3, 5, 0, {}}, // between two steps
               {2.5, 3.5, 3, 0, 0, {2.5}},
               {0.5, 10.5, 2, 0, 5, {2, 4, 6, 8, 10}},
               {5, 9, 2, 0, 1, {0}},
               {-5, 9, 2, 0, 0, {}}};
  for (const auto& wanted : cases) {
    VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(hand.Factory());
    VEXCldBody* cloud = clouds->CreateCldBody();
    VEXCldCloud* cell = clouds->CreateCldCloud(cloud);
    // Two points of three coordinates. Their heights match the plate's ends, so plate and cloud
    // must give the same planes.
    const float ends[] = {1, 2, float(wanted.low), 8, 9, float(wanted.high)};
    cell->SetPoints(2, ends);
    cloud->AddCell(cell);
    for (VEXGeometry* shape :
         {static_cast<VEXGeometry*>(Plate(wanted.low, wanted.high)), static_cast<VEXGeometry*>(cloud)}) {
      VEXKySetOfPlanes set;
      VEXListPtrVEXGeometry geometry;
      // A null entry ahead of the shape must be passed over and not end the search.
      geometry.Append(nullptr);
      geometry.Append(shape);
      set.Update(level, geometry, wanted.mode, wanted.step, wanted.number);
      EXPECT_THAT(Heights(set), Spaced(wanted.places));
      VEXListValVEXISpecObject_var features;
      features.Append(dynamic_cast<VEXCldBody*>(shape) ? hand.Add(cloud) : hand.Add(static_cast<VEXBody*>(shape)));
      set.Update(level, features, wanted.mode, wanted.step, wanted.number);
      EXPECT_THAT(Heights(set), Spaced(wanted.places));
      // Also holds for the cases with a step or a number of 0.
      EXPECT_TRUE(std::isfinite(set.GetStepBetweenPlanes()));
    }
  }
}

/// Whose control points lie all over the sheet.
TEST_F(SetOfPlanes, CrossesAPieceOfASheet) {
  VEXMathGridOfPoints net(6, 6);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 6; ++j)
      net(i, j) = {20.0 * i, 20.0 * j, i == 2 ? 14.0 : 0};
  VEXSurface* sheet = hand.Factory()->CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(5), 0, net, nullptr);
  // The sheet runs evenly over x from 0 to 100, so this piece spans 40 to 60 and five planes stand
  // 20 / 5 = 4 apart. Going by the control points, which span all 100, would give 20 instead.
  const VEXSurLimits middle(sheet->CreateParam(0.4, 0.4), sheet->CreateParam(0.6, 0.6));
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(hand.Factory(), nullptr, sheet, middle));
  skin->Run();
  VEXListPtrVEXGeometry piece;
  piece.Append(skin->GetResult());
  VEXMathPlane across(VEXMathO, VEXMathDirection(VEXMathI));
  VEXKySetOfPlanes set(hand.Factory());
  set.Update(across, piece, 2, 0, 5);
  EXPECT_THAT(Heights(set, across), Spaced(Places{44, 48, 52, 56, 60}));
}

TEST_F(SetOfPlanes, TakesThePlanesOfFaces) {
  // A line turned about z makes a round face, which has no plane to give. It and the null feature
  // below add nothing, leaving the flat face at 4.
  VEXRevolution* round = hand.Factory()->CreateRevolution(
      hand.Factory()->CreateLine(VEXMathPoint(5, 0, 0), VEXMathPoint(5, 0, 9)), VEXMathLine(VEXMathO, VEXMathK), 3);
  VEXSurLimits limits(round->CreateParam(0, 0), round->CreateParam(1, 2));
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(hand.Factory(), nullptr, round, limits));
  skin->Run();
  features.Append(hand.Add(Sheet(hand.Factory()->CreatePlane({{0, 0, 4}, VEXMathK}), 3)));
  features.Append(hand.Add(skin->GetResult()));
  features.Append(VEXISpecObject_var());
  VEXKySetOfPlanes set;
  set.Update(features);
  EXPECT_THAT(Heights(set), Spaced(Places{4}));
  // The set now holds the reference followed by the plane of the face. Both lie at 4, so equal
  // planes are not merged.
  set.Update(*set.GetPlane(0), features); // the reference may be one that goes
  EXPECT_THAT(Heights(set), Spaced(Places{4, 4}));
}

TEST_F(SetOfPlanes, StandsAcrossCurves) {
  const double quarter = std::acos(0.0);
  features.Append(hand.Add(hand.Factory()->CreateCircle(level, 10)));                    // closed
  features.Append(hand.AddCurve({{10, 0, 0}, {10, 1, 1}, {10, 2, 2}, {10, 30, 30}}, 3)); // straight, at a changing pace
  VEXKySetOfPlanes set;
  // The circle is 4 * 10 * quarter long, about 62.83, and the straight curve 30 * sqrt(2), about
  // 42.43. With a step of about 15.71 that makes 6 whole steps in 105.26, hence 7 planes counted
  // along both curves as one length.
  const double whole = 40 * quarter + 30 * std::sqrt(2);
  set.Update(features, 3, 10 * quarter, 0);
  ASSERT_EQ(set.GetNumberOfPlanes(), static_cast<int>(whole / (10 * quarter)) + 1);
  // A step is a quarter of the circle, so the first four origins lie on the axes. Their normals
  // follow the tangent, at right angles to both the radius and z.
  for (int i = 0; i < 4; ++i) {
    const VEXMathVector out(std::cos(i * quarter), std::sin(i * quarter), 0);
    EXPECT_LE(set.GetPlane(i)->GetOrigin().DistanceTo(VEXMathO + out * 10), 1e-3);
    EXPECT_LE(std::abs(set.GetPlane(i)->GetNormal() * out) + std::abs(set.GetPlane(i)->GetNormal().z), 1e-6);
  }
  set.Update(features, 2, 0, 2);
  ASSERT_EQ(set.GetNumberOfPlanes(), 2);
  // Two planes stand at the two ends, so the step is the whole length.
  EXPECT_NEAR(set.GetStepBetweenPlanes(), whole, 1e-3);
  EXPECT_LE(set.GetPlane(1)->GetOrigin().DistanceTo({10, 30, 30}), 1e-3);
  EXPECT_NEAR(std::abs(set.GetPlane(1)->GetNormal() * VEXMathDirection(0, 1, 1)), 1, 1e-9);

  const auto datums = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  points.Append(datums->CreatePoint({10, 9, 11}));
  // Taken while the set holds two planes. It holds two again after the update, so an equal count
  // means no helper object remains.
  const int before = hand.Factory()->GetNumberOfObjects();
  set.Update(points, features);
  ASSERT_EQ(set.GetNumberOfPlanes(), 2);
  // The nearest point on the direction (0, 1, 1) has y = z = (9 + 11) / 2 = 10. The plane at index
  // 1 belongs to the second curve.
  EXPECT_LE(set.GetPlane(1)->GetOrigin().DistanceTo({10, 10, 10}), 1e-6);
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
}

TEST_F(SetOfPlanes, IsSpreadEvenlyWhicheverWayTheCurvesOfAWireWereDrawn) {
  VEXCurve* curves[] = {hand.Factory()->CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(60, 0, 0)),
                        hand.Factory()->CreateLine(VEXMathPoint(60, 50, 0), VEXMathPoint(60, 0, 0)),
                        hand.Factory()->CreateLine(VEXMathPoint(60, 50, 0), VEXMathPoint(120, 50, 0))};
  VEXCrvLimits limits[3];
  for (int i = 0; i < 3; ++i)
    limits[i] = VEXCrvLimits(curves[i]->CreateParam(0), curves[i]->CreateParam(i == 1 ? 50 : 60));
  // The middle line is drawn from its far end back to the first, so the wire runs through it in
  // reverse.
  short ways[] = {1, -1, 1};
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(hand.Factory(), nullptr, 3, curves, limits, ways));
  wire->Run();
  features.Append(hand.Add(wire->GetResult()));
  VEXKySetOfPlanes set;
  set.Update(features, 3, 20, 0);
  // The wire is 60 + 50 + 60 = 170 long, which gives 8 whole steps of 20 and 9 planes. The count
  // carries on over the corners: length 120 lies 10 beyond the second one, at (70, 50).
  const VEXMathPoint places[] = {{0, 0, 0},   {20, 0, 0},  {40, 0, 0},  {60, 0, 0},  {60, 20, 0},
                                 {60, 40, 0}, {70, 50, 0}, {90, 50, 0}, {110, 50, 0}};
  ASSERT_EQ(set.GetNumberOfPlanes(), 9);
  for (int i = 0; i < 9; ++i)
    EXPECT_LE(set.GetPlane(i)->GetOrigin().DistanceTo(places[i]), 1e-3) << i;
}

TEST_F(SetOfPlanes, StaysEmptyWhereThereWouldBeTooMany) {
  features.Append(hand.AddCurve({{0, 0, 0}, {10000, 0, 0}}));
  VEXKySetOfPlanes set;
  // Either way about a million planes would be needed, by a step of 0.01 over 10000 or by number,
  // and the set must stay empty.
  for (const auto& [mode, step, number] : {std::tuple(3, 0.01, 0), {2, 0., 1000000}}) {
    set.Update(level, 0, 10000, mode, step, number);
    EXPECT_EQ(set.GetNumberOfPlanes(), 0);
    set.Update(features, mode, step, number);
    EXPECT_EQ(set.GetNumberOfPlanes(), 0);
  }
  // With both ends counted this makes 10000 planes, which are still granted.
  set.Update(level, 0, 9999, 3, 1, 0);
  EXPECT_EQ(set.GetNumberOfPlanes(), 10000);
}

TEST_F(SetOfPlanes, CountsLengthsFromTheEndNearerToTheOrigin) {
  const auto place = [&](const std::vector<VEXMathPoint>& poles, double length) {
    features.RemoveAll();
    features.Append(hand.AddCurve(poles, 1));
    VEXRawColldouble lengths;
    // The first and last lengths lie off the curve and must be dropped. If not exactly one plane
    // is left, the point returned is far from those expected below.
    for (const double at : {-1.0, length, 1e5})
      lengths.Append(at);
    VEXKySetOfPlanes set;
    set.Update(lengths, features);
    return set.GetNumberOfPlanes() == 1 ? set.GetPlane(0)->GetOrigin() : VEXMathPoint(-1, -1, -1);
  };
  // After 30 along the first leg, 5 remain up the second. The next line draws the same curve
  // backwards and must reach the same point, as (10, 0, 0) is still the end nearer to the origin.
  EXPECT_LE(place({{10, 0, 0}, {40, 0, 0}, {40, 20, 0}}, 35).DistanceTo({40, 5, 0}), 1e-3);
  EXPECT_LE(place({{40, 20, 0}, {40, 0, 0}, {10, 0, 0}}, 35).DistanceTo({40, 5, 0}), 1e-3);
  // On a closed curve both ends are equally near, so the drawn direction decides: 30 + 20 + 30 =
  // 80, then 5 down from y = 20.
  EXPECT_LE(place({{10, 0, 0}, {40, 0, 0}, {40, 20, 0}, {10, 20, 0}, {10, 0, 0}}, 85).DistanceTo({10, 15, 0}), 1e-3);
}
