/*
 * Holds the settings of a curvature analysis as plain values, without checking them: a density
 * below 2 is only raised by the analysis itself. Limits, tolerance and quick colour may be unset,
 * and their getters then leave the caller's default alone.
 */
#pragma once

#include <optional>

#include "VEXKyParameters.h"
#include "VEXMathPlane.h"

/// What a curvature analysis computes and shows.
class VEXKyCurvatureParameters : public VEXKyParameters {
public:
  // Bits that are combined. ByLength only matters where there is no wire of several edges, whose
  // ratios go first.
  enum Flag : unsigned {
    WithoutTurns = 0x1, // their positions are not named
    Radius = 0x4,       // else curvature
    ByLength = 0x800000,
    QuickMode = 0x8000000
  };

  VEXKyCurvatureParameters() = default;
  VEXKyCurvatureParameters(unsigned flags, int density, double amplitude, const VEXMathPlane& plane) {
    Set(flags, density, amplitude, plane);
  }
  // Replaces these four only. The automatic amplitude and the values that may be unset stay as
  // they were.
  void Set(unsigned flags, int density, double amplitude, const VEXMathPlane& plane) {
    _flags = flags;
    _density = density;
    _amplitude = amplitude;
    _plane = plane;
  }

  int GetDensity() const { return _density; } // samples on a curve
  void SetDensity(int density) { _density = density; }
  double GetAmplitude() const { return _amplitude; } // of what is drawn
  void SetAmplitude(double amplitude) { _amplitude = amplitude; }
  double GetAutoAmplitude() const { return _autoAmplitude; }
  void SetAutoAmplitude(double amplitude) { _autoAmplitude = amplitude; }
  const VEXMathPlane& GetPlane() const { return _plane; }
  void SetPlane(const VEXMathPlane& plane) { _plane = plane; }

  // Values that may be unset: 0 then, and the argument stays.
  int GetTolerance(double& tolerance) const { return Read(_tolerance, tolerance); }
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  int GetMaxRadiusValue(double& radius) const { return Read(_maxRadius, radius); }
  void SetMaxRadiusValue(double radius) { _maxRadius = radius; }
  int GetMinCurvatureValue(double& curvature) const { return Read(_minCurvature, curvature); }
  void SetMinCurvatureValue(double curvature) { _minCurvature = curvature; }
  int GetQuickModeColor(unsigned& colour) const { return Read(_quickColour, colour); }
  void SetQuickModeColor(unsigned colour) { _quickColour = colour; }

private:
  // Callers put their default into the argument first, as the analysis does with red for the quick
  // colour.
  template <class T> static int Read(const std::optional<T>& from, T& to) { return from ? (to = *from, 1) : 0; }

  // Ends included: 10 samples make 9 steps.
  int _density = 10;
  double _amplitude = 10, _autoAmplitude = 1;
  VEXMathPlane _plane;
  // Once set, one of these can't be unset by itself, only by assigning whole settings.
  std::optional<double> _tolerance, _maxRadius, _minCurvature;
  std::optional<unsigned> _quickColour;
};
