/*
 * Makes, places and removes the handles of both borders, and takes in what people do with them.
 * UpdateManipulator is the way in: it brings knots, tensions and curvatures in line with the
 * wanted kinds, reusing handles that exist. Every handle reports to ModifyManipCB with a number
 * that tells the change. That callback records the selection and the kind of change, stores the
 * new value in the border, and then sends the father the one shared notification.
 */
#include "VEXKyKnotController.h"
#include "VEXKyTangentPlane.h"
#include "VEXPCurve.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

namespace {

/// What tells the controller. Inversions count on, by the place of the tension.
enum Change { Moved = 10, TensionChanged = 20, Inverted = 21, CurvatureChanged = 30, AngleModeChanged = 40 };

constexpr float size = 40; // millimetres
constexpr int followedSettings = 0x800;

} // namespace

void VEXKyKnotController::UpdateManipulator(int support, int force, unsigned kinds) {
  const Support& own = _supports[support];
  // A border without curve or knots has no place for a handle. Callers may therefore go over both
  // borders before either is set.
  if (!own.curve || own.knots.empty())
    return;
  UpdateKnots(support, force != 0, kinds & Knot);
  UpdateTangencies(support, Tension, kinds & Tension);
  UpdateTangencies(support, Curvature, kinds & Curvature);
}

void VEXKyKnotController::UpdateKnots(int support, bool onNewEdge, bool isShown) {
  Support& own = _supports[support];
  for (int j = 0; j < static_cast<int>(own.knots.size()); ++j) {
    auto& [param, translator] = own.knots[static_cast<std::size_t>(j)];
    if (!isShown) {
      if (translator) {
        translator->CleanDependencies();
        // The pointer is cleared at once although the translator lives on for a while, so that
        // nothing here uses it again and a later display makes a new one.
        std::exchange(translator, nullptr)->RequestDelayedDestruction();
      }
      continue;
    }
    const bool isNew = !translator;
    if (isNew) {
      translator = new VEXKyPointTranslator(this, support, j, VEXSymbolType(5), 1, 0);
      AddAnalyseNotificationCB(translator, VEXKyPointTranslator::GetModifyNotification(),
                               &VEXKyKnotController::ModifyManipCB, VEXDataOfInt(Moved));
    }
    // The geometry comes before the parameter, which has a meaning only on that edge. It is
    // skipped for a translator that already has the right edge.
    if (isNew || onNewEdge)
      translator->SetGeometry(own.edge, _Factory, 1);
    translator->Set(param);
  }
}

// Tensions and curvatures

VEXKyKnotController::Frame VEXKyKnotController::GetFrame(const Support& support, int index) const {
  Frame frame;
  VEXXHContext::Run([&] {
    // With one tangency the index does not matter: it stands halfway between the knots. The cast
    // below relies on UpdateTangencies, which has checked that the curve lies on a surface.
    const VEXCrvParam param =
        _ManipCount == 1 ? support.GetBetween(0.5) : support.knots[static_cast<std::size_t>(index)].param;
    const auto* curve = static_cast<VEXPCurve*>(static_cast<VEXCurve*>(support.curve));
    frame.point = curve->EvalPoint(param);
    frame.tangent = curve->EvalFirstDeriv(param);
    VEXSurParam onSurface;
    curve->EvalParam(param, onSurface);
    frame.normal = VEXKyTangentPlane(*curve->GetSurface(), onSurface).normal;
  });
  return frame;
}

void VEXKyKnotController::UpdateTangencies(int support, Kind kind, bool isShown) {
  Support& own = _supports[support];
  // A border that is not a curve on a surface has no normal to build a frame from, so it gets
  // neither kind.
  const bool isTension = kind == Tension, isOnSurface = dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(own.curve));
  Handle* handles = isTension ? own.tensions : own.curvatures;
  for (int j = 0; j < 2; ++j) {
    auto& [manip, value] = handles[j];
    // With one tangency the second place stays empty. The value outlives the handle and is given
    // to the next one made here.
    if (!isShown || !isOnSurface || j >= _ManipCount) {
      if (manip)
        std::exchange(manip, nullptr)->RequestDelayedDestruction();
      continue;
    }
    const Frame frame = GetFrame(own, j);
    // With the normal along Z and the tangent along X this gives Y, which lies in the surface and
    // leads away from the border. A tension then starts along Y, or -Y when inverted, and turns
    // about Z; a curvature starts along Z and turns about Y.
    const VEXMathDirection across = frame.normal ^ frame.tangent;
    const VEXMathDirection axis = isTension ? frame.normal : across, start = !isTension            ? frame.normal
                                                                             : own.orientation < 0 ? -across
                                                                                                   : across;
    if (!manip)
      manip = MakeTangency(support, j, kind);
    manip->SetPosition(frame.point, axis, start);
    // Without notification, since this value comes from the border and must not come back as a
    // change made by hand.
    manip->SetTension(value, 0);
  }
}

