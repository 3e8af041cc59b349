/*
 * Keeps the state of two borders and answers questions about it, while the handles on screen come
 * and go. Each border holds its curve, its limits, its knots and the values of its tensions and
 * curvatures, so a handle can be destroyed and made again without losing what was set. Nearly
 * every change of what is seen ends in UpdateManipulator, which compares the wanted kinds with the
 * handles there are. _KnotCount and _ManipCount must be set before borders and tangencies can be
 * used, hence the order of calls given with the class.
 */
#include "VEXKyKnotController.h"

#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXPoint.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

const VEXVar<VEXKyNotification> VEXKyKnotController::_NOTIF_coupling =
    VEXVar<VEXKyNotification>::Take(new VEXKyNotification);

VEXKyKnotController::VEXKyKnotController(VEXCommand* father, VEXGeoFactory* factory)
    : VEXClass(father, "VEXKyKnotController", VEXCommandMsgShared), _Factory(factory) {
  // The order is that of the angle modes: 0 free, 1 tangent, 2 normal. Another order would put the
  // wrong text on a mode.
  for (const char* mode : {"User", "Tangent", "Normal"}) {
    const VEXString key = VEXString("LocalRatio.Context.") + mode;
    _AngleModeTitles.Append(VEXMsgCatalog::BuildMessage("VEXKyTensionDialog", key + ".Title"));
    _AngleModeTexts.Append(VEXMsgCatalog::BuildMessage("VEXKyTensionDialog", key + ".ShortTitle"));
  }
}

VEXKyKnotController::~VEXKyKnotController() { CleanDependencies(); }

void VEXKyKnotController::CleanDependencies() {
  for (int i = 0; i < 2; ++i) {
    // Goes before the clearing: the knots hold the pointers to their translators, and
    // UpdateManipulator returns at once for a border without knots.
    UpdateManipulator(i, 0, 0);
    _supports[i].knots.clear();
  }
}

double VEXKyKnotController::GetTolerance() const {
  // Without a factory there is no model to ask, so a fixed value stands in.
  return _Factory ? _Factory->GetToleranceObject().GetLengthTolerance() : 0.001;
}

// Borders and knots

int VEXKyKnotController::UpdateSupport(int support, VEXBody* wire, unsigned mode) {
  if (!wire || support < 0 || support > 1)
    return 1;
  if (mode == 2) {
    UpdateManipulator(support, 0, _DisplayMask);
    return 0;
  }
  auto* domain = dynamic_cast<VEXWire*>(wire->GetDomain(1));
  auto* edge = domain ? dynamic_cast<VEXEdge*>(domain->GetCell(1)) : nullptr;
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  // Nothing has been stored up to here, so a wire that is refused leaves the former border in
  // place. SetNumberOfKnots must have run, or each wire is refused.
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end) || _KnotCount < 2)
    return 1;
  Support& changed = _supports[support];
  changed.edge = edge;
  changed.curve = curve;
  // An edge may run against its curve. Start 8 and end 3 become the limits 3 to 8, as the clamping
  // below needs low before high.
  changed.limits = VEXCrvLimits(std::min(start, end), std::max(start, end));
  if (changed.knots.empty())
    changed.SetKnots();
  double low = 0, high = 0;
  changed.limits.GetExtremities(low, high);
  // With new limits 2 to 6, knots at 0 and 5 become 2 and 5. Knots at 20 and 30 both become 6, and
  // are then set to the ends 2 and 6.
  for (KnotOnBorder& knot : changed.knots) // they keep their numbers
    knot.param = curve->CreateParam(std::clamp(knot.param.GetParam(), low, high));
  if (std::abs(changed.knots[1].param.GetParam() - changed.knots[0].param.GetParam()) <= GetTolerance())
    changed.SetKnots(); // both lay beyond the same end
  // Forced, because translators already shown still slide along the former edge.
  UpdateManipulator(support, 1, _DisplayMask);
  return 0;
}

void VEXKyKnotController::Support::SetKnots() {
  knots.resize(2);
  knots[0].param = limits.GetLow();
  knots[1].param = limits.GetHigh();
}

VEXCrvParam VEXKyKnotController::Support::GetBetween(double ratio) const {
  // The first knot may have the higher parameter after a drag. From 2 to 10 a ratio of 0.25 gives
  // 4, from 10 to 2 it gives 8.
  const double first = knots.front().param.GetParam(), last = knots.back().param.GetParam();
  return curve->CreateParam(first + ratio * (last - first));
}

