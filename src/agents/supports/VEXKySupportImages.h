#pragma once

#include "VEX3DBagRep.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXKy3DPixelImageRep.h"

/// The small images beside a picked element that tell whether one thing carries it or several could. What else its
/// owner shows with them stands in the edited part too.
class VEXKySupportImages {
public:
  VEXKySupportImages(); // in the current editor
  VEXKySupportImages(const VEXKySupportImages&) = delete;
  VEXKySupportImages& operator=(const VEXKySupportImages&) = delete;
  ~VEXKySupportImages() { End(); }

  void Show(const VEXMathPoint& inPart, int supports); // without supports it hides them
  void Hide() { Show({}, 0); }
  bool IsShown() const;

  void Add(VEX3DRep*); // which ends with the images
  void SetShown(VEX3DRep*, bool shown);
  void Update(); // after a change of what was added
  void End();

private:
  struct Image {
    VEXVar<VEXPixelImage> pixels;
    VEXVar<VEXKy3DPixelImageRep> rep; // null when its file can't be read
  };
  void Load(Image&, const char* file);
  bool Place(const Image&, const VEXMathPoint&, bool shown);

  Image _one, _several;
  VEXISO_var _set;
  VEXVar<VEX3DBagRep> _bag;
  VEXKy3DISO_var _shown;
};
