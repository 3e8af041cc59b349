#pragma once

#include <array>

#include "VEX3DLightSourceRep.h"
#include "VEXCommand.h"

class VEXKy3DDirectionTool;
class VEXKyLightSourceDialog;
class VEXKyParameterDialog;
class VEXKyViewerFollower;
class VEXViewer;

/// Edits the light of the current view, and of the next one when that closes: its direction, its colours, and whether
/// it follows the view or stands in the model. What changes from one to the other is never seen. Its end leaves a light
/// that follows the view.
class VEXKyLightSourceCommand : public VEXCommand {
public:
  explicit VEXKyLightSourceCommand(VEXCommand* father);
  VEXKyLightSourceCommand(const VEXKyLightSourceCommand&) = delete;
  ~VEXKyLightSourceCommand() override;
  void CleanUpDependencies(); // once

  void BackToAttachedToViewpoint();
  VEXMathDirection GetDirection(int inView) const;
  void SetVisibility(unsigned long) {} // what it shows belongs to its panels

  VEXNotification* GetModifyDirectionNotif() const { return _notifications[Modify]; }
  VEXNotification* GetEndModifyDirectionNotif() const { return _notifications[EndModify]; }
  VEXNotification* GetExitNotification() const { return _notifications[Closed]; }

private:
  enum Event { Modify, EndModify, Closed };
  enum Kind { Diffuse, Specular };
  using Colour = std::array<float, 4>;
  struct Shade {
    float hue, saturation, lightness;
  };

  void Tell(Event);
  void MakeOrdinaryLight();
  void ShowLight(); // in the tool and the panel
  void ReadLight(); // as it is in the viewer
  void SetLightSourceToViewer();
  VEXMathDirection GetLightDirection() const;
  void SetLightDirection(const VEXMathDirection&);
  void ChangeMode(VEXLightSourceMode); // it goes on shining from where it shines
  Colour GetColour(Kind) const;
  Shade GetShade(Kind) const;
  void ReadColours();
  void ShowColours(); // in their panel, if it is open
  void ModifyColour(Kind, void* how);

  void ModifyLightSourcesPosition(VEXCommand*, VEXNotification*, void*);
  void EndModifyLightSourcesPosition(VEXCommand*, VEXNotification*, void*) { Tell(EndModify); }
  void ModifyLightSourcesMode(VEXCommand*, VEXNotification*, void*);
  void Exit(VEXCommand*, VEXNotification*, void*) { Tell(Closed); }
  void OpenEditDialogCB(VEXCommand*, VEXNotification*, void*);
  void ModifyAmbientParameterCB(VEXCommand*, VEXNotification*, void* how);
  void ModifyDiffuseParameterCB(VEXCommand*, VEXNotification*, void* how) { ModifyColour(Diffuse, how); }
  void ModifySpecularParameterCB(VEXCommand*, VEXNotification*, void* how) { ModifyColour(Specular, how); }
  void CloseEditDialogCB(VEXCommand*, VEXNotification*, void*);
  void EnterViewer(VEXViewer*); // null: none

  VEXVar<VEXKyViewerFollower> _follower;
  VEXViewer* _viewer = nullptr;
  VEX3DLightSourceRep _light;     // a copy of the viewer's
  std::array<Shade, 2> _shades{}; // as they were chosen last, by more than their lightness
  VEXVar<VEXKy3DDirectionTool> _tool;
  VEXVar<VEXKyLightSourceDialog> _modeDialog;
  VEXVar<VEXKyParameterDialog> _parameterDialog;
  std::array<VEXNotification*, 3> _notifications;
};
