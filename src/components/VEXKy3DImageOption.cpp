/*
 * Holds one icon per option, stacked at a shared point, and a current number, _selected, that
 * decides which icon is visible. Clicks and menu picks reach Active and ItemSelected through
 * callbacks set in the constructor; both change _selected, redraw through ShowSelected and tell
 * the listener. ForEach carries each change to the icons and does nothing once _images is null.
 * The freeze mode decides whether clicks and menus have an effect, and _isAccepted carries the
 * fact of a click or pick over to AnalyseNotification.
 */
#include "VEXKy3DImageOption.h"

#include "VEXMsgCatalog.h"

namespace {}

int VEXKy3DImageOption::_counter = 0;

VEXKy3DImageOption::VEXKy3DImageOption(VEXCommand* father, const VEXMathPoint& position, const VEXString* imageNames,
                                       int count)
    : VEXDialogAgent(VEXString("VEXKy3DImageOption") + VEXString(_counter++)), _listener(father),
      _images(VEXVar<VEXKySetOfPixelImages>::Take(new VEXKySetOfPixelImages(this))) {
  VEXKySetOfPixelImages* set = _images;
  using Option = VEXKy3DImageOption;
  AddAnalyseNotificationCB(set, set->GetImageActivateNotification(), &Option::Active);
  AddAnalyseNotificationCB(set, set->GetImageItemSelectedNotification(), &Option::ItemSelected);
  AddAnalyseNotificationCB(set, set->GetImageEditNotification(), &Option::Edited);
  // The index in this array travels as callback data and picks the entry of the same rank in
  // ReturnNotification, so both arrays must keep the same order.
  VEXNotification* const relayed[] = {set->GetImagePreactivateNotification(), set->GetImageEndPreactivateNotification(),
                                      set->GetImageContextNotification()};
  for (int i = 0; i < 3; ++i)
    AddAnalyseNotificationCB(set, relayed[i], &Option::ReturnNotification, VEXDataOfInt(i));
  CreateImages(position, imageNames, count);
}

VEXKy3DImageOption::~VEXKy3DImageOption() { CleanDependencies(); }

void VEXKy3DImageOption::CleanDependencies() {
  if (!_images)
    return;
  // The set is emptied and asked to go before the pointer is given up, because both calls need
  // that pointer.
  _images->RemoveAll();
  _images->RequestDelayedDestruction();
  _images.Give(); // that releases it
  _names.clear();
  _furtherItems.clear();
}

// The set counts its images from 1 and the callers' arrays count from 0: with three icons,
// GetPixelImage gets 1 to 3 while act gets 0 to 2.
template <class Act> void VEXKy3DImageOption::ForEach(const Act& act) const {
  for (int i = 0; _images && i < _images->GetNbPixelImages(); ++i)
    act(_images->GetPixelImage(i + 1), i);
}

void VEXKy3DImageOption::CreateImages(const VEXMathPoint& position, const VEXString* names, int count) {
  // Without names _selected stays 0, which means no current option.
  if (!names || count < 1)
    return;
  for (int i = 0; i < count; ++i)
    _images->Add(position, names[i], VEXKyNormalFolder, 0, VEXKy3DPixelImage::PushButton, nullptr, 0);
  _selected = 1;
  ShowSelected();
}

// The array must hold at least as many names as there are icons, as no count is checked here.
void VEXKy3DImageOption::SetImageNames(const VEXString* names) {
  if (names)
    ForEach([&](VEXKy3DPixelImage* image, int i) { image->SetImage(names[i], VEXKyNormalFolder, 0); });
}

void VEXKy3DImageOption::SetPosition(const VEXMathPoint& position) {
  ForEach([&](VEXKy3DPixelImage* image, int) { image->SetPosition(position); });
}

void VEXKy3DImageOption::SetShift(int x, int y) {
  ForEach([&](VEXKy3DPixelImage* image, int) { image->SetShift(x, y); });
}

void VEXKy3DImageOption::SetShift(VEXMathDirection* direction, int length) {
  // A null direction or a zero length leaves the old shift in place; SetShift(0, 0) is the way to
  // remove it.
  if (direction && length)
    ForEach([&](VEXKy3DPixelImage* image, int) { image->SetShift(direction, length); });
}

void VEXKy3DImageOption::ShowArrow(unsigned char show) {
  ForEach([&](VEXKy3DPixelImage* image, int) { image->ShowArrow(show); });
}

// Texts

void VEXKy3DImageOption::SetHelp(const std::function<VEXUnicodeString(int)>& text) {
  ForEach([&](VEXKy3DPixelImage* image, int i) {
    // The state goes first: SetText shows a caption at once if the hover bit is not yet set.
    image->SetState(_freezeMode == Frozen ? VEXKy3DPixelImage::CaptionOnHover
                                          : VEXKy3DPixelImage::CaptionOnHover | VEXKy3DPixelImage::PushButton,
                    1);
    image->SetText(text(i), VEXKyBelowCentre, 0);
  });
}

void VEXKy3DImageOption::SetShortHelp(const VEXString& catalog, const VEXString* keys) {
  if (keys)
    SetHelp([&](int i) { return VEXMsgCatalog::BuildMessage(catalog, keys[i]); });
}

