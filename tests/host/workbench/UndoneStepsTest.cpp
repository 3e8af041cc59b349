#include <gtest/gtest.h>

#include "LifeCycleObject.h"
#include "VEXDiaNoEngine.h"
#include "VEXDocument.h"
#include "VEXEventScope.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIPHKFactory.h"
#include "VEXTopCreation.h"
#include "VEXUpdateUI.h"

namespace {

class UndoneSteps : public testing::Test {
protected:
  ~UndoneSteps() override {
    const VEXEventScope act;
    engine->Forget(nullptr); // there is no editor
  }
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXIKyDatumFactory_var datums{document->GetPartContainer()};
  VEXIKyFeaturesFactory_var features{document->GetPartContainer()};
  VEXIKyCstFactory_var constraints{document->GetPartContainer()};
  VEXIPHKFactory_var shapes{document->GetPartContainer()};
  VEXDiaNoEngine* engine = VEXDiaNoEngine::GetNoEngine();

  template <class Act> void Step(Act act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  }
  /// Flat, 30 × 30.
  VEXISpecObject_var Sheet(const VEXMathPoint& corner) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, corner + VEXMathVector(10.0 * i, 10.0 * j, 0));
    VEXGeoFactory* factory = document->GetGeoFactory();
    VEXNurbsSurface* surface = factory->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr);
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXTopData data;
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, limits));
    skin->Run();
    factory->Remove(surface);
    return datums->CreateDatum("Sheet", skin->GetResult());
  }
  /// The border whose middle lies nearest to a point.
  VEXISpecObject_var Border(const VEXISpecObject_var& sheet, const VEXMathPoint& near) {
    VEXListPtrVEXCell edges;
    VEXIGeometricalElement_var(sheet)->GetBody()->GetAllCells(edges, 1);
    const auto distance = [&](VEXCell* edge) {
      VEXMathPoint middle;
      edge->GetCentre(middle);
      return middle.DistanceTo(near);
    };
    return features->CreateBRepFeature(
        *std::min_element(edges.begin(), edges.end(),
                          [&](VEXCell* a, VEXCell* b) { return distance(a) < distance(b); }),
        sheet);
  }
  void Update() {
    const std::unique_ptr<VEXUpdateUI, void (*)(VEXUpdateUI*)> update(VEXUpdateUI::CreateUpdateUI(),
                                                                      [](VEXUpdateUI* it) { it->Release(); });
    update->AddElement(document->GetPart());
    update->Run();
  }
  static VEXMathPoint At(const VEXISpecObject_var& point) { return VEXVar<VEXPoint>(point)->GetMathPoint(); }
  static VEXMathPoint CentreOf(const VEXISpecObject_var& feature) {
    VEXMathBox box;
    VEXIGeometricalElement_var(feature)->GetBody()->GetBoundingBox(box);
    return box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5;
  }
};

} // namespace

TEST_F(UndoneSteps, WhatStandsOnASheetGoesBackWithIt) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), neighbour = Sheet({32, 0, -5});
  const auto curve = VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Border(sheet, {30, 15, 0}), 3));
  VEXISpecObject_var(curve)->Update();
  const VEXISpecObject_var point =
      shapes->CreatePointOnCurve(VEXISpecObject_var(curve), {}, features->CreateReal(0.5), 0, 0);
  const VEXMathPoint before = At(point);
  Step([&] {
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
    const VEXISpecObject_var sheet = Sheet({0, 0, 0}), neighbour = Sheet({30, 0, 0}), higher = Sheet({0, 0, 5});
    const VEXISpecObject_var match =
        constraints->CreateMatch(Border(neighbour, {30, 15, 0}), Border(sheet, {30, 15, 0}), 1);
    match->Update();
    const auto height = [&] {
      const VEXNurbsSurface_var surface(neighbour);
      return surface->EvalPoint(surface->CreateParam(0, 0.5)).z;
    };
    Step([&] {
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
  const auto border = VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Border(Sheet({20, 0, 0}), {20, 15, 0}), 3));
  const VEXIKyPoint_var onCurve = features->CreatePointOnCurve(VEXISpecObject_var(border), 0);
  onCurve->SetCoordinates({20, 10, 0});
  for (const VEXIKyPoint_var& point : {VEXIKyPoint_var(datums->CreatePoint({20, 10, 0})), onSheet, onCurve}) {
    const VEXISpecObject_var feature(point);
    Step([&] { point->SetCoordinates({20, 25, 0}); });
    for (int i = 0; i < 2; ++i) {
      engine->UserUndo();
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
  const VEXISpecObject_var point(onSheet), other = datums->CreatePoint({20, 50, 0});
  VEXListValVEXISpecObject_var points;
  points.Append(point);
  points.Append(other);
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  LifeCycleObject_var(point)->remove();
  const VEXNurbsSurface_var surface(sheet);
  for (int i = 1; i <= 4; ++i)
    for (int j = 1; j <= 4; ++j)
      surface->SetOneControlPoint(i, j, VEXMathPoint(10.0 * (i - 1), 10.0 * (j - 1), 8));
  VEXIGeometricalElement_var(sheet)->GeometryChanged();
  EXPECT_LE(CentreOf(curve).DistanceTo({20, 30, 4}), 1e-3);
}
