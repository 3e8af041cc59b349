#pragma once

#include "VEXAcquisitionAgent.h"
#include "VEXRawColl.h"
#include "VEXXSO.h"

class VEXDlgContextualMenu;
class VEXVueNotification;

/// Waits for something of the document to be picked. What lies under the mouse is its value already while people point
/// at it; the valuation state tells hover and pick apart.
///
/// One value: with behaviour 0x20000 and without 0x20000000; else a set of them. 0x40000: several at a time, which the
/// command highlights itself.
class VEXPathElementAgent : public VEXClass<VEXPathElementAgent, VEXAcquisitionAgent> {
public:
  static constexpr std::uint64_t FollowsMoves = 0x2000000000000; // a behaviour: each move of the mouse
  explicit VEXPathElementAgent(const VEXString& name, const char* type = nullptr, std::uint64_t behaviour = 0);

  // What it takes: the first of these types that an element answers cuts the path there. None: anything.
  void SetElementType(const char* type);
  void SetOrderedElementType(const char* type) { SetElementType(type); }
  void AddOrderedElementType(const char* type);
  void SetOrderedTypeList(const VEXListValVEXString& types) { _types = types; }
  enum Mode { Unknown = -1, Hovers = 0, Values = 1 };
  /// What that kind of notification does: it hovers, or it values.
  void SetBehaviorOnNotify(const char* className, int mode);

  VEXPathElement* GetValue() const; // the first of several; null possible
  VEXSO* GetListOfValues() const;   // null when it takes one value
  void SetValue(VEXPathElement*);   // not looked at, nor told to anybody
  void SetListOfValues(VEXSO*);
  // As if picked, up to the valuation; how many were taken.
  int SetValueToSelect(VEXPathElement*);
  int SetListOfValuesToSelect(VEXSO*);
  void SetValuation() override; // of a hovered value: it is only shown

  int GetModifier() const { return _modifier; }                        // of the last event: 1 Shift, 4 Control
  VEXDlgContextualMenu* GetContextualMenu() const { return _menu; }    // while one opens; null otherwise
  void SetMessage(const VEXUnicodeString& text, VEXPathElement* path); // while that is pointed at
  void DisplayMessage(VEXPathElement* path = nullptr);                 // in place of the prompt; none: the prompt

  /// Whether it takes a notification: any value but null means yes. What was found is in GetValue.
  virtual void* DecodeNotification(VEXCommand* sender, VEXNotification*);
  virtual void PutIntoPSO();
  virtual void PutIntoHSO();
  virtual void RemoveFromHSO();
  // Each step gives a path with a reference, or null to refuse.
  virtual VEXPathElement* PrecheckPath(VEXPathElement*);
  virtual VEXPathElement* CheckPath(VEXPathElement*, int mode);
  virtual VEXPathElement* DecodePath(VEXPathElement*);
  virtual VEXPathElement* ProcessPath(VEXPathElement*, int mode); // makes a value of it

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;
  void AfterUndo() override { DropUntaken(); }
  void TakeSelection(VEXSO&) override;
  std::unique_ptr<VEXUndoItem> GiveTrace() override; // its highlights
  void RequestDelayedDestruction() override;

protected:
  static constexpr int Hovered = 2, Valued = 3;
  int _valuationState = 0;
  VEXPathElement_var _preselected;           // what PutIntoPSO has shown
  VEXSO_var _preselectedList, _listToSelect; // the same; what SetListOfValuesToSelect was given and took
  VEXListValVEXBaseUnknown_var _putInHSO;    // by PutIntoHSO: the value, or the set of values
  int _decodedIndex = 0;                     // which of its types DecodePath found last, from 1; 0: none

private:
  struct Decoded {
    VEXString className;
    Mode mode;
  };

  struct Lit { // another document may be in front when it ends
    VEXPathElement_var path;
    VEXHSO_var shown;
    VEXCSO_var selected;
  };

  class Highlights;

  bool TakesOne() const;
  Mode GetMode(const VEXNotification&) const;
  void Keep(VEXPathElement*);
  bool Process();
  void EndHover();
  void DropUntaken();
  void Highlight();
  void EndHighlights();

  VEXListValVEXString _types;
  std::vector<Decoded> _decoded;
  VEXPathElement_var _value; // one of these two
  VEXSO_var _values;
  std::vector<Lit> _highlighted; // by this agent, while its command runs
  std::size_t _traced = 0;       // so many of these belong to former steps
  int _modifier = 0;
  VEXDlgContextualMenu* _menu = nullptr;
  VEXUnicodeString _message;
  VEXPathElement_var _messagePath;
  VEXUnicodeString _prompt; // that the message stands for
  bool _isMessageShown = false;
};
using VEXPathElementAgent_var = VEXVar<VEXPathElementAgent>;
