/*
 * Times how long the line pictures of surfaces take to follow a change. Patches shows a wavy
 * surface patch by patch and modifies the rep with two shapes in turn; LinesOfABlock does the like
 * for parameter lines on the faces of a rounded box. The number of drawn lines is worked out
 * beforehand and checked before the timing.
 */
#include "Measure.h"
#include "View.h"

#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <cmath>

#include "VEXDriver.h"
#include "VEXKernelBridge.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyMultiPatchSurfaceRep.h"

namespace {

VEXNurbsSurface* MakeWave(VEXGeoFactory* factory, int patches, double height) {
  // A cubic surface with simple inner knots has three poles more each way than patches: 10 patches
  // need 13.
  const int poles = patches + 3;
  VEXMathGridOfPoints grid(poles, poles);
  for (int i = 0; i < poles; ++i)
    for (int j = 0; j < poles; ++j)
      grid(i, j) = {double(View::Side) * i / (poles - 1), double(View::Side) * j / (poles - 1),
                    height * std::sin(i * 0.8) * std::cos(j * 0.9)};
  return factory->CreateNurbsSurface({3, 0, patches}, {3, 0, patches}, 0, grid, nullptr);
}

/// The patches of a surface follow it while a hand moves its control points.
void Patches(benchmark::State& state, const char* path, Limit limit, int patches, std::size_t lines) {
  VEXDriver part;
  const VEXNurbsSurface* shapes[] = {MakeWave(part.Factory(), patches, 5), MakeWave(part.Factory(), patches, 8)};
  auto* display = new VEXKyMultiPatchSurfaceRep(shapes[0], 0x4);
  View view(display);
  const auto modify = [&](int i) {
    const VEXEventScope move;
    display->Modify(shapes[i % 2]);
  };
  // Both shapes are shown and checked once, so that the timed calls switch between two pictures
  // known to be complete.
  for (int i = 0; i < 2; ++i) {
    modify(i);
    Demand(view.Draw() == lines, "lines of patches are missing");
    const auto* last = static_cast<const VEX3DRep*>(display->GetChild(display->GetNbChildren() - 1));
    const VEX3DBoundingSphere& round = last->GetBoundingElement();
    // The sphere around the last child must reach almost to the far edge in x; patches heaped up
    // elsewhere would still give the right number of lines.
    Demand(round.GetCenter().x + round.GetRadius() > 0.99 * View::Side, "the last patch lies elsewhere");
  }
  Measure(state, path, limit, modify);
}
constexpr std::size_t borders = 4, between = 2 * 2; // of a patch: two lines in each direction
void FewPatches(benchmark::State& state) {
  Patches(state, "a surface of 10 x 10 patches shown anew", Milliseconds(16), 10, 10 * 10 * (borders + between));
}
void ManyPatches(benchmark::State& state) { // where each line runs over all
  // Each way, a patch adds one border and two lines between, and a last border closes the surface:
  // 160 * 3 + 1 = 481, so 962 in all. Patch by patch it would be 8 lines each, as in FewPatches.
  Patches(state, "... of 160 x 160 patches", Milliseconds(300), 160, 2 * (160 * 3 + 1));
}
VEX_BENCHMARK(FewPatches);
VEX_BENCHMARK(ManyPatches);

/// Three lines each way inside every face.
void LinesOfABlock(benchmark::State& state) {
  VEXDriver part;
  VEXBody* block;
  {
    const VEXEventScope event;
    const TopoDS_Shape box = BRepPrimAPI_MakeBox(20, 20, 20).Shape();
    BRepFilletAPI_MakeFillet rounded(box);
    // The explorer comes to an edge once for each of its two faces; adding an edge that already
    // has a fillet changes nothing.
    for (TopExp_Explorer edge(box, TopAbs_EDGE); edge.More(); edge.Next())
      rounded.Add(3, TopoDS::Edge(edge.Current()));
    block = VEXBodyOf(part.Factory(), rounded.Shape());
  }
  // Six flat faces, twelve rounded edges and eight corners. Each has two limits and three inner
  // lines in both directions, so 26 * 10 = 260 lines.
  constexpr int faces = 6 + 12 + 8, lines = 2 * (2 + 3);
  auto* net = new VEXKy3DWireSurfaceRep(block, 3, 3, VEXKyWiresAlongLimits, nullptr);
  View view(net);
  Demand(view.Draw() == faces * lines, "lines of the block are missing");
  Measure(state, "parameter lines of a rounded block", Milliseconds(5), [&](int) {
    const VEXEventScope event;
    net->Modify(block, 3, 3, VEXKyWiresAlongLimits);
  });
}
VEX_BENCHMARK(LinesOfABlock);

} // namespace
