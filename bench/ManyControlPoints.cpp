/*
 * Checks and times two actions on 10,000 things: a pick in a viewer, and a change to a selection.
 * The first builds a grid of small triangles, projects the centre of one to a pixel and picks
 * there. The second adds an element to a full set and takes it out again.
 */
#include "Measure.h"

#include "VEX3DBagRep.h"
#include "VEX3DCustomRep.h"
#include "VEX3DFaceGP.h"
#include "VEXDriver.h"
#include "VEXSO.h"

namespace {

/// A pick among 10,000 control points, each a rep of its own with a small face.
void PickAControlPoint(benchmark::State& state) {
  VEXDriver driver;
  VEXVizViewer* viewer = driver.View()->GetCore();
  auto* all = new VEX3DBagRep;
  const float radius = 0.4f;
  std::vector<VEXRep*> points;
  // Point i stands in column i % 100 and row i / 100, one unit from the next, so 777 is at (77,
  // 7). With a radius of 0.4 the triangles of neighbours don't touch.
  for (int i = 0; i < 10'000; ++i) {
    const float x = static_cast<float>(i % 100), y = static_cast<float>(i / 100);
    const float corners[] = {x - radius, y - radius, 0, x + radius, y - radius, 0, x, y + radius, 0};
    const float normal[] = {0, 0, 1};
    // Indices count floats, not corners: the second corner begins at 3, the third at 6.
    const int triangle[] = {0, 3, 6};
    auto* point = new VEX3DCustomRep;
    point->AddGP(new VEX3DFaceGP(corners, 9, normal, 3, triangle, 1), VEXGraphicAttributeSet());
    point->SetBoundingElement({{x, y, 0}, radius});
    all->AddChild(point);
    points.push_back(point);
  }
  viewer->AddRep(all);
  viewer->Reframe();
  float width = 0, height = 0;
  viewer->GetGraphicSize(width, height);
  const auto pixelOf = [&](int i) {
    VEXMathPoint2Df at;
    viewer->GetMain3DViewpoint()->ComputePixelFromModel(VEXMathPoint(i % 100, i / 100, 0), width, height,
                                                        viewer->GetMMInSupportUnit(), at.x, at.y, 1);
    return at;
  };
  // The remainder keeps any run number within the grid. As 37 and 10,000 share no factor, the
  // timed picks, 37 apart, reach every point before one comes again.
  const auto pick = [&](int i) {
    const VEXMathPoint2Df at = pixelOf(i % 10'000);
    return viewer->Pick(at.x, at.y);
  };
  for (int i = 0; i < 10'000; i += 777)
    Demand(!pick(i).empty() && pick(i).front().reps.back() == points[static_cast<std::size_t>(i)],
           "another point was picked");
  Measure(state, "a pick among 10,000 control points", Milliseconds(2),
          [&](int i) { benchmark::DoNotOptimize(pick(37 * i)); });
  all->Destroy();
}
VEX_BENCHMARK(PickAControlPoint);

/// One element more in a selection of 10,000.
void AddToALargeSelection(benchmark::State& state) {
  const auto makePath = [] {
    return VEXPathElement_var::Take(new VEXPathElement(VEXBaseUnknown_var::Take(new VEXPathElement)));
  };
  const auto set = VEXSO_var::Take(new VEXSO);
  for (int i = 0; i < 10'000; ++i)
    set->AddElement(makePath());
  Demand(set->GetSize() == 10'000 && set->IsMember(set->GetElement(5'000)), "members are missing");
  const VEXPathElement_var more = makePath();
  // Adding and removing are timed as a pair, so each call finds the same 10,000 elements. The new
  // element is made beforehand and its creation isn't counted.
  Measure(state, "one more among 10,000 selected elements", Milliseconds(0.05), [&](int) {
    set->AddElement(more);
    set->RemoveElement(more);
  });
}
VEX_BENCHMARK(AddToALargeSelection);

} // namespace
