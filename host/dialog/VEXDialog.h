#pragma once

#include <cstdint>
#include <iosfwd>
#include <map>
#include <typeindex>
#include <vector>

#include "VEXCommand.h"
#include "VEXDlgNotifications.h"
#include "VEXDlgStates.h"

/// A widget. The parent holds it: place, text keys, life. The father, any command, hears it; it is the parent until told
/// otherwise. A widget ends with its parent or its father, whichever goes first.
class VEXDialog : public VEXClass<VEXDialog, VEXCommand> {
public:
  VEXDialog(VEXDialog* parent, const VEXString& name, std::uint64_t style = 0); // no parent: a free window
  VEXDialog(const VEXDialog&); // a loose value: name, style, texts, states
  ~VEXDialog() override;

  VEXDialog* GetParent() const { return _parent; }
  void SetParent(VEXDialog*); // the father follows only if it was the old parent
  int GetChildNumber(const VEXDialog*) const; // from 1, never given again; 0 for a stranger
  VEXDialog* GetChild(int number) const;
  std::vector<VEXDialog*> GetChildren() const; // in order of creation
  std::uint64_t GetStyle() const { return _style; }

  // The widget's own states, whatever its ancestors say; codes in VEXDlgStates.h, others change nothing.
  virtual void SetVisibility(unsigned long state);
  unsigned long GetVisibility() const { return _shown ? VEXDlgShow : VEXDlgHide; }
  void SetSensitivity(unsigned long state);
  unsigned long GetSensitivity() const { return _sensitive ? VEXDlgEnable : VEXDlgDisable; }
  bool IsReachable() const; // neither it nor an ancestor is hidden or insensitive

  // Texts set by program go first; the others are looked up in the catalogues when they are read.
  void SetTitle(const VEXUnicodeString& text) { _texts["Title"] = text; }
  void SetShortHelp(const VEXUnicodeString& text) { _texts["ShortHelp"] = text; }
  void SetLongHelp(const VEXUnicodeString& text) { _texts["LongHelp"] = text; }
  VEXUnicodeString GetTitle() const { return FindText("Title"); }
  VEXUnicodeString GetShortHelp() const { return FindText("ShortHelp"); }
  VEXUnicodeString GetLongHelp() const { return FindText("LongHelp"); }
  /// The catalogues of a widget: a subclass answers its own name at level 0 and its base at level - 1.
  virtual const char* GetResourceFilename(int level) const { return nullptr; }

  /// Draws the widget at the origin of a picture.
  virtual void WriteSvg(std::ostream&) const;
  virtual void GetSize(int& width, int& height) const; // in pixels

  void RequestDelayedDestruction() override; // it vanishes from its parent at once

protected:
  /// The widget's one object for an event, made when first asked for.
  template <class N> N* Event() {
    VEXNotification*& event = _events[typeid(N)];
    if (!event)
      event = new N;
    return static_cast<N*>(event);
  }

private:
  VEXUnicodeString FindText(const char* kind) const;
  void LeaveParent();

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
};
