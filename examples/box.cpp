// A box round a surface is drawn up by the handle of its upper face.

#include <string>

#include "VEXDriver.h"
#include "VEXKyy3DUIBoxTool.h"
#include "VEXWitness.h"
#include "WavySheet.h"

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXWitness owner;
  VEXSurface* sheet = MakeSurface(driver.Factory());
  driver.Add(sheet);
  VEXMathBox around;
  sheet->GetBoundingBox(around);
  auto* box = new VEXKyy3DUIBoxTool(&owner);
  box->Create();
  box->SetBox(around);
  driver.Look({-0.4, 0.75, -0.45}, {0, 0, 1});
  driver.Scale(0.28);
  const VEXMathPoint middle = around.GetLow() + (around.GetHigh() - around.GetLow()) / 2;
  // The middle of the upper face, where the drag takes hold.
  const VEXMathPoint top(middle.x, middle.y, around.GetHigh().z);
  driver.Move({5, 5});
  driver.Save(folder + "/box_1_before.svg");
  // The pull grows with the box: one of 120 by 100 by 30 has a diagonal of about 159 and is drawn
  // up by 26.5.
  driver.Drag(top, top + VEXMathVector(0, 0, around.GetDiagonal() / 6));
  // Back to the same spot as before the first picture, so that the pointer makes no difference
  // between the two.
  driver.Move({5, 5});
  driver.Save(folder + "/box_2_after.svg");
}
