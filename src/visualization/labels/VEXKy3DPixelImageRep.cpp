/*
 * Keeps one image primitive and the bounding sphere that goes with it. Both forms of Modify pass
 * through Place, which forwards their arguments to the primitive and then measures it anew. The
 * other methods hand their call on to the primitive and do nothing when none is held.
 */
#include "VEXKy3DPixelImageRep.h"

template <class... Placement> void VEXKy3DPixelImageRep::Place(const Placement&... placement) {
  // A held primitive is changed in place, so its caption and arrow outlast a move; a new one
  // starts without them.
  if (auto* image = Get<VEXKy3DPixelImageGP>())
    image->Modify(placement...);
  else
    Hold(new VEXKy3DPixelImageGP(placement...));
  // Asked for again, as Hold may just have put it there.
  const auto* image = Get<VEXKy3DPixelImageGP>();
  VEXMathPoint location;
  image->GetLocation(location);
  // The sphere has no size in the model; the reach counts in millimetres of the screen, and is
  // right only after the new placement is in.
  VEX3DBoundingSphere around(VEXMathPointf(location), 0, image->GetReach());
  around.SetState(2);
  SetBoundingElement(around);
}

void VEXKy3DPixelImageRep::Modify(const VEXMathPoint& location, const VEXPixelImage* image, int toTheRight,
                                  int upwards) {
  Place(location, image, toTheRight, upwards);
}

void VEXKy3DPixelImageRep::Modify(const VEXMathPoint& location, const VEXPixelImage* image, const VEXMathDirection* way,
                                  int length) {
  Place(location, image, way, length);
}

void VEXKy3DPixelImageRep::SetText(const VEXString& catalogue, const VEXString& key, VEXKyTextPosition position,
                                   int background) {
  if (auto* image = Get<VEXKy3DPixelImageGP>())
    image->SetText(catalogue, key, position, background);
}

void VEXKy3DPixelImageRep::SetText(const VEXUnicodeString& text, VEXKyTextPosition position, int background) {
  if (auto* image = Get<VEXKy3DPixelImageGP>())
    image->SetText(text, position, background);
}

void VEXKy3DPixelImageRep::ShowArrow(unsigned char show) {
  if (auto* image = Get<VEXKy3DPixelImageGP>())
    image->ShowArrow(show);
}

void VEXKy3DPixelImageRep::GetLocation(VEXMathPoint& location) const {
  if (const auto* image = Get<VEXKy3DPixelImageGP>())
    image->GetLocation(location);
}
