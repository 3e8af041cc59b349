/*
 * Passes each question about a path's supports on to the one object that holds them and answers
 * with an HRESULT; only the request for a sole support can fail.
 */
#include "VEXKySupportedPath.h"

HRESULT VEXKySupportedPath::GetAllSupports(VEXSO*& supports) {
  _supports->GetAllSupports(supports);
  return S_OK;
}

HRESULT VEXKySupportedPath::GetCorrespondingSupports(VEXCell* cell, VEXSO*& supports) {
  _supports->GetCorrespondingSupports(cell, supports, 5);
  return S_OK;
}

HRESULT VEXKySupportedPath::GetListOfSupportedCell(VEXListPtrVEXCell& cells) {
  _supports->GetListOfSupportedCell(cells);
  return S_OK;
}

HRESULT VEXKySupportedPath::GetSupportPath(VEXPathElement*& support) {
  support = nullptr;
  if (!HasOneSupport())
    return E_FAIL;
  VEXSO_var supports;
  _supports->GetAllSupports(*supports.Out());
  // The set counts from 1, so this is its sole element.
  support = VEXPathElement_var(supports->GetElement(1)).Give();
  return S_OK;
}

HRESULT VEXKySupportedPath::SetChosenSupport(VEXPathElement* support) {
  _supports->SetChosenSupport(support);
  return S_OK;
}
