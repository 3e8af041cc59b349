#pragma once

#include "VEXViewpoint.h"

/// A flat view: all that a flat viewer shows, or something that lies over a scene. One scale serves both axes.
class VEX2DViewpoint : public VEXClass<VEX2DViewpoint, VEXViewpoint> {
public:
  /// The origin is where the point (0, 0) appears, in pixels from the middle, y upwards; the scale is pixels for a
  /// unit.
  explicit VEX2DViewpoint(const VEXMathPoint2D& origin = {}, float scale = 1) : _origin(origin), _scale(scale) {}

  void SetOrigin(const VEXMathPoint2D& origin);
  const VEXMathPoint2D& GetOrigin() const { return _origin; }
  void SetZoom(float scale);
  float GetZoom() const { return _scale; }
  void ShowRange(const VEXMathPoint2D& low, const VEXMathPoint2D& high, float width, float height); // in its middle

  /// The window that the view is made for: its size and the resolutions that VEXGraphicWindow answers. Until then it is
  /// made for any.
  void SetProjection(float width, float height, float xResolution, float yResolution);
  /// The origin that puts (0, 0) so many pixels from the lower right corner.
  VEXMathPoint2D ComputePointFromOffset(float dx, float dy, float width, float height, float xResolution,
                                        float yResolution) const;
  void ComputeModelFromPixel(float x, float y, float width, float height, float xResolution, float yResolution,
                             float& modelX, float& modelY) const;

  // How far a hand may go.
  void SetZoomBounds(float min, float max) { _leastZoom = min, _greatestZoom = max; }
  void SetTranslationBounds(float xmin, float xmax, float ymin, float ymax); // what can be seen of the model
  void UserPan(float dx, float dy);                                          // pixels, y upwards
  void UserZoom(float factor);                                               // about the middle

  // Drawn without being picked.
  void AddFurtiveRep(VEXRep* rep) { _furtive.Add(rep); }
  void RemoveFurtiveRep(VEXRep* rep) { _furtive.Remove(rep); }
  const VEXRepList& GetFurtiveReps() const { return _furtive; }

  VEXProjector GetProjector(float width, float height, float mmInSupportUnit) const override;
  void GetAxes(VEXMathVector& right, VEXMathVector& up, VEXMathVector& sight) const override {
    right = {1, 0, 0}, up = {0, 1, 0}, sight = {0, 0, -1};
  }
  void Frame(const VEXMathBox& alongAxes, float width, float height, float mmInSupportUnit) override;

private:
  void MoveTo(VEXMathPoint2D origin);

  VEXMathPoint2D _origin;
  float _scale, _width = 0, _height = 0;
  float _leastZoom = 0, _greatestZoom = 0; // 0: none
  VEXMathPoint2D _low, _high;              // of the bounds; equal: none
  VEXRepList _furtive{[this] { TellRepsChanged(); }};
};

using VEX2DViewpoint_var = VEXVar<VEX2DViewpoint>;
