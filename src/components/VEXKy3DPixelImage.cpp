/*
 * Shows a bitmap at a point and turns mouse events on it into notifications for the father.
 * Changes of image, position, shift or state through Modify end in ShowLook, which loads the
 * bitmap for the wanted look, creates or updates _rep and, the first time, builds the handle with
 * its mouse callbacks. Those callbacks choose the next look and caption from _state and
 * _isReleased, then notify the father. Show and pick modes set before a bitmap exists are kept and
 * applied by ShowLook. The contextual menu is filled from _items each time it opens, and
 * _itemSender holds the checked index.
 */
#include "VEXKy3DPixelImage.h"

#include "VEXCompanion.h"
#include "VEXDlgCheckItem.h"
#include "VEXKyFindGraphic.h"
#include "VEXKyOpenedMenu.h"
#include "VEXMouseEvent.h"
#include "VEXMsgCatalog.h"

namespace {

struct Preset {
  const char *bitmap, *caption;
};
// The rows are indexed by the value of VEXKyPresetState, so they must stay in the order of that
// enumeration.
constexpr Preset presets[] = {
    {"I_KyError.bmp", "VEXKyBasicMessages.Error.ShortHelp.Message"},
    {"I_KyInterdiction.bmp", "VEXKyBasicMessages.Interdiction.ShortHelp.Message"},
    {"I_KyWarning.bmp", "VEXKyBasicMessages.Warning.ShortHelp.Message"},
    {"I_KyInfo.bmp", "VEXKyBasicMessages.Info.ShortHelp.Message"},
    {"I_KyInterro.bmp", "VEXKyBasicMessages.Interro.ShortHelp.Message"},
    {"I_KyTip.bmp", "VEXKyBasicMessages.Tip.ShortHelp.Message"},
};
const Preset* FindPreset(VEXKyPresetState preset) {
  // As unsigned, a negative value becomes very large, so one comparison rejects both ends: -1 and
  // 6 both give null.
  const auto number = static_cast<unsigned>(preset);
  return number < std::size(presets) ? &presets[number] : nullptr;
}

VEXVar<VEXPixelImage> Load(const VEXString& path, unsigned char transparency) {
  auto image = VEXVar<VEXPixelImage>::Take(VEXPixelImage::CreateFromFile(path, 1, 0));
  // Transparency is applied only if the change of format returns 0; otherwise the image is still
  // returned, without it.
  if (image && image->ChangeFormat(3) == 0)
    image->SetTransparency(transparency);
  return image;
}

} // namespace

int VEXKy3DPixelImage::_Counter = 0;

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father)
    : VEXCommand(father, VEXString("VEXKy3DPixelImage") + VEXString(_Counter++)) {
  // The other constructors all pass through this one, so the handle has its interactive set before
  // Modify can build it.
  _handle.SetInteractiveSet(VEXKyShownHandle::GetCurrentSet());
}

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father, const Picture& picture, int state)
    : VEXKy3DPixelImage(father) {
  Modify(picture, state);
}

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const VEXString& name,
                                     VEXKyPixelImageType type, unsigned char transparency, int state, int shiftX,
                                     int shiftY)
    : VEXKy3DPixelImage(father, {position, name, type, transparency, {{}, 0, shiftX, shiftY}}, state) {}

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const VEXString& name,
                                     VEXKyPixelImageType type, unsigned char transparency, int state,
                                     const VEXMathDirection* shiftDirection, int shiftLength)
    : VEXKy3DPixelImage(father, {position, name, type, transparency, Along(shiftDirection, shiftLength)}, state) {}

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const Shift& shift,
                                     VEXKyPresetState number, int state)
    : VEXKy3DPixelImage(father) {
  const Preset* preset = FindPreset(number);
  Modify({position, preset ? preset->bitmap : "", VEXKyNormalFolder, 0, shift}, state);
  // With the hover bit set, SetText just stores the caption, and it appears when the mouse comes
  // over the icon.
  if (preset && state & CaptionOnHover)
    SetText("VEXKyBasicMessages", preset->caption, VEXKyBelowCentre, 0);
}

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, int shiftX, int shiftY,
                                     VEXKyPresetState preset, int state)
    : VEXKy3DPixelImage(father, position, Shift{{}, 0, shiftX, shiftY}, preset, state) {}

