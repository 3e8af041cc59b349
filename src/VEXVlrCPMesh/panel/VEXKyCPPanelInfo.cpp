/*
 * Builds the labels and the mode combo of a control point panel on request, and fills the labels
 * from the state handed in. Each Add method creates its widget once, in fixed cells of the panel's
 * grid. The Show methods may come earlier: without its label ShowSelection returns E_FAIL, and
 * ShowSupport does nothing. The support text comes from comparing the compass axes with the
 * model's or the screen's directions, which yields the last part of a message key.
 */
#include "VEXKyCPPanelInfo.h"

#include "VEXDlgFrame.h"
#include "VEXKyCPText.h"
#include "VEXKyPTSupportType.h"

namespace {

VEXUnicodeString Number(int number) {
  VEXUnicodeString text;
  text.BuildFromNum(number, "%2d");
  return text;
}

VEXVar<VEXDlgLabel> AddLabel(VEXDialog* panel, const char* name, int row) {
  auto* frame = new VEXDlgFrame(panel, name, VEXPlainGrid);
  frame->SetGridConstraints(row, 0, 2, 1, VEXFillsCell);
  return new VEXDlgLabel(frame, name);
}

/// For each privileged plane of the compass, which of its directions must be the model's own.
const char* FindPlaceOfCompass(int privileged, const VEXMathAxis& axis, bool isNormal) {
  // Privileged planes count from 1, so 1 takes the first row: with the third axis along z it gives
  // PlaneXY, or NormalZ when the normal is asked for. A compass whose own direction has left the
  // model's gives Unknown.
  const struct {
    VEXMathDirection own, model;
    const char *plane, *normal;
  } cases[] = {
      {axis.GetThirdDirection(), {0, 0, 1}, "PlaneXY", "NormalZ"},
      {axis.GetFirstDirection(), {1, 0, 0}, "PlaneYZ", "NormalX"},
      {axis.GetSecondDirection(), {0, 1, 0}, "PlaneXZ", "NormalY"},
  };
  if (privileged < 1 || privileged > 3)
    return "Unknown";
  const auto& found = cases[privileged - 1];
  return !found.own.IsParallel(found.model) ? "Unknown" : isNormal ? found.normal : found.plane;
}

/// The plane of the compass that lies in the screen.
const char* FindPlaceOfScreen(const VEXMathPlane& screen, const VEXMathAxis& axis) {
  const VEXMathDirection first = screen.GetFirstDirection(), second = screen.GetSecondDirection();
  // The two axes may match the screen's directions in either order, so a view turned by a quarter
  // still finds its plane. Turned by 30 degrees in the screen, the axes match neither direction
  // and the answer is Unknown.
  const auto lieIn = [&](const VEXMathDirection& a, const VEXMathDirection& b) {
    return (a.IsParallel(first) && b.IsParallel(second)) || (a.IsParallel(second) && b.IsParallel(first));
  };
  const VEXMathDirection u = axis.GetFirstDirection(), v = axis.GetSecondDirection(), w = axis.GetThirdDirection();
  return lieIn(u, v) ? "PlaneXY" : lieIn(u, w) ? "PlaneXZ" : lieIn(v, w) ? "PlaneYZ" : "Unknown";
}

const char* FindPlace(int support, const VEXI3DCompass_var& compass, const VEXMathPlane& screen) {
  if (!compass)
    return "Unknown";
  VEXMathAxis axis;
  compass->GetPosition(axis);
  if (support == VEXKyCompassNormal || support == VEXKyCompassPlane)
    return FindPlaceOfCompass(compass->GetPrivilegedPlane(), axis, support == VEXKyCompassNormal);
  return support == VEXKyScreenPlane ? FindPlaceOfScreen(screen, axis) : "Unknown";
}

} // namespace

// What is selected

void VEXKyCPPanelInfo::AddSelection(VEXDialog* panel) {
  if (!_selection)
    _selection = AddLabel(panel, "CpInfo", 3);
}

HRESULT VEXKyCPPanelInfo::ShowSelection(int position, int total, int selected) const {
  if (!_selection)
    return E_FAIL;
  const auto text = [](const char* key) {
    return VEXKyCPText(VEXString("VEXKyCPFrame.CPInfoFrame.CPInfoLabel.") + key);
  };
  // These values stay for input outside the cases below: a position under -1 gives no element
  // text, and a negative count or one above the total keeps the dashes. Number pads to two
  // characters, so 3 of 16 reads " 3/16", while 16 of 16 becomes the text for all. Zero is tested
  // first, so 0 of 0 reads as none.
  VEXUnicodeString element, count = "--/--";
  if (position >= 0)
    element = text("Element") + Number(position);
  else if (position == -1)
    element = text("AllMesh");
  if (selected == 0)
    count = text("None");
  else if (selected > 0 && selected < total)
    count = Number(selected) + "/" + Number(total);
  else if (selected > 0 && selected == total)
    count = text("All");
  _selection->SetTitle(element + "- " + text("Selected") + count);
  return S_OK;
}

// Where points are led

void VEXKyCPPanelInfo::AddSupport(VEXDialog* panel) {
  if (!_support)
    _support = AddLabel(panel, "SupportInfo", 4);
}

void VEXKyCPPanelInfo::ShowSupport(int support, const VEXI3DCompass_var& compass, const VEXMathPlane& screen) const {
  const VEXString keys = "VEXKyCPFrame.SupportInfoFrame.SupportInfoLabel.";
  if (_support)
    _support->SetTitle(VEXKyCPText(keys + "Support") + VEXKyCPText(keys + FindPlace(support, compass, screen)));
}

// Dynamic or static

void VEXKyCPPanelInfo::AddModes(VEXDialog* panel, int mode) {
  if (_modes)
    return;
  auto* frame = new VEXDlgFrame(panel, "CpStatic", VEXPlainGrid);
  frame->SetGridConstraints(2, 2, 1, 1, VEXFillsCell);
  _modes = VEXVar<VEXDlgCombo>(new VEXDlgCombo(frame, "Combo"));
  _modes->SetLine(VEXKyCPText("VEXKyCPFrame.CpStatic.Combo.DynamicMode.Title"), 0);
  _modes->SetLine(VEXKyCPText("VEXKyCPFrame.CpStatic.Combo.StaticMode.Title"), 1);
  _modes->SetVisibleTextWidth(5);
  _modes->SetSelect(mode == 1, 0);
  _modes->SetShortHelp(VEXKyCPText("StaticDynamicComboShortHelpMsg.Message"));
  _modes->SetLongHelp(VEXKyCPText("StaticDynamicComboLongHelpMsg.Message"));
}
