/*
 * Holds the table of magnitudes and units, reads typed text into base values and writes numbers as
 * text. All() builds the table once, and the lookups and settings work on those same objects, so a
 * changed unit or number of decimals counts from the next reading or display on. Base values stand
 * in the middle: a unit converts between them and what people see, the storedPerBase factor
 * between them and what documents hold.
 */
#include "VEXMagnitudes.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>

#include "VEXMathConstant.h"
#include "VEXParmDictionary.h"
#include "VEXPqxNumbersDisplay.h"
#include "VEXPqxSettings.h"
#include "VEXReadNumber.h"

namespace {
constexpr int defaultDecimals = 6;
bool showTrailingZeros = false;
} // namespace

VEXMagnitude::VEXMagnitude(const char* name, double storedPerBase, int decimals, std::vector<VEXUnit*> units)
    : _name(name), _storedPerBase(storedPerBase), _plainDecimals(decimals), _units(std::move(units)),
      _current(_units.empty() ? nullptr : _units[0]) {}

const std::vector<VEXMagnitude*>& VEXMagnitude::All() {
  // Allocated and never freed, so the magnitudes remain usable while static objects are destroyed
  // at exit. The first unit of a list is the default. For lengths, 1 mm is 0.001 in base units
  // and, times 1000, 1 as stored.
  static const auto& all = *new std::vector<VEXMagnitude*>{
      new VEXMagnitude("LENGTH", 1000, defaultDecimals,
                       {new VEXUnit("mm", 0.001, 3), new VEXUnit("cm", 0.01, 4), new VEXUnit("m", 1, 6),
                        new VEXUnit("km", 1000, 9), new VEXUnit("in", 0.0254, 5), new VEXUnit("ft", 0.3048, 6)}),
      new VEXMagnitude(
          "ANGLE", 1, defaultDecimals,
          {new VEXUnit("deg", VEXDegreeToRadian, 3), new VEXUnit("rad", 1, 5), new VEXUnit("grad", VEXPI / 200, 3)}),
      new VEXMagnitude("CURVATURE", 1, defaultDecimals, {new VEXUnit("mm-1", 1000, 6), new VEXUnit("m-1", 1, 3)}),
      new VEXMagnitude("REAL", 1, defaultDecimals, {}),
      new VEXMagnitude("INTEGER", 1, 0, {}),
      new VEXMagnitude("BOOLEAN", 1, 0, {})};
  return all;
}

VEXMagnitude* VEXMagnitude::Find(const char* name) {
  for (VEXMagnitude* magnitude : All())
    if (name && std::string_view(name) == magnitude->_name)
      return magnitude;
  return nullptr;
}

VEXUnit* VEXMagnitude::FindUnit(const std::string& symbol) const {
  for (VEXUnit* unit : _units)
    if (symbol == unit->GetSymbol().ConvertToChar())
      return unit;
  return nullptr;
}

VEXPqx::Boolean VEXMagnitude::ConvertToValue(const VEXUnicodeString& text, double& base) {
  double number = 0;
  const char* end = VEXReadNumber(text.ConvertToChar(), number);
  if (!end)
    return VEXPqx::False;
  VEXUnicodeString symbol(end);
  symbol.Strip();
  // With mm as the current unit, "45" gives 0.045 and "45 cm" gives 0.45. A plain magnitude has no
  // unit, so its bare number is the base value already and any symbol is refused.
  VEXUnit* unit = symbol.IsEmpty() ? _current : FindUnit(symbol.ConvertToChar());
  if (!unit && !symbol.IsEmpty())
    return VEXPqx::False;
  base = unit ? unit->ToBase(number) : number;
  return VEXPqx::True;
}

int VEXMagnitude::GetDecimals() const {
  if (_decimals >= 0)
    return _decimals;
  return _current ? _current->GetDecimals() : _plainDecimals;
}

void VEXMagnitude::Reset() {
  _current = _units.empty() ? nullptr : _units[0];
  _decimals = -1;
  _available = true;
}

VEXIPqxMagnitude_var VEXParmDictionary::FindMagnitude(const char* name) {
  VEXMagnitude* found = VEXMagnitude::Find(name);
  // Find still returns a magnitude that was made unavailable; only this way to it is closed.
  return found && found->IsAvailable() ? found : nullptr;
}

VEXUnicodeString VEXPqxNumbersDisplay::DoubleToUString(double value, int decimals, int trailingZeros) {
  if (!std::isfinite(value))
    return {};
  // Fixed notation needs at most 16 digits after rounding, a sign, a point and 300 decimals: 318
  // characters, which fit.
  char buffer[400];
  if (std::abs(value) >= 1e15) {
    *std::to_chars(buffer, buffer + sizeof buffer - 1, value, std::chars_format::scientific).ptr = '\0';
    return buffer;
  }
  decimals = std::clamp(decimals, 0, 300);
  std::string text(buffer,
                   std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals).ptr);
  if (!trailingZeros && decimals > 0) {
    // 2.500 becomes 2.5, and 3.000 becomes "3.", which then loses its point. Without decimals this
    // must not run, or 100 would become 1.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.')
      text.pop_back();
  }
  // -0.0004 with 3 decimals is written as -0.000; without a digit other than 0 the sign goes.
  if (text[0] == '-' && text.find_first_not_of("-0.") == std::string::npos)
    text.erase(0, 1);
  return text.c_str();
}

int VEXPqxNumbersDisplay::GetRWDecimalsNbProperty(const VEXIPqxMagnitude_var& magnitude) {
  const VEXMagnitude* known = magnitude ? VEXMagnitude::Find(magnitude->GetName()) : nullptr;
  return known ? known->GetDecimals() : defaultDecimals;
}

int VEXPqxNumbersDisplay::GetShowTrailingZerosProperty() { return showTrailingZeros; }

int VEXPqxContext::AtoR(const VEXUnicodeString& text, double& value) {
  return VEXMagnitude::Find("REAL")->ConvertToValue(text, value) == VEXPqx::True;
}

int VEXPqxSettings::SetCurrentUnit(const char* magnitude, const char* symbol) {
  VEXMagnitude* known = VEXMagnitude::Find(magnitude);
  VEXUnit* unit = known && symbol ? known->FindUnit(symbol) : nullptr;
  // An empty symbol passes with a null unit, which selects none; an unknown one changes nothing.
  if (!known || !symbol || (!unit && *symbol))
    return 0;
  known->SetCurrentUnit(unit);
  return 1;
}

void VEXPqxSettings::SetDecimals(const char* magnitude, int decimals) {
  if (VEXMagnitude* known = VEXMagnitude::Find(magnitude))
    known->SetDecimals(decimals);
}

void VEXPqxSettings::SetShowTrailingZeros(int show) { showTrailingZeros = show != 0; }
