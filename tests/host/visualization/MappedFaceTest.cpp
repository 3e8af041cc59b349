/*
 * Checks that a mapping operator and a small image colour the corners of a face, both in the drawn
 * items and in the SVG picture. The fixture has one image, one mapping and one material, which the
 * reps of a test share. A test changes a rep, the mapping or the material, then draws and reads
 * the colours back. The mapping counts its calls, which tells fresh coordinates from those used
 * again.
 */
#include <sstream>

#include "Scene.h"

namespace {

/// Colours run along X from `low` to `high`; it counts the faces that it sees.
class AlongX : public VEXClass<AlongX, VEXMappingOperator> {
public:
  using VEXMappingOperator::ComputeTextureCoordinates;
  // Writes the first of three floats per point and leaves the other two as they came. With limits
  // -5 and 5, x = -5 gives 0 and x = 5 gives 1.
  void ComputeTextureCoordinates(const float* vertices, int count, const float*, int, const float* uvs, int uvCount,
                                 float* out) const override {
    ++faces;
    hadParameters = uvs && uvCount == count;
    for (int i = 0; i < count; ++i)
      out[3 * i] = (vertices[3 * i] - low) / (high - low);
  }
  int NeedUVMesh() const override { return 1; }

  float low = -5, high = 5;
  // Mutable because the const method above writes it.
  mutable int faces = 0;
  mutable bool hadParameters = false;
};

class MappedFaceTest : public Scene {
protected:
  MappedFaceTest() {
    // Four pixels in one row, three bytes each; the first and the last are what the corners of a
    // square get.
    auto* pixels = new unsigned char[12]{255, 0, 0, 0, 255, 0, 0, 0, 255, 9, 9, 9};
    image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(4, 1, 2, pixels));
    mapping = VEXVar<AlongX>::Take(new AlongX);
    material = VEXMaterial_var::Take(new VEXMaterial(mapping, image));
  }
  VEXSurfacicRep* Face(VEXMathPointf at) {
    auto* rep = new VEXSurfacicRep;
    auto* face = Square(at);
    const float uvs[8] = {};
    face->SetUVs(uvs);
    rep->AddGeomFace(face);
    return Show(rep);
  }
  // Draws before it reads, so the colours belong to the present state. They are empty for a face
  // without a mapped image, and `at` throws if there is no such item.
  std::vector<unsigned> Colours(std::size_t item = 0) {
    viewer.Draw();
    return viewer.GetDrawnItems().at(item).colors;
  }
  std::string Picture() {
    std::ostringstream svg;
    viewer.Draw();
    viewer.WriteSvg(svg);
    return svg.str();
  }

  VEXVar<VEXPixelImage> image;
  VEXVar<AlongX> mapping;
  VEXMaterial_var material;
};

// Follows the corner order of Square: x is -5, 5, 5, -5, so the first colour stands at both ends
// of the list.
const std::vector<unsigned> lowToHigh{0xFF0000FF, 0x090909FF, 0x090909FF, 0xFF0000FF};

TEST_F(MappedFaceTest, EachPointHasItsPlaceInTheImage) {
  VEXSurfacicRep *rep = Face({}), *other = Face({20, 0, 0});
  EXPECT_TRUE(Colours().empty());
  rep->SetMaterial(material);
  EXPECT_EQ(Colours(), lowToHigh);
  EXPECT_TRUE(Colours(1).empty());
  EXPECT_TRUE(mapping->hadParameters);
  EXPECT_EQ(mapping->faces, 1) << "once for both drawings";
  other->SetMaterial(material);
  rep->SetMaterial(nullptr);
  EXPECT_TRUE(Colours().empty());
  EXPECT_EQ(Colours(1).size(), 4u);
}

