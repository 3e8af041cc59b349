/*
 * Keeps a number within a range and draws it as a handle on a bar with the value written above.
 * Values set by the program and values dragged by a user both pass through SetCurrentValue, which
 * clamps them; only a drag rounds them to a step first. The unit changes the number drawn, not the
 * one stored.
 */
#include "VEXDlgSlider.h"

#include <algorithm>
#include <cmath>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {

/// Lengths are kept in metres.
const struct {
  int unit;
  double inMetre;
  const char* symbol;
} lengths[] = {{43, 1, "m"},      {45, 1000, "mm"},       {46, 100, "cm"},
               {47, 0.001, "km"}, {48, 1 / 0.0254, "in"}, {49, 1 / 0.3048, "ft"}};

/// A float is right to seven digits.
int CountDecimals(double value) {
  const int whole = value == 0 ? 1 : static_cast<int>(std::floor(std::log10(std::abs(value)))) + 1;
  return std::max(7 - whole, 0);
}

} // namespace

void VEXDlgSlider::SetRange(float minimum, float maximum, int steps) {
  _minimum = minimum;
  _maximum = maximum;
  _steps = steps;
  SetCurrentValue(_value, 0);
}

void VEXDlgSlider::GetRange(float& minimum, float& maximum, int& steps) const {
  minimum = _minimum;
  maximum = _maximum;
  steps = _steps;
}

float VEXDlgSlider::SetCurrentValue(float value, int notify) {
  // NaN and infinity leave the old value in place, yet notify still sends.
  if (std::isfinite(value))
    _value = std::max(std::min(value, _maximum), _minimum);
  if (notify)
    SendNotification(this, GetSliderModifyNotification());
  return _value;
}

float VEXDlgSlider::Snap(float value) const {
  const double range = static_cast<double>(_maximum) - _minimum;
  if (_steps <= 0 || !(range > 0))
    return value;
  // With a range of 0 to 10 in 4 steps, 3 lies at 1.2 steps, rounds to 1 and becomes 2.5.
  return static_cast<float>(_minimum + range * std::round((value - _minimum) / range * _steps) / _steps);
}

bool VEXDlgSlider::UserDrag(float value, int moves) {
  return UserAct([this, value, moves] {
    const float from = _value;
    // Reachability is asked before each move, because a receiver of the drag event may have closed
    // or disabled the slider.
    for (int i = 1; i <= moves && IsReachable(); ++i) {
      SetCurrentValue(Snap(std::lerp(from, value, static_cast<float>(i) / static_cast<float>(moves))), 0);
      SendNotification(this, GetSliderDragNotification());
    }
    SendNotification(this, GetSliderModifyNotification());
  });
}

void VEXDlgSlider::GetSize(int& width, int& height) const {
  width = GetTextWidth(14);
  height = 2 * VEXSvg::LineHeight;
}

void VEXDlgSlider::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  const double range = static_cast<double>(_maximum) - _minimum;
  const double at = range > 0 ? (_value - _minimum) / range : 0;
  double shown = _value;
  std::string symbol;
  for (const auto& length : lengths)
    if (length.unit == GetUnit())
      shown *= length.inMetre, symbol = length.symbol;
  const VEXUnicodeString text = WriteNumber(shown, std::clamp(_decimals, 0, CountDecimals(shown)));
  VEXSvg::WriteText(out, width / 2.0, 14, text.ConvertToChar() + symbol, "text-anchor=\"middle\"");
  VEXSvg::WriteBox(out, 0, 28, width, 4);
  VEXSvg::WriteBox(out, at * (width - 10), 22, 10, 16, "fill=\"#cfd8dc\" rx=\"2\"");
}
