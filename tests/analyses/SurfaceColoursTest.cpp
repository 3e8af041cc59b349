/*
 * Exercises a curvature colour map that turns the curvature of faces into places on a colour
 * scale. The fixture ties one map to a listening analysis. Show draws a body whose material
 * carries that map, and the listener then holds the extremes the map found, which tests compare
 * with curvatures known from geometry. PlaceOn skips the drawing and asks the map directly for the
 * place of one point. The quantity, mode and levels have to be set on the map before a place or
 * colour is read, and extremes left from one body are reset before the next is measured.
 */
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

#include "../../examples/CurvatureColours.h"
#include "Cells.h"
#include "LifeCycleObject.h"
#include "VEX3DFaceGP.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXI3DGeoVisu.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKySurfCurvMap.h"
#include "VEXKyTopologicalContext.h"
#include "VEXMaterial.h"
#include "VEXSurfacicDumpController.h"
#include "VEXSurfacicRep.h"
#include "VEXViewer.h"

namespace {

/// The dump is asked for before anybody can ask whether it is.
const int requested = setenv("VEXDumps", "VEXQMSDumpTextureCoordinates", 1);

// Stands in for the real analysis: it keeps the last values it was told, so a test can read them
// after drawing. A later report overwrites an earlier one.
struct HeardExtremes : VEXClass<HeardExtremes, VEXIKySurfCurvAna> {
  HRESULT SetSignedExtremeValues(double a, double b, double c, double d) override {
    largestNegative = a, smallestNegative = b, smallestPositive = c, largestPositive = d;
    return S_OK;
  }
  // The extremes arrive by reference and are copied, so they can be read after the call has ended.
  // Of the two curvature arrays only entry 1, which belongs to the maximum, is kept.
  HRESULT SetMinMaxLocations(double& low, double& high, VEXMathPoint& lowest, VEXMathPoint& highest, VEXMathDirection&,
                             VEXMathDirection& normal, double* first, double* second) override {
    minimum = low, maximum = high, lowestPoint = lowest, highestPoint = highest, normalOfHighest = normal;
    firstAtMaximum = first[1], secondAtMaximum = second[1];
    ++faces;
    return S_OK;
  }
  double largestNegative = 0, smallestNegative = 0, smallestPositive = 0, largestPositive = 0;
  double minimum = 0, maximum = 0, firstAtMaximum = 0, secondAtMaximum = 0;
  VEXMathPoint lowestPoint, highestPoint;
  VEXMathDirection normalOfHighest;
  int faces = 0;
};

class SurfaceColours : public testing::Test {
protected:
  // Runs after the member initialisers, so both objects exist when they are joined.
  SurfaceColours() { map->SetAnalysis(analysis); }

