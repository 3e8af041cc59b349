/*
 * Builds a tree of widgets beside the command tree and answers what the user can see, reach and
 * read in it. The parent counts for states, texts and layout, the father for events; SetParent
 * moves both while they are the same. Placements are grid cells, from which VEXDlgLayout works out
 * sizes and pictures. What the user does goes through UserAct, which tests reachability and moves
 * the one shared focus before it acts.
 */
#include "VEXDialog.h"

#include <algorithm>

#include "VEXCleaner.h"
#include "VEXDlgLayout.h"
#include "VEXEventScope.h"
#include "VEXMsgCatalog.h"

namespace {
VEXDialog* theFocus = nullptr;
} // namespace

VEXDialog::VEXDialog(VEXDialog* parent, const VEXString& name, std::uint64_t style)
    : VEXClass(parent, name), _style(style) {
  // The base constructor has set the father already; this enters the widget in the parent's
  // numbered list.
  SetParent(parent);
}

VEXDialog::VEXDialog(const VEXDialog& other)
    : VEXClass(other), _style(other._style), _shown(other._shown), _sensitive(other._sensitive), _texts(other._texts) {}

VEXDialog::~VEXDialog() {
  LeaveParent();
  for (const Child& child : std::vector(_widgets)) {
    // Cleared first, so that the child's LeaveParent does not reach back into this widget while it
    // is being destroyed.
    child.widget->_parent = nullptr;
    child.widget->RequestDelayedDestruction();
  }
  for (const auto& [type, event] : _events)
    VEXCleaner::DeleteOnTransactionEnd(event);
}

// The tree

void VEXDialog::LeaveParent() {
  // The destructor comes through here too, so the focus does not stay on a destroyed widget.
  if (theFocus == this)
    theFocus = nullptr;
  if (_parent)
    _parent->ForgetChild(this);
  _parent = nullptr;
}

void VEXDialog::ForgetChild(VEXDialog* widget) {
  std::erase_if(_widgets, [widget](const Child& child) { return child.widget == widget; });
}

void VEXDialog::SetParent(VEXDialog* parent) {
  VEXDialog* old = _parent;
  LeaveParent();
  // A widget that was given another father for its events keeps it when the parent changes.
  if (GetFather() == old)
    SetFather(parent);
  _parent = parent;
  // Numbers are not given twice: after 1, 2 and 3, with 2 removed, the next child gets 4. Setting
  // the same parent again also gives a new number.
  if (parent)
    parent->_widgets.push_back({++parent->_lastNumber, this});
}

int VEXDialog::GetChildNumber(const VEXDialog* widget) const {
  for (const Child& child : _widgets)
    if (child.widget == widget)
      return child.number;
  return 0;
}

VEXDialog* VEXDialog::GetChild(int number) const {
  for (const Child& child : _widgets)
    if (child.number == number)
      return child.widget;
  return nullptr;
}

std::vector<VEXDialog*> VEXDialog::GetChildren() const {
  std::vector<VEXDialog*> children;
  for (const Child& child : _widgets)
    children.push_back(child.widget);
  return children;
}

void VEXDialog::RequestDelayedDestruction() {
  // Leaves the parent's list at once, although the object lives on until its turn to end; the
  // father stays.
  LeaveParent();
  VEXCommand::RequestDelayedDestruction();
}

// States and texts

void VEXDialog::SetVisibility(unsigned long state) {
  if (state == VEXDlgShow || state == VEXDlgHide)
    _shown = state == VEXDlgShow;
}

void VEXDialog::SetSensitivity(unsigned long state) {
  if (state == VEXDlgEnable || state == VEXDlgDisable)
    _sensitive = state == VEXDlgEnable;
}

bool VEXDialog::IsOnScreen() const {
  for (const VEXDialog* widget = this; widget; widget = widget->_parent)
    if (!widget->IsOpen())
      return false;
  return true;
}

// One insensitive, ending or closed ancestor is enough to put the widget out of reach.
bool VEXDialog::IsReachable() const {
  for (const VEXDialog* widget = this; widget; widget = widget->_parent)
    if (!widget->_sensitive || widget->IsEnding())
      return false;
  return IsOnScreen();
}

VEXUnicodeString VEXDialog::FindText(const char* kind) const {
  // A text that was given wins even when it is empty.
  if (const auto given = _texts.find(kind); given != _texts.end())
    return given->second;
  std::string key = kind;
  // The key grows by a name at each step up. For the kind Title of a widget ok in a dialog Print,
  // the files of ok are searched for Title, those of Print for ok.Title, and those of its parent
  // for Print.ok.Title.
  for (const VEXDialog* ancestor = this; ancestor; ancestor = ancestor->_parent) {
    for (int level = 0; const char* file = ancestor->GetResourceFilename(level); ++level) {
      VEXMsgCatalog catalogue;
      VEXUnicodeString text;
      if (catalogue.LoadMsgCatalog(file) && catalogue.GetMsg(key.c_str(), text))
        return text;
    }
    key = std::string(ancestor->GetName().ConvertToChar()) + "." + key;
  }
  return {};
}

