#include "VEXUpdateUI.h"

#include "VEXFeatureChange.h"
#include "VEXIPrtPart.h"
#include "VEXMMUpdateSettings.h"
#include "VEXPartContainer.h"

VEXMMUpdateSettings* VEXMMUpdateSettings::GetUpdateSettings() {
  static VEXMMUpdateSettings settings;
  return &settings;
}

void VEXUpdateUI::AddElement(const VEXISpecObject_var& feature) {
  if (feature)
    _elements.push_back(feature);
}

void VEXUpdateUI::Run() {
  std::vector<VEXSpecObject*> features;
  for (const VEXISpecObject_var& element : _elements) {
    VEXSpecObject* feature = static_cast<VEXSpecObject*>(element->GetImpl());
    if (VEXVar<VEXIPrtPart>(element) && feature->GetPartContainer())
      for (const VEXSpecObject_var& member : feature->GetPartContainer()->GetFeatures())
        features.push_back(member);
    else
      features.push_back(feature);
  }
  VEXFeatureChange::Update(features);
}
