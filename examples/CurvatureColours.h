/*
 * Paints a surface by its mean curvature and shows a legend in the same colours. The colour scale
 * yields a strip of pixels, the map turns curvature into a place on that strip, and the material
 * joins the two. The extremes come back through the analysis interface and are kept until labels
 * are written. So the order is Colour first, then Update before a redraw and WriteExtremes after
 * it, and End at last.
 */
#pragma once

#include <array>

#include "VEX2DAnnotationTextRep.h"
#include "VEX2DPolygonRep.h"
#include "VEXEventSubscriber.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIDocEvents.h"
#include "VEXISpecObject.h"
#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyColorScaleParams.h"
#include "VEXKyDocumentServices.h"
#include "VEXKySurfCurvMap.h"
#include "VEXKyUnitServices.h"
#include "VEXMaterial.h"
#include "VEXPalette.h"
#include "VEXSurfacicRep.h"
#include "VEXViewer.h"

/// Colours a surface by its mean curvature: owns the map and the scale, and hears of the extremes.
class CurvatureColours : public VEXClass<CurvatureColours, VEXIKySurfCurvAna> {
public:
  // The scale must be complete before FillMap reads it, and FillMap must have made the image
  // before ShowScale takes its colours.
  explicit CurvatureColours(VEXViewer* view) : _view(view) {
    // With 13 blocks the five given colours sit at blocks 0, 3, 6, 9 and 12, and the others are
    // interpolated.
    int ends[] = {0, blocks / 4, blocks / 2, blocks - 1 - blocks / 4, blocks - 1}, red[] = {25, 38, 102, 255, 198},
        green[] = {80, 198, 187, 202, 40}, blue[] = {190, 218, 106, 40, 40}, opaque[] = {255, 255, 255, 255, 255};
    _scale.SetNbBlocks(blocks);
    _scale.SetImposedColorsMode(5, ends, red, green, blue, opaque, nullptr);
    _scale.SetMinMaxValues(-steepest, steepest);
    FillMap();
    ShowScale();
  }

  void Colour(const VEXISpecObject_var& feature) {
    _feature = feature;
    _map->SetAnalysis(this);
    SetMaterial(_material);
    const VEXIDocEvents_var steps = GetDocumentFromSpec(feature);
    _listener.AddCallback(steps, steps->GetUndoRedoEvent(), &Listener::Heard, this);
  }
  void Update() { _map->ResetMinMaxValues(); } // before the shape is drawn anew
  // Uses the extremes last reported; end 0 is the minimum, 1 the maximum. Old labels are destroyed
  // first, so repeated calls leave just two.
  void WriteExtremes() {
    for (int end = 0; end < 2; ++end) {
      if (_labels[end])
        _labels[end]->Destroy();
      const VEXUnicodeString text = VEXUnicodeString(end ? "Max " : "Min ") + InUnits(_values[end]);
      const VEXMathDirection2D up(0, 1);
      _labels[end] = new VEXKy3DAnnotationTextRep(_places[end], text, VEXBottomCenter, &up, 6, 1, 1);
      _view->AddRep(_labels[end], 1);
    }
  }
  // Unsubscribes first, or an undo could put the material back. To be called once and last, as the
  // pointers to labels and legend aren't reset.
  void End() {
    _listener.EndSubscriptions();
    SetMaterial(nullptr);
    for (VEXRep* label : _labels)
      if (label)
        label->Destroy();
    for (VEXRep* part : _legend)
      part->Destroy();
  }

  HRESULT SetSignedExtremeValues(double, double, double, double) override { return S_OK; }
  HRESULT SetMinMaxLocations(double& minimum, double& maximum, VEXMathPoint& lowest, VEXMathPoint& highest,
                             VEXMathDirection&, VEXMathDirection&, double*, double*) override {
    _values = {minimum, maximum};
    _places = {lowest, highest};
    return S_OK;
  }

private:
  /// A surface that an undo brings back is drawn anew.
  struct Listener : VEXClass<Listener, VEXEventSubscriber> {
    using VEXEventSubscriber::EndSubscriptions;
    void Heard(const char*, void*, VEXNotification*, void* colours, int) {
      const auto& self = *static_cast<CurvatureColours*>(colours);
      self.SetMaterial(self._material);
    }
  };
  static constexpr int blocks = 13;
  static constexpr double steepest = 0.033; // per millimetre

