/*
 * Passes each setting on to the connection labels by handing their Change a small function that
 * applies it to a representation. The lambdas capture their arguments by value, the point only as
 * a pointer, so nothing here copies the point itself or takes ownership of it.
 */
#include "VEXKyCCKLightDisplay.h"

void VEXKyCCKLightDisplay::SetType(VEXKyCCKLightType type) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetType(type); });
}

void VEXKyCCKLightDisplay::SetDistance(double distance, VEXMathPoint* point) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetDistance(distance, point); });
}

void VEXKyCCKLightDisplay::SetAngle(double angle, VEXMathPoint* point) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetAngle(angle, point); });
}

void VEXKyCCKLightDisplay::SetCurvature(double curvature, VEXMathPoint* point) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetCurvature(curvature, point); });
}

void VEXKyCCKLightDisplay::SetDisplay(int mask) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetDisplay(mask); });
}

void VEXKyCCKLightDisplay::SetVisibility(int visibility) {
  _labels.Change([=](VEXKyCCKLightRep& rep) { rep.SetVisibility(visibility); });
}
