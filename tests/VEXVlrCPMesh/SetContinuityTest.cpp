/*
 * Checks what continuity and order values do to a feature's shape, to its tags and to the global
 * mode. The fixture opens the desk with continuity tags; a test builds its features, hands them
 * over with Edit, and then sets values by a call or by a click on a tag. Results are read from the
 * feature's constraints and geometry and from the values the set of points reports.
 */
#include "ControlPointDesk.h"
#include "VEXDlgCheckButton.h"
#include "VEXDocument.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIPHKFactory.h"

namespace {

struct HeldBorders : testing::Test, ControlPointDesk {
  HeldBorders() {
    Settings().SetContinuityShowMode(1, 1);
    withTags = 1;
    Open();
  }
  VEXPartContainer* Container() const { return hand.Document()->GetPartContainer(); }
  VEXISpecObject_var Point(const VEXMathPoint& place) {
    return VEXIKyDatumFactory_var(Container())->CreatePoint(place);
  }
  // A point made on the curve, not just at the same place; the tests rely on this to bind the end
  // of a joined curve to it.
  VEXISpecObject_var StartOf(const VEXISpecObject_var& curve) {
    return VEXIPHKFactory_var(Container())->CreatePointOnCurve(curve, {}, {}, 0, 0);
  }
  VEXISpecObject_var Join(std::initializer_list<VEXISpecObject_var> through) {
    VEXListValVEXISpecObject_var all;
    for (const VEXISpecObject_var& point : through)
      all.Append(point);
    return VEXIKyFeaturesFactory_var(Container())->Create3DCurve(all);
  }
  static VEXCrvEvalResult AtStart(const VEXISpecObject_var& feature) {
    const VEXVar<VEXCurve> curve(feature);
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXCrvEvalResult result;
    curve->Eval(limits.GetLow(), EvalUpToSecondDerivative, result);
    return result;
  }
  // Curvature as |first x second| / |first|^3. It doesn't depend on how fast or which way a curve
  // is run through, so two curves can be compared; the first derivative must not be zero.
  static double BendOf(const VEXCrvEvalResult& there) {
    return (there.first ^ there.second).Norm() / std::pow(there.first.Norm(), 3);
  }
  std::vector<int> Values(const VEXISpecObject_var& feature) const {
    std::vector<int> values(4, -7);
    EXPECT_EQ(points->GetContinuityValues(feature, values[0], values[1], values[2], values[3]), S_OK);
    return values;
  }
  /// Turns it to its next value.
  void ClickTagNextTo(const VEXMathPoint& end) {
    hand.Centre(end);
    const VEXDrawnItem* nearest = nullptr;
    // Centre has put the end at pixel (400, 300), the middle of the view, so the distance from
    // there tells which writing belongs to it.
    const auto distance = [&](const VEXDrawnItem& item) {
      return std::hypot(item.pixels[0].x - 400, item.pixels[0].y - 300);
    };
    const auto& drawn = hand.View()->GetCore()->GetDrawnItems();
    for (const VEXDrawnItem& item : drawn)
      if (item.kind == VEXDrawnItem::Writing && (!nearest || distance(item) < distance(*nearest)))
        nearest = &item;
    // Leaves this function alone, not the test that called it.
    ASSERT_TRUE(nearest);
    const VEXMathPoint& corner = nearest->pixels[2]; // a point may lie under the middle
    hand.Click({corner.x - 2, corner.y - 2});
  }
  bool IsGlobal() { return hand.Widget<VEXDlgCheckButton>("GlobalButton")->GetState() == VEXDlgCheck; }
};

} // namespace