// The hand

void VEXDialog::SetFocusOn(VEXDialog* widget) {
  // The focus changes before FocusComes is called, so a handler that moves it again starts from
  // the new state. Setting the same widget twice tells nobody.
  if (std::exchange(theFocus, widget) != widget && widget)
    widget->FocusComes();
}

bool VEXDialog::UserAct(const std::function<void()>& act) {
  if (!IsReachable())
    return false;
  // Puts off requested destructions, so the widget still exists for the second test and for the
  // act.
  const VEXEventScope event;
  SetFocusOn(this);
  if (!IsReachable()) // whoever heard of the focus took it away
    return false;
  act();
  return true;
}

VEXDlgContextualMenu* VEXDialog::UserContext() { return _parent ? _parent->UserContext() : nullptr; }

// Layout and picture

void VEXDialog::SetGridConstraints(int row, int column, int columnSpan, int rowSpan, int justification) {
  // The end of each range is exclusive and a span counts as at least 1: column 2 with span 3 runs
  // from 2 to 5.
  _placement = {.across = {column, column + std::max(columnSpan, 1)},
                .down = {row, row + std::max(rowSpan, 1)},
                .justification = justification};
}

void VEXDialog::Attach(VEXDlgPlacement::Sides VEXDlgPlacement::*sides, int tab, int kind,
                       std::initializer_list<VEXDialog*> children) {
  // Each attached side adds a bit: 2 and 4 across, 8 and 16 down, for kind 1 and the other kinds
  // respectively. All four make 30, the value that Attach4Sides passes.
  const int low = sides == &VEXDlgPlacement::across ? 2 : 8;
  for (VEXDialog* child : children) {
    VEXDlgPlacement& placement = child->_placement;
    // A child that was taken out starts from an empty placement, or it would stay out despite the
    // attachment.
    if (placement.isOut)
      placement = {};
    (kind == 1 ? (placement.*sides).first : (placement.*sides).second) = tab;
    placement.justification |= kind == 1 ? low : 2 * low;
  }
}

void VEXDialog::SetVerticalAttachment(int tab, int kind, std::initializer_list<VEXDialog*> children) {
  Attach(&VEXDlgPlacement::across, tab, kind, children);
}

void VEXDialog::SetHorizontalAttachment(int tab, int kind, std::initializer_list<VEXDialog*> children) {
  Attach(&VEXDlgPlacement::down, tab, kind, children);
}

void VEXDialog::InsertVerticalAttachment(int tab, VEXDialog* after, VEXDialog* child) {
  SetVerticalAttachment(tab, 1, {child});
  child->_placement.after = after;
}

void VEXDialog::Attach4Sides(VEXDialog* child) {
  child->SetGridConstraints(0, 0, 1, 1, 30);
  child->_placement.fills = true;
  SetGridRowResizable(0);
  SetGridColumnResizable(0);
}

void VEXDialog::ResetAttachment(VEXDialog* child) { child->_placement = {.isOut = true}; }

void VEXDialog::ReplaceKeepAttachments(VEXDialog* old, VEXDialog* now) {
  now->_placement = old->_placement;
  // Follows the copy, as it wipes the old placement; two widgets would otherwise share the same
  // cells.
  ResetAttachment(old);
}

void VEXDialog::Resize(int width, int height) {
  for (const VEXDlgLayout::Place& place : VEXDlgLayout(*this).Arrange(width, height))
    place.child->Resize(place.width, place.height);
}

void VEXDialog::GetArea(int& width, int& height) const {
  width = _given.width;
  height = _given.height;
  // One missing side discards both: a given area of 300 by 0 is replaced whole by the size from
  // the layout.
  if (!width || !height)
    GetSize(width, height);
}

VEXUnicodeString VEXDialog::GetCaption() const {
  // The first text that is not empty wins, in this order; the name is the last resort.
  for (const VEXUnicodeString& text : {GetTitle(), GetShortHelp(), VEXUnicodeString(GetIconName())})
    if (!text.IsEmpty())
      return text;
  return GetName();
}

void VEXDialog::GetSize(int& width, int& height) const {
  const VEXDlgLayout layout(*this);
  width = layout.GetWidth();
  height = layout.GetHeight();
}

void VEXDialog::WriteSvg(std::ostream& out) const {
  int width = 0, height = 0;
  GetArea(width, height);
  VEXDlgLayout(*this).WriteSvg(out, width, height);
}
