#include "VEXFeatureModes.h"

#include <set>

#include "VEXFeatureFace.h"
#include "VEXIMultiVisuPersistent.h"
#include "VEXIVisuMode.h"

namespace {

class ModesOfFeature : public VEXFeatureFace<ModesOfFeature, VEXIMultiVisuPersistent> {
public:
  VEXVisuModeType GetMode(const char* mode) override {
    return _on.contains(mode ? mode : "") ? VEXVisuModeOn : VEXVisuModeOff;
  }
  void SetMode(const char* mode, VEXVisuModeType type) override {
    if (mode && type == VEXVisuModeOn)
      _on.insert(mode);
    else if (mode && type == VEXVisuModeOff)
      _on.erase(mode);
  }
  void Draw(VEXSurfacicRep& rep) const {
    for (const std::string& mode : _on) {
      const auto answer = VEXBaseUnknown_var::Take(Feature().Query(mode.c_str()));
      if (auto* drawn = dynamic_cast<VEXIVisuMode*>(static_cast<VEXBaseUnknown*>(answer)))
        drawn->Draw(rep);
    }
  }

private:
  std::set<std::string> _on;
};

const VEXFillDictionary boundModes = VEXBind<ModesOfFeature, VEXIMultiVisuPersistent>();

} // namespace

void VEXFeatureModes::Follow(const VEXNotification& event) {
  if (const auto* batch = dynamic_cast<const VEXSOVisuEvents*>(&event))
    for (int i = 0; i < batch->GetSize(); ++i)
      Follow(*batch->GetEvent(i));
  const auto* change = dynamic_cast<const VEXModifyVisuMode*>(&event);
  if (const VEXIMultiVisuPersistent_var modes(change ? change->GetObject() : nullptr); modes)
    modes->SetMode(change->GetMode(), change->GetType());
}

void VEXFeatureModes::Draw(VEXSpecObject& feature, VEXSurfacicRep& rep) {
  const VEXIMultiVisuPersistent_var modes(&feature);
  static_cast<ModesOfFeature*>(static_cast<VEXIMultiVisuPersistent*>(modes))->Draw(rep);
}
