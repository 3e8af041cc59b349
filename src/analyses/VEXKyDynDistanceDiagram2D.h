#pragma once

#include "VEXCldVectors.h"
#include "VEXKyDistanceDiagram.h"

/// The diagram of distances that are given as vectors. It passes what a hand does with the cursor, and the end, on to
/// its father, who moves the cursor by the number of a vector, from 1. The owner calls CleanDependencies before it ends
/// this.
class VEXKyDynDistanceDiagram2D : public VEXClass<VEXKyDynDistanceDiagram2D, VEXKyDistanceDiagram, VEXCommand> {
public:
  explicit VEXKyDynDistanceDiagram2D(VEXCommand* father);

  void AddData(VEXCldVectors_var vectors);                                     // to those that are there
  HRESULT SetSpecSourceElements(const VEXListValVEXISpecObject_var& features); // the first is measured
  void CleanDependencies();
  void RefreshDiagram() { UpdateNew2DDiagram(); }
  int GetShowMode() { return IsNew2DDiagramShown(); }
  void SetShowMode(int show) { ShowNew2DDiagram(show != 0); }
  void SetCursorActivity(unsigned char on);
  void SetCursorPosition(int vector);

  // Null without a diagram. The first one bears the number of the vector at the cursor, -1 for none.
  VEXNotification* GetRunningPointNotification() const {
    return _diagram ? _diagram->GetRunningPointNotification() : nullptr;
  }
  VEXNotification* GetExitNotification() const { return _diagram ? _diagram->GetExitNotification() : nullptr; }

private:
  VEXISpecObject_var GetMeasuredFeature() override { return _measured[1]; }
  void CBCloseDiagram(VEXCommand*, VEXNotification*, void*) override;
  void CallbackRunningPointFromDiagram(VEXCommand*, VEXNotification*, void*) override;

  VEXCldVectors_var _vectors;
  VEXListValVEXISpecObject_var _measured;
};
