/*
 * Keeps one direction and offers several ways to change it. Typed coordinates are stored as they
 * stand, while the turn and orientation buttons work out a new direction, show it in the fields
 * and store it. Each way ends in the same notification to the father, who then fetches the
 * direction. A change of the step has a notification of its own and leaves the direction alone.
 */
#include "VEXKyLightSourceDirectionPanel.h"

#include "VEXCleaner.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXFrmEditor.h"
#include "VEXKyLightSourceNotifications.h"
#include "VEXMathPlane.h"
#include "VEXMathTransformation.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr const char* catalogue = "VEXKyLightSourceDirectionPanel";
constexpr const char* axes[] = {"X", "Y", "Z"};
// The orientation buttons carry 1 to 3 for the axes, 4 to 6 for their opposites and this number
// for the compass.
constexpr int compass = 7; // the last of the quick orientations
const VEXMathVector directions[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};

} // namespace

VEXKyLightSourceDirectionPanel::VEXKyLightSourceDirectionPanel(VEXDialog* parent, VEXCommand* father,
                                                               const VEXString& name)
    : VEXClass(parent, name, 0x1640401), _directionModified(new VEXKyModifFromDialogNotification),
      _stepModified(new VEXKyModifyStepValueNotification) {
  SetFather(father);
  SetButtonTitle(VEXDlgDiaOK, VEXMsgCatalog::BuildMessage(catalogue, "BOK"));
  // Without an editor the compass stays null, which Orient allows for.
  if (VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    _compass = editor->Get3DCompass();
  auto* main = new VEXDlgFrame(this, "MainFrm", VEXPlainGrid);
  main->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
  main->SetGridColumnResizable(0);
  AddCoordinates(AddFrame(main, 0, "DirectionFrm"));
  AddStepButtons(AddFrame(main, 1, "StepRotationFrm"));
  AddOrientations(AddFrame(main, 2, "QuickOrientationFrm"));
}

// The notifications may still be in use when the panel goes, so their deletion waits for the end
// of the transaction.
VEXKyLightSourceDirectionPanel::~VEXKyLightSourceDirectionPanel() {
  for (VEXNotification* notification : {_directionModified, _stepModified})
    VEXCleaner::DeleteOnTransactionEnd(notification);
}

VEXDlgFrame* VEXKyLightSourceDirectionPanel::AddFrame(VEXDialog* main, int row, const char* name) {
  auto* frame = new VEXDlgFrame(main, name, 1);
  frame->SetGridConstraints(row, 0, 1, 1, VEXFillsCell);
  return frame;
}

void VEXKyLightSourceDirectionPanel::AddCoordinates(VEXDialog* frame) {
  for (int i = 0; i < 3; ++i) {
    (new VEXDlgLabel(frame, VEXString(axes[i]) + "Lbl", 0x100000))->SetGridConstraints(i, 0, 1, 1, VEXFillsCell);
    auto* spinner = new VEXDlgSpinner(frame, VEXString(axes[i]) + "Spn", 0x40000);
    spinner->SetGridConstraints(i, 1, 1, 1, VEXFillsCell);
    spinner->SetRange(-1, 1, 20, 0);
    spinner->SetFormat("%4.3f");
    spinner->SetPrecision(4, 0);
    AddAnalyseNotificationCB(spinner, spinner->GetSpinnerModifyNotification(),
                             &VEXKyLightSourceDirectionPanel::ReadCoordinates);
    _coordinates[static_cast<std::size_t>(i)] = spinner;
  }
}

void VEXKyLightSourceDirectionPanel::AddStepButtons(VEXDialog* frame) {
  _step = new VEXDlgSpinner(frame, "StepValue", 0x40000);
  _step->SetGridConstraints(0, 0, 3, 1, VEXFillsCell);
  _step->SetRange(-180, 180, 360, 0);
  _step->SetFormat("%5.2f");
  _step->SetCurrentValue(10, 0);
  AddAnalyseNotificationCB(_step, _step->GetSpinnerModifyNotification(), &VEXKyLightSourceDirectionPanel::TellOfStep);
  for (int i = 0; i < 6; ++i) { // plus and minus for each axis
    auto* button = new VEXDlgPushButton(frame, VEXString(axes[i / 2]) + (i % 2 ? "Minus" : "Plus"));
    // The columns are the axes, with plus above minus: i = 3 is the minus button of Y, in row 2,
    // column 1.
    button->SetGridConstraints(1 + i % 2, i / 2, 1, 1, VEXFillsCell);
    // The data is i + 1, and Turn takes the 1 off again.
    AddAnalyseNotificationCB(button, button->GetPushBActivateNotification(), &VEXKyLightSourceDirectionPanel::Turn,
                             VEXDataOfInt(i + 1));
  }
}

void VEXKyLightSourceDirectionPanel::AddOrientations(VEXDialog* frame) {
  const auto add = [&](const VEXString& name, int row, int column, int columns, int which) {
    auto* button = new VEXDlgPushButton(frame, name);
    button->SetGridConstraints(row, column, columns, 1, VEXFillsCell);
    AddAnalyseNotificationCB(button, button->GetPushBActivateNotification(), &VEXKyLightSourceDirectionPanel::Orient,
                             VEXDataOfInt(which));
  };
  for (int i = 0; i < 3; ++i) {
    add(VEXString(axes[i]) + "Dir", 0, i, 1, i + 1);
    add(VEXString("Minus") + axes[i] + "Dir", 1, i, 1, i + 4);
  }
  add("CompassDir", 2, 0, 3, compass);
}

// The stored direction keeps its full precision; the fields show it with three decimals.
void VEXKyLightSourceDirectionPanel::SetDirection(const VEXMathDirectionf& direction) {
  _direction = direction;
  const float parts[] = {direction.x, direction.y, direction.z};
  for (std::size_t i = 0; i < 3; ++i)
    _coordinates[i]->SetCurrentValue(parts[i], 0);
}

void VEXKyLightSourceDirectionPanel::Take(const VEXMathDirectionf& direction) {
  SetDirection(direction);
  SendNotification(GetFather(), _directionModified);
}

/// The fields keep what was typed.
void VEXKyLightSourceDirectionPanel::ReadCoordinates(VEXCommand*, VEXNotification*, void*) {
  // All three fields are read, whichever one changed. They are not written back, so the user's
  // typing is left undisturbed.
  _direction = VEXMathDirectionf(_coordinates[0]->GetCurrentValue(), _coordinates[1]->GetCurrentValue(),
                                 _coordinates[2]->GetCurrentValue());
  SendNotification(GetFather(), _directionModified);
}

void VEXKyLightSourceDirectionPanel::TellOfStep(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _stepModified);
}

