/*
 * Gathers points from curves, surfaces, bodies, parts of wires and shown features into one set,
 * _points, which grows with each AddElement. Curves and surfaces are sampled at even ratios of
 * their limits. Bodies, faces and wires go through a VEXTessellate, whose results a store copies
 * into the set; Take runs this and keeps or drops the points on face borders. An error inside Take
 * empties the whole set, including what earlier calls added, so a caller reads it with
 * GetSetOfPoints after the last addition.
 */
#include "VEXKyDiscretiseOper.h"

#include <algorithm>
#include <memory>

#include "VEX3DBagRep.h"
#include "VEX3DFaceGP.h"
#include "VEX3DPointsGP.h"
#include "VEXCloudPoints.h"
#include "VEXI3DGeoVisu.h"
#include "VEXISpecObject.h"
#include "VEXKyEdgeLengths.h"
#include "VEXKyErrorManager.h"
#include "VEXKyLibraryName.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXSurfacicRep.h"
#include "VEXTopMeasures.h"
#include "VEXVisManager.h"
#include "VEXXHContext.h"

namespace {} // namespace

VEXKyDiscretiseOper::VEXKyDiscretiseOper(VEXGeometry* geometry) { AddElement(geometry); }

// Hands out the address of the member itself: later additions show in it, and it ends with the
// operator.
VEXMathSetOfPointsND* VEXKyDiscretiseOper::GetSetOfPoints() {
  if (_points.GetNumberOfPoints() == 0)
    return nullptr;
  _points.Pack();
  return &_points;
}

// Curves and surfaces

void VEXKyDiscretiseOper::AddElement(VEXGeometry* geometry) {
  if (auto* curve = dynamic_cast<VEXCurve*>(geometry))
    AddCurve(curve);
  else if (auto* surface = dynamic_cast<VEXSurface*>(geometry))
    AddSurface(surface);
  else
    VEXVisitPoints(geometry, [this](const VEXMathPoint& point) { _points.AddPoint(point); });
}

void VEXKyDiscretiseOper::AddCurve(const VEXCurve* curve) {
  // At least two samples, or the division by _nu - 1 would be by zero. The raised count stays and
  // also holds for surfaces added later.
  _nu = std::max(_nu, 2);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  // Each sample has a Run of its own, so a parameter where evaluation fails costs just that point.
  // With _nu = 5 the ratios are 0, 0.25, 0.5, 0.75 and 1, both ends included.
  for (int i = 0; i < _nu; ++i)
    VEXXHContext::Run([&] {
      VEXCrvParam param;
      param.SetParam(i / (_nu - 1.0), limits);
      _points.AddPoint(curve->EvalPoint(param));
    });
}

void VEXKyDiscretiseOper::AddSurface(const VEXSurface* surface) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  // A single sample in a direction lies in the middle, at 0.5; three lie at 0, 0.5 and 1.
  const auto ratio = [](int i, int n) { return n > 1 ? i / (n - 1.0) : 0.5; };
  // v runs fastest: sample (i, j) is the point i * _nv + j after those already in the set.
  for (int i = 0; i < _nu; ++i)
    for (int j = 0; j < _nv; ++j) {
      VEXSurParam param;
      param.SetParam(ratio(i, _nu), ratio(j, _nv), limits);
      _points.AddPoint(surface->EvalPoint(param));
    }
}

// Bodies

namespace {

/// Puts what a tessellator delivers into a set, and marks the points on the borders of faces.
class VEXKyDiscretiseTessStore : public VEXTessStore {
public:
  explicit VEXKyDiscretiseTessStore(VEXMathSetOfPointsND& points) : _points(points) {}

  void AddFace(VEXFace* face, VEXTessPointIter& iterator) override {
    // The offset is taken before the points are added, since the indices of edges and vertices
    // count from the first point of their face. With an offset of 120, index 7 is point 127 of the
    // set.
    _offsets.emplace_back(face, _points.GetNumberOfPoints());
    for (double xyz[3]; iterator.Next(xyz);)
      _points.AddPoint(xyz);
  }
  // Each face has its own list of n indices, as the same border points occur once in each face's
  // numbering.
  void AddEdge(VEXEdge*, int numberOfFaces, VEXFace** faces, int n, const int** indices) override {
    for (int i = 0; i < numberOfFaces; ++i)
      Mark(faces[i], n, indices[i]);
  }
  // Here there is just one index for each face, so each is passed as a list of length 1.
  void AddVertex(VEXVertex*, int n, VEXFace** faces, const int* indices) override {
    for (int i = 0; i < n; ++i)
      Mark(faces[i], 1, indices + i);
  }
  // Edges and curves tessellated on their own bring their points directly. Nothing is marked for
  // them, so RemoveMarked leaves them in.
  void AddEdge(VEXEdge*, const VEXMathSetOfPointsND& points) override { _points.AddSet(points); }
  void AddCurve(VEXCurve*, const VEXMathSetOfPointsND& points) override { _points.AddSet(points); }

