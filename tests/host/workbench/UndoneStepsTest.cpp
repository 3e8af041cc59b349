/*
 * Checks that undo and redo bring back geometry, also that of features which stand on the changed
 * one. The tests build a starting state, change it within Step, and compare positions after
 * UserUndo and UserRedo with noted or computed ones. Apart from the test of moved points, they
 * measure straight after undo, without an update, so the restored shape itself is checked. Several
 * go back and forth twice, so that a redo has to leave a state that can be undone again.
 */
#include "StepsTest.h"

#include "VEXDistanceMin.h"
#include "VEXIUpdateError.h"
#include "VEXXHContext.h"

namespace {

class UndoneSteps : public StepsTest {
protected:
  static VEXMathPoint At(const VEXISpecObject_var& point) { return VEXVar<VEXPoint>(point)->GetMathPoint(); }
};

} // namespace

TEST_F(UndoneSteps, WhatStandsOnASheetGoesBackWithIt) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), neighbour = Sheet({32, 0, -5});
  const auto curve = VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Border(sheet, {30, 15, 0}), 3));
  VEXISpecObject_var(curve)->Update();
  // The point is in the middle of the extract, which in turn stands on the sheet's border, so it
  // is two features away from what the match changes. It starts at {30, 15, 0}.
  const VEXISpecObject_var point =
      shapes->CreatePointOnCurve(VEXISpecObject_var(curve), {}, features->CreateReal(0.5), 0, 0);
  const VEXMathPoint before = At(point);
  Step([&] {
    // The border named first is the one that moves: the sheet's edge goes from x = 30, z = 0 to x
    // = 32, z = -5, and the point has to go along.
    constraints->CreateMatch(Border(sheet, {30, 15, 0}), Border(neighbour, {32, 15, -5}), 1)->Update();
    Update();
  });
  EXPECT_LE(At(point).DistanceTo({32, 15, -5}), 1e-3);
  engine->UserUndo();
  EXPECT_LE(At(point).DistanceTo(before), 1e-3);
  EXPECT_LE(CentreOf(VEXISpecObject_var(curve)).DistanceTo(before), 1e-3);
  engine->UserRedo();
  EXPECT_LE(At(point).DistanceTo({32, 15, -5}), 1e-3);
}

TEST_F(UndoneSteps, AMatchedSheetFollowsAsLongAsItDid) {
  for (const bool deletesMatch : {false, true}) {
    // The neighbour starts where the sheet ends, at x = 30 and z = 0, so the match leaves its
    // height at 0 at first. The third sheet only lends its geometry, 5 higher.
    const VEXISpecObject_var sheet = Sheet({0, 0, 0}), neighbour = Sheet({30, 0, 0}), higher = Sheet({0, 0, 5});
    const VEXISpecObject_var match =
        constraints->CreateMatch(Border(neighbour, {30, 15, 0}), Border(sheet, {30, 15, 0}), 1);
    match->Update();
    // Evaluates the neighbour at the start of u and halfway along v, in the middle of the matched
    // edge. The surface is fetched anew for each call.
    const auto height = [&] {
      const VEXNurbsSurface_var surface(neighbour);
      return surface->EvalPoint(surface->CreateParam(0, 0.5)).z;
    };
    Step([&] {
      // The sheet rises before the match or the sheet itself is removed in the same step. The
      // neighbour thus has to follow to 5 and keep that height, while undo must bring back the
      // removed feature as well as height 0.
      datums->UpdateDatum(sheet, higher, 0, 0);
      LifeCycleObject_var(deletesMatch ? match : sheet)->remove();
    });
    EXPECT_NEAR(height(), 5, 1e-3);
    for (int i = 0; i < 2; ++i) {
      engine->UserUndo();
      EXPECT_NEAR(height(), 0, 1e-3) << deletesMatch;
      engine->UserRedo();
      EXPECT_NEAR(height(), 5, 1e-3) << deletesMatch;
    }
  }
}

TEST_F(UndoneSteps, APointThatWasMovedStaysWhereUndoPutsIt) {
  const VEXIKyPoint_var onSheet = features->CreatePointOnSurface();
  onSheet->SetSupport(Sheet({0, 0, 0}));
  onSheet->SetCoordinates({20, 10, 0});
  // The curve is the edge x = 20 of a sheet with its corner at {20, 0, 0}. It covers y from 0 to
  // 30, so both {20, 10, 0} and {20, 25, 0} lie on it.
  const auto border = VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Border(Sheet({20, 0, 0}), {20, 15, 0}), 3));
  const VEXIKyPoint_var onCurve = features->CreatePointOnCurve(VEXISpecObject_var(border), 0);
  onCurve->SetCoordinates({20, 10, 0});
  for (const VEXIKyPoint_var& point : {VEXIKyPoint_var(datums->CreatePoint({20, 10, 0})), onSheet, onCurve}) {
    const VEXISpecObject_var feature(point);
    Step([&] { point->SetCoordinates({20, 25, 0}); });
    for (int i = 0; i < 2; ++i) {
      engine->UserUndo();
      // The update comes before the check, because a point that computes its place again must not
      // leave the one that undo or redo gave it.
      Update();
      EXPECT_LE(At(feature).DistanceTo({20, 10, 0}), 1e-3) << feature->IsA();
      engine->UserRedo();
      Update();
      EXPECT_LE(At(feature).DistanceTo({20, 25, 0}), 1e-3) << feature->IsA();
    }
  }
}

