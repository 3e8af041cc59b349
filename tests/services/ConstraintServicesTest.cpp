/*
 * Tests match constraints between the borders of sheets and the ends of curves: applying them,
 * undoing that, their activity and error messages, and the geometry that their services report.
 * The fixture supplies two sheets 2 apart in x and in z, with a match that pulls the source onto
 * the target. Tests that need answers which real constraints seldom give use TestedMatch, whose
 * fields they set before calling a service. The rest work through the document, so the order of
 * edits, updates and transactions matters.
 */
#include <gtest/gtest.h>

#include <memory>

#include "Cells.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXEventSubscriber.h"
#include "VEXFeatureFace.h"
#include "VEXIAlias.h"
#include "VEXIDescendants.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCst.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIKyLocalMechProperties.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIUpdateError.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXMMUpdateSettings.h"
#include "VEXNurbs.h"
#include "VEXPartContainer.h"
#include "VEXScopeExit.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

/// A match constraint that answers what a test has set. Its builds fail in a way of their own.
class TestedMatch : public VEXFeatureFace<TestedMatch, VEXIKyCstMatch> {
public:
  // Names both the feature that this class extends and the start-up declared below; the two have
  // to stay the same for the answers to be found on the feature.
  static constexpr const char* Extends = "TestedMatchFeature";
  static VEXStartUp& StartUp() {
    // The exception is a standard one, not a VEXError, so it isn't handled like an ordinary failed
    // build and can reach the caller of an apply function.
    return VEXStartUp::Declare(Extends, "Tests.feat", "KyCstSuperType").Build([](VEXSpecObject&) {
      throw std::runtime_error("no host error");
    });
  }
  // What the getters below hand out. A test may change these between calls to a service without
  // building a new feature.
  VEXISpecObject_var source, target, alternative;
  int firstMask = 0, secondMask = 0, gapMode = 0, partly = 0;
  double until[2] = {};
  unsigned char basic = 0;

  // The bloc isn't faked: the feature is asked for it through VEXIKyCst, so a bloc attached by a
  // test is the one that services see.
  void GetBloc(VEXBaseUnknown_var& out) override { out = VEXIKyCst_var(&Feature())->GetBloc(); }
  // The first element is the target and the second the source. Swapping them would turn every
  // service that reads this match around.
  void GetFirstElement(VEXBaseUnknown_var& out) override { out = VEXBaseUnknown_var(target); }
  void GetSecondElement(VEXBaseUnknown_var& out) override { out = VEXBaseUnknown_var(source); }
  HRESULT GetSourceSide(int& side) override { return side = 2, S_OK; }
  // Left empty, as are some of the others: the argument stays as the caller has set it.
  void GetSourceSupport(VEXBaseUnknown_var&) override {}
  void GetAlternativeTarget(VEXBaseUnknown_var& out, int) override { out = VEXBaseUnknown_var(alternative); }
  void GetTargetSupport(VEXBaseUnknown_var&, int) override {}
  void GetPlaneTarget(unsigned char&) override {}
  void GetFirstExtraElement(VEXBaseUnknown_var&) override {}
  void GetSecondExtraElement(VEXBaseUnknown_var&) override {}
  void GetSecondContinuity(int& mask) override { mask = secondMask; }
  void GetFirstContinuity(int& mask) override { mask = firstMask; }
  void GetPartly(int& is) override { is = partly; }
  void GetPartlyParameters(double& first, double& second) override { first = until[0], second = until[1]; }
  void GetBasicSurface(unsigned char& is) override { is = basic; }
  void AfterApply(int) override {}
  void GetTargetElementFlag(int& own) override { own = 1; }
  void GetGapMode(int& mode) override { mode = gapMode; }
  void GetFeatures(VEXListValVEXISpecObject_var&) override {}
};
// A static object, so the binding is made during static initialisation. Tested depends on it when
// it asks the new feature for VEXIKyCstMatch.
const VEXFillDictionary bound = VEXBind<TestedMatch, VEXIKyCstMatch>();

class ConstraintServicesTest : public testing::Test {
protected:
  // Members are initialised in the order of declaration. The driver has to come first, since the
  // factories take the container of its document, and the sheets and the match at the end need all
  // three.
  VEXDriver driver;
  VEXIKyFeaturesFactory_var features{driver.Document()->GetPartContainer()};
  VEXIKyCstFactory_var constraints{driver.Document()->GetPartContainer()};

