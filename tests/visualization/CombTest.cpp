/*
 * Checks a comb of teeth standing on sample points, with its labels, envelope, scale, colours and
 * particular points. Fill turns plain numbers into feet and tips, SetState chooses what is shown,
 * and ComputeValuesAndText prepares the labels and particular points before they are read. Texts,
 * Pieces and Lines turn the drawing into short values that can be compared. The items appear from
 * the last tooth to the first, so the expected strings run backwards.
 */
#include "Looks.h"

#include "VEXKy3DCombGP.h"
#include "VEXPqxSettings.h"

namespace {

class CombTest : public Looks {
protected:
  // The unit is a setting shared by the whole process. Without this, the centimetres chosen in one
  // test would reach the labels of the next.
  ~CombTest() override { VEXPqxSettings::SetCurrentUnit("LENGTH", "mm"); }

  VEXKy3DCombGP* ShowComb() {
    auto* comb = new VEXKy3DCombGP("Min", "Max", "min", "max", "turn");
    auto* rep = ShowInPart(new VEX3DCustomRep);
    rep->AddGP(comb, VEXGraphicAttributeSet());
    return comb;
  }
  /// Teeth along Y, ten millimetres apart from a point on.
  static void Fill(VEXKy3DCombGP* comb, const std::vector<double>& values, const VEXMathPoint& first = {}) {
    VEXMathSetOfPointsND feet(3), tips(3);
    // The values {9, 99} give feet at (0, 0) and (10, 0) and tips at (0, 9) and (10, 99), counted
    // from the first point.
    for (std::size_t i = 0; i < values.size(); ++i) {
      feet.AddPoint(first + VEXMathVector(10.0 * i, 0, 0));
      tips.AddPoint(first + VEXMathVector(10.0 * i, values[i], 0));
    }
    const auto [least, greatest] = std::minmax_element(values.begin(), values.end());
    comb->Set(&feet, &tips, VEXMathBox({}, {30, 0, 0}), *least, *greatest, nullptr);
  }
  std::string Texts() {
    viewer.Draw();
    std::string all;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        all += (all.empty() ? "" : "|") + std::string(item.text.ConvertToChar());
    return all;
  }
  /// The teeth, then the pieces of the envelope.
  std::vector<Figure> Pieces() {
    // Lines hold foot and tip in pairs, so the index moves by two. A polyline shares its corners
    // between neighbours, so n corners give n - 1 pieces.
    std::vector<Figure> pieces;
    for (const Figure& teeth : DrawnNow(VEXDrawnItem::Lines))
      for (std::size_t i = 1; i < teeth.size(); i += 2)
        pieces.push_back({teeth[i - 1], teeth[i]});
    for (const Figure& line : Drawn(VEXDrawnItem::Polyline))
      for (std::size_t i = 1; i < line.size(); ++i)
        pieces.push_back({line[i - 1], line[i]});
    return pieces;
  }
  /// The ends of the pieces: X and Y.
  std::string Lines() {
    std::string all;
    // Comparing addresses tells the first end of a piece from the second: a bar goes before a new
    // piece and a blank between its two ends.
    for (const Figure& piece : Pieces())
      for (const VEXMathPoint2D& end : piece)
        all += (&end == &piece.front() ? (all.empty() ? "" : " | ") : " ") + std::to_string(std::lround(end.x)) + "," +
               std::to_string(std::lround(end.y));
    return all;
  }
};

TEST_F(CombTest, StatesChooseWhatIsNamed) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {2, 4, 1, 5, 3});
  // The teeth at both ends count as local minima here, 2 and 3, since their only neighbour is
  // longer. The greatest and least values, 5 and 1, are named as global extremes and are not
  // repeated as local ones.
  const struct {
    unsigned states;
    const char* texts;
  } cases[] = {
      {VEXKyCombGlobalExtremes, "Max=5|Min=1"},
      {VEXKyCombGlobalMinimum, "Min=1"},
      {VEXKyCombGlobalMaximum, "Max=5"},
      {VEXKyCombLocalExtremes, "min=3|max=4|min=2"},
      {VEXKyCombLocalMinima, "min=3|min=2"},
      {VEXKyCombLocalMaxima, "max=4"},
      {VEXKyCombInflections, ""}, // by itself it asks for nothing
  };
  for (const auto& c : cases) {
    comb->SetState(static_cast<int>(c.states | VEXKyCombTeeth), 1);
    comb->ComputeValuesAndText();
    EXPECT_EQ(Texts(), c.texts) << std::hex << c.states;
  }
}