  // Gives null for a null feature and also for a representation of another class.
  static VEXSurfacicRep* RepOf(const VEXISpecObject_var& feature) {
    return feature ? dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(feature)->GiveRep()) : nullptr;
  }
  /// Draws a body in its colours.
  VEXISpecObject_var Show(const TopoDS_Shape& shape) { return Show(VEXBodyOf(hand.Factory(), shape)); }
  // The material goes on before the drawing, because the tests read the extremes or texture
  // coordinates as soon as this returns.
  VEXISpecObject_var Show(VEXBody* body) {
    const VEXISpecObject_var feature = hand.Add(body);
    // Two pixels of three bytes, red then blue: low places in the scale look red and high ones
    // blue.
    auto* pixels = new unsigned char[6]{255, 0, 0, 0, 0, 255};
    const auto image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(2, 1, 2, pixels));
    RepOf(feature)->SetMaterial(VEXMaterial_var::Take(new VEXMaterial(map, image)));
    hand.View()->Draw();
    return feature;
  }
  // Draws first, so that a change made since the last drawing is seen. The set drops repeated
  // colours, which lets a test compare it with the exact colours expected.
  std::set<unsigned> Colours() {
    std::set<unsigned> colours;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Faces)
        colours.insert(item.colors.begin(), item.colors.end());
    return colours;
  }
  // Takes the first face only, which is enough for a ball; a shape without faces makes at(0)
  // throw.
  VEXSurface* SurfaceOf(const TopoDS_Shape& shape) {
    return All<VEXFace>(VEXBodyOf(hand.Factory(), shape)).at(0)->GetSurface();
  }
  /// The place in the scale of a point with v = 0, where the normals of balls lead outwards along X.
  float PlaceOn(VEXSurface* surface, double side = 1) {
    // One point with parameters (0, 0). A side of -1 turns the normal inwards, so the same ball
    // counts as hollow.
    const float uv[2] = {}, point[3] = {}, normal[] = {static_cast<float>(side), 0, 0};
    // Starts at -1, outside the scale, so a place that was not written can't pass for a real one.
    float out[3] = {-1, -1, -1};
    map->ComputeTextureCoordinates(point, 1, normal, 1, uv, 1, out, surface);
    return out[0];
  }
  float PlaceOnBall(double radius, double side = 1) {
    return PlaceOn(SurfaceOf(BRepPrimAPI_MakeSphere(radius).Shape()), side);
  }
  // Level i of n gets the place i / (n + 1): three levels stand at 0.25, 0.5 and 0.75, four at
  // 0.2, 0.4, 0.6 and 0.8. The expected places in the tests follow from this.
  void SetLevels(std::vector<double> levels, int kind = 0) { // spread evenly over the image
    std::vector<float> places;
    for (std::size_t i = 1; i <= levels.size(); ++i)
      places.push_back(static_cast<float>(i) / static_cast<float>(levels.size() + 1));
    map->ChangeValues(static_cast<int>(levels.size()), levels.data(), places.data(), kind, 1);
  }

  // Declared first, so it is destroyed last, after the map and the analysis have been let go.
  VEXDriver hand;
  VEXVar<HeardExtremes> analysis = VEXVar<HeardExtremes>::Take(new HeardExtremes);
  VEXVar<VEXKySurfCurvMap> map = VEXVar<VEXKySurfCurvMap>::Take(new VEXKySurfCurvMap);
};

using Map = VEXKySurfCurvMap;

} // namespace

TEST_F(SurfaceColours, ATorusHasItsKnownCurvaturesFromEitherSide) {
  // The curvature round the axis is -1/20 = -0.05 at the inner equator and 1/40 = 0.025 at the
  // outer one; round the tube it is 1/10 everywhere. Hence the Gaussian runs from -0.005 to 0.0025
  // and the mean from 0.025 to 0.0625.
  constexpr double ring = 30, tube = 10, inner = -1 / (ring - tube), outer = 1 / (ring + tube), round = 1 / tube;
  const struct {
    int quantity, radii;
    double least, greatest;
  } cases[] = {{Map::Gaussian, 0, round * inner, round * outer},
               {Map::Least, 0, inner, outer},
               {Map::Greatest, 0, round, round},
               {Map::Mean, 0, (round + inner) / 2, (round + outer) / 2},
               {Map::SmallestRadius, 0, tube, tube},
               {Map::Greatest, 1, -1e15, 1e15}};
  for (const short side : {1, -1}) {
    VEXBody* torus = VEXBodyOf(hand.Factory(), BRepPrimAPI_MakeTorus(ring, tube).Shell());
    VEXFace* face = All<VEXFace>(torus).at(0);
    // Keeps the surface and changes only the side from which the face sees it.
    face->SetSurface(face->GetSurface(), side);
    const VEXISpecObject_var feature = Show(torus);
    for (const auto& each : cases) {
      map->SetRadiusMode(each.radii, 0);
      // The body is drawn already, so 1 is passed here and the new extremes are read at once;
      // tests that draw afterwards pass 0.
      map->SetCurvatureAnalysisType(each.quantity, 1);
      if (each.radii) { // where the torus is flat one way
        // On the top and bottom circles one curvature vanishes and its radius grows without bound.
        // Only a magnitude beyond 40, the radius at the outer equator, is asked for, with either
        // sign.
        EXPECT_GT(std::max(-analysis->minimum, analysis->maximum), 1 / outer);
        continue;
      }
      // From the other side both principal curvatures change sign. Their product keeps its sign,
      // and the smallest radius is expected to stay positive as well.
      const bool turns =
          side < 0 && (each.quantity == Map::Least || each.quantity == Map::Greatest || each.quantity == Map::Mean);
      // Negating a range also swaps its ends: the mean's 0.025 to 0.0625 becomes -0.0625 to
      // -0.025. Least stays the curvature round the axis even then, so least and greatest go by
      // magnitude, not by sign.
      const double least = turns ? -each.greatest : each.least, greatest = turns ? -each.least : each.greatest;
      EXPECT_NEAR(analysis->minimum, least, 0.01 * std::abs(least)) << each.quantity << " from side " << side;
      EXPECT_NEAR(analysis->maximum, greatest, 0.01 * std::abs(greatest)) << each.quantity << " from side " << side;
    }
    // Both passes share one map, so this torus gives up its material before the next one is shown.
    RepOf(feature)->SetMaterial(nullptr);
  }
}