void VEXKyKnotController::SetNumberOfKnots(int) {
  _KnotCount = 2;
  CleanDependencies();
  for (Support& support : _supports)
    if (support.curve)
      support.SetKnots();
}

// Changes the stored parameters alone. Translators on screen follow at the next UpdateSupport with
// mode 2 or DisplayManip.
void VEXKyKnotController::ProjectLimits(int project) {
  if (!_supports[0].curve || !_supports[1].curve || _supports[0].knots.empty() || _supports[1].knots.empty())
    return;
  if (!project) {
    for (Support& support : _supports) {
      support.knots[0].param = support.limits.GetLow();
      support.knots[1].param = support.limits.GetHigh();
    }
    return;
  }
  std::pair<double, double> beside[2]; // on each border the knots of the other one
  // Both borders are projected before either is changed, since each needs the knots of the other
  // as they were. If an evaluation fails, neither border changes.
  if (!VEXXHContext::Run([&] {
        for (int i = 0; i < 2; ++i) {
          const Support &own = _supports[i], &other = _supports[1 - i];
          const auto project = [&](const KnotOnBorder& knot) {
            const VEXTemporary<VEXPointOnCurve> foot(
                CreateProjectionOnCrv(own.curve, other.curve->EvalPoint(knot.param), own.limits));
            return foot->GetParam().GetParam();
          };
          beside[i] = std::minmax({project(other.knots[0]), project(other.knots[1])});
        }
      }))
    return;
  for (int i = 0; i < 2; ++i) {
    const auto [low, high] = beside[i];
    // The other border falls on a single place here, which leaves no stretch to put two knots on.
    if (high - low <= GetTolerance())
      continue;
    Support& own = _supports[i]; // its knots may have been dragged past each other
    // With the other border beside 3 to 7, knots at 0 and 10 become 3 and 7, and knots at 10 and 0
    // become 7 and 3, so their order is kept. Knots at 0 and 2 would both become 3, so they stay.
    const double first = std::clamp(own.knots[0].param.GetParam(), low, high),
                 second = std::clamp(own.knots[1].param.GetParam(), low, high);
    if (std::abs(second - first) <= GetTolerance())
      continue; // nothing of it lies beside the other
    own.knots[0].param = own.curve->CreateParam(first);
    own.knots[1].param = own.curve->CreateParam(second);
  }
}

// What is shown

void VEXKyKnotController::SetManipStatus(unsigned kinds, int status) {
  _ManipStatus = status;
  // With status 1 a single tangency serves both knots. Otherwise there is one for each knot, so
  // the number of knots has to be known by now.
  const int count = status == 1 ? 1 : _KnotCount;
  if (!(kinds & (Tension | Curvature)) || count == _ManipCount)
    return;
  // The old handles go before the count changes, because their style and the number of their
  // inversion were made from the old count. DisplayManip brings back the new ones.
  HideManip(Tension | Curvature);
  _ManipCount = count;
  ResetTensions();
}

// The middle value 0.5 is neutral: GetTension turns it into a tension of 1 and a curvature of 0.
// Handles on screen take it over when UpdateTangencies next runs.
void VEXKyKnotController::ResetTensions() {
  for (Support& support : _supports) {
    for (Handle* handles : {support.tensions, support.curvatures})
      for (int j = 0; j < 2; ++j)
        handles[j].value = 0.5;
    support.orientation = 1;
  }
}

void VEXKyKnotController::SetTangentToBorder(unsigned char* flags) {
  for (int i = 0; i < 2; ++i)
    _supports[i].isTangentToBorder = flags[i];
}

void VEXKyKnotController::DisplayManip(unsigned kinds) {
  _DisplayMask = kinds;
  // Covers a call before any knots were set; borders that already have a curve then get knots at
  // their ends.
  if (!_KnotCount || (_supports[0].knots.empty() && _supports[1].knots.empty()))
    SetNumberOfKnots(2);
  for (int i = 0; i < 2; ++i)
    UpdateManipulator(i, 0, _DisplayMask);
}

void VEXKyKnotController::HideManip(unsigned kinds) {
  _DisplayMask &= ~kinds;
  for (int i = 0; i < 2; ++i)
    UpdateManipulator(i, 0, _DisplayMask);
}

template <class F> void VEXKyKnotController::ForEachHandle(F call) {
  for (int i = 0; i < 2; ++i)
    for (Handle* handles : {_supports[i].tensions, _supports[i].curvatures})
      for (int j = 0; j < 2; ++j)
        if (handles[j].manip)
          call(handles[j].manip);
}

