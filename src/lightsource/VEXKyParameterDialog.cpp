/*
 * Shows three colours in two ways, as sliders from 0 to 1 and as red, green and blue fields from 0
 * to 255, with one of the two enabled at a time. The father fills both and is told when the user
 * changes either, by a notification that names the colour and the way it was given. The typed
 * parts are also kept as numbers, and it is these that are read back, not the text of the fields.
 */
#include "VEXKyParameterDialog.h"

#include <cmath>

#include "VEXCleaner.h"
#include "VEXDlgLabel.h"
#include "VEXKyLightSourceNotifications.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr const char* parameterCatalogue = "VEXKyParameterDialog";
constexpr int most = 255;

} // namespace

VEXKyParameterDialog::VEXKyParameterDialog(VEXDialog* parent, VEXCommand* father, const VEXString& name)
    : VEXClass(parent, name, 0x1240401) {
  SetFather(father);
  SetButtonTitle(VEXDlgDiaOK, VEXMsgCatalog::BuildMessage(parameterCatalogue, "BOK"));
  _whiteMode = new VEXDlgRadioButton(this, "WhiteModeRdBt");
  _whiteMode->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
  auto* colourMode = new VEXDlgRadioButton(this, "RGBModeRdBt");
  colourMode->SetGridConstraints(1, 0, 1, 1, VEXFillsCell);
  _whiteMode->SetState(VEXDlgCheck, 0);
  _intensities = new VEXDlgFrame(this, "HSLFrm", 0x40001);
  _intensities->SetGridConstraints(0, 1, 1, 1, VEXFillsCell);
  _colours = new VEXDlgFrame(this, "RGBFrm", 0x40001);
  _colours->SetGridConstraints(1, 1, 1, 1, VEXFillsCell);
  // The rows are indexed by Kind, so their order here must follow it.
  _rows = {MakeRow(Ambient, "Ambient"), MakeRow(Diffuse, "Diffuse"), MakeRow(Specular, "Specular")};
  for (VEXDlgRadioButton* button : {_whiteMode, colourMode})
    AddAnalyseNotificationCB(button, button->GetRadBModifyNotification(), &VEXKyParameterDialog::SwitchMode);
  // Called by hand once, so that the frames match the button that was checked above.
  SwitchMode(nullptr, nullptr, nullptr);
  // The position is the message: the intensities come first, in the order of Kind, then the
  // colours in the same order, where TakeColour looks for them.
  _notifications = {new VEXKyAmbientModified,    new VEXKyDiffuseModified,    new VEXKySpecularModified,
                    new VEXKyAmbientRGBModified, new VEXKyDiffuseRGBModified, new VEXKySpecularRGBModified};
}

VEXKyParameterDialog::~VEXKyParameterDialog() {
  for (VEXNotification* notification : _notifications)
    VEXCleaner::DeleteOnTransactionEnd(notification);
}

VEXKyParameterDialog::Row VEXKyParameterDialog::MakeRow(Kind kind, const VEXString& name) {
  Row row;
  (new VEXDlgLabel(_intensities, name + "Lbl", 0x40000))->SetGridConstraints(kind, 0, 1, 1, VEXFillsCell);
  row.slider = new VEXDlgSlider(_intensities, name + "Sld");
  row.slider->SetGridConstraints(kind, 1, 1, 1, VEXFillsCell);
  row.slider->SetRange(0, 1, 100);
  row.slider->SetPrecision(3, 0);
  // Listening to the drag too lets the light change while the slider is still moving.
  for (VEXNotification* moved : {row.slider->GetSliderModifyNotification(), row.slider->GetSliderDragNotification()})
    AddAnalyseNotificationCB(row.slider, moved, &VEXKyParameterDialog::TellFather, VEXDataOfInt(kind));
  auto* frame = new VEXDlgFrame(_colours, name + "Frm", 1);
  frame->SetGridConstraints(kind, 0, 1, 1, VEXFillsCell);
  constexpr const char* parts[] = {"Red", "Green", "Blue"};
  for (int i = 0; i < 3; ++i) {
    auto* editor = new VEXDlgEditor(frame, name + parts[i], 0x200000);
    editor->SetGridConstraints(0, i, 1, 1, VEXFillsCell);
    editor->SetVisibleTextWidth(3);
    // The kind goes along as data, so one method serves all nine fields.
    AddAnalyseNotificationCB(editor, editor->GetEditorModifyNotification(), &VEXKyParameterDialog::TakeColour,
                             VEXDataOfInt(kind));
    row.editors[static_cast<std::size_t>(i)] = editor;
  }
  return row;
}

void VEXKyParameterDialog::Row::Show(float r, float g, float b) {
  constexpr double rounding = 1e-3; // a number that was typed comes back
  const double shown[] = {r, g, b};
  // The parts are cut to whole numbers: 0.5 gives 127.5 and shows 127. The small addition saves
  // values just below a whole number, so that 99.9995 shows 100 and not 99.
  for (std::size_t i = 0; i < 3; ++i)
    editors[i]->SetValue(parts[i] = std::trunc(shown[i] * most + rounding), 0);
}

void VEXKyParameterDialog::Row::Read(float& r, float& g, float& b) const {
  float* const read[] = {&r, &g, &b};
  // The reverse of Show: 51 gives 0.2.
  for (std::size_t i = 0; i < 3; ++i)
    *read[i] = static_cast<float>(parts[i] / most);
}

/// What is no number leaves the former one.
void VEXKyParameterDialog::Row::TakeTyped() {
  for (std::size_t i = 0; i < 3; ++i) {
    // Starting from the former part means that a failed conversion changes nothing.
    double typed = parts[i];
    editors[i]->GetText().ConvertToNum(typed);
    // The result is written back to the field: 300 becomes 255, -4 becomes 0 and 12.9 becomes 12.
    editors[i]->SetValue(parts[i] = std::clamp(std::trunc(typed), 0.0, double(most)), 0);
  }
}

void VEXKyParameterDialog::SetSliderValues(float ambient, float diffuse, float specular) {
  _rows[Ambient].slider->SetCurrentValue(ambient, 0);
  _rows[Diffuse].slider->SetCurrentValue(diffuse, 0);
  _rows[Specular].slider->SetCurrentValue(specular, 0);
}

// Only enables and disables; no colour changes and the father is not told.
void VEXKyParameterDialog::SwitchMode(VEXCommand*, VEXNotification*, void*) {
  const bool isWhite = _whiteMode->GetState() == VEXDlgCheck;
  _intensities->SetSensitivity(isWhite ? VEXDlgEnable : VEXDlgDisable);
  _colours->SetSensitivity(isWhite ? VEXDlgDisable : VEXDlgEnable);
}

void VEXKyParameterDialog::TellFather(VEXCommand*, VEXNotification*, void* which) {
  SendNotification(GetFather(), _notifications[static_cast<std::size_t>(VEXIntOfData(which))]);
}

void VEXKyParameterDialog::TakeColour(VEXCommand*, VEXNotification*, void* kind) {
  const int row = VEXIntOfData(kind);
  // The parts must be taken before the father is told, because he reads them in answer.
  _rows[static_cast<std::size_t>(row)].TakeTyped();
  // TellFather uses nothing but the index, so the other two arguments can be null.
  TellFather(nullptr, nullptr, VEXDataOfInt(Colours + row));
}

const char* VEXKyParameterDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : parameterCatalogue;
}
