/*
 * Shows a cuboid with a translator on each face and turns a drag of one into a new box for the
 * father. The box is kept in the coordinates of _Axis: Update carries it into the part to draw it,
 * and CallbackManipulate brings the handle's position back before comparing. Both rely on the
 * translators being added in the order of the face table and counting from 1. Until Create has
 * run, the setters store their values and Update returns at once.
 */
#include "VEXKyy3DUIBoxTool.h"

#include "VEXKyShowInPart.h"
#include "VEXKyShownHandle.h"
#include "VEXPalette.h"

namespace {

/// The faces of a box, in the order of their handles.
struct Face {
  double VEXMathPoint::*coordinate;
  VEXMathDirection (VEXMathAxis::*direction)() const;
  bool isHigh;
};
// The order is also that of the faces in VEXKyy3DUIBoxNotif, because CallbackManipulate hands its
// index straight to SetAxis.
constexpr Face faces[] = {{&VEXMathPoint::z, &VEXMathAxis::GetThirdDirection, false},
                          {&VEXMathPoint::z, &VEXMathAxis::GetThirdDirection, true},
                          {&VEXMathPoint::x, &VEXMathAxis::GetFirstDirection, false},
                          {&VEXMathPoint::x, &VEXMathAxis::GetFirstDirection, true},
                          {&VEXMathPoint::y, &VEXMathAxis::GetSecondDirection, false},
                          {&VEXMathPoint::y, &VEXMathAxis::GetSecondDirection, true}};

VEXMathPoint GetCentre(const VEXMathBox& box, const Face& face) {
  VEXMathPoint centre = box.GetLow() + (box.GetHigh() - box.GetLow()) / 2;
  // For a box from (0, 0, 0) to (10, 20, 30) the middle is (5, 10, 15); the high x face replaces x
  // alone and gets (10, 10, 15).
  centre.*face.coordinate = (face.isHigh ? box.GetHigh() : box.GetLow()).*face.coordinate;
  return centre;
}

} // namespace

VEXKyy3DUIBoxTool::~VEXKyy3DUIBoxTool() { CleanDependencies(); }

HRESULT VEXKyy3DUIBoxTool::LogicalDeath() {
  CleanDependencies();
  return VEXCommand::LogicalDeath();
}

void VEXKyy3DUIBoxTool::CleanDependencies() {
  // The set lets go of the object while there is still a reference to name it by. The members are
  // null afterwards, so the destructor can run this again after LogicalDeath.
  if (_InteractiveSet && _DisplayISO)
    _InteractiveSet->RemoveElement(_DisplayISO);
  _DisplayISO = nullptr; // with its rep
  _CuboidRep = nullptr;
  _InteractiveSet = nullptr;
  RemoveHandles();
}

void VEXKyy3DUIBoxTool::Create() {
  CleanDependencies();
  _InteractiveSet = VEXKyShownHandle::GetCurrentSet();
  if (_InteractiveSet) {
    _CuboidRep = new VEX3DCuboidRep(448);
    _CuboidRep->SetViewMode(1, 1, 0);
    _CuboidRep->SetColor(VEXPalette::Indigo);
    VEXKyShowInPart(_CuboidRep);
    _DisplayISO = VEXKy3DISO_var::Take(new VEXKy3DISO(_CuboidRep));
    _InteractiveSet->AddElement(_DisplayISO);
  }
  if (!_Fixed)
    CreateHandles();
  Update();
}

void VEXKyy3DUIBoxTool::CreateHandles() {
  _FaceTranslators = new VEXKySetOfPointTranslator(this);
  AddAnalyseNotificationCB(_FaceTranslators, _FaceTranslators->GetModifyNotification(),
                           &VEXKyy3DUIBoxTool::CallbackManipulate);
  for (const Face& face : faces) {
    // The handle starts at a default point; both callers run Update next to put it on its face.
    VEXMathPoint origin;
    VEXMathDirection along = (_Axis.*face.direction)();
    _FaceTranslators->Add(origin, &along, nullptr, -1);
  }
}

void VEXKyy3DUIBoxTool::RemoveHandles() {
  if (!_FaceTranslators)
    return;
  _FaceTranslators->CleanDependencies();
  std::exchange(_FaceTranslators, nullptr)->RequestDelayedDestruction();
}

