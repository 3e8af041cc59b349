/*
 * Opens, cuts and thins out B-spline surfaces and checks that their shape stays within a
 * tolerance. Shapes are compared at equal parameters on a grid, so these changes must keep the
 * parametrisation as well as the form.
 */
#include <gtest/gtest.h>

#include <GeomConvert.hxx>
#include <Geom_SphericalSurface.hxx>

#include "VEXExactSpline.h"
#include "VEXSplineCut.h"

namespace {

// The grid spans the bounds of `a`, and `b` is read at the same parameters, so it must cover them
// too.
double Worst(const Geom_Surface& a, const Geom_Surface& b) {
  double u0, u1, v0, v1, worst = 0;
  a.Bounds(u0, u1, v0, v1);
  for (int i = 0; i <= 50; ++i)
    for (int j = 0; j <= 50; ++j) {
      const double u = u0 + (u1 - u0) * i / 50, v = v0 + (v1 - v0) * j / 50;
      worst = std::max(worst, a.Value(u, v).Distance(b.Value(u, v)));
    }
  return worst;
}

} // namespace

TEST(SplineCut, PeriodicSplinesOpenAtTheirSeam) {
  const Handle(Geom_BSplineSurface) ball =
      GeomConvert::SurfaceToBSplineSurface(new Geom_SphericalSurface(gp_Ax3(), 10));
  // VEXOpen works on the surface in place, so the copy has to be taken first.
  const Handle(Geom_Surface) source = Handle(Geom_Surface)::DownCast(ball->Copy());
  ASSERT_TRUE(ball->IsUPeriodic());
  VEXOpen(ball);
  // Three is the degree 2 plus 1: the end knots are full, and the surface starts and ends on its
  // control points.
  EXPECT_EQ(ball->UMultiplicity(1), 3);
  EXPECT_EQ(ball->UMultiplicity(ball->NbUKnots()), 3);
  EXPECT_EQ(ball->UKnot(ball->NbUKnots()), 2 * M_PI);
  EXPECT_LE(Worst(*ball, *source), 1e-12);
}

TEST(SplineCut, BoundsMayPassTheirSurfaceByARoundingError) {
  // The lower v is a hair beyond the sphere's own limit of -pi/2. The part must still begin at the
  // lowest point, which is the same for every u.
  const double u[] = {0, 1.2}, v[] = {-M_PI / 2 - 4e-15, 0}; // as written to a file and read again
  const Handle(Geom_BSplineSurface) part =
      VEXExactSpline(Handle(Geom_Surface)(new Geom_SphericalSurface(gp_Ax3(), 10)), u, v);
  EXPECT_LE(part->Value(0.5, part->VKnot(1)).Distance(gp_Pnt(0, 0, -10)), 1e-9);
}

TEST(SplineCut, OnlyKnotsThatASurfaceNeedsStay) {
  TColgp_Array2OfPnt poles(1, 4, 1, 4);
  for (int i = 1; i <= 4; ++i)
    for (int j = 1; j <= 4; ++j)
      poles(i, j) = gp_Pnt(10 * i, 9 * j, 5 * std::sin(2.0 * i + j));
  TColStd_Array1OfReal ends(1, 2);
  TColStd_Array1OfInteger times(1, 2);
  ends(1) = 0, ends(2) = 1;
  times.Init(4);
  const Handle(Geom_BSplineSurface) plain = new Geom_BSplineSurface(poles, ends, ends, times, times, 3, 3);
  // Inserting knots leaves the shape as it is, so all of them can go again and only two end knots
  // remain in each direction.
  plain->InsertUKnot(0.3, 2, 0, false);
  plain->InsertUKnot(0.6, 1, 0, false);
  plain->InsertVKnot(0.5, 3, 0, false);
  const Handle(Geom_BSplineSurface) back = VEXDropKnots(plain, 1e-6);
  EXPECT_EQ(back->NbUKnots() + back->NbVKnots(), 4);
  EXPECT_LE(Worst(*plain, *back), 1e-6);

  // Moving one control point by 0.05 moves the surface by no more than that. The inner u knots are
  // now needed at 1e-3, but not at 0.3.
  plain->SetPole(3, 3, plain->Pole(3, 3).Translated(gp_Vec(0, 0, 0.05)));
  for (const double tolerance : {1e-3, 0.3}) {
    const Handle(Geom_BSplineSurface) kept = VEXDropKnots(plain, tolerance);
    EXPECT_EQ(kept->NbUKnots() == 2, tolerance == 0.3) << tolerance;
    EXPECT_LE(Worst(*plain, *kept), tolerance);
  }
  const Handle(Geom_BSplineSurface) ball =
      GeomConvert::SurfaceToBSplineSurface(new Geom_SphericalSurface(gp_Ax3(), 10));
  EXPECT_LE(Worst(*ball, *VEXDropKnots(ball, 0.01)), 0.01);
}
