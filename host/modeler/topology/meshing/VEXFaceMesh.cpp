#include "VEXFaceMesh.h"

#include <algorithm>
#include <cmath>

#include "VEXEdgeMesh.h"
#include "VEXFaceLines.h"
#include "VEXKernel.h"
#include "VEXSurfaceGrid.h"
#include "VEXTriangulation.h"

namespace {

/// A border of a face, in the order of its loops.
struct Passage {
  VEXEdge* edge;
  short orientation; // as the loop has it
  bool isForwards;   // along the edge's geometry
  std::shared_ptr<const VEXCurveMesh> mesh;
};

/// Lays the grid of parameter lines over the surface and cuts it at the borders. Cells that no border touches are two
/// triangles, the others are divided each by itself; on the lines between them all have the same points.
class Cutting {
public:
  Cutting(const VEXFace& face, const VEXFaceLines& lines)
      : _face(face), _surface(VEXKernelSurface(face.GetSurface(&_sense))), _lines(lines),
        _columns(static_cast<int>(lines.v.size())), _cellsInRow(static_cast<int>(lines.u.size()) - 1),
        _turns(lines.u.size() * lines.v.size()) {
    VEXMathGridOfPoints points;
    VEXMathGridOfVectors normals;
    face.GetSurface()->EvalGrid(lines.u, lines.v, &points, &normals);
    const std::size_t count = lines.u.size() * lines.v.size();
    _mesh.points.assign(points.GetPointArray(), points.GetPointArray() + count);
    _normals.assign(normals.GetVectorArray(), normals.GetVectorArray() + count);
    _mesh.params.reserve(count);
    for (const double u : lines.u)
      for (const double v : lines.v)
        _mesh.params.emplace_back(u, v);
    MeasureCells();
  }

  void AddLoop(const std::vector<Passage>& loop);
  VEXFaceMesh Run();

private:
  /// Against the lines of each parameter: twice the number of a line, or one more when it lies behind that line.
  struct Place {
    int u, v;
  };
  struct Mark { // of a point in a cell
    int cell, point;
  };
  struct Piece { // of a border in a cell
    int cell, from, to;
  };

  Handle(Geom2d_Curve) CurveOf(const Passage&) const;
  int At(int i, int j) const { return i * _columns + j; }
  void MeasureCells();
  static int PlaceOn(const std::vector<double>& lines, double near, double t);
  Place PlaceOf(const VEXMathPoint2D& uv) const {
    return {PlaceOn(_lines.u, _lines.nearU, uv.x), PlaceOn(_lines.v, _lines.nearV, uv.y)};
  }
  Place PlaceOf(int point) const;
  int AddPoint(const VEXMathPoint&, const VEXMathPoint2D& uv, const Place&);
  void MarkIn(int i, int j, int point);
  void Join(int from, int to);
  void Split(int from, int to);
  void AddTriangle(int a, int b, int c);
  bool Divide(int i, int j, bool isInside, std::size_t& mark, std::size_t& piece);
  int Known(int point) const;
  void MendNormals();
  void Tidy();

