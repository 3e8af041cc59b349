/*
 * Detects geometry under the mouse while it moves and offers it as a VEXKyAutoDetectResult, which
 * carries the support beside the found element. CheckPath filters the path under the mouse and
 * Detect refines the point, feeds the detective and builds the result; ProcessPath rebuilds such a
 * result from processed paths. DecodeNotification stores the mouse line that the refinement needs.
 * The detective's result is hidden when the agent is left, restarted or has nothing to show.
 * Highlighting adds and removes the supports along with the values.
 */
#include "VEXKyAutoDetectFeatureAgent.h"

#include "VEXCompanion.h"
#include "VEXFrmEditor.h"
#include "VEXIMfInfiniteResult.h"
#include "VEXIndicationSegment.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyMouseHit.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyStillThere.h"
#include "VEXMMUIServices.h"
#include "VEXXHContext.h"

namespace {

constexpr unsigned SnapOnDashboard = 0x400;

// Null for null and for values that are no detection results.
VEXPathElement* SupportOf(VEXBaseUnknown* value) {
  const auto* result = dynamic_cast<VEXKyAutoDetectResult*>(value);
  return result ? result->GetSupportPath() : nullptr;
}

/// Of a value, or of each in a set of values.
std::vector<VEXPathElement_var> SupportsOf(VEXBaseUnknown* values) {
  std::vector<VEXPathElement_var> supports;
  const auto add = [&supports](VEXBaseUnknown* value) {
    if (VEXPathElement* support = SupportOf(value))
      supports.emplace_back(support);
  };
  if (const auto* set = dynamic_cast<VEXSO*>(values))
    for (const VEXPathElement_var& value : set->GetElements())
      add(value);
  else
    add(values);
  return supports;
}

} // namespace

VEXKyAutoDetectFeatureAgent::VEXKyAutoDetectFeatureAgent(const VEXString& name, VEXKyAutoDetectAcquType type,
                                                         std::uint64_t behaviour, unsigned long featurizationMode,
                                                         unsigned long extraFlags)
    : VEXKyOnTheFlyFeatureAgent(name, nullptr, behaviour | FollowsMoves, featurizationMode, {}, extraFlags),
      _detective(VEXKyAutoDetective_var::Take(new VEXKyAutoDetective(_editor, type))),
      _settings(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()), _type(type) {
  // Only points follow the user's snapping setting, and only with this flag; otherwise _snapMode
  // keeps its initial value.
  if (type == VEXKyAutoDetectPoint && _settings && _settings->GetDashboardStyle() & SnapOnDashboard) {
    _settingsEar.Open(*this, _settings, VEXKyGlobalUserSettings::AutoDetectSnapModification,
                      &VEXKyAutoDetectFeatureAgent::SnappingModification);
    _settings->GetAutoDetectSnapMode(_snapMode);
  }
  _detective->SetSnappingStyle(_snapMode);
  if (type == VEXKyAutoDetectPoint) {
    SetPointAcq();
    AddCurveAcq();
    AddSurfaceAcq();
  } else if (type == VEXKyAutoDetectWire) {
    SetSurfaceAcq();
  }
}

VEXKyAutoDetectFeatureAgent::~VEXKyAutoDetectFeatureAgent() { VEXKyAutoDetectFeatureAgent::CleanUpDependencies(); }

// Can run before the destructor and then again in it, so _detective is tested and cleared.
void VEXKyAutoDetectFeatureAgent::CleanUpDependencies() {
  VEXKyOnTheFlyFeatureAgent::CleanUpDependencies();
  _settingsEar.Close(*this);
  if (_detective)
    _detective->CleanUpDependencies();
  _detective = nullptr;
}

void VEXKyAutoDetectFeatureAgent::SnappingModification(const char*, void*, VEXNotification*, void*, int) {
  _settings->GetAutoDetectSnapMode(_snapMode);
  if (_detective)
    _detective->SetSnappingStyle(_snapMode);
}

void VEXKyAutoDetectFeatureAgent::HideResult() {
  if (_detective)
    _detective->HideResult();
}

