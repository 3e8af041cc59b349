/*
 * Finds what carries the last element of a path: surfaces for a curve on surfaces, curves
 * otherwise. The search runs once, in the constructor, and fills a set that the queries then read;
 * a copy takes over the other's results without searching. Depending on the options it draws on
 * the picked feature, the origins of the cell, the faces round an edge and the inputs of features,
 * and at the end it may replace supports by what absorbed them. The owner is held by a plain
 * pointer and used by later queries, so it must outlive this object.
 */
#include "l_VEXFeatAndSupp.h"

#include <algorithm>
#include <functional>

#include "VEXBRepDecode.h"
#include "VEXEdgeCurve.h"
#include "VEXGmoUtilitiesPHKTool.h"
#include "VEXIDescendants.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyIsoparamCurve.h"
#include "VEXIMfBRep.h"
#include "VEXIMfRsur.h"
#include "VEXIPHKCurvePar.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXIPHKProject.h"
#include "VEXIPHKTransfo.h"
#include "VEXIParentChildrenList.h"
#include "VEXIPathAccess.h"
#include "VEXIPrtPart.h"
#include "VEXISpecVisibleChild.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySupportSearch.h"
#include "VEXMecModServices.h"
#include "VEXMmrAbsorptionServices.h"
#include "VEXUILevelManager.h"

namespace {

constexpr int MostInputsDeep = 5;

// Gives null only for null: where there is no visible feature, the given one stands for itself.
VEXISpecObject_var GetVisible(const VEXISpecObject_var& feature) {
  const VEXISpecObject_var visible = VEXMecModServices::GetVisibleFeature(feature);
  return visible ? visible : feature;
}

// The identity moves nothing, so such a feature does not stop the search.
bool IsATransformation(const VEXISpecObject_var& feature) {
  const VEXIPHKTransfo_var transformation(feature);
  return transformation && !transformation->GetTransformation().IsIdentity();
}

/// A single edge in space lies on nothing, whatever it was made from.
bool IsFreeEdge(const VEXISpecObject_var& feature) {
  const VEXBody* body = FindBodyInSpec(feature);
  const VEXDomain* domain = body ? body->GetDomain(1) : nullptr;
  // Only the first domain is looked at, counted from 1, and it must hold exactly one cell. A wire
  // of two edges is thus not taken for a free edge.
  const auto* edge = domain && domain->GetNumberOfCells() == 1 ? dynamic_cast<VEXEdge*>(domain->GetCell(1)) : nullptr;
  return edge && !VEXKyLiesOnSurface(dynamic_cast<VEXEdgeCurve*>(edge->GetGeometry()));
}

int CountFaces(const VEXISpecObject_var& feature) {
  VEXListPtrVEXCell faces;
  if (const VEXBody* body = FindBodyInSpec(feature))
    body->GetAllCells(faces, 2);
  return faces.Size();
}

/// Follows what features are to their inputs, not only that they have them.
class FeatureSearch : public VEXKySupportSearch {
public:
  using Extract = std::function<VEXPathElement_var(const VEXBaseUnknown_var&)>;
  FeatureSearch(VEXElemAndSuppAcquType type, VEXSO& supports, unsigned options, Extract wholePath)
      : VEXKySupportSearch(type, supports, options & l_VEXFeatAndSupp::SearchGeometry), _options(options),
        _wholePath(std::move(wholePath)) {}

