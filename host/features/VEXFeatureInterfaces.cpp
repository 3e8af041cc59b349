#include <algorithm>

#include "LifeCycleObject.h"
#include "VEXBRepDecode.h"
#include "VEXDocument.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureModes.h"
#include "VEXFeatureNotifications.h"
#include "VEXFeatureOf.h"
#include "VEXFeatureTypes.h"
#include "VEXIAlias.h"
#include "VEXIDescendants.h"
#include "VEXIGeometricalElement.h"
#include "VEXIInputDescription.h"
#include "VEXILinkableObject.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIMechanicalImportInternal.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIMf3DBehavior.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfInfiniteResult.h"
#include "VEXIMfLine.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfPoint.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIMfViewResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIPHKCloudResult.h"
#include "VEXIPHKTool.h"
#include "VEXIPathAccess.h"
#include "VEXIProperty.h"
#include "VEXIPrtManagement.h"
#include "VEXIPrtPart.h"
#include "VEXISpecAttrAccess.h"
#include "VEXISpecEvents.h"
#include "VEXIStructureAnalyse.h"
#include "VEXISubElements.h"
#include "VEXIUpdateError.h"
#include "VEXInterfaceEvents.h"
#include "VEXModelEvents.h"
#include "VEXPalette.h"
#include "VEXSpecTransaction.h"
#include "VEXVisProperties.h"

