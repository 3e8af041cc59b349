/*
 * Edits three kinds of light, each through a Row that joins one slider with three colour editors.
 * The public setters and getters pick the row by its Kind, and the father identifies a change by
 * comparing a notification with the getters below, then reads the values back. Rows and
 * notifications share this one index, so the order of Kind ties them together.
 */
#pragma once

#include <array>

#include "VEXDlgEditor.h"
#include "VEXDlgFrame.h"
#include "VEXDlgRadioButton.h"
#include "VEXDlgSlider.h"
#include "VEXFrmDialog.h"

/// The panel of a light's colours: how much of each kind of light there is, or the colours themselves. It only tells
/// its father, which reads the values.
class VEXKyParameterDialog : public VEXClass<VEXKyParameterDialog, VEXFrmDialog> {
public:
  VEXKyParameterDialog(VEXDialog* parent, VEXCommand* father, const VEXString& name);
  // The panel holds plain pointers to its widgets and notifications, and a copy would share them.
  VEXKyParameterDialog(const VEXKyParameterDialog&) = delete;
  ~VEXKyParameterDialog() override;

  void SetSliderValues(float ambient, float diffuse, float specular); // 0 to 1, as all values here
  // The three pointers are read unchecked and must not be null.
  void SetAmbientRGB(const float* r, const float* g, const float* b) { _rows[Ambient].Show(*r, *g, *b); }
  void SetDiffuseRGB(const float* r, const float* g, const float* b) { _rows[Diffuse].Show(*r, *g, *b); }
  void SetSpecularRGB(const float* r, const float* g, const float* b) { _rows[Specular].Show(*r, *g, *b); }
  float GetAmbientValue() const { return _rows[Ambient].slider->GetCurrentValue(); }
  float GetDiffuseValue() const { return _rows[Diffuse].slider->GetCurrentValue(); }
  float GetSpecularValue() const { return _rows[Specular].slider->GetCurrentValue(); }
  void GetAmbientRGB(float* r, float* g, float* b) const { _rows[Ambient].Read(*r, *g, *b); }
  void GetDiffuseRGB(float* r, float* g, float* b) const { _rows[Diffuse].Read(*r, *g, *b); }
  void GetSpecularRGB(float* r, float* g, float* b) const { _rows[Specular].Read(*r, *g, *b); }

  VEXNotification* GetAmbientNotif() const { return _notifications[Ambient]; }
  VEXNotification* GetDiffuseNotif() const { return _notifications[Diffuse]; }
  VEXNotification* GetSpecularNotif() const { return _notifications[Specular]; }
  VEXNotification* GetAmbientRGBNotif() const { return _notifications[Colours + Ambient]; }
  VEXNotification* GetDiffuseRGBNotif() const { return _notifications[Colours + Diffuse]; }
  VEXNotification* GetSpecularRGBNotif() const { return _notifications[Colours + Specular]; }
  const char* GetResourceFilename(int level) const override;

private:
  // Colours is no row: it counts the three kinds and is also the offset to the second half of
  // _notifications. The colour notification of Diffuse is at Colours + Diffuse = 3 + 1 = 4, its
  // intensity one at 1. A new kind must stand before Colours, and both arrays must grow with it.
  enum Kind { Ambient, Diffuse, Specular, Colours };
  struct Row {
    VEXDlgSlider* slider;
    std::array<VEXDlgEditor*, 3> editors;
    // These are kept on another scale than the floats from 0 to 1 that pass through the public
    // methods.
    std::array<double, 3> parts{}; // of the colour that they show, 0 to 255
    void Show(float r, float g, float b);
    void Read(float& r, float& g, float& b) const;
    void TakeTyped();
  };
  Row MakeRow(Kind, const VEXString& name);
  void SwitchMode(VEXCommand*, VEXNotification*, void*);
  void TellFather(VEXCommand*, VEXNotification*, void* which);
  void TakeColour(VEXCommand*, VEXNotification*, void* kind);

  VEXDlgRadioButton* _whiteMode;
  VEXDlgFrame *_intensities, *_colours;
  std::array<Row, 3> _rows;
  // Places 0 to 2 are for the intensities, 3 to 5 for the colours, both in the order of Kind.
  std::array<VEXNotification*, 6> _notifications;
};
