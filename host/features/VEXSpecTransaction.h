#pragma once

#include <functional>

#include "VEXPartContainer.h"
#include "VEXSpecModification.h"
#include "VEXUndoItem.h"

/// What one document contributes to a step that can be undone. Announcements are held back while it goes back or forth;
/// then each feature that was touched publishes once, what follows them is updated, and the document tells of it.
class VEXSpecTransaction : public VEXUndoItem {
public:
  explicit VEXSpecTransaction(VEXPartContainer& container) : _container(&container) {}
  ~VEXSpecTransaction() override;
  static VEXSpecTransaction* GetCurrent(VEXPartContainer*); // made when first asked for; null when no step is open

  void Register(VEXSpecModification*); // takes the record over
  /// A change that is taken back, and done again, by exchanging what is with what was.
  void Record(VEXSpecObject&, std::function<void()> exchange);
  void Touch(VEXSpecObject&); // nothing to exchange: undo and redo tell of it, and who stands on it follows
  /// A value that lives as long as the feature and is about to change.
  template <class T> static void RecordValue(VEXSpecObject& feature, T& value) {
    if (VEXSpecTransaction* open = GetCurrent(feature.GetPartContainer()))
      open->Record(feature, [&value, former = value]() mutable { std::swap(value, former); });
  }
  void RecordMembership(VEXSpecObject&, std::function<void()> exchange); // it came or went
  void RecordMove(VEXSpecObject&);                                       // in the tree; to be called before

  void Undo() override; // the last record first
  void Redo() override;
  bool TakeOver(VEXUndoItem& next) override; // of the same document
  bool Settle() override;
  const VEXBaseUnknown* GetDocument() const override;

private:
  using Touched = VEXOsmSetOfVEXISpecObject;
  /// Does all records, whatever becomes of single ones; the first error goes on at the end.
  template <class Records> void Replay(Records, bool forwards);

  VEXPartContainer_var _container;
  std::vector<VEXVar<VEXSpecModification>> _records;
};
