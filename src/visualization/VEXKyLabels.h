#pragma once

#include "VEXAnchorPoint.h"
#include "VEXMathPoint.h"
#include "VEXUnicodeString.h"

class VEXRender;

/// The background of a label (1 = opaque): none where the user wants to see through labels.
int VEXKyGetLabelBackground(int wanted);

/// Which point of a text is put beside a figure, when it lies from there in this direction of the screen.
VEXAnchorPoint VEXKyGetAnchorBeside(double toTheRight, double upwards);

/// Writes a label of the usual size, without light.
void VEXKyDrawLabel(VEXRender&, const VEXMathPointf&, const VEXUnicodeString&, VEXAnchorPoint, int background = 1);
