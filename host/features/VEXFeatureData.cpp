#include <map>

#include "VEXFeatureFace.h"
#include "VEXIOsmExtendable.h"
#include "VEXPartContainer.h"

namespace {

/// What stands between the first two backquotes, or the next two.
std::string TakeName(std::string_view& text) {
  const std::size_t start = text.find('`'), end = text.find('`', start + 1);
  if (end == std::string_view::npos)
    return {};
  const std::string name(text.substr(start + 1, end - start - 1));
  text.remove_prefix(end + 1);
  return name;
}

class DataOfFeature : public VEXFeatureFace<DataOfFeature, VEXIOsmExtendable> {
public:
  ~DataOfFeature() override {
    for (auto& [type, data] : _data)
      data->BelongTo(nullptr);
  }
  VEXBaseUnknown* GetExtension(const VEXUnicodeString& lateType, const char* interfaceName) override {
    const std::string given = lateType.ConvertToChar();
    std::string_view text = given;
    const std::string name = TakeName(text), catalogue = TakeName(text);
    VEXStartUp* type = VEXStartUp::Find(name.c_str());
    if (!type || type->GetCatalogue() != catalogue)
      return nullptr;
    auto found = _data.find(type);
    if (found == _data.end()) {
      VEXPartContainer* container = Feature().GetPartContainer();
      if (!container) // removed: it gets no new ones
        return nullptr;
      found = _data.emplace(type, VEXSpecObject_var::Take(new VEXSpecObject(*type, *container, name.c_str()))).first;
      found->second->BelongTo(&Feature());
    }
    return found->second->Query(interfaceName);
  }

private:
  std::map<VEXStartUp*, VEXSpecObject_var> _data;
};

const VEXFillDictionary boundData = VEXBind<DataOfFeature, VEXIOsmExtendable>();

} // namespace
