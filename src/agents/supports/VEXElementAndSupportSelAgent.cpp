/*
 * Picks a point with the curves that carry it, or a curve with its surfaces. PrecheckPath and
 * CheckPath refuse what does not fit and wrap the rest together with its supports, which _element
 * keeps; ProcessPath then makes the value and imports the supports where needed.
 * DecodeNotification sets the state of the mouse that CheckPath reads, and afterwards decides on
 * images, message or menu. Once another support is asked for, _isExplicitRequested raises the
 * wanted dimension by one, and the next pick completes the element still held in _element.
 */
#include "VEXElementAndSupportSelAgent.h"

#include "VEXEventScope.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXFeatAndSuppPath.h"
#include "VEXFrmEditor.h"
#include "VEXICharacteristicPlanarSubElement.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfPoint.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXKy3DWireArcLimitsRep.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXKyOpenedMenu.h"
#include "VEXKyPickedPoint.h"
#include "VEXKyStillThere.h"
#include "VEXKyWithoutCharacteristics.h"
#include "VEXMsgCatalog.h"
#include "VEXPoint.h"
#include "VEXSurface.h"

namespace {

constexpr std::uint64_t HasOneValue = 0x20000; // of the behaviour

// True as soon as one of the interfaces is answered; the fold stops there.
template <class... Interfaces> bool AnswersOneOf(VEXBaseUnknown* element) {
  return (VEXVar<Interfaces>(element) || ...);
}

} // namespace

VEXElementAndSupportSelAgent::VEXElementAndSupportSelAgent(const VEXString& name, VEXElemAndSuppAcquType type,
                                                           unsigned options, unsigned long mode,
                                                           std::uint64_t behaviour, unsigned long extra)
    : VEXClass(name, nullptr, behaviour, mode, VEXBaseUnknown_var(), 0, 0, extra, 0), _type(type), _options(options),
      _givenBehaviour(behaviour) {
  SetBehaviorOnNotify(VEXContext::ClassName(), Hovers);
  // Without an editor both sets stay null, so the menu code tests _preselectedSet before it uses
  // it.
  if (const VEXFrmEditor* editor = GetEditor()) {
    _interactiveSet = editor->GetISO();
    _preselectedSet = editor->GetPSO();
  }
  type == VEXCurveOnSurfaces ? SetCurveAcquisition() : SetPointAcquisition();
}

// Runs the clean-up again after RequestDelayedDestruction, so its steps have to bear being
// repeated.
VEXElementAndSupportSelAgent::~VEXElementAndSupportSelAgent() { CleanUpDependencies(); }

void VEXElementAndSupportSelAgent::RequestDelayedDestruction() {
  CleanUpDependencies();
  VEXPHKUIFeatureAgent::RequestDelayedDestruction();
}

// The menu goes first: removing it still hides pictures through _images and empties
// _preselectedSet, both of which are let go further down.
void VEXElementAndSupportSelAgent::CleanUpDependencies() {
  RemoveImageMenu();
  _images.End();
  _isopar = nullptr;
  _surface = nullptr;
  _curveEnds = nullptr;
  _interactiveSet = nullptr;
  _preselectedSet = nullptr;
  _element = _lookedAt = nullptr;
}

// What it takes

void VEXElementAndSupportSelAgent::SetTypes(std::initializer_list<const char*> types) {
  // The supports kept here were searched for with the former _type.
  _lookedAt = nullptr;
  SetOrderedElementType(nullptr);
  for (const char* type : types)
    AddOrderedElementType(type);
}

// Curves stand in the list beside points because the same list serves when another support is to
// be picked. NotGoodDimension tells the two cases apart.
void VEXElementAndSupportSelAgent::SetPointAcquisition() {
  _type = VEXPointOnCurves;
  SetTypes({"VEXIMfPoint", "VEXPoint", "VEXIMfZeroDimResult", "VEXIFVertex", "VEXIBorderFVertex", "VEXIWireFVertex",
            "VEXIMfMonoDimResult", "VEXCurve", "VEXWire"});
}