TEST_F(CombTest, EqualTeethHaveOneLabelAndAnInflectionItsTitle) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {2, 2, 2});
  for (const auto& [states, text] : {std::pair(VEXKyCombGlobalExtremes, "Max=2"), {VEXKyCombGlobalMinimum, "Min=2"}}) {
    comb->SetState(states, 1);
    comb->ComputeValuesAndText();
    EXPECT_EQ(Texts(), text);
  }
  Fill(comb, {2, 0, 1});
  for (const int middle : {1, 0}) { // a sign of 0 hides the tooth, not what happens there
    // The sign turns between the second and third tooth, or across the hidden one when the middle
    // is 0. Either way the title has to appear.
    const int signs[] = {1, middle, -1};
    const VEXMathSetOfLongs set(3, signs);
    comb->SetSigns(&set);
    comb->SetState(VEXKyCombInflections | VEXKyCombLocalExtremes, 1);
    comb->ComputeValuesAndText();
    EXPECT_NE(Texts().find("turn"), std::string::npos);
  }
}

TEST_F(CombTest, LabelsFollowTheUnitsOfTheUser) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {0, 20, 0});
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  // The tooth is 20 mm long, thus 2 cm, and its inverse is 0.5 per cm or 0.05 per mm. Taken as a
  // curvature, 20 per mm becomes 200 per cm.
  const struct {
    unsigned states;
    const char* text;
  } cases[] = {
      {VEXKyCombLengths, "Max=2cm"},
      {VEXKyCombLengths | VEXKyCombInverseValues, "Max=0.5cm-1"},
      {VEXKyCombLengths | VEXKyCombInverseValues | VEXKyCombCurvatureUnit, "Max=0.05mm-1"},
      {VEXKyCombCurvatures, "Max=200cm-1"},
  };
  for (const auto& c : cases) {
    comb->SetState(static_cast<int>(c.states | VEXKyCombGlobalMaximum), 1);
    comb->ComputeValuesAndText();
    EXPECT_EQ(Texts(), c.text);
  }
}

TEST_F(CombTest, AnArrowKeepsItsSizeAndTurnsWithItsTooth) {
  const VEXMathPoint point(3, 4, 5);
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {7}, point);
  // Shrinks the tooth to practically nothing, so that foot and tip fall together and both kinds of
  // arrow can be measured from the same point.
  comb->SetScale(1e-9);
  comb->SetState(VEXKyCombGlobalMaximum, 1);
  comb->ComputeValuesAndText();
  FromEverywhere(point, [&] { // at the foot, upwards
    ExpectNear(FirstDrawn(VEXDrawnItem::Polyline), {{0, 0}, {-1.25, 5}, {1.25, 5}, {0, 0}});
    ExpectNear({FirstDrawn(VEXDrawnItem::Writing)[0]}, {{0, 7.5}});
  });
  for (const int side : {1, -1}) { // beyond the tip
    comb->SetState(VEXKyCombGlobalMaximum | VEXKyCombTeeth | (side < 0 ? int(VEXKyCombReversed) : 0), 1);
    FromEverywhere(point, [&] {
      // With teeth shown, the label follows the projected direction of the tooth, and reversing
      // the comb puts it on the opposite side at the same distance.
      const VEXMathPoint2D way = Seen(VEXMathJ);
      ExpectNear({FirstDrawn(VEXDrawnItem::Writing)[0]}, {{7.5 * side * way.x, 7.5 * side * way.y}});
    });
  }
}

