/*
 * Lays edges onto a cloud along a direction and gives back a body with one scan for each edge that
 * meets it. For each edge a Descent first picks the points of the cloud that can matter, then
 * samples the curve and halves the stretches between samples until they are flat enough. Run puts
 * the resulting lines into scans.
 */
#include "VEXCldTopProjectionOper.h"

#include "VEXCloudProjectPtOnCloud.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXMathLine.h"

namespace {

/// An edge on its way onto the cloud.
class Descent {
public:
  // Keeps the points in a cylinder round the middle of the edge's box, with its axis along the
  // direction. Half the diagonal covers the edge and reach is added for the points beside it: a
  // diagonal of 10 and a reach of 2 give a radius of 7.
  Descent(const VEXCldBody& cloud, const VEXEdge& edge, const VEXMathVector& direction, double sag, double reach)
      : _curve(edge.GetCurve()), _direction(direction), _sag(sag), _reach(reach) {
    VEXMathBox box;
    edge.GetBoundingBox(box);
    KeepBeside(cloud, {box.GetLow() + (box.GetHigh() - box.GetLow()) / 2, VEXMathDirection(direction)},
               box.GetDiagonal() / 2 + reach);
  }

  // Refine puts only what lies between its two ends, so the ends are put here, and the points come
  // out in the order of the edge. With 16 pieces and 5 halvings there are at most 17 + 16 * 31 =
  // 513 of them.
  std::vector<VEXMathPoint> Follow(double from, double to) {
    constexpr int pieces = 16, halvings = 5;
    _line.clear();
    Place last = Meet(from);
    Put(last);
    for (int i = 1; i <= pieces; ++i) {
      const Place next = Meet(from + (to - from) * i / pieces);
      Refine(last, next, halvings);
      Put(next);
      last = next;
    }
    return _line;
  }

private:
  struct Place {
    double at;
    std::optional<VEXMathPoint> point;
  };

  /// What the edge can't reach needn't be looked at again and again.
  void KeepBeside(const VEXCldBody& cloud, const VEXMathLine& line, double distance) {
    for (const VEXCldBody::Run& run : cloud.GetRuns())
      for (std::size_t i = 0; i < run.size(); i += 3)
        if (line.GetDistanceTo({run[i], run[i + 1], run[i + 2]}) <= distance)
          _xyz.insert(_xyz.end(), &run[i], &run[i] + 3);
  }

  // The place keeps its parameter even if the cloud isn't met there, because Refine needs it to
  // halve the stretch.
  Place Meet(double at) const {
    double from[3], direction[3];
    float met[3];
    _curve->EvalPoint(_curve->CreateParam(at)).GetCoord(from);
    _direction.GetCoord(direction);
    VEXCloudProjectPtOnCloud projection(_xyz.data(), static_cast<int>(_xyz.size() / 3), from, direction, _reach);
    projection.Run();
    return {at, projection.GetResult(met) ? std::optional(VEXMathPoint(VEXMathPointf(met))) : std::nullopt};
  }

  void Refine(const Place& from, const Place& to, int halvings) {
    // If only one end meets the cloud, the halving goes on and closes in on the rim, down to 1/32
    // of a piece. If neither does, the stretch is taken as empty.
    if (halvings == 0 || (!from.point && !to.point))
      return;
    const Place middle = Meet((from.at + to.at) / 2);
    // Flat enough: the middle is no farther than the sag from the straight line between the ends.
    // The middle itself is then left out.
    if (from.point && middle.point && to.point &&
        VEXMathLine(*from.point, *to.point).GetDistanceTo(*middle.point) <= _sag)
      return;
    Refine(from, middle, halvings - 1);
    Put(middle);
    Refine(middle, to, halvings - 1);
  }

  void Put(const Place& place) { // each point once in a row
    if (place.point && (_line.empty() || _line.back().DistanceTo(*place.point) > 1e-6))
      _line.push_back(*place.point);
  }

  const VEXCurve* _curve;
  const VEXMathVector _direction;
  const double _sag, _reach;
  std::vector<float> _xyz;
  std::vector<VEXMathPoint> _line;
};

} // namespace

VEXCldBody* VEXCldTopProjectionOper::Run(int, double sag, double reach, unsigned char, unsigned char, VEXCldBody* cloud,
                                         const VEXMathVector& direction, const VEXListPtrVEXCell& edges) {
  VEXGeoFactoryProtected* make = VEXGeoFactoryProtected::GetFactoryProtectedInterface(_factory);
  VEXCldBody* result = nullptr;
  for (const VEXCell* cell : edges) {
    const auto* edge = dynamic_cast<const VEXEdge*>(cell);
    // Without a cloud or a direction every edge is passed over, and the result is null.
    if (!edge || !edge->GetCurve() || !cloud || direction.SquareNorm() == 0)
      continue;
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    const std::vector<VEXMathPoint> line =
        Descent(*cloud, *edge, direction, sag, reach).Follow(start.GetParam(), end.GetParam());
    if (line.empty())
      continue;
    // Made only when the first line is found, so that edges which all miss the cloud leave no
    // empty body behind. The scan below needs the body to be there.
    if (!result)
      result = make->CreateCldBody();
    VEXCldScan* scan = make->CreateCldScan(result);
    for (const VEXMathPoint& point : line)
      scan->AddPoint(static_cast<float>(point.x), static_cast<float>(point.y), static_cast<float>(point.z));
    scan->Close();
    result->AddCell(scan);
  }
  return result;
}
