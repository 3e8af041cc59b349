/*
 * Shows up to two text tags beside a feature: a label that names it and a continuity tag from
 * which a level is chosen. Choices made on the tags come in through callbacks and go on to the
 * father as this object's own notifications. The continuity tag appears only when its caller wants
 * it, the feature allows it and the user's settings say so; a change of that setting is listened
 * to and applied. The feature itself can also be shown or hidden, for a time or lastingly.
 */
#include "VEXKyIdentificator.h"

#include "VEXFrmEditor.h"
#include "VEXKyContinuityTexts.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyFeatureShow.h"
#include "VEXKyModelServices.h"
#include "VEXMuiExternalServices.h"
#include "VEXPalette.h"

namespace {

// Ordered by level: the index is the continuity value that is set and read back, and
// OfferContinuities cuts the list from the end.
constexpr const char* Continuities[] = {"Point", "Tangent", "Curvature"};

void PutBeside(VEXKy3DTextOption* tag, const VEXMathPoint& point, VEXMathDirection direction, int shift) {
  if (!tag)
    return;
  tag->SetShiftDirection(direction, shift);
  tag->SetPosition(point, 1);
}

} // namespace

int VEXKyIdentificator::_counter = 0;

VEXKyIdentificator::VEXKyIdentificator(VEXCommand* father, const VEXISpecObject_var& feature, int mode)
    : VEXClass(father, VEXString("VEXKyIdentificator") + VEXString(_counter++)), _feature(feature),
      _settings(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()) {
  if (_settings)
    _settingsEar.Open(*this, _settings, VEXKyGlobalUserSettings::ContinuityShowModification,
                      &VEXKyIdentificator::ContDisplayModified);
  // Modes 0 to 2 make a label, and only 2 gives it a menu. Above 2 there is none, so the label's
  // methods check for null; the continuity tag is made in any mode.
  if (mode <= 2)
    MakeLabel(mode);
  MakeContinuityTag();
}

VEXKyIdentificator::~VEXKyIdentificator() { CleanDependencies(); } // the tags stand below it and go with it

void VEXKyIdentificator::CleanDependencies() {
  for (VEXKy3DTextOption* tag : {static_cast<VEXKy3DTextOption*>(_label), static_cast<VEXKy3DTextOption*>(_continuity)})
    if (tag)
      tag->CleanDependencies();
  _settingsEar.Close(*this);
  ResetTemporaryProperties();
}

// The label

void VEXKyIdentificator::MakeLabel(int mode) {
  const VEXUnicodeString text = "To be set";
  const bool hasMenu = mode == 2;
  _label = new VEXKy3DTextOption(this, {}, 1, &text, 1, 1, 1, VEXMiddleLeft, hasMenu, hasMenu);
  AddAnalyseNotificationCB(_label, _label->GetItemSelectedNotification(), &VEXKyIdentificator::ModifyDominance);
  AddAnalyseNotificationCB(_label, _label->GetContextMenuNotification(), &VEXKyIdentificator::ModifyContextMenu);
}

// Empty parts leave what was there: without items the menu is kept, and with no shown text the
// placeholder and its background stay. The backgrounds must have as many entries as the shown
// texts.
void VEXKyIdentificator::SetIdentificator(const VEXUnicodeString* shownTexts, const int* backgrounds, int shownCount,
                                          const VEXUnicodeString* itemTexts, int itemCount) {
  if (!_label)
    return;
  if (itemTexts && itemCount)
    _label->SetTextItems(itemCount, itemTexts, 1);
  if (!shownCount)
    return;
  _label->SetShortText(shownCount, shownTexts, 1);
  _label->SetBackground(shownCount, backgrounds, 1);
}

void VEXKyIdentificator::SetIdTagPosition(const VEXMathPoint& point, const VEXMathDirection& direction) {
  PutBeside(_label, point, direction, 5);
}

// The flag serves as an index into the two texts: when dominant, item 1 is selected and item 0
// goes to SetItemState; when plain, the other way round. It is remembered even without a label.
void VEXKyIdentificator::SetAsDominant(unsigned char dominant) {
  _isDominant = dominant;
  if (!_label)
    return;
  _label->SetItemSelected(_isDominant, 1);
  _label->SetItemState(!_isDominant, 1);
}

void VEXKyIdentificator::SetBreakOptions(int mode, VEXRawCollint& checkedItems) {
  if (_label)
    _label->SetBreakOptions(mode, checkedItems);
}

void VEXKyIdentificator::SetHighlightMode(unsigned char on) {
  if (_label)
    _label->SetColor(on ? VEXPalette::Highlight : VEXPalette::Indigo);
}

void VEXKyIdentificator::SetShowModeOfLabel(unsigned char show) {
  if (_label)
    _label->SetVisibility(show, 1);
}

void VEXKyIdentificator::ModifyDominance(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _dominanceChosen);
}

