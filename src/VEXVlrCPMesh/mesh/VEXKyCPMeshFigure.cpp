// What is seen of a mesh: its points, and the lines between them in either direction.

#include "VEXKyCPMesh.h"
#include "VEXKyTopologyServices.h"
#include "VEXPalette.h"

namespace {

constexpr float zoneOfLine = 13; // radius in millimetres around the ends of its segments

// The look of the lines of one direction, as read from the user's settings.
struct LineLook {
  unsigned type, thickness, rgb[3];
};

// Direction 0 stands for the lines along V, one for each row, and takes the V settings; direction
// 1 takes the U settings.
LineLook LookOfMesh(VEXKyGlobalUserSettings& settings, int direction) {
  LineLook look{};
  if (direction == 0)
    look = {settings.GetMeshVLineType(), settings.GetMeshVThickness(), {}}, settings.GetMeshVColor(look.rgb);
  else
    look = {settings.GetMeshULineType(), settings.GetMeshUThickness(), {}}, settings.GetMeshUColor(look.rgb);
  return look;
}

// Works as LookOfMesh does, but with the settings for the mesh of a face.
LineLook LookOfFace(VEXKyGlobalUserSettings& settings, int direction) {
  LineLook look{};
  if (direction == 0)
    look = {settings.GetFaceMVLineType(), settings.GetFaceMVThickness(), {}}, settings.GetFaceMVColor(look.rgb);
  else
    look = {settings.GetFaceMULineType(), settings.GetFaceMUThickness(), {}}, settings.GetFaceMUColor(look.rgb);
  return look;
}

void Paint(VEXKy3DMeshLinesRep& lines, const LineLook& look) {
  lines.SetLineType(look.type);
  lines.SetThickness(look.thickness);
  lines.SetColor(VEXPalette::ByParts);
  lines.SetColorRGBA(look.rgb[0], look.rgb[1], look.rgb[2]);
  lines.SetColorOfPoints(look.rgb[0], look.rgb[1], look.rgb[2]);
}

void PaintPoints(VEXKy3DGridRep& points, VEXKyGlobalUserSettings& settings) {
  const unsigned type = settings.GetMeshPointType();
  // Types 1 and 3 to 9 are used as they are. Anything else, such as 2 or 10, becomes symbol 0 with
  // a fixed cross length.
  if (type == 1 || (type >= 3 && type <= 9)) {
    points.SetSymbolType(static_cast<VEXSymbolType>(type));
  } else {
    points.SetSymbolType(static_cast<VEXSymbolType>(0));
    points.SetFixedMode(1);
    points.SetCrossLength(10);
  }
  unsigned rgb[3];
  settings.GetMeshPointColor(rgb);
  points.SetColor(VEXPalette::ByParts);
  points.SetColorRGBA(rgb[0], rgb[1], rgb[2]);
}

} // namespace

HRESULT VEXKyCPMesh::CreateMainRep(const VEXMathGridOfPoints& grid, VEX3DRep*& rep) {
  VEX3DRep* points = nullptr;
  // The base builds the points first; if it fails, neither rep nor _lines is touched.
  if (const HRESULT result = VEXKySetOfPTs::CreateMainRep(grid, points); FAILED(result))
    return result;
  auto* bag = new VEX3DBagRep;
  for (const int direction : {0, 1}) {
    // A reference into _lines, so the mesh keeps a pointer to each figure it puts in the bag. The
    // pointers are of use only as long as the main figure lives.
    VEXKy3DMeshLinesRep*& lines = _lines[direction];
    lines = new VEXKy3DMeshLinesRep(grid, direction, zoneOfLine, _withSnapRep);
    lines->SetColor(VEXPalette::Green);
    if (_Settings)
      Paint(*lines, LookOfMesh(*_Settings, direction));
    bag->AddChild(lines);
  }
  if (_Settings) {
    PaintPoints(*_gridRep, *_Settings);
    // The points were built before they were painted, so they are given the grid once more with
    // their new symbol.
    _gridRep->Modify(grid);
  }
  bag->AddChild(points);
  rep = bag;
  // New figures know nothing of a filter chosen earlier, so it is applied again.
  return SetManipulationFilter(_filter);
}

HRESULT VEXKyCPMesh::ModifyMainRep(const VEXMathGridOfPoints& grid) {
  // There are no lines before the main figure is built or after cleaning.
  for (const int direction : {0, 1})
    if (_lines[direction])
      _lines[direction]->Modify(grid, direction);
  return VEXKySetOfPTs::ModifyMainRep(grid);
}

/// A curve keeps its colours, and so does what is no more than a plain shape.
HRESULT VEXKyCPMesh::UpdateColorFromSupport() {
  const auto body = VEXBody_var::Take(GetBodyFromSpec(_supportFeature));
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells, body->GetDimension());
  // The order of the tests matters: without a body the list is empty, so the last test never
  // reaches a null body.
  if (cells.Size() == 0 || !_Settings || !_lines[0] || !_lines[1] || IsABasicBody(body, body->GetDimension()))
    return E_FAIL;
  for (const int direction : {0, 1})
    Paint(*_lines[direction], LookOfFace(*_Settings, direction));
  return S_OK;
}

HRESULT VEXKyCPMesh::SetManipulationFilter(int filter) {
  _filter = static_cast<VEXKyManipulationFilter>(filter);
  // A filter outside this range is stored all the same, but leaves the lowlighting as it was.
  if (filter >= VEXKyPointsAndMeshLines && filter <= VEXKyMeshLinesOnly) {
    for (VEXKy3DMeshLinesRep* lines : _lines)
      if (lines) {
        // What cannot be picked is dimmed: the lines when only points count, the points when only
        // lines do. With any other filter in the range both stay bright.
        lines->SetLowlightMode(filter == VEXKyPointsOnly);
        lines->SetOverLabels(filter != VEXKyPointsOnly);
      }
    if (_gridRep)
      _gridRep->SetLowlightMode(filter == VEXKyMeshLinesOnly);
  }
  // Both modes of the handle are reset at each call, whatever the filter.
  SetPTShowMode(0);
  SetPTFreezeMode(0);
  return S_OK;
}

// Succeeds even before a figure exists; the filter is then VEXKyPointsOnly unless another was set.
HRESULT VEXKyCPMesh::GetGridForRemoteComputation(VEXMathGridOfPoints& grid, VEXKyManipulationFilter& filter) {
  grid = _grid;
  filter = _filter;
  return S_OK;
}
