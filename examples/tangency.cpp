// The tangency at the border of a surface: its angle and its tension are dragged, and the angle snaps onto a line.

#include <string>

#include "VEXDriver.h"
#include "VEXKyTangencyManagement.h"
#include "VEXPalette.h"
#include "VEXWitness.h"
#include "WavySheet.h"

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXWitness owner;
  VEXSurface* sheet = MakeSurface(driver.Factory());
  driver.Add(sheet);
  // The middle of the border where v is 1.
  const VEXSurParam place = sheet->CreateParam(0.5, 1);
  const VEXMathPoint point = sheet->EvalPoint(place);
  VEXMathVector alongU, alongV;
  sheet->EvalFirstDeriv(place, alongU, alongV);
  // Each of the three needs the one before it. If u runs along X and v along Y, along is X, normal
  // is Z and across is Z ^ X = Y: it lies in the tangent plane, square to the border, and leads
  // away from the sheet.
  const VEXMathDirection along(alongU), normal(alongU ^ alongV), across(normal ^ along);
  driver.Add(driver.Factory()->CreateLine(point + across * 30 + along * 40, point + across * 60 - along * 5));

  driver.Look(-normal, across);
  driver.Centre(point + across * 15);
  driver.Scale(0.25);
  auto* tangency =
      new VEXKyTangencyManagement(&owner, "Tangency", VEXKyTgMgtAngle | VEXKyTgMgtTension, point, normal, along, 40,
                                  0.6, 0, 0, nullptr, nullptr, nullptr, nullptr, 40, VEXPalette::Teal);
  driver.Save(folder + "/tangency_1_before.svg");

  constexpr double radius = 40; // on the screen, of the arc
  // Counts from along towards across: 0 degrees is 40 along the border, 90 degrees is 40 straight
  // across it.
  const auto onArc = [&](double degrees) {
    return point + along * (radius * std::cos(degrees * VEXDegreeToRadian)) +
           across * (radius * std::sin(degrees * VEXDegreeToRadian));
  };
  tangency->SetAngleSnapMode(1);
  driver.Move(onArc(20));
  driver.Down();
  driver.Move(onArc(50));
  // This lies on the line made above, two fifths of the way: 40 - 0.4 * 45 = 22 along and 30 + 0.4
  // * 30 = 42 across. So the angle has something to snap onto.
  driver.Move(point + across * 42 + along * 22);
  // The button is still down, so this shows the drag before it is finished.
  driver.Save(folder + "/tangency_2_on_its_way.svg");
  driver.Up();
  driver.Move({5, 5});
  driver.Save(folder + "/tangency_3_after.svg");
}
