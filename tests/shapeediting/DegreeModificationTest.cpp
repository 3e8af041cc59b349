/*
 * Checks the tags with which a person raises or lowers the degree of a curve or surface, by click,
 * menu, typed number or direct call. Menus and panel speak of orders, while Chosen and the setters
 * work with degrees, one less: menu item "6" gives degree 5. Depending on the flags given to Show,
 * a choice changes the geometry itself or is only remembered, an automatic order is offered, and
 * both directions can be linked. A plain click steps up, one with Shift steps down, and both go
 * round at the ends.
 */
#include <gmock/gmock.h>

#include "ShapesInView.h"
#include "VEXKyDegreeModification.h"

using testing::ElementsAre;
using Degrees = std::pair<int, int>;

namespace {

class DegreeModification : public ShapesInView {
protected:
  void Show(VEXGeometry* geometry, bool modify, bool automatic, bool link) {
    // The link flag only offers the link; both directions stay independent until it is chosen in
    // the menu or the panel.
    orders.reset(new VEXKyDegreeModification(hand.Factory(), geometry, &ear, 1, 0, modify, 0, automatic, link));
    ear.Heard();
  }
  Degrees Chosen() const {
    Degrees degrees;
    orders->GetDegrees(degrees.first, degrees.second);
    return degrees;
  }

  VEXSpot U() const { return Tag(30, 0); } // of a surface
  VEXSpot V() const { return Tag(0, 30); }
  Ended<VEXKyDegreeModification> orders;
};

} // namespace

TEST(DegreeServices, EachKindOfSplineHasItsRangeOfDegrees) {
  struct Case {
    int points, degree, arcs, lowest, upper;
  };
  // The lowest value is a degree, the upper one an order, so 1 and 16 mean degrees 1 to 15. A
  // single arc may go down to 1, several arcs not below 3. Seven points of degree 5 in two arcs
  // may not go below 5 at all. Degree 19 lifts the upper bound to 20, so that the present order
  // stays within the range.
  for (const auto& [points, degree, arcs, lowest, upper] :
       {Case{4, 3, 1, 1, 16}, Case{7, 5, 2, 5, 16}, Case{20, 19, 1, 1, 20}, Case{5, 2, 3, 3, 16}, Case{3, 1, 2, 3, 16},
        Case{2, 1, 1, 1, 16}}) {
    int lowestU = 0, upperU = 16, lowestV = 0, upperV = 16;
    VEXKyDegreeModifServices::GetUVMinMax(16, points, degree, arcs, lowestU, upperU, points, degree, arcs, lowestV,
                                          upperV);
    EXPECT_THAT((std::vector{lowestU, upperU, lowestV, upperV}), ElementsAre(lowest, upper, lowest, upper))
        << points << ' ' << degree << ' ' << arcs;
  }
  int none = 0;
  EXPECT_EQ(VEXKyDegreeModifServices::GetUVParameters(nullptr, none, none, none, none, none, none), E_FAIL);
}

TEST_F(DegreeModification, AChosenOrderIsGivenToTheSurface) {
  VEXNurbsSurface* sheet = Sheet(VEXKnotVector(3), VEXKnotVector(2));
  Show(sheet, true, true, false);
  EXPECT_THAT(Texts(), testing::UnorderedElementsAre("U: 4", "V: 3"));
  EXPECT_EQ(MenuAt(U()).size(), 15u) << "2 to 16; what changes the surface has no automatic order";
  hand.Choose("6");
  EXPECT_THAT(ear.Heard(),
              testing::Contains(testing::MatchesRegex("VEXKyDegreeModification[0-9]+ VEXKyDegreeModifNotification")));
  EXPECT_EQ(sheet->GetKnotVectorU()->GetDegree(), 5);
  EXPECT_EQ(sheet->GetKnotVectorV()->GetDegree(), 2);
  hand.Click(V());
  EXPECT_EQ(sheet->GetKnotVectorV()->GetDegree(), 3);
  // A raised degree must not alter the shape: x is still 100 * 0.3.
  EXPECT_NEAR(sheet->EvalPoint(sheet->CreateParam(0.3, 0.7)).x, 30, 1e-6);

  ear.Heard();
  // Degree 16 would be order 17, one above the highest, and 0 means automatic, which is not
  // offered when the surface itself is changed.
  orders->SetSelectedOrders(16, 0); // offers neither
  EXPECT_TRUE(ear.Heard().empty());
  EXPECT_EQ(Chosen(), Degrees(5, 3));
  orders->SetSelectedOrders(15, 3);
  EXPECT_EQ(sheet->GetKnotVectorU()->GetDegree(), 15);
}

