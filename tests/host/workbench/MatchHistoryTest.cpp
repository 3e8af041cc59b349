#include "StepsTest.h"

#include "VEXFeatureOf.h"
#include "VEXSpecTransaction.h"

namespace {

/// What a sheet is matched to, and since when.
class MatchHistory : public StepsTest {
protected:
  VEXISpecObject_var Match(const VEXISpecObject_var& source, const VEXISpecObject_var& target, const VEXMathPoint& at,
                           int continuity) {
    return constraints->CreateMatch(Border(source, at), Border(target, at), continuity);
  }
  using Choice = std::function<bool(int row, int column)>;
  /// Lifts control points, all without a choice, in a step of its own.
  void Lift(const VEXISpecObject_var& sheet, double height, const Choice& isLifted = {}) {
    Step([&] {
      VEXNurbsSurface* surface = VEXNurbsSurface_var(sheet);
      const Net net(surface);
      VEXSpecTransaction::GetCurrent(document->GetPartContainer())
          ->Record(*VEXFeatureOf(sheet), [surface, former = Net(surface)]() mutable {
            const Net now(surface);
            surface->Set(former.u, former.v, 0, former.poles, nullptr);
            former = now;
          });
      for (int i = 0; i < net.poles.GetNbRows(); ++i)
        for (int j = 0; j < net.poles.GetNbColumns(); ++j)
          if (!isLifted || isLifted(i + 1, j + 1))
            surface->SetOneControlPoint(i + 1, j + 1, net.poles(i, j) + VEXMathVector(0, 0, height));
      VEXIGeometricalElement_var(sheet)->GeometryChanged();
    });
  }
  struct Net {
    explicit Net(const VEXNurbsSurface* surface)
        : u(*surface->GetKnotVectorU()), v(*surface->GetKnotVectorV()),
          poles(u.GetNumberOfVertices(), v.GetNumberOfVertices()) {
      for (int i = 0; i < poles.GetNbRows(); ++i)
        for (int j = 0; j < poles.GetNbColumns(); ++j)
          surface->GetOneControlPoint(i + 1, j + 1, poles(i, j));
    }
    VEXKnotVector u, v;
    VEXMathGridOfPoints poles;
  };
  static VEXMathPoint At(const VEXISpecObject_var& sheet, double u, double v) {
    const VEXNurbsSurface_var surface(sheet);
    return surface->EvalPoint(surface->CreateParam(u, v));
  }
  /// Between the high end of u of one sheet and the low end of another.
  static double GapBetween(const VEXISpecObject_var& low, const VEXISpecObject_var& high) {
    double gap = 0;
    for (int i = 0; i <= 40; ++i)
      gap = std::max(gap, At(low, 1, i / 40.0).DistanceTo(At(high, 0, i / 40.0)));
    return gap;
  }
};

} // namespace

TEST_F(MatchHistory, WhatWasUndoneLeavesNoTrace) {
  const VEXISpecObject_var sheet = Sheet({30, 0, 0}), left = Sheet({0, 0, 0}), below = Sheet({30, -30, 0});
  Step([&] { Match(sheet, left, {30, 15, 0}, 1)->Update(); });
  Lift(left, 3, [](int i, int j) { return i == 4 && j == 1; });
  Step([&] { Match(sheet, below, {45, 0, 0}, 1)->Update(); });
  for (int i = 0; i < 3; ++i)
    engine->UserUndo();
  for (int i = 0; i < 2; ++i)
    engine->UserRedo();
  EXPECT_LE(GapBetween(left, sheet), 1e-3);
  Update();
  EXPECT_LE(GapBetween(left, sheet), 1e-3);
}

TEST_F(MatchHistory, EvenWorkOnAMatchedSheetIsNoticed) {
  const VEXISpecObject_var left = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 0});
  Step([&] { Match(sheet, left, {30, 15, 0}, 1)->Update(); });
  Lift(sheet, 3, [](int i, int j) { return i == 3 && j != 2 && j < 4; });
  Lift(sheet, -6, [](int i, int j) { return i == 3 && j == 2; });
  const double height = At(sheet, 0.6, 0.3).z;
  Lift(left, 0.001);
  EXPECT_NEAR(At(sheet, 0.6, 0.3).z, height, 0.01);
}