void VEXKy3DImageOption::SetShortHelp(const VEXUnicodeString* texts) {
  if (texts)
    SetHelp([&](int i) { return texts[i]; });
}

void VEXKy3DImageOption::SetTextItems(const VEXUnicodeString* names) {
  _names.clear();
  if (!names || !_images)
    return;
  _names.assign(names, names + _images->GetNbPixelImages());
  // This gives the option names alone, so further items have to be set after the names to be in
  // the menu.
  GiveMenu(false);
}

void VEXKy3DImageOption::SetAdditionnalTextItems(const VEXUnicodeString* items, int count) {
  _furtherItems.clear();
  if (!items || count < 1 || !_images)
    return;
  _furtherItems.assign(items, items + count);
  GiveMenu(true);
}

void VEXKy3DImageOption::GiveMenu(bool withFurtherItems) {
  if (_freezeMode == Frozen)
    return; // once it is free
  std::vector<VEXUnicodeString> items = _names;
  if (withFurtherItems)
    items.insert(items.end(), _furtherItems.begin(), _furtherItems.end());
  ForEach([&](VEXKy3DPixelImage* image, int) {
    // The list goes before the check mark, since SetTextItems caps the checked index at count - 1.
    // With three options and two further items, the latter get indexes 3 and 4, thus item numbers
    // 4 and 5.
    image->SetTextItems(static_cast<int>(items.size()), items.data());
    image->SetSelectedItem(_selected - 1);
  });
}

// Modes

void VEXKy3DImageOption::SetFreezeMode(VEXKyFreezeMode mode) {
  // Stored first because GiveMenu reads it: a frozen choice keeps the empty menu set below, a free
  // one gets its items back.
  _freezeMode = mode;
  ForEach([&](VEXKy3DPixelImage* image, int) {
    image->Reset();
    // SetState adds bits to those present, so they are cleared first; frozen then ends with 1 and
    // free with 3.
    image->SetState(0, 1);
    image->SetState(mode == Frozen ? VEXKy3DPixelImage::CaptionOnHover
                                   : VEXKy3DPixelImage::CaptionOnHover | VEXKy3DPixelImage::PushButton,
                    1);
    image->SetTextItems(0, nullptr);
  });
  GiveMenu(true);
}

void VEXKy3DImageOption::SetShowMode(VEXKyShowMode mode) {
  ForEach([&](VEXKy3DPixelImage* image, int i) {
    image->Reset();
    // A number that matches no icon, such as 0 or a further item, hides them all.
    image->SetShowMode(mode == Shown && i == _selected - 1 ? VEXKy3DPixelImage::Shown : VEXKy3DPixelImage::Hidden);
  });
}

// The choice

void VEXKy3DImageOption::ShowSelected() {
  if (_selected)
    ForEach([&](VEXKy3DPixelImage* image, int) { image->SetSelectedItem(_selected - 1); });
  SetShowMode(Shown);
}

void VEXKy3DImageOption::Tell(VEXNotification* notification) { SendNotification(_listener, notification); }

void VEXKy3DImageOption::SetSelectedItem(int item, int notify) {
  if (!_images)
    return;
  _selected = item;
  // A further item, say 5 with three options, is kept as the current number but leaves the visible
  // icon as it is.
  if (!_names.empty() && item <= _images->GetNbPixelImages())
    ShowSelected();
  if (notify)
    Tell(_modified);
}

void VEXKy3DImageOption::Active(VEXCommand*, VEXNotification*, void*) {
  const int count = _images ? _images->GetNbPixelImages() : 0;
  // Set before the frozen test, so a click on a frozen icon is still accepted by
  // AnalyseNotification.
  _isAccepted = true;
  if (_freezeMode == Frozen || !count)
    return;
  _selected += _images->IsShiftOn() ? -1 : 1;
  // The choice wraps at both ends: of three options, 3 goes on to 1, and with Shift 1 goes back to
  // 3.
  _selected = _selected < 1 ? count : _selected > count ? 1 : _selected;
  ShowSelected();
  Tell(_modified);
}

void VEXKy3DImageOption::ItemSelected(VEXCommand*, VEXNotification*, void*) {
  _isAccepted = true;
  if (_freezeMode == Frozen || !_images)
    return;
  int position = 0, item = 0;
  _images->GetNumItemSelected(position, item);
  // The menu index counts from 0 and options from 1, hence the + 1.
  SetSelectedItem(item + 1, 1);
}

void VEXKy3DImageOption::ReturnNotification(VEXCommand*, VEXNotification*, void* which) {
  VEXNotification* const own[] = {_preactivated, _endPreactivated, _context};
  Tell(own[VEXIntOfData(which)]);
}

VEXNotifPropagationMode VEXKy3DImageOption::AnalyseNotification(VEXCommand*, VEXNotification*) {
  if (!_isAccepted)
    return VEXNotifTransmit;
  Accept();
  return VEXNotifDontTransmit;
}

void VEXKy3DImageOption::InitializeAcquisition() {
  // The flag stays set after a click or pick until this clears it for the next acquisition.
  _isAccepted = false;
  VEXDialogAgent::InitializeAcquisition();
}
