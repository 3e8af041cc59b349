/*
 * Stores visual properties by kind and geometry and answers them with a fallback. A lookup tries
 * the exact geometry, then the whole object, then default values, so a valid request always
 * succeeds.
 */
#include "VEXVisProperties.h"

namespace {

// The range test relies on the geometry values running from Object to Points.
bool IsKnown(int kind, int geometry) {
  return (kind == VEXIVisProperties::Colour || kind == VEXIVisProperties::Opacity || kind == VEXIVisProperties::Show) &&
         geometry >= VEXIVisProperties::Object && geometry <= VEXIVisProperties::Points;
}

} // namespace

HRESULT VEXVisProperties::GetPropertiesAtt(VEXVisPropertiesValues& out, int kind, int geometry, VEXPathElement*, int) {
  if (!IsKnown(kind, geometry))
    return E_INVALIDARG;
  auto value = _values.find({kind, geometry});
  // With a colour set only for Object, a request for the colour of Points gets that of Object.
  if (value == _values.end())
    value = _values.find({kind, Object});
  const VEXVisPropertiesValues stored = value == _values.end() ? VEXVisPropertiesValues() : value->second;
  // Only the requested property is written, so whatever else the caller has in out stays as it
  // was.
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
  // Replaces the earlier entry of this key. The values are stored whole, but a lookup reads only
  // the property that the key's kind names.
  _values[{kind, geometry}] = values;
  return S_OK;
}
