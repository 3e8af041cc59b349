#include "Measure.h"
#include "View.h"

#include <cmath>

#include "VEXDriver.h"
#include "VEXKyMultiPatchSurfaceRep.h"

namespace {

constexpr int patches = 10;

VEXNurbsSurface* MakeWave(VEXGeoFactory* factory, double height) {
  constexpr int poles = patches + 3;
  VEXMathGridOfPoints grid(poles, poles);
  for (int i = 0; i < poles; ++i)
    for (int j = 0; j < poles; ++j)
      grid(i, j) = {double(View::Side) * i / (poles - 1), double(View::Side) * j / (poles - 1),
                    height * std::sin(i * 0.8) * std::cos(j * 0.9)};
  return factory->CreateNurbsSurface({3, 0, patches}, {3, 0, patches}, 0, grid, nullptr);
}

/// The patches of a surface follow it while a hand moves its control points.
void PatchesOfASurface(benchmark::State& state) {
  VEXDriver part;
  const VEXNurbsSurface* shapes[] = {MakeWave(part.Factory(), 5), MakeWave(part.Factory(), 8)};
  auto* display = new VEXKyMultiPatchSurfaceRep(shapes[0], 0x4);
  View view(display);
  const auto modify = [&](int i) {
    const VEXEventScope move;
    display->Modify(shapes[i % 2]);
  };
  for (int i = 0; i < 2; ++i) {
    modify(i);
    constexpr int borders = 4, between = 2 * 2; // two lines in each direction
    Demand(view.Draw() == patches * patches * (borders + between), "lines of patches are missing");
    VEXMathBox box;
    shapes[i]->GetBoundingBox(box);
    const auto* last = static_cast<const VEX3DRep*>(display->GetChild(display->GetNbChildren() - 1));
    const VEXMathPointf centre = last->GetBoundingElement().GetCenter();
    Demand(centre.x > 0.9 * View::Side && centre.y > 0.9 * View::Side, "the last patch lies elsewhere");
  }
  Measure(state, "a surface of 10 x 10 patches shown anew", Milliseconds(16), modify);
}
VEX_BENCHMARK(PatchesOfASurface);

} // namespace
