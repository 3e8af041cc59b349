/*
 * Keeps the value of a parameter in stored form, converts it on the way in and out, and supplies
 * the factories that make parameters. SetValue ends in SetStoredValue, which drops equal values
 * and tells listeners of a real change. The named Create functions look up their magnitude and
 * leave the making to the CreateParm of the factory at hand. The settings can withdraw magnitudes
 * and the volatile factory until Reset brings them back.
 */
#include "VEXParameter.h"
#include "VEXFreshStart.h"

#include "VEXCallbackManager.h"
#include "VEXFillDictionary.h"
#include "VEXMagnitudes.h"
#include "VEXParmDictionary.h"
#include "VEXPqxNumbersDisplay.h"
#include "VEXPqxSettings.h"

namespace {
bool factoryAvailable = true;
const VEXFillDictionary partFactory(VEXPartParmFactory::MetaObject(), VEXIPqxParmFactory::MetaObject());
} // namespace

VEXParameter::VEXParameter(const VEXUnicodeString& name, VEXMagnitude& magnitude, double base)
    : _name(name), _magnitude(magnitude), _stored(magnitude.ToStored(base)) {}

double VEXParameter::ToStored(double base) const { return _magnitude.ToStored(base); }

// Asks the dictionary by name, so the answer is null while the magnitude is unavailable; the
// conversions use _magnitude itself and go on working.
VEXIPqxMagnitude_var VEXParameter::GetMagnitude() { return VEXParmDictionary::FindMagnitude(_magnitude.GetName()); }

void VEXParameter::SetValue(double base) {
  if (!_set || base != GetValue()) // its own value, given back, is no change, however it was rounded
    SetStoredValue(_magnitude.ToStored(base));
}

double VEXParameter::GetValue() { return _set ? _magnitude.FromStored(_stored) : 0; }

VEXUnicodeString VEXParameter::GetText() {
  const VEXIPqxUnit_var unit = _magnitude.GetCurrentUnit();
  return unit ? GetTextWithoutUnit() + unit->GetSymbol() : GetTextWithoutUnit();
}

VEXUnicodeString VEXParameter::GetTextWithoutUnit() {
  // A stored 25.4 is 0.0254 in base units and, with "in" as the current unit, shows as 1.
  const VEXIPqxUnit_var unit = _magnitude.GetCurrentUnit();
  return VEXPqxNumbersDisplay::DoubleToUString(unit ? unit->FromBase(GetValue()) : GetValue(), _magnitude.GetDecimals(),
                                               VEXPqxNumbersDisplay::GetShowTrailingZerosProperty());
}

int VEXParameter::GetStoredValue(double& value) {
  if (_set)
    value = _stored;
  return _set;
}

void VEXParameter::SetStoredValue(double value) {
  // An unset parameter takes even the number it held before, since becoming set is a change.
  if (_set && _stored == value)
    return;
  // The new value is in place before the callbacks run, so a listener that reads the parameter
  // gets it.
  _stored = value;
  _set = true;
  // As long as nobody has asked for the callback manager, nobody can listen, and the parameter
  // stays away from it.
  if (!_watched)
    return;
  VEXPqxValueNotification changed;
  GetCallbackManager()->DispatchCallbacks(VALUE_CHANGED(), &changed);
}

VEXCallbackManager* VEXParameter::GetCallbackManager() {
  // Stays true from the first request on, even if the listener leaves again.
  _watched = true;
  return VEXClass::GetCallbackManager();
}

VEXIPqxParm_var VEXIPqxParmFactory::CreateLength(const VEXUnicodeString& name, double value) {
  return CreateParm(name, VEXParmDictionary::LengthType(), value);
}
VEXIPqxParm_var VEXIPqxParmFactory::CreateAngle(const VEXUnicodeString& name, double value) {
  return CreateParm(name, VEXParmDictionary::AngleType(), value);
}
VEXIPqxParm_var VEXIPqxParmFactory::CreateReal(const VEXUnicodeString& name, double value) {
  return CreateParm(name, VEXParmDictionary::FindMagnitude("REAL"), value);
}
VEXIPqxParm_var VEXIPqxParmFactory::CreateInteger(const VEXUnicodeString& name, int value) {
  return CreateParm(name, VEXParmDictionary::FindMagnitude("INTEGER"), value);
}
VEXIPqxParm_var VEXIPqxParmFactory::CreateBoolean(const VEXUnicodeString& name, VEXPqx::Boolean value) {
  return CreateParm(name, VEXParmDictionary::FindMagnitude("BOOLEAN"), value);
}

VEXIPqxParm_var VEXVolatileParmFactory::CreateParm(const VEXUnicodeString& name, const VEXIPqxMagnitude_var& magnitude,
                                                   double value) {
  // The name leads from the interface to the table's own object. A null or unknown magnitude gives
  // a null parameter.
  VEXMagnitude* known = magnitude ? VEXMagnitude::Find(magnitude->GetName()) : nullptr;
  return known ? VEXIPqxParm_var::Take(new VEXParameter(name, *known, value)) : nullptr;
}

VEXIPqxParm_var VEXPartParmFactory::CreateParm(const VEXUnicodeString& name, const VEXIPqxMagnitude_var& magnitude,
                                               double value) {
  const VEXIPqxParm_var made = VEXVolatileParmFactory::CreateParm(name, magnitude, value);
  // The factory keeps a reference of its own, so the parameter stays alive when the caller lets go
  // of it.
  if (made)
    _made.push_back(made);
  return made;
}

VEXIPqxParmFactory_var VEXParmDictionary::GetVolatileFactory() {
  static VEXVolatileParmFactory& factory = *new VEXVolatileParmFactory;
  return factoryAvailable ? &factory : nullptr;
}

void VEXPqxSettings::SetAvailable(const char* what, int available) {
  if (VEXMagnitude* magnitude = VEXMagnitude::Find(what))
    magnitude->SetAvailable(available != 0);
  else if (std::string(what) == "FACTORY")
    factoryAvailable = available != 0;
}

void VEXPqxSettings::Reset() {
  for (VEXMagnitude* magnitude : VEXMagnitude::All())
    magnitude->Reset();
  SetShowTrailingZeros(0);
  factoryAvailable = true;
}

namespace {
const VEXFreshStart freshStart(&VEXPqxSettings::Reset);
} // namespace
