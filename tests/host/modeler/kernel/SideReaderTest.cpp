/*
 * Reads points and derivatives along each of the four sides of a rational B-spline patch and
 * compares them with what the patch itself gives at the same parameters.
 */
#include <gtest/gtest.h>

#include <GeomConvert.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>

#include "VEXSideReader.h"

TEST(SideReader, ReadsARationalSurfaceAsTheSurfaceDoes) {
  const Handle(Geom_BSplineSurface) patch = GeomConvert::SurfaceToBSplineSurface(
      new Geom_RectangularTrimmedSurface(new Geom_SphericalSurface(gp_Ax3(), 10), 0.2, 3, -0.7, 1.1));
  patch->IncreaseDegree(3, 4);
  patch->InsertUKnot(0.9, 1, 0);
  // This control point is one row in from both low sides. Moving it leaves the points on these
  // sides as they were but changes the derivatives across them.
  patch->SetPole(2, 2, patch->Pole(2, 2).Translated({1, 2, 3}));
  double ends[4];
  patch->Bounds(ends[0], ends[1], ends[2], ends[3]);
  for (const bool isAlongU : {false, true})
    for (const bool isHigh : {false, true}) {
      const VEXSideReader side(*patch, {isAlongU, isHigh}, 3);
      for (const double ratio : {0.0, 0.13, 0.5, 0.77, 1.0}) {
        const double* const along = isAlongU ? ends : ends + 2;
        // A side along u has a fixed v, taken from the second pair of bounds, and the other way
        // round: along u and high reads ends[3], the largest v.
        const double at = along[0] + ratio * (along[1] - along[0]), end = ends[(isAlongU ? 2 : 0) + isHigh];
        const double u = isAlongU ? at : end, v = isAlongU ? end : at;
        const VEXSurfaceJet jet = side.Eval(at, 3);
        EXPECT_LE((jet[0][0] - gp_Vec(patch->Value(u, v).XYZ())).Magnitude(), 1e-11);
        // For i = 0, j starts at 1, because DN takes no derivative of order zero; the point itself
        // is compared above.
        for (int i = 0; i <= 3; ++i)
          for (int j = i == 0; i + j <= 3; ++j)
            EXPECT_LE((jet[std::size_t(i)][std::size_t(j)] - patch->DN(u, v, i, j)).Magnitude(), 1e-8)
                << isAlongU << isHigh << " at " << ratio << ": " << i << j;
      }
    }
}
