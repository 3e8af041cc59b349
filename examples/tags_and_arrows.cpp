// What is written and drawn beside the elements of a command: the role of a curve and how it is continuous, a side that
// can be reversed, a warning, an angle. Before and after a hand has used them.

#include <string>

#include "VEXDriver.h"
#include "VEXKy3DPixelImage.h"
#include "VEXKy3DTextOption.h"
#include "VEXKyAngleAndPoint.h"
#include "VEXKyCurveIdentificator.h"
#include "VEXKyFlipArrow.h"
#include "VEXPalette.h"
#include "VEXViewer.h"
#include "VEXWitness.h"
#include "WavySheet.h"

namespace {

/// Does what its tags and its arrow ask for.
class Command : public VEXClass<Command, VEXCommand> {
public:
  Command(VEXSurface* surface, const VEXISpecObject_var& guide)
      : _guide(new VEXKyCurveIdentificator(this, guide, VEXKyGuideForSweep)) {
    // The arrow stands on the surface at this corner and points along alongU ^ alongV, the normal
    // there, so it follows the bend of the sheet and not a fixed axis.
    const VEXSurParam corner = surface->CreateParam(0.25, 0.15);
    VEXMathVector alongU, alongV;
    surface->EvalFirstDeriv(corner, alongU, alongV);
    VEXGraphicAttributeSet look;
    look.SetColor(VEXPalette::Green);
    _side =
        new VEXKyFlipArrow(this, VEXMathPointf(surface->EvalPoint(corner)),
                           VEXMathDirectionf(VEXMathDirection(alongU ^ alongV)), look, 25, 6, 19, 3, 0, 1, 1, nullptr);
    _warning =
        new VEXKy3DPixelImage(this, surface->EvalPoint(surface->CreateParam(0.1, 0.9)), 0, 12, VEXKyPresetWarning, 0);
    _warning->ShowArrow(1);
    VEXMathPlane plane(surface->EvalPoint(surface->CreateParam(0.68, 0.5)), VEXMathI, VEXMathJ);
    _angle = new VEXKyAngleAndPoint(this, plane);
    _angle->SetAngle(60);
    const VEXUnicodeString spines[] = {"Spine: guide", "Spine: straight"};
    // No member keeps this one, since nothing in the class asks it anything later; main finds it
    // on the screen by the text that it shows.
    new VEXKy3DTextOption(this, surface->EvalPoint(surface->CreateParam(0.95, 0.3)), 2, spines, 1, 1, 1, VEXMiddleLeft,
                          1, 0); // a click goes on to the next text
    // From here on the arrow and the tag of the curve reach the command through their
    // notifications. Both objects must exist before this, as each is asked which notification it
    // sends.
    AddAnalyseNotificationCB(_side, _side->GetArrowActivateNotification(), &Command::Reverse);
    AddAnalyseNotificationCB(_guide, _guide->GetContinuityModifNotif(), &Command::TakeContinuity);
  }
  VEXMathPoint GetPlaceOfAngle() const { return static_cast<VEXKyPointTranslator*>(_angle)->GetPosition(); }
  // Asks the arrow for its origin and direction at the time of the call and goes 5 along from the
  // origin, so that a click there meets the shaft and not its end.
  VEXMathPoint GetPlaceOnArrow() const {
    VEXMathPointf origin;
    VEXMathDirectionf shown;
    _side->GetAttributes(origin, shown, nullptr);
    return VEXMathPoint(origin) + VEXMathVector(VEXMathDirection(shown)) * 5;
  }

private:
  void Reverse(VEXCommand*, VEXNotification*, void*) { _side->FlipArrow(); }
  void TakeContinuity(VEXCommand*, VEXNotification*, void*) { _guide->SetContinuity(_guide->GetContinuity()); }

  VEXKyCurveIdentificator* _guide;
  VEXKyFlipArrow* _side;
  VEXKy3DPixelImage* _warning;
  VEXKyAngleAndPoint* _angle;
};

/// Where a text is written, in pixels.
VEXSpot Find(const VEXDriver& driver, const char* text) {
  // The whole text must be equal, and the first item drawn with it wins. The spot is 3 pixels to
  // the right of the item's first pixel, so that it falls on the writing and not on its edge.
  for (const VEXDrawnItem& item : driver.View()->GetCore()->GetDrawnItems())
    if (item.text == text)
      return {item.pixels[0].x + 3, item.pixels[0].y};
  // A text that isn't there ends the run, since a click at a made-up place would go unnoticed in
  // the pictures.
  throw std::runtime_error(std::string(text) + " isn't seen");
}

} // namespace

// Builds the sheet and a guide on it, lets the command put its tags there, and takes one picture
// before the mouse has used them and one after.
int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXSurface* surface = MakeSurface(driver.Factory());
  driver.Add(surface);
  const VEXISpecObject_var guide = driver.Add(
      driver.Factory()->CreatePLine(surface, surface->CreateParam(0.5, 0.05), surface->CreateParam(0.6, 0.95)));
  driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});
  // It is made after the driver and therefore destroyed before it. The guide must already be in
  // the document, because the command's first tag is made for it.
  Command command(surface, guide);
  // The mouse rests in a corner, away from the tags, while a picture is taken; the same is done
  // before the second one.
  driver.Move({5, 5});
  driver.Save(folder + "/tags_and_arrows_1_before.svg");
  driver.Click(command.GetPlaceOnArrow());
  // Find reads what is drawn at this moment, so each text is looked up just before its click and
  // not beforehand: an earlier click may have changed what is written.
  driver.Click(Find(driver, "Point"));
  driver.Click(Find(driver, "Spine: guide"));
  // Both places are worked out before the drag begins, so the end is 10 and -10 from where the
  // angle stood at first.
  driver.Drag(command.GetPlaceOfAngle(), command.GetPlaceOfAngle() + VEXMathVector(10, -10, 0));
  driver.Move({5, 5});
  driver.Save(folder + "/tags_and_arrows_2_after.svg");
}
