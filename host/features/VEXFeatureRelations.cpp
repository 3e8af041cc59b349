#include <algorithm>

#include "VEXFeatureFace.h"
#include "VEXFeatureOf.h"
#include "VEXGmoDatumServices.h"
#include "VEXIBuild.h"
#include "VEXIMfBRep.h"
#include "VEXIMmiContextualManager.h"
#include "VEXIPHKFeatureType.h"
#include "VEXIParentChildrenList.h"
#include "VEXIReplace.h"
#include "VEXISpecAttrAccess.h"
#include "VEXISpecScan.h"
#include "VEXISpecVisibleChild.h"
#include "VEXPartContainer.h"

// How features stand to one another, and what commands tell them.

namespace {

class InputsOfFeature : public VEXFeatureFace<InputsOfFeature, VEXIParentChildrenList> {
public:
  void GetParents(VEXListValVEXBaseUnknown_var& inputs) override {
    for (VEXSpecObject* input : Feature().GetInputs())
      inputs.Append(VEXBaseUnknown_var(input));
  }
};

class VisibleInputsOfFeature : public VEXFeatureFace<VisibleInputsOfFeature, VEXISpecVisibleChild> {
public:
  void GetStatus(const VEXISpecObject_var& input, int& status) override {
    status = VEXIMfBRep_var(input) ? 2 : 0; // nobody sees the one that stands for a cell
  }
};

class PointingAttribute : public VEXClass<PointingAttribute, VEXISpecAttribute> {
public:
  PointingAttribute(VEXSpecObject* owner, const std::string& name) : _owner(owner), _name(name) {}
  VEXISpecObject_var GetOwner() override { return _owner; }
  VEXUnicodeString GetName() override { return _name.c_str(); }

private:
  VEXISpecObject_var _owner;
  std::string _name;
};

bool RefersTo(const VEXSpecObject::Attribute& attribute, const VEXBaseUnknown* feature) {
  return std::any_of(attribute.values.begin(), attribute.values.end(),
                     [&](const VEXISpecObject_var& value) { return value && value->IsEqual(feature); });
}

class UsersOfFeature : public VEXFeatureFace<UsersOfFeature, VEXISpecScan> {
public:
  void GetPointingAttributes(VEXListPtrVEXISpecAttribute& pointing) override {
    const VEXPartContainer* container = Feature().GetPartContainer();
    for (const VEXSpecObject_var& other : container ? container->GetFeatures() : std::vector<VEXSpecObject_var>())
      for (const auto& attribute : other->GetAttributes())
        if (RefersTo(*attribute, &Feature()))
          pointing.Append(new PointingAttribute(other, attribute->name));
  }
};

class ReplaceOfFeature : public VEXFeatureFace<ReplaceOfFeature, VEXIReplace> {
public:
  void Replace(const VEXUnicodeString& name, const VEXISpecObject_var& old, const VEXISpecObject_var& by) override {
    const VEXISpecAttrAccess_var attributes(&Feature());
    VEXISpecAttrKey* key = attributes->GetKey(name);
    for (int i = 1; old && i <= attributes->GetListSize(key); ++i)
      if (const VEXISpecObject_var value = attributes->GetSpecObject(key, i); value && value->IsEqual(old))
        attributes->SetSpecObject(key, by, i);
  }
};

class BuildOfFeature : public VEXFeatureFace<BuildOfFeature, VEXIBuild> {
public:
  void Build() override { Feature().Update(); }
};

/// What it was told last is only kept: everything is designed in the edited part.
template <class Interface>
class ActivationOfFeature : public VEXFeatureFace<ActivationOfFeature<Interface>, Interface> {
public:
  void Activate(int on) override { _activation = on; }
  int GetActivation() override { return _activation; }

private:
  int _activation = 0;
};

const VEXFillDictionary boundRelations[]{
    VEXBind<InputsOfFeature, VEXIParentChildrenList>(),
    VEXBind<VisibleInputsOfFeature, VEXISpecVisibleChild>(),
    VEXBind<UsersOfFeature, VEXISpecScan>(),
    VEXBind<ReplaceOfFeature, VEXIReplace>(),
    VEXBind<BuildOfFeature, VEXIBuild>(),
    VEXBind<ActivationOfFeature<VEXIMmiContextualManager>, VEXIMmiContextualManager>(),
    VEXBind<ActivationOfFeature<VEXIPHKFeatureType>, VEXIPHKFeatureType>(),
};

} // namespace

void VEXGmoDatumServices::SetDatum(VEXBaseUnknown* feature, int on) {
  if (auto* one = dynamic_cast<VEXSpecObject*>(feature ? feature->GetImpl() : nullptr))
    one->isDatum = on;
}
