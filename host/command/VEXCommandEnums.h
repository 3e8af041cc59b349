#pragma once

/// What a command does with a notification that it has seen.
enum VEXNotifPropagationMode { VEXNotifTransmit = 0, VEXNotifDontTransmit = 1 };
/// Whether a command goes along with a change of its state.
enum VEXStatusChangeRC { VEXStatusChangeRCCompleted = 0, VEXStatusChangeRCAborted = 1 };
/// Kept and readable, without effect here.
enum VEXCommandMode { VEXCommandMsgShared = 1, VEXCommandMsgExclusive = 2, VEXCommandMsgUndefined = 3 };