TEST_F(UndoneSteps, ACurveGoesOnFollowingASheetThroughADeletedPoint) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0});
  const VEXIKyPoint_var onSheet = features->CreatePointOnSurface();
  onSheet->SetSupport(sheet);
  onSheet->SetCoordinates({20, 10, 0});
  // The curve through both points runs from {20, 10, 0} to {20, 50, 0}; only its first end depends
  // on the sheet.
  const VEXISpecObject_var point(onSheet), other = datums->CreatePoint({20, 50, 0});
  VEXListValVEXISpecObject_var points;
  points.Append(point);
  points.Append(other);
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  LifeCycleObject_var(point)->remove();
  const VEXNurbsSurface_var surface(sheet);
  // Control points are counted from 1 here. The x and y of the poles stay as Sheet made them, so
  // the sheet remains flat and merely rises to z = 8.
  for (int i = 1; i <= 4; ++i)
    for (int j = 1; j <= 4; ++j)
      surface->SetOneControlPoint(i, j, VEXMathPoint(10.0 * (i - 1), 10.0 * (j - 1), 8));
  // Changing the poles alone tells the features nothing; this call passes the change on, and no
  // update follows.
  VEXIGeometricalElement_var(sheet)->GeometryChanged();
  // The deleted point would now be at {20, 10, 8} and the other is still at {20, 50, 0}, which
  // puts the middle at {20, 30, 4}.
  EXPECT_LE(CentreOf(curve).DistanceTo({20, 30, 4}), 1e-3);
}

TEST_F(UndoneSteps, CurvesThroughPointsOnEachOtherMeetThemAndGoBack) {
  const auto join = [&](std::initializer_list<VEXISpecObject_var> points) {
    VEXListValVEXISpecObject_var all;
    for (const VEXISpecObject_var& point : points)
      all.Append(point);
    return features->Create3DCurve(all);
  };
  const auto at = [&](double x, double y) { return datums->CreatePoint({x, y, 0}); };
  // The auxiliary curve has end points of its own, so moving `end` later leaves it alone. It gives
  // both points a first support, at 0.15 and 0.85 of its length, before the curves through them
  // exist.
  const VEXISpecObject_var end = at(0, 0), below = join({at(0, 0), at(80, 0)});
  VEXISpecObject_var points[2];
  for (const int i : {0, 1})
    points[i] = shapes->CreatePointOnCurve(below, {}, features->CreateReal(0.15 + 0.7 * i), 0, 0);
  const VEXISpecObject_var curves[] = {join({end, points[0], at(40, -20), at(80, 0)}),
                                       join({at(0, 30), at(30, 30), points[1], at(90, 0)})};
  // Closes the circle: the first curve leads through the first point, which lies on the second
  // curve, which leads through the second point, which lies on the first curve.
  for (const int i : {0, 1})
    VEXIKyPoint_var(points[i])->SetSupport(curves[1 - i]);
  Update();
  // Measures four pairs, since each point has to lie on the curve that leads through it and on the
  // one that supports it.
  const auto expectMet = [&] {
    for (const VEXISpecObject_var& point : points)
      for (const VEXISpecObject_var& curve : curves)
        EXPECT_LE(VEXDistanceMinPtCrv(nullptr, nullptr, At(point), VEXVar<VEXCurve>(curve)).GetDistance(), 1e-3);
  };
  expectMet();
  const VEXMathPoint before[] = {At(points[0]), At(points[1])};
  Step([&] {
    VEXIKyPoint_var(end)->SetCoordinates({0, -40, 20});
    Update();
  });
  expectMet();
  engine->UserUndo();
  expectMet();
  // The curves could also meet in other places, so the positions themselves are compared too.
  for (const int i : {0, 1})
    EXPECT_LE(At(points[i]).DistanceTo(before[i]), 1e-3) << i;
}

