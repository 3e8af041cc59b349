#pragma once

#include "VEXString.h"

/// Debug dumps, written only when the variable "VEXDumps" lists them by name. A dump is nested records in call order;
/// each finished outermost one is appended as text to the file that "VEXDumpFile" names.
class VEXSurfacicDumpController {
public:
  static int DumpIsRequest(const char* name);

  static void Push(const VEXString& node);
  static void Add(const char* key, const VEXString& value);
  static void Add(const char* key, const char* value) { Add(key, VEXString(value)); }
  static void Add(const char* key, int value) { Add(key, VEXString(value)); }
  static void Add(const char* key, double value);
  static void Pull();

  static VEXString GetLast(); // the last finished outermost record
};
