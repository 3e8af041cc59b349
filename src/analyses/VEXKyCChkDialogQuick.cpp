/*
 * Runs the connection check panel once it has been built. Setters called from outside write into
 * the widgets. Callbacks take over what the user changed, bring the related widgets into line
 * silently and then send the father one of four notifications. The type, the info mode and the
 * tolerance are kept beside the widgets, so they can be read even where a widget was not built.
 */
#include "VEXKyCChkDialogQuick.h"

#include <algorithm>

#include "VEX2DPolygonRep.h"
#include "VEXCleaner.h"
#include "VEXColorEditorPanel.h"
#include "VEXDlgEditor.h"
#include "VEXDlgLabel.h"
#include "VEXKyCChkText.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyPercentText.h"
#include "VEXKyUnitServices.h"
#include "VEXMsgCatalog.h"

namespace {

unsigned long StateOf(bool isOn) { return isOn ? VEXDlgCheck : VEXDlgUncheck; }

// A null button counts as off, so the list of GetTypeButtons can be searched with this as it is.
bool IsOn(const VEXDlgCheckButton* button) { return button && button->GetState() == VEXDlgCheck; }

} // namespace

VEXKyCChkDialogQuick::~VEXKyCChkDialogQuick() {
  // The colour panel is dismissed first, as its callbacks recolour the squares that are destroyed
  // next.
  ClosePanel();
  for (const Row& row : _rows)
    row.square->Destroy();
  // Deletion waits for the end of the transaction, so a notification that is still being handled
  // when the panel goes stays valid.
  for (VEXNotification* notification : {_parametersModified, _toleranceModified, _typeModified, _infoModified})
    VEXCleaner::DeleteOnTransactionEnd(notification);
}

const char* VEXKyCChkDialogQuick::GetResourceFilename(int level) const {
  // Level 0 names the catalogue of this class; the base class counts from its own 0, so level 1
  // here asks it for level 0.
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : "VEXKyCChkDialogQuick";
}

// What is checked

std::vector<VEXDlgCheckButton*> VEXKyCChkDialogQuick::GetTypeButtons() const {
  // The position is the type less one: Overlap, type 4, is at index 3. SetAnalysisType,
  // ChooseSeveral and Subscribe convert between the two by this order.
  return {_rows[0].button, _rows[1].button, _rows[2].button, _overlap};
}

void VEXKyCChkDialogQuick::GetAnalysesToDisplay(int& distance, int& angle, int& curvature) const {
  distance = _rows[0].isDisplayed, angle = _rows[1].isDisplayed, curvature = _rows[2].isDisplayed;
}

void VEXKyCChkDialogQuick::SetAnalysesToDisplay(int distance, int angle, int curvature, int notify) {
  const int wanted[] = {distance, angle, curvature};
  // Stored even for a row without a button. A value other than 0 or 1 is stored as well but leaves
  // the button as it is.
  for (std::size_t i = 0; i < _rows.size(); ++i)
    _rows[i].isDisplayed = wanted[i];
  for (const int state : {1, 0}) // first what goes on, since one of them has to stay on, and then is displayed
    for (std::size_t i = 0; i < _rows.size(); ++i)
      if (_rows[i].button && wanted[i] == state)
        _rows[i].button->SetState(StateOf(state), notify);
  // Least and greatest values can be asked for only while fewer than two quantities are displayed
  // and the type is not Overlap. With gap and angle both at 1 the number is 2, and the button is
  // greyed.
  const auto number = std::count_if(_rows.begin(), _rows.end(), [](const Row& row) { return row.isDisplayed == 1; });
  if (_minMax)
    _minMax->SetSensitivity(number < 2 && _type != Overlap ? VEXDlgEnable : VEXDlgDisable);
}

