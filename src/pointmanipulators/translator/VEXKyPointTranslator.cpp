/*
 * Runs the life, the state and the visibility of a point translator. Each constructor ends in
 * Init, which counts the living translators and makes the shared notifications for the first of
 * them; the destructor undoes both. The steps, the dialog and the notifications are static, so a
 * change to them reaches all translators. Visibility passes through SetState, which changes the
 * bits first and then brings menu, compass, representations and directions into line with them.
 */
#include "VEXKyPointTranslator.h"

#include "VEXCleaner.h"
#include "VEXError.h"
#include "VEXExtremeScaleServices.h"
#include "VEXFreshStart.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXMsgCatalog.h"

double VEXKyPointTranslator::_Step = 1, VEXKyPointTranslator::_ParametricStep = 0.1;
VEXKyBeginPointTranslatorModification* VEXKyPointTranslator::_NOTIF_begin_modify = nullptr;
VEXKyPointTranslatorModification* VEXKyPointTranslator::_NOTIF_modify = nullptr;
VEXKyEndPointTranslatorModification* VEXKyPointTranslator::_NOTIF_end_modify = nullptr;
VEXKySelectPointTranslator* VEXKyPointTranslator::_NOTIF_selection = nullptr;
VEXKyPreactivatePointTranslator* VEXKyPointTranslator::_NOTIF_preactivate = nullptr;
VEXKyEndPreactivatePointTranslator* VEXKyPointTranslator::_NOTIF_endpreactivate = nullptr;
VEXKyContextualMenuNotification* VEXKyPointTranslator::_NOTIF_contextual = nullptr;
VEXKySnapNotification* VEXKyPointTranslator::_NOTIF_snapping = nullptr;
VEXKyContextualDestructionNotification* VEXKyPointTranslator::_NOTIF_Destruction = nullptr;
VEXVar<VEXKyPointTranslatorDialog> VEXKyPointTranslator::_DialogEditor;
// _Counter follows the living translators and decides when the shared objects are made and given
// up. _NameCounter only grows here, so that names aren't given twice after a translator has gone.
int VEXKyPointTranslator::_Counter = 0, VEXKyPointTranslator::_NameCounter = 0;
unsigned char VEXKyPointTranslator::_bIsUnitScaled = 0;
// The step and its flag are reset together: a step put back to 1 has to be scaled again by the
// next Init.
const VEXFreshStart VEXKyPointTranslator::_freshStart([] {
  _Step = 1, _ParametricStep = 0.1;
  _bIsUnitScaled = 0;
});

namespace {

const VEXString name("VEXKyPointTranslator");

constexpr int snappingAndAttenuation = 0xC00;

} // namespace

// Life

VEXKyPointTranslator::VEXKyPointTranslator(VEXCommand* father, VEXString& settingsSuffix, VEXSymbolType symbol,
                                           int autoRefresh, int useSecondSet)
    : VEXClass(father, name, static_cast<unsigned char>(useSecondSet)),
      _SettingRepository(VEXSettingRepository::GetRepository(name + settingsSuffix)) {
  _SymbolType = symbol;
  // The first translator made this way keeps the plain name given to the base; later ones get the
  // counter appended. The other form appends it even when it is 0.
  if (_NameCounter > 0)
    SetName(name + VEXString(_NameCounter));
  ++_NameCounter;
  _State |= autoRefresh ? RefreshesItself : 0;
  Init();
}

VEXKyPointTranslator::VEXKyPointTranslator(VEXCommand* father, int data1, int data2, VEXSymbolType symbol,
                                           int autoRefresh, int useSecondSet)
    : VEXClass(father, name, static_cast<unsigned char>(useSecondSet)),
      _SettingRepository(VEXSettingRepository::GetRepository(father ? name + father->GetName() : name)) {
  _SymbolType = symbol;
  _Data1 = data1;
  _Data2 = data2;
  SetName(name + VEXString(_NameCounter++));
  _State |= autoRefresh ? RefreshesItself : 0;
  Init();
}

// The copy gets a support of its own, so moving one translator leaves the other in place. Handles,
// representations and the snap target aren't taken over. Init is needed here too: it counts the
// copy, which the destructor will count off again.
VEXKyPointTranslator::VEXKyPointTranslator(const VEXKyPointTranslator& other)
    : VEXClass(other.GetFather(), other.GetName(), other._UseSecondSet), VEXKyTranslatedPoint(other),
      _support(other._support->Copy()), _menu(other._menu), _Data1(other._Data1), _Data2(other._Data2),
      _State(other._State), _SymbolType(other._SymbolType), _InitialPositionSet(other._InitialPositionSet),
      _RelativeMode(other._RelativeMode), _LengthOnGeometry(other._LengthOnGeometry),
      _SnapToMinCornerMode(other._SnapToMinCornerMode), _SpecToIgnore(other._SpecToIgnore),
      _BodyToIgnore(other._BodyToIgnore), _VertexToIgnore(other._VertexToIgnore),
      _SettingRepository(other._SettingRepository) {
  Init();
}