TEST_F(DegreeModification, ARefusedDegreeLeavesTagsAndCurveAsTheyWere) {
  VEXNurbsCurve* curve = Curve(VEXKnotVector(5, {0, 0.5, 1}, {6, 2, 6})); // at degree 3 the inner knot would vanish
  Show(curve, true, false, true);
  const std::vector<std::string> before = Texts();
  ASSERT_EQ(before.size(), 1u);
  // Going from degree 5 to 3 lowers the multiplicity of each knot by two, and the inner knot has
  // just two.
  orders->SetSelectedOrders(3, 0);
  EXPECT_EQ(Chosen().first, curve->GetKnotVector()->GetDegree());
  EXPECT_EQ(Texts(), before);
}

TEST_F(DegreeModification, BothDirectionsHaveAnAutomaticOrder) {
  Show(Sheet(VEXKnotVector(3), VEXKnotVector(3)), false, true, false);
  for (const bool isU : {true, false}) {
    // Another order is taken first, so that the automatic one is a real change in each direction.
    Choose(isU ? U() : V(), "16");
    Choose(isU ? U() : V(), "Choose the order automatically");
  }
  // Zero stands for automatic; the tags still tell the number in use.
  EXPECT_EQ(Chosen(), Degrees(0, 0));
  EXPECT_THAT(Texts(), testing::UnorderedElementsAre("Automatic (U: 4)", "Automatic (V: 4)"));
  Choose(V(), "16");
  EXPECT_EQ(Chosen(), Degrees(0, 15));
}

TEST_F(DegreeModification, ControlStepsTheOtherDirectionToo) {
  Show(Sheet(VEXKnotVector(1), VEXKnotVector(4)), false, false, false);
  hand.Click(V(), VEXKeys(VEXControl | VEXShift));
  // Both directions step down: V goes from 4 to 3, and U goes from 1 round to the highest, 15.
  EXPECT_EQ(Chosen(), Degrees(15, 3));
  hand.Click(V(), VEXControl);
  EXPECT_EQ(Chosen(), Degrees(1, 4));
  Choose(V(), "9");
  EXPECT_EQ(Chosen(), Degrees(1, 8)) << "the keys of the last click are over";
}

TEST_F(DegreeModification, LinkedOrdersChangeTogetherAsFarAsBothCan) {
  Show(Sheet(VEXKnotVector(3, 0, 3), VEXKnotVector(3)), false, false, true);
  const std::vector<std::string> menu = MenuAt(V());
  EXPECT_EQ(menu.front(), "Edit orders...");
  EXPECT_EQ(menu.back(), "Same order in U and V");
  hand.Choose("9");
  // The link is offered but not yet chosen, so U keeps its degree.
  EXPECT_EQ(Chosen(), Degrees(3, 8));
  Choose(U(), "Same order in U and V");
  // The direction whose menu was used leads, so V takes over the 3 of U.
  EXPECT_EQ(Chosen(), Degrees(3, 3));
  hand.RightClick(U());
  hand.Choose(hand.Menu()[3]->GetTitle().ConvertToChar()); // edit, 4, 5, 6
  EXPECT_EQ(Chosen(), Degrees(5, 5));
  Choose(V(), "2");
  EXPECT_EQ(Chosen(), Degrees(3, 1)) << "three arcs are never less than cubic";
  hand.Click(V(), VEXShift);
  EXPECT_EQ(Chosen(), Degrees(15, 15)) << "clicks pass over what is no order";
  Choose(V(), "Same order in U and V");
  EXPECT_FALSE(orders->GetLinkOrderStatus());
}

TEST_F(DegreeModification, AnOrderThatIsNotOfferedIsShownAndStaysUnlessItIsTyped) {
  VEXNurbsSurface* sheet = Sheet(VEXKnotVector(2, 0, 3), VEXKnotVector(3)); // three arcs are offered orders from 4 on
  Show(sheet, true, false, true);
  const std::vector<std::string> before = Texts();
  // The number in the tag is that of the control points, here degree 2 + 3 arcs = 5. With a single
  // arc it equals the order.
  EXPECT_THAT(before, testing::Contains("U: 5 (arcs: 3)"));
  Choose(V(), "Edit orders...");
  hand.Type("_DegreeV", "6");
  EXPECT_EQ(Chosen(), Degrees(2, 5));
  // U has a degree below its range of choice. Typing in V must not lift it to 3 in passing.
  EXPECT_EQ(sheet->GetKnotVectorU()->GetDegree(), 2);
  hand.Type("_DegreeU", "5");
  EXPECT_EQ(Chosen(), Degrees(4, 5));
}

