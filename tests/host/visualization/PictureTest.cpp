/*
 * Checks the SVG picture and the ordering of surfaces behind it. The first tests draw a small
 * scene, write it as text and look in that text for pieces of a line, lengths, colours or the
 * order of elements, since SVG paints later elements over earlier ones. The last ones give
 * triangles straight to VEXHiddenSurfaces and compare its painting order with a plain depth test
 * for each pixel. Smaller depth is nearer there, unlike z in the scenes.
 */
#include <random>
#include <sstream>

#include "Scene.h"
#include "VEX3DAnnotationTextGP.h"
#include "VEXHiddenSurfaces.h"
#include "VEXSvgPaint.h"

namespace {

class PictureTest : public Scene {
protected:
  /// How many pieces there are of the only line in the picture.
  int CountPieces() {
    // A path begins each separate piece with an M, so the count of that letter in the data of the
    // first unfilled path is the count of pieces. Without such a path the result is 0.
    std::ostringstream svg;
    viewer.Draw();
    viewer.WriteSvg(svg);
    const std::string text = svg.str();
    const std::size_t end = text.find("\" fill=\"none\""), start = text.rfind("d=\"", end);
    return end == text.npos ? 0 : static_cast<int>(std::count(text.begin() + start, text.begin() + end, 'M'));
  }
};

TEST_F(PictureTest, AFaceHidesTheLineBehindItAndNoneThatRestsOnIt) {
  auto* line = Show(new RepOf(Segment({-9, 0, -30}, {9, 0, -30})));
  EXPECT_EQ(CountPieces(), 1);
  for (const VEXProjectionType type : {VEXParallelProjection, VEXConicProjection}) {
    Camera().SetProjectionType(type);
    VEXRep* face = Show(new RepOf(Square({0, 0, -20})));
    // The line reaches from -9 to 9 and the face from -5 to 5, which leaves one piece on either
    // side.
    EXPECT_EQ(CountPieces(), 2);
    line->SetMatrix(VEX4x4Matrix(VEXMathTransformation(VEXMathVector(0, 0, 10)))); // into the plane of the face
    EXPECT_EQ(CountPieces(), 1);
    // Puts the line back behind the plane, and the next statement takes the face out of the
    // viewer, so that the second projection starts from the same scene. The face itself ends with
    // the fixture.
    line->SetMatrix(VEX4x4Matrix());
    viewer.RemoveRep(face);
  }
}

TEST_F(PictureTest, NothingHidesAnInteractiveSet) {
  // The second argument is the layer. In layer 0 the square, which is nearer, would cut this line
  // in two.
  Show(new RepOf(Segment({-9, 0, -30}, {9, 0, -30})), 1);
  Show(new RepOf(Square({})));
  EXPECT_EQ(CountPieces(), 1);
}

TEST_F(PictureTest, ATextFillsTheBoxBehindItWhateverTheFont) {
  Show(new RepOf(new VEX3DAnnotationTextGP({}, "Max=0.01mm-1", VEXMiddleCenter, 0, 1)));
  viewer.Draw();
  const std::vector<VEXMathPoint>& box = viewer.GetDrawnItems().at(0).pixels;
  std::ostringstream svg;
  viewer.WriteSvg(svg);
  const std::string attribute = "textLength=\"";
  const std::size_t at = svg.str().find(attribute);
  ASSERT_NE(at, std::string::npos);
  // The attribute makes a reader of SVG fit the text to the given length, so it must equal the
  // width of the box, here the distance between two of its corners. The conversion stops at the
  // closing quote.
  EXPECT_NEAR(std::stod(svg.str().substr(at + attribute.size())), box.at(2).x - box.at(1).x, 0.01);
}

TEST_F(PictureTest, ALabelHidesTheLineBehindIt) {
  // Shown before the line, so the order of showing alone would paint the line over the label.
  Show(new RepOf(new VEX3DAnnotationTextGP({}, "Tangent", VEXMiddleCenter, 0, 1)));
  Show(new RepOf(Segment({-9, 0, 0}, {9, 0, 0})));
  viewer.Draw();
  std::ostringstream svg;
  viewer.WriteSvg(svg);
  EXPECT_GT(svg.str().find("Tangent"), svg.str().find("\" fill=\"none\""));
}

/// As a copy and its original do.
TEST_F(PictureTest, OfFacesThatCoincideTheHighlightedOneIsSeen) {
  const auto colour = [this] {
    std::ostringstream svg;
    viewer.Draw();
    viewer.WriteSvg(svg);
    // The leading space keeps `stop-color` and the like from matching. The seven characters are a
    // hash sign and six digits.
    const std::string text = svg.str(), attribute = " color=\"";
    return text.substr(text.find(attribute) + attribute.size(), 7);
  };
  VEXRep* const squares[] = {Show(new RepOf(Square({}))), Show(new RepOf(Square({})))};
  const std::string usual = colour();
  // Each square has its turn, so the result cannot hang on which of the two was shown first.
  for (VEXRep* square : squares) {
    square->SetHighlightMode(1);
    EXPECT_NE(colour(), usual);
    square->SetHighlightMode(0);
  }
}

/// The lightest grey that people read on white has the parts 0x76.
TEST(ReadableColourTest, ATextIsDarkerWhereItsGroundIsLight) {
  constexpr VEXColour white{255, 255, 255}, dark{38, 50, 56}, readable{0x76, 0x76, 0x76}, pale{0x77, 0x77, 0x77};
  EXPECT_EQ(VEXReadableColour(readable, white), readable);
  // One step lighter than the limit is already darkened, and below the limit itself; on the dark
  // ground the same grey stays as it is.
  EXPECT_LT(VEXReadableColour(pale, white).red, readable.red);
  EXPECT_EQ(VEXReadableColour(pale, dark), pale);
  const VEXColour amber = VEXReadableColour({255, 193, 7}, white);
  EXPECT_LT(amber.red, 200);
  EXPECT_GT(amber.red, 3 * amber.blue); // of the same hue
}

/// Paints triangles one after the other, or each where it is the nearest, and tells what is on top at each spot.
std::vector<int> Paint(const std::vector<VEXScreenTriangle>& triangles, int size, bool byDepth) {
  // The result has one entry per pixel, row by row: the item on top, or -1 where no triangle lies.
  std::vector<int> top(size * size, -1);
  std::vector<double> depths(size * size, 1e9);
  for (const VEXScreenTriangle& triangle : triangles) {
    const auto& [a, b, c] = triangle.corners;
    // Twice the signed area. The sign cancels in `u` and `v`, so corners may run either way round.
    const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    for (int i = 0; i < size * size; ++i) {
      // Samples the centre of the pixel; a triangle that covers no centre leaves no trace.
      const double x = i % size + 0.5, y = i / size + 0.5;
      const double u = ((x - a.x) * (c.y - a.y) - (c.x - a.x) * (y - a.y)) / area;
      const double v = ((b.x - a.x) * (y - a.y) - (x - a.x) * (b.y - a.y)) / area;
      const double depth = a.z + u * (b.z - a.z) + v * (c.z - a.z);
      // At equal depth the later triangle wins, as it does without the depth test.
      if (u < 0 || v < 0 || u + v > 1 || (byDepth && depth > depths[i]))
        continue;
      depths[i] = depth;
      top[i] = triangle.item;
    }
  }
  return top;
}

TEST(HiddenSurfacesTest, AFineMeshHasNoMoreTrianglesThanPixels) {
  constexpr int size = 30, fineness = 4, mesh = 0, hair = 1;
  // Cells are a quarter of a pixel wide, so the mesh has 120 * 120 * 2 = 28800 triangles for 900
  // pixels. Its depth stays within -3 and 3.
  const auto corner = [](int i, int j) {
    return VEXMathPoint(double(i) / fineness, double(j) / fineness, 3 * std::sin(0.4 * i) * std::cos(0.3 * j));
  };
  for (const bool isTranslucent : {false, true}) {
    std::vector<VEXScreenTriangle> triangles;
    for (int i = 0; i < size * fineness; ++i)
      for (int j = 0; j < size * fineness; ++j) {
        triangles.push_back({{corner(i, j), corner(i + 1, j), corner(i + 1, j + 1)}, {}, mesh, isTranslucent});
        triangles.push_back({{corner(i, j), corner(i + 1, j + 1), corner(i, j + 1)}, {}, mesh, isTranslucent});
      }
    // In front of the mesh at depth -9, but between the rows of pixel centres at 5.5 and 6.5.
    // Thinning by centres alone would lose it, yet it must be painted.
    const std::array<VEXMathPoint, 3> betweenPixels = {{{5, 5.6, -9}, {25, 5.6, -9}, {25, 5.9, -9}}};
    triangles.push_back({betweenPixels, {}, hair});
    const VEXHiddenSurfaces surfaces(triangles, size, size);
    EXPECT_LE(std::ranges::count(surfaces.GetPainted(), mesh, &VEXScreenTriangle::item), size * size);
    EXPECT_EQ(std::ranges::count(surfaces.GetPainted(), hair, &VEXScreenTriangle::item), 1);
  }
}

TEST(HiddenSurfacesTest, PaintingInOrderShowsWhatIsInFrontEvenWhereFacesCross) {
  constexpr int size = 120;
  // A fixed seed gives the same scenes at each run.
  std::mt19937 random(7);
  std::uniform_real_distribution<double> anywhere(-20, size + 20);
  // Corners may lie outside the picture and their depths overlap, so triangles cross and no order
  // of whole triangles need be right. Comparing items rather than triangles lets one triangle be
  // painted in several pieces.
  for (int scene = 0; scene < 10; ++scene) {
    std::vector<VEXScreenTriangle> triangles(14);
    for (std::size_t i = 0; i < triangles.size(); ++i) {
      triangles[i].item = static_cast<int>(i);
      for (VEXMathPoint& corner : triangles[i].corners)
        corner = {anywhere(random), anywhere(random), anywhere(random)};
    }
    const std::vector<int> seen = Paint(triangles, size, true);
    const std::vector<int> painted = Paint(VEXHiddenSurfaces(triangles, size, size).GetPainted(), size, false);
    int wrong = 0;
    for (int i = 0; i < size * size; ++i)
      wrong += seen[i] != painted[i];
    // Allows fewer than 14400 / 100 = 144 differing pixels in each scene.
    EXPECT_LT(wrong, size * size / 100) << "scene " << scene; // borders and crossings, a pixel wide
  }
}

} // namespace
