#pragma once

#include "VEXDialogAgent.h"

class VEXSO;

/// Says whether an agent may take what it is about to take: a method of a command, with its data.
using VEXAcquisitionFilter = std::function<bool(VEXDialogAgent*)>;

/// An agent that the code of its command can value. Of exactly this class, it speaks for the command and not for the
/// person at the mouse: what it causes is undone together with what the person did before.
class VEXAcquisitionAgent : public VEXClass<VEXAcquisitionAgent, VEXDialogAgent> {
public:
  using VEXClass::VEXClass;

  virtual void SetValuation() { Accept(); }
  void SetFilter(VEXAcquisitionFilter filter) { _filter = std::move(filter); }
  /// What was selected before the command started.
  virtual void TakeSelection(VEXSO&) {}

protected:
  bool IsLetThrough() { return !_filter || _filter(this); }

private:
  VEXAcquisitionFilter _filter;
};
using VEXAcquisitionAgent_var = VEXVar<VEXAcquisitionAgent>;
