#pragma once

#include <functional>
#include <map>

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
  void SetSelection(VEXSO** selection);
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
  using PutBack = std::function<void()>;
  /// A named variable. Saving it answers what puts it back.
  struct Slot {
    const void* variable;
    std::function<PutBack()> save;
  };
  enum Role { // in which they return
    Selection,
    Bodies,
    Geometries,
    Cells,
    Features,
    FixedBodies,
    FixedGeometries,
    FixedCells1,
    FixedCells2,
    FixedFeatures,
    Doubles,
    Integers,
    DoubleLists,
    IntegerLists,
    Orientation
  };
  struct Saved {
    Role role;
    const void* variable;
    PutBack putBack;
  };
  void Name(Role, const void* variable, std::function<PutBack()> save); // null: nothing any more
  template <class List> void NameList(Role, List*);
  template <class T> void NameArray(Role, T* items, int* count);
  template <class T> void NameAll(Role, const std::vector<T*>& variables);

  std::map<Role, Slot> _slots;
  std::vector<std::vector<Saved>> _states;
  std::size_t _current = 0; // from 1; 0 lies before the first
};
