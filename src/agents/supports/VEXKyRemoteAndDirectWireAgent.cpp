/*
 * Turns what is under the mouse into a wire paired with a support. CheckPath sends a picked wire
 * to TakeWire, which looks up its supports and shows an image for their number, and another pick
 * made in a view to DetectWire, which asks the detective for a border nearby. Both end in
 * MakeResult, and the support stored there is what GetDefaultSupportValue and PutIntoPSO read
 * back. DecodeNotification frames this for an event: it clears the feedback, tells TakeWire
 * whether the mouse is only moving, and afterwards raises the request for a choice if a menu was
 * opened.
 */
#include "VEXKyRemoteAndDirectWireAgent.h"

#include "VEXCleaner.h"
#include "VEXElemAndSuppAcquType.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXFeatAndSuppPath.h"
#include "VEXFrmEditor.h"
#include "VEXIBRepAccess.h"
#include "VEXIFeaturize.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfLine.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyAutoDetective.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyOpenedMenu.h"
#include "VEXSurface.h"
#include "VEXVueNotification.h"

namespace {

constexpr std::uint64_t Behaviour = 0x2000000820800; // one value, follows the mouse

// Paths count from 1, so the leaf is at GetSize(). No reference is added.
VEXBaseUnknown* GetLeaf(VEXPathElement* path) { return path ? path->GetElement(path->GetSize()) : nullptr; }

} // namespace

VEXKyRemoteAndDirectWireAgent::VEXKyRemoteAndDirectWireAgent(const VEXString& name, unsigned options)
    : VEXClass(name, nullptr, Behaviour, MfNoFeaturization, VEXBaseUnknown_var(), 0), _options(options),
      _detective(VEXVar<VEXKyAutoDetective>::Take(new VEXKyAutoDetective(GetEditor(), VEXKyAutoDetectWire))),
      _request(new VEXKyRaiseAmbiguityRequestNotif) {
  SetBehaviorOnNotify(VEXContext::ClassName(), Hovers);
  SetOrderedElementType(VEXCurve::ClassName());
  AddOrderedElementType(VEXIMfMonoDimResult::ClassName());
  // Surfaces are accepted although a wire is wanted, because a picked face can lead to its border
  // through DetectWire.
  AddOrderedElementType(VEXSurface::ClassName());
  AddOrderedElementType(VEXIMfBiDimResult::ClassName());
}

// The owner may have cleaned up before. The members are null by then, so nothing of this class is
// released twice.
VEXKyRemoteAndDirectWireAgent::~VEXKyRemoteAndDirectWireAgent() { CleanUpDependencies(); }

void VEXKyRemoteAndDirectWireAgent::CleanUpDependencies() {
  VEXKyOnTheFlyFeatureAgent::CleanUpDependencies();
  if (_detective)
    _detective->CleanUpDependencies();
  _detective = nullptr;
  // The member is null at once, while the object is handed to the cleaner and not deleted on the
  // spot.
  VEXCleaner::DeleteOnTransactionEnd(std::exchange(_request, nullptr));
  _images.End();
  _supports = nullptr;
  _lookedAt = nullptr;
}

void VEXKyRemoteAndDirectWireAgent::HideFeedback() {
  if (_detective)
    _detective->HideResult();
  _images.Hide();
}

VEXStatusChangeRC VEXKyRemoteAndDirectWireAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  HideFeedback();
  return VEXKyOnTheFlyFeatureAgent::Desactivate(by, notification);
}

void VEXKyRemoteAndDirectWireAgent::InitializeAcquisition() {
  HideFeedback();
  // Forgetting the wire makes the next pick search its supports anew, even when it is the same
  // one.
  _lookedAt = nullptr;
  VEXKyOnTheFlyFeatureAgent::InitializeAcquisition();
}

void* VEXKyRemoteAndDirectWireAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  // The feedback goes first and comes back during the base call if there is still a wire. When the
  // mouse has left it, nothing shows it again.
  HideFeedback();
  _asksForChoice = false;
  // This holds during the base call only, where CheckPath and TakeWire run.
  _isMoving = notification && notification->IsAKindOf(VEXMove::ClassName());
  void* taken = VEXKyOnTheFlyFeatureAgent::DecodeNotification(sender, notification);
  _isMoving = false;
  // TakeWire sets the wish for a choice during the base call above, so it can be read only now.
  // The request goes out when something was taken and its menu is open.
  if (taken && _asksForChoice && VEXKyGetOpenedMenu(notification)) {
    _images.Hide();
    Accept(_request);
  }
  return taken;
}

// From what is picked to a wire

