/*
 * Times the dragging of a colour ramp's middle cursor by sending mouse events straight to the
 * ramp's own view.
 */
#include "Measure.h"

#include "VEX2DViewer.h"
#include "VEXDlgWindow.h"
#include "VEXDriver.h"
#include "VEXKyColorRamp.h"

namespace {

/// Each move gives all 1024 colours anew and draws them.
void CursorDragged(benchmark::State& state) {
  const VEXDriver driver;
  VEXDlgWindow window(nullptr, "Panel");
  auto* ramp = new VEXKyColorRamp(0, 1, 0, &window, "Ramp", 0, 0, VEXKyNumberValues);
  ramp->SetMinMaxValues(0, 1, 0);
  auto* viewer = dynamic_cast<VEX2DViewer*>(ramp->GetChildren().front());
  Demand(viewer, "the ramp has no view");
  constexpr float pixelsAUnit = 420 / 1054.f;
  const float x = (510 + 15) * pixelsAUnit, y = 32.5f + 52 * pixelsAUnit; // on the line below the middle cursor
  viewer->UserMouse(0, x, y, 0);
  viewer->UserMouse(1, x, y, 0);
  // Offsets of 20 and 10 pixels take turns, so that successive calls really move the cursor.
  const auto drag = [&](int i) { viewer->UserMouse(0, x + static_cast<float>(i % 2 ? 10 : 20), y, 0); };
  drag(0);
  // Cursor 2 starts at 0.5. Twenty pixels are about 50.2 units, or 0.049 of the 1023 units of the
  // scale, so it must stand near 0.549.
  Demand(std::abs(ramp->GetCursorPosition(2) - (0.5 + 20 / pixelsAUnit / 1023)) < 1e-6, "the cursor stands elsewhere");
  Measure(state, "colour scale: cursor dragged, 1024 colours", Milliseconds(0.3), drag);
  viewer->UserMouse(2, x, y, 0);
}
VEX_BENCHMARK(CursorDragged);

} // namespace
