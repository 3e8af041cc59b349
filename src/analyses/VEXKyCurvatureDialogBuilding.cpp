/*
 * Creates the widgets of the panel in one of two layouts and connects them to their callbacks.
 * BuildDialog sets the order: the primary frame, the advanced frame, then texts, ranges and first
 * values, and the callbacks at the end. AddOption enters the check buttons in _options, from which
 * the rest of the dialog works. Members that a layout does not build stay null, and other methods
 * test them to learn which layout they are in. The newer layout places its widgets by grid cells,
 * the old one mainly by attachments.
 */
#include "VEXDlgCombo.h"
#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgTabContainer.h"
#include "VEXExtremeScaleServices.h"
#include "VEXGeoFactory.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurvatureDialog.h"
#include "VEXKyDlgColorFrame.h"
#include "VEXKyDlgFastSpinner.h"
#include "VEXKyDocumentServices.h"
#include "VEXMsgCatalog.h"

namespace {

using Analysis = VEXKyCurvatureAnalysis;
// fromLeft has the same value as AddOption's default justification, so an option that names none
// is placed alike.
constexpr int fromLeft = 2, fromRight = 4;
constexpr std::uint64_t plain = 0x80000, plainGrid = 0xC0001;

VEXUnicodeString TextOf(const VEXString& key) { return VEXMsgCatalog::BuildMessage("VEXKyCurvatureDialog", key); }

// Places the widget in a single cell of its parent's grid, row before column, and hands it back
// with its own type, so that making, placing and storing fit in one expression. Wider spans need
// SetGridConstraints itself.
template <class Widget> Widget* At(int row, int column, int justification, Widget* widget) {
  widget->SetGridConstraints(row, column, 1, 1, justification);
  return widget;
}

// Row and column are a cell of the parent's grid, not of the new frame's.
VEXDlgFrame* AddGrid(VEXDialog* parent, const char* name, int row, int column, int justification,
                     std::uint64_t style = plainGrid) {
  return At(row, column, justification, new VEXDlgFrame(parent, name, style));
}

} // namespace

void VEXKyCurvatureDialog::BuildDialog(bool withQuickMode) {
  SetDefaultOrientation(Vertical);
  SetDefaultButton(0);
  BuildPrimaryFrame();
  // The old layout has no quick page, so withQuickMode has no effect there.
  _isOldLayout ? BuildOldFrameAdvanced() : BuildFrameAdvanced(withQuickMode);
  SetDialogAttributes();
  // Has to follow the building, because it connects only the widgets that exist by now; coming
  // after the attributes, it also keeps their first values from reaching Actions.
  AddNotificationsForDlgControlModif();
}

void VEXKyCurvatureDialog::BuildPrimaryFrame() {
  auto* primary = new VEXDlgFrame(this, "FramePrimary", plain);
  SetVerticalAttachment(0, 1, {primary});
  SetVerticalAttachment(1, 3, {primary});
  SetHorizontalAttachment(0, 1, {primary});
  SetHorizontalAttachment(1, 3, {primary});
  primary->SetDefaultOrientation(Horizontal);
  auto* type = new VEXDlgFrame(primary, "FrameType");
  type->SetDefaultOrientation(Horizontal);
  _type = new VEXDlgCombo(type, "TypeSelector", 0x200000);
  auto* diagram = new VEXDlgFrame(primary, "FramePannel");
  diagram->SetDefaultOrientation(Horizontal);
  _diagram = new VEXDlgPushButton(new VEXDlgFrame(diagram, "FramePannel2", plain), "ButtonPannel");
}

VEXDlgCheckButton* VEXKyCurvatureDialog::AddOption(VEXDialog* frame, const char* name, unsigned flag, int row,
                                                   int column, int columns, int justification) {
  auto* button = new VEXDlgCheckButton(frame, name);
  // A negative row, the default, leaves the button without grid constraints, for the old layout's
  // frames.
  if (row >= 0)
    button->SetGridConstraints(row, column, columns, 1, justification);
  // This entry is all a new option needs to be refreshed, looked up and listened to. A flag can
  // have one button only: a second one would take its place here and leave the first without a
  // callback.
  _options[flag] = button;
  return button;
}

