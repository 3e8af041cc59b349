/*
 * Checks which features are found to carry a curve or a point: by the inputs recorded on it,
 * through other curves behind it, or by its bare geometry. Find goes through VEXFeatAndSuppPath
 * and Ask through VEXElementAndSupports, and both reduce the answer to a short string with Names.
 * The features come from SupportedCurves, and three bound types change how inputs are treated. The
 * later tests choose one support among several and look at who keeps that choice.
 */
#include <gtest/gtest.h>

#include "LifeCycleObject.h"
#include "SupportedCurves.h"
#include "VEXElementAndSupports.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXFeatAndSuppPath.h"
#include "VEXFeatureFace.h"
#include "VEXIKySupportPathAccess.h"
#include "VEXIKySupportSelection.h"
#include "VEXIPHKFactory.h"
#include "VEXIPHKProject.h"
#include "VEXIPHKTransfo.h"
#include "VEXISpecVisibleChild.h"

namespace {

struct Projection : VEXFeatureFace<Projection, VEXIPHKProject> {
  static constexpr const char* Extends = "ProjectedCurve";
};
struct Moved : VEXFeatureFace<Moved, VEXIPHKTransfo> {
  static constexpr const char* Extends = "MovedCurve";
  // Only the answer of this interface says that the curve left its inputs by 5 along z; the body
  // in the test is still a line on sheet a.
  VEXMathTransformation GetTransformation() override { return VEXMathTransformation(VEXMathVector(0, 0, 5)); }
};
struct SeenThrough : VEXFeatureFace<SeenThrough, VEXISpecVisibleChild> {
  static constexpr const char* Extends = "CurveSeenThrough";
  // The status is the same for whatever child is asked about, so this type hides its input even
  // though the curve lies on it.
  void GetStatus(const VEXISpecObject_var&, int& status) override { status = 2; }
};
const VEXFillDictionary bound[] = {VEXBind<Projection, VEXIPHKProject>(), VEXBind<Moved, VEXIPHKTransfo>(),
                                   VEXBind<SeenThrough, VEXISpecVisibleChild>()};

struct SupportsTest : testing::Test, SupportedCurves {
  // The sheets coincide, so position can't tell them apart and the recorded inputs decide between
  // a and b.
  VEXISpecObject_var a = AddSheet(0, 0, 100), b = AddSheet(0, 0, 100);

  /// "ab": both sheets in this order; "s": bare geometry.
  std::string Names(VEXSO* supports) const {
    std::string names;
    for (const VEXPathElement_var& path : supports->GetElements()) {
      const VEXISpecObject_var leaf(path->GetElement(path->GetSize()));
      // A null leaf means a support without a feature, written s; x is a feature other than the
      // two sheets.
      names += leaf ? (leaf == a ? 'a' : leaf == b ? 'b' : 'x') : 's';
    }
    return names;
  }
  VEXVar<VEXFeatAndSuppPath> Pick(VEXPathElement* path, VEXElemAndSuppAcquType type, unsigned options) const {
    return VEXVar<VEXFeatAndSuppPath>::Take(new VEXFeatAndSuppPath(*path, 0, {}, 0, 0, type, options));
  }
  std::string Find(const VEXISpecObject_var& feature, unsigned options,
                   VEXElemAndSuppAcquType type = VEXCurveOnSurfaces) const {
    VEXSO_var found;
    Pick(PathTo(feature), type, options)->GetAllSupports(*found.Out());
    return Names(found);
  }
  std::string Ask(const VEXISpecObject_var& feature, unsigned char datumMode) const {
    VEXSO_var found;
    VEXVar<VEXElementAndSupports>::Take(new VEXElementAndSupports(PathTo(feature), VEXSurfacesOfCurve, datumMode))
        ->GetAllSupports(*found.Out());
    return Names(found);
  }
};

} // namespace

TEST_F(SupportsTest, WhatACurveWasMadeFromCarriesIt) {
  // The line lies on a but only a curve is recorded, so a b in the answer must have come through
  // that curve.
  const auto byCurve = [this](const VEXISpecObject_var& curve) { return Make(LineOn(a, 0.5), {curve}); };
  const VEXISpecObject_var onB = Make(LineOn(b, 0.5), {b});
  // onB is the first curve and the loop adds four more, each made from the one before. The fifth
  // still leads back to b, while a sixth is expected to find nothing.
  VEXISpecObject_var fifth = onB;
  for (int i = 0; i < 4; ++i)
    fifth = byCurve(fifth);
  // Nine above the sheets at z = 0, so neither recorded input can carry it.
  VEXLine* line = hand.Factory()->CreateLine(VEXMathPoint(0, 0, 9), VEXMathPoint(9, 0, 9));
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(9)));
  const struct {
    const char* what;
    VEXISpecObject_var curve;
    const char* supports;
  } cases[] = {{"made on two sheets", Make(LineOn(a, 0.5), {b, a}), "ba"},
               {"behind other curves", fifth, "b"},
               {"too far behind them", byCurve(fifth), ""},
               {"projected: its direct inputs only", Make(LineOn(a, 0.5), {onB, a}, "ProjectedCurve"), "a"},
               {"moved away from its inputs", Make(LineOn(a, 0.5), {a}, "MovedCurve"), ""},
               {"its input is not offered to people", Make(LineOn(a, 0.5), {a}, "CurveSeenThrough"), ""},
               {"a single edge in space", Make(line, {a, b}), ""}};
  for (const auto& c : cases)
    EXPECT_EQ(Find(c.curve, 1), c.supports) << c.what;
}

