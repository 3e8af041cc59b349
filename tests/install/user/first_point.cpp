#include "VEXDriver.h"
#include "VEXKyPointTranslator.h"
#include "VEXWitness.h"

int main() {
  VEXDriver hand;     // a person at the application, with a part and a view
  VEXWitness command; // stands for your command: it hears of each move, and ends the point
  VEXString options("OfMine");
  auto* point = new VEXKyPointTranslator(&command, options, VEXSymbolFullCircle, 1, 0);
  point->Set({0, 0, 0}, &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  hand.Scale(1); // a pixel is a millimetre
  hand.Centre({0, 0, 0});
  hand.Drag({0, 0, 0}, {40, 10, 0});
  hand.Save("point.svg");
  return point->GetPosition().DistanceTo({40, 10, 0}) < 0.001 ? 0 : 1;
}