TEST_F(MappedFaceTest, AHighlightedFaceKeepsItsColoursAndHasALitBorder) {
  VEXSurfacicRep* rep = Face({});
  const auto cell = VEXBaseUnknown_var::Take(new VEXBaseUnknown);
  rep->GeomFace(0)->SetModelObject(cell);
  rep->AddGeomElt(Segment({-5, -5, 0}, {5, -5, 0}), VEXSurfacicRep::FaceBorder);
  rep->SetMaterial(material);
  // Counts points, not lines: the one border segment gives 2.
  const auto litLines = [this] {
    int points = 0;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind != VEXDrawnItem::Faces && item.attributes.IsHighlight())
        points += static_cast<int>(item.pixels.size());
    return points;
  };
  rep->SetHighlightMode(1);
  EXPECT_EQ(Colours(), lowToHigh);
  EXPECT_EQ(litLines(), 2);
  rep->SetHighlightMode(0);
  rep->HighlightObject(cell, 1); // the face alone
  EXPECT_EQ(Colours(), lowToHigh);
  EXPECT_EQ(litLines(), 8);
}

TEST_F(MappedFaceTest, ColoursFollowAtOnceWhenTheirMappingChanges) {
  VEXSurfacicRep *rep = Face({}), *hidden = Face({});
  for (VEXSurfacicRep* each : {rep, hidden})
    each->SetMaterial(material);
  Colours();
  hidden->SetShowMode(1);
  mapping->faces = 0;
  mapping->low = 5, mapping->high = -5;
  mapping->SendMaterialNotification(1);
  // Read before the next drawing: the notification itself has the shown rep mapped again, while
  // the hidden one waits until it is shown.
  EXPECT_EQ(mapping->faces, 1);
  // With the limits swapped, x = -5 gives (-5 - 5) / (-5 - 5) = 1, the last colour.
  EXPECT_EQ(Colours(), (std::vector<unsigned>{0x090909FF, 0xFF0000FF, 0xFF0000FF, 0x090909FF}));
  hidden->SetShowMode(0);
  Colours();
  EXPECT_EQ(mapping->faces, 2);
}

TEST_F(MappedFaceTest, ARepBuiltAnewIsPaintedToo) {
  VEXSurfacicRep* rep = Face({});
  rep->SetMaterial(material);
  Colours();
  auto* now = new VEXSurfacicRep;
  now->AddGeomFace(Square({}));
  // The new rep gets no material of its own here, so its colours show that it took over that of
  // the old one. The count of 2 is one mapping for each rep.
  now->TakePlaceOf(rep);
  Show(now);
  EXPECT_EQ(Colours(), lowToHigh);
  EXPECT_EQ(mapping->faces, 2);
}

TEST_F(MappedFaceTest, AnEndedMappingLeavesThePlainFace) {
  VEXSurfacicRep* rep = Face({});
  rep->SetMaterial(material);
  Colours();
  mapping->AddRef(); // for the test
  mapping->Destroy();
  EXPECT_TRUE(Colours().empty());
  AlongX passing;
  rep->SetMaterial(VEXMaterial_var::Take(new VEXMaterial(&passing, image)));
  EXPECT_EQ(Colours(), lowToHigh);
}

TEST_F(MappedFaceTest, PlacesOutsideTheImageHaveTheColoursOfItsEnds) {
  // The division gives minus infinity for x = -5 and plus infinity for x = 5, which must end at
  // the first and the last pixel.
  mapping->low = 0, mapping->high = 0; // infinite
  Face({})->SetMaterial(material);
  EXPECT_EQ(Colours(), lowToHigh);
  EXPECT_NE(Picture(), "");
}

/// Between two points that have the first and the last colour lie all the others.
TEST_F(MappedFaceTest, ThePictureShowsTheImageAcrossATriangle) {
  Face({})->SetMaterial(material);
  Camera().SetZoom(10);
  const std::string svg = Picture();
  const std::size_t start = svg.find("gradientUnits"), end = svg.find("</linearGradient>", start);
  // Covers both searches: if the first finds nothing, the second starts at npos and finds nothing
  // either.
  ASSERT_NE(end, svg.npos);
  const std::string gradient = svg.substr(start, end - start);
  EXPECT_NE(gradient.find("<stop stop-color=\"#"), gradient.npos);
  for (const char* at : {"\"0.25\"", "\"0.5\"", "\"0.75\"", "\"1\""})
    EXPECT_NE(gradient.find(at), gradient.npos) << gradient;
}

} // namespace