TEST_F(HeldBorders, AnEndOnAnotherCurveTakesItsDirectionAndBend) {
  // With side -1 the arc starts towards -X, yet the curve must still leave its start towards +X,
  // as the angle below demands.
  for (const double side : {1., -1.}) { // the other curve runs along, or against
    const VEXISpecObject_var arc = hand.AddCurve({{0, 0, 0}, {15 * side, 0, 0}, {30 * side, -20, 0}});
    const VEXISpecObject_var curve = Join({StartOf(arc), Point({10, 5, 0}), Point({20, 5, 0}), Point({30, 0, 0})});
    const VEXIKy3DCurve_var directions = curve;
    Edit({curve});
    EXPECT_EQ(Values(curve), (std::vector{1, 0, 0, 0}));
    const VEXCrvEvalResult there = AtStart(arc);
    const struct {
      int value, tangent, curvature;
    } steps[] = {{3, 1, 1}, {2, 1, 0}, {3, 1, 1}, {0, 1, 1}, {1, 0, 0}, {2, 1, 0}, {1, 0, 0}};
    for (const auto& [value, tangent, curvature] : steps) {
      points->SetContinuityValues(curve, value, 0, 0, 0);
      EXPECT_EQ(directions->GetTangent(1)->GetState(), tangent) << value;
      EXPECT_EQ(directions->GetCurvature(1)->GetState(), curvature) << value;
      const VEXCrvEvalResult start = AtStart(curve);
      if (tangent) {
        EXPECT_LT(start.first.GetAngleTo({1, 0, 0}), 1e-6) << value;
      }
      if (curvature) {
        EXPECT_NEAR(BendOf(start), BendOf(there), 1e-6) << value;
      }
    }
    points->SetContinuityValues(curve, 2, 0, 0, 0);
    // The set lets the curve go and takes it again; the 2 has to come back without being set anew.
    Edit({});
    Edit({curve});
    EXPECT_EQ(Values(curve), (std::vector{2, 0, 0, 0})) << "what it has already";
  }
}

TEST_F(HeldBorders, FewPointsLeaveAnEndOnAnotherCurveLittleFreedom) {
  const VEXISpecObject_var arc = hand.AddCurve({{0, 0, 0}, {-15, 0, 0}, {-30, -20, 0}});
  const VEXISpecObject_var held = StartOf(arc), a = Point({10, 5, 0}), b = Point({20, 5, 0}), c = Point({30, 0, 0});
  // Each point more offers one value more to an end on another curve: two points leave 1, three
  // add 2, four add 3. The free end of the last curve also offers 0.
  const std::pair<VEXISpecObject_var, std::set<int>> cases[] = {{Join({held, c}), {1}},
                                                                {Join({held, b, c}), {1, 2}},
                                                                {Join({held, a, b, c}), {1, 2, 3}},
                                                                {Join({a, b, c, Point({40, 9, 0})}), {0, 1, 2, 3}}};
  for (const auto& [curve, offered] : cases) {
    Edit({curve});
    std::set<int> chosen;
    curve->Update();
    // At most four values take turns, so five clicks meet all of them wherever they begin.
    for (int click = 0; click < 5; ++click) {
      ClickTagNextTo(AtStart(curve).point);
      chosen.insert(Values(curve)[0]);
    }
    EXPECT_EQ(chosen, offered);
  }
}

TEST_F(HeldBorders, TheFatherHearsOnlyOfWhatAHandChooses) {
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 5, 0}, {30, 0, 0}});
  Edit({curve});
  int heard = 0;
  // Compared by address, so other notifications of the command don't count.
  command.Then(
      [&](VEXCommand*, VEXNotification* event) { heard += event == points->GetContinuityModifyNotification(); });
  // The 5 is no continuity value: the call succeeds all the same and the second end stays 0.
  EXPECT_EQ(points->SetContinuityValues(curve, 2, 5, 0, 0), S_OK);
  EXPECT_EQ(Values(curve), (std::vector{2, 0, 0, 0}));
  EXPECT_EQ(heard, 0);
  ClickTagNextTo({0, 0, 0});
  EXPECT_EQ(heard, 1);
  // Here -1 doesn't mean unchanged: the second end goes from 0 to 2.
  EXPECT_EQ(points->SetContinuityLevels(0, 1, -1, -1, -1), S_OK);
  EXPECT_EQ(Values(curve), (std::vector{1, 2, 0, 0}));
  EXPECT_EQ(points->SetContinuityLevels(0, 0, 0, 0, 2), E_FAIL);
}

