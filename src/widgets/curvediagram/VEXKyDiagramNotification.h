#pragma once

#include "VEXNotification.h"

// What the notifications of the curve diagram carry, on their way from a curve or a frame up to the diagram's owner.

/// Concerns a layer.
template <class Self> class VEXKyLayerNotification : public VEXClass<Self, VEXNotification> {
public:
  explicit VEXKyLayerNotification(int layer = -1) : _layer(layer) {}
  int GetLayerID() const { return _layer; }
  void SetLayerID(int layer) { _layer = layer; }

private:
  int _layer;
};

/// A layer has a new colour, 0 to 255 each.
template <class Self> class VEXKyLayerColorNotification : public VEXKyLayerNotification<Self> {
public:
  VEXKyLayerColorNotification(int red, int green, int blue, int layer)
      : VEXKyLayerNotification<Self>(layer), _red(red), _green(green), _blue(blue) {}
  int GetRed() const { return _red; }
  int GetGreen() const { return _green; }
  int GetBlue() const { return _blue; }
  void SetRed(int red) { _red = red; }
  void SetGreen(int green) { _green = green; }
  void SetBlue(int blue) { _blue = blue; }

private:
  int _red, _green, _blue;
};

/// The cursor was dropped at X: on a layer, or with layer 0 by itself.
template <class Self> class VEXKyDropNotification : public VEXKyLayerNotification<Self> {
public:
  VEXKyDropNotification(float x, int layer) : VEXKyLayerNotification<Self>(layer), _x(x) {}
  float GetXValue() const { return _x; }
  void SetXValue(float x) { _x = x; }

private:
  float _x;
};

/// The cursor of a viewer has moved to X.
template <class Self> class VEXKyCursorMoveNotification : public VEXClass<Self, VEXNotification> {
public:
  VEXKyCursorMoveNotification(float x, int viewer) : _x(x), _viewer(viewer) {}
  float GetXValue() const { return _x; }
  void SetXValue(float x) { _x = x; }
  int GetViewerNumber() const { return _viewer; }
  void SetViewerNumber(int viewer) { _viewer = viewer; }

private:
  float _x;
  int _viewer;
};
