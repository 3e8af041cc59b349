/*
 * Asks the compiler whether any of the listed figure classes can be copy-constructed, and fails if
 * one can.
 */
#include <gtest/gtest.h>

#include "VEXKy2DBagRep.h"
#include "VEXKy3DCombGP.h"
#include "VEXKy3DCrossRep.h"
#include "VEXKy3DFixedPlanGP.h"
#include "VEXKy3DGridRep.h"
#include "VEXKy3DPatchRep.h"
#include "VEXKy3DWireArcLimitsRep.h"
#include "VEXKyCCKLightRep.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyControlPointsRep.h"
#include "VEXKyFixedCCRep.h"
#include "VEXKyMultiArcCurveRep.h"
#include "VEXKyMultiPatchSurfaceRep.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXKySetOf3DLinesGP.h"

/// Two would end the same primitives and texts.
template <class... Figures> constexpr bool CanAnyBeCopied = (std::is_copy_constructible_v<Figures> || ...);

TEST(FigureTest, NoneCanBeCopied) {
  // The extra parentheses keep the macro from taking the commas between the classes for its own. A
  // class is covered only once it is named here.
  EXPECT_FALSE((CanAnyBeCopied<VEXKy2DBagRep, VEXKy3DCombGP, VEXKy3DCrossRep, VEXKy3DFixedPlanGP, VEXKy3DGridRep,
                               VEXKy3DPatchRep, VEXKy3DWireArcLimitsRep, VEXKyCCKLightRep, VEXKyCircleOnScreenGP,
                               VEXKyControlPointsRep, VEXKyFixedCCRep, VEXKyMultiArcCurveRep, VEXKyMultiPatchSurfaceRep,
                               VEXKyMultiSegmentBodyRep, VEXKySetOf3DLinesGP>));
}
