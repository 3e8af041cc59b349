#pragma once

#include "VEXElemAndSuppAcquType.h"
#include "VEXKyRemoteAcquImportAgent.h"

class VEXISpecImportManager;

/// The value also knows what carries the picked element, brought into the edited part as the element itself is.
class VEXKyRemoteFeatAndSupportImportAgent : public VEXKyRemoteAcquImportAgent {
public:
  VEXKyRemoteFeatAndSupportImportAgent(VEXGeoFactory*, const VEXString& name, int dimension, unsigned reserved,
                                       const char* typeName, std::uint64_t behaviour, unsigned long filterFlags,
                                       const VEXBaseUnknown_var& filter, unsigned long extraFlags);
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override;

private:
  VEXSO* FindSupports(VEXPathElement* picked);
  void ProcessPathForSupports(VEXSO&);
  VEXPathElement* BringOver(VEXISpecImportManager&, VEXPathElement& support);

  const VEXElemAndSuppAcquType _type;
  const unsigned _supportFlag = 1;
};
using VEXKyRemoteFeatAndSupportImportAgent_var = VEXVar<VEXKyRemoteFeatAndSupportImportAgent>;
