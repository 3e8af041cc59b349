/*
 * Gives a part's container and its document the interfaces through which others ask for them. Each
 * adapter names in Extends what it is bound to, and the casts of GetImpl hold only while they
 * agree with that name. The work itself is mostly passed on to the container and the document. The
 * table at the end pairs the adapters with their interfaces.
 */
#include "VEXDocument.h"
#include "VEXFeatureOf.h"
#include "VEXFillDictionary.h"
#include "VEXIAnalysisSelection.h"
#include "VEXICatalogManager.h"
#include "VEXIContainerOfDocument.h"
#include "VEXICutAndPastable.h"
#include "VEXIDocEvents.h"
#include "VEXILinkableObject.h"
#include "VEXIPrtContainer.h"
#include "VEXInit.h"

namespace {

// The out pointer is set in either case, to null with E_FAIL when there is no object. Otherwise
// the caller gets a reference of its own and has to release it.
HRESULT HandOver(VEXBaseUnknown* object, VEXBaseUnknown*& out) {
  out = object;
  if (!object)
    return E_FAIL;
  object->AddRef();
  return S_OK;
}

class LinksOfContainer : public VEXClass<LinksOfContainer, VEXILinkableObject> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  VEXDocument* GetDocument() override { return static_cast<VEXPartContainer*>(GetImpl())->GetDocument(); }
};

class PartOfContainer : public VEXClass<PartOfContainer, VEXIPrtContainer> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  VEXISpecObject_var GetPart() override {
    return VEXISpecObject_var(static_cast<VEXPartContainer*>(GetImpl())->GetPart());
  }
  VEXIContainer_var GetContainer() override { return VEXIContainer_var(GetImpl()); }
};

/// An opened catalogue; it holds nothing, since start-ups live as long as the process.
class Catalogue : public VEXClass<Catalogue, VEXBaseUnknown> {};

class CataloguesOfContainer : public VEXClass<CataloguesOfContainer, VEXICatalogManager> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  // A name that is not a catalogue's gives null; the second argument plays no part.
  VEXBaseUnknown* OpenCatalogue(const VEXUnicodeString& name, const char*) override {
    return VEXStartUp::IsCatalogue(name) ? new Catalogue : nullptr;
  }
};

class AnalysesOfContainer : public VEXClass<AnalysesOfContainer, VEXIAnalysisSelection> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  void Remove(VEXIAnalysedObject* object) override { _objects.RemoveValue(VEXBaseUnknown_var(object)); }

private:
  VEXListValVEXBaseUnknown_var _objects;
};

class CutsOfContainer : public VEXClass<CutsOfContainer, VEXICutAndPastable> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  // Only what this call appends is counted: one feature with two childless children gives 3,
  // whatever the list held before. What is not in this part is passed over.
  int Extract(VEXListValVEXBaseUnknown_var& features, VEXListValVEXBaseUnknown_var& all, const char*) override {
    const int before = all.Size();
    for (const VEXBaseUnknown_var& feature : features)
      if (VEXSpecObject* root = Own(feature))
        AddTree(*root, all);
    return all.Size() - before;
  }
  int Remove(VEXListValVEXBaseUnknown_var& features, const char*) override {
    int removed = 0;
    // Whether a feature is in the part is asked anew for each one, as removing a father takes its
    // children out too: a father listed before its child counts as 1, in the other order the two
    // count as 2.
    for (const VEXBaseUnknown_var& feature : features)
      if (VEXSpecObject* own = Own(feature)) {
        Container().Remove(*own);
        ++removed;
      }
    return removed;
  }

private:
  VEXPartContainer& Container() const { return static_cast<VEXPartContainer&>(*GetImpl()); }
  VEXSpecObject* Own(const VEXBaseUnknown_var& object) const { // null for what is not, or no longer, in this part
    VEXSpecObject* feature = VEXFeatureOf(object);
    return feature && feature->GetPartContainer() == &Container() ? feature : nullptr;
  }
  static void AddTree(VEXSpecObject& root, VEXListValVEXBaseUnknown_var& all) { // children first
    // A root with the childless children A and B is appended as A, B, root, so whoever goes
    // through the list meets a child before its father.
    for (const VEXISpecObject_var& child : root.GetChildren())
      AddTree(static_cast<VEXSpecObject&>(*child->GetImpl()), all);
    all.Append(VEXBaseUnknown_var(&root));
  }
};

// Both methods go through HandOver, so a document without the container asked for answers with
// E_FAIL and null.
class ContainersOfDocument : public VEXClass<ContainersOfDocument, VEXIContainerOfDocument> {
public:
  static constexpr const char* Extends = "VEXDocument";
  HRESULT GetFeatureContainer(VEXBaseUnknown*& out) override {
    return HandOver(static_cast<VEXDocument*>(GetImpl())->GetPartContainer(), out);
  }
  HRESULT GetGeometryContainer(VEXBaseUnknown*& out) override {
    return HandOver(static_cast<VEXDocument*>(GetImpl())->GetGeoFactory(), out);
  }
};

class RootOfDocument : public VEXClass<RootOfDocument, VEXInit> {
public:
  static constexpr const char* Extends = "VEXDocument";
  VEXBaseUnknown* GetRootContainer(const char* interfaceName) override {
    // The container itself is asked, so that what is bound to it above, such as VEXIPrtContainer,
    // can be reached from the document.
    return static_cast<VEXDocument*>(GetImpl())->GetPartContainer()->Query(interfaceName);
  }
};

class EventsOfDocument : public VEXClass<EventsOfDocument, VEXIDocEvents> {
public:
  static constexpr const char* Extends = "VEXDocument";
  const char* GetUndoRedoEvent() override { return "VEXIDocEvents::UNDO_REDO"; }
  const char* GetPasteEvent() override { return "VEXIDocEvents::PASTE"; }
};

// A new adapter needs its line here, with the interface that it derives from, or nothing in this
// table ties the two together.
const VEXFillDictionary boundToPart[]{
    {LinksOfContainer::MetaObject(), VEXILinkableObject::MetaObject()},
    {PartOfContainer::MetaObject(), VEXIPrtContainer::MetaObject()},
    {CataloguesOfContainer::MetaObject(), VEXICatalogManager::MetaObject()},
    {AnalysesOfContainer::MetaObject(), VEXIAnalysisSelection::MetaObject()},
    {CutsOfContainer::MetaObject(), VEXICutAndPastable::MetaObject()},
    {ContainersOfDocument::MetaObject(), VEXIContainerOfDocument::MetaObject()},
    {RootOfDocument::MetaObject(), VEXInit::MetaObject()},
    {EventsOfDocument::MetaObject(), VEXIDocEvents::MetaObject()},
};

} // namespace
