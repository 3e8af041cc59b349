/*
 * Does for a plain feature path what its graphic sibling does for one picked in a view, with the
 * path base again built before the base that looks up supports.
 */
#pragma once

#include "VEXFeaturePath.h"
#include "VEXKySupportedPath.h"

/// The way to a picked element that knows what carries it.
class VEXFeatAndSuppPath : public VEXClass<VEXFeatAndSuppPath, VEXFeaturePath>, public VEXKySupportedPath {
public:
  VEXFeatAndSuppPath(VEXFeaturePath& path, VEXElemAndSuppAcquType type, unsigned options)
      : VEXFeatAndSuppPath(path, 0, VEXMathTransformation(), 0, 0, type, options) {}
  // The mode has no name because it isn't used: the base gets 0 whatever the caller passes.
  VEXFeatAndSuppPath(VEXPathElement& path, unsigned long, const VEXMathTransformation& transformation,
                     unsigned char option, int optionInt, VEXElemAndSuppAcquType type, unsigned options)
      : VEXClass(path, 0, transformation, option, optionInt), VEXKySupportedPath(this, type, options) {}
  VEXFeatAndSuppPath(const VEXFeatAndSuppPath& other) : VEXClass(other), VEXKySupportedPath(this, other) {}
  VEXFeatAndSuppPath& operator=(const VEXFeatAndSuppPath&) = delete;
};
