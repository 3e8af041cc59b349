#include "Measure.h"

#include "VEXDriver.h"
#include "VEXFillDictionary.h"
#include "VEXIModelEvents.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXModelNotifications.h"
#include "VEXPartContainer.h"

namespace {

VEXStartUp& startUp = VEXStartUp::Declare("CountingAnalysis", "Bench.feat");

/// Only counts how often it is to compute.
class CountingAnalysis : public VEXClass<CountingAnalysis, VEXKyDynAnalysisBaseImpl> {
public:
  static constexpr const char* Extends = "CountingAnalysis";
  HRESULT Refresh(const VEXISpecObject_var&) override { return ++refreshed, S_OK; }
  void Follow(const VEXListValVEXISpecObject_var& inputs) {
    VEXListValVEXISpecObject_var added, removed;
    SetListAndCB(inputs, added, removed);
  }
  int refreshed = 0;
};
const VEXFillDictionary bound(CountingAnalysis::MetaObject(), CountingAnalysis::MetaObject());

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
  template <class Act> void MeasureOnce(benchmark::State& state, const char* path, Act act) {
    act(0);
    Demand(analysis->refreshed == 1, "a change isn't followed once");
    Measure(state, path, {.microseconds = 20}, act);
  }
};

void ChangedInput(benchmark::State& state) {
  Desk desk;
  desk.MeasureOnce(state, "A curve of 100 changes: its analysis is called", [&](int i) {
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
  desk.MeasureOnce(state, "The view turns: its analysis is called", [&](int i) {
    const float side = i % 2 ? 0.1f : -0.1f;
    camera->SetDirections(VEXMathDirectionf(side, 0, -1), VEXMathDirectionf(0, 1, 0));
  });
}
VEX_BENCHMARK(TurningView);

} // namespace
