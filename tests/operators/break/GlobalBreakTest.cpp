/*
 * Checks how the global break operator splits bodies by cutting elements. The tests send bodies
 * through the fixture's Break and compare the parts, asked for by the position of their body
 * counted from one, with areas and lengths worked out by hand. Object counts in the factory show
 * who owns the pieces: the caller removes those it fetched, while the rest go with the next run or
 * with the operator. Other tests follow the journal from input cells to the cells made of them.
 */
#include "GlobalBreak.h"

TEST_F(GlobalBreak, ThreeSheetsInARowCutLengthwiseAreTwoPieces) {
  VEXBody *row = Joined(List({Square(0), Square(10), Square(20)})), *wire = Line({-1, 3, 0}, {31, 3, 0});
  // Taken before the break because the faces serve twice: as starting points in the journal, and
  // at the end as proof that the row still has its own cells.
  const VEXListPtrVEXCell faces = All(row, 2);
  const int before = factory.GetNumberOfObjects();
  EXPECT_EQ(Break({row}, {wire}), 1);
  EXPECT_EQ(oper->GetDiagnostic(), 8);
  VEXListPtrVEXBody pieces;
  oper->GetResult(1, pieces);
  ASSERT_EQ(pieces.Size(), 2);
  // The row is 30 by 10 and the wire runs at y = 3, which gives 90 and 210. The order of the
  // pieces is left open, hence the sum and the minimum.
  EXPECT_NEAR(SizeOf(pieces[1]) + SizeOf(pieces[2]), 300, 0.03);
  EXPECT_NEAR(std::min(SizeOf(pieces[1]), SizeOf(pieces[2])), 90, 0.01);
  for (const VEXBody* piece : pieces) {
    EXPECT_EQ(All(piece, 2).Size(), 3);
    EXPECT_EQ(All(piece, 1).Size(), 10); // two of them between faces
    for (const VEXCell* face : faces) {
      VEXListPtrVEXGeometry now;
      journal.FindLasts(face, now);
      // The wire crosses every face, so each has one half in either piece, and exactly one of the
      // cells the journal gives may belong to this piece.
      EXPECT_EQ(
          std::count_if(now.begin(), now.end(),
                        [&](const VEXGeometry* made) { return static_cast<const VEXCell*>(made)->BelongsTo(piece); }),
          1);
    }
  }
  EXPECT_NEAR(SizeOf(row), 300, 1e-6);
  EXPECT_EQ(All(row, 2).Intersection(faces).Size(), 3);
  // Once the fetched pieces are removed the count is back at its start although the operator still
  // lives, so the break left nothing else behind.
  for (VEXBody* piece : pieces)
    factory.Remove(piece, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GlobalBreak, WhatTheCutLeavesAloneIsFollowedToItsPiece) {
  for (const unsigned char cellByCell : {0, 1}) {
    VEXBody* floor = Square(0);
    oper->SetDeassembleMode(cellByCell);
    Break({floor}, {Line({0, 3, 0}, {10, 3, 0})});
    VEXListPtrVEXBody pieces;
    oper->GetResult(1, pieces);
    for (const VEXCell* edge : All(floor, 1)) {
      VEXMathPoint middle;
      edge->GetCentre(middle);
      VEXListPtrVEXGeometry now;
      journal.FindLasts(edge, now);
      // The lower and upper edges have their middle at x = 5 and stay whole, so each leads to one
      // edge. The left and right ones, at x = 0 and x = 10, are divided at y = 3 and lead to two.
      EXPECT_EQ(now.Size(), middle.x > 1 && middle.x < 9 ? 1 : 2) << middle.x << ", " << middle.y;
      for (const VEXGeometry* made : now)
        EXPECT_TRUE(
            std::any_of(pieces.begin(), pieces.end(),
                        [&](const VEXBody* piece) { return static_cast<const VEXCell*>(made)->BelongsTo(piece); }))
            << middle.x << ", " << middle.y;
    }
  }
}

TEST_F(GlobalBreak, BodiesFallIntoThePartsBetweenTheirCuts) {
  const auto corner = [this] { return Joined(List({Line({3, 0, 0}, {3, 4, 0}), Line({3, 4, 0}, {0, 4, 0})})); };
  // Several cases share this body, which works only because a break leaves its input unchanged.
  VEXBody* two = Joined(List({Square(0), Square(10)}));
  const struct {
    const char* what;
    VEXBody *body, *first, *second;
    // Smallest first, and empty where nothing comes off. The cross gives 4 * 3, 6 * 3, 4 * 7 and 6
    // * 7. A cut through one of two faces gives 40 and 60 + 100, since the uncut face stays joined
    // to its neighbour.
    Sizes sizes;
  } cases[] = {{"a corner", Square(0), corner(), nullptr, {12, 88}},
               {"a cross", Square(0), Line({0, 3, 0}, {10, 3, 0}), Line({4, 0, 0}, {4, 10, 0}), {12, 18, 28, 42}},
               {"along the common border", two, Line({10, 0, 0}, {10, 10, 0}), nullptr, {100, 100}},
               {"through one of two faces", two, Line({4, 0, 0}, {4, 10, 0}), nullptr, {40, 160}},
               {"into one of two faces", two, Line({4, 0, 0}, {4, 5, 0}), nullptr, {}},
               {"beside it", Square(0), Line({0, 30, 0}, {10, 30, 0}), nullptr, {}},
               {"a wire by a wire and a point",
                Line({0, 0, 0}, {10, 0, 0}),
                Line({4, -1, 0}, {4, 1, 0}),
                Point({1, 0, 0}),
                {1, 3, 6}}};
  for (const auto& c : cases) {
    const int before = factory.GetNumberOfObjects();
    // Null entries keep their places: the body is second, so its parts are found under 2 and
    // nothing under 1.
    Break({nullptr, c.body}, {c.first, nullptr, c.second});
    VEXListPtrVEXBody pieces;
    EXPECT_EQ(Result(1), Sizes()) << c.what;
    EXPECT_EQ(Result(2), c.sizes) << c.what;
    EXPECT_EQ(oper->GetDiagnostic() == 8, !c.sizes.empty()) << c.what;
    oper->GetResult(2, pieces);
    for (VEXBody* piece : pieces)
      factory.Remove(piece, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.what;
    // Each case gets a new operator, so no results or diagnostic of the last one reach it.
    oper.reset(VEXCreateTopKyGlobalBreakOp(&factory, &data));
  }
}

TEST_F(GlobalBreak, ARingCutTwiceHasTwoParts) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane({0, 0, 0}, VEXMathVector(1, 0, 0), VEXMathVector(0, 1, 0)), 10);
  VEXEdge* edge = nullptr;
  VEXBody* ring = CreateEdgeFromCurve(&factory, circle, edge);
  // The line x + y = -10 meets the circle at (-10, 0) and (0, -10). The shorter arc is a quarter,
  // 10 * pi / 2. Two cuts make three parts of an open wire but only two of a closed one.
  Break({ring}, {Line({-20, 10, 0}, {10, -20, 0})});
  const Sizes sizes = Result(1);
  ASSERT_EQ(sizes.size(), 2u);
  EXPECT_NEAR(sizes[0], 5 * VEXPI, 0.001);
}

