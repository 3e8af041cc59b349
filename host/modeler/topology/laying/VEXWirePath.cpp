/*
 * Takes a wire as a row of steps, each an edge with its orientation, finds places on it and cuts
 * it there. Part sorts the places along the wire by their rank; Parting relies on that order while
 * it collects the steps, divided where needed, and the indices before which the wire is cut. It
 * then deals the steps out into stretches, which MakeBody can turn into a new body while the
 * history notes what each edge comes from.
 */
#include "VEXWirePath.h"

#include <algorithm>

#include "VEXEdgeParts.h"
#include "VEXEdgeSearch.h"
#include "VEXTemporary.h"

VEXWirePath::VEXWirePath(const VEXDomain* wire) {
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
    if (auto* edge = static_cast<VEXEdge*>(wire->GetCell(i)))
      _steps.push_back({edge, wire->GetCellOrientation(i), edge});
}

// Two reversals cancel out: orientation -1 with sense -1 rises along the wire.
bool VEXWirePath::IsRising(int edge) const {
  const Step& step = _steps[static_cast<std::size_t>(edge)];
  return step.orientation * step.edge->GetSense() > 0;
}

VEXVertex* VEXWirePath::GetStart(std::size_t edge) const {
  const Step& step = _steps[edge];
  return step.orientation > 0 ? step.edge->GetStartVertex() : step.edge->GetEndVertex();
}

VEXVertex* VEXWirePath::GetEnd(std::size_t edge) const {
  const Step& step = _steps[edge];
  return step.orientation > 0 ? step.edge->GetEndVertex() : step.edge->GetStartVertex();
}

std::vector<VEXWirePath> VEXWirePath::AllOf(const VEXBody* body) {
  std::vector<VEXWirePath> wires;
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    if (body->GetDomain(i)->GetDimension() == 1)
      wires.emplace_back(body->GetDomain(i));
  return wires;
}

// Needs at least one step. The vertices must be the same object; two at the same point don't close
// a wire.
bool VEXWirePath::IsClosed() const { return GetStart(0) == GetEnd(_steps.size() - 1); }

VEXWirePlace VEXWirePath::Find(const VEXMathPoint& point) const {
  VEXWirePlace nearest;
  for (std::size_t i = 0; i < _steps.size(); ++i) {
    const VEXCurvePart part = VEXPartOf(_steps[i].edge);
    // The negative distance marks that nothing is found yet. On a tie the earlier edge stays, so a
    // corner is usually given as the end of the edge before it.
    if (const auto foot = part.search.Find(point, &part.range);
        nearest.distance < 0 || foot.distance < nearest.distance)
      nearest = {static_cast<int>(i), foot.parameter, foot.point, foot.distance};
  }
  return nearest;
}

double VEXWirePath::GetRank(const VEXWirePlace& place) const {
  const auto [low, high] = VEXRangeOf(_steps[static_cast<std::size_t>(place.edge)].edge);
  // At parameter 4 of edge 2 with a range from 0 to 10 the rank is 2.4 if the edge rises along the
  // wire, otherwise 2.6.
  const double ratio = (place.param - low) / (high - low);
  return place.edge + (IsRising(place.edge) ? ratio : 1 - ratio);
}

/// The steps of a wire, parted at places; it knows before which of them the wire is cut.
class VEXWirePath::Parting {
public:
  Parting(VEXGeoFactory* factory, const VEXWirePath& path, const std::vector<VEXWirePlace>& places)
      : _factory(factory) {
    for (std::size_t i = 0; i < path._steps.size(); ++i)
      Add(path, i, places);
  }
  std::vector<Steps> GetStretches(bool isClosed) {
    // A round without cuts is handled as a line and comes out as one stretch.
    return isClosed && !_cuts.empty() ? GetStretchesOfRound() : GetStretchesOfLine();
  }

private:
  void Add(const VEXWirePath& path, std::size_t number, const std::vector<VEXWirePlace>& places) {
    const Step& step = path._steps[number];
    const double near = _factory->GetResolution();
    const VEXMathPoint from = path.GetStart(number)->GetMathPoint(), to = path.GetEnd(number)->GetMathPoint();
    std::vector<double> inside;
    VEXMathPoint last = from;
    bool isCutAtEnd = false;
    for (const VEXWirePlace& place : places) {
      if (static_cast<std::size_t>(place.edge) != number)
        continue;
      // The rank within the edge tells its start from its end when both are the same point, as on
      // a circle. A place at either end cuts between steps and doesn't divide the edge.
      const double rank = path.GetRank(place) - place.edge;
      if (place.point.DistanceTo(from) <= near && rank < 0.5)
        CutHere();
      else if (place.point.DistanceTo(to) <= near && rank > 0.5)
        isCutAtEnd = true;
      else if (inside.empty() || place.point.DistanceTo(last) > near)
        inside.push_back(place.param), last = place.point;
    }
    if (inside.empty())
      _steps.push_back(step);
    else
      AddParts(step, path.IsRising(static_cast<int>(number)), inside);
    // Only now, with the steps of this edge added, does the index lie behind it.
    if (isCutAtEnd)
      CutHere();
  }

