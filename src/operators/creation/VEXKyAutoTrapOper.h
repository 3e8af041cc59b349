#pragma once

#include <optional>
#include <vector>

#include "VEX3DBagRep.h"
#include "VEXFace.h"
#include "VEXKyTrapOutline.h"
#include "VEXMathPlane.h"
#include "VEXMathSetOfPointsND.h"

/// Finds the points of a cloud that belong to a face or a surface. Neither of them nor the cloud is owned.
class VEXKyAutoTrapOper {
public:
  /// Mode 1 runs the trap with 5 % each, mode 2 the box.
  VEXKyAutoTrapOper(VEXFace*, VEXMathSetOfPointsND* points, int mode);
  VEXKyAutoTrapOper(VEXSurface*, VEXMathSetOfPointsND* points, int mode);
  VEXKyAutoTrapOper(const VEXKyAutoTrapOper&) = delete;
  VEXKyAutoTrapOper& operator=(const VEXKyAutoTrapOper&) = delete;
  ~VEXKyAutoTrapOper();

  void SetSurface(VEXSurface* surface) { _surface = surface; } // the face goes on telling its limits

  /// The trap: what lies over the face, seen along the normal of its average plane or of the given one. The outline is
  /// widened by a part of its width. What follows behind a gap in the distances from the plane is left out, when the
  /// gap is as large as the given part of the points' diagonal. E_FAIL without points or a plane.
  HRESULT Run(double offsetPercentage, double remotePercentage, VEXMathPlane* = nullptr);
  /// The box round the face and the points nearest to it. The last point comes first.
  void Run2();

  int GetNumberOfPoints() const { return _result ? _result->GetNumberOfPoints() : 0; }
  void GetPointBits(unsigned int* bits) const; // of the trap, 32 points a word, one word more than it takes whole ones
  void GetPoints(VEXMathSetOfPointsND&, int append) const;
  /// What the runs show of their work since a box was run with the variable "VEXMiscPlus" set; the caller's from now
  /// on.
  VEX3DBagRep* GetReps() { return std::exchange(_reps, nullptr); }

private:
  using Samples = std::vector<VEXSurParam>;
  void Start(int mode);
  Samples Spread(int side) const; // over the limits, a row for each u
  bool FindAveragePlane(VEXMathPlane&) const;
  struct Trap {
    VEXKyTrapOutline outline, widened;
  };
  Trap SetTrap(const VEXMathPlane&, double offset) const; // a part of its width
  void DropRemote(std::vector<int>& indices, const VEXMathPlane&, double ratio) const;
  void Keep(const std::vector<int>& indices); // as the result
  void ShowTrap(const VEXMathPlane&, const Trap&) const;
  void ShowBox(const VEXMathPlane&, const VEXMathPointf& low, const VEXMathPointf& high);

  VEXSurface* _surface;
  VEXFace* _face = nullptr;
  VEXMathSetOfPointsND* _points;
  std::optional<VEXMathSetOfPointsND> _result;
  std::vector<unsigned int> _bits;
  VEX3DBagRep* _reps = nullptr;
};
