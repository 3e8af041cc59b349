#pragma once

#include <array>
#include <vector>

/// A colour scale: blocks of one colour each, with a value at the boundary between neighbours.
///
/// Block 0 takes the values below the minimum, the last one those above the maximum. Of n blocks the boundaries are 0,
/// the minimum, to n - 2, the maximum; boundary k lies between the blocks k and k + 1. What the user has not imposed,
/// colours and values, runs evenly between what he has. The fourth part of a colour is 0 where a block has none.
class VEXKyColorScaleParams {
public:
  void SetNbBlocks(int n); // once: a scale keeps its blocks
  int GetNbBlocks() const { return _count; }

  // Kept for the owner
  void SetUndefineColor(const int& red, const int& green, const int& blue, const int& fourth) {
    _undefined = {red, green, blue, fourth};
  }
  void GetUndefineColor(int* colour) const; // of four parts
  void SetBelowMinColor(int red, int green, int blue, int fourth) { _belowMinimum = {red, green, blue, fourth}; }
  void SetAboveMaxColor(int red, int green, int blue, int fourth) { _aboveMaximum = {red, green, blue, fourth}; }
  void SetGlobalColorsInterpolationMode(int first, int second) { _colorsInterpolation = {first, second}; }
  void SetGlobalValuesInterpolationMode(int first, int second) { _valuesInterpolation = {first, second}; }
  void SaveToSettings(const char* settings) {}     // scales are kept in no settings
  void UpdateFromSettings(const char* settings) {} // likewise

  /// A value lies on a boundary when it is no farther from it.
  long SetColorScaleTolerance(double tolerance) { return _tolerance = tolerance, 0; }

  // Colours; 1 done, 0 refused. Those of the ends stay imposed.
  void SetImposedColorsMode(int count, int* blocks, int* red, int* green, int* blue, int* fourth, int* modes);
  int SetImposedColor(int block); // as it is now
  int SetImposedNoColor(int block);
  int SetImposedColorModeOff(int blockFromOne);

  // Values; 1 done, 0 refused
  void SetMinMaxValues(double minimum, double maximum);
  void SetImposedValuesMode(int count, int* boundaries, double* values, int* modes);
  int SetImposedMinUserValue(double); // up to the next imposed value
  int SetImposedMaxUserValue(double);
  int SetImposedValueModeOff(int boundary);

  // The results stay the scale's own.
  void InterpolateColors(int*& red, int*& green, int*& blue, int*& fourth);
  void InterpolateValues(float*& values);
  void GetRGBColors(int* red, int* green, int* blue) const;

  /// The colour of each value. Of a single one the answer tells where it lies: 0 below the minimum, the last block
  /// above the maximum. -1: nothing to answer with.
  int GetColors(int count, double* values, int* red, int* green, int* blue, int* fourth);

protected:
  using Colour = std::array<int, 4>;
  // Nothing here reads these.
  Colour _belowMinimum{}, _aboveMaximum{};
  std::array<int, 2> _colorsInterpolation{0, 1}, _valuesInterpolation{0, 1};
  std::vector<int> _colourModes, _valueModes;

private:
  using Colours = std::array<std::vector<int>, 4>; // by part, then by block
  static Colour At(const Colours& colours, int block);
  static void Put(const Colour& colour, Colours& colours, int block);

  int CountBoundaries() const { return _count > 1 ? _count - 1 : 0; }
  void MakeColours();
  void MakeValues();
  void ImposeColour(int block, int mode);
  void ImposeValue(int boundary, double value);
  void InterpolateColors();
  void InterpolateValues();
  Colour ColourOf(double value, int& place) const;

  int _count = 0;
  Colours _colours, _imposedColours;       // empty until they are needed, as all lists here
  std::vector<char> _hasColour, _hasValue; // imposed, by block and by boundary
  std::vector<double> _imposedValues;
  std::vector<float> _values;
  Colour _undefined{255, 255, 255, 0};
  double _minimum = 0, _maximum = 1, _tolerance = 0.001;
};
