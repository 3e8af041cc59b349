/*
 * Walks a tree of reps and keeps what holds at the present place: the frame of coordinates, the
 * state and the path. DrawFrom sets up frame and state, DrawRep enters a rep and restores both
 * state and path behind it, and the rep's DrawShading calls back to test visibility, take
 * attributes and hand over primitives. Texts and images become boxes in pixels here before the
 * derived class gets them. The frame exists only during DrawFrom, so whatever projects a point
 * must be called within it.
 */
#include "VEXRender.h"

#include <algorithm>

#include "VEXGraphicPrimitive.h"
#include "VEXPalette.h"
#include "VEXPixelImage.h"
#include "VEXScopeExit.h"
#include "VEXTextWidth.h"
#include "VEXXHContext.h"

namespace {

constexpr double widthOfCharacter = 0.58, heightOfLine = 1.25; // for a size of 1

// A size of 0, the default of the text methods, or below gives 12.
float UsualWithoutSize(float size) { return size > 0 ? size : 12; }

/// Copies those attributes of which the codes are named.
void Copy(const VEXGraphicAttributeSet& from, unsigned which, VEXGraphicAttributeSet& to) {
  if (which & VEXRep::Colour) {
    unsigned r, g, b, a;
    from.GetColorRGBA(r, g, b, a);
    to.SetColorRGBA(r, g, b, a);
    to.SetColor(from.GetColor());
  }
  if (which & VEXRep::Thickness)
    to.SetThickness(from.GetThickness());
  if (which & VEXRep::LineType)
    to.SetLineType(from.GetLineType());
  // RaisePriority takes a difference. The casts let it be negative: from 2 onto 5 it is -3.
  if (which & VEXRep::Priority)
    to.RaisePriority(static_cast<int>(from.GetPriority()) - static_cast<int>(to.GetPriority()));
}

} // namespace

double VEXGetTextWidth(const VEXUnicodeString& text, float size) {
  // An estimate from the number of characters alone: ten of them at size 12 give 0.58 * 12 * 10 =
  // 69.6.
  return widthOfCharacter * UsualWithoutSize(size) * text.GetLength();
}

VEXRender::VEXRender(float width, float height, float mmInSupportUnit)
    : _width(width), _height(height), _mmInSupportUnit(mmInSupportUnit), _left(0), _top(0), _right(width),
      _bottom(height) {}

void VEXRender::SetWindow(double left, double top, double right, double bottom) {
  // Only the visibility tests use this window; projection and the placing of texts keep to the
  // whole width and height.
  _left = left, _top = top, _right = right, _bottom = bottom;
}

template <class F> void VEXRender::From(const VEXViewpoint& viewpoint, Layer layer, F draw) {
  const Frame frame{&viewpoint, viewpoint.GetProjector(_width, _height, _mmInSupportUnit), {}};
  // The frame is a local of this call, so the pointer is cleared before it dies.
  _frame = &frame;
  _sceneViewpoint = &viewpoint;
  _isFlat = !dynamic_cast<const VEX3DViewpoint*>(&viewpoint);
  const VEXScopeExit leave([this] { _frame = nullptr; });
  // Nothing of an earlier walk may leak in. The layer is set after the reset, which would
  // otherwise put it back to Scene.
  _state = {};
  _state.layer = layer;
  draw();
}

void VEXRender::DrawFrom(const VEXViewpoint& viewpoint, const VEXRepList& reps, Layer layer) {
  From(viewpoint, layer, [&] {
    for (int i = 0; i < reps.Size(); ++i)
      DrawRep(reps[i]);
  });
}

void VEXRender::DrawFrom(const VEXViewpoint& viewpoint, VEXRep* rep, Layer layer) {
  From(viewpoint, layer, [&] { DrawRep(rep); });
}

void VEXRender::DrawRep(VEXRep* rep) {
  // A rep refused here takes all below it along, since its DrawShading is not called.
  if (!rep || rep->_hidden || (rep->_unpickable && IsPicking()) ||
      (!_aside.empty() && std::find(_aside.begin(), _aside.end(), rep) != _aside.end()))
    return;
  // The state is copied before the rep changes it. Whatever the rep or its children do to
  // attributes, light mode, layer or inherited values is thus undone for its next sibling.
  const VEXScopeExit leave([this, state = _state] {
    _state = state;
    _path.pop_back();
  });
  _path.push_back(rep);
  TakeStateOf(*rep);
  if (rep->_matrix)
    DrawPlaced(*rep);
  else
    rep->DrawShading(*this, 0);
}

