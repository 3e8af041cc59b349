#pragma once

#include "VEXClass.h"
#include "VEXProjector.h"
#include "VEXRepList.h"
#include "VEXViewport.h"

class VEXMathBox;
class VEXVizViewer;

/// From where and how large a viewer shows something. A copy belongs to no viewer and publishes nothing.
class VEXViewpoint : public VEXClass<VEXViewpoint, VEXBaseUnknown> {
public:
  VEXViewpoint() = default;
  VEXViewpoint(const VEXViewpoint& other) : VEXClass(other), _viewport(other._viewport) {}
  VEXViewpoint& operator=(const VEXViewpoint&);

  VEXVizViewer* GetViewer() const { return _viewer; } // null possible
  virtual VEXProjector GetProjector(float width, float height, float mmInSupportUnit) const = 0;
  /// The directions to the right, upwards and into the scene.
  virtual void GetAxes(VEXMathVector& right, VEXMathVector& up, VEXMathVector& sight) const = 0;
  /// Shows a box, given along these, in the middle of a window.
  virtual void Frame(const VEXMathBox& alongAxes, float width, float height, float mmInSupportUnit) = 0;

  // Reps that are seen from here only.
  void AddRep(VEXRep*);
  void RemoveRep(VEXRep*);
  const VEXRepList& GetReps() const { return _reps; }

  void GetViewport(float& left, float& bottom, float& width, float& height) const; // all 0 = the whole window
  void SetViewport(const VEXViewport&);
  const VEXViewport& GetViewport() const { return _viewport; }

  /// Changes between the two count as one: one event, one redraw. A change outside is one by itself.
  void BeginModification() { ++_open; }
  void EndModification(int = 1);

  static inline const char* const VIEWPOINT_MODIFIED = "VEXViewpoint::VIEWPOINT_MODIFIED";
  // Around the changes of an animated move.
  static inline const char* const VIEWPOINT_ANIMATION_STARTED = "VEXViewpoint::VIEWPOINT_ANIMATION_STARTED";
  static inline const char* const VIEWPOINT_ANIMATION_STOPED = "VEXViewpoint::VIEWPOINT_ANIMATION_STOPED";

protected:
  void Changed(); // after each change
  void TellRepsChanged() const;

private:
  friend class VEXVizViewer;
  VEXVizViewer* _viewer = nullptr;
  VEXRepList _reps{[this] { TellRepsChanged(); }};
  VEXViewport _viewport;
  int _open = 0;
  bool _changed = false;
};

using VEXViewpoint_var = VEXVar<VEXViewpoint>;
