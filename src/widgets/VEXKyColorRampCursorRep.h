#pragma once

#include "VEX2DCustomRep.h"

/// A cursor below a colour ramp: an arrow in the cursor's colour, linked by a line to the editor of its value.
class VEXKyColorRampCursorRep : public VEX2DCustomRep {
public:
  static constexpr double Unplaced = -1;

  /// The index is that of the editor, 0 to 4. The position runs from 0 to 1 along the ramp, or is Unplaced.
  VEXKyColorRampCursorRep(unsigned red, unsigned green, unsigned blue, int index, double position, int symbol);
  VEXKyColorRampCursorRep(const VEXKyColorRampCursorRep&) = delete;

  int GetIndex() const { return _index; }
  void SetIndex(int);
  double GetPosition() const { return _position; }
  void SetPosition(double);
  bool IsPlaced() const { return _position != Unplaced; }
  void GetColor(unsigned& red, unsigned& green, unsigned& blue) const { red = _red, green = _green, blue = _blue; }
  void SetColor(unsigned red, unsigned green, unsigned blue);

  void Build();
  void Empty() { EmptyGPs(); }

private:
  unsigned _red, _green, _blue;
  int _index, _symbol;
  double _position;
};
