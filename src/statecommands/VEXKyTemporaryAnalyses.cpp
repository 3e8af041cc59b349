/*
 * Keeps apart the analyses of a part that appeared while an option was on, and removes these from
 * the part. Watch begins with the option taken as off, so what is there already counts as its own.
 * Sort files what is new since its last run, and Remove sorts once more before it deletes.
 */
#include "VEXKyTemporaryAnalyses.h"

#include "VEXIKyDynAnalysis.h"
#include "VEXIKyDynAnalysisRootNode.h"
#include "VEXKyDocumentServices.h"

void VEXKyTemporaryAnalyses::Watch(const VEXISpecObject_var& part, VEXKyGlobalUserSettings* settings) {
  // Stops listening to the former settings before the lists are emptied for the new part.
  _optionEar.Close(*this);
  _part = part;
  _settings = settings;
  _isOptionOn = false;
  _own.RemoveAll();
  _temporary.RemoveAll();
  Sort();
  _optionEar.Open(*this, settings, VEXKyGlobalUserSettings::TemporyAnalysisModification,
                  &VEXKyTemporaryAnalyses::OptionChanged);
}

void VEXKyTemporaryAnalyses::Sort() {
  VEXListValVEXISpecObject_var present;
  if (const VEXIKyDynAnalysisRootNode_var node = FindNode(); node)
    node->GetChildren(VEXIKyDynAnalysis::ClassName(), present);
  for (const VEXISpecObject_var& analysis : present)
    if (!_own.Locate(analysis) && !_temporary.Locate(analysis))
      (_isOptionOn ? _temporary : _own).Append(analysis);
  // Read after the sorting, because the new analyses appeared under the former value. Without
  // settings the option counts as off.
  _isOptionOn = _settings && _settings->GetTemporyAnalysis();
}

void VEXKyTemporaryAnalyses::Remove() {
  Sort();
  if (const VEXIKyDynAnalysisRootNode_var node = FindNode(); node)
    for (const VEXISpecObject_var& analysis : _temporary)
      node->RemoveChild(analysis);
}

/// Of this part, whichever people have open now.
VEXIKyDynAnalysisRootNode_var VEXKyTemporaryAnalyses::FindNode() const {
  // Null if the part has no document; Sort then finds nothing and Remove does nothing.
  VEXDocument* const document = GetDocumentFromSpec(_part);
  return VEXIKyDynAnalysisRootNode_var::Take(document ? GetKyDynAnalysisRootNode(document) : nullptr);
}
