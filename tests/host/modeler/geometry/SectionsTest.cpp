/*
 * Cuts surfaces with planes and compares the number and total length of the resulting curves with
 * lengths worked out from the shapes or measured on the section Open CASCADE makes, and checks
 * that places sampled along the curves keep close to the plane. The fixture builds surfaces from
 * kernel geometry or from control nets, and its Cut does the intersecting and measuring. The last
 * two tests drive an intersection directly: they set limits on it before asking for curves and,
 * after moving a plane, call Run before asking again.
 */
#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAPI_IntSS.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <gtest/gtest.h>

#include "VEXEventScope.h"
#include "VEXIntersectionSurSur.h"
#include "VEXKernel.h"
#include "VEXMassProperties1D.h"

namespace {

class Sections : public testing::Test {
protected:
  struct Found {
    int curves;
    double length, gap; // the gap to the plane
  };

  VEXSurface* Kernel(const Handle(Geom_Surface) & surface) {
    return factory.Hold<VEXSurface>(VEXWrap(&factory, surface));
  }
  /// Over a square of 100 × 100.
  VEXNurbsSurface* Net(int rows, int columns, int degree, const std::function<double(int, int)>& height,
                       const std::function<double(int, int)>& weight = {}) {
    VEXMathGridOfPoints net(rows, columns);
    std::vector<double> weights;
    // Rows run fastest, so the weights follow each other as w(0, 0), w(1, 0) and so on: with 12
    // rows, the weight at row 2 of column 1 has index 14.
    for (int j = 0; j < columns; ++j)
      for (int i = 0; i < rows; ++i) {
        net(i, j) = {100.0 * i / (rows - 1), 100.0 * j / (columns - 1), height(i, j)};
        weights.push_back(weight ? weight(i, j) : 1);
      }
    // Each direction gets as many spans as it has control points beyond its degree: 12 rows of
    // degree 3 make 9 spans. The degree must stay below both rows and columns.
    return factory.CreateNurbsSurface({degree, 0, rows - degree}, {degree, 0, columns - degree}, weight ? 1 : 0, net,
                                      weights.data());
  }
  // Lengths are summed over the curves, while the gap is the largest one found on any of them;
  // without curves both stay 0. A section can be read as a curve on the plane or on the surface,
  // and onPlane picks which.
  Found Cut(VEXSurface* surface, const VEXMathPlane& at, bool onPlane = false) {
    VEXPlane* plane = factory.CreatePlane(at);
    const std::unique_ptr<VEXIntersectionSurSur> cut(VEXCreateIntersectionPlnSur(&factory, nullptr, plane, surface, 1));
    Found found{cut->GetNumberOfCurves(), 0, 0};
    for (int i = 1; i <= found.curves; ++i) {
      VEXPCurve* curve = cut->GetCurve(i, onPlane ? plane : surface);
      found.length += VEXMassProperties1D(curve, nullptr).GetLength();
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      VEXCrvParam t;
      // Samples 501 places, both ends included, and measures each against the unbounded plane
      // through the origin of at.
      for (int k = 0; k <= 500; ++k) {
        t.SetParam(k / 500.0, limits);
        found.gap = std::max(found.gap, std::abs((curve->EvalPoint(t) - at.GetOrigin()) * at.GetNormal()));
      }
    }
    return found;
  }

  // Members are built in this order and destroyed in reverse, so the scope outlives the factory.
  VEXEventScope act;
  VEXGeoFactory factory;
  const double pi = std::acos(-1.0);
};

} // namespace

