#include "VEXKyRemoteFeatureAgent.h"

#include "VEXCleaner.h"
#include "VEXCompanion.h"
#include "VEXFrmEditor.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXIMfInfiniteResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIRSur.h"
#include "VEXKyModelServices.h"
#include "VEXKyNotifications.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyPickedPoint.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyStillThere.h"
#include "VEXManipulator.h"
#include "VEXMouseEvent.h"
#include "VEXViewer.h"
#include "VEXVueNotification.h"

namespace {
constexpr int PickingCursor = 4;
} // namespace

/// Says how far a detection is: from the pick, or from the eye.
class VEXKyRemoteFeatureAgent::Ruler {
public:
  explicit Ruler(const VEXViewer* viewer) {
    const VEX3DViewpoint* camera = viewer ? viewer->GetMain3DViewpoint() : nullptr;
    if (!camera || !VEXKyRWQLevelManager::GetMatchingConstraintZBufferMode())
      return;
    const VEXKyPartPlacement placement = VEXKyPartPlacement::GetCurrent();
    if (camera->GetProjectionType() == VEXConicProjection)
      _eye = placement.ToPart(VEXMathPoint(camera->GetOrigin()));
    else
      _sight = placement.ToPart(VEXMathVector(VEXMathDirection(camera->GetSightDirection())));
  }
  double Measure(const VEXMathPoint& picked, const VEXMathPoint& detected) const {
    return _eye ? _eye->DistanceTo(picked) : _sight ? (picked - VEXMathPoint()) * *_sight : picked.DistanceTo(detected);
  }

private:
  std::optional<VEXMathPoint> _eye;
  std::optional<VEXMathVector> _sight;
};

/// The nearest face or edge of a solid: people don't see what lies behind it. What touches it is not behind.
class VEXKyRemoteFeatureAgent::Wall {
public:
  Wall(VEXCommand* sender, VEXNotification* notification) {
    const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification);
    const VEXGraphicWindow* window = mouse ? mouse->GetWindow() : nullptr;
    const VEX3DViewpoint* camera = window ? window->GetViewer()->GetMain3DViewpoint() : nullptr;
    if (camera)
      _view = camera->GetProjector(window->GetWidth(), window->GetHeight(), window->GetXResolution());
  }
  void StandAt(VEXPathElement* picked) {
    if (const auto depth = GetDepth(picked); depth && !_end)
      _end = *depth + _view->GetPixelLength(*depth);
  }
  bool Hides(VEXPathElement* picked) const { return _end && GetDepth(picked) > _end; }

private:
  std::optional<double> GetDepth(VEXPathElement* picked) const {
    const VEXGraphicElementIntersection_var hit = picked;
    return hit && _view ? std::optional(_view->ToPixel(hit->GetIntersectionPoint()).z) : std::nullopt;
  }

  std::optional<VEXProjector> _view;
  std::optional<double> _end;
};

VEXKyRemoteFeatureAgent::VEXKyRemoteFeatureAgent(const VEXString& name, VEXKyAutoDetectAcquType type, unsigned char,
                                                 unsigned char modifiableCheck, std::uint64_t,
                                                 unsigned long filterFlags, unsigned long extraFlags)
    : VEXClass(name, nullptr, 0x2000000820800, filterFlags, VEXBaseUnknown_var(), extraFlags), _type(type),
      _modifiableCheck(modifiableCheck), _highlightModified(new VEXKyCstHighlightModifiedNotif),
      _viewer(VEXViewer::GetCurrentViewer()) {
  SetExternalSelection(0);
  SetOrderedElementType(type == 0 ? VEXCurve::ClassName() : VEXIRSur::ClassName());
  AddCallback(_viewer, VEXViewer::VIEWER_DESTROYED, &VEXKyRemoteFeatureAgent::ViewerCloses);
}

VEXKyRemoteFeatureAgent::~VEXKyRemoteFeatureAgent() { CleanDependancies(); }

HRESULT VEXKyRemoteFeatureAgent::CleanDependancies() {
  EndDetective();
  VEXCleaner::DeleteOnTransactionEnd(std::exchange(_highlightModified, nullptr));
  return S_OK;
}

void VEXKyRemoteFeatureAgent::ViewerCloses(const char*, void*, VEXNotification*, void*, int) { _viewer = nullptr; }