void VEXKyy3DUIBoxTool::SetBox(const VEXMathBox& box) {
  _Box = box;
  Update();
}

void VEXKyy3DUIBoxTool::SetBox(const VEXMathBox& box, const VEXMathAxis& axis) {
  _Box = box;
  _Axis = axis;
  Update(true);
}

// With 0 the handles come back if Create has shown the box and there are none yet. A value other
// than 0 and 1 leaves present handles alone, but a later Create makes none.
void VEXKyy3DUIBoxTool::SetFix(unsigned char fixed) {
  _Fixed = fixed;
  if (fixed == 1)
    RemoveHandles();
  else if (!fixed && _DisplayISO && !_FaceTranslators) {
    CreateHandles();
    Update();
  }
}

void VEXKyy3DUIBoxTool::SetSyncronizm(unsigned char on) { _Synchronism = on; }

// New directions go to the handles just when the axis system has changed, since a change of the
// box alone does not turn them.
void VEXKyy3DUIBoxTool::Update(bool isTurned) {
  if (!_InteractiveSet || !_DisplayISO)
    return;
  const VEXMathTransformation toPart(VEXMathOIJK, _Axis);
  const VEXMathVector diagonal = _Box.GetHigh() - _Box.GetLow();
  const auto edge = [&toPart](double x, double y, double z) { return VEXMathVectorf(toPart * VEXMathVector(x, y, z)); };
  _CuboidRep->Modify(VEXMathPointf(toPart * _Box.GetLow()), edge(diagonal.x, 0, 0), edge(0, diagonal.y, 0),
                     edge(0, 0, diagonal.z));
  _InteractiveSet->UpdateElement(_DisplayISO);
  for (int i = 0; _FaceTranslators && i < 6; ++i) {
    VEXMathPoint centre = toPart * GetCentre(_Box, faces[i]);
    VEXMathDirection along = (_Axis.*faces[i].direction)();
    _FaceTranslators->Modify(i + 1, centre, isTurned ? &along : nullptr, nullptr);
  }
}

/// The face goes as far as its handle along the axis, if the box stays thick enough; else the handle goes back.
void VEXKyy3DUIBoxTool::CallbackManipulate(VEXCommand*, VEXNotification*, void*) {
  VEXKyPointTranslator* handle = _FaceTranslators ? _FaceTranslators->GetCurrentTranslator() : nullptr;
  if (!handle)
    return;
  const int moved = _FaceTranslators->GetCurrentIndex() - 1;
  const auto [coordinate, direction, isHigh] = faces[moved];
  // The handle's position is in the part, so it takes the way opposite to that of Update.
  const VEXMathPoint at = VEXMathTransformation(_Axis, VEXMathOIJK) * handle->GetPosition();
  VEXMathPoint low = _Box.GetLow(), high = _Box.GetHigh();
  VEXMathPoint &own = isHigh ? high : low, &other = isHigh ? low : high;
  // With z from 0 to 10 and the high face dragged to 12, way is 2 and high becomes 12. In
  // synchronism low becomes -2, and the middle stays at 5.
  const double way = at.*coordinate - own.*coordinate;
  own.*coordinate += way;
  if (_Synchronism)
    other.*coordinate -= way;
  // Low and high are copies, so _Box is still the old one and Update redraws from it. This refuses
  // a box that is too thin or turned inside out, and the negated comparison also refuses NaN.
  if (!(high.*coordinate - low.*coordinate >= VEXKyy3DUIBoxNotif::Thinnest))
    return Update();
  _Box = VEXMathBox(low, high);
  Update();
  // One notification object is filled anew for each move, so what it tells holds until the next.
  // The face is set here because UpdateBoxNotif fills in the rest but not that.
  _BoxNotif->SetAxis(moved);
  UpdateBoxNotif(this, _BoxNotif);
  SendNotification(GetFather(), _BoxNotif);
}

unsigned char VEXKyy3DUIBoxTool::UpdateBoxNotif(VEXCommand*, VEXKyy3DUIBoxNotif* notification) {
  if (!notification)
    return 0;
  notification->SetRotation(0);
  notification->SetTranslation(0);
  notification->SetModify(1);
  notification->SetBox(_Box);
  return 1;
}
