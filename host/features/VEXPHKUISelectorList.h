#pragma once

#include "VEXDlgDialog.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgSelectorList.h"
#include "VEXGuiContextualMenuData.h"
#include "VEXISpecObject.h"

class VEXPHKUISelectorMulti;

/// The panel that lists what a field for several features holds, to remove or replace some of it.
class VEXPHKUISelectorList : public VEXClass<VEXPHKUISelectorList, VEXDlgDialog> {
public:
  explicit VEXPHKUISelectorList(VEXPHKUISelectorMulti& field);

  void GetFeatures(VEXListValVEXISpecObject_var& features) const { features = _features; }
  const VEXListValVEXISpecObject_var& GetFeatures() const { return _features; }
  void SetFeatures(const VEXListValVEXISpecObject_var&);
  void AddFeature(const VEXISpecObject_var&);                                  // unless it is there
  std::vector<int> GetSelectedPositions() const { return _list->GetSelect(); } // from 0
  VEXDlgSelectorList* GetControl() const { return _list; }
  void SetContextualMenu(const VEXGuiContextualMenuData&); // of the control
  const VEXGuiContextualMenuData& GetMenuData() const { return _menu; }
  void Refresh(); // writes the lines anew

private:
  VEXListValVEXISpecObject_var _features;
  VEXGuiContextualMenuData _menu;
  VEXDlgSelectorList* _list;
};
