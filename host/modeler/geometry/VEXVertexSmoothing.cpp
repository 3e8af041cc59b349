/*
 * Smooths the control points of a surface or a curve as one net of positions, row by row. The base
 * class runs the steps: the derived class reads its stored source into the net, the net is
 * extended across closed seams, smoothed and cut back, and the derived class writes it to the live
 * geometry. A curve is a net with a single column. Since the source stays untouched, a second run
 * with another factor does not build on the first.
 */
#include "VEXVertexSmoothing.h"

#include <algorithm>
#include <cmath>

#include "VEXKernel.h"
#include "VEXNetSmoothing.h"
#include "VEXSplines.h"

namespace {

int CoordinatesOf(const VEXCurve* curve) { return VEXIsOnSurface(curve) ? 2 : 3; }

} // namespace

VEXVertexSmoothing::VEXVertexSmoothing(VEXSoftwareConfiguration* configuration, double factor, int rows, int columns,
                                       const VEXMathMxNFullMatrix* mayMove)
    : VEXGeoOperator(configuration), _rows(rows), _columns(columns),
      _mayMove(static_cast<std::size_t>(rows) * static_cast<std::size_t>(columns), 1) {
  SetFactor(factor);
  // The marks are read by the net's own indices below, so the matrix must have exactly its size.
  if (mayMove && (mayMove->GetNbRows() != rows || mayMove->GetNbColumns() != columns))
    throw VEXError("Every control point needs its mark");
  // Marks are stored row by row: with 4 columns, mark 6 is row 1, column 2. They are copied, so
  // the matrix is not needed after construction.
  for (std::size_t i = 0; mayMove && i < _mayMove.size(); ++i)
    _mayMove[i] = mayMove->Get(static_cast<int>(i) / columns, static_cast<int>(i) % columns) != 0;
}

void VEXVertexSmoothing::SetFactor(double factor) {
  // Put as a negation so that a factor that is not a number is refused as well.
  if (!(factor >= 0 && factor <= 1000))
    throw VEXError("Control points are smoothed by 0 to 1000");
  _factor = factor;
}

namespace {

/// Whether all rows, or all columns, end where they begin.
bool IsClosed(const VEXNet& net, bool alongRows) {
  const int lines = alongRows ? net.rows : net.columns, last = (alongRows ? net.columns : net.rows) - 1;
  // One offset walks along a line, the other leads to the next line. In 3 rows of 5 columns, row 1
  // compares value 9 with value 5.
  const int step = alongRows ? 1 : net.columns, next = alongRows ? net.columns : 1;
  constexpr double same = 1e-6; // also in parameters
  for (int i = 0; i < lines; ++i)
    if ((net.values[i * next + last * step] - net.values[i * next]).Norm() > same)
      return false;
  // At least four points are needed. This also keeps the single column of a curve from counting as
  // closed, as each of its rows trivially ends where it begins.
  return last > 2;
}

/// A net that goes on at its seams as it begins, so far that their own ends don't count.
struct Unrolled {
  Unrolled(const VEXNet& net, const std::vector<char>& mayMove, double factor) : source(net) {
    // Stronger smoothing gets more extra lines: 4 for a factor of 0, 24 for 1000. The limits below
    // allow one full turn at most, which Find relies on to keep its remainders from going
    // negative.
    const int reach = 4 + 4 * static_cast<int>(std::pow(factor, 0.25));
    moreColumns = IsClosed(net, true) ? std::min(net.columns - 1, reach) : 0;
    moreRows = IsClosed(net, false) ? std::min(net.rows - 1, reach) : 0;
    whole = {net.rows + 2 * moreRows, net.columns + 2 * moreColumns, {}};
    for (int i = 0; i < whole.rows; ++i)
      for (int j = 0; j < whole.columns; ++j) {
        const int at = Find(i, j);
        whole.values.push_back(net.values[at]);
        marks.push_back(MayMove(mayMove, at));
      }
  }
  /// Whether a point or its twin at the other end may move.
  bool MayMove(const std::vector<char>& mayMove, int at) const {
    const int row = at / source.columns, column = at % source.columns;
    // Find never yields the last line of a closed direction, so only the first has to ask for its
    // twin's mark.
    const int twinRow = moreRows && row == 0 ? source.rows - 1 : row;
    const int twinColumn = moreColumns && column == 0 ? source.columns - 1 : column;
    return mayMove[at] || mayMove[twinRow * source.columns + column] || mayMove[row * source.columns + twinColumn] ||
           mayMove[twinRow * source.columns + twinColumn];
  }
  /// The place in the source.
  int Find(int i, int j) const {
    const auto turn = [](int k, int more, int number) {
      // With 9 columns and 4 more on either side, column 0 is column 4 of the source, while
      // columns 4 and 12 are both its column 0.
      return more ? (k - more + 2 * (number - 1)) % (number - 1) : k; // the last is the first
    };
    return turn(i, moreRows, source.rows) * source.columns + turn(j, moreColumns, source.columns);
  }
  VEXNet Roll() const {
    VEXNet net = source;
    for (int i = 0; i < net.rows; ++i)
      for (int j = 0; j < net.columns; ++j) {
        // The last line of a closed direction is copied from the first, so the seam meets exactly
        // even if it was slightly open before.
        const int row = moreRows && i == net.rows - 1 ? 0 : i, column = moreColumns && j == net.columns - 1 ? 0 : j;
        net.values[i * net.columns + j] = whole.values[(row + moreRows) * whole.columns + column + moreColumns];
      }
    return net;
  }

  const VEXNet& source;
  VEXNet whole;
  std::vector<char> marks;
  int moreRows, moreColumns;
};

} // namespace

