#pragma once

#include "VEXMathPoint.h"
#include "VEXResult.h"
#include "VEXUnicodeString.h"
#include "VEXVar.h"

class VEXDocument;
class VEXFrmEditor;
class VEXGeoFactory;
class VEXIAnalysisSelection;
class VEXIContainerOfDocument;
class VEXIKyCstFactory;
class VEXIKyDatumFactory;
class VEXIKyDynAnalysisFactory;
class VEXIKyDynAnalysisRootNode;
class VEXIKyFeaturesFactory;
class VEXIPrtContainer;
class VEXISpecObject;

// The document under the user's hands, its containers and its factories. Without a document that of the current editor
// is meant. Plain pointers come with a reference, documents without; null when there is no such thing.

VEXDocument* GetPartDocument(VEXFrmEditor* = nullptr);
VEXDocument* GetDocumentFromSpec(const VEXVar<VEXISpecObject>&);
VEXIContainerOfDocument* GetContainerOfDocument(VEXDocument*);
VEXVar<VEXIPrtContainer> GetPartContainer(VEXDocument*);

VEXGeoFactory* GetGeometricalFactory(VEXDocument*);
VEXVar<VEXGeoFactory> GetCurrentGeoFactory(); // that of the document under the user's hands
VEXIKyFeaturesFactory* GetKyFeaturesFactory(VEXDocument*);
VEXIKyDatumFactory* GetKyDatumFactory(VEXDocument*);
VEXIKyCstFactory* GetKyConstraintsFactory(VEXDocument*);
VEXIKyDynAnalysisFactory* GetKyDynAnalysisFactory(VEXDocument*);
VEXIKyDynAnalysisRootNode* GetKyDynAnalysisRootNode(VEXDocument*);
HRESULT GetAnalysisFactory(VEXVar<VEXIKyDynAnalysisFactory>&);
VEXIAnalysisSelection* GetAnalysisSelection(VEXFrmEditor* = nullptr);

HRESULT GetMergingDistanceValue(double& distance);
/// "(1.5, 2, 0)", in the user's unit of length.
void GetCoordInString(const VEXMathPoint&, VEXUnicodeString& text);
