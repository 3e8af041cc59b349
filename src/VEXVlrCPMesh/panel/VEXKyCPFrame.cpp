/*
 * Builds the panel for control points and keeps its widgets in step with the parameters. The
 * widgets start from the stored values, apart from the law factors and the smoothing slider, which
 * start from fixed ones. Most changes then take one path: Listen attaches a parameter id to a
 * widget, ValueCB stores the new value under that id, ApplyRules adjusts the other widgets, and
 * last of all the father is notified. The rules read the parameters, not the widgets, so storing
 * has to come first. Picks in the symmetry editor go their own way, through SymmetrySelectorCB.
 */
#include "VEXKyCPFrame.h"

#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXKyCPButtons.h"
#include "VEXKyCPText.h"
#include "VEXKyRWQLevelManager.h"

namespace {

constexpr int usualFactor = 3;   // of laws
constexpr int symmetryState = 2; // of the command that chooses the plane of symmetry

template <class T> VEXListVal<T> ListOf(std::initializer_list<T> items) {
  VEXListVal<T> list;
  for (const T& item : items)
    list.Append(item);
  return list;
}

VEXDlgFrame* AddFrame(VEXDialog* parent, const char* name, int row, int column, int rowSpan = 1) {
  auto* frame = new VEXDlgFrame(parent, name, VEXPlainGrid);
  // The row span goes last, after the column span, which is 1 for these frames.
  frame->SetGridConstraints(row, column, 1, rowSpan, VEXFillsCell);
  return frame;
}

/// Curved laws look different with each factor.
VEXListValVEXString GetLawIcons(const char* prefix, int factor) {
  // The slider gives 0, 3, 6 or 9, so the last case, L2, stands for 9. With the prefix "Cross" and
  // factor 6 the third icon is CrossConcavLawButtonL3. At the usual factor 3 the names have no
  // ending.
  const char* variant = factor == 0 ? "L4" : factor == 3 ? "" : factor == 6 ? "L3" : "L2";
  VEXListValVEXString icons;
  // Constant and linear laws keep the same icon for every factor. They come first because the
  // position of an icon is also the number of its law, see AddLaws.
  for (const char* law : {"ConstantLawButton", "LinearLawButton"})
    icons.Append(VEXString(prefix) + law);
  for (const char* law : {"ConcavLawButton", "ConvexLawButton", "BellLawButton"})
    icons.Append(VEXString(prefix) + law + variant);
  return icons;
}

} // namespace

VEXKyCPFrame::VEXKyCPFrame(VEXCommand* father, VEXDialog* parent, VEXKyCPParameters* parameters)
    : VEXClass(parent, "CPMainFrame", VEXPlainGrid), _parameters(parameters) {
  SetFather(father);
  VEXDlgFrame* container = AddFrame(this, "ContainerFrame", 0, 0, 2);
  for (int row = 0; row <= 2; ++row)
    container->SetGridRowResizable(row);
  container->SetGridColumnResizable(0);
  BuildManipulationFrame(container);
  BuildAdvancedFrame(container);
  // Has to follow the building of both frames, since the rules touch the law boxes and the global
  // button. These three ids bring what can be chosen into line with the values that were stored
  // before.
  for (const int id : {VEXKyCPLinkLawsId, VEXKyCPSupportId, VEXKyCPFilterId})
    ApplyRules(id);
}

const char* VEXKyCPFrame::GetResourceFilename(int level) const {
  return level <= 0 ? "VEXKyCPFrame" : VEXDlgFrame::GetResourceFilename(level - 1);
}

// Widgets

