/*
 * Keeps a numbered list of curves and draws it as SVG, with axes and a cursor, in a window of its
 * own. Draw only computes the ranges of x and y; the sheet later reads these, the curves and the
 * labels straight from the diagram. So Draw has to follow each change of the curves, or they are
 * drawn to the old scale. What the user does goes through UserAct, which changes the state first
 * and then sends one of the diagram's reused notification objects, so listeners must read its
 * values while they are told.
 */
#include "VEXKy2DDiagram.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "VEXDlgWindow.h"
#include "VEXEventScope.h"
#include "VEXParmDictionary.h"
#include "VEXSvg.h"

namespace {

// Four significant digits keep the labels short: 0.123456 becomes 0.1235 and 12345.6 becomes
// 1.235e+04.
std::string Write(double value) {
  std::ostringstream text;
  text.precision(4);
  text << value;
  return text.str();
}

/// What a value is multiplied with to be in that unit, which may be another one than the user has now. Values are in
/// millimetres or one over them.
double FactorOf(const VEXUnicodeString& unit) {
  // With "cm" one unit makes 0.01 metres, so the factor is 0.001 / 0.01 = 0.1 and 25 mm reads 2.5.
  // With "m-1" it is 1000 * 1, so 0.002 per millimetre reads 2. A unit that can't be converted
  // leaves values as they are.
  std::string symbol = unit.ConvertToChar();
  const bool isInverse = symbol.ends_with("-1");
  if (isInverse)
    symbol.resize(symbol.size() - 2);
  const VEXIPqxMagnitude_var length = VEXParmDictionary::LengthType();
  double metres = 0; // that one of them makes
  if (!length || symbol.empty() || length->ConvertToValue(("1" + symbol).c_str(), metres) != VEXPqx::True)
    return 1;
  return isInverse ? 1000 * metres : 0.001 / metres;
}

// The lowest byte is dropped, as the text has no place for it: 0x1E88E5FF gives "#1E88E5". The
// buffer just holds the sign, six digits and the closing null.
std::string ColourOf(unsigned rgba) {
  char text[8];
  std::snprintf(text, sizeof text, "#%06X", rgba >> 8);
  return text;
}

// The x of the last point, at index 4 of the array for three points; 0 for a curve without points.
float GetEnd(const VEXKy2DDiagramCurveData& data) {
  return data.GetNumberOfPoints() ? data.GetPoints()[2 * data.GetNumberOfPoints() - 2] : 0;
}

} // namespace

/// Where the curves are drawn.
class VEXKy2DDiagram::Sheet : public VEXDialog {
public:
  Sheet(VEXDialog* window, const VEXKy2DDiagram& diagram) : VEXDialog(window, "Sheet"), _diagram(diagram) {}
  void GetSize(int& width, int& height) const override {
    width = Left + Width + Gap;
    height = Gap + Height + 2 * VEXSvg::LineHeight;
  }
  void WriteSvg(std::ostream& out) const override {
    VEXSvg::WriteBox(out, Left, Gap, Width, Height, "fill=\"#263238\"");
    if (_diagram._y.low < 0 && _diagram._y.high > 0)
      WriteLine(out, {_diagram._x.low, 0, _diagram._x.high, 0}, "stroke=\"#78909c\"");
    for (const Curve& curve : _diagram._curves)
      WriteCurve(out, curve);
    // Nothing keeps the cursor within the range, so it is left out here when it would fall outside
    // the box.
    if (_diagram._hasCursor && _diagram._cursor >= _diagram._x.low && _diagram._cursor <= _diagram._x.high)
      WriteLine(out, {_diagram._cursor, _diagram._y.low, _diagram._cursor, _diagram._y.high},
                "stroke=\"#ffb300\" stroke-dasharray=\"4 2\"");
    WriteAxes(out);
  }

private:
  static constexpr int Left = 70, Gap = 8, Width = 500, Height = 250;

