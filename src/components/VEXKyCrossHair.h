#pragma once

#include "VEX2DBagRep.h"
#include "VEX2DViewpoint.h"
#include "VEXCommand.h"

class VEXViewer;

/// Grey lines through the mouse, across the whole view in which it was started, for users who want them. Each move of
/// the mouse draws them anew, whatever else it does takes them away.
class VEXKyCrossHair : public VEXCommand {
public:
  explicit VEXKyCrossHair(VEXCommand* father);
  ~VEXKyCrossHair() override;

  HRESULT Build(); // starts it if the user wants it
  void CleanDependencies();
  void OnMouseCB(const char* event, void* publisher, VEXNotification*, void* data, int id);

private:
  VEXViewer* GetViewer() const; // where it is drawn; null possible
  void SwitchDrawing();
  void Erase();
  void Draw(VEXViewer*);
  void SetLine(int child, const VEXMathPoint2Df& from, const VEXMathPoint2Df& to);

  int _mouseCallback = 0;
  VEXVar<VEX2DBagRep> _lines;
  VEX2DViewpoint_var _overlay;
  bool _isDrawn = false;
};