TEST_F(Sections, AreWholeAtSeamsPolesBordersAndWhereThePlaneOnlyTouches) {
  VEXSurface* sphere = Kernel(new Geom_SphericalSurface(gp_Ax3(), 50));
  VEXSurface* torus = Kernel(new Geom_ToroidalSurface(gp_Ax3(), 30, 12));
  VEXSurface* tube =
      Kernel(new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(gp_Ax3(), 20), -40, 40, false));
  VEXSurface* sheet = Net(2, 2, 1, [](int, int) { return 0; });
  VEXSurface* roof = Net(3, 2, 1, [](int i, int) { return i == 1 ? 50 : 0; });
  const VEXMathDirection x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
  // A plane through the axis of the sphere gives two halves of 50 * pi, the torus is touched at
  // its middle radius of 30, hence 60 * pi, and each slope of the roof is 50 * sqrt(2) long.
  // Touching in a single point, as at a pole or a corner, counts as no curve, and so does a sheet
  // that lies in the plane.
  const struct {
    const char* what;
    VEXSurface* surface;
    VEXMathPoint through;
    VEXMathDirection normal;
    int curves;
    // For the cap, the plane passes 49.987 from the centre, which leaves a circle with a radius of
    // sqrt(1.3012), about 1.14, and a length of about 7.17.
    double length;
  } cases[] = {{"a meridian in the seam", sphere, {}, y, 2, 100 * pi},
               {"a meridian", sphere, {}, {1, 0.3, 0}, 2, 100 * pi},
               {"the equator", sphere, {}, z, 1, 100 * pi},
               {"a pole", sphere, {0, 0, 50}, z, 0, 0},
               {"a cap between samples",
                sphere,
                VEXMathPoint(28.86, 28.86, 28.86),
                {1, 1, 1},
                1,
                2 * pi * std::sqrt(2500 - 3 * 28.86 * 28.86)},
               {"a circle", tube, {0, 0, 5}, z, 1, 40 * pi},
               {"a rim", tube, {0, 0, 40}, z, 1, 40 * pi},
               {"lines, one in the seam", tube, {}, y, 2, 160},
               {"a touched line", tube, {0, 20, 0}, y, 1, 80},
               {"a line almost touched", tube, {0, -20.000001, 0}, y, 1, 80},
               {"a touched seam", tube, {20, 0, 0}, x, 1, 80},
               {"a touched circle", torus, {0, 0, 12}, z, 1, 60 * pi},
               {"a border", sheet, {100, 0, 0}, x, 1, 100},
               {"a corner", sheet, {}, {1, 1, 0}, 0, 0},
               {"a diagonal", sheet, {}, {1, -1, 0}, 1, 100 * std::sqrt(2)},
               {"a sheet within the plane", sheet, {}, z, 0, 0},
               {"across an edge", roof, {0, 30, 0}, y, 1, 100 * std::sqrt(2)},
               {"a touched edge", roof, {0, 0, 50}, z, 1, 100}};
  for (const auto& wanted : cases)
    for (const double side : {1, -1}) { // whichever way the plane looks
      SCOPED_TRACE(wanted.what);
      const Found found = Cut(wanted.surface, {wanted.through, VEXMathDirection(wanted.normal * side)});
      EXPECT_EQ(found.curves, wanted.curves);
      // The allowance is relative, so where no curve is wanted the length must be exactly 0.
      EXPECT_NEAR(found.length, wanted.length, 1e-4 * wanted.length);
      // Leaves room for the line almost touched, whose plane passes 1e-6 outside the tube.
      EXPECT_LE(found.gap, 2e-5);
    }
}

