#pragma once

#include "VEXViewpoint.h"

enum VEXProjectionType { VEXParallelProjection = 0, VEXConicProjection = 1 };

/// A camera: an eye that looks at a target. At first it looks along -Z with Y upwards, 1 mm of the model being 1 mm on
/// the screen.
class VEX3DViewpoint : public VEXClass<VEX3DViewpoint, VEXViewpoint> {
public:
  // The eye and the target: moving one moves both.
  VEXMathPointf GetOrigin() const { return VEXMathPointf(GetEye()); }
  VEXMathPointf GetTarget() const { return VEXMathPointf(_target); }
  void SetOrigin(const VEXMathPointf&);
  void SetTarget(const VEXMathPointf&);

  VEXMathDirectionf GetSightDirection() const { return VEXMathDirectionf(_sight); } // into the scene
  VEXMathDirectionf GetUpDirection() const { return VEXMathDirectionf(_up); }
  VEXMathDirectionf GetRightDirection() const { return VEXMathDirectionf(_right); }
  void SetDirections(const VEXMathDirectionf& sight, const VEXMathDirectionf& up); // the target stays

  float GetZoom() const { return static_cast<float>(_zoom); } // screen millimetres for a unit of the model, upwards
  void SetZoom(float zoom);
  float GetStretchRatio() const {
    return _stretch;
  } // how much narrower the view is than high; exactly 1 until it is set
  void SetStretchRatio(float ratio);
  VEXProjectionType GetProjectionType() const { return _projection; }
  void SetProjectionType(VEXProjectionType);
  int GetState() const { return 0; } // an ordinary view

  // Where the line under the mouse begins and ends, from the eye; they clip nothing.
  float GetNearPlane() const { return static_cast<float>(_distance * 0.1); }
  float GetFarPlane() const { return static_cast<float>(_distance * 1.9); }

  VEXProjector GetProjector(float width, float height, float mmInSupportUnit) const override;
  void ComputePixelFromModel(const VEXMathPoint&, float width, float height, float mmInSupportUnit, float& x, float& y,
                             float stretchRatio) const;
  float ComputePixelSize(float mmInSupportUnit) const; // length of a pixel at the target

  void GetAxes(VEXMathVector& right, VEXMathVector& up, VEXMathVector& sight) const override {
    right = _right, up = _up, sight = _sight;
  }
  void Frame(const VEXMathBox& alongAxes, float width, float height, float mmInSupportUnit) override;
  /// What lies between two corners, in pixels of the viewer, then fills its window: the view is stretched for it.
  void FrameRectangle(int x1, int y1, int x2, int y2);
  void UserTurn(const VEXMathDirection& axis, double degrees, int steps = 4); // about the target, as an animated move
  /// The same camera for points that are placed so.
  VEXVar<VEX3DViewpoint> Under(const VEXMathTransformation& placement) const;

private:
  VEXMathPoint GetEye() const { return _target - _sight * _distance; }

  VEXMathPoint _target;
  VEXMathDirection _sight{0, 0, -1}, _up{0, 1, 0}, _right{1, 0, 0};
  double _distance = 1000, _zoom = 1;
  float _stretch = 1;
  VEXProjectionType _projection = VEXParallelProjection;
};

using VEX3DViewpoint_var = VEXVar<VEX3DViewpoint>;