TEST_F(GlobalBreak, ATubeCutAlongTwoLinesHasTwoParts) {
  // Corners and side middles of a square round the tube. With weight sqrt(0.5) at the corners, the
  // quadratic curve they control is an exact circle in four quarters.
  const double x[] = {1, 1, 0, -1, -1, -1, 0, 1, 1}, y[] = {0, 1, 1, 1, 0, -1, -1, -1, 0}, side = std::sqrt(0.5);
  VEXMathGridOfPoints net(9, 2);
  std::vector<double> weights;
  for (int k = 0; k < 18; ++k) {
    // k % 9 runs round the tube and k / 9 up it, so the weights are listed with the round
    // direction fastest.
    net(k % 9, k / 9) = {10 * x[k % 9], 10 * y[k % 9], 50.0 * (k / 9)};
    weights.push_back(k % 9 % 2 ? side : 1);
  }
  VEXFace* face = nullptr;
  VEXBody* tube = CreateFaceFromSurface(
      &factory,
      factory.CreateNurbsSurface(VEXKnotVector(2, std::vector<double>{0, 1, 2, 3, 4}, std::vector<int>{3, 2, 2, 2, 3}),
                                 VEXKnotVector(1), 1, net, weights.data()),
      face);
  const auto along = [this](double a, double b) { return Line({a, b, -5}, {a, b, 55}); };
  for (VEXBody* first : {along(-10, 0), along(10, 0)}) { // the latter on the seam
    Break({tube}, {first, along(0, 10)});
    const Sizes sizes = Result(1);
    ASSERT_EQ(sizes.size(), 2u);
    // Both positions of the first line are a quarter turn from (0, 10), so the area 2 * pi * 10 *
    // 50 = 1000 * pi parts in the ratio one to three.
    EXPECT_NEAR(sizes[0], 250 * VEXPI, 0.05);
    EXPECT_NEAR(sizes[1], 750 * VEXPI, 0.05);
  }
  Break({tube}, {along(-10, 0)});
  EXPECT_EQ(Result(1), Sizes()); // slit open, it is still one
}