TEST_F(CombTest, TeethAreAsLongAsTheirScaleSays) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {9, 99});
  comb->SetState(VEXKyCombTeeth, 1);
  comb->SetScale(0.5);
  // Half of 99 is 49.5 and half of 9 is 4.5; both are rounded up by Lines.
  EXPECT_EQ(Lines(), "10,0 10,50 | 0,0 0,5");
  comb->SetState(VEXKyCombTeeth | VEXKyCombReversed, 1);
  EXPECT_EQ(Lines(), "10,0 10,-50 | 0,0 0,-5");
  comb->SetLogMode(1);
  comb->SetScale(10);
  // The logarithm is taken of the value plus one: 99 gives log 100 = 2 and 9 gives log 10 = 1,
  // each multiplied by the scale of 10. The comb is still reversed, hence the minus.
  EXPECT_EQ(Lines(), "10,0 10,-20 | 0,0 0,-10");

  // A quarter of the 600 pixels for the reference value, at any zoom
  comb->SetState(VEXKyCombTeeth | VEXKyCombAutomaticScale, 1);
  comb->SetReferenceMaxValue(99);
  for (const float zoom : {1.f, 0.01f, 50.f})
    for (const float stretch : {1.f, 3.f}) {
      Camera().SetZoom(zoom);
      Camera().SetStretchRatio(stretch);
      const std::vector<Figure> teeth = Pieces();
      // A quarter of 600 pixels is 150, or 37.5 at four pixels a unit. The logarithm is still on,
      // so 9 reaches half of that and not an eleventh.
      EXPECT_NEAR(teeth.at(0)[1].y, 37.5, 0.1);
      EXPECT_NEAR(teeth.at(1)[1].y, 37.5 / 2, 0.1);
    }
  // Undoes the last zoom and stretch, which would otherwise change the lengths read below. Without
  // a reference value the scale of 10 set earlier applies again.
  Camera() = VEX3DViewpoint();
  comb->SetReferenceMaxValue(0);
  EXPECT_EQ(Lines(), "10,0 10,20 | 0,0 0,10");
}

TEST_F(CombTest, ARadiusAtAStraightPlaceLeavesTheOthersSeen) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {10, 20, VEXMathInfinite, 15, 12});
  comb->Set(10, VEXMathInfinite, nullptr);
  comb->SetState(VEXKyCombTeeth | VEXKyCombAutomaticScale, 1);
  double longest = 0;
  for (const Figure& tooth : Pieces())
    longest = std::max(longest, tooth.at(0).DistanceTo(tooth.at(1)));
  // The scale comes from 20, the greatest finite value. Dividing by the infinite one would leave
  // the other teeth without length.
  EXPECT_NEAR(longest, 37.5, 0.1);
}

TEST_F(CombTest, TheEnvelopeBridgesTeethLeftOutButNoStraightPlace) {
  VEXKy3DCombGP* comb = ShowComb();
  const auto show = [&](const std::vector<double>& values, unsigned states) {
    Fill(comb, values);
    comb->SetState(static_cast<int>(states), 1);
    return Lines();
  };
  // The limit drops the tooth of 99, and the envelope runs straight from the tip at 20,4 to the
  // one at 0,3.
  comb->SetAbsMaxUserDist(50);
  EXPECT_EQ(show({3, 99, 4}, VEXKyCombEnvelope), "20,0 20,4 | 0,0 0,3 | 20,4 0,3"); // closed at both ends
  comb->SetAbsMaxUserDist(VEXMathInfinite);
  EXPECT_EQ(show({3, VEXMathInfinite, 4}, VEXKyCombEnvelope | VEXKyCombTeeth), "20,0 20,4 | 0,0 0,3");
  // With gaps allowed, even the tips of 4 and 5, about ten apart, are not joined. What remains are
  // the closing pieces at both ends.
  EXPECT_EQ(show({3, 30, 4, 5}, VEXKyCombEnvelope | VEXKyCombGapsInEnvelope), "30,0 30,5 | 0,0 0,3"); // 6 is far
  EXPECT_EQ(show({3, 4}, VEXKyCombBaseLine), "10,0 0,0");
  comb->SetResolution(3.5);
  // The tooth of 3 is below the resolution of 3.5 and disappears; the tooth of 4 stays.
  EXPECT_EQ(show({3, 4}, VEXKyCombTeeth | VEXKyCombSmallIsNothing), "10,0 10,4");
}

