/*
 * Keeps a camera as a target, three axes and a distance, and derives the eye from them. The
 * setters and the two framing methods change these fields and then call Changed(), which publishes
 * the change and redraws through the viewer. GetProjector turns the fields into the projector used
 * for drawing, picking and mouse lines, so each scale set here takes effect there.
 */
#include "VEX3DViewpoint.h"

#include "VEXCallbackManager.h"
#include "VEXEventScope.h"
#include "VEXMathBox.h"
#include "VEXVizViewer.h"

void VEX3DViewpoint::SetOrigin(const VEXMathPointf& eye) {
  // The eye is not stored but is the target less sight times distance, so the target is placed
  // where the eye comes out right. With sight (0, 0, -1) and distance 1000, an eye at (0, 0, 1000)
  // gives the target (0, 0, 0). A later SetDirections keeps the target and so moves the eye.
  _target = VEXMathPoint(eye) + _sight * _distance;
  Changed();
}

void VEX3DViewpoint::SetTarget(const VEXMathPointf& target) {
  _target = target;
  Changed();
}

void VEX3DViewpoint::SetDirections(const VEXMathDirectionf& sight, const VEXMathDirectionf& up) {
  _sight = VEXMathDirection(sight);
  VEXMathVector right = _sight ^ VEXMathVector(up);
  // Parallel directions have a cross product of no length, which gives no right axis. Y then
  // stands in for up, or Z when the sight itself is within about 26 degrees of Y.
  if (right.SquareNorm() < 1e-12) // looking along what should be up
    right = _sight ^ (std::abs(_sight.y) < 0.9 ? VEXMathVector(0, 1, 0) : VEXMathVector(0, 0, 1));
  _right = right;
  // Up is computed anew, because the one given need not be perpendicular to the sight.
  _up = _right ^ _sight;
  Changed();
}

void VEX3DViewpoint::SetZoom(float zoom) {
  if (zoom > 0)
    _zoom = zoom;
  Changed();
}

void VEX3DViewpoint::SetStretchRatio(float ratio) {
  if (ratio > 0)
    _stretch = ratio;
  Changed();
}

void VEX3DViewpoint::SetProjectionType(VEXProjectionType type) {
  _projection = type;
  Changed();
}

VEXProjector VEX3DViewpoint::GetProjector(float width, float height, float mmInSupportUnit) const {
  const VEXViewport& part = GetViewport();
  // A viewport counts from the lower edge but pixels count from the upper one: in a window 600
  // high, a part with y 0 and height 200 has its centre at 500.
  const VEXMathPoint2D centre = part.IsWhole()
                                    ? VEXMathPoint2D(width / 2, height / 2)
                                    : VEXMathPoint2D(part.x + part.width / 2, height - part.y - part.height / 2);
  const double scale = mmInSupportUnit * _zoom;
  return {_target,
          _right * (scale / _stretch),
          _up * scale,
          _sight,
          centre,
          _distance,
          _projection == VEXConicProjection ? _distance : 0};
}

void VEX3DViewpoint::ComputePixelFromModel(const VEXMathPoint& point, float width, float height, float mmInSupportUnit,
                                           float& x, float& y, float stretchRatio) const {
  // The copy has no viewer, so another stretch can be tried without an event or a redraw.
  VEX3DViewpoint stretched = *this;
  if (stretchRatio > 0)
    stretched._stretch = stretchRatio;
  const VEXMathPoint pixel = stretched.GetProjector(width, height, mmInSupportUnit).ToPixel(point);
  x = static_cast<float>(pixel.x);
  y = static_cast<float>(pixel.y);
}

float VEX3DViewpoint::ComputePixelSize(float mmInSupportUnit) const {
  return static_cast<float>(_stretch / (mmInSupportUnit * _zoom));
}

