/*
 * Leads from a document, a feature or the editor to the containers and factories that features are
 * built with. Most lookups run inside Find, which turns a failure of the host into an empty
 * answer, and go through Ask, which fetches a container and converts it to the wanted interface. A
 * null document generally stands for the one of the part being edited. Results handed out through
 * Give carry a reference that the caller must release or adopt with Take. Two small helpers for
 * the merging distance and for printing coordinates stand apart.
 */
#include "VEXKyDocumentServices.h"

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXGeoFactory.h"
#include "VEXIAnalysisSelection.h"
#include "VEXIContainerOfDocument.h"
#include "VEXIDescendants.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyDynAnalysisFactory.h"
#include "VEXIKyDynAnalysisRootNode.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXILinkableObject.h"
#include "VEXIPrtContainer.h"
#include "VEXIPrtPart.h"
#include "VEXInit.h"
#include "VEXKyUnitServices.h"
#include "VEXPHKSettings.h"
#include "VEXPathElement.h"
#include "VEXXHContext.h"

namespace {

/// What a search finds; nothing when the host fails in it.
template <class Search> auto Find(Search search) {
  // The value starts out empty and is assigned only once the search has finished, so a search that
  // breaks off halfway leaves no partial result.
  decltype(search()) found{};
  VEXXHContext::Run([&] { found = search(); });
  return found;
}

/// The part in which the user works, as a feature.
VEXISpecObject_var GetEditedPart(VEXFrmEditor* editor = nullptr) {
  // Without an editor given, the current one is used; without any, the answer is null. The part is
  // looked up along the active path, so it follows what the user has activated.
  if (!editor)
    editor = VEXFrmEditor::GetCurrentEditor();
  return editor ? VEXPathElement(editor->GetUIActivePath()).Search(VEXIPrtPart::ClassId()) : nullptr;
}

using Container = HRESULT (VEXIContainerOfDocument::*)(VEXBaseUnknown*&);

/// What one of a document's containers answers.
template <class Interface> VEXVar<Interface> Ask(VEXIContainerOfDocument* containers, Container which) {
  // Stays empty when there are no containers, so callers can pass on a failed lookup without
  // testing it first.
  VEXBaseUnknown_var container;
  if (containers)
    (containers->*which)(*container.Out());
  return container;
}

// GetContainerOfDocument returns a reference, which Take adopts so that it is released after the
// question.
template <class Interface> VEXVar<Interface> Ask(VEXDocument* document, Container which) {
  return Ask<Interface>(VEXIContainerOfDocument_var::Take(GetContainerOfDocument(document)), which);
}

/// A factory of features, told which document the caller has named.
template <class Factory> Factory* GetFactoryFor(VEXDocument* document) {
  // SetDocument belongs inside the search: if it fails, the caller gets null and not a factory
  // that was never told its document. The document is passed on as named, even when null, although
  // the container then comes from the edited part.
  return Find([document] {
           const auto factory = Ask<Factory>(document, &VEXIContainerOfDocument::GetFeatureContainer);
           if (factory)
             factory->SetDocument(document);
           return factory;
         })
      .Give();
}

} // namespace

VEXDocument* GetPartDocument(VEXFrmEditor* editor) {
  const VEXILinkableObject_var part = GetEditedPart(editor);
  return part ? part->GetDocument() : nullptr;
}

VEXDocument* GetDocumentFromSpec(const VEXISpecObject_var& feature) {
  return Find([&feature]() -> VEXDocument* {
    const VEXILinkableObject_var container = feature ? feature->GetContainer() : nullptr;
    return container ? container->GetDocument() : nullptr;
  });
}

// Only a null document falls back on the edited part; a document without the interface gives null.
VEXIContainerOfDocument* GetContainerOfDocument(VEXDocument* document) {
  return Find([document] { return VEXIContainerOfDocument_var(document ? document : GetPartDocument()); }).Give();
}

