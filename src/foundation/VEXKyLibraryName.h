#pragma once

/// What the host writes as the owner of what this library makes.
constexpr const char* VEXKyLibraryName = "VorlineResources";
