#pragma once

#include "VEXDlgCombo.h"
#include "VEXFrmDialog.h"

/// The panel in which a direction is saved and a saved one chosen. Its father keeps them and fills the list.
class VEXKySavedDirectionDialog : public VEXClass<VEXKySavedDirectionDialog, VEXFrmDialog> {
public:
  VEXKySavedDirectionDialog(VEXDialog* parent, VEXCommand* father, const VEXString& name);
  VEXKySavedDirectionDialog(const VEXKySavedDirectionDialog&) = delete;
  ~VEXKySavedDirectionDialog() override;

  void AddLine(const VEXUnicodeString&);
  int GetSelect() const { return _lines->GetSelect(); } // from 0; -1: none
  VEXNotification* GetAddNotif() const { return _add; }
  VEXNotification* GetSelectNotif() const { return _select; }
  const char* GetResourceFilename(int level) const override;

private:
  void TellFather(VEXCommand*, VEXNotification*, void* notification);

  VEXDlgCombo* _lines;
  VEXNotification *_add, *_select;
};