/// With its arrow and the cursor that went with it.
void VEXKyRemoteFeatureAgent::EndDetective() {
  if (!_detective)
    return;
  _detective->CleanUpDependencies();
  _detective = nullptr;
  if (_viewer)
    _viewer->ResetCursor();
}

// Decoding

void* VEXKyRemoteFeatureAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  if (!sender || !notification || notification->IsAKindOf(VEXDrillActivate::ClassName()))
    return nullptr;
  const bool isValued = _valuationState == Valued;
  if (isValued && !notification->IsAKindOf(VEXActivate::ClassName())) {
    if (notification->IsAKindOf(VEXEndPreactivate::ClassName()))
      EndHover();
    return nullptr;
  }
  const Ruler ruler(_viewer);
  Candidate best{.distance = VEXMathInfinite};
  VEXMathPoint picked;
  for (VEXPathElement* path : FindPathsUnder(sender, notification)) {
    Candidate next = Detect(path, picked, ruler);
    if (next.result && next.distance < best.distance)
      std::swap(best, next);
    if (next.detective)
      next.detective->CleanUpDependencies();
  }
  if (isValued && !best.result)
    return nullptr;
  Take(std::move(best));
  return GetValue();
}

std::vector<VEXPathElement_var> VEXKyRemoteFeatureAgent::FindPathsUnder(VEXCommand* sender,
                                                                        VEXNotification* notification) {
  GetDecodedIndices().RemoveAll();
  const auto under = VEXGetCompanion<VEXSO>(sender, notification, VEXManipulator::PickAllUnder);
  const auto candidates = VEXSO_var::Take(new VEXSO);
  std::vector<VEXISpecObject_var> covering; // with a face or what can be taken: the rest of them there isn't meant
  Wall wall(sender, notification);
  for (int i = 1; under && i <= under->GetSize(); ++i) {
    const VEXPathElement_var picked = under->GetElement(i);
    const VEXISpecObject_var feature = picked;
    if (std::find(covering.begin(), covering.end(), feature) != covering.end() || wall.Hides(picked))
      continue;
    const auto path = VEXPathElement_var::Take(DecodePath(picked));
    const VEXIRSur_var face = picked;
    if (path || face)
      covering.push_back(feature);
    if (VEXIMfTriDimResult_var(feature) && (path || (face && _type == 0 && IsTakeable(feature))))
      wall.StandAt(picked);
    if (path) {
      candidates->AddElement(path);
      GetDecodedIndices().Append(GetDecodedIndex());
    }
  }
  return candidates->GetElements();
}

/// The pick is that of the path or, without one, the last one known.
VEXKyRemoteFeatureAgent::Candidate VEXKyRemoteFeatureAgent::Detect(VEXPathElement* path, VEXMathPoint& picked,
                                                                   const Ruler& ruler) {
  VEXMathTransformation toPart;
  ComputeTransformation(path, toPart);
  picked = VEXKyGetPickedPoint(path).value_or(picked);
  Candidate found{.detective = VEXKyAutoDetective_var::Take(new VEXKyAutoDetective(GetEditor(), _type))};
  if (_type == 0)
    found.detective->SetSnappingStyle(2);
  found.detective->UpdateData(path, picked, toPart);
  VEXPathElement_var element, support;
  VEXMathPoint detected;
  found.detective->GetDetectionResult(*element.Out(), *support.Out(), detected);
  found.detective->HideResult();
  found.distance = ruler.Measure(picked, toPart * detected);
  if (element && support) {
    const VEXFrmEditor* editor = GetEditor();
    const VEXMathTransformation back = editor ? editor->GetModelTransformation().GetInverse() : VEXMathTransformation();
    found.result = VEXVar<VEXKyAutoDetectResult>::Take(new VEXKyAutoDetectResult(*element, support, 0, back, 0, 0));
  }
  return found;
}

void VEXKyRemoteFeatureAgent::Take(Candidate winner) {
  EndDetective();
  if (!winner.result)
    EndHover();
  SetValue(winner.result);
  _detective = winner.detective;
  if (!_detective)
    return;
  if (_viewer)
    _viewer->SetCursor(PickingCursor);
  if (_isArrowVisible)
    _detective->DisplayResult();
}

VEXPathElement* VEXKyRemoteFeatureAgent::PrecheckPath(VEXPathElement* picked) {
  auto path = VEXPathElement_var::Take(VEXKyOnTheFlyFeatureAgent::PrecheckPath(picked));
  if (const VEXISpecObject_var feature = path; feature && !IsTakeable(feature))
    return nullptr;
  if (path && _mainCommand && _highlightModified)
    SendNotification(_mainCommand, _highlightModified);
  return path.Give();
}