VEXKyPointTranslator::~VEXKyPointTranslator() {
  VEXKyPointTranslator::CleanDependencies();
  // With three translators alive the counter falls to 2 and the shared objects stay; only the last
  // one goes on to give them up.
  if (--_Counter > 0)
    return;
  _DialogEditor = nullptr;
  const auto end = [](auto*& notification) {
    // The exchange empties the static pointer at once, though the object lives until the
    // transaction ends. The getters then answer null until a new first translator makes new ones.
    VEXCleaner::DeleteOnTransactionEnd(std::exchange(notification, nullptr));
  };
  end(_NOTIF_begin_modify);
  end(_NOTIF_modify);
  end(_NOTIF_end_modify);
  end(_NOTIF_selection);
  end(_NOTIF_preactivate);
  end(_NOTIF_endpreactivate);
  end(_NOTIF_contextual);
  end(_NOTIF_snapping);
  end(_NOTIF_Destruction);
}

void VEXKyPointTranslator::Init() {
  _part = VEXKyPartPlacement::GetCurrent();
  // The exchange lets only the first caller scale the step, otherwise each new translator would
  // scale it again. _ParametricStep is left unscaled.
  if (!std::exchange(_bIsUnitScaled, 1))
    _Step = VEXExtremeScaleServices::ScaleTheValue(_Step, GetPartContainer(nullptr));
  if (_Counter++ == 0) {
    _NOTIF_begin_modify = new VEXKyBeginPointTranslatorModification;
    _NOTIF_modify = new VEXKyPointTranslatorModification;
    _NOTIF_end_modify = new VEXKyEndPointTranslatorModification;
    _NOTIF_selection = new VEXKySelectPointTranslator;
    _NOTIF_preactivate = new VEXKyPreactivatePointTranslator;
    _NOTIF_endpreactivate = new VEXKyEndPreactivatePointTranslator;
    _NOTIF_contextual = new VEXKyContextualMenuNotification;
    _NOTIF_snapping = new VEXKySnapNotification;
    _NOTIF_Destruction = new VEXKyContextualDestructionNotification;
  }
  // Read after the scaling, so that a step from the settings isn't scaled on top. As the steps are
  // static, what is read here applies to the other translators as well.
  if (_SettingRepository) {
    _SettingRepository->ReadSetting("Step", &_Step);
    _SettingRepository->ReadSetting("ParametricStep", &_ParametricStep);
  }
  _GeoFactory = GetCurrentGeoFactory();
  const VEXTolerance& tolerance = _GeoFactory ? _GeoFactory->GetToleranceObject() : VEXGetDefaultTolerance();
  if (tolerance.IsErroneous())
    throw VEXToleranceError("The tolerances of the part cannot be trusted.");
  _ParameterTolerance = tolerance.GetParametricTolerance();
  // Without a factory the default tolerance serves, and _ModelSize stays infinite.
  if (_GeoFactory)
    _ModelSize = tolerance.GetModelSize();
  SetDashboardReaction(snappingAndAttenuation);
  SetCompassReaction(0);
}

HRESULT VEXKyPointTranslator::CleanDependencies() {
  CleanUp();
  CloseDialog();
  // GetGeometry goes through _support without a check, so it is replaced by a free one rather than
  // emptied. Placing that at the present origin keeps the position while the geometry is let go.
  _support = Free();
  _support->Place(*this, _Axis.GetOrigin());
  _GeoFactory = nullptr;
  _SnapTargetPath = nullptr;
  Clean();
  return S_OK;
}

void VEXKyPointTranslator::CleanUp() {
  RemoveExtremity();
  // No handle means that the point isn't in the view, or was taken out before, so a second call
  // ends here.
  if (!_Handle)
    return;
  const auto destroy = [](auto& rep) {
    if (rep)
      rep->Destroy();
    rep = nullptr;
  };
  destroy(_MainRep);
  // Only emptied, not destroyed, as are the arrows and handles below; Destroy is called on the
  // bags that go with them.
  _PointRep = nullptr;
  for (int i = 0; i < 4; ++i) {
    destroy(_ArrowBagReps[i]);
    _ArrowReps[i] = _ArrowWithBaseReps[i] = nullptr;
    _ArrowHandles[i] = nullptr;
  }
  destroy(_HighlightRep);
  destroy(_RelativeModeRep);
  _RelativeFigureRep = nullptr;
  _HighlightHandle = _RelativeModeHandle = nullptr;
  // _Handle is emptied before the handle is taken apart, so nothing called meanwhile finds it
  // through this translator.
  VEXKy3DVisuHandle* handle = std::exchange(_Handle, nullptr);
  if (_InteractiveSet)
    _InteractiveSet->RemoveElement(handle);
  handle->SetFather(nullptr); // it tells nobody any more
  handle->Destroy();
}

