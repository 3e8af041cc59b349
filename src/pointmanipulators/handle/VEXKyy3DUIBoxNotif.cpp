/*
 * Works out the axis systems of a box's six faces whenever the box is set, and answers them by
 * face index.
 */
#include "VEXKyy3DUIBoxNotif.h"

void VEXKyy3DUIBoxNotif::SetBox(const VEXMathBox& box) {
  _Box = box;
  SetupAxes(box);
}

void VEXKyy3DUIBoxNotif::BuildAxes(const VEXMathBox& box, VEXMathAxis* const axes) {
  const VEXMathVector diagonal = box.GetHigh() - box.GetLow();
  const VEXMathPoint centre = box.GetLow() + diagonal / 2;
  const struct {
    VEXMathDirection first, second, out;
    double extent;
  } pairs[] = {{VEXMathI, VEXMathJ, VEXMathK, diagonal.z},
               {VEXMathJ, VEXMathK, VEXMathI, diagonal.x},
               {VEXMathK, VEXMathI, VEXMathJ, diagonal.y}};
  for (int i = 0; i < 3; ++i) {
    const auto& [first, second, out, extent] = pairs[i];
    // A box that is flat in z still gets its z faces 0.05 to either side of the centre. Low faces
    // take the even indices and high ones the odd, which is why GetOppositeAxis can flip the last
    // bit.
    const VEXMathVector half = out * (std::max(extent, Thinnest) / 2);
    axes[2 * i] = VEXMathAxis(centre - half, first, second, -out);
    axes[2 * i + 1] = VEXMathAxis(centre + half, first, second, out);
  }
}

void VEXKyy3DUIBoxNotif::GetAxis(int index, VEXMathAxis& axis) const {
  if (index >= 0 && index < 6)
    axis = _FaceAxes[index];
}
