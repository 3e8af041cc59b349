#pragma once

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <TopTools_DataMapOfShapeShape.hxx>
#include <TopoDS_Shape.hxx>
#include <gp_Trsf.hxx>

#include <climits>
#include <functional>
#include <unordered_map>
#include <unordered_set>

/// Builds shapes anew, once each, so that what is shared stays shared. Locations are worked into the geometry; one copy
/// serves all faces of a surface. Pieces that the kernel wraps (trimmed, Bezier) become what they stand for.
class VEXShapeCopier {
public:
  enum class Geometry { Keep, Copy }; // Keep: new cells on the same geometry, wherever it need not move

  explicit VEXShapeCopier(Geometry geometry, const gp_Trsf& move = gp_Trsf()) : _geometry(geometry), _move(move) {}

  /// Faces on a surface get another one with the same parameters.
  void Replace(const Handle(Geom_Surface) & from, const Handle(Geom_Surface) & to) {
    _surfaces.emplace(Placed<Geom_Surface>{from, TopLoc_Location()}, to);
  }
  /// Of the faces of this shape only: edges of what was placed many times carry curves for faces at all its places.
  void KeepCurvesOnFaces(const TopoDS_Shape&);
  TopoDS_Shape Copy(const TopoDS_Shape&);
  TopoDS_Shape Find(const TopoDS_Shape&) const; // the copy of a shape met on the way, forward; null otherwise

private:
  void CopyScaled(const TopoDS_Shape&);
  TopoDS_Shape Build(const TopoDS_Shape& located);
  TopoDS_Shape BuildVertex(const TopoDS_Shape&);
  TopoDS_Shape BuildEdge(const TopoDS_Shape&);
  TopoDS_Shape BuildFace(const TopoDS_Shape&);
  Handle(Geom_Surface) Place(const Handle(Geom_Surface) & surface, const TopLoc_Location& at) {
    return Place(surface, at, _surfaces);
  }
  Handle(Geom_Curve) Place(const Handle(Geom_Curve) & curve, const TopLoc_Location& at) {
    return Place(curve, at, _curves);
  }

  template <class Kind> struct Placed {
    Handle(Kind) from;
    TopLoc_Location at;
    bool operator==(const Placed&) const = default;
  };
  struct Hash {
    template <class Kind> std::size_t operator()(const Placed<Kind>& placed) const {
      return std::hash<const void*>()(placed.from.get()) * 31 + static_cast<std::size_t>(placed.at.HashCode(INT_MAX));
    }
  };
  template <class Kind> using Copies = std::unordered_map<Placed<Kind>, Handle(Kind), Hash>;
  template <class Kind> Handle(Kind) Place(const Handle(Kind) & from, const TopLoc_Location&, Copies<Kind>&) const;

  bool IsNeeded(const Handle(Geom_Surface) &, const TopLoc_Location&) const;

  Geometry _geometry;
  gp_Trsf _move;
  TopTools_DataMapOfShapeShape _copies;
  Copies<Geom_Surface> _surfaces;
  Copies<Geom_Curve> _curves;
  std::unordered_set<Placed<Geom_Surface>, Hash> _placesOfFaces;
  std::unordered_set<const Geom_Surface*> _surfacesOfFaces;
};
