/*
 * Measures the delay between a change and the moment when a dependent analysis is told to compute.
 * The analysis notes the time on entry to its Refresh, and the measuring loop subtracts the time
 * at which it started the change. One benchmark changes an input curve, the other turns the
 * camera; both rely on the call arriving before the change returns, because the noted time is read
 * directly afterwards.
 */
#include "Measure.h"

#include "VEXDriver.h"
#include "VEXFillDictionary.h"
#include "VEXIModelEvents.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXModelNotifications.h"
#include "VEXPartContainer.h"

namespace {

VEXStartUp& startUp = VEXStartUp::Declare("CountedFeature", "Bench.feat");

/// Only notes when it is to compute.
class CountingAnalysis : public VEXClass<CountingAnalysis, VEXKyDynAnalysisBaseImpl> {
public:
  static constexpr const char* Extends = "CountedFeature";
  HRESULT Refresh(const VEXISpecObject_var&) override {
    // Noted first, so that nothing else done here counts as delay.
    called = Now(Clock::Working);
    ++refreshed;
    return S_OK;
  }
  void Follow(const VEXListValVEXISpecObject_var& inputs) {
    VEXListValVEXISpecObject_var added, removed;
    SetListAndCB(inputs, added, removed);
  }
  double called = 0;
  int refreshed = 0;
};
const VEXFillDictionary bound(CountingAnalysis::MetaObject(), CountingAnalysis::MetaObject());

// The members are built from top to bottom: the feature needs the driver's document, and the
// analysis is taken from the feature.
struct Desk {
  VEXDriver driver;
  VEXListValVEXISpecObject_var inputs;
  VEXISpecObject_var feature{driver.Document()->GetPartContainer()->Create(startUp, "Analysis")};
  VEXVar<CountingAnalysis> analysis = feature;

  Desk() {
    for (int i = 0; i < 100; ++i)
      inputs.Append(driver.AddCurve({{0, 1.0 * i, 0}, {10, 1.0 * i, 0}}));
    analysis->Init();
    analysis->Follow(inputs);
  }
  /// From the change until the analysis hears of it: what it computes and the drawing afterwards are not its matter.
  template <class Act> void MeasureCall(benchmark::State& state, const char* path, Act act) {
    // Each run yields the mean of 500 delays and the smallest of the nine means is reported, which
    // keeps out runs that the machine disturbed.
    constexpr int Runs = 9, Calls = 500;
    double best = std::numeric_limits<double>::infinity();
    for (int run = 0; run < Runs; ++run) {
      double spent = 0;
      for (int i = 0; i < Calls; ++i) {
        const double start = Now(Clock::Working);
        act(i);
        spent += analysis->called - start;
      }
      best = std::min(best, spent / Calls);
    }
    // 9 * 500 = 4500 calls are due. A missed call would leave an older time in the analysis and
    // make the delay negative, and a doubled one would count up to the later call; either makes
    // the total differ.
    Demand(analysis->refreshed == Runs * Calls, "the analysis isn't called once for each change");
    Report(state, path, {.microseconds = 20}, best);
  }
};

void ChangedInput(benchmark::State& state) {
  Desk desk;
  desk.MeasureCall(state, "A curve of 100 changes: its analysis is called", [&](int i) {
    // The list counts from 1: step 0 takes curve 1, step 99 curve 100, and step 100 begins again.
    const VEXISpecObject_var& input = desk.inputs[i % 100 + 1];
    VEXModify changed(input, VEXISpecObject::ClassId());
    VEXIModelEvents_var(input)->Dispatch(changed);
  });
}
VEX_BENCHMARK(ChangedInput);

void TurningView(benchmark::State& state) {
  Desk desk;
  desk.analysis->SetViewerActivity(VEXKyActive);
  VEX3DViewpoint* camera = desk.driver.View()->GetMain3DViewpoint();
  desk.MeasureCall(state, "The view turns: its analysis is called", [&](int i) {
    // The sides alternate, so each call really turns the view. As the calls of a run are even in
    // number, this holds from one run to the next too.
    const float side = i % 2 ? 0.1f : -0.1f;
    camera->SetDirections(VEXMathDirectionf(side, 0, -1), VEXMathDirectionf(0, 1, 0));
  });
}
VEX_BENCHMARK(TurningView);

} // namespace
