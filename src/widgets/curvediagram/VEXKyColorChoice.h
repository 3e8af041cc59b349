#pragma once

#include "VEX3DBagRep.h"
#include "VEX3DManipulator.h"
#include "VEXFrmDialog.h"

class VEXNavigation3DViewer;

/// A cube of coloured balls from which a colour is picked. Each one picked is told at once; Cancel and closing tell the
/// one before. The panel hides itself then.
class VEXKyColorChoice : public VEXClass<VEXKyColorChoice, VEXFrmDialog> {
public:
  /// What the father hears.
  class VEXKyColorChanged : public VEXClass<VEXKyColorChanged, VEXNotification> {
  public:
    enum Status { Accepted = 1, Refused, Picked };
    VEXKyColorChanged(int red = -1, int green = -1, int blue = -1, int status = 0)
        : _red(red), _green(green), _blue(blue), _status(status) {}
    int GetRed() const { return _red; }
    int GetGreen() const { return _green; }
    int GetBlue() const { return _blue; }
    int GetStatus() const { return _status; }

  private:
    int _red, _green, _blue, _status;
  };

  VEXKyColorChoice(VEXDialog* parent, VEXCommand* father, int red, int green, int blue);
  VEXKyColorChoice(const VEXKyColorChoice&) = delete;
  ~VEXKyColorChoice() override;

  void SetColor(int red, int green, int blue) { _picked = _initial = {red, green, blue}; } // not drawn
  void ShowIt();
  void HideIt() { SetVisibility(VEXDlgHide); }
  void DrawPalet();

  void NewColor(VEXCommand*, VEXNotification*, void* code);  // red + 256 green + 65536 blue
  void VeskMaTuer(VEXCommand*, VEXNotification*, void* how); // 1: OK

private:
  struct Color {
    int red, green, blue;
    friend bool operator==(const Color&, const Color&) = default;
  };
  void AddBall(const Color&);
  void RemoveBalls();
  void Tell(const Color&, int status);

  Color _picked, _initial;
  VEXVar<VEXNavigation3DViewer> _viewer;
  VEX3DBagRep* _palette = nullptr;
  std::vector<VEX3DManipulator*> _handles;
};
