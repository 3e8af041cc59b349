#pragma once

#include "VEXDlgControl.h"

/// What lists and combos have in common: lines of text, counted from 0, some of them selected.
class VEXDlgLines : public VEXClass<VEXDlgLines, VEXDlgControl> {
public:
  using VEXClass::VEXClass;
  enum { Insert = 64, Replace = 128 };

  /// Insert puts the text before the line, -1 at the end. Replace writes over the line; just behind the last it
  /// appends.
  void SetLine(const VEXUnicodeString&, int line, int flag = Insert);
  VEXUnicodeString GetLine(int line) const; // empty when there is none
  int GetLineCount() const { return static_cast<int>(_lines.size()); }
  void RemoveLine(int line);
  void ClearLine(); // all of them

protected:
  bool HasLine(int line) const { return line >= 0 && line < GetLineCount(); }
  int GetLongestLine() const;

  std::vector<int> _selected; // ascending

private:
  std::vector<VEXUnicodeString> _lines;
};
