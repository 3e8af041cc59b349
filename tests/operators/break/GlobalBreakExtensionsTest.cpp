/*
 * Breaks bodies with cuts that stop short of them, so that wires, cuts or both have to be extended
 * first. The extrapolation mode and sides are set before Break, and the sizes of the pieces tell
 * how far something grew. Several tests repeat their cases for more than one mode, which must
 * agree. The rest covers cuts that still miss after growing, and curved carriers on which a wire
 * has to follow its own shape.
 */
#include "GlobalBreak.h"
#include "VEXKernelBridge.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <gp_Cylinder.hxx>

#include <ctime>

TEST_F(GlobalBreak, WiresGrowUntilTheyMeetTheirCuts) {
  const VEXMathPoint start(0, 0, 0), end(10, 0, 0);
  // The wire runs from x = 0 to 10. A cut at 15 makes it one piece of 15, and a cut at -3 one of
  // 13. When the wire is met already, only the cut may grow, and the pieces stay 4 and 6. Side 1
  // lets only the end grow and -1 only the start, so with -1 the cut at 15 is never reached.
  const struct {
    const char* what;
    VEXMathPoint from, to; // of the cut
    int side;
    Sizes sizes;
  } cases[] = {{"beyond the end", {15, -5, 0}, {15, 5, 0}, 0, {15}},
               {"before the start", {-3, -5, 0}, {-3, 5, 0}, 0, {13}},
               {"the cut has to grow as well", {15, 20, 0}, {15, 5, 0}, 0, {15}},
               {"the cut alone", {4, 20, 0}, {4, 5, 0}, 0, {4, 6}},
               {"met already", {4, -5, 0}, {4, 5, 0}, 0, {4, 6}},
               {"met already, at both sides", {4, -5, 0}, {4, 5, 0}, 2, {4, 6}},
               {"the side that was asked for", {15, -5, 0}, {15, 5, 0}, 1, {15}},
               {"the other one", {15, -5, 0}, {15, 5, 0}, -1, {}}};
  VEXRawCollint sides, none;
  // Creates the entry that sides[1] overwrites for each case.
  sides.Append(0);
  for (const int mode : {1, 2, 4})
    for (const auto& c : cases) {
      VEXBody *wire = Line(start, end), *cut = Line(c.from, c.to);
      const int before = factory.GetNumberOfObjects();
      sides[1] = c.side;
      oper->SetExtrapolationMode(mode);
      oper->SetExtrapolationSides(sides, none);
      Break({wire}, {cut});
      // Diagnostic 8 goes with pieces, and only with them.
      EXPECT_EQ(oper->GetDiagnostic() == 8, !c.sizes.empty()) << c.what << ", mode " << mode;
      EXPECT_EQ(Result(1), c.sizes) << c.what << ", mode " << mode;
      VEXListPtrVEXBody pieces;
      oper->GetResult(1, pieces);
      for (VEXBody* piece : pieces)
        factory.Remove(piece, 1);
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.what << ", mode " << mode;
      // A new operator, so that no case inherits the sides or results of the one before.
      oper.reset(VEXCreateTopKyGlobalBreakOp(&factory, &data));
    }
}

TEST_F(GlobalBreak, OnlyTheWireThatMissesItsCutGrows) {
  VEXBody *wires = factory.CreateBody(),
          *bent = Joined(List({Line({0, 20, 0}, {5, 20, 0}), Line({5, 20, 0}, {10, 25, 0})}));
  wires->AddDomain(Line({0, 0, 0}, {10, 0, 0})->GetDomain(1));
  wires->AddDomain(bent->GetDomain(1));
  oper->SetExtrapolationMode(1);
  // The first wire stops at 10 and grows to the cut at 12. The bent one is met at x = 3 and must
  // not grow: it falls into 3 and 2 + sqrt(50), about 9.071.
  EXPECT_EQ(Break({wires}, {Line({12, -5, 0}, {12, 5, 0}), Line({3, 15, 0}, {3, 22, 0})}), 1);
  EXPECT_EQ(Result(1), (Sizes{3, 9.071, 12}));
}

TEST_F(GlobalBreak, AWireThatGrewInVainIsAsBefore) {
  VEXBody* wires = factory.CreateBody();
  wires->AddDomain(Line({0, 0, 0}, {10, 0, 0})->GetDomain(1));
  wires->AddDomain(Line({0, 20, 0}, {30, 20, 0})->GetDomain(1));
  VEXRawCollint sides, none;
  sides.Append(-1); // away from the cut
  oper->SetExtrapolationMode(1);
  oper->SetExtrapolationSides(sides, none);
  // Growing at its start takes the short wire away from the cut at 11, so it comes back with its
  // old length of 10. The long one is met as it is and gives 11 and 19.
  EXPECT_EQ(Break({wires}, {Line({11, -5, 0}, {11, 30, 0})}), 1);
  EXPECT_EQ(Result(1), (Sizes{10, 11, 19}));
}