  const VEXFace& _face;
  short _sense = 1;
  Handle(Geom_Surface) _surface;
  const VEXFaceLines& _lines;
  int _columns, _cellsInRow;
  std::int64_t _width = VEXTriangulation::Finest, _height = VEXTriangulation::Finest; // of a cell, as it is divided
  VEXFaceMesh _mesh; // first the points of the grid, row by row
  std::vector<VEXMathVector> _normals;
  std::vector<Place> _places; // of the others
  std::vector<char> _turns;   // whether the border runs upwards from a point of the grid
  std::vector<Mark> _marks;
  std::vector<Piece> _pieces;
  std::vector<int> _same; // of each point another one at the same place, or itself; empty: there are none
  VEXTriangulation _cell;
  std::vector<int> _inCell, _ofCell; // numbers of points in the cell, and back
};

/// Cells are divided in the shape that they have in space.
void Cutting::MeasureCells() {
  const int rows = _cellsInRow + 1;
  double alongU = 0, alongV = 0;
  for (const int i : {0, rows / 2, rows - 1})
    for (int j = 1; j < _columns; ++j)
      alongV += _mesh.points[At(i, j)].DistanceTo(_mesh.points[At(i, j - 1)]) / (3 * (_columns - 1));
  for (const int j : {0, _columns / 2, _columns - 1})
    for (int i = 1; i < rows; ++i)
      alongU += _mesh.points[At(i, j)].DistanceTo(_mesh.points[At(i - 1, j)]) / (3 * (rows - 1));
  const double ratio = alongU > 0 && alongV > 0 ? std::clamp(alongU / alongV, 1.0 / 256, 256.0) : 1;
  (ratio < 1 ? _width : _height) = std::llround(VEXTriangulation::Finest * std::min(ratio, 1 / ratio));
}

int Cutting::PlaceOn(const std::vector<double>& lines, double near, double t) {
  const int last = static_cast<int>(lines.size()) - 1;
  const int i =
      std::clamp(static_cast<int>(std::upper_bound(lines.begin(), lines.end(), t) - lines.begin()) - 1, 0, last - 1);
  return t - lines[i] <= 1.5 * near ? 2 * i : lines[i + 1] - t <= 1.5 * near ? 2 * i + 2 : 2 * i + 1;
}

Cutting::Place Cutting::PlaceOf(int point) const {
  const int ofGrid = static_cast<int>(_turns.size());
  return point < ofGrid ? Place{2 * (point / _columns), 2 * (point % _columns)} : _places[point - ofGrid];
}

void Cutting::MarkIn(int i, int j, int point) {
  if (i >= 0 && i < _cellsInRow && j >= 0 && j + 1 < _columns)
    _marks.push_back({j * _cellsInRow + i, point});
}

int Cutting::AddPoint(const VEXMathPoint& point, const VEXMathPoint2D& uv, const Place& place) {
  if (place.u % 2 == 0 && place.v % 2 == 0) {
    const int known = At(place.u / 2, place.v / 2);
    _mesh.points[known] = point;
    return known;
  }
  const int added = static_cast<int>(_mesh.points.size());
  gp_Pnt p;
  gp_Vec du, dv;
  _surface->D1(uv.x, uv.y, p, du, dv);
  _mesh.points.push_back(point);
  _mesh.params.push_back(uv);
  _normals.push_back(VEXUnitNormal(VEXFromKernel(du), VEXFromKernel(dv)));
  _places.push_back(place);
  MarkIn(place.u / 2, place.v / 2, added);
  if (place.u % 2 == 0)
    MarkIn(place.u / 2 - 1, place.v / 2, added);
  if (place.v % 2 == 0)
    MarkIn(place.u / 2, place.v / 2 - 1, added);
  return added;
}

/// On the surface. Along a seam an edge has two, one for each time that the loop passes it.
Handle(Geom2d_Curve) Cutting::CurveOf(const Passage& passage) const {
  const VEXPCurve* on = passage.edge->GetPCurve(&_face, passage.orientation);
  if (!on)
    throw VEXError("A border of this face has no curve on its surface");
  return VEXKernelCurve2d(on);
}

void Cutting::AddLoop(const std::vector<Passage>& loop) {
  int first = -1, last = -1;
  for (const Passage& passage : loop) {
    const Handle(Geom2d_Curve) curve = CurveOf(passage);
    VEXFaceMesh::Border border{passage.edge, {}};
    for (std::size_t i = 0; i < passage.mesh->params.size(); ++i) {
      const gp_Pnt2d uv = curve->Value(passage.mesh->params[i]);
      const VEXMathPoint2D at(uv.X(), uv.Y());
      border.points.push_back(AddPoint(passage.mesh->points[i], at, PlaceOf(at)));
    }
    for (std::size_t i = 1; i < border.points.size(); ++i)
      Join(border.points[i - 1], border.points[i]);
    const int from = passage.isForwards ? border.points.front() : border.points.back();
    if (last >= 0)
      Join(last, from); // a rounding error, or a pole without an edge
    else
      first = from;
    last = passage.isForwards ? border.points.back() : border.points.front();
    _mesh.borders.push_back(std::move(border));
  }
  if (last >= 0)
    Join(last, first);
}

/// Puts a piece of the border into the cell that it crosses.
void Cutting::Join(int from, int to) {
  if (from == to)
    return;
  const Place a = PlaceOf(from), b = PlaceOf(to);
  const auto cells = [](int p, int q) { // that both touch
    return std::pair((std::max(p, q) - 1) >> 1, std::min(p, q) / 2);
  };
  const auto [uLow, uHigh] = cells(a.u, b.u);
  const auto [vLow, vHigh] = cells(a.v, b.v);
  if (uLow > uHigh || vLow > vHigh)
    return Split(from, to);
  const bool isOnU = a.u == b.u && a.u % 2 == 0, isOnV = a.v == b.v && a.v % 2 == 0;
  if (isOnU && !isOnV && std::min(a.v, b.v) % 2 == 0)
    _turns[At(a.u / 2, std::min(a.v, b.v) / 2)] ^= 1;
  if (!isOnU && !isOnV)
    _pieces.push_back({vHigh * _cellsInRow + uHigh, from, to});
}

/// Where it passes a line without a point of its own it gets one, straight between its ends.
void Cutting::Split(int from, int to) {
  const Place a = PlaceOf(from), b = PlaceOf(to);
  const VEXMathPoint2D p = _mesh.params[from], q = _mesh.params[to];
  const auto passed = [](int i, int j) { return i < j ? (i + 2) / 2 * 2 : (i - 1) / 2 * 2; }; // the first line
  const auto isBetween = [](int line, int i, int j) { return line > std::min(i, j) && line < std::max(i, j); };
  const int u = passed(a.u, b.u), v = passed(a.v, b.v);
  const auto ratio = [](double line, double start, double end) {
    return start == end ? 0.5 : std::clamp((line - start) / (end - start), 0.0, 1.0);
  };
  const double atU = isBetween(u, a.u, b.u) ? ratio(_lines.u[u / 2], p.x, q.x) : 2;
  const double atV = isBetween(v, a.v, b.v) ? ratio(_lines.v[v / 2], p.y, q.y) : 2;
  const double at = std::min(atU, atV);
  const VEXMathPoint2D uv(p.x + (q.x - p.x) * at, p.y + (q.y - p.y) * at);
  Place place = PlaceOf(uv);
  place.u = atU <= atV ? u : std::clamp(place.u, std::min(a.u, b.u), std::max(a.u, b.u));
  place.v = atV <= atU ? v : std::clamp(place.v, std::min(a.v, b.v), std::max(a.v, b.v));
  const VEXMathPoint start = _mesh.points[from], end = _mesh.points[to];
  const int middle = AddPoint(start + (end - start) * at, uv, place);
  Join(from, middle);
  Join(middle, to);
}

void Cutting::AddTriangle(int a, int b, int c) {
  const auto apart = [&](int p, int q) { return (_mesh.points[p] - _mesh.points[q]).SquareNorm() > 1e-18; };
  if (apart(a, b) && apart(b, c) && apart(c, a)) // at a pole a side is only a point
    _mesh.triangles.push_back({a, _sense > 0 ? b : c, _sense > 0 ? c : b});
}

int Cutting::Known(int point) const {
  while (_same[point] != point)
    point = _same[point];
  return point;
}

/// The triangles of a cell that the border touches. Told whether it is inside at its lower left corner, answers whether
/// it is at the lower right one.
bool Cutting::Divide(int i, int j, bool isInside, std::size_t& mark, std::size_t& piece) {
  const int cell = j * _cellsInRow + i;
  _cell.Start(_width, _height);
  _ofCell = {At(i, j), At(i + 1, j), At(i + 1, j + 1), At(i, j + 1)};
  _inCell.resize(_mesh.points.size());
  for (int k = 0; k < 4; ++k)
    _inCell[_ofCell[k]] = k;
  const double u0 = _lines.u[i], v0 = _lines.v[j], du = _lines.u[i + 1] - u0, dv = _lines.v[j + 1] - v0;
  const auto coordinate = [](int place, int line, double ratio, std::int64_t size) {
    return place <= 2 * line ? 0
           : place >= 2 * line + 2
               ? size
               : std::clamp<std::int64_t>(std::llround(ratio * static_cast<double>(size)), 1, size - 1);
  };
  for (; mark < _marks.size() && _marks[mark].cell == cell; ++mark) {
    const int point = _marks[mark].point;
    const Place place = PlaceOf(point);
    const VEXMathPoint2D& uv = _mesh.params[point];
    const int known = _cell.Add(
        {coordinate(place.u, i, (uv.x - u0) / du, _width), coordinate(place.v, j, (uv.y - v0) / dv, _height)});
    _inCell[point] = known;
    if (known == static_cast<int>(_ofCell.size()))
      _ofCell.push_back(point);
    else if (Known(point) != Known(_ofCell[known]))
      _same[Known(point)] = Known(_ofCell[known]);
  }
  for (; piece < _pieces.size() && _pieces[piece].cell == cell; ++piece)
    _cell.AddLine(_inCell[_pieces[piece].from], _inCell[_pieces[piece].to]);
  for (std::size_t k = _ofCell.size(); k < _cell.GetPoints().size(); ++k) { // where borders cross each other
    const VEXTriangulation::Point& p = _cell.GetPoints()[k];
    const VEXMathPoint2D uv(u0 + du * static_cast<double>(p.x) / static_cast<double>(_width),
                            v0 + dv * static_cast<double>(p.y) / static_cast<double>(_height));
    _ofCell.push_back(static_cast<int>(_mesh.points.size()));
    _mesh.points.push_back(VEXFromKernel(_surface->Value(uv.x, uv.y)));
    _mesh.params.push_back(uv);
    _normals.emplace_back();
    _same.push_back(_ofCell.back());
    _places.push_back({2 * i + 1, 2 * j + 1});
  }
  const std::vector<char> inside = _cell.Fill(_cell.GetLowest(false), isInside);
  for (std::size_t t = 0; t < inside.size(); ++t)
    if (const auto& [a, b, c] = _cell.GetTriangles()[t].corners; inside[t])
      AddTriangle(_ofCell[a], _ofCell[b], _ofCell[c]);
  return inside[_cell.GetLowest(true)];
}

VEXFaceMesh Cutting::Run() {
  const auto byCell = [](const auto& a, const auto& b) { return a.cell < b.cell; };
  std::stable_sort(_marks.begin(), _marks.end(), byCell);
  std::stable_sort(_pieces.begin(), _pieces.end(), byCell);
  _same.resize(_mesh.points.size());
  for (std::size_t i = 0; i < _same.size(); ++i)
    _same[i] = static_cast<int>(i);
  _mesh.triangles.reserve(2 * _turns.size() + 2 * _marks.size());
  std::size_t mark = 0, piece = 0;
  for (int j = 0; j + 1 < _columns; ++j) {
    bool isInside = false; // each border that is passed changes it
    for (int i = 0; i < _cellsInRow; ++i) {
      isInside ^= _turns[At(i, j)] != 0;
      const int cell = j * _cellsInRow + i;
      if ((mark < _marks.size() && _marks[mark].cell == cell) ||
          (piece < _pieces.size() && _pieces[piece].cell == cell))
        isInside = Divide(i, j, isInside, mark, piece);
      else if (isInside) {
        AddTriangle(At(i, j), At(i + 1, j), At(i + 1, j + 1));
        AddTriangle(At(i, j), At(i + 1, j + 1), At(i, j + 1));
      }
    }
  }
  MendNormals();
  Tidy();
  return std::move(_mesh);
}

/// Where a surface is pinched to a point it has no normal: there the triangles lend theirs.
void Cutting::MendNormals() {
  std::vector<char> lacks(_normals.size());
  bool any = false;
  for (std::size_t i = 0; i < _normals.size(); ++i)
    any |= lacks[i] = _normals[i].SquareNorm() == 0;
  if (any)
    for (const auto& t : _mesh.triangles) {
      const VEXMathPoint& a = _mesh.points[t[0]];
      const VEXMathVector round = ((_mesh.points[t[1]] - a) ^ (_mesh.points[t[2]] - a)) * _sense;
      for (const int corner : t)
        if (lacks[corner])
          _normals[corner] += round;
    }
}

/// Points that no triangle has go, and of those at the same place all but one.
void Cutting::Tidy() {
  std::vector<int> now(_mesh.points.size(), -1);
  const auto use = [&](int& point) {
    point = Known(point);
    now[point] = 0;
  };
  for (auto& triangle : _mesh.triangles)
    std::for_each(triangle.begin(), triangle.end(), use);
  for (VEXFaceMesh::Border& border : _mesh.borders)
    std::for_each(border.points.begin(), border.points.end(), use);
  int count = 0;
  for (std::size_t i = 0; i < now.size(); ++i)
    if (now[i] == 0) {
      _mesh.points[count] = _mesh.points[i];
      _mesh.params[count] = _mesh.params[i];
      _mesh.normals.emplace_back(_normals[i] * _sense);
      now[i] = count++;
    }
  _mesh.points.resize(count);
  _mesh.params.resize(count);
  for (auto& triangle : _mesh.triangles)
    for (int& point : triangle)
      point = now[point];
  for (VEXFaceMesh::Border& border : _mesh.borders)
    for (int& point : border.points)
      point = now[point];
}

struct KeptFaceMesh {
  std::uint64_t at = 0; // the change count on its surface
  std::shared_ptr<const VEXFaceLines> lines;
  std::vector<std::shared_ptr<const VEXCurveMesh>> borders;
  std::shared_ptr<const VEXFaceMesh> mesh;
};

} // namespace