VEXKy3DPixelImage::VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position,
                                     const VEXMathDirection* shiftDirection, int shiftLength, VEXKyPresetState preset,
                                     int state)
    : VEXKy3DPixelImage(father, position, Along(shiftDirection, shiftLength), preset, state) {}

VEXKy3DPixelImage::~VEXKy3DPixelImage() { CleanDependencies(); }

void VEXKy3DPixelImage::CleanDependencies() {
  // The handle was built on _rep, so it is ended before the representation is destroyed. Setting
  // _rep to null then makes the later tests skip it.
  _handle.End();
  _handle.SetInteractiveSet(nullptr);
  if (_rep)
    _rep->Destroy();
  _rep = nullptr;
}

VEXKy3DPixelImage::Shift VEXKy3DPixelImage::Along(const VEXMathDirection* direction, int length) {
  // A null direction gives a shift by x and y, both 0 here, so the icon sits on its point and the
  // length has no effect.
  return {direction ? std::optional(*direction) : std::nullopt, length, 0, 0};
}

// The bitmap

VEXString VEXKy3DPixelImage::FindPath(VEXKyPathType look) const {
  switch (_picture.type) {
  case VEXKyGraphicPath: {
    const VEXString path = VEXKyFindGraphic(_picture.name);
    // If the search finds nothing, the name itself is tried as a path.
    return path.IsEmpty() ? _picture.name : path;
  }
  case VEXKyNormalFolder:
  case VEXKyNormalFolderVariants:
    // Only these two types depend on the look; with the others a push button keeps the same bitmap
    // when hovered or pressed.
    return FindImagePath(_picture.name, look);
  default:
    return _picture.name;
  }
}

void VEXKy3DPixelImage::Modify(const Picture& picture, int state) {
  _picture = picture;
  _state = state;
  // A push button starts again in its released look, which is why any change made through here
  // releases a pressed icon.
  ShowLook(state & PushButton ? VEXKyP2Icon : VEXKyPlainIcon);
}

void VEXKy3DPixelImage::ShowLook(VEXKyPathType look) {
  // The look is what decides the pressed state: VEXKyPIcon means pressed, any other released. It
  // is set before loading, so it holds even if the bitmap cannot be read.
  _isReleased = look != VEXKyPIcon;
  const VEXVar<VEXPixelImage> image = Load(FindPath(look), _picture.transparency);
  if (image)
    PutRep(image);
  // Until a first bitmap has been loaded there is nothing to show or pick, so no handle is built
  // either.
  if (!_rep)
    return;
  if (!_handle.Get())
    BuildHandle();
  // The modes are applied again here because SetShowMode and SetPickMode can only store them while
  // _rep is null. The representation takes 0 for shown or pickable and 1 for the opposite.
  _rep->SetShowFreeMode(_showMode != Shown);
  _rep->SetShowMode(_showMode != Shown);
  _rep->SetPickMode(_pickMode != Pickable);
  _handle.Update();
}

void VEXKy3DPixelImage::PutRep(const VEXPixelImage* image) {
  const Shift& shift = _picture.shift;
  // The same code serves both kinds of shift, a direction with a length or x with y. An existing
  // representation is modified in place, since the handle was built on it and is not built again.
  const auto put = [&](const auto&... placement) {
    if (_rep)
      _rep->Modify(_picture.position, image, placement...);
    else
      _rep = new VEXKy3DPixelImageRep(_picture.position, image, placement...);
  };
  if (shift.direction)
    put(&*shift.direction, shift.length);
  else
    put(shift.x, shift.y);
}

