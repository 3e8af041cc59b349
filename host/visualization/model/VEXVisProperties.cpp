/*
 * Keeps visual properties in two maps by kind and geometry and answers reads from both, the
 * temporary one on top. A write goes into its map first and is then told to the manager, which
 * lets the rep follow later.
 */
#include "VEXVisProperties.h"

#include "VEXVisManager.h"

namespace {

bool IsKnown(int kind, int geometry) {
  return (kind == VEXIVisProperties::Colour || kind == VEXIVisProperties::Opacity || kind == VEXIVisProperties::Show) &&
         geometry >= VEXIVisProperties::Object && geometry <= VEXIVisProperties::Points;
}

} // namespace

HRESULT VEXVisProperties::GetPropertiesAtt(VEXVisPropertiesValues& out, int kind, int geometry, VEXPathElement*, int) {
  if (!IsKnown(kind, geometry))
    return E_INVALIDARG;
  VEXVisPropertiesValues stored;
  // The later map wins. Each falls back to Object on its own, so a temporary value for Object
  // masks even a stored one for Points. With nothing found, the defaults of VEXVisPropertiesValues
  // are given.
  for (const Values* values : {&_values, &_temporary}) {
    auto value = values->find({kind, geometry});
    if (value == values->end())
      value = values->find({kind, Object});
    if (value != values->end())
      stored = value->second;
  }
  // Only the kind asked for is written; the rest of out stays as the caller left it.
  if (kind == Colour) {
    unsigned r, g, b;
    stored.GetColor(r, g, b);
    out.SetColor(r, g, b);
  } else if (kind == Opacity) {
    unsigned opacity;
    stored.GetOpacity(opacity);
    out.SetOpacity(opacity);
  } else {
    VEXShowAttribut show;
    stored.GetShow(show);
    out.SetShow(show);
  }
  return S_OK;
}

HRESULT VEXVisProperties::SetPropertiesAtt(const VEXVisPropertiesValues& values, int kind, int geometry,
                                           VEXPathElement*, int) {
  if (!IsKnown(kind, geometry))
    return E_INVALIDARG;
  _values[{kind, geometry}] = values;
  TellChange(kind);
  return S_OK;
}

void VEXVisProperties::SetTemporary(const VEXVisPropertiesValues& values, int kind) {
  _temporary[{kind, Object}] = values;
  TellChange(kind);
}

void VEXVisProperties::ResetTemporary() {
  // The exchange empties the map before the first notice, so a read made in answer already finds
  // the stored values.
  for (const auto& [place, values] : std::exchange(_temporary, {}))
    TellChange(place.first);
}

void VEXVisProperties::TellChange(int kind) {
  VEXVisManager* manager = VEXVisManager::GetVisManager();
  if (kind == Show)
    manager->Inform(VEXModifyShowAttribut(GetImpl(), VEXShown, VEXShown));
  else
    manager->Inform(VEXModifyVisProperties(GetImpl(), ClassId()));
}
