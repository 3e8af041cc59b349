/*
 * Places a label at the estimated centre of a surface's shell, along the normal there, and gives
 * it a text that depends on the role. The position is computed and set first, so other roles get a
 * position but no text.
 */
#include "VEXKySurfaceIdentificator.h"

#include "VEXIGeometricalElement.h"
#include "VEXIMfBiDimResult.h"
#include "VEXMsgCatalog.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

VEXKySurfaceIdentificator::VEXKySurfaceIdentificator(VEXCommand* father, const VEXISpecObject_var& feature,
                                                     const VEXKySurfaceId& role)
    : VEXClass(father, feature, 0) {
  VEXMathPoint point;
  VEXMathDirection direction;
  ComputeIdTagPosition(feature, point, direction);
  SetIdTagPosition(point, direction);
  if (role != VEXKyFirstSupportForFillet && role != VEXKySecondSupportForFillet)
    return;
  const VEXUnicodeString text = VEXMsgCatalog::BuildMessage(
      "VEXKySurfaceIdentificator",
      role == VEXKyFirstSupportForFillet ? "FirstSupportForFillet" : "SecondSupportForFillet");
  const int background = 0;
  SetIdentificator(&text, &background, 1, nullptr, 0);
  SetContinuityAuthorizationMode(0);
}

// Writes point and direction only on the way to S_OK; after E_FAIL both are as the caller left
// them.
HRESULT VEXKySurfaceIdentificator::ComputeIdTagPosition(const VEXISpecObject_var& feature, VEXMathPoint& point,
                                                        VEXMathDirection& direction) {
  const VEXIGeometricalElement_var element(feature);
  const VEXBody_var body = element && VEXIMfBiDimResult_var(feature) ? element->GetBody() : nullptr;
  auto* shell = body ? dynamic_cast<VEXShell*>(body->GetDomain(1)) : nullptr;
  if (!shell)
    return E_FAIL;
  bool isFound = false;
  VEXXHContext::Run([&] {
    VEXFace* face = nullptr;
    VEXSurParam param;
    VEXCXTools::EstimateCenterParamOnShell(shell, face, param);
    short side = 0;
    VEXMathDirection normal;
    // This return leaves only the lambda; isFound stays false and turns into E_FAIL below.
    if (!face || !face->GetSurface() || !shell->Locate(face, side))
      return;
    point = face->GetSurface()->EvalPoint(param);
    // The normal is reversed when the shell uses the face with a negative side. If no normal can
    // be evaluated, the point still counts as found and direction stays unchanged.
    if (face->EvalNormal(param, normal))
      direction = side < 0 ? -normal : normal;
    isFound = true;
  });
  return isFound ? S_OK : E_FAIL;
}
