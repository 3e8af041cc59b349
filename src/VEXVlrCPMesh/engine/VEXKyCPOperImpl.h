/*
 * The operator itself: it holds a grid for each mesh, the move that was set and the links it may
 * travel along. SetMove and SetMoveWithLinks store what Run needs. A law is prepared first and
 * then asked for a weight per point, and MoveSelected applies those weights. `_lawInUV` is shared
 * by all meshes of a linked run, so it must be prepared anew for each mesh before its points move.
 */
#pragma once

#include "VEXKyCPChain.h"
#include "VEXKyCPGuide.h"
#include "VEXKyCPLawByPoint.h"
#include "VEXKyCPLawInUV.h"
#include "VEXKyCPOper.h"
#include "VEXKyCPResolution.h"

class VEXKyCPOperImpl : public VEXKyCPOper {
public:
  explicit VEXKyCPOperImpl(VEXKyCPParameters*);

  HRESULT Run() override;
  HRESULT SetGrid(int mesh, const VEXMathGridOfPoints& grid) override { return _grids.Set(mesh, grid); }
  HRESULT SetMove(int mesh, int row, int column, int directionIndex, const VEXMathVector& move) override;
  HRESULT SetMoveWithLinks(int mesh, int row, int column, int directionIndex, const VEXMathVector& move,
                           const VEXListPtrVEXKyCPMeshLinks&, const VEXRawCollint& chain,
                           const VEXRawCollint& lines) override;
  HRESULT RemoveGrid(int mesh) override { return _grids.Remove(mesh); }
  HRESULT Smooth(int mesh, VEXMathGridOfPoints& result) override;
  HRESULT Project(int mesh, int id, const VEXMathPlane&, VEXMathGridOfPoints& result) override;
  HRESULT ApplySymmetry(int mesh, VEXMathGridOfPoints& result) override;
  HRESULT Harmonize(int mesh, VEXMathGridOfPoints& result) override;
  HRESULT ApplyVertexModification(int mesh, const VEXMathGridOfVectors& displacements,
                                  const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result) override;
  HRESULT GetGrid(int mesh, VEXMathGridOfPoints& grid) const override { return _grids.Get(mesh, grid); }
  void SetTension(const double& tension) override;
  void SetMoveVector(const VEXMathVector& move) override { _move = move; }
  // Answers S_OK whatever InsertAt does.
  HRESULT InsertGrid(int mesh, const VEXMathGridOfPoints& grid) override { return _grids.InsertAt(mesh, grid), S_OK; }

private:
  // `hand` is the handled point before the move. `main` has two rows and one column: row 0 for the
  // first end of the selection along the line, row 1 for the last.
  struct Limits { // of what moves
    VEXMathPoint hand;
    VEXMathGridOfPoints main;
  };
  HRESULT RunWithLinks();
  /// Moves the selected points of a mesh by their weights. Each starts from where it was.
  template <class Move> void MoveSelected(int mesh, const VEXKyCPLaw& law, Move move) {
    // Works on a copy that replaces the stored grid only after the loop, so whatever reads
    // `_grids` meanwhile still sees the old points.
    VEXMathGridOfPoints moved = _grids[mesh];
    const VEXKyCPMarks marks(GetParameters(), mesh, moved);
    for (int i = 0; i < moved.GetNbRows(); ++i)
      for (int j = 0; j < moved.GetNbColumns(); ++j)
        if (double weight = 1; marks(i, j)) {
          // The result isn't looked at: a law that sets nothing leaves the weight at 1, the full
          // move.
          law.GetWeight(i, j, weight);
          move(i, j, weight, moved(i, j));
        }
    _grids[mesh] = std::move(moved);
  }
  void MoveByWeight(const VEXKyCPLaw&);
  void FindMainLimits(const VEXKyCPChain&, const VEXKyCPLine&, VEXMathGridOfPoints& limits) const;
  /// Along a line of a mesh and across it, towards the mesh beyond that line.
  void Deform(int mesh, const VEXKyCPLine&, int beyond, const Limits&, const VEXMathVector& by);
  VEXMathGridOfPoints FindCrossLimits(int mesh, const VEXKyCPLine&, int beyond) const;
  /// Holds the borders and does what shall follow each move.
  void Finish(int mesh, const VEXMathGridOfPoints& before);

  // Mesh 0 is none, as meshes count from 1. A row or column of -1 means the whole line.
  int _mesh = 0, _row = 0, _column = 0, _directionIndex = 0;
  VEXMathVector _move;
  double _resolution = VEXKyGetPartResolution();
  VEXKyCPGrids _grids;
  VEXKyCPLawByPoint _lawByPoint;
  VEXKyCPLawInUV _lawInUV;
  VEXListPtrVEXKyCPMeshLinks _links;
  // Holds references to the links that `_links` only points to; both must be set together.
  VEXListVal<VEXKyCPMeshLinks_var> _heldLinks;
  VEXRawCollint _chain, _lines;
};
