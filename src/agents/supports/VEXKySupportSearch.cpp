/*
 * Collects the features, or in datum mode also the geometry, that carry an element, in a set owned
 * by the caller. SearchInputs walks back through what a feature was built from, AddOrigins takes
 * the features a moved element came from, and KeepRelated thins out the result for one cell. The
 * free functions at the end need no search object: one lists the cells that lie on a surface, the
 * other picks from known supports those that belong to a given cell. Calls that may fail go
 * through VEXXHContext::Run, and the callers differ in what they make of a failure.
 */
#include "VEXKySupportSearch.h"

#include "VEXBRepDecode.h"
#include "VEXEdgeCurve.h"
#include "VEXIGeometricalElement.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIMove.h"
#include "VEXKyStillThere.h"
#include "VEXPoint.h"
#include "VEXXHContext.h"

namespace {

VEXISpecObject_var GetLeafFeature(const VEXPathElement* path) {
  return path ? VEXISpecObject_var(path->GetElement(path->GetSize())) : VEXISpecObject_var();
}

/// The geometry under the cells of its bodies, of domains of one kind.
template <class Domain, class Act> void ForEachGeometry(const VEXISpecObject_var& feature, const Act& act) {
  // The feature must not be null here. The list of bodies is owned by this function, and a null
  // list is walked as an empty one.
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> bodies(feature->GetObjects(VEXBody::ClassName()));
  for (const VEXBody_var body : bodies ? *bodies : VEXListValVEXBaseUnknown_var())
    for (int d = 1; d <= body->GetNumberOfDomains(); ++d)
      if (const auto* domain = dynamic_cast<Domain*>(body->GetDomain(d)))
        for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
          act(domain->GetCell(i), domain->GetCell(i)->GetGeometry());
}

/// Whether a cell comes from this feature or lies on it. A feature that cannot tell counts as yes.
bool IsRelated(VEXIBRepAccess& access, const VEXISpecObject_var& feature) {
  VEXListValVEXBaseUnknown_var answers;
  // Run has to come first, since it fills the answers that are counted after it.
  return !VEXXHContext::Run([&] { access.GetAccessesRelativeTo(feature, 1, answers); }) || answers.Size() > 0;
}

} // namespace

// The first match wins: a feature that answers as both curve and surface counts as 1. With no
// match the result is -1.
int VEXKySupportSearch::GetDimension(const VEXISpecObject_var& feature) const {
  return VEXIMfZeroDimResult_var(feature)   ? 0
         : VEXIMfMonoDimResult_var(feature) ? 1
         : VEXIMfBiDimResult_var(feature)   ? 2
         : VEXIMfTriDimResult_var(feature)  ? 3
                                            : -1;
}

bool VEXKySupportSearch::Add(const VEXISpecObject_var& feature) {
  // A feature that is no longer there is not added, and the caller learns this from the result.
  if (!VEXKyIsFeatureStillThere(feature))
    return false;
  _supports.AddElement(GetWholePath(feature));
  return true;
}

bool VEXKySupportSearch::AddOrigins(const VEXBaseUnknown_var& element) {
  const VEXIMove_var moved(element);
  VEXListValVEXISpecObject_var origins;
  // An element that wasn't moved, or whose origins can't be read, gives false, and Analyse goes on
  // with the inputs.
  if (!moved || !VEXXHContext::Run([&] { moved->GetFeatures(origins); }))
    return false;
  bool isAny = false;
  // The loop doesn't stop at the first success. If the second and third of three origins carry the
  // element, both are added.
  for (const VEXISpecObject_var& origin : origins)
    isAny |= Carries(origin) && Add(origin);
  return isAny;
}

void VEXKySupportSearch::KeepRelated(VEXIBRepAccess& access) {
  // The loop walks a copy because supports are removed on the way. A support whose leaf is bare
  // geometry has no feature to compare with and stays.
  for (const VEXPathElement_var& support : std::vector(_supports.GetElements()))
    if (const VEXISpecObject_var feature = GetLeafFeature(support); feature && !IsRelated(access, feature))
      _supports.RemoveElement(support);
}