  // Divides by the width of the range, which is why Draw widens a range whose ends are equal. In a
  // range from 0 to 200, x = 50 lands at 70 + 500 * 50 / 200 = 195.
  double Across(float x) const {
    return Left + Width * (double{x} - _diagram._x.low) / (double{_diagram._x.high} - _diagram._x.low);
  }
  // SVG counts downwards, so the distance is taken from the high end: the highest value lies at 8,
  // the lowest at 258.
  double Down(float y) const {
    return Gap + Height * (_diagram._y.high - double{y}) / (double{_diagram._y.high} - _diagram._y.low);
  }
  void WriteLine(std::ostream& out, const std::vector<float>& xy, const char* style) const {
    out << "<polyline fill=\"none\" " << style << " points=\"";
    for (std::size_t i = 0; i + 1 < xy.size(); i += 2)
      out << Across(xy[i]) << ',' << Down(xy[i + 1]) << ' ';
    out << "\"/>\n";
  }
  /// A value without end interrupts the line.
  void WriteCurve(std::ostream& out, const Curve& curve) const {
    const float* xy = curve.data->GetPoints();
    const float stretch = _diagram.GetStretch(*curve.data);
    const std::string style =
        "stroke=\"" + ColourOf(curve.colour) + "\" stroke-width=\"" + (curve.isHighlighted ? "3\"" : "1.2\"");
    std::vector<float> run;
    // Runs one step past the last point, so that the final run is written too; the count is tested
    // first, so no value is read there. Only x is stretched.
    for (int i = 0; i <= curve.data->GetNumberOfPoints(); ++i)
      if (i < curve.data->GetNumberOfPoints() && std::isfinite(xy[2 * i]) && std::isfinite(xy[2 * i + 1]))
        run.insert(run.end(), {xy[2 * i] * stretch, xy[2 * i + 1]});
      else if (!run.empty())
        WriteLine(out, std::exchange(run, {}), style.c_str());
  }
  void WriteAxes(std::ostream& out) const {
    const int foot = Gap + Height + 14;
    // The ranges stay in the units of the curves; only the numbers written at the ends are
    // converted.
    const double x = FactorOf(_diagram._xLabel.unit), y = FactorOf(_diagram._yLabel.unit);
    VEXSvg::WriteText(out, Left, foot, Write(x * _diagram._x.low));
    VEXSvg::WriteText(out, Left + Width, foot, Write(x * _diagram._x.high), "text-anchor=\"end\"");
    VEXSvg::WriteText(out, Left + Width / 2, foot + 14, TextOf(_diagram._xLabel), "text-anchor=\"middle\"");
    VEXSvg::WriteText(out, Left - 4, Gap + 10, Write(y * _diagram._y.high), "text-anchor=\"end\"");
    VEXSvg::WriteText(out, Left - 4, Gap + Height, Write(y * _diagram._y.low), "text-anchor=\"end\"");
    out << "<g transform=\"translate(14 " << Gap + Height / 2 << ") rotate(-90)\">";
    VEXSvg::WriteText(out, 0, 0, TextOf(_diagram._yLabel), "text-anchor=\"middle\"");
    out << "</g>\n";
  }
  static std::string TextOf(const Label& label) {
    std::string text = label.title.ConvertToChar();
    if (!label.symbol.IsEmpty())
      text += std::string(" ") + label.symbol.ConvertToChar();
    if (!label.unit.IsEmpty())
      text += std::string(" (") + label.unit.ConvertToChar() + ")";
    return text;
  }

  const VEXKy2DDiagram& _diagram;
};

class VEXKy2DDiagram::Window : public VEXDlgWindow {
public:
  explicit Window(VEXKy2DDiagram& diagram) : VEXDlgWindow(nullptr, "2DDiagram"), _diagram(diagram) {
    SetFather(&diagram);
    new Sheet(this, diagram);
  }
  bool UserClose() override { return _diagram.UserClose(); }

private:
  VEXKy2DDiagram& _diagram;
};