void VEXKyCChkDialogQuick::SetAnalysisType(int type, int notify) {
  const std::vector<VEXDlgCheckButton*> buttons = GetTypeButtons();
  // The buttons are cleared silently even if the type is out of range: type 0 leaves them all off,
  // while _type keeps its last value.
  for (VEXDlgCheckButton* button : buttons)
    if (button)
      button->SetState(VEXDlgUncheck, 0);
  if (type < Distance || type > Overlap)
    return;
  _type = type;
  if (VEXDlgCheckButton* button = buttons[static_cast<std::size_t>(type - 1)])
    button->SetState(VEXDlgCheck, notify);
}

void VEXKyCChkDialogQuick::AnalysisTypeModified(VEXCommand* sender, VEXNotification*, void* data) {
  auto* changed = dynamic_cast<VEXDlgCheckButton*>(sender);
  if (!changed)
    return;
  // The type was attached to the button as callback data in Subscribe.
  const int type = VEXIntOfData(data);
  if (_allowsSeveral)
    ChooseSeveral(changed, type);
  else if (!IsOn(changed)) {
    // With a single choice the chosen button cannot be switched off. It goes on again silently,
    // and the father is not told, as nothing has changed.
    changed->SetState(VEXDlgCheck, 0);
    return;
  } else {
    _type = type;
    // The others go off with notify 0, so that they do not enter this callback in turn.
    for (VEXDlgCheckButton* button : GetTypeButtons())
      if (button && button != changed)
        button->SetState(VEXDlgUncheck, 0);
  }
  SendNotification(GetFather(), _typeModified);
}

/// Gap, angle and curvature go together, an overlap stands alone, and something is always checked.
void VEXKyCChkDialogQuick::ChooseSeveral(VEXDlgCheckButton* changed, int type) {
  const std::vector<VEXDlgCheckButton*> buttons = GetTypeButtons();
  // The last button on cannot be switched off. A button that has come on clears the opposite
  // group: Overlap clears gap, angle and curvature, whereas Angle clears Overlap alone.
  if (std::none_of(buttons.begin(), buttons.end(), IsOn))
    changed->SetState(VEXDlgCheck, 0);
  else if (IsOn(changed))
    for (VEXDlgCheckButton* button : buttons)
      if (button && (button == _overlap) != (type == Overlap))
        button->SetState(VEXDlgUncheck, 0);
  // The type follows only when a single button is on: Curvature alone, at index 2, gives 3. With
  // gap and angle on, it keeps its former value.
  if (std::count_if(buttons.begin(), buttons.end(), IsOn) == 1)
    _type = static_cast<int>(std::find_if(buttons.begin(), buttons.end(), IsOn) - buttons.begin()) + 1;
  // Comes after _type is settled, because that decides whether the button for least and greatest
  // values is enabled.
  SetAnalysesToDisplay(IsOn(buttons[0]), IsOn(buttons[1]), IsOn(buttons[2]), 0);
}

void VEXKyCChkDialogQuick::SetInfoMode(int mode, int notify) {
  if (mode != 0 && mode != 1)
    return;
  _infoMode = mode;
  if (_minMax)
    _minMax->SetState(StateOf(mode), notify);
}

void VEXKyCChkDialogQuick::MinMaxInfoDisplayModified(VEXCommand*, VEXNotification*, void*) {
  _infoMode = IsOn(_minMax);
  SendNotification(GetFather(), _infoModified);
}

// Thresholds and greatest values

double VEXKyCChkDialogQuick::GetThreshold(int type) const { return RowOf(type).threshold->GetValue(); }

void VEXKyCChkDialogQuick::SetThreshold(int type, double value, int notify) {
  RowOf(type).threshold->SetValue(value);
  // SetValue is given no notify flag, so the father is told from here, and only if notify is
  // exactly 1.
  if (notify == 1)
    TellParameters(nullptr, nullptr, nullptr);
}

void VEXKyCChkDialogQuick::TellParameters(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _parametersModified);
}

void VEXKyCChkDialogQuick::WriteMaximum(int type, const VEXUnicodeString& text) {
  RowOf(type).maximum->SetTitle(VEXUnicodeString("     ") + VEXKyCChkText("Frm1.LabelMaxName.Title") + text + "   ");
}

