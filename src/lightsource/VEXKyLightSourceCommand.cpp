/*
 * Edits the first light of the viewer that the follower reports. The command works on a copy of
 * that light: a change from the tool or a panel is read into the copy, the copy is given to the
 * viewer again, and the father is told. A light of the view keeps its direction in the view's own
 * frame and a light of the model keeps it in the model's, so a change of mode also converts the
 * direction. The ambient light stays outside this copy. Clean-up puts the light back into the view
 * before the tool and the panels end.
 */
#include "VEXKyLightSourceCommand.h"

#include <utility>

#include "VEXCleaner.h"
#include "VEXColorConversion.h"
#include "VEXI3DMultiViewpointViewer.h"
#include "VEXKy3DDirectionTool.h"
#include "VEXKyLightSourceDialog.h"
#include "VEXKyLightSourceNotifications.h"
#include "VEXKyParameterDialog.h"
#include "VEXKyViewFrame.h"
#include "VEXKyViewerFollower.h"
#include "VEXKyWindow.h"
#include "VEXNeonMap.h"
#include "VEXViewer.h"

namespace {

// These travel as callback data from OpenEditDialogCB, so that one method can serve both the
// slider and the three colour fields.
constexpr int byIntensity = 1, byColour = 2; // how a colour was given
constexpr float widest = 180;

VEX3DViewpoint* ViewOf(const VEXViewer* viewer) { return viewer ? viewer->GetMain3DViewpoint() : nullptr; }

// Null without a viewer or without a first light. The viewer hands out both lights at once, so the
// second is fetched and dropped.
VEX3DLightSourceRep* FirstLightOf(const VEXViewer* viewer) {
  VEX3DLightSourceRep *first = nullptr, *second = nullptr;
  if (viewer)
    viewer->GetLightSourceReps(first, second);
  return first;
}

} // namespace

VEXKyLightSourceCommand::VEXKyLightSourceCommand(VEXCommand* father)
    : VEXCommand(father, "VEXKyLightSourceCommand"),
      _light(0, VEXLocalLight, VEXMathPointf(), VEXMathDirectionf(-1, 1, 1), widest),
      _notifications{new VEXKyLightSourceModifyNotification, new VEXKyLightSourceEndModifyNotification,
                     new VEXKyLightSourceExitNotification} {
  _modeDialog = new VEXKyLightSourceDialog(VEXKyGetCurrentWindow(), this, "ParameterDialog");
  _modeDialog->SetVisibility(VEXDlgShow);
  _tool = new VEXKy3DDirectionTool(this, "DirectionTool", 1); // it enters each viewer first
  // EnterViewer shows the light in the tool and in the mode panel, so both must exist before the
  // follower can call it.
  _follower =
      VEXVar<VEXKyViewerFollower>::Take(new VEXKyViewerFollower([this](VEXViewer* viewer) { EnterViewer(viewer); }));
  AddAnalyseNotificationCB(_tool, _tool->GetModifyDirectionNotif(),
                           &VEXKyLightSourceCommand::ModifyLightSourcesPosition);
  AddAnalyseNotificationCB(_tool, _tool->GetEndModifyDirectionNotif(),
                           &VEXKyLightSourceCommand::EndModifyLightSourcesPosition);
  AddAnalyseNotificationCB(_tool, _tool->GetLightParametersNotif(), &VEXKyLightSourceCommand::OpenEditDialogCB);
  AddAnalyseNotificationCB(_modeDialog, _modeDialog->GetModeNotif(), &VEXKyLightSourceCommand::ModifyLightSourcesMode);
  for (VEXNotification* closed : {_modeDialog->GetDiaOKNotification(), _modeDialog->GetWindCloseNotification()})
    AddAnalyseNotificationCB(_modeDialog, closed, &VEXKyLightSourceCommand::Exit);
}

VEXKyLightSourceCommand::~VEXKyLightSourceCommand() { CleanUpDependencies(); }

// The destructor calls this too, so a null panel pointer makes the call do nothing.
void VEXKyLightSourceCommand::CleanUpDependencies() {
  if (!_modeDialog)
    return;
  // The follower's callback captures this command and reaches the tool and the panel, so it goes
  // before they do.
  _follower = nullptr;
  BackToAttachedToViewpoint();
  _tool->CleanUpDependencies();
  VEXKyEndPanel(_tool);
  VEXKyEndPanel(_modeDialog);
  VEXKyEndPanel(_parameterDialog);
  // The members become null so that Tell sends nothing from here on. The objects themselves last
  // until the transaction ends, since one of them may still be on its way.
  for (VEXNotification*& notification : _notifications)
    VEXCleaner::DeleteOnTransactionEnd(std::exchange(notification, nullptr));
}

