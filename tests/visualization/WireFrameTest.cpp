#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKy3DWireSurfaceVisuRep.h"

namespace {

class WireFrameTest : public Looks {
protected:
  VEXNurbsSurface* Sheet() { // flat, 3 by 1 patches of 10
    VEXMathGridOfPoints poles(4, 2);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j, {10. * i, 10. * j, 0});
    return hand.Factory()->CreateNurbsSurface(VEXKnotVector(1, 0, 3), VEXKnotVector(1), 0, poles, nullptr);
  }
  VEXDriver hand;
};

TEST_F(WireFrameTest, LinesRunAlongLimitsOrKnotsWithOthersBetween) {
  const struct {
    int isoU, isoV, mode, plain, byChoice;
  } cases[] = {{0, 0, 1, 4, 4},    {2, 1, 1, 7, 7},   {1, 0, 2, 9, 9},
               {-1, -1, 2, 6, 14}, {-5, -7, 1, 4, 4}, {0, 0, 0, 4, 0}};
  for (const auto& c : cases) {
    const auto mode = static_cast<VEXKy3DWireSurfaceMode>(c.mode);
    auto* plain = Show(new VEXKy3DWireSurfaceRep(Sheet(), nullptr, c.isoU, c.isoV, mode, nullptr));
    auto* byChoice = Show(new VEXKy3DWireSurfaceVisuRep(hand.Factory(), Sheet(), nullptr, c.isoU, c.isoV, mode, 2, 1));
    EXPECT_EQ(plain->GetNbChildren(), c.plain) << c.isoU << c.isoV << c.mode;
    EXPECT_EQ(byChoice->GetNbChildren(), c.byChoice) << c.isoU << c.isoV << c.mode;
  }
}

TEST_F(WireFrameTest, AColourShowsAtOnceAndLineTypesWithTheNextChange) {
  auto* frame =
      Show(new VEXKy3DWireSurfaceVisuRep(hand.Factory(), Sheet(), nullptr, 1, 0, VEXKyWiresAlongLimits, 3, 4));
  const auto look = [&] {
    viewer.Draw();
    std::string types;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      types += std::to_string(item.attributes.GetLineType()) + (item.attributes.GetColor() == 241 ? "" : "x");
    return types;
  };
  EXPECT_EQ(look(), "4x3x4x4x4x");
  VEXGraphicAttributeSet green;
  green.SetColor(241);
  frame->SetTypeLnAttribute(1, 2);
  frame->SetGraphicAttributeSet(green);
  EXPECT_EQ(look(), "43444");
  frame->Modify(Sheet(), nullptr, 1, 0, VEXKyWiresAlongLimits);
  EXPECT_EQ(look(), "12111");
}

} // namespace
