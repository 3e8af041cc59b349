// Cells are converted in their body.

#include "VEXKyElementCells.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCrvToNurbsCrvOperator.h"
#include "VEXTopSurToNurbsSurOperator.h"
#include "VEXXHContext.h"

// Converts edges or faces of a body to NURBS form, either exactly or within given limits. The
// constructors all end in Convert, which takes the dimension from the first cell, creates the
// matching converter, hands it the settings and keeps its result. A report pointer selects the
// exact way, on which tolerance, bounds and continuity are not passed on; without a report they
// are. When the input does not fit or a setting is refused, Convert leaves the result as it was.
struct VEXKySegmentationOper::Settings {
  double tolerance = 0; // 0: exact, and nothing else counts
  int continuity = 0, maxDegreeU = 0, maxDegreeV = 0, maxSegmentsU = 0, maxSegmentsV = 0;
  bool inSpace = false, originalLimits = false;
};

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, VEXCell* cell, int& report,
                                             VEXTopData* data)
    : VEXKySegmentationOper(factory, body, data) {
  // Cleared first, since Convert writes it only after a converter has run. Input that does not fit
  // and a refused setting thus both read as 0.
  report = 0;
  Convert(cell, nullptr, {}, &report);
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXBody* body, VEXCell* cell, int continuity,
                                             int maxDegreeU, int maxDegreeV, double tolerance, int maxSegmentsU,
                                             int maxSegmentsV, unsigned char inSpace, VEXTopData* data)
    : VEXKySegmentationOper(factory, body, data) {
  Convert(cell, nullptr,
          {tolerance, continuity, maxDegreeU, maxDegreeV, maxSegmentsU, maxSegmentsV, inSpace != 0, false}, nullptr);
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXListPtrVEXCell* cells, VEXBody* body,
                                             int& report, VEXTopData* data)
    : VEXKySegmentationOper(factory, body, data) {
  report = 0;
  Convert(nullptr, cells, {}, &report);
}

VEXKySegmentationOper::VEXKySegmentationOper(VEXGeoFactory* factory, VEXListPtrVEXCell* cells, VEXBody* body,
                                             int continuity, int maxDegreeU, int maxDegreeV, double tolerance,
                                             int maxSegmentsU, int maxSegmentsV, unsigned char inSpace,
                                             VEXTopData* data, unsigned char originalLimits)
    : VEXKySegmentationOper(factory, body, data) {
  Convert(
      nullptr, cells,
      {tolerance, continuity, maxDegreeU, maxDegreeV, maxSegmentsU, maxSegmentsV, inSpace != 0, originalLimits != 0},
      nullptr);
}

namespace {

/// The cells of a dimension that are listed, else all of the body.
VEXListPtrVEXCell CellsToConvert(const VEXBody* body, const VEXListPtrVEXCell* listed, int dimension) {
  VEXListPtrVEXCell all, cells;
  body->GetAllCells(all, dimension);
  // An empty list counts as no list. A list without a cell of the wanted dimension gives an empty
  // list instead, and Convert then stops: three edges listed for a body whose first cell is a face
  // convert nothing.
  if (!listed || !listed->Size())
    return all;
  for (VEXCell* cell : *listed)
    if (cell && cell->GetDimension() == dimension)
      cells.Append(cell);
  return cells;
}

/// Applies a setting unless one was refused before; 0 leaves a bound open.
class Application {
public:
  // The first status other than 0 sticks, and later setters are not even called. With setters that
  // would give 0, 5 and 0, the third is skipped and IsRefused is true.
  template <class F> void Apply(F setting) { _status = _status ? _status : setting(); }
  template <class F> void Bound(int value, F setting) {
    if (value)
      Apply([&] { return setting(value); });
  }
  bool IsRefused() const { return _status != 0; }

private:
  int _status = 0;
};

} // namespace