void VEXKyLightSourceCommand::Tell(Event event) {
  if (_notifications[event] && GetFather())
    SendNotification(GetFather(), _notifications[event]);
}

// The light

void VEXKyLightSourceCommand::EnterViewer(VEXViewer* viewer) {
  _viewer = viewer;
  if (!viewer)
    return;
  VEX3DLightSourceRep *first = nullptr, *second = nullptr;
  viewer->GetLightSourceReps(first, second);
  // With only a second light neither branch runs: the copy keeps its former values and the viewer
  // stays as it is.
  if (first)
    _light = *first;
  else if (!second)
    MakeOrdinaryLight();
  // Both calls read the copy, so it must be settled by now. ReadColours also replaces the
  // remembered shades, which belonged to the former viewer's light.
  ShowLight();
  ReadColours();
}

/// For a view that is only lit from everywhere.
void VEXKyLightSourceCommand::MakeOrdinaryLight() {
  // The ambient part is saved before the whole light is replaced, then set again beside the
  // current diffuse and specular coefficients.
  float ambient[4];
  _light.GetColorParameters(ambient, nullptr, nullptr);
  _light = VEX3DLightSourceRep(0, VEXLocalLight, VEXMathPointf(), VEXMathDirectionf(1, 1, 1), widest);
  _light.SetColorParameters(ambient, VEXGetDiffuseCoefficient(1), VEXGetSpecularCoefficient(1));
  if (dynamic_cast<VEXNeonMap*>(_viewer->GetTexture()))
    _viewer->ResetTexture();
  // The viewer gets an object of its own; later changes to the copy reach it only through
  // SetLightSourceToViewer.
  _viewer->SetLightSourceReps(new VEX3DLightSourceRep(_light), nullptr);
}

// Called before a change to one part of the light, so that writing the whole copy back does not
// undo what was changed in the viewer meanwhile. Without a first light the copy stays as it was.
void VEXKyLightSourceCommand::ReadLight() {
  if (const VEX3DLightSourceRep* first = FirstLightOf(_viewer))
    _light = *first;
}

VEXMathDirection VEXKyLightSourceCommand::GetLightDirection() const {
  VEXMathPointf origin;
  VEXMathDirectionf direction;
  _light.GetLocationParameters(origin, direction);
  return VEXMathDirection(VEXMathVector(direction));
}

void VEXKyLightSourceCommand::SetLightDirection(const VEXMathDirection& direction) {
  // The origin is read only to be written back, because both are set in one call.
  VEXMathPointf origin;
  VEXMathDirectionf former;
  _light.GetLocationParameters(origin, former);
  _light.SetLocationParameters(origin, VEXMathDirectionf(direction));
}

/// The tool shows it in the model, whatever it stands in.
void VEXKyLightSourceCommand::ShowLight() {
  const VEX3DViewpoint* view = ViewOf(_viewer);
  const bool isOfView = _light.GetMode() == VEXLocalLight;
  const VEXMathDirection direction = GetLightDirection();
  // A direction kept in the view's frame must be converted first; without a view there is nothing
  // to convert with, and a default direction is shown.
  _tool->SetDirection(!isOfView ? direction : view ? VEXKyViewFrame(*view).ToModel(direction) : VEXMathDirection(), 0);
  // The cast relies on both enumerations using the same numbers for the same modes.
  _tool->SetMode(VEXKyLightManipulatorMode::Mode(_light.GetMode()));
  _modeDialog->SetMode(_light.GetMode());
}

/// A second light stays as it is.
void VEXKyLightSourceCommand::SetLightSourceToViewer() {
  if (!_viewer)
    return;
  VEX3DLightSourceRep *first = nullptr, *second = nullptr;
  _viewer->GetLightSourceReps(first, second);
  // Both lights are set together, so the second must be passed again, as a copy, or it would be
  // lost.
  _viewer->SetLightSourceReps(new VEX3DLightSourceRep(_light), second ? new VEX3DLightSourceRep(*second) : nullptr);
  const VEXI3DMultiViewpointViewer_var several(static_cast<VEXBaseUnknown*>(_viewer));
  if (several && several->GetState())
    for (VEXViewpoint* viewpoint : several->GetViewpoints())
      if (dynamic_cast<VEX3DViewpoint*>(viewpoint)) {
        // The light was replaced just above, so each 3D viewpoint is given the new one. Removing
        // it first keeps it from being entered twice where it already stands.
        viewpoint->RemoveRep(FirstLightOf(_viewer));
        viewpoint->AddRep(FirstLightOf(_viewer));
      }
  _viewer->Draw();
}

