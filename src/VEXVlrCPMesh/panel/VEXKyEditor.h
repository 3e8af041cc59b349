#pragma once

#include "VEXPHKUISelector.h"

/// The field for the plane of symmetry. Its menu offers planes, and to find one by itself, which its father is asked
/// for. The father also hears when the menu opens and when an item is chosen.
class VEXKyEditor : public VEXClass<VEXKyEditor, VEXPHKUISelector, VEXGuiCommandStackFrame> {
public:
  VEXKyEditor(VEXDialog* parent, const VEXString& name);
  VEXKyEditor(const VEXKyEditor&) = delete;

  void ContextualMenuActivation(VEXCommand*, VEXNotification*, void*) override;
  void ContextualMenuSelection(VEXCommand*, VEXNotification*, void*) override;

private:
  void AutomaticCB(VEXCommand*, VEXNotification*, void*);
};
