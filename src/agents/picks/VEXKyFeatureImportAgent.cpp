/*
 * Sets up which types of element an agent accepts and hands out what was picked. The class names
 * for each kind stand in tables; the Set methods start the agent's ordered list with a table, and
 * the Add methods append one to it. Picked paths pass through PrecheckPath, and GetSelection
 * filters the values once more when they are asked for.
 */
#include "VEXKyFeatureImportAgent.h"

#include <span>

#include "VEXCldBody.h"
#include "VEXCurve.h"
#include "VEXFrmEditor.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfLine.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfPoint.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIPHKCloudResult.h"
#include "VEXKyPickedPoint.h"
#include "VEXKyStillThere.h"
#include "VEXKyWithoutCharacteristics.h"
#include "VEXLine.h"
#include "VEXPoint.h"
#include "VEXSurface.h"

namespace {

using Kind = std::span<const char* const>;

// What people call a point, a curve and so on, the first choice first.
Kind Points() {
  // Static because the returned span only refers to the array; a local one would be gone when the
  // caller reads it. The same holds for the tables below.
  static const char* const types[] = {VEXIMfPoint::ClassName(), VEXPoint::ClassName(),
                                      VEXIMfZeroDimResult::ClassName()};
  return types;
}
Kind Curves() {
  static const char* const types[] = {VEXIMfMonoDimResult::ClassName(), VEXIMfLine::ClassName(), VEXCurve::ClassName(),
                                      VEXLine::ClassName()};
  return types;
}
Kind Surfaces() {
  static const char* const types[] = {VEXIMfBiDimResult::ClassName(), VEXSurface::ClassName()};
  return types;
}
Kind Volumes() {
  static const char* const types[] = {VEXIMfTriDimResult::ClassName()};
  return types;
}
Kind Clouds() {
  static const char* const types[] = {VEXIPHKCloudResult::ClassName(), VEXCldBody::ClassName()};
  return types;
}

void Add(VEXPathElementAgent& agent, Kind types) {
  for (const char* type : types)
    agent.AddOrderedElementType(type);
}
// The first name starts a new list and the rest are appended, so a table must not be empty. For
// Curves one name is set and three are added; for Volumes the remainder is empty and nothing is
// added.
void Set(VEXPathElementAgent& agent, Kind types) {
  agent.SetOrderedElementType(types.front());
  Add(agent, types.subspan(1));
}

} // namespace

VEXKyFeatureImportAgent::VEXKyFeatureImportAgent(const VEXString& name, const char* typeName, std::uint64_t behaviour,
                                                 unsigned long filterFlags, const VEXBaseUnknown_var& filter,
                                                 unsigned long extraFlags)
    : VEXClass(name, typeName, behaviour, filterFlags, filter, extraFlags) {
  if (VEXFrmEditor* editor = GetEditor())
    SetSelectionContext(editor);
}

void VEXKyFeatureImportAgent::SetPointAcq() { Set(*this, Points()); }
void VEXKyFeatureImportAgent::SetCurveAcq() { Set(*this, Curves()); }
void VEXKyFeatureImportAgent::SetSurfaceAcq() { Set(*this, Surfaces()); }
void VEXKyFeatureImportAgent::SetVolumeAcq() { Set(*this, Volumes()); }
void VEXKyFeatureImportAgent::SetCloudAcq() { Set(*this, Clouds()); }
void VEXKyFeatureImportAgent::AddPointAcq() { Add(*this, Points()); }
void VEXKyFeatureImportAgent::AddCurveAcq() { Add(*this, Curves()); }
void VEXKyFeatureImportAgent::AddSurfaceAcq() { Add(*this, Surfaces()); }
void VEXKyFeatureImportAgent::AddVolumeAcq() { Add(*this, Volumes()); }
void VEXKyFeatureImportAgent::AddCloudAcq() { Add(*this, Clouds()); }

// Only the first call may be a Set, as a later one would drop the kinds before it. The order is
// also the order of preference, with points first. Clouds aren't included and need AddCloudAcq.
void VEXKyFeatureImportAgent::SetAllGeometryAcq() {
  SetPointAcq();
  AddCurveAcq();
  AddSurfaceAcq();
  AddVolumeAcq();
}

VEXPathElement* VEXKyFeatureImportAgent::PrecheckPath(VEXPathElement* path) {
  // Give passes the reference on to the caller; the temporary handle would otherwise release it.
  return VEXKyWithoutCharacteristics(path).Give();
}

HRESULT VEXKyFeatureImportAgent::GetPickPoint(VEXMathPoint& point) const {
  const auto picked = VEXKyGetPickedPoint(GetValue());
  // The point is overwritten on failure too, with a default one, so callers have to look at the
  // result code.
  point = picked.value_or(VEXMathPoint());
  return picked ? S_OK : E_FAIL;
}

HRESULT VEXKyFeatureImportAgent::GetSelection(VEXSO*& selection) {
  // Values are gathered in a set of their own, so the agent's list isn't the one that gets
  // filtered. A list takes precedence over the single value. The caller receives the filtered set
  // and owns it, and S_OK doesn't promise that anything is left in it.
  const auto selected = VEXSO_var::Take(new VEXSO);
  if (VEXSO* values = GetListOfValues())
    selected->Gather(values);
  else
    selected->AddElement(GetValue());
  selection = VEXKyWhatIsStillThere(selected).Give();
  return S_OK;
}

HRESULT VEXKyFeatureImportAgent::GetModifierKey(int& key) {
  key = GetModifier();
  return S_OK;
}