// State and showing

void VEXKyPointTranslator::SetState(int mask, int on, unsigned char refresh) {
  const int before = _State;
  // Only 1 sets the bits, any other value clears them. From 0x80001a8d, mask 0x2 with on 1 gives
  // 0x80001a8f.
  _State = on == 1 ? _State | mask : _State & ~mask;
  _menu.OfferDrop(GetState(OffersDrop));
  FollowCompass();
  ShowReps();
  UpdateDirections(refresh);
  if (refresh && !GetState(IsVisible))
    UpdateVisu();
  // Compared with the former state, so the reference is removed just once, when its bit goes from
  // set to cleared.
  if (before & ShowsReference && !GetState(ShowsReference))
    ManageRelativeMode(0);
  // This works one way: clearing IsAlwaysRelative later leaves the relative mode on. The same
  // holds for the lengths below.
  if (GetState(IsAlwaysRelative))
    _RelativeMode = 1;
  if (GetState(AlwaysHasLengths))
    _LengthOnGeometry = 1;
}

void VEXKyPointTranslator::FollowCompass() {
  constexpr int moved = 8;
  // GetState answers 1 when at least one bit of the mask is set, so following either the plane or
  // the normal is enough. The point must also be free and visible.
  const int wanted =
      !GetGeometry() && GetState(FollowsCompassPlane | FollowsCompassNormal) && GetState(IsVisible) ? moved : 0;
  // SetState comes here at every change, so the panel is refreshed only when the reaction really
  // differs.
  if (wanted == _CompassReaction)
    return;
  SetCompassReaction(wanted);
  RefreshPannel(1);
}

void VEXKyPointTranslator::ManageCompass() {
  if (GetState(FollowsCompassPlane | FollowsCompassNormal))
    UpdateDirections(1);
}

HRESULT VEXKyPointTranslator::Enable(VEXCommand* from, VEXNotification* notification) {
  const HRESULT result = VEXKyBaseComponent::Enable(from, notification);
  // A translator whose show mode isn't 1 stays hidden when enabled. Disable hides by clearing
  // IsVisible alone, before the base is told.
  if (_ShowMode == 1)
    SetState(IsVisible, 1, 1);
  return result;
}

HRESULT VEXKyPointTranslator::Disable(VEXCommand* from, VEXNotification* notification) {
  if (_ShowMode == 1)
    SetState(IsVisible, 0, 1);
  return VEXKyBaseComponent::Disable(from, notification);
}

HRESULT VEXKyPointTranslator::SetShowMode(unsigned char mode) {
  SetState(IsVisible, mode != 0, 1);
  return VEXKyBaseComponent::SetShowMode(mode);
}

HRESULT VEXKyPointTranslator::SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char force) {
  // It is enough that one kind is shared: a reaction of 0xC00 and kinds of 0x400 meet. Force skips
  // that test, but not the one for being enabled.
  if ((force == 1 || _DashboardReaction & kinds) && IsEnabled())
    SetState(IsVisible, mode != 0, 1);
  // E_FAIL says that the mode wasn't passed to the base; the visibility may have changed all the
  // same.
  return apply == 1 ? VEXKyBaseComponent::SetShowMode(mode) : E_FAIL;
}

void VEXKyPointTranslator::ManageDashboard(unsigned char now) {
  unsigned char visible = 0;
  GetVisibilityStatus(visible);
  // No refresh is asked of SetState, as Refresh(1) follows in any case.
  if ((now || visible) && _ShowMode == 1 && IsEnabled())
    SetState(IsVisible, 1, 0);
  Refresh(1);
}

void VEXKyPointTranslator::Refresh(unsigned char force) {
  // With a geometry the point is put back at the place of its support whatever force says; force
  // and RefreshesItself matter only for a free point.
  if (GetGeometry())
    PutBack();
  else if (force || GetState(RefreshesItself))
    UpdateVisu();
}

void VEXKyPointTranslator::DropPoint() {
  VEXMathPoint point;
  // GetPosition is virtual, so a derived class that overrides it decides where the point is
  // dropped. Without a factory nothing is created.
  static_cast<const VEXKyPointTranslator*>(this)->GetPosition(point);
  if (const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr)))
    factory->CreatePoint(point);
}
