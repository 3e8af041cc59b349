/*
 * Builds and updates everything the user sees of the point: its symbol, the arrows, the highlight,
 * the mark at the end of a curve and the way from the reference. CreateHandles comes first; it
 * makes the figures, hangs them in _Handle and sends the events of the handle to CallBackModify.
 * Later methods only switch, paint or replace these figures, and UpdateVisu brings the result to
 * the screen by sending the place of the handle. What hangs in the handle moves with it, whereas
 * the mark at the end is a separate element of _InteractiveSet and has to be removed when the
 * point moves on.
 */
#include "VEX3DMarkerGP.h"
#include "VEX3DPointRep.h"
#include "VEXCompanion.h"
#include "VEXIModelEvents.h"
#include "VEXIndicationSegment.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyScreen.h"
#include "VEXKyShowInPart.h"
#include "VEXModelNotifications.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"

namespace {

using Geometry = VEXManipulationGeometry;

constexpr int arrowLength = 8; // millimetres on the screen

// Both setters take the opposite of shown: 1 hides. The figures are created with
// SetShowFreeMode(1) and so wait for ShowReps or ShowArrows.
void Show(VEXRep* rep, bool shown) {
  if (!rep)
    return;
  rep->SetShowFreeMode(!shown);
  rep->SetShowMode(!shown, 0);
}

VEXGraphicAttributeSet Look(unsigned colour, unsigned lineType = 1) {
  VEXGraphicAttributeSet look;
  look.SetType(0);
  look.SetLineType(lineType);
  look.SetThickness(1);
  look.SetColor(colour);
  return look;
}

} // namespace

// The handle and what it carries

void VEXKyPointTranslator::CreateMainRep() {
  // The symbol is a child of the bag, so both are made anew together.
  if (_MainRep)
    _MainRep->Destroy();
  _MainRep = new VEX3DBagRep;
  _MainRep->SetInheritanceMode(1);
  _MainRep->SetShowFreeMode(1);
  _PointRep = new VEXKy3DPointRep(VEXMathPoint(), _SymbolType, 10);
  _PointRep->SetAbsolutePosition(_Axis.GetOrigin());
  VEXGraphicAttributeSet look;
  look.SetType(0);
  look.RaisePriority(3);
  _PointRep->SetGraphicAttributeSet(look);
  _PointRep->SetInheritanceMode(VEXRep::Priority);
  _MainRep->AddChild(_PointRep);
}

void VEXKyPointTranslator::ModifyMainRepColor(int colour) {
  if (_PointRep)
    _PointRep->SetColor(static_cast<unsigned>(colour));
}

void VEXKyPointTranslator::SetColor(unsigned colour) {
  if (!_PointRep || !_InteractiveSet)
    return;
  _PointRep->SetColor(colour);
  if (GetState(RefreshesItself))
    UpdateVisu();
}