TEST_F(GlobalBreak, ANotchThatBeginsAtACornerIsCutOut) {
  VEXMathGridOfPoints net(2, 2);
  for (int k = 0; k < 4; ++k)
    net(k / 2, k % 2) = {80.0 * (k / 2), 60.0 * (k % 2), 0};
  VEXFace* face = nullptr;
  VEXBody* sheet = CreateFaceFromSurface(
      &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, net, nullptr), face);
  const double x[] = {0, 1, 1, 1, 0, -1, -1, -1, 0}, y[] = {-1, -1, 0, 1, 1, 1, 0, -1, -1}, side = std::sqrt(0.5);
  const double weights[] = {1, side, 1, side, 1, side, 1, side, 1};
  const VEXKnotVector quarters(2, std::vector<double>{0, 1, 2, 3, 4}, std::vector<int>{3, 2, 2, 2, 3});
  // The centre lies on the upper side of the sheet, so half of the circle is inside. It only
  // touches the left side, at the corner (0, 60), where the notch has to begin. Radius 6 gives 18
  // * pi, about 56.5.
  for (const double radius : {6.0, 9.0, 15.0}) { // round holes that touch the left side at its upper end
    VEXMathPoint points[9];
    for (int k = 0; k < 9; ++k)
      points[k] = {radius + radius * x[k], 60 + radius * y[k], 0};
    VEXEdge* edge = nullptr;
    VEXCurve* hole = factory.CreateNurbsCurve(quarters, 1, {9, points}, weights);
    Break({sheet}, {CreateEdgeFromCurve(&factory, hole, edge)});
    const Sizes sizes = Result(1);
    ASSERT_EQ(sizes.size(), 2u) << radius;
    EXPECT_NEAR(sizes[0], VEXPI * radius * radius / 2, 0.05) << radius;
  }
}

/// Each outline is one curve, wherever it begins.
TEST_F(GlobalBreak, OutlinesThatShareSidesLeaveWholePieces) {
  const VEXMathPoint outlines[2][4] = {{{50, 45, 0}, {60, 45, 0}, {60, 85, 0}, {50, 85, 0}},
                                       {{20, 45, 0}, {60, 45, 0}, {60, 75, 0}, {20, 75, 0}}};
  const auto draw = [&](const VEXMathPoint(&corners)[4], int start) {
    VEXMathPoint points[5];
    // The fifth point repeats the first and closes the outline, while start moves the place where
    // it begins.
    for (int i = 0; i < 5; ++i)
      points[i] = corners[(start + i) % 4];
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(1, 0, 4), 0, {5, points}, nullptr),
                               edge);
  };
  VEXMathGridOfPoints net(2, 2);
  for (int k = 0; k < 4; ++k)
    net(k / 2, k % 2) = {100.0 * (k / 2), 100.0 * (k % 2), 0};
  VEXFace* face = nullptr;
  VEXBody* sheet = CreateFaceFromSurface(
      &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, net, nullptr), face);
  for (int starts = 0; starts < 16; ++starts) {
    VEXListPtrVEXBody halves, oneByOne, atOnce;
    oper.reset(VEXCreateTopKyGlobalBreakOp(&factory, &data));
    Break({sheet}, {draw(outlines[0], starts % 4)});
    oper->GetResult(1, halves);
    ASSERT_EQ(halves.Size(), 2);
    const std::unique_ptr<VEXKyGlobalBreakOper> second(VEXCreateTopKyGlobalBreakOp(&factory, &data));
    // The halves, 400 and 9600, are the bodies of a second break, which makes 100 and 300 of one
    // and 900 and 8700 of the other. GetResults collects the parts of both.
    second->SetElementsToBreak(halves);
    second->SetCuttingElements(List({draw(outlines[1], starts / 4)}));
    second->Run();
    second->GetResults(oneByOne);
    Break({sheet}, {draw(outlines[0], starts % 4), draw(outlines[1], starts / 4)});
    oper->GetResult(1, atOnce);
    for (const VEXListPtrVEXBody* pieces : {&oneByOne, &atOnce}) {
      SCOPED_TRACE(std::to_string(starts) + (pieces == &atOnce ? ", at once" : ", one by one"));
      std::map<double, double> borders; // of the pieces, by their area
      for (const VEXBody* piece : *pieces)
        for (const VEXCell* edge : All(piece, 1))
          borders[std::round(SizeOf(piece))] += static_cast<const VEXEdge*>(edge)->GetLength();
      EXPECT_EQ(pieces->Size(), 4);
      // The largest piece has the sheet's 400 plus 160 round both outlines together. An edge left
      // inside a piece would add to its sum, and an area that no piece has reads as 0 and fails.
      for (const auto& [area, border] : {std::pair(100, 40), {300, 80}, {900, 120}, {8700, 560}})
        EXPECT_NEAR(borders[area], border, 0.01) << area;
    }
  }
}