bool VEXKyRemoteFeatureAgent::IsTakeable(const VEXISpecObject_var& feature) const {
  ErrorType error;
  const bool isRight = _modifiableCheck ? IsFeatureModifiable(feature, error) : !VEXIMfInfiniteResult_var(feature);
  for (int i = 1; i <= _avoided.Size(); ++i)
    if (feature->IsEqual(_avoided[i]))
      return false;
  return isRight && !(_type == 0 && _takesWiresOnly && !VEXIMfMonoDimResult_var(feature));
}

// The value

VEXPathElement* VEXKyRemoteFeatureAgent::ProcessPath(VEXPathElement* path, int mode) {
  const auto* found = dynamic_cast<VEXKyAutoDetectResult*>(path);
  if (!found)
    return nullptr;
  const auto support = VEXPathElement_var::Take(
      found->GetSupportPath() ? VEXFeatureAgent::ProcessPath(found->GetSupportPath(), mode) : nullptr);
  const auto element = VEXPathElement_var::Take(VEXFeatureAgent::ProcessPath(path, mode));
  return element ? new VEXKyAutoDetectResult(*element, support, GetFeaturizationMode(), GetPathTransformation(),
                                             GetPathOption(), GetPathOptionInt())
                 : nullptr;
}

HRESULT VEXKyRemoteFeatureAgent::GetSelection(VEXSO*& selection) {
  const auto value = VEXPathElement_var::Take(VEXKyIsStillThere(GetValue()) ? ProcessPath(GetValue(), 0) : nullptr);
  if (!value)
    return E_FAIL;
  selection = new VEXSO;
  selection->AddElement(value);
  return S_OK;
}

/// The support is what people see lighten.
void VEXKyRemoteFeatureAgent::PutIntoPSO() {
  VEXFrmEditor* editor = GetEditor();
  if (!editor || _valuationState != Hovered || !GetValue())
    return;
  _preselected = GetValue();
  const auto* found = dynamic_cast<VEXKyAutoDetectResult*>(GetValue());
  VEXPathElement* support = found ? found->GetSupportPath() : nullptr;
  if (!editor->GetPSO()->IsMember(support))
    editor->GetPSO()->Empty();
  editor->GetPSO()->AddElement(support);
}

void VEXKyRemoteFeatureAgent::EndHover() {
  VEXFrmEditor* editor = GetEditor();
  if (std::exchange(_preselected, VEXPathElement_var()) && editor)
    editor->GetPSO()->Empty();
}

VEXStatusChangeRC VEXKyRemoteFeatureAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  if (_valuationState != Valued)
    EndMarks();
  return VEXKyOnTheFlyFeatureAgent::Desactivate(by, notification);
}

VEXStatusChangeRC VEXKyRemoteFeatureAgent::Cancel(VEXCommand* by, VEXNotification* notification) {
  EndMarks();
  return VEXKyOnTheFlyFeatureAgent::Cancel(by, notification);
}

void VEXKyRemoteFeatureAgent::InitializeAcquisition() {
  EndMarks();
  VEXKyOnTheFlyFeatureAgent::InitializeAcquisition();
}

// The arrow

void VEXKyRemoteFeatureAgent::HideArrow() {
  if (_detective)
    _detective->HideResult();
}

void VEXKyRemoteFeatureAgent::EndMarks() {
  HideArrow();
  if (_viewer)
    _viewer->ResetCursor();
}

void VEXKyRemoteFeatureAgent::SetArrowVisibility(unsigned char visible) {
  _isArrowVisible = visible;
  if (_detective)
    visible ? _detective->DisplayResult() : _detective->HideResult();
}

// What is avoided

void VEXKyRemoteFeatureAgent::SetSupportToAvoid(const VEXISpecObject_var& feature) {
  _avoided.RemoveAll();
  AddSupportToAvoid(feature);
}

void VEXKyRemoteFeatureAgent::AddSupportToAvoid(const VEXISpecObject_var& feature) {
  if (feature && !_avoided.Locate(feature))
    _avoided.Append(feature);
}

void VEXKyRemoteFeatureAgent::RemoveSupportToAvoid(const VEXISpecObject_var& feature) { _avoided.RemoveValue(feature); }
