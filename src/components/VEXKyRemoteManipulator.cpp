/*
 * Follows the mouse through an indicator laid over the current view and passes its events to one
 * of the registered components. Each move ends the former preactivation, measures every
 * component's mesh against the mouse and preactivates the nearest. Begin and end of a manipulation
 * then go to that candidate, whose manipulator, if it gives one, is made active in the viewer
 * meanwhile. _Indicator is both the event source and the sign that following is on, and
 * _CurrentComponent links the moves to the drag.
 */
#include "VEXKyRemoteManipulator.h"

#include <limits>

#include "VEXKeybdEvent.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyPartPlacement.h"
#include "VEXViewer.h"

VEXKyRemoteManipulator* VEXKyRemoteManipulator::_ptrKyRemoteManipulator = nullptr;

// The key is heard just in the viewer that is current now; without one, CreateForeground has to be
// called directly.
VEXKyRemoteManipulator::VEXKyRemoteManipulator() : VEXKyBaseComponent(nullptr, "VEXKyRemoteManipulator", 0) {
  if (const VEXViewer* viewer = VEXViewer::GetCurrentViewer())
    _KeyboardCallback =
        AddCallback(viewer->GetSupport(), VEXGraphicWindow::KEYBD_EVENT, &VEXKyRemoteManipulator::KeyboardPressed);
}

// The shared pointer is cleared only if it names this object, so ending another instance leaves
// the stored one reachable.
VEXKyRemoteManipulator::~VEXKyRemoteManipulator() {
  CleanDependancies();
  if (_ptrKyRemoteManipulator == this)
    _ptrKyRemoteManipulator = nullptr;
}

HRESULT VEXKyRemoteManipulator::Register(const VEXKyBaseComponent* component) {
  if (!component)
    return E_FAIL;
  // There is no check for duplicates: a component registered twice takes two places, and each
  // Unregister frees one.
  _Components.Append(const_cast<VEXKyBaseComponent*>(component));
  return S_OK;
}

HRESULT VEXKyRemoteManipulator::Unregister(const VEXKyBaseComponent* component) {
  const int position = _Components.Locate(const_cast<VEXKyBaseComponent*>(component));
  if (!component || !position)
    return E_FAIL;
  // The candidate must be left while it is still in the list, as GetCandidate finds it by
  // position. After the removal that position may name its successor or nothing.
  if (component == GetCandidate())
    LeaveCandidate();
  _Components.RemovePosition(position);
  return S_OK;
}

void VEXKyRemoteManipulator::CleanDependancies() {
  RemoveCallback(nullptr, std::exchange(_KeyboardCallback, 0)); // the number will do, also when the window has ended
  // This has to come before the list is emptied, or LeaveCandidate would find no candidate to end
  // its drag and preactivation.
  if (_Indicator)
    RemoveForeground();
  _Components.RemoveAll();
  Clean();
}

void VEXKyRemoteManipulator::KeyboardPressed(const char*, void*, VEXNotification* notification, void*, int) {
  constexpr int toggleKey = 0xF00000, pressed = 1;
  const auto* key = dynamic_cast<VEXKeybdEvent*>(notification);
  // Other states of the toggle key are ignored; otherwise a further event from the same stroke
  // could switch the mode straight back.
  if (!key || key->GetCode() != toggleKey || key->GetState() != pressed)
    return;
  if (_Indicator)
    RemoveForeground();
  else
    CreateForeground();
}

VEXVizViewer* VEXKyRemoteManipulator::GetViewer() const {
  return _Indicator ? _Indicator->GetViewpoint()->GetViewer() : nullptr;
}

HRESULT VEXKyRemoteManipulator::CreateForeground() {
  ChangeCursor(1);
  VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (!viewer || !viewer->GetMain3DViewpoint() || _Indicator)
    return E_FAIL;
  // From here on a non-null _Indicator means that the mouse is followed: KeyboardPressed decides
  // by it, and a second CreateForeground fails.
  _Indicator = new VEX3DIndicator(this, "RemoteManipulation", viewer->GetMain3DViewpoint());
  _Indicator->SetMultiSelectionBehavior(0);
  viewer->SetIndicator(_Indicator, 1);
  AddAnalyseNotificationCB(_Indicator, VEXMove::ClassName(), &VEXKyRemoteManipulator::MouseMove);
  AddAnalyseNotificationCB(_Indicator, VEXBeginManipulate::ClassName(), &VEXKyRemoteManipulator::BeginManipulation);
  AddAnalyseNotificationCB(_Indicator, VEXEndManipulate::ClassName(), &VEXKyRemoteManipulator::EndManipulation);
  return S_OK;
}

HRESULT VEXKyRemoteManipulator::RemoveForeground() {
  ChangeCursor(0);
  if (!_Indicator)
    return E_FAIL;
  // Comes first because EndDrag reaches the viewer through _Indicator, which is given up below.
  LeaveCandidate();
  if (VEXVizViewer* viewer = GetViewer())
    viewer->SetIndicator(nullptr, 1);
  for (const char* heard : {VEXMove::ClassName(), VEXBeginManipulate::ClassName(), VEXEndManipulate::ClassName()})
    RemoveAnalyseNotificationCB(_Indicator, heard);
  // The member is null before destruction is requested, so the next toggle builds a new indicator
  // instead of using the ending one.
  std::exchange(_Indicator, nullptr)->RequestDelayedDestruction();
  return S_OK;
}

