/*
 * Turns parameter lines into polylines, one bag for each line, and encloses them in a bounding
 * sphere. Each Modify cleans away the old net, lets AddNet add the lines of each surface or face,
 * and calls Bound last, because the box that it needs is filled point by point in AddLine. Derived
 * classes steer the net through GetBorders and GetCount, which AddNet asks once for each
 * direction.
 */
#include "VEXKyWireFrameRep.h"

#include "VEXBody.h"
#include "VEXKy3DPolylineRep.h"

VEXKyWireFrameRep::VEXKyWireFrameRep(int isoLineType, int borderLineType)
    : _isoLineType(isoLineType), _borderLineType(borderLineType) {
  SetInheritanceMode(Colour | Thickness);
}

void VEXKyWireFrameRep::Modify(VEXBody* body, int isoU, int isoV, VEXKy3DWireSurfaceMode mode) {
  Clean();
  VEXListPtrVEXCell faces;
  if (body)
    body->GetAllCells(faces, 2);
  VEXMathBox box;
  for (VEXCell* face : faces)
    if (static_cast<VEXFace*>(face)->GetSurface())
      AddNet(VEXKyParameterLines(static_cast<VEXFace*>(face)), isoU, isoV, mode, box);
  Bound(box);
}

void VEXKyWireFrameRep::Modify(VEXFace* face, int isoU, int isoV, VEXKy3DWireSurfaceMode mode) {
  Clean();
  VEXMathBox box;
  if (face && face->GetSurface())
    AddNet(VEXKyParameterLines(face), isoU, isoV, mode, box);
  Bound(box);
}

void VEXKyWireFrameRep::Modify(const VEXSurface* surface, const VEXSurLimits* limits, int isoU, int isoV,
                               VEXKy3DWireSurfaceMode mode) {
  Clean();
  VEXMathBox box;
  if (surface) {
    VEXSurLimits own;
    surface->GetLimits(own);
    AddNet(VEXKyParameterLines(surface, limits ? *limits : own), isoU, isoV, mode, box);
  }
  Bound(box);
}

std::vector<double> VEXKyWireFrameRep::GetBorders(const VEXKyParameterLines& lines,
                                                  VEXKyParameterLines::Constant constant,
                                                  VEXKy3DWireSurfaceMode mode) const {
  // Along knots each knot value is a border; a surface without knots in this direction gives none
  // and so no lines.
  if (mode != VEXKyWiresAlongKnots)
    return lines.GetLimits(constant);
  const VEXKnotVector* knots = lines.GetKnots(constant);
  return knots ? knots->GetKnots() : std::vector<double>();
}

// Places the asked number of lines between neighbouring borders. Borders 0, 10 and 30 with one
// line between give steps = 2 and the values 0, 5, 10, 20, 30, of which the indices 0, 2 and 4 are
// borders. GetCount must not return less than 0, since steps serves as divisor and modulus.
void VEXKyWireFrameRep::AddNet(const VEXKyParameterLines& lines, int isoU, int isoV, VEXKy3DWireSurfaceMode mode,
                               VEXMathBox& box) {
  for (const auto constant : {VEXKyParameterLines::U, VEXKyParameterLines::V}) {
    const std::vector<double> borders = GetBorders(lines, constant, mode);
    const int steps = 1 + GetCount(constant == VEXKyParameterLines::U ? isoU : isoV, lines.GetKnots(constant));
    std::vector<double> values;
    for (std::size_t i = 0; i < borders.size(); ++i)
      for (int k = 0; k < (i + 1 < borders.size() ? steps : 1); ++k)
        values.push_back(k == 0 ? borders[i] : borders[i] + k * (borders[i + 1] - borders[i]) / steps);
    const std::vector<VEXKyParameterLines::Line> found = lines.Find(constant, values);
    for (std::size_t i = 0; i < found.size(); ++i)
      AddLine(found[i], i % steps == 0 ? _borderLineType : _isoLineType, box);
  }
}

void VEXKyWireFrameRep::AddLine(const VEXKyParameterLines::Line& line, int lineType, VEXMathBox& box) {
  // A line without chains still gets its bag, so that the bags keep the order and number of the
  // values.
  auto* bag = new VEX3DBagRep;
  for (const VEXKyParameterLines::Chain& chain : line) {
    auto* shown = new VEXKy3DPolylineRep(chain.data(), static_cast<int>(chain.size()), 0);
    shown->SetLineType(lineType);
    bag->AddChild(shown);
    for (const VEXMathPoint& point : chain)
      box.Add(point);
  }
  AddOwn(bag);
}

// Half the diagonal around the centre of the box reaches its corners and so encloses each point;
// without points the default sphere is set.
void VEXKyWireFrameRep::Bound(const VEXMathBox& box) {
  const VEXMathPoint centre = box.GetLow() + (box.GetHigh() - box.GetLow()) / 2;
  SetBoundingElement(box.IsEmpty()
                         ? VEX3DBoundingSphere()
                         : VEX3DBoundingSphere(VEXMathPointf(centre), static_cast<float>(box.GetDiagonal() / 2)));
}
