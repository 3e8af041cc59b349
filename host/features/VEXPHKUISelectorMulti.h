#pragma once

#include "VEXPHKUISelector.h"
#include "VEXPHKUISelectorList.h"

/// A field for several features. It shows how many there are, and its button opens and closes the panel that lists
/// them.
class VEXPHKUISelectorMulti : public VEXClass<VEXPHKUISelectorMulti, VEXPHKUISelector> {
public:
  VEXPHKUISelectorMulti(VEXDialog* parent, const VEXString& name, std::uint64_t style1, std::uint64_t style2,
                        VEXPHKUISelectorStyle, const VEXGuiContextualMenuData&, VEXPHKUISelectionViewStyle,
                        unsigned char, int listType, unsigned char, unsigned char);

  /// The one selected in the list, or the only one; else null.
  VEXISpecObject_var GetFeature() const;
  void SetFeature(const VEXISpecObject_var&, unsigned char, const VEXUnicodeString& text); // adds it; null empties
  void RemoveFeature(const VEXISpecObject_var&);
  void RemoveAllFeatures() { Hold({}); }
  void SetFeatures(const VEXListValVEXISpecObject_var& features) { Hold(features); } // these, in place of all

  VEXPHKUISelectorList* GetPHKSelectorList() const { return _list->IsEnding() ? nullptr : _list; }
  void SetListSelectorTitle(const VEXUnicodeString& title) { _list->SetTitle(title); }
  VEXDlgFrame* GetFrame() { return this; } // in which the button stands
  VEXDlgPushButton* GetPushButton() const { return _button; }
  HRESULT SetBagButtonSensitivity(unsigned long state);

  // What happens in the panel; called with nulls, too.
  virtual void OpenPanelFeatureList(VEXCommand*, VEXNotification*, void*);
  virtual void ClosePanelFeatureList(VEXCommand*, VEXNotification*, void*);
  virtual void RemoveElementFromList(VEXCommand*, VEXNotification*, void*);    // those selected
  virtual void ReplaceElementFromList(VEXCommand*, VEXNotification*, void*) {} // the owner waits for another one
  /// With data 2 the menu of the list's control is filled, to be opened later.
  void ContextualMenuActivation(VEXCommand*, VEXNotification*, void*) override;

  // For the panel.
  using Reaction = void (VEXPHKUISelectorMulti::*)(VEXCommand*, VEXNotification*, void*);
  void Listen(VEXCommand* to, VEXNotification* event, Reaction reaction) {
    AddAnalyseNotificationCB(to, event, reaction);
  }

protected:
  void RemoveSelection() override { RemoveAllFeatures(); }
  void TakeFeature(const VEXISpecObject_var& feature, const VEXUnicodeString& text) override {
    SetFeature(feature, 1, text);
  }

private:
  void Hold(const VEXListValVEXISpecObject_var&);
  void ShowHeld();
  VEXListValVEXISpecObject_var GetFeatures() const;
  void ButtonPushed(VEXCommand*, VEXNotification*, void*);

  VEXDlgPushButton* _button;
  VEXVar<VEXPHKUISelectorList> _list;
};
