/*
 * Builds the connection check panel as a grid: a row for each quantity, laid out from one table,
 * then the optional overlap and info buttons and the frames of the tolerance. A widget whose
 * option is off stays null. Subscribe therefore runs last and connects what exists by then; only
 * the colour squares are connected earlier, while their rows are built.
 */
#include "VEX2DManipulator.h"
#include "VEX2DPolygonRep.h"
#include "VEX2DViewer.h"
#include "VEXColorEditorPanel.h"
#include "VEXDlgEditor.h"
#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXDlgSeparator.h"
#include "VEXGeoFactory.h"
#include "VEXKyCChkDialogQuick.h"
#include "VEXKyCChkText.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyUnitServices.h"

namespace {

// The quantities take rows 0 to 2, so the rest starts at 3. The five columns hold the button or
// label, the colour, the sign, the threshold and the greatest value.
constexpr int separatorRow = 3, overlapRow = 4, minMaxRow = 5, columns = 5;

// `name`, `bigger` and `maximum` name widgets, while `texts` is a key of the catalogue. `greatest`
// and `step` belong to the spinner of the threshold, whose range starts at 0.
struct Quantity {
  const char *name, *texts, *bigger, *maximum;
  unsigned colour;
  TypeOfUnit unit;
  double greatest, step;
};
// The order has to be that of Type, since entries are found by type less one. Angle, type 2, is
// entry 1: up to 180 in steps of 0.1, in opaque green.
const Quantity quantities[] = {
    {"Distance", "Frm1.DistanceLabel", "BiggerThanD", "Max______________", 0xFF0000FF, LengthUnit, 10000, 0.01},
    {"Angle", "Frm1.AngleLabel", "BiggerThanA", "Max_______________", 0x00FF00FF, AngleUnit, 180, 0.1},
    {"Curvature", "Frm1.CurvatureLabel", "BiggerThanC", "Max_______________", 0x0000FFFF, NoUnit, 200, 0.1},
};

/// A widget with `texts` has them under that name in the catalogue, not under its own.
template <class Widget> Widget* Place(Widget* widget, int row, int column, const VEXString& texts = "") {
  widget->SetGridConstraints(row, column, 1, 1, VEXFillsCell);
  if (*texts.ConvertToChar()) {
    // For Frm1.AngleLabel the title is found under Frm1.AngleLabel.Title and the help under
    // Frm1.AngleLabel.LongHelp.
    widget->SetTitle(VEXKyCChkText(texts + ".Title"));
    widget->SetLongHelp(VEXKyCChkText(texts + ".LongHelp"));
  }
  // Returning the widget with its own type lets the callers create, place and store it in one
  // expression.
  return widget;
}

} // namespace

VEXKyCChkDialogQuick::VEXKyCChkDialogQuick(VEXDialog* parent, VEXCommand* listener, std::uint64_t style,
                                           int withTolerance, int standardButtons, int withCheckButtons, int withMinMax,
                                           int severalAnalyses)
    : VEXClass(parent, "CChkDialogQuick", style), _hasStandardButtons(standardButtons != 0),
      _allowsSeveral(severalAnalyses != 0), _parametersModified(new VEXKyQuickAnalysisModifyNotification),
      _toleranceModified(new VEXKyMaxGapNotif), _typeModified(new VEXKyAnalTypeNotif),
      _infoModified(new VEXDlgChkBModifyNotification) {
  // Without a listener the father stays as the base class left it, and the notifications go there.
  if (listener)
    SetFather(listener);
  // This is the least tolerance that ToleranceModified accepts. Without a factory it stays 0, so
  // small positive entries are then kept as typed.
  if (const auto factory = GetCurrentGeoFactory())
    _factoryTolerance = factory->GetToleranceObject().GetLengthTolerance();
  SetTitle(VEXKyCChkText("CChkQuick.DialogBox.Title"));
  if (!_hasStandardButtons) {
    // Apply has to take the title of Cancel before Cancel gets its new one; the other way round
    // both would offer the full analysis.
    SetButtonTitle(VEXDlgDiaApply, GetButtonTitle(VEXDlgDiaCancel));
    SetButtonTitle(VEXDlgDiaCancel, VEXKyCChkText("FullAnalysisPushButton.Title"));
  }
  SetDefaultOrientation(Vertical);
  SetDefaultButton(0);
  auto* frame = new VEXDlgFrame(this, "Frm1", 0x40000);
  // Two columns wide, because the two frames of the tolerance stand side by side in the row below.
  frame->SetGridConstraints(0, 0, 2, 1, VEXFillsCell);
  for (const int type : {Distance, Angle, Curvature})
    BuildRow(frame, type, withCheckButtons != 0);
  if (withCheckButtons || withMinMax)
    (new VEXDlgSeparator(frame, "Separator", 0x40000))->SetGridConstraints(separatorRow, 0, columns, 1, VEXFillsCell);
  if (withCheckButtons)
    _overlap = BuildButton(frame, "Overlap", "Frm1.OverlapLabel", overlapRow);
  if (withMinMax)
    _minMax = BuildButton(frame, "MinMaxInfo", "Frm1.MinMaxInfoLabel", minMaxRow);
  if (withTolerance)
    BuildToleranceFrames();
  Subscribe(_hasStandardButtons);
}