// The mean curvature is 0 on the flats, 1/12 on the rounded edges and 1/6 on the ball-shaped
// corners. If one face were turned the wrong way, values of both signs would appear and the
// smaller end would no longer be 0.
TEST_F(SurfaceColours, WhatBendsOutwardsHasOneSignAllOverABody) {
  const TopoDS_Shape block = BRepPrimAPI_MakeBox(60, 40, 30).Shape();
  BRepFilletAPI_MakeFillet round(block);
  // The explorer meets an edge once for each face it borders, so the 12 edges come up twice, with
  // the same radius both times.
  for (TopExp_Explorer edge(block, TopAbs_EDGE); edge.More(); edge.Next())
    round.Add(6, TopoDS::Edge(edge.Current()));
  map->SetCurvatureAnalysisType(Map::Mean, 0);
  // First the whole result, then its bare shell, which has no solid to tell the outside from the
  // inside.
  for (const TopoDS_Shape& shape : {round.Shape(), TopExp_Explorer(round.Shape(), TopAbs_SHELL).Current()}) {
    // Without this the extremes of the first shape would still count for the second.
    map->ResetMinMaxValues();
    Show(shape);
    // Either sign is accepted, since only the agreement of the faces matters here.
    EXPECT_NEAR(std::max(-analysis->minimum, analysis->maximum), 1 / 6.0, 1e-3);
    EXPECT_NEAR(std::min(-analysis->minimum, analysis->maximum), 0, 1e-6);
  }
}

TEST_F(SurfaceColours, TheAnalysisHearsWhereTheExtremesAre) {
  Show(BRepPrimAPI_MakeTorus(30, 10).Shape());
  const auto fromAxis = [](const VEXMathPoint& p) { return std::hypot(p.x, p.y); };
  // No quantity is chosen in this test, so the Gaussian curvature is measured. It is greatest on
  // the outer equator, 30 + 10 from the axis, and least on the inner one, 30 - 10.
  EXPECT_NEAR(fromAxis(analysis->highestPoint), 40, 0.01);
  EXPECT_NEAR(fromAxis(analysis->lowestPoint), 20, 0.1);
  // The vector from the origin divided by 40 has length 1, so a product of 1 or -1 means that the
  // normal lies along it.
  EXPECT_NEAR(std::abs(analysis->normalOfHighest * VEXMathVector(analysis->highestPoint - VEXMathPoint()) / 40), 1,
              1e-3);
  // The two principal curvatures handed over must belong to the reported maximum: their product is
  // the Gaussian curvature.
  EXPECT_NEAR(analysis->firstAtMaximum * analysis->secondAtMaximum, analysis->maximum, 1e-12);
  EXPECT_LT(analysis->largestNegative, 0);
  EXPECT_EQ(analysis->smallestNegative, analysis->minimum);
  EXPECT_GE(analysis->smallestPositive, 0);
  EXPECT_EQ(analysis->largestPositive, analysis->maximum);
  // Values from elsewhere count, too.
  EXPECT_EQ(map->CompareWithMinMax(0.001, VEXMathK, {}, 0, 0), 0);
  // The value 0.001 lay between -0.005 and 0.0025 and gave 0. Now 5 widens the range, which gives
  // 1, and its point and curvatures replace those of the old maximum, as LocateMinMax shows below.
  EXPECT_EQ(map->CompareWithMinMax(5, VEXMathK, {1, 2, 3}, 2, 2.5), 1);
  double least, greatest, first[2], second[2];
  VEXMathPoint low, high;
  VEXMathDirection down, up;
  map->LocateMinMax(least, greatest, low, high, down, up, first, second);
  EXPECT_EQ(greatest, 5);
  EXPECT_EQ(high.z, 3);
  EXPECT_EQ(second[1], 2.5);
}