namespace {

/// An interface whose presence says all.
template <class Tag> class TagOfFeature : public VEXFeatureFace<TagOfFeature<Tag>, Tag> {};

class LinksOfFeature : public VEXFeatureFace<LinksOfFeature, VEXILinkableObject> {
public:
  VEXDocument* GetDocument() override {
    return Feature().GetPartContainer() ? Feature().GetPartContainer()->GetDocument() : nullptr;
  }
};

class NameOfFeature : public VEXFeatureFace<NameOfFeature, VEXIAlias> {
public:
  VEXUnicodeString GetAlias() override { return Feature().GetAlias(); }
};

class EventsOfFeature : public VEXFeatureFace<EventsOfFeature, VEXISpecEvents> {
public:
  const char* GetDeleteEvent() override { return VEXFeatureTypes::DeleteEvent; }
};

class PublisherOfFeature : public VEXFeatureFace<PublisherOfFeature, VEXInterfaceEvents> {};

class EndOfFeature : public VEXFeatureFace<EndOfFeature, LifeCycleObject> {
public:
  int remove(int) override {
    const VEXPartContainer_var container = Feature().GetPartContainer();
    if (!container)
      return 0;
    container->Remove(Feature());
    return 1;
  }
};

class ChildrenOfFeature : public VEXFeatureFace<ChildrenOfFeature, VEXIDescendants> {
public:
  int GetNumberOfChildren() override { return static_cast<int>(Feature().GetChildren().size()); }
  int GetPosition(const VEXISpecObject_var& child) override {
    const auto& children = Feature().GetChildren();
    const auto at =
        std::find_if(children.begin(), children.end(), [&](const auto& one) { return one->IsEqual(child); });
    return at == children.end() ? 0 : static_cast<int>(at - children.begin()) + 1;
  }
  VEXISpecObject_var GetChild(int i) override {
    return i >= 1 && i <= GetNumberOfChildren() ? Feature().GetChildren()[static_cast<std::size_t>(i - 1)]
                                                : VEXISpecObject_var();
  }
  void SetPosition(const VEXISpecObject_var& child, int position) override {
    if (GetPosition(child))
      VEXFeatureOf(child)->SetFather(&Feature(), position);
  }
  void Append(const VEXISpecObject_var& child) override {
    if (child)
      VEXFeatureOf(child)->SetFather(&Feature());
  }
  void Remove(const VEXISpecObject_var& child) override {
    if (GetPosition(child))
      VEXFeatureOf(child)->SetFather(nullptr);
  }
  void GetChildren(const char* interfaceName, VEXListValVEXISpecObject_var& found) override {
    for (const VEXISpecObject_var& child : Feature().GetChildren())
      if (VEXBaseUnknown_var::Take(child->Query(interfaceName)))
        found.Append(child);
  }
};

class StructureOfFeature : public VEXFeatureFace<StructureOfFeature, VEXIStructureAnalyse> {
public:
  void GetComponents(const char* interfaceName, VEXListValVEXISpecObject_var& found) override {
    Collect(Feature(), interfaceName, found);
  }

private:
  static void Collect(VEXSpecObject& from, const char* interfaceName, VEXListValVEXISpecObject_var& found) {
    for (const VEXISpecObject_var& child : from.GetChildren()) {
      if (VEXBaseUnknown_var::Take(child->Query(interfaceName)))
        found.Append(child);
      Collect(*VEXFeatureOf(child), interfaceName, found);
    }
  }
};

class AttributesOfFeature : public VEXFeatureFace<AttributesOfFeature, VEXISpecAttrAccess> {
public:
  VEXISpecAttrKey* GetKey(const VEXUnicodeString& name) override {
    return Feature().GetAttribute(name.ConvertToChar());
  }
  VEXISpecAttrKey* NextKey(VEXISpecAttrKey* after) override {
    const auto& all = Feature().GetAttributes();
    auto next =
        after ? std::find_if(all.begin(), all.end(), [&](const auto& one) { return one.get() == after; }) : all.begin();
    if (after && next != all.end())
      ++next;
    return next == all.end() ? nullptr : next->get();
  }
  void SetSpecObject(VEXISpecAttrKey* key, const VEXISpecObject_var& value, int position, bool, int) override {
    VEXSpecObject::Attribute* attribute = Own(key);
    if (!attribute)
      return;
    auto& values = attribute->values;
    Feature().RecordResult(); // on another input it may be made anew without a change
    VEXSpecTransaction::RecordValue(Feature(), values);
    if (attribute->GetKind() != VEXSpecObject::Attribute::List)
      values.assign(value ? 1 : 0, value);
    else if (position >= 1 && position <= static_cast<int>(values.size()))
      values[static_cast<std::size_t>(position - 1)] = value;
    else
      values.push_back(value);
    VEXModifyAttribut modified(&Feature(), VEXISpecAttrAccess::ClassId());
    VEXIModelEvents_var(&Feature())->Dispatch(modified);
  }
  VEXISpecObject_var GetSpecObject(VEXISpecAttrKey* key, int i) override {
    return i >= 1 && i <= GetListSize(key) ? Own(key)->values[static_cast<std::size_t>(i - 1)] : VEXISpecObject_var();
  }
  int GetListSize(VEXISpecAttrKey* key) override { return Own(key) ? static_cast<int>(Own(key)->values.size()) : 0; }
  int GetQuality(VEXISpecAttrKey* key) override { return Own(key) ? Own(key)->quality : 0; }
  VEXListValVEXBaseUnknown_var* GetPointingObjects(const char* interfaceName) override {
    auto found = std::make_unique<VEXListValVEXBaseUnknown_var>();
    if (const VEXPartContainer* container = Feature().GetPartContainer())
      for (const VEXSpecObject_var& other : container->GetFeatures())
        if (PointsHere(*other) && VEXBaseUnknown_var::Take(other->Query(interfaceName)))
          found->Append(VEXBaseUnknown_var(other));
    return found.release();
  }

private:
  VEXSpecObject::Attribute* Own(VEXISpecAttrKey* key) const {
    for (const auto& attribute : Feature().GetAttributes())
      if (attribute.get() == key)
        return attribute.get();
    return nullptr;
  }
  bool PointsHere(const VEXSpecObject& other) const {
    for (const auto& attribute : other.GetAttributes())
      for (const VEXISpecObject_var& value : attribute->values)
        if (value && value->IsEqual(&Feature()))
          return true;
    return false;
  }
};

class PropertiesOfFeature : public VEXFeatureFace<PropertiesOfFeature, VEXIProperty> {
public:
  HRESULT GetValue(const char* name, int& value) override {
    const auto found = Feature().properties.find(name ? name : "");
    return found == Feature().properties.end() ? E_FAIL : (value = found->second, S_OK);
  }
};

class GeometryOfFeature : public VEXFeatureFace<GeometryOfFeature, VEXIGeometricalElement> {
public:
  VEXBody* GetBody() override { return Feature().GetBody(); }
  VEXBaseUnknown_var GetResultObject() override { return VEXBaseUnknown_var(&Feature()); }
  void SetBody(VEXBody* body, const VEXHDKJournalList* journal) override { Feature().SetBody(body, journal); }
  void GeometryChanged() override { Feature().GeometryChanged(); }
  void GetDependents(VEXListValVEXISpecObject_var& users) override {
    if (const VEXPartContainer* container = Feature().GetPartContainer())
      for (VEXSpecObject* user : container->GetUsersOf(&Feature()))
        users.Append(VEXISpecObject_var(user));
  }
  HRESULT BuildDeactivated() override { // without a main input nothing is left to show
    if (!Feature().isInactive)
      return E_FAIL;
    Feature().SetBody(nullptr);
    return S_OK;
  }
  HRESULT InsertInPart() override {
    VEXPartContainer* container = Feature().GetPartContainer();
    if (!container)
      return E_FAIL;
    if (!Feature().GetFatherFeature())
      Feature().SetFather(container->GetPart());
    return S_OK;
  }
};

class ViewResultOfFeature : public VEXFeatureFace<ViewResultOfFeature, VEXIMfViewResult> {
public:
  VEXISpecObject_var GetResult(int) override { return VEXISpecObject_var(&Feature()); }
};

class PlaceOfFeature : public VEXFeatureFace<PlaceOfFeature, VEXIMechanicalFeature> {
public:
  VEXISpecObject_var GetPart() override {
    return VEXISpecObject_var(Feature().GetPartContainer() ? Feature().GetPartContainer()->GetPart() : nullptr);
  }
  VEXISpecObject_var GetFather() override { return VEXISpecObject_var(Feature().GetFatherFeature()); }
};

class BehaviourOfFeature : public VEXFeatureFace<BehaviourOfFeature, VEXIMf3DBehavior> {
public:
  HRESULT IsDatum() override { return Feature().isDatum ? S_OK : E_FAIL; }
};

class ActivityOfFeature : public VEXFeatureFace<ActivityOfFeature, VEXIMechanicalProperties> {
public:
  int IsInactive() override { return Feature().isInactive; }
  int GetDeactivationState() override { return Feature().isInactive; }
  void Activate() override { Feature().isInactive = 0; }
  void Inactivate() override { Feature().isInactive = 1; }
};

class ErrorOfFeature : public VEXFeatureFace<ErrorOfFeature, VEXIUpdateError> {
public:
  int GetError() override { return Feature().GetError(); }
  void Reset() override { Feature().ResetError(); }
};

/// [part, feature]; the sets between them are left out.
class PathOfFeature : public VEXFeatureFace<PathOfFeature, VEXIPathAccess> {
public:
  VEXPathElement* GetPath() override {
    auto* path = new VEXPathElement(&Feature());
    if (const VEXPartContainer* container = Feature().GetPartContainer())
      path->AddFather(container->GetPart());
    return path;
  }
};

class SubElementsOfFeature : public VEXFeatureFace<SubElementsOfFeature, VEXISubElements> {
public:
  VEXBaseUnknown* GetSubElement(VEXBaseUnknown* cell) override {
    return VEXBRepDecode(VEXCell_var(cell), VEXIGeometricalElement_var(&Feature())).Give();
  }
};

class MainInputOfFeature : public VEXFeatureFace<MainInputOfFeature, VEXIInputDescription> {
public:
  VEXISpecObject_var GetMainInput() override {
    const std::vector<VEXSpecObject*> inputs = Feature().GetInputs();
    return VEXISpecObject_var(inputs.empty() ? nullptr : inputs.front());
  }
};

class ModelEventsOfFeature : public VEXClass<ModelEventsOfFeature, VEXModelEvents> {
public:
  static constexpr const char* Extends = "VEXSpecObject";
  void Dispatch(VEXNotification& event) override {
    VEXFeatureModes::Follow(event);
    VEXModelEvents::Dispatch(event);
  }

protected:
  VEXBaseUnknown_var GetFatherOf(VEXBaseUnknown* object) const override {
    auto* feature = dynamic_cast<VEXSpecObject*>(object);
    if (!feature)
      return {};
    if (VEXSpecObject* father = feature->GetFatherFeature())
      return VEXBaseUnknown_var(father);
    return feature->GetPartContainer() ? VEXBaseUnknown_var(feature->GetPartContainer()->GetDocument())
                                       : VEXBaseUnknown_var();
  }
};

class VisPropertiesOfFeature : public VEXClass<VisPropertiesOfFeature, VEXVisProperties> {
public:
  static constexpr const char* Extends = "VEXSpecObject";
  VisPropertiesOfFeature() { // borders stand out against steel blue
    const VEXColour steelBlue = VEXPalette::GetColour(VEXPalette::SteelBlue);
    VEXVisPropertiesValues values;
    values.SetColor(steelBlue.red, steelBlue.green, steelBlue.blue);
    SetPropertiesAtt(values, Colour, Surfaces);
  }
};

class PartTag : public VEXFeatureFace<PartTag, VEXIPrtPart> {
public:
  static constexpr const char* Extends = "VEXPart";
};
class SetTag : public VEXFeatureFace<SetTag, VEXIPHKTool> {
public:
  static constexpr const char* Extends = "VEXGeometricalSet";
};

class ManagementOfPart : public VEXFeatureFace<ManagementOfPart, VEXIPrtManagement> {
public:
  static constexpr const char* Extends = "VEXPart";
  VEXISpecObject_var GetCurrentFeature() override {
    return Feature().GetPartContainer() ? Feature().GetPartContainer()->current : VEXISpecObject_var();
  }
  void SetCurrentFeature(const VEXISpecObject_var& feature) override {
    if (Feature().GetPartContainer())
      Feature().GetPartContainer()->current = feature;
  }
};

template <class... Tags> struct BoundTags {
  VEXFillDictionary bindings[sizeof...(Tags)]{VEXBind<TagOfFeature<Tags>, Tags>()...};
};
const BoundTags<VEXIMfZeroDimResult, VEXIMfMonoDimResult, VEXIMfBiDimResult, VEXIMfTriDimResult, VEXIMfPoint,
                VEXIMfLine, VEXIMfInfiniteResult, VEXIPHKCloudResult, VEXIMechanicalImportInternal>
    boundTags;

const VEXFillDictionary boundToFeatures[]{
    VEXBind<LinksOfFeature, VEXILinkableObject>(),
    VEXBind<NameOfFeature, VEXIAlias>(),
    VEXBind<EventsOfFeature, VEXISpecEvents>(),
    VEXBind<PublisherOfFeature, VEXInterfaceEvents>(),
    VEXBind<EndOfFeature, LifeCycleObject>(),
    VEXBind<ChildrenOfFeature, VEXIDescendants>(),
    VEXBind<StructureOfFeature, VEXIStructureAnalyse>(),
    VEXBind<AttributesOfFeature, VEXISpecAttrAccess>(),
    VEXBind<PropertiesOfFeature, VEXIProperty>(),
    VEXBind<GeometryOfFeature, VEXIGeometricalElement>(),
    VEXBind<ViewResultOfFeature, VEXIMfViewResult>(),
    VEXBind<PlaceOfFeature, VEXIMechanicalFeature>(),
    VEXBind<BehaviourOfFeature, VEXIMf3DBehavior>(),
    VEXBind<ActivityOfFeature, VEXIMechanicalProperties>(),
    VEXBind<ErrorOfFeature, VEXIUpdateError>(),
    VEXBind<MainInputOfFeature, VEXIInputDescription>(),
    VEXBind<PathOfFeature, VEXIPathAccess>(),
    VEXBind<SubElementsOfFeature, VEXISubElements>(),
    VEXBind<ModelEventsOfFeature, VEXIModelEvents>(),
    VEXBind<VisPropertiesOfFeature, VEXIVisProperties>(),
    VEXBind<PartTag, VEXIPrtPart>(),
    VEXBind<SetTag, VEXIPHKTool>(),
    VEXBind<ManagementOfPart, VEXIPrtManagement>(),
};

} // namespace
