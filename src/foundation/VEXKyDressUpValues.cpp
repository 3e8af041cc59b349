/*
 * Keeps the drawing attributes in arrays indexed by element type, behind accessors that first ask
 * a predicate whether the element has the attribute. A refusal leaves both the stored value and
 * the caller's variables as they were. Iso-curve counts and order modes share one array; no
 * element passes both tests, so they cannot overwrite each other. A new object has zero counts and
 * unset looks until Reset gives it the starting values.
 */
#include "VEXKyDressUpValues.h"

#include <algorithm>

namespace {

using Values = VEXKyDressUpValues;

bool IsOneOf(Values::Type type, std::initializer_list<Values::Type> types) {
  return std::find(types.begin(), types.end(), type) != types.end();
}
bool HasIsoCurves(Values::Type type) { return IsOneOf(type, {Values::SurfaceIsoCurves, Values::FaceIsoCurves}); }
bool HasOrders(Values::Type type) { return IsOneOf(type, {Values::SurfaceOrders, Values::FaceOrders}); }
// Rests on the order of the enumeration: the four view modes stand together at its end. The bounds
// also keep a stray number from indexing past the arrays.
bool HasViewMode(Values::Type type) { return type >= Values::PointsMode && type <= Values::RenderStyle; }
// Everything before PointsMode has a flag except the two order elements: FaceFreeBorders passes,
// FaceOrders does not.
bool HasFlag(Values::Type type) { return type >= Values::Curves && type < Values::PointsMode && !HasOrders(type); }
bool HasLook(Values::Type type) {
  return HasIsoCurves(type) ||
         IsOneOf(type, {Values::CurveControlPoints, Values::CurveSegmentation, Values::SurfaceControlPoints,
                        Values::SurfaceSegmentation, Values::FaceControlPoints, Values::FaceSegmentation});
}

// The comma operator assigns first and then yields S_OK, so each accessor fits in one conditional
// expression.
template <class T> HRESULT Copy(const T& from, T& to) { return to = from, S_OK; }

} // namespace

HRESULT VEXKyDressUpValues::GetEnabled(Type type, unsigned char& on) const {
  return HasFlag(type) ? Copy(_enabled[type], on) : E_FAIL;
}

HRESULT VEXKyDressUpValues::SetEnabled(const Type& type, const unsigned char& on) {
  return HasFlag(type) ? Copy(on, _enabled[type]) : E_FAIL;
}

HRESULT VEXKyDressUpValues::GetVisProperties(Type type, VEXVisPropertiesValues& look) const {
  return HasLook(type) ? Copy(_looks[type], look) : E_FAIL;
}

HRESULT VEXKyDressUpValues::SetVisProperties(Type type, const VEXVisPropertiesValues& look) {
  return HasLook(type) ? Copy(look, _looks[type]) : E_FAIL;
}

HRESULT VEXKyDressUpValues::GetNumberOfIsocurves(Type type, int& u, int& v) const {
  if (!HasIsoCurves(type))
    return E_FAIL;
  u = _numbers[type][0], v = _numbers[type][1];
  return S_OK;
}

HRESULT VEXKyDressUpValues::SetNumberOfIsocurves(Type type, int u, int v) {
  if (!HasIsoCurves(type))
    return E_FAIL;
  _numbers[type] = {u, v};
  return S_OK;
}

HRESULT VEXKyDressUpValues::GetOrderMode(Type type, int& first, int& second) const {
  if (!HasOrders(type))
    return E_FAIL;
  first = _numbers[type][0], second = _numbers[type][1];
  return S_OK;
}

HRESULT VEXKyDressUpValues::SetOrderMode(Type type, int first, int second) {
  if (!HasOrders(type))
    return E_FAIL;
  _numbers[type] = {first, second};
  return S_OK;
}

HRESULT VEXKyDressUpValues::GetViewMode(Type type, int& mode) const {
  if (HasViewMode(type))
    mode = _viewModes[type];
  return S_OK;
}

HRESULT VEXKyDressUpValues::SetViewMode(Type type, const int& mode) {
  if (HasViewMode(type))
    _viewModes[type] = mode;
  return S_OK;
}

// The fresh object clears flags, order modes and view modes to zero; the looks and iso-curve
// counts are then filled in on top.
void VEXKyDressUpValues::Reset() {
  *this = VEXKyDressUpValues();
  const auto look = [this](Type type, unsigned r, unsigned g, unsigned b, unsigned point, unsigned line) {
    _looks[type].SetColor(r, g, b, 0);
    _looks[type].SetSymbolType(point);
    _looks[type].SetLineType(line, 0);
  };
  unsigned hostLine = 0;
  // Asks a default look for its line type, so that CurveSegmentation keeps that one instead of a
  // fixed number.
  VEXVisPropertiesValues().GetLineType(hostLine);
  look(CurveControlPoints, 0, 128, 0, 2, 2);
  look(CurveSegmentation, 0, 255, 0, 3, hostLine);
  look(SurfaceControlPoints, 0, 128, 255, 2, 2);
  look(SurfaceSegmentation, 0, 255, 0, 0, 3);
  look(SurfaceIsoCurves, 128, 0, 255, 0, 3);
  look(FaceControlPoints, 0, 128, 255, 2, 2);
  look(FaceSegmentation, 0, 255, 0, 0, 3);
  look(FaceIsoCurves, 128, 0, 255, 0, 3);
  _numbers[SurfaceIsoCurves] = _numbers[FaceIsoCurves] = {1, 1};
}