void VEXKyCPFrame::BuildManipulationFrame(VEXDialog* parent) {
  VEXDlgFrame* frame = AddFrame(parent, "ManipulationFrame", 0, 0);
  _support = AddChoice(frame, "SupportFrame",
                       ListOf<VEXString>({"CompassNormalButton", "MeshLinesButton", "EltNormalButton",
                                          "CompassPlaneButton", "EltTgtButton", "ScreenPlaneButton"}),
                       VEXKyCPSupportId);
  _support->SetGridConstraints(0, 0, 1, 4, VEXFillsCell);
  // The parameter holds a support code, not a position, so it is looked up in the table. The icons
  // above must stay in the order of that table; the same goes for the filter below.
  _support->SetSelectedButton(VEXKyCPFindButton(VEXKyCPSupportOfButton, Read(VEXKyCPSupportId)), 0);

  _filter =
      AddChoice(frame, "FilterFrame", ListOf<VEXString>({"FilterPointsButton", "FilterMeshButton", "FilterBothButton"}),
                VEXKyCPFilterId);
  _filter->SetGridConstraints(0, 1, 1, 2, VEXFillsCell);
  _filter->SetSelectedButton(VEXKyCPFindButton(VEXKyCPFilterOfButton, Read(VEXKyCPFilterId)), 0);

  VEXDlgFrame* points = AddFrame(frame, "SelectPointsFrame", 2, 1, 2);
  AddButton(points, "SelectAllButton", 0, VEXKyCPSelectAllId);
  AddButton(points, "SelectNoneButton", 1, VEXKyCPSelectNoneId);

  VEXDlgFrame* global = AddFrame(frame, "GlobalFrame", 0, 2);
  // Shows the stored value for now. The rules at the end of the constructor take the check away
  // again if the meshes, support or filter don't allow it.
  _globalButton = AddCheck(global, "GlobalButton", 0, VEXKyCPGlobalId);
  auto* space = new VEXDlgLabel(global, "GlobalLabel");
  space->SetTitle("  ");
  space->SetGridConstraints(0, 1, 1, 1, VEXFillsCell);

  AddLaws(frame, "DiffusionFrame", "DiffSlider", 1, _along);
  AddLinkButton(frame);
  AddLaws(frame, "CrossDiffusionFrame", "CrossSlider", 3, _across);
}

void VEXKyCPFrame::BuildAdvancedFrame(VEXDialog* parent) {
  VEXDlgFrame* frame = AddFrame(parent, "AdvancedFrame", 1, 0);
  VEXDlgFrame* symmetry = AddFrame(frame, "SymmetryFrame", 0, 0);
  _symmetryButton = AddDoubleClickButton(symmetry, "SymmetryButton", VEXKyCPSymmetryId);
  _symmetryEditor = new VEXKyEditor(symmetry, "SymmetryEditor");
  _symmetryEditor->SetGridConstraints(0, 1, 1, 1, VEXFillsCell);
  // A pick here changes no parameter, so it doesn't go through Listen and ValueCB.
  AddAnalyseNotificationCB(_symmetryEditor->GetEditor(), _symmetryEditor->GetSelectNotification(),
                           &VEXKyCPFrame::SymmetrySelectorCB);

  VEXDlgFrame* projection = AddFrame(frame, "ProjectionFrame", 1, 0);
  AddButton(projection, "LineProjectionButton", 0, VEXKyCPLineProjectionId);
  AddButton(projection, "PlaneProjectionButton", 1, VEXKyCPPlaneProjectionId);

  VEXDlgFrame* harmonization = AddFrame(frame, "HarmonizeFrame", 0, 1);
  _harmonizeButton = AddDoubleClickButton(harmonization, "HarmonizeButton", VEXKyCPHarmonizeId);
  AddHarmonizeCombo(harmonization);

  VEXDlgFrame* options = AddFrame(frame, "OptionsFrame", 1, 1);
  AddCheck(options, "InflexionsButton", 0, VEXKyCPInflexionsId);
  AddCheck(options, "DeviationButton", 1, VEXKyCPDeviationId);
  AddCheck(options, "HarmonizationPlaneButton", 2, VEXKyCPHarmonizationPlaneId);

  VEXDlgFrame* smoothing = AddFrame(frame, "SmoothFrame", 0, 2, 2);
  AddButton(smoothing, "SmoothButton", 0, VEXKyCPSmoothId);
  _smoothSlider = new VEXDlgSlider(smoothing, "SmoothSlider");
  _smoothSlider->SetGridConstraints(1, 0, 1, 1, VEXFillsCell);
  // From 0 to 1 in 100 steps, so one step is 0.01. Nothing listens to this slider: Store reads it
  // along with whatever else is stored, so a press of SmoothButton brings the tension up to date
  // before the father hears of it.
  _smoothSlider->SetRange(0, 1, 100);
  _smoothSlider->SetPrecision(2, 0);
  _smoothSlider->SetCurrentValue(0.5, 0);
}

