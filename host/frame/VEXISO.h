#pragma once

#include <vector>

#include "VEXClass.h"

class VEXVizViewer;

/// An interactive set: objects of no document, such as handles, that all views of an editor show over the scene.
class VEXISO : public VEXClass<VEXISO, VEXBaseUnknown> {
public:
  void AddElement(VEXBaseUnknown*);
  void RemoveElement(VEXBaseUnknown*, int = 0);
  void UpdateElement(VEXBaseUnknown*, int = 0); // shows the rep that it has now
  int IsMember(VEXBaseUnknown*) const;
  const std::vector<VEXBaseUnknown_var>& GetElements() const { return _elements; }

  // For the editor.
  void ShowIn(VEXVizViewer*);
  void LeaveViewer(VEXVizViewer*);

private:
  std::vector<VEXBaseUnknown_var> _elements;
  std::vector<VEXVizViewer*> _viewers;
};
using VEXISO_var = VEXVar<VEXISO>;
