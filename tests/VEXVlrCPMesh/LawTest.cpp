/*
 * Checks how far each control point follows a dragged point or line, as a weight from 0 to 1. The
 * helper fills a parameter store with selection, laws and reference, lets the weighing run on a
 * flat net, and returns the weights row by row for comparison within 1e-12. The bell shape is also
 * called directly, and the last test repeats the weighing with environment variables set.
 */
#include "EnvironmentVariable.h"
#include "Nets.h"
#include "VEXKyCPLawByPoint.h"
#include "VEXKyCPWeighing.h"

namespace {

/// The weights of a mesh of which all is selected, row by row.
std::vector<double> Weigh(int rows, int columns, int row, int column, int law, int cross = -1, int link = 2,
                          double tension = 0.5, double factor = 0) {
  // The store is filled before the weights are computed from it. The reference column 2 matters
  // when a whole row is dragged, as there the weights die away from that point.
  const auto store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());
  const auto selection = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
  selection->SetNumberOfPoints(rows, columns);
  selection->SetSelected(-1, -1, 1);
  store->SetSelection(1, selection);
  store->SetParameter(VEXKyCPDiffusionLawId, law);
  store->SetParameter(VEXKyCPCrossDiffusionLawId, cross);
  store->SetParameter(VEXKyCPLinkLawsId, link);
  store->SetFirstFactor(factor);
  store->SetReferenceIndices(-1, 2);
  const VEXMathGridOfPoints grid = Net(rows, columns);
  VEXKyCPLawByPoint weights(store);
  weights.SetTension(tension);
  weights.Init(1, &grid, row, column);
  EXPECT_EQ(weights.Compute(), S_OK);
  std::vector<double> read;
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      EXPECT_EQ(weights.GetWeight(i, j, read.emplace_back()), S_OK);
  return read;
}

auto Exactly(std::vector<double> expected) { return testing::Pointwise(testing::DoubleNear(1e-12), expected); }

} // namespace

// The distance counts as a share of the way to the end on that side. With 7 points and point 3
// dragged, point 1 is 2/3 away and keeps 1/3.
TEST(LawTest, TheMoveDiesAwayAlongACurve) {
  // About 0.198; 7 / 3 is 0.7 / 0.3, so tension 0.3 gives this value halfway and tension 0.5 the
  // straight 0.5.
  const double concave = std::pow(0.5, 7 / 3.);
  const struct {
    int law;
    double tension;
    std::vector<double> weights;
  } cases[] = {{1, 0.5, {0, 0.5, 1, 0.5, 0}},
               {0, 0.5, {1, 1, 1, 1, 1}},
               {-1, 0.5, {1, 1, 1, 1, 1}},
               {1, 0.3, {0, concave, 1, concave, 0}},
               {3, 0.7, {0, 1 - concave, 1, 1 - concave, 0}},
               {4, 0.7, {0, 0.5, 1, 0.5, 0}}};
  for (const auto& c : cases)
    EXPECT_THAT(Weigh(5, 1, 2, 0, c.law, -1, 2, c.tension), Exactly(c.weights)) << c.law << ' ' << c.tension;
  EXPECT_THAT(Weigh(7, 1, 3, 0, 1), Exactly({0, 1 / 3., 2 / 3., 1, 2 / 3., 1 / 3., 0}));
  EXPECT_THAT(Weigh(5, 1, 0, 0, 1), Exactly({1, 0.75, 0.5, 0.25, 0}));
  // The bell keeps its quarters, whatever the tension.
  EXPECT_THAT(Weigh(5, 1, 0, 0, 4, -1, 2, 0.9), Exactly({1, 0.75, 0.5, 0.25, 0}));
}

TEST(LawTest, AQuarterOfTheBellStaysThereWhateverTheRounding) {
  const VEXKyCPShape bell = VEXKyCPShape::Make(VEXKyCPBellLaw, 0.5, true);
  // Arguments just below and just above 0.0625 must give the same quarter, so a step at this place
  // would show.
  for (const double rounding : {-1e-15, 1e-15})
    EXPECT_NEAR(bell(0.0625 + rounding), 0.25, 1e-12) << rounding;
}

TEST(LawTest, AcrossALineAnotherLawCounts) {
  const double concave = std::pow(0.5, 7 / 3.);
  // Without a cross law the rows beside the dragged one get 0, while along row 1 the weights fall
  // from column 2.
  EXPECT_THAT(Weigh(3, 5, 1, -1, 1, -1), Exactly({0, 0, 0, 0, 0, 0, 0.5, 1, 0.5, 0, 0, 0, 0, 0, 0}));
  EXPECT_THAT(Weigh(3, 3, 1, -1, 0, 0), Exactly({1, 1, 1, 1, 1, 1, 1, 1, 1}));
  // Law 0 keeps each row even and law 2 acts across: rows 1 and 3 are halfway to the border, hence
  // 0.198.
  EXPECT_THAT(Weigh(5, 3, 2, -1, 0, 2),
              Exactly({0, 0, 0, concave, concave, concave, 1, 1, 1, concave, concave, concave, 0, 0, 0}));
  EXPECT_THAT(Weigh(3, 3, 1, -1, 1, -1, 1), Exactly({1, 1, 1, 1, 1, 1, 1, 1, 1})); // linked: rigid
  EXPECT_THAT(Weigh(3, 3, 1, 1, 1, 0), Exactly({0, 0, 0, 0, 1, 0, 0, 0, 0}));      // a point has one law
}

TEST(LawTest, VariablesOfTheEnvironmentBringOtherShapes) {
  const EnvironmentVariable adjusted("VEXKyCPPostLawAdj");
  const double half = std::sqrt(0.5);
  EXPECT_THAT(Weigh(5, 1, 2, 0, 2), Exactly({0, 0.25, 1, 0.25, 0}));
  EXPECT_THAT(Weigh(5, 1, 2, 0, 3), Exactly({0, half, 1, half, 0}));
  // With the variable set the bell follows a cosine: a quarter of the way gives (1 + cos 45°) / 2,
  // about 0.854.
  EXPECT_THAT(Weigh(5, 1, 0, 0, 4), Exactly({1, (1 + half) / 2, 0.5, (1 - half) / 2, 0}));
  const EnvironmentVariable additional("CP_ADDITIONAL_LAWS_DEPRECATED");
  // Point 1 of 11 is a tenth of the way out, so the weights are powers of 0.9, and the first
  // factor decides the exponent.
  EXPECT_THAT(Weigh(11, 1, 0, 0, 2, -1, 2, 0.5, 9)[1], testing::DoubleNear(std::pow(0.9, 22), 1e-12));
  EXPECT_THAT(Weigh(11, 1, 0, 0, 3, -1, 2, 0.5, 3)[1], testing::DoubleNear(std::pow(0.9, 0.25), 1e-12));
}
