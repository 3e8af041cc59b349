#include <cmath>
#include <cstdlib>
#include <limits>
#include <optional>
#include <vector>

#include "VEXKyManipulationFunctions.h"
#include "VEXKyPartPlacement.h"
#include "VEXViewer.h"

namespace {

/// A mesh point as the search sees it: where it appears in the plane, and how far behind it lies, 1 being in it and 0
/// behind the eye.
struct Place {
  VEXMathPoint inPlane;
  double depth = 1;
};

/// The part of a segment that is in view, from 0 at its first end to 1 at the other.
struct Range {
  double low = 0, high = 1;
};

/// The current view on the edited part. Without one, all is in view.
class View {
public:
  View() {
    const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
    if (!viewer || !viewer->GetMain3DViewpoint())
      return;
    const VEX3DViewpoint& viewpoint = *viewer->GetMain3DViewpoint();
    const VEXKyPartPlacement part = VEXKyPartPlacement::GetCurrent();
    viewer->GetGraphicSize(_width, _height);
    _projector = viewpoint.GetProjector(_width, _height, viewer->GetMMInSupportUnit()).Under(part.GetTransformation());
    if (_projector->IsPerspective())
      _eye = part.ToPart(VEXMathPoint(viewpoint.GetOrigin()));
    _sight = part.ToPart(VEXMathDirection(viewpoint.GetSightDirection()));
    _up = part.ToPart(VEXMathDirection(viewpoint.GetUpDirection()));
    _stretch = viewpoint.GetStretchRatio();
  }

  /// Lengths in the plane are as they are seen then.
  VEXMathPoint Stretch(const VEXMathPoint& point, const VEXMathPoint& origin) const {
    return Stretch(point, origin, _stretch);
  }

  /// Around a point; 0 without a view.
  double GetPixelLength(const VEXMathPoint& point) const {
    return _projector ? _projector->GetPixelLength(_projector->ToPixel(point).z) : 0;
  }

  /// A plane behind the eye, and the mouse in it, are brought before it, where they look the same.
  void BringBeforeEye(VEXMathPoint& origin, VEXMathPoint& mouse) const {
    if (_eye && (mouse - *_eye) * _sight < 0)
      for (VEXMathPoint* point : {&origin, &mouse})
        *point = *_eye + (*_eye - *point);
  }

  Place Locate(const VEXMathPoint& point, const VEXMathPoint& origin, const VEXMathDirection& normal) const {
    Place place;
    if (_eye)
      place.depth = ((point - *_eye) * normal) / ((origin - *_eye) * normal);
    if (_eye && place.depth <= 0)
      return Place{.depth = 0};
    if (_eye && std::isfinite(place.depth)) {
      place.inPlane = *_eye + (point - *_eye) / place.depth;
    } else { // straight onto it, as without perspective
      place.inPlane = point - normal * ((point - origin) * normal);
      place.depth = 1;
    }
    return place;
  }

  /// Of a segment in the stretched plane. Few are so near to the mouse that they have to be looked at on the screen.
  std::optional<Range> Clip(const VEXMathPoint& from, const VEXMathPoint& to, const VEXMathPoint& origin) const {
    constexpr double samePixel = 1e-4;
    if (!_projector)
      return Range();
    const VEXMathPoint a = _projector->ToPixel(Stretch(from, origin, 1 / _stretch)),
                       b = _projector->ToPixel(Stretch(to, origin, 1 / _stretch));
    if (std::abs(a.x - b.x) < samePixel && std::abs(a.y - b.y) < samePixel)
      return std::nullopt; // seen from its end
    return IsInView(a) && IsInView(b) ? Range() : ClipAtBorders(a, b);
  }

private:
  VEXMathPoint Stretch(const VEXMathPoint& point, const VEXMathPoint& origin, double by) const {
    return by == 1 ? point : point + _up * ((by - 1) * ((point - origin) * _up));
  }
  bool IsInView(const VEXMathPoint& pixel) const {
    return GetWeight(pixel) > 0 && pixel.x >= 0 && pixel.x <= _width && pixel.y >= 0 && pixel.y <= _height;
  }
  /// Pixels times this change evenly along a line, behind the eye too.
  double GetWeight(const VEXMathPoint& pixel) const { return _projector->IsPerspective() ? pixel.z : 1; }

