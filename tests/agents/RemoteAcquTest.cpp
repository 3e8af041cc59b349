/*
 * Checks the agent that finds a place on the element under the mouse. Most tests start it through
 * the table, move the hand over a sheet from 0 to 100, and compare the place in the agent's result
 * with the expected one in the part's coordinates. Further tests cover Shift, which holds on to an
 * element, clicks on empty space, resetting, and the projection direction. The sniffer that
 * decides whether an element may be detected is also called directly, without any mouse.
 */
#include "Asking.h"
#include "VEXBRepDecode.h"
#include "VEXIPathAccess.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyRemoteAcqu.h"

#include <gtest/gtest.h>

namespace {

constexpr unsigned Mark = 247;

// Without a solution the answer is a point at x = 1e9, so a check for nearness fails by itself and
// x > 1e8 means that nothing was found.
VEXMathPoint Found(const VEXKyRemoteAcqu& agent, int which = 2) {
  VEXMathPoint point(1e9, 0, 0);
  if (agent.GetResult() && agent.GetResult()->HasASolution())
    agent.GetResult()->GetPosition(point, which);
  return point;
}

/// A sheet from 0 to 100.
class RemoteAcquTest : public testing::Test {
protected:
  AgentTable table;
  VEXISpecObject_var sheet = table.AddSheet({0, 0, 0}, 100);

  VEXKyRemoteAcqu& Start(int dimension = 0) {
    return table.Ask(new VEXKyRemoteAcqu(table.hand.Factory(), "Position", dimension));
  }
  std::size_t CountShown() { return table.hand.Editor()->GetISO()->GetElements().size(); }
};

} // namespace

TEST_F(RemoteAcquTest, ThePlaceUnderTheMouseIsFoundAndMarkedWhereverThePartIsShown) {
  // The second round runs with the part moved. The expected numbers stay the same because the
  // spots and the result are both given in the part.
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), Elsewhere()}) {
    table.hand.Place(placement);
    VEXKyRemoteAcqu& agent = Start();
    table.hand.Move({50, 50, 0});
    table.hand.Move({30, 60, 0});
    EXPECT_LT(Found(agent).DistanceTo({30, 60, 0}), 0.01);
    EXPECT_TRUE(table.IsMarked({30, 60, 0}, Mark));
    EXPECT_TRUE(table.IsTaken({40, 20, 0}));
    table.hand.Escape();
    // The end of the command has to take every mark away, or the next round would begin with
    // leftovers.
    EXPECT_EQ(CountShown(), 0u);
  }
}

TEST_F(RemoteAcquTest, WithShiftTheElementThatTheMouseHasLeftIsWorkedOn) {
  VEXKyRemoteAcqu& agent = Start();
  table.hand.Move({50, 50, 0});
  table.hand.Move({80, 50, 0});
  table.hand.Move({120, 70, 0}, VEXShift);
  table.hand.Move({130, 70, 0}, VEXShift);
  // The sheet ends at x = 100, so from (130, 70) the nearest place on it is (100, 70).
  EXPECT_LT(Found(agent).DistanceTo({100, 70, 0}), 0.01); // its nearest place
  table.hand.Move({140, 70, 0});
  EXPECT_GT(Found(agent).x, 1e8);
}

TEST_F(RemoteAcquTest, WithShiftItKeepsItsElementOverAnotherOne) {
  // Covers x from 150 to 250, so the pointer at (210, 70) is right over it while Shift holds on to
  // the first sheet.
  table.AddSheet({150, 0, 0}, 100);
  VEXISpecObject_var given;
  VEXKyRemoteAcqu& agent = table.Ask<VEXKyRemoteAcqu>(new VEXKyRemoteAcqu(table.hand.Factory(), "Position", 0),
                                                      [&](VEXKyRemoteAcqu& valued) { given = valued.GetValue(); });
  table.hand.Move({50, 50, 0});
  table.hand.Move({80, 50, 0});
  table.hand.Move({200, 70, 0}, VEXShift);
  table.hand.Move({210, 70, 0}, VEXShift);
  const VEXPSO_var lit = table.hand.Editor()->GetPSO();
  ASSERT_EQ(lit->GetSize(), 1);
  EXPECT_EQ(VEXISpecObject_var(lit->GetElement(1)), sheet);
  EXPECT_LT(Found(agent).DistanceTo({100, 70, 0}), 0.01);
  for (int i = 0; i < 2; ++i) {
    // Cleared each time, so the second click has to bring the sheet again by itself.
    given = nullptr;
    EXPECT_TRUE(table.IsTaken({210, 70, 0}, VEXShift));
    EXPECT_EQ(given, sheet);
  }
}

