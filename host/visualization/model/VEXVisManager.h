#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "VEXI3DGeoVisu.h"
#include "VEXModelNotifications.h"
#include "VEXRep.h"

class VEXVizViewer;

/// Shows objects of the model: puts their reps into viewers and keeps them up to date.
class VEXVisManager : public VEXClass<VEXVisManager, VEXBaseUnknown> {
public:
  static VEXVisManager* GetVisManager();

  /// Shows what the object's VEXI3DGeoVisu gives, now or after a later change, until it is detached as often as it was
  /// attached.
  void Attach(VEXBaseUnknown* object, VEXVizViewer*, int layer = 0);
  void Detach(VEXBaseUnknown* object, VEXVizViewer*, int layer = 0);
  void DetachAll(VEXVizViewer*);
  void Refresh(VEXBaseUnknown* object); // shows the rep that the object has now

  /// Takes note of a model event: the rep follows before the next draw or pick, once however many events there were.
  void Inform(const VEXNotification&);
  void Commit(); // now

private:
  struct Shown {
    VEXBaseUnknown_var object;
    VEXVizViewer* viewer;
    int layer;
    VEXVar<VEXRep> rep; // null possible
    int times = 1;      // attached
  };
  std::vector<Shown>::iterator Find(VEXBaseUnknown* object, const VEXVizViewer*, int layer);
  bool IsSeen(VEXBaseUnknown*) const;
  void Show(Shown&);
  void Follow(const VEXModify&);

  std::vector<Shown> _shown;
  std::vector<VEXVar<VEXModify>> _changes;
  std::map<std::pair<const VEXBaseUnknown*, std::string_view>, std::size_t> _places; // of them, by object and kind
};
