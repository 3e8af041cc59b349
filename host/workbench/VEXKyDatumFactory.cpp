/*
 * Makes, updates and removes datums: features that are marked as such and get a ready body. A body
 * that is handed in goes through BodyFor, which clones it only when it belongs to another factory.
 * A body taken from another feature goes through CopyOf, which clones it each time and writes a
 * journal that SetBody receives along with it.
 */
#include "VEXCloneManager.h"
#include "VEXDocument.h"
#include "VEXFeatureOf.h"
#include "VEXFeatureTypes.h"
#include "VEXFillDictionary.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIPHKFactory.h"
#include "VEXKyContainerFactory.h"

namespace {

class VEXKyDatumFactory : public VEXKyContainerFactory<VEXKyDatumFactory, VEXIKyDatumFactory> {
public:
  VEXIContainer_var GetContainer() override { return VEXIContainer_var(&Container()); }

  VEXISpecObject_var CreatePoint(const VEXMathPoint& point) override {
    const VEXIPqxParmFactory_var parms(&Container());
    // Points come in millimetres, while parameters are made in metres: 25 becomes 0.025.
    const auto length = [&](double millimetres) { return parms->CreateLength("", millimetres / 1000); };
    return VEXIPHKFactory_var(&Container())->CreatePoint(length(point.x), length(point.y), length(point.z));
  }

  VEXISpecObject_var CreateDatum(const VEXUnicodeString& name, VEXBody* body, int, int) override {
    return MakeDatum(name, body, nullptr);
  }

  VEXISpecObject_var CreateDatum(const VEXUnicodeString& name, const VEXISpecObject_var& like) override {
    VEXHDKJournalList journal;
    // The copy is made before MakeDatum is entered, so the journal is filled by the time SetBody
    // gets it.
    return MakeDatum(name, CopyOf(like, journal), &journal);
  }

  HRESULT UpdateDatum(const VEXISpecObject_var& datum, VEXBody* body, int, int, unsigned char& changed) override {
    changed = 0;
    if (!datum)
      return E_INVALIDARG;
    // Read before anything is touched: the caller learns of a change only by comparing the stamp
    // afterwards.
    const int stamp = datum->GetUpdateStamp();
    // Without a new body, or with the one it already has, the datum is only told that its geometry
    // has changed.
    if (body && body != VEXFeatureOf(datum)->GetBody())
      VEXFeatureOf(datum)->SetBody(BodyFor(VEXFeatureOf(datum)->GetPartContainer(), body));
    else
      VEXFeatureOf(datum)->GeometryChanged();
    changed = datum->GetUpdateStamp() != stamp;
    return S_OK;
  }

  HRESULT UpdateDatum(const VEXISpecObject_var& datum, const VEXISpecObject_var& from, int, int) override {
    VEXHDKJournalList journal;
    // Without a datum nothing is copied, and without a copy the datum keeps its body.
    VEXBody* body = datum ? CopyOf(from, journal) : nullptr;
    if (!body)
      return E_FAIL;
    VEXFeatureOf(datum)->SetBody(body, &journal);
    return S_OK;
  }

  HRESULT Delete(const VEXISpecObject_var& datum) override { return RemoveFeature(datum); }

private:
  VEXISpecObject_var MakeDatum(const VEXUnicodeString& name, VEXBody* body, const VEXHDKJournalList* journal) const {
    // Tested before the feature is created, so that a failure leaves no empty one behind. The
    // result is null then.
    if (!body || !Container().GetDocument())
      return {};
    const VEXSpecObject_var datum = Container().Create(VEXFeatureTypes::Datum(), name);
    datum->isDatum = 1;
    datum->SetBody(BodyFor(&Container(), body), journal);
    return VEXISpecObject_var(datum);
  }

  /// A body of another part is copied, since it ends with that part.
  static VEXBody* BodyFor(const VEXPartContainer* container, VEXBody* body) {
    VEXGeoFactory* factory = container ? container->GetGeoFactory() : nullptr;
    // A body without a container, or one that is at home here already, is used itself and not
    // copied.
    if (!factory || !body->GetContainer() || body->GetContainer() == factory)
      return body;
    VEXCloneManager clone(factory, 0);
    clone.Add(body);
    clone.Run();
    return static_cast<VEXBody*>(clone.ReadImage(body));
  }

  /// A body of its own, so that edits of one leave the other alone.
  VEXBody* CopyOf(const VEXISpecObject_var& like, VEXHDKJournalList& journal) const {
    VEXBody* body = like ? VEXFeatureOf(like)->GetBody() : nullptr;
    if (!body || !Container().GetGeoFactory())
      return nullptr;
    VEXCloneManager clone(Container().GetGeoFactory(), 0);
    clone.Add(body);
    clone.Run();
    // Only after the run is there anything to report.
    clone.WriteReport(&journal);
    return static_cast<VEXBody*>(clone.ReadImage(body));
  }
};

const VEXFillDictionary boundDatums(VEXKyDatumFactory::MetaObject(), VEXIKyDatumFactory::MetaObject());

} // namespace
