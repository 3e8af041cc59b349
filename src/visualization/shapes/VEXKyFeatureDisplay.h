#pragma once

#include "VEXBody.h"
#include "VEXISpecObject.h"

class VEX3DBagRep;
class VEXRep;

// How features are seen, and further displays of them for a bag. Without a bag, a body or anything to show: E_FAIL.

/// Copies the faces, lines and points that a rep or, where it is not of that kind, a feature shows. Nothing to copy is
/// no failure.
HRESULT CreateSurfacicRep(VEXRep* source, VEXRep* bag, VEXISpecObject_var feature);

/// The opacity of the feature or of the nearest set above it that has one, else 255. Inherited, the feature counts only
/// if it is a set.
HRESULT GetFeatureOpacityMode(const VEXISpecObject_var& feature, int& opacity, unsigned char inherited);
/// 0 when the feature or a set above it is hidden, else left alone. The set that hides it is named; null when none
/// does.
HRESULT GetFeatureShowMode(const VEXISpecObject_var& feature, unsigned char& show, unsigned char inherited,
                           VEXISpecObject_var& hidingFather);

/// Dimension 1: the free ends of wires; 2: the borders of faces.
HRESULT GenerateFreeBorderRep(VEX3DBagRep* bag, int dimension, VEXBody* body);
HRESULT GenerateIsoCurvesRep(VEX3DBagRep* bag, VEXBody* body, int& isoU, int& isoV, unsigned int& lineType,
                             unsigned int* rgb);
/// Dimension 1: the arcs of curves, the style being a symbol; 2: the patches of surfaces, the style being a line type.
HRESULT GenerateSegmentationRep(VEX3DBagRep* bag, int dimension, VEXBody* body, int& isoU, int& isoV,
                                unsigned int& style, unsigned int* rgb);