void VEXKyLightSourceDirectionPanel::Turn(VEXCommand*, VEXNotification*, void* which) {
  // Odd numbers are the minus buttons, and half the number gives the axis. The minus button of X
  // sends 2, which becomes 1: axis 0, turned by -10 degrees with the first step value. A negative
  // step swaps the meaning of plus and minus.
  const int button = VEXIntOfData(which) - 1;
  const double degrees = button % 2 ? -GetStepValue() : GetStepValue();
  const VEXMathTransformation turn(VEXMathLine(_rotationPoint, VEXMathDirection(directions[button / 2])), degrees);
  // Each turn starts from the direction of the moment, so repeated clicks add up.
  Take(VEXMathDirectionf(VEXMathDirection(turn * VEXMathVector(_direction))));
}

void VEXKyLightSourceDirectionPanel::Orient(VEXCommand*, VEXNotification*, void* which) {
  const int button = VEXIntOfData(which);
  // For the opposite of Y the number is 5: (5 - 1) % 3 = 1 picks Y, and being above 3 it is
  // reversed.
  if (button < compass)
    return Take(VEXMathDirectionf(VEXMathDirection(directions[(button - 1) % 3] * (button > 3 ? -1.0 : 1.0))));
  VEXMathPlane plane;
  if (_compass)
    _compass->GetPlane(plane);
  // Without a compass the present direction is taken again, and the father is told all the same.
  Take(_compass ? VEXMathDirectionf(plane.GetNormal()) : _direction);
}

const char* VEXKyLightSourceDirectionPanel::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : catalogue;
}
