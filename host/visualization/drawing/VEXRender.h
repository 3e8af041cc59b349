#pragma once

#include "VEX2DBoundingBox.h"
#include "VEX3DBoundingSphere.h"
#include "VEX3DViewpoint.h"
#include "VEXAnchorPoint.h"
#include "VEXGraphicAttributeSet.h"
#include "VEXRep.h"
#include "VEXUnicodeString.h"

class VEX3DFaceGP;
class VEXGraphicPrimitive;
class VEXPixelImage;

/// Walks over what a viewer shows. Reps and primitives ask it what they need and hand it their figures; what becomes of
/// these, a drawing or a pick, is the business of its kinds.
///
/// Everything is said and asked in the coordinates of the rep being drawn, whatever placements lie above it. Points are
/// x y z, in flat views as well, where z is 0.
class VEXRender : public VEXClass<VEXRender, VEXBaseUnknown> {
public:
  VEXRender(float width, float height, float mmInSupportUnit);

  void DrawRep(VEXRep*);                           // and all below it, unless it is hidden
  virtual bool IsPicking() const { return false; } // does it look for what lies under the pointer?
  const VEXViewpoint* GetViewpoint() const { return _frame->viewpoint; }
  const VEXViewport* GetViewport() const { return &_frame->viewpoint->GetViewport(); }

  // Is there anything to draw? A bounding element never set holds everything.
  virtual int IsVisible3D(const VEXGraphicAttributeSet&, const VEX3DBoundingSphere&, VEXRep*, int = 0);
  virtual int IsVisible2D(const VEXGraphicAttributeSet&, const VEX2DBoundingBox&, VEXRep*);
  /// The attributes of the next figures. 0: nothing of them would be drawn.
  int TakeAttributes(const VEXGraphicAttributeSet&);
  void GetAttributes(VEXGraphicAttributeSet& attributes) const { attributes = _state.attributes; }
  void SetAttributeValue(unsigned rgba); // the colour of the next lines, until attributes are taken
  /// Surfaces are lit; it is switched off for texts, lines and arrow heads.
  int GetLightMode() const { return _state.lit; }
  void SetLightMode(int on) { _state.lit = on != 0; }
  /// Of a surfacic rep the element that comes next.
  void SetElement(int kind, int index) { _state.kind = kind, _state.index = index; }

  void DrawPrimitive(VEXGraphicPrimitive*); // null allowed
  virtual void DrawFace(const VEX3DFaceGP&) = 0;
  virtual void DrawPolyline(const float* points, int n, int = 0) = 0;
  virtual void DrawLines(const float* points, int n, int = 0, int = 0) = 0; // the points two by two
  virtual void DrawMarkers(const float* points, int n, int symbol) = 0;
  /// Triangles that are not lit; their corners are points from 0, which may have colours (0xRRGGBBAA).
  virtual void DrawTriangles(const float* points, int n, const std::vector<int>& corners,
                             const unsigned* colours = nullptr) = 0;
  void DrawImage(const float* middle, const VEXPixelImage*, int = 0, int = 0, int = 0); // its pixels are the screen's
  /// From its lower left corner. A pixel is one of the screen or a unit of the model, times the image's pixel size.
  void DrawImageAt(const float* corner, const VEXPixelImage*, bool inModelUnits);
  void Draw3DText(const float* point, const VEXUnicodeString&, VEXAnchorPoint, float size = 0, int background = 0);
  void Draw2DText(const float* point, const VEXUnicodeString&, VEXAnchorPoint, float size = 0, int background = 0,
                  const VEXGraphicAttributeSet* box = nullptr, const VEXGraphicAttributeSet* border = nullptr);

  // The length in the model of a screen millimetre and of a pixel at a point.
  float GetMMFromModelRatio(const VEXMathPointf& at) const { return GetPixelFromModelRatio(at) * _mmInSupportUnit; }
  float GetPixelFromModelRatio(const VEXMathPointf& at) const;
  float MeasureSphere(const VEX3DBoundingSphere& sphere) const { return GetPixelFromModelRatio(sphere.GetCenter()); }
  float GetGraphicWidth() const { return _width; }
  float GetGraphicHeight() const { return _height; }

  /// Draws what is seen from a viewpoint. Over the scene: nothing there hides it. In front: picked before all others.
  enum Layer { Scene, OverScene, InFront };
  void DrawFrom(const VEXViewpoint&, const VEXRepList&, Layer);
  void DrawFrom(const VEXViewpoint&, VEXRep*, Layer);                          // one of them
  void SetAside(std::vector<const VEXRep*> reps) { _aside = std::move(reps); } // these are not drawn

protected:
  struct Frame { // coordinates in which points arrive
    const VEXViewpoint* viewpoint;
    VEXProjector projector;
    VEXMathTransformation toScene;
  };
  struct Box { // of a text or an image, in pixels
    VEXMathPoint position;
    double left, top, right, bottom;
    const VEXGraphicAttributeSet *fill = nullptr, *border = nullptr; // none: as the background is
  };
  struct State {
    VEXGraphicAttributeSet attributes;
    VEXGraphicAttributeSet passedOn; // by fathers
    unsigned passedOnMask = 0;
    bool highlighted = false, lowlighted = false; // the rep
    bool lit = true;
    Layer layer = Scene;
    int kind = 0, index = 0;
    VEXBaseUnknown* object = nullptr; // that the primitive shows
  };

  virtual void DrawText(const Box&, const VEXUnicodeString&, float size, int background) = 0;
  virtual void DrawPicture(const Box&, const VEXPixelImage&) = 0;

  const Frame& GetFrame() const { return *_frame; }
  bool IsFlat() const { return _isFlat; } // the view: what is drawn later covers what was before
  const VEXViewpoint* GetSceneViewpoint() const { return _sceneViewpoint; } // outside all placements
  const State& GetState() const { return _state; }
  const std::vector<VEXRep*>& GetPath() const { return _path; }         // from the root to the rep being drawn
  void SetWindow(double left, double top, double right, double bottom); // only what may touch it is visible

private:
  template <class F> void From(const VEXViewpoint&, Layer, F draw);
  void TakeStateOf(const VEXRep&);
  void DrawPlaced(VEXRep&);
  int IsTouching(const VEXMathPoint& pixel, double modelRadius, double screenRadius) const;
  void DrawTextAt(const VEXMathPoint& pixel, const VEXUnicodeString&, VEXAnchorPoint, float size, int background,
                  const VEXGraphicAttributeSet* fill = nullptr, const VEXGraphicAttributeSet* border = nullptr,
                  bool staysInView = false);

  float _width, _height, _mmInSupportUnit;
  double _left, _top, _right, _bottom;
  const Frame* _frame = nullptr;
  const VEXViewpoint* _sceneViewpoint = nullptr;
  bool _isFlat = false;
  std::vector<const VEXRep*> _aside;
  State _state;
  std::vector<VEXRep*> _path;
};