  /// Over [x, x + 30] x [0, 30].
  VEXISpecObject_var Sheet(double x, double z) {
    // A flat sheet with 4 by 4 poles 10 apart, so positions grow evenly with the parameters: 0.4
    // across 30 lies at 12.
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, {x + 10 * i, 10.0 * j, z});
    return driver.AddSurface(poles);
  }
  // Finds a border by its middle, with a tolerance of 1. The result is null when no edge lies
  // there, so a sheet that has been moved or bent needs the new position.
  VEXEdge* EdgeAt(const VEXISpecObject_var& sheet, const VEXMathPoint& middle) {
    VEXListPtrVEXCell edges;
    FindBodyInSpec(sheet)->GetAllCells(edges, 1);
    for (VEXCell* edge : edges) {
      VEXMathPoint centre;
      edge->GetCentre(centre);
      if (centre.DistanceTo(middle) < 1)
        return dynamic_cast<VEXEdge*>(edge);
    }
    return nullptr;
  }
  // Both borders are named by a point near their middle. Source comes before target, and
  // continuity is a mask of bits: 3 stands for levels 0 and 1, 7 for levels 0 to 2.
  VEXIKyCstMatch_var Match(const VEXISpecObject_var& source, const VEXMathPoint& at, const VEXISpecObject_var& target,
                           const VEXMathPoint& on, int continuity) {
    return VEXIKyCstMatch_var(constraints->CreateMatch(features->CreateBRepFeature(EdgeAt(source, at), source),
                                                       features->CreateBRepFeature(EdgeAt(target, on), target),
                                                       continuity));
  }
  VEXISpecObject_var Element(VEXCell* cell, const VEXISpecObject_var& feature) {
    return features->CreateBRepFeature(cell, feature);
  }
  // Creates a feature from the start-up and gives its implementation through answers. That pointer
  // holds no reference, so the returned match has to be kept for as long as it is used.
  VEXIKyCstMatch_var Tested(TestedMatch*& answers) {
    const VEXIKyCstMatch_var made(driver.Document()->GetPartContainer()->Create(TestedMatch::StartUp(), ""));
    answers = static_cast<TestedMatch*>(static_cast<VEXIKyCstMatch*>(made));
    return made;
  }
  VEXISpecObject_var target = Sheet(0, 0), source = Sheet(32, 2);
  VEXIKyCstMatch_var match = Match(source, {32, 15, 2}, target, {30, 15, 0}, 3);
  // Distance between the two borders at the same height. For the sheets as first placed, these
  // points are (32, 12, 2) and (30, 12, 0), 2.83 apart; a match that holds brings them together.
  double Gap() const {
    const VEXVar<VEXNurbsSurface> from(source), to(target);
    return from->EvalPoint(from->CreateParam(0, 0.4)).DistanceTo(to->EvalPoint(to->CreateParam(1, 0.4)));
  }
};

} // namespace

TEST_F(ConstraintServicesTest, ApplyingOneMovesItsBorderAndLeavesActivityAlone) {
  VEXListValVEXBaseUnknown_var all;
  GetAllMatchConstraints(all);
  EXPECT_EQ(all.Size(), 1);
  const VEXIMechanicalProperties_var activity(match);
  for (const bool network : {false, true}) {
    // Moves a pole of the source, so that there is something for the next apply to put right;
    // otherwise the second pass would find the border matched already.
    VEXVar<VEXNurbsSurface>(source)->SetOneControlPoint(1, 2, {40, 10, 9});
    activity->Inactivate();
    EXPECT_EQ(GetCstInactivityStatus(match), 1);
    network ? ApplyNetwork(match) : ApplyConstraint(match);
    // Applying has to work on an inactive match and leave it inactive, whatever it switches in
    // between.
    EXPECT_EQ(activity->IsInactive(), 1);
    activity->Activate();
    EXPECT_LT(Gap(), 0.001);
  }
  // A second kind of inactivity, kept apart from the mechanical one. The status has to report
  // either of them.
  const VEXIKyLocalMechProperties_var local(match);
  local->SetInactive(1);
  EXPECT_EQ(GetCstInactivityStatus(match), 1);
  // An empty match has to be accepted without effect, and the local flag of the other one must not
  // be touched.
  ApplyConstraint(VEXIKyCstMatch_var());
  EXPECT_EQ(local->IsInactive(), 1); // was so before
}

TEST_F(ConstraintServicesTest, UndoTakesBackAnAppliedMatchThatIsSwitchedOffAndNothingBefore) {
  // Runs an edit in an event and a transaction of its own. Without this the sheet and the match
  // could end up in one undo step, and the check on the earlier sheet would fail.
  const auto step = [](const std::function<void()>& act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  };
  VEXIMechanicalProperties_var(match)->Inactivate();
  for (auto* apply : {&ApplyConstraint, &ApplyNetwork}) {
    VEXISpecObject_var earlier;
    step([&] { earlier = Sheet(100, 0); });
    const double before = Gap();
    step([&] { apply(match); });
    EXPECT_LT(Gap(), 0.001);
    driver.Undo();
    EXPECT_NEAR(Gap(), before, 1e-6);
    // The sheet belongs to the transaction before, so one undo must leave it in its container.
    EXPECT_TRUE(earlier->GetContainer());
    driver.Redo();
    EXPECT_LT(Gap(), 0.001);
    // Takes the match back once more, so the second function also starts from an open gap.
    driver.Undo();
  }
}

TEST_F(ConstraintServicesTest, WithoutAutomaticUpdatesOnlyTheGivenOneIsApplied) {
  VEXMMUpdateSettings* settings = VEXMMUpdateSettings::GetUpdateSettings();
  // The setting is shared by the whole process. It is put back even if an assertion or an
  // exception ends the test early.
  const VEXScopeExit restore([&] { settings->SetAutomaticUpdate(1); });
  const VEXISpecObject_var other = Sheet(332, 2);
  const VEXIKyCstMatch_var second = Match(other, {332, 15, 2}, Sheet(300, 0), {330, 15, 0}, 1);
  // The height of a corner of the other sheet: 2 while its match hasn't been applied, 0 once it
  // lies on its target.
  const auto height = [&] { return VEXVar<VEXNurbsSurface>(other)->EvalPoint(VEXSurParam()).z; };
  // Off comes first, because an automatic update brings the other sheet to 0 and it doesn't go
  // back to 2 by itself.
  for (const int isAutomatic : {0, 1}) {
    settings->SetAutomaticUpdate(isAutomatic);
    ApplyConstraint(match);
    EXPECT_LT(Gap(), 0.001);
    EXPECT_NEAR(height(), isAutomatic ? 0 : 2, 1e-6);
    // Applying the first match must not leave the second one switched off.
    EXPECT_EQ(GetCstInactivityStatus(second), 0);
  }
}

