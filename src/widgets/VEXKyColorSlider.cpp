/*
 * Draws a slider from a frame, a background and a knob in one viewer, and turns the place of the
 * hand into a value. A value set by code and one from a drag both pass through UpdateValue, which
 * rounds to a step, limits to the range and moves the knob. FollowHand does the reverse
 * calculation for the drag callbacks. The ramp backgrounds are pictures painted once, from the
 * step count of that moment, so the range has to be set before them.
 */
#include "VEXKyColorSlider.h"

#include <algorithm>
#include <cmath>

#include "VEX2DBagRep.h"
#include "VEX2DCustomRep.h"
#include "VEX2DImagePixelRep.h"
#include "VEX2DIndicator.h"
#include "VEX2DPolygonGP.h"
#include "VEX2DViewer.h"
#include "VEXColorConversion.h"
#include "VEXDlgNotifications.h"
#include "VEXManipulator.h"

namespace {

constexpr int MarginOfTrack = 6; // the knob's place at the minimum
constexpr float HeightOfKnob = 3;

// These numbers also index Greys and the viewer's colormap, so the order must agree with that of
// Greys.
enum Colour : unsigned { Highlight, Shadow, Face };
constexpr int Greys[] = {255, 128, 212}; // of these colours

using Points = std::vector<float>; // x, y, x, y …

void AddPolygon(VEX2DCustomRep& rep, Colour colour, const Points& points, bool filled = false) {
  VEXGraphicAttributeSet attributes;
  attributes.SetThickness(1);
  attributes.SetColor(colour);
  rep.AddGP(new VEX2DPolygonGP(points.data(), static_cast<int>(points.size() / 2), filled), attributes);
}

VEX2DBagRep* MakeKnob(int height) {
  const float h = static_cast<float>(height);
  auto* body = new VEX2DCustomRep;
  // The x runs from -3 to 3, so that the place given to MoveKnob is the knob's middle.
  AddPolygon(*body, Face, {-3, 0, -3, h - 1, 3, h - 1, 3, 0}, true);
  auto* light = new VEX2DCustomRep;
  AddPolygon(*light, Highlight, {-2, 1, -3, 0, -3, h - 1, 3, h - 1, 2, h - 2, -2, h - 2});
  auto* dark = new VEX2DCustomRep;
  AddPolygon(*dark, Shadow, {-1, 1, -2, 0, 3, 0, 3, h - 2, 2, h - 3, 2, 1});
  auto* knob = new VEX2DBagRep;
  for (VEX2DCustomRep* rep : {body, light, dark})
    knob->AddChild(rep);
  return knob;
}

VEX2DRep* MakeFrame(int width, int height) {
  const float w = static_cast<float>(width), h = static_cast<float>(height);
  auto* frame = new VEX2DCustomRep;
  // Dark and light lie on the opposite sides from the knob's, which makes the track look sunken
  // and the knob raised.
  AddPolygon(*frame, Shadow, {2, 2, 1, 1, 1, h + 4, w + 4, h + 4, w + 3, h + 3, 2, h + 3});
  AddPolygon(*frame, Highlight, {3, 2, 2, 1, w + 4, 1, w + 4, h + 3, w + 3, h + 2, w + 3, 2});
  return frame;
}

VEX2DViewer* MakeViewer(VEXDialog* parent, int width, int height) {
  auto* viewer = new VEX2DViewer(parent, "sliderViewer", 0xC0000, width + MarginOfTrack, height + MarginOfTrack, 0);
  viewer->SetGraduatedBackground(0);
  for (const Colour colour : {Highlight, Shadow, Face})
    viewer->GetVEXColormap()->SetColor(colour, Greys[colour], Greys[colour], Greys[colour]);
  const float face = Greys[Face] / 255.f;
  viewer->SetBackgroundColor(face, face, face, 1);
  float w, h;
  viewer->GetGraphicSize(w, h);
  viewer->ReframeOn(0, w - 1, 0, h - 1); // one unit is one pixel
  return viewer;
}

} // namespace