  // A corner is marked by its vertex and again by the edges that meet there, so duplicates go
  // first; unique drops only neighbours, hence the sort. The marks are positions in the set as it
  // was filled, so this comes once, after everything has been delivered.
  void RemoveMarked() {
    std::sort(_marked.begin(), _marked.end());
    _marked.erase(std::unique(_marked.begin(), _marked.end()), _marked.end());
    _points.RemovePoints(VEXMathSetOfLongs(static_cast<int>(_marked.size()), _marked.data()));
  }

private:
  // A face with no recorded offset marks nothing, which is why faces have to be delivered before
  // edges and vertices.
  void Mark(const VEXFace* face, int n, const int* indices) {
    for (const auto& [known, offset] : _offsets)
      for (int i = 0; i < n && known == face; ++i)
        _marked.push_back(offset + indices[i]);
  }

  VEXMathSetOfPointsND& _points;
  std::vector<std::pair<const VEXFace*, int>> _offsets; // where the points of each face begin
  std::vector<int> _marked;
};

} // namespace

// The store is new for each call, but its offsets are positions in the whole set, so earlier
// points stay untouched by the marks. After an error the marks point at nothing, as Warn has
// emptied the set; RemoveMarked is then skipped.
bool VEXKyDiscretiseOper::Take(VEXTessellate& tessellate, bool withBorders) {
  VEXKyDiscretiseTessStore store(_points);
  const bool done = VEXXHContext::Run(
      [&] {
        tessellate.Run(store);
        tessellate.GetFaces(store);
        tessellate.GetEdges(store);
        tessellate.GetVertices(store);
      },
      [this](const VEXError& error) { Warn(error); });
  if (done && !withBorders)
    store.RemoveMarked();
  return done;
}

void VEXKyDiscretiseOper::Warn(const VEXError& error) {
  _points.Reset();
  VEXUnicodeString text = error.GetText();
  if (error.IsOutOfMemory())
    text.Append(VEXMsgCatalog::BuildMessage("VEXKyDiscretizationDialog", "VEXKyDiscretizationDialogWng"));
  // The dialog isn't deleted here, as it is asked to destroy itself later. An error without text
  // clears the set silently.
  if (!text.IsEmpty())
    (new VEXKyErrorManager(text, MessageType::Warning))->RequestDelayedDestruction();
}

// Only the face counts; the body is not looked at. The points on the face's borders stay in.
void VEXKyDiscretiseOper::AddElement(VEXBody*, VEXTessSettings* settings, VEXFace* face) {
  if (!settings || !face)
    return;
  VEXTessellate tessellate(nullptr, settings, nullptr, VEXKyLibraryName);
  tessellate.AddFace(face);
  Take(tessellate, true);
}

// Neighbouring faces each bring the points of their common edge, so those on borders are removed
// first. Unless facesOnly is set, AddBorders then puts points along the edges back.
void VEXKyDiscretiseOper::AddElement(VEXBody* body, VEXTessSettings* settings, int facesOnly) {
  if (!body || !settings)
    return;
  VEXTessellate tessellate(body, settings, nullptr, VEXKyLibraryName);
  if (Take(tessellate, false) && !facesOnly)
    AddBorders(body, settings);
}

namespace {

std::vector<const VEXCell*> FacesOfShells(const VEXBody* body) {
  std::vector<const VEXCell*> faces;
  // Domains and cells count from 1. A domain of another dimension than 2 ends the inner loop
  // before its first pass.
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    for (int k = 1; body->GetDomain(i)->GetDimension() == 2 && k <= body->GetDomain(i)->GetNumberOfCells(); ++k)
      faces.push_back(body->GetDomain(i)->GetCell(k));
  return faces;
}

} // namespace