void VEXKyCurvatureDialog::BuildFrameAdvanced(bool withQuickMode) {
  SetGridColumnResizable(0);
  _advanced = new VEXDlgFrame(this, "FrameAdvanced", plainGrid);
  // The constructor and OptionCB count on this first state: the first toggle must open the frame.
  _advanced->SetVisibility(VEXDlgHide);
  _advanced->SetGridColumnResizable(0);

  VEXDlgFrame* planes = AddGrid(_advanced, "Row2DummyFrame", 0, 0, VEXFillsCell);
  VEXDlgFrame* planeOptions = AddGrid(planes, "FramePlaneOptions", 0, 0, VEXFillsCell);
  AddOption(planeOptions, "ButtonUsePlane", Analysis::InCompassPlane, 0);
  AddOption(planeOptions, "ButtonDetectPlaneCurve", Analysis::InOwnPlanes, 1);
  // The tolerance widgets exist in this layout alone, and a null _tolerance is how other methods
  // recognise the old one.
  _toleranceFrame = AddGrid(planes, "FrameTolerance", 0, 1, VEXFillsCell, 0);
  _tolerance = At(0, 1, VEXFillsCell, new VEXKyDlgSpinner(_toleranceFrame, "ToleranceSpinner", 0xE0000, LengthUnit));

  VEXDlgFrame* modes = AddGrid(_advanced, "Row3DummyFrame", 1, 0, VEXFillsCell);
  modes->SetGridColumnResizable(0);
  _tabs = At(0, 0, VEXFillsCell, new VEXDlgTabContainer(modes, "TabContainer", 1));
  // Built first, so the quick page precedes the full one among the tabs. Without it _quickPage and
  // _quickColour stay null, and the methods of the quick mode check for that.
  if (withQuickMode)
    BuildQuickPage();
  BuildFullPage();

  VEXDlgFrame* display = AddGrid(_advanced, "Row4DummyFrame", 2, 0, VEXFillsCell);
  _densityFrame = AddGrid(display, "FrameDensity", 0, 0, VEXFillsCell, 1);
  BuildDensity(_densityFrame);
  // Placed here and not in BuildDensity, which the old layout shares and where the spinner has no
  // grid cell.
  _density->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
  AddOption(_densityFrame, "ButtonCurvLength", Analysis::ByLength, 1);
  VEXDlgFrame* values = AddGrid(display, "FrameDisplayOptions", 0, 1, fromLeft, 1);
  AddOption(values, "ButtonMinValue", Analysis::MinimumValues, 0);
  AddOption(values, "ButtonMaxValue", Analysis::MaximumValues, 0, 1, 1, fromRight);
  // Spans two columns, below the minimum in column 0 and the maximum in column 1.
  AddOption(values, "ButtonDisplayValuesOpposite", Analysis::OtherQuantity, 1, 0, 2);
}

void VEXKyCurvatureDialog::BuildQuickPage() {
  _quickPage = new VEXDlgTabPage(_tabs, "QuickTabPage", 1);
  _quickPage->SetGridColumnResizable(0);
  VEXDlgFrame* mode = AddGrid(_quickPage, "QuickModeFrame", 0, 0, VEXFillsCell);
  _quickColour = At(0, 0, VEXFillsCell, new VEXKyDlgColorFrame(mode, "QuickColor", 1, 7, 22));
  // Holds only until the first Refresh, when ShowQuickMode puts in the colour from the parameters.
  _quickColour->SetColor(255, 0, 0, 255);
  VEXDlgFrame* types = AddGrid(mode, "QuickAnalysisTypeFrame", 0, 1, VEXFillsCell);
  _curvatureFrame = AddGrid(types, "QuickCurvatureModeFrame", 0, 0, VEXFillsCell);
  At(0, 0, VEXFillsCell, new VEXDlgLabel(_curvatureFrame, "Curvature", plain));
  // Stays empty until SetMinCurvaturePqx puts an editor into it; the radius has its counterpart
  // below.
  _curvatureFieldFrame = AddGrid(_curvatureFrame, "CurvaturePqxFrm", 0, 1, VEXFillsCell);
  // Shares cell 0, 0 with the curvature frame, so only one of the two may be visible at a time.
  _radiusFrame = AddGrid(types, "QuickRadiusModeFrame", 0, 0, VEXFillsCell);
  _radiusFrame->SetVisibility(VEXDlgHide);
  At(0, 0, VEXFillsCell, new VEXDlgLabel(_radiusFrame, "Radius", plain));
  _radiusFieldFrame = AddGrid(_radiusFrame, "RadiusPqxFrm", 0, 1, VEXFillsCell);
}

