#pragma once

#include <functional>

#include "VEXCommandLink.h"
#include "VEXDialogAgent.h"
#include "VEXKySetOfPixelImages.h"

/// A choice among options, each an icon at the same point, of which that of the current one is shown. A click shows the
/// next, with Shift the one before; the contextual menu offers them by name, and further items after them. Options and
/// items count from 1.
class VEXKy3DImageOption : public VEXDialogAgent {
public:
  enum VEXKyFreezeMode : int { Frozen, Free }; // frozen: people cannot change it
  enum VEXKyShowMode : int { Shown, Hidden };

  VEXKy3DImageOption(VEXCommand* father, const VEXMathPoint& position, const VEXString* imageNames, int count);
  ~VEXKy3DImageOption() override;
  void CleanDependencies();

  // One entry for each option
  void SetImageNames(const VEXString* names);
  void SetShortHelp(const VEXString& catalog, const VEXString* keys);
  void SetShortHelp(const VEXUnicodeString* texts);
  void SetTextItems(const VEXUnicodeString* names);
  void SetAdditionnalTextItems(const VEXUnicodeString* items, int count);

  void SetPosition(const VEXMathPoint&);
  void SetShift(int x, int y);
  void SetShift(VEXMathDirection*, int length);
  void ShowArrow(unsigned char show);
  void SetShowMode(VEXKyShowMode);
  void SetFreezeMode(VEXKyFreezeMode);

  void SetSelectedItem(int item, int notify);
  int GetSelectedItem() const { return _images ? _selected : 0; } // beyond the options: a further item

  VEXNotification* GetItemModifiedNotification() const { return _modified; }
  VEXNotification* GetPreactivateNotification() const { return _preactivated; }
  VEXNotification* GetEndPreactivateNotification() const { return _endPreactivated; }
  VEXNotification* GetContextNotification() const { return _context; }

  VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;

private:
  template <class Act> void ForEach(const Act&) const; // icon, and its index from 0
  void CreateImages(const VEXMathPoint&, const VEXString* names, int count);
  void GiveMenu(bool withFurtherItems);
  void SetHelp(const std::function<VEXUnicodeString(int)>& text);
  void ShowSelected();
  void Tell(VEXNotification*);

  void Active(VEXCommand*, VEXNotification*, void*);
  void ItemSelected(VEXCommand*, VEXNotification*, void*);
  void ReturnNotification(VEXCommand*, VEXNotification*, void* which);
  void Edited(VEXCommand*, VEXNotification*, void*) {} // nobody is told

  static int _counter;
  const VEXCommandLink<> _listener; // is told; the father is the command that uses it
  VEXVar<VEXKySetOfPixelImages> _images;
  std::vector<VEXUnicodeString> _names, _furtherItems;
  int _selected = 0;
  VEXKyFreezeMode _freezeMode = Free;
  bool _isAccepted = false;
  const VEXNotification_var _modified = VEXNotification_var::Take(new VEXKyImageItemSelectedNotif),
                            _preactivated = VEXNotification_var::Take(new VEXKyImagePreactivateNotif),
                            _endPreactivated = VEXNotification_var::Take(new VEXKyImageEndPreactivateNotif),
                            _context = VEXNotification_var::Take(new VEXKyImageContextNotif);
};
