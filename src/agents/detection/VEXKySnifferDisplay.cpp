/*
 * Draws the result held by _operator as one bag of figures, which _shown then displays in place of
 * the former one. Draw collects the parts: wires, the extended surface, the way from the mouse to
 * the support, and the text and dressing that the user settings ask for. The net of control points
 * is kept in _net from one display to the next, because it depends on the geometry and not on the
 * mouse.
 */
#include "VEX3DBagRep.h"
#include "VEX3DPointRep.h"
#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKy3DArrowRep.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyScreenCircle.h"
#include "VEXKySniffer.h"
#include "VEXKyTopologyServices.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

namespace {

constexpr unsigned OnControlPoint = 8, OnPatchBorder = 16;

void Add(VEX3DBagRep& bag, VEX3DRep* figure) {
  // Keeps the mark from being picked; otherwise the mouse could find it instead of the element
  // below.
  figure->SetPickMode(1);
  figure->SetColor(VEXPalette::Crimson);
  bag.AddChild(figure);
}

void AddLink(VEX3DBagRep& bag, std::initializer_list<VEXMathPoint> points) {
  auto* link = new VEXKy3DPolylineRep(points.begin(), static_cast<int>(points.size()), 0);
  link->SetLineType(VEXLineType::Dotted);
  Add(bag, link);
}

/// A vertex has a circle round it, an edge a square, anything else a cross.
void AddMarker(VEX3DBagRep& bag, const VEXMathPoint& at, VEXVertex* vertex, VEXEdge* edge) {
  if (vertex)
    bag.AddChild(VEXKyMakeScreenCircle(at));
  else
    Add(bag, new VEX3DPointRep(VEXMathPointf(at), edge ? VEXSymbolSquare : VEXSymbolCross));
}

// Joins the points along both directions of the grid. A grid of 3 rows and 4 columns gives 4 lines
// of 3 points and 3 lines of 4. With a single row, only the one line along it is made, as a line
// needs two points.
void AddLines(VEX3DBagRep& bag, const VEXMathGridOfPoints& grid, unsigned lineType) {
  const int rows = grid.GetNbRows(), columns = grid.GetNbColumns();
  const auto add = [&](int n, auto point) {
    std::vector<VEXMathPoint> points;
    for (int i = 0; i < n; ++i)
      points.push_back(point(i));
    auto* line = new VEXKy3DPolylineRep(points.data(), n, 0);
    line->SetLineType(lineType);
    Add(bag, line);
  };
  for (int column = 0; rows > 1 && column < columns; ++column)
    add(rows, [&](int i) { return grid(i, column); });
  for (int row = 0; columns > 1 && row < rows; ++row)
    add(columns, [&](int i) { return grid(row, i); });
}

} // namespace

int VEXKySniffer::DisplaySniffer(VEX3DRep* extra) {
  // The former marks have to go first, since DrawNet may destroy a net that they still show.
  HideSniffer();
  auto* bag = new VEX3DBagRep;
  if (extra)
    bag->AddChild(extra);
  if (!_operator.HasASolution() || !Draw(*bag)) {
    bag->Destroy();
    return 1;
  }
  _shown.Show(bag);
  return 0;
}

bool VEXKySniffer::Draw(VEX3DBagRep& bag) {
  // Only the wires can make the drawing fail. They come first, so a bag that is given up doesn't
  // contain the kept net yet.
  if (_dimensionAcquisition == 1 && !DrawWires(bag))
    return false;
  if (const VEXFace_var face = _operator.GetRemoteFace(); face && _operator.IsAnExtendedMode()) {
    auto* beyond = new VEXKy3DWireSurfaceRep(face->GetSurface(), nullptr, 0, 0, VEXKyWiresAlongLimits, nullptr);
    beyond->SetThickness(2);
    Add(bag, beyond);
  }
  DrawWay(bag);
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  if (settings && settings->GetAutoDetectCoordShowMode()) {
    VEXMathPoint found;
    VEXUnicodeString text;
    // Position 3 is the point on the support, so the text gives the final point and not the place
    // of the mouse.
    _operator.GetPosition(found, 3);
    GetCoordInString(found, text);
    const VEXMathDirection2D right(1, 0);
    Add(bag, new VEXKy3DAnnotationTextRep(found, text, VEXMiddleLeft, &right, 3, 0, 0));
  }
  if (settings && settings->GetAutoDetectSearchDressingMode()) {
    if (_operator.GetRemoteMode() == OnControlPoint)
      DrawNet(bag);
    else if (_operator.GetRemoteMode() == OnPatchBorder && _dimensionAcquisition == 0)
      DrawPatchBorder(bag);
  }
  return true;
}