// Faces and surfaces are listed as supports to be picked, and also as the places where a line of
// constant parameter can be made.
void VEXElementAndSupportSelAgent::SetCurveAcquisition() {
  _type = VEXCurveOnSurfaces;
  SetTypes({"VEXIMfMonoDimResult", "VEXCurve", "VEXWire", "VEXIMfLine", "VEXLine", "VEXIMfRedge", "VEXIMfFedge",
            "VEXIREdge", "VEXIMfBorderRedge", "VEXIBorderREdge", "VEXIMfWireRedge", "VEXIWireREdge", "VEXEdge",
            "VEXIRSur", "VEXFace", "VEXIMfBiDimResult", "VEXSurface"});
}

/// Supports are taken only while one is asked for.
bool VEXElementAndSupportSelAgent::NotGoodDimension(VEXPathElement* path) const {
  // Elements of a path count from one, so the last one, which was really pointed at, is at
  // GetSize(). A null or empty path fits nothing.
  VEXBaseUnknown* leaf = path ? path->GetElement(path->GetSize()) : nullptr;
  if (!leaf)
    return true;
  // Points are 0, curves 1 and surfaces 2. For VEXCurveOnSurfaces this gives 1 + 0 = 1, a curve,
  // and 1 + 1 = 2, a surface, once another support is asked for.
  const int dimension = (_type == VEXCurveOnSurfaces) + _isExplicitRequested;
  return !(dimension == 0   ? AnswersOneOf<VEXIMfZeroDimResult, VEXIMfPoint, VEXPoint>(leaf)
           : dimension == 1 ? AnswersOneOf<VEXIMfMonoDimResult, VEXCurve>(leaf)
                            : AnswersOneOf<VEXIMfBiDimResult, VEXSurface>(leaf));
}

VEXPathElement* VEXElementAndSupportSelAgent::PrecheckPath(VEXPathElement* picked) {
  // Take holds the reference that the base method hands over, so it is released on the early
  // return too.
  const auto path = VEXPathElement_var::Take(VEXPHKUIFeatureAgent::PrecheckPath(picked));
  if (!path || path->Search(VEXICharacteristicPlanarSubElement::ClassId()))
    return nullptr;
  return VEXKyWithoutCharacteristics(path).Give();
}

VEXPathElement* VEXElementAndSupportSelAgent::CheckPath(VEXPathElement* picked, int mode) {
  const bool mayBecomeLine = _createsIsopar && !_isExplicitRequested;
  // Refused before the base method has any work with it. A face passes here when it may become a
  // line, although a curve is wanted.
  if (NotGoodDimension(picked) && !mayBecomeLine)
    return nullptr;
  auto path = VEXPathElement_var::Take(VEXPHKUIFeatureAgent::CheckPath(picked, mode));
  // Draws the preview as a side effect. When no line can be drawn there, the path goes on as an
  // ordinary pick.
  _isIsoparShown = path && mayBecomeLine && SelectIsopar(path);
  if (_isIsoparShown) {
    _element = nullptr; // no support is to be chosen for what was pointed at before
    return path.Give();
  }
  // The mouse may have left a face for an edge, and the line of the last move would still be seen.
  HideIsopar();
  // Asked again, because the base method may return another path, and because a face that was let
  // through for a line that failed has to stop here.
  if (NotGoodDimension(path) || (mayBecomeLine && _isBesideCorner)) // of two borders none is meant
    return nullptr;
  // Returned without supports of its own. Going on would overwrite _element, which ProcessExplicit
  // needs as the element this support belongs to.
  if (_isExplicitRequested)
    return path.Give();
  // The filter is asked twice: here about the bare path, and at the end about the path with its
  // supports. A null result refuses the pick.
  if (_filter) {
    VEXPathElement_var filtered;
    _filter->FilterPicked(path, *filtered.Out());
    path = filtered;
    if (!path)
      return nullptr;
  }
  auto* inView = dynamic_cast<VEXGraphicPathElement*>(static_cast<VEXPathElement*>(path));
  // A path that is not in the view leaves _element null. It can still become the value, but
  // DecodeNotification then shows no images and no menu for it.
  _element = inView ? LookAt(*inView) : VEXVar<VEXFeatAndSuppGraphicPath>();
  path = _element
             ? VEXPathElement_var(_element)
             : VEXPathElement_var::Take(new VEXFeatAndSuppPath(*path, GetFeaturizationMode(), GetPathTransformation(),
                                                               GetPathOption(), GetPathOptionInt(), _type, _options));
  if (!_filter)
    return path.Give();
  VEXPathElement_var filtered;
  _filter->FilterWrapped(path, *filtered.Out());
  return filtered.Give();
}