TEST_F(ConstraintServicesTest, ActivityComesBackWhenApplyingBreaksOff) {
  TestedMatch* answers;
  const VEXIKyCstMatch_var breaking = Tested(answers);
  // The constraint is put into a bloc like a real one, so that both apply functions reach its
  // build.
  constraints->AttachToBloc(VEXISpecObject_var(breaking), constraints->CreateBloc(0, {}, {}, {}));
  const VEXIMechanicalProperties_var root(GetFreeFormConstraintRootNode()), own(breaking), other(match);
  // Root and constraint start inactive, so a function that switches them on to apply has to switch
  // them off again although the build throws.
  root->Inactivate();
  own->Inactivate();
  for (auto* apply : {&ApplyConstraint, &ApplyNetwork}) {
    EXPECT_THROW(apply(breaking), std::runtime_error);
    EXPECT_TRUE(root->IsInactive() && own->IsInactive());
    // The other match was active in both senses and has to be so again, which fails if the
    // clean-up is skipped by the exception.
    EXPECT_FALSE(other->IsInactive() || VEXIKyLocalMechProperties_var(match)->IsInactive());
  }
  // A node between a constraint and the inactive root changes nothing.
  VEXIDescendants_var(CreateAndInsertCstRootNode(VEXIKyCstRootNode_var(root)))->Append(VEXISpecObject_var(match));
  // The match itself is active; the inactivity comes from the root two levels up. The search has
  // to pass the node inserted between them, and the status changes as soon as the root does.
  EXPECT_EQ(GetCstInactivityStatus(match), 1);
  root->Activate();
  EXPECT_EQ(GetCstInactivityStatus(match), 0);
}

TEST_F(ConstraintServicesTest, WhatFailsAfterAMatchIsToldToo) {
  // Throws when it is told that the match has been updated. The failure thus comes from a listener
  // and not from the computation of the match.
  struct Deaf : VEXClass<Deaf, VEXEventSubscriber> {
    explicit Deaf(const VEXISpecObject_var& heard) {
      AddCallback(heard, VEXISpecObject::UPDATE_STAMP_MODIFIED(), &Deaf::Hear);
    }
    void Hear(const char*, void*, VEXNotification*, void*, int) { throw VEXError("No."); }
  };
  // Has to live until after the apply, since the callback belongs to this object.
  const auto deaf = VEXVar<Deaf>::Take(new Deaf(VEXISpecObject_var(match)));
  ApplyNetwork(match);
  EXPECT_EQ(driver.Messages().size(), 1u);
}

TEST_F(ConstraintServicesTest, AMatchTellsWhenItFailsForAnotherReason) {
  VEXBody* point = CreateVertexFromPoint(driver.Factory()->CreatePoint({1, 2, 3}));
  // A body with a single vertex has no border to match, so the target side fails first.
  VEXXHContext::Run([&] { VEXIGeometricalElement_var(target)->SetBody(point); });
  ApplyNetwork(match);
  // Empties the list of messages, so the count below covers just the second failure.
  driver.Messages();
  VEXXHContext::Run([&] {
    // Now the source has no border either. The match was in error before, but as the reason is a
    // new one it has to be told again.
    VEXIGeometricalElement_var(source)->SetBody(CreateVertexFromPoint(driver.Factory()->CreatePoint({4, 5, 6})));
  });
  ApplyNetwork(match);
  EXPECT_EQ(driver.Messages().size(), 1u);
}

TEST_F(ConstraintServicesTest, AMatchThatFailsTellsWhyOnce) {
  for (auto* apply : {&ApplyConstraint, &ApplyNetwork}) {
    VEXBody* point = CreateVertexFromPoint(driver.Factory()->CreatePoint({1, 2, 3}));
    VEXXHContext::Run([&] { VEXIGeometricalElement_var(target)->SetBody(point); });
    // Drops whatever the change of the body itself has reported.
    driver.Messages();
    apply(match);
    const std::vector<VEXDlgNotifyRecord> messages = driver.Messages();
    ASSERT_EQ(messages.size(), 1u);
    const std::string text = messages[0].message.ConvertToChar();
    // The message has to name both sheets by alias, so that a user can find the match concerned.
    for (const VEXISpecObject_var& sheet : {source, target})
      EXPECT_NE(text.find(VEXIAlias_var(sheet)->GetAlias().ConvertToChar()), std::string::npos) << text;
    // The same failure a second time is kept quiet; Messages has been emptied by the call above,
    // so anything in it would be a repeat.
    apply(match);
    EXPECT_TRUE(driver.Messages().empty());
    // Clears the remembered error. Otherwise the second apply function would count as a repeat and
    // tell nothing.
    VEXIUpdateError_var(match)->Reset();
  }
}

