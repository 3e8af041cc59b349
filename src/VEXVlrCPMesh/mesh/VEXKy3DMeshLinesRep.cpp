/*
 * Shows the rows or columns of a net as polylines and lets them be picked through small zones.
 * Each change goes through Update, which makes the number of children fit, has UpdateLine redraw
 * the lines that moved, and hands out the colour again. Children alternate, line at 2 * n and its
 * zones at 2 * n + 1, and lookup, highlighting and picking rely on that order. When picking,
 * DrawShading first asks each bag for a zone right under the mouse and draws the other near ones
 * only if there was none.
 */
#include "VEXKy3DMeshLinesRep.h"

#include "VEXKy3DPolylineRep.h"
#include "VEXKyCPLine.h"
#include "VEXKyGeometryReading.h"
#include "VEXKyHiddenAreaRep.h"
#include "VEXKyLightOff.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyRunsOfReps.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

namespace {

constexpr int pointsPerSegment = 100; // on a surface

void DrawThrough(const std::vector<VEXMathPoint>& points, VEXSurface* surface, VEXKy3DPolylineRep& line) {
  const int n = static_cast<int>(points.size());
  // Without a surface, or when the run on it fails, the line goes straight from point to point.
  if (!surface || !VEXXHContext::Run([&] { line.Modify(surface, points.data(), n, nullptr, pointsPerSegment); }))
    line.Modify(points.data(), n);
}

/// The zones of a line. Nobody sees them, and they are many: only picks go through them.
class Zones : public VEXClass<Zones, VEX3DBagRep> {
public:
  void DrawShading(VEXRender& render, int) override {
    if (!render.IsPicking() || !IsSeenBy(render))
      return;
    const auto [near, isAimedAt] = _runs.FindUnderMouse(*this, GetNbChildren(), render);
    _isAimedAt = isAimedAt;
    if (isAimedAt)
      render.DrawRep(GetChild(near.front()));
    else if (!_isAimedAtOnly)
      for (const int i : near)
        render.DrawRep(GetChild(i));
  }
  /// Draws one that lies right under the mouse; false when there is none.
  bool DrawAimedAt(VEXRender& render) {
    // Cleared first, because DrawShading may return early or not be reached, and an old answer
    // would then count as a hit.
    _isAimedAt = false;
    _isAimedAtOnly = true;
    render.DrawRep(this);
    _isAimedAtOnly = false;
    return _isAimedAt;
  }
  void FitNumber(int number);
  void HaveMoved() { _runs.Forget(); }

private:
  VEXKyRunsOfReps _runs;
  bool _isAimedAt = false, _isAimedAtOnly = false;
};

void Zones::FitNumber(int number) {
  // Takes zones off the end, so those that stay keep their numbers.
  while (GetNbChildren() > number)
    GetChild(GetNbChildren() - 1)->Destroy();
  while (GetNbChildren() < number)
    AddChild(new VEXKyHiddenAreaRep);
}

/// A third of the way from one end of a segment to the other.
void MoveZone(VEXRep* rep, const VEXMathPoint& near, const VEXMathPoint& far, const VEXSurface* surface, float radius,
              bool isOverLabels) {
  auto* zone = dynamic_cast<VEXKyHiddenAreaRep*>(rep);
  if (!zone)
    return;
  // Starts at the near end, so the centre has a value before ComputePosition is called.
  VEXMathPoint centre = near;
  ComputePosition(surface, near, far, 1 / 3., 1 / 3., centre);
  zone->Modify(centre, radius, isOverLabels);
  VEX3DBoundingSphere around(VEXMathPointf(centre), 0, radius); // thousands lie side by side: only few may be asked
  around.SetState(2);
  zone->SetBoundingElement(around);
}

} // namespace

VEXKy3DMeshLinesRep::VEXKy3DMeshLinesRep(const VEXMathGridOfPoints& grid, int direction, float radius,
                                         unsigned char isSnapRep)
    : _radius(radius), _grid(grid), _direction(direction), _isSnapRep(isSnapRep) {
  SetInheritanceMode(Colour | Thickness | LineType);
  Update(nullptr);
}

void VEXKy3DMeshLinesRep::Modify(const VEXMathGridOfPoints& grid, int direction) {
  const VEXMathGridOfPoints before = std::exchange(_grid, grid);
  // The old grid can be compared point by point only if direction and size are unchanged;
  // otherwise everything is updated.
  const bool isSameNet =
      direction == _direction && before.GetNbRows() == grid.GetNbRows() && before.GetNbColumns() == grid.GetNbColumns();
  _direction = direction;
  Update(isSameNet ? &before : nullptr);
}

void VEXKy3DMeshLinesRep::SetSpec(const VEXISpecObject_var& feature) {
  _feature = feature;
  Update(nullptr);
}

void VEXKy3DMeshLinesRep::SetGeometry(VEXGeometry* geometry) {
  _geometry = geometry;
  Update(nullptr);
}

