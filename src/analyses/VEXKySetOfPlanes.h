#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXISpecObject.h"
#include "VEXMathPlane.h"
#include "VEXRawColl.h"
#include "VEXTemporary.h"

/// Planes that cut curves, bodies and clouds, in the order in which they were computed. Each update replaces them all.
/// With a factory each one also has a body with a plane face, to be shown and to cut with.
///
/// Parallel planes lie at signed distances along the normal of a reference, from its origin. Modes are 2 for a number
/// of planes and 3 for a step between them; any other makes none, and so does a step that asks for more than 10,000.
class VEXKySetOfPlanes {
public:
  explicit VEXKySetOfPlanes(VEXGeoFactory* factory = nullptr) : _factory(factory) {}
  VEXKySetOfPlanes(const VEXKySetOfPlanes&) = delete;
  VEXKySetOfPlanes& operator=(const VEXKySetOfPlanes&) = delete;

  // Planes and bodies are the set's own, until the next update.
  int GetNumberOfPlanes() const { return static_cast<int>(_planes.size()); }
  VEXMathPlane* GetPlane(int i) const { return _planes[static_cast<std::size_t>(i)].get(); } // from 0
  void GetPlaneBodies(VEXListPtrVEXBody&) const;
  double GetStepBetweenPlanes() const { return _step; } // of the last planes that were spread

  /// At right angles to each curve, where each point is projected onto it.
  void Update(VEXListValVEXISpecObject_var& points, VEXListValVEXISpecObject_var& curves);
  /// The planes of flat faces.
  void Update(VEXListValVEXISpecObject_var& features);
  /// Through each point.
  void Update(VEXListValVEXISpecObject_var& points, const VEXMathPlane& reference);
  /// At right angles to the curves, spread over their whole length.
  void Update(VEXListValVEXISpecObject_var& curves, int mode, double step, int number);
  /// Across bodies and clouds, at multiples of the step.
  void Update(VEXMathPlane& reference, VEXListPtrVEXGeometry&, int mode, double step, int number);
  void Update(VEXMathPlane& reference, VEXListValVEXISpecObject_var&, int mode, double step, int number);
  /// From one distance towards another.
  void Update(VEXMathPlane& reference, double start, double end, int mode, double step, int number);
  /// At right angles to each curve, at these lengths from the end that is nearer to the origin.
  void Update(VEXRawColldouble& lengths, VEXListValVEXISpecObject_var& curves);
  void Update(const VEXMathPlane& reference, VEXRawColldouble& distances);
  /// The reference, then those of the plane faces.
  void Update(const VEXMathPlane& reference, const VEXListValVEXISpecObject_var& features);

private:
  struct Span;
  static std::vector<Span> FindCurves(const VEXListValVEXISpecObject_var&);

  void RemovePlanes();
  void ComputePlaneBodies();
  double GetResolution() const;
  double AsStep(double step) const { return std::abs(step) < GetResolution() ? 0 : step; }
  void Add(const VEXMathPlane& plane) { _planes.push_back(std::make_unique<VEXMathPlane>(plane)); }
  void AddParallel(const VEXMathPlane& reference, double distance);
  void AddFaces(const VEXListValVEXISpecObject_var&);
  void AddAcross(VEXCurve*, const VEXCrvParam&);
  void AddAcross(const Span&, const VEXMathPoint& beside);
  void SpreadAcross(VEXMathPlane& reference, const VEXMathBox&, int mode, double step, int number);

  VEXGeoFactory* _factory;
  std::vector<std::unique_ptr<VEXMathPlane>> _planes;
  std::vector<VEXTemporary<VEXBody>> _bodies;
  double _step = 0;
};
