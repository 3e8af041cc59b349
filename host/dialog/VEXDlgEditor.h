#pragma once

#include "VEXDlgControl.h"

/// A field for a text or a number.
class VEXDlgEditor : public VEXClass<VEXDlgEditor, VEXDlgControl> {
public:
  using VEXClass::VEXClass;

  const VEXUnicodeString& GetText() const { return _text; }
  void SetText(const VEXUnicodeString&, int notify);
  void ClearLine() { _text = ""; }
  double GetValue() const; // the number that the text starts with, else 0
  void SetValue(double, int notify);

  // Limits of what is typed; with redisplay 1 they hold for what is shown, too.
  void SetPrecision(int decimals, int redisplay);
  void SetMaxTextLength(int characters) { _maxLength = characters; }

  VEXNotification* GetEditorModifyNotification() { return Event<VEXDlgEditorModifyNotification>(); }
  VEXNotification* GetEditorFocusInNotification() { return Event<VEXDlgEditorFocusInNotification>(); }

  bool UserType(const VEXUnicodeString&); // replaces the text and presses Enter

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  void FocusComes() override;

private:
  VEXUnicodeString Limit(const VEXUnicodeString& typed) const;

  VEXUnicodeString _text;
  int _decimals = -1, _maxLength = 0; // no limits
};
