#include "Measure.h"

#include "LifeCycleObject.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXPartContainer.h"

namespace {

constexpr int Count = 10000;

/// All curves are deleted in one step, which is taken back and done again, against making them.
void DeletedFeatures(benchmark::State& state) {
  VEXDriver driver;
  const VEXPartContainer& part = *driver.Document()->GetPartContainer();
  std::vector<VEXISpecObject_var> curves;
  const auto time = [](auto act) {
    const double start = Now(Clock::Working);
    act();
    return Now(Clock::Working) - start;
  };
  const double making = time([&] {
    const VEXEventScope act;
    for (int i = 0; i < Count; ++i)
      curves.push_back(driver.AddCurve({{0, 1. * i, 0}, {10, 1. * i, 0}}));
  });
  const std::vector<VEXSpecObject_var> all = part.GetFeatures();
  {
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    for (const VEXISpecObject_var& curve : curves)
      LifeCycleObject_var(curve)->remove();
  }
  const double undo = time([&] { driver.Undo(); });
  Demand(part.GetFeatures() == all, "deleted features don't come back to their places");
  const double redo = time([&] { driver.Redo(); });
  Demand(part.GetFeatures().size() == all.size() - Count, "features aren't deleted again");
  Report(state, "10,000 deleted features come back or go, against making them", TimesOther(2), std::max(undo, redo),
         making);
}
VEX_BENCHMARK(DeletedFeatures);

} // namespace
