/*
 * Turns the name of a menu item into one of three planes through the origin, and such a plane into
 * a feature of the edited part. GetFeature first looks for a plane feature that fits and creates a
 * hidden one only when there is none.
 */
#include "VEXPartPlane.h"

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXIPHKFactory.h"
#include "VEXIVisProperties.h"
#include "VEXPlane.h"
#include "VEXXHContext.h"

const VEXPartPlane* VEXPartPlane::Find(const std::string& menu) {
  static const VEXPartPlane planes[] = {{"VEXPHKRefXYPlaneMenu", "XY plane", VEXMathI, VEXMathJ},
                                        {"VEXPHKRefYZPlaneMenu", "YZ plane", VEXMathJ, VEXMathK},
                                        {"VEXPHKRefZXPlaneMenu", "ZX plane", VEXMathK, VEXMathI}};
  for (const VEXPartPlane& plane : planes)
    if (plane.menu == menu)
      return &plane;
  return nullptr;
}

VEXISpecObject_var VEXPartPlane::GetFeature() const {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  const auto* document = dynamic_cast<VEXDocument*>(editor ? editor->GetDocument() : nullptr);
  if (!document)
    return {};
  for (const VEXSpecObject_var& feature : document->GetPartContainer()->GetFeatures())
    if (const VEXVar<VEXPlane> found(feature); found) {
      const VEXMathPlane plane = found->GetMathPlane();
      // The plane's own origin point is compared, so a coplanar feature whose origin lies
      // elsewhere is passed over.
      if (plane.GetOrigin() == VEXMathO && plane.GetNormal().IsParallel(first ^ second))
        return VEXISpecObject_var(feature);
    }
  VEXISpecObject_var made;
  VEXXHContext::Run([&] {
    made = VEXIPHKFactory_var(document->GetPartContainer())->CreatePlane(VEXMathO, first, second);
    VEXVisPropertiesValues hidden;
    hidden.SetShow(VEXHidden);
    if (const VEXIVisProperties_var looks(made); looks)
      looks->SetPropertiesAtt(hidden, VEXIVisProperties::Show);
  });
  return made;
}