// A ball's parametrisation collapses at its poles, where the curvature can't be had from the
// derivatives as elsewhere. A wrong value there would show both in the extremes and in the texture
// coordinates.
TEST_F(SurfaceColours, PolesTakeTheValueOfTheirNeighbours) {
  map->SetRadiusMode(1, 0);
  map->SetCurvatureAnalysisType(Map::Greatest, 0);
  SetLevels({10, 20, 30});
  for (const double radius : {20, 30}) { // each its own, whatever was mapped before
    map->ResetMinMaxValues();
    const VEXISpecObject_var ball = Show(BRepPrimAPI_MakeSphere(radius).Shape());
    EXPECT_NEAR(analysis->minimum, radius, 1e-6);
    EXPECT_NEAR(analysis->maximum, radius, 1e-6);
    const auto* face = dynamic_cast<VEX3DFaceGP*>(RepOf(ball)->GeomFace(0));
    // Texture coordinates come in threes like the vertices, and the first of each three is the
    // place. Radius 20 is the middle level, 20 / 40 = 0.5, and radius 30 the last, 0.75.
    for (std::size_t i = 0; i < face->GetVertices().size(); i += 3)
      ASSERT_NEAR(face->GetTextureCoordinates()[i], radius / 40, 1e-3) << i;
  }
}

// A sheet with a raised middle has both domed and saddle-shaped parts, so both colours appear. The
// new poles make it a saddle throughout, and only red may remain.
TEST_F(SurfaceColours, ColoursFollowAShapeThatChanges) {
  map->SetCurvatureAnalysisType(Map::Convexity, 0);
  VEXMathGridOfPoints poles(3, 3);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      poles(i, j) = {20.0 * i, 20.0 * j, i == 1 && j == 1 ? 30.0 : 0};
  const VEXISpecObject_var feature = hand.AddSurface(poles);
  auto* pixels = new unsigned char[6]{255, 0, 0, 0, 0, 255};
  const auto image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(2, 1, 2, pixels));
  RepOf(feature)->SetMaterial(VEXMaterial_var::Take(new VEXMaterial(map, image)));
  // Written as red, green, blue and alpha from the highest byte down.
  const std::set<unsigned> saddle{0xFF0000FF}, both{0x0000FFFF, 0xFF0000FF};
  EXPECT_EQ(Colours(), both);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      poles(i, j).z = 5.0 * (i - 1) * (j - 1);
  {
    // The scope ends before the colours are asked for again.
    const VEXEventScope act;
    VEXBody* body = FindBodyInSpec(feature);
    VEXFace* face = All<VEXFace>(body).at(0);
    const auto* surface = dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
    // Copies, because the surface that owns these knots is the one about to be modified.
    const VEXKnotVector u = *surface->GetKnotVectorU(), v = *surface->GetKnotVectorV();
    VEXIKyCPServices* services = nullptr;
    VEXCreateKyCPServices(services);
    unsigned char report = 1;
    ASSERT_EQ(VEXIKyCPServices_var::Take(services)->ModifySurface(hand.Factory(), VEXKyTopologicalContext(), body, face,
                                                                  poles, &u, &v, nullptr, &report),
              S_OK);
  }
  EXPECT_EQ(Colours(), saddle);
}

// The levels -10, -100, 100 and 10 stand at 0.2, 0.4, 0.6 and 0.8. Radii grow towards the middle,
// where flat joins both signs.
TEST_F(SurfaceColours, SignedRadiiRunRoundTheFlatMiddle) {
  map->SetRadiusMode(1, 0);
  map->SetCurvatureAnalysisType(Map::Greatest, 0);
  map->SetAbsoluteExtremaMode(1);
  SetLevels({-10, -100, 100, 10});
  // Between two levels the place is linear in the radius: 55 is halfway from 100 to 10, so halfway
  // from 0.6 to 0.8.
  EXPECT_NEAR(PlaceOnBall(55), 0.7, 1e-4);
  EXPECT_NEAR(PlaceOnBall(55, -1), 0.3, 1e-4);
  EXPECT_NEAR(PlaceOnBall(10), 0.8, 1e-4);
  EXPECT_NEAR(PlaceOnBall(10, -1), 0.2, 1e-4);
  VEXSurface* flat = hand.Factory()->CreatePlane(VEXMathPlane());
  EXPECT_NEAR(PlaceOn(flat), 0.5, 1e-4) << "between the two greatest radii";
  // Beyond the greatest level the place follows the curvature instead, which stays finite: 100 /
  // 200 is half the way from the flat middle at 0.5 to the level at 0.6.
  EXPECT_NEAR(PlaceOnBall(200), 0.55, 1e-4);
  EXPECT_NEAR(PlaceOnBall(200, -1), 0.45, 1e-4);
  SetLevels({-10, -11, 11, 10});
  EXPECT_NEAR(PlaceOnBall(1, -1), 0.2, 1e-4) << "what is tighter than all levels stays on its side";
  // With an infinite level the flat has a place of its own, 0.6. The option set below moves it to
  // 0.4, the place of -100.
  SetLevels({-10, -100, VEXMathInfinite, 10});
  EXPECT_NEAR(PlaceOn(flat), 0.6, 1e-4);
  map->SetGreenIsFlatOptionMode(1);
  EXPECT_NEAR(PlaceOn(flat), 0.4, 1e-4);
}

