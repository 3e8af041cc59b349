#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "VEXCommandHeader.h"
#include "VEXKyCPTrapOnPlane.h"
#include "VEXKyCPTrapSelectionData.h"
#include "VEXKyPartPlacement.h"

class VEXKy3DIndicator;

/// Selects control points by a rectangle drawn over the view. All meshes share one object: who has meshes registers
/// them, by himself and a number, hears of each drag and then asks what it has caught. With Control held, the drag
/// turns the points that it catches off and on; else they replace the selection.
///
/// A drag over the background draws the rectangle. While a trap command runs, it may begin anywhere.
class VEXKyCPTrapSelection : public VEXClass<VEXKyCPTrapSelection, VEXCallbackManager> {
public:
  static VEXKyCPTrapSelection* GetInstance(); // with a reference for the caller
  VEXKyCPTrapSelection(const VEXKyCPTrapSelection&) = delete;
  ~VEXKyCPTrapSelection() override;
  void CleanUp(); // for all who share it; the last reference does it

  static const char* GetBeginManipulateEvent() {
    return "VEXKyCPTrapSelectionVEXKyCPTrapBeginManipulateModificationEvt";
  }
  static const char* GetManipulateEvent() { return "VEXKyCPTrapSelectionVEXKyCPTrapManipulateModificationEvt"; }
  static const char* GetEndManipulateEvent() { return "VEXKyCPTrapSelectionVEXKyCPTrapEndManipulateModificationEvt"; }

  // The points of a mesh, which registers it, and what is selected of them. E_FAIL for an unknown mesh.
  HRESULT UpdateTrapSelection(int index, const VEXBaseUnknown* object, const VEXMathGridOfPoints&);
  HRESULT UpdateTrapSelection(int index, const VEXBaseUnknown* object, const VEXRawCollint& rows,
                              const VEXRawCollint& columns);
  HRESULT GetTrapSelection(int index, const VEXBaseUnknown* object, VEXRawCollint& rows, VEXRawCollint& columns) const;
  void RemoveTrapSelection(const VEXBaseUnknown* object); // all its meshes; they aren't known after it

  // For the indicator.
  void BeginManipulate(VEXKy3DIndicator*, VEXNotification*);
  void Manipulate(VEXKy3DIndicator*, VEXNotification*);
  void EndManipulate(VEXKy3DIndicator*, VEXNotification*);

private:
  VEXKyCPTrapSelection();
  VEXKyCPTrapSelectionData* Find(int index, const VEXBaseUnknown* object) const;
  void CreateIndicator();
  void RemoveIndicator();
  void SetMode(int mode);
  struct Screen { // in the part
    VEXMathPlane plane;
    std::optional<VEXMathPoint> eye; // of a perspective
  };
  bool DrawTrap(VEXKy3DIndicator*, VEXNotification*, Screen&);
  void Catch(VEXKyCPTrapSelectionData&, const Screen&) const;
  static VEXMathGridOfPoints GetSeen(const VEXMathGridOfPoints&, const Screen&);

  void ViewChanged(const char*, void*, VEXNotification*, void*, int) { CreateIndicator(); }
  void TrapStarted(const char*, void*, VEXNotification*, void* header, int);
  void TrapCancelled(const char*, void*, VEXNotification*, void* header, int);

  VEXVar<VEXKy3DIndicator> _indicator; // of the current view
  int _mode = 0;                       // 1: it hears all drags
  VEXVar<VEXCommandHeader> _header;    // of the trap command that runs
  const std::unique_ptr<VEXKyCPTrapOnPlane> _test{VEXKyCPTrapOnPlane::Create()};
  VEXMathSetOfPointsND _trap{3};
  std::vector<VEXVar<VEXKyCPTrapSelectionData>> _meshes;
  bool _isToggling = false;
  VEXKyPartPlacement _part; // since the drag began
};
