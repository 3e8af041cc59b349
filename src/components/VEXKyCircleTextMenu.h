#pragma once

#include <memory>

#include "VEXDialogAgent.h"
#include "VEXKyCircleText.h"

/// Asks which of several candidates was meant: a text for each, on a circle round a point, and a button for something
/// else. The one under the mouse is shown alone; a click chooses it and ends the acquisition.
class VEXKyCircleTextMenu : public VEXClass<VEXKyCircleTextMenu, VEXDialogAgent> {
public:
  explicit VEXKyCircleTextMenu(const VEXString& name);
  ~VEXKyCircleTextMenu() override;

  void SetPositionAndSupports(const VEXMathPoint&, VEXSO* candidates); // in place of all that was offered
  void AddExplicitButton(const VEXUnicodeString&);
  void ShowMenu();
  void HideMenu();
  void CleanUpDependencies();       // the value stays
  VEXPathElement* GetValue() const; // chosen or hovered; null after the button, or once it is removed

private:
  void AddTextItem(const VEXUnicodeString&, int position, int count);
  static VEXUnicodeString DisplayPath(VEXPathElement*);
  std::unique_ptr<VEXKyCircleText> MakeEntry(const VEXString& name, const VEXUnicodeString& text,
                                             const VEXKyCirclePlace&, int shift, unsigned color, int number);
  template <class Act> void ForEach(const Act&) const;
  void SetHidden(bool);
  void BringIntoView();
  VEXKyCircleText* Find(void* number) const;
  VEXPathElement* FindSupport(void* number) const; // null for the button
  void EndHover();

  void PreactivateCB(VEXCommand*, VEXNotification*, void* number);
  void EndPreactivateCB(VEXCommand*, VEXNotification*, void* number);
  void ActivateCB(VEXCommand*, VEXNotification*, void* number);

  VEXMathPoint _position;
  std::vector<VEXPathElement_var> _supports;
  std::vector<std::unique_ptr<VEXKyCircleText>> _items;
  std::unique_ptr<VEXKyCircleText> _button;
  VEXKyCircleText* _hovered = nullptr;
  VEXKyLoneCandidate _alone;
  VEXHSO_var _highlightSet;
  VEXISO_var _interactiveSet;
  VEXPathElement_var _value;
};