  static VEXUnicodeString InUnits(double curvature) {
    VEXUnicodeString text;
    GetCurvatureInCurrentUnit(curvature, text, VEXKyWithUnitSuffix);
    return text;
  }
  // A null material takes the colouring off. The cast to a reference throws if the feature's rep
  // isn't a surfacic one.
  void SetMaterial(VEXMaterial* material) const {
    if (GetDocumentFromSpec(_feature)) // else it is deleted
      dynamic_cast<VEXSurfacicRep&>(*VEXI3DGeoVisu_var(_feature)->GiveRep()).SetMaterial(material);
  }
  /// The blocks are the pixels of the image, so each boundary is where two of them meet.
  void FillMap() {
    int *red, *green, *blue, *fourth;
    _scale.InterpolateColors(red, green, blue, fourth);
    float* values;
    _scale.InterpolateValues(values);
    auto* pixels = new unsigned char[3 * blocks];
    for (int i = 0; i < blocks; ++i) {
      const int parts[] = {red[i], green[i], blue[i]};
      std::copy_n(parts, 3, pixels + 3 * i);
    }
    _image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(blocks, 1, 2, pixels));
    // 13 blocks meet at 12 boundaries, so one value fewer than blocks is read. Level k, from 0,
    // belongs to place (k + 1) / 13, which runs from 0.077 to 0.923.
    std::vector<double> levels(values, values + blocks - 1);
    std::vector<float> places;
    for (int i = 1; i < blocks; ++i)
      places.push_back(static_cast<float>(i) / blocks);
    _map->SetCurvatureAnalysisType(VEXKySurfCurvMap::Mean, 0);
    _map->ChangeValues(blocks - 1, levels.data(), places.data(), 0, 0);
    _material = VEXMaterial_var::Take(new VEXMaterial(_map, _image));
  }
  void ShowScale() {
    constexpr float left = 24, top = 24, width = 22, height = 20;
    const auto show = [this](VEXRep* rep) {
      _view->GetOverlayViewpoint()->AddRep(rep);
      _legend.push_back(rep);
    };
    float windowWidth, windowHeight;
    _view->GetGraphicSize(windowWidth, windowHeight);
    // The origin is the middle of the window, with y upwards. In 800 by 600 the left side is at
    // -376 and the middle at 300 - 24 - 130 = 146, so the blocks reach from 16 to 276.
    const float x = left - windowWidth / 2, middle = windowHeight / 2 - top - blocks * height / 2;
    for (int i = 0; i < blocks; ++i) {
      const float low = middle + (static_cast<float>(i) - blocks / 2.f) * height, high = low + height;
      const float corners[] = {x, low, x + width, low, x + width, high, x, high};
      auto* block = new VEX2DPolygonRep(corners, 4, 1);
      // Read from the image that the material uses, so the legend follows the surface. Red is in
      // the highest byte.
      const unsigned colour = _image->GetRgba(i, 0);
      block->SetColor(VEXPalette::ByParts);
      block->SetColorRGBA(colour >> 24, colour >> 16 & 255, colour >> 8 & 255);
      show(block);
    }
    // The limits stand at the outermost boundaries, one block in from each end: 5.5 x 20 = 110
    // above and below the middle. Zero falls in the middle of block 6.
    for (const int side : {-1, 0, 1})
      show(new VEX2DAnnotationTextRep(
          VEXMathPoint2Df(x + width + 8, middle + static_cast<float>(side) * (blocks / 2.f - 1) * height),
          InUnits(side * steepest), VEXMiddleLeft));
  }

  VEXViewer* _view;
  VEXISpecObject_var _feature;
  VEXKyColorScaleParams _scale;
  VEXVar<VEXKySurfCurvMap> _map = VEXVar<VEXKySurfCurvMap>::Take(new VEXKySurfCurvMap);
  VEXVar<VEXPixelImage> _image;
  VEXMaterial_var _material;
  std::array<double, 2> _values{};
  std::array<VEXMathPoint, 2> _places;
  std::array<VEXRep*, 2> _labels{};
  std::vector<VEXRep*> _legend;
  Listener _listener;
};