TEST_F(ConstraintServicesTest, DataNameBothSidesOfTheBorder) {
  VEXEdge *sourceEdge = nullptr, *targetEdge = nullptr;
  VEXFace *sourceFace = nullptr, *targetFace = nullptr;
  VEXPCurve* sourceCurve = nullptr;
  VEXCurve* targetCurve = nullptr;
  GetSurfaceMatchConstraintData(match, sourceEdge, sourceFace, sourceCurve, targetEdge, targetFace, targetCurve, 1);
  EXPECT_EQ(targetEdge, EdgeAt(target, {30, 15, 0}));
  ASSERT_TRUE(sourceFace && targetFace && sourceCurve && targetCurve);
  // The source curve is one on a surface, and that has to be the surface of the source face, or
  // its parameters would mean nothing there.
  EXPECT_EQ(sourceCurve->GetSurface(), sourceFace->GetSurface());
  VEXPCurve* source1 = nullptr;
  VEXCurve* target1 = nullptr;
  unsigned char made = 0, madeToo = 0;
  VEXCrvLimits onSource, onTarget;
  GetSurfaceMatchCurvesAndLimits(match, source1, made, onSource, target1, madeToo, onTarget, 1);
  EXPECT_EQ(source1, sourceCurve);
  // Both flags at 0 mean that the curves are those of the model and no temporary ones, so there is
  // nothing for the caller to remove.
  EXPECT_EQ(made + madeToo, 0);
  EXPECT_NEAR(target1->EvalPoint(onTarget.GetLow()).DistanceTo(target1->EvalPoint(onTarget.GetHigh())), 30, 1e-6);

  int mask = 0, level = 0, side = 0;
  GetConstraintContinuity(match, mask, level, side);
  // Mask and level in one number: mask 3 has its bits 0 and 1 set, so the level is 1 and the sum
  // 31.
  EXPECT_EQ(mask * 10 + level, 31);
  EXPECT_EQ(GetMatchConstraintType(match), 2);
  EXPECT_EQ(GetCstSourceDimension(match), 2);
  EXPECT_EQ(IsBasicSurfaceNeeded(match), 0);
  EXPECT_EQ(IsInversionPossible(match), 1);
  // The level is the position of the highest bit: 12 is 1100 in binary, so 3, and 6 is 110, so 2.
  // An empty mask has no level and gives -1.
  for (const auto& [bits, highest] : {std::pair(12, 3), {6, 2}, {3, 1}, {1, 0}, {0, -1}})
    EXPECT_EQ(GetMaxContinuity(bits), highest);
}

TEST_F(ConstraintServicesTest, OfALongBorderThePartBesideASheetIsShown) {
  VEXMathGridOfPoints poles(4, 4);
  // This sheet touches just the upper half of the border at x = 30, from y = 15 to y = 30. The
  // limits on the longer side have to be cut down to that part.
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      poles.SetPoint(i, j, {30 + 10.0 * i, 15 + 5.0 * j, 0});
  const VEXISpecObject_var narrow = driver.AddSurface(poles),
                           line = driver.AddCurve({{30, 0, 0}, {30, 10, 0}, {30, 20, 0}, {30, 30, 0}});
  // Tried against the border of a sheet and against a free curve along the same line, since the
  // two sides needn't be curves on a surface.
  for (const VEXISpecObject_var& longer : {target, line}) {
    const VEXIKyCstMatch_var beside = Match(narrow, {30, 22.5, 0}, longer, {30, 15, 0}, 1);
    VEXPCurve* own = nullptr;
    VEXCurve* its = nullptr;
    unsigned char isOwnMade = 0, isItsMade = 0;
    VEXCrvLimits onOwn, onIts;
    GetSurfaceMatchCurvesAndLimits(beside, own, isOwnMade, onOwn, its, isItsMade, onIts, 1);
    // The flags tell whether a curve was made for this call. Those are handed to VEXTemporary to
    // be removed; curves of the model are passed as null and left alone.
    const VEXTemporary<VEXCurve> made[] = {VEXTemporary<VEXCurve>(isOwnMade ? own : nullptr),
                                           VEXTemporary<VEXCurve>(isItsMade ? its : nullptr)};
    EXPECT_LE(its->EvalPoint(onIts.GetLow()).DistanceTo({30, 15, 0}), 1e-3);
    EXPECT_LE(its->EvalPoint(onIts.GetHigh()).DistanceTo({30, 30, 0}), 1e-3);
  }
}

TEST_F(ConstraintServicesTest, ADividedTargetFaceIsNoTargetFace) {
  VEXBody* halves = driver.Factory()->CreateBody();
  VEXDomain* shell = halves->CreateDomain(2);
  VEXListPtrVEXGeometry whole, parts;
  whole.Append(All<VEXFace>(FindBodyInSpec(target))[0]);
  for (const double x : {0.0, 15.0}) {
    parts.Append(All<VEXFace>(FindBodyInSpec(Sheet(x, 0)))[0]);
    // The lists count from 1, so this is the face just appended.
    shell->AddCell(static_cast<VEXCell*>(parts[parts.Size()]));
  }
  halves->AddDomain(shell);
  VEXHDKJournalList journal;
  // Records that the one face of the target has become two. The journal goes along with the new
  // body below, as the match follows its elements by it.
  journal.Report(VEXHDKJournal::Division, whole, parts);
  VEXIGeometricalElement_var(target)->SetBody(halves, &journal);
  EXPECT_EQ(VEXIUpdateError_var(match)->GetError(), 1); // it can't follow
  // The target face has to be missing whether the match is active or not, while the source face is
  // still found. Picking one of the two halves would be a guess.
  for (const bool isActive : {true, false}) {
    VEXEdge *sourceEdge = nullptr, *targetEdge = nullptr;
    VEXFace *sourceFace = nullptr, *targetFace = nullptr;
    VEXPCurve* sourceCurve = nullptr;
    VEXCurve* targetCurve = nullptr;
    GetSurfaceMatchConstraintData(match, sourceEdge, sourceFace, sourceCurve, targetEdge, targetFace, targetCurve, 1);
    EXPECT_TRUE(sourceFace);
    EXPECT_FALSE(targetFace) << isActive;
    VEXIMechanicalProperties_var(match)->Inactivate();
  }
}

