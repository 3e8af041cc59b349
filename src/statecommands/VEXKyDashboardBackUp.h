#pragma once

#include "VEXKyBackUp.h"

/// The state of the dashboard when a command started, to be put back when it ends. A state that was never saved puts
/// back its initial values.
class VEXKyDashboardBackUp : public VEXKyBackUp {
public:
  void SaveDashboardState();
  void Refresh() override;

  // The dashboard takes no part in histories.
  VEXKyBackUp* Duplicate() const override { return nullptr; }
  void Copy(const VEXKyBackUp*) override {}
  int IsEqual(const VEXKyBackUp*) const override { return -1; }
  VEXString ClassName() const override { return "VEXKyDashboardBackUp"; }

private:
  unsigned _style = 0;
  int _keepMode = -1; // as the host has it
  int _newOpenBody = -1, _temporaryAnalysis = -1, _snapMode = -1, _attenuateSpeed = -1, _moveMode = -1;
  int _continuityShow = -1, _couplingPointShow = -1, _tensionShow = -1, _orderShow = -1, _controlPointShow = -1;
  unsigned _positionFeedback = 0;
  float _translationStep = -1, _rotationStep = -1;
};
