/*
 * Turns notifications from the views into paths that a command can use. AnalyseNotification has
 * DecodeNotification fetch the path under the mouse and DecodePath cut and filter it; a hover is
 * then only shown in the editor's PSO, while a pick goes through Process, is highlighted and ends
 * in Accept. _valuationState, which is 0, Hovered or Valued, decides what the steps may do. A
 * selection made beforehand goes from SetListOfValuesToSelect to SetValuation instead. Highlights
 * are recorded, so that undo, cancel and the agent's end can take them back.
 */
#include "VEXPathElementAgent.h"

#include <algorithm>

#include "VEXApplicationFrame.h"
#include "VEXCompanion.h"
#include "VEXFrmEditor.h"
#include "VEXMouseEvent.h"
#include "VEXScopeExit.h"
#include "VEXVueNotification.h"

namespace {

constexpr std::uint64_t OneValue = 0x20000, NotOnlyOne = 0x20000000, HighlightedByCommand = 0x40000;

} // namespace

VEXPathElementAgent::VEXPathElementAgent(const VEXString& name, const char* type, std::uint64_t behaviour)
    : VEXClass(name, behaviour), _decoded{{VEXPreactivate::ClassName(), Hovers}, {VEXActivate::ClassName(), Values}} {
  SetElementType(type);
}

void VEXPathElementAgent::SetElementType(const char* type) {
  _types.RemoveAll();
  AddOrderedElementType(type);
}

void VEXPathElementAgent::AddOrderedElementType(const char* type) {
  if (type && *type)
    _types.Append(type);
}

void VEXPathElementAgent::SetBehaviorOnNotify(const char* className, int mode) {
  if (!className)
    return;
  // One entry per class: the former one goes and the new one joins at the end, which matters
  // because GetMode takes the first match.
  std::erase_if(_decoded, [className](const Decoded& one) { return one.className == className; });
  _decoded.push_back({className, mode == Values ? Values : Hovers});
}

// A notification of a derived class matches an entry for its base class too. FollowsMoves is
// looked at after the entries, so an entry that fits a move wins over it.
VEXPathElementAgent::Mode VEXPathElementAgent::GetMode(const VEXNotification& notification) const {
  for (const Decoded& one : _decoded)
    if (notification.IsAKindOf(one.className.ConvertToChar()))
      return one.mode;
  return (GetBehavior() & FollowsMoves) && notification.IsAKindOf(VEXMove::ClassName()) ? Hovers : Unknown;
}

// The value

bool VEXPathElementAgent::TakesOne() const { return (GetBehavior() & (OneValue | NotOnlyOne)) == OneValue; }

VEXPathElement* VEXPathElementAgent::GetValue() const {
  if (TakesOne())
    return _value;
  return _values ? _values->GetElement(1) : nullptr;
}

VEXSO* VEXPathElementAgent::GetListOfValues() const { return TakesOne() ? nullptr : static_cast<VEXSO*>(_values); }

// Sets the single value and a fresh set of one together, so that GetValue works in both modes and
// a set handed out before does not change. The valuation state is left to the caller.
void VEXPathElementAgent::Keep(VEXPathElement* path) {
  _value = path;
  _values = path ? VEXSO_var::Take(new VEXSO) : VEXSO_var();
  if (path)
    _values->AddElement(path);
}

void VEXPathElementAgent::SetValue(VEXPathElement* path) {
  Keep(path);
  _valuationState = 0;
}

void VEXPathElementAgent::SetListOfValues(VEXSO* paths) {
  Keep(nullptr);
  _valuationState = 0;
  if (!paths)
    return;
  _value = paths->GetElement(1);
  _values = VEXSO_var::Take(new VEXSO); // whose set it is may go on changing it
  _values->AddSO(paths, 1);
}

int VEXPathElementAgent::SetValueToSelect(VEXPathElement* path) {
  const auto single = VEXSO_var::Take(new VEXSO);
  single->AddElement(path);
  return SetListOfValuesToSelect(single);
}

