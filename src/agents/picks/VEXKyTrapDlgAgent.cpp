/*
 * Zooms a view onto a dragged rectangle. AnalyseNotification takes mouse events of the viewer's
 * own window and drives the drag: the press stores a pixel, each move redraws the rectangle on the
 * overlay and the release frames the camera to it. FindCentre has to run before GetHalf, and
 * through it the scales, can be used, as both rest on _centre. Pixels serve for sizes and framing,
 * overlay coordinates for drawing. The viewer may close earlier than the agent, after which only
 * stored values are left.
 */
#include "VEXKyTrapDlgAgent.h"

#include <cmath>

#include "VEX2DCustomRep.h"
#include "VEX2DLineGP.h"
#include "VEX2DRectangleGP.h"
#include "VEXCompanion.h"
#include "VEXMouseEvent.h"
#include "VEXPalette.h"
#include "VEXRepPath.h"
#include "VEXViewer.h"
#include "VEXVueNotification.h"

namespace {

constexpr float Least = 5; // half a side, in pixels; what is smaller was no rectangle

bool IsEnough(const VEXMathPoint2Df& half) { return half.x > Least && half.y > Least; }

// A window 800 wide and half a side of 100 give 800 * 0.5 / 100 = 4. Small halves give 1, which
// also keeps zero out of the division.
float Enlargement(float window, float half) { return half > Least ? window * 0.5f / half : 1; }

/// All that happens to a camera while this lives is one change.
class Change {
public:
  explicit Change(VEX3DViewpoint* camera) : _camera(camera) { _camera->BeginModification(); }
  Change(const Change&) = delete;
  Change& operator=(const Change&) = delete;
  ~Change() { _camera->EndModification(1); }

private:
  VEX3DViewpoint* _camera;
};

} // namespace

VEXKyTrapDlgAgent::VEXKyTrapDlgAgent(VEXViewer* viewer, const VEXString& name) : VEXDialogAgent(name), _viewer(viewer) {
  _window = GetWindow();
  if (const VEX3DViewpoint* camera = GetCamera())
    _origin = camera->GetOrigin();
  ListenToViewer();
}

// _started and _trap keep their defaults: the rectangle belongs to the other agent, and sharing
// the pointer would destroy it twice.
VEXKyTrapDlgAgent::VEXKyTrapDlgAgent(const VEXKyTrapDlgAgent& other)
    : VEXDialogAgent(other), _viewer(other._viewer), _zoom(other._zoom), _scaleX(other._scaleX), _scaleY(other._scaleY),
      _referenceZoom(other._referenceZoom), _window(other._window), _validStretch(other._validStretch),
      _pressPoint(other._pressPoint), _pressPixel(other._pressPixel), _currentPixel(other._currentPixel),
      _centre(other._centre), _origin(other._origin), _currentPoint(other._currentPoint),
      _controlMode(other._controlMode), _outputSet(other._outputSet) {
  ListenToViewer();
}

VEXKyTrapDlgAgent::~VEXKyTrapDlgAgent() { HideTrap(); }

void VEXKyTrapDlgAgent::ListenToViewer() {
  AddCallback(_viewer, VEXViewer::VIEWER_DESTROYED, &VEXKyTrapDlgAgent::ViewerCloses);
}

// The rectangle goes first, while HideTrap can still reach the overlay through _viewer.
void VEXKyTrapDlgAgent::ViewerCloses(const char*, void*, VEXNotification*, void*, int) {
  HideTrap();
  _viewer = nullptr;
}

// Once the viewer is gone this is the size found at construction.
VEXKyTrapDlgAgent::Size VEXKyTrapDlgAgent::GetWindow() const {
  Size now = _window;
  if (_viewer)
    _viewer->GetGraphicSize(now.width, now.height);
  return now;
}

VEX3DViewpoint* VEXKyTrapDlgAgent::GetCamera() const { return _viewer ? _viewer->GetMain3DViewpoint() : nullptr; }

// The acquisition

void VEXKyTrapDlgAgent::InitializeAcquisition() {
  VEXDialogAgent::InitializeAcquisition();
  _outputSet = 0;
}

unsigned char VEXKyTrapDlgAgent::IsOutputSet() {
  VEXDialogAgent::IsOutputSet(); // which tells the command that it was asked
  return _outputSet != 0;
}

/// The agent's command may end in the middle of a drag.
VEXStatusChangeRC VEXKyTrapDlgAgent::Cancel(VEXCommand*, VEXNotification*) {
  HideTrap();
  // Otherwise the next drag would keep this one's _pressPoint.
  _started = 0;
  return VEXStatusChangeRCCompleted;
}

