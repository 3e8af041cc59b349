/*
 * Times 3,000 and 12,000 new curves, each lot made in a single act, to see whether the time grows
 * in step with the number.
 */
#include "Measure.h"

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXISpecObject.h"

namespace {

/// So many curves made in one act.
double TimeToMake(int count) {
  VEXDriver driver;
  const double start = Now(Clock::Working);
  {
    // The scope closes before the clock is read again, so the end of the act counts too.
    const VEXEventScope act;
    for (int i = 0; i < count; ++i)
      driver.AddCurve({{0, 1. * i, 0}, {10, 1. * i, 0}});
  }
  const double time = Now(Clock::Working) - start;
  Demand(driver.Document()->GetPartContainer()->GetFeatures().size() > static_cast<std::size_t>(count),
         "features are missing");
  return time;
}

void NewFeatures(benchmark::State& state) {
  TimeToMake(100);
  const double few = std::min(TimeToMake(3000), TimeToMake(3000)); // at first memory is still being fetched
  const double many = std::min(TimeToMake(12000), TimeToMake(12000));
  // Four times the curves take four times as long if the cost for each stays the same; the limit
  // is five.
  Report(state, "12,000 features made in one act, against 3,000", TimesOther(5), many, few);
}
VEX_BENCHMARK(NewFeatures);

} // namespace
