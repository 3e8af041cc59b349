/*
 * Checks the reports that break operations give about their bodies: a stack that hands reports out
 * by number from 1, reports that read the operators' journal, and one that owns the pieces it
 * makes. Inputs and journal data go in first, then ComputeReport runs, then the answers are read
 * one index at a time.
 */
#include "VEXHybDisconnect.h"
#include "VEXKyDisconnectionReport.h"
#include "VEXKyExtrapolationReport.h"
#include "VEXKyProjectionReport.h"
#include "VEXKyRelimitationReport.h"
#include "VEXKyReportStack.h"
#include "VEXLayDownOperator.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class BreakReports : public TopOperators {
protected:
  static VEXListPtrVEXBody List(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return list;
  }
  static std::string Answers(VEXKyReport& report) { // from 0, so one before the first and one after the third
    std::string answers;
    for (int i = 0; i <= 4; ++i)
      answers += report.GetReport(i) == S_OK ? 'y' : 'n';
    return answers;
  }
};

} // namespace

TEST_F(BreakReports, AStackHandsOutItsReports) {
  const auto stack = VEXVar<VEXKyReportStack>::Take(new VEXKyReportStack);
  EXPECT_EQ(stack->Add(nullptr), E_FAIL);
  auto report = VEXVar<VEXKyDisconnectionReport>::Take(new VEXKyDisconnectionReport);
  EXPECT_EQ(report->ComputeReport(), E_FAIL); // about nothing
  EXPECT_EQ(stack->Add(report), S_OK);
  const VEXKyReport* known = report;
  // Drops the test's own reference, so the stack has to keep the report alive; known serves only
  // for comparing addresses.
  report = nullptr;
  VEXBaseUnknown_var found;
  EXPECT_EQ(stack->GetReport(1, *found.Out()), S_OK);
  EXPECT_EQ(found, known);
  EXPECT_TRUE(found->IsAKindOf("VEXKyReport"));
  EXPECT_EQ(stack->GetReport(2, *found.Out()), E_FAIL);
  EXPECT_EQ(stack->GetNbReports(), 1);
}

TEST_F(BreakReports, TheJournalTellsWhatTookPartAndWhatStopsShort) {
  VEXBody *floor = Square(0), *whole = Line({0, 2, 0}, {10, 2, 0}), *beside = Line({0, 20, 0}, {10, 20, 0}),
          *tooShort = Line({0, 7, 0}, {6, 7, 0});
  const VEXListPtrVEXBody cuttings = List({whole, beside, tooShort});
  VEXBody* cut = factory.CreateBody();
  // Just the first and third wires are laid down, so the journal knows nothing of beside, the
  // second cutting.
  for (VEXBody* wire : {whole, tooShort})
    cut->AddDomain(Run(VEXCreateTopLayDown(&factory, &data, wire, floor))->GetDomain(1));
  VEXKyProjectionReport projection;
  projection.SetInputs(cuttings);
  projection.ComputeReport();
  EXPECT_EQ(Answers(projection), "nnnnn"); // no journal
  projection.SetData(&data);
  projection.ComputeReport();
  EXPECT_EQ(Answers(projection), "nynyn");

  VEXKyExtrapolationReport extrapolation;
  extrapolation.SetCuttings(cuttings);
  extrapolation.SetInputs(cut, floor);
  extrapolation.SetData(&data);
  // Before ComputeReport, each index from 1 to 3 succeeds; afterwards 3 fails, because tooShort
  // ends at x = 6 inside the floor.
  EXPECT_EQ(Answers(extrapolation), "nyyyn");
  extrapolation.ComputeReport();
  EXPECT_EQ(Answers(extrapolation), "nyynn");
  // Copied while the points exist, so the copy must still have them after the original has lost
  // its own.
  const VEXKyExtrapolationReport copy(extrapolation);
  extrapolation.SetCuttings(cuttings); // forgets the points
  VEXMathSetOfPointsND* points = nullptr;
  EXPECT_EQ(extrapolation.GetExtrapolationNeed(3, points), E_FAIL);
  EXPECT_EQ(copy.GetExtrapolationNeed(1, points), E_FAIL);
  // The caller owns the returned set and deletes it. It holds one point, the loose end at (6, 7,
  // 0).
  ASSERT_EQ(copy.GetExtrapolationNeed(3, points), S_OK);
  ASSERT_EQ(points->GetNumberOfPoints(), 1);
  VEXMathPoint end;
  points->GetPoint(0, end);
  EXPECT_NEAR(end.DistanceTo({6, 7, 0}), 0, 1e-6);
  delete points;
}

TEST_F(BreakReports, PiecesGoWithTheReportThatOwnsThem) {
  VEXBody *plain = Square(0), *wire = Line({0, 0, 0}, {1, 0, 0}), *corner = Square(20), *kept = Square(40);
  // A second domain makes corner the one entry of the list below that yields a piece.
  corner->AddDomain(Square(60)->GetDomain(1));
  {
    VEXKyRelimitationReport report, copy;
    copy.SetRelimitInputs(List({kept}));
    copy.SetData(&data, &factory);
    report.SetInputs(plain);
    report.SetRelimitInputs(List({plain, nullptr, wire, corner}));
    report.SetData(&data, &factory);
    VEXListPtrVEXBody pieces;
    report.GetRelimitBody(pieces);
    ASSERT_EQ(pieces.Size(), 1);
    EXPECT_EQ(pieces[1], corner);
    copy = report;
    EXPECT_FALSE(kept->GetContainer()); // the copy owned it until now
    // Three reports built from one another end at the closing brace, in the order another, copy,
    // report.
    const VEXKyRelimitationReport another(report);
  }
  EXPECT_FALSE(plain->GetContainer());
}
