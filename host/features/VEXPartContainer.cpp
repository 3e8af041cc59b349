#include "VEXPartContainer.h"

#include <algorithm>

#include "VEXCallbackManager.h"
#include "VEXDocument.h"
#include "VEXFeatureTypes.h"
#include "VEXI3DGeoVisu.h"
#include "VEXRep.h"

VEXGeoFactory* VEXPartContainer::GetGeoFactory() const { return _document ? _document->GetGeoFactory() : nullptr; }

std::vector<VEXSpecObject*> VEXPartContainer::GetUsersOf(const VEXSpecObject* used) const {
  std::vector<VEXSpecObject*> users;
  for (const VEXSpecObject_var& feature : _features) {
    const std::vector<VEXSpecObject*> inputs = feature->GetInputs();
    if (std::find(inputs.begin(), inputs.end(), used) != inputs.end())
      users.push_back(feature);
  }
  return users;
}

VEXSpecObject_var VEXPartContainer::Create(VEXStartUp& type, const VEXUnicodeString& name) {
  const auto feature = VEXSpecObject_var::Take(new VEXSpecObject(type, *this, name));
  if (VEXSpecObject* part = GetPart())
    feature->SetFather(part);
  _features.push_back(feature);
  return feature;
}

namespace {
void Hide(VEXSpecObject& feature) {
  const VEXI3DGeoVisu_var shown(&feature);
  VEXRep* rep = shown ? shown->GetRep() : nullptr;
  if (!rep)
    return;
  shown->UnreferenceRep();
  rep->Destroy();
}
} // namespace

void VEXPartContainer::Remove(VEXSpecObject& feature) {
  const VEXSpecObject_var kept = &feature;
  const auto place = [&] { return std::find(_features.begin(), _features.end(), kept); };
  if (place() == _features.end())
    return;
  feature.GetCallbackManager()->DispatchCallbacks(VEXFeatureTypes::DeleteEvent);
  while (!feature.GetChildren().empty()) {
    const VEXSpecObject_var child = static_cast<VEXSpecObject*>(feature.GetChildren().back()->GetImpl());
    Remove(*child);
    child->SetFather(nullptr); // one of another part lives on there
  }
  feature.SetFather(nullptr);
  Hide(feature);
  if (current && current->IsEqual(&feature))
    current = VEXISpecObject_var();
  if (const auto at = place(); at != _features.end()) // a listener may have removed it, too
    _features.erase(at);
  feature.Forget();
}

void VEXPartContainer::Clear() {
  current = VEXISpecObject_var();
  const std::vector<VEXSpecObject_var> features = std::move(_features);
  _features.clear();
  for (const VEXSpecObject_var& feature : features) {
    for (const auto& attribute : feature->GetAttributes())
      attribute->values.clear(); // they may hold each other
    feature->SetFather(nullptr);
    feature->Forget();
  }
  _document = nullptr;
}
