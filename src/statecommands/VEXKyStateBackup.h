#pragma once

#include <memory>
#include <optional>

#include "VEXBody.h"
#include "VEXISpecObject.h"
#include "VEXRawColl.h"
#include "VEXSO.h"

class VEXKyFlipArrow;
class VEXKySetOfFlipArrow;

using VEXListPtrVEXSO = VEXListPtr<VEXSO>;

/// Undo and redo inside a command, beside that of the document. The command names the variables that make up its state,
/// saves after each step, and the first time before it, and goes back and forth. The variables stay the command's.
///
/// What is named after a save is left untouched by the states that know nothing of it.
class VEXKyStateBackup {
public:
  enum VEXKyState { PreviousState, NextState };

  virtual ~VEXKyStateBackup() = default;

  // What is saved. Each may be null; a second call names others instead.
  void SetSelection(VEXSO** selection) { _selection = selection; }
  void SetSelection(VEXListPtrVEXBody*, VEXListPtrVEXGeometry*, VEXListPtrVEXCell*, VEXListValVEXISpecObject_var*);
  /// Arrays, each with the address of its count; without that it is a single element.
  void SetStatSelection(VEXBody** bodies, int* bodyCount, VEXGeometry** geometries, int* geometryCount,
                        VEXCell_var* cells1, int* cellCount1, VEXCell_var* cells2, int* cellCount2,
                        VEXISpecObject_var* features, int* featureCount);
  void SetOrientation(VEXKySetOfFlipArrow* set, unsigned char copyArrows); // saved as copies in any case

  // Pointers up to a null one. A second call is ignored.
  void SetStatDoubleData(double* first, ...);
  void SetStatIntData(int* first, ...);
  // The same, but a second call only forgets what was named.
  void SetDynDoubleData(VEXRawColldouble* first, ...);
  void SetDynIntData(VEXRawCollint* first, ...);

  void Save();              // a new state; those that were taken back are gone
  void Restore(VEXKyState); // before the first state lies nothing: going there changes no variable
  void Reset();             // forgets the states and what was named

private:
  template <class T> struct Array {
    T* items = nullptr;
    int* count = nullptr;
    void Read(std::optional<std::vector<T>>&) const;
    void Write(const std::optional<std::vector<T>>&) const;
  };
  using Arrow = std::shared_ptr<VEXVar<VEXKyFlipArrow>>; // hidden; ends with the last state that has it
  struct State {
    VEXSO_var selection;
    std::optional<VEXListPtrVEXBody> bodies;
    std::optional<VEXListPtrVEXGeometry> geometries;
    std::optional<VEXListPtrVEXCell> cells;
    std::optional<VEXListValVEXISpecObject_var> features;
    std::optional<std::vector<VEXBody*>> fixedBodies;
    std::optional<std::vector<VEXGeometry*>> fixedGeometries;
    std::optional<std::vector<VEXCell_var>> fixedCells1, fixedCells2;
    std::optional<std::vector<VEXISpecObject_var>> fixedFeatures;
    std::vector<double> doubles;
    std::vector<int> integers;
    std::vector<VEXRawColldouble> doubleLists;
    std::vector<VEXRawCollint> integerLists;
    std::optional<std::vector<Arrow>> arrows;
    std::vector<VEXBaseUnknown_var> kept; // what is only pointed to, so that it can still be read
  };
  void KeepReadable(State&) const;
  void SaveSelection(State&) const;
  void RestoreSelection(const State&) const;
  void SaveOrientation(State&) const;
  void RestoreOrientation(const State&) const;

  VEXSO** _selection = nullptr;
  VEXListPtrVEXBody* _bodies = nullptr;
  VEXListPtrVEXGeometry* _geometries = nullptr;
  VEXListPtrVEXCell* _cells = nullptr;
  VEXListValVEXISpecObject_var* _features = nullptr;
  Array<VEXBody*> _fixedBodies;
  Array<VEXGeometry*> _fixedGeometries;
  Array<VEXCell_var> _fixedCells1, _fixedCells2;
  Array<VEXISpecObject_var> _fixedFeatures;
  std::vector<double*> _doubles;
  std::vector<int*> _integers;
  std::vector<VEXRawColldouble*> _doubleLists;
  std::vector<VEXRawCollint*> _integerLists;
  VEXKySetOfFlipArrow* _orientation = nullptr;

  std::vector<State> _states;
  std::size_t _current = 0; // from 1; 0 lies before the first
};
