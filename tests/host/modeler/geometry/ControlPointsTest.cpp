/*
 * Changes curves and surfaces through operators for degree and for control points, and checks what
 * moved and what stayed. An operator writes its result into the very object it was given; the
 * control points are then read back and compared with an untouched twin or with values taken
 * before. Operators sit in owning pointers and may be gone before the checks, since the change
 * lives in the shape. Requests that do not fit have to throw.
 */
#include <gtest/gtest.h>

#include "VEXCrvDegreeModification.h"
#include "VEXCrvVertexG2Modification.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXSurDegreeModification.h"
#include "VEXSurVertexG2Modification.h"

namespace {

class ControlPoints : public testing::Test {
protected:
  // Declared before the factory, so the scope is entered first and left last, after the factory is
  // gone.
  VEXEventScope act;
  VEXGeoFactory factory;

  template <class T> static std::unique_ptr<T> Own(T* made) { return std::unique_ptr<T>(made); }

  VEXNurbsSurface* Net(const VEXKnotVector& u, const VEXKnotVector& v) {
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {10.0 * i, 12.0 * j, 4 * std::sin(i * 1.3 + j)};
    return factory.CreateNurbsSurface(u, v, 0, grid, nullptr);
  }
  VEXNurbsCurve* Quintic() { // 4 arcs, 12 control points
    std::vector<VEXMathPoint> poles;
    for (int i = 0; i < 12; ++i)
      poles.push_back({10.0 * i, 7 * std::sin(1.3 * i), 3 * std::cos(0.8 * i)});
    // The multiplicities add up to 18, which is 12 control points + degree 5 + 1; another number
    // of poles would not fit.
    return factory.CreateNurbsCurve({5, {0, 1, 2, 3, 4}, {6, 2, 2, 2, 6}}, 0, {12, poles.data()}, nullptr);
  }
  static std::vector<VEXMathPoint> Poles(const VEXNurbsCurve* curve) {
    std::vector<VEXMathPoint> poles(static_cast<std::size_t>(curve->GetKnotVector()->GetNumberOfVertices()));
    for (std::size_t i = 0; i < poles.size(); ++i)
      curve->GetOneControlPoint(static_cast<int>(i) + 1, poles[i]);
    return poles;
  }
};

} // namespace

TEST_F(ControlPoints, DegreesChangeInPlace) {
  VEXNurbsCurve *curve = Quintic(), *source = Quintic();
  auto lower = Own(CreateCrvDegreeModification(&factory, curve, 4, 0));
  // Lowering the degree by one takes one from each multiplicity: {5, 1, 1, 1, 5} add up to 13, and
  // less 4 + 1 that leaves 8.
  EXPECT_EQ(Poles(curve).size(), 8u);
  for (const double end : {0.0, 4.0}) {
    const VEXCrvParam at = source->CreateParam(end);
    EXPECT_LE((curve->EvalFirstDeriv(at) - source->EvalFirstDeriv(at)).Norm(), 1e-9);
  }
  const std::vector<VEXMathPoint> once = Poles(curve);
  lower->Run(); // from the kept source again
  for (std::size_t i = 0; i < once.size(); ++i)
    EXPECT_EQ(once[i].DistanceTo(Poles(curve)[i]), 0);
  EXPECT_THROW(CreateCrvDegreeModification(&factory, curve, 3, 0), VEXError); // a knot would vanish
  EXPECT_THROW(CreateCrvDegreeModification(&factory, factory.CreateLine(VEXMathO, VEXMathI), 3, 0), VEXError);
  EXPECT_EQ(Poles(curve).size(), 8u);

  VEXNurbsSurface* surface = Net(VEXKnotVector(3, 0, 2), VEXKnotVector(4));
  VEXPLine* border = factory.CreatePLine(surface, {0, 0, 0, 0}, {0, 1, 0, 0});
  const VEXMathPoint before = border->EvalPoint(border->CreateParam(0.3));
  Own(CreateSurDegreeModification(&factory, surface, 5, 4, 0));
  // The inner knot goes from multiplicity 1 to 3 so that the shape stays: 6 + 3 + 6 knots less 5 +
  // 1 are 9.
  EXPECT_EQ(surface->GetKnotVectorU()->GetNumberOfVertices(), 5 + 2 * 2);
  EXPECT_LE(border->EvalPoint(border->CreateParam(0.3)).DistanceTo(before), 1e-10);
  auto back = Own(CreateSurDegreeModification(&factory, surface, 3, 3, 1));
  back->SetContinuities(0, 0, 2, 0);
  back->Run();
  EXPECT_EQ(surface->GetKnotVectorU()->GetNumberOfVertices(), 5);
  EXPECT_EQ(surface->GetKnotVectorV()->GetNumberOfVertices(), 4);
}