TEST_F(RemoteAcquTest, WhatWasPickedKeepsItsPlaceUntilAnotherClickIsTaken) {
  /// Needs a place on a sheet and a curve.
  struct Both : VEXStateCommand {
    Both(VEXKyRemoteAcqu* place, VEXPathElementAgent* curve) : VEXStateCommand("Both"), place(place), curve(curve) {}
    void BuildGraph() override {
      VEXDialogState* state = GetInitialState("Both");
      state->AddDialogAgent(place);
      state->AddDialogAgent(curve);
      // The transition waits for both agents, so the place picked first has to last until the
      // curve is picked.
      AddTransition(state, state, AndCondition(IsOutputSetCondition(place), IsOutputSetCondition(curve)),
                    Action(&Both::Use));
    }
    int Use(void*) {
      found = Found(*place);
      return 1;
    }
    VEXKyRemoteAcqu* place;
    VEXPathElementAgent* curve;
    VEXMathPoint found;
  };
  table.hand.AddCurve({{-100, 0, 0}, {-100, 100, 0}});
  auto* place = new VEXKyRemoteAcqu(table.hand.Factory(), "Place", 0);
  // Kept to surfaces, so that the click on the curve is left to the other agent.
  place->SetElementType(VEXSurface::ClassName());
  auto* command = new Both(place, new VEXPathElementAgent("Curve", "VEXIMfMonoDimResult"));
  table.hand.Start(command);
  table.hand.Click({30, 60, 0});
  table.hand.Move({70, 70, 0});
  table.hand.Click({-150, 50, 0}); // on nothing
  // Neither the move over the sheet nor the click beside everything may replace the place of the
  // first click.
  EXPECT_TRUE(table.IsMarked({30, 60, 0}, Mark));
  EXPECT_LT(Found(*place).DistanceTo({30, 60, 0}), 0.01);
  table.hand.Click({-100, 50, 0});
  EXPECT_LT(command->found.DistanceTo({30, 60, 0}), 0.01);
}

TEST_F(RemoteAcquTest, ForcedToFollowItIsValuedByClicksAlone) {
  auto* made = new VEXKyRemoteAcqu(table.hand.Factory(), "Position", 0);
  made->ForceDecodeOnMouseMove();
  const VEXKyRemoteAcqu& agent = table.Ask(made);
  table.hand.Move({50, 50, 0});
  table.hand.Move({10, 20, 0});
  EXPECT_LT(Found(agent).DistanceTo({10, 20, 0}), 0.01);
  // Places were found on both moves, yet only the click below gives the agent a value.
  EXPECT_EQ(table.values, 0);
  EXPECT_TRUE(table.IsTaken({10, 20, 0}));
}

TEST_F(RemoteAcquTest, AClickOnNothingCountsOnRequest) {
  constexpr unsigned click = 2;
  VEXKyRemoteAcqu& agent = Start();
  // The spot is 50 beyond the border of the sheet, so by default the click does not count.
  EXPECT_FALSE(table.IsTaken({150, 30, 0}));
  agent.SetActivityOnSpace(click);
  EXPECT_TRUE(table.IsTaken({150, 30, 0}));
  // The click counts but there is no element; what remains is the line of the mouse through the
  // spot.
  EXPECT_EQ(agent.GetValue(), nullptr);
  ASSERT_TRUE(agent.GetMouseLine());
  EXPECT_LT(agent.GetMouseLine()->GetDistanceTo({150, 30, 0}), 0.01);
}

TEST_F(RemoteAcquTest, WhenItIsResetForGoodNothingIsFoundOrShown) {
  VEXKyRemoteAcqu& agent = Start();
  table.hand.Move({50, 50, 0});
  table.hand.Move({10, 20, 0});
  EXPECT_GT(CountShown(), 0u);
  const int objects = table.hand.Factory()->GetNumberOfObjects();
  agent.ResetAll();
  EXPECT_EQ(agent.GetResult(), nullptr);
  // Even a new setting and another move must not bring the agent back to work after ResetAll.
  agent.SetDimensionAcquisition(1);
  table.hand.Move({20, 20, 0});
  EXPECT_EQ(CountShown(), 0u);
  EXPECT_LE(table.hand.Factory()->GetNumberOfObjects(), objects);
}

