#pragma once

#include "VEXFrFCompositeCurve.h"
#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

class VEXBorderTarget;
struct VEXBorderMatch;
struct VEXBorderSetting;

/// Moves a border of a NURBS surface onto a target, in place, so that the surface goes on from there with the
/// continuity asked for. Each run starts from the surface as it was at creation, or as accepted since, and asks the
/// target anew. A target that cannot be followed within the tolerances of the part is an error, and the surface stays
/// as it was.
class VEXMatchSurface : public VEXGeoOperator {
public:
  ~VEXMatchSurface() override;
  int Run() override;
  /// Several borders of one surface, from its present shape, whatever their order. VEXBorderError if one of them
  /// cannot be matched.
  static void RunTogether(const std::vector<VEXMatchSurface*>&);
  void AcceptResult(); // further runs start from the surface as it is now

  void SetSenseOfTarget(int sense) { _sense = sense; } // 1 along the border, -1 against; 0: as it lies nearer
  void SetContinuity(int order) { _order = order; }    // 0 position, 1 tangency, 2 curvature, 3 one more
  /// What the border across keeps of its own.
  void SetOppositeConstraint(int on, int order) { _opposite = on ? order : 0; }
  void SetDiffusion(int on, unsigned char) { _diffusion = on; } // the rows between give way too
  void SetTransversalDegree(int degree) { _degree = degree; }   // across the border; 0: its own
  void SetAutoHomogenization(int on) { _arcs = on ? 0 : _arcs; }
  void SetHomogenization(int arcs) { _arcs = arcs; } // along the border, at least; without, as many as the target needs

  // How the surface leaves the border. The laws run from 0 at its low end to 1 at its high end.
  void InvertTangency() { _inverted = !_inverted; }
  void SetRatioLaw(VEXLaw* law) { _ratio = law; } // lengths of the cross tangents, against what they were
  /// Turns the cross tangents in the target's tangent plane. A flag of 1 leaves that end unturned.
  void SetAngleLaw(int startFlag, int endFlag, VEXLaw*);
  void SetPlanarConstraint(int type, const VEXMathDirection*); // 2: they keep to their planes through the direction
  /// The cross tangents at both ends of the border, before the angle law turns them, and their lengths.
  void GetReferenceDirections(VEXMathDirection directions[2], double lengths[2]) const;

protected:
  VEXMatchSurface(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXPLine* border);
  virtual std::unique_ptr<VEXBorderTarget> MakeTarget(const VEXBorderSetting&) const = 0;
  static std::unique_ptr<VEXBorderTarget> Follow(const VEXCurve*, const VEXCrvLimits&, const VEXBorderSetting&);

  bool _keepsDirection = false;
  int _ratioEnd = 0;
  VEXVar<VEXLaw> _ratio;

private:
  VEXBorderMatch GetMatch() const;
  VEXBorderSetting GetSetting() const;

  VEXGeoFactory* _factory;
  VEXPLine_var _border;
  VEXNurbsSurface_var _surface;
  VEXKernelRef _source;
  struct Prepared;
  std::unique_ptr<Prepared> _prepared; // by the last run
  int _order = 0, _opposite = 0, _diffusion = 0, _degree = 0, _arcs = 0;
  int _sense = 0;
  bool _inverted = false;
  VEXVar<VEXLaw> _angle;
  int _angleFlags[2] = {1, 1};
  int _planar = 0;
  VEXMathDirection _planarDirection;
};
