/*
 * Works out the group of a radio button, lets a click choose it and draws circle, dot and caption.
 * The group is gathered anew from the parent's children at each call, so it needs no registration.
 */
#include "VEXDlgRadioButton.h"

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

std::vector<VEXDlgRadioButton*> VEXDlgRadioButton::GetGroup() const {
  std::vector<VEXDlgRadioButton*> group;
  // Without a parent the group is empty and lacks even the button itself.
  if (GetParent())
    for (VEXDialog* sibling : GetParent()->GetChildren())
      if (auto* radio = dynamic_cast<VEXDlgRadioButton*>(sibling))
        group.push_back(radio);
  return group;
}

bool VEXDlgRadioButton::UserClick() {
  return UserAct([this] { Choose(1); });
}

void VEXDlgRadioButton::GetSize(int& width, int& height) const {
  width = GetTextWidth(GetCaption().GetLength()) + 20;
  height = VEXSvg::LineHeight;
}

void VEXDlgRadioButton::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  out << "<circle cx=\"7\" cy=\"10\" r=\"6.5\" fill=\"white\" stroke=\"#90a4ae\"/>\n";
  if (GetState() == VEXDlgCheck)
    out << "<circle cx=\"7\" cy=\"10\" r=\"3.5\" fill=\"#1565c0\"/>\n";
  VEXSvg::WriteText(out, 20, 14, GetCaption().ConvertToChar());
}
