#pragma once

#include <map>
#include <optional>

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// How the results of a projection hang together.
using VEXHybProjectionContext = int;

/// Puts points and wires onto another body: along its normals, where the nearest place of the whole body counts, or
/// along a direction to both sides, where all places of faces count and the nearest of a wire. What touches becomes one
/// wire; pieces shorter than the resolution do not count. Null when nothing gets there, and for faces.
class VEXHybProject : public VEXTopOperator {
public:
  VEXHybProject(VEXGeoFactory*, VEXTopData*, VEXBody* what, VEXBody* onto, const VEXMathDirection* = nullptr);
  ~VEXHybProject() override;
  void SetMaxDistanceValue(double distance) { _farthest = distance; }      // what is farther off is left out
  void SetCoveredFaces(VEXFace* face) { _covered = face; }                 // only onto this one
  void SetExtrapolationMode(int) {}                                        // nothing goes on beyond its foot
  void SetContext(VEXHybProjectionContext context) { _context = context; } // 2: the nearest result comes first
  int Run() override;
  double GetDistance(const VEXDomain*) const; // from what was projected to a part of the result; -1 for a stranger

protected:
  void Report(VEXHDKJournalList*) override;

private:
  friend VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody*);
  struct Piece; // of the result
  std::vector<VEXFace*> GetFaces() const;
  void ProjectPointOntoWires(VEXVertex*, std::vector<Piece>&) const;
  void ProjectPointOntoFaces(VEXVertex*, std::vector<Piece>&) const;
  void ProjectEdge(VEXEdge*, VEXFace*, std::vector<Piece>&) const;
  void ProjectEdgeOntoFaces(VEXEdge*, std::vector<Piece>&) const;
  bool IsCovered(const VEXEdge*, std::vector<Piece>) const;
  void KeepNearest(const VEXEdge*, std::vector<Piece>&) const;
  std::vector<std::pair<double, double>> FindNearParts(const VEXEdge*, const VEXFace*) const;
  void LayDown();
  void MakePoints(const std::vector<Piece>&, VEXBody*);
  void MakeWires(const std::vector<Piece>&, VEXBody*);

  VEXBody_var _what, _onto;
  VEXFace_var _covered;
  std::optional<VEXMathDirection> _along;
  std::optional<double> _farthest;
  VEXHybProjectionContext _context = 0;
  std::map<const VEXDomain*, double> _distances;
  VEXCellHistory _made;
  bool _isLaid = false;
  std::unique_ptr<VEXTopOperator> _laid;
};

VEXHybProject* VEXCreateTopProject(VEXGeoFactory*, VEXTopData*, VEXBody* what, VEXBody* onto,
                                   const VEXMathDirection* = nullptr);

/// Puts wires onto a support that they lie on: the parts inside its faces, with curves on them.
VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory*, VEXTopData*, VEXBody* wire, VEXBody* support);
