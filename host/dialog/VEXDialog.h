#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iosfwd>
#include <map>
#include <set>
#include <typeindex>
#include <vector>

#include "VEXCommand.h"
#include "VEXDlgNotifications.h"
#include "VEXDlgPlacement.h"
#include "VEXDlgStates.h"

class VEXDlgContextualMenu;

/// A widget. The parent holds it: place, text keys, life. The father, any command, hears it; it is the parent until
/// told otherwise. A widget ends with its parent or its father, whichever goes first.
///
/// What a hand does is in functions named User…; they answer false, doing nothing, when the widget can't be reached.
class VEXDialog : public VEXClass<VEXDialog, VEXCommand> {
public:
  enum Orientation { Vertical = 0, Horizontal = 1 };

  VEXDialog(VEXDialog* parent, const VEXString& name, std::uint64_t style = 0); // no parent: a free window
  VEXDialog(const VEXDialog&); // a loose value: name, style, texts, states
  ~VEXDialog() override;

  VEXDialog* GetParent() const { return _parent; }
  void SetParent(VEXDialog*);                 // the father follows only if it was the old parent
  int GetChildNumber(const VEXDialog*) const; // from 1, never given again; 0 for a stranger
  VEXDialog* GetChild(int number) const;
  std::vector<VEXDialog*> GetChildren() const; // in order of creation
  std::uint64_t GetStyle() const { return _style; }

  // The widget's own states, whatever its ancestors say; codes in VEXDlgStates.h, others change nothing.
  virtual void SetVisibility(unsigned long state);
  unsigned long GetVisibility() const { return _shown ? VEXDlgShow : VEXDlgHide; }
  void SetSensitivity(unsigned long state);
  unsigned long GetSensitivity() const { return _sensitive ? VEXDlgEnable : VEXDlgDisable; }
  bool IsOnScreen() const;  // neither it nor an ancestor is hidden, taken out or on a page behind
  bool IsReachable() const; // and neither is insensitive or ending

  // Texts set by program go first; the others are looked up in the catalogues when they are read.
  void SetTitle(const VEXUnicodeString& text) { _texts["Title"] = text; }
  void SetShortHelp(const VEXUnicodeString& text) { _texts["ShortHelp"] = text; }
  void SetLongHelp(const VEXUnicodeString&) {}
  VEXUnicodeString GetTitle() const { return FindText("Title"); }
  VEXUnicodeString GetShortHelp() const { return FindText("ShortHelp"); }
  /// The icon of a label, button or item, and those of its other states, which nobody sees here.
  void SetIconName(const VEXString& name, const VEXString& = "", const VEXString& = "", const VEXString& = "",
                   int = 0) {
    _texts["Icon"] = name;
  }
  VEXString GetIconName() const { return FindText("Icon").ConvertToChar(); }
  /// The catalogues of a widget: a subclass answers its own name at level 0 and its base at level - 1.
  virtual const char* GetResourceFilename(int level) const { return nullptr; }

  // The hand. There is one focus; a widget hears when it really comes.
  static void SetFocusOn(VEXDialog*);
  virtual VEXDlgContextualMenu* UserContext();     // opens the nearest contextual menu; null without one
  void SetCursor(int cursor) { _cursor = cursor; } // 0: the usual one
  void ResetCursor() { _cursor = 0; }
  void DefineCursor(int width, int height, int x, int y, const char* pixels) { _cursor = -1; }
  int GetCursor() const { return _cursor; }

  // Layout of the children. It serves the picture and the size of viewers.
  void SetDefaultOrientation(int orientation) { _orientation = orientation; } // of children not placed otherwise
  /// Places this widget in the grid of its parent. Justification: see VEXDlgPlacement.
  void SetGridConstraints(int row, int column, int columnSpan, int rowSpan, int justification);
  void SetGridRowResizable(int row) { _resizableRows.insert(row); } // these share spare room
  void SetGridColumnResizable(int column) { _resizableColumns.insert(column); }
  /// Vertical tabs are lines from left to right, horizontal ones from top to bottom. Kind 1 puts the left or top side
  /// of the children on the line, 3 and 4 the right or bottom one.
  void SetVerticalAttachment(int tab, int kind, std::initializer_list<VEXDialog*>);
  void SetHorizontalAttachment(int tab, int kind, std::initializer_list<VEXDialog*>);
  void InsertVerticalAttachment(int tab, VEXDialog* after, VEXDialog* child); // next along the tab
  void Attach4Sides(VEXDialog*);                                              // it fills this widget
  void ResetAttachment(VEXDialog*);                                           // out of sight until it is placed again
  void ReplaceKeepAttachments(VEXDialog* old, VEXDialog* now);

  /// Draws the widget at the origin of a picture.
  virtual void WriteSvg(std::ostream&) const;
  virtual void GetSize(int& width, int& height) const; // in pixels
  VEXUnicodeString GetCaption() const;                 // what is seen of it: title, else icon, else name

  void RequestDelayedDestruction() override; // it vanishes from its parent at once

protected:
  /// The widget's one object for an event, made when first asked for.
  template <class N> N* Event() {
    VEXNotification*& event = _events[typeid(N)];
    if (!event)
      event = new N;
    return static_cast<N*>(event);
  }
  /// One act of a hand, in an event of its own and with the focus first. False when the widget can't be reached.
  bool UserAct(const std::function<void()>& act);
  virtual bool IsOpen() const { return _shown && !_placement.isOut; } // seen whenever its parent is
  virtual bool IsFloating() const { return false; }                   // stands on the screen by itself
  virtual void FocusComes() {}
  virtual void ForgetChild(VEXDialog*);
  virtual void Resize(int width, int height); // a hand has resized the window; viewers follow
  virtual bool FillsHeight() const { return true; }
  void GetArea(int& width, int& height) const; // what the parent gives while it draws, else the natural size

private:
  friend class VEXDlgLayout;
  VEXUnicodeString FindText(const char* kind) const;
  void LeaveParent();
  void Attach(VEXDlgPlacement::Sides VEXDlgPlacement::*sides, int tab, int kind, std::initializer_list<VEXDialog*>);

  struct Child {
    int number;
    VEXDialog* widget;
  };
  VEXDialog* _parent = nullptr;
  std::vector<Child> _widgets;
  int _lastNumber = 0;
  std::uint64_t _style;
  bool _shown = true, _sensitive = true;
  std::map<std::string, VEXUnicodeString, std::less<>> _texts;
  std::map<std::type_index, VEXNotification*> _events;
  int _cursor = 0;
  int _orientation = Vertical;
  std::set<int> _resizableRows, _resizableColumns;
  VEXDlgPlacement _placement;
  struct Given {
    int width = 0, height = 0;
  };
  mutable Given _given;
};