  std::optional<Range> ClipAtBorders(const VEXMathPoint& a, const VEXMathPoint& b) const {
    const double weightA = GetWeight(a), weightB = GetWeight(b);
    const double inside[][2] = {{a.x * weightA, b.x * weightB},
                                {(_width - a.x) * weightA, (_width - b.x) * weightB},
                                {a.y * weightA, b.y * weightB},
                                {(_height - a.y) * weightA, (_height - b.y) * weightB}};
    Range range;
    for (const auto& [atA, atB] : inside) {
      if (!(atA >= 0 || atB >= 0))
        return std::nullopt;
      if (atA < 0)
        range.low = std::max(range.low, atA / (atA - atB));
      else if (atB < 0)
        range.high = std::min(range.high, atA / (atA - atB));
    }
    return range.low <= range.high ? std::optional(range) : std::nullopt;
  }

  std::optional<VEXProjector> _projector;
  std::optional<VEXMathPoint> _eye; // of a perspective
  VEXMathDirection _sight;
  VEXMathVector _up;
  double _stretch = 1;
  float _width = 0, _height = 0;
};

/// The segment of a mesh that is nearest to the mouse so far.
struct Nearest {
  int row = -1, column = -1;
  bool runsAlongRow = false;
  double parameter = 0, visible = 0; // in the plane
  double depthOfStart = 1, depthOfEnd = 1;
  double squareDistance = std::numeric_limits<double>::infinity();
  double squareLimit = squareDistance, squareToEnd = squareDistance; // of what is as near; to the nearer end
};

class Search {
public:
  Search(const VEXMathPlane& plane, const VEXMathPoint& mouse, const VEXMathGridOfPoints& grid)
      : _mouse(mouse), _origin(plane.GetOrigin()), _rows(grid.GetNbRows()), _columns(grid.GetNbColumns()) {
    const VEXMathDirection normal = plane.GetNormal();
    _view.BringBeforeEye(_origin, _mouse);
    constexpr double asNear = 0.01; // pixels
    _asNear = asNear * _view.GetPixelLength(_mouse);
    const int count = _rows * _columns;
    const VEXMathPoint* points = grid.GetPointArray();
    _places.reserve(static_cast<std::size_t>(count));
    for (int i = 0; i < count; ++i) {
      _places.push_back(_view.Locate(points[i], _origin, normal));
      _places.back().inPlane = _view.Stretch(_places.back().inPlane, _origin);
    }
    _mouse = _view.Stretch(_mouse, _origin);
  }

  Nearest Run() {
    for (int row = 0; row < _rows; ++row)
      for (int column = 0; column + 1 < _columns; ++column)
        Try(row, column, true);
    for (int row = 0; row + 1 < _rows; ++row)
      for (int column = 0; column < _columns; ++column)
        Try(row, column, false);
    return _nearest;
  }

private:
  void Try(int row, int column, bool alongRow) {
    const Place* a =
        &_places[static_cast<std::size_t>(row) * static_cast<std::size_t>(_columns) + static_cast<std::size_t>(column)];
    const Place* b = a + (alongRow ? 1 : _columns);
    if (!a->depth || !b->depth)
      return;
    const VEXMathVector step = b->inPlane - a->inPlane, toMouse = _mouse - a->inPlane;
    const double square = step.SquareNorm(), foot = square > 0 ? toMouse * step / square : 0;
    const auto measure = [&](double parameter) { // to a point that lines share exactly the same from each of them
      return (parameter == 1 ? _mouse - b->inPlane : toMouse - step * parameter).SquareNorm();
    };
    if (!(measure(std::clamp(foot, 0., 1.)) <= _nearest.squareLimit))
      return; // nor is the part in view any nearer
    const std::optional<Range> range = _view.Clip(a->inPlane, b->inPlane, _origin);
    if (!range)
      return;
    const double parameter = std::clamp(foot, range->low, range->high), squareDistance = measure(parameter);
    const double distance = std::sqrt(squareDistance), squareToEnd = std::min(measure(0), measure(1));
    const bool isNearer = distance + _asNear < std::sqrt(_nearest.squareDistance);
    if (!isNearer &&
        (squareDistance > _nearest.squareLimit ||
         std::pair(squareToEnd, squareDistance) >= std::pair(_nearest.squareToEnd, _nearest.squareDistance)))
      return; // of lines that cross under the mouse, the one that ends there
    const double limit = distance + _asNear;
    _nearest = {row,      column,   alongRow,       parameter,     range->high - range->low,
                a->depth, b->depth, squareDistance, limit * limit, squareToEnd};
  }