TEST_F(GlobalBreak, ACutThatGrewInVainTookNoPart) {
  // The second cut of the wire runs along y at z = 50, so no growth in its own direction brings it
  // down to the wire.
  const std::pair<VEXBody*, VEXBody*> missed[] = {{Line({0, 0, 0}, {10, 0, 0}), Line({4, 5, 50}, {4, 9, 50})},
                                                  {Square(0), Line({2, 14, 0}, {5, 12, 0})}};
  for (const int mode : {1, 4})
    for (const auto& [body, cut] : missed) {
      oper->SetExtrapolationMode(mode);
      EXPECT_EQ(Break({body}, {Line({4, -5, 0}, {4, 15, 0}), cut}), 1);
      EXPECT_EQ(Result(1).size(), 2u);
      // The cut at x = 4 does all the work; the other must not be reported as used, although it
      // was extended.
      EXPECT_EQ(Used(2), "yn") << mode << ", " << body->GetDimension();
    }
}

TEST_F(GlobalBreak, AWireAboveCutsAlongTheDirection) {
  const VEXMathDirection down(0, 0, -1);
  for (const int mode : {0, 1, 4}) {
    oper->SetDirectionMode(1);
    oper->SetDirection(&down);
    oper->SetExtrapolationMode(mode);
    // Without extrapolation the wire has to span the square by itself, from -1 to 11. In the other
    // modes it covers only 3 to 8 and has to grow at both ends, 5 above the face.
    Break({Square(0)}, {Line({mode ? 3.0 : -1.0, 3, 5}, {mode ? 8.0 : 11.0, 3, 5})});
    EXPECT_EQ(Result(1), (Sizes{30, 70})) << mode;
  }
}

TEST_F(GlobalBreak, CutsThatStopShortGoOnToTheBorder) {
  // The second cut lies on the diagonal and halves the square of 100. The third already sticks out
  // on the left, so only its right end has to go on. No part is larger than 50, which is why it
  // comes first in the sorted sizes.
  for (const int mode : {1, 2, 4})
    for (const auto& [from, to, part] : {std::tuple(VEXMathPoint(2, 3, 0), VEXMathPoint(7, 3, 0), 30.0),
                                         {VEXMathPoint(2, 2, 0), VEXMathPoint(3, 3, 0), 50.0},
                                         {VEXMathPoint(-1, 3, 0), VEXMathPoint(7, 3, 0), 30.0}}) {
      VEXBody *floor = Square(0), *wire = Line(from, to);
      const int before = factory.GetNumberOfObjects();
      oper->SetExtrapolationMode(mode);
      Break({floor}, {wire});
      const Sizes sizes = Result(1);
      ASSERT_EQ(sizes.size(), 2u) << mode << ", " << part;
      EXPECT_NEAR(sizes[0], part, 0.01) << mode;
      EXPECT_NEAR(sizes[1], 100 - part, 0.01) << mode;
      EXPECT_EQ(oper->GetDiagnostic(), 8);
      VEXListPtrVEXBody pieces;
      oper->GetResult(1, pieces);
      for (VEXBody* piece : pieces)
        factory.Remove(piece, 1);
      EXPECT_EQ(factory.GetNumberOfObjects(), before);
    }
}

TEST_F(GlobalBreak, ASlantedCutGoesOnRoundATube) {
  VEXBody* tube = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 20), 0, 2, 0, 30).Shape());
  VEXSurface* surface = static_cast<VEXFace*>(All(tube, 2)[1])->GetSurface();
  // In angle and height the cut climbs 10 per radian, so it grows to height 5 at angle 0 and 25 at
  // angle 2. It passes through the middle (1, 15) and halves the area of 20 * 2 * 30 = 1200.
  VEXBody* cut = LineOn(surface, {0.5, 10}, {1.5, 20});
  for (const int mode : {1, 4}) {
    oper->SetExtrapolationMode(mode);
    Break({tube}, {cut});
    EXPECT_EQ(Result(1), (Sizes{600, 600})) << mode;
  }
}

