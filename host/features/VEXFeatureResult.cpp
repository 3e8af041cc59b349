#include "VEXFeatureResult.h"

#include <algorithm>
#include <unordered_map>

#include "VEXIMechanicalImportInternal.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfInfiniteResult.h"
#include "VEXIMfLine.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfPoint.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIPHKCloudResult.h"
#include "VEXSpecObject.h"

namespace {

/// The cell of highest dimension when there is but one.
VEXCell* OnlyCell(VEXSpecObject& feature) {
  if (!feature.GetBody())
    return nullptr;
  VEXListPtrVEXCell cells;
  feature.GetBody()->GetAllCells(cells, feature.GetBody()->GetDimension());
  return cells.Size() == 1 ? cells[1] : nullptr;
}

template <int dimension> bool HasDimension(VEXSpecObject& feature) {
  return VEXFeatureResult::GetDimension(feature) == dimension;
}
bool IsPoint(VEXSpecObject& feature) { return HasDimension<0>(feature) && OnlyCell(feature); }
bool IsLine(VEXSpecObject& feature) { return VEXFeatureResult::GetGeometry(feature, VEXLine::MetaObject()); }
bool IsInfinite(VEXSpecObject& feature) {
  const VEXCell* cell = OnlyCell(feature);
  return cell && cell->IsInfinite();
}
bool IsCloud(VEXSpecObject& feature) { return feature.GetCloud(); }
bool IsShared(VEXSpecObject& feature) { return feature.isShared; }

} // namespace

bool VEXFeatureResult::IsGeometryClass(const VEXMetaClass* asked) {
  for (const VEXMetaClass* meta = asked; meta; meta = meta->GetBase())
    if (meta == VEXGeometry::MetaObject())
      return true;
  return false;
}

VEXBaseUnknown* VEXFeatureResult::GetGeometry(VEXSpecObject& feature, const VEXMetaClass* asked) {
  if (feature.GetCloud() && feature.GetCloud()->IsAKindOf(asked->GetName()))
    return feature.GetCloud();
  VEXCell* cell = OnlyCell(feature);
  VEXBaseUnknown* geometry = cell ? GetGeometry(*cell, asked) : nullptr;
  return geometry == cell ? nullptr : geometry;
}

VEXBaseUnknown* VEXFeatureResult::GetGeometry(VEXCell& cell, const VEXMetaClass* asked) {
  VEXGeometry* geometry = cell.IsAKindOf(asked->GetName()) ? &cell : cell.GetGeometry();
  if (!geometry || geometry->IsAKindOf(asked->GetName()))
    return geometry;
  if (auto* edge = dynamic_cast<VEXEdgeCurve*>(geometry)) // its members are what people drew
    for (VEXCurve* member = edge->GetNext(); member; member = edge->GetNext(member))
      if (member->IsAKindOf(asked->GetName()))
        return member;
  return nullptr;
}

int VEXFeatureResult::GetDimension(VEXSpecObject& feature) {
  return feature.GetBody() ? feature.GetBody()->GetDimension() : -1;
}

bool VEXFeatureResult::Allows(VEXSpecObject& feature, const VEXMetaClass* interface) {
  static const std::unordered_map<const VEXMetaClass*, bool (*)(VEXSpecObject&)> tests{
      {VEXIMfZeroDimResult::MetaObject(), HasDimension<0>},
      {VEXIMfMonoDimResult::MetaObject(), HasDimension<1>},
      {VEXIMfBiDimResult::MetaObject(), HasDimension<2>},
      {VEXIMfTriDimResult::MetaObject(), HasDimension<3>},
      {VEXIMfPoint::MetaObject(), IsPoint},
      {VEXIMfLine::MetaObject(), IsLine},
      {VEXIMfInfiniteResult::MetaObject(), IsInfinite},
      {VEXIPHKCloudResult::MetaObject(), IsCloud},
      {VEXIMechanicalImportInternal::MetaObject(), IsShared}};
  const auto test = tests.find(interface);
  return test == tests.end() || test->second(feature);
}

namespace {

std::vector<VEXCrvEvalResult> PlacesAlong(const VEXEdge& edge) {
  const VEXEdgeCurve* curve = edge.GetCurve();
  if (!curve)
    return {};
  VEXCrvParam start, end;
  edge.GetParams(start, end);
  std::vector<VEXCrvEvalResult> places(static_cast<std::size_t>(8 * curve->GetNumberOfArcs() + 1));
  curve->Eval({std::min(start, end), std::max(start, end)}, static_cast<int>(places.size()), EvalPoint, places.data());
  return places;
}

bool IsSameCell(const VEXCell* a, const VEXCell* b) {
  constexpr double tolerance = 1e-6;
  if (a->GetDimension() != b->GetDimension())
    return false;
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(a))
    return vertex->GetMathPoint().DistanceTo(static_cast<const VEXVertex*>(b)->GetMathPoint()) <= tolerance;
  if (const auto* face = dynamic_cast<const VEXFace*>(a))
    return face->GetSurface()->IsEqualTo(static_cast<const VEXFace*>(b)->GetSurface());
  const auto* edge = dynamic_cast<const VEXEdge*>(a);
  return !edge || std::ranges::equal(PlacesAlong(*edge), PlacesAlong(*static_cast<const VEXEdge*>(b)),
                                     [](const VEXCrvEvalResult& p, const VEXCrvEvalResult& q) {
                                       return p.point.DistanceTo(q.point) <= tolerance;
                                     });
}

} // namespace

bool VEXFeatureResult::IsSame(const VEXBody* a, const VEXBody* b) {
  if (!a || !b)
    return a == b;
  VEXListPtrVEXCell cells, others;
  a->GetAllCells(cells);
  b->GetAllCells(others);
  return std::equal(cells.begin(), cells.end(), others.begin(), others.end(), IsSameCell);
}