VEXNotifPropagationMode VEXKyTrapDlgAgent::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification);
  // StretchTrap and ShowTrap use _viewer unchecked and rely on this test.
  if (!mouse || !_viewer || mouse->GetWindow() != _viewer->GetSupport())
    return VEXNotifTransmit;
  const auto is = [notification](const char* className) { return notification->IsAKindOf(className) != 0; };
  if (is(VEXActivate::ClassName()))
    BeginTrap(*mouse);
  else if (is(VEXManipulate::ClassName()))
    StretchTrap(*mouse);
  else if (is(VEXEndManipulate::ClassName()))
    EndTrap();
  else if (!is(VEXEdit::ClassName()) && !is(VEXMove::ClassName()) && !is(VEXEndActivate::ClassName()) &&
           !is(VEXEndEdit::ClassName()))
    return VEXNotifTransmit;
  return VEXNotifDontTransmit;
}

void VEXKyTrapDlgAgent::BeginTrap(const VEXMouseEvent& mouse) {
  _pressPixel = _currentPixel = mouse.GetPosition();
  _validStretch = 0;
  // The mode is only switched on here; it outlasts the drag until ResetControlMode.
  if (mouse.GetModifier() & VEXControl)
    _controlMode = 1;
}

void VEXKyTrapDlgAgent::StretchTrap(const VEXMouseEvent& mouse) {
  VEXMathPointf behind;
  _currentPixel = mouse.GetPosition();
  _viewer->ComputeModelFromDeviceEvent(&mouse, _viewer->GetOverlayViewpoint(), _currentPoint, behind);
  // Done on the first move of a drag, from the pixel stored at the press.
  if (!std::exchange(_started, 1))
    _pressPoint = OnOverlay(_pressPixel.x, _pressPixel.y);
  // ShowTrap overwrites _trap, so the old rectangle has to go first.
  HideTrap();
  FindCentre();
  ShowTrap();
  _outputSet = 0;
  if (_validStretch)
    KeepScales();
  Accept();
}

void VEXKyTrapDlgAgent::EndTrap() {
  HideTrap();
  _started = 0;
  FindCentre();
  const VEXMathPoint2Df half = GetHalf();
  // In control mode the press was the centre, so the opposite corner is mirrored: press at 100 and
  // release at 130 give 70. _centre must not be worked out again after this, as it would then land
  // on that corner.
  if (_controlMode)
    _pressPixel = {2 * _centre.x - _currentPixel.x, 2 * _centre.y - _currentPixel.y};
  _validStretch = half.x >= Least && half.y >= Least;
  if (IsEnough(half)) {
    KeepScales();
    // GetReferenceZoom divides by the same _scaleY, so KeepScales comes first.
    _referenceZoom *= _scaleY;
    if (VEX3DViewpoint* camera = GetCamera()) {
      const Change change(camera);
      camera->FrameRectangle(static_cast<int>(_pressPixel.x), static_cast<int>(_pressPixel.y),
                             static_cast<int>(_currentPixel.x), static_cast<int>(_currentPixel.y));
    }
  }
  _outputSet = 1;
  Accept();
}

void VEXKyTrapDlgAgent::FindCentre() {
  _centre = _controlMode
                ? _pressPixel
                : VEXMathPoint2Df((_pressPixel.x + _currentPixel.x) / 2, (_pressPixel.y + _currentPixel.y) / 2);
}

VEXMathPoint2Df VEXKyTrapDlgAgent::GetHalf() const {
  return {std::abs(_currentPixel.x - _centre.x), std::abs(_currentPixel.y - _centre.y)};
}

void VEXKyTrapDlgAgent::KeepScales() {
  const VEXMathPoint2Df half = GetHalf();
  if (!IsEnough(half))
    return;
  const Size window = GetWindow();
  _scaleX = Enlargement(window.width, half.x);
  _scaleY = Enlargement(window.height, half.y);
}

// The rectangle over the view

VEXMathPoint2Df VEXKyTrapDlgAgent::OnOverlay(float x, float y) const {
  VEXMathPoint2Df there;
  _viewer->GetViewpointCoordinatesFromPixel(_viewer->GetOverlayViewpoint(), {x, y}, there);
  return there;
}

