#pragma once

#include <array>
#include <optional>

#include "VEXIKySurfCurvAna.h"
#include "VEXMappingOperator.h"
#include "VEXMathConstant.h"
#include "VEXSoftwareConfiguration.h"

/// Colours surfaces by how they bend. For each vertex it measures one of eight quantities and finds its place in a
/// colour scale, whose levels the analysis has given. The extremes of all that was mapped since the last reset go to
/// the analysis after each face.
///
/// Setters with an update flag reset the extremes; a positive flag also maps all faces again.
class VEXKySurfCurvMap : public VEXClass<VEXKySurfCurvMap, VEXMappingOperator> {
public:
  enum Quantity {
    Gaussian = 0,
    Least = 1,          // of the two principal curvatures or radii, by magnitude
    Greatest = 2,       // likewise
    SmallestRadius = 3, // on a scale of five levels
    Convexity = 4,      // in two colours: whether it bends to one side or to both
    PlainGaussian = 5,
    Mean = 6,
    GaussianOnItsOwnScale = 7 // measured as 5
  };
  static constexpr int MostLevels = 36, FiveLevels = 5;

  static void SetDebugMode(int) {}
  int NeedUVMesh() const override { return 1; }

  void SetCurvatureAnalysisType(int quantity, int update);
  int GetCurvatureAnalysisType() const { return _quantity; }
  void SetRadiusMode(int radii, int update); // else curvatures
  int GetRadiusMode() const { return _radiusMode; }
  void SetAbsoluteValueModeAnalysis(int magnitudes, int update);
  void SetAbsoluteExtremaMode(int mode) { _extremaMode = mode; } // 0: levels by value; 1: by magnitude, with signs
  HRESULT SetGreenIsFlatOptionMode(int on) { return _greenIsFlat = on, S_OK; } // what is flat has the middle colour

  // Kept for the analysis
  void SetGlobalModeAnalysis(int mode, int update);
  int GetGlobalModeAnalysis() const { return _globalMode; }
  void SetRadiusAnalysisType(int type, int update);
  int GetRadiusAnalysisType() const { return _radiusType; }
  void SetLimitedRadius(float radius, int update);
  float GetLimitedRadius() const { return _limitedRadius; }

  /// From level 1 on the Gaussian curvature is shown by its root, with its sign.
  HRESULT SetSoftwareConfiguration(VEXSoftwareConfiguration*); // borrowed
  HRESULT GetSoftwareConfiguration(VEXSoftwareConfiguration*& configuration) const;
  HRESULT SetLevelModifSurfCurvOpe(short level) { return _level = level, S_OK; }
  HRESULT GetLevelModifSurfCurvOpe(short& level) const { return level = _level, S_OK; }
  void SetAnalysis(VEXIKySurfCurvAna_var); // null: the former one stays

  /// The levels of the scale and their places in the image. Kind 0 to 2: the main scale, in radii or curvatures as the
  /// mode is; 3 and 4: the five radii.
  void ChangeValues(int count, double* values, float* textureCoordinates, int kind, int update);
  void InverseValuesIfRadiusMode(); // the levels follow the mode

  void ResetMinMaxValues();
  void UpdateLastValidValue(double value) { _lastValid = value; } // a vertex that cannot be measured has it
  int CompareWithMinMax(double value, const VEXMathDirection&, const VEXMathPoint&, double firstCurvature,
                        double secondCurvature); // 1: a new extreme
  /// The arrays get two curvatures each, at the minimum and at the maximum.
  void LocateMinMax(double& min, double& max, VEXMathPoint& minPoint, VEXMathPoint& maxPoint,
                    VEXMathDirection& minDirection, VEXMathDirection& maxDirection, double* firstCurvatures,
                    double* secondCurvatures) const;
  void RequestUpdateMapping() { SendMaterialNotification(1); }

  using VEXMappingOperator::ComputeTextureCoordinates;
  void ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals, int normalCount,
                                 const float* uvs, int uvCount, float* textureCoordinates,
                                 const VEXBaseUnknown* face) const override;
  void ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals, int normalCount,
                                 const float* uvs, int uvCount, float* textureCoordinates,
                                 VEXSurface*) const override; // the analysis hears nothing

private:
  struct Levels;
  struct Extremes { // of all that was mapped
    double minimum = VEXMathInfinite, maximum = -VEXMathInfinite;
    double largestNegative = -VEXMathInfinite, smallestNegative = VEXMathInfinite;
    double smallestPositive = VEXMathInfinite, largestPositive = -VEXMathInfinite;
  };
  struct Places { // of the minimum and the maximum
    VEXMathPoint points[2];
    VEXMathDirection normals[2] = {VEXMathDirection(1, 0, 0), VEXMathDirection(1, 0, 0)};
    double first[2] = {}, second[2] = {}; // principal curvatures
  };
  struct Vertices { // of the last face: one that is dragged comes again at each move
    std::vector<double> first, second, values;
    std::vector<VEXMathVector> normals;
  };
  struct Found { // vertices of a face that are the new extremes; -1: none
    int minimum = -1, maximum = -1;
  };
  template <class T> void Change(T& option, const T& value, int update, bool isOtherQuantity = false);

  // VEXKySurfCurvMapValues.cpp
  void Measure(const float* normals, int normalCount, const float* uvs, int count, VEXSurface*, Found&) const;
  double ValueOf(double k1, double k2) const;
  void Compare(int vertex, double value, double k1, double k2, Found&) const;
  void CompareSigned(double value) const;

  // VEXKySurfCurvMapLevels.cpp
  void FindPlaces(const std::vector<double>& values, float* textureCoordinates) const;
  Levels GetLevels() const;
  float PlaceOf(double value, const Levels&) const;
  bool SnapToLevels(double& value, const Levels&) const; // true: it is as good as the first one
  float PlaceByValue(double value, const Levels&) const;
  float PlaceByMagnitude(double value, const Levels&) const;
  float PlaceAcrossZero(double value, const Levels&, int first, int last, double lowest, double highest) const;
  float PlaceOfRadius(float radius, const Levels&) const;

  VEXIKySurfCurvAna_var _analysis;
  int _quantity = Gaussian, _radiusMode = 0, _magnitudes = 0, _extremaMode = 0, _greenIsFlat = 0;
  int _globalMode = 0, _radiusType = 0;
  float _limitedRadius = 5;
  VEXSoftwareConfiguration* _configuration = nullptr;
  short _level = 0;

  using Values = std::array<double, MostLevels>;
  static constexpr Values Ones() {
    Values values{};
    for (double& value : values)
      value = 1;
    return values;
  }
  int _levelCount = MostLevels;
  Values _curvatures = Ones(), _radii = Ones(), _active = Ones();
  std::array<float, MostLevels> _coordinates{};
  std::array<double, FiveLevels> _fiveRadii{};
  std::array<float, FiveLevels> _fiveCoordinates{};

  mutable std::optional<double> _lastValid;
  mutable Extremes _extremes;
  mutable Places _places;
  mutable Vertices _vertices;
};