VEXKyTangencyManip* VEXKyKnotController::MakeTangency(int support, int index, Kind kind) {
  // Named angles need a tangency of their own at each knot, and a border whose flag was set when
  // the handle was made.
  const bool isTension = kind == Tension,
             hasModes = isTension && _ManipCount > 1 && _supports[support].isTangentToBorder;
  const int style = hasModes    ? VEXKyTgMgtTension | VEXKyTgMgtAngle | VEXKyTgMgtAngleByModes
                    : isTension ? VEXKyTgMgtTension
                                : VEXKyTgMgtTension | VEXKyTgMgtNoInvert;
  // Point, directions and tension are fillers, which UpdateTangencies replaces right after. Passed
  // as the angle mode, hasModes gives 1, tangent.
  auto* manip = new VEXKyTangencyManip(
      this, VEXString(isTension ? "_TensionManip" : "_CurvatureManip") + VEXString(support + index),
      VEXKyTgMgtStyle(style), {}, VEXMathK, VEXMathI, 0, 0.5, hasModes, 0, hasModes ? &_AngleModeTitles : nullptr,
      nullptr, hasModes ? &_AngleModeTexts : nullptr, nullptr, size,
      isTension ? VEXPalette::Teal : VEXPalette::Crimson);
  manip->SetDashboardReaction(followedSettings);
  // Comes back through GetIdPosition, which is how ModifyManipCB knows the border and the place.
  const int place[] = {support, index};
  manip->SetIdPosition(place);
  const auto listen = [&](VEXNotification* notification, int change) {
    AddAnalyseNotificationCB(manip, notification, &VEXKyKnotController::ModifyManipCB, VEXDataOfInt(change));
  };
  listen(manip->GetTensionManipNotif(), isTension ? TensionChanged : CurvatureChanged);
  // With two tangencies for each border, border 1 and index 0 give 21 + 2 + 0 = 23. The highest is
  // 24, still below the number of a curvature change.
  if (isTension)
    listen(manip->GetInvertNotif(), Inverted + support * _ManipCount + index);
  if (hasModes)
    listen(manip->GetAngleChangedModeNotif(), AngleModeChanged);
  return manip;
}

// What people change

void VEXKyKnotController::ModifyManipCB(VEXCommand* from, VEXNotification*, void* data) {
  const int change = VEXIntOfData(data);
  auto* manip = dynamic_cast<VEXKyTangencyManip*>(from);
  if (manip)
    manip->GetIdPosition(_Selection);
  // Used for tangencies alone, whose selection has just been read. For a knot the selection is
  // read further down, and TakeKnot looks up the border itself.
  Support& own = _supports[_Selection[0]];
  if (const auto* translator = dynamic_cast<VEXKyPointTranslator*>(from)) {
    _ModifiedManip = Knot;
    translator->GetData(_Selection[0], _Selection[1]);
    TakeKnot(*translator);
  } else if (change == TensionChanged) {
    _ModifiedManip = Tension;
    own.tensions[_Selection[1]].value = manip->GetTension();
  } else if (change == CurvatureChanged) {
    _ModifiedManip = Curvature;
    own.curvatures[_Selection[1]].value = manip->GetTension();
  } else if (change == AngleModeChanged) {
    _ModifiedManip = AngleMode;
  } else {
    _ModifiedManip = Inversion;
    // Turned for the whole border and kept, so that handles made or placed later start on the same
    // side.
    own.orientation = -own.orientation;
    if (_ManipStatus)
      InvertPartner(change - Inverted);
  }
  SendNotification(GetFather(), _NOTIF_coupling);
}

/// Knots of one border stay apart.
void VEXKyKnotController::TakeKnot(const VEXKyPointTranslator& translator) {
  std::vector<KnotOnBorder>& knots = _supports[_Selection[0]].knots;
  VEXCrvParam param;
  if (!translator.GetPosition(param))
    return;
  const double number = param.GetParam();
  // A knot that comes too near the other keeps its former parameter. Nearness alone is tested, so
  // a knot may be dragged past the other.
  for (const KnotOnBorder& other : knots)
    if (other.translator != &translator && std::abs(other.param.GetParam() - number) <= GetTolerance())
      return;
  knots[static_cast<std::size_t>(_Selection[1])].param = _supports[_Selection[0]].curve->CreateParam(number);
}

/// The tension beside it, of 0 and 1 or 2 and 3, turns with it.
void VEXKyKnotController::InvertPartner(int index) {
  // With two tangencies for each border, place 2 has partner 3: border 3 / 2 = 1, index 3 % 2 = 1.
  // With one for each, place 0 has partner 1, which is the other border.
  const int partner = index ^ 1;
  Support& border = _supports[partner / _ManipCount];
  if (VEXKyTangencyManip* manip = border.tensions[partner % _ManipCount].manip) {
    // On the same border the callback has already turned the orientation, and a second turn would
    // undo it.
    if (&border != &_supports[index / _ManipCount])
      border.orientation = -border.orientation;
    VEXMathDirection start;
    manip->GetStartDir(start);
    manip->SetStartDir(-start);
  }
}
