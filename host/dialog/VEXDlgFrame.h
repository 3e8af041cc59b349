#pragma once

#include "VEXDialog.h"

/// Base of composite widgets and viewers. Style: 0x1 its children stand on a grid, 0x80000 without border and title,
/// 0x40000000 free for subclasses.
constexpr std::uint64_t VEXPlainGrid = 0x80001;
class VEXDlgFrame : public VEXClass<VEXDlgFrame, VEXDialog> {
public:
  using VEXClass::VEXClass;
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
