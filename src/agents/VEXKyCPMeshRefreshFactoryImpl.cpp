/*
 * Resets the saved mesh of a feature's first geometry and then tells the feature's listeners of a
 * modification.
 */
#include "VEXKyCPMeshRefreshFactoryImpl.h"

#include <memory>

#include "VEXIModelEvents.h"
#include "VEXISavedMesh.h"
#include "VEXModelNotifications.h"
#include "VEXXHContext.h"

HRESULT VEXKyCPMeshRefreshFactoryImpl::RefreshVisu(const VEXISpecObject_var& feature) {
  HRESULT result = E_FAIL;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXListValVEXBaseUnknown_var> geometry(feature ? feature->GetObjects("VEXGeometry")
                                                                         : nullptr);
    if (!geometry)
      return;
    // Without a saved mesh the modification is still sent, but the result stays E_FAIL.
    if (const VEXISavedMesh_var mesh((*geometry)[1]); mesh) {
      mesh->Reset();
      result = S_OK;
    }
    VEXModify modified(feature, VEXBaseUnknown::ClassId(), 1);
    if (const VEXIModelEvents_var events(feature); events)
      events->Dispatch(modified);
  });
  return result;
}