TEST_F(Sections, OfSplinesAreThoseOfTheKernel) {
  VEXSurface* wavy = Net(
      12, 15, 3, [](int i, int j) { return 6 * std::sin(0.9 * i) * std::cos(0.7 * j); },
      [](int i, int j) { return 1 + 0.4 * ((i + 2 * j) % 3); });
  // A ridge from corner to corner: its top is long and narrow, and no sample lies on it.
  VEXSurface* ridge = Net(3, 3, 2, [](int i, int j) {
    const double heights[3][3] = {{-0.02, 0, -40.02}, {0, 20.0, 0}, {-40.02, 0, -0.02}};
    return heights[i][j];
  });
  std::vector<std::pair<VEXSurface*, VEXMathPlane>> cases = {{ridge, {{0, 0, -0.001}, VEXMathDirection(0, 0, 1)}}};
  for (int k = 0; k < 8; ++k)
    cases.push_back({wavy, {{50, 50, 0.4 * k}, VEXMathDirection(std::sin(3 * k), std::cos(4 * k), k % 4)}});
  for (const auto& [surface, plane] : cases) {
    const GeomAPI_IntSS kernel(VEXKernelSurface(surface),
                               new Geom_Plane(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal())), 1e-7);
    // The kernel may split its section into several lines, so their lengths are added up before
    // the comparison.
    double length = 0;
    for (int i = 1; i <= kernel.NbLines(); ++i)
      length += GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(kernel.Line(i)));
    // Both readings of the section, on the surface and on the plane, must match the kernel.
    for (const bool onPlane : {false, true}) {
      const Found found = Cut(surface, plane, onPlane);
      EXPECT_EQ(found.curves, kernel.NbLines());
      EXPECT_NEAR(found.length, length, 1e-4 * length);
      EXPECT_LE(found.gap, 2e-5);
    }
  }
}

TEST_F(Sections, GoRoundATubeOnce) {
  VEXSurface* tube = Kernel(new Geom_CylindricalSurface(gp_Ax3(), 20));
  VEXPlane* plane = factory.CreatePlane({{0, 0, 5}, VEXMathK});
  const std::unique_ptr<VEXIntersectionSurSur> cut(VEXCreateIntersectionPlnSur(&factory, nullptr, plane, tube, 1));
  // The limits span 11 radians, about one and three quarter turns. The section must still be a
  // single circle of 40 * pi, not an arc of 11 * 20 = 220 that covers part of itself twice.
  cut->SetLimits(tube, {tube->CreateParam(1, 0), tube->CreateParam(12, 9)}); // as those of a thread
  ASSERT_EQ(cut->GetNumberOfCurves(), 1);
  EXPECT_NEAR(VEXMassProperties1D(cut->GetCurve(1, tube), nullptr).GetLength(), 40 * pi, 1e-4);
}

TEST_F(Sections, OfTwoPlanesEndWhereOneOfThemEnds) {
  VEXPlane *floor = factory.CreatePlane({}), *wall = factory.CreatePlane({{0, 7, 0}, VEXMathJ});
  const std::unique_ptr<VEXIntersectionSurSur> cut(VEXCreateIntersectionPlnSur(&factory, nullptr, floor, wall, 1));
  // The floor now reaches from 2 to 6 in x and from 0 to 10 in y, so the line at y = 7 is cut to a
  // length of 4, although the wall has no limits.
  cut->SetLimits(floor, {floor->CreateParam(2, 0), floor->CreateParam(6, 10)});
  for (VEXPlane* on : {floor, wall}) {
    ASSERT_EQ(cut->GetNumberOfCurves(), 1);
    VEXCrvLimits ends;
    const VEXPCurve* line = cut->GetCurve(1, on);
    line->GetLimits(ends);
    // Which end comes first is left open, so the nearer one is compared.
    EXPECT_LE(std::min(line->EvalPoint(ends.GetLow()).DistanceTo({2, 7, 0}),
                       line->EvalPoint(ends.GetHigh()).DistanceTo({2, 7, 0})),
              1e-9);
    EXPECT_NEAR(VEXMassProperties1D(cut->GetCurve(1, on), nullptr).GetLength(), 4, 1e-9);
  }
  // At y = 11 the wall passes beyond the floor's limit of 10. The planes still cross, but not
  // within the limits.
  wall->SetMathPlane({{0, 11, 0}, VEXMathJ});
  cut->Run();
  EXPECT_EQ(cut->GetNumberOfCurves(), 0);
  wall->SetMathPlane({{0, 0, 3}, VEXMathK}); // parallel
  cut->Run();
  EXPECT_EQ(cut->GetNumberOfCurves(), 0);
}
