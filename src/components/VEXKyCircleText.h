#pragma once

#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyLoneCandidate.h"
#include "VEXKyShownHandle.h"

/// One of the texts round a point that people are asked to choose from. It can be hovered and clicked; its owner
/// listens to the handle. It ends with its owner.
class VEXKyCircleText {
public:
  VEXKyCircleText(VEXCommand* owner, const VEXISO_var&, const VEXString& name, const VEXMathPoint& inPart,
                  const VEXUnicodeString&, const VEXKyCirclePlace&, int shift, unsigned color);
  VEXKyCircleText(const VEXKyCircleText&) = delete;
  VEXKyCircleText& operator=(const VEXKyCircleText&) = delete;
  ~VEXKyCircleText();

  VEXKy3DVisuHandle* GetHandle() const { return _handle.Get(); }
  void Show() { _handle.Show(); } // once its owner listens
  void SetHighlighted(bool);
  void SetHidden(bool);

private:
  VEXVar<VEXKy3DAnnotationTextRep> _text;
  VEXKyShownHandle _handle;
};

/// Numbers texts that are the same.
void VEXKyTellApart(std::vector<VEXUnicodeString>&);
