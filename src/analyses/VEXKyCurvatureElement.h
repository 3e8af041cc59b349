#pragma once

#include <memory>
#include <optional>

#include "VEXEdge.h"
#include "VEXKyCombManager.h"
#include "VEXKyCurvatureFunctional.h"

/// Ends a command that somebody owns, when the event under way is over.
struct VEXKyEndLater {
  void operator()(VEXCommand* command) const { command->RequestDelayedDestruction(); }
};
template <class Command> using VEXKyOwned = std::unique_ptr<Command, VEXKyEndLater>;

/// A curve of a curvature analysis, with its computation and its comb. Lengths and places run along it: with a run way
/// of -1 from its high limit to its low one.
class VEXKyCurvatureElement {
public:
  void Take(VEXCurve*, VEXEdge*, const VEXCrvLimits&, const VEXKyCurvatureParameters&, const VEXMathPlane*,
            VEXKyCurvatureRunWayDef);
  void Empty(); // what is left can be used again

  VEXCurve* GetCurve() const { return _curve; }
  VEXEdge* GetEdge() const { return _edge; }
  VEXKyCurvatureRunWayDef GetRunWay() const { return _runWay; }
  VEXKyCurvatureFunctional& GetFunctional() const { return *_functional; }

  /// Measured anew only when the curve has changed.
  const VEXMathBox& GetBox();
  double GetLength();

  // The curve's parameters counted along the run from the low limit, from there to the high one
  double GetRunParameter(double parameter) const;
  double GetParameterOfRun(double runParameter) const; // limited to the curve
  double GetParameterAtLength(double length);          // likewise

  VEXKyOwned<VEXKyCombManager> comb;
  int wire = 0; // from 1; 0: none
  unsigned colour = 0x000000FF;
  bool isPlanar = false;
  std::vector<unsigned> quickColours; // of its teeth

private:
  void GetEnds(double& low, double& high) const { _functional->GetExtremityParam(low, high); }
  void Measure();

  VEXCurve_var _curve;
  VEXEdge_var _edge;
  VEXKyCurvatureRunWayDef _runWay = VEXKyCurvatureForward;
  std::unique_ptr<VEXKyCurvatureFunctional> _functional;
  std::optional<std::uint64_t> _measuredAt; // change of the curve
  std::optional<double> _length;
  VEXMathBox _box;
};
