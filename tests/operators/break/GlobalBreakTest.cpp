#include "VEXHybAssemble.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyReport.h"
#include "VEXKyReportStack.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

using Sizes = std::vector<double>;

class GlobalBreak : public TopOperators {
protected:
  std::unique_ptr<VEXKyGlobalBreakOper> oper{VEXCreateTopKyGlobalBreakOp(&factory, &data)};

  static VEXListPtrVEXBody List(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return list;
  }
  VEXBody* Joined(VEXListPtrVEXBody parts) {
    VEXBody* whole = Run(VEXCreateTopAssemble(&factory, &data, parts));
    for (VEXBody* part : parts)
      factory.Remove(part, 1);
    return whole;
  }
  int Break(std::initializer_list<VEXBody*> bodies, std::initializer_list<VEXBody*> cuttings) {
    oper->SetElementsToBreak(List(bodies));
    oper->SetCuttingElements(List(cuttings));
    return oper->Run();
  }
  static double SizeOf(const VEXBody* body) {
    const VEXMassProperties3D mass(body);
    return body->GetDimension() == 2 ? mass.GetArea() : mass.GetLength();
  }
  Sizes Result(int body) { // smallest first
    VEXListPtrVEXBody pieces;
    Sizes sizes;
    oper->GetResult(body, pieces);
    for (const VEXBody* piece : pieces)
      sizes.push_back(std::round(1000 * SizeOf(piece)) / 1000);
    std::sort(sizes.begin(), sizes.end());
    return sizes;
  }
  std::string Used(int cuttings, int body = 1) {
    VEXBaseUnknown_var stack, report;
    oper->GetReport(body, *stack.Out());
    static_cast<VEXKyReportStack*>(static_cast<VEXBaseUnknown*>(stack))->GetReport(1, *report.Out());
    std::string used;
    for (int i = 1; i <= cuttings; ++i)
      used += static_cast<VEXKyReport*>(static_cast<VEXBaseUnknown*>(report))->GetReport(i) == S_OK ? 'y' : 'n';
    return used;
  }
};

} // namespace