VEXStatusChangeRC VEXKyAutoDetectFeatureAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  HideResult();
  return VEXKyOnTheFlyFeatureAgent::Desactivate(by, notification);
}

void VEXKyAutoDetectFeatureAgent::InitializeAcquisition() {
  VEXKyOnTheFlyFeatureAgent::InitializeAcquisition();
  HideResult();
}

void* VEXKyAutoDetectFeatureAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  const auto underMouse = VEXGetCompanion<VEXIndicationSegment>(sender, notification);
  // Stored before the inherited decoding so that a CheckPath called from it sees the line of this
  // event. Without a line FollowMouse leaves the point alone.
  _mouse = underMouse ? std::optional(VEXKyPartPlacement::GetCurrent().ToPart(underMouse->GetLine())) : std::nullopt;
  void* decoded = VEXKyOnTheFlyFeatureAgent::DecodeNotification(sender, notification);
  // A picked value keeps its result on display even if this notification decodes to nothing,
  // unless its feature has been removed since.
  const bool isPicked = _valuationState == Valued && VEXKyIsStillThere(GetValue());
  if (!decoded && !isPicked)
    HideResult();
  return decoded;
}

VEXPathElement* VEXKyAutoDetectFeatureAgent::CheckPath(VEXPathElement* path, int mode) {
  const auto picked = VEXPathElement_var::Take(VEXKyOnTheFlyFeatureAgent::CheckPath(path, mode));
  // The inherited result is owned here and gives way to the detected one. Paths that are not
  // graphic, and infinite results, are refused before any detection.
  if (!dynamic_cast<VEXGraphicPathElement*>(static_cast<VEXPathElement*>(picked)) || VEXIMfInfiniteResult_var(picked))
    return nullptr;
  VEXPathElement* result = _detective ? Detect(picked) : nullptr;
  // Sent for moves even when nothing was detected.
  if (_isMove && GetMoveOverElementNotif())
    SendNotification(GetFather(), GetMoveOverElementNotif());
  return result;
}

VEXPathElement* VEXKyAutoDetectFeatureAgent::Detect(VEXPathElement* picked) {
  VEXMathTransformation toPart;
  ComputeTransformation(picked, toPart);
  // The refined point has to be there before UpdateData passes it on.
  FollowMouse(picked, toPart);
  VEXPathElement_var found, support;
  _detective->UpdateData(picked, _onTheFlyPoint, toPart);
  _detective->GetDetectionResult(*found.Out(), *support.Out(), _detectedPoint);
  if (!found && _type == VEXKyAutoDetectPoint) { // there is nothing to snap to
    // The second try uses the data already given, without snapping; the chosen style is put back
    // for the next detection.
    _detective->SetSnappingStyle(0);
    _detective->GetDetectionResult(*found.Out(), *support.Out(), _detectedPoint);
    _detective->SetSnappingStyle(_snapMode);
  }
  VEXPathElement* result = nullptr;
  if (found)
    result =
        new VEXKyAutoDetectResult(*found, support, GetFeaturizationMode(), toPart, GetPathOption(), GetPathOptionInt());
  // Also called without a result, to clear the earlier message.
  Tell(result, support);
  return result;
}

/// Pictures of bent faces are a little off, and with them the picked point. A hit far from it is on another side.
void VEXKyAutoDetectFeatureAgent::FollowMouse(VEXPathElement* picked, const VEXMathTransformation& toPart) {
  if (!_mouse)
    return;
  VEXXHContext::Run([&] {
    VEXCell_var cell;
    VEXBody_var body;
    GetBodyAndCellFromPath(picked, cell, body);
    // Cells and bodies lie in the feature's own coordinates, _onTheFlyPoint and _mouse in the
    // part's.
    const VEXMathTransformation toFeature = toPart.GetInverse();
    const VEXMathPoint seen = toFeature * _onTheFlyPoint;
    const VEXMathLine mouse = toFeature * *_mouse;
    VEXKyMouseHit hit;
    // Without a cell the whole body is tried; a cell that is no face, such as an edge, gives no
    // hit and keeps the picked point.
    if (auto* face = dynamic_cast<VEXFace*>(static_cast<VEXCell*>(cell)))
      hit = VEXKyHitFace(face, mouse, seen);
    else if (const VEXBody_var whole = cell ? VEXBody_var() : GetBodyFromPath(picked))
      hit = VEXKyHitBody(whole, mouse, seen);
    if (!hit.face)
      return;
    const VEXMathPoint exact = hit.face->GetSurface()->EvalPoint(hit.param);
    VEXMathBox box;
    hit.face->GetBoundingBox(box);
    // The tolerance grows with the face: a box diagonal of 200 allows a distance of 2.
    if (exact.DistanceTo(seen) <= 0.01 * box.GetDiagonal())
      _onTheFlyPoint = toPart * exact;
  });
}