std::shared_ptr<const VEXFaceMesh> VEXMeshOf(const VEXFace* face, const VEXMeshLimits& limits) {
  std::vector<std::vector<Passage>> loops;
  std::vector<std::shared_ptr<const VEXCurveMesh>> borders;
  for (int i = 1; i <= face->GetNumberOfDomains(); ++i) {
    const VEXLoop* loop = face->GetDomain(i);
    loops.emplace_back();
    for (int k = 1; k <= loop->GetNumberOfCells(); ++k) {
      auto* edge = static_cast<VEXEdge*>(loop->GetCell(k));
      borders.push_back(VEXMeshOf(edge, limits));
      const short orientation = loop->GetCellOrientation(k);
      loops.back().push_back({edge, orientation, orientation * edge->GetSense() > 0, borders.back()});
    }
  }
  const std::shared_ptr<const VEXFaceLines> lines = VEXLinesOf(face, limits);
  auto& kept = face->Keep<KeptFaceMesh>();
  const std::uint64_t now = VEXChangesOnSurface(face);
  if (kept.mesh && kept.at == now && kept.lines == lines && kept.borders == borders)
    return kept.mesh;
  VEXFaceMesh mesh = VEXGuard([&] {
    Cutting cutting(*face, *lines);
    for (const std::vector<Passage>& loop : loops)
      cutting.AddLoop(loop);
    return cutting.Run();
  });
  kept = {now, lines, std::move(borders), std::make_shared<const VEXFaceMesh>(std::move(mesh))};
  return kept.mesh;
}

void VEXForgetMesh(const VEXFace* face) { face->Keep<KeptFaceMesh>() = {}; }

VEXCurveMesh VEXMeshOf(const VEXCurve* curve, double low, double high, const VEXMeshLimits& limits) {
  return VEXMeshOf(*VEXGuard([&] { return VEXAdaptor(curve); }), low, high, limits);
}