void VEXKyPointTranslator::CreateHandles() {
  // A second call changes nothing, so the callbacks are registered once.
  if (_Handle)
    return;
  CreateMainRep();
  _Handle = new VEXKy3DVisuHandle(this, "_OriginHandle", 0, 1, 1, _MainRep, Geometry::InPlane, 1);
  // The events are numbered from 0 in the order of this list, and CallBackModify switches on these
  // numbers: the begin of a manipulation arrives as 3, the context menu as 8. An event inserted in
  // the middle would shift all that follow.
  int code = 0;
  for (const char* event :
       {VEXManipulator::GetVEXPreactivate(), VEXManipulator::GetVEXEndPreactivate(), VEXManipulator::GetVEXActivate(),
        VEXManipulator::GetVEXBeginManipulate(), VEXManipulator::GetVEXManipulate(),
        VEXManipulator::GetVEXEndManipulate(), VEXManipulator::GetVEXMove(), VEXManipulator::GetVEXEdit(),
        VEXManipulator::GetVEXContext()})
    AddAnalyseNotificationCB(_Handle, event, &VEXKyPointTranslator::CallBackModify, VEXDataOfInt(code++));
  AddAnalyseNotificationCB(_Handle, VEXManipulator::GetVEXEndContext(), &VEXKyPointTranslator::CallBackModify,
                           VEXDataOfInt(PreactivationEnded)); // the mouse has left it for the menu

  // The parts are children of _Handle, not of the set, and therefore follow it.
  const auto addPart = [this](const char* name, Geometry::ManipulationStyle style, VEX3DRep* rep) {
    rep->SetShowFreeMode(1);
    return new VEXKy3DVisuHandle(_Handle, name, 2, style, rep, Geometry::NoManipulation, nullptr, 0);
  };
  _HighlightRep = new VEX3DCustomRep;
  _HighlightRep->AddGP(new VEXKyCircleOnScreenGP(VEXMathPoint(), 4), Look(VEXPalette::Highlight, 2));
  _HighlightHandle = addPart("_HighLightHandle", Geometry::NoManipulation, _HighlightRep);
  _RelativeModeRep = new VEX3DBagRep;
  _RelativeModeRep->SetPickMode(1);
  _RelativeModeHandle = addPart("_RelativeModeHandle", Geometry::NoManipulation, _RelativeModeRep);

  // Without HasArrows the slots stay null, which is why the methods below test them.
  for (int i = 3; i >= 0 && GetState(HasArrows); --i) {
    // Each direction has two figures, without and with a base. They share a bag and thus one
    // matrix, and ShowArrows shows at most one of them.
    _ArrowReps[i] = new VEXKyFixedArrowRep({}, {}, arrowLength, 5, 0, 1, 1);
    _ArrowWithBaseReps[i] = new VEXKyFixedArrowRep({}, {}, arrowLength, 4, 4, 1, 1);
    _ArrowBagReps[i] = new VEX3DBagRep;
    _ArrowBagReps[i]->SetInheritanceMode(1);
    VEXGraphicAttributeSet look = Look(VEXPalette::Green);
    look.RaisePriority(10);
    for (VEXKyFixedArrowRep* arrow : {_ArrowReps[i], _ArrowWithBaseReps[i]}) {
      arrow->SetGraphicAttributeSet(look);
      arrow->SetInheritanceMode(VEXRep::Priority);
      _ArrowBagReps[i]->AddChild(arrow);
    }
    _ArrowHandles[i] = addPart("_ArrowHandle1", Geometry::InPlane, _ArrowBagReps[i]);
  }
  if (_InteractiveSet)
    _InteractiveSet->AddElement(_Handle);
  // The state is applied once more now that there are figures to show it.
  SetState(_State, 1, 0);
}

void VEXKyPointTranslator::UpdateVisu() {
  const VEXIModelEvents_var events = _InteractiveSet;
  if (!events || !_Handle)
    return;
  // The place is sent as a translation from VEXMathO: a point at (3, 4, 5) gives a shift by (3, 4,
  // 5), without rotation.
  VEXModifyMatrix moved(_Handle, VEX4x4Matrix(VEXMathTransformation(_Axis.GetOrigin() - VEXMathO)));
  events->Dispatch(moved);
}

// What is seen

void VEXKyPointTranslator::ShowReps() {
  const bool isVisible = GetState(IsVisible), hasArrows = GetState(HasArrows);
  Show(_MainRep, isVisible);
  if (_MainRep)
    _MainRep->SetPickMode(!hasArrows);
  ShowArrows(isVisible && hasArrows);
  for (VEXRep* rep : std::initializer_list<VEXRep*>{_HighlightRep, _ExtremityRep, _RelativeModeRep})
    Show(rep, isVisible && hasArrows);
  if (isVisible)
    ModifyMainRepColor(hasArrows ? VEXPalette::Green : VEXPalette::Grey);
  // A visible point without arrows leaves its panel as it is.
  if (auto* dialog = GetOwnDialog(); dialog && (hasArrows || !isVisible))
    dialog->SetVisibility(isVisible ? VEXDlgShow : VEXDlgHide);
}

void VEXKyPointTranslator::ShowArrows(bool shown) {
  for (int i = 0; i < 4; ++i) {
    // On a line only arrows 0 and 2 are shown, one for each end.
    const bool isThere = shown && (_DirectionMode != 0 || i % 2 == 0);
    Show(_ArrowWithBaseReps[i], isThere && ArrowsHaveBase());
    Show(_ArrowReps[i], isThere && !ArrowsHaveBase());
  }
}

