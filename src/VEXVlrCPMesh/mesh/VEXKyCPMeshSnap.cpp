// A whole row or column is put onto targets, one for each of its points.

#include "VEX3DPointRep.h"
#include "VEXCommandSelector.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKyCPMesh.h"
#include "VEXLineType.h"
#include "VEXPalette.h"
#include "VEXScopeExit.h"

namespace {

// Squares are compared with the squared tolerance, so no root is needed.
bool IsFar(const VEXMathPoint& a, const VEXMathPoint& b) {
  return a.SquareDistanceTo(b) > VEXGetDefaultTolerance().GetSquaredLengthTolerance();
}

void DrawLine(VEX3DBagRep* bag, const std::vector<VEXMathPoint>& points) {
  for (const VEXMathPoint& point : points) {
    auto* mark = new VEX3DPointRep(VEXMathPointf(point), VEXSymbolType(4));
    mark->SetColor(VEXPalette::Highlight);
    bag->AddChild(mark);
  }
  auto* line = new VEXKy3DPolylineRep(points.data(), static_cast<int>(points.size()), 0);
  line->SetColor(VEXPalette::Highlight);
  bag->AddChild(line);
}

} // namespace

bool VEXKyCPMesh::IsLineSnapped() const {
  VEXKySelManipulatorType type = VEXKySelManipulatorNone;
  GetManipulatorSelType(type);
  // Exactly one frozen index must be negative. With none it is a point, with two there is no line,
  // and the callers leave both cases to the base class.
  return type == VEXKySelManipulatorLine && (_frozenRow < 0) != (_frozenColumn < 0);
}

std::vector<VEXMathPoint> VEXKyCPMesh::GetLineToSnap() const {
  std::vector<VEXMathPoint> line;
  const bool isRow = _frozenColumn < 0;
  const int count = isRow ? _grid.GetNbColumns() : _grid.GetNbRows();
  // Indices outside the grid are left out, so a frozen line that no longer exists gives an empty
  // result, which has no targets either.
  for (int i = 0; i < count; ++i)
    if (const int row = isRow ? _frozenRow : i, column = isRow ? i : _frozenColumn; IsInGrid(row, column))
      line.push_back(_grid(row, column));
  return line;
}

std::vector<VEXMathPoint> VEXKyCPMesh::GetTargetsOf(const std::vector<VEXMathPoint>& line) const {
  // Targets are matched by position in the list, so another number of them counts as having none,
  // and nothing is moved.
  if (!_snapTargets || line.empty() || _snapTargetCount != static_cast<int>(line.size()))
    return {};
  std::vector<VEXMathPoint> targets(_snapTargets, _snapTargets + _snapTargetCount);
  const double sameWay = line.front().SquareDistanceTo(targets.front());
  const double otherWay = line.front().SquareDistanceTo(targets.back());
  // The closest pair of ends around the target nearest to the line's start decides. For a line
  // from 0 to 10 and targets from 12 to 20, the start is nearer to 12 than to 20, but the line's
  // end is nearer still, so the targets are reversed: 10 goes to 12 and 0 to 20.
  const bool isReversed = (otherWay < sameWay && line.back().SquareDistanceTo(targets.back()) > otherWay) ||
                          (sameWay < otherWay && line.back().SquareDistanceTo(targets.front()) < sameWay);
  if (isReversed)
    std::reverse(targets.begin(), targets.end());
  return targets;
}

HRESULT VEXKyCPMesh::ComputeSnap() {
  if (!IsLineSnapped())
    return VEXKySetOfPTs::ComputeSnap();
  const std::vector<VEXMathPoint> line = GetLineToSnap(), targets = GetTargetsOf(line);
  if (targets.empty())
    return E_FAIL;
  // The changes gather in a copy that is set in one go. Points already within tolerance of their
  // targets keep their exact coordinates.
  VEXMathGridOfPoints grid = _grid;
  for (int i = 0; i < static_cast<int>(line.size()); ++i)
    if (IsFar(line[i], targets[i]))
      grid.SetPoint(_frozenColumn < 0 ? _frozenRow : i, _frozenColumn < 0 ? i : _frozenColumn, targets[i]);
  SetPosition(grid);
  // The flag stands while both notifications are handled, and the scope exit lowers it on every
  // way out, an exception included.
  _isPuttingLine = true;
  const VEXScopeExit done([this] { _isPuttingLine = false; });
  SendNotification(GetFather(), _modifyNotification);
  if (VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance())
    SendNotification(selector, _endNotification);
  return S_OK;
}

HRESULT VEXKyCPMesh::CreateHighlightSnapRep(VEX3DRep*& rep) {
  VEXKySelManipulatorType type = VEXKySelManipulatorNone;
  GetManipulatorSelType(type);
  VEXMathPoint* stored = nullptr;
  int count = 0;
  if (type != VEXKySelManipulatorLine || FAILED(GetSelPosition(stored, count)))
    return VEXKySetOfPTs::CreateHighlightSnapRep(rep);
  // The points are copied before the array is freed, as it came from malloc and not from new.
  const std::vector<VEXMathPoint> points(stored, stored + count);
  std::free(stored);
  auto* bag = new VEX3DBagRep;
  DrawLine(bag, points);
  rep = bag;
  return S_OK;
}

HRESULT VEXKyCPMesh::CreateSelectSnapRep(VEX3DRep*& rep) {
  if (!IsLineSnapped())
    return VEXKySetOfPTs::CreateSelectSnapRep(rep);
  const std::vector<VEXMathPoint> line = GetLineToSnap(), targets = GetTargetsOf(line);
  if (line.empty())
    return E_FAIL;
  auto* bag = new VEX3DBagRep;
  // The bag is handed out before the targets are looked at, so a line without usable targets is
  // still shown, alone.
  rep = bag;
  DrawLine(bag, line);
  if (targets.empty())
    return S_OK;
  DrawLine(bag, targets);
  for (std::size_t i = 0; i < line.size(); ++i) {
    // Only points that would really move get a dotted way. Reading both lists with one index is
    // possible because GetTargetsOf returns as many targets as the line has points.
    if (!IsFar(line[i], targets[i]))
      continue;
    const VEXMathPoint ends[] = {line[i], targets[i]};
    auto* way = new VEXKy3DPolylineRep(ends, 2, 0);
    way->SetColor(VEXPalette::Indigo);
    way->SetLineType(VEXLineType::Dotted);
    way->SetThickness(1);
    bag->AddChild(way);
  }
  return S_OK;
}