int VEXVertexSmoothing::Run() {
  // The values get their full size here because Read assigns them by index and does not append.
  VEXNet net{_rows, _columns, std::vector<VEXMathVector>(_mayMove.size())};
  Read(net);
  constexpr double accuracy = 1e-6;
  // This keeps a reference to the net, which therefore has to outlive it.
  Unrolled unrolled(net, _mayMove, _factor);
  VEXSmooth(unrolled.whole, unrolled.marks, _factor, accuracy);
  Write(unrolled.Roll());
  return 0;
}

// The surface is copied at once, because Write replaces the geometry of the live one.
VEXSurVertexSmoothing::VEXSurVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXNurbsSurface* surface,
                                             double factor, const VEXMathMxNFullMatrix* mayMove)
    : VEXVertexSmoothing(configuration, factor, surface->GetKnotVectorU()->GetNumberOfVertices(),
                         surface->GetKnotVectorV()->GetNumberOfVertices(), mayMove),
      _surface(surface), _source(VEXKernelSurface(surface)->Copy().get()) {}

void VEXSurVertexSmoothing::Read(VEXNet& net) const {
  const auto source = Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(_source.Get()));
  std::size_t at = 0;
  for (int i = 1; i <= net.rows; ++i)
    for (int j = 1; j <= net.columns; ++j) {
      // The kernel counts poles from 1 and gives them as plain positions, with the weights kept
      // apart.
      const gp_Pnt pole = source->Pole(i, j);
      net.values[at++] = {pole.X(), pole.Y(), pole.Z()};
    }
}

void VEXSurVertexSmoothing::Write(const VEXNet& net) {
  const auto source = Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(_source.Get()));
  // Works on another copy, so that the source serves later runs too. Knots and weights come along
  // with it, and only the positions change.
  const auto smoothed = Handle(Geom_BSplineSurface)::DownCast(source->Copy());
  std::size_t at = 0;
  for (int i = 1; i <= net.rows; ++i)
    for (int j = 1; j <= net.columns; ++j, ++at)
      smoothed->SetPole(i, j, gp_Pnt(net.values[at].x, net.values[at].y, net.values[at].z));
  _surface->Set(VEXKernelRef(smoothed.get()));
}

// The spline is read before anything else, because the base class needs its number of poles.
VEXCrvVertexSmoothing::VEXCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve, double factor,
                                             const VEXMathMxNFullMatrix* mayMove)
    : VEXCrvVertexSmoothing(configuration, curve, factor, mayMove, std::make_unique<VEXSpline>(VEXReadSpline(curve))) {}

// The base class is initialized before the members, so the pole count is read before the pointer
// is moved away.
VEXCrvVertexSmoothing::VEXCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve, double factor,
                                             const VEXMathMxNFullMatrix* mayMove,
                                             std::unique_ptr<const VEXSpline> source)
    : VEXVertexSmoothing(configuration, factor, source->knots.CountPoles(), 1, mayMove), _curve(curve),
      _source(std::move(source)) {}

// Defined here, where the spline type is complete; the header only declares it, and the owning
// pointer could not delete it there.
VEXCrvVertexSmoothing::~VEXCrvVertexSmoothing() = default;

void VEXCrvVertexSmoothing::Read(VEXNet& net) const {
  const int coordinates = CoordinatesOf(_curve);
  for (int i = 0; i < net.rows; ++i) {
    const double* pole = &_source->poles[static_cast<std::size_t>(i * _source->dimension)];
    // A value beyond the coordinates is the weight, by which the others are multiplied. For a
    // curve in (u, v), a stored 6, 4, 2 is the position (3, 2).
    const double weight = _source->dimension > coordinates ? pole[coordinates] : 1;
    net.values[i] = VEXMathVector(pole[0], pole[1], coordinates > 2 ? pole[2] : 0) / weight;
  }
}

void VEXCrvVertexSmoothing::Write(const VEXNet& net) {
  VEXSpline smoothed = *_source;
  const int coordinates = CoordinatesOf(_curve);
  for (int i = 0; i < net.rows; ++i) {
    double* pole = &smoothed.poles[static_cast<std::size_t>(i * smoothed.dimension)];
    // The weight itself stays as it was, and the position is multiplied by it again: (3, 1) with
    // weight 2 is stored as 6, 2, 2.
    const double weight = smoothed.dimension > coordinates ? pole[coordinates] : 1;
    const double values[] = {net.values[i].x, net.values[i].y, net.values[i].z};
    for (int k = 0; k < coordinates; ++k)
      pole[k] = values[k] * weight;
  }
  VEXWriteSpline(smoothed, _curve);
}

VEXSurVertexSmoothing* VEXPGMCreateSurVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXNurbsSurface* surface,
                                                      double factor, const VEXMathMxNFullMatrix& mayMove,
                                                      VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXSurVertexSmoothing>(configuration, surface, factor, &mayMove), skill);
}
VEXSurVertexSmoothing* VEXPGMCreateSurVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXNurbsSurface* surface,
                                                      double factor, int, int, int, int,
                                                      const VEXMathMxNFullMatrix& mayMove, VEXSkillValue skill) {
  // The four integers have no influence on the result.
  return VEXPGMCreateSurVertexSmoothing(configuration, surface, factor, mayMove, skill);
}
VEXCrvVertexSmoothing* VEXPGMCreateCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                                      double factor) {
  // Without a matrix all control points may move.
  return new VEXCrvVertexSmoothing(configuration, curve, factor, nullptr);
}
VEXCrvVertexSmoothing* VEXPGMCreateCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                                      double factor, const VEXMathMxNFullMatrix& mayMove) {
  return new VEXCrvVertexSmoothing(configuration, curve, factor, &mayMove);
}