TEST_F(CombTest, ColoursPaintOrHideSingleTeeth) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {3, 4, 5});
  comb->SetState(VEXKyCombTeeth | VEXKyCombGlobalMaximum, 1);
  comb->ComputeValuesAndText();
  const auto colours = [&] {
    std::string all;
    viewer.Draw();
    // Counts one entry for each tooth in a set of lines, and one for another item if it has
    // exactly two pixels. Arrow heads and texts thus add nothing.
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      for (std::size_t lines = item.kind == VEXDrawnItem::Lines ? item.pixels.size() / 2 : item.pixels.size() == 2;
           lines > 0; --lines) {
        unsigned r, g, b, a;
        item.attributes.GetColorRGBA(r, g, b, a);
        all += " " + (item.attributes.GetColor() == 255 ? std::to_string(r) + "/" + std::to_string(a)
                                                        : std::to_string(item.attributes.GetColor()));
      }
    return all;
  };
  EXPECT_EQ(colours(), " 247 247 247 244"); // the last one is drawn again for its label
  // The first byte is red, 16 and 32 here. A last byte of 0 hides the third tooth together with
  // its labelled copy, while 0x80 is drawn opaque.
  const unsigned borrowed[] = {0x10000080, 0x20000080, 0x30000000};
  comb->SetColor(borrowed);
  comb->ComputeValuesAndText();
  EXPECT_EQ(colours(), " 32/255 16/255");
  const int few = 0x40000080;
  const VEXMathSetOfLongs set(1, &few);
  // Applies to the teeth for which the set has no colour. The set has one, so the second and third
  // tooth take 80 and the first keeps 64.
  comb->SetGlobalColor(0x500000FF);
  comb->SetColor(&set);
  comb->ComputeValuesAndText();
  EXPECT_EQ(colours(), " 80/255 80/255 64/255 244");
}

TEST_F(CombTest, ItCanBeHitOnlyWhenItIsToldSo) {
  VEXKy3DCombGP* comb = ShowComb();
  Fill(comb, {20, 30});
  comb->SetState(VEXKyCombTeeth, 1);
  // The first tooth rises 20 units, or 80 pixels, from the middle of the window, so 40 pixels up
  // lies on it.
  EXPECT_TRUE(viewer.Pick(400, 300 - 40).empty());
  comb->SetState(VEXKyCombTeeth | VEXKyCombPickable, 1);
  EXPECT_FALSE(viewer.Pick(400, 300 - 40).empty());
}

TEST_F(CombTest, ParticularPointsAreFoundOnceForEachSetOfSamples) {
  VEXKy3DCombGP* comb = ShowComb();
  VEXMathSetOfPointsND *minima, *maxima, *least, *greatest, *inflections;
  // The digits stand for minima, maxima, least, greatest and inflections, in that order, and a
  // dash for a set that does not exist.
  const auto counts = [&] {
    comb->GetParticularValues(minima, maxima, least, greatest, inflections);
    std::string all;
    for (const VEXMathSetOfPointsND* set : {minima, maxima, least, greatest, inflections})
      all += set ? std::to_string(set->GetNumberOfPoints()) : "-";
    return all;
  };
  EXPECT_EQ(counts(), "-----");
  Fill(comb, {2, 4, 1, 5, 3});
  comb->SetState(VEXKyCombLocalExtremes, 1);
  viewer.Draw(); // changes nothing
  comb->ComputeValuesAndText();
  comb->ComputeValuesAndText();
  EXPECT_EQ(counts(), "21110");
  VEXMathPoint point;
  // The point recorded is the foot of the second tooth, not its tip at (10, 4, 0).
  maxima->GetPoint(0, point);
  EXPECT_EQ(point, VEXMathPoint(10, 0, 0));
  Fill(comb, {2, 4, 1});
  comb->ComputeValuesAndText();
  // New samples add to the points found before. The 2 is one more local minimum, 1 and 4 are one
  // more least and greatest, and the local maxima stay at one, since 4 is now the greatest.
  EXPECT_EQ(counts(), "31220");
  comb->Set(nullptr, nullptr, VEXMathBox(), 0, 0, static_cast<const unsigned*>(nullptr));
  EXPECT_EQ(counts(), "-----");
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
}

} // namespace