TEST_F(GlobalBreak, ThreeSheetsInARowCutLengthwiseAreTwoPieces) {
  VEXBody *row = Joined(List({Square(0), Square(10), Square(20)})), *wire = Line({-1, 3, 0}, {31, 3, 0});
  const VEXListPtrVEXCell faces = All(row, 2);
  const int before = factory.GetNumberOfObjects();
  EXPECT_EQ(Break({row}, {wire}), 1);
  EXPECT_EQ(oper->GetDiagnostic(), 8);
  VEXListPtrVEXBody pieces;
  oper->GetResult(1, pieces);
  ASSERT_EQ(pieces.Size(), 2);
  EXPECT_NEAR(SizeOf(pieces[1]) + SizeOf(pieces[2]), 300, 0.03);
  EXPECT_NEAR(std::min(SizeOf(pieces[1]), SizeOf(pieces[2])), 90, 0.01);
  for (const VEXBody* piece : pieces) {
    EXPECT_EQ(All(piece, 2).Size(), 3);
    EXPECT_EQ(All(piece, 1).Size(), 10); // two of them between faces
    for (const VEXCell* face : faces) {
      VEXListPtrVEXGeometry now;
      journal.FindLasts(face, now);
      EXPECT_EQ(
          std::count_if(now.begin(), now.end(),
                        [&](const VEXGeometry* made) { return static_cast<const VEXCell*>(made)->BelongsTo(piece); }),
          1);
    }
  }
  EXPECT_NEAR(SizeOf(row), 300, 1e-6);
  EXPECT_EQ(All(row, 2).Intersection(faces).Size(), 3);
  for (VEXBody* piece : pieces)
    factory.Remove(piece, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GlobalBreak, BodiesFallIntoThePartsBetweenTheirCuts) {
  const auto corner = [this] { return Joined(List({Line({3, 0, 0}, {3, 4, 0}), Line({3, 4, 0}, {0, 4, 0})})); };
  VEXBody* two = Joined(List({Square(0), Square(10)}));
  const struct {
    const char* what;
    VEXBody *body, *first, *second;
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
    Break({nullptr, c.body}, {c.first, nullptr, c.second});
    VEXListPtrVEXBody pieces;
    EXPECT_EQ(Result(1), Sizes()) << c.what;
    EXPECT_EQ(Result(2), c.sizes) << c.what;
    EXPECT_EQ(oper->GetDiagnostic() == 8, !c.sizes.empty()) << c.what;
    oper->GetResult(2, pieces);
    for (VEXBody* piece : pieces)
      factory.Remove(piece, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.what;
    oper.reset(VEXCreateTopKyGlobalBreakOp(&factory, &data));
  }
}

TEST_F(GlobalBreak, WiresGrowUntilTheyMeetTheirCuts) {
  const VEXMathPoint start(0, 0, 0), end(10, 0, 0);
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
  sides.Append(0);
  for (const int mode : {1, 2, 4})
    for (const auto& c : cases) {
      VEXBody *wire = Line(start, end), *cut = Line(c.from, c.to);
      const int before = factory.GetNumberOfObjects();
      sides[1] = c.side;
      oper->SetExtrapolationMode(mode);
      oper->SetExtrapolationSides(sides, none);
      Break({wire}, {cut});
      EXPECT_EQ(oper->GetDiagnostic() == 8, !c.sizes.empty()) << c.what << ", mode " << mode;
      EXPECT_EQ(Result(1), c.sizes) << c.what << ", mode " << mode;
      VEXListPtrVEXBody pieces;
      oper->GetResult(1, pieces);
      for (VEXBody* piece : pieces)
        factory.Remove(piece, 1);
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.what << ", mode " << mode;
      oper.reset(VEXCreateTopKyGlobalBreakOp(&factory, &data));
    }
}

TEST_F(GlobalBreak, OnlyTheWireThatMissesItsCutGrows) {
  VEXBody *wires = factory.CreateBody(),
          *bent = Joined(List({Line({0, 20, 0}, {5, 20, 0}), Line({5, 20, 0}, {10, 25, 0})}));
  wires->AddDomain(Line({0, 0, 0}, {10, 0, 0})->GetDomain(1));
  wires->AddDomain(bent->GetDomain(1));
  oper->SetExtrapolationMode(1);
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
  EXPECT_EQ(Break({wires}, {Line({11, -5, 0}, {11, 30, 0})}), 1);
  EXPECT_EQ(Result(1), (Sizes{10, 11, 19}));
}

TEST_F(GlobalBreak, ARingCutTwiceHasTwoParts) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane({0, 0, 0}, VEXMathVector(1, 0, 0), VEXMathVector(0, 1, 0)), 10);
  VEXEdge* edge = nullptr;
  VEXBody* ring = CreateEdgeFromCurve(&factory, circle, edge);
  Break({ring}, {Line({-20, 10, 0}, {10, -20, 0})});
  const Sizes sizes = Result(1);
  ASSERT_EQ(sizes.size(), 2u);
  EXPECT_NEAR(sizes[0], 5 * VEXPI, 0.001);
}

TEST_F(GlobalBreak, EachBodyHasItsOwnReports) {
  Break({Square(0), Square(50)}, {Line({0, 3, 0}, {10, 3, 0})});
  EXPECT_EQ(Used(1), "y");
  EXPECT_EQ(Used(1, 2), "n");
}

TEST_F(GlobalBreak, PiecesGetGeometryOfTheirOwn) {
  VEXBody *two = Joined(List({Square(0), Square(10)})), *along = Line({0, 3, 0}, {20, 3, 0});
  VEXBody *first = Line({4, 0, 0}, {4, 10, 0}), *middle = Line({10, 0, 0}, {10, 10, 0});
  const int before = factory.GetNumberOfObjects();
  oper->SetRelimitationMode(1);
  EXPECT_EQ(Break({two}, {first, middle}), 1);
  EXPECT_EQ(oper->GetDiagnostic(), 8);
  double deviation = 9;
  VEXMathPoint at;
  oper->GetMaxDeviation(deviation, at);
  EXPECT_NEAR(deviation, 0, 0.001); // not the width of a sheet
  EXPECT_EQ(Break({two}, {along}), 1);
  EXPECT_EQ(Result(1), Sizes()); // one surface can't replace two
  EXPECT_EQ(oper->GetDiagnostic(), 5);
  oper.reset();
  EXPECT_EQ(factory.GetNumberOfObjects(), before); // the pieces went with the report
}

TEST_F(GlobalBreak, CellsMayComeOneByOne) {
  oper->SetDeassembleMode(1);
  Break({Joined(List({Square(0), Square(10)}))}, {Line({0, 3, 0}, {20, 3, 0})});
  EXPECT_EQ(Result(1), (Sizes{30, 30, 70, 70}));
}

