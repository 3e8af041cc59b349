#pragma once

#include <array>

#include "VEXDlgFrame.h"
#include "VEXDlgSpinner.h"
#include "VEXFrmDialog.h"
#include "VEXI3DCompass.h"
#include "VEXMathPoint.h"

/// The panel in which a direction is typed, turned in steps or taken from an axis or the compass. It only tells its
/// father.
class VEXKyLightSourceDirectionPanel : public VEXClass<VEXKyLightSourceDirectionPanel, VEXFrmDialog> {
public:
  VEXKyLightSourceDirectionPanel(VEXDialog* parent, VEXCommand* father, const VEXString& name);
  VEXKyLightSourceDirectionPanel(const VEXKyLightSourceDirectionPanel&) = delete;
  ~VEXKyLightSourceDirectionPanel() override;

  void SetDirection(const VEXMathDirectionf&); // nobody is told
  VEXMathDirectionf GetDirection() const { return _direction; }
  void SetRotationPoint(const VEXMathPoint& point) { _rotationPoint = point; } // of no matter for a direction
  void SetStepValue(const float& degrees) { _step->SetCurrentValue(degrees, 0); }
  float GetStepValue() const { return _step->GetCurrentValue(); }

  VEXNotification* GetModifFromDialogNotif() const { return _directionModified; }
  VEXNotification* GetModifyStepValueNotif() const { return _stepModified; }
  const char* GetResourceFilename(int level) const override;

private:
  VEXDlgFrame* AddFrame(VEXDialog* main, int row, const char* name);
  void AddCoordinates(VEXDialog* frame);
  void AddStepButtons(VEXDialog* frame);
  void AddOrientations(VEXDialog* frame);
  void Take(const VEXMathDirectionf&); // shows it and tells the father

  void ReadCoordinates(VEXCommand*, VEXNotification*, void*);
  void TellOfStep(VEXCommand*, VEXNotification*, void*);
  void Turn(VEXCommand*, VEXNotification*, void* which);
  void Orient(VEXCommand*, VEXNotification*, void* which);

  std::array<VEXDlgSpinner*, 3> _coordinates;
  VEXDlgSpinner* _step;
  VEXMathDirectionf _direction;
  VEXMathPoint _rotationPoint;
  VEXNotification *_directionModified, *_stepModified;
  VEXI3DCompass_var _compass;
};