int VEXPathElementAgent::SetListOfValuesToSelect(VEXSO* paths) {
  const auto taken = VEXSO_var::Take(new VEXSO);
  // Walks a copy of the list, as the steps of DecodePath can be overridden and might change the
  // set. An agent for one value stops decoding after the first path that passes: if A is refused
  // and B taken, C is not looked at.
  if (paths)
    for (const VEXPathElement_var& path : std::vector(paths->GetElements()))
      if (!(TakesOne() && taken->GetSize()))
        taken->AddElement(VEXPathElement_var::Take(DecodePath(path)));
  SetListOfValues(taken);
  _listToSelect = taken;
  // Must follow SetListOfValues, which puts the state back to 0. Highlighting and Accept wait for
  // SetValuation.
  _valuationState = taken->GetSize() ? Valued : 0;
  return taken->GetSize();
}

void VEXPathElementAgent::SetValuation() {
  if (_valuationState == Hovered)
    return PutIntoPSO();
  _valuationState = Valued;
  Highlight();
  Accept();
}

void VEXPathElementAgent::TakeSelection(VEXSO& selected) {
  if (SetListOfValuesToSelect(&selected) > 0)
    SetValuation();
}

void VEXPathElementAgent::InitializeAcquisition() {
  VEXAcquisitionAgent::InitializeAcquisition();
  Keep(nullptr);
  _valuationState = 0;
  _listToSelect = nullptr;
  _putInHSO.RemoveAll(); // what was picked stays highlighted until the command ends
}

// From an event to a path

VEXPathElement* VEXPathElementAgent::PrecheckPath(VEXPathElement* path) { return VEXPathElement_var(path).Give(); }

VEXPathElement* VEXPathElementAgent::CheckPath(VEXPathElement* path, int) { return VEXPathElement_var(path).Give(); }

VEXPathElement* VEXPathElementAgent::ProcessPath(VEXPathElement* path, int) { return VEXPathElement_var(path).Give(); }

VEXPathElement* VEXPathElementAgent::DecodePath(VEXPathElement* picked) {
  auto path = VEXPathElement_var::Take(picked ? PrecheckPath(picked) : nullptr);
  _decodedIndex = 0;
  if (path && _types.Size()) {
    // From here path is null unless a type matches, and null means refusal. The order of the types
    // decides, not the depth: with types A, B and a path whose leaf answers B but whose top
    // answers A, the path is cut at the top and _decodedIndex is 1.
    VEXPathElement_var whole = std::exchange(path, VEXPathElement_var());
    for (int i = 1; i <= _types.Size() && !path; ++i)
      if ((path = VEXPathElement_var::Take(whole->GetSubPath(_types[i].ConvertToChar()))))
        _decodedIndex = i;
  }
  if (path)
    path = VEXPathElement_var::Take(CheckPath(path, 0));
  if (!path)
    return nullptr;
  const VEXPathElement_var formerValue = _value; // the filter reads the candidate as value
  const VEXSO_var formerValues = _values;
  // Only a trial: the former value and set come back whatever the filter says, and a caller that
  // wants the path keeps it itself.
  Keep(path);
  const bool isLetThrough = IsLetThrough();
  _value = formerValue;
  _values = formerValues;
  return isLetThrough ? path.Give() : nullptr;
}

void* VEXPathElementAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  const Mode mode = GetMode(*notification);
  if (mode == Unknown) {
    if (notification->IsAKindOf(VEXEndPreactivate::ClassName()))
      EndHover();
    return nullptr;
  }
  if (mode == Hovers && _valuationState == Valued)
    return nullptr;
  const VEXPathElement_var under = VEXGetCompanion<VEXPathElement>(sender, notification);
  const auto found = VEXPathElement_var::Take(DecodePath(under));
  if (!found) {
    EndHover();
    return nullptr;
  }
  Keep(found);
  // The pointer stays valid after found is gone, because Keep has stored a reference in _value.
  return static_cast<VEXPathElement*>(found);
}

