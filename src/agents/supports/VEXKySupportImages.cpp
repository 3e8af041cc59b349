/*
 * Keeps two images in one bag that hangs in the current editor's set, and shows one of them, or
 * none, by the number of supports. Place reports whether the view has changed, so that Show
 * updates it only then. Representations added by the owner share the bag, and End takes everything
 * down together.
 */
#include "VEXKySupportImages.h"

#include "VEXKyModelServices.h"
#include "VEXKyShowInPart.h"
#include "VEXKyShownHandle.h"

namespace {
constexpr int ToTheRight = -3, Upwards = 3;
}

VEXKySupportImages::VEXKySupportImages()
    : _set(VEXKyShownHandle::GetCurrentSet()), _bag(new VEX3DBagRep),
      _shown(VEXKy3DISO_var::Take(new VEXKy3DISO(_bag))) {
  Load(_one, "I_OneSupportElement.bmp");
  Load(_several, "I_AmbiguouslySupported.bmp");
  if (_set)
    _set->AddElement(_shown);
}

void VEXKySupportImages::Load(Image& image, const char* file) {
  image.pixels = VEXVar<VEXPixelImage>::Take(VEXPixelImage::CreateFromFile(FindImagePath(file, VEXKyPlainIcon), 1, 0));
  // A file that can't be used leaves the representation null, and Place then passes over this
  // image.
  if (!image.pixels || image.pixels->ChangeFormat(3) != 0)
    return;
  image.pixels->SetTransparency(0);
  image.rep = new VEXKy3DPixelImageRep({}, image.pixels, ToTheRight, Upwards);
  image.rep->SetPickMode(1);
  image.rep->SetShowFreeMode(1);
  // Here 1 means hidden, so the image waits for the first Show.
  image.rep->SetShowMode(1);
  _bag->AddChild(image.rep);
}

/// Whether this changes what is seen.
bool VEXKySupportImages::Place(const Image& image, const VEXMathPoint& point, bool shown) {
  if (!image.rep || (!shown && image.rep->IsHidden()))
    return false;
  // A shown image is moved even if it was visible already, since the point may be another one.
  if (shown)
    image.rep->Modify(point, image.pixels, ToTheRight, Upwards);
  image.rep->SetShowMode(!shown);
  return true;
}

void VEXKySupportImages::Show(const VEXMathPoint& inPart, int supports) {
  // Both calls must run, so they stand before the test: going from one support to three hides the
  // first image and shows the second. With 0 both are hidden.
  const bool one = Place(_one, inPart, supports == 1), several = Place(_several, inPart, supports > 1);
  if (one || several)
    Update();
}

bool VEXKySupportImages::IsShown() const {
  return (_one.rep && !_one.rep->IsHidden()) || (_several.rep && !_several.rep->IsHidden());
}

void VEXKySupportImages::Add(VEX3DRep* rep) {
  if (_bag)
    _bag->AddChild(rep);
}

void VEXKySupportImages::SetShown(VEX3DRep* rep, bool shown) {
  // It is already as asked, or there is nothing to show.
  if (!rep || rep->IsHidden() == !shown)
    return;
  rep->SetShowMode(!shown);
  Update();
}

void VEXKySupportImages::Update() {
  VEXKyShowInPart(_bag);
  if (_set)
    _set->UpdateElement(_shown);
}

void VEXKySupportImages::End() {
  // The destructor calls this too, so a second run must find nothing to do.
  if (!_shown)
    return;
  if (_set)
    _set->RemoveElement(_shown);
  _shown = nullptr;
  _bag->Destroy();
  _bag = nullptr;
  // Without representations Place returns false, so a later Hide doesn't touch the bag that is
  // gone.
  _one = _several = {};
}
