/*
 * Turns picked paths into feature paths. ProcessPath hands null and a lone object that is no
 * feature to the base class, copies other paths, or, where Featurizes says so, lets
 * FeaturizedElement replace the sub-element at the end. StoreValue sends the held value through
 * the same steps.
 */
#include "VEXFeatureAgent.h"

#include "VEXFeaturePath.h"
#include "VEXFrmEditor.h"
#include "VEXIBRepAccess.h"
#include "VEXIFeaturize.h"
#include "VEXIPrtPart.h"

namespace {

VEXPathElement* CopyOf(VEXPathElement& path) {
  // Asked first, because the plain copy below would make an ordinary path of one that was picked
  // in a view.
  if (auto* picked = dynamic_cast<VEXGraphicPathElement*>(&path))
    return new VEXFeatureGraphicPath(*picked, 0, {}, 0, 0);
  return new VEXFeaturePath(path, 0, {}, 0, 0);
}

} // namespace

VEXPathElement* VEXFeatureAgent::ProcessPath(VEXPathElement* path, int mode) {
  if (!path || (path->GetSize() == 1 && !VEXISpecObject_var(path->GetElement(1))))
    return VEXPathElementAgent::ProcessPath(path, mode);
  if (!Featurizes())
    return CopyOf(*path);
  VEXPathElement* featurized = FeaturizedElement(path);
  if (!featurized)
    AgentError();
  return featurized;
}

void VEXFeatureAgent::StoreValue() {
  const auto processed = VEXPathElement_var::Take(GetValue() ? ProcessPath(GetValue(), 1) : nullptr);
  // Kept over SetValue, so that replacing the value by its processed form leaves the state as it
  // was.
  const int state = _valuationState;
  SetValue(processed);
  _valuationState = state;
}

VEXBaseUnknown* VEXFeatureAgent::GetElementValue(VEXPathElement* path) {
  return path ? path->GetElement(path->GetSize()) : nullptr;
}

int VEXFeatureAgent::ElementInContext(VEXPathElement* path) {
  const VEXFrmEditor* editor = GetEditor();
  const VEXBaseUnknown_var part = path ? path->Search(VEXIPrtPart::ClassId()) : VEXBaseUnknown_var();
  return part && editor && part->IsEqual(editor->GetUIActivePath().Search(VEXIPrtPart::ClassId()));
}

VEXPathElement* VEXFeatureAgent::FeaturizedElement(VEXPathElement* path) {
  if (!path)
    return nullptr;
  auto featurized = VEXPathElement_var::Take(CopyOf(*path));
  VEXBaseUnknown* leaf = GetElementValue(path);
  const VEXIBRepAccess_var cell(leaf);
  // What gives no access to a cell needs no replacement, and the copy is returned as it is.
  if (!cell)
    return featurized.Give();
  const VEXISpecObject_var owner = cell->GetFeature();
  VEXISpecObject_var feature = cell->GetSelectedFeature();
  // A feature is made to stand for the sub-element only if none is selected for it already.
  if (const VEXIFeaturize_var part(cell); !feature && part)
    feature = part->Featurize(MfLastFeatureSupport);
  if (!feature)
    return nullptr;
  // Both go before the feature is added. So part, owner, face becomes part, owner when the owner
  // itself is the feature, and it isn't there twice.
  featurized->RemoveElement(leaf);
  featurized->RemoveElement(owner);
  featurized->AddChild(feature);
  return featurized.Give();
}
