#pragma once

#include <cstdint>

#include "VEXDlgFrame.h"
#include "VEXVisColorEditorPanel.h"

class VEX2DManipulator;
class VEX2DPolygonRep;
class VEX2DViewer;
class VEXKyNotification;

/// Shows a colour; a click on it opens the panel in which it is changed. Its father hears each click and each new
/// colour.
class VEXKyDlgColorFrame : public VEXClass<VEXKyDlgColorFrame, VEXDlgFrame> {
public:
  VEXKyDlgColorFrame(VEXDialog* parent, const VEXString& name, unsigned char, int width, int height);
  VEXKyDlgColorFrame(const VEXKyDlgColorFrame&) = delete;
  ~VEXKyDlgColorFrame() override;

  void SetColor(unsigned rgba); // red in the top byte; tells nobody
  void SetColor(unsigned r, unsigned g, unsigned b, unsigned a);
  void GetColor(unsigned& rgba) const { rgba = _color; }
  const char* GetColorFActivateNotification() const; // of the clicks
  VEXNotification* GetColorFEditNotification() const;

  void ManipulatorActivatedCB(VEXCommand*, VEXNotification*, void*);
  void ColorChangedCB(const char* event, void* publisher, VEXNotification*, void* data, int kind); // 2: tells only
  void ColorEditorOKCB(VEXCommand*, VEXNotification*, void*);
  void ColorEditorCancelCB(VEXCommand*, VEXNotification*, void*); // colours tried out stay

private:
  void ColorPickedCB(const char* event, void* publisher, VEXNotification*, void* data, int);
  void OpenPanel();
  void ClosePanel();
  void TellEdit();

  unsigned _color = 0xFF0000FF;
  VEX2DViewer* _viewer;
  VEX2DPolygonRep* _swatch;
  VEX2DManipulator* _manipulator;
  VEXKyNotification* _edited;
  VEXVar<VEXVisColorEditorPanel> _panel; // null while none is open
  static VEXKyDlgColorFrame* _editing;   // the one whose panel is open: all panels edit the same colour
};