void VEXRender::TakeStateOf(const VEXRep& rep) {
  // Replaced, not added to: a rep does not inherit the lights of its father through the state.
  _state.highlighted = rep._highlighted;
  _state.lowlighted = rep._lowlighted;
  VEXGraphicAttributeSet attributes = rep._attributes;
  // Inherited values fill in only what the rep has not set itself. If colour and thickness are
  // passed on and the rep has its own colour, only the thickness is copied.
  if (const unsigned missing = _state.passedOnMask & ~rep._own)
    Copy(_state.passedOn, missing, attributes);
  if (rep._passedOn) {
    // Comes after the filling in, so what this rep passes on may itself be inherited. Bits passed
    // on from higher up stay in the mask.
    Copy(attributes, rep._passedOn, _state.passedOn);
    _state.passedOnMask |= rep._passedOn;
  }
  TakeAttributes(attributes);
}

void VEXRender::DrawPlaced(VEXRep& rep) {
  const VEXMathTransformation placement = rep._matrix->GetTransformation();
  const auto* camera = dynamic_cast<const VEX3DViewpoint*>(_frame->viewpoint);
  VEX3DViewpoint_var under;
  if (camera && !VEXXHContext::Run([&] { under = camera->Under(placement); }))
    return; // flattened into a plane or less
  const Frame* outer = _frame;
  // In a flat view the viewpoint stays as it was and the projector alone carries the placement. In
  // toScene the innermost placement acts first, then those above it.
  const Frame frame{under ? static_cast<const VEXViewpoint*>(under.operator->()) : outer->viewpoint,
                    outer->projector.Under(placement), outer->toScene * placement};
  _frame = &frame;
  // The inner frame and its viewpoint are locals; the outer frame must be back before they go.
  const VEXScopeExit leave([this, outer] { _frame = outer; });
  rep.DrawShading(*this, 0);
}

int VEXRender::TakeAttributes(const VEXGraphicAttributeSet& attributes) {
  _state.attributes = attributes;
  if (_state.highlighted)
    _state.attributes.SetHighlight(1);
  if (_state.lowlighted)
    _state.attributes.SetLowlight(1);
  // The attributes are taken even when the answer is 0; it is the caller who must then leave out
  // the figures.
  return !attributes.IsNoShow() && !(attributes.IsNoPick() && IsPicking());
}

void VEXRender::SetAttributeValue(unsigned rgba) {
  // The red part is in the highest byte: 0xFF800040 gives 255, 128, 0 and 64.
  _state.attributes.SetColorRGBA(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255);
  _state.attributes.SetColor(VEXPalette::ByParts);
}

int VEXRender::IsTouching(const VEXMathPoint& pixel, double modelRadius, double screenRadius) const {
  // Handled apart because the pixels per unit grow without bound near depth 0 and turn negative
  // behind it. With a radius of 10, a centre at depth -4 still counts and one at -12 does not.
  if (_frame->projector.IsPerspective() && pixel.z <= modelRadius)
    return pixel.z > -modelRadius; // the eye is inside
  // The model radius is scaled at the depth of the centre; the screen radius is in millimetres and
  // is the same at any depth.
  const double radius = modelRadius * _frame->projector.GetPixelsPerUnit(pixel.z) + screenRadius * _mmInSupportUnit;
  // Tests the square around the circle, so a figure just off a corner of the window may still
  // pass.
  return pixel.x + radius >= _left && pixel.x - radius <= _right && pixel.y + radius >= _top &&
         pixel.y - radius <= _bottom;
}

int VEXRender::IsVisible3D(const VEXGraphicAttributeSet& attributes, const VEX3DBoundingSphere& sphere, VEXRep*, int) {
  if (attributes.IsNoShow() || (attributes.IsNoPick() && IsPicking()))
    return 0;
  if (!sphere.IsSet())
    return 1;
  // The lift lasts until DrawRep restores the state, so the figures that follow this test get it
  // too. A layer of InFront is left alone.
  if (sphere.GetState() == 2 && _state.layer == Scene)
    _state.layer = OverScene;
  // Such a sphere is seen without a test when drawing; picking still asks whether it touches the
  // window.
  return (sphere.GetState() == 2 && !IsPicking()) ||
         IsTouching(_frame->projector.ToPixel(sphere.GetCenter()), sphere.GetRadius(), sphere.GetScreenRadius());
}

int VEXRender::IsVisible2D(const VEXGraphicAttributeSet& attributes, const VEX2DBoundingBox& box, VEXRep*) {
  if (attributes.IsNoShow() || (attributes.IsNoPick() && IsPicking()))
    return 0;
  const VEXMathPointf centre(box.GetCenter().x, box.GetCenter().y, 0);
  // The box is tested as a circle around its centre, and unlike in 3D the layer does not change.
  return !box.IsSet() || (box.GetState() == 2 && !IsPicking()) ||
         IsTouching(_frame->projector.ToPixel(centre), box.GetRadius(), box.GetScreenRadius());
}