VEXDlgCheckButton* VEXKyCChkDialogQuick::BuildButton(VEXDialog* frame, const char* name, const char* texts, int row) {
  return Place(new VEXDlgCheckButton(frame, name), row, 0, texts);
}

void VEXKyCChkDialogQuick::BuildRow(VEXDialog* frame, int type, bool withButton) {
  const int line = type - 1;
  const Quantity& quantity = quantities[line];
  Row& row = RowOf(type);
  if (withButton)
    row.button = BuildButton(frame, quantity.name, quantity.texts, line);
  else
    Place(new VEXDlgLabel(frame, quantity.name), line, 0, quantity.texts);
  BuildColour(frame, type);
  Place(new VEXDlgLabel(frame, quantity.bigger), line, 2)->SetTitle(" > ");
  row.threshold =
      Place(new VEXKyDlgSpinner(frame, VEXString(quantity.name) + "Spinner", 0x60000, quantity.unit), line, 3);
  row.threshold->SetVisibleTextWidth(6);
  // Only the help is shared with the button or label of the row; handing the texts to Place would
  // set the title too.
  row.threshold->SetLongHelp(VEXKyCChkText(VEXString(quantity.texts) + ".LongHelp"));
  row.threshold->SetMinMaxStep(0, quantity.greatest, quantity.step);
  // Tells nobody, as Subscribe has not run yet.
  row.threshold->SetValue(0);
  row.maximum = Place(new VEXDlgLabel(frame, quantity.maximum), line, 4);
  row.maximum->SetLongHelp(VEXKyCChkText("Frm1.LabelMaxName.LongHelp"));
}

void VEXKyCChkDialogQuick::BuildColour(VEXDialog* frame, int type) {
  const Quantity& quantity = quantities[type - 1];
  const VEXString name = quantity.name;
  Row& row = RowOf(type);
  row.viewer = Place(new VEX2DViewer(frame, name + "ColorViewer", 0xC0000, 30, 20, 0), type - 1, 1);
  float x1x2y1y2[4];
  row.viewer->GetViewport(x1x2y1y2);
  const auto [x1, x2, y1, y2] = x1x2y1y2;
  row.viewer->ReframeOn(x1, x2, y1, y2);
  // The viewport gives both x before both y, while the polygon wants pairs going round. From 0,
  // 30, 0, 20 come the corners 0 0, 30 0, 30 20 and 0 20, which fill the whole viewer.
  const float corners[] = {x1, y1, x2, y1, x2, y2, x1, y2};
  // Kept in the row, because the destructor has to destroy it.
  row.square = new VEX2DPolygonRep(corners, 4, 1);
  row.viewer->AddRep(row.square);
  row.manipulator = new VEX2DManipulator(this, name + "Manipulator", row.square, 2, 0);
  // The type travels as callback data, so that one EditColor serves the three rows and can pass it
  // on to TakeColor.
  AddAnalyseNotificationCB(row.manipulator, VEXManipulator::GetVEXEdit(), &VEXKyCChkDialogQuick::EditColor,
                           VEXDataOfInt(type));
  // Needs the viewer and the square made above. A starting colour is no change by the user, hence
  // no notification.
  SetColor(type, quantity.colour, 0);
}

