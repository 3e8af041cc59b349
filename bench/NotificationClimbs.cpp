#include "Measure.h"

#include <vector>

#include "VEXCommand.h"
#include "VEXEventScope.h"

namespace {

/// Counts what it receives and lets it climb on.
class Level : public VEXCommand {
public:
  using VEXCommand::VEXCommand;
  VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification*) override {
    ++received;
    return VEXNotifTransmit;
  }
  long received = 0;
};

/// A notification that climbs through ten commands, against the calls of their ten virtual operations alone.
void TenLevels(benchmark::State& state) {
  const VEXEventScope act;
  std::vector<VEXVar<Level>> levels;
  for (int i = 0; i < 10; ++i)
    levels.push_back(VEXVar<Level>::Take(new Level(i > 0 ? static_cast<Level*>(levels.back()) : nullptr)));
  const auto sender = VEXCommand_var::Take(new VEXCommand(levels.back()));
  const auto notification = VEXNotification_var::Take(new VEXNotification);
  sender->SendNotification(levels.back(), notification);
  for (const auto& level : levels)
    Demand(level->received == 1, "a command was passed over");
  Compare(
      state, "notification that climbs ten commands", Limit(),
      [&](int) { sender->SendNotification(levels.back(), notification); },
      [&](int) {
        for (const auto& level : levels)
          benchmark::DoNotOptimize(static_cast<VEXCommand*>(level)->AnalyseNotification(sender, notification));
      });
}
VEX_BENCHMARK(TenLevels);

} // namespace
