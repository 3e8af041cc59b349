/*
 * Loads an image by name from the folders in VEXGraphicPath, or by the bare name if none is found.
 */
#include "VEXKyLoadImage.h"

#include "VEXEnvironment.h"

VEXVar<VEXPixelImage> VEXKyLoadImage(const VEXString& name) {
  const char* folders = VEXGetEnv("VEXGraphicPath");
  const VEXString path = folders ? VEXFindPath(name, folders) : VEXString();
  return VEXVar<VEXPixelImage>::Take(VEXPixelImage::CreateFromFile(path.IsEmpty() ? name : path, 1, 0));
}
