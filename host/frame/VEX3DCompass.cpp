#include "VEX3DCompass.h"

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