void VEX3DViewpoint::Frame(const VEXMathBox& box, float width, float height, float mmInSupportUnit) {
  if (box.IsEmpty() || width <= 0 || height <= 0)
    return;
  constexpr double filled = 0.86; // of the window
  const VEXMathVector size = box.GetHigh() - box.GetLow();
  const VEXMathPoint middle = box.GetLow() + size / 2;
  // The box is measured along the axes of the view, so its middle has to be put together from them
  // to become a point of the model.
  _target = VEXMathPoint() + _right * middle.x + _up * middle.y + _sight * middle.z;
  const double diagonal = size.Norm();
  // At 2.5 diagonals the eye stays outside the box, and the divisor below is at least two
  // diagonals.
  _distance = _projection == VEXConicProjection && diagonal > 0 ? 2.5 * diagonal : std::max(1000.0, 1.5 * diagonal);
  // What is nearer than the target appears larger.
  const double enlarged = _projection == VEXConicProjection ? _distance / (_distance - size.z / 2) : 1;
  const double across = size.x * enlarged / _stretch, up = size.y * enlarged;
  // A side without extent counts as infinite and leaves the choice to the other; a single point
  // keeps the zoom. A flat 100 by 100 box in 800 by 600 pixels at 4 pixels per millimetre gets
  // 0.86 / 4 * 6 = 1.29, thus 516 pixels of 600.
  if (across > 0 || up > 0)
    _zoom = filled / mmInSupportUnit *
            std::min(across > 0 ? width / across : VEXMathInfinite, up > 0 ? height / up : VEXMathInfinite);
  Changed();
}

VEX3DViewpoint_var VEX3DViewpoint::Under(const VEXMathTransformation& placement) const {
  const VEXMathTransformation toLocal = placement.GetInverse();
  const VEX3DViewpoint_var under = VEX3DViewpoint_var::Take(new VEX3DViewpoint(*this));
  under->_target = toLocal * _target;
  under->_sight = toLocal * _sight;
  under->_up = toLocal * _up;
  under->_right = toLocal * _right;
  // Measured along the right axis alone. If the placement doubles lengths, unit is 2: zoom doubles
  // and distance halves, so the picture stays the same.
  const double unit = (placement * VEXMathVector(under->_right)).Norm(); // a length of 1 there, here
  under->_zoom = _zoom * unit;
  under->_distance = _distance / unit;
  return under;
}

void VEX3DViewpoint::FrameRectangle(int x1, int y1, int x2, int y2) {
  const VEXVizViewer* viewer = GetViewer();
  if (!viewer || x1 == x2 || y1 == y2)
    return;
  float width, height;
  viewer->GetGraphicSize(width, height);
  const VEXMathPoint2Df middle(static_cast<float>(x1 + x2) / 2, static_cast<float>(y1 + y2) / 2);
  const VEXMathLine through = viewer->GetMouseLine(middle);
  const double larger = width / std::abs(x2 - x1), higher = height / std::abs(y2 - y1);
  // Moves the target to where the line through the rectangle's middle meets the plane through the
  // old target across the sight, so the depth does not change.
  _target = through.EvalPoint((_target - through.GetOrigin()) * _sight / (through.GetStep() * _sight));
  _zoom *= higher;
  // The horizontal scale is zoom / stretch. For 200 by 300 pixels in an 800 by 600 window, larger
  // is 4 and higher is 2: zoom doubles, stretch halves, and the width grows fourfold.
  _stretch = static_cast<float>(_stretch * higher / larger);
  Changed();
}

void VEX3DViewpoint::UserTurn(const VEXMathDirection& axis, double degrees, int steps) {
  // While this is open, each step publishes its change but Draw() only marks the viewer.
  const VEXEventScope act;
  GetCallbackManager()->DispatchCallbacks(VIEWPOINT_ANIMATION_STARTED);
  for (int i = 0; i < steps; ++i) {
    const double angle = degrees / steps * VEXDegreeToRadian;
    SetDirections(VEXMathDirectionf(VEXMathDirection(VEXMathVector(_sight).Rotate(axis, angle))),
                  VEXMathDirectionf(VEXMathDirection(VEXMathVector(_up).Rotate(axis, angle))));
  }
  GetCallbackManager()->DispatchCallbacks(VIEWPOINT_ANIMATION_STOPED);
}