void VEXKy3DPixelImage::BuildHandle() {
  VEXKy3DVisuHandle* handle = _handle.Make(this, "_ptrHandle", _rep);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXContext(), &VEXKy3DPixelImage::ImageContext);
  // The end of the contextual menu is handled like the mouse leaving: the caption goes and the
  // button returns to its released look.
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEndContext(), &VEXKy3DPixelImage::ImageEndPreactivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXPreactivate(), &VEXKy3DPixelImage::ImagePreactivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEndPreactivate(), &VEXKy3DPixelImage::ImageEndPreactivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXActivate(), &VEXKy3DPixelImage::ImageActivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEdit(), &VEXKy3DPixelImage::ImageEdited);
  _handle.Show();
}

void VEXKy3DPixelImage::Modify(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType type,
                               unsigned char transparency, int state, int shiftX, int shiftY) {
  Modify({position, name, type, transparency, {{}, 0, shiftX, shiftY}}, state);
}

void VEXKy3DPixelImage::Modify(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType type,
                               unsigned char transparency, int state, const VEXMathDirection* shiftDirection,
                               int shiftLength) {
  Modify({position, name, type, transparency, Along(shiftDirection, shiftLength)}, state);
}

void VEXKy3DPixelImage::SetImage(const VEXString& name, VEXKyPixelImageType type, unsigned char transparency) {
  Modify({_picture.position, name, type, transparency, _picture.shift}, _state);
}

void VEXKy3DPixelImage::SetPosition(const VEXMathPoint& position) {
  _picture.position = position;
  // The copy keeps the argument apart from _picture, which Modify assigns.
  Modify(Picture(_picture), _state);
}

void VEXKy3DPixelImage::SetShift(int x, int y) {
  _picture.shift = {{}, 0, x, y};
  Modify(Picture(_picture), _state);
}

void VEXKy3DPixelImage::SetShift(VEXMathDirection* direction, int length) {
  _picture.shift = Along(direction, length);
  Modify(Picture(_picture), _state);
}

void VEXKy3DPixelImage::Reset() {
  // The redraw releases a pressed icon, and a hover caption that may still be visible is then
  // hidden.
  Modify(Picture(_picture), _state);
  if (_state & CaptionOnHover)
    ShowCaption(false);
}

// How it is shown

void VEXKy3DPixelImage::SetState(int mask, int on) {
  // From state 3, mask 2 with on 0 leaves 1; from state 2, mask 1 with on 1 gives 3. The bitmap is
  // not reloaded here, so a new look waits for the next ShowLook.
  _state = !mask ? 0 : on ? _state | mask : _state & ~mask;
  SetPickMode(_state & (CaptionOnHover | PushButton) ? Pickable : Unpickable);
}

void VEXKy3DPixelImage::SetShowMode(VEXKyShowMode mode) {
  _showMode = mode;
  if (_rep) {
    _rep->SetShowFreeMode(mode != Shown);
    _rep->SetShowMode(mode != Shown);
  }
  _handle.Update();
}

void VEXKy3DPixelImage::SetPickMode(VEXKyPickMode mode) {
  _pickMode = mode;
  if (_rep)
    _rep->SetPickMode(mode != Pickable);
  _handle.Update();
}

void VEXKy3DPixelImage::ShowArrow(unsigned char show) {
  // Without a representation the request is dropped, not kept for later as the show and pick modes
  // are.
  if (_rep)
    _rep->ShowArrow(show);
  _handle.Update();
}

void VEXKy3DPixelImage::SetGraphicAttributeSet(const VEXGraphicAttributeSet& attributes) {
  if (_rep)
    _rep->SetGraphicAttributeSet(attributes);
  _handle.Update();
}

void VEXKy3DPixelImage::SetText(const VEXString& catalog, const VEXString& key, VEXKyTextPosition position,
                                int offset) {
  SetText(VEXMsgCatalog::BuildMessage(catalog, key), position, offset);
}