VEXNotifPropagationMode VEXPathElementAgent::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  auto* event = dynamic_cast<VEXVueNotification*>(notification);
  const VEXFrmEditor* editor = GetEditor();
  if (!event || (event->GetAct() && editor && !editor->Shows(event->GetAct()->GetMouse()->GetWindow())))
    return VEXNotifTransmit;
  if (const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification))
    _modifier = static_cast<int>(mouse->GetModifier());
  const auto* context = dynamic_cast<VEXContext*>(event);
  _menu = context ? context->GetContextualMenu() : nullptr;
  // Whichever return is taken, the menu pointer does not outlive this call.
  const VEXScopeExit closed([this] { _menu = nullptr; });

  // Read before decoding. An overridden DecodeNotification may say yes to a hover although a value
  // was picked; such a hover is passed on and the state stays Valued.
  const bool wasValued = _valuationState == Valued;
  if (!DecodeNotification(sender, notification))
    return VEXNotifTransmit;
  if (GetMode(*notification) != Values) {
    if (wasValued)
      return VEXNotifTransmit;
    _valuationState = Hovered;
    PutIntoPSO();
    DisplayMessage(GetValue());
    return VEXNotifDontTransmit;
  }
  // When ProcessPath has refused all paths, nothing remains of the pick and the notification is
  // passed on.
  if (!Process()) {
    Keep(nullptr);
    _valuationState = 0;
    return VEXNotifTransmit;
  }
  _valuationState = Valued;
  Highlight();
  Accept(notification);
  return VEXNotifDontTransmit;
}

/// Makes values of what was picked.
bool VEXPathElementAgent::Process() {
  // AddElement ignores null, so paths that ProcessPath refuses simply drop out.
  const auto processed = VEXSO_var::Take(new VEXSO);
  if (TakesOne())
    processed->AddElement(VEXPathElement_var::Take(ProcessPath(_value, 1)));
  else if (const VEXSO_var picked = _values)
    for (const VEXPathElement_var& path : std::vector(picked->GetElements()))
      processed->AddElement(VEXPathElement_var::Take(ProcessPath(path, 1)));
  SetListOfValues(processed);
  return processed->GetSize() > 0;
}

// What is seen

void VEXPathElementAgent::PutIntoPSO() {
  const VEXPathElement_var value = GetValue();
  VEXFrmEditor* editor = GetEditor();
  if (_valuationState != Hovered || !value || !editor)
    return;
  // Emptied only when the value is not in it yet, so that moves over the same element do not clear
  // and refill it.
  if (!editor->GetPSO()->IsMember(value))
    editor->GetPSO()->Empty();
  _preselected = value;
  _preselectedList = GetListOfValues();
  if (_preselectedList)
    editor->GetPSO()->AddSO(_preselectedList, 0);
  else
    editor->GetPSO()->AddElement(value);
}

void VEXPathElementAgent::PutIntoHSO() {
  VEXFrmEditor* editor = GetEditor();
  if (_valuationState != Valued || !GetValue() || !editor || (GetBehavior() & HighlightedByCommand))
    return;
  if (VEXSO* values = GetListOfValues()) {
    editor->GetHSO()->AddSO(values, 0);
    _putInHSO.Append(VEXBaseUnknown_var(values));
  } else {
    editor->GetHSO()->AddElement(_value);
    _putInHSO.Append(VEXBaseUnknown_var(static_cast<VEXPathElement*>(_value)));
  }
}

void VEXPathElementAgent::RemoveFromHSO() {
  VEXFrmEditor* editor = GetEditor();
  if (!_putInHSO.Size() || !editor)
    return;
  // _putInHSO serves as a stack counted from 1: each call takes back the latest PutIntoHSO, be it
  // a set or one path.
  const VEXBaseUnknown_var last = _putInHSO[_putInHSO.Size()];
  _putInHSO.RemovePosition(_putInHSO.Size());
  if (const auto* values = dynamic_cast<VEXSO*>(static_cast<VEXBaseUnknown*>(last)))
    for (const VEXPathElement_var& path : values->GetElements())
      editor->GetHSO()->RemoveElement(path);
  else
    editor->GetHSO()->RemoveElement(dynamic_cast<VEXPathElement*>(static_cast<VEXBaseUnknown*>(last)));
}