TEST_F(UndoneSteps, WhatIsBuiltAnewIsNoLongerMatched) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), neighbour = Sheet({32, 0, 3});
  const VEXISpecObject_var extract(
      VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Element(sheet, 2, {15, 15, 0}), 1)));
  extract->Update();
  VEXListValVEXISpecObject_var points;
  for (const VEXMathPoint& at : {VEXMathPoint(0, -9, 0), VEXMathPoint(30, -9, 0)})
    points.Append(datums->CreatePoint(at));
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  const struct {
    VEXISpecObject_var feature;
    int dimension; // of what is matched
    VEXMathPoint at;
  } cases[] = {{extract, 1, {30, 15, 0}}, {curve, 0, {30, -9, 0}}};
  for (const auto& [feature, dimension, at] : cases)
    for (const bool isOneStep : {true, false}) {
      SCOPED_TRACE(std::string(feature->IsA()) + (isOneStep ? ", at once" : ", one after the other"));
      const VEXMathPoint before = CentreOf(feature);
      const auto match = [&] {
        // For the curve's end, two corners of the neighbour, at y = 0 and y = 30, are equally near
        // to {32, 15, 3}. Either will do, since the check only asks for a shift of at least 1.
        constraints->CreateMatch(Element(feature, dimension, at), Element(neighbour, dimension, {32, 15, 3}), 1);
      };
      Step([&] {
        match();
        if (isOneStep)
          Update();
      });
      // Match and update are now two transactions, so undo and redo pass through a state in which
      // the match exists but the shape is not yet rebuilt.
      if (!isOneStep)
        Step([&] { Update(); });
      const VEXMathPoint matched = CentreOf(feature);
      EXPECT_GE(matched.DistanceTo(before), 1);
      // Goes back until UserUndo reports that there is no step left, as a case has one step or
      // two.
      while (engine->UserUndo())
        ;
      EXPECT_LE(CentreOf(feature).DistanceTo(before), 1e-3);
      while (engine->UserRedo())
        ;
      EXPECT_LE(CentreOf(feature).DistanceTo(matched), 1e-3);
      // Leaves the feature unmatched, so that the next case measures its `before` from the same
      // start.
      while (engine->UserUndo())
        ;
    }
}

TEST_F(UndoneSteps, APointThatWentToAnotherSheetIsThereAgainAfterRedo) {
  const VEXISpecObject_var former = Sheet({0, 0, 0}), latter = Sheet({0, 0, 8});
  const VEXIKyPoint_var onSheet = features->CreatePointOnSurface();
  onSheet->SetSupport(former);
  onSheet->SetCoordinates({20, 10, 0});
  const VEXISpecObject_var point(onSheet);
  Step([&] {
    // The former sheet takes on the height of the latter, and then the point changes its support.
    // Undo has to restore both to bring the point back to z = 0.
    datums->UpdateDatum(former, latter);
    onSheet->SetSupport(latter);
    point->Update();
  });
  // Each round starts in the changed state, to which the redo at its end returns.
  for (int i = 0; i < 2; ++i) {
    EXPECT_NEAR(At(point).z, 8, 1e-3);
    engine->UserUndo();
    EXPECT_NEAR(At(point).z, 0, 1e-3);
    engine->UserRedo();
  }
}

TEST_F(UndoneSteps, WithoutItsMatchAnExtractIsAsItsSheetAgain) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), neighbour = Sheet({32, 0, 3});
  const VEXISpecObject_var extract(
      VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Element(sheet, 2, {15, 15, 0}), 1)));
  extract->Update();
  const VEXMathPoint own = CentreOf(extract);
  VEXISpecObject_var match;
  Step([&] {
    match = constraints->CreateMatch(Border(extract, {30, 15, 0}), Border(neighbour, {32, 15, 3}), 1);
    Update();
  });
  const VEXMathPoint matched = CentreOf(extract);
  // A step of its own: one undo takes back the removal but not the match, so the extract must be
  // matched again. No update follows the removal.
  Step([&] { LifeCycleObject_var(match)->remove(); });
  for (int i = 0; i < 2; ++i) {
    EXPECT_LE(CentreOf(extract).DistanceTo(own), 1e-3);
    engine->UserUndo();
    EXPECT_LE(CentreOf(extract).DistanceTo(matched), 1e-3);
    engine->UserRedo();
  }
}

TEST_F(UndoneSteps, AFailedFeatureHasAgainWhatItHadKept) {
  VEXListValVEXISpecObject_var points;
  for (const double x : {0, 10})
    points.Append(datums->CreatePoint({x, 0, 0}));
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  const VEXISpecObject_var onCurve = shapes->CreatePointOnCurve(curve, {}, features->CreateReal(0.5), 0, 0);
  const auto put = [&](const VEXMathPoint& at) {
    Step([&] {
      // The list counts from 1, so this is the second point, at first {10, 0, 0}.
      VEXIKyPoint_var(points[2])->SetCoordinates(at);
      VEXXHContext::Run([&] { Update(); });
    });
  };
  put({0, 0, 0}); // no curve leads through a single point
  EXPECT_EQ(VEXIUpdateError_var(curve)->GetError(), 1);
  put({0, 30, 0});
  for (int i = 0; i < 2; ++i) {
    EXPECT_LE(CentreOf(curve).DistanceTo({0, 15, 0}), 1e-3);
    EXPECT_LE(At(onCurve).DistanceTo({0, 15, 0}), 1e-3);
    // Leads back to the failed step. The second point is at {0, 0, 0} there, but the curve still
    // has the shape it kept, from {0, 0, 0} to {10, 0, 0}, with its middle at {5, 0, 0}.
    engine->UserUndo();
    EXPECT_LE(CentreOf(curve).DistanceTo({5, 0, 0}), 1e-3);
    EXPECT_LE(At(onCurve).DistanceTo({5, 0, 0}), 1e-3); // with all that stands on it
    engine->UserRedo();
  }
}
