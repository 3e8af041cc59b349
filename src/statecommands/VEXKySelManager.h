#pragma once

#include <memory>

#include "VEXISpecObject.h"
#include "VEXKyBackUpStack.h"
#include "VEXKySelectionBU.h"
#include "VEXXSO.h"

/// The selection of one state of a command: features in the order in which they were selected, each with its support,
/// or null, at the same position. It has a history of its own, which starts with nothing selected, and is shown as the
/// editor's selection.
class VEXKySelManager : public VEXClass<VEXKySelManager, VEXBaseUnknown> {
public:
  VEXKySelManager();
  VEXKySelManager(const VEXKySelManager&) = delete;
  VEXKySelManager& operator=(const VEXKySelManager&) = delete;
  ~VEXKySelManager() override;

  /// Without add mode the features replace the selection. With it each is added or, when it is selected already, taken
  /// out; with add only it then stays. Replace puts them in place of the element at the position; a value above 1 only
  /// takes that out. Save step: the history has this as a step of its own.
  ///
  /// A feature that stands in no tree exists for the selection alone, and ends when it is taken out.
  void AddOrRemoveElements(const VEXListValVEXISpecObject_var& features, const VEXListValVEXISpecObject_var& supports,
                           unsigned char addMode, unsigned char addOnly, unsigned char saveStep, unsigned char replace,
                           unsigned int position);
  void Empty(unsigned char saveStep);
  // Without what was removed meanwhile. If that comes back, it is selected again.
  void GetSelection(VEXListValVEXISpecObject_var& features) const;
  void GetSupports(VEXListValVEXISpecObject_var& supports) const;
  void Undo();
  void UndoForGood(); // the next redo finds the same again
  void Redo();
  void Activate();          // its state is current: it is shown again
  bool ShowIfChanged();     // the same if something has gone or is there again; else what others show stays
  void Hide();              // what others have selected stays
  void CleanDependencies(); // it shows and remembers nothing any more

private:
  bool TakeOut(int position);
  void Keep(unsigned char saveStep);
  void Return(); // to what the history holds
  void RefreshHSO();

  using Paths = std::vector<VEXPathElement_var>;
  struct Shown {
    VEXISpecObject_var feature;
    VEXPathElement_var path;
    Paths highlighted; // the same, or the cells that it stands for
  };
  static void Show(VEXXSO*, const Paths&);
  VEXCSO_var _cso;
  VEXHSO_var _hso;
  VEXListValVEXISpecObject_var _features, _supports;
  std::vector<Shown> _shown; // the last time
  std::unique_ptr<VEXKySelectionBU> _backup;
  VEXKyBackUp* _record = nullptr; // the same, as the history reads it
  std::unique_ptr<VEXKyBackUpStack> _history;
};
using VEXKySelManager_var = VEXVar<VEXKySelManager>;