void VEXKyCChkDialogQuick::SetMaxComputedDistance(double value) {
  VEXUnicodeString text;
  GetLengthInCurrentUnit(value, text, VEXKyWithUnitSuffix); // a plain number where units are unknown
  WriteMaximum(Distance, text);
}

void VEXKyCChkDialogQuick::SetMaxComputedAngle(double value) {
  VEXUnicodeString text;
  GetAngleInCurrentUnit(value, text, VEXKyWithUnitSuffix);
  WriteMaximum(Angle, text);
}

void VEXKyCChkDialogQuick::SetMaxComputedCurvature(double value) {
  WriteMaximum(Curvature, VEXKyPercentText(value) + VEXKyCChkText("Frm1.UnitPercent.Title"));
}

// Neighbours

void VEXKyCChkDialogQuick::ShowTolerance(int notify) {
  double shown = _tolerance;
  VEXUnicodeString unit;
  GetLengthInCurrentUnit(_tolerance, shown);
  GetCurrentLengthUnit(unit);
  _toleranceUnit->SetTitle(unit);
  _toleranceEditor->SetValue(shown, notify);
}

void VEXKyCChkDialogQuick::SetNeighborsTolerance(double tolerance, int notify) {
  // Without the frames of the tolerance nothing is stored either, and GetNeighborsTolerance goes
  // on returning 0.3.
  if (!_toleranceEditor)
    return;
  _tolerance = tolerance;
  ShowTolerance(notify);
}

void VEXKyCChkDialogQuick::ToleranceModified(VEXCommand*, VEXNotification*, void*) {
  const double typed = _toleranceEditor->GetValue();
  // The typed number stands as millimetres if the conversion has nothing to write.
  _tolerance = typed;
  GetLengthInMM(typed, _tolerance);
  // The negated comparison also catches a value that is not a number. With a factory tolerance of
  // 0.001, an entry of 0 becomes 0.001.
  if (!(_tolerance >= _factoryTolerance))
    _tolerance = _factoryTolerance;
  // Writes the accepted value back, silently, since a notification would start this callback
  // again.
  ShowTolerance(0);
  SendNotification(GetFather(), _toleranceModified);
}

namespace {
void WriteCount(VEXDlgLabel* label, int count, const char* key) {
  VEXUnicodeString text;
  text.BuildFromNum(count, "%d");
  label->SetTitle(text + VEXKyCChkText(key));
}
} // namespace

void VEXKyCChkDialogQuick::SetNumberOfSurfacesSelected(int count) {
  if (_surfaces)
    WriteCount(_surfaces, count, "FrmInfoNumbers.NbSelSurf.Title");
}

void VEXKyCChkDialogQuick::SetNumberOfConnectionsDetected(int count, VEXKyActivity activity) {
  if (!_connections)
    return;
  WriteCount(_connections, count, "FrmInfoNumbers.NbConnections.Title");
  // Greatest values of an earlier result would mislead here, so dashes replace them.
  if (count == 0 || activity == VEXKyInactive)
    for (const int type : {Distance, Angle, Curvature})
      WriteMaximum(type, "----              ");
}

// Buttons

void VEXKyCChkDialogQuick::ChangeOKandCANCELButtons() {
  if (_hasStandardButtons)
    return;
  // Apply gets the cancel text because, without the standard buttons, the constructor has already
  // made it the button that cancels.
  constexpr const char* catalogue = "VEXKyAnalysisIIsophotesDialog";
  SetButtonTitle(VEXDlgDiaOK, VEXMsgCatalog::BuildMessage(catalogue, "BOK"));
  SetButtonTitle(VEXDlgDiaApply, VEXMsgCatalog::BuildMessage(catalogue, "BCancel"));
}

// Sends on the very notification that came in. This is needed because AnalyseNotification lets
// nothing through to the father by itself.
void VEXKyCChkDialogQuick::PassOn(VEXCommand*, VEXNotification* notification, void*) {
  SendNotification(GetFather(), notification);
}