void VEXKyTrapDlgAgent::ShowTrap() {
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(VEXPalette::Violet);
  _trap = new VEX2DCustomRep;

  const VEXMathPoint2Df &p = _pressPixel, &c = _currentPixel;
  // With the press at (100, 100) and the mouse at (130, 120) the corners are (70, 120) and (130,
  // 80).
  if (_controlMode)
    _trap->AddGP(new VEX2DRectangleGP(OnOverlay(2 * p.x - c.x, c.y), OnOverlay(c.x, 2 * p.y - c.y)), attributes);
  else
    _trap->AddGP(new VEX2DRectangleGP(_pressPoint, {_currentPoint.x, _currentPoint.y}), attributes);

  const float a = std::abs(c.x - p.x) / 10, b = std::abs(c.y - p.y) / 10;
  const VEXMathPoint2Df cross[] = {OnOverlay(_centre.x - a, _centre.y), OnOverlay(_centre.x + a, _centre.y),
                                   OnOverlay(_centre.x, _centre.y - b), OnOverlay(_centre.x, _centre.y + b)};
  const float ends[] = {cross[0].x, cross[0].y, cross[1].x, cross[1].y, cross[2].x, cross[2].y, cross[3].x, cross[3].y};
  _trap->AddGP(new VEX2DLineGP(ends, 4, 1), attributes);

  const auto path = VEXVar<VEXRepPath>::Take(new VEXRepPath(_viewer->GetOverlayViewpoint(), _trap));
  path->SetFurtive(1);
  _viewer->AddRepFurtiveOverlay(path);
  _viewer->Draw();
}

void VEXKyTrapDlgAgent::HideTrap() {
  if (!_trap)
    return;
  if (_viewer) {
    // The path from ShowTrap was not kept, so one is built from the same viewpoint and rep to name
    // what goes.
    const auto path = VEXVar<VEXRepPath>::Take(new VEXRepPath(_viewer->GetOverlayViewpoint(), _trap));
    path->SetFurtive(1);
    _viewer->RemoveRepFurtiveOverlay(path);
    _viewer->Draw();
  }
  std::exchange(_trap, nullptr)->Destroy();
}

// The view

float VEXKyTrapDlgAgent::GetScaleX() const {
  // The stored scales only tell whether there was an enlargement; its size is worked out from the
  // last rectangle and the window as it is now.
  return _scaleX == 1 && _scaleY == 1 ? 1 : Enlargement(GetWindow().width, GetHalf().x);
}

float VEXKyTrapDlgAgent::GetScaleY() const {
  return _scaleX == 1 && _scaleY == 1 ? 1 : Enlargement(GetWindow().height, GetHalf().y);
}

// After an enlargement by 6 from 1 the first call gives 1 and the second 1/6.
float VEXKyTrapDlgAgent::GetReferenceZoom() { return _referenceZoom /= _scaleY; }

// Zoom and origin are those last stored, at construction or by SetViewerCarac, not the camera's
// present ones.
void VEXKyTrapDlgAgent::GetViewerCarac(float& zoom, VEXMathPointf& origin, float& scaleX, float& scaleY) const {
  zoom = _zoom;
  origin = _origin;
  const bool isTaken = IsEnough(GetHalf());
  scaleX = isTaken ? GetScaleX() : 1;
  scaleY = isTaken ? GetScaleY() : 1;
}

// The values are stored even when apply is 0 or there is no camera. Scales of 4 and 6 with a zoom
// of 1 give a stretch ratio of 6 / 4 = 1.5.
void VEXKyTrapDlgAgent::SetViewerCarac(float zoom, const VEXMathPointf& origin, float scaleX, float scaleY,
                                       int applyZoom, float referenceZoom, int apply) {
  _origin = origin;
  _scaleX = scaleX;
  _scaleY = scaleY;
  _zoom = zoom;
  _referenceZoom = referenceZoom;
  VEX3DViewpoint* camera = apply ? GetCamera() : nullptr;
  if (!camera)
    return;
  const Change change(camera);
  if (applyZoom)
    camera->SetZoom(scaleY * referenceZoom);
  camera->SetStretchRatio(zoom * scaleY / scaleX);
  camera->SetOrigin(origin);
}

// Uses the inverse of the ratio in SetViewerCarac, 4 / 6 for scales of 4 and 6, times the stored
// _zoom. Stores nothing itself.
void VEXKyTrapDlgAgent::BackViewerCarac(float, const VEXMathPointf& origin, float scaleX, float scaleY, int applyZoom) {
  VEX3DViewpoint* camera = GetCamera();
  if (!camera)
    return;
  const Change change(camera);
  if (applyZoom)
    camera->SetZoom(camera->GetZoom() * scaleY / scaleX);
  camera->SetStretchRatio(_zoom * scaleX / scaleY);
  camera->SetOrigin(origin);
}
