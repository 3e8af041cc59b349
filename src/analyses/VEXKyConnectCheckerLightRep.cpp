/*
 * Turns each measured value into a text with its unit and passes it to the labels. Every setter
 * goes through _labels.Change, which puts the labels back into place, applies the change and then
 * lets the views follow.
 */
#include "VEXKyConnectCheckerLightRep.h"

#include "VEXKyPercentText.h"
#include "VEXKyUnitServices.h"

void VEXKyConnectCheckerLightRep::Write(VEXKyCCKLightRep::Kind kind, const VEXUnicodeString& text,
                                        const VEXMathPoint* point) {
  // The lambda refers to the arguments of this call, so Change has to run it at once, as it does.
  _labels.Change([&](VEXKyCCKLightRep& rep) { rep.SetText(kind, text, point); });
}

void VEXKyConnectCheckerLightRep::SetDistance(double distance, VEXMathPoint* point) {
  VEXUnicodeString text;
  GetLengthInCurrentUnit(distance, text, VEXKyWithUnitSuffix); // a plain number where units are unknown
  Write(VEXKyCCKLightRep::Distance, text, point);
}

void VEXKyConnectCheckerLightRep::SetAngle(double angle, VEXMathPoint* point) {
  VEXUnicodeString text;
  GetAngleInCurrentUnit(angle, text, VEXKyWithUnitSuffix);
  Write(VEXKyCCKLightRep::Angle, text, point);
}

void VEXKyConnectCheckerLightRep::SetCurvature(double curvature, VEXMathPoint* point) {
  // Percent depends on no unit setting, so the sign is added by hand.
  Write(VEXKyCCKLightRep::Curvature, VEXKyPercentText(curvature) + "%", point);
}

void VEXKyConnectCheckerLightRep::SetType(VEXKyCCKLightType type) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetType(type); });
}

void VEXKyConnectCheckerLightRep::SetDisplay(int mask) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetDisplay(mask); });
}

void VEXKyConnectCheckerLightRep::SetVisibility(int visibility) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetVisibility(visibility); });
}