// Passes through single precision, so the result can differ slightly from the tool's own value.
// Without a tool it is a default direction.
VEXMathDirection VEXKyLightSourceCommand::GetDirection(int inView) const {
  return _tool ? VEXMathDirection(VEXMathVector(VEXMathDirectionf(_tool->GetDirection(inView)))) : VEXMathDirection();
}

void VEXKyLightSourceCommand::ModifyLightSourcesPosition(VEXCommand*, VEXNotification*, void*) {
  // The colours and the mode come from the viewer's light; only the location is replaced below.
  ReadLight();
  _light.SetLocationParameters(VEXMathPointf(), VEXMathDirectionf(_tool->GetDirection(1)));
  SetLightSourceToViewer();
  Tell(Modify);
}

// What it stands in

void VEXKyLightSourceCommand::ChangeMode(VEXLightSourceMode mode) {
  const VEX3DViewpoint* view = ViewOf(_viewer);
  // Leaving early when the mode is already right matters: converting a direction a second time
  // would turn the light.
  if (!view || _light.GetMode() == mode)
    return;
  const VEXKyViewFrame frame(*view);
  const VEXMathDirection direction = GetLightDirection();
  // The numbers change so that the light does not: a model direction is expressed in the view's
  // frame, or the other way round.
  SetLightDirection(mode == VEXLocalLight ? frame.ToView(direction) : frame.ToModel(direction));
  _light.SetMode(mode);
}

void VEXKyLightSourceCommand::ModifyLightSourcesMode(VEXCommand*, VEXNotification*, void*) {
  const auto mode = VEXLightSourceMode(_modeDialog->GetMode());
  // Without a first light there is nothing to convert, and only the father is told.
  if (FirstLightOf(_viewer)) {
    ReadLight();
    if (_light.GetMode() == mode)
      return;
    // ChangeMode can do nothing without a view, so the panel goes back to the mode that the light
    // still has, and the father is not told.
    if (!ViewOf(_viewer))
      return _modeDialog->SetMode(_light.GetMode());
    ChangeMode(mode);
    _tool->SetShowMode(1);
    // ChangeMode has just left a model direction in the copy, so the tool can take it without a
    // conversion.
    if (mode == VEXGlobalLight)
      _tool->SetDirection(GetLightDirection(), 0);
    _tool->SetMode(VEXKyLightManipulatorMode::Mode(mode));
    SetLightSourceToViewer();
  }
  Tell(Modify);
}

// The light is written back and the viewer redrawn even if the mode was right already. Without a
// viewer nothing is written.
void VEXKyLightSourceCommand::BackToAttachedToViewpoint() {
  ReadLight();
  ChangeMode(VEXLocalLight);
  SetLightSourceToViewer();
}

// Colours

VEXKyLightSourceCommand::Colour VEXKyLightSourceCommand::GetColour(Kind kind) const {
  Colour colour;
  _light.GetColorParameters(nullptr, kind == Diffuse ? colour.data() : nullptr,
                            kind == Specular ? colour.data() : nullptr);
  return colour;
}

VEXKyLightSourceCommand::Shade VEXKyLightSourceCommand::GetShade(Kind kind) const {
  const Colour colour = GetColour(kind);
  Shade shade;
  ConvertFloatRGBToFloatHSL(colour[0], colour[1], colour[2], shade.hue, shade.saturation, shade.lightness);
  return shade;
}

void VEXKyLightSourceCommand::ReadColours() {
  // The order must follow Kind, which serves as the index. This is done even while the colour
  // panel is closed, as ModifyColour relies on it later.
  _shades = {GetShade(Diffuse), GetShade(Specular)};
  ShowColours();
}

void VEXKyLightSourceCommand::ShowColours() {
  if (!_parameterDialog)
    return;
  std::array<float, 3> ambient;
  // The global coefficient is the fallback; a viewer overwrites it with its own ambient light.
  std::copy_n(VEXGetGlobalAmbientCoefficient(), 3, ambient.begin());
  if (_viewer)
    _viewer->GetGlobalAmbientLight(ambient[0], ambient[1], ambient[2]);
  const Colour diffuse = GetColour(Diffuse), specular = GetColour(Specular);
  // The ambient slider shows the red part alone: an ambient light of 0.2, 0.5, 0.5 puts it at 0.2.
  // The other two show the lightness.
  _parameterDialog->SetSliderValues(ambient[0], GetShade(Diffuse).lightness, GetShade(Specular).lightness);
  _parameterDialog->SetAmbientRGB(&ambient[0], &ambient[1], &ambient[2]);
  _parameterDialog->SetDiffuseRGB(&diffuse[0], &diffuse[1], &diffuse[2]);
  _parameterDialog->SetSpecularRGB(&specular[0], &specular[1], &specular[2]);
}

