#pragma once

#include <optional>
#include <vector>

#include "VEXKy3DPixelImageRep.h"
#include "VEXKyModelServices.h"
#include "VEXKyNotifications.h"
#include "VEXKyShownHandle.h"

/// Where the bitmap of a name is searched.
enum VEXKyPixelImageType : int {
  VEXKyFullPath,            // nowhere: the name is the path
  VEXKyGraphicPath,         // along "VEXGraphicPath"
  VEXKyNormalFolder,        // there in the folder "normal", with its looks
  VEXKyNormalFolderVariants // likewise
};

/// Ready-made icons, with a caption each.
enum VEXKyPresetState : int {
  VEXKyPresetError,
  VEXKyPresetInterdiction,
  VEXKyPresetWarning,
  VEXKyPresetInformation,
  VEXKyPresetQuestion,
  VEXKyPresetTip
};

/// An icon at a point of the edited part. The father is told what the mouse does there.
///
/// State bits: 1 the caption is seen only while the mouse is over the icon; 2 it looks like a push button, released,
/// hovered or pressed, and each click presses or releases it.
///
/// Shifts are millimetres of the screen, to the right and upwards or along a direction of the part.
class VEXKy3DPixelImage : public VEXCommand {
public:
  enum State : int { CaptionOnHover = 1, PushButton = 2 };
  enum VEXKyShowMode : int { Shown, Hidden };
  enum VEXKyPickMode : int { Pickable, Unpickable };

  explicit VEXKy3DPixelImage(VEXCommand* father); // nothing is seen before it is given an image
  VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType,
                    unsigned char transparency, int state, int shiftX, int shiftY);
  VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType,
                    unsigned char transparency, int state, const VEXMathDirection* shiftDirection, int shiftLength);
  VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, int shiftX, int shiftY, VEXKyPresetState,
                    int state);
  VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const VEXMathDirection* shiftDirection,
                    int shiftLength, VEXKyPresetState, int state);
  ~VEXKy3DPixelImage() override;
  void CleanDependencies();

  // Each change releases a pressed icon. Without a readable bitmap the old picture stays where it was.
  void Modify(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType, unsigned char transparency,
              int state, int shiftX, int shiftY);
  void Modify(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType, unsigned char transparency,
              int state, const VEXMathDirection* shiftDirection, int shiftLength);
  void SetImage(const VEXString& name, VEXKyPixelImageType, unsigned char transparency);
  void SetPosition(const VEXMathPoint&);
  void SetShift(int x, int y);
  void SetShift(VEXMathDirection*, int length);
  void Reset() override;

  void SetState(int mask, int on); // mask 0 clears all; an icon without any bit cannot be picked
  void SetShowMode(VEXKyShowMode);
  void SetPickMode(VEXKyPickMode);
  void ShowArrow(unsigned char show); // from the icon back to its point
  void SetGraphicAttributeSet(const VEXGraphicAttributeSet&);
  void SetText(const VEXString& catalog, const VEXString& key, VEXKyTextPosition, int offset);
  void SetText(const VEXUnicodeString&, VEXKyTextPosition, int offset);

  // The contextual menu; items count from 0, and one is checked.
  void SetTextItems(int count, const VEXUnicodeString* items);
  void SetSelectedItem(int index) { _itemSender = index; }
  int GetItemSender() const { return _itemSender; }
  unsigned char IsShiftOn() const { return _isShiftOn; } // at the last click

  VEXNotification* GetImagePreactivateNotification() const { return _preactivated; }
  VEXNotification* GetImageEndPreactivateNotification() const { return _endPreactivated; }
  VEXNotification* GetImageActivateNotification() const { return _activated; }
  VEXNotification* GetImageEditNotification() const { return _edited; }
  VEXNotification* GetImageItemSelectedNotification() const { return _itemSelected; }
  VEXNotification* GetImageContextNotification() const { return _context; }

private:
  struct Shift {
    std::optional<VEXMathDirection> direction; // none: x and y count
    int length = 0, x = 0, y = 0;
  };
  struct Picture {
    VEXMathPoint position;
    VEXString name;
    VEXKyPixelImageType type = VEXKyNormalFolder;
    unsigned char transparency = 0;
    Shift shift;
  };
  static Shift Along(const VEXMathDirection*, int length);
  VEXKy3DPixelImage(VEXCommand* father, const Picture&, int state);
  VEXKy3DPixelImage(VEXCommand* father, const VEXMathPoint& position, const Shift&, VEXKyPresetState, int state);

  void Modify(const Picture&, int state);
  VEXString FindPath(VEXKyPathType look) const;
  void ShowLook(VEXKyPathType);
  void PutRep(const VEXPixelImage*);
  void BuildHandle();
  void ShowCaption(bool);

  void ImagePreactivated(VEXCommand*, VEXNotification*, void*);
  void ImageEndPreactivated(VEXCommand*, VEXNotification*, void*);
  void ImageActivated(VEXCommand*, VEXNotification*, void*);
  void ImageEdited(VEXCommand*, VEXNotification*, void*);
  void ImageContext(VEXCommand*, VEXNotification*, void*);
  void ActionContextualMenu(VEXCommand*, VEXNotification*, void* item);

  static int _Counter;
  Picture _picture;
  int _state = 0;
  VEXKyShowMode _showMode = Shown;
  VEXKyPickMode _pickMode = Pickable;
  VEXVar<VEXKy3DPixelImageRep> _rep; // null until a bitmap could be loaded
  VEXKyShownHandle _handle;
  std::vector<VEXUnicodeString> _items;
  int _itemSender = 0;
  VEXUnicodeString _text;
  VEXKyTextPosition _textPosition = VEXKyBelowLeft;
  int _textOffset = 0;
  bool _isReleased = true, _isShiftOn = false;
  const VEXNotification_var _preactivated = VEXNotification_var::Take(new VEXKyImagePreactivateNotif),
                            _endPreactivated = VEXNotification_var::Take(new VEXKyImageEndPreactivateNotif),
                            _activated = VEXNotification_var::Take(new VEXKyImageActivateNotif),
                            _edited = VEXNotification_var::Take(new VEXKyImageEditNotif),
                            _itemSelected = VEXNotification_var::Take(new VEXKyImageItemSelectedNotif),
                            _context = VEXNotification_var::Take(new VEXKyImageContextNotif);
};