// Five levels stand at sixths. The two equal ones leave an interval of no width, which must not
// disturb the others: 20 is at 3/6, and 25 halfway on to 4/6, at 7/12.
TEST_F(SurfaceColours, RadiiHaveTheirLevelsAlsoWhereTwoOfTheseAreOne) {
  map->SetCurvatureAnalysisType(Map::SmallestRadius, 0);
  SetLevels({10, 10, 20, 30, 40}, 3);
  EXPECT_NEAR(PlaceOnBall(20), 0.5, 1e-4);
  EXPECT_NEAR(PlaceOnBall(25), 7 / 12.0, 1e-4);
}

// A ball of radius 10 has the Gaussian curvature 0.01 and the root 0.1. Each set of levels has one
// of these in its middle, so 0.5 comes out only if the right one is looked up.
TEST_F(SurfaceColours, TheGaussianCurvatureIsShownByItsRootInNewComputations) {
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  map->SetSoftwareConfiguration(configuration);
  SetLevels({0.05, 0.1, 0.2});
  EXPECT_NEAR(PlaceOnBall(10), 0.5, 1e-4);
  configuration->SetModificationLevel(ModifSurfCurvMap, 0);
  // Handed over again after the level was lowered, before the map is asked.
  map->SetSoftwareConfiguration(configuration);
  SetLevels({0.005, 0.01, 0.02});
  EXPECT_NEAR(PlaceOnBall(10), 0.5, 1e-4);
}

TEST_F(SurfaceColours, AFaceIsDumpedWhenThatIsAskedFor) {
  // setenv returns 0 on success; the variable was set during static initialisation, before any
  // test ran.
  ASSERT_EQ(requested, 0);
  Show(BRepPrimAPI_MakeSphere(20).Shape());
  const std::string dump = VEXSurfacicDumpController::GetLast().ConvertToChar();
  EXPECT_TRUE(dump.starts_with("TextureCoordinates_")) << dump.substr(0, 200);
  // For a ball of radius 20 the Gaussian curvature is 1 / 400 = 0.0025.
  EXPECT_NE(dump.find("GaussMaxValue = 0.0025"), dump.npos) << dump.substr(0, 200);
  EXPECT_NE(dump.find("Coef3 = 0"), dump.npos);
}

TEST_F(SurfaceColours, AShapeThatComesBackHasItsColoursAgain) {
  const VEXISpecObject_var ball = hand.Add(VEXBodyOf(hand.Factory(), BRepPrimAPI_MakeSphere(30).Shape()));
  // A drawn item counts as coloured when it carries places along the scale.
  const auto isColoured = [this] {
    hand.View()->Draw();
    return std::ranges::any_of(hand.View()->GetCore()->GetDrawnItems(),
                               [](const VEXDrawnItem& item) { return !item.along.empty(); });
  };
  CurvatureColours colours(hand.View());
  colours.Colour(ball);
  EXPECT_TRUE(isColoured());
  {
    // The removal gets a transaction of its own, so that the undo below brings the ball back
    // without also undoing its creation.
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(ball)->remove();
  }
  EXPECT_FALSE(isColoured());
  hand.Undo();
  EXPECT_TRUE(isColoured());
  colours.End(); // without the extremes in the view
  EXPECT_FALSE(isColoured());
}
