/*
 * Lets a VEXKy3DISO be used as a container of reps, through an adapter that the dictionary creates
 * and that reads and replaces the rep of the member.
 */
#include "VEXKy3DISO.h"

#include "VEXFillDictionary.h"
#include "VEXIKyRepsContainer.h"

namespace {

class BagOfMember : public VEXTIE<VEXIKyRepsContainer, VEXKy3DISO> {
public:
  using VEXTIE::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* member) { return new BagOfMember(member); }
  // Null also where the member shows a rep that is no bag.
  VEX3DBagRep* GetBagRep() override { return dynamic_cast<VEX3DBagRep*>(Self()->GetRep()); }
  void SetBagRep(VEX3DBagRep* bag) override { Self()->SetRep(bag); }
};
const VEXFillDictionary boundBag(VEXKy3DISO::MetaObject(), VEXIKyRepsContainer::MetaObject(), &BagOfMember::Create);

} // namespace
