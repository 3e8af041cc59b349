/*
 * Times how a change of one surface reaches the features built on it while many others stand by.
 * Each follower has a line as its body, built by a function that reads two corners of the surface.
 * Moving a corner and announcing the change must update each follower once; this is compared with
 * updating the followers directly.
 */
#include "Measure.h"

#include "VEXCrvLimits.h"
#include "VEXTopCreation.h"
#include "WavySurface.h"

namespace {

constexpr int Followers = 400, Features = 2000;

/// The line between two corners of the surface that a feature stands on.
void BuildChord(VEXSpecObject& feature) {
  const VEXNurbsSurface* surface = VEXVar<VEXNurbsSurface>(feature.GetInputs().front());
  VEXMathPoint start, end;
  // Control points are counted from 1, so these are opposite corners.
  surface->GetOneControlPoint(1, 1, start);
  surface->GetOneControlPoint(ControlPointsAlong, ControlPointsAlong, end);
  VEXGeoFactory* factory = feature.GetPartContainer()->GetGeoFactory();
  VEXTopData data;
  VEXLine* line = factory->CreateLine(start, end);
  // The limits run from 0 to the distance between the corners, as the parameter of the line is a
  // length from its start.
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(start.DistanceTo(end))));
  VEXEdgeOperator edge(factory, &data, line);
  edge.Run();
  factory->Remove(line);
  feature.SetBody(edge.GetResult());
}

/// A control point moves on a surface that 400 of 2,000 features stand on, against updating these 400 alone.
void ManyFeatures(benchmark::State& state) {
  WavySurface scene;
  VEXPartContainer& part = *scene.driver.Document()->GetPartContainer();
  VEXStartUp& type = VEXStartUp::Declare("Chord", "Bench.feat").Attribute("Surface", 23, 1).Build(BuildChord);
  std::vector<VEXSpecObject_var> followers;
  // The surface is itself a feature, hence one less here. Every fifth number (2000 / 400) gives a
  // follower, which makes 400 of them and 1,599 curves that don't depend on the surface.
  for (int i = 0; i < Features - 1; ++i)
    if (i % (Features / Followers) == 0) {
      followers.push_back(part.Create(type, "Chord"));
      followers.back()->GetAttribute("Surface")->values = {scene.feature};
      followers.back()->Update();
    } else
      scene.driver.AddCurve({{0.0, 1.0 * i, 0}, {10, 1.0 * i, 5}, {20, 1.0 * i, 0}});
  auto& changed = static_cast<VEXSpecObject&>(*scene.feature->GetImpl());
  const auto move = [&](int i) {
    scene.surface->SetOneControlPoint(1, 1, {0, 0, 100.0 + i % 50});
    changed.GeometryChanged();
  };
  // Lifts the corner to 100 + 7 = 107, which must become the top of each chord. A stamp of 2
  // stands for the update at creation and one for this move; a higher one would mean needless
  // work.
  move(7);
  for (const VEXSpecObject_var& follower : followers) {
    VEXMathBox box;
    follower->GetBody()->GetBoundingBox(box);
    Demand(std::abs(box.GetHigh().z - 107) < 0.01 && follower->GetUpdateStamp() == 2,
           "what follows did not follow once");
  }
  Compare(state, "a surface moves that 400 of 2,000 features stand on", TimesOther(1.5), move, [&](int) {
    for (const VEXSpecObject_var& follower : followers)
      follower->Update();
  });
}
VEX_BENCHMARK(ManyFeatures);

} // namespace
