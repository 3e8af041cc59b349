/*
 * Picks from a point cloud what belongs to a surface or face, and fits a box around points. Run
 * keeps the points over the outline, widened by a margin, and can drop parts that lie far behind;
 * Run2 keeps those inside a box. The third constructor argument decides whether a result exists at
 * once: with 0 it waits for Run, with 1 or 2 it is there after construction. Results are read as
 * one bit per cloud point or as a set of points, and the tests compare these with counts known
 * from how the clouds were built.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <gp_Pln.hxx>

#include <cstdlib>

#include "VEXDocument.h"
#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXKernelBridge.h"
#include "VEXKyAutoTrapOper.h"
#include "VEXKyOrientedBox.h"
#include "VEXScopeExit.h"
#include "VEXTopCreation.h"

namespace {

class AutoTrap : public testing::Test {
protected:
  // Members are built in this order and destroyed in reverse: the editor needs the document, and
  // the factory pointer is taken from it.
  VEXEventScope act;
  VEXVar<VEXDocument> document = VEXVar<VEXDocument>::Take(VEXDocument::CreatePart("Part"));
  VEXFrmEditor editor{document, document->GetPart()};
  VEXGeoFactory* factory = document->GetGeoFactory();

  /// A hill 20 high over a square of 100.
  static double Height(double x, double y) { return 20 * std::sin(x / 100 * VEXPI) * std::sin(y / 100 * VEXPI); }
  VEXNurbsSurface* Hill() {
    VEXMathGridOfPoints poles(6, 6);
    // The poles on the border have z = 0 and the inner ones 25. At the middle this gives 25 · (1 -
    // 2/32)², about 22, where Height gives 20, so clouds made with Height lie near the surface and
    // not on it.
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        poles.SetPoint(i, j, {20.0 * i, 20.0 * j, i % 5 && j % 5 ? 25.0 : 0});
    return factory->CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(5), 0, poles, nullptr);
  }
  static std::vector<int> ReadBits(const VEXKyAutoTrapOper& oper, int number) {
    // One word for each 32 points and one more, so that a rest of fewer than 32 has room and the
    // buffer is not empty for 0 points.
    std::vector<unsigned> bits(static_cast<std::size_t>(number) / 32 + 1);
    oper.GetPointBits(bits.data());
    std::vector<int> indices;
    for (int i = 0; i < number; ++i)
      if (bits[static_cast<std::size_t>(i) / 32] >> i % 32 & 1)
        indices.push_back(i);
    return indices;
  }
  static std::vector<VEXMathPoint> Read(const VEXKyAutoTrapOper& oper) {
    VEXMathSetOfPointsND set(3);
    oper.GetPoints(set, 1);
    std::vector<VEXMathPoint> points(static_cast<std::size_t>(set.GetNumberOfPoints()));
    for (std::size_t i = 0; i < points.size(); ++i)
      set.GetPoint(static_cast<int>(i), points[i]);
    return points;
  }
};

} // namespace

TEST_F(AutoTrap, KeepsWhatLiesOverTheSurfaceAndNearIt) {
  VEXNurbsSurface* hill = Hill();
  VEXMathSetOfPointsND cloud(3);
  std::vector<int> over;
  for (int i = -5; i <= 25; ++i)
    for (int j = -5; j <= 25; ++j) {
      // The shift by 2.5 keeps the points off the borders y = 0 and y = 100, while x does meet 0
      // and 100. The nearest points outside are 5 away in x and 2.5 in y, both more than the
      // margin of 2.
      const double x = 5 * i, y = 5 * j + 2.5;
      if (x >= 0 && x <= 100 && y >= 0 && y <= 100)
        over.push_back(cloud.GetNumberOfPoints());
      cloud.AddPoint(VEXMathPoint(x, y, Height(x, y)));
    }
  for (int i = 0; i < 10; ++i) // another part behind it
    cloud.AddPoint(VEXMathPoint(50 + i, 50, 200 + i));
  const int number = cloud.GetNumberOfPoints();
  VEXKyAutoTrapOper oper(hill, &cloud, 0);
  EXPECT_EQ(oper.GetNumberOfPoints(), 0);
  // The margin is 2, and the 5 switches on the search for gaps in depth: the ten points near z =
  // 200 lie over the surface, but far behind the rest, and are left out.
  ASSERT_EQ(oper.Run(2, 5), S_OK);
  EXPECT_EQ(ReadBits(oper, number), over);
  ASSERT_EQ(oper.GetNumberOfPoints(), static_cast<int>(over.size()));
  VEXMathPoint first;
  cloud.GetPoint(over[0], first);
  EXPECT_EQ(Read(oper)[0], first);

  // In x the margin reaches -15 and 115, in y -17.5 and 117.5. A full rectangle would hold 27 · 28
  // = 756 points; the bound of 625 leaves room for rounded corners.
  oper.Run(18, 5); // a margin of 18 takes in three rows more on each side
  EXPECT_GT(oper.GetNumberOfPoints(), 25 * 25);
  oper.Run(2, 0);
  EXPECT_EQ(ReadBits(oper, number).size(), over.size() + 10) << "no gap is too small to count";

  // Looks along y instead, so x and z decide. The hill's outline is then 100 wide and about 22
  // high, and the ten points near z = 200 fall outside it without any search for gaps.
  VEXMathPlane upright(VEXMathO, VEXMathI, VEXMathK);
  ASSERT_EQ(oper.Run(2, 0, &upright), S_OK);
  for (const VEXMathPoint& point : Read(oper))
    EXPECT_TRUE(point.x > -1 && point.x < 101 && point.z > -1 && point.z < 21);
  EXPECT_GT(oper.GetNumberOfPoints(), 20 * 20);
}

TEST_F(AutoTrap, AFarPointAloneIsNoOtherPart) {
  VEXNurbsSurface* hill = Hill();
  VEXMathSetOfPointsND cloud(3);
  for (int i = 0; i < 40; ++i)
    cloud.AddPoint(VEXMathPoint(20 + i, 50, Height(20 + i, 50)));
  for (const int expected : {41, 40}) {
    // The cloud keeps growing: the first pass has one far point, which stays and makes 41. The
    // second pass adds another at the same place; two count as a part, and both are dropped,
    // leaving 40.
    cloud.AddPoint(VEXMathPoint(50, 50, 300));
    EXPECT_EQ(VEXKyAutoTrapOper(hill, &cloud, 1).GetNumberOfPoints(), expected);
  }
}

TEST_F(AutoTrap, KeepsWhatLiesOverTheTrimmedPart) {
  // A round face in the middle of its surface
  VEXNurbsSurface* hill = Hill();
  // A radius of 0.2 in parameters from 0 to 1 is 20 on the square of 100, around the point (50,
  // 50).
  VEXPCurve* rim[] = {factory->CreatePCircle(hill, hill->CreateParam(0.5, 0.5), 0.2)};
  VEXTopData data;
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, hill, 1, rim, nullptr, nullptr));
  skin->Run();
  VEXListPtrVEXCell faces;
  skin->GetResult()->GetAllCells(faces, 2);
  VEXMathSetOfPointsND cloud(3);
  for (int i = 0; i <= 50; ++i)
    for (int j = 0; j <= 50; ++j)
      cloud.AddPoint(VEXMathPoint(2 * i, 2 * j, Height(2 * i, 2 * j)));
  const VEXKyAutoTrapOper oper(static_cast<VEXFace*>(faces[1]), &cloud, 1);
  // At a spacing of 2 the disc itself holds only about 314 points, so this bound calls for a wider
  // region such as the square around it, 21 · 21 = 441. The loop below then limits that region to
  // 23 from the middle.
  EXPECT_GT(oper.GetNumberOfPoints(), 20 * 20);
  for (const VEXMathPoint& point : Read(oper))
    EXPECT_LT(std::max(std::abs(point.x - 50), std::abs(point.y - 50)), 23);
}

TEST_F(AutoTrap, ANarrowStripAcrossItsPlaneHasItsPoints) {
  BRepBuilderAPI_MakePolygon outline;
  // Turns the strip's own coordinates by 45 degrees, so its long side runs across both axes of its
  // plane. A box along those axes would be about 74 by 74 for a strip only 5 wide.
  const auto place = [](double along, double aside) { // at 45 degrees
    return gp_Pnt((along - aside) * VEXINVSQRT2, (along + aside) * VEXINVSQRT2, 0);
  };
  // The first element is written as a pair to name the type of the list; the others take it over.
  for (const auto& [along, aside] : {std::pair(0, 0), {100, 0}, {100, 5}, {0, 5}})
    outline.Add(place(along, aside));
  outline.Close();
  const VEXBody* strip = VEXBodyOf(factory, BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), outline.Wire()).Shape());
  VEXListPtrVEXCell faces;
  strip->GetAllCells(faces, 2);
  VEXMathSetOfPointsND cloud(3);
  for (int i = 1; i < 50; ++i)
    cloud.AddPoint(VEXFromKernel(place(2 * i, 1 + i % 4)));
  VEXKyAutoTrapOper oper(static_cast<VEXFace*>(faces[1]), &cloud, 0);
  ASSERT_EQ(oper.Run(2, 5), S_OK);
  EXPECT_EQ(oper.GetNumberOfPoints(), 49);
}

TEST_F(AutoTrap, ATubeIsCaughtAllRound) {
  VEXMathGridOfPoints poles(9, 2);
  std::vector<double> weights;
  for (int i = 0; i < 9; ++i)
    for (int j = 0; j < 2; ++j) {
      // Nine poles for a full circle in four quadratic arcs: even ones lie on the circle, odd ones
      // at the corners of the square around it, at 10√2 with weight 1/√2. The last pole repeats
      // the first.
      const double angle = i * VEXPI / 4, radius = i % 2 ? 10 * std::sqrt(2) : 10;
      poles.SetPoint(i, j, {radius * std::cos(angle), radius * std::sin(angle), 100.0 * j});
    }
  // The weights run through i first and then j, the other way round than the loop over the poles.
  for (int j = 0; j < 2; ++j)
    for (int i = 0; i < 9; ++i)
      weights.push_back(i % 2 ? VEXINVSQRT2 : 1);
  VEXNurbsSurface* tube = factory->CreateNurbsSurface(VEXKnotVector(2, {0, 1, 2, 3, 4}, {3, 2, 2, 2, 3}),
                                                      VEXKnotVector(1), 1, poles, weights.data());
  VEXMathSetOfPointsND cloud(3);
  for (int i = 0; i < 60; ++i)
    for (int j = -10; j <= 30; ++j)
      cloud.AddPoint(VEXMathPoint(10 * std::cos(i * VEXPI / 30), 10 * std::sin(i * VEXPI / 30), 5 * j + 1));
  // Of the 41 rings, those at z = 1, 6, ... 96 lie on the tube, which makes 20 rings of 60. The
  // ring at 101 is only 1 above the end and must stay out, while points on the front and the back
  // both count.
  EXPECT_EQ(VEXKyAutoTrapOper(tube, &cloud, 1).GetNumberOfPoints(), 60 * 20);
}

TEST_F(AutoTrap, RoundBordersAndSeamsLoseNothing) {
  // Parts of a dome of radius 100, its rim 50 from the axis
  VEXCurve* arc = factory->CreateCircle(VEXMathPlane(VEXMathO, VEXMathI, VEXMathK), 100);
  // The arc goes from 60 to 90 degrees: from x = 50, the rim, up to the axis at z = 100. Revolved,
  // its upper end shrinks to a single point.
  arc->SetLimits({arc->CreateParam(VEXPI / 3), arc->CreateParam(VEXPI / 2)});
  // From a quarter turn to a full one. With 2.0 the first and last meridians meet in a seam, and
  // the cloud holds the points on it twice.
  for (const double angle : {0.5, 1.0, 1.5, 2.0}) {
    VEXSurface* dome = factory->CreateRevolution(arc, VEXMathLine(VEXMathO, VEXMathK), angle * VEXPI);
    VEXSurLimits limits;
    dome->GetLimits(limits);
    VEXMathSetOfPointsND cloud(3);
    VEXSurParam at;
    for (int i = 0; i <= 60; ++i)
      for (int j = 0; j <= 20; ++j)
        at.SetParam(i / 60.0, j / 20.0, limits), cloud.AddPoint(dome->EvalPoint(at));
    const int own = cloud.GetNumberOfPoints();
    // This ring has radius 60, so it is 10 outside the rim and beyond the margin of 5. Only the
    // dome's own points may be counted.
    for (int i = 0; i < 60; ++i) // round about it
      cloud.AddPoint(VEXMathPoint(60 * std::cos(i * VEXPI / 30), 60 * std::sin(i * VEXPI / 30), 80));
    VEXKyAutoTrapOper oper(dome, &cloud, 0);
    ASSERT_EQ(oper.Run(5, 0), S_OK);
    EXPECT_EQ(oper.GetNumberOfPoints(), own) << angle;
  }
}

TEST_F(AutoTrap, PointedSheetsKeepTheirTips) {
  for (int turn = 0; turn < 12; ++turn) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        const double along = 20 * i + 1e-6 * std::sin(turn + 2 * j), angle = 0.5 * turn; // rounded, as in a file
        // For i = 0 the width vanishes, so one whole border shrinks to a tip of about 1e-6; at i =
        // 3 it reaches 31.5 to either side. Points at the tip must not be lost because the border
        // has next to no length there.
        const double aside = (j - 1.5) * 7 * i + 1e-6 * std::sin(turn + 5 * j);
        poles.SetPoint(i, j,
                       {along * std::cos(angle) - aside * std::sin(angle),
                        along * std::sin(angle) + aside * std::cos(angle), 3.0 * i * (3 - i)});
      }
    VEXNurbsSurface* sheet = factory->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr);
    VEXSurLimits limits;
    sheet->GetLimits(limits);
    VEXMathSetOfPointsND cloud(3);
    VEXSurParam at;
    for (int i = 0; i <= 20; ++i)
      for (int j = 0; j <= 10; ++j)
        at.SetParam(i / 20.0, j / 10.0, limits), cloud.AddPoint(sheet->EvalPoint(at));
    VEXKyAutoTrapOper oper(sheet, &cloud, 0);
    ASSERT_EQ(oper.Run(5, 0), S_OK);
    EXPECT_EQ(oper.GetNumberOfPoints(), cloud.GetNumberOfPoints()) << turn;
  }
}

TEST_F(AutoTrap, TheBoxHoldsThePeak) {
  VEXNurbsSurface* hill = Hill();
  VEXMathSetOfPointsND cloud(3);
  int inside = 0;
  for (int i = -10; i <= 30; ++i)
    for (int j = -10; j <= 30; ++j) {
      const double x = 5 * i, y = 5 * j;
      inside += x >= 0 && x <= 100 && y >= 0 && y <= 100 ? 1 : 0;
      // Points beside the hill are raised to 90, far above its peak, so that the box leaves them
      // out. Inside remain 21 · 21 = 441.
      cloud.AddPoint(VEXMathPoint(x, y, x >= 0 && x <= 100 && y >= 0 && y <= 100 ? Height(x, y) : 90));
    }
  VEXKyAutoTrapOper oper(hill, &cloud, 1);
  const std::vector<int> trapped = ReadBits(oper, cloud.GetNumberOfPoints());
  oper.Run2();
  const std::vector<VEXMathPoint> kept = Read(oper);
  EXPECT_EQ(static_cast<int>(kept.size()), inside);
  EXPECT_EQ(kept.front(), VEXMathPoint(100, 100, Height(100, 100))) << "the last one first";
  // Run2 replaces the points that are kept but not the bits, so the two ways of reading can differ
  // from here on.
  EXPECT_EQ(ReadBits(oper, cloud.GetNumberOfPoints()), trapped) << "the bits are the trap's";

  // A slanted sheet and a cloud on it: the box has no height but for rounding.
  VEXMathGridOfPoints corners(2, 2);
  VEXMathSetOfPointsND flat(3);
  const auto slanted = [](double x, double y) { return VEXMathPoint(x, y, 0.37 * x - 1.3 * y + 700); };
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      corners.SetPoint(i, j, slanted(100 * i, 100 * j));
  for (int i = 0; i <= 30; ++i)
    for (int j = 0; j <= 30; ++j)
      flat.AddPoint(slanted(i * 10 / 3.0, j * 10 / 3.0));
  VEXNurbsSurface* sheet = factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
  // The points lie in the plane of the sheet only up to rounding. Without some tolerance in height
  // a part of the 961 would be lost.
  EXPECT_EQ(VEXKyAutoTrapOper(sheet, &flat, 2).GetNumberOfPoints(), 31 * 31);
}

TEST_F(AutoTrap, WithoutInputsThereIsNoResult) {
  VEXNurbsSurface* hill = Hill();
  VEXMathSetOfPointsND cloud(3), empty(3), read(3);
  cloud.AddPoint(VEXMathPoint(50, 50, 20));
  // The cast chooses the constructor for surfaces, since a plain null would fit the one for faces
  // as well.
  VEXKyAutoTrapOper oper(hill, &cloud, 1), none(hill, &empty, 2), bare(static_cast<VEXSurface*>(nullptr), &cloud, 2);
  EXPECT_EQ(oper.GetNumberOfPoints(), 1);
  oper.SetSurface(nullptr);
  oper.Run2();
  EXPECT_EQ(oper.GetNumberOfPoints(), 1) << "as it was";
  // Unlike Run2, which leaves the old result alone without a surface, a failed Run clears the
  // bits.
  EXPECT_EQ(oper.Run(5, 5), E_FAIL);
  EXPECT_EQ(ReadBits(oper, 1), std::vector<int>());
  EXPECT_EQ(none.Run(5, 5), E_FAIL);
  EXPECT_EQ(bare.Run(5, 5), E_FAIL);
  read.AddPoint(VEXMathPoint(1, 2, 3));
  // With 1 the points already in the set stay; with 0 the set is emptied first, even when there is
  // nothing to add.
  none.GetPoints(read, 1);
  EXPECT_EQ(read.GetNumberOfPoints(), 1);
  none.GetPoints(read, 0);
  EXPECT_EQ(read.GetNumberOfPoints(), 0);
}

TEST_F(AutoTrap, ShowsItsWorkOnDemand) {
  VEXNurbsSurface* hill = Hill();
  VEXMathSetOfPointsND cloud(3);
  for (int i = 0; i < 40; ++i)
    cloud.AddPoint(VEXMathPoint(20 + i, 50, Height(20 + i, 50)));
  EXPECT_EQ(VEXKyAutoTrapOper(hill, &cloud, 2).GetReps(), nullptr);
  setenv("VEXMiscPlus", "1", 1);
  // Unsets the variable on each way out, also when the assertion below ends the test early, so
  // that later tests do not see it.
  const VEXScopeExit unset([] { unsetenv("VEXMiscPlus"); });
  VEXKyAutoTrapOper oper(hill, &cloud, 2);
  oper.Run2();
  oper.Run(5, 5);
  VEX3DBagRep* reps = oper.GetReps();
  ASSERT_NE(reps, nullptr);
  EXPECT_EQ(reps->GetNbChildren(), 2 + 4);
  // The first call hands the representation over, so the second finds nothing and the test has to
  // destroy what it got.
  EXPECT_EQ(oper.GetReps(), nullptr);
  reps->Destroy();
  oper.Run2(); // goes with the operator
}

TEST(OrientedBox, LiesAlongItsPoints) {
  // A plate of 1 by 5 by 20, turned, after three numbers that don't count
  const VEXMathVector x = VEXMathVector(1, 2, 2) / 3, y = VEXMathVector(2, 1, -2) / 3, z = x ^ y;
  std::vector<float> xyz = {1000, 0, 0};
  std::vector<int> corners;
  for (int k = 0; k < 8; ++k) {
    const VEXMathPoint p = VEXMathPoint(7, 8, 9) + x * (k & 1) + y * (5 * (k / 2 % 2)) + z * (20 * (k / 4));
    // Stores the offset of the first float and not the number of the point: 3, 6, ... 24. The
    // point at offset 0 is not listed and must not stretch the box.
    corners.push_back(static_cast<int>(xyz.size()));
    for (const double part : {p.x, p.y, p.z})
      xyz.push_back(static_cast<float>(part));
  }
  VEXKyOrientedBox box;
  ASSERT_TRUE(ComputeOrientedBox(xyz.data(), 9, corners.data(), 8, 3, box));
  float extents[3];
  VEXMathVectorf axes[3];
  VEXMathPointf origin;
  box.GetExtents(extents);
  box.GetAxes(axes, origin);
  const float expected[] = {1, 5, 20};
  const VEXMathVector directions[] = {x, y, z};
  for (int i = 0; i < 3; ++i) {
    EXPECT_NEAR(extents[i], expected[i], 1e-4);
    // An axis may point either way along its edge, so only the size of the product counts.
    EXPECT_NEAR(std::abs(VEXMathVector(axes[i]) * directions[i]), 1, 1e-5);
  }
  EXPECT_LT(VEXMathPoint(origin).DistanceTo(VEXMathPoint(7, 8, 9) + x / 2 + y * 2.5 + z * 10), 1e-4);

  VEXMathPlane plane;
  EXPECT_FALSE(ComputeOrientedBox(xyz.data(), 9, nullptr, 0, 4, box));
  // Seven points have 21 floats, and the offsets 21 and 24 of the last two corners reach past
  // them.
  EXPECT_FALSE(ComputeOrientedBox(xyz.data(), 7, corners.data(), 8, 1, box));
  EXPECT_FALSE(ComputeOrientedBox(xyz.data(), 0, nullptr, 0, 1, box));
  EXPECT_FALSE(FitPlaneToPoints(nullptr, 9, nullptr, 0, plane));
  EXPECT_FALSE(FitPlaneToPoints(xyz.data(), 1, nullptr, 0, plane)) << "a point has no plane";
  // The fit fails for one point, but the origin has been set to that point all the same.
  EXPECT_EQ(plane.GetOrigin(), VEXMathPoint(1000, 0, 0));
}