void VEXRender::DrawPrimitive(VEXGraphicPrimitive* gp) {
  if (!gp)
    return;
  const VEXScopeExit leave([this, outer = _state.object] { _state.object = outer; });
  // A primitive without an object of its own keeps that of the primitive around it.
  if (gp->GetModelObject())
    _state.object = gp->GetModelObject();
  gp->DrawOn(*this);
}

float VEXRender::GetPixelFromModelRatio(const VEXMathPointf& at) const {
  return static_cast<float>(_frame->projector.GetPixelLength(_frame->projector.ToPixel(at).z));
}

void VEXRender::Draw3DText(const float* point, const VEXUnicodeString& text, VEXAnchorPoint anchor, float size,
                           int background) {
  DrawTextAt(_frame->projector.ToPixel(VEXMathPointf(point)), text, anchor, size, background);
}

void VEXRender::Draw2DText(const float* point, const VEXUnicodeString& text, VEXAnchorPoint anchor, float size,
                           int background, const VEXGraphicAttributeSet* box, const VEXGraphicAttributeSet* border) {
  const VEXMathPoint pixel = _frame->projector.ToPixel(VEXMathPointf(point[0], point[1], 0));
  DrawTextAt(pixel, text, anchor, size, background, box, border, true);
}

namespace {

/// A label beside a point near the edge moves in as far as it must to be read.
double MoveIn(double left, double width, double point, double whole) {
  // In a window 800 wide, a label of 60 that starts at 780 moves to 740. One wider than the window
  // starts at 0, so its beginning is readable. If the point itself is outside, the label stays
  // with it.
  return point < 0 || point > whole ? left : std::max(std::min(left, whole - width), 0.);
}

} // namespace

void VEXRender::DrawTextAt(const VEXMathPoint& pixel, const VEXUnicodeString& text, VEXAnchorPoint anchor, float size,
                           int background, const VEXGraphicAttributeSet* fill, const VEXGraphicAttributeSet* border,
                           bool staysInView) {
  if (_frame->projector.IsBehindEye(pixel) || text.IsEmpty())
    return;
  // Settled before the box is measured, so DrawText gets the same size that the box was made for.
  size = UsualWithoutSize(size);
  const double width = VEXGetTextWidth(text, size), height = heightOfLine * size;
  // The anchor is a row times 3 plus a column. Anchor 4 at pixel (100, 50) with a box of 60 by 30
  // is row 1, column 1: bottom 65, left 70, centred on the point. Row 0 puts the text above the
  // point, column 0 to its right.
  const double bottom = pixel.y + anchor / 3 * height / 2;
  double left = pixel.x - anchor % 3 * width / 2;
  if (staysInView)
    left = MoveIn(left, width, pixel.x, _width);
  DrawText({pixel, left, bottom - height, left + width, bottom, fill, border}, text, size, background);
}

void VEXRender::DrawImage(const float* middle, const VEXPixelImage* image, int, int, int) {
  // A null image keeps these zeros and leaves by the same test as an empty one, before it is
  // dereferenced.
  int width = 0, height = 0;
  if (image)
    image->GetSize(width, height);
  const VEXMathPoint at = _frame->projector.ToPixel(VEXMathPointf(middle));
  if (width == 0 || height == 0 || _frame->projector.IsBehindEye(at))
    return;
  const double x = width * image->GetXPixelSize() / 2, y = height * image->GetYPixelSize() / 2;
  DrawPicture({at, at.x - x, at.y - y, at.x + x, at.y + y}, *image);
}

void VEXRender::DrawImageAt(const float* corner, const VEXPixelImage* image, bool inModelUnits) {
  int width = 0, height = 0;
  if (image)
    image->GetSize(width, height);
  if (width == 0 || height == 0)
    return;
  const VEXMathPoint at = _frame->projector.ToPixel(VEXMathPointf(corner));
  // The scale is that at the depth of the corner. An image 20 high with pixel size 0.5 is 10
  // pixels high, or 30 in model units where a unit takes 3 pixels.
  const double unit = inModelUnits ? _frame->projector.GetPixelsPerUnit(at.z) : 1;
  // As y runs downwards, the top is the corner's y less the height.
  DrawPicture(
      {at, at.x, at.y - height * image->GetYPixelSize() * unit, at.x + width * image->GetXPixelSize() * unit, at.y},
      *image);
}