TEST_F(GlobalBreak, WhatTurnsAClosedCurveIsARingWithoutBorders) {
  const VEXMathPoint drop[] = {{7, 0, 0}, {7, 0, 8}, {16, 0, 1}, {12, 0, -6}, {7, 0, 0}};
  for (VEXCurve* profile :
       {static_cast<VEXCurve*>(factory.CreateCircle(VEXMathPlane({10, 0, 0}, VEXMathI, VEXMathK), 3)),
        static_cast<VEXCurve*>(factory.CreateNurbsCurve(VEXKnotVector(4), 0, {5, drop}, nullptr))}) {
    VEXFace* face = nullptr;
    VEXBody* ring =
        CreateFaceFromSurface(&factory, factory.CreateRevolution(profile, VEXMathLine({}, VEXMathK), VEX2PI), face);
    // The tilted plane leans by about 16.7 degrees. That is less than the arcsine of 3 / 10, about
    // 17.5 degrees, at which it would touch the circle's ring, so it still cuts once on the inside
    // and once on the outside.
    for (const VEXMathVector& up : {VEXMathVector(0, 0, 1), VEXMathVector(0.3, 0, 1)}) {
      const VEXMathPlane middle({}, VEXMathDirection(up));
      Break({ring}, {CreateFaceFromSurface(&factory, factory.CreatePlane(middle), face)});
      const Sizes sizes = Result(1);
      ASSERT_EQ(sizes.size(), 2u);
      EXPECT_NEAR(sizes[0] + sizes[1], SizeOf(ring), 0.01);
      // Planes through the centre halve the circle's ring, whose area is 4 * pi * pi * 10 * 3. The
      // drop has no such symmetry, so only its sum is checked.
      if (profile->IsPeriodic()) {
        EXPECT_NEAR(sizes[0], 2 * VEXPI * VEXPI * 30, 0.01);
      }
    }
  }
}

TEST_F(GlobalBreak, WhatCannotCutCostsTheOthersNothing) {
  for (const int mode : {0, 1, 4}) {
    oper->SetExtrapolationMode(mode);
    EXPECT_EQ(Break({factory.CreateBody(), Line({0, 0, 0}, {10, 0, 0})},
                    {factory.CreateBody(), Line({4, -5, 0}, {4, 5, 0}), Line({4, -5, 50}, {4, 5, 50})}),
              1);
    EXPECT_EQ(Result(1), Sizes()) << mode;
    EXPECT_EQ(Result(2), (Sizes{4, 6})) << mode;
  }
}

TEST_F(GlobalBreak, EachBodyHasItsOwnReports) {
  Break({Square(0), Square(50)}, {Line({0, 3, 0}, {10, 3, 0})});
  EXPECT_EQ(Used(1), "y");
  EXPECT_EQ(Used(1, 2), "n");
}

TEST_F(GlobalBreak, WhereAShellPassesThroughItselfItIsNotCut) {
  VEXListPtrVEXBody strips; // the last one passes through the first
  // Seen from the side: a floor, a wall of height 30, and a slope from its top down through the
  // floor at x = 30. Neighbours share a side, but no edge joins slope and floor where they cross.
  const VEXMathPoint corners[] = {{100, 0, 0}, {0, 0, 0}, {0, 0, 30}, {60, 0, -30}};
  for (int i = 0; i < 3; ++i) {
    VEXMathGridOfPoints net(2, 2);
    for (int k = 0; k < 4; ++k)
      net(k % 2, k / 2) = corners[i + k % 2] + VEXMathVector(0, 40.0 * (k / 2), 0);
    VEXFace* face = nullptr;
    strips.Append(CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, net, nullptr), face));
  }
  VEXFace* plane = nullptr;
  Break({Joined(strips)},
        {CreateFaceFromSurface(
            &factory, factory.CreatePlane(VEXMathPlane({10, 0, 0}, VEXMathVector(0, 1, 0), VEXMathVector(0, 0, 1))),
            plane)});
  // The plane x = 10 leaves the wall, 30 * 40, with 10 * 40 of the floor and 10 * sqrt(2) * 40 of
  // the slope. The far parts of slope and floor cross but share no edge, so they are two pieces.
  const Sizes sizes = Result(1), expected = {1600 + 400 * std::sqrt(2), 2000 * std::sqrt(2), 3600};
  ASSERT_EQ(sizes.size(), 3u);
  for (std::size_t i = 0; i < 3; ++i)
    EXPECT_NEAR(sizes[i], expected[i], 0.1);
}