void VEXKySegmentationOper::Convert(VEXCell* cell, const VEXListPtrVEXCell* listed, const Settings& wanted,
                                    int* report) {
  // This cell settles for the whole run whether edges or faces are converted; listed cells of
  // another dimension are dropped.
  VEXCell* first = cell && _body && _body->GetDomain(1) ? cell : VEXKyFirstCell(_body);
  if (!_factory || !first || first->GetDimension() < 1 || first->GetDimension() > 2)
    return;
  _onFace = first->GetDimension() == 2;
  const VEXListPtrVEXCell cells = cell ? VEXListPtrVEXCell() : CellsToConvert(_body, listed, first->GetDimension());
  if (!cell && !cells.Size())
    return;
  const VEXKyTopologicalContext context(_data);
  const auto take = [&](VEXTopNurbsConversion& converter, const Application& settings) {
    if (settings.IsRefused())
      return;
    converter.Run();
    // Fetched here because the converter is destroyed when the lambda ends. After a refusal
    // neither the result nor the report is touched.
    _result = converter.GetResult();
    if (report)
      converter.GetReport(*report);
  };
  VEXXHContext::Run([&] {
    Application settings;
    if (_onFace) {
      const std::unique_ptr<VEXTopSurToNurbsSurOperator> converter(
          cell ? VEXCreateTopSurToNurbsSurOperator(_factory, context, _body, cell)
               : VEXCreateTopSurToNurbsSurOperator(_factory, context, _body, cells));
      if (!report) {
        settings.Apply([&] { return converter->SetTolerance(wanted.tolerance); });
        settings.Bound(wanted.maxDegreeU, [&](int degree) { return converter->SetMaxDegreeU(degree); });
        settings.Bound(wanted.maxDegreeV, [&](int degree) { return converter->SetMaxDegreeV(degree); });
        settings.Bound(wanted.maxSegmentsU, [&](int segments) { return converter->SetMaxSegmentsU(segments); });
        settings.Bound(wanted.maxSegmentsV, [&](int segments) { return converter->SetMaxSegmentsV(segments); });
        settings.Apply([&] { return converter->SetContinuity(wanted.continuity); });
      }
      settings.Apply([&] { return converter->SetOption(0); });
      // Only the constructor that takes originalLimits can ask for this, and it acts on faces
      // alone, since the edge branch does not read it.
      if (wanted.originalLimits)
        converter->SetOriginalLimits(1);
      take(*converter, settings);
      return;
    }
    const std::unique_ptr<VEXTopCrvToNurbsCrvOperator> converter(
        cell ? VEXCreateTopCrvToNurbsCrvOperator(_factory, context, _body, cell)
             : VEXCreateTopCrvToNurbsCrvOperator(_factory, context, _body, cells));
    // The cast holds because the dimension can only be 1 here. For a list, the first edge alone
    // decides whether the curves are treated as lying on a surface, and on which one.
    const auto* onSurface = dynamic_cast<VEXPCurve*>(GetFirstCurve(static_cast<VEXEdge*>(first)));
    if (!report) {
      settings.Apply([&] { return converter->SetTolerance(wanted.tolerance); });
      // A curve has a single parameter, so the U bounds serve it and the V bounds are ignored.
      settings.Bound(wanted.maxDegreeU, [&](int degree) { return converter->SetMaxDegree(degree); });
      settings.Bound(wanted.maxSegmentsU, [&](int segments) { return converter->SetMaxSegments(segments); });
      settings.Apply([&] { return converter->SetContinuity(wanted.continuity); });
    }
    // On the exact way a curve on a surface is kept there and any other is converted in space;
    // otherwise the caller's inSpace decides.
    settings.Apply([&] { return converter->Set3DMode(report ? !onSurface : wanted.inSpace); });
    settings.Apply([&] { return converter->SetOption(0); });
    if (onSurface)
      settings.Apply([&] { return converter->SetSupportSurface(onSurface->GetSurface()); });
    take(*converter, settings);
  });
}