/// While the mouse moves over one element, its supports stay the same.
VEXVar<VEXFeatAndSuppGraphicPath> VEXElementAndSupportSelAgent::LookAt(VEXGraphicPathElement& picked) {
  // Serves two constructors: with type and options the supports are searched for, with another
  // path they are taken from that one.
  const auto make = [&](const auto&... how) {
    return VEXVar<VEXFeatAndSuppGraphicPath>::Take(
        new VEXFeatAndSuppGraphicPath(picked, GetFeaturizationMode(), {}, GetPathOption(), GetPathOptionInt(), how...));
  };
  // Three moves over one edge cost one search and three copies. A click is no move, so it searches
  // anew.
  if (!_isMoving || !_lookedAt || !(*_lookedAt == picked))
    _lookedAt = make(_type, _options);
  return make(*_lookedAt); // which others may change
}

void VEXElementAndSupportSelAgent::InitializeAcquisition() {
  // Comes before the base method, so that a new acquisition does not start with an open menu or a
  // pending request for a support.
  ForgetQuestion();
  _lookedAt = nullptr;
  VEXPHKUIFeatureAgent::InitializeAcquisition();
}

// What it gives

VEXPathElement_var VEXElementAndSupportSelAgent::WithSupports(VEXPathElement* path) const {
  // Null fails both casts and comes back as null.
  if (auto* inView = dynamic_cast<VEXFeatureGraphicPath*>(path))
    return VEXPathElement_var::Take(new VEXFeatAndSuppGraphicPath(*inView, _type, _options));
  if (auto* feature = dynamic_cast<VEXFeaturePath*>(path))
    return VEXPathElement_var::Take(new VEXFeatAndSuppPath(*feature, _type, _options));
  return path;
}

VEXPathElement* VEXElementAndSupportSelAgent::ProcessPath(VEXPathElement* path, int mode) {
  // The flag is cleared whatever comes of this pick, so one request covers one pick.
  if (std::exchange(_isExplicitRequested, false))
    return ProcessExplicit(path, mode).Give();
  if (_createsIsopar) {
    HideIsopar();
    // Null when the path is not a face in the view or a feature could not be made; the path is
    // then treated as an ordinary pick.
    if (const VEXPathElement_var curve = CreateIsopar(path)) {
      auto* line = new VEXFeatAndSuppPath(*curve, GetFeaturizationMode(), GetPathTransformation(), GetPathOption(),
                                          GetPathOptionInt(), _type, _options);
      // Neither one nor several means that the search found nothing. When cells are searched for,
      // the clicked face itself becomes the support.
      const bool hasSupport = line->HasOneSupport() || line->IsAmbiguous();
      if (!hasSupport && (_options & l_VEXFeatAndSupp::SearchCells))
        line->SetChosenSupport(path); // the face of a solid
      return line;
    }
    // CheckPath lets faces through in this mode, and a face is no value where a curve is wanted.
    if (NotGoodDimension(path))
      return nullptr;
  }

  // Supports are read from the path as it was picked, since processing may return another path
  // that does not know them. A path that has them already, perhaps with one chosen, is kept.
  const VEXPathElement_var picked =
      dynamic_cast<VEXKySupportedPath*>(path) ? VEXPathElement_var(path) : WithSupports(path);
  const VEXPathElement_var result = WithSupports(VEXPathElement_var::Take(VEXFeatureAgent::ProcessPath(path, mode)));
  auto* from = dynamic_cast<VEXKySupportedPath*>(static_cast<VEXPathElement*>(picked));
  auto* to = dynamic_cast<VEXKySupportedPath*>(static_cast<VEXPathElement*>(result));
  // The supports found at the pick are imported first and then join those of the result.
  if (from && to) {
    VEXSO_var found, given;
    from->GetAllSupports(*found.Out());
    to->GetAllSupports(*given.Out());
    ProcessPathForSupports(*found);
    given->AddSO(found, 1);
  }
  _images.Hide();
  HideIsopar();
  // The result is const, so a copy gives the caller a reference of its own.
  return VEXPathElement_var(result).Give();
}

