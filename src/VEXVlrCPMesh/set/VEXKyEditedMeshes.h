#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "VEXKyCPGlobal.h"
#include "VEXKyCPJoint.h"
#include "VEXKyCPMesh.h"
#include "VEXKyCPOper.h"

/// A feature whose control points are edited, with all that is known of it alone.
struct VEXKyEditedMesh {
  VEXISpecObject_var feature;
  VEXVar<VEXKyCPMesh> mesh; // null while another takes its place
  int changeRank = 0;       // among those that the last step changed, from 1; 0: it is none of them
  bool isTaken = false;     // by the last move
  VEXMathGridOfPoints atBeginOfMove;
  struct Step {
    VEXMathGridOfPoints before, after; // what the feature gets, whatever its neighbours make of it
    bool isWritten = false;
  };
  std::optional<Step> step; // while the father writes it
};

/// The features that are edited, and the engine that deforms them. All lists of the engine have a feature at the same
/// position, from 1: they grow and shrink here alone.
class VEXKyEditedMeshes {
public:
  VEXKyEditedMeshes() = default;
  VEXKyEditedMeshes(const VEXKyEditedMeshes&) = delete;
  ~VEXKyEditedMeshes() { CleanLinks(); }

  void BuildEngine(); // if there is none
  void EndEngine();
  VEXKyCPParameters* GetParameters() const { return _parameters; } // null without an engine, and so the next
  VEXKyCPOper* GetOperator() const { return _operator.get(); }
  int GetParameter(int id, int otherwise = 0) const;

  // Features
  int Size() const { return _all.Size(); }
  VEXKyEditedMesh& operator[](int position) { return _all[position]; } // an empty one for a position without
  const VEXKyEditedMesh& operator[](int position) const { return _all[position]; }
  int Locate(const VEXISpecObject_var&) const; // 0: it isn't edited
  VEXListValVEXISpecObject_var GetFeatures() const;
  void Insert(int position, const VEXISpecObject_var&, const VEXMathGridOfPoints&); // later ones move up
  void Remove(int position);
  template <class F> void Each(F act) const { // that has a mesh
    for (int position = 1; position <= Size(); ++position)
      if (const VEXVar<VEXKyCPMesh> mesh = _all[position].mesh)
        act(position, *mesh);
  }

  // The meshes that the last step changed, the one under the hand first
  void SetChanged(int position); // it alone, so far
  void AddChanged(int position);
  VEXRawCollint GetChanged() const;

  // Selections. The mesh shows them, the engine reads them.
  VEXVar<VEXKyPTSelection> GetSelection(int position) const;
  void SetSelection(int position, VEXKyPTSelection*);
  std::pair<int, int> CountPoints(int position) const; // all and the selected ones

  // Control points of the engine
  VEXKyCPGrids GetGrids() const;
  HRESULT Show(int position) const;     // in the mesh
  bool ShowIfOther(int position) const; // than those that the mesh shows; its handle follows in any case

  // Links between meshes that are moved as one
  bool AreLinked() const;
  HRESULT ComputeLinks(bool propagate);
  void CleanLinks();
  const VEXListPtrVEXKyCPMeshLinks& GetLinks() const { return _links; }
  bool IsBorderLinked(int position, int border) const; // in the order of the continuities
  void SetClearOtherSelections(unsigned char);
  /// Selects what goes along with a point or line; answers the meshes for the engine.
  HRESULT SelectLinked(int position, VEXRawCollint& chain, VEXRawCollint& lines);
  void SetManipulatedPoint(int position, int row, int column);

private:
  void ShowStoredSelections();

  VEXKyCPPerMesh<VEXKyEditedMesh> _all;
  VEXKyCPParameters_var _parameters;
  std::unique_ptr<VEXKyCPOper> _operator;
  std::unique_ptr<VEXKyCPGlobal> _global;
  VEXListPtrVEXKyCPMeshLinks _links; // with a reference each
};
