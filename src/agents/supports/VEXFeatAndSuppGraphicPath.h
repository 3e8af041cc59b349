/*
 * Joins a graphic feature path with the base that looks up supports; the path base is declared
 * first and so is built first, and the second base is then given this object to work on.
 */
#pragma once

#include "VEXFeaturePath.h"
#include "VEXKySupportedPath.h"

/// The same, picked in a view. It keeps where.
class VEXFeatAndSuppGraphicPath : public VEXClass<VEXFeatAndSuppGraphicPath, VEXFeatureGraphicPath>,
                                  public VEXKySupportedPath {
public:
  // A path that is already a feature path goes through the longer constructor with mode 0 and a
  // default transformation.
  VEXFeatAndSuppGraphicPath(VEXFeatureGraphicPath& path, VEXElemAndSuppAcquType type, unsigned options)
      : VEXFeatAndSuppGraphicPath(path, 0, VEXMathTransformation(), 0, 0, type, options) {}
  VEXFeatAndSuppGraphicPath(VEXGraphicPathElement& path, unsigned long mode,
                            const VEXMathTransformation& transformation, unsigned char option, int optionInt,
                            VEXElemAndSuppAcquType type, unsigned options)
      : VEXClass(path, mode, transformation, option, optionInt), VEXKySupportedPath(this, type, options) {}
  /// Another pick of the same element.
  VEXFeatAndSuppGraphicPath(VEXGraphicPathElement& path, unsigned long mode,
                            const VEXMathTransformation& transformation, unsigned char option, int optionInt,
                            const VEXFeatAndSuppGraphicPath& other)
      : VEXClass(path, mode, transformation, option, optionInt), VEXKySupportedPath(this, other) {}
  // The support base gets the address of the new object, not that of the one copied, and takes the
  // rest from other.
  VEXFeatAndSuppGraphicPath(const VEXFeatAndSuppGraphicPath& other)
      : VEXClass(other), VEXKySupportedPath(this, other) {}
  VEXFeatAndSuppGraphicPath& operator=(const VEXFeatAndSuppGraphicPath&) = delete;
};
