// What is hovered or taken stands in the editor's sets together with what carries it.

#include "VEXElementAndSupportSelAgent.h"
#include "VEXFrmEditor.h"
#include "VEXIKySupportSelection.h"

namespace {

/// An element with what carries it.
template <class Act> void ForEachWithSupports(VEXPathElement* path, const Act& act) {
  // A null path does nothing, which RemoveFromHSO relies on when one of its two casts fails.
  if (!path)
    return;
  act(path);
  VEXSO_var supports;
  // GetAllSupports hands over a reference, which the local variable releases at the end. A path
  // without this interface is acted on alone.
  if (const VEXIKySupportSelection_var selection(path); selection)
    selection->GetAllSupports(*supports.Out());
  if (supports)
    for (const VEXPathElement_var& support : std::vector(supports->GetElements()))
      act(support);
}
template <class Act> void ForEachWithSupports(VEXSO* paths, const Act& act) {
  if (paths)
    for (const VEXPathElement_var& path : std::vector(paths->GetElements()))
      ForEachWithSupports(path, act);
}

} // namespace

HRESULT VEXElementAndSupportSelAgent::SetAgentValueToSelect(VEXPathElement* path, int valued) {
  if (SetValueToSelect(path) != 1)
    return E_FAIL;
  // With valued set, the state stays as SetValueToSelect left it. The list version below writes
  // the state in both cases.
  if (!valued)
    _valuationState = Hovered;
  SetValuation();
  return S_OK;
}

HRESULT VEXElementAndSupportSelAgent::SetAgentListOfValuesToSelect(VEXSO* set, int valued) {
  if (SetListOfValuesToSelect(set) < 1)
    return E_FAIL;
  _valuationState = valued ? Valued : Hovered;
  SetValuation();
  return S_OK;
}

void VEXElementAndSupportSelAgent::PutIntoPSO() {
  VEXPathElement* value = GetValue();
  if (!_preselectedSet || _valuationState != Hovered || !value)
    return;
  // A value that is not in the set yet means the mouse went to something else, so the former
  // element and its supports go out first. If it is in there already, the set is only added to.
  if (!_preselectedSet->IsMember(value))
    _preselectedSet->Empty();
  const auto add = [this](VEXPathElement* path) { _preselectedSet->AddElement(path); };
  _preselected = value;
  _preselectedList = GetListOfValues();
  if (_preselectedList)
    ForEachWithSupports(_preselectedList, add);
  else
    ForEachWithSupports(_preselected, add);
}

void VEXElementAndSupportSelAgent::PutIntoHSO() {
  VEXFrmEditor* editor = GetEditor();
  const VEXHSO_var highlighted = editor ? editor->GetHSO() : nullptr;
  const auto add = [&](VEXPathElement* path) { highlighted->AddElement(path); };
  if (!highlighted)
    return;
  if (TakesOne()) {
    const VEXPathElement_var value = _valuationState == Valued ? GetValue() : nullptr;
    if (!value)
      return;
    ForEachWithSupports(value, add);
    _putInHSO.Append(VEXBaseUnknown_var(value));
  } else {
    // Outside the Valued state the list to select stands in for the values, whereas a single value
    // is put in only when Valued.
    const VEXSO_var values = _valuationState == Valued ? GetListOfValues() : static_cast<VEXSO*>(_listToSelect);
    if (!values || !values->GetSize())
      return;
    ForEachWithSupports(values, add);
    // The element or list is recorded without its supports, so that RemoveFromHSO can take back
    // the latest entry.
    _putInHSO.Append(VEXBaseUnknown_var(values));
  }
  highlighted->EndOfChanges();
}

void VEXElementAndSupportSelAgent::RemoveFromHSO() {
  VEXFrmEditor* editor = GetEditor();
  const VEXHSO_var highlighted = editor ? editor->GetHSO() : nullptr;
  if (!_putInHSO.Size() || !highlighted)
    return;
  // The list counts from 1, so with three entries the last is at 3. The local variable keeps it
  // alive once its position is removed.
  const VEXBaseUnknown_var last = _putInHSO[_putInHSO.Size()];
  _putInHSO.RemovePosition(_putInHSO.Size());
  const auto remove = [&](VEXPathElement* path) { highlighted->RemoveElement(path); };
  // An entry is either a path or a set. The cast that doesn't fit gives null and its call does
  // nothing.
  ForEachWithSupports(dynamic_cast<VEXPathElement*>(static_cast<VEXBaseUnknown*>(last)), remove);
  ForEachWithSupports(dynamic_cast<VEXSO*>(static_cast<VEXBaseUnknown*>(last)), remove);
  highlighted->EndOfChanges();
}