TEST_F(GlobalBreak, AFinelyWavedFaceIsCutByAPlane) {
  VEXMathGridOfPoints net(100, 100);
  for (int i = 0; i < 100; ++i)
    for (int j = 0; j < 100; ++j)
      net(i, j) = {500.0 * i / 99, 500.0 * j / 99, 25 * std::sin(1.3 * i) * std::cos(1.1 * j)};
  VEXFace* face = nullptr;
  VEXBody* waves = CreateFaceFromSurface(
      &factory, factory.CreateNurbsSurface(VEXKnotVector(3, 0, 97), VEXKnotVector(3, 0, 97), 0, net, nullptr), face);
  VEXBody* plane = CreateFaceFromSurface(
      &factory, factory.CreatePlane(VEXMathPlane({115, 0, 0}, VEXMathVector(0, 1, 0), VEXMathVector(0, 0, 1))), face);
  Break({waves}, {plane});
  const Sizes sizes = Result(1);
  ASSERT_EQ(sizes.size(), 2u);
  EXPECT_NEAR(sizes[0] + sizes[1], SizeOf(waves), 1);
}

TEST_F(GlobalBreak, CellsMayComeOneByOne) {
  oper->SetDeassembleMode(1);
  Break({Joined(List({Square(0), Square(10)}))}, {Line({0, 3, 0}, {20, 3, 0})});
  // Face by face, each square gives its own 30 and 70. Joined parts would be 60 and 140.
  EXPECT_EQ(Result(1), (Sizes{30, 30, 70, 70}));
}

TEST_F(GlobalBreak, ElementsMayCutTogether) {
  oper->SetGlobalCuttingMode(1);
  // Neither wire at z = 0 divides the square alone, but end to end they cut off 5 * 3 = 15. The
  // one at z = 9 takes no part and is reported as unused.
  Break({Square(0)}, {Line({0, 3, 0}, {5, 3, 0}), Line({0, 8, 9}, {5, 8, 9}), Line({5, 3, 0}, {5, 0, 0})});
  EXPECT_EQ(Result(1), (Sizes{15, 85}));
  EXPECT_EQ(Used(3), "yny");
}

TEST_F(GlobalBreak, ElementsThatDoNotQuiteMeetCutTogether) {
  oper->SetGlobalCuttingMode(1);
  Break({Square(0)}, {Line({-1, 3, 0}, {5, 3, 0}), Line({5, 3.02, 0}, {11, 3, 0})});
  const Sizes sizes = Result(1);
  ASSERT_EQ(sizes.size(), 2u);
  EXPECT_NEAR(sizes[0], 30, 0.2); // the gap lies within their common corner
}

TEST_F(GlobalBreak, WhatNobodyTakesLeavesThePart) {
  VEXBody *floor = Square(0), *wire = Line({0, 3, 0}, {10, 3, 0});
  const int before = factory.GetNumberOfObjects();
  VEXListPtrVEXBody pieces;
  EXPECT_EQ(oper->GetResults(pieces), E_FAIL);
  Break({floor}, {wire});
  // Positions start at one and there is a single body, so 0 and 2 are both refused.
  EXPECT_EQ(oper->GetResult(0, pieces), E_FAIL);
  EXPECT_EQ(oper->GetResult(2, pieces), E_FAIL);
  EXPECT_GT(factory.GetNumberOfObjects(), before);
  oper->SetCuttingElements({});
  // Even a run with nothing to cut first gives up the pieces of the run before that nobody
  // fetched.
  EXPECT_EQ(oper->Run(), 0);
  oper->GetResult(1, pieces);
  EXPECT_EQ(pieces.Size(), 0); // not those of the run before
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  Break({floor}, {wire});
  oper.reset();
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}