/// The element that was picked before, with the support that is picked now.
VEXPathElement_var VEXElementAndSupportSelAgent::ProcessExplicit(VEXPathElement* support, int mode) {
  // Between the two picks the element may have been deleted; there is no value then.
  if (!VEXKyIsStillThere(_element))
    return {};
  const VEXPathElement_var element =
      WithSupports(VEXPathElement_var::Take(VEXFeatureAgent::ProcessPath(_element, mode)));
  // The support is processed in the same way as the element before the two are joined.
  const auto chosen = VEXPathElement_var::Take(VEXFeatureAgent::ProcessPath(support, mode));
  if (auto* supported = dynamic_cast<VEXKySupportedPath*>(static_cast<VEXPathElement*>(element)))
    supported->SetChosenSupport(chosen);
  return element;
}

/// Supports of other parts are brought into the edited one.
void VEXElementAndSupportSelAgent::ProcessPathForSupports(VEXSO& supports) {
  // ImportSupport asks the manager about this context, so it has to be set before the loop.
  SetSelectionContext(GetEditor());
  const VEXISpecImportManager_var manager = GetImportManager();
  // Without a manager the supports stay as they were found.
  if (!manager)
    return;
  const auto imported = VEXSO_var::Take(new VEXSO);
  for (const VEXPathElement_var& support : std::vector(supports.GetElements()))
    imported->AddElement(ImportSupport(*manager, support));
  supports.AddSO(imported, 1);
}

VEXPathElement_var VEXElementAndSupportSelAgent::ImportSupport(VEXISpecImportManager& manager,
                                                               VEXPathElement* support) {
  // Null stays null, so a failed import or a missing feature is not wrapped.
  const auto wrap = [this](const VEXPathElement_var& path, int mode, int difference, int isImported) {
    return path ? VEXPathElement_var::Take(
                      new VEXFeaturePath(*path, mode, GetPathTransformation(), difference, isImported))
                : path;
  };
  // A nonzero mode means that the support has to be imported, and it is handed on to the new path.
  // Otherwise the support is returned as it is, or as a feature if the agent makes features.
  if (const int mode = manager.NeedsImport(support, GetSelectionContext())) {
    // A support is one dimension above its element: surfaces for curves, curves for points.
    const char* type = _type == VEXCurveOnSurfaces ? VEXIMfBiDimResult::ClassName() : VEXIMfMonoDimResult::ClassName();
    return wrap(VEXPathElement_var::Take(manager.ImportResult(support, GetSelectionContext(), type, -1, {}, 0)), mode,
                0, 1);
  }
  if (!Featurizes())
    return support;
  const auto feature = VEXPathElement_var::Take(manager.Featurize(support, GetFeaturizationMode(), {}, {}, {}));
  // Compare is asked only when there is a feature and it is another object than the support.
  const bool differs = feature && feature != support && manager.Compare(feature, support);
  return wrap(feature, 0, differs, 0);
}

HRESULT VEXElementAndSupportSelAgent::GetAgentValue(VEXPathElement*& path) const {
  path = GetValue();
  return S_OK;
}

HRESULT VEXElementAndSupportSelAgent::GetAgentListOfValues(VEXSO*& set) const {
  set = GetListOfValues();
  return S_OK;
}

// Null takes the filter away, though the answer is then E_FAIL.
HRESULT VEXElementAndSupportSelAgent::SetAgentFilter(const VEXIKyAgentExtraFilter_var& filter) {
  _filter = filter;
  return filter ? S_OK : E_FAIL;
}

HRESULT VEXElementAndSupportSelAgent::SetIsoparametricCurveCreationMode(unsigned char on) {
  _createsIsopar = on;
  const std::uint64_t own = GetBehavior() & ~FollowsMoves;
  // Switched on, all bits of FollowsMoves are set, because the preview needs the moves. Switched
  // off, they return to what the constructor was given. The other bits keep their present values.
  SetBehavior(own | ((on ? ~0ull : _givenBehaviour) & FollowsMoves));
  return S_OK;
}

HRESULT VEXElementAndSupportSelAgent::GetIsoparametricCurveCreationMode(unsigned char& on) const {
  on = _createsIsopar;
  return S_OK;
}

HRESULT VEXElementAndSupportSelAgent::GetModifierKey(int& key) const {
  key = GetModifier();
  return S_OK;
}

HRESULT VEXElementAndSupportSelAgent::GetSelection(VEXSO*& set) const {
  const auto selected = VEXSO_var::Take(new VEXSO);
  if (GetBehavior() & HasOneValue)
    selected->AddElement(GetValue());
  else
    selected->Gather(GetListOfValues());
  // Elements deleted since the pick are left out. The caller receives the reference.
  set = VEXKyWhatIsStillThere(selected).Give();
  return S_OK;
}