  void SearchInputs(const VEXISpecObject_var& feature, int depth) override {
    // What carried the shape before it was moved need not carry it afterwards, so the inputs of a
    // real transformation are not followed.
    if (!feature || IsATransformation(feature))
      return;
    // The depth is replaced for these kinds, not counted down: a search that arrives with 5 goes
    // on with 1.
    if (VEXIPHKProject_var(feature) || VEXIKyIsoparamCurve_var(feature) || VEXIPHKCurvePar_var(feature))
      depth = 1;
    // Here the curve is itself the support, so it is added directly and the base search goes on
    // with depth 0.
    if (const VEXIPHKPointOnCurve_var point(feature);
        point && _type == VEXPointOnCurves && (_options & l_VEXFeatAndSupp::SearchFeatures))
      if (const VEXISpecObject_var curve = point->GetCurve()) {
        Add(curve);
        depth = 0;
      }
    VEXKySupportSearch::SearchInputs(feature, depth);
  }

private:
  VEXListValVEXISpecObject_var GetInputs(const VEXISpecObject_var& feature) const override {
    VEXListValVEXBaseUnknown_var parents;
    if (const VEXIParentChildrenList_var family(feature); family)
      family->GetParents(parents);
    VEXListValVEXISpecObject_var inputs;
    // The conversion to the loop variable gives null for parents that are no spec objects, and
    // these are left out.
    for (const VEXISpecObject_var input : parents)
      if (input)
        inputs.Append(input);
    return inputs;
  }
  VEXPathElement_var GetWholePath(const VEXISpecObject_var& feature) const override { return _wholePath(feature); }
  // The interface is asked first, so such a feature counts as a surface even where the base class
  // would answer -1.
  int GetDimension(const VEXISpecObject_var& feature) const override {
    return VEXIMfRsur_var(feature) ? 2 : VEXKySupportSearch::GetDimension(feature);
  }
  // The base class follows inputs one dimension below the wanted one: 1 for a curve on surfaces, 0
  // for a point on curves. Curves are followed here even if their dimension is unknown.
  bool LeadsOn(const VEXISpecObject_var& input) const override {
    return VEXKySupportSearch::LeadsOn(input) || (_type == VEXCurveOnSurfaces && VEXCurve_var(input));
  }

  // If the user is not asked or says nothing, status stays 0 and the support is added as it is.
  // With 1 its visible feature takes its place, but a VEXIMfBRep is left out. With 2 the support
  // is passed over and its own inputs are searched at the same depth. Other values drop it.
  void Offer(const VEXISpecObject_var& user, const VEXISpecObject_var& support, int depth) override {
    int status = 0;
    if (const VEXISpecVisibleChild_var visible(user); visible && _type == VEXCurveOnSurfaces)
      visible->GetStatus(support, status);
    if (status == 0)
      Add(support);
    else if (status == 1 && !VEXIMfBRep_var(support))
      Add(GetVisible(support));
    else if (status == 2)
      SearchInputs(support, depth);
  }

  unsigned _options;
  Extract _wholePath;
};

} // namespace

l_VEXFeatAndSupp::l_VEXFeatAndSupp(VEXPathElement* owner, VEXElemAndSuppAcquType type, unsigned options)
    : _owner(owner), _supports(VEXSO_var::Take(new VEXSO)), _options(options), _type(type) {
  // The owner must already have its elements, since the last one is read now and later changes to
  // the path are not followed.
  Analyse(MostInputsDeep);
}

l_VEXFeatAndSupp::l_VEXFeatAndSupp(VEXPathElement* owner, const l_VEXFeatAndSupp& other)
    : _owner(owner), _supports(VEXSO_var::Take(new VEXSO)), _options(other._options), _type(other._type) {
  // The elements go into a set of its own, so a support chosen for one path leaves the other
  // path's supports alone.
  _supports->AddSO(other._supports, 1);
}

// This is the set itself and not a copy: a later SetChosenSupport also changes what the caller
// holds.
void l_VEXFeatAndSupp::GetAllSupports(VEXSO*& supports) { supports = VEXSO_var(_supports).Give(); }

void l_VEXFeatAndSupp::GetCorrespondingSupports(VEXCell* cell, VEXSO*& supports, int) {
  VEXKyFindSupportsOf(cell, _owner, _supports, supports);
}

void l_VEXFeatAndSupp::GetListOfSupportedCell(VEXListPtrVEXCell& cells) {
  VEXKyListSupportedCells(_owner, _type, cells);
}

unsigned char l_VEXFeatAndSupp::SetChosenSupport(VEXPathElement* support) {
  const VEXPathElement_var chosen(support); // which may be held by the set alone
  // A null choice is refused before the set is emptied, so the supports found so far remain.
  if (!chosen)
    return 0;
  _supports->Empty();
  _supports->AddElement(chosen);
  return 1;
}

