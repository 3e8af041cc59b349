/*
 * Adds free borders, segmentation and iso-curves to the display of a body, as far as the user
 * settings turn them on. The three are independent, and each goes into its own bag.
 */
#include "VEXKyPassingAids.h"

#include "VEXKyFeatureDisplay.h"
#include "VEXKyGlobalUserSettings.h"

namespace {

using Settings = VEXKyGlobalUserSettings;

template <class Value> Value Read(Settings* settings, HRESULT (Settings::*getter)(Value&)) {
  // Starts at 0, so a getter that leaves it alone reads as a mode that is off.
  Value value = 0;
  (settings->*getter)(value);
  return value;
}

int CountLines(Settings* settings, HRESULT (Settings::*byOrder)(int&), HRESULT (Settings::*number)(int&)) {
  constexpr int asOrder = -1;
  // The number is read only when the lines don't go by the order; -1 stands for that case, as with
  // an order mode of 1.
  return Read(settings, byOrder) == 1 ? asOrder : Read(settings, number);
}

} // namespace

void VEXKyAddPassingAids(Settings* settings, VEXBody* body, VEX3DBagRep* freeBorders, VEX3DBagRep* segmentation,
                         VEX3DBagRep* isoCurves) {
  if (!settings || !body)
    return;
  const int dimension = body->GetDimension();
  if (Read(settings, &Settings::GetDisplayFreeBordersMode) == 1)
    GenerateFreeBorderRep(freeBorders, dimension, body);
  unsigned colour[3] = {};
  if (Read(settings, &Settings::GetFurtiveDisplaySegmentationMode) == 1) {
    settings->GetFurtiveDisplaySegmentationColor(colour);
    // A body of dimension 1 is marked with a point type, others with a line type.
    unsigned style = Read(settings, dimension == 1 ? &Settings::GetFurtiveDisplaySegmentationPtType
                                                   : &Settings::GetFurtiveDisplaySegmentationLnType);
    int noLines = 0;
    GenerateSegmentationRep(segmentation, dimension, body, noLines, noLines, style, colour);
  }
  // Iso-curves need a surface, so other dimensions skip them whatever the mode. The colour array
  // is filled anew here.
  if (dimension == 2 && Read(settings, &Settings::GetFurtiveDisplayIsoCurvesMode) == 1) {
    settings->GetFurtiveDisplayIsoCurvesColor(colour);
    unsigned style = Read(settings, &Settings::GetFurtiveDisplayIsoCurvesLnType);
    int u =
        CountLines(settings, &Settings::GetFurtiveDisplayIsoCurvesUOrderMode, &Settings::GetFurtiveDisplayIsoCurvesNbU);
    int v =
        CountLines(settings, &Settings::GetFurtiveDisplayIsoCurvesVOrderMode, &Settings::GetFurtiveDisplayIsoCurvesNbV);
    GenerateIsoCurvesRep(isoCurves, body, u, v, style, colour);
  }
}
