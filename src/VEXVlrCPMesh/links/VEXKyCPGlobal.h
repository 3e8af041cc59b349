#pragma once

#include "VEXKyCPMeshLinks.h"
#include "VEXKyCPParameters.h"
#include "VEXRawColl.h"

/// Finds the meshes that agree along a border, and carries selections across such borders. It works on its own copies
/// of the meshes and on the selections that the parameters hold.
class VEXKyCPGlobal {
public:
  VEXKyCPGlobal() = default;
  VEXKyCPGlobal(const VEXKyCPGlobal&) = delete;
  VEXKyCPGlobal& operator=(const VEXKyCPGlobal&) = delete;
  virtual ~VEXKyCPGlobal() = default;

  virtual HRESULT SetManipulatedPoint(int mesh, int row, int column) = 0; // as for VEXKyCPOper::SetMove
  virtual HRESULT SetGrid(int mesh, const VEXMathGridOfPoints&) = 0;      // beyond the last mesh it appends
  virtual HRESULT RemoveGrid(int mesh) = 0;
  /// Appends a new set for each mesh, with a reference for the caller.
  virtual HRESULT ComputeMeshLinks(VEXListPtrVEXKyCPMeshLinks&) = 0;

  /// Selects in the linked meshes what goes on from under the hand, and tells what VEXKyCPOper::SetMoveWithLinks needs.
  /// Flag 1: other selections stay, and the chain runs along the line also where that is a border; 4: they stay.
  virtual HRESULT UpdateSelectionWithGlobalOption(int flags, const VEXListPtrVEXKyCPMeshLinks&, VEXRawCollint& chain,
                                                  VEXRawCollint& lines) = 0;
  /// Carries all selections across the links; nothing is deselected.
  virtual HRESULT PropagateBorderSelection(const VEXListPtrVEXKyCPMeshLinks&) = 0;
  /// Whether a move empties the selections of the other meshes first; on at the start.
  virtual void SetClearOtherSelections(unsigned char) = 0;

  virtual HRESULT InsertGrid(int mesh, const VEXMathGridOfPoints&) = 0; // this mesh and later ones move up
};

VEXKyCPGlobal* VEXCreateKyCPGlobal(VEXKyCPParameters*); // the caller deletes it
