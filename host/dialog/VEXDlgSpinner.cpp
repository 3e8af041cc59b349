/*
 * Keeps a number and the text that shows it. Without a unit, numbers that are set, typed or
 * stepped go through Clamp and then Show, which stores the value and writes the text from the
 * format or, if that is empty, from the decimals. With a unit, typed text stays as given and
 * arrows leave the value alone. The setters send only when asked to, while typing sends once at
 * its end.
 */
#include "VEXDlgSpinner.h"

#include <algorithm>
#include <cmath>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

double VEXDlgSpinner::Clamp(double value) const { return std::max(std::min(value, _maximum), _minimum); }

void VEXDlgSpinner::Show(double value) {
  _value = value;
  if (_format.IsEmpty())
    _text = WriteNumber(value, _decimals);
  else
    _text.BuildFromNum(value, _format.ConvertToChar());
  _text.Strip();
}

void VEXDlgSpinner::SetValue(double value, int notify) {
  // A value that is not finite changes nothing, but the event is still sent if asked for.
  if (std::isfinite(value))
    Show(Clamp(value));
  if (notify)
    Send();
}

float VEXDlgSpinner::SetCurrentValue(float value, int notify) {
  SetValue(value, notify);
  return GetCurrentValue();
}

/// A text stays as it is.
void VEXDlgSpinner::Redisplay(int wanted) {
  if (wanted && !ShowsText())
    Show(Clamp(_value));
}

void VEXDlgSpinner::SetMinMaxStep(double minimum, double maximum, double step, int redisplay) {
  _minimum = minimum;
  _maximum = maximum;
  _step = step;
  Redisplay(redisplay);
}

void VEXDlgSpinner::GetMinMaxStep(double& minimum, double& maximum, double& step) const {
  minimum = _minimum;
  maximum = _maximum;
  step = _step;
}

void VEXDlgSpinner::SetRange(float minimum, float maximum, int steps, int redisplay) {
  // From 0 to 10 in 4 steps the step becomes 2.5; with no steps the old step stays.
  SetMinMaxStep(minimum, maximum, steps > 0 ? (static_cast<double>(maximum) - minimum) / steps : _step, redisplay);
}

void VEXDlgSpinner::SetPrecision(int decimals, int redisplay) {
  _decimals = decimals;
  // Show prefers a format to the decimals, so an old one has to go for the precision to count.
  _format = "";
  Redisplay(redisplay);
}

void VEXDlgSpinner::SetFormat(const char* format) {
  if (!VEXUnicodeString::IsFormatOfDouble(format))
    return;
  _format = format;
  Redisplay(1);
}

void VEXDlgSpinner::SetText(const VEXUnicodeString& text, int notify) {
  _text = text;
  _text.ConvertToNum(_value);
  if (notify)
    Send();
}

bool VEXDlgSpinner::UserType(const VEXUnicodeString& text) {
  return UserAct([&] {
    double typed = _value;
    text.ConvertToNum(typed);
    if (ShowsText())
      SetText(text, 0);
    else {
      Show(Clamp(typed));
      _text.ConvertToNum(typed); // what was typed is what is seen
      // With the format %.2f, 1.239 is shown as 1.24 and 1.24 is kept. The second clamp is for a
      // rounding that passes a limit.
      _value = Clamp(typed);
    }
    Send();
  });
}

bool VEXDlgSpinner::UserArrow(int steps) {
  return UserAct([this, steps] {
    for (int i = 0; i < std::abs(steps) && IsReachable(); ++i) {
      SendNotification(this, steps > 0 ? GetSpinnerArrowUpNotification() : GetSpinnerArrowDownNotification());
      if (ShowsText())
        continue;
      const double sum = _value + (steps > 0 ? _step : -_step);
      // Ten steps of 0.1 down from 1 leave about 1.4e-16, which is below 1e-7 and so becomes 0.
      Show(Clamp(std::abs(sum) < 1e-6 * _step ? 0 : sum)); // not what rounding leaves of zero
      Send();
    }
  });
}

void VEXDlgSpinner::GetSize(int& width, int& height) const {
  width = GetTextWidth(8) + 24;
  height = VEXSvg::LineHeight + 4;
}

void VEXDlgSpinner::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height);
  VEXSvg::WriteFieldText(out, 16, width - 15, _text.ConvertToChar());
  out << "<path d=\"M" << width - 15 << " 10l5 -5l5 5zm0 4l5 5l5 -5z\" fill=\"#546e7a\"/>\n";
}