TEST_F(SupportsTest, WhatWasRemovedCarriesNothing) {
  const VEXISpecObject_var curve = Make(LineOn(a, 0.5), {a, b}), next = Make(LineOn(a, 0.5), {curve});
  // Both curves were made before a goes, and next has only curve as its input, so the loss must
  // show directly and one step back.
  LifeCycleObject_var(a)->remove();
  for (const VEXISpecObject_var& one : {curve, next}) {
    EXPECT_EQ(Find(one, 1), "b");
    EXPECT_EQ(Ask(one, 0), "b");
  }
}

TEST_F(SupportsTest, GeometryStandsInForAMissingHistoryOnRequest) {
  // No input is recorded, so only the surface under the line can answer.
  const VEXISpecObject_var loose = hand.Add(LineOn(a, 0.5));
  EXPECT_EQ(Find(loose, 1), "");
  EXPECT_EQ(Find(loose, 1 | 4), "s");
  const VEXISpecObject_var next = Make(LineOn(a, 0.5), {loose});
  for (const VEXISpecObject_var& curve : {loose, next}) {
    EXPECT_EQ(Ask(curve, 1), "s");
    EXPECT_EQ(Ask(curve, 0), "");
  }
}

TEST_F(SupportsTest, APointLiesOnItsCurveAndAPickedBorderOnItsSheet) {
  const VEXIPHKFactory_var shapes(hand.Document()->GetPartContainer());
  const VEXISpecObject_var curve = Make(LineOn(a, 0.5), {a});
  // x is the curve itself, which is neither sheet.
  EXPECT_EQ(Find(shapes->CreatePointOnCurve(curve, {}, {}, 0, 0), 1, VEXPointOnCurves), "x");

  hand.Scale(1);
  hand.Click({0, 60, 0});
  const VEXPathElement_var border = hand.Editor()->GetCSO()->GetElement(1);
  ASSERT_TRUE(border);
  VEXSO_var found;
  Pick(border, VEXCurveOnSurfaces, 1)->GetAllSupports(*found.Out());
  EXPECT_EQ(found->GetSize(), 1);
  VEXElementAndSupports element(border, VEXSurfacesOfCurve, 0);
  EXPECT_TRUE(element.HasOneSupport());
}

TEST_F(SupportsTest, OthersReadAndChooseThroughInterfaces) {
  const auto picked = Pick(PathTo(Make(LineOn(a, 0.5), {a, b})), VEXCurveOnSurfaces, 1);
  const VEXIKySupportSelection_var all(picked);
  const VEXIKySupportPathAccess_var one(picked);
  VEXSO_var found;
  VEXPathElement_var support;
  ASSERT_TRUE(all && one);
  EXPECT_EQ(all->GetAllSupports(*found.Out()), S_OK);
  EXPECT_TRUE(picked->IsAmbiguous());
  EXPECT_EQ(one->GetSupportPath(*support.Out()), E_FAIL);
  picked->SetChosenSupport(found->GetElement(2)); // which only the set holds
  EXPECT_EQ(one->GetSupportPath(*support.Out()), S_OK);
  EXPECT_TRUE(*support == *PathTo(b));

  // Taken while b is chosen, so the later choice of a must not reach it.
  const VEXFeatAndSuppPath copy(*picked);
  picked->SetChosenSupport(PathTo(a));
  VEXFeatAndSuppPath(copy).GetAllSupports(*found.Out());
  EXPECT_EQ(Names(found), "b") << "a copy has a choice of its own";
}

TEST_F(SupportsTest, ACellLeadsToTheSupportsThatItLiesOn) {
  // The line runs at x = 50 on sheet a, far from this sheet at 500, though both are recorded as
  // inputs.
  const VEXISpecObject_var far = AddSheet(500, 500, 10);
  const VEXISpecObject_var curve = Make(LineOn(a, 0.5), {a, far});
  const auto picked = Pick(PathTo(curve), VEXCurveOnSurfaces, 1);
  VEXListPtrVEXCell cells;
  picked->GetListOfSupportedCell(cells);
  ASSERT_EQ(cells.Size(), 1);
  const auto cell = VEXCell_var::Take(cells[1]);
  VEXSO_var found;
  picked->GetCorrespondingSupports(cell, *found.Out());
  EXPECT_EQ(Names(found), "a");
}

TEST_F(SupportsTest, AnotherElementIsLookedAtAnewAndAChoiceStaysUntilThen) {
  VEXElementAndSupports element(nullptr, VEXSurfacesOfCurve, 0);
  EXPECT_FALSE(element.HasOneSupport() || element.IsAmbiguous());
  element.SetAnalysedElement(PathTo(Make(LineOn(a, 0.5), {a, b})));
  EXPECT_TRUE(element.IsAmbiguous());
  EXPECT_FALSE(element.SetChoosenSupport(nullptr));
  EXPECT_TRUE(element.SetChoosenSupport(PathTo(b)));
  VEXSO_var found;
  element.GetAllSupports(*found.Out());
  EXPECT_EQ(Names(found), "b");
  // Guide is declared with a 1 like Inputs and Note with a 0, and only a is expected to count.
  const VEXISpecObject_var other = Make(LineOn(a, 0.5), {});
  SetInput(other, "Guide", a);
  SetInput(other, "Note", b); // no input
  // The choice of b belonged to the former element and must be gone here.
  element.SetAnalysedElement(PathTo(other));
  EXPECT_TRUE(element.HasOneSupport());
  element.GetAllSupports(*found.Out());
  EXPECT_EQ(Names(found), "a");
}