void VEXKyLightSourceCommand::OpenEditDialogCB(VEXCommand*, VEXNotification*, void*) {
  // Ends a panel that is still open, so that there is one at most.
  VEXKyEndPanel(_parameterDialog);
  _parameterDialog = new VEXKyParameterDialog(VEXKyGetCurrentWindow(), this, "ParameterDialog");
  ReadColours();
  VEXKyParameterDialog& panel = *_parameterDialog;
  panel.SetVisibility(VEXDlgShow);
  const auto hear = [&](VEXNotification* event, auto method, int how) {
    AddAnalyseNotificationCB(&panel, event, method, VEXDataOfInt(how));
  };
  hear(panel.GetAmbientNotif(), &VEXKyLightSourceCommand::ModifyAmbientParameterCB, byIntensity);
  hear(panel.GetDiffuseNotif(), &VEXKyLightSourceCommand::ModifyDiffuseParameterCB, byIntensity);
  hear(panel.GetSpecularNotif(), &VEXKyLightSourceCommand::ModifySpecularParameterCB, byIntensity);
  hear(panel.GetAmbientRGBNotif(), &VEXKyLightSourceCommand::ModifyAmbientParameterCB, byColour);
  hear(panel.GetDiffuseRGBNotif(), &VEXKyLightSourceCommand::ModifyDiffuseParameterCB, byColour);
  hear(panel.GetSpecularRGBNotif(), &VEXKyLightSourceCommand::ModifySpecularParameterCB, byColour);
  hear(panel.GetDiaOKNotification(), &VEXKyLightSourceCommand::CloseEditDialogCB, 0);
  hear(panel.GetWindCloseNotification(), &VEXKyLightSourceCommand::CloseEditDialogCB, 0);
}

/// The ambient light belongs to the viewer, not to one of its lights.
void VEXKyLightSourceCommand::ModifyAmbientParameterCB(VEXCommand*, VEXNotification*, void* how) {
  Colour colour{0, 0, 0, 1};
  // An intensity gives a grey: 0.3 becomes 0.3, 0.3, 0.3.
  if (VEXIntOfData(how) == byIntensity)
    colour[0] = colour[1] = colour[2] = _parameterDialog->GetAmbientValue();
  else
    _parameterDialog->GetAmbientRGB(&colour[0], &colour[1], &colour[2]);
  if (_viewer) {
    _viewer->SetGlobalAmbientLight(colour[0], colour[1], colour[2]);
    _viewer->Draw();
  }
  VEXSetGlobalAmbientCoefficient(colour.data());
  // ShowColours reads the viewer again, so it has to follow the change above.
  ShowColours();
  Tell(Modify);
}

/// An intensity keeps the hue and saturation that were chosen last, also on the way through white and black.
void VEXKyLightSourceCommand::ModifyColour(Kind kind, void* how) {
  // For example, a typed red of 1, 0, 0 has saturation 1 and lightness 0.5. Moving the slider to 1
  // gives white, which has no hue of its own; moving it back to 0.5 gives the red again, because
  // the shade was remembered and not worked out from the white.
  ReadLight();
  const bool isDiffuse = kind == Diffuse, isTyped = VEXIntOfData(how) == byColour;
  Colour colour;
  auto& [r, g, b, alpha] = colour;
  if (!isTyped)
    ConvertFloatHSLToFloatRGB(_shades[kind].hue, _shades[kind].saturation,
                              isDiffuse ? _parameterDialog->GetDiffuseValue() : _parameterDialog->GetSpecularValue(), r,
                              g, b);
  else if (isDiffuse)
    _parameterDialog->GetDiffuseRGB(&r, &g, &b);
  else
    _parameterDialog->GetSpecularRGB(&r, &g, &b);
  alpha = 1;
  // The null argument leaves the light's other colour alone. The coefficient set next is the one
  // from which MakeOrdinaryLight takes its colour.
  _light.SetColorParameters(nullptr, isDiffuse ? colour.data() : nullptr, isDiffuse ? nullptr : colour.data());
  (isDiffuse ? VEXSetDiffuseCoefficient : VEXSetSpecularCoefficient)(1, colour.data());
  // GetShade reads the copy, so the new colour must be in it already. An intensity must not get
  // here, or white and black would wipe out the hue.
  if (isTyped)
    _shades[kind] = GetShade(kind);
  ShowColours();
  SetLightSourceToViewer();
  Tell(Modify);
}

void VEXKyLightSourceCommand::CloseEditDialogCB(VEXCommand*, VEXNotification*, void*) {
  VEXKyEndPanel(_parameterDialog);
  Tell(Modify);
}
