#pragma once

#include "VEXMathVector.h"

/// How far a label lies from its point, in millimetres of the screen, and in which direction: one of the screen, to the
/// right and upwards, or one of the model. The last one given counts; the other is kept.
class VEXKyLabelShift {
public:
  VEXKyLabelShift() = default;
  template <class Direction> VEXKyLabelShift(const Direction& way, int length) { Set(way, length); }

  void Set(const VEXMathDirection2D& onScreen, int length) { *this = {onScreen, _inModel, true, length}; }
  void Set(const VEXMathDirection& inModel, int length) { *this = {_onScreen, inModel, false, length}; }
  void Set(const VEXMathDirection2D* onScreen, int length) { Set(onScreen ? *onScreen : _onScreen, length); }

  int GetLength() const { return _length; }
  bool IsOnScreen() const { return _isOnScreen; }
  const VEXMathDirection2D& GetOnScreen() const { return _onScreen; }
  const VEXMathDirection& GetInModel() const { return _inModel; }

private:
  VEXKyLabelShift(const VEXMathDirection2D& onScreen, const VEXMathDirection& inModel, bool isOnScreen, int length)
      : _onScreen(onScreen), _inModel(inModel), _isOnScreen(isOnScreen), _length(length) {}

  VEXMathDirection2D _onScreen;
  VEXMathDirection _inModel;
  bool _isOnScreen = true;
  int _length = 0;
};
