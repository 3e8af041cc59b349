#pragma once

#include <functional>
#include <map>

#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"

/// Copies of cells and domains, with the way from each source to its copy. What is shared stays shared.
class VEXCellCopies {
public:
  explicit VEXCellCopies(VEXShapeCopier::Geometry geometry, const gp_Trsf& move = gp_Trsf())
      : _copier(geometry, move) {}

  /// Copied faces on a surface get another one with the same parameters.
  void Replace(const Handle(Geom_Surface) & from, const Handle(Geom_Surface) & to) { _copier.Replace(from, to); }
  VEXDomain_var Copy(VEXGeoFactory* into, const VEXDomain*);
  VEXCell_var Copy(VEXGeoFactory* into, const VEXCell*);
  VEXGeometry* Find(const VEXGeometry* source) const; // also of curves, surfaces and points on the way; null otherwise
  const std::vector<std::pair<VEXGeometry_var, VEXGeometry*>>& GetCells() const { return _cells; } // sources and copies
  void Report(VEXHDKJournalList*, const VEXHDKJournalInfo* = nullptr) const; // one creation for each cell

private:
  void CopyTurnedBorders(VEXGeoFactory* into, const VEXCell*);
  void Note(const VEXGeometry* source, VEXGeometry* copy);
  void NoteFace(const VEXFace* source, VEXFace* copy);

  VEXShapeCopier _copier;
  std::map<const VEXGeometry*, VEXGeometry_var> _copies;
  std::vector<std::pair<VEXGeometry_var, VEXGeometry*>> _cells; // in the order of copying
};
