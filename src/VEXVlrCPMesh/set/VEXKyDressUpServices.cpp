/*
 * Finds the display tuning in an extension of the feature, whose type depends on whether the
 * result has one dimension or two.
 */
#include "VEXKyDressUpServices.h"

#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIOsmExtendable.h"

VEXIKyDressUpVisuTunning* GetDressUpVisuTunning(const VEXISpecObject_var& feature) {
  const VEXIOsmExtendable_var data(feature);
  const char* type = VEXIMfMonoDimResult_var(feature) ? "`VEXDressUpDataCurveExt`@`VEXKyDataExtensionStartUps.feat`"
                     : VEXIMfBiDimResult_var(feature) ? "`VEXDressUpDataSurfaceExt`@`VEXKyDataExtensionStartUps.feat`"
                                                      : nullptr;
  if (!data || !type)
    return nullptr;
  // The reference from GetExtension is taken over here, and the caller gets one of its own.
  return VEXIKyDressUpVisuTunning_var(
             VEXBaseUnknown_var::Take(data->GetExtension(type, VEXIKyDressUpVisuTunning::ClassName())))
      .Give();
}
