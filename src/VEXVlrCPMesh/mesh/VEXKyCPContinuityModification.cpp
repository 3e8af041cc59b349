/*
 * Keeps continuity tags standing on the geometry of one feature. SetSupport moves the reaction
 * from the former feature to the new one, reads the geometry and names the levels. Later changes
 * of that feature come in through ManageSpecModification, which reads the geometry again but
 * leaves the names.
 */
#include "VEXKyCPContinuityModification.h"

#include "VEXKyContinuityTexts.h"

namespace {

constexpr int followed = 3; // changes, undo and redo of the support

} // namespace

/// A feature that changes later brings no tags back.
HRESULT VEXKyCPContinuityModification::CleanDependencies() {
  SetSupport({});
  return VEXKyContinuityModification::CleanDependencies();
}

HRESULT VEXKyCPContinuityModification::SetSupport(const VEXISpecObject_var& support) {
  if (_support)
    RemoveSpecReaction(_support);
  _support = support;
  if (_support)
    AddSpecReaction(_support, followed);
  const HRESULT read = ReadGeometry();
  // The levels are named only once there is geometry, so a failed reading leaves the former names.
  if (SUCCEEDED(read))
    NameContinuities();
  return read;
}

void VEXKyCPContinuityModification::ManageSpecModification(const VEXISpecObject_var& feature, int) {
  if (_support && _support->IsEqual(feature))
    ReadGeometry();
}

HRESULT VEXKyCPContinuityModification::ReadGeometry() {
  auto reading = std::make_unique<VEXKyGeometryReading>(_support, true);
  // Without geometry the answer is a failure even if the reading reports success, and _reading
  // keeps the former one.
  if (!reading->geometry)
    return FAILED(reading->result) ? reading->result : E_FAIL;
  SetGeometry(reading->geometry, 1);
  _reading = std::move(reading); // the former one goes when no tag stands on it
  return _reading->result;
}

void VEXKyCPContinuityModification::NameContinuities() {
  constexpr const char* levels[] = {"F", "G0", "G1", "G2", "G3"};
  const std::vector<VEXUnicodeString> items = VEXKyContinuityTexts(levels, ".MenuTitle");
  const std::vector<VEXUnicodeString> displayed = VEXKyContinuityTexts(levels, ".DisplayedTitle");
  Set(displayed.data(), items.data(), static_cast<int>(items.size()), 0);
}