// Works in two steps: first it gathers the curves on surfaces that really follow an edge, then it
// tessellates each for the shell faces lying on the same surface. An edge with a curve on each of
// two faces gets points from both.
void VEXKyDiscretiseOper::AddBorders(VEXBody* body, VEXTessSettings* settings) {
  const VEXGeoFactory* factory = body->GetContainer();
  // Ends may be off by twice the length tolerance: 0.001 allows 0.002. A body without a container
  // uses the default tolerance.
  const double near = 2 * (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetLengthTolerance();
  VEXListPtrVEXCell edges;
  body->GetAllCells(edges, 1);
  struct Line {
    VEXPCurve* curve;
    VEXCrvLimits limits;
  };
  std::vector<Line> lines;
  for (VEXCell* cell : edges)
    VEXXHContext::Run([&] {
      auto* edge = static_cast<VEXEdge*>(cell);
      int count = 0;
      // The array is freed here, the curves in it are not.
      const std::unique_ptr<VEXCurve*[]> curves(GetCurves(edge, count));
      for (int i = 0; i < count; ++i) {
        VEXCrvParam start, end;
        auto* on = dynamic_cast<VEXPCurve*>(curves[i]);
        // The order matters: GetLimitsOfEdge fills start and end, which the two distance checks
        // then evaluate. A curve whose ends miss the vertices of the edge is left out.
        if (on && GetLimitsOfEdge(edge, curves[i], start, end) &&
            on->EvalPoint(start).DistanceTo(edge->GetStartVertex()->GetMathPoint()) <= near &&
            on->EvalPoint(end).DistanceTo(edge->GetEndVertex()->GetMathPoint()) <= near)
          lines.push_back({on, VEXCrvLimits(start, end)});
      }
    });
  for (const VEXCell* face : FacesOfShells(body))
    for (const Line& line : lines)
      if (line.curve->GetSurface() == face->GetGeometry())
        VEXXHContext::Run([&] {
          VEXTessellate tessellate(nullptr, settings, nullptr, VEXKyLibraryName);
          tessellate.AddCurve(line.curve, line.limits);
          VEXKyDiscretiseTessStore store(_points);
          tessellate.Run(store);
          tessellate.GetEdges(store);
        });
}

// Parts of wires

namespace {

/// The edges of a wire body, each with the part of the whole length where it begins and that it takes.
struct Stretch {
  VEXEdge* edge;
  short orientation;
  double begin, part;
};

// Only the first domain of a body of dimension 1 is read; otherwise the result is empty. Edges of
// lengths 2, 3 and 5 begin at 0, 0.2 and 0.5 and take 0.2, 0.3 and 0.5.
std::vector<Stretch> StretchesOf(const VEXBody* body) {
  std::vector<Stretch> stretches;
  const auto* wire = body && body->GetDimension() == 1 ? dynamic_cast<VEXWire*>(body->GetDomain(1)) : nullptr;
  double length = 0;
  for (int i = 1; wire && i <= wire->GetNumberOfCells(); ++i) {
    auto* edge = static_cast<VEXEdge*>(wire->GetCell(i));
    stretches.push_back({edge, wire->GetCellOrientation(i), length, edge->GetLength()});
    length += stretches.back().part;
  }
  // The whole length is known only after the last edge, so lengths become ratios in a second pass.
  for (Stretch& stretch : stretches) {
    stretch.begin /= length;
    stretch.part /= length;
  }
  return stretches;
}

/// On a closed curve, counted on from where an edge on it begins.
VEXCrvParam CountOn(const VEXCurve* curve, const VEXCrvParam& start, const VEXCrvParam& end, const VEXCrvParam& param) {
  VEXCrvLimits whole;
  curve->GetMaxLimits(whole);
  const double round = whole.GetHigh().GetParam() - whole.GetLow().GetParam(), near = 1e-9 * round;
  const double t = param.GetParam(), low = std::min(start, end).GetParam(), high = std::max(start, end).GetParam();
  if (!curve->IsPeriodic() || (t >= low - near && t <= high + near))
    return param;
  // Shifts by whole rounds until the parameter is at or after low. With a round of 10 and an edge
  // from 8 to 12, parameter 1 gives floor(-0.7) = -1 and becomes 11.
  return {t - round * std::floor((t - low + near) / round), 0, 0};
}

/// The global ratio of a parameter on the curve of an edge; on other curves that of its point.
double RatioOf(const VEXBody* body, VEXCurve* curve, VEXCrvParam param) {
  for (const Stretch& stretch : StretchesOf(body)) {
    VEXCrvParam start, end;
    if (!GetLimitsOfEdge(stretch.edge, curve, start, end))
      continue;
    param = CountOn(curve, start, end, param);
    const VEXMassProperties1D lengths(curve, nullptr);
    const double whole = lengths.GetLengthFromParams(start, end);
    const double local = whole != 0 ? lengths.GetLengthFromParams(start, param) / whole : 0;
    // A reversed edge is run through from its end. With begin 0.2, part 0.3 and local 0.25 the
    // ratio is 0.275 forwards and 0.425 reversed.
    return stretch.begin + stretch.part * (stretch.orientation > 0 ? local : 1 - local);
  }
  double ratio = 0;
  VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(body, nullptr, curve->EvalPoint(param), ratio);
  return ratio;
}

} // namespace

void VEXKyDiscretiseOper::AddElement(VEXBody* body, VEXTessSettings* settings, VEXCrvParam* param1, VEXCrvParam* param2,
                                     VEXCurve* curve1, VEXCurve* curve2) {
  // Both points become global ratios, and the overload for ratios does the rest. An error while
  // the ratios are computed adds nothing and shows no warning.
  if (body && param1 && param2 && curve1 && curve2)
    VEXXHContext::Run(
        [&] { AddElement(body, settings, RatioOf(body, curve1, *param1), RatioOf(body, curve2, *param2)); });
}

void VEXKyDiscretiseOper::AddElement(VEXBody* body, VEXTessSettings* settings, double ratio1, double ratio2) {
  if (!settings)
    return;
  const auto [low, high] = std::minmax(ratio1, ratio2);
  VEXTessellate tessellate(nullptr, settings, nullptr, VEXKyLibraryName);
  for (const Stretch& stretch : StretchesOf(body)) {
    // The wanted range in ratios of this edge. For parts of 0.2, 0.3 and 0.5 and a range from 0.1
    // to 0.35, the first edge gives 0.5 to 1, the second 0 to 0.5, and the third 0 to 0, which is
    // skipped.
    double from = std::clamp((low - stretch.begin) / stretch.part, 0.0, 1.0);
    double to = std::clamp((high - stretch.begin) / stretch.part, 0.0, 1.0);
    // Written as a negation so that NaN skips the edge too, as happens when the whole length is 0.
    if (!(from < to))
      continue;
    // The ratios run along the wire, so on a reversed edge they are mirrored: 0.5 to 1 becomes 0
    // to 0.5.
    if (stretch.orientation < 0)
      std::tie(from, to) = std::pair(1 - to, 1 - from);
    tessellate.AddCurve(stretch.edge->GetCurve()->GetReferenceCurve(),
                        VEXCrvLimits(VEXKyGetParamAtRatio(stretch.edge, from), VEXKyGetParamAtRatio(stretch.edge, to)));
  }
  Take(tessellate, false);
}

// Features

namespace {

// The count is in points, with three floats for each.
void AddPoints(VEXMathSetOfPointsND& set, const float* coordinates, int points) {
  for (int i = 0; i < points; ++i)
    set.AddPoint(VEXMathPoint(coordinates[3 * i], coordinates[3 * i + 1], coordinates[3 * i + 2]));
}

} // namespace

void VEXKyDiscretiseOper::AddElement(const VEXISpecObject_var& feature) {
  VEXVisManager::GetVisManager()->Commit(); // the last change may not be drawn yet
  const VEXI3DGeoVisu_var visu = feature;
  VEXRep* shown = visu ? visu->GiveRep() : nullptr;
  const auto* bag = dynamic_cast<VEX3DBagRep*>(shown);
  // What isn't a bag is handled as a single child. Only the direct children of a bag are looked
  // at, and those that are no VEXSurfacicRep are passed over.
  for (int i = 0; i < (bag ? bag->GetNbChildren() : 1); ++i) {
    const auto* rep = dynamic_cast<VEXSurfacicRep*>(bag ? bag->GetChild(i) : shown);
    for (int k = 0; rep && k < rep->GeomNumberOfFaces(); ++k)
      if (const auto* face = dynamic_cast<VEX3DFaceGP*>(rep->GeomFace(k)))
        AddPoints(_points, face->GetVertices().data(), static_cast<int>(face->GetVertices().size()) / 3);
    for (int k = 0; rep && k < rep->GeomNumberOfElt(VEXSurfacicRep::WireEdge); ++k)
      if (const auto* edge = dynamic_cast<VEX3DPointsGP*>(rep->GeomElt(VEXSurfacicRep::WireEdge, k)))
        AddPoints(_points, edge->GetPoints(), edge->GetNbPoints());
  }
}
