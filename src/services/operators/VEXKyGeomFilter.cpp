/*
 * Finds cells whose surface or curves hide margins and has a segmentation operator build a body
 * without them. Run first drops an earlier result that nobody fetched, then decodes the input, and
 * DesextrapolateBody asks IsExtrapolated for the affected cells before it builds anything. The
 * result is this object's to remove until GetFilteredBody hands it out. Input and modes therefore
 * have to be set before Run, and the body fetched after it.
 */
#include "VEXKyGeomFilter.h"

#include "VEXKyCurveBasedServices.h"
#include "VEXKySegmentationOper.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologicalContext.h"
#include "VEXMargins.h"
#include "VEXXHContext.h"

VEXKyGeomFilter::VEXKyGeomFilter(VEXGeoFactory* factory, VEXTopData* data) : _factory(factory), _data(data) {
  if (data)
    VEXKyGetLevel(data->GetSoftwareConfiguration(), ModifGeomFilter);
}

VEXKyGeomFilter::~VEXKyGeomFilter() { RemoveUntaken(); }

void VEXKyGeomFilter::RemoveUntaken() {
  if (_filtered && !_taken) {
    const VEXKyTopologicalContext context(_data);
    VEXTopologicalOperator(_factory, context).RemoveBody(_filtered);
  }
  // Both are cleared even when nothing was removed, because GetFilteredBody marks a null result as
  // taken too, and the next result must start as this object's own.
  _filtered = nullptr;
  _taken = false;
}

HRESULT VEXKyGeomFilter::SetBody(const VEXBody* body, const VEXCell* cell) {
  _body = const_cast<VEXBody*>(body);
  _cell = const_cast<VEXCell*>(cell);
  return S_OK;
}

HRESULT VEXKyGeomFilter::SetSpecObject(const VEXISpecObject_var& feature) {
  _feature = feature;
  return S_OK;
}

HRESULT VEXKyGeomFilter::SetIsolateMode(unsigned char isolate) {
  _isolate = isolate;
  return S_OK;
}

HRESULT VEXKyGeomFilter::UseOriginalLimits(unsigned char use) {
  _originalLimits = use;
  return S_OK;
}

HRESULT VEXKyGeomFilter::Run() {
  RemoveUntaken();
  VEXBody_var body;
  VEXCell* cell = nullptr;
  if (const HRESULT found = DecodeInputData(body, cell); FAILED(found) || !body)
    return E_FAIL;
  VEXBody* filtered = nullptr;
  const HRESULT done = DesextrapolateBody(body, cell, filtered);
  _filtered = filtered;
  return done;
}

HRESULT VEXKyGeomFilter::DecodeInputData(VEXBody_var& body, VEXCell*& cell) const {
  cell = nullptr;
  // A feature wins over a body that was set as well. The cell stays null then, so the whole body
  // is examined.
  if (_feature)
    return GetBodyFromSpec(_feature, body);
  body = _body;
  cell = _cell;
  return _body ? S_OK : E_FAIL;
}

HRESULT VEXKyGeomFilter::DesextrapolateBody(VEXBody* body, VEXCell* cell, VEXBody*& filtered) const {
  constexpr int curvature = 2;
  constexpr unsigned char inSpace = 1;
  filtered = nullptr;
  const VEXKyTopologicalContext context(_data);
  const int level = VEXKyGetLevel(context.GetSoftwareConfiguration(), ModifGeomFilter);
  VEXListPtrVEXCell extrapolated;
  if (!_factory || !IsExtrapolated(body, cell, &extrapolated))
    return E_FAIL;
  VEXXHContext::Run([&] {
    const double tolerance = _factory->GetResolution();
    const auto take = [&](VEXKySegmentationOper&& segmentation) {
      segmentation.SetIsolateMode(_isolate);
      segmentation.Run();
      filtered = segmentation.GetResult();
    };
    // Below level 1 the segmentation gets the cell as it was set, possibly null. From level 1 on
    // it gets the list of extrapolated cells, and only there do the original limits count.
    if (level < 1)
      take({_factory, body, cell, curvature, 0, 0, tolerance, 0, 0, inSpace, context});
    else
      take({_factory, &extrapolated, body, curvature, 0, 0, tolerance, 0, 0, inSpace, context, _originalLimits});
  });
  // Since filtered was nulled at the start, a run that ends without a result shows here as E_FAIL.
  return filtered ? S_OK : E_FAIL;
}

HRESULT VEXKyGeomFilter::GetFilteredBody(VEXBody*& body) {
  body = _filtered;
  _taken = true;
  return body ? S_OK : E_FAIL;
}

namespace {

/// What a cell stands on: its surface, or all curves of its edge curve.
bool DecodeGeometry(const VEXCell* cell, std::vector<VEXGeometry*>& geometries) {
  VEXGeometry* geometry = cell ? cell->GetGeometry() : nullptr;
  if (dynamic_cast<VEXSurface*>(geometry)) {
    geometries.push_back(geometry);
    return true;
  }
  // Geometry that is neither a surface nor an edge curve gives false, which ends the scan in
  // IsExtrapolated.
  auto* curve = dynamic_cast<VEXEdgeCurve*>(geometry);
  return curve && VEXXHContext::Run([&] {
           VEXEdgeCurveIterator leaves(curve);
           leaves.SetRepetitions(0);
           leaves.SetLeafScan(1);
           while (VEXCurve* leaf = leaves.Next())
             geometries.push_back(leaf);
         });
}

bool ReachesFurther(VEXGeometry* geometry) {
  auto* surface = dynamic_cast<VEXSurface*>(geometry);
  // A surface is judged by its basis surface. Of the curves only a NURBS curve is asked; other
  // kinds count as not reaching further.
  return surface ? VEXHidesMargins(surface->GetBasisSurface())
                 : dynamic_cast<VEXNurbsCurve*>(geometry) && VEXHidesMargins(geometry);
}

} // namespace

unsigned char VEXKyGeomFilter::IsExtrapolated(const VEXBody* body, const VEXCell* cell,
                                              VEXListPtrVEXCell* extrapolated) const {
  VEXListPtrVEXCell cells;
  if (cell)
    cells.Append(const_cast<VEXCell*>(cell));
  // Edges are collected only when there are no faces: a box yields its 6 faces and none of its 12
  // edges. A given cell skips the loop.
  for (int dimension = 2; body && dimension >= 1 && !cells.Size(); --dimension)
    body->GetAllCells(cells, dimension);
  bool any = false;
  for (VEXCell* one : cells) {
    std::vector<VEXGeometry*> geometries;
    if (!DecodeGeometry(one, geometries))
      break;
    if (std::none_of(geometries.begin(), geometries.end(), ReachesFurther))
      continue;
    any = true;
    if (extrapolated && !extrapolated->Locate(one))
      extrapolated->Append(one);
  }
  return any;
}

HRESULT VEXKyGeomFilter::GetCorrespondingGeometry(const VEXGeometry* geometry, VEXListPtrVEXGeometry& found) {
  found.RemoveAll();
  const VEXHDKJournalList* journal = _data ? _data->GetJournal() : nullptr;
  if (!journal || !geometry)
    return E_FAIL;
  // The list was emptied above, so its size tells whether the journal led anywhere.
  const bool done = VEXXHContext::Run([&] { journal->FindLasts(geometry, found, 1); });
  return done && found.Size() ? S_OK : E_FAIL;
}
