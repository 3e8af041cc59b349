#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXGeoOperator.h"
#include "VEXMathTransformation.h"

/// The kinds of copying that callers name; all clone.
using VEXCloneManagerType = int;

/// Copies bodies, cells and geometry, which may lie in another factory. What is shared stays shared.
class VEXCloneManager : public VEXHDKVirtual {
public:
  VEXCloneManager(VEXGeoFactory*, VEXCloneManagerType, VEXSoftwareConfiguration* = nullptr);
  ~VEXCloneManager() override;
  void Add(VEXGeometry*);
  int Run();                                        // 0 done
  VEXGeometry* ReadImage(const VEXGeometry*) const; // null for what was not added
  void WriteReport(VEXHDKJournalList*, int type = 21, int = 1) const;

protected:
  VEXCloneManager(const VEXMathTransformation&, VEXGeoFactory*);

private:
  struct State;
  std::unique_ptr<State> _state;
};

/// The same, moved.
class VEXTransfoManager : public VEXCloneManager {
public:
  VEXTransfoManager(const VEXMathTransformation& move, VEXGeoFactory* factory, VEXCloneManagerType,
                    VEXSoftwareConfiguration* = nullptr)
      : VEXCloneManager(move, factory) {}
};