void VEXKyRemoteManipulator::MouseMove(VEXCommand* from, VEXNotification* notification, void* data) {
  // Done on each move, even if the same component is chosen again below. If the mouse position
  // can't be found, no component stays preactivated.
  if (VEXKyBaseComponent* candidate = GetCandidate())
    candidate->EndPreactivateRemote();
  ChangeCursor(1);
  VEXMathPlane screen;
  VEXMathPoint mouse;
  VEX3DViewpoint viewpoint;
  // The zeros matter: GetScreenCharacteristics leaves these values alone when there is no viewer.
  float width = 0, height = 0, mmInSupportUnit = 0, stretchRatio = 0;
  GetScreenCharacteristics(screen, width, height, mmInSupportUnit, stretchRatio, viewpoint);
  if (FAILED(GetMousePosition(from, notification, screen, mouse)))
    return;
  // Mouse and screen come in the scene but the meshes are in the part. Both are therefore brought
  // into the part, and the projector is given the part's transformation so that it accepts points
  // of the part.
  const VEXKyPartPlacement part = VEXKyPartPlacement::GetCurrent();
  if (ChooseCandidate(part.ToPart(screen), part.ToPart(mouse),
                      viewpoint.GetProjector(width, height, mmInSupportUnit).Under(part.GetTransformation())))
    GetCandidate()->PreactivateRemote(from, notification, data);
}

/// The first of those whose mesh is nearest, as it is seen; all in the part. False when none has a mesh.
bool VEXKyRemoteManipulator::ChooseCandidate(const VEXMathPlane& screen, const VEXMathPoint& mouse,
                                             const VEXProjector& view) {
  const VEXMathPoint pointer = view.ToPixel(mouse);
  double least = std::numeric_limits<double>::infinity();
  for (int i = 1; i <= _Components.Size(); ++i) {
    VEXMathGridOfPoints grid(1, 1);
    VEXKyManipulationFilter filter = VEXKyPointsOnly;
    VEXMathPoint closest;
    int row = 0, column = 0;
    double squareDistance = 0;
    // A component that offers no mesh, or whose mesh yields no closest point, drops out without
    // stopping the search.
    if (FAILED(_Components[i]->GetGridForRemoteComputation(grid, filter)) ||
        FAILED(GetClosestPoint(screen, mouse, grid, closest, row, column, squareDistance, filter)))
      continue;
    // Components are compared by squared distance in pixels, depth left out. An offset of (3,4)
    // gives 25; a later component at (5,0) also gives 25, which is not less, so the earlier one is
    // kept.
    const VEXMathVector away = view.ToPixel(closest) - pointer;
    if (const double seen = away.x * away.x + away.y * away.y; seen < least) {
      least = seen;
      _CurrentComponent = i;
    }
  }
  // On false, _CurrentComponent still holds its former value, so test the result before using
  // GetCandidate.
  return least < std::numeric_limits<double>::infinity();
}

void VEXKyRemoteManipulator::BeginManipulation(VEXCommand*, VEXNotification*, void*) {
  ChangeCursor(1);
  VEXManipulator* manipulator = nullptr;
  VEXKyBaseComponent* candidate = GetCandidate();
  // If activation fails or brings no manipulator, _activated stays null, and EndManipulation turns
  // to the candidate directly.
  if (!candidate || FAILED(candidate->ActivateRemote(manipulator)) || !manipulator)
    return;
  _activated = manipulator;
  if (VEXVizViewer* viewer = GetViewer())
    viewer->SetManipulatorToActive(manipulator);
}

void VEXKyRemoteManipulator::EndManipulation(VEXCommand*, VEXNotification*, void*) {
  ChangeCursor(1);
  if (_activated)
    EndDrag();
  else if (VEXKyBaseComponent* candidate = GetCandidate()) // which drags without a manipulator
    candidate->DeactivateRemote();
}

/// The view is free for others, whatever the candidate answers.
void VEXKyRemoteManipulator::EndDrag() {
  // Emptied before anything is called, so a repeated or nested EndDrag returns at once and the
  // candidate is deactivated once per drag. The pointer is merely handed to the viewer, not
  // dereferenced, because the manipulator may have ended already.
  VEXManipulator* manipulator = std::exchange(_activated, nullptr);
  if (!manipulator)
    return;
  if (VEXVizViewer* viewer = GetViewer())
    viewer->RemoveManipulatorToActive(manipulator);
  if (VEXKyBaseComponent* candidate = GetCandidate())
    candidate->DeactivateRemote();
}

// The drag ends before the preactivation, the reverse of how they began. Without a drag in
// progress EndDrag does nothing and just the preactivation ends.
void VEXKyRemoteManipulator::LeaveCandidate() {
  EndDrag();
  if (VEXKyBaseComponent* candidate = GetCandidate())
    candidate->EndPreactivateRemote();
}
