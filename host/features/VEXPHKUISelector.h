#pragma once

#include "VEXDlgSelectorList.h"
#include "VEXGuiCommandStackFrame.h"
#include "VEXISpecObject.h"

/// A field that shows the feature with which a command works. What it shows is set by program; a hand clicks into it to
/// say that the next pick is for this field, or empties it from the menu.
class VEXPHKUISelector : public VEXClass<VEXPHKUISelector, VEXGuiCommandStackFrame> {
public:
  // Kept by nobody: there is one look.
  enum VEXPHKUISelectorStyle { VEXPHKUISelectorUsual = 0 };
  enum VEXPHKUISelectionViewStyle { VEXPHKUISelectionViewUsual = 0 };

  VEXPHKUISelector(VEXDialog* parent, const VEXString& name, std::uint64_t style1, std::uint64_t style2,
                   VEXPHKUISelectorStyle, const VEXGuiContextualMenuData&, VEXPHKUISelectionViewStyle, unsigned char,
                   int);
  VEXPHKUISelector(VEXDialog* parent, const VEXString& name, std::uint64_t style1, const VEXGuiContextualMenuData& menu)
      : VEXPHKUISelector(parent, name, style1, 0, VEXPHKUISelectorUsual, menu, VEXPHKUISelectionViewUsual, 0, 0) {}

  VEXDlgSelectorList* GetEditor() const { return _editor->IsEnding() ? nullptr : _editor; }
  VEXNotification* GetSelectNotification() { return _editor->GetListSelectNotification(); } // of the editor
  VEXISpecObject_var GetFeature() const { return _feature; }
  /// Null empties the field. Nobody is told. Without a text the feature's name is shown.
  void SetFeature(const VEXISpecObject_var&, unsigned char, const VEXUnicodeString& text);

  static VEXUnicodeString NameOf(const VEXISpecObject_var&); // as people see it

  /// A plane of the part that is chosen comes into the field before anybody hears of it.
  void ContextualMenuSelection(VEXCommand*, VEXNotification*, void*) override;

protected:
  virtual void TakeFeature(const VEXISpecObject_var& feature, const VEXUnicodeString& text) {
    SetFeature(feature, 1, text);
  }
  void RemoveSelection() override { SetFeature(nullptr, 1, ""); }
  void Show(const VEXUnicodeString& text); // empty: nothing is selected

private:
  VEXISpecObject_var _feature;
  VEXVar<VEXDlgSelectorList> _editor;
};