VEXKyIconBox* VEXKyCPFrame::AddChoice(VEXDialog* parent, const char* name, const VEXListValVEXString& icons, int id) {
  auto* box = new VEXKyIconBox(parent, name, VEXPlainGrid, 0, 0);
  box->SetNumberOfButtons(static_cast<short>(icons.Size()), 0);
  box->SetResources(icons, 0);
  box->Build();
  Listen(box, box->GetModifyNotification(), id);
  return box;
}

void VEXKyCPFrame::AddLaws(VEXDialog* parent, const char* name, const char* sliderName, int row, Laws& laws) {
  // A law can be taken away, too.
  laws.box = new VEXKyIconBox(parent, name, VEXPlainGrid, 1, 1);
  laws.box->SetGridConstraints(row, 2, 1, 1, VEXFillsCell);
  laws.box->SetNumberOfButtons(1, 4);
  laws.box->SetResources(GetLawIcons(laws.iconPrefix, usualFactor), 0);
  laws.box->Build();
  // Here the stored number is used directly as the position of the button, without a table.
  // Changing the order in GetLawIcons would change which law a stored number shows.
  laws.box->SetSelectedButton(static_cast<short>(Read(laws.lawId)), 0);
  Listen(laws.box, laws.box->GetModifyNotification(), laws.lawId);
  // Without additional laws the factor slider stays null. ApplyFactor uses it unchecked, but is
  // reached only through the event that is connected at the end of this method.
  if (!VEXKyRWQLevelManager::GetCPADDITIONALLAWS())
    return;
  laws.factor = new VEXKyColorSlider(laws.box, sliderName, 50, 6);
  laws.factor->SetGridConstraints(0, 1, 1, 2, VEXFillsCell);
  laws.factor->SetMinMaxStep(0, 9, 3);
  laws.factor->SetValue(usualFactor, 0);
  laws.factor->SetBackgroundColor(0.3f, 0.3f, 0.3f);
  // The slider doesn't start from a stored factor, so the parameters are set to the usual one to
  // agree with what is shown.
  if (_parameters)
    (_parameters->*laws.setFactor)(usualFactor);
  Listen(laws.factor, laws.factor->GetSliderDragNotification(), laws.factorId);
}

void VEXKyCPFrame::AddLinkButton(VEXDialog* parent) {
  _linkButton = new VEXKyStatePushButton(parent, "LinkButton", 0);
  _linkButton->SetGridConstraints(2, 2, 1, 1, VEXFillsCell);
  // Icons, short helps and long helps must keep the same order, linking first and unlinking
  // second, because one state picks from all three. The state is the stored value, where 1 means
  // linked.
  _linkButton->SetIconNames(ListOf<VEXString>({"I_StLinkLaws2", "I_StUnlinkLaws2"}));
  _linkButton->SetShortHelps(ListOf({VEXKyCPText("ContainerFrame.ManipulationFrame.LinkLaws.Title"),
                                     VEXKyCPText("ContainerFrame.ManipulationFrame.UnlinkLaws.Title")}));
  _linkButton->SetLongHelps(ListOf({VEXKyCPText("ContainerFrame.ManipulationFrame.LinkLaws.LongHelp"),
                                    VEXKyCPText("ContainerFrame.ManipulationFrame.UnlinkLaws.LongHelp")}));
  _linkButton->SetState(static_cast<short>(Read(VEXKyCPLinkLawsId)));
  Listen(_linkButton, _linkButton->GetStateNotification(), VEXKyCPLinkLawsId);
}

void VEXKyCPFrame::AddHarmonizeCombo(VEXDialog* parent) {
  constexpr struct {
    const char *key, *byDefault;
  } modes[] = {{"Blend", "Blend"},
               {"MeanPlane", "Mean plane"},
               {"3PointPlane", "3-point plane"},
               {"ScreenPlane", "Screen Plane"}};
  _harmonizeCombo = new VEXDlgCombo(parent, "HarmonizeCombo");
  _harmonizeCombo->SetGridConstraints(0, 1, 1, 1, VEXFillsCell);
  _harmonizeCombo->SetVisibleTextWidth(6);
  for (const auto& [key, byDefault] : modes) {
    const VEXString path = VEXString("CPTabContainer.CPAdvTabPage.HarmonizeFrame.HarmonizeCombo.") + key + ".Title";
    _harmonizeCombo->SetLine(VEXKyCPText(path, byDefault), -1);
  }
  _harmonizeCombo->SetSelect(Read(VEXKyCPHarmonizationModeId), 0);
  Listen(_harmonizeCombo, _harmonizeCombo->GetComboSelectNotification(), VEXKyCPHarmonizationModeId);
}

