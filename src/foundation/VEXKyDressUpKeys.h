#pragma once

#include <vector>

#include "VEXKyDressUpValues.h"
#include "VEXSysSettingRepository.h"

/// What is stored of a variant: one key for each attribute, made of the variant's name and a suffix.
namespace VEXKyDressUpKeys {

enum Group { OfCurves = 1, OfSurfaces = 2, OfFaces = 4, OfViews = 8, All = 15 };

std::vector<std::string> GetKeys(const VEXUnicodeString& variant);
std::vector<VEXUnicodeString> FindVariants(const VEXSysSettingRepository&); // those of which most keys are there
void Write(VEXSysSettingRepository&, const VEXUnicodeString& variant, const VEXKyDressUpValues&);
/// What is not stored stays, but each element gets the whole look that its keys and the elements before it give.
void Read(VEXSysSettingRepository&, const VEXUnicodeString& variant, unsigned groups, VEXKyDressUpValues&);

} // namespace VEXKyDressUpKeys