unsigned char VEXElementAndSupportSelAgent::GetPointOnSpec(VEXMathPoint& point) const {
  const auto picked = VEXKyGetPickedPoint(GetValue());
  // Without a picked point the caller's point keeps its value and the answer is 0.
  point = picked.value_or(point);
  return picked.has_value();
}

// What people see

void* VEXElementAndSupportSelAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  void* taken = nullptr;
  // An event that chose a text may reach the agent as well. If event 41 did so, _answeredIn is 41
  // and equals the current number, so what lies under the text is not picked. Zero means that
  // nothing was answered yet.
  const bool isAnswer = _answeredIn && _answeredIn == VEXEventScope::GetNumber();
  _isMoving = notification->IsAKindOf(VEXMove::ClassName());
  const auto* event = dynamic_cast<VEXVueNotification*>(notification);
  _isBesideCorner = event && event->GetAct() && event->GetAct()->HasGoneOn();
  // While the menu is open the base method is not asked, so nothing else is picked. A context
  // click or an activation closes the menu.
  if (!_isMenuShown)
    taken = isAnswer ? nullptr : VEXPHKUIFeatureAgent::DecodeNotification(sender, notification);
  else if (notification->IsAKindOf(VEXContext::ClassName()) || notification->IsAKindOf(VEXActivate::ClassName())) {
    _answeredIn = VEXEventScope::GetNumber();
    RemoveImageMenu();
  }
  // Both hold for this notification alone. A later call of CheckPath from elsewhere must not take
  // itself for a move.
  _isMoving = _isBesideCorner = false;

  if (!taken)
    HideIsopar();
  // While a support is asked for, _element is the earlier pick, and its images would not suit what
  // is now under the mouse.
  if (!taken || !_element || _isExplicitRequested) {
    _images.Hide();
    return taken;
  }
  TellSupports(*_element);
  if (Offers(*_element) && VEXKyGetOpenedMenu(notification)) {
    VEXSO_var supports;
    _element->GetAllSupports(*supports.Out());
    BuildImageMenu(*supports);
    // The menu now names the supports itself, so the message that TellSupports has just set is
    // withdrawn.
    SetMessage({}, nullptr);
    DisplayMessage();
  }
  return taken;
}

// Several supports are always offered. A sole one is offered if the options hold 8: with 9, 9 & 8
// is 8 and it is; with 1 it is not. No support means no offer.
bool VEXElementAndSupportSelAgent::Offers(const VEXFeatAndSuppGraphicPath& element) const {
  return element.IsAmbiguous() || (element.HasOneSupport() && (_options & VEXKyOffersAnotherSupport));
}

void VEXElementAndSupportSelAgent::TellSupports(VEXFeatAndSuppGraphicPath& element) {
  VEXSO_var supports;
  element.GetAllSupports(*supports.Out());
  // Without a picked point the former anchor stays.
  _anchor = VEXKyGetPickedPoint(&element).value_or(_anchor);
  _images.Show(_anchor, supports->GetSize());
  if (!supports->GetSize())
    return;
  VEXUnicodeString text = VEXMsgCatalog::BuildMessage("VEXElementAndSupportSelAgent",
                                                      element.HasOneSupport() ? "Support" : "PossibleSupports");
  // The names come from GetTexts as in the menu, so both call a support the same.
  for (const VEXUnicodeString& support : GetTexts(supports->GetElements()))
    text += VEXUnicodeString("\n    ") + support;
  SetMessage(text, &element);
}

VEXStatusChangeRC VEXElementAndSupportSelAgent::Activate(VEXCommand* by, VEXNotification* notification) {
  // The menu was only hidden by Desactivate, so an open question returns with its texts.
  SetMenuHidden(false);
  return VEXPHKUIFeatureAgent::Activate(by, notification);
}

VEXStatusChangeRC VEXElementAndSupportSelAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  SetMenuHidden(true);
  _images.Hide();
  HideIsopar();
  return VEXPHKUIFeatureAgent::Desactivate(by, notification);
}

VEXStatusChangeRC VEXElementAndSupportSelAgent::Cancel(VEXCommand* by, VEXNotification* notification) {
  // Unlike Desactivate, this gives the question up for good.
  ForgetQuestion();
  return VEXPHKUIFeatureAgent::Cancel(by, notification);
}
