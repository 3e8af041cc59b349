/*
 * Offers 64 balls, one for each mix of four levels of red, green and blue. A click on a ball
 * rebuilds them all, so that the picked one is drawn larger, and tells the father at once. OK,
 * Cancel and closing tell the final colour and only hide the dialog, which can be shown again.
 */
#include "VEXKyColorChoice.h"

#include "VEX3DSimpleSphereRep.h"
#include "VEXKyDiagramText.h"
#include "VEXKyNextName.h"
#include "VEXNavigation3DViewer.h"
#include "VEXPalette.h"

namespace {

constexpr int Levels[] = {0, 85, 170, 255};

} // namespace

VEXKyColorChoice::VEXKyColorChoice(VEXDialog* parent, VEXCommand* father, int red, int green, int blue)
    : VEXClass(parent, VEXKyNextName<"ColorChoice", 1>(), 0x1000000 | VEXDlgDiaOK | VEXDlgDiaCancel) {
  SetFather(father);
  SetColor(red, green, blue);
  SetTitle(VEXKyDiagramText("ColorChoice"));
  auto* frame = new VEXDlgFrame(this, "gframe", 0x80000);
  Attach4Sides(frame);
  _viewer = new VEXNavigation3DViewer(frame, "ColorView", 0x4c0000, 250, 250, 0);
  frame->Attach4Sides(_viewer);
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyColorChoice::VeskMaTuer, VEXDataOfInt(0));
  AddAnalyseNotificationCB(this, GetDiaOKNotification(), &VEXKyColorChoice::VeskMaTuer, VEXDataOfInt(1));
  AddAnalyseNotificationCB(this, GetDiaCANCELNotification(), &VEXKyColorChoice::VeskMaTuer, VEXDataOfInt(2));
}

VEXKyColorChoice::~VEXKyColorChoice() { RemoveBalls(); }

void VEXKyColorChoice::ShowIt() {
  DrawPalet();
  _viewer->Draw();
  SetVisibility(VEXDlgShow);
}

void VEXKyColorChoice::RemoveBalls() {
  // Delayed, because NewColor comes here while one of these very handles is delivering its
  // activation.
  for (VEX3DManipulator* handle : _handles)
    handle->RequestDelayedDestruction();
  _handles.clear();
  if (_palette)
    std::exchange(_palette, nullptr)->Destroy();
}

void VEXKyColorChoice::DrawPalet() {
  RemoveBalls();
  _palette = new VEX3DBagRep;
  for (const int red : Levels)
    for (const int green : Levels)
      for (const int blue : Levels)
        AddBall({red, green, blue});
  _viewer->AddRep(_palette);
}

void VEXKyColorChoice::AddBall(const Color& color) {
  // Puts the levels at -0.5, -0.167, 0.167 and 0.5. Neighbours are a third apart, so even a ball
  // of 0.2 beside one of 0.1 doesn't touch it.
  const auto place = [](int level) { return static_cast<float>(level) / 255 - 0.5f; };
  // A colour between the levels, such as red 100, equals no ball, and none is larger then.
  const float radius = color == _picked ? 0.2f : 0.1f;
  auto* ball = new VEX3DSimpleSphereRep({place(color.red), place(color.green), place(color.blue)}, radius, 32);
  ball->SetColor(VEXPalette::ByParts);
  ball->SetColorRGBA(static_cast<unsigned>(color.red), static_cast<unsigned>(color.green),
                     static_cast<unsigned>(color.blue), 255);
  _palette->AddChild(ball);
  VEX3DBoundingSphere around = _palette->GetBoundingElement();
  // The first ball starts the sphere of the bag, since there is nothing to unite with yet.
  if (around.IsSet())
    around.Unite(ball->GetBoundingElement());
  else
    around = ball->GetBoundingElement();
  _palette->SetBoundingElement(around);

  auto* handle =
      new VEX3DManipulator(this, "manip", ball, VEX3DManipulator::NoManipulation, VEX3DManipulator::NoManipulation);
  _handles.push_back(handle);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXActivate(), &VEXKyColorChoice::NewColor,
                           VEXDataOfInt(color.red | color.green << 8 | color.blue << 16));
}

void VEXKyColorChoice::Tell(const Color& color, int status) {
  VEXKyColorChanged changed(color.red, color.green, color.blue, status);
  SendNotification(GetFather(), &changed);
}

// Takes apart what AddBall packed: 16733610 is red 170, green 85 and blue 255.
void VEXKyColorChoice::NewColor(VEXCommand*, VEXNotification*, void* data) {
  const int code = VEXIntOfData(data);
  _picked = {code & 255, code >> 8 & 255, code >> 16 & 255};
  DrawPalet();
  _viewer->Draw();
  Tell(_picked, VEXKyColorChanged::Picked);
}

// _initial changes only in SetColor, so that has to be called before the panel is shown for
// another colour.
void VEXKyColorChoice::VeskMaTuer(VEXCommand*, VEXNotification*, void* how) {
  const bool accepted = VEXIntOfData(how) == 1;
  Tell(accepted ? _picked : _initial, accepted ? VEXKyColorChanged::Accepted : VEXKyColorChanged::Refused);
  HideIt();
}
