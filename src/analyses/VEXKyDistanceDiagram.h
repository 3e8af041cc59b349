#pragma once

#include <functional>

#include "VEXDlgStates.h"
#include "VEXISpecObject.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyDistanceSamples.h"
#include "VEXMathPoint.h"

/// Shows distances measured along a curve as one curve of a diagram in a window of its own.
class VEXKyDistanceDiagram : public VEXClass<VEXKyDistanceDiagram, VEXCommand> {
public:
  VEXKyDistanceDiagram(const VEXKyDistanceDiagram&) = delete;
  void CleanAllLayers() { _samples.Clear(); }

protected:
  VEXKyDistanceDiagram(VEXCommand* father, const VEXString& name) : VEXClass(father, name) {}

  void CreateNew2DDiagram(); // without a main window there is none
  void RemoveNew2DDiagram();
  void AddNew2DDiagramCallbacks();
  void RemoveNew2DDiagramCallbacks();
  void UpdateNew2DDiagram();
  void ShowNew2DDiagram(bool on); // hidden it tells nothing
  bool IsNew2DDiagramShown() const { return _diagram && _diagram->GetVisibility() == VEXDlgShow; }
  /// Puts the cursor at a sample: as far from the first one as the measured curve is long between them. It stays where
  /// that can't be told.
  void PutCursorAt(int sample, const std::function<VEXMathPoint(int)>& placeOf);

  virtual VEXISpecObject_var GetMeasuredFeature() = 0; // null possible

  // What a hand does in the diagram
  virtual void CBCloseDiagram(VEXCommand*, VEXNotification*, void*) = 0;
  virtual void CallbackRunningPointFromDiagram(VEXCommand*, VEXNotification*, void*) = 0;
  virtual void CallbackDropFromDiagram(VEXCommand*, VEXNotification*, void*) {}
  virtual void CallbackColorFromDiagram(VEXCommand*, VEXNotification*, void*) {}
  virtual void CallbackHighlight3DComb(VEXCommand*, VEXNotification*, void*) {}
  virtual void CallbackNoHighlight3DComb(VEXCommand*, VEXNotification*, void*) {}

  VEXKyDistanceSamples _samples;
  VEXVar<VEXKy2DDiagram> _diagram;

private:
  template <class Act> void ForEachCallback(Act act);
};
