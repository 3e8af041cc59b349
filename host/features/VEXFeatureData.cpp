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
    VEXSpecObject_var& data = _data[type];
    if (!data && Feature().GetPartContainer()) {
      data = VEXSpecObject_var::Take(new VEXSpecObject(*type, *Feature().GetPartContainer(), name.c_str()));
      data->BelongTo(&Feature());
    }
    return data ? data->Query(interfaceName) : nullptr;
  }

private:
  std::map<VEXStartUp*, VEXSpecObject_var> _data;
};

const VEXFillDictionary bound = VEXBind<DataOfFeature, VEXIOsmExtendable>();

} // namespace
