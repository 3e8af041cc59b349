/*
 * Keeps the options and colour scales of a curvature map and passes on what a mapping finds.
 * Options with an update flag share one function that stores the value, clears the extremes, picks
 * the active levels again and may ask for a new mapping. The main scale is held both as curvatures
 * and as radii, so a change of mode needs no new levels. For a face, the overload for surfaces
 * runs first and gathers the extremes in mutable members; the analysis and the debug dump get them
 * afterwards.
 */
#include "VEXKySurfCurvMap.h"

#include <algorithm>

#include "VEXCell.h"
#include "VEXKySoftwareModifications.h"
#include "VEXQMSDumpTextureCoordinates.h"

namespace {

double Inverse(double value) { return value == 0 ? VEXMathInfinite : 1 / value; }

} // namespace

// Options

template <class T> void VEXKySurfCurvMap::Change(T& option, const T& value, int update, bool isOtherQuantity) {
  // The value kept for vertices that cannot be measured was computed under the old option, so a
  // real change drops it; setting the same value again keeps it.
  if (isOtherQuantity && option != value)
    _lastValid.reset();
  // Stored before the levels are picked, because the option may be _radiusMode itself, which
  // decides between radii and curvatures.
  option = value;
  ResetMinMaxValues();
  InverseValuesIfRadiusMode();
  if (update > 0)
    RequestUpdateMapping();
}

void VEXKySurfCurvMap::SetCurvatureAnalysisType(int quantity, int update) { Change(_quantity, quantity, update, true); }
void VEXKySurfCurvMap::SetRadiusMode(int radii, int update) { Change(_radiusMode, radii, update, true); }
void VEXKySurfCurvMap::SetAbsoluteValueModeAnalysis(int magnitudes, int update) {
  Change(_magnitudes, magnitudes, update, true);
}
void VEXKySurfCurvMap::SetGlobalModeAnalysis(int mode, int update) { Change(_globalMode, mode, update); }
void VEXKySurfCurvMap::SetRadiusAnalysisType(int type, int update) { Change(_radiusType, type, update); }
void VEXKySurfCurvMap::SetLimitedRadius(float radius, int update) { Change(_limitedRadius, radius, update); }

HRESULT VEXKySurfCurvMap::SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) {
  _configuration = configuration;
  // The level is read once, here. This neither clears the extremes nor maps again, so faces
  // already coloured keep their colours until the next mapping.
  _level = static_cast<short>(VEXKyGetLevel(configuration, ModifSurfCurvMap));
  return S_OK;
}

HRESULT VEXKySurfCurvMap::GetSoftwareConfiguration(VEXSoftwareConfiguration*& configuration) const {
  configuration = _configuration;
  return S_OK;
}

void VEXKySurfCurvMap::SetAnalysis(VEXIKySurfCurvAna_var analysis) {
  if (analysis)
    _analysis = analysis;
}

// Levels

void VEXKySurfCurvMap::ChangeValues(int count, double* values, float* textureCoordinates, int kind, int update) {
  const bool isMain = kind >= 0 && kind <= 2, isFive = kind == 3 || kind == 4;
  count = std::clamp(count, 0, isFive ? FiveLevels : MostLevels);
  // The main scale takes its new count even when no values come with it; the return below then
  // leaves levels and extremes as they were.
  if (!isFive)
    _levelCount = count;
  if (!values || (!isMain && !isFive))
    return;
  if (textureCoordinates)
    std::copy_n(textureCoordinates, count, isFive ? _fiveCoordinates.begin() : _coordinates.begin());
  if (isFive)
    std::copy_n(values, count, _fiveRadii.begin());
  else {
    std::copy_n(values, count, _radiusMode ? _radii.begin() : _curvatures.begin());
    // Inverting turns the order round, so the other array is filled from its end to keep rising
    // levels rising: radii 1, 2, 4 give curvatures 0.25, 0.5, 1. A level of 0 becomes
    // VEXMathInfinite.
    std::transform(values, values + count, std::reverse_iterator((_radiusMode ? _curvatures : _radii).begin() + count),
                   Inverse);
    InverseValuesIfRadiusMode();
  }
  ResetMinMaxValues();
  if (update > 0)
    RequestUpdateMapping();
}

void VEXKySurfCurvMap::InverseValuesIfRadiusMode() {
  // Nothing is inverted here: the array that fits the mode is copied, up to _levelCount, into the
  // levels used for colouring.
  std::copy_n(_radiusMode ? _radii.begin() : _curvatures.begin(), _levelCount, _active.begin());
}

// Extremes

void VEXKySurfCurvMap::ResetMinMaxValues() { _extremes = Extremes(); }

int VEXKySurfCurvMap::CompareWithMinMax(double value, const VEXMathDirection& direction, const VEXMathPoint& point,
                                        double firstCurvature, double secondCurvature) {
  // The caller passes a curvature, while the extremes are held in the unit shown. A curvature of
  // 0.5 is compared as radius 2.
  if (_quantity == SmallestRadius || _radiusMode)
    value = Inverse(value);
  // Both tests come before either extreme changes, so the first value after a reset becomes
  // minimum and maximum at once. An equal value counts too and moves the place.
  const bool isExtreme[] = {value <= _extremes.minimum, value >= _extremes.maximum};
  for (int end = 0; end < 2; ++end)
    if (isExtreme[end]) {
      (end ? _extremes.maximum : _extremes.minimum) = value;
      _places.points[end] = point;
      _places.normals[end] = direction;
      _places.first[end] = firstCurvature;
      _places.second[end] = secondCurvature;
    }
  CompareSigned(value);
  return isExtreme[0] || isExtreme[1];
}

void VEXKySurfCurvMap::LocateMinMax(double& min, double& max, VEXMathPoint& minPoint, VEXMathPoint& maxPoint,
                                    VEXMathDirection& minDirection, VEXMathDirection& maxDirection,
                                    double* firstCurvatures, double* secondCurvatures) const {
  min = _extremes.minimum, max = _extremes.maximum;
  minPoint = _places.points[0], maxPoint = _places.points[1];
  minDirection = _places.normals[0], maxDirection = _places.normals[1];
  std::copy_n(_places.first, 2, firstCurvatures);
  std::copy_n(_places.second, 2, secondCurvatures);
}

// Faces

void VEXKySurfCurvMap::ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals,
                                                 int normalCount, const float* uvs, int uvCount,
                                                 float* textureCoordinates, const VEXBaseUnknown* object) const {
  const VEXFace_var face(object ? object->GetImpl() : nullptr);
  VEXQMSDumpTextureCoordinates dump;
  // Without a face, a surface or vertices the coordinates stay untouched, but the analysis still
  // hears the extremes gathered so far.
  if (VEXSurface* surface = face && uvCount > 0 ? face->GetSurface() : nullptr) {
    ComputeTextureCoordinates(vertices, vertexCount, normals, normalCount, uvs, uvCount, textureCoordinates, surface);
    dump.SetTextureCoordinates(textureCoordinates, vertices, uvCount, face);
  }
  if (_analysis && _quantity != Convexity) {
    _analysis->SetSignedExtremeValues(_extremes.largestNegative, _extremes.smallestNegative, _extremes.smallestPositive,
                                      _extremes.largestPositive);
    _analysis->SetMinMaxLocations(_extremes.minimum, _extremes.maximum, _places.points[0], _places.points[1],
                                  _places.normals[0], _places.normals[1], _places.first, _places.second);
    dump.SetDisplayMinMaxValues(_extremes.minimum, _extremes.maximum);
  }
  dump.Dump();
}
