#include "VEXDialog.h"

#include <algorithm>

#include "VEXCleaner.h"
#include "VEXMsgCatalog.h"
#include "VEXSvg.h"

VEXDialog::VEXDialog(VEXDialog* parent, const VEXString& name, std::uint64_t style) : VEXClass(parent, name), _style(style) {
  SetParent(parent);
}

VEXDialog::VEXDialog(const VEXDialog& other)
    : VEXClass(other), _style(other._style), _shown(other._shown), _sensitive(other._sensitive), _texts(other._texts) {}

VEXDialog::~VEXDialog() {
  LeaveParent();
  for (const Child& child : std::vector(_widgets)) {
    child.widget->_parent = nullptr;
    child.widget->RequestDelayedDestruction();
  }
  for (const auto& [type, event] : _events)
    VEXCleaner::DeleteOnTransactionEnd(event);
}

void VEXDialog::LeaveParent() {
  if (_parent)
    std::erase_if(_parent->_widgets, [this](const Child& child) { return child.widget == this; });
  _parent = nullptr;
}

void VEXDialog::SetParent(VEXDialog* parent) {
  VEXDialog* old = _parent;
  LeaveParent();
  if (GetFather() == old)
    SetFather(parent);
  _parent = parent;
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

void VEXDialog::SetVisibility(unsigned long state) {
  if (state == VEXDlgShow || state == VEXDlgHide)
    _shown = state == VEXDlgShow;
}

void VEXDialog::SetSensitivity(unsigned long state) {
  if (state == VEXDlgEnable || state == VEXDlgDisable)
    _sensitive = state == VEXDlgEnable;
}

bool VEXDialog::IsReachable() const {
  for (const VEXDialog* widget = this; widget; widget = widget->_parent)
    if (!widget->_shown || !widget->_sensitive || widget->IsEnding())
      return false;
  return true;
}

VEXUnicodeString VEXDialog::FindText(const char* kind) const {
  if (const auto given = _texts.find(kind); given != _texts.end())
    return given->second;
  std::string key = kind;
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

void VEXDialog::RequestDelayedDestruction() {
  LeaveParent();
  VEXCommand::RequestDelayedDestruction();
}

void VEXDialog::GetSize(int& width, int& height) const { width = height = 0; }

void VEXDialog::WriteSvg(std::ostream&) const {}