  VEXMathPoint _mouse, _origin;
  double _asNear = 0;
  const int _rows, _columns;
  const View _view;
  std::vector<Place> _places;
  Nearest _nearest;
};

/// Along a line of the mesh: the nearer end of a segment and the other one.
template <class GetPoint>
HRESULT GetEnds(int segment, int size, GetPoint getPoint, VEXMathPoint& current, VEXMathPoint& other) {
  if (segment <= -size || segment >= size)
    return E_FAIL;
  getPoint(std::abs(segment), current);
  return getPoint(segment < 0 ? -segment - 1 : segment + 1, other) ? S_OK : E_FAIL;
}

} // namespace

HRESULT GetClosestPoint(const VEXMathPlane& plane, const VEXMathPoint& mouse, const VEXMathGridOfPoints& grid,
                        VEXMathPoint& closest, int& row, int& column, double& squareDistance,
                        VEXKyManipulationFilter filter, int* segmentRow, int* segmentColumn, unsigned char) {
  const Nearest found = Search(plane, mouse, grid).Run();
  if (found.row < 0)
    return E_FAIL;
  const bool alongRow = found.runsAlongRow, isFirstNearer = found.parameter <= 0.5;
  const int endRow = found.row + !alongRow, endColumn = found.column + alongRow;
  const VEXMathPoint start = grid(found.row, found.column), end = grid(endRow, endColumn);
  const double toStart = found.parameter * found.depthOfStart, toEnd = (1 - found.parameter) * found.depthOfEnd;
  closest = start + (end - start) * (toStart / (toStart + toEnd)); // the farther half of a line looks shorter

  constexpr double partOfPoint = 0.125; // of what is seen of the segment, at each end
  const bool isLine = filter == VEXKyPointsAndMeshLines
                          ? std::min(found.parameter, 1 - found.parameter) > found.visible * partOfPoint
                          : filter == VEXKyMeshLinesOnly;
  if (isLine) {
    row = alongRow ? found.row : -1;
    column = alongRow ? -1 : found.column;
    if (segmentRow)
      *segmentRow = isFirstNearer || alongRow ? found.row : -endRow;
    if (segmentColumn)
      *segmentColumn = isFirstNearer || !alongRow ? found.column : -endColumn;
  } else {
    row = isFirstNearer ? found.row : endRow;
    column = isFirstNearer ? found.column : endColumn;
    closest = isFirstNearer ? start : end;
  }
  squareDistance = closest.SquareDistanceTo(mouse);
  return S_OK;
}

HRESULT GetCurrentAndOtherPoint(const VEXMathGridOfPoints& grid, int& row, int& column, int segmentRow,
                                int segmentColumn, VEXMathPoint& current, VEXMathPoint& other, unsigned char& isPoint) {
  isPoint = 0;
  const bool isInRows = row >= 0 && row < grid.GetNbRows(), isInColumns = column >= 0 && column < grid.GetNbColumns();
  if (isInRows && isInColumns) {
    current = grid(row, column);
    isPoint = 1;
    return S_OK;
  }
  if (isInRows && column < 0)
    return GetEnds(
        segmentColumn, grid.GetNbColumns(), [&](int i, VEXMathPoint& point) { return grid.GetPoint(row, i, point); },
        current, other);
  if (isInColumns && row < 0)
    return GetEnds(
        segmentRow, grid.GetNbRows(), [&](int i, VEXMathPoint& point) { return grid.GetPoint(i, column, point); },
        current, other);
  return E_FAIL;
}
