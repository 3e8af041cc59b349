#include "VEXVertexSmoothing.h"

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
  if (mayMove && (mayMove->GetNbRows() != rows || mayMove->GetNbColumns() != columns))
    throw VEXError("Every control point needs its mark");
  for (std::size_t i = 0; mayMove && i < _mayMove.size(); ++i)
    _mayMove[i] = mayMove->Get(static_cast<int>(i) / columns, static_cast<int>(i) % columns) != 0;
}

void VEXVertexSmoothing::SetFactor(double factor) {
  if (!(factor >= 0 && factor <= 1000))
    throw VEXError("Control points are smoothed by 0 to 1000");
  _factor = factor;
}

int VEXVertexSmoothing::Run() {
  VEXNet net{_rows, _columns, std::vector<VEXMathVector>(_mayMove.size())};
  Read(net);
  constexpr double accuracy = 1e-6;
  VEXSmooth(net, _mayMove, _factor, accuracy);
  Write(net);
  return 0;
}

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
      const gp_Pnt pole = source->Pole(i, j);
      net.values[at++] = {pole.X(), pole.Y(), pole.Z()};
    }
}

void VEXSurVertexSmoothing::Write(const VEXNet& net) {
  const auto source = Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(_source.Get()));
  const auto smoothed = Handle(Geom_BSplineSurface)::DownCast(source->Copy());
  std::size_t at = 0;
  for (int i = 1; i <= net.rows; ++i)
    for (int j = 1; j <= net.columns; ++j, ++at)
      smoothed->SetPole(i, j, gp_Pnt(net.values[at].x, net.values[at].y, net.values[at].z));
  _surface->Set(VEXKernelRef(smoothed.get()));
}

VEXCrvVertexSmoothing::VEXCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve, double factor,
                                             const VEXMathMxNFullMatrix* mayMove)
    : VEXCrvVertexSmoothing(configuration, curve, factor, mayMove, std::make_unique<VEXSpline>(VEXReadSpline(curve))) {}

VEXCrvVertexSmoothing::VEXCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve, double factor,
                                             const VEXMathMxNFullMatrix* mayMove,
                                             std::unique_ptr<const VEXSpline> source)
    : VEXVertexSmoothing(configuration, factor, source->knots.CountPoles(), 1, mayMove), _curve(curve),
      _source(std::move(source)) {}

VEXCrvVertexSmoothing::~VEXCrvVertexSmoothing() = default;

void VEXCrvVertexSmoothing::Read(VEXNet& net) const {
  const int coordinates = CoordinatesOf(_curve);
  for (int i = 0; i < net.rows; ++i) {
    const double* pole = &_source->poles[static_cast<std::size_t>(i * _source->dimension)];
    const double weight = _source->dimension > coordinates ? pole[coordinates] : 1;
    net.values[i] = VEXMathVector(pole[0], pole[1], coordinates > 2 ? pole[2] : 0) / weight;
  }
}

void VEXCrvVertexSmoothing::Write(const VEXNet& net) {
  VEXSpline smoothed = *_source;
  const int coordinates = CoordinatesOf(_curve);
  for (int i = 0; i < net.rows; ++i) {
    double* pole = &smoothed.poles[static_cast<std::size_t>(i * smoothed.dimension)];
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
  return VEXPGMCreateSurVertexSmoothing(configuration, surface, factor, mayMove, skill);
}
VEXCrvVertexSmoothing* VEXPGMCreateCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                                      double factor) {
  return new VEXCrvVertexSmoothing(configuration, curve, factor, nullptr);
}
VEXCrvVertexSmoothing* VEXPGMCreateCrvVertexSmoothing(VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                                      double factor, const VEXMathMxNFullMatrix& mayMove) {
  return new VEXCrvVertexSmoothing(configuration, curve, factor, &mayMove);
}