void VEXKyCChkDialogQuick::BuildToleranceFrames() {
  auto* frame = new VEXDlgFrame(this, "FrmTol");
  frame->SetTitle(VEXKyCChkText("FrmTol.Title"));
  frame->SetLongHelp(VEXKyCChkText("FrmTol.LongHelp"));
  frame->SetGridConstraints(1, 0, 1, 1, VEXFillsCell);
  Place(new VEXDlgLabel(frame, "SpaceBefore"), 0, 0)->SetTitle("    ");
  _toleranceEditor = Place(new VEXDlgEditor(frame, "ToleranceEditor", 0x20000), 0, 1);
  _toleranceEditor->SetVisibleTextWidth(5);
  _toleranceEditor->SetLongHelp(VEXKyCChkText("FrmTol.LongHelp"));
  _toleranceUnit = Place(new VEXDlgLabel(frame, "ToleranceLabel"), 0, 2);
  // Comes after both the editor and the unit label, which ShowTolerance uses without testing them.
  ShowTolerance(0);
  Place(new VEXDlgLabel(frame, "SpaceBehind"), 0, 3)->SetTitle("    ");

  auto* numbers = new VEXDlgFrame(this, "FrmInfoNumbers", 0x40000);
  numbers->SetGridConstraints(1, 1, 1, 1, VEXFillsCell);
  _surfaces = Place(new VEXDlgLabel(numbers, "NbSelSurfLabel_____________________"), 0, 0);
  // The zeros hold the place of a count until SetNumberOfSurfacesSelected writes one.
  _surfaces->SetTitle(VEXUnicodeString("00000") + VEXKyCChkText("FrmInfoNumbers.NbSelSurf.Title"));
  _connections = Place(new VEXDlgLabel(numbers, "NbConnectionsLabel_________________"), 1, 0);
  _connections->SetTitle(VEXUnicodeString("00000") + VEXKyCChkText("FrmInfoNumbers.NbConnections.Title"));
}

void VEXKyCChkDialogQuick::Subscribe(bool hasStandardButtons) {
  using Self = VEXKyCChkDialogQuick;
  // Thresholds exist in each variant of the panel and need no test, unlike the widgets below.
  for (const Row& row : _rows)
    AddAnalyseNotificationCB(row.threshold, row.threshold->GetSpinnerModifyNotification(), &Self::TellParameters);
  if (_toleranceEditor)
    AddAnalyseNotificationCB(_toleranceEditor, _toleranceEditor->GetEditorModifyNotification(),
                             &Self::ToleranceModified);
  // Counted up for a null button as well, so that a type keeps matching its place in the list.
  int type = 0;
  for (VEXDlgCheckButton* button : GetTypeButtons())
    if (++type; button)
      AddAnalyseNotificationCB(button, button->GetChkBModifyNotification(), &Self::AnalysisTypeModified,
                               VEXDataOfInt(type));
  if (_minMax)
    AddAnalyseNotificationCB(_minMax, _minMax->GetChkBModifyNotification(), &Self::MinMaxInfoDisplayModified);
  AddAnalyseNotificationCB(this, GetDiaOKNotification(), &Self::PassOn);
  AddAnalyseNotificationCB(this, GetDiaCANCELNotification(), &Self::PassOn);
  // Without the standard buttons Apply bears the title of Cancel, so the listener has to hear of
  // it too.
  if (!hasStandardButtons)
    AddAnalyseNotificationCB(this, GetDiaAPPLYNotification(), &Self::PassOn);
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &Self::PassOn);
}