// The value is copied before sending, so that the father can read which item was chosen. A
// notification of another type is passed on too, with the value left as it was.
void VEXKyIdentificator::ModifyContextMenu(VEXCommand*, VEXNotification* notification, void*) {
  if (const auto* chosen = dynamic_cast<VEXKyNotification*>(notification))
    _itemChosen->SetValue(chosen->GetValue());
  SendNotification(GetFather(), _itemChosen);
}

// The continuity

void VEXKyIdentificator::MakeContinuityTag() {
  const std::vector<VEXUnicodeString> items = VEXKyContinuityTexts(Continuities, ".MenuTitle");
  _continuity = new VEXKy3DTextOption(this, {}, 3, items.data(), 1, 1, 1, VEXMiddleCenter, 1, 0);
  // The temporary vector lives until the end of this statement, so its data may be used only
  // during the call.
  _continuity->SetShortText(3, VEXKyContinuityTexts(Continuities, ".DisplayedTitle").data(), 1);
  AddAnalyseNotificationCB(_continuity, _continuity->GetItemSelectedNotification(),
                           &VEXKyIdentificator::ModifyContinuity);
}

// The count must lie between 0 and 3, the length of the list. With 1, only the point level
// remains.
void VEXKyIdentificator::OfferContinuities(int count) {
  const auto levels = std::span(Continuities).first(static_cast<std::size_t>(count));
  _continuity->SetTextItems(count, VEXKyContinuityTexts(levels, ".MenuTitle").data(), 1);
  _continuity->SetShortText(count, VEXKyContinuityTexts(levels, ".DisplayedTitle").data(), 1);
}

void VEXKyIdentificator::SetContTagPosition(const VEXMathPoint& point, const VEXMathDirection& direction) {
  PutBeside(_continuity, point, direction, 8);
}

// -1 stands for no continuity and changes nothing. While point continuity is imposed, only 0 gets
// through: a 2 is ignored, because the list then has a single item.
void VEXKyIdentificator::SetContinuity(int continuity) {
  if (_isContinuityOffered && continuity != -1 && (!_isPointImposed || continuity == 0))
    _continuity->SetItemSelected(continuity, 1);
}

// The -1 returned when none is offered can be given back to SetContinuity without effect.
int VEXKyIdentificator::GetContinuity() const { return _isContinuityOffered ? _continuity->GetItemSelected() : -1; }

void VEXKyIdentificator::ShowContinuity(bool wanted) {
  _continuity->SetVisibility(wanted && _isContinuityOffered && _settings && _settings->GetContinuityShowMode(), 1);
}

// The flag has to be set first, since ImposePointContinuity refills the list only when continuity
// is offered. The tag is shown or hidden last, by the new state.
void VEXKyIdentificator::SetContinuityAuthorizationMode(unsigned char authorized) {
  _isContinuityOffered = authorized && IsLyingOn(_feature);
  ImposePointContinuity(_isPointImposed); // maybe said before there was any
  ShowContinuity(true);
}

// The wish is remembered even when no continuity is offered, and applied once it is. Lifting it
// brings back all three levels.
void VEXKyIdentificator::ImposePointContinuity(unsigned char impose) {
  _isPointImposed = impose;
  if (_isContinuityOffered)
    OfferContinuities(impose ? 1 : 3);
}

void VEXKyIdentificator::SetContVisibilityMode(unsigned char visible) { ShowContinuity(visible == 1); }

void VEXKyIdentificator::ModifyContinuity(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _continuityChosen);
}

void VEXKyIdentificator::ContDisplayModified(const char*, void*, VEXNotification*, void*, int) {
  if (_isContinuityOffered)
    ShowContinuity(true);
}

// The feature

void VEXKyIdentificator::SetElementShowMode(unsigned char show, unsigned char temporary) {
  // A lasting change drops the temporary properties first, so that they don't remain in force over
  // it.
  if (!temporary)
    ResetTemporaryProperties();
  const VEXShowAttribut wanted = show ? VEXShown : VEXHidden;
  const auto current = VEXKyReadShow(_feature);
  // Does nothing if the feature can't tell its state or is already in the wanted one.
  if (!current || *current == wanted)
    return;
  if (temporary) {
    VEXVisPropertiesValues values;
    values.SetShow(wanted);
    VEXMuiExternalServices::SetTemporaryVisProperties(_feature, values, VEXIVisProperties::Show);
  } else {
    show ? ShowSpec(_feature) : HideSpec(_feature);
  }
}

void VEXKyIdentificator::ResetTemporaryProperties() {
  if (_feature)
    VEXMuiExternalServices::ResetAllTemporaryVisProperties(_feature);
}

// Needs both a current editor and a path to the feature; if either is missing, nothing is added.
// EndOfChanges follows the addition to close the change.
void VEXKyIdentificator::AddToHSO() {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  const auto path = VEXPathElement_var::Take(BuildPathFromSpec(_feature));
  if (!editor || !path)
    return;
  editor->GetHSO()->AddElement(path);
  editor->GetHSO()->EndOfChanges();
}
