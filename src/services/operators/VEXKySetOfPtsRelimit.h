#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "VEXBody.h"
#include "VEXMathImplicitSystem.h"
#include "VEXRawColl.h"
#include "VEXTopData.h"

/// Keeps those parts of a line on a surface that lie inside a face. The line is given by its parameters, or as a curve.
/// The set of points is the caller's, and is refined and corrected as the line is.
class VEXKySetOfPtsRelimit {
public:
  /// The equation of the line, if there is one, makes its points at the border exact.
  VEXKySetOfPtsRelimit(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXFace*, VEXMathSetOfPointsND*,
                       VEXMathImplicitSystem*, VEXMathIntervalND*);
  VEXKySetOfPtsRelimit(const VEXKySetOfPtsRelimit&) = delete;
  VEXKySetOfPtsRelimit& operator=(const VEXKySetOfPtsRelimit&) = delete;

  void SetFace(VEXFace* face) { _face = face; }
  void SetPoints(VEXMathSetOfPointsND* points) { _points = points; }
  void SetPCurve(VEXPCurve* curve) { _curve = curve; }

  /// Mode 0 keeps everything, 1 the points inside, 2 goes on to the border; 3 lays a curve down as a whole.
  void Run(int mode, const VEXSurface*);
  /// New ones, the caller's: the parameters; their number, then start, from 0, and length of each part.
  void GetResult(VEXSurParam*& params, VEXRawCollint*& blocks);

private:
  struct Block {
    int start, count;
  };
  struct Hit {
    double u, v;
    std::optional<std::array<double, 2>> tangent;
  };
  void RunFromSet(int mode);
  void RunFromCurve();
  void TesselatePCurve(VEXPCurve*, const VEXCrvLimits&);
  void RefineEnds();
  void FindParts();
  void MarkPartsAndHoles();
  double RatioOf(int i) const;
  bool IsInPart(int i) const;
  std::vector<Block> FindBlocks();
  void ReachBorder(std::vector<Block>&);
  std::optional<Hit> FindBorder(int inside, int outside) const;
  void MoveOntoLine(int inside, int outside, Hit&) const;
  void MovePoint(int i, const Hit&);
  VEXSurParam ParamOf(int i) const;
  void Store(const std::vector<Block>&);

  VEXGeoFactory_var _factory;
  VEXTopData _data;
  VEXFace_var _face;
  VEXPCurve* _curve = nullptr;
  VEXMathSetOfPointsND* _points;
  VEXMathImplicitSystem* _equation;
  std::optional<VEXMathIntervalND> _interval;
  const VEXSurface* _surface = nullptr;
  std::vector<std::pair<double, double>> _parts; // of a straight line in the face, as ratios of it
  bool _isStraight = false;
  std::unique_ptr<VEXSurParam[]> _params;
  std::unique_ptr<VEXRawCollint> _blocks;
};
