/*
 * Times the redraw of a view while its camera swings round a fixed field of surfaces. The field is
 * laid out once; a step only sets new directions and draws. One step runs before the check, so
 * that there are drawn items to count.
 */
#include "Measure.h"

#include <cmath>

#include "VEX3DViewpoint.h"
#include "VEXDriver.h"
#include "VEXViewer.h"

namespace {

/// A view of 1200 by 900 pixels is turned over 200 wavy surfaces of 20 by 20 control points.
void TurnedView(benchmark::State& state) {
  constexpr int surfaces = 200, inRow = 20, along = 20;
  VEXDriver driver(1200, 900);
  for (int k = 0; k < surfaces; ++k) {
    // Surface 45 stands in column 5 and row 2, from (1100, 440). Each is 190 wide, which leaves
    // gaps of 30.
    VEXMathGridOfPoints poles(along, along);
    for (int i = 0; i < along; ++i)
      for (int j = 0; j < along; ++j)
        poles(i, j) = {220. * (k % inRow) + 10 * i, 220. * (k / inRow) + 10 * j,
                       12 * std::sin(i * 0.5 + k) * std::cos(j * 0.6)};
    driver.AddSurface(poles, 3, 3);
  }
  driver.Look({1, 1, -1}, {0, 0, 1});
  VEX3DViewpoint& camera = *driver.View()->GetMain3DViewpoint();
  const auto turn = [&](int i) {
    const float angle = 0.01f * static_cast<float>(i % 100);
    camera.SetDirections({std::cos(angle), std::sin(angle), -1}, {0, 0, 1});
    driver.View()->Draw();
  };
  turn(1);
  const auto& items = driver.View()->GetCore()->GetDrawnItems();
  Demand(std::count_if(items.begin(), items.end(),
                       [](const VEXDrawnItem& item) { return item.kind == VEXDrawnItem::Faces; }) >= surfaces,
         "surfaces are missing");
  Measure(state, "a view turned over 200 surfaces of 20 x 20 control points", Milliseconds(16), turn);
}
VEX_BENCHMARK(TurnedView);

} // namespace
