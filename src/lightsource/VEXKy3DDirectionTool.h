#pragma once

#include <array>

#include "VEXCommand.h"
#include "VEXKyLightManipulatorMode.h"
#include "VEXMathPoint.h"
#include "VEXMsgCatalog.h"

class VEXDlgContextualMenu;
class VEXDlgRadioItem;
class VEXKyLightSourceDirectionPanel;
class VEXKySavedDirectionDialog;
class VEXKySphericLightSourceManipulator;
class VEXKyViewerFollower;
class VEXViewer;

/// The direction of a light as people edit it: by an arrow in the view, its menu and two panels. Its father hears of
/// each change.
class VEXKy3DDirectionTool : public VEXClass<VEXKy3DDirectionTool, VEXCommand> {
public:
  VEXKy3DDirectionTool(VEXCommand* father, const VEXString& name, unsigned char followViewpoint);
  VEXKy3DDirectionTool(const VEXKy3DDirectionTool&) = delete;
  ~VEXKy3DDirectionTool() override;
  void CleanUpDependencies(); // once
  static VEXBaseUnknown* CreateItself() { return nullptr; }

  void SetDirection(const VEXMathDirection&, int notify); // in the model
  /// In the view only when that is asked for and the light is attached to it.
  VEXMathDirection GetDirection(int inView) const;
  void SetMode(VEXKyLightManipulatorMode::Mode);
  void SetShowMode(unsigned char shown);
  unsigned char GetShowMode() const;
  unsigned char GetOnSpaceManipulationMode() const; // whether a drag on the ground of the view turns the light
  void SetRotationPoint(const VEXMathPoint&);
  VEXMathPoint GetRotationPoint() const;

  VEXNotification* GetModifyDirectionNotif() const { return _notifications[Modify]; }
  VEXNotification* GetEndModifyDirectionNotif() const { return _notifications[EndModify]; }
  VEXNotification* GetModifyViewAxisNotif() const { return _notifications[ViewAxis]; }
  VEXNotification* GetLightParametersNotif() const { return _notifications[Parameters]; }

private:
  enum Event { Modify, EndModify, ViewAxis, Parameters };
  void Tell(VEXNotification*);
  void Take(const VEXMathDirectionf&); // from a panel
  void ShowInPanel(const VEXMathDirectionf&);

  void ModifyDirectionByManipCB(VEXCommand*, VEXNotification*, void*);
  void EndModifyDirectionByManipCB(VEXCommand*, VEXNotification*, void*);
  void ManipulationModeModifiedCB(VEXCommand*, VEXNotification* notification, void*) { Tell(notification); }

  void OpenContextualMenuCB(VEXCommand*, VEXNotification*, void*);
  template <class Item> Item* AddItem(VEXDlgContextualMenu*, const char* name, const char* key = nullptr);
  void SendNotifForLightParamtersCB(VEXCommand*, VEXNotification*, void*) { Tell(_notifications[Parameters]); }
  void LockSpecificManipulator(VEXCommand*, VEXNotification*, void* circle);
  void SetRotationAxisForGlobal(VEXCommand*, VEXNotification*, void*);

  void OpenEditLightDirectionDialogCB(VEXCommand*, VEXNotification*, void*);
  void ModifyDirectionByEditDialogCB(VEXCommand*, VEXNotification*, void*);
  void ModifySnappingStepValueCB(VEXCommand*, VEXNotification*, void*);
  void CloseEditLightDirectionDialogCB(VEXCommand*, VEXNotification*, void*);

  void OpenSaveDirectionDialogCB(VEXCommand*, VEXNotification*, void*);
  void AddSavedDirectionCB(VEXCommand*, VEXNotification*, void*);
  void ModifyDirectionBySaveDialogCB(VEXCommand*, VEXNotification*, void*);
  void CloseSaveDirectionDialogCB(VEXCommand*, VEXNotification*, void*);
  VEXUnicodeString GetNameOfSaved(std::size_t number) const; // from 1

  void EnterViewer(VEXViewer*); // null: none
  void KeyPressed(const char*, void*, VEXNotification*, void*, int);

  VEXKySphericLightSourceManipulator* _manipulator = nullptr;
  VEXVar<VEXKyLightSourceDirectionPanel> _directionPanel;
  bool _isPanelTelling = false; // it shows what was typed
  VEXVar<VEXKySavedDirectionDialog> _savedDialog;
  std::array<VEXDlgRadioItem*, 4> _rotationItems{}; // of the menu that is open
  VEXVar<VEXKyViewerFollower> _follower;
  VEXViewer* _viewer = nullptr;
  int _keyboard = 0; // a subscription
  std::vector<VEXMathDirectionf> _saved;
  VEXMathDirection _direction; // in the model
  std::array<VEXNotification*, 4> _notifications;
  VEXKyLightManipulatorMode::Mode _mode = VEXKyLightManipulatorMode::AttachedToView;
  float _step = 10; // degrees
  VEXMsgCatalog _texts;
};
