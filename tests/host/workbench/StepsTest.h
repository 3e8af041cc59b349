/*
 * Gives tests a part document with its factories and undo engine, and helpers that build, change
 * and measure the part. Step puts a change into a transaction of its own, which UserUndo and
 * UserRedo of the engine can then take back and repeat. Sheet makes a datum; Element and Border
 * turn a cell of it into a feature that constraints and extracts can refer to. Cells are found by
 * position, so the point given must suit the geometry as it is at that moment.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>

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

/// Features of a part that change in steps, which go back and forth.
class StepsTest : public testing::Test {
protected:
  ~StepsTest() override {
    // This body runs before the members are destroyed, so the engine forgets while the document
    // still exists.
    const VEXEventScope act;
    engine->Forget(nullptr); // there is no editor
  }
  // Stays ahead of the factories: members are initialised in the order of declaration, and each
  // factory asks the document for its part container.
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
  /// 30 × 30 over the ground, flat or with a height for each control point.
  VEXISpecObject_var Sheet(const VEXMathPoint& corner, const std::function<double(double x, double y)>& height = {}) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // The height is asked for at the pole's place in the part, not relative to the corner, and
        // is added to the corner's z. With the corner {32, 0, -5}, x runs from 32 to 62.
        const VEXMathPoint pole = corner + VEXMathVector(10.0 * i, 10.0 * j, 0);
        poles.SetPoint(i, j, pole + VEXMathVector(0, 0, height ? height(pole.x, pole.y) : 0));
      }
    VEXGeoFactory* factory = document->GetGeoFactory();
    VEXNurbsSurface* surface = factory->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr);
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXTopData data;
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, limits));
    skin->Run();
    // The surface is needed until the skin has run; the datum is made from the skin's result.
    factory->Remove(surface);
    return datums->CreateDatum("Sheet", skin->GetResult());
  }
  /// The cell whose middle lies nearest to a point.
  VEXISpecObject_var Element(const VEXISpecObject_var& feature, int dimension, const VEXMathPoint& near) {
    // Dimension 0 picks a vertex, 1 an edge and 2 a face. The body must have such a cell, because
    // the result of the search is dereferenced; among equally near ones the first listed wins.
    VEXListPtrVEXCell cells;
    VEXIGeometricalElement_var(feature)->GetBody()->GetAllCells(cells, dimension);
    const auto distance = [&](VEXCell* cell) {
      VEXMathPoint middle;
      cell->GetCentre(middle);
      return middle.DistanceTo(near);
    };
    return features->CreateBRepFeature(
        *std::min_element(cells.begin(), cells.end(),
                          [&](VEXCell* a, VEXCell* b) { return distance(a) < distance(b); }),
        feature);
  }
  VEXISpecObject_var Border(const VEXISpecObject_var& sheet, const VEXMathPoint& near) {
    return Element(sheet, 1, near);
  }
  void Update() {
    const std::unique_ptr<VEXUpdateUI, void (*)(VEXUpdateUI*)> update(VEXUpdateUI::CreateUpdateUI(),
                                                                      [](VEXUpdateUI* it) { it->Release(); });
    update->AddElement(document->GetPart());
    update->Run();
  }
  // Takes the middle of the bounding box, not a centre of gravity: a line from {0, 0, 0} to {10,
  // 0, 0} gives {5, 0, 0}.
  static VEXMathPoint CentreOf(const VEXISpecObject_var& feature) {
    VEXMathBox box;
    VEXIGeometricalElement_var(feature)->GetBody()->GetBoundingBox(box);
    return box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5;
  }
};