void VEXKySupportSearch::SearchInputs(const VEXISpecObject_var& feature, int depth) {
  if (!feature)
    return;
  const VEXListValVEXISpecObject_var inputs = GetInputs(feature);
  // The walk has reached a feature with no inputs, so in datum mode its own geometry is the last
  // place to look.
  if (_takesGeometry && !inputs.Size())
    return AddGeometry(feature);
  // With depth 2, an input that carries is offered, and one that only leads on is searched with
  // depth 1. Its inputs may still be offered but are not followed, so the walk ends even if
  // features refer to each other in a circle.
  for (const VEXISpecObject_var& input : inputs)
    if (Carries(input))
      Offer(feature, input, depth);
    else if (depth > 1 && LeadsOn(input))
      SearchInputs(input, depth - 1);
}

void VEXKySupportSearch::AddGeometry(const VEXISpecObject_var& feature) {
  // The path holds the geometry alone, without a feature. KeepRelated recognises such supports by
  // that.
  const auto add = [this](VEXGeometry* carrier) {
    _supports.AddElement(VEXPathElement_var::Take(new VEXPathElement(carrier)));
  };
  if (_type == VEXCurveOnSurfaces)
    ForEachGeometry<VEXWire>(feature, [&](VEXCell*, VEXGeometry* geometry) {
      const auto* edgeCurve = dynamic_cast<VEXEdgeCurve*>(geometry);
      // An edge curve gathers several curves, and those drawn on a surface name it. Two of them on
      // different surfaces add both.
      for (VEXCurve* curve = nullptr; edgeCurve && (curve = edgeCurve->GetNext(curve));)
        if (const auto* onSurface = dynamic_cast<VEXPCurve*>(curve))
          add(onSurface->GetSurface());
    });
  else
    ForEachGeometry<VEXVertexInVolume>(feature, [&](VEXCell*, VEXGeometry* geometry) {
      // Points work the same way: a macro point gathers the points, and those on a curve lead to
      // it.
      const auto* gathered = dynamic_cast<VEXMacroPoint*>(geometry);
      for (VEXPoint* point = nullptr; gathered && (point = gathered->GetNext(point));)
        if (const auto* onCurve = dynamic_cast<VEXPointOnCurve*>(point))
          add(onCurve->GetCurve());
    });
}

bool VEXKyLiesOnSurface(const VEXEdgeCurve* edgeCurve) {
  for (VEXCurve* curve = nullptr; edgeCurve && (curve = edgeCurve->GetNext(curve));) {
    if (dynamic_cast<VEXPCurve*>(curve))
      return true;
    if (const auto* nested = dynamic_cast<VEXEdgeCurve*>(curve))
      return VEXKyLiesOnSurface(nested);
  }
  return false;
}

void VEXKyListSupportedCells(VEXPathElement* element, VEXElemAndSuppAcquType type, VEXListPtrVEXCell& cells) {
  // The list is emptied before the tests, so for a point, or a path without a feature, the caller
  // gets an empty list and not an old one.
  cells.RemoveAll();
  const VEXISpecObject_var feature = GetLeafFeature(element);
  if (type != VEXCurveOnSurfaces || !feature)
    return;
  ForEachGeometry<VEXDomain>(feature, [&cells](VEXCell* cell, VEXGeometry* geometry) {
    if (VEXKyLiesOnSurface(dynamic_cast<VEXEdgeCurve*>(geometry))) {
      // The list holds plain pointers, so the reference is added by hand and whoever receives the
      // list has to release it.
      cell->AddRef();
      cells.Append(cell);
    }
  });
}

void VEXKyFindSupportsOf(VEXCell* cell, VEXPathElement* element, VEXSO* supports, VEXSO*& found) {
  // Without a cell, found stays as the caller passed it, possibly null.
  if (!cell)
    return;
  const std::vector<VEXPathElement_var> candidates = // the caller may have asked for the very set that holds them
      supports ? supports->GetElements() : std::vector<VEXPathElement_var>();
  if (found)
    found->Empty();
  else
    found = new VEXSO;
  const VEXISpecObject_var feature(element);
  const VEXIBRepAccess_var access(VEXBRepDecode(cell, VEXIGeometricalElement_var(feature)));
  // From here on found is a set, so a cell that can't be decoded gives an empty one and not null.
  if (!access)
    return;
  for (const VEXPathElement_var& support : candidates) {
    VEXListValVEXBaseUnknown_var answers;
    // The result of Run is not looked at: after a failure without answers the support is left out,
    // whereas IsRelated counts a failure as yes.
    VEXXHContext::Run([&] { access->GetAccessesRelativeTo(GetLeafFeature(support), 1, answers); });
    if (answers.Size())
      found->AddElement(support);
  }
}
