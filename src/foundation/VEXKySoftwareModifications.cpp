/*
 * Defines the modifications that operators share, each a global object made of a GUID and a
 * number, and the lookup that tells an operator which level applies to its computation.
 */
#include "VEXKySoftwareModifications.h"

// These are constructed during static initialisation, whose order across source files isn't fixed,
// so the initialisers of globals elsewhere must not rely on them. Each GUID is the identity of its
// modification and has to stay unique.
VEXSoftwareModification ModifCloudCuttingPlanes(VEXGuid("{2342F590-CAB0-429C-B5D8-9ABDEC623735}"), 1);
VEXSoftwareModification ModifCrvCreation(VEXGuid("{D1DA5FE5-869A-40A0-80C0-0E0761037761}"), 5);
VEXSoftwareModification ModifControlPointsFromVectors(VEXGuid("{7F75C0D0-C4B7-4F9E-A71F-8ABAE9D22629}"), 1);
VEXSoftwareModification ModifDeassembleBody(VEXGuid("{12160887-7719-488C-8B05-89410984B279}"), 1);
VEXSoftwareModification ModifGeomFilter(VEXGuid("{150D6DF9-4E8B-46CB-B84B-C2C7F07546A4}"), 1);
VEXSoftwareModification ModifIsoparamTempSolution(VEXGuid("{7CCFAE9B-A1D2-418F-8E04-19A6875CC4A3}"), 0);
VEXSoftwareModification ModifIsoparamCurve(VEXGuid("{5E66205B-BA8A-4BDE-9138-C4690F5344F8}"), 21);
VEXSoftwareModification ModifOneBorder(VEXGuid("{1E343941-0619-402D-9D9C-A6EA99FDD29E}"), 2);
VEXSoftwareModification ModifOneVertex(VEXGuid("{AD35836F-2183-4B03-89C1-3E527E9F29D3}"), 1);
VEXSoftwareModification ModifSurfConnectionLength(VEXGuid("{880CA065-9144-4268-BBCC-3A3AD01EAA57}"), 1);
VEXSoftwareModification ModifSurfCurvMap(VEXGuid("{1EDD0F81-F4D5-4B3C-8BBE-A00B2058B9D3}"), 1);
VEXSoftwareModification ModifExtractEdge(VEXGuid("{9A66D379-E023-4CDB-9C80-156838372479}"), 1);
VEXSoftwareModification ModifExtractFace(VEXGuid("{231D616C-AEC3-4733-B5AF-B95BD65A7A90}"), 2);
VEXSoftwareModification ModifUntrim(VEXGuid("{ECB461C4-9D85-4602-8C81-CD5BBBD8382F}"), 18);

int VEXKyGetLevel(VEXSoftwareConfiguration* configuration, const VEXSoftwareModification& modification) {
  // Without a configuration the caller gets level 0 and must have a variant for it.
  if (!configuration)
    return 0;
  // Added before the level is asked, so that the configuration knows the modification when it
  // answers.
  configuration->AddModification(modification);
  return configuration->GetModificationLevel(modification);
}