/// Names in the status line what is detected.
void VEXKyAutoDetectFeatureAgent::Tell(VEXPathElement* result, VEXPathElement* support) {
  constexpr int alias = 3;
  VEXUnicodeString message;
  if (result && (_type == VEXKyAutoDetectWire || _snapMode == VEXKyAutoDetectHighlight::OnCorner))
    message = VEXMMUIServices::GetDisplayName(result, alias);
  else if (result && support && _snapMode == VEXKyAutoDetectHighlight::OnBorder)
    message = VEXUnicodeString("Point on ") + VEXMMUIServices::GetDisplayName(support, alias);
  SetMessage(message, message == VEXUnicodeString() ? nullptr : result);
}

VEXPathElement* VEXKyAutoDetectFeatureAgent::ProcessPath(VEXPathElement* path, int mode) {
  if (!dynamic_cast<VEXKyAutoDetectResult*>(path))
    return nullptr;
  VEXPathElement* onSupport = SupportOf(path);
  // VEXFeatureAgent is called directly, past any override between it and this class. A missing
  // support is allowed, a missing result is not.
  const auto support = VEXPathElement_var::Take(onSupport ? VEXFeatureAgent::ProcessPath(onSupport, mode) : nullptr);
  const auto result = VEXPathElement_var::Take(VEXFeatureAgent::ProcessPath(path, mode));
  if (!result)
    return nullptr;
  VEXMathTransformation toPart;
  ComputeTransformation(path, toPart);
  return new VEXKyAutoDetectResult(*result, support, GetFeaturizationMode(), toPart, GetPathOption(),
                                   GetPathOptionInt());
}

VEXPathElement* VEXKyAutoDetectFeatureAgent::GetSupportValue() const { return SupportOf(GetValue()); }

// Supports are highlighted with what lies on them.

void VEXKyAutoDetectFeatureAgent::PutIntoPSO() {
  VEXKyOnTheFlyFeatureAgent::PutIntoPSO();
  VEXFrmEditor* editor = GetEditor();
  // The support joins the preselection only while hovering.
  if (VEXPathElement* support = SupportOf(_preselected); support && editor && _valuationState == Hovered)
    editor->GetPSO()->AddElement(support);
}

void VEXKyAutoDetectFeatureAgent::PutIntoHSO() {
  const int before = _putInHSO.Size();
  VEXKyOnTheFlyFeatureAgent::PutIntoHSO();
  // The list counts from 1, so its size is the index of the last entry; unless it grew, the
  // inherited call added nothing and the last entry is an older one.
  if (_putInHSO.Size() > before)
    for (const VEXPathElement_var& support : SupportsOf(_putInHSO[_putInHSO.Size()]))
      GetEditor()->GetHSO()->AddElement(support);
}

void VEXKyAutoDetectFeatureAgent::RemoveFromHSO() {
  VEXFrmEditor* editor = GetEditor();
  // The supports are read from the last entry before the inherited call, which may take that entry
  // away.
  if (_putInHSO.Size() && editor)
    for (const VEXPathElement_var& support : SupportsOf(_putInHSO[_putInHSO.Size()]))
      editor->GetHSO()->RemoveElement(support);
  VEXKyOnTheFlyFeatureAgent::RemoveFromHSO();
}
