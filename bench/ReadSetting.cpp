#include "Measure.h"

#include <string>
#include <unordered_map>

#include "VEXKyGlobalUserSettings.h"

namespace {

/// One setting after the other as the workbench's commands ask for them, against the look-up of the same names in a
/// hash map of numbers.
void ReadSetting(benchmark::State& state) {
  VEXKyGlobalUserSettings& settings = *VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings.SetMaxOrderValue(11, 0);
  settings.SetDigitsNumber(4, 0);
  settings.SetMeshULineType(3);
  settings.SetMeshPointType(5);
  const std::string names[] = {"MaxOrder", "DigitsNumber", "MeshUTypeLine", "MeshPointType"};
  const std::unordered_map<std::string, int> bare = {{names[0], 11}, {names[1], 4}, {names[2], 3}, {names[3], 5}};
  const auto read = [&](int i) {
    switch (i % 4) {
    case 0:
      return settings.GetMaxOrderValue();
    case 1:
      return settings.GetDigitsNumber();
    case 2:
      return static_cast<int>(settings.GetMeshULineType());
    default:
      return static_cast<int>(settings.GetMeshPointType());
    }
  };
  for (int i = 0; i < 4; ++i)
    Demand(read(i) == bare.at(names[i]), "a setting has another value");
  Compare(
      state, "a setting read", TimesOther(3), [&](int i) { benchmark::DoNotOptimize(read(i)); },
      [&](int i) { benchmark::DoNotOptimize(bare.find(names[i % 4])->second); });
}
VEX_BENCHMARK(ReadSetting);

} // namespace