// Sets the colour of all arrows, so that what was lit before goes back to green. Without the
// mouse, or with no arrow chosen, _TranslationIndex lights no single arrow.
void VEXKyPointTranslator::PaintArrows(bool isUnderMouse) {
  const auto paint = [](VEXKyFixedArrowRep* arrow, unsigned colour, unsigned thickness) {
    if (!arrow)
      return;
    arrow->SetColor(colour);
    arrow->SetThickness(thickness);
  };
  const bool isLine = _DirectionMode == 0, isChosen = isUnderMouse && _TranslationIndex >= 0;
  for (int i = 0; i < 4; ++i) {
    // Opposite arrows are two apart: with index 1, arrow 3 is lit as well, except in mode 2. On a
    // line, halving the index leads to the arrow that is shown: index 3 lights arrow 2, as 3 / 2
    // and 2 / 2 are both 1.
    const bool isIt = isChosen && i == _TranslationIndex, isOpposite = isChosen && i == (_TranslationIndex + 2) % 4,
               isSameSide = isChosen && i / 2 == _TranslationIndex / 2;
    const bool withBase = isIt || (isOpposite && _DirectionMode != 2) || (isChosen && isLine && ArrowsHaveBase());
    const bool withoutBase = isIt || (isSameSide && isLine && !ArrowsHaveBase());
    const bool all = isUnderMouse && !isChosen && ArrowsHaveBase(); // it moves in its plane, or on its line
    // Lit as a group in a plane, the arrows stay thin; on a line they become thick.
    paint(_ArrowWithBaseReps[i], withBase || all ? VEXPalette::Highlight : VEXPalette::Green,
          withBase || (all && isLine) ? 2 : 1);
    paint(_ArrowReps[i], withoutBase ? VEXPalette::Highlight : VEXPalette::Green, withoutBase ? 2 : 1);
  }
  // Asks ArrowsHaveBase anew, so the kind of arrow shown agrees with the painting.
  ShowArrows(GetState(IsVisible) && GetState(HasArrows));
}

void VEXKyPointTranslator::ManageArrowPreselection(VEXCommand* sender, VEXNotification* notification) {
  const bool hasPlane = _DirectionMode == 1 || _ShiftKeyOn;
  const float nearInPixels = hasPlane ? 8 : 1; // the place of the mouse tells no direction
  if (!_Handle || !sender || !notification || !_HighlightRep || !GetState(IsVisible) || !GetState(HasArrows))
    return;
  // Without a position of the mouse the last chosen index stays, and only the highlight is drawn
  // again.
  if (const auto mouse = VEXGetCompanion<VEXIndicationSegment>(sender, notification)) {
    VEXKyScreen screen;
    const VEXMathPoint centre = _part.ToScene(_Handle->GetPosition().GetOrigin());
    // The mouse is compared with the handle in a plane through the handle, so that depth doesn't
    // count.
    screen.plane.SetOrigin(centre);
    double parameter = 0;
    Intersect(mouse->GetLine(), screen.plane, VEXGetDefaultTolerance().GetIntersectionTolerance(), parameter);
    const VEXMathPoint under = mouse->GetLine().EvalPoint(parameter);
    // Close to the handle no arrow is chosen. At 5 pixels, 25 is below 64 in a plane, but not
    // below 1 in mode 2, where an arrow is chosen. On a line without Shift closeness doesn't
    // matter.
    if ((hasPlane || _DirectionMode == 2) &&
        screen.GetSquarePixelDistance(under, centre) < nearInPixels * nearInPixels) {
      _TranslationIndex = -1;
    } else {
      VEXMathPoint inPart = _part.ToPart(under);
      VEXMathPlane plane = _part.ToPart(screen.plane);
      // With from alone, the movement runs from the handle to the mouse; the stretch ratio scales
      // its second coordinate.
      _TranslationIndex = ComputeTranslationIndex(&inPart, nullptr, &plane, screen.stretchRatio);
    }
  }
  // The former mark goes first, or the marks would pile up with each move of the mouse.
  _HighlightRep->EmptyGPs();
  const VEXMathPointf at;
  VEXGraphicPrimitive* mark = nullptr;
  if (_TranslationIndex >= 0 || _DirectionMode != 1)
    mark = new VEX3DMarkerGP(&at.x, 1, VEXSymbolType(3));
  else
    mark = new VEXKyCircleOnScreenGP(VEXMathPoint(), 3);
  _HighlightRep->AddGP(mark, Look(VEXPalette::Highlight));
  PaintArrows(true);
  UpdateVisu();
}