TEST_F(ConstraintServicesTest, EndsOfCurvesAreMatched) {
  const VEXMathPoint from[] = {{0, 0, 50}, {30, 0, 50}}, to[] = {{30, 0, 60}, {60, 0, 60}};
  const VEXISpecObject_var curve = driver.AddCurve({from[0], {10, 0, 50}, {20, 5, 50}, from[1]}),
                           other = driver.AddCurve({to[0], {40, 0, 60}, {50, 5, 60}, to[1]});
  const auto ends = All<VEXVertex>(FindBodyInSpec(curve)), otherEnds = All<VEXVertex>(FindBodyInSpec(other));
  // Runs through all four pairs of ends, since the parameter sought is the low one at one end and
  // the high one at the other.
  for (VEXVertex* end : ends)
    for (VEXVertex* otherEnd : otherEnds) {
      const VEXMathPoint at = end->GetMathPoint(), on = otherEnd->GetMathPoint();
      const VEXIKyCstMatch_var joined(constraints->CreateMatch(Element(end, curve), Element(otherEnd, other), 3));
      // The data have to be the same after the match is switched off, as they are read without
      // applying it.
      for (const bool isActive : {true, false}) {
        VEXEdge *sourceEdge = nullptr, *targetEdge = nullptr;
        VEXCurve *sourceCurve = nullptr, *targetCurve = nullptr;
        VEXMathPoint sourcePoint, targetPoint;
        VEXCrvLimits onSource, onTarget;
        VEXCrvParam source1, target1;
        GetCurveMatchConstraintData(joined, sourceEdge, sourceCurve, sourcePoint, onSource, source1, targetEdge,
                                    targetCurve, targetPoint, onTarget, target1);
        ASSERT_TRUE(sourceCurve && targetCurve) << isActive;
        // Two checks in one: the distances can't be negative, so the sum is near zero only if both
        // the curve at its parameter and the reported point lie at the vertex.
        EXPECT_NEAR(sourceCurve->EvalPoint(source1).DistanceTo(at) + sourcePoint.DistanceTo(at), 0, 1e-6);
        EXPECT_NEAR(targetCurve->EvalPoint(target1).DistanceTo(on) + targetPoint.DistanceTo(on), 0, 1e-6);
        VEXIMechanicalProperties_var(joined)->Inactivate();
      }
      EXPECT_EQ(GetMatchConstraintType(joined), 1);
      EXPECT_EQ(IsElementValidForConstraint(end), 1);

      // Another vertex at the same place lies at the same end.
      const VEXTemporary<VEXBody> alone(CreateVertexFromPoint(driver.Factory()->CreatePoint(at)));
      const VEXVertex* twin = All<VEXVertex>(alone)[0];
      // The twin belongs to a body that is nothing but a point, so it is no end of a curve and
      // can't carry a constraint.
      EXPECT_EQ(IsElementValidForConstraint(twin), 0);
      for (const VEXVertex* vertex : {static_cast<const VEXVertex*>(end), twin}) {
        VEXMathVector direction(1, 0, 0);
        OrientDirection(All<VEXEdge>(FindBodyInSpec(curve))[0], {}, vertex, nullptr, {}, direction);
        // The direction is turned to run from the end into the curve: at x = 30 it becomes -1, at
        // x = 0 it stays 1. The twin gives the same answer, so the place decides and not the
        // identity of the vertex.
        EXPECT_EQ(direction.x, at.x > 0 ? -1 : 1);
      }
    }
}