void VEXKy3DPixelImage::SetText(const VEXUnicodeString& text, VEXKyTextPosition position, int offset) {
  _text = text, _textPosition = position, _textOffset = offset;
  // A hover caption waits for ImagePreactivated; any other is shown at once.
  if (!(_state & CaptionOnHover))
    ShowCaption(true);
}

void VEXKy3DPixelImage::ShowCaption(bool on) {
  // Hiding sends an empty text but keeps _text and its offset, so the caption can be shown again.
  if (_rep)
    _rep->SetText(on ? _text : VEXUnicodeString(), _textPosition, on ? _textOffset : 0);
  _handle.Update();
}

void VEXKy3DPixelImage::SetTextItems(int count, const VEXUnicodeString* items) {
  // The checked index is lowered to fit a shorter list, never raised: index 4 becomes 2 with three
  // items, and -1, nothing checked, with none.
  _itemSender = std::min(_itemSender, count - 1);
  _items = count >= 1 && items ? std::vector(items, items + count) : std::vector<VEXUnicodeString>();
}

// The mouse

void VEXKy3DPixelImage::ImagePreactivated(VEXCommand*, VEXNotification*, void*) {
  // A pressed icon ignores hovering altogether: its look stays and the father is not told.
  if (!_isReleased)
    return;
  if (_state & CaptionOnHover)
    ShowCaption(true);
  if (_state & PushButton)
    ShowLook(VEXKyFIcon);
  SendNotification(GetFather(), _preactivated);
}

void VEXKy3DPixelImage::ImageEndPreactivated(VEXCommand*, VEXNotification*, void*) {
  if (!_isReleased)
    return;
  if (_state & CaptionOnHover)
    ShowCaption(false);
  if (_state & PushButton)
    ShowLook(VEXKyP2Icon);
  SendNotification(GetFather(), _endPreactivated);
}

void VEXKy3DPixelImage::ImageActivated(VEXCommand* handle, VEXNotification* notification, void*) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(handle, notification);
  // Stored before the father is notified, so that IsShiftOn already answers for this click.
  // Without a mouse event it is false.
  _isShiftOn = mouse && mouse->GetModifier() & VEXShift;
  if (_state & PushButton) {
    // While the icon is pressed, ImageEndPreactivated returns early and would leave the caption
    // visible, so it is hidden here.
    if (_state & CaptionOnHover)
      ShowCaption(false);
    // ShowLook updates _isReleased, so successive clicks alternate: the first presses the button,
    // the second releases it.
    ShowLook(_isReleased ? VEXKyPIcon : VEXKyP2Icon);
  } else {
    _isReleased = true; // it was a button when it was pressed
  }
  SendNotification(GetFather(), _activated);
}

void VEXKy3DPixelImage::ImageEdited(VEXCommand*, VEXNotification*, void*) { SendNotification(GetFather(), _edited); }

void VEXKy3DPixelImage::ImageContext(VEXCommand*, VEXNotification* notification, void*) {
  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  // Without a menu the loop is skipped, but the father is still told below.
  for (int i = 0; menu && i < static_cast<int>(_items.size()); ++i) {
    auto* item = VEXKyAddNumberedItem<VEXDlgCheckItem>(menu, i, _items[static_cast<std::size_t>(i)], this);
    item->SetState(i == _itemSender ? VEXDlgCheck : VEXDlgUncheck, 0);
    // The index travels as callback data, which lets one method serve all the items.
    AddAnalyseNotificationCB(item, item->GetMenuIModifyNotification(), &VEXKy3DPixelImage::ActionContextualMenu,
                             VEXDataOfInt(i));
  }
  SendNotification(GetFather(), _context);
}

void VEXKy3DPixelImage::ActionContextualMenu(VEXCommand*, VEXNotification*, void* item) {
  // Stored before notifying, so the father can read the choice with GetItemSender; the check mark
  // follows when the menu is next filled.
  _itemSender = VEXIntOfData(item);
  SendNotification(GetFather(), _itemSelected);
}
