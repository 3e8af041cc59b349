/*
 * Turns the colours and places of the cursors into the colour at any point of the ramp. GetScale
 * takes a snapshot of the stops, and its ComputeLambdaColor answers for a place from 0 to 1;
 * reading, pictures and drawing go through it and so agree. The colours themselves live in the
 * cursors' reps, so a setter changes the rep first and then has CreateModifyRamp take a new
 * snapshot.
 */
#include "VEX2DQuadStripGP.h"
#include "VEX2DViewer.h"
#include "VEXKyColorRamp.h"
#include "VEXPixelImage.h"

/// The colours along the ramp, as its cursors are now.
class VEXKyColorRamp::Scale {
public:
  struct Stop {
    double position;
    Colour colour;
  };
  Scale(std::vector<Stop> stops, int interpolation)
      : _stops(std::move(stops)), _interpolation(interpolation), _tolerance(GetTolerance()) {}

  Colour ComputeLambdaColor(double lambda) const {
    // At least two stops are needed, since the search begins at the second. A lambda exactly on an
    // inner stop stays in the interval below it. With stops at 0, 0.25 and 1, a lambda of 0.4 ends
    // at upper = 2, where t is 0.15 / 0.75 = 0.2; red from 100 to 200 then gives 120.
    std::size_t upper = 1;
    while (upper + 1 < _stops.size() && lambda > _stops[upper].position)
      ++upper;
    const auto& [from, a] = _stops[upper - 1];
    const auto& [to, b] = _stops[upper];
    // Stops no further apart than the tolerance would mean dividing by zero or nearly so; lambda
    // itself is used as t instead.
    const double t = to - from > _tolerance ? (lambda - from) / (to - from) : lambda;
    switch (_interpolation) {
    case 0:
      return {a.red + (b.red - a.red) * t, a.green + (b.green - a.green) * t, a.blue + (b.blue - a.blue) * t};
    case 1:
      return a;
    case 2:
      return t <= 0.5 ? a : b;
    case 3:
      return b;
    default:
      return {0, 0, 0};
    }
  }

private:
  std::vector<Stop> _stops; // ascending, the first at 0 and the last at 1
  int _interpolation;
  double _tolerance;
};

// Real numbers let ComputeLambdaColor take b - a when b is the smaller, where unsigned parts would
// wrap round.
VEXKyColorRamp::Colour VEXKyColorRamp::GetColourOf(int cursor) const {
  unsigned red, green, blue;
  _cursors[cursor]->GetColor(red, green, blue);
  return {static_cast<double>(red), static_cast<double>(green), static_cast<double>(blue)};
}

void VEXKyColorRamp::SetColourOf(int cursor, const Colour& colour) {
  _cursors[cursor]->SetColor(static_cast<unsigned>(colour.red), static_cast<unsigned>(colour.green),
                             static_cast<unsigned>(colour.blue));
}

// Keeps nothing for Undo: EditColorAPPLY_CB calls StoreValue before it comes here.
int VEXKyColorRamp::SetCursorColor(int cursor, unsigned red, unsigned green, unsigned blue, int notify) {
  if (!IsCursor(cursor))
    return 0;
  _cursors[cursor]->SetColor(red, green, blue);
  CreateModifyRamp();
  Tell(notify);
  return 1;
}

void VEXKyColorRamp::SetInterpolationType(int type, int notify) {
  _interpolation = type;
  CreateModifyRamp();
  Tell(notify);
}

VEXKyColorRamp::Scale VEXKyColorRamp::GetScale() const {
  std::vector<Scale::Stop> stops{{0, GetColourOf(0)}};
  for (const int cursor : OrderTab())
    stops.push_back({_cursors[cursor]->GetPosition(), GetColourOf(cursor)});
  stops.push_back({1, GetColourOf(Last)});
  return {std::move(stops), _interpolation};
}

void VEXKyColorRamp::GetColor(double value, unsigned& red, unsigned& green, unsigned& blue) const {
  // In an empty range the lambda is 0.5, the middle of the ramp, which avoids dividing by zero.
  const double lambda = _maximum == _minimum ? 0.5 : (value - _minimum) / (_maximum - _minimum);
  Colour colour{0, 0, 0};
  if (lambda >= 0 && lambda <= 1)
    colour = GetScale().ComputeLambdaColor(lambda);
  red = static_cast<unsigned>(colour.red);
  green = static_cast<unsigned>(colour.green);
  blue = static_cast<unsigned>(colour.blue);
}

// Writes 3 * count bytes, for which the caller must have room. A count of 5 samples 0, 0.25, 0.5,
// 0.75 and 1; a count of 1 takes the start, as count - 1 would be zero.
void VEXKyColorRamp::GetColorRGB(unsigned char* out, int count) const {
  const Scale scale = GetScale();
  for (int i = 0; i < count; ++i) {
    const Colour colour = scale.ComputeLambdaColor(count > 1 ? i / (count - 1.) : 0);
    for (const double part : {colour.red, colour.green, colour.blue})
      *out++ = static_cast<unsigned char>(part);
  }
}

void VEXKyColorRamp::GetPixelImage(VEXPixelImage*& image, int width) const {
  if (width < 1)
    return;
  constexpr int rgb = 2, copied = 2;
  std::vector<unsigned char> pixels(3 * static_cast<std::size_t>(width));
  GetColorRGB(pixels.data(), width);
  if (image)
    image->Modify(width, 1, rgb, pixels.data(), copied);
  else
    image = new VEXPixelImage(width, 1, rgb, pixels.data(), copied);
}

void VEXKyColorRamp::GetRampParameters(unsigned* red, unsigned* green, unsigned* blue, double* values) const {
  for (int cursor = 0; cursor < CursorCount; ++cursor) {
    unsigned colour[3];
    _cursors[cursor]->GetColor(colour[0], colour[1], colour[2]);
    if (red)
      red[cursor] = colour[0];
    if (green)
      green[cursor] = colour[1];
    if (blue)
      blue[cursor] = colour[2];
    if (values)
      values[cursor] = GetCursorPosition(cursor);
  }
}

void VEXKyColorRamp::CreateModifyRamp() {
  if (!_viewer)
    return;
  constexpr float height = 60;
  const Scale scale = GetScale();
  std::vector<float> points, colours;
  points.reserve(4 * ColumnCount);
  colours.reserve(6 * ColumnCount);
  // Each column gives two points of one colour, at y 0 and 60: 4 coordinates and 6 colour parts.
  // Dividing by 1023 lets the last column, 1023, reach exactly 1.
  for (int column = 0; column < ColumnCount; ++column) {
    const auto x = static_cast<float>(column);
    points.insert(points.end(), {x, 0, x, height});
    const Colour colour = scale.ComputeLambdaColor(column / RampWidth);
    const auto red = static_cast<float>(colour.red / 255), green = static_cast<float>(colour.green / 255),
               blue = static_cast<float>(colour.blue / 255);
    colours.insert(colours.end(), {red, green, blue, red, green, blue});
  }
  // The old strip has to go first, or strips would pile up with each change.
  _ramp->EmptyGPs();
  _ramp->AddGP(new VEX2DQuadStripGP(points.data(), 2 * ColumnCount, colours.data()), VEXGraphicAttributeSet());
  _viewer->Draw();
}