TEST_F(GlobalBreak, ALineBesideATubeIsSoonFoundToMissIt) {
  // The radius of this tube stays below 22, while the line passes the axis at a distance of 25.
  // Extended straight on, it only gets farther away.
  const VEXMathPoint poles[] = {{20, 0, 0}, {26, 0, 10}, {14, 0, 25}, {20, 0, 40}};
  VEXCurve* profile = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  VEXFace* face = nullptr;
  VEXBody* tube =
      CreateFaceFromSurface(&factory, factory.CreateRevolution(profile, VEXMathLine({}, VEXMathK), VEX2PI), face);
  VEXBody* line = Line({25, -4, 20}, {25, 4, 20});
  oper->SetExtrapolationMode(1);
  const std::clock_t start = std::clock();
  Break({tube}, {line});
  // std::clock counts processor time, so a busy machine doesn't make this fail.
  EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC); // no step looks for a way along the tube
  EXPECT_EQ(Result(1), Sizes());
}

/// Beyond its limits a surface with weights may run to infinity.
TEST_F(GlobalBreak, AShortCutGoesOnAcrossASheetWithWeights) {
  VEXMathGridOfPoints net(3, 2);
  std::vector<double> weights;
  // The weights are listed with i running fastest, so j has to be the outer loop.
  for (int j = 0; j < 2; ++j)
    for (int i = 0; i < 3; ++i) {
      net(i, j) = {10.0 * i, 20.0 * j, i == 1 ? 5.0 : 0.0};
      weights.push_back(i == 1 ? 2 : 1);
    }
  VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 1, net, weights.data());
  VEXFace* face = nullptr;
  VEXBody* sheet = CreateFaceFromSurface(&factory, surface, face);
  oper->SetExtrapolationMode(1);
  // Along u the weights add up to 1 + 2u - 2u², which is zero at about -0.37 and 1.37. The cut
  // from 0.3 to 0.7 has to reach the borders at 0 and 1 without straying that far. At v = 0.5 it
  // halves the sheet.
  Break({sheet}, {LineOn(surface, {0.3, 0.5}, {0.7, 0.5})});
  const Sizes sizes = Result(1);
  ASSERT_EQ(sizes.size(), 2u);
  for (const double size : sizes)
    EXPECT_NEAR(size, 212.62, 0.01);
}

TEST_F(GlobalBreak, WiresGoOnAsTheyRun) {
  const auto arc = [this](const VEXMathPoint& centre, double radius, double from, double to) {
    VEXCurve* circle =
        factory.CreateCircle(VEXMathPlane(centre, VEXMathVector(1, 0, 0), VEXMathVector(0, 1, 0)), radius);
    VEXCrvLimits limits(circle->CreateParam(from), circle->CreateParam(to));
    short along = 1;
    return Run(VEXCreateTopWire(&factory, &data, 1, &circle, &limits, &along));
  };
  const auto bent = [this] { return Joined(List({Line({0, 0, 0}, {5, 0, 0}), Line({5, 0, 0}, {10, 5, 0})})); };
  VEXBody* two = factory.CreateBody();
  two->AddDomain(Line({4, -5, 0}, {4, -2, 0})->GetDomain(1));
  two->AddDomain(Line({7, 1, 0}, {7, 9, 0})->GetDomain(1));
  // An arc goes on as a circle: the quarter of radius 10 meets its cut at (-10, 0) after half a
  // turn, 31.416. The one on the square closes to a half disc of radius 4, 25.133. The bent wire
  // goes on along its last edge to (12, 7), 5 + 7 * sqrt(2) = 14.899, or along its first to -2,
  // 14.071. Of the cut with two wires, the one at x = 7 is 1 away and the one at x = 4 is 2 away,
  // so only the nearer cuts.
  const struct {
    const char* what;
    VEXBody *wire, *cut;
    Sizes sizes;
  } cases[] = {{"an arc", arc({0, 0, 0}, 10, 0, VEXPI / 2), Line({-15, 0, 0}, {-5, 0, 0}), {31.416}},
               {"an arc on a face", Square(0), arc({5, 0, 0}, 4, 0.3, 1.2), {25.133, 74.867}},
               {"the end of several edges", bent(), Line({12, -20, 0}, {12, 20, 0}), {14.899}},
               {"their start", bent(), Line({-2, -20, 0}, {-2, 20, 0}), {14.071}},
               {"the nearest wire of a cut", Line({0, 0, 0}, {10, 0, 0}), two, {3, 7}}};
  for (const auto& c : cases) {
    oper->SetExtrapolationMode(4);
    EXPECT_EQ(Break({c.wire}, {c.cut}), 1) << c.what;
    EXPECT_EQ(Result(1), c.sizes) << c.what;
    oper.reset(VEXCreateTopKyGlobalBreakOp(&factory, &data));
  }
}
