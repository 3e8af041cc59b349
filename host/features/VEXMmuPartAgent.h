#pragma once

#include "VEXISpecImportManager.h"
#include "VEXMathTransformation.h"
#include "VEXMmuIntraPartAgent.h"
#include "VEXRawColl.h"

class VEXFrmEditor;

/// Waits for an element of a part, and makes a feature of it in the way that its mode says. Mode 0 and the bit
/// `MfNoFeaturization` leave sub-elements as they are picked.
class VEXMmuPartAgent : public VEXClass<VEXMmuPartAgent, VEXMmuIntraPartAgent> {
public:
  explicit VEXMmuPartAgent(const VEXString& name, const char* type = nullptr, std::uint64_t behaviour = 0,
                           unsigned long mode = 0, const VEXBaseUnknown_var& = {}, unsigned long = 0)
      : VEXClass(name, type, behaviour), _mode(mode) {}

  VEXPathElement* DecodePath(VEXPathElement*) override;

  // What its paths are made with.
  unsigned long GetFeaturizationMode() const { return _mode; }
  const VEXMathTransformation& GetPathTransformation() const { return _transformation; }
  unsigned char GetPathOption() const { return 0; }
  int GetPathOptionInt() const { return 0; }
  /// From the part of the picked feature into the edited one, which may itself be shown moved.
  virtual void ComputeTransformation(VEXPathElement*, VEXMathTransformation&);

  void SetSelectionContext(VEXFrmEditor*); // where its picks are brought to: what is active there
  VEXPathElement* GetSelectionContext() { return &_context; }
  VEXISpecImportManager_var GetImportManager() const; // null when nothing can be brought there

  int GetDecodedIndex() const { return _decodedIndex; } // which of its types the path decoded last has
  VEXRawCollint& GetDecodedIndices() { return _decodedIndices; }
  void SetExternalSelection(int on) { _takesExternal = on; } // elements of other parts

protected:
  bool Featurizes() const override;

private:
  unsigned long _mode;
  VEXMathTransformation _transformation;
  VEXPathElement _context;
  VEXRawCollint _decodedIndices;
  int _takesExternal = 1;
};
using VEXMmuPartAgent_var = VEXVar<VEXMmuPartAgent>;
