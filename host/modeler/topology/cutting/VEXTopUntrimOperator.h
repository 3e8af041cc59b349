#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Gives faces back the whole surface that they lie on, or a wire its whole curve. With cells of some loops, only these
/// are opened: holes are filled, an outline goes out to the borders of the surface. The result faces where the body
/// does.
class VEXTopUntrimOperator : public VEXTopOperator {
public:
  VEXTopUntrimOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, const VEXListPtrVEXCell& cells)
      : VEXTopOperator(factory, data), _body(body), _cells(cells) {}
  int Run() override;
  int GetErrorCode() const { return _error; } // 1: the body lies on several surfaces or curves, so there is no result
  int IsIncomplete() const { return _incomplete; } // where the geometry is endless, the body's own range was taken

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  void UntrimFaces(const VEXListPtrVEXCell& faces);
  void UntrimEdges(const VEXListPtrVEXCell& edges);
  std::vector<VEXLoop*> GetKeptLoops(const VEXFace*) const;

  VEXBody_var _body;
  VEXListPtrVEXCell _cells;
  int _error = 0;
  bool _incomplete = false;
  VEXCellHistory _made;
};

VEXTopUntrimOperator* VEXPGMCreateTopUntrimOperator(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXBody*,
                                                    VEXListPtrVEXCell& cells, VEXHDKJournalList*);