TEST_F(HeldBorders, HoldingAnyCommonBorderEndsGlobal) {
  Set("ManipulationFilter", 1); // lines
  const VEXISpecObject_var sheets[] = {hand.AddSurface(Net(3, 3)), hand.AddSurface(Net(3, 3, {20, 0, 0})),
                                       hand.AddSurface(Net(3, 3, {40, 0, 0}))};
  Edit({sheets[0], sheets[1], sheets[2]});
  hand.Push("FilterMeshButton");
  const struct {
    int values[4];
    // The middle sheet's first two borders are shared with its neighbours, its third is free;
    // holding the free one doesn't disturb global.
    bool staysGlobal;
  } cases[] = {{{1, 0, 0, 0}, false}, {{0, 1, 0, 0}, false}, {{0, 0, 2, 0}, true}};
  for (const auto& [values, staysGlobal] : cases) {
    // A push while global is on would switch it off. Switching it on also frees the shared
    // borders, so each case starts from zeros.
    if (!IsGlobal())
      hand.Push("GlobalButton");
    EXPECT_EQ(Values(sheets[1]), (std::vector{0, 0, 0, 0}));
    points->SetContinuityValues(sheets[1], values[0], values[1], values[2], values[3]);
    EXPECT_EQ(IsGlobal(), staysGlobal);
  }
}

TEST_F(HeldBorders, AnotherOrderGivesPointsThatNoOldMoveComesBackTo) {
  Set("DiffusionLaw", VEXKyCPLinearLaw);
  Settings().SetCptSelectionMode(1);
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}, {40, 0, 0}});
  const VEXISpecObject_var other = hand.AddSurface(Net(3, 3));
  hand.Centre({20, 0, 0});
  Edit({curve});
  Drag({20, 0, 0}, {0, 9, 0});
  // Empties the record of what was heard, so that the order notification below can't be an earlier
  // one.
  command.Heard();
  int u = 0, v = 0;
  EXPECT_EQ(points->SetOrderValues(curve, 7, 1), S_OK);
  EXPECT_EQ(points->GetOrderValues(curve, u, v), S_OK);
  EXPECT_EQ(u, 7);
  EXPECT_THAT(command.Heard(), testing::Contains(testing::EndsWith(" VEXKyDegreeModifNotification")));
  const VEXMathGridOfPoints raised = Shown(curve);
  ASSERT_EQ(raised.GetNbRows(), 7);
  // The last drag was made with five points. Bending it again would bring those back, so seven
  // must remain after the law and after smoothing.
  hand.Push("ConcavLawButton");
  hand.Push("SmoothButton");
  EXPECT_EQ(Shown(curve).GetNbRows(), 7);
  EXPECT_EQ(Written(curve).GetNbRows(), 7);
  // This sheet isn't edited: setting its order reports success but leaves its three rows, and
  // reading its order fails.
  EXPECT_EQ(points->SetOrderValues(other, 6, 6), S_OK);
  EXPECT_EQ(Written(other).GetNbRows(), 3);
  EXPECT_EQ(points->GetOrderValues(other, u, v), E_FAIL);
}

TEST_F(HeldBorders, AnOrderTagLeavesTheMiddleOfACurveToTheHand) {
  Settings().SetOrderShowMode(1, 1);
  for (const double scale : {0.05, 0.2})
    for (const double pixels : {0., 2., -2.}) {
      const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}, {40, 0, 0}});
      hand.Scale(scale);
      hand.Centre({20, 0, 0});
      Edit({curve});
      Drag({20 + pixels * scale, 0, 0}, {0, 3, 0});
      // Had the order tag taken the click, the curve would no longer have five points.
      EXPECT_EQ(Written(curve).GetNbRows(), 5) << "the click chose another order";
      EXPECT_NEAR(Written(curve)(2, 0).y, 3, 0.002);
    }
}
