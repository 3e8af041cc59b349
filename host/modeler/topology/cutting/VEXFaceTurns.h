#pragma once

#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <gp_Vec2d.hxx>

#include <optional>

/// A face on a surface that closes on itself. It may wind round that more than once, as the crest of a thread does:
/// then the kernel can take an edge across the face to lie a turn beside its place.
class VEXFaceTurns {
public:
  explicit VEXFaceTurns(const TopoDS_Face&); // forward

  /// By how much the curve that an edge has on the surface must move for the edge to lie inside the face, mostly by
  /// nothing. None when it lies beside the face on each turn.
  std::optional<gp_Vec2d> FindShift(const TopoDS_Edge&) const;
  TopoDS_Edge Shift(const TopoDS_Edge&, const gp_Vec2d&) const; // a copy

private:
  bool IsInside(const gp_Pnt2d&) const;

  TopoDS_Face _face;
  double _periods[2] = {}; // 0 without any
  double _low[2] = {}, _high[2] = {};
};
