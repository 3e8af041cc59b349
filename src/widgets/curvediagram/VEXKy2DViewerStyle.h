#pragma once

/// How the curves of a viewer are laid over each other.
class VEXKy2DViewerStyle {
public:
  enum XScale { XFitted = -1, XAsGiven = -2 }; // every curve fills the common range
  enum YScale { YFitted = -1, YAsGiven = -2 };
  enum Origin { AtOrigin = -1, InPlace = -2 }; // curves begin at (0, 0)
  enum Log { Logarithmic = -1, Linear = -2 };  // of Y
  enum Inv { Inverse = -1, Direct = -2 };      // 1 / Y

  virtual ~VEXKy2DViewerStyle() = default;
  VEXKy2DViewerStyle() = default;
  VEXKy2DViewerStyle(const VEXKy2DViewerStyle&) = default;
  VEXKy2DViewerStyle& operator=(const VEXKy2DViewerStyle&) = default;

  XScale GetXScale() const { return _xScale; }
  YScale GetYScale() const { return _yScale; }
  Origin GetOrigin() const { return _origin; }
  Log GetLog() const { return _log; }
  Inv GetInv() const { return _inverse; }
  void SetXScale(XScale scale) { _xScale = scale; }
  void SetYScale(YScale scale) { _yScale = scale; }
  void SetOrigin(Origin origin) { _origin = origin; }
  void SetLog(Log log) { _log = log; }
  void SetInv(Inv inverse) { _inverse = inverse; }

private:
  XScale _xScale = XAsGiven;
  YScale _yScale = YAsGiven;
  Origin _origin = InPlace;
  Log _log = Linear;
  Inv _inverse = Direct;
};
