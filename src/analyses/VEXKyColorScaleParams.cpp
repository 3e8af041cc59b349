/*
 * Derives a complete colour scale from the colours and boundary values that are imposed, and finds
 * the colour of a value in it. The setters flag a place and store what was given; the
 * interpolations read both and write the finished lists, from which the lookups answer. GetColors
 * renews those lists itself before it looks anything up. The number of blocks has to be set first,
 * since the lists take their size from it.
 */
#include "VEXKyColorScaleParams.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

bool HasAny(const std::vector<char>& imposed) { return std::find(imposed.begin(), imposed.end(), 1) != imposed.end(); }

/// Calls f(before, after, i) for each free place between two imposed ones.
template <class F> void ForEachBetween(const std::vector<char>& imposed, F f) {
  // Stays -1 until an imposed place is met, so free places ahead of the first one are skipped;
  // those behind the last are not reached either. With 1 and 4 imposed out of six, f gets 2 and 3.
  int before = -1;
  for (int after = 0; after < static_cast<int>(imposed.size()); ++after) {
    if (!imposed[after])
      continue;
    for (int i = before + 1; before >= 0 && i < after; ++i)
      f(before, after, i);
    before = after;
  }
}

} // namespace

VEXKyColorScaleParams::Colour VEXKyColorScaleParams::At(const Colours& colours, int block) {
  return {colours[0][block], colours[1][block], colours[2][block], colours[3][block]};
}

void VEXKyColorScaleParams::Put(const Colour& colour, Colours& colours, int block) {
  for (std::size_t part = 0; part < colour.size(); ++part)
    colours[part][block] = colour[part];
}

void VEXKyColorScaleParams::SetNbBlocks(int n) {
  if (_count == 0 && n > 0)
    _count = n;
}

void VEXKyColorScaleParams::GetUndefineColor(int* colour) const {
  if (colour)
    std::copy(_undefined.begin(), _undefined.end(), colour);
}

// Colours

void VEXKyColorScaleParams::MakeColours() {
  // Made once, so later calls keep what is imposed.
  if (!_hasColour.empty())
    return;
  _hasColour.assign(_count, 0);
  _colourModes.assign(_count, -1);
  for (std::size_t part = 0; part < _imposedColours.size(); ++part)
    _imposedColours[part].assign(_count, part < 3 ? -1 : 0);
}

void VEXKyColorScaleParams::ImposeColour(int block, int mode) {
  _hasColour[block] = 1;
  _colourModes[block] = mode;
}

void VEXKyColorScaleParams::SetImposedColorsMode(int count, int* blocks, int* red, int* green, int* blue, int* fourth,
                                                 int* modes) {
  MakeColours();
  const int* const parts[] = {red, green, blue, fourth};
  for (int i = 0; blocks && i < count; ++i) {
    const int block = blocks[i];
    if (block < 0 || block >= _count)
      continue;
    // Without modes the block keeps the one it had; a part whose array is null likewise keeps its
    // number.
    ImposeColour(block, modes ? modes[i] : _colourModes[block]);
    for (std::size_t part = 0; part < std::size(parts); ++part)
      if (parts[part])
        _imposedColours[part][block] = parts[part][i];
  }
}

// Freezes the computed colour as an imposed one, so it is refused until an interpolation has run.
int VEXKyColorScaleParams::SetImposedColor(int block) {
  if (block < 0 || block >= _count || _hasColour.empty() || _colours[0].empty())
    return 0;
  ImposeColour(block, 0);
  Put(At(_colours, block), _imposedColours, block);
  return 1;
}

int VEXKyColorScaleParams::SetImposedNoColor(int block) {
  if (!SetImposedColor(block))
    return 0;
  // Written to both lists, so the change shows at once and also survives the next interpolation.
  _colours[3][block] = _imposedColours[3][block] = 0;
  return 1;
}

int VEXKyColorScaleParams::SetImposedColorModeOff(int blockFromOne) {
  // The range leaves out both end blocks: of 5 blocks, 2 to 4 are accepted and release the blocks
  // 1 to 3.
  if (blockFromOne < 2 || blockFromOne >= _count)
    return 0;
  MakeColours();
  _hasColour[blockFromOne - 1] = 0;
  return 1;
}