void VEXKyCurvatureDialog::BuildFullPage() {
  _fullPage = new VEXDlgTabPage(_tabs, "FullTabPage", 1);
  // The full page is the one selected at first, although the quick page may come before it;
  // ShowQuickMode later selects by the QuickMode flag.
  _tabs->SetSelectedPage(_fullPage, 0);
  VEXDlgFrame* mode = AddGrid(_fullPage, "FullModeFrame", 0, 0, VEXFillsCell);
  mode->SetGridColumnResizable(0);
  mode->SetGridColumnResizable(1);
  _amplitudeFrame = AddGrid(mode, "FrameAmplitude", 0, 0, VEXFillsCell, 1);
  BuildAmplitude(_amplitudeFrame);
  _amplitude->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
  AddOption(_amplitudeFrame, "ButtonAutomaticAmplitude", Analysis::AutomaticAmplitude, 1);
  // Having this button is what ShowAmplitude and Actions take as the sign that an automatic factor
  // can be typed. Without it they would treat the amplitude as in the old layout.
  AddOption(_amplitudeFrame, "ButtonVarAutomaticAmplitude", Analysis::VariableAmplitude, 1, 1);
  AddOption(_amplitudeFrame, "ButtonLog3DDisplay", Analysis::Logarithmic, 2);
  VEXDlgFrame* comb = AddGrid(mode, "FrameCombDisplayOption", 0, 1, VEXFillsCell);
  AddOption(comb, "ButtonReverse", Analysis::Reversed, 0);
  AddOption(comb, "ButtonDisplayComb", Analysis::Teeth, 1);
  AddOption(comb, "ButtonDisplayEnvelope", Analysis::Envelope, 2);
}

/// Two columns, without planes of the curves, pages and extremes by kind.
void VEXKyCurvatureDialog::BuildOldFrameAdvanced() {
  _advanced = new VEXDlgFrame(this, "FrameAdvanced", plain);
  _advanced->SetVisibility(VEXDlgHide);
  VEXDialog* plane = AddOption(_advanced, "ButtonUsePlane", Analysis::InCompassPlane);
  _densityFrame = new VEXDlgFrame(_advanced, "FrameDensity");
  BuildDensity(_densityFrame);
  AddOption(_densityFrame, "ButtonCurvLength", Analysis::ByLength);
  VEXDialog* reverse = AddOption(_advanced, "ButtonReverse", Analysis::Reversed);
  auto* values = new VEXDlgFrame(_advanced, "Frame2", plain);
  // Only this layout offers the flag; in the newer one Refresh splits it into minimum and maximum.
  AddOption(values, "ButtonDisplaySpecific", Analysis::ParticularValues);
  AddOption(values, "ButtonDisplayValuesOpposite", Analysis::OtherQuantity);
  _amplitudeFrame = new VEXDlgFrame(_advanced, "FrameAmplitude");
  BuildAmplitude(_amplitudeFrame);
  AddOption(_amplitudeFrame, "ButtonAutomaticAmplitude", Analysis::AutomaticAmplitude);
  AddOption(_amplitudeFrame, "ButtonLog3DDisplay", Analysis::Logarithmic);
  VEXDialog* comb = AddOption(_advanced, "ButtonDisplayComb", Analysis::Teeth);
  VEXDialog* envelope = AddOption(_advanced, "ButtonDisplayEnvelope", Analysis::Envelope);
  _advanced->SetVerticalAttachment(0, 1, {plane, _densityFrame, reverse, values});
  _advanced->SetVerticalAttachment(1, 1, {_amplitudeFrame, comb, envelope});
  int line = 0;
  for (VEXDialog* row : {plane, static_cast<VEXDialog*>(_densityFrame), reverse, static_cast<VEXDialog*>(values)})
    _advanced->SetHorizontalAttachment(line++, 1, {row});
  // The second column starts at 1, which leaves the plane option alone on the top line. Amplitude
  // then stands beside density, comb beside reverse and envelope beside values.
  line = 1;
  for (VEXDialog* row : {static_cast<VEXDialog*>(_amplitudeFrame), comb, envelope})
    _advanced->SetHorizontalAttachment(line++, 1, {row});
}

void VEXKyCurvatureDialog::BuildAmplitude(VEXDialog* frame) {
  // The strings from TextOf live until this whole expression ends, so the character pointers are
  // good while the constructor runs. Taking such a pointer into a variable beforehand could leave
  // it without its string.
  _amplitude = new VEXKyDlgFastSpinner(frame, TextOf("AmplitudeFastSpinner.Title").ConvertToChar(),
                                       TextOf("AmplitudeFastSpinner.ShortHelp"),
                                       TextOf("AmplitudeFastSpinner.Icon").ConvertToChar(), 0x80000, 0x60000);
}