void VEXKyCPFrame::AddButton(VEXDialog* parent, const char* name, int column, int id) {
  auto* button = new VEXDlgPushButton(parent, name);
  button->SetGridConstraints(0, column, 1, 1, VEXFillsCell);
  Listen(button, button->GetPushBActivateNotification(), id);
}

VEXDlgCheckButton* VEXKyCPFrame::AddCheck(VEXDialog* parent, const char* name, int column, int id) {
  auto* button = new VEXDlgCheckButton(parent, name);
  button->SetGridConstraints(0, column, 1, 1, VEXFillsCell);
  // Any value but 0 shows as checked; ValueCB stores just 0 or 1.
  button->SetState(Read(id) ? VEXDlgCheck : VEXDlgUncheck, 0);
  Listen(button, button->GetChkBModifyNotification(), id);
  return button;
}

VEXKyDoubleClickPushButton* VEXKyCPFrame::AddDoubleClickButton(VEXDialog* parent, const char* name, int id) {
  auto* button = new VEXKyDoubleClickPushButton(parent, name, 0);
  button->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
  Listen(button, VEXKyDoubleClickPushButtonNotification::ClassName(), id);
  return button;
}

void VEXKyCPFrame::Listen(VEXCommand* widget, const VEXNotificationKey& event, int id) {
  // The id travels as callback data, which lets one callback serve all these widgets.
  AddAnalyseNotificationCB(widget, event, &VEXKyCPFrame::ValueCB, VEXDataOfInt(id));
}

// What is chosen

int VEXKyCPFrame::Read(int id) const {
  int value = 0;
  if (_parameters)
    _parameters->GetParameter(id, value);
  return value;
}

void VEXKyCPFrame::Store(int id, int value) {
  if (!_parameters)
    return;
  _parameters->SetParameter(id, value);
  // The tension goes along with each stored value, whichever id it belongs to. The slider must
  // therefore exist before the first event arrives.
  _parameters->SetTension(_smoothSlider->GetCurrentValue());
}

void VEXKyCPFrame::ValueCB(VEXCommand* sender, VEXNotification* event, void* data) {
  const int id = VEXIntOfData(data);
  const auto* check = dynamic_cast<VEXDlgCheckButton*>(sender);
  const auto* own = dynamic_cast<VEXKyNotification*>(event);
  VEXKyCPDialogNotification* told = GetDialogNotification();
  // Taken before the rules run, since they can set off another event that overwrites the shared
  // notification. A plain push button brings no value: it stores 0, and the father is told the
  // value of the event before.
  int value = told->GetValue(), stored = 0;
  if (own)
    stored = value = own->GetValue();
  else if (check)
    stored = value = check->GetState() == VEXDlgCheck;
  else if (id == VEXKyCPHarmonizationModeId)
    stored = _harmonizeCombo->GetSelect();
  // The rules read the parameters, so the new value must be in them first. SwitchOffBesides, for
  // one, acts only when it finds the button just pressed at 1.
  Store(id, stored);
  ApplyRules(id);
  told->SetDlgObjectName(id); // only now: a button that the rules switch off has told with the same object
  told->SetValue(value);
  SendNotification(GetFather(), told);
}

void VEXKyCPFrame::SymmetrySelectorCB(VEXCommand*, VEXNotification*, void*) {
  // Asks the father to change to the state in which the plane of symmetry is chosen.
  GetTransitionNotification()->SetValue(symmetryState);
  SendNotification(GetFather(), GetTransitionNotification());
}

HRESULT VEXKyCPFrame::SetSymmetryPlane(const VEXISpecObject_var& plane) {
  _symmetryEditor->SetFeature(plane, 1, "");
  if (plane) {
    // The parameter isn't set here: the button's own event leads to ValueCB, which stores it and
    // switches harmonisation off if need be.
    _symmetryButton->SetState(VEXDlgCheck, 1, 1);
  } else {
    // Silent, so ValueCB doesn't run and the parameter has to be cleared by hand.
    _symmetryButton->SetState(VEXDlgUncheck, 0, 0);
    if (_parameters)
      _parameters->SetParameter(VEXKyCPSymmetryId, 0);
  }
  return S_OK;
}