  void AddParts(const Step& step, bool isRising, std::vector<double>& at) {
    // The places come in the order of the wire, so their parameters fall on an edge that doesn't
    // rise. They are sorted for the division, and the parts are turned back into the order of the
    // wire afterwards.
    std::sort(at.begin(), at.end());
    std::vector<VEXEdge_var> parts = VEXPartEdge(_factory, step.edge, at);
    if (!isRising)
      std::reverse(parts.begin(), parts.end());
    for (std::size_t i = 0; i < parts.size(); ++i) {
      if (i > 0)
        CutHere();
      _steps.push_back({parts[i], step.orientation, step.edge, VEXHDKJournal::Division});
    }
  }

  void CutHere() {
    // The end of one edge and the start of the next give the same index and must count as one cut.
    if (_cuts.empty() || _cuts.back() != _steps.size())
      _cuts.push_back(_steps.size());
  }

  std::vector<Steps> GetStretchesOfRound() {
    // On a round a cut behind the last step is the cut before the first: with 5 steps, cuts 2 and
    // 5 become 0 and 2.
    if (_cuts.back() == _steps.size()) { // the seam is one place
      _cuts.pop_back();
      if (_cuts.empty() || _cuts.front() != 0)
        _cuts.insert(_cuts.begin(), 0);
    }
    std::vector<Steps> stretches;
    for (std::size_t i = 0; i < _cuts.size(); ++i) {
      Steps& stretch = stretches.emplace_back();
      // The last stretch runs on over the seam to the first cut: with 5 steps and cuts 1 and 3 the
      // stretches are 1, 2 and 3, 4, 0.
      const std::size_t end = i + 1 < _cuts.size() ? _cuts[i + 1] : _steps.size() + _cuts[0];
      for (std::size_t k = _cuts[i]; k < end; ++k)
        stretch.push_back(_steps[k % _steps.size()]);
    }
    return stretches;
  }

  std::vector<Steps> GetStretchesOfLine() {
    std::vector<Steps> stretches;
    auto begin = _steps.begin();
    // A cut at 0 leaves the first stretch empty, one behind the last step the last.
    for (const std::size_t cut : _cuts) {
      const auto end = _steps.begin() + static_cast<std::ptrdiff_t>(cut);
      stretches.emplace_back(begin, end);
      begin = end;
    }
    stretches.emplace_back(begin, _steps.end());
    return stretches;
  }

  VEXGeoFactory* _factory;
  Steps _steps;
  std::vector<std::size_t> _cuts;
};

std::vector<VEXWirePath::Steps> VEXWirePath::Part(VEXGeoFactory* factory, std::vector<VEXWirePlace> places) const {
  std::sort(places.begin(), places.end(),
            [this](const VEXWirePlace& a, const VEXWirePlace& b) { return GetRank(a) < GetRank(b); });
  return Parting(factory, *this, places).GetStretches(IsClosed());
}

VEXBody* VEXWirePath::MakeBody(VEXGeoFactory* factory, const std::vector<Steps>& wires, VEXCellHistory& history) {
  // Held as a temporary until Keep hands it to the caller; without a wire in it, it isn't kept.
  VEXTemporary<VEXBody> body(factory->CreateBody());
  for (const Steps& steps : wires) {
    if (steps.empty())
      continue;
    VEXDomain* wire = body->CreateDomain(1);
    std::vector<VEXCell*> edges;
    for (const Step& step : steps) {
      wire->AddCell(step.edge, 1, step.orientation);
      history.Note(step.how, step.from, step.edge);
      edges.push_back(step.edge);
    }
    body->AddDomain(wire);
    history.NoteBorders(edges);
  }
  return body->GetNumberOfDomains() > 0 ? body.Keep() : nullptr;
}