/// Whatever derived agents add belongs to the pick.
void VEXPathElementAgent::Highlight() {
  const VEXFrmEditor* editor = GetEditor();
  const VEXHSO_var shown = editor ? editor->GetHSO() : nullptr;
  // New paths join at the end, so whatever lies behind the old size was added by PutIntoHSO. With
  // 3 paths before and 2 added, the loop records numbers 4 and 5 and stops when 6 gives null.
  // Paths shown before are not recorded, so EndHighlights leaves them.
  int i = shown ? shown->GetSize() : 0;
  PutIntoHSO();
  while (VEXPathElement* added = shown ? shown->GetElement(++i) : nullptr)
    _highlighted.push_back({added, shown, editor->GetCSO()});
}

// Has its own copy of the records, so undo and redo still work after EndHighlights has emptied the
// agent's list.
class VEXPathElementAgent::Highlights : public VEXUndoItem {
public:
  explicit Highlights(std::vector<Lit> own) : _own(std::move(own)) {}
  void Undo() override {
    for (const Lit& one : _own)
      one.shown->RemoveElement(one.path);
  }
  void Redo() override {
    for (const Lit& one : _own)
      one.shown->AddElement(one.path);
  }

private:
  std::vector<Lit> _own;
};

std::unique_ptr<VEXUndoItem> VEXPathElementAgent::GiveTrace() {
  // Each call hands out just the highlights since the last one: with _traced 2 and 5 records it
  // gives the last three and sets _traced to 5; calling again at once gives null.
  const std::size_t first = std::exchange(_traced, _highlighted.size());
  if (first == _traced)
    return nullptr;
  return std::make_unique<Highlights>(
      std::vector(_highlighted.begin() + static_cast<std::ptrdiff_t>(first), _highlighted.end()));
}

/// What is selected goes on to look so.
void VEXPathElementAgent::EndHighlights() {
  _traced = 0;
  for (const auto& [path, shown, selected] : std::exchange(_highlighted, {}))
    if (!selected->IsMember(path))
      shown->RemoveElement(path);
}

/// With Shift the element that the mouse has left stays the one to work on.
void VEXPathElementAgent::EndHover() {
  if (_modifier & VEXShift)
    return;
  if (_valuationState == Hovered)
    SetValue(nullptr);
  // Without a preselection of its own the agent leaves the PSO and the prompt alone.
  if (!std::exchange(_preselected, VEXPathElement_var()))
    return;
  _preselectedList = nullptr;
  if (VEXFrmEditor* editor = GetEditor())
    editor->GetPSO()->Empty();
  DisplayMessage();
}

void VEXPathElementAgent::DropUntaken() {
  if (!IsUntaken())
    return;
  // Has to come before InitializeAcquisition, which empties _putInHSO.
  RemoveFromHSO();
  // Counts the dropped highlights as handed out, or the next GiveTrace would include them and a
  // redo would show them again.
  _traced = _highlighted.size();
  InitializeAcquisition();
}

VEXStatusChangeRC VEXPathElementAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  // EndHover returns at once while Shift is set, so the modifier goes first.
  _modifier = 0;
  EndHover();
  return VEXAcquisitionAgent::Desactivate(by, notification);
}

VEXStatusChangeRC VEXPathElementAgent::Cancel(VEXCommand* by, VEXNotification* notification) {
  DropUntaken();
  EndHighlights();
  return VEXAcquisitionAgent::Cancel(by, notification);
}

void VEXPathElementAgent::RequestDelayedDestruction() {
  EndHighlights();
  VEXAcquisitionAgent::RequestDelayedDestruction();
}

void VEXPathElementAgent::SetMessage(const VEXUnicodeString& text, VEXPathElement* path) {
  _message = text;
  _messagePath = path;
}

void VEXPathElementAgent::DisplayMessage(VEXPathElement* path) {
  VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  if (!frame)
    return;
  const bool shows = path && _messagePath && *path == *_messagePath;
  // Saved only when the message first appears; on the next move the prompt would be the message
  // itself.
  if (shows && !_isMessageShown)
    _prompt = frame->GetPrompt();
  if (shows)
    frame->SetPrompt(_message);
  else if (_isMessageShown && frame->GetPrompt() == _message) // else the command has asked for something new
    frame->SetPrompt(_prompt);
  _isMessageShown = shows;
}
