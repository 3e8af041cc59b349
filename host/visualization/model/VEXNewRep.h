#pragma once

class VEXBaseUnknown;

/// Hears of each object that has got a new rep, before that is seen. Given by the framework that knows what is
/// selected; null without it.
inline void (*VEXNewRep)(VEXBaseUnknown* object) = nullptr;
