#pragma once

#include <memory>

#include "VEXKyContinuityModification.h"
#include "VEXKyGeometryReading.h"

/// The continuity tags of a net of control points: they follow the geometry of its feature, with the short names of the
/// command.
class VEXKyCPContinuityModification : public VEXClass<VEXKyCPContinuityModification, VEXKyContinuityModification> {
public:
  explicit VEXKyCPContinuityModification(VEXCommand* father) : VEXClass(nullptr, father, 0, 1, 1, 1, 1) {}
  HRESULT CleanDependencies();

  HRESULT SetSupport(const VEXISpecObject_var&); // as reading its geometry has ended
  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

private:
  HRESULT ReadGeometry();
  void NameContinuities();

  VEXISpecObject_var _support;
  std::unique_ptr<VEXKyGeometryReading> _reading;
};
