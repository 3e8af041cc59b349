#pragma once

#include "VEXDlgFrame.h"
#include "VEXFrmDialog.h"
#include "VEXKy2DViewerStyle.h"

class VEXDlgCheckButton;

/// The window of a curve diagram: its viewers one below the other, and over them the buttons of their options.
class VEXKyDlgDiagramPanel : public VEXClass<VEXKyDlgDiagramPanel, VEXFrmDialog> {
public:
  // What the father hears.
  class VEXKyReframeNotification : public VEXClass<VEXKyReframeNotification, VEXNotification> {};
  class VEXKyVeskNotification : public VEXClass<VEXKyVeskNotification, VEXNotification> {}; // a hand has closed it
  class VEXKyScaleChangedNotification : public VEXClass<VEXKyScaleChangedNotification, VEXNotification> {
  public:
    explicit VEXKyScaleChangedNotification(int tag = -1) : _tag(tag) {}
    int GetTag() const { return _tag; } // an Option
    void SetTag(int tag) { _tag = tag; }

  private:
    int _tag;
  };

  enum Option { FitX, FitY, ToOrigin, LogarithmicY, InverseY, Options };
  /// Bits of the style, after one for each option's button.
  enum { WithoutOptions = 32, KeptWhenClosed = 64 };

  VEXKyDlgDiagramPanel(VEXDialog* parent, VEXCommand* father, unsigned char style, VEXUnicodeString title);
  VEXKyDlgDiagramPanel(const VEXKyDlgDiagramPanel&) = delete;
  void CommonTors(unsigned char style);

  void Update(VEXDlgFrame* viewer); // puts it below the others
  VEXDlgFrame* GetDialogFrame() const { return _display; }

  VEXKy2DViewerStyle::XScale GetXState() const { return GetState<VEXKy2DViewerStyle::XScale>(FitX); }
  VEXKy2DViewerStyle::YScale GetYState() const { return GetState<VEXKy2DViewerStyle::YScale>(FitY); }
  VEXKy2DViewerStyle::Origin GetOState() const { return GetState<VEXKy2DViewerStyle::Origin>(ToOrigin); }
  // Of these two, the one that is on greys the other.
  VEXKy2DViewerStyle::Log GetLState();
  VEXKy2DViewerStyle::Inv GetIState();

  const char* GetResourceFilename(int level) const override;

private:
  void AddOptions(unsigned char style);
  bool IsOn(Option) const;
  template <class State> State GetState(Option option) const { return static_cast<State>(IsOn(option) ? -1 : -2); }
  void Exclude(Option other, Option by);

  void Reframe(VEXCommand*, VEXNotification*, void*);
  void ScaleChanged(VEXCommand*, VEXNotification*, void* option);
  void TheyKilledMe(VEXCommand*, VEXNotification*, void*);

  int _rows = 0;
  VEXDlgFrame *_options = nullptr, *_display = nullptr;
  VEXDlgCheckButton* _buttons[Options] = {}; // null: not wanted
};