// The mark at the end of a curve

void VEXKyPointTranslator::RemoveExtremity() {
  // Both pointers are cleared, so ShowReps no longer touches the mark and a second call does
  // nothing.
  if (_ExtremityISO && _InteractiveSet)
    _InteractiveSet->RemoveElement(_ExtremityISO);
  _ExtremityISO = nullptr;
  _ExtremityRep = nullptr;
}

void VEXKyPointTranslator::ManageExtremityReps() {
  if (!_InteractiveSet)
    return;
  auto* circle = new VEX3DCustomRep;
  // Drawn at the present place and not tied to the handle: Drag removes it, and EndDrag asks for
  // it again.
  circle->AddGP(new VEXKyCircleOnScreenGP(_Axis.GetOrigin(), 2), Look(VEXPalette::Indigo));
  _ExtremityRep = new VEX3DBagRep;
  _ExtremityRep->SetInheritanceMode(1);
  _ExtremityRep->SetPickMode(1);
  _ExtremityRep->AddChild(circle);
  Show(_ExtremityRep, GetState(IsVisible));
  VEXKyShowInPart(_ExtremityRep);
  _ExtremityISO = VEXKy3DISO_var::Take(new VEXKy3DISO(_ExtremityRep));
  _InteractiveSet->AddElement(_ExtremityISO);
}

void VEXKyPointTranslator::MarkExtremity(double tolerance, bool always) {
  // Removing first keeps it to one mark at most.
  RemoveExtremity();
  if (always || _support->IsAtEnd(tolerance))
    ManageExtremityReps();
}

// The way from the reference

void VEXKyPointTranslator::ManageRelativeMode(int mode) {
  const bool isWanted = _RelativeMode && mode && GetState(ShowsReference);
  // Goes on without a wanted figure only if an old one has to be removed.
  if (!_RelativeModeRep || (!isWanted && !_RelativeFigureRep))
    return;
  // Mode 2 keeps the figure and just shifts it, 1 builds it anew, and 0 removes it.
  if (mode != 2 || !isWanted) {
    if (_RelativeFigureRep)
      _RelativeFigureRep->Destroy();
    _RelativeFigureRep = nullptr;
    if (isWanted)
      AddComponentLines();
  }
  if (_RelativeFigureRep) // it is made in the part and hangs in the handle, which moves
    _RelativeFigureRep->SetMatrix(VEX4x4Matrix(VEXMathTransformation(VEXMathO - _Axis.GetOrigin())));
  UpdateVisu();
}

// Called by ManageRelativeMode once the old figure is destroyed and _RelativeModeRep is known to
// exist.
void VEXKyPointTranslator::AddComponentLines() {
  _RelativeFigureRep = new VEX3DBagRep;
  _RelativeModeRep->AddChild(_RelativeFigureRep);
  const VEXMathPoint from = _InitialAxis.GetOrigin();
  const auto add = [this](VEX3DRep* rep, unsigned lineType) {
    rep->SetGraphicAttributeSet(Look(VEXPalette::Indigo, lineType));
    _RelativeFigureRep->AddChild(rep);
  };
  auto* origin = new VEX3DCustomRep;
  auto* circle = new VEXKyCircleOnScreenGP(from, 1);
  circle->AssociateText(VEXMsgCatalog::BuildMessage("VEXKyPointTranslatorDialog", "RelativeOriginText"),
                        VEXMathDirection2D(0.5, -0.5));
  origin->AddGP(circle, Look(VEXPalette::Indigo));
  _RelativeFigureRep->AddChild(origin);
  add(new VEX3DPointRep(VEXMathPointf(from), VEXSymbolType(2)), 1);
  // The support decides which lines lead from the reference to the point; they get line type 2,
  // the reference itself type 1.
  for (VEX3DRep* line : _support->DrawWay(*this))
    add(line, 2);
}
