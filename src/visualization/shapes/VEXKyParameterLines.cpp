/*
 * Computes points along lines of constant u or v and, on a face, keeps only the parts inside it.
 * Find spreads sample parameters along the other direction. Without a face that has a container it
 * evaluates all lines in one grid; otherwise a Cutter reduces each line to its parts in the face,
 * and Evaluate turns these into points one by one. Surface and face are held by plain pointers and
 * must outlive the object.
 */
#include "VEXKyParameterLines.h"

#include <memory>

#include "VEXKySetOfPtsRelimit.h"
#include "VEXXHContext.h"

namespace {

/// Enough for each arc, where there are many.
std::vector<double> SpreadOver(const std::vector<double>& limits, const VEXKnotVector* knots) {
  // Six steps for each arc and one place more for the far end: 10 arcs give 61 places, while 8
  // would give 49 and get 50 instead. The minimum also keeps the divisor number - 1 above zero.
  const int number = std::max(50, knots ? 6 * knots->GetNumberOfArcs() + 1 : 0);
  std::vector<double> places(number);
  for (int i = 0; i < number; ++i)
    places[i] = limits[0] + i * (limits[1] - limits[0]) / (number - 1);
  return places;
}

/// Cuts lines that are given by their parameters.
class Cutter {
public:
  // The address of _points is handed to _cut once, so _points must be declared before it and is
  // refilled, not replaced, for each line.
  explicit Cutter(VEXFace* face)
      : _cut(face->GetContainer(), VEXVar<VEXSoftwareConfiguration>::Take(new VEXSoftwareConfiguration), face, &_points,
             nullptr, nullptr) {}

  /// The parameters along the line of each part that lies in the face.
  std::vector<std::vector<double>> Cut(VEXKyParameterLines::Constant constant, double value,
                                       const std::vector<double>& along) {
    const bool isU = constant == VEXKyParameterLines::U;
    _points.Reset();
    for (const double t : along) {
      const double at[] = {isU ? value : t, isU ? t : value};
      _points.AddPoint(at);
    }
    _cut.Run(2, nullptr);
    VEXSurParam* found = nullptr;
    VEXRawCollint* foundBlocks = nullptr;
    _cut.GetResult(found, foundBlocks);
    // Both results are owned here and freed on return; without blocks the line has no part in the
    // face.
    const std::unique_ptr<VEXSurParam[]> params(found);
    const std::unique_ptr<VEXRawCollint> blocks(foundBlocks);
    std::vector<std::vector<double>> parts;
    // Counted from 1, the blocks 2, 0, 20, 35, 15 give two parts, the samples 0 to 19 and 35 to
    // 49.
    for (int b = 2; blocks && b < blocks->Size(); b += 2) { // after the number of all come start and length of each
      std::vector<double>& part = parts.emplace_back();
      for (int i = 0; i < (*blocks)[b + 1]; ++i) {
        const VEXSurParam& param = params[(*blocks)[b] + i];
        part.push_back(isU ? param.GetV() : param.GetU());
      }
    }
    return parts;
  }

private:
  VEXMathSetOfPointsND _points{2};
  VEXKySetOfPtsRelimit _cut;
};

} // namespace

VEXKyParameterLines::VEXKyParameterLines(const VEXSurface* surface, const VEXSurLimits& limits) : _surface(surface) {
  limits.GetExtremities(_uLow, _vLow, _uHigh, _vHigh);
}

// The face must have a surface, which is used without a test; its limits stand in when those of
// the face cannot be computed.
VEXKyParameterLines::VEXKyParameterLines(VEXFace* face) : _surface(face->GetSurface()), _face(face) {
  VEXSurLimits limits;
  if (!VEXXHContext::Run([&] { face->GetLimits(limits); }))
    _surface->GetLimits(limits);
  limits.GetExtremities(_uLow, _vLow, _uHigh, _vHigh);
}

std::vector<VEXKyParameterLines::Line> VEXKyParameterLines::Find(Constant constant,
                                                                 const std::vector<double>& values) const {
  const std::vector<double> along = SpreadOver(GetLimits(constant == U ? V : U), GetKnots(constant == U ? V : U));
  std::vector<Line> lines(values.size());
  if (!_face || !_face->GetContainer()) {
    const std::vector<Chain> whole = Evaluate(constant, values, along);
    for (std::size_t i = 0; i < values.size(); ++i)
      lines[i] = {whole[i]};
    return lines;
  }
  Cutter cutter(_face);
  // The parts differ in their parameters along the line, so they cannot share one grid as whole
  // lines do.
  for (std::size_t i = 0; i < values.size(); ++i)
    for (const std::vector<double>& part : cutter.Cut(constant, values[i], along))
      lines[i].push_back(Evaluate(constant, {values[i]}, part)[0]);
  return lines;
}

std::vector<VEXKyParameterLines::Chain> VEXKyParameterLines::Evaluate(Constant constant,
                                                                      const std::vector<double>& values,
                                                                      const std::vector<double>& along) const {
  VEXMathGridOfPoints points;
  _surface->EvalGrid(constant == U ? values : along, constant == U ? along : values, &points, nullptr);
  std::vector<Chain> chains(values.size(), Chain(along.size()));
  // The grid has u as its first index, so for constant v the number of the line comes second.
  for (int i = 0; i < static_cast<int>(values.size()); ++i)
    for (int j = 0; j < static_cast<int>(along.size()); ++j)
      chains[i][j] = constant == U ? points(i, j) : points(j, i);
  return chains;
}
