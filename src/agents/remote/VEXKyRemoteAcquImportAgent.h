#pragma once

#include "VEXKyRemotePicking.h"

/// The same on elements that may come from another part. The value is a feature path.
class VEXKyRemoteAcquImportAgent : public VEXKyRemotePicking<VEXMmuPartAgent> {
public:
  /// The flags say how picked elements become features; the agent has a behaviour of its own.
  VEXKyRemoteAcquImportAgent(VEXGeoFactory* factory, const VEXString& name, int dimension, const char* typeName,
                             std::uint64_t behaviour, unsigned long filterFlags, const VEXBaseUnknown_var& filter,
                             unsigned long extraFlags)
      : VEXKyRemotePicking(factory, dimension, name, typeName, behaviour, filterFlags, filter, extraFlags) {
    SetSelectionContext(GetEditor());
  }
};
using VEXKyRemoteAcquImportAgent_var = VEXVar<VEXKyRemoteAcquImportAgent>;