TEST_F(ConstraintServicesTest, EndsOfAPartOfACurveAreThoseOfItsEdge) {
  const VEXMathPoint poles[] = {{0, 0, 50}, {10, 0, 50}, {20, 0, 50}, {30, 0, 50}};
  VEXCurve* curve = driver.Factory()->CreateNurbsCurve(VEXKnotVector(3), 0, VEXMathSetOfPoints(4, poles), nullptr);
  VEXISpecObject_var parts[2]; // of one curve
  for (int i = 0; i < 2; ++i) {
    // One curve carries two edges, the first over 0 to 0.5 and the second over 0.5 to 1.
    VEXCrvLimits limits(curve->CreateParam(0.5 * i), curve->CreateParam(0.5 * (i + 1)));
    short along = 1;
    VEXTopWire wire(driver.Factory(), nullptr, 1, &curve, &limits, &along);
    wire.Run();
    parts[i] = driver.Add(wire.GetResult());
  }
  TestedMatch* answers;
  const VEXIKyCstMatch_var held = Tested(answers);
  for (const unsigned char basic : {0, 1})
    for (VEXVertex* end : All<VEXVertex>(FindBodyInSpec(parts[0])))
      for (VEXVertex* otherEnd : All<VEXVertex>(FindBodyInSpec(parts[1]))) {
        answers->basic = basic;
        answers->source = Element(end, parts[0]);
        answers->target = Element(otherEnd, parts[1]);
        VEXEdge *sourceEdge = nullptr, *targetEdge = nullptr;
        VEXCurve *sourceCurve = nullptr, *targetCurve = nullptr;
        VEXMathPoint sourcePoint, targetPoint;
        VEXCrvLimits onSource, onTarget, whole;
        VEXCrvParam at, on;
        GetCurveMatchConstraintData(held, sourceEdge, sourceCurve, sourcePoint, onSource, at, targetEdge, targetCurve,
                                    targetPoint, onTarget, on);
        ASSERT_TRUE(sourceCurve && targetCurve);
        // With poles evenly spaced from 0 to 30 the parameter is x / 30, so the vertex at x = 15
        // has 0.5 on either part. A service that took the ends of the whole curve would give 1 or
        // 0 there.
        EXPECT_NEAR(at.GetParam(), end->GetMathPoint().x / 30, 1e-6);
        EXPECT_NEAR(on.GetParam(), otherEnd->GetMathPoint().x / 30, 1e-6);
        EXPECT_NEAR(onSource.GetHigh().GetParam(), 0.5, 1e-6);
        EXPECT_NEAR(onTarget.GetLow().GetParam(), 0.5, 1e-6);
        // The limits found are those of the edges; the curve itself has to keep its full range of
        // 1, for narrowing it would change the other part.
        curve->GetLimits(whole);
        EXPECT_EQ(whole.GetHigh().GetParam() - whole.GetLow().GetParam(), 1); // it is the other one's too
      }
}

TEST_F(ConstraintServicesTest, PartlyConstraintsEndOnBothTargets) {
  TestedMatch* answers;
  const VEXIKyCstMatch_var partly = Tested(answers);
  answers->source = Element(EdgeAt(source, {32, 15, 2}), source);
  answers->target = Element(EdgeAt(target, {30, 15, 0}), target);
  // The second target is the border at y = 30, which meets the first one at the corner (30, 30,
  // 0).
  answers->alternative = Element(EdgeAt(target, {15, 30, 0}), target);
  answers->until[0] = 0.25, answers->until[1] = 0.5;
  // Start points by partly and then by target. Without partly a border is used whole; with it, it
  // starts at the given fraction: 0.25 * 30 = 7.5 along the first and 0.5 * 30 = 15 along the
  // second.
  const VEXMathPoint starts[2][2] = {{{30, 0, 0}, {0, 30, 0}}, {{30, 7.5, 0}, {15, 30, 0}}}, corner(30, 30, 0);
  const VEXISpecObject_var point = driver.Add(CreateVertexFromPoint(driver.Factory()->CreatePoint({40, 12, 3})));
  for (const unsigned char basic : {0, 1})
    for (const int isPartly : {0, 1}) {
      answers->basic = basic, answers->partly = isPartly;
      // Kept outside the loop over the targets: the source curve found for target 1 is passed in
      // again for target 2 and has to come back unchanged.
      VEXPCurve* from = nullptr;
      unsigned char madeFrom = 0;
      for (const int number : {1, 2}) {
        VEXPCurve* const before = from;
        VEXCurve* onto = nullptr;
        unsigned char madeOnto = 0;
        VEXCrvLimits onSource, onTarget;
        GetSurfaceMatchCurvesAndLimits(partly, from, madeFrom, onSource, onto, madeOnto, onTarget, number);
        ASSERT_TRUE(from && onto);
        // With the basic surface both curves are made for the call, otherwise neither, so the sum
        // is 2 or 0.
        EXPECT_EQ(madeFrom + madeOnto, 2 * basic);
        EXPECT_TRUE(number == 1 || from == before);
        EXPECT_NEAR(onto->EvalPoint(onTarget.GetLow()).DistanceTo(starts[isPartly][number - 1]), 0, 1e-6);
        EXPECT_NEAR(onto->EvalPoint(onTarget.GetHigh()).DistanceTo(corner), 0, 1e-6);
        double foot = 0;
        GetCstPartlyParamFromPoint(partly, point, foot, number);
        // The point (40, 12, 3) falls on the first border at 12 / 30 = 0.4. On the second its x of
        // 40 lies beyond the end at 30, so the parameter stops at 1.
        EXPECT_NEAR(foot, number == 1 ? 0.4 : 1, 1e-6);
      }
    }
  // The first mask counts when it isn't 0, otherwise the second: 3 and 1 give 3, while 0 and 2
  // give 2. The side is 2 if both are set, 1 for the first alone and 0 for the second alone. Of
  // these rows just gap mode 3 with mask 2 is an offset; the same mode with mask 3 isn't.
  for (const auto& [first, second, gap, mask, side, isOffset] :
       {std::tuple(3, 1, 2, 3, 2, 0), {0, 2, 3, 2, 0, 1}, {0, 3, 3, 3, 0, 0}, {4, 0, 2, 4, 1, 0}, {0, 2, 1, 2, 0, 0}}) {
    answers->firstMask = first, answers->secondMask = second, answers->gapMode = gap;
    int foundMask = 0, level = 0, foundSide = 0;
    GetConstraintContinuity(partly, foundMask, level, foundSide);
    EXPECT_EQ(foundMask * 10 + foundSide, mask * 10 + side);
    EXPECT_EQ(IsOffsetGapMode(partly), isOffset);
  }
}

