/*
 * Collects icons and turns the notifications of each into the set's own, sent to the father.
 * Handlers end in Relay, which records the icon's position before sending, so the father can query
 * the sender during the event. A click also updates _lastActivated, by which exclusive mode knows
 * which icon to release. Icons leave through End, and _lastActivated must be dropped along with
 * its icon.
 */
#include "VEXKySetOfPixelImages.h"

void VEXKySetOfPixelImages::Add(VEXKy3DPixelImage* image) {
  if (!image)
    return;
  _images.emplace_back(image);
  // Until an icon tells something, the newest one is taken as the sender.
  _sender = GetNbPixelImages();
  using Set = VEXKySetOfPixelImages;
  // Six notifications are heard per icon. An icon added through any of the other overloads gets
  // here too, so a new kind of event needs connecting in this one place.
  AddAnalyseNotificationCB(image, image->GetImagePreactivateNotification(), &Set::ImagePreactivated);
  AddAnalyseNotificationCB(image, image->GetImageEndPreactivateNotification(), &Set::ImageEndPreactivated);
  AddAnalyseNotificationCB(image, image->GetImageActivateNotification(), &Set::ImageActivated);
  AddAnalyseNotificationCB(image, image->GetImageEditNotification(), &Set::ImageEdited);
  AddAnalyseNotificationCB(image, image->GetImageItemSelectedNotification(), &Set::ActionContextualMenu);
  AddAnalyseNotificationCB(image, image->GetImageContextNotification(), &Set::ActionContextMenu);
}

void VEXKySetOfPixelImages::Add(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType type,
                                unsigned char transparency, int state, int shiftX, int shiftY) {
  Add(new VEXKy3DPixelImage(this, position, name, type, transparency, state, shiftX, shiftY));
}

void VEXKySetOfPixelImages::Add(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType type,
                                unsigned char transparency, int state, VEXMathDirection* direction, int length) {
  Add(new VEXKy3DPixelImage(this, position, name, type, transparency, state, direction, length));
}

void VEXKySetOfPixelImages::Add(const VEXMathPoint& position, int shiftX, int shiftY, VEXKyPresetState preset,
                                int state) {
  Add(new VEXKy3DPixelImage(this, position, shiftX, shiftY, preset, state));
}

void VEXKySetOfPixelImages::Add(const VEXMathPoint& position, const VEXMathDirection* direction, int length,
                                VEXKyPresetState preset, int state) {
  Add(new VEXKy3DPixelImage(this, position, direction, length, preset, state));
}

void VEXKySetOfPixelImages::End(VEXKy3DPixelImage* image) {
  image->CleanDependencies();
  image->RequestDelayedDestruction();
}

void VEXKySetOfPixelImages::Remove(int position) {
  VEXKy3DPixelImage* image = GetPixelImage(position);
  if (!image)
    return;
  End(image);
  // Otherwise the next click in exclusive mode would call Reset on an icon that has already been
  // ended.
  if (_lastActivated == image)
    _lastActivated = nullptr;
  // Position 1 is the element at begin(). Icons behind the removed one move down by one place.
  _images.erase(_images.begin() + position - 1);
}

void VEXKySetOfPixelImages::RemoveAll() {
  for (const auto& image : _images)
    End(image);
  _images.clear();
  _lastActivated = nullptr;
  _sender = 0;
}

VEXKy3DPixelImage* VEXKySetOfPixelImages::GetPixelImage(int position) const {
  return position >= 1 && position <= GetNbPixelImages() ? _images[static_cast<std::size_t>(position) - 1] : nullptr;
}

// A command that is not in the set gives 0, for which GetPixelImage answers null.
int VEXKySetOfPixelImages::Locate(const VEXCommand* image) const {
  for (int position = 1; position <= GetNbPixelImages(); ++position)
    if (GetPixelImage(position) == image)
      return position;
  return 0;
}

// Asks the icon that told last; without a sender the answer is 0.
unsigned char VEXKySetOfPixelImages::IsShiftOn() const {
  const VEXKy3DPixelImage* sender = GetPixelImageSender();
  return sender && sender->IsShiftOn();
}

void VEXKySetOfPixelImages::Relay(VEXCommand* image, VEXNotification* notification) {
  // Must precede the sending, since the father may call GetPixelImageSender or IsShiftOn while it
  // handles the notification.
  _sender = Locate(image);
  SendNotification(GetFather(), notification);
}

void VEXKySetOfPixelImages::ImagePreactivated(VEXCommand* image, VEXNotification*, void*) {
  Relay(image, _preactivated);
}

void VEXKySetOfPixelImages::ImageEndPreactivated(VEXCommand* image, VEXNotification*, void*) {
  Relay(image, _endPreactivated);
}

void VEXKySetOfPixelImages::ImageActivated(VEXCommand* image, VEXNotification*, void*) {
  VEXKy3DPixelImage* clicked = GetPixelImage(Locate(image));
  // After a click on icon 1, a click on icon 2 resets icon 1. A second click on icon 2 resets
  // nothing, because it is itself the last one.
  if (_isExclusive && _lastActivated && _lastActivated != clicked)
    _lastActivated->Reset();
  // Kept up to date with exclusive mode off as well, so once the mode is switched on the next
  // click can release the icon clicked last.
  _lastActivated = clicked;
  Relay(image, _activated);
}

void VEXKySetOfPixelImages::ImageEdited(VEXCommand* image, VEXNotification*, void*) { Relay(image, _edited); }

void VEXKySetOfPixelImages::ActionContextualMenu(VEXCommand* image, VEXNotification*, void*) {
  // The item number is stored before Relay tells the father. For an unknown icon the former number
  // is kept.
  if (const VEXKy3DPixelImage* sender = GetPixelImage(Locate(image)))
    _itemChosen = sender->GetItemSender();
  Relay(image, _itemSelected);
}

// Passes on the icon's context notification; unlike ActionContextualMenu it leaves _itemChosen as
// it was.
void VEXKySetOfPixelImages::ActionContextMenu(VEXCommand* image, VEXNotification*, void*) { Relay(image, _context); }