// A named document answers with its own root container or with nothing. The edited part is tried
// only when no document is named, so a wrong document can't silently lead to another part.
VEXIPrtContainer_var GetPartContainer(VEXDocument* document) {
  if (const VEXInit_var root = document)
    return VEXBaseUnknown_var::Take(root->GetRootContainer("VEXIContainer"));
  const VEXISpecObject_var part = document ? nullptr : GetEditedPart();
  return part ? VEXIPrtContainer_var(part->GetContainer()) : nullptr;
}

VEXGeoFactory* GetGeometricalFactory(VEXDocument* document) {
  return Find([document] { return Ask<VEXGeoFactory>(document, &VEXIContainerOfDocument::GetGeometryContainer); })
      .Give();
}
VEXGeoFactory_var GetCurrentGeoFactory() { return VEXGeoFactory_var::Take(GetGeometricalFactory(nullptr)); }

VEXIKyFeaturesFactory* GetKyFeaturesFactory(VEXDocument* document) {
  return GetFactoryFor<VEXIKyFeaturesFactory>(document);
}
VEXIKyDatumFactory* GetKyDatumFactory(VEXDocument* document) { return GetFactoryFor<VEXIKyDatumFactory>(document); }
VEXIKyDynAnalysisFactory* GetKyDynAnalysisFactory(VEXDocument* document) {
  return GetFactoryFor<VEXIKyDynAnalysisFactory>(document);
}

// Uses the same feature container as GetFactoryFor, but this factory is not told a document.
VEXIKyCstFactory* GetKyConstraintsFactory(VEXDocument* document) {
  return Find([document] { return Ask<VEXIKyCstFactory>(document, &VEXIContainerOfDocument::GetFeatureContainer); })
      .Give();
}

VEXIKyDynAnalysisRootNode* GetKyDynAnalysisRootNode(VEXDocument* document) {
  return Find([document]() -> VEXIKyDynAnalysisRootNode_var {
           const VEXIPrtContainer_var container = GetPartContainer(document);
           const VEXIDescendants_var part = container ? container->GetPart() : nullptr;
           VEXListValVEXISpecObject_var roots;
           if (part)
             part->GetChildren(VEXIKyDynAnalysisRootNode::ClassName(), roots);
           // These lists count from 1, so this is the first root node among the part's children.
           return roots[1];
         })
      .Give();
}

// Takes the container straight from the edited part, without Find. On failure the caller's handle
// keeps its former value.
HRESULT GetAnalysisFactory(VEXIKyDynAnalysisFactory_var& factory) {
  const VEXISpecObject_var part = GetEditedPart();
  const VEXIContainer_var container = part ? part->GetContainer() : nullptr;
  if (!container)
    return E_FAIL;
  factory = container;
  return S_OK;
}

// Starts from the given editor's part, which GetContainerOfDocument can't do since it knows only
// the current editor.
VEXIAnalysisSelection* GetAnalysisSelection(VEXFrmEditor* editor) {
  const VEXIContainerOfDocument_var containers = GetPartDocument(editor);
  return Ask<VEXIAnalysisSelection>(containers, &VEXIContainerOfDocument::GetFeatureContainer).Give();
}

HRESULT GetMergingDistanceValue(double& distance) {
  VEXPHKSettings* const settings = VEXPHKSettings::GetPHKSettings();
  if (!settings)
    return E_FAIL;
  distance = settings->GetTMMergingDistanceValue();
  return S_OK;
}

// Each coordinate falls back on two decimals by itself when the conversion to the current unit
// fails. If all three do, 1, 2.5 and 0 give "(1.00, 2.50, 0.00)".
void GetCoordInString(const VEXMathPoint& point, VEXUnicodeString& text) {
  const auto write = [](double value) {
    VEXUnicodeString written;
    if (GetLengthInCurrentUnit(value, written, VEXKyWithoutUnitSuffix) != S_OK)
      written.BuildFromNum(value, "%.2f");
    return written;
  };
  text = "(" + write(point.x) + ", " + write(point.y) + ", " + write(point.z) + ")";
}