TEST_F(ConstraintServicesTest, TheOtherSideTellsItsContinuity) {
  const VEXISpecObject_var far = Sheet(64, 0);
  Match(source, {62, 15, 2}, far, {64, 15, 0}, 7);
  // Values that no level can have, so an argument that wasn't written can be told from a result.
  int sourceLevel = -9, targetLevel = -9;
  GetOppositeSideConinuity(match, sourceLevel, targetLevel);
  // The far border of the source carries a match with mask 7, whose highest bit gives 2. Nothing
  // is attached to the far border of the target yet, so that value stays as it was.
  EXPECT_EQ(sourceLevel, 2);
  EXPECT_EQ(targetLevel, -9);
  const VEXISpecObject_var near = Sheet(-32, 0);
  Match(near, {-2, 15, 0}, target, {0, 15, 0}, 3);
  GetOppositeSideConinuity(match, sourceLevel, targetLevel);
  // In the new match the sheet is the target again, this time by its border at x = 0. Mask 3 gives
  // level 1, so constraints have to be searched on the target side too.
  EXPECT_EQ(targetLevel, 1);
}

TEST_F(ConstraintServicesTest, TensionHandlesPointIntoTheSource) {
  VEXMathPoint middle, start, end;
  VEXMathDirection normal, direction, n1, d1, n2, d2;
  GetGlobalTensionPosition(match, middle, normal, direction);
  GetLocalTensionPosition(match, start, n1, d1, end, n2, d2);
  EXPECT_NEAR(start.DistanceTo(end), 30, 0.1);
  for (const VEXMathDirection& inwards : {direction, d1, d2})
    EXPECT_GT(inwards.x, 0.9);
  const VEXISpecObject_var far = Sheet(64, 0);
  VEXIKyCstMatch_var other = Match(source, {62, 15, 2}, far, {64, 15, 0}, 1);
  GetGlobalTensionPosition(other, middle, normal, direction);
  EXPECT_LT(direction.x, -0.9); // from the upper border
  VEXMathPoint anchor;
  GetVisuAnchorPoint(match, anchor);
  EXPECT_NEAR(anchor.y, 15, 0.1);
}

TEST_F(ConstraintServicesTest, HandlesAndArrowsStandOnEachBorder) {
  // Half of the sheet is bent upwards along y; the line that cuts it runs downwards.
  VEXMathGridOfPoints poles(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      poles.SetPoint(i, j, {200 + 10.0 * i, 10.0 * j, j == 3 ? 15.0 : 0});
  VEXNurbsSurface* surface =
      driver.Factory()->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr);
  VEXFace* face = nullptr;
  VEXBody* body = CreateFaceFromSurface(driver.Factory(), surface, face);
  const VEXTemporary<VEXPLine> cut(
      driver.Factory()->CreatePLine(surface, surface->CreateParam(0.5, 1), surface->CreateParam(0.5, 0)));
  // Gives the body an inner edge at x = 215 with a face on both sides, next to border edges that
  // have just one.
  ASSERT_TRUE(SplitCell(face, cut));
  const VEXISpecObject_var bent = driver.Add(body);
  const VEXMathPoint centre(215, 15, 0);
  TestedMatch* answers;
  VEXIKyCstMatch_var held = Tested(answers);
  for (VEXEdge* edge : All<VEXEdge>(FindBodyInSpec(bent))) {
    answers->source = Element(edge, bent);
    VEXMathPoint ends[2], middle;
    VEXMathDirection normals[2], directions[2], normal, direction;
    GetLocalTensionPosition(held, ends[0], normals[0], directions[0], ends[1], normals[1], directions[1]);
    GetGlobalTensionPosition(held, middle, normal, direction);
    // The two handles come in a fixed order, the one with the smaller x + y first, even where an
    // edge or the line under it runs the other way.
    EXPECT_LT(ends[0].x + ends[0].y, ends[1].x + ends[1].y);
    const VEXMathPoint corners[] = {edge->GetStartVertex()->GetMathPoint(), edge->GetEndVertex()->GetMathPoint()};
    for (const VEXMathPoint& at : ends)
      EXPECT_LT(std::min(at.DistanceTo(corners[0]), at.DistanceTo(corners[1])), 1e-6);
    for (int i = 0; i < 2; ++i)
      EXPECT_NEAR(normals[i].z, ends[i].y < 1 ? 1 : 1 / std::hypot(1, 1.5), 1e-6);
    // The cut is left out below: with a face on either side neither direction counts as inwards.
    if (std::abs(middle.x - centre.x) < 1 && std::abs(middle.y - 15) < 5)
      continue; // inside there is no other side
    for (const VEXMathDirection& one : {directions[0], directions[1], direction})
      EXPECT_GT(VEXMathVector(one) * (centre - middle), 0);
    VEXMathDirection *first = nullptr, *second = nullptr;
    VEXListPtrVEXCell faces;
    edge->GetUsers(FindBodyInSpec(bent), faces);
    // Just the second face is given, so there is no first arrow. The second points out of that
    // face, opposite to the handles above.
    GetArrowsDirections(edge, nullptr, faces[1], nullptr, middle, first, second, normal);
    EXPECT_FALSE(first);
    ASSERT_TRUE(second);
    EXPECT_LT(VEXMathVector(*second) * (centre - middle), 0);
    // The arrow was allocated for the caller, who has to delete it.
    delete second;
  }
}

