#include "VEXHybProject.h"

#include "VEXHybIntersect.h"
#include "VEXTemporary.h"

VEXHybProject::VEXHybProject(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support)
    : VEXTopOperator(factory, data), _wire(wire), _support(support) {}

int VEXHybProject::Run() {
  VEXTemporary<VEXBody> alone(_face ? GetFactory()->CreateBody() : nullptr);
  if (_face) {
    VEXDomain* shell = alone->CreateDomain(2);
    shell->AddCell(_face);
    alone->AddDomain(shell);
  }
  VEXTopData silent(GetTopData()->GetSoftwareConfiguration());
  _laid = std::make_unique<VEXLayDownOperator>(GetFactory(), &silent, _wire,
                                               _face ? alone : static_cast<VEXBody*>(_support));
  _laid->Run();
  SetResult(_laid->GetResult());
  return 0;
}

void VEXHybProject::Report(VEXHDKJournalList* journal) { _laid->WriteReport(journal); }

VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support) {
  return new VEXHybProject(factory, data, wire, support);
}
