#pragma once

#include "VEXCellHistory.h"

/// Puts wires into faces whose surfaces carry curves of their edges already: cut at the borders in (u, v), without the
/// kernel, since previews do it at each mouse move.
class VEXWiresInFaces {
public:
  VEXWiresInFaces(VEXGeoFactory*, const VEXBody* wires, const std::vector<VEXFace*>&);
  /// Whether all of the wires lies there. What does not may lie in other faces.
  bool IsAll() const { return _isAll; }
  bool HasAllCurves() const { return _hasAllCurves; } // each edge has one on a surface of these faces
  /// One domain for each part that hangs together; null without any.
  VEXBody* MakeBody(VEXCellHistory&) const;

private:
  struct Part {
    VEXEdge* edge;
    VEXPCurve* on;
    double low, high;
    bool isForward; // along the wire, not against the parameters
    VEXMathPoint GetEnd(bool last) const { return on->EvalPoint({last == isForward ? high : low, 0, 0}); }
  };
  using Chain = std::vector<Part>;
  bool Touch(const Part& before, const Part& after) const;
  std::vector<Part> CutEdge(VEXEdge*, bool isForward, const std::vector<VEXFace*>&);
  void Link(const std::vector<Part>&);
  VEXEdge_var MakeEdge(const Part&, VEXVertex* start, VEXVertex* end) const;

  VEXGeoFactory* _factory;
  std::vector<Chain> _chains;
  bool _isAll = true, _hasAllCurves = true;
};
