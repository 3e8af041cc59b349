/*
 * Prepares one of two merge operators in the constructor, for the edges of a body of dimension 1
 * or else for two faces, and lets the threshold query and the merge work on it. Where neither can
 * be prepared both pointers stay null, and the methods answer from that.
 */
#include "VEXKyConcatenationOper.h"

#include "VEXXHContext.h"

namespace {

/// The two cells to merge: those named, or the first of the shell. Null where they are no faces.
std::pair<VEXFace*, VEXFace*> ChooseFaces(const VEXDomain* shell, const VEXListPtrVEXCell& named) {
  const auto face = [&](int i) { return dynamic_cast<VEXFace*>(named.Size() >= 2 ? named[i] : shell->GetCell(i)); };
  return {face(1), face(2)};
}

} // namespace

VEXKyConcatenationOper::VEXKyConcatenationOper(VEXGeoFactory* factory, VEXBody* body, const VEXListPtrVEXCell& cells,
                                               double threshold, VEXHDKJournalList* journal)
    : _journal(journal) {
  const VEXDomain* domain = body ? body->GetDomain(1) : nullptr;
  const int number = domain ? domain->GetNumberOfCells() : 0;
  if (number < 2)
    return;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), journal);
  if (domain->GetDimension() == 1) {
    _edges.reset(VEXCreateTopConcatenateCrvOperator(factory, &data, body));
    _edges->SetThreshold(threshold);
  } else if (number >= cells.Size()) {
    // Reached only when no more cells are named than the domain has; three named for a shell of
    // two leave nothing to merge.
    if (const auto [first, second] = ChooseFaces(domain, cells); first && second) {
      _faces.reset(VEXCreateTopConcatenateSurOperator(factory, &data, body, first, second));
      _faces->SetThreshold(threshold);
    }
  }
}

int VEXKyConcatenationOper::ComputeThresholdValue(double& threshold) {
  threshold = 0;
  int answer = _faces || _edges ? -1 : 1;
  VEXXHContext::Run([&] {
    if (_faces) {
      answer = _faces->GetThreshold(threshold);
    } else if (_edges) {
      _edges->GetThreshold(threshold);
      // The edge operator tells failure only by a threshold that isn't above 0.
      answer = threshold > 0 ? 0 : -1;
    }
  });
  return answer;
}

int VEXKyConcatenationOper::Run() {
  int status = 0;
  // A result is made once; running again answers 0 and keeps it.
  if (!_result)
    VEXXHContext::Run([&] {
      if (_faces && (status = _faces->Check()) == 0)
        Merge(*_faces);
      else if (_edges)
        _edges->SetOption(1), Merge(*_edges);
    });
  // No body and no reason from Check still means failure, hence -1.
  return _result || status != 0 ? status : -1;
}

void VEXKyConcatenationOper::Merge(VEXTopConcatenation& merge) {
  merge.Run();
  _deformation = merge.GetDeformation();
  _result = merge.GetResult(_journal);
}