void VEXKyKnotController::SetShowMode(int noShow) {
  for (const Support& support : _supports)
    for (const KnotOnBorder& knot : support.knots)
      if (knot.translator)
        knot.translator->SetState(VEXKyPointTranslator::IsVisible, !noShow, 1);
  ForEachHandle([noShow](VEXKyTangencyManip* manip) { manip->SetNoShowMode(noShow != 0); });
}

void VEXKyKnotController::ShowTensor(const int* levels) {
  for (int i = 0; i < 2; ++i) {
    const int level = levels[i];
    // Hiding needs no permission, but a handle is shown again only if its kind is in _DisplayMask.
    const auto show = [&](Handle(&handles)[2], unsigned kind, bool isWanted) {
      for (const Handle& handle : handles)
        if (handle.manip && (!isWanted || _DisplayMask & kind))
          handle.manip->SetNoShowMode(!isWanted);
    };
    // A level with none of the five bits leaves the border as it is.
    if (!(level & 31))
      continue;
    // The lower bits win: 1 hides both kinds whatever else is set, and 10, which is 2 and 8
    // together, shows tensions without curvatures.
    const bool isHidden = level & 1, hasCurvatures = !isHidden && !(level & 6);
    show(_supports[i].tensions, Tension, !isHidden);
    show(_supports[i].curvatures, Curvature, hasCurvatures);
  }
}

void VEXKyKnotController::DashbordDependence(int enable) {
  const auto apply = [enable](VEXKyBaseComponent* component) {
    enable ? component->Enable(nullptr, nullptr) : component->Disable(nullptr, nullptr);
  };
  ForEachHandle(apply);
  for (const Support& support : _supports)
    for (const KnotOnBorder& knot : support.knots)
      if (knot.translator)
        apply(knot.translator);
}

// Answers

unsigned char VEXKyKnotController::GetPosition(int support, int knot, VEXCrvParam& param) const {
  if (support < 0 || support > 1 || knot < 0 || knot >= static_cast<int>(_supports[support].knots.size()))
    return 0;
  param = _supports[support].knots[static_cast<std::size_t>(knot)].param;
  return 1;
}

unsigned char VEXKyKnotController::GetTension(int support, int index, unsigned kind, double& value) {
  // Takes the value from the handle on screen and keeps it for when the handle is gone. Without a
  // handle nothing is found, even if a value is stored.
  const auto read = [&](Handle(&handles)[2]) {
    Handle& handle = handles[index];
    if (handle.manip)
      handle.value = handle.manip->GetTension();
    return handle.manip != nullptr;
  };
  if (support < 0 || support > 1 || index < 0 || index > 1)
    return 0;
  Support& asked = _supports[support];
  if (kind & Tension && read(asked.tensions)) {
    const double t = std::clamp(asked.tensions[index].value, 0.0, 1.0);
    // Two straight pieces that meet at 1, so the lower half of the ruler covers the tensions below
    // 1: 0 gives 0.2, 0.25 gives 0.6, 0.5 gives 1, 0.75 gives 3 and 1 gives 5.
    value = t <= 0.5 ? 1.6 * t + 0.2 : 8 * t - 3;
    return 1;
  }
  if (kind & Curvature && read(asked.curvatures)) {
    // The middle of the ruler means no curvature: 0 gives -4, 0.5 gives 0 and 1 gives 4.
    value = 8 * asked.curvatures[index].value - 4;
    return 1;
  }
  return 0;
}

unsigned char VEXKyKnotController::GetAngle(int support, int index, int& mode) const {
  // A single tangency stands between the knots and is made without modes, so there is none to
  // report.
  if (_ManipCount == 1 || support < 0 || support > 1 || index < 0 || index > 1)
    return 0;
  const VEXKyTangencyManip* manip = _supports[support].tensions[index].manip;
  if (manip)
    mode = manip->GetAngleMode();
  return manip != nullptr;
}

VEXMathPoint* VEXKyKnotController::GetRelativePosition(int support, double ratio) {
  if (support < 0 || support > 1)
    return nullptr;
  Support& asked = _supports[support];
  // The point lives in the border, and the next call for the same border overwrites it. Without a
  // curve or knots, the pointer leads to the point found before.
  if (asked.curve && !asked.knots.empty())
    VEXXHContext::Run([&] { asked.relativePoint = asked.curve->EvalPoint(asked.GetBetween(ratio)); });
  return &asked.relativePoint;
}