// Reads _hasColour for each block, so callers first make sure that a colour is imposed. Blocks
// outside the outermost imposed ones get the undefined colour.
void VEXKyColorScaleParams::InterpolateColors() {
  for (std::vector<int>& part : _colours)
    part.resize(_count);
  for (int block = 0; block < _count; ++block)
    Put(_hasColour[block] ? At(_imposedColours, block) : _undefined, _colours, block);
  ForEachBetween(_hasColour, [this](int before, int after, int block) {
    for (std::size_t part = 0; part < _colours.size(); ++part) { // whole steps
      // The step is cut to a whole number before it is multiplied: from 0 to 255 over 4 blocks it
      // is 63, giving 63, 126 and 189. The wide integers keep the difference from overflowing.
      const std::int64_t from = _imposedColours[part][before], to = _imposedColours[part][after];
      _colours[part][block] = static_cast<int>(from + (to - from) / (after - before) * (block - before));
    }
  });
}

void VEXKyColorScaleParams::InterpolateColors(int*& red, int*& green, int*& blue, int*& fourth) {
  const bool any = HasAny(_hasColour);
  if (any)
    InterpolateColors();
  int** const out[] = {&red, &green, &blue, &fourth};
  for (std::size_t part = 0; part < std::size(out); ++part)
    *out[part] = any ? _colours[part].data() : nullptr;
}

void VEXKyColorScaleParams::GetRGBColors(int* red, int* green, int* blue) const {
  if (!red || !green || !blue)
    return;
  int* const out[] = {red, green, blue};
  for (std::size_t part = 0; part < std::size(out); ++part)
    std::copy(_colours[part].begin(), _colours[part].end(), out[part]);
}

// Values

void VEXKyColorScaleParams::MakeValues() {
  // Unlike the colours, these lists are also made anew once no value is imposed any longer, which
  // forgets released values and their modes.
  if (HasAny(_hasValue))
    return;
  _hasValue.assign(CountBoundaries(), 0);
  _valueModes.assign(CountBoundaries(), -1);
  _imposedValues.assign(CountBoundaries(), 0);
}

void VEXKyColorScaleParams::ImposeValue(int boundary, double value) {
  if (!_hasValue[boundary])
    _valueModes[boundary] = 0;
  _hasValue[boundary] = 1;
  _imposedValues[boundary] = value;
}

void VEXKyColorScaleParams::SetMinMaxValues(double minimum, double maximum) {
  _minimum = minimum;
  _maximum = maximum;
  MakeValues();
  if (_hasValue.empty())
    return;
  ImposeValue(0, minimum);
  ImposeValue(CountBoundaries() - 1, maximum);
}

void VEXKyColorScaleParams::SetImposedValuesMode(int count, int* boundaries, double* values, int* modes) {
  if (!boundaries || !values || !modes)
    return;
  MakeValues();
  for (int i = 0; i < count; ++i) {
    const int boundary = boundaries[i];
    if (boundary < 0 || boundary >= CountBoundaries())
      continue;
    ImposeValue(boundary, values[i]);
    _valueModes[boundary] = modes[i];
    // An imposed end moves the range itself; otherwise InterpolateValues would put the old limit
    // back.
    if (boundary == 0)
      _minimum = values[i];
    if (boundary == CountBoundaries() - 1)
      _maximum = values[i];
  }
  InterpolateValues();
  if (HasAny(_hasColour))
    InterpolateColors();
}

int VEXKyColorScaleParams::SetImposedMinUserValue(double value) {
  MakeValues();
  if (!_hasValue.empty()) {
    // The end may move as far as the next imposed value. Where there is no other, its own stored
    // value is the limit.
    const auto next = std::find(_hasValue.begin() + 1, _hasValue.end(), 1);
    const auto nearest = next != _hasValue.end() ? next - _hasValue.begin() : 0;
    if (value > _imposedValues[nearest])
      return 0;
    ImposeValue(0, value);
  }
  _minimum = value;
  return 1;
}

