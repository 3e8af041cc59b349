/*
 * Times three panel widgets as their content changes: a spinner gets a new length, a selector
 * field a new list of 4,000 features, an icon palette new buttons. Each case first checks that the
 * widget really shows, holds or replaces what it should, then repeats the change. The spinner and
 * the palette are timed beside a bare equivalent.
 */
#include "Measure.h"

#include "VEXDlgCheckButton.h"
#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyDlgMultiSelector.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyIconBox.h"

namespace {

/// A spinner follows a dragged point, against printing the bare number.
void SpinnerShowsLength(benchmark::State& state) {
  const auto panel = VEXVar<VEXDialog>::Take(new VEXDialog(nullptr, "Panel"));
  auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, LengthUnit);
  spinner->SetMinMaxStep(-1e6, 1e6, 1);
  spinner->SetValue(12.3456, 0);
  // 12.3456 is rounded to three decimals, and the unit follows without a space.
  Demand(spinner->GetText() == VEXUnicodeString("12.346mm"), "a length is shown otherwise");
  char text[32];
  Compare(
      state, "a length shown in a spinner", Milliseconds(0.001), [&](int i) { spinner->SetValue(0.001 * i, 0); },
      [&](int i) { benchmark::DoNotOptimize(std::snprintf(text, sizeof text, "%.3fmm", 0.001 * i)); });
}
VEX_BENCHMARK(SpinnerShowsLength);

void SelectorIsFilled(benchmark::State& state) {
  constexpr int number = 4000;
  VEXDriver driver;
  VEXListValVEXISpecObject_var lists[2];
  for (int i = 0; i < number + 1; ++i) {
    const VEXISpecObject_var curve = driver.AddCurve({{0, 1. * i, 0}, {10, 1. * i, 0}});
    // Of the 4,001 curves, list 0 leaves out the last and list 1 the first. Both hold 4,000, but
    // each place has another curve.
    for (const int list : {0, 1})
      if (i != (list ? 0 : number))
        lists[list].Append(curve);
  }
  auto* panel = new VEXDlgDialog(nullptr, "Panel");
  auto* field = new VEXKyDlgMultiSelector(panel, "Field", VEXGuiContextualMenuData::None(), 0x100000);
  const auto fill = [&](int i) { field->SetFeatureList(lists[i % 2]); };
  const auto refill = [&](int i) {
    // Emptied first, so that each round fills the whole field and doesn't start from the list of
    // the round before.
    field->SetFeatureList({});
    fill(i);
  };
  refill(0);
  VEXListValVEXISpecObject_var held;
  field->GetFeatureList(held);
  Demand(held.Size() == number, "the field doesn't hold what it was given");
  Measure(state, "a selector field filled with 4,000 features", Milliseconds(20), refill);
}
VEX_BENCHMARK(SelectorIsFilled);

/// A palette of four icons that changes with a dragged slider, against making four bare buttons.
void PaletteIsRebuilt(benchmark::State& state) {
  const auto panel = VEXVar<VEXDialog>::Take(new VEXDialog(nullptr, "Panel"));
  auto* box = new VEXKyIconBox(panel, "Box", 1, 0, 0);
  box->SetNumberOfButtons(1, 4);
  VEXListValVEXString icons;
  for (const char* icon :
       {"ConstantLawButton", "LinearLawButton", "ConcavLawButton", "ConvexLawButton", "BellLawButton"})
    icons.Append(icon);
  box->SetResources(icons, 0);
  Demand(box->Build() == S_OK, "there are no buttons");
  // A start of 1 skips the first of the five icons. The bare buttons below take the same four,
  // icons[2] to icons[5], as the list counts from 1.
  box->SetResources(icons, 1);
  const auto rebuild = [&](int) {
    // The scope ends within the round, so whatever its end sets off is timed as well.
    const VEXEventScope act;
    box->Build();
  };
  const VEXDlgCheckButton* before = box->GetButton(4, 0);
  rebuild(0);
  Demand(box->GetButton(4, 0) && box->GetButton(4, 0) != before, "the palette has its old buttons");
  Compare(state, "a palette of icons rebuilt", Milliseconds(0.02), rebuild, [&](int) {
    const VEXEventScope act;
    for (int i = 1; i <= 4; ++i)
      (new VEXDlgCheckButton(panel, icons[i + 1]))->RequestDelayedDestruction();
  });
}
VEX_BENCHMARK(PaletteIsRebuilt);

} // namespace
