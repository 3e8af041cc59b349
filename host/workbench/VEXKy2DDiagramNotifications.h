#pragma once

#include "VEXNotification.h"

// What a hand does to a diagram. Each diagram sends one object of a kind again and again.

/// The diagram was closed.
class VEXKy2DDiagramExitNotification : public VEXClass<VEXKy2DDiagramExitNotification, VEXNotification> {};

/// The cursor was moved.
class VEXKy2DDiagramRunningPointNotification
    : public VEXClass<VEXKy2DDiagramRunningPointNotification, VEXNotification> {
public:
  float GetXValue() const { return _x; }
  /// Whether each curve stands for a share of the longest one, drawn as wide as that.
  unsigned char IsPercentage() const { return _percentage; }
  /// The point at the cursor, as whoever has found it counts them; -1 for none.
  void SetIndexValue(int index) { _index = index; }
  int GetIndexValue() const { return _index; }

private:
  friend class VEXKy2DDiagram;
  float _x = 0;
  unsigned char _percentage = 0;
  int _index = -1;
};

/// Points are wanted where the cursor is.
class VEXKy2DDiagramDropPointNotification : public VEXClass<VEXKy2DDiagramDropPointNotification, VEXNotification> {
public:
  float GetXValue() const { return _x; }
  unsigned char IsPercentage() const { return _percentage; } // as of the cursor
  int GetCurveId() const { return _curve; }                  // from 1; 0: on all curves

private:
  friend class VEXKy2DDiagram;
  float _x = 0;
  unsigned char _percentage = 0;
  int _curve = 0;
};

/// Another colour was chosen.
class VEXKy2DDiagramColorNotification : public VEXClass<VEXKy2DDiagramColorNotification, VEXNotification> {
public:
  enum Mode { OneCurve = 0, FeatureColors = 1 };
  int GetMode() const { return _mode; }     // the second: every curve has that of its feature, here the first one's
  int GetCurveId() const { return _curve; } // from 0
  unsigned GetColor() const { return _colour; }

private:
  friend class VEXKy2DDiagram;
  int _mode = OneCurve, _curve = 0;
  unsigned _colour = 0;
};

/// A curve stands out from now on.
class VEXKy2DDiagramHighlightNotification : public VEXClass<VEXKy2DDiagramHighlightNotification, VEXNotification> {
public:
  int GetCurveId() const { return _curve; } // from 0

private:
  friend class VEXKy2DDiagram;
  int _curve = 0;
};

/// A curve no longer stands out.
class VEXKy2DDiagramNoHighlightNotification : public VEXClass<VEXKy2DDiagramNoHighlightNotification, VEXNotification> {
public:
  int GetCurveId() const { return _curve; } // from 0

private:
  friend class VEXKy2DDiagram;
  int _curve = 0;
};
