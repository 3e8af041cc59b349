/*
 * Answers requests for a rep with the one that its VEXKy3DISO holds, and clears both pointers on
 * unreferencing.
 */
#include "VEXKyExt3DVisuISO.h"

#include "VEXKy3DISO.h"

VEXRep* VEXKyExt3DVisuISO::BuildRep() {
  const auto* member = dynamic_cast<VEXKy3DISO*>(GetImpl());
  return _rep = member ? member->GetRep() : nullptr;
}

void VEXKyExt3DVisuISO::UnreferenceRep() {
  _rep = nullptr;
  if (auto* member = dynamic_cast<VEXKy3DISO*>(GetImpl()))
    member->SetRep(nullptr);
}
