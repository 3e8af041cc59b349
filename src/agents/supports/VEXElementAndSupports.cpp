/*
 * Looks up what carries an element when the first question comes, then answers from the kept set
 * until another element is set. Analyse starts from the leaf of the element's path: a leaf without
 * cell access can only be searched through its inputs, while a cell is tried by its own feature,
 * then its origins, then the inputs, and what has nothing to do with it is dropped at the end. The
 * local Search supplies the two steps that depend on the document: which features another one is
 * built from, and how a found feature becomes a path in the edited context.
 */
#include "VEXElementAndSupports.h"

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXIPathAccess.h"
#include "VEXISpecAttrAccess.h"
#include "VEXKySupportSearch.h"

namespace {

// Depth bounds the walk through inputs: SearchInputs passes on one less each time and goes no
// further at 1, so inputs five generations back are the last ones looked at.
constexpr int Depth = 5, InputQuality = 1, FeatureKind = 23, ListKind = 25;

class Search : public VEXKySupportSearch {
public:
  using VEXKySupportSearch::VEXKySupportSearch;

private:
  VEXListValVEXISpecObject_var GetInputs(const VEXISpecObject_var& feature) const override {
    VEXListValVEXISpecObject_var inputs;
    const VEXISpecAttrAccess_var attributes(feature);
    // NextKey starts from null and gives null after the last key. A feature without attribute
    // access leaves the list empty.
    for (VEXISpecAttrKey* key = nullptr; attributes && (key = attributes->NextKey(key));) {
      if (attributes->GetQuality(key) != InputQuality)
        continue;
      // A single feature counts as 1, a list of features as its size, and other kinds as 0, which
      // skips the loop below. A list of four is read at 1 to 4.
      const int count = key->GetKind() == FeatureKind ? 1
                        : key->GetKind() == ListKind && key->GetElementKind() == FeatureKind
                            ? attributes->GetListSize(key)
                            : 0;
      // Entries that hold no feature are left out, so fewer inputs than count may come back.
      for (int i = 1; i <= count; ++i)
        if (const VEXISpecObject_var input = attributes->GetSpecObject(key, i))
          inputs.Append(input);
    }
    return inputs;
  }

  /// In the context of what is edited.
  VEXPathElement_var GetWholePath(const VEXISpecObject_var& feature) const override {
    const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
    const VEXIPathAccess_var access(feature);
    auto path = VEXPathElement_var::Take(editor && access ? access->GetPath() : nullptr);
    if (!path)
      return path;
    const VEXPathElement& active = editor->GetUIActivePath();
    // A document at the first place doesn't belong in the path. With document, product and part
    // active, top is 2, and the part and then the product are added as fathers, innermost first.
    const int top = dynamic_cast<VEXDocument*>(active.GetElement(1)) ? 2 : 1;
    for (int i = active.GetSize(); i >= top; --i)
      path->AddFather(active.GetElement(i));
    return path;
  }
};

} // namespace

VEXElementAndSupports::VEXElementAndSupports(VEXPathElement* element, VEXElementSupportAcqDim dimension,
                                             unsigned char datumMode)
    : _element(element), _dimension(dimension), _datumMode(datumMode) {}

// Delegating gives the copy a set of its own, which the assignment then fills. The two objects
// never share one.
VEXElementAndSupports::VEXElementAndSupports(const VEXElementAndSupports& other)
    : VEXElementAndSupports(other._element, other._dimension, other._datumMode) {
  *this = other;
}

VEXElementAndSupports& VEXElementAndSupports::operator=(const VEXElementAndSupports& other) {
  _element = other._element;
  _dimension = other._dimension;
  _datumMode = other._datumMode;
  // This goes over with the supports, so the copy doesn't search again and a support chosen by
  // hand stays chosen.
  _isAnalysed = other._isAnalysed;
  if (this != &other)
    _supports->AddSO(other._supports, 1);
  return *this;
}

// The old supports stay in the set until the next question, when Analyse empties it.
void VEXElementAndSupports::SetAnalysedElement(VEXPathElement* element) {
  _element = element;
  _isAnalysed = false;
}

void VEXElementAndSupports::AnalyseWhenNeeded() {
  if (!_isAnalysed)
    Analyse(Depth);
  _isAnalysed = true;
}

void VEXElementAndSupports::Analyse(int depth) {
  _supports->Empty();
  const VEXBaseUnknown_var element(_element ? _element->GetElement(_element->GetSize()) : nullptr);
  // The cast relies on both enums using the same numbers for the same cases.
  const auto type = static_cast<VEXElemAndSuppAcquType>(_dimension);
  Search search(type, *_supports, _datumMode);
  // Points are found on curves by their geometry or not at all.
  const bool searchesInputs = type == VEXCurveOnSurfaces || _datumMode;
  const VEXIBRepAccess_var access(element);
  // The leaf is no cell, so it is taken as a feature itself. For a point outside datum mode
  // nothing is searched and the set stays empty.
  if (!access) {
    if (searchesInputs)
      search.SearchInputs(VEXISpecObject_var(element), depth);
    return;
  }
  const VEXISpecObject_var feature = access->GetFeature();
  if (search.Carries(feature))
    search.Add(feature);
  // Origins that carry the element settle the matter: neither the inputs nor the filter below are
  // used then.
  if (search.AddOrigins(element))
    return;
  if (searchesInputs)
    search.SearchInputs(feature, depth);
  // This comes last because the inputs belong to the whole feature, and some may have nothing to
  // do with this one cell.
  search.KeepRelated(*access);
}

void VEXElementAndSupports::GetAllSupports(VEXSO*& supports) {
  AnalyseWhenNeeded();
  supports = VEXSO_var(_supports).Give();
}

void VEXElementAndSupports::GetCorrespondingSupports(VEXCell* cell, VEXSO*& supports, int) {
  AnalyseWhenNeeded();
  VEXKyFindSupportsOf(cell, _element, _supports, supports);
}

void VEXElementAndSupports::GetListOfSupportedCell(VEXListPtrVEXCell& cells) {
  VEXKyListSupportedCells(_element, static_cast<VEXElemAndSuppAcquType>(_dimension), cells);
}

// An element without supports answers 0 here and in IsAmbiguous too.
unsigned char VEXElementAndSupports::HasOneSupport() {
  AnalyseWhenNeeded();
  return _supports->GetSize() == 1;
}

unsigned char VEXElementAndSupports::IsAmbiguous() {
  AnalyseWhenNeeded();
  return _supports->GetSize() > 1;
}

unsigned char VEXElementAndSupports::SetChoosenSupport(VEXPathElement* support) {
  const VEXPathElement_var chosen(support); // which may be held by the set alone
  if (!chosen)
    return 0;
  // The result is thrown away at once, but the analysis then counts as done. Without this call the
  // next question would run it and replace the choice.
  AnalyseWhenNeeded();
  _supports->Empty();
  _supports->AddElement(chosen);
  return 1;
}
