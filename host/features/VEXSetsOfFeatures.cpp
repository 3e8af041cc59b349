/*
 * Finds the set that holds a feature, and the members of a set that take it as their main input.
 * The first is a climb from father to father until a test accepts one, the second a scan of the
 * set's children.
 */
#include "VEXGmoUtilitiesServices.h"
#include "VEXIDescendants.h"
#include "VEXIInputDescription.h"
#include "VEXIMechanicalTool.h"
#include "VEXIPHKTool.h"
#include "VEXMmiImplementServicesAccess.h"

namespace {

template <class Accept> VEXISpecObject_var FindFather(const VEXISpecObject_var& feature, Accept accept) {
  // Take adopts the reference that GetFather has added, so the climb leaks none. The feature
  // itself is not tested, only those above it, nearest first.
  for (auto at = VEXISpecObject_var::Take(feature ? feature->GetFather() : nullptr); at;
       at = VEXISpecObject_var::Take(at->GetFather()))
    if (accept(at))
      return at;
  return {};
}

} // namespace

int VEXGmoUtilitiesServices::IsFeatureInShapeBody(const VEXISpecObject_var& feature) {
  return FindFather(feature, [](const VEXISpecObject_var& father) { return bool(VEXIMechanicalTool_var(father)); }) !=
         nullptr;
}

VEXISpecObject_var VEXMmiSetServices::GetSet(const VEXISpecObject_var& feature) const {
  return FindFather(feature, [](const VEXISpecObject_var& father) {
    return VEXIMechanicalTool_var(father) || VEXIPHKTool_var(father);
  });
}

HRESULT VEXMmiAbsorptionServices::GetAbsorbing(const VEXISpecObject_var& feature, const VEXISpecObject_var& set,
                                               VEXListValVEXISpecObject_var& absorbing) const {
  const VEXIDescendants_var members(set);
  if (!feature || !members)
    return E_FAIL;
  // Children count from 1. The list is appended to and not cleared, and S_OK with nothing added
  // means that no member absorbs the feature.
  for (int i = 1; i <= members->GetNumberOfChildren(); ++i) {
    const VEXISpecObject_var member = members->GetChild(i);
    const VEXIInputDescription_var inputs(member);
    if (const VEXISpecObject_var main = inputs ? inputs->GetMainInput() : VEXISpecObject_var();
        main && main->IsEqual(feature))
      absorbing.Append(member);
  }
  return S_OK;
}
