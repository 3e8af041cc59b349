#pragma once

#include "VEX2DRep.h"
#include "VEXDlgFrame.h"

class VEX2DBagRep;
class VEX2DIndicator;
class VEX2DViewer;

/// A slider that draws itself, so that its track can show colours: a plain one, a picture or a ramp. It sends the
/// host's VEXDlgSliderDragNotification at each new value of a drag, and VEXDlgSliderModifyNotification at its end.
class VEXKyColorSlider : public VEXClass<VEXKyColorSlider, VEXDlgFrame> {
public:
  VEXKyColorSlider(VEXDialog* parent, const VEXString& name, int width, int height); // of the track, in pixels
  VEXKyColorSlider(const VEXKyColorSlider&) = delete;
  ~VEXKyColorSlider() override;

  double GetValue() const { return _value; }
  /// Takes the nearest step, of two the lower one. An equal value does nothing, unless the range is new.
  void SetValue(double value, int notify);
  void SetMinMaxStep(double min, double max, double step); // moves the knob at the next value only
  VEXNotification* GetSliderDragNotification();
  VEXNotification* GetSliderModifyNotification();

  // What the track shows; all parts of colours run from 0 to 1.
  void SetBackgroundColor(float red, float green, float blue);
  void SetBackgroundRep(VEX2DRep*, int owned); // null: nothing. An owned one ends when it is replaced
  void SetHueBackground(float saturation, float luminance);
  void SetSaturationBackground(float hue, float luminance);
  void SetLumBackground(float hue, float saturation);

private:
  struct Hsl {
    float hue, saturation, luminance;
  };
  void SetRampBackground(Hsl color, float Hsl::*rising);
  void EndBackground();

  void UpdateValue(double);
  void MoveKnob(float x);
  void BeginMoveCursorCB(VEXCommand*, VEXNotification*, void*);
  void MoveCursorCB(VEXCommand*, VEXNotification*, void*);
  void EndMoveCursorCB(VEXCommand*, VEXNotification*, void*);
  bool FollowHand(); // false when it is where the knob is

  const int _width, _height;
  const int _trackLength;
  double _min = 0, _max, _step = 1;
  int _stepCount;
  double _value = 0, _lastDragged = 0, _valueBeforeDrag = 0;
  float _knobX = 0;
  bool _isSet = false; // since the last new range

  VEX2DViewer* _viewer;
  VEX2DIndicator* _hand;
  VEX2DBagRep* _knob;
  VEX2DRep* _frame;
  VEXVar<VEX2DRep> _background;
  bool _ownsBackground = false;
};
