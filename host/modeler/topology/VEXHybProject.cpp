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
  VEXLayDownOperator lay(GetFactory(), GetTopData(), _wire, _face ? alone : static_cast<VEXBody*>(_support));
  lay.Run();
  SetResult(lay.GetResult());
  return 0;
}

VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support) {
  return new VEXHybProject(factory, data, wire, support);
}
