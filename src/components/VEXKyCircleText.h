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

  // In millimetres of the screen, to the right and upwards.
  struct Box {
    double left, right, low, high;
  };
  Box GetBox(double pixelsInMillimetre) const; // at its own place round the point, with what can be clicked
  void SetMoved(const VEXMathVector2D&);       // from its own place
  const VEXMathPoint& GetPoint() const { return _point; }

private:
  VEXMathVector2D GetOffset() const { return VEXMathVector2D(_place.direction) * _shift; }

  const VEXMathPoint _point; // in the part
  const VEXKyCirclePlace _place;
  const int _shift;    // millimetres of the screen
  const double _width; // in pixels
  VEXVar<VEXKy3DAnnotationTextRep> _text;
  VEXKyShownHandle _handle;
};

/// Moves the texts round one point together, as far as they would stand outside of the view.
void VEXKyBringIntoView(const std::vector<VEXKyCircleText*>&);

/// Numbers texts that are the same.
void VEXKyTellApart(std::vector<VEXUnicodeString>&);