/// Only what has moved since is touched; null: everything.
void VEXKy3DMeshLinesRep::Update(const VEXMathGridOfPoints* before) {
  const VEXKyGeometryReading reading(_feature, false);
  auto* surface = dynamic_cast<VEXSurface*>(_feature ? reading.geometry : static_cast<VEXGeometry*>(_geometry));
  if (surface)
    before = nullptr; // it may have changed as well
  const bool hasLines = !_grid.IsEmpty() && (_direction == 0 || _direction == 1);
  const int lines = hasLines ? VEXKyCPLine::GetNumber(_grid, _direction + 1) : 0;
  // Four rows need 8 children. With a fifth row 8 is not 10, so all are destroyed and added anew,
  // and new children need all their points.
  if (GetNbChildren() != 2 * lines) {
    while (GetNbChildren() > 0)
      GetChild(GetNbChildren() - 1)->Destroy();
    before = nullptr;
  }
  for (int line = 0; line < lines; ++line) {
    if (GetNbChildren() == 2 * line)
      AddLine();
    UpdateLine(line, surface, before);
  }
  unsigned r, g, b, a;
  GetColorRGBA(r, g, b, a);
  // New children have no colour of their own yet. This also replaces colours set from outside
  // since the last update.
  SetColorOfPoints(r, g, b, a);
}

void VEXKy3DMeshLinesRep::AddLine() {
  auto* line = new VEXKy3DPolylineRep(static_cast<const VEXMathPoint*>(nullptr), 0, 0);
  if (_direction == 0)
    line->SetPickMode(_isSnapRep != 1 && _radius != 0);
  // The line has to come before its zones, as the even and odd numbers tell them apart. Columns
  // keep the pick mode the polyline starts with.
  AddChild(line);
  AddChild(new Zones);
}

void VEXKy3DMeshLinesRep::UpdateLine(int number, VEXSurface* surface, const VEXMathGridOfPoints* before) {
  auto* seen = dynamic_cast<VEXKy3DPolylineRep*>(GetChild(2 * number));
  auto* zones = dynamic_cast<Zones*>(GetChild(2 * number + 1));
  if (!seen || !zones)
    return;
  const VEXKyCPLine line{_direction + 1, number};
  const int last = line.GetLength(_grid) - 1;
  std::vector<VEXMathPoint> points;
  std::vector<bool> isMoved;
  for (int i = 0; i <= last; ++i) {
    points.push_back(line.At(_grid, i));
    // Without an old grid each point counts as moved.
    isMoved.push_back(!before || line.At(*before, i) != points[i]);
  }
  // Leaves the line and the runs kept for its zones alone when nothing in it has changed.
  if (std::find(isMoved.begin(), isMoved.end(), true) == isMoved.end())
    return;
  DrawThrough(points, surface, *seen);
  zones->FitNumber(2 * last);
  // Runs found for the old positions no longer hold.
  zones->HaveMoved();
  // Segment i owns zones 2 * i near its start and 2 * i + 1 near its end. If only point 2 of 5 has
  // moved, segments 1 and 2 are touched, that is zones 2 to 5 of 8.
  for (int i = 0; i < last; ++i)
    if (isMoved[i] || isMoved[i + 1]) {
      MoveZone(zones->GetChild(2 * i), points[i], points[i + 1], surface, _radius, _isOverLabels);
      MoveZone(zones->GetChild(2 * i + 1), points[i + 1], points[i], surface, _radius, _isOverLabels);
    }
  // Read after the line has been redrawn. The zones reach beyond it by their radius, which is
  // given separately, as in MoveZone.
  const VEX3DBoundingSphere& around = seen->GetBoundingElement();
  zones->SetBoundingElement({around.GetCenter(), around.GetRadius(), _radius});
}

void VEXKy3DMeshLinesRep::SetOverLabels(bool on) {
  // Each zone keeps its own copy of the flag, so a change has to reach all of them, moved or not.
  if (std::exchange(_isOverLabels, on) != on)
    Update(nullptr);
}

void VEXKy3DMeshLinesRep::HighlightLine(int line, unsigned char on) {
  if (line < 0)
    return;
  // Only the visible line is highlighted, not the bag of zones after it.
  if (VEXRep* seen = GetChild(2 * line))
    seen->SetHighlightMode(on != 0, 0);
}

void VEXKy3DMeshLinesRep::SetColorOfPoints(unsigned r, unsigned g, unsigned b, unsigned a) {
  for (int k = 0; k < GetNbChildren(); ++k) {
    GetChild(k)->SetColor(VEXPalette::ByParts);
    GetChild(k)->SetColorRGBA(r, g, b, a);
  }
}

/// All zones lead to the same net: where one lies right under the mouse, the others don't count.
void VEXKy3DMeshLinesRep::DrawShading(VEXRender& render, int second) {
  const VEXKyLightOff lightOff(render);
  if (!render.IsPicking())
    return VEXClass::DrawShading(render, second);
  if (!IsSeenBy(render))
    return;
  bool isAimedAt = false;
  for (int k = 0; k < GetNbChildren(); ++k)
    if (auto* zones = dynamic_cast<Zones*>(GetChild(k)))
      isAimedAt |= zones->DrawAimedAt(render);
    else
      render.DrawRep(GetChild(k));
  // Odd numbers are the bags of zones. This second pass draws all zones near the mouse, now that
  // none has been hit directly.
  for (int k = 1; !isAimedAt && k < GetNbChildren(); k += 2)
    render.DrawRep(GetChild(k));
}
