/*
 * Shows that displays built from a part can still be modified, drawn and picked after the part is
 * gone. Each round builds a grid, a wire frame, a segmented body and a comb, ends the part in one
 * of three ways, and only then changes the displays. That order is the point of the test: anything
 * a display still needs from the part would be missed after the end.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKy3DCombGP.h"
#include "VEXKy3DCrossRep.h"
#include "VEXKy3DGridRep.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyMultiSegmentBodyRep.h"

namespace {

/// Displays of a part that somebody else shows and goes on changing.
TEST_F(Looks, DisplaysOutliveTheirPart) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {0, 30, 0}, {30, 0, 0}, {30, 30, 9}};
  VEXMathGridOfPoints net(2, 2);
  for (int i = 0; i < 4; ++i)
    net.SetPoint(i / 2, i % 2, corners[i]);
  VEXMathSetOfPointsND feet(3), tips(3);
  for (const VEXMathPoint& corner : corners) {
    feet.AddPoint(corner);
    // The teeth are 1, 1, 31 and 31 long, which matches the least and greatest values given to the
    // comb below.
    tips.AddPoint(corner + VEXMathVector(0, 0, corner.x + 1));
  }
  const std::function<void(std::unique_ptr<VEXDriver>&)> ends[] = {
      [](auto& hand) { hand->CloseView(); }, [](auto& hand) { hand->CloseEditor(); }, [](auto& hand) { hand.reset(); }};
  for (const auto& end : ends) {
    auto hand = std::make_unique<VEXDriver>();
    VEXBody* body = FindBodyInSpec(hand->AddSurface(net));
    auto* grid = Show(new VEXKy3DGridRep(net, 5));
    auto* frame = Show(new VEXKy3DWireSurfaceRep(body, 1, 1, VEXKyWiresAlongKnots, nullptr));
    auto* pieces = Show(new VEXKyMultiSegmentBodyRep(body, 0x20C, 1));
    auto* comb = new VEXKy3DCombGP("Min", "Max", "min", "max", "turn");
    Show(new VEX3DCustomRep)->AddGP(comb, VEXGraphicAttributeSet());
    comb->Set(&feet, &tips, {}, 1, 31, static_cast<const unsigned*>(nullptr));
    comb->SetState(VEXKyCombLengths | VEXKyCombGlobalExtremes, 1);
    end(hand);
    grid->Modify(net);
    comb->ComputeValuesAndText();
    // The two types have no common type that the list could deduce, so both are cast to the base
    // that has SetColor.
    for (VEXRep* rep : {static_cast<VEXRep*>(frame), static_cast<VEXRep*>(pieces)})
      rep->SetColor(241);
    viewer.Draw();
    EXPECT_TRUE(IsHit(0, 4)); // the area around a corner
    EXPECT_GT(Drawn(VEXDrawnItem::Polyline).size(), 8u);
  }
}

} // namespace
