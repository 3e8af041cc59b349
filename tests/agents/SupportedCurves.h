/*
 * Builds flat sheets and curve features with recorded inputs, so that tests can ask what carries a
 * curve. The usual path runs from AddSheet through LineOn, which lays a line in the sheet's
 * surface, to Make, which declares the feature type, records the inputs and then gives the feature
 * its body. PathTo wraps the outcome as the path element that the tested classes take.
 */
#pragma once

#include "VEXDriver.h"
#include "VEXIGeometricalElement.h"
#include "VEXISpecAttrAccess.h"
#include "VEXKyModelServices.h"
#include "VEXOsmSUHandler.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"
#include "VEXSurface.h"
#include "VEXTopCreation.h"

/// A part with curves that know what they were made from.
struct SupportedCurves {
  VEXDriver hand;

  VEXISpecObject_var AddSheet(double x, double y, double size) {
    VEXMathGridOfPoints net(2, 2);
    // k / 2 picks the side in x and k % 2 the side in y, so k = 2 sets the corner (x + size, y).
    for (int k = 0; k < 4; ++k)
      net.SetPoint(k / 2, k % 2, VEXMathPoint(x + size * (k / 2), y + size * (k % 2), 0));
    return hand.AddSurface(net);
  }
  /// A line across the sheet.
  VEXCurve* LineOn(const VEXISpecObject_var& sheet, double u) {
    VEXSurface* surface = VEXVar<VEXSurface>(sheet);
    return hand.Factory()->CreatePLine(surface, surface->CreateParam(u, 0), surface->CreateParam(u, 1));
  }
  VEXISpecObject_var Make(VEXCurve* curve, std::initializer_list<VEXISpecObject_var> inputs,
                          const char* type = "CurveFromInputs") {
    VEXStartUp::Declare(type, "Tests.feat")
        .Attribute("Inputs", 25, 1)
        .Attribute("Guide", 23, 1)
        .Attribute("Note", 23, 0);
    VEXISpecObject_var made;
    VEXOsmSUHandler(type, "", "Tests.feat").Instanciate(made, hand.Document()->GetPartContainer(), "Curve");
    // Each input goes in under the same name, in the order of the list, which the tests read back.
    for (const VEXISpecObject_var& input : inputs)
      SetInput(made, "Inputs", input);
    VEXTopData data;
    VEXEdgeOperator edge(hand.Factory(), &data, curve);
    edge.Run();
    VEXIGeometricalElement_var(made)->SetBody(edge.GetResult());
    return made;
  }
  static void SetInput(const VEXISpecObject_var& feature, const char* name, const VEXISpecObject_var& input) {
    const VEXISpecAttrAccess_var attributes(feature);
    attributes->SetSpecObject(attributes->GetKey(name), input);
  }
  static VEXPathElement_var PathTo(const VEXISpecObject_var& feature) {
    return VEXPathElement_var::Take(BuildPathFromSpec(feature));
  }
};
