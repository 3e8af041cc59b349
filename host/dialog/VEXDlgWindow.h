#pragma once

#include "VEXDialog.h"

/// Base of the windows: what stands on the screen by itself.
class VEXDlgWindow : public VEXClass<VEXDlgWindow, VEXDialog> {
public:
  VEXDlgWindow(VEXDialog* parent, const VEXString& name, std::uint64_t style = 0);
  ~VEXDlgWindow() override;

  VEXNotification* GetWindCloseNotification() { return Event<VEXDlgWindCloseNotification>(); }
  VEXNotification* GetWindSizeNotification() { return Event<VEXDlgWindSizeNotification>(); }
  static std::vector<VEXDlgWindow*> GetWindows(); // those shown, the last shown last
  void SetVisibility(unsigned long state) override;

  /// A hand closes the window: if nobody then has hidden or ended it, it hides itself.
  virtual bool UserClose();
  bool UserResize(int width, int height); // what is inside; the viewers follow first

  void GetSize(int& width, int& height) const override; // with its title
  void WriteSvg(std::ostream&) const override;
  void RequestDelayedDestruction() override;

protected:
  bool IsFloating() const override { return true; }
  virtual int GetFootHeight() const { return 0; } // below what is inside
  static constexpr int HeadHeight = 28;

private:
  int _width = 0, _height = 0; // given by a hand; 0: as its children need
};
