#pragma once

#include "VEXIFeaturize.h"
#include "VEXMathTransformation.h"
#include "VEXMmuIntraPartAgent.h"

class VEXISpecImportManager;

/// Waits for something of the edited part or, where the application can bring it over, of another one. Here nothing
/// comes from other parts, so that neither filter object, context nor extra flags change anything.
class VEXMmuPartAgent : public VEXClass<VEXMmuPartAgent, VEXMmuIntraPartAgent> {
public:
  explicit VEXMmuPartAgent(const VEXString& name, const char* type = nullptr, std::uint64_t behaviour = 0,
                           unsigned long featurizationMode = 0, const VEXBaseUnknown_var& = {}, unsigned long = 0)
      : VEXClass(name, type, behaviour) {
    _featurizationMode = featurizationMode;
  }

protected:
  // What feature paths are made with.
  const VEXMathTransformation& GetPathTransformation() const { return _pathTransformation; }
  unsigned char GetPathOption() const { return 0; }
  int GetPathOptionInt() const { return 0; }

  void SetSelectionContext(VEXFrmEditor*) {}
  void SetExternalSelection(int) {}
  /// From the part of the picked feature into the edited one: the identity for its own, also where it is shown moved.
  virtual void ComputeTransformation(VEXPathElement*, VEXMathTransformation& toEdited) { toEdited = {}; }
  VEXISpecImportManager* GetImportManager() const { return nullptr; }

  /// Of the type by which DecodePath has taken a path, from 1; and a list for whoever decodes several.
  int GetDecodedIndex() const { return _decodedIndex; }
  VEXRawCollint& GetDecodedIndices() { return _decodedIndices; }

private:
  VEXMathTransformation _pathTransformation;
  VEXRawCollint _decodedIndices;
};
using VEXMmuPartAgent_var = VEXVar<VEXMmuPartAgent>;