// Members are initialised in the order of their declaration, so _trackLength has to stand before
// _max and _stepCount, and _viewer before _hand. Until a range is set, it runs from 0 to
// _trackLength in steps of 1, a pixel each. The length is at least 1 because FollowHand divides by
// it.
VEXKyColorSlider::VEXKyColorSlider(VEXDialog* parent, const VEXString& name, int width, int height)
    : VEXClass(parent, name, 0xC0000), _width(width), _height(height), _trackLength(std::max(width - 7, 1)),
      _max(_trackLength), _stepCount(_trackLength), _viewer(MakeViewer(this, width, height)),
      _hand(new VEX2DIndicator(this, "fgIndicator", _viewer->GetMain2DViewpoint(), 1, 1)), _knob(MakeKnob(height)),
      _frame(MakeFrame(width, height)) {
  _viewer->AddRep(_knob);
  _viewer->AddRep(_frame);
  MoveKnob(MarginOfTrack);
  _viewer->SetIndicator(_hand, 1);
  AddAnalyseNotificationCB(_hand, VEXManipulator::GetVEXBeginManipulate(), &VEXKyColorSlider::BeginMoveCursorCB);
  AddAnalyseNotificationCB(_hand, VEXManipulator::GetVEXManipulate(), &VEXKyColorSlider::MoveCursorCB);
  AddAnalyseNotificationCB(_hand, VEXManipulator::GetVEXEndManipulate(), &VEXKyColorSlider::EndMoveCursorCB);
}

VEXKyColorSlider::~VEXKyColorSlider() {
  EndBackground();
  _knob->Destroy();
  _frame->Destroy();
}

VEXNotification* VEXKyColorSlider::GetSliderDragNotification() { return Event<VEXDlgSliderDragNotification>(); }
VEXNotification* VEXKyColorSlider::GetSliderModifyNotification() { return Event<VEXDlgSliderModifyNotification>(); }

void VEXKyColorSlider::SetMinMaxStep(double min, double max, double step) {
  // Written with a negation so that NaN, for which these comparisons are false, is refused too.
  if (!(step > 0 && min < max))
    return;
  _min = min, _max = max, _step = step;
  // The bound keeps a tiny step from overflowing the int.
  _stepCount = static_cast<int>(std::min((max - min) / step, 1e9));
  // Lets SetValue accept even an equal value next, as its knob has another place in the new range.
  _isSet = false;
}

void VEXKyColorSlider::SetValue(double value, int notify) {
  if (std::isnan(value) || (_isSet && value == _value))
    return;
  _isSet = true;
  UpdateValue(value);
  _lastDragged = _value;
  if (notify)
    SendNotification(GetFather(), GetSliderModifyNotification());
}

void VEXKyColorSlider::UpdateValue(double value) {
  // From 0 to 10 in steps of 4, 7 is 1.75 steps and becomes 8, while 6 is 1.5 steps and goes down
  // to 4. 12 is 3 steps and is cut to 10. On a track of 100 pixels, the value 8 puts the knob at 6
  // + 80 = 86.
  const double steps = (value - _min) / _step;
  const double whole = std::floor(steps);
  // Beyond the last whole step lies the end, which people reach by dragging past it.
  _value = std::clamp((steps - whole > 0.5 ? whole + 1 : whole) * _step + _min, _min, _max);
  MoveKnob(static_cast<float>(MarginOfTrack + (_value - _min) / (_max - _min) * _trackLength));
}

void VEXKyColorSlider::MoveKnob(float x) {
  _knobX = x;
  _knob->SetMatrix({x, HeightOfKnob});
  _viewer->Draw();
}

bool VEXKyColorSlider::FollowHand() {
  const auto x = static_cast<float>(_hand->GetIndication().x);
  if (x == _knobX)
    return false;
  UpdateValue(_min + (x - MarginOfTrack) * (_max - _min) / _trackLength);
  return true;
}