void l_VEXFeatAndSupp::Analyse(int depth) {
  const VEXBaseUnknown_var element(_owner->GetElement(_owner->GetSize()));
  if (!element || IsFreeEdge(VEXISpecObject_var(element)))
    return;
  FeatureSearch search(_type, *_supports, _options,
                       [this](const VEXBaseUnknown_var& found) { return ExtractWholePathElement(found); });
  const VEXIBRepAccess_var access(element);
  // Without access to a cell the element is a whole feature. It has no origins or surrounding
  // faces to look at, only inputs.
  if (!access) {
    if (_options & SearchFeatures)
      search.SearchInputs(VEXISpecObject_var(element), depth);
    return GetLastInverseMainInputForAllSupport();
  }

  VEXISpecObject_var feature = access->GetFeature();
  bool searchesInputs = true, searchesCells = true;
  if (_options & SearchFeatures) {
    feature = GetVisible(feature);
    if (search.Carries(feature)) {
      search.Add(feature);
      // A feature with a single face already stands for the face round the edge; adding that face
      // too would turn one support into two and make it ambiguous. With 0 or 6 faces the cells are
      // still searched.
      searchesCells = CountFaces(feature) != 1;
    }
    // Origins belong to the picked cell itself, so the inputs of the whole feature are needed only
    // when there are none.
    searchesInputs = !search.AddOrigins(element);
  }
  if (_type == VEXCurveOnSurfaces && (_options & SearchCells) && searchesCells)
    AddFaces(*access, feature);
  if (searchesInputs && (_options & (SearchFeatures | SearchGeometry))) {
    search.SearchInputs(feature, depth);
    if (_options & SearchFeatures)
      search.KeepRelated(*access);
  }
  GetLastInverseMainInputForAllSupport();
}

/// The faces round the picked edge.
void l_VEXFeatAndSupp::AddFaces(VEXIBRepAccess& access, const VEXISpecObject_var& feature) {
  // An edge between two faces of a box adds two supports here, which makes the element ambiguous.
  VEXListPtrVEXCell faces;
  access.GetCells(faces, 2);
  for (VEXCell* face : faces)
    _supports->AddElement(ExtractWholePathElement(VEXBRepDecode(face, VEXIGeometricalElement_var(feature))));
}

/// The way to it in the context of the picked element, such as the product that both were picked in.
VEXPathElement_var l_VEXFeatAndSupp::ExtractWholePathElement(const VEXBaseUnknown_var& found) const {
  const VEXIPathAccess_var access(found);
  auto path = VEXPathElement_var::Take(access ? access->GetPath() : nullptr);
  if (!path || !path->GetSize())
    return {};
  const std::vector<VEXBaseUnknown_var>& context = _owner->GetElements();
  // With the context A, B, C and a found path C, D, the loop starts at C and puts B and then A in
  // front, which gives A, B, C, D. A path whose first element is not in the context stays as it
  // is.
  auto common = std::find(context.begin(), context.end(), VEXBaseUnknown_var(path->GetElement(1)));
  if (common != context.end())
    while (common != context.begin())
      path->AddFather(*--common);
  return path;
}

/// In a shape body each support gives way to the last feature that absorbed it.
void l_VEXFeatAndSupp::GetLastInverseMainInputForAllSupport() {
  if (!(_options & LastAbsorbing) || !VEXUILevelManager::IsActive("ShapeBody"))
    return;
  const VEXISpecObject_var part(_owner->Search(VEXIPrtPart::ClassId()));
  const VEXISpecObject_var tool =
      part ? VEXGmoUtilitiesPHKTool::GetCurrentPHKTool(part->GetContainer(), 1, 1, 1) : VEXISpecObject_var();
  if (!tool || !VEXMecModServices::IsShapeBody(tool))
    return;
  const VEXIDescendants_var children(tool);
  const VEXISpecObject_var bound =
      children ? children->GetChild(children->GetNumberOfChildren()) : VEXISpecObject_var();
  // Goes over a copy of the list, because the loop removes elements from the set and adds others.
  for (const VEXPathElement_var& support : std::vector(_supports->GetElements())) {
    VEXISpecObject_var last;
    VEXMmrAbsorptionServices::GetLastAbsorbing(GetVisible(VEXISpecObject_var(support)), last, bound, 2,
                                               VEXISpecObject_var());
    if (!last)
      continue;
    _supports->RemoveElement(support);
    _supports->AddElement(ExtractWholePathElement(last));
  }
}