int VEXKyColorScaleParams::SetImposedMaxUserValue(double value) {
  MakeValues();
  if (!_hasValue.empty()) {
    const auto next = std::find(_hasValue.rbegin() + 1, _hasValue.rend(), 1);
    // Turns the reverse position into an index: for boundary 1, rend - next is 2, and less 1 that
    // gives 1.
    const auto nearest = next != _hasValue.rend() ? _hasValue.rend() - next - 1 : CountBoundaries() - 1;
    if (value < _imposedValues[nearest])
      return 0;
    ImposeValue(CountBoundaries() - 1, value);
  }
  _maximum = value;
  return 1;
}

int VEXKyColorScaleParams::SetImposedValueModeOff(int boundary) {
  if (boundary < 0 || boundary >= CountBoundaries())
    return 0;
  MakeValues();
  _hasValue[boundary] = 0;
  return 1;
}

// Drops imposed values outside the range, then imposes the ends again, so that each free boundary
// lies between two imposed ones. For 0 to 10 on 6 blocks the boundaries become 0, 2.5, 5, 7.5 and
// 10.
void VEXKyColorScaleParams::InterpolateValues() {
  for (int i = 0; i < static_cast<int>(_hasValue.size()); ++i)
    if (_imposedValues[i] < _minimum || _imposedValues[i] > _maximum)
      _hasValue[i] = 0;
  SetMinMaxValues(_minimum, _maximum);
  _values.assign(_imposedValues.begin(), _imposedValues.end());
  ForEachBetween(_hasValue, [this](int before, int after, int i) {
    const float step = (_values[after] - _values[before]) / static_cast<float>(after - before);
    _values[i] = _values[before] + step * static_cast<float>(i - before);
  });
}

void VEXKyColorScaleParams::InterpolateValues(float*& values) {
  InterpolateValues();
  values = _count > 0 ? _values.data() : nullptr;
}

// The colour of a value

int VEXKyColorScaleParams::GetColors(int count, double* values, int* red, int* green, int* blue, int* fourth) {
  if (_count == 0 || !values || !red || !green || !blue || !fourth)
    return -1;
  InterpolateValues();
  if (HasAny(_hasColour))
    InterpolateColors();
  if (_colours[0].empty() || count < 1)
    return 1;
  int place = 1;
  for (int i = 0; i < count; ++i) {
    const Colour colour = ColourOf(values[i], place);
    red[i] = colour[0], green[i] = colour[1], blue[i] = colour[2], fourth[i] = colour[3];
  }
  return count > 1 ? 1 : place;
}

// Works from the outside in. At the ends the tolerance counts only within the range: a value just
// above the maximum already gets the last block.
VEXKyColorScaleParams::Colour VEXKyColorScaleParams::ColourOf(double value, int& place) const {
  const auto isNear = [this](double a, double b) { return std::abs(a - b) <= _tolerance; };
  const auto block = [&](int i, int where) { return place = where, At(_colours, i); };
  const int last = _count - 1;
  place = 1;
  if (std::isnan(value))
    return _undefined;
  if (value < _minimum)
    return block(0, 0);
  if (value > _maximum)
    return block(last, last);
  if (_count < 3) // no block of its own between them
    return block(0, 1);
  if (isNear(value, _minimum) || isNear(_maximum, _minimum))
    return block(1, 1);
  if (isNear(value, _maximum))
    return block(last - 1, 1);
  int k = 0;
  // The bound on k keeps k + 1 a boundary and k + 2 a block. With boundaries at 0, 2.5, 5, 7.5 and
  // 10 the value 6 stops at k = 2, which is block 3.
  while (!isNear(value, _values[k]) && k < last - 2 && value >= _values[k + 1] - _tolerance)
    ++k;
  if (isNear(value, _values[k]))
    return block(k + 1, 1);
  Colour colour = block(k + 1, k);
  // An imposed block shows its plain colour; only an interpolated one blends towards the next.
  if (_hasColour[k + 1])
    return colour;
  const double width = _values[k + 1] - _values[k]; // towards the colour of the next block
  // Boundaries that coincide leave no width to divide by. For 6 between 5 and 7.5 the share is
  // 0.4, so a part going from 100 to 200 becomes 140.
  const double share = width > 0 ? std::clamp((value - _values[k]) / width, 0.0, 1.0) : 0;
  const Colour next = At(_colours, k + 2);
  for (std::size_t part = 0; part < colour.size(); ++part)
    colour[part] = static_cast<int>(colour[part] + (double(next[part]) - colour[part]) * share);
  return colour;
}