void VEXKyColorSlider::BeginMoveCursorCB(VEXCommand* sender, VEXNotification* notification, void* data) {
  // Kept before the call below, which may already change the value: a press beside the knob makes
  // it jump.
  _valueBeforeDrag = _value;
  MoveCursorCB(sender, notification, data);
}

void VEXKyColorSlider::MoveCursorCB(VEXCommand*, VEXNotification*, void*) {
  // Moves within one step give the same value and are not sent again.
  if (!FollowHand() || _value == _lastDragged)
    return;
  _lastDragged = _value;
  SendNotification(GetFather(), GetSliderDragNotification());
}

void VEXKyColorSlider::EndMoveCursorCB(VEXCommand*, VEXNotification*, void*) {
  // FollowHand has to run first, as it brings _value up to date for the comparison. A press and
  // release on the knob's own place sends nothing.
  if (FollowHand() || _value != _valueBeforeDrag)
    SendNotification(GetFather(), GetSliderModifyNotification());
}

void VEXKyColorSlider::SetBackgroundColor(float red, float green, float blue) {
  _viewer->SetBackgroundColor(red, green, blue, 1);
  _viewer->Draw();
}

void VEXKyColorSlider::EndBackground() {
  if (_background && _ownsBackground)
    _background->Destroy();
  _background = nullptr;
}

void VEXKyColorSlider::SetBackgroundRep(VEX2DRep* rep, int owned) {
  _viewer->RemoveRep(_knob);
  if (_background)
    _viewer->RemoveRep(_background);
  // The same background given again must not be ended; its ownership is simply set anew below.
  if (rep != _background)
    EndBackground();
  _background = rep;
  _ownsBackground = owned != 0;
  if (rep)
    _viewer->AddRep(rep);
  _viewer->AddRep(_knob); // over the background
  _viewer->Draw();
}

void VEXKyColorSlider::SetRampBackground(Hsl color, float Hsl::*rising) {
  // The levels are one more than the bands: a width of 100 with 4 steps gives a bandWidth of 20
  // and the levels 0, 0.25, 0.5, 0.75 and 1. More steps than pixels could not be shown, hence the
  // upper limit.
  const int bands = std::clamp(_stepCount, 1, std::max(_width, 1));
  const float bandWidth = static_cast<float>(_width) / static_cast<float>(bands + 1);
  std::vector<unsigned char> pixels(static_cast<std::size_t>(_width * _height * 3), 255); // the last two columns: white
  color.*rising = 0;
  float limit = bandWidth;
  for (int column = 0; column < _width - 2; ++column) {
    float rgb[3];
    ConvertFloatHSLToFloatRGB(color.hue, color.saturation, color.luminance, rgb[0], rgb[1], rgb[2]);
    for (int row = 0; row < _height; ++row)
      for (int part = 0; part < 3; ++part)
        pixels[static_cast<std::size_t>((row * _width + column) * 3 + part)] =
            static_cast<unsigned char>(rgb[part] * 255);
    // The level rises after the column is painted: with a bandWidth of 20, columns 0 to 20 have
    // the first level and 21 to 40 the second.
    if (static_cast<float>(column + 1) > limit) {
      color.*rising += 1 / static_cast<float>(bands);
      limit += bandWidth;
    }
  }
  const auto image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(_width, _height, 2, pixels.data(), 2));
  SetBackgroundRep(new VEX2DImagePixelRep({2, 2}, image), 1);
}

void VEXKyColorSlider::SetHueBackground(float saturation, float luminance) {
  SetRampBackground({0, saturation, luminance}, &Hsl::hue);
}
void VEXKyColorSlider::SetSaturationBackground(float hue, float luminance) {
  SetRampBackground({hue, 0, luminance}, &Hsl::saturation);
}
void VEXKyColorSlider::SetLumBackground(float hue, float saturation) {
  SetRampBackground({hue, saturation, 0}, &Hsl::luminance);
}
