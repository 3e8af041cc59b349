/*
 * Checks the evaluation of curvatures and normals at many places in one call. On spline surfaces
 * its results must equal those of evaluating each place alone, and on a sphere it must give a zero
 * normal at the poles and the known curvature elsewhere. Both tests go through one small holder,
 * which makes the call in its constructor and keeps the results.
 */
#include <GeomConvert.hxx>
#include <Geom_SphericalSurface.hxx>
#include <gtest/gtest.h>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXLocalAnalysis.h"

namespace {

struct Curvatures {
  std::vector<double> k1, k2;
  std::vector<VEXMathVector> normals;
  // The values of uv alternate between u and v, so 120 floats make 60 places. The results start at
  // -9 and (9, 9, 9), so an entry the call leaves untouched fails the comparisons. Since k2 is
  // copied from k1, k1 must stay declared first.
  Curvatures(VEXSurface* surface, const std::vector<float>& uv)
      : k1(uv.size() / 2, -9), k2(k1), normals(k1.size(), VEXMathVector(9, 9, 9)) {
    VEXLocalAnalysis2D::GetMinMaxCurvatures(surface, static_cast<int>(k1.size()), uv.data(), k1.data(), k2.data(),
                                            normals.data());
  }
};

} // namespace

TEST(SurfaceCurvatures, OfManyPlacesAreThoseOfEach) {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXMathGridOfPoints net(7, 9);
  std::vector<double> weights;
  for (int j = 0; j < 9; ++j)
    for (int i = 0; i < 7; ++i) {
      net(i, j) = {3.0 * i, 2.0 * j + std::sin(i), std::cos(i * j)};
      weights.push_back(1 + 0.3 * ((i + j) % 3));
    }
  // The counts fit the net: degree 3 with 4 spans needs 7 rows, degree 4 with 5 spans needs 9
  // columns.
  const VEXKnotVector u(3, 0, 4), v(4, 0, 5);
  for (VEXSurface* surface :
       {factory.CreateNurbsSurface(u, v, 0, net, nullptr), factory.CreateNurbsSurface(u, v, 1, net, weights.data())}) {
    std::vector<float> uv;
    for (int k = 0; k < 60; ++k)
      uv.insert(uv.end(), {float(k * 7 % 11) / 10, float(k) / 59}); // in no order
    const Curvatures all(surface, uv);
    for (std::size_t k = 0; k < all.k1.size(); ++k) {
      // Built from the same floats the batch received, so rounding to float cannot make the two
      // differ.
      const VEXSurParam at = surface->CreateParam(uv[2 * k], uv[2 * k + 1]);
      double k1, k2;
      VEXLocalAnalysis2D(surface, at).GetMinMaxCurvature(k1, k2);
      EXPECT_NEAR(all.k1[k], k1, 1e-9);
      EXPECT_NEAR(all.k2[k], k2, 1e-9);
      VEXMathDirection normal;
      surface->EvalNormal(at, normal);
      EXPECT_LE((all.normals[k] - normal).Norm(), 1e-9);
    }
  }
}

TEST(SurfaceCurvatures, HaveNoPlaceAtThePoleOfASphere) {
  VEXEventScope act;
  VEXGeoFactory factory;
  const Handle(Geom_Surface) sphere = new Geom_SphericalSurface(gp_Ax3(), 5);
  const Handle(Geom_BSplineSurface) spline = GeomConvert::SurfaceToBSplineSurface(sphere);
  spline->SetUNotPeriodic();
  for (const Handle(Geom_Surface) & kernel : {sphere, Handle(Geom_Surface)(spline)}) {
    const VEXSurface_var surface = VEXWrap(&factory, kernel);
    const float pole = static_cast<float>(std::acos(0.0)); // a little beside it
    // Places 0 and 2 are the poles; place 1 is about 0.01 radians from one, and place 3 is on the
    // seam, where the float lies slightly above two pi.
    const Curvatures all(surface, {1, pole, 1, 1.56f, 1, -pole, 6.2831855f, 0});
    for (const std::size_t k : {0, 2}) {
      EXPECT_EQ(all.normals[k].Norm(), 0);
      EXPECT_EQ(all.k2[k], 0);
    }
    // Near the pole and on the seam the radius of 5 must show as usual: -1 / 5 = -0.2 both ways.
    for (const std::size_t k : {1, 3})
      for (const double curvature : {all.k1[k], all.k2[k]})
        EXPECT_NEAR(curvature, -0.2, 1e-6);
  }
}