TEST_F(GlobalBreak, AWireAboveCutsAlongTheDirection) {
  const VEXMathDirection down(0, 0, -1);
  for (const int mode : {0, 1, 4}) {
    oper->SetDirectionMode(1);
    oper->SetDirection(&down);
    oper->SetExtrapolationMode(mode);
    Break({Square(0)}, {Line({mode ? 3.0 : -1.0, 3, 5}, {mode ? 8.0 : 11.0, 3, 5})});
    EXPECT_EQ(Result(1), (Sizes{30, 70})) << mode;
  }
}

TEST_F(GlobalBreak, CutsThatStopShortGoOnToTheBorder) {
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

TEST_F(GlobalBreak, ElementsMayCutTogether) {
  oper->SetGlobalCuttingMode(1);
  Break({Square(0)}, {Line({0, 3, 0}, {5, 3, 0}), Line({0, 8, 9}, {5, 8, 9}), Line({5, 3, 0}, {5, 0, 0})});
  EXPECT_EQ(Result(1), (Sizes{15, 85}));
  EXPECT_EQ(Used(3), "yny");
}

TEST_F(GlobalBreak, WhatNobodyTakesLeavesThePart) {
  VEXBody *floor = Square(0), *wire = Line({0, 3, 0}, {10, 3, 0});
  const int before = factory.GetNumberOfObjects();
  VEXListPtrVEXBody pieces;
  EXPECT_EQ(oper->GetResults(pieces), E_FAIL);
  Break({floor}, {wire});
  EXPECT_EQ(oper->GetResult(0, pieces), E_FAIL);
  EXPECT_EQ(oper->GetResult(2, pieces), E_FAIL);
  EXPECT_GT(factory.GetNumberOfObjects(), before);
  oper->SetCuttingElements({});
  EXPECT_EQ(oper->Run(), 0);
  oper->GetResult(1, pieces);
  EXPECT_EQ(pieces.Size(), 0); // not those of the run before
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  Break({floor}, {wire});
  oper.reset();
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GlobalBreak, WiresAreSplitEvenly) {
  VEXBody *wire = Line({0, 0, 0}, {30, 0, 0}),
          *bent = Joined(List({Line({0, 0, 0}, {5, 0, 0}), Line({5, 0, 0}, {5, 5, 0})}));
  const int before = factory.GetNumberOfObjects();
  oper->SetWireSplitMode(1);
  oper->SetNbWirePieces(3);
  EXPECT_EQ(Break({wire, bent}, {}), 1);
  VEXListPtrVEXBody pieces;
  oper->GetResult(1, pieces);
  ASSERT_EQ(pieces.Size(), 3);
  for (int i = 1; i <= 3; ++i) {
    VEXMathPoint middle;
    All(pieces[i], 1)[1]->GetCentre(middle);
    EXPECT_NEAR(middle.DistanceTo({10.0 * i - 5, 0, 0}), 0, 1e-6);
    factory.Remove(pieces[i], 1);
  }
  EXPECT_EQ(Result(2), Sizes());
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GlobalBreak, SurfacesAreTrimmedInOneGo) {
  setenv("VEXKyBreakFeature", "1", 1);
  VEXBody* wire = Line({-1, 3, 0}, {31, 3, 0});
  auto* kept = new VEXPieceToKeep(3, {25, 1, 0});
  VEXListPtrVEXPieceToKeep toKeep;
  toKeep.Append(kept);
  oper->SetPiecesToKeep(toKeep);
  EXPECT_EQ(Break({Square(0), nullptr, Square(20)}, {wire}), 1);
  EXPECT_EQ(Result(1), Sizes{30}); // all that is kept
  oper->SetPiecesPerBodyMode(1);
  EXPECT_EQ(oper->Run(), 1);
  EXPECT_EQ(Result(2), Sizes());
  VEXListPtrVEXBody pieces;
  VEXListPtrVEXPieceToKeep places;
  oper->GetResultAndPieces(3, pieces, places);
  EXPECT_EQ(pieces.Size(), 2);
  ASSERT_EQ(places.Size(), 2);
  EXPECT_EQ(places[1]->GetShellIndex(), 3);
  oper->SetPiecesToKeep(places); // its own ones
  oper->SetElementsToBreak({});
  EXPECT_EQ(places[2]->GetShellIndex(), 3);
  unsetenv("VEXKyBreakFeature");
}
