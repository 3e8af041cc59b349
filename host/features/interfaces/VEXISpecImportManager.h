#pragma once

#include "VEXISpecObject.h"

class VEXPathElement;

/// Brings elements of other parts into the one that is edited, its context. Results come with a reference.
class VEXISpecImportManager : public VEXClass<VEXISpecImportManager, VEXBaseUnknown> {
public:
  virtual int NeedsImport(VEXPathElement* path, VEXPathElement* context) = 0; // 0: no; else how
  virtual VEXPathElement* ImportResult(VEXPathElement* path, VEXPathElement* context, const char* interfaceName,
                                       int index, const VEXUnicodeString& name, int) = 0;
  virtual int Compare(VEXPathElement*, VEXPathElement*) = 0; // 0: the same
  virtual VEXPathElement* Featurize(VEXPathElement* path, unsigned long mode, const VEXISpecObject_var&,
                                    const VEXISpecObject_var&, const VEXISpecObject_var&) = 0;
  virtual VEXBaseUnknown* ImportGeometry(VEXPathElement* path, VEXPathElement* context) = 0;
};
using VEXISpecImportManager_var = VEXVar<VEXISpecImportManager>;
