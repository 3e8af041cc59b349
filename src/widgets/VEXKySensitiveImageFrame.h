#pragma once

#include "VEX2DCustomRep.h"
#include "VEXDlgFrame.h"
#include "VEXKyNotifications.h"
#include "VEXVar.h"

class VEX2DManipulator;
class VEX2DViewer;

/// An image with reps over it that answer the mouse. The father hears when the pointer enters one, leaves it and clicks
/// it, and then asks which it was. Indices count from 0; what concerns no rep changes nothing.
class VEXKySensitiveImageFrame : public VEXDlgFrame {
public:
  /// One unit is a pixel, from the lower left corner. A locked view can be neither moved nor zoomed.
  VEXKySensitiveImageFrame(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height,
                           unsigned long viewerStyle, unsigned char locked);
  VEXKySensitiveImageFrame(const VEXKySensitiveImageFrame&) = delete;
  ~VEXKySensitiveImageFrame() override;
  void CleanDependencies(); // ends all that is shown

  /// A bitmap file, searched along the graphic path. One that can't be read leaves the frame without an image.
  void SetImage(const VEXString& fileName);

  int AddSensitiveRep(VEX2DRep*); // the frame owns it from now on; -1 for null
  void RemoveSensitiveRep(int index);
  virtual void RemoveAllSensitiveReps();
  VEX2DRep* GetSensitiveRep(int index) const;
  int GetSensitiveRepPosition(const VEX2DRep*) const;   // its index, or -1
  int GetSelectedRepIndex() const { return _selected; } // that of the last event; -1: none

  void SetHighlightLookOfRep(int index, int on);
  void SetHighlightModeOfSensitiveRep(int index, int mode);
  void SetLowlightModeOfSensitiveRep(int index, int mode);
  void SetShowModeOfSensitiveRep(int index, int show); // 1: it is seen
  void Refresh();

  VEX2DViewer* GetViewer() const { return _viewer; }
  VEXNotification* GetActivationNotification() const { return Own<VEXKyNotification>(); }
  VEXNotification* GetBeginPreactivationNotification() const { return Own<VEXKyImagePreactivateNotif>(); }
  VEXNotification* GetEndPreactivationNotification() const { return Own<VEXKyImageEndPreactivateNotif>(); }

protected:
  virtual unsigned char ActivationDetected() { return 1; } // 0: the father is not told
  virtual void PreactivationDetected() {}
  virtual void EndPreactivationDetected() {}

private:
  template <class N> VEXNotification* Own() const { // made when it is first asked for
    return const_cast<VEXKySensitiveImageFrame*>(this)->Event<N>();
  }
  struct Sensitive { // both are ended by the frame, and readable as long as they stand here
    VEXVar<VEX2DRep> rep;
    VEXVar<VEX2DManipulator> manipulator;
  };
  static void End(const Sensitive&);
  int Find(const VEXCommand* manipulator) const;
  template <class Change> void ChangeRep(int index, Change);

  void PreActivateRep(VEXCommand*, VEXNotification*, void*);
  void EndPreActivateRep(VEXCommand*, VEXNotification*, void*);
  void ActivateRep(VEXCommand*, VEXNotification*, void*);
  void ContextualMenuRep(VEXCommand*, VEXNotification*, void*);

  static int _counter; // of the manipulators of all frames
  VEX2DViewer* _viewer;
  VEXVar<VEX2DCustomRep> _image;
  std::vector<Sensitive> _sensitive;
  int _selected = -1;
  bool _wasHighlighted = false; // before the pointer came
};
