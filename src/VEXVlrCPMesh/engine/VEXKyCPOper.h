#pragma once

#include "VEXKyCPMeshLinks.h"
#include "VEXKyCPParameters.h"
#include "VEXMathPlane.h"
#include "VEXRawColl.h"

/// Deforms meshes of control points: spreads the move of one point, row or column over the selected points, and edits
/// them otherwise. It works on its own copies of the meshes, and with what the parameters say.
///
/// Meshes count from 1, rows and columns from 0. Row -1 with a column stands for that whole column, column -1 with a
/// row for that whole row.
class VEXKyCPOper {
public:
  explicit VEXKyCPOper(VEXKyCPParameters* parameters) : _parameters(parameters) {}
  VEXKyCPOper(const VEXKyCPOper&) = delete;
  VEXKyCPOper& operator=(const VEXKyCPOper&) = delete;
  virtual ~VEXKyCPOper() = default;

  virtual HRESULT Run() = 0;                                         // makes the move that was set
  virtual HRESULT SetGrid(int mesh, const VEXMathGridOfPoints&) = 0; // beyond the last mesh it appends
  virtual HRESULT SetMove(int mesh, int row, int column, int directionIndex, const VEXMathVector& move) = 0;
  /// The same where linked meshes go along: the chain of meshes to move and, for each, the mesh across the line or -1.
  virtual HRESULT SetMoveWithLinks(int mesh, int row, int column, int directionIndex, const VEXMathVector& move,
                                   const VEXListPtrVEXKyCPMeshLinks&, const VEXRawCollint& chain,
                                   const VEXRawCollint& lines) = 0;
  virtual HRESULT RemoveGrid(int mesh) = 0; // later ones move down

  // Edits of the selected points. The result is the caller's; the operator's own mesh stays.
  virtual HRESULT Smooth(int mesh, VEXMathGridOfPoints& result) = 0;
  /// Id 15: onto the normal of the plane through its origin, 16: onto the plane.
  virtual HRESULT Project(int mesh, int id, const VEXMathPlane&, VEXMathGridOfPoints& result) = 0;
  virtual HRESULT ApplySymmetry(int mesh, VEXMathGridOfPoints& result) = 0;
  virtual HRESULT Harmonize(int mesh, VEXMathGridOfPoints& result) = 0;

  /// Moves the points of the source, as far as the continuity of the borders lets them go. Nothing happens to the
  /// result when all borders are free.
  virtual HRESULT ApplyVertexModification(int mesh, const VEXMathGridOfVectors& displacements,
                                          const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result) = 0;
  virtual HRESULT GetGrid(int mesh, VEXMathGridOfPoints&) const = 0;
  virtual void SetTension(const double&) = 0;           // of the laws
  virtual void SetMoveVector(const VEXMathVector&) = 0; // another way for the same points

  virtual HRESULT InsertGrid(int mesh, const VEXMathGridOfPoints&) = 0; // this mesh and later ones move up

protected:
  VEXKyCPParameters* GetParameters() const { return _parameters; }

private:
  VEXKyCPParameters_var _parameters;
};

VEXKyCPOper* VEXCreateKyCPOper(VEXKyCPParameters*); // the caller deletes it