// The window is built before the labels, curves and ranges, which are declared after it, so the
// constructors of window and sheet may keep the reference to the diagram but not read those
// members.
VEXKy2DDiagram::VEXKy2DDiagram(VEXCommand* father, int kind)
    : VEXClass(father, "VEXKy2DDiagram"), _kind(kind), _window(new Window(*this)) {
  _window->SetVisibility(VEXDlgHide);
}

VEXKy2DDiagram::~VEXKy2DDiagram() = default;

void VEXKy2DDiagram::RequestDelayedDestruction() {
  _window->RequestDelayedDestruction();
  VEXCommand::RequestDelayedDestruction();
}

void VEXKy2DDiagram::SetCurvatureParameters(const VEXKyCurvatureParameters* parameters) {
  _parameters = parameters ? *parameters : VEXKyCurvatureParameters();
}

void VEXKy2DDiagram::SetXLabel(const VEXUnicodeString& title, const VEXUnicodeString& symbol,
                               const VEXUnicodeString& unit) {
  _xLabel = {title, symbol, unit};
}

void VEXKy2DDiagram::SetYLabel(const VEXUnicodeString& title, const VEXUnicodeString& symbol,
                               const VEXUnicodeString& unit) {
  _yLabel = {title, symbol, unit};
  _window->SetTitle(title);
}

// The curves

const VEXKy2DDiagram::Curve* VEXKy2DDiagram::Find(int curve) const {
  // Checked before the conversion, as 0 or a negative number would become a huge index.
  return curve >= 1 && curve <= GetNbCurves() ? &_curves[static_cast<std::size_t>(curve - 1)] : nullptr;
}

unsigned VEXKy2DDiagram::GetCurveColor(int curve) const { return Find(curve) ? Find(curve)->colour : 0; }

int VEXKy2DDiagram::GetShowMode(int curve) const { return Find(curve) ? Find(curve)->data->GetShowMode() : 0; }

const VEXKy2DDiagramCurveData* VEXKy2DDiagram::GetData(int curve) const {
  return Find(curve) ? static_cast<VEXKy2DDiagramCurveData*>(Find(curve)->data) : nullptr;
}

// The number of a curve is its place in this list, whatever the data says. ModifyData goes by the
// number in the data, so curves have to be added in that order. The colour is copied, so that a
// later choice of the user leaves the data untouched.
void VEXKy2DDiagram::AddData(VEXKy2DDiagramCurveData* data) {
  if (data)
    _curves.push_back({data, data->GetColor()});
}

// The new colour replaces one the user has chosen, but a highlight stays.
void VEXKy2DDiagram::ModifyData(VEXKy2DDiagramCurveData* data) {
  if (data && Find(data->GetNumber())) {
    Curve& curve = _curves[static_cast<std::size_t>(data->GetNumber() - 1)];
    curve.data = data;
    curve.colour = data->GetColor();
  }
}

void VEXKy2DDiagram::Clean() { _curves.clear(); }

/// How much wider than by its values a curve is drawn.
float VEXKy2DDiagram::GetStretch(const VEXKy2DDiagramCurveData& data) const {
  float longest = 0;
  for (const Curve& curve : _curves)
    longest = std::max(longest, GetEnd(*curve.data));
  return _isStretched && GetEnd(data) > 0 ? longest / GetEnd(data) : 1;
}

void VEXKy2DDiagram::Draw() {
  // The ends start the wrong way round, so the first finite value sets both. If none comes, low
  // stays above high, which the last loop turns into 0 to 1.
  constexpr float None = std::numeric_limits<float>::infinity();
  _x = _y = {None, -None};
  const auto include = [](Range& range, float value) {
    range = {std::min(range.low, value), std::max(range.high, value)};
  };
  for (const Curve& curve : _curves)
    for (int i = 0; i < curve.data->GetNumberOfPoints(); ++i) {
      const float *at = curve.data->GetPoints() + 2 * i, x = at[0] * GetStretch(*curve.data);
      if (std::isfinite(x) && std::isfinite(at[1])) {
        include(_x, x);
        include(_y, at[1]);
      }
    }
  // A curve level at 5 gets the range from 4 to 6.
  for (Range* range : {&_x, &_y})
    if (range->low > range->high)
      *range = {0, 1};
    else if (range->low == range->high) // a level line runs in the middle
      *range = {range->low - 1, range->high + 1};
}

