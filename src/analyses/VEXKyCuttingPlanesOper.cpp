/*
 * Cuts a list of bodies with one cutting body and joins what is left into a single result. For
 * each body Cut intersects, reduces the outcome to wires and merges their edges; Run collects the
 * sections, assembles them and reports on them. The cutting body must be set before Run, which
 * otherwise answers 0 and leaves no result.
 */
#include "VEXKyCuttingPlanesOper.h"

#include "VEXHybIntersect.h"
#include "VEXKySectionBodies.h"
#include "VEXTopBoundary.h"
#include "VEXTopMostContinuousGeoInWireOperator.h"
#include "VEXXHContext.h"

namespace {

class VEXKyCuttingPlanesOperImpl : public VEXKyCuttingPlanesOper {
public:
  using VEXKyCuttingPlanesOper::VEXKyCuttingPlanesOper;
  HRESULT SetCuttingBody(VEXBody* body) override {
    if (body)
      _cuttingBody = body;
    return S_OK;
  }
  HRESULT AddBodyToCut(VEXBody* body) override {
    _bodies.Append(body);
    return S_OK;
  }
  int Run() override;

private:
  VEXTemporary<VEXBody> Cut(VEXBody*, VEXTopData*) const;

  VEXBody_var _cuttingBody;
  VEXListValVEXBody_var _bodies;
};

/// Puts what an operator made of a body in its place; a host error leaves that as it is.
template <class Operator> void Replace(VEXTemporary<VEXBody>& body, Operator* made) {
  const std::unique_ptr<Operator> own(made);
  VEXXHContext::Run([&] {
    own->Run();
    // An operator may answer with the very body it was given; body holds that already, so it is
    // not taken a second time.
    if (own->GetResult() != body)
      body = VEXTemporary<VEXBody>(own->GetResult(), 1);
  });
}

VEXTemporary<VEXBody> VEXKyCuttingPlanesOperImpl::Cut(VEXBody* body, VEXTopData* data) const {
  const std::unique_ptr<VEXHybIntersect> meeting(VEXCreateTopIntersect(GetFactory(), data, _cuttingBody, body));
  // A failed intersection gives a null section, which passes through the steps below untouched and
  // is returned as null.
  VEXTemporary<VEXBody> section(meeting->Run() == 0 ? meeting->GetResult() : nullptr, 1);
  bool isWire = true;
  // One domain that is not of dimension 1 is enough to send the whole section through the boundary
  // operator.
  for (int i = 1; section && i <= section->GetNumberOfDomains(); ++i)
    isWire = isWire && section->GetDomain(i)->GetDimension() == 1;
  if (!isWire) // of a face in a cutting plane its border counts, and of a point nothing
    Replace(section, VEXCreateTopBoundary(GetFactory(), data, section, nullptr, nullptr, 0));
  // Asked again because the boundary step may have left nothing to merge.
  if (section)
    Replace(section, VEXPGMCreateTopMostContinuousGeoInWireOperator(GetFactory(), data, section, _cuttingBody, body));
  return section;
}

int VEXKyCuttingPlanesOperImpl::Run() {
  // The former result goes first, so a run that stops early does not offer an old section.
  SetResult(nullptr);
  VEXTopData data(GetTopData()->GetSoftwareConfiguration()); // steps in between are nobody's news
  if (!data.GetSoftwareConfiguration() || !_cuttingBody)
    return 0;
  std::vector<VEXTemporary<VEXBody>> sections;
  // Each body is cut in a run of its own: an error in one costs its section, and the others are
  // still cut.
  for (VEXBody* body : _bodies)
    VEXXHContext::Run([&] {
      if (VEXTemporary<VEXBody> section = body ? Cut(body, &data) : VEXTemporary<VEXBody>())
        sections.push_back(std::move(section));
    });
  SetResult(VEXKyAssembleSections(GetFactory(), std::move(sections)));
  // The caller's journal hears of the assembled result here, since the steps before it worked with
  // the local data.
  VEXKyReportSections(Result(), GetTopData()->GetJournal());
  return Result() ? 1 : 0;
}

} // namespace

VEXKyCuttingPlanesOper* VEXCreateTopKyCuttingPlanesOp(VEXGeoFactory* factory, VEXTopData* data) {
  return factory && data ? new VEXKyCuttingPlanesOperImpl(factory, data) : nullptr;
}