TEST_F(DegreeModification, OrdersAreTypedInAPanel) {
  VEXNurbsSurface* sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3));
  Show(sheet, true, false, true);
  Choose(V(), "Edit orders...");
  hand.Type("_DegreeU", "6");
  EXPECT_EQ(sheet->GetKnotVectorU()->GetDegree(), 5);
  hand.Push("LinkIcon");
  // The panel was opened from the tag of V, so U follows V, and its own field no longer takes
  // input.
  EXPECT_EQ(Chosen(), Degrees(3, 3)) << "V leads";
  EXPECT_THROW(hand.Type("_DegreeU", "7"), std::runtime_error);
  hand.Type("_DegreeV", "8");
  EXPECT_EQ(Chosen(), Degrees(7, 7));
  EXPECT_THAT(Texts(), testing::UnorderedElementsAre("U: 8", "V: 8"));
  hand.Cancel();
  EXPECT_THROW(hand.Type("_DegreeV", "7"), std::runtime_error) << "it is closed";
  EXPECT_TRUE(orders->GetLinkOrderStatus());
}

TEST_F(DegreeModification, ADirectionWithoutChoiceHasNoTag) {
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetMaxOrderValue(3, 1);
  // Two arcs in U need at least degree 3, which is order 4. With 3 as the highest order nothing is
  // left to choose there, while the linear V still has a choice.
  Show(Sheet(VEXKnotVector(3, 0, 2), VEXKnotVector(1)), false, false, true);
  EXPECT_THAT(Texts(), ElementsAre("V: 2"));
  orders->SetGeometry(Curve(VEXKnotVector(2)));
  EXPECT_THAT(Texts(), ElementsAre("Control points: 3"));
  orders->SetGeometry(hand.Factory()->CreateLine(VEXMathO, VEXMathI));
  EXPECT_TRUE(Texts().empty());
}

TEST_F(DegreeModification, OrdersOfWhatIsStillToComeStandWhereTheyAreToldTo) {
  VEXMathPoint atU(20, 20, 0), atV(80, 20, 0);
  VEXMathDirection up(0, 1, 0);
  orders.reset(new VEXKyDegreeModification(hand.Factory(), &ear, 3, 5, atU, atV, up, up, 1, 0, 0, 0, 0));
  // The tag of V stands here at first, so 5 becomes 6. Once the positions are exchanged, the same
  // spot belongs to U, and 3 becomes 4.
  hand.Click(Tag(80, 20));
  EXPECT_EQ(Chosen(), Degrees(3, 6));
  orders->ChangeUVTextPosition(atV, atU, up, up);
  hand.Click(Tag(80, 20));
  EXPECT_EQ(Chosen(), Degrees(4, 6));
  // The minimum counts as a degree: U is at 4 already, so a step down goes round to 15. V keeps
  // its 6.
  orders->SetMinimumOrders(4, -1);
  hand.Click(Tag(80, 20), VEXShift);
  EXPECT_EQ(Chosen(), Degrees(15, 6));
  orders->SetVisibility(0, 1);
  EXPECT_TRUE(Texts().empty());
}

TEST_F(DegreeModification, TheHighestOrderMayBeChosenTogetherWithOtherSettings) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  Show(Curve(VEXKnotVector(2)), false, false, false);
  // Both settings are changed without the flag for telling at once, and FlushEvt closes the group
  // before the new curve is shown.
  settings->InitEvt();
  settings->SetMaxOrderValue(6, 0);
  settings->SetSingleSegmentMode(0, 0);
  settings->FlushEvt();
  orders->SetGeometry(Curve(VEXKnotVector(3)));
  EXPECT_EQ(MenuAt(Tag(50, 0)).size(), 5u) << "2 to 6";
}

TEST_F(DegreeModification, TheSettingForOrdersShowsThem) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetOrderShowMode(0, 1);
  orders.reset(new VEXKyDegreeModification(hand.Factory(), Curve(VEXKnotVector(2)), &ear, 1, 0, 0, 1, 0, 0));
  EXPECT_TRUE(Texts().empty());
  settings->SetOrderShowMode(1, 1);
  EXPECT_THAT(Texts(), ElementsAre("Control points: 3"));
  orders->Disable(nullptr, nullptr);
  // Once disabled, the component stays silent even for new geometry.
  orders->SetGeometry(Curve(VEXKnotVector(3)));
  EXPECT_TRUE(Texts().empty());
}
