#pragma once

#include "VEXIKyDynDistance.h"
#include "VEXKyDistanceDiagram.h"

class VEXKyDlgCurveDiagram;
class VEXMathSetOfPointsND;

/// The diagram of a distance analysis. Its cursor marks the tooth of the analysis's comb that it stands at, and leaves
/// points there; the comb takes its colour and stands out with it. Samples count from 0, as the teeth.
///
/// The older kind of diagram exists only while it is shown: then the owner adds the samples anew and refreshes it.
class VEXKyDynDist2DDiagram : public VEXClass<VEXKyDynDist2DDiagram, VEXKyDistanceDiagram, VEXCommand> {
public:
  VEXKyDynDist2DDiagram(VEXCommand* father, VEXIKyDynDistance_var& analysis);
  ~VEXKyDynDist2DDiagram() override;

  /// Adds samples to those that are there. A distance of -VEXMathInfinite is none.
  void AddData(const VEXMathSetOfPointsND* points, const double* distances);
  void RefreshDiagram();
  int GetShowMode();
  void SetShowMode(int show);
  void SetCursorActivity(unsigned char on);
  void SetCursorPosition(int sample);

private:
  void CreateDiagram();
  void RemoveDiagram();
  VEXKyCombManager* GetComb(); // null possible
  /// The sample at the cursor; -1 between samples.
  int GetIndiceRunningPoint(VEXNotification*);
  VEXISpecObject_var GetMeasuredFeature() override;

  void CBCloseDiagram(VEXCommand*, VEXNotification*, void*) override;
  void CallbackRunningPointFromDiagram(VEXCommand*, VEXNotification*, void*) override;
  void CallbackDropFromDiagram(VEXCommand*, VEXNotification*, void*) override;
  void CallbackColorFromDiagram(VEXCommand*, VEXNotification*, void*) override;
  void CallbackHighlight3DComb(VEXCommand*, VEXNotification*, void*) override;
  void CallbackNoHighlight3DComb(VEXCommand*, VEXNotification*, void*) override;

  VEXIKyDynDistance_var _analysis;
  const bool _isOld;
  VEXVar<VEXKyDlgCurveDiagram> _oldDiagram;
  int _viewer = 0, _layer = 0; // of the old diagram
};
