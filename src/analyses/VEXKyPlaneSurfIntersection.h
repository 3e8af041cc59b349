#pragma once

#include "VEXCommand.h"
#include "VEXKySetOfPlanes.h"
#include "VEXPCurve.h"

/// The sections of a surface feature by every plane of a set: curves on its surfaces, each with a copy of its plane.
/// All that is handed out is its own and goes with the next update.
class VEXKyPlaneSurfIntersection : public VEXClass<VEXKyPlaneSurfIntersection, VEXCommand> {
public:
  explicit VEXKyPlaneSurfIntersection(VEXISpecObject_var& datum) : _datum(datum) {}
  VEXKyPlaneSurfIntersection(const VEXKyPlaneSurfIntersection&) = delete;
  VEXKyPlaneSurfIntersection& operator=(const VEXKyPlaneSurfIntersection&) = delete;
  ~VEXKyPlaneSurfIntersection() override { RemoveIntersection(); }

  void Update(VEXKySetOfPlanes*); // null: no planes
  void RemoveIntersection();

  const VEXListPtrVEXPCurve* GetCurves() const { return &_curves; }
  const VEXListPtrVEXCurve* GetNewCurves() const { return &_newCurves; } // the same ones
  const VEXListPtrVEXMathPlane* GetPlanesForCurves() const { return &_planesForCurves; }
  int GetNumberOfCurves() const { return _curves.Size(); }
  // Sections are curves: there are no edges.
  const VEXListPtrVEXEdge* GetEdges() const { return &_edges; }
  const VEXListPtrVEXMathPlane* GetPlanesForEdges() const { return &_planesForEdges; }
  int GetNumberOfEdges() const { return _edges.Size(); }
  void GetDatum(VEXISpecObject_var& datum) const { datum = _datum; }

private:
  class Cut;
  struct Knife {
    const VEXMathPlane* asked;
    VEXMathPlane plane; // that of a flat face, where the one asked for hardly misses it
  };
  struct Section {
    const VEXMathPlane* plane;
    double reach; // what runs as near as that is the same, on another face; 0: inside a face
    VEXMathBox box;
  };
  struct Outside { // just beside its face
    const VEXMathPlane* plane;
    VEXTemporary<VEXPCurve> curve;
  };
  void Add(VEXTemporary<VEXPCurve>, const VEXMathPlane*, double reach = 0, bool isOutside = false);
  bool IsKnown(const VEXPCurve*, const VEXMathBox&, const VEXMathPlane*) const;
  bool ReplacePieces(VEXPCurve* whole, const VEXMathBox&, const VEXMathPlane*);
  void TakeBorders(const VEXFace*, const VEXBody*, const std::vector<Knife>&, VEXTopData&);
  void CutSurface(VEXSurface*, const std::vector<Knife>&, VEXTopData&);
  void CutFace(VEXFace*, const std::vector<Knife>&, VEXTopData&);
  void TakeInside(VEXPCurve*, VEXFace*, const VEXMathPlane*, VEXTopData&);

  VEXISpecObject_var _datum;
  std::vector<VEXTemporary<VEXPCurve>> _made;
  VEXListPtrVEXPCurve _curves;
  std::vector<Section> _sections; // what they are, while they are made
  VEXListPtrVEXCurve _newCurves;
  VEXListPtrVEXEdge _edges;
  VEXListPtrVEXMathPlane _planesForCurves, _planesForEdges;
  std::vector<Outside> _outside; // while sections are made
};
using VEXListPtrVEXKyPlaneSurfIntersection = VEXListPtr<VEXKyPlaneSurfIntersection>;
