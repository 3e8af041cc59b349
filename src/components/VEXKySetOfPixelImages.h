/*
 * Declares a set that stands between a group of icons and one father command. The father adds
 * icons, listens to the set's six notifications instead of to each icon, and then asks the set
 * which icon and item were meant. Those answers describe the latest event and are overwritten by
 * the next, so they are best read while the notification is handled.
 */
#pragma once

#include "VEXKy3DPixelImage.h"

/// Owns icons and passes on what they tell, with the icon that did. Positions count from 1. In exclusive mode a click
/// on one releases the one clicked before.
class VEXKySetOfPixelImages : public VEXCommand {
public:
  explicit VEXKySetOfPixelImages(VEXCommand* father) : VEXCommand(father, "VEXKySetOfPixelImages") {}
  // Icons still in the set are ended with it, so a pointer got from GetPixelImage should not be
  // kept beyond the set's life.
  ~VEXKySetOfPixelImages() override { RemoveAll(); }

  // Null is ignored. The other overloads build an icon with this set as father and pass it here.
  void Add(VEXKy3DPixelImage*); // its father is this set
  // With the arguments of an icon
  void Add(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType, unsigned char transparency,
           int state, int shiftX, int shiftY);
  void Add(const VEXMathPoint& position, const VEXString& name, VEXKyPixelImageType, unsigned char transparency,
           int state, VEXMathDirection* shiftDirection, int shiftLength);
  void Add(const VEXMathPoint& position, int shiftX, int shiftY, VEXKyPresetState, int state);
  void Add(const VEXMathPoint& position, const VEXMathDirection* shiftDirection, int shiftLength, VEXKyPresetState,
           int state);
  // A position outside 1 to GetNbPixelImages() is ignored.
  void Remove(int position);
  void RemoveAll();
  // Empties the set, so the icons are gone afterwards and not merely disconnected.
  void CleanDependencies() { RemoveAll(); }
  // Takes effect at the next click; switching it on does not release icons that are already
  // pressed.
  void SetExclusiveMode(unsigned char on) { _isExclusive = on != 0; }

  int GetNbPixelImages() const { return static_cast<int>(_images.size()); }
  VEXKy3DPixelImage* GetPixelImage(int position) const; // null outside
  VEXKy3DPixelImage* GetPixelImageSender() const { return GetPixelImage(_sender); }
  int GetNumPixelImageSender() const { return _sender; }
  // The position follows every relayed event but the item changes only on an item choice. The two
  // belong together just after GetImageItemSelectedNotification has been sent.
  void GetNumItemSelected(int& position, int& item) const { position = _sender, item = _itemChosen; }
  unsigned char IsShiftOn() const;

  // Each getter returns the same object for the whole life of the set, so the father can connect
  // to it once.
  VEXNotification* GetImagePreactivateNotification() const { return _preactivated; }
  VEXNotification* GetImageEndPreactivateNotification() const { return _endPreactivated; }
  VEXNotification* GetImageActivateNotification() const { return _activated; }
  VEXNotification* GetImageEditNotification() const { return _edited; }
  VEXNotification* GetImageItemSelectedNotification() const { return _itemSelected; }
  VEXNotification* GetImageContextNotification() const { return _context; }

private:
  void ImagePreactivated(VEXCommand* image, VEXNotification*, void*);
  void ImageEndPreactivated(VEXCommand* image, VEXNotification*, void*);
  void ImageActivated(VEXCommand* image, VEXNotification*, void*);
  void ImageEdited(VEXCommand* image, VEXNotification*, void*);
  void ActionContextualMenu(VEXCommand* image, VEXNotification*, void*);
  void ActionContextMenu(VEXCommand* image, VEXNotification*, void*);
  void Relay(VEXCommand* image, VEXNotification*);
  int Locate(const VEXCommand* image) const;
  static void End(VEXKy3DPixelImage*);

  // Index 0 holds position 1.
  std::vector<VEXVar<VEXKy3DPixelImage>> _images;
  VEXVar<VEXKy3DPixelImage> _lastActivated; // null once it is removed
  // A _sender of 0 means none: the set is new or emptied, or the telling command was not found.
  int _sender = 0, _itemChosen = 0;
  // Exclusive unless SetExclusiveMode(0) is called.
  bool _isExclusive = true;
  const VEXNotification_var _preactivated = VEXNotification_var::Take(new VEXKyImagePreactivateNotif),
                            _endPreactivated = VEXNotification_var::Take(new VEXKyImageEndPreactivateNotif),
                            _activated = VEXNotification_var::Take(new VEXKyImageActivateNotif),
                            _edited = VEXNotification_var::Take(new VEXKyImageEditNotif),
                            _itemSelected = VEXNotification_var::Take(new VEXKyImageItemSelectedNotif),
                            _context = VEXNotification_var::Take(new VEXKyImageContextNotif);
};
