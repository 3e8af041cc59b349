#include "VEX3DCompass.h"

#include "VEXEventScope.h"
#include "VEXMouseMovement.h"
#include "VEXViewer.h"

namespace {

VEXMathLine MouseLine(VEXViewer& viewer, const VEXMathPoint2Df& pixel) {
  float width, height;
  viewer.GetGraphicSize(width, height);
  return viewer.GetMain3DViewpoint()
      ->GetProjector(width, height, viewer.GetMMInSupportUnit())
      .GetMouseLine(pixel.x, pixel.y, 1, 2);
}

VEXMathAxis Moved(const VEXMathAxis& axis, int mode, const VEXMathLine& from, const VEXMathLine& to) {
  const VEXMathPoint origin = axis.GetOrigin();
  VEXMathDirection directions[] = {axis.GetFirstDirection(), axis.GetSecondDirection(), axis.GetThirdDirection()};
  const VEXMouseMovement hand(origin, from, to);
  VEXMathVector way;
  if (mode >= 2 && mode <= 4)
    way = directions[mode - 2] * hand.Along(directions[mode - 2]);
  else if (mode >= 5 && mode <= 7)
    way = hand.In(directions[(mode - 3) % 3]);
  else if (mode >= 9 && mode <= 11) {
    const VEXMathDirection about = directions[mode - 9];
    const double angle = hand.About({origin, about});
    for (VEXMathDirection& direction : directions)
      direction = VEXMathVector(direction).Rotate(about, angle);
  }
  return {origin + way, directions[0], directions[1], directions[2]};
}

} // namespace

const char* VEX3DCompass::GetEventName(int bit) {
  switch (bit) {
  case StateChanged:
    return "VEXI3DCompass::STATE";
  case LookChanged:
    return "VEXI3DCompass::LOOK";
  case SniffAsked:
    return "VEXI3DCompass::SNIFF_REQUEST";
  case Moved:
    return "VEXI3DCompass::POSITION";
  default:
    return nullptr;
  }
}

void VEX3DCompass::SetPlaneIndex(int index) {
  if (index >= 0 && index <= 2)
    Set(_plane, index, Moved);
}

void VEX3DCompass::GetPlane(VEXMathPlane& plane) {
  const VEXMathDirection directions[] = {_axis.GetFirstDirection(), _axis.GetSecondDirection(),
                                         _axis.GetThirdDirection()};
  plane = VEXMathPlane(_axis.GetOrigin(), directions[_plane], directions[(_plane + 1) % 3]);
}

void VEX3DCompass::UserDrag(int mode, const VEXMathPoint2Df& from, const VEXMathPoint2Df& to, int moves) {
  VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (!viewer)
    return;
  const VEXMathAxis start = _axis;
  const VEXMathLine grabbed = MouseLine(*viewer, from);
  for (int i = 1; i <= moves; ++i) {
    const VEXEventScope event;
    const float part = static_cast<float>(i) / static_cast<float>(moves);
    const VEXMathLine next = MouseLine(*viewer, {from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part});
    if (mode != 12)
      SetPosition(::Moved(start, mode, grabbed, next));
  }
}