TEST_F(ControlPoints, BordersKeepTheRowsThatGiveTheirContinuity) {
  VEXNurbsSurface *surface = Net(VEXKnotVector(4), VEXKnotVector(4)), *source = factory.CreateNurbsSurface(surface);
  VEXMathGridOfVectors up(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j)
      up(i, j) = {0, 0, 1};
  // A continuity of k holds the k + 1 outer rows on its side, and -1 holds none. In the second
  // case c3 = 0 holds j = 1, c4 = 1 holds j = 4 and 5, and c2 = 0 holds i = 5.
  const struct {
    int c3, c4, c1, c2;
    bool (*held)(int i, int j); // from 1
  } cases[] = {{-1, -1, 1, -1, [](int i, int) { return i <= 2; }},
               {0, 1, -1, 0, [](int i, int j) { return j == 1 || j >= 4 || i == 5; }},
               {3, 3, -1, -1, [](int, int) { return true; }}};
  for (const auto& c : cases) {
    surface->Set(source->GetKernel()); // a copy is written into it
    auto move = Own(CreateSurVertexG2Modification(&factory, nullptr, surface, c.c3, c.c4, c.c1, c.c2, up));
    // The second run has to end at the same place, so the moves may not add up.
    for (int run = 0; run < 2; ++run) {
      move->Run();
      for (int i = 1; i <= 5; ++i)
        for (int j = 1; j <= 5; ++j) {
          VEXMathPoint was, is;
          source->GetOneControlPoint(i, j, was);
          surface->GetOneControlPoint(i, j, is);
          // The expected move is rounded the same way as the measured one, since (was.z + 1) -
          // was.z need not be exactly 1.
          EXPECT_EQ(is.z - was.z, c.held(i, j) ? 0 : (was.z + 1) - was.z) << i << " " << j;
        }
    }
  }
  EXPECT_THROW(CreateSurVertexG2Modification(&factory, nullptr, surface, 0, 0, 0, 0, VEXMathGridOfVectors(4, 5)),
               VEXError);
}

TEST_F(ControlPoints, ImposedEndsOfACurveStayWhileTheOthersMove) {
  VEXNurbsCurve* curve = Quintic();
  const double weights[] = {1, 2, 1, 3, 1, 1, 1, 1, 1, 1, 1, 1};
  curve->Set(*curve->GetKnotVector(), 1, {12, Poles(curve).data()}, weights);
  const std::vector<VEXMathPoint> before = Poles(curve);
  std::vector<VEXMathVector> moves(12, VEXMathVector(1, 2, 3));
  // Continuity 2 at the start holds points 1 to 3, continuity 1 at the end holds points 11 and 12.
  Own(VEXCreateCrvVertexG2Modification(&factory, nullptr, curve, 2, 1, {12, moves.data()}, 0));
  for (std::size_t i = 0; i < 12; ++i)
    EXPECT_LE(Poles(curve)[i].DistanceTo(before[i] + (i < 3 || i > 9 ? VEXMathVector() : moves[i])), 1e-12) << i;

  // Pairs of u and v. For a curve on a surface, x and y of a move count as u and v: the last point
  // goes from v = 0.8 to 0.75, while continuity 0 holds the first.
  const double uv[] = {0.1, 0.1, 0.6, 0.9, 0.3, 0.2, 0.9, 0.8};
  VEXPNurbs* on = factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, Net(VEXKnotVector(4), VEXKnotVector(4)));
  const std::vector<VEXMathVector> along(4, VEXMathVector(0.05, -0.05, 0));
  Own(VEXCreateCrvVertexG2Modification(&factory, nullptr, on, 0, -1, {4, along.data()}, 0));
  VEXSurParam first, last;
  on->GetOneControlPoint(1, first);
  on->GetOneControlPoint(4, last);
  EXPECT_EQ(first.GetU(), 0.1);
  EXPECT_NEAR(last.GetV(), 0.75, 1e-12);
}