unsigned char VEXKyRemoteAndDirectWireAgent::IsMonoDim(VEXPathElement* path) {
  VEXBaseUnknown* leaf = GetLeaf(path);
  return VEXIMfMonoDimResult_var(leaf) || VEXIMfLine_var(leaf) || VEXCurve_var(leaf);
}

VEXPathElement* VEXKyRemoteAndDirectWireAgent::CheckPath(VEXPathElement* picked, int mode) {
  const auto path = VEXPathElement_var::Take(VEXKyOnTheFlyFeatureAgent::CheckPath(picked, mode));
  if (!path)
    return nullptr;
  if (IsMonoDim(path))
    return TakeWire(*path).Give();
  // What is no wire is worth a detection only if it was picked in a view; otherwise it is refused
  // with null.
  return dynamic_cast<VEXGraphicPathElement*>(static_cast<VEXPathElement*>(path)) ? DetectWire(*path).Give() : nullptr;
}

VEXPathElement_var VEXKyRemoteAndDirectWireAgent::MakeResult(VEXPathElement& wire, VEXPathElement* support) const {
  return VEXPathElement_var::Take(new VEXKyAutoDetectResult(
      wire, support, GetFeaturizationMode(), GetPathTransformation(), GetPathOption(), GetPathOptionInt()));
}

/// A wire that lies on nothing is refused.
VEXPathElement_var VEXKyRemoteAndDirectWireAgent::TakeWire(VEXPathElement& wire) {
  // While the mouse moves over an equal wire, the supports found before are used again. Three
  // moves over one wire cost one search, and the click that follows makes a second, since it is no
  // move.
  if (!_isMoving || !_lookedAt || !(*_lookedAt == wire)) {
    const auto element = VEXVar<VEXFeatAndSuppPath>::Take(
        new VEXFeatAndSuppPath(wire, GetFeaturizationMode(), GetPathTransformation(), GetPathOption(),
                               GetPathOptionInt(), VEXCurveOnSurfaces, _options));
    element->GetAllSupports(*_supports.Out());
    _lookedAt = &wire;
  }
  const int count = _supports->GetSize();
  // The empty path becomes null in CheckPath, so the wire can't be taken.
  if (!count)
    return {};
  _images.Show(_onTheFlyPoint, count);
  // Two supports ask for a choice whatever the options are. A sole one does so only with the
  // option set.
  _asksForChoice = count > 1 || (_options & VEXKyOffersAnotherSupport);
  // The first support is the default until a choice is made.
  return MakeResult(wire, _supports->GetElement(1));
}

/// The border of a face next to the mouse.
VEXPathElement_var VEXKyRemoteAndDirectWireAgent::DetectWire(VEXPathElement& picked) {
  // The detective is gone after the clean-up.
  if (!_detective)
    return {};
  VEXMathTransformation fromItsPart;
  ComputeTransformation(&picked, fromItsPart);
  _detective->UpdateData(&picked, _onTheFlyPoint, fromItsPart);
  VEXPathElement_var wire, support;
  VEXMathPoint detected;
  _detective->GetDetectionResult(*wire.Out(), *support.Out(), detected);
  // No border was found. When there is one, its support is passed on unchecked and may be null,
  // unlike in TakeWire.
  if (!wire)
    return {};
  DisplayMessage();
  return MakeResult(*wire, support);
}

// What it has

void VEXKyRemoteAndDirectWireAgent::GetAllSupports(VEXSO*& supports) const { supports = VEXSO_var(_supports).Give(); }

VEXPathElement* VEXKyRemoteAndDirectWireAgent::GetDefaultSupportValue() const {
  // Only a value made by MakeResult has a support to give; for others the cast yields null.
  const auto* detected = dynamic_cast<VEXKyAutoDetectResult*>(GetValue());
  return detected ? detected->GetSupportPath() : nullptr;
}

/// A wire and what carries it; the border of a face is shown by the detection.
void VEXKyRemoteAndDirectWireAgent::PutIntoPSO() {
  VEXFrmEditor* editor = GetEditor();
  VEXPathElement* value = GetValue();
  if (!editor || _valuationState != Hovered || !value)
    return;
  const VEXPSO_var shown = editor->GetPSO();
  if (!shown->IsMember(value))
    shown->Empty();
  _preselected = value;
  const VEXBaseUnknown_var leaf(GetLeaf(value));
  const VEXIBRepAccess_var cell(leaf);
  // The value is added if its leaf is a wire result or a cell of one. Its support is added below
  // in either case.
  if (VEXIMfMonoDimResult_var(leaf) || (cell && VEXIMfMonoDimResult_var(cell->GetFeature())))
    shown->AddElement(value);
  if (VEXPathElement* support = GetDefaultSupportValue())
    shown->AddElement(support);
}