TEST_F(RemoteAcquTest, TheProjectionFollowsTheCompassInThePart) {
  table.hand.Place(Elsewhere());
  VEXKyRemoteAcqu& agent = Start();
  EXPECT_EQ(agent.GetProjectionDirection(), nullptr);
  const VEXMathDirection given(0, 1, 0);
  agent.SetProjectionDirection(&given, 0);
  ASSERT_TRUE(agent.GetProjectionDirection());
  EXPECT_EQ(*agent.GetProjectionDirection(), given);
  agent.SetProjectionDirection(nullptr, 1);
  ASSERT_TRUE(agent.GetProjectionDirection());
  VEXMathPlane plane;
  table.hand.Editor()->Get3DCompass()->GetPlane(plane);
  // The direction is given in the part, so it is brought back to where the compass lives before
  // the two are compared. A product of 1 between unit vectors means the same direction, not merely
  // a parallel one.
  const VEXMathVector back = Elsewhere() * VEXMathVector(*agent.GetProjectionDirection());
  EXPECT_NEAR(back * plane.GetNormal(), 1, 1e-9);
}

/// Of one decoding, without a hand.
TEST_F(RemoteAcquTest, WhatMayNotBeDetectedIsRefusedWithAReason) {
  VEXBody* body = FindBodyInSpec(sheet);
  VEXKySniffer sniffer;
  const VEXMathLine mouse(VEXMathPoint(20, 30, 50), VEXMathPoint(20, 30, -50));
  // Takes one cell of the given dimension from the sheet's body, wraps it as a path and lets the
  // sniffer judge it; 0 means accepted.
  const auto decode = [&](int dimension) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, dimension);
    const VEXIPathAccess_var access(VEXBRepDecode(VEXCell_var(cells[1]), VEXIGeometricalElement_var(sheet)));
    const auto path = VEXPathElement_var::Take(access->GetPath());
    return sniffer.Decode(table.hand.Factory(), path, mouse, {20, 30, 0}, 0, nullptr);
  };
  // The bit for a dimension is 2 << dimension and the refusal is 4 - dimension: for a face, of
  // dimension 2, they are 8 and 2.
  const struct {
    int dimension, refusal;
    unsigned bit;
  } kinds[] = {{2, 2, 8}, {1, 3, 4}, {0, 4, 2}};
  for (const auto& kind : kinds) {
    // Allows everything but this kind; further down only this kind is allowed.
    sniffer.SetAuthorizedDimension(~kind.bit);
    EXPECT_EQ(decode(kind.dimension), kind.refusal);
    EXPECT_EQ(sniffer.DisplaySniffer(), 1);
    sniffer.SetAuthorizedDimension(kind.bit);
    EXPECT_EQ(decode(kind.dimension), 0);
  }
  // With neither factory nor path the answer is 1, which is distinct from the three refusals
  // above.
  EXPECT_EQ(sniffer.Decode(nullptr, nullptr, mouse, {}, 0, nullptr), 1);
}

TEST_F(RemoteAcquTest, ASnapOnAControlPointShowsTheNetWhileTheUserWantsIt) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetAutoDetectSnapMode(8, 1);
  const auto countLines = [this] {
    const auto& items = table.hand.View()->GetDrawnItems();
    return std::count_if(items.begin(), items.end(), [](const VEXDrawnItem& item) {
      return item.kind == VEXDrawnItem::Polyline && item.attributes.GetColor() == Mark;
    });
  };
  VEXKyRemoteAcqu& agent = Start();
  // Indexed by the setting: without the net first, then with it. The snap may draw lines of the
  // same colour itself, so only the difference counts.
  std::ptrdiff_t lines[2];
  for (const int shown : {0, 1}) {
    settings->SetAutoDetectSearchDressingMode(shown, 1);
    table.hand.Move({60, 60, 0});
    table.hand.Move({90, 80, 0});
    // The mouse is about 22 away from the corner (100, 100), and the place still lands exactly on
    // it.
    EXPECT_LT(Found(agent).DistanceTo({100, 100, 0}), 1e-6);
    lines[shown] = countLines();
  }
  EXPECT_EQ(lines[1] - lines[0], 4); // two rows and two columns
}
