#pragma once

#include "VEXKnotVector.h"
#include "VEXMsgCatalog.h"

/// Says in the words of a catalogue how a shape is cut into polynomial pieces.
class VEXKySegmentWords {
public:
  explicit VEXKySegmentWords(const char* catalogue) : _name(catalogue) { _catalogue.LoadMsgCatalog(catalogue); }

  VEXUnicodeString Get(const char* key, const char* byDefault) const; // an empty message counts as none
  /// The number of control points, order and number of pieces; the first word names the direction.
  VEXUnicodeString Describe(const char* key, const char* byDefault, const VEXKnotVector&) const;

private:
  VEXString _name;
  VEXMsgCatalog _catalogue;
};
