#pragma once

#include "VEXKy3DISO.h"
#include "VEXKyBaseComponent.h"

/// Shows which parameter direction of a surface is U and which is V: two short arrows with their letters, near the low
/// corner of its parameters. A curve has none.
class VEXKyCPUVIdentificator : public VEXKyBaseComponent {
public:
  explicit VEXKyCPUVIdentificator(VEXCommand* father) : VEXKyBaseComponent(father, "VEXKyCPUVIdentificator", 1) {}
  ~VEXKyCPUVIdentificator() override;
  void CleanDependencies();

  HRESULT SetSupport(const VEXISpecObject_var&);

  // Enable and Disable answer E_FAIL, for the base component stays as it was.
  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;

  using VEXKyBaseComponent::SetShowMode;
  HRESULT SetShowMode(unsigned char) override;
  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

private:
  void Draw();
  void RemoveDisplay();

  VEXISpecObject_var _support;
  unsigned char _mode = 1;
  VEXKy3DISO_var _display;
};