TEST_F(ConstraintServicesTest, CurvesConnectSmoothlyOrNot) {
  const auto curve = [&](const std::vector<VEXMathPoint>& poles) {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(driver.AddCurve(poles), geometry);
    return dynamic_cast<VEXCurve*>(geometry);
  };
  VEXCurve* first = curve({{0, 0, 50}, {10, 0, 50}});
  EXPECT_EQ(IsConnectionG1(first, curve({{10, 0, 50}, {20, 0, 50}, {30, 9, 50}})), 1);
  // Touches the first curve but leaves it at an angle; the next one runs straight on but starts 1
  // further along. Both conditions are needed for a smooth connection.
  EXPECT_EQ(IsConnectionG1(first, curve({{10, 0, 50}, {20, 5, 50}})), 0);
  EXPECT_EQ(IsConnectionG1(first, curve({{11, 0, 50}, {20, 0, 50}})), 0);
  // The cast chooses the overload for curves, as a bare null would fit the one for edges too.
  EXPECT_EQ(IsConnectionG1(first, static_cast<VEXCurve*>(nullptr)), 0);
  const VEXISpecObject_var next = Sheet(30, 0);
  VEXEdge* border = EdgeAt(target, {15, 0, 0});
  EXPECT_EQ(IsConnectionG1(border, EdgeAt(next, {45, 0, 0})), 1);
  EXPECT_EQ(IsConnectionG1(border, EdgeAt(next, {30, 15, 0})), 0);
  // The comparison must not use up or replace the edges it is given.
  EXPECT_EQ(EdgeAt(target, {15, 0, 0}), border); // still there
  VEXListPtrVEXBody bodies;
  VEXBody* joined = nullptr;
  EXPECT_EQ(AssembleBodies(bodies, joined, nullptr), E_FAIL);
  VEXCrvLimits limits;
  first->GetLimits(limits);
  VEXCrvParam low = limits.GetLow(), high = limits.GetHigh(), at;
  double length = 0;
  // The parameters are given from high to low, and the length still has to come out positive.
  EXPECT_EQ(ComputeLength(first, high, low, length), S_OK);
  EXPECT_NEAR(length, 10, 1e-6);
  // Goes 4 along the curve from the low end, and as the curve starts at x = 0 and is straight, the
  // point found has x = 4.
  EXPECT_EQ(CorrectionInParam(first, 4, low, at), S_OK);
  EXPECT_NEAR(first->EvalPoint(at).x, 4, 1e-6);
  VEXListPtrVEXCell faces;
  FindBodyInSpec(target)->GetAllCells(faces, 2);
  ConvertEdgeRatioIntoMM(EdgeAt(target, {30, 15, 0}), dynamic_cast<VEXFace*>(faces[1]), 1, length);
  // A ratio of 1 gives three quarters of the sheet's 30, not its full length.
  EXPECT_NEAR(length, 22.5, 1e-6);
  EXPECT_EQ(IsElementValidForConstraint(faces[1]), 1);
  EXPECT_EQ(IsElementValidForConstraint(EdgeAt(target, {30, 15, 0})), 1);
}

TEST_F(ConstraintServicesTest, CurvesMeetAtTheirEndsOnly) {
  const auto curve = [&](const VEXMathPoint& from, const VEXMathPoint& to) {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(driver.AddCurve({from, to}), geometry);
    return dynamic_cast<VEXCurve*>(geometry);
  };
  VEXCurve *one = curve({0, 0, 50}, {10, 0, 50}), *other = curve({10, 0, 50}, {10, 9, 50}),
           *apart = curve({5, 0, 50}, {5, 9, 50});
  VEXCrvLimits first, second;
  one->GetLimits(first);
  other->GetLimits(second);
  VEXCrvParam onFirst, onSecond;
  EXPECT_EQ(GetTargetCrvParamAtCommonPoint(one, other, first, second, onFirst, onSecond), S_OK);
  // The common point is the end of one curve and the start of the other, and each parameter has to
  // be exactly the limit there, not just close to it.
  EXPECT_TRUE(onFirst == first.GetHigh() && onSecond == second.GetLow());
  apart->GetLimits(second);
  // This curve starts at (5, 0, 50), in the middle of the first. They touch, but not end to end,
  // so there is no common point in this sense.
  EXPECT_EQ(GetTargetCrvParamAtCommonPoint(one, apart, first, second, onFirst, onSecond), E_FAIL);
  VEXListPtrVEXCell faces;
  FindBodyInSpec(target)->GetAllCells(faces, 2);
  VEXPCurve* line = nullptr;
  VEXCrvLimits limits;
  GetNormalProjectionCurveAndLimits(driver.Factory(), curve({6, 3, 5}, {6, 27, 5}), dynamic_cast<VEXFace*>(faces[1]),
                                    line, limits);
  ASSERT_TRUE(line);
  EXPECT_NEAR(line->EvalPoint(limits.GetLow()).DistanceTo({6, 3, 0}), 0, 1e-3);
  // Cleared so that the curve of the first projection can't be taken for a result of the second.
  line = nullptr;
  // This line crosses the sheet at a slant, from x = 6 to x = 20, and for such a projection no
  // curve is given.
  GetNormalProjectionCurveAndLimits(driver.Factory(), curve({6, 3, 5}, {20, 27, 5}), dynamic_cast<VEXFace*>(faces[1]),
                                    line, limits);
  EXPECT_FALSE(line);
}