/// From the mouse to the element, and from there to the support.
void VEXKySniffer::DrawWay(VEX3DBagRep& bag) const {
  VEXMathPoint mouse, element, support;
  _operator.GetPosition(mouse, 1);
  _operator.GetPosition(element, 2);
  _operator.GetPosition(support, 3);
  // Points less than 1 apart count as the same place. With the mouse at (0, 0, 0), the element at
  // (5, 0, 0) and the support at (5, 0.5, 0), there is one link and an arrow from mouse to
  // element, and none to the support.
  const auto areApart = [](const VEXMathPoint& a, const VEXMathPoint& b) { return a.DistanceTo(b) >= 1; };
  const bool isSnapped = areApart(mouse, element), isRelated = areApart(element, support);
  if (isSnapped && isRelated)
    AddLink(bag, {mouse, element, support});
  else if (isRelated)
    AddLink(bag, {element, support});
  else if (isSnapped)
    AddLink(bag, {mouse, element});
  if (isSnapped)
    Add(bag, new VEXKy3DArrowRep(VEXMathPointf(mouse), VEXMathPointf(element)));
  // Both markers are drawn even where the two places coincide, as each tells what kind of cell its
  // own point is on.
  AddMarker(bag, element, _operator.GetRemoteVertex(), _operator.GetRemoteEdge());
  AddMarker(bag, support, _operator.GetReferenceVertex(), _operator.GetReferenceEdge());
  if (const auto* line = dynamic_cast<const VEXLine*>(_operator.GetSupport())) {
    // A line has no ends, so a long piece to both sides of its origin stands for it.
    constexpr double far = 100000;
    const VEXMathLine way = line->GetMathLine();
    const VEXMathPoint ends[] = {way.GetOrigin() + way.GetDirection() * far,
                                 way.GetOrigin() - way.GetDirection() * far};
    Add(bag, new VEXKy3DPolylineRep(ends, 2, 0));
  }
}

// Takes the edges of the body made on the fly; without one, the reference edge, or else the remote
// edge. If there is neither, a null cell enters the list and the answer is false. One edge without
// a curve or limits likewise refuses the whole drawing.
bool VEXKySniffer::DrawWires(VEX3DBagRep& bag) const {
  VEXListPtrVEXCell edges;
  const VEXEdge_var reference = _operator.GetReferenceEdge(), remote = _operator.GetRemoteEdge();
  if (const VEXBody_var made = _operator.GetOnTheFlyBody())
    made->GetAllCells(edges, 1);
  else
    edges.Append(reference ? reference : remote);
  for (VEXCell* cell : edges) {
    auto* edge = dynamic_cast<VEXEdge*>(cell);
    VEXCurve* curve = edge ? GetFirstCurve(edge) : nullptr;
    VEXCrvParam start, end;
    if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
      return false;
    auto* wire = new VEXKy3DPolylineRep(curve, VEXCrvLimits(start, end), 50, 0);
    wire->SetThickness(3);
    if (IsAKindOfIsopar(edge))
      wire->SetLineType(VEXLineType::Dotted);
    Add(bag, wire);
  }
  return true;
}

void VEXKySniffer::DrawNet(VEX3DBagRep& bag) {
  const VEXEdge_var edge = _operator.GetRemoteEdge();
  const VEXFace_var face = _operator.GetRemoteFace();
  // An edge takes precedence over a face, and then the net is that of its first curve.
  VEXGeometry* geometry = edge ? static_cast<VEXGeometry*>(GetFirstCurve(edge)) : face ? face->GetSurface() : nullptr;
  if (!geometry)
    return;
  // The net is made anew for another geometry, or for the same one after a change, which its
  // change count reveals.
  if (_net.of != geometry || _net.at != geometry->GetChangeCount()) {
    if (_net.lines)
      _net.lines->Destroy();
    _net = {geometry, geometry->GetChangeCount(), new VEX3DBagRep};
    // GetControlPoints hands over this array along with the grid, so it is released here although
    // the drawing doesn't use it.
    VEXSurParam* parameters = nullptr;
    const std::unique_ptr<VEXMathGridOfPoints> grid(GetControlPoints(geometry, parameters));
    delete[] parameters;
    auto* lines = new VEX3DBagRep;
    if (grid)
      AddLines(*lines, *grid, dynamic_cast<VEXPNurbs*>(geometry) ? VEXLineType::Dotted : VEXLineType::Solid);
    // The inner bag is added even if there is no grid. Thus child 0 exists below, and a geometry
    // without control points isn't asked again on the next move.
    _net.lines->AddChild(lines);
  }
  bag.AddChild(_net.lines->GetChild(0));
}

/// The parameter line on which the point lies, from one end of the surface to the other.
void VEXKySniffer::DrawPatchBorder(VEX3DBagRep& bag) const {
  const VEXBody_var made = _operator.GetOnTheFlyBody();
  const auto* point = dynamic_cast<VEXPointOnSurface*>(made ? GetPointFromBody(made) : nullptr);
  if (!point || !_operator.GetRemoteFace())
    return;
  VEXSurface* surface = point->GetSurface();
  const VEXSurParam at = point->GetParam();
  // With 1 the line keeps U and runs along V, with 2 the reverse; other answers draw nothing. For
  // U from 0 to 10, V from 0 to 4 and a point at (5, 2), 1 gives (5, 0) to (5, 4), and 2 gives (0,
  // 2) to (10, 2).
  const int border = GetInfoPositionOnSegment(surface, at);
  if (border != 1 && border != 2)
    return;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double lowU, lowV, highU, highV;
  limits.GetExtremities(lowU, lowV, highU, highV);
  const VEXSurParam from = border == 1 ? surface->CreateParam(at.GetU(), lowV) : surface->CreateParam(lowU, at.GetV());
  const VEXSurParam to = border == 1 ? surface->CreateParam(at.GetU(), highV) : surface->CreateParam(highU, at.GetV());
  auto* line = new VEXKy3DPolylineRep(surface, from, to, nullptr, 30, 0);
  line->SetLineType(VEXLineType::Dotted);
  Add(bag, line);
}
