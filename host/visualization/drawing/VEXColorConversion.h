#pragma once

// All parts from 0 to 1; the hue runs once round the colours.
void ConvertFloatHSLToFloatRGB(float h, float s, float l, float& r, float& g, float& b);
void ConvertFloatRGBToFloatHSL(float r, float g, float b, float& h, float& s, float& l);
