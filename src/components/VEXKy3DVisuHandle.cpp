/*
 * Translates between the edited part and the scene for a handle, switches it through its style
 * manipulator and notes what was touched last. Both constructors end in StandInPart, which settles
 * _part and the first style. While the handle is off, the manipulator holds NoManipulation and
 * _firstStyle keeps what Activate will put back.
 */
#include "VEXKy3DVisuHandle.h"

#include <algorithm>

#include "VEXKy3DStyleManipulator.h"

VEXKy3DVisuHandle::VEXKy3DVisuHandle(VEXCommand* father, const VEXString& name, int a, int b, int c, VEX3DRep* rep,
                                     ManipulationStyle style, int inPart, VEXManipulator* manipulator)
    : VEX3DVisuHandle(father, name, a, b, c, rep, style, manipulator), _firstStyle(style) {
  StandInPart(inPart);
}

VEXKy3DVisuHandle::VEXKy3DVisuHandle(VEXCommand* father, const VEXString& name, int a, ManipulationStyle first,
                                     VEX3DRep* firstRep, ManipulationStyle second, VEX3DRep* secondRep, int inPart,
                                     VEXManipulator* manipulator)
    : VEX3DVisuHandle(father, name, a, first, firstRep, second, secondRep, manipulator), _firstStyle(first) {
  StandInPart(inPart);
}

void VEXKy3DVisuHandle::StandInPart(int inPart) {
  if (inPart)
    _part = VEXKyPartPlacement::GetCurrent();
  if (_part.IsMoved())
    GetRep()->SetMatrix(VEX4x4Matrix(_part.GetTransformation()));
  // A style manipulator that was passed in may already have its own first style, which then
  // replaces the one from the constructor.
  if (ManipulationStyle second; const auto* styles = GetStyles())
    styles->GetStyles(_firstStyle, second);
}

VEXKy3DStyleManipulator* VEXKy3DVisuHandle::GetStyles() const {
  return dynamic_cast<VEXKy3DStyleManipulator*>(GetManipulator());
}

HRESULT VEXKy3DVisuHandle::Activate() {
  _isActive = true;
  auto* styles = GetStyles();
  // Only the first style comes back; the second stays NoManipulation until SetStyle sets it.
  return styles ? styles->SetStyles(_firstStyle, NoManipulation) : E_FAIL;
}

HRESULT VEXKy3DVisuHandle::Desactivate() {
  _isActive = false;
  auto* styles = GetStyles();
  return styles ? styles->SetStyles(NoManipulation, NoManipulation) : E_FAIL;
}

HRESULT VEXKy3DVisuHandle::GetFirstStyle(ManipulationStyle& style) const {
  if (!GetStyles())
    return E_FAIL;
  // Not read from the manipulator, which would give NoManipulation while the handle is off.
  style = _firstStyle;
  return S_OK;
}

HRESULT VEXKy3DVisuHandle::GetSecondStyle(ManipulationStyle& style) const {
  ManipulationStyle first;
  const auto* styles = GetStyles();
  return styles ? styles->GetStyles(first, style) : E_FAIL;
}

HRESULT VEXKy3DVisuHandle::SetStyle(ManipulationStyle first, ManipulationStyle second) {
  auto* styles = GetStyles();
  if (!styles)
    return E_FAIL;
  _firstStyle = first;
  // While off, only the first style is noted, and Activate applies it.
  return _isActive ? styles->SetStyles(first, second) : S_OK;
}

void VEXKy3DVisuHandle::SetPosition(const VEXMathAxis& position, int inPart) {
  // The base class keeps scene coordinates, so values meant in the part are converted on the way
  // in and back on the way out.
  VEX3DVisuHandle::SetPosition(inPart ? _part.ToScene(position) : position);
}

VEXMathAxis VEXKy3DVisuHandle::GetPosition() const { return _part.ToPart(VEX3DVisuHandle::GetPosition()); }

void VEXKy3DVisuHandle::SetTranslationDirection(const VEXMathDirection& direction, int inPart) {
  VEX3DVisuHandle::SetTranslationDirection(inPart ? _part.ToScene(direction) : direction);
}

VEXMathDirection VEXKy3DVisuHandle::GetTranslationDirection(int inPart) const {
  const VEXMathDirection& inScene = VEX3DVisuHandle::GetTranslationDirection();
  return inPart ? _part.ToPart(inScene) : inScene;
}

void VEXKy3DVisuHandle::SetTranslationPlane(const VEXMathPlane& plane, int inPart) {
  VEX3DVisuHandle::SetTranslationPlane(inPart ? _part.ToScene(plane) : plane);
}

VEXMathPlane VEXKy3DVisuHandle::GetTranslationPlane(int inPart) const {
  const VEXMathPlane& inScene = VEX3DVisuHandle::GetTranslationPlane();
  return inPart ? _part.ToPart(inScene) : inScene;
}

void VEXKy3DVisuHandle::InterpretNotification(VEXCommand* from, VEXNotification* notification, void* data) {
  if (!from || !notification)
    return;
  // A flag marks the handle itself, so that _currentPart never refers to its own owner. A sender
  // that is neither this nor such a handle leaves both empty, and GetCurrentHandle gives null.
  _isItselfCurrent = from == this;
  _currentPart = _isItselfCurrent ? nullptr : dynamic_cast<VEXKy3DVisuHandle*>(from);
  const auto& children = GetCommandList();
  const bool isFromChild = std::find(children.begin(), children.end(), from) != children.end();
  auto* told = dynamic_cast<VEXVueNotification*>(notification);
  const bool isOverRep = told && (told->IsAKindOf(GetVEXManipulate()) || told->IsAKindOf(GetVEXMove()) ||
                                  told->IsAKindOf(GetVEXPreactivate()));
  // Events of a child leave _currentRep as it was, as does an event without a path; a path whose
  // next rep is not a VEX3DRep sets it to null.
  if (auto* event = !isFromChild && isOverRep ? dynamic_cast<VEXViewerEvent*>(told->GetDataNotification()) : nullptr)
    if (VEXRepPath* path = event->GetPickPathUnder())
      _currentRep = dynamic_cast<VEX3DRep*>(path->NextChildRep());
  VEX3DVisuHandle::InterpretNotification(from, notification, data);
}
