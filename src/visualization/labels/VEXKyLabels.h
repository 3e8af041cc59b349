#pragma once

#include "VEXAnchorPoint.h"
#include "VEXMathPoint.h"
#include "VEXUnicodeString.h"

class VEXKyScreenFrame;
class VEXRender;

/// The background of a label (1 = opaque): none where the user wants to see through labels.
int VEXKyGetLabelBackground(int wanted);

/// Which point of a text is put beside a figure, when it lies from there in this direction of the screen.
VEXAnchorPoint VEXKyGetAnchorBeside(double toTheRight, double upwards);

/// Writes a label of the usual size, without light.
void VEXKyDrawLabel(VEXRender&, const VEXMathPointf&, const VEXUnicodeString&, VEXAnchorPoint, int background = 1);

/// How wide a label is at most, in millimetres: for what has to hold its figure.
float VEXKyGetWidthOfLabel(const VEXUnicodeString&);

/// An arrow from so far off, in millimetres of the screen, back to the point of the frame.
void VEXKyDrawLeader(VEXRender&, const VEXKyScreenFrame&, const VEXMathVector2Df& offset);
