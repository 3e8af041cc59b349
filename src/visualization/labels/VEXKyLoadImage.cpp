/*
 * An empty search result makes the given name serve as the path itself.
 */
#include "VEXKyLoadImage.h"

#include "VEXKyFindGraphic.h"

VEXVar<VEXPixelImage> VEXKyLoadImage(const VEXString& name) {
  const VEXString path = VEXKyFindGraphic(name);
  return VEXVar<VEXPixelImage>::Take(VEXPixelImage::CreateFromFile(path.IsEmpty() ? name : path, 1, 0));
}