// What can be chosen together

void VEXKyCPFrame::ApplyRules(int id) {
  switch (id) {
  case VEXKyCPSymmetryId:
    return SwitchOffBesides(id, VEXKyCPHarmonizeId, _harmonizeButton);
  case VEXKyCPHarmonizeId:
    return SwitchOffBesides(id, VEXKyCPSymmetryId, _symmetryButton);
  case VEXKyCPSupportId:
    return UpdateGlobalAvailability();
  case VEXKyCPFilterId:
    // The filter decides both about the global option and about the law across, so it needs both
    // updates.
    UpdateGlobalAvailability();
    [[fallthrough]];
  case VEXKyCPDiffusionLawId:
  case VEXKyCPLinkLawsId:
    return UpdateLaws();
  case VEXKyCPDiffusionFactorId:
    return ApplyFactor(_along);
  case VEXKyCPCrossFactorId:
    return ApplyFactor(_across);
  default:
    return;
  }
}

/// Symmetry and harmonisation exclude each other. The other button tells the father itself.
void VEXKyCPFrame::SwitchOffBesides(int id, int otherId, VEXKyDoubleClickPushButton* other) {
  // Without parameters Read gives 0, so the method ends here and the pointer below is not null.
  if (Read(id) != 1 || Read(otherId) != 1)
    return;
  // Cleared before the button changes, which ends the chain. Say harmonisation is on and symmetry
  // is pressed: both are 1, harmonisation becomes 0, and its button's event runs ValueCB and this
  // method once more, which then stops at the check above.
  _parameters->SetParameter(otherId, 0);
  other->SetState(VEXDlgUncheck, 0, 1);
}

/// Linked, the law across counts in both directions; else only where lines are dragged by a law.
void VEXKyCPFrame::UpdateLaws() {
  const bool areLinked = Read(VEXKyCPLinkLawsId) == 1;
  const bool hasAcross = Read(VEXKyCPFilterId) != VEXKyPointsOnly && Read(VEXKyCPDiffusionLawId) != VEXKyCPNoLaw;
  // One of the two boxes can always be used: linked, the one across; not linked, the one along.
  // With points only and no link, the one across is disabled.
  _along.box->SetSensitivity(areLinked ? VEXDlgDisable : VEXDlgEnable);
  _across.box->SetSensitivity(areLinked || hasAcross ? VEXDlgEnable : VEXDlgDisable);
}

void VEXKyCPFrame::ApplyFactor(Laws& laws) {
  // The factor goes to the parameters through its own setter, as a double. For the icons it is cut
  // to an int, so 6.0 picks the L3 icons.
  const double factor = laws.factor->GetValue();
  if (_parameters)
    (_parameters->*laws.setFactor)(factor);
  laws.box->SetResources(GetLawIcons(laws.iconPrefix, static_cast<int>(factor)), 1);
  laws.box->Build(); // the same law stays selected
}

void VEXKyCPFrame::UpdateGlobalAvailability() {
  // Stays 0 without parameters, which makes the option unavailable.
  int meshes = 0;
  if (_parameters)
    _parameters->GetNumberOfElements(meshes);
  const int support = Read(VEXKyCPSupportId);
  // Directions taken from mesh lines or elements differ from place to place, so only the compass
  // and screen supports count as common.
  const bool isCommon = support != VEXKyMeshLines && support != VEXKyElementNormal && support != VEXKyElementTangent;
  // Two meshes, the compass plane and mesh lines only make it available. With the filter for
  // points and mesh lines it isn't, as points could be dragged too.
  const bool isAvailable = meshes >= 2 && isCommon && Read(VEXKyCPFilterId) == VEXKyMeshLinesOnly;
  _globalButton->SetSensitivity(isAvailable ? VEXDlgEnable : VEXDlgDisable);
  if (isAvailable)
    return;
  // Button and parameter are cleared together, or a later reader would still find the option on.
  // It isn't restored when the option becomes available again.
  UncheckGlobal();
  if (_parameters)
    _parameters->SetParameter(VEXKyCPGlobalId, 0);
}

void VEXKyCPFrame::UncheckGlobal() { _globalButton->SetState(VEXDlgUncheck, 0); }