// The window

void VEXKy2DDiagram::SetVisibility(unsigned long state) { _window->SetVisibility(state); }

unsigned long VEXKy2DDiagram::GetVisibility() const { return _window->GetVisibility(); }

void VEXKy2DDiagram::Active2DCursor(int on) { _hasCursor = on != 0; }

// The x is one of that curve, so it is stretched as the curve is: 10 on a curve that ends at 50
// becomes 40 beside one of 200. Without such a curve it is taken as it stands.
void VEXKy2DDiagram::SetXPositionCursor2D(float x, int curve, int) {
  _cursor = Find(curve) ? x * GetStretch(*Find(curve)->data) : x;
}

// The hand

bool VEXKy2DDiagram::UserAct(const std::function<void()>& act) {
  if (IsEnding() || !_window->IsReachable())
    return false;
  // Lives until the act is done, so that whatever listeners do in answer belongs to the same
  // event.
  const VEXEventScope event;
  act();
  return true;
}

bool VEXKy2DDiagram::UserClose() {
  return UserAct([this] {
    // Listeners are told first and may end the diagram, so that is asked again before the window
    // is touched.
    SendNotification(this, &_exit);
    if (!IsEnding())
      SetVisibility(VEXDlgHide);
  });
}

bool VEXKy2DDiagram::UserMoveCursor(float x) {
  return _hasCursor && UserAct([this, x] {
           // Here x is already on the scale of the drawing, so it isn't stretched.
           _runningPoint._x = _cursor = x;
           _runningPoint._percentage = _isStretched;
           // The object is used again for each move, so the index a listener set last time has to
           // be wiped.
           _runningPoint._index = -1;
           SendNotification(this, &_runningPoint);
         });
}

// Takes its own x and leaves the cursor where it is.
bool VEXKy2DDiagram::UserDrop(float x, int curve) {
  return _hasCursor && (curve == 0 || Find(curve)) && UserAct([=, this] {
           _drop._x = x;
           _drop._percentage = _isStretched;
           _drop._curve = curve;
           SendNotification(this, &_drop);
         });
}

// Counts from 0 while Find counts from 1, so -1 becomes 0 and is refused.
bool VEXKy2DDiagram::UserColor(int curve, unsigned colour) {
  return Find(curve + 1) && UserAct([=, this] {
           _curves[static_cast<std::size_t>(curve)].colour = colour;
           _color._mode = VEXKy2DDiagramColorNotification::OneCurve;
           _color._curve = curve;
           _color._colour = colour;
           SendNotification(this, &_color);
         });
}

bool VEXKy2DDiagram::UserFeatureColors() {
  return UserAct([this] {
    for (Curve& curve : _curves)
      if (const unsigned colour = curve.data->GetFeatureColor()) // 0: it belongs to none
        curve.colour = colour;
    // The colour notification is shared with UserColor, so both set every field. Without curves
    // the colour told is 0.
    _color._mode = VEXKy2DDiagramColorNotification::FeatureColors;
    _color._curve = 0;
    _color._colour = GetCurveColor(1);
    SendNotification(this, &_color);
  });
}

bool VEXKy2DDiagram::UserHighlight(int curve, bool on) {
  return Find(curve + 1) && UserAct([=, this] {
           _curves[static_cast<std::size_t>(curve)].isHighlighted = on;
           // Both objects get the curve, though only one is sent. Other curves keep their
           // highlight.
           _highlight._curve = _noHighlight._curve = curve;
           SendNotification(this, on ? GetHighlightNotification() : GetNoHighlightNotification());
         });
}

bool VEXKy2DDiagram::UserStretch(bool on) {
  return UserAct([this, on] {
    _isStretched = on;
    // Stretching changes how far the curves reach, so the ranges are computed anew; no
    // notification is sent.
    Draw();
  });
}