void VEXKyCurvatureDialog::BuildDensity(VEXDialog* frame) {
  _density = new VEXKyDlgFastSpinner(frame, "EditDensity", TextOf("DensityFastSpinner.Title"),
                                     TextOf("DensityFastSpinner.Icon").ConvertToChar(), 0x80000, 0x40000);
}

void VEXKyCurvatureDialog::SetDialogAttributes() {
  SetButtonTitle(VEXDlgDiaApply, TextOf("BCancelMore.Title"));
  // The order matters: the first line is type 0, curvature, and the second type 1, radius, as
  // TypeChosen and SetType number them.
  for (const char* line : {"Item1", "Item2"})
    _type->SetLine(TextOf(VEXString("FramePrimary.FrameType.TypeSelector.") + line + ".Title"), -1);

  if (_tolerance) {
    const auto factory = GetCurrentGeoFactory();
    // The length tolerance of the current factory, or the default one without a factory, serves as
    // minimum, step and first value.
    const double least = (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetLengthTolerance();
    // The upper end grows with the scale: 1000 at scale 1, 10 at scale 0.01.
    _tolerance->SetMinMaxStep(least, 1000 * _scale, least);
    _tolerance->SetValue(least);
    _tolerance->SetVisibleTextWidth(8);
    const VEXString key = "FrameAdvanced.Row2DummyFrame.FrameTolerance";
    _tolerance->SetShortHelp(TextOf(key + ".ShortHelp"));
    _tolerance->SetLongHelp(TextOf(key + ".LongHelp"));
  }

  _amplitudeFrame->SetTitle(TextOf("AmplitudeFastSpinner.Title"));
  _amplitude->SetShortHelp(TextOf("AmplitudeFastSpinner.ShortHelp"));
  _amplitude->SetLongHelp(TextOf("AmplitudeFastSpinner.LongHelp"));
  _amplitude->SetMinMaxStep(1e-9, 1e9, 1);
  // Like the other first values here, it is shown only until the constructor's Refresh puts in
  // that of _parameters.
  _amplitude->SetValue(_scale, 0);

  _densityFrame->SetTitle(TextOf("DensityFastSpinner.Title"));
  _density->SetShortHelp(TextOf("DensityFastSpinner.ShortHelp"));
  _density->SetLongHelp(TextOf("DensityFastSpinner.LongHelp"));
  // No decimals are shown, as Actions stores the density as an int.
  _density->SetFormat("%3.0f");
  _density->SetRange(5, 1000, 995);
  _density->SetCurrentValue(100);
}

void VEXKyCurvatureDialog::AddNotificationsForDlgControlModif() {
  using Self = VEXKyCurvatureDialog;
  AddAnalyseNotificationCB(this, GetDiaOKNotification(), &Self::OkCB);
  AddAnalyseNotificationCB(this, GetDiaCANCELNotification(), &Self::CancelCB);
  // The Apply button does not apply anything; it shows or hides the advanced frame.
  AddAnalyseNotificationCB(this, GetDiaAPPLYNotification(), &Self::OptionCB);
  // Closing the window counts as Cancel, but only for a dialog whose style includes an OK button.
  if (GetStyle() & VEXDlgDiaOK)
    AddAnalyseNotificationCB(this, GetWindCloseNotification(), &Self::CancelCB);
  AddAnalyseNotificationCB(_type, _type->GetComboSelectNotification(), &Self::Actions);
  AddAnalyseNotificationCB(_diagram, _diagram->GetPushBActivateNotification(), &Self::Actions);
  for (VEXKyDlgFastSpinner* spinner : {_amplitude, _density})
    AddAnalyseNotificationCB(spinner, spinner->GetModifyNotification(), &Self::Actions);
  for (const auto& [flag, button] : _options)
    AddAnalyseNotificationCB(button, button->GetChkBModifyNotification(), &Self::Actions);
  // Stands for _tabs as well, since BuildFrameAdvanced makes both and the old layout neither.
  if (_tolerance) {
    AddAnalyseNotificationCB(_tolerance, _tolerance->GetSpinnerModifyNotification(), &Self::Actions);
    AddAnalyseNotificationCB(_tabs, _tabs->GetTabSelectNotification(), &Self::QuickAnalysisOptionsChanged);
  }
  if (_quickColour)
    AddAnalyseNotificationCB(_quickColour, _quickColour->GetColorFEditNotification(),
                             &Self::QuickAnalysisOptionsChanged);
}
