#pragma once

#include "VEXBody.h"
#include "VEXIMfBRep.h"
#include "VEXTopData.h"

/// Prepares an edge fillet: finds the sharp edges of what was selected, the body that carries them, and which of its
/// faces lie on either side. Faces make a sharp edge when they meet at more than 0.02 radians.
struct VEXKyTopoFilletServices {
  /// New bodies, one for each face of the support.
  static void GetAllListsForEdgeFillet(const VEXListValVEXISpecObject_var&, VEXGeoFactory*&, VEXTopData*&,
                                       VEXListPtrVEXBody& side1, VEXListPtrVEXBody& side2, VEXListPtrVEXBody& others);
  /// `edgeBodies` are those among the bodies that were made for it.
  static void GetListOfSharpEdgeBodies(const VEXListValVEXISpecObject_var&, VEXGeoFactory*, VEXListPtrVEXBody& bodies,
                                       VEXListPtrVEXBody& edgeBodies, VEXListValVEXISpecObject_var& supports,
                                       VEXListPtrVEXBody& supportBodies);
  static void GetListOfMonoDomainBodies(VEXListPtrVEXBody&, VEXGeoFactory*, VEXTopData*, VEXListPtrVEXBody& connected);
  static void GetSupportBody(VEXListPtrVEXBody&, VEXGeoFactory*, VEXTopData*, VEXBody_var& support);
  static void GetSharpEdgesAndSupportBodyFromSpec(VEXListValVEXISpecObject_var&, VEXListPtrVEXEdge&,
                                                  VEXBody_var& support);
  static void GetSharpEdgesFromFace(VEXIMfBRep_var&, VEXListPtrVEXCell&);
  static VEXBody* CreateBodyFromEdge(VEXGeoFactory*, VEXEdge*);
};
