/*
 * Turns single picks into a growing selection with undo. DecodeNotification notes whether Control
 * is held; the getters then compare the picked value with the present step and split it into newly
 * selected and deselected paths. UpdateHSO applies that split to the highlight and stores a copy
 * as the next step, so the getters have to be asked before it. Undo and redo only move the
 * position among the stored steps and highlight the one reached.
 */
#include "VEXKySelectionAgent.h"

#include "VEXCompanion.h"
#include "VEXFrmEditor.h"
#include "VEXKy3DPixelImage.h"
#include "VEXKyPickedPoint.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyStillThere.h"
#include "VEXMouseEvent.h"
#include "VEXVueNotification.h"

namespace {} // namespace

VEXKySelectionAgent::VEXKySelectionAgent(const VEXString& name)
    : VEXPathElementAgent(name), _tip(new VEXKy3DPixelImage(this)), _hasTips(VEXKyRWQLevelManager::GetVorlineTips()) {
  SetBehavior(0x841000);
  SetBehaviorOnNotify(VEXManipulate::ClassName(), 0);
  SetBehaviorOnNotify(VEXEndManipulate::ClassName(), 0);
  // Emptying the highlight makes it agree with position 0, which has no step.
  if (VEXFrmEditor* editor = GetEditor()) {
    _highlighted = editor->GetHSO();
    _highlighted->Empty();
    _selection = editor->GetCSO();
  }
}

VEXKySelectionAgent::~VEXKySelectionAgent() {
  _tip->CleanDependencies();
  _tip->RequestDelayedDestruction();
}

bool VEXKySelectionAgent::IsToggling() const { return (GetModifier() & VEXControl) || _isToggling; }

void* VEXKySelectionAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  RemoveTip();
  if (!sender || !notification)
    return nullptr;
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification);
  _isToggling = mouse && (mouse->GetModifier() & VEXControl);
  void* taken = VEXPathElementAgent::DecodeNotification(sender, notification);
  // A click on an element that was refused does not count as one on nothing, since its
  // notification still carries a path.
  const bool isClickOnNothing = !taken && notification->IsAKindOf(VEXActivate::ClassName()) &&
                                !VEXGetCompanion<VEXPathElement>(sender, notification);
  if (isClickOnNothing && _highlighted && _highlighted->GetSize() && !_isToggling) {
    SetListOfValues(nullptr);
    Accept();
  }
  return taken;
}

VEXStatusChangeRC VEXKySelectionAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  RemoveTip();
  return VEXPathElementAgent::Desactivate(by, notification);
}

// The last pick

void VEXKySelectionAgent::CheckDeselection() {
  _isSplit = 1;
  _selected->Empty();
  _deselected->Empty();
  VEXSO* picked = GetListOfValues();
  if (!picked)
    return;
  const VEXSO* before = GetSOElements();
  for (const VEXPathElement_var& path : picked->GetElements())
    (before && before->IsMember(path) ? _deselected : _selected)->AddElement(path);
  picked->AddSO(_selected, 1);
}

// Splitting reduces the value to the new paths, so a second split would find no deselected ones;
// the flag prevents it until UpdateHSO clears it.
void VEXKySelectionAgent::CheckDeselectionOnce() {
  if (IsToggling() && !_isSplit)
    CheckDeselection();
}

VEXSO* VEXKySelectionAgent::GetSelectedElements() {
  CheckDeselectionOnce();
  return GetListOfValues();
}

// Without Control a pick replaces everything, so all that is highlighted counts as deselected.
// That answer is put into _selected, the same set the split uses.
VEXSO* VEXKySelectionAgent::GetDeselectedElements() {
  if (!IsToggling())
    return GetHSOElements();
  CheckDeselectionOnce();
  return _deselected->GetSize() ? static_cast<VEXSO*>(_deselected) : nullptr;
}

VEXSO* VEXKySelectionAgent::GetHSOElements() {
  if (!_highlighted)
    return nullptr;
  _selected->AddSO(_highlighted, 1);
  return _selected;
}

// Example with Control: when A and B are highlighted, picking B and C removes B and adds C, which
// leaves A and C.
void VEXKySelectionAgent::UpdateHSO() {
  CheckDeselectionOnce();
  _isSplit = 0;
  if (!_highlighted)
    return;
  VEXSO* picked = GetListOfValues();
  if (!IsToggling() || !picked)
    _highlighted->Empty();
  else
    for (const VEXPathElement_var& path : _deselected->GetElements())
      _highlighted->RemoveElement(path);
  if (picked)
    _highlighted->AddSO(picked, 0);
  // Steps after the present one are dropped: with three steps and position 1, one is kept, the new
  // one becomes the second and the position 2.
  _steps.resize(static_cast<std::size_t>(_position++));
  _steps.push_back(VEXSO_var::Take(new VEXSO));
  _steps.back()->AddSO(_highlighted, 1);
}

// The steps

VEXSO* VEXKySelectionAgent::GetStep(int position) const {
  const bool exists = position > 0 && position <= static_cast<int>(_steps.size());
  return exists ? static_cast<VEXSO*>(_steps[static_cast<std::size_t>(position - 1)]) : nullptr;
}

VEXSO* VEXKySelectionAgent::GetSOElements() const { return GetStep(_position); }

int VEXKySelectionAgent::GetNumberOfElementsInSO() const {
  const VEXSO* present = GetSOElements();
  return present ? present->GetSize() : 0;
}

// Paths to removed features are skipped here but stay in the stored step. Null elements just empty
// the highlight.
void VEXKySelectionAgent::Highlight(VEXSO* elements) {
  if (!_highlighted)
    return;
  _highlighted->Empty();
  for (const VEXPathElement_var& path : elements ? elements->GetElements() : std::vector<VEXPathElement_var>())
    if (VEXKyIsStillThere(path))
      _highlighted->AddElement(path);
}

void VEXKySelectionAgent::PutCSOElementsIntoHSO() { Highlight(_selection); }

void VEXKySelectionAgent::PutHSOElementsIntoCSO() {
  if (_selection)
    _selection->AddSO(_highlighted, 1);
}

void VEXKySelectionAgent::RestoreHSO() { Highlight(GetSOElements()); }

// From the first step it goes back to position 0, where previous is null and nothing is
// highlighted; at 0 both arguments stay as they were.
void VEXKySelectionAgent::UndoSelection(VEXSO*& previous, VEXSO*& current) {
  if (_position < 1)
    return;
  current = GetStep(_position);
  previous = GetStep(--_position);
  Highlight(previous);
}

void VEXKySelectionAgent::RedoSelection(VEXSO*& next, VEXSO*& current) {
  current = GetStep(_position);
  next = GetStep(_position + 1);
  Highlight(next);
  if (next)
    ++_position;
}

// The tip

void VEXKySelectionAgent::WriteTip(VEXPathElement* path, const VEXString& imageName, const VEXUnicodeString& text) {
  const auto picked = VEXKyGetPickedPoint(path);
  if (!picked || !_hasTips)
    return;
  _tip->Modify(*picked, imageName, VEXKyNormalFolder, 0, 0, 10, 0);
  _tip->SetText(text, VEXKyRightBottom, 0);
  _tip->SetShowMode(VEXKy3DPixelImage::Shown);
}

void VEXKySelectionAgent::RemoveTip() { _tip->SetShowMode(VEXKy3DPixelImage::Hidden); }
