#pragma once

#include "VEXDlgLines.h"

/// Shows one of its lines and opens to choose another.
class VEXDlgCombo : public VEXClass<VEXDlgCombo, VEXDlgLines> {
public:
  using VEXClass::VEXClass;

  void SetSelect(int line, int notify); // -1: none; other lines that don't exist change nothing
  int GetSelect() const { return _selected.empty() ? -1 : _selected.front(); }
  VEXNotification* GetComboSelectNotification() { return Event<VEXDlgComboSelectNotification>(); }

  bool UserSelect(int line);

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
