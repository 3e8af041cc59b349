/*
 * Tells the rest of the application that a feature's geometry has changed in place: first the
 * body's boxes are reset, then the datum is updated.
 */
#include "VEXKyGeometryAnnouncement.h"

#include <memory>

#include "VEXKyTopologicalContext.h"

void VEXKyAnnounceGeometry(const VEXISpecObject_var& feature, const VEXIKyDatumFactory_var& factory,
                           int undoRedoContext) {
  if (!feature)
    return;
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> results(feature->GetObjects(VEXGeometry::ClassName()));
  const VEXBody_var body(results && results->Size() ? (*results)[1] : VEXBaseUnknown_var());
  // Boxes computed before the change would no longer enclose the geometry.
  if (body && body->GetContainer())
    VEXTopologicalOperator(body->GetContainer(), VEXKyTopologicalContext(), body).ResetBoxes();
  unsigned char changed = 0;
  if (factory)
    factory->UpdateDatum(feature, nullptr, 0, undoRedoContext, changed);
}
