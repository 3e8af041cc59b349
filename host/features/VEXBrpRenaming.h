#pragma once

#include <set>

#include "VEXBrpNode.h"
#include "VEXCellPlace.h"

/// Finds for each cell of a new body the name that it takes over. First come the cells that the journal leads back to:
/// former ones of the feature, or cells of others that a former one came from as well. Without a journal that is told
/// by where they lie, and the nearest cell takes a name that is left.
class VEXBrpRenaming {
public:
  struct NewCell {
    VEXCell* cell;
    std::vector<VEXBrpNode*> former = {};  // names of its own feature that it comes from
    std::vector<VEXBrpNode*> origins = {}; // names in other features, each once
    VEXBrpNode* name = nullptr;            // null: none yet
  };

  /// Names: all that the feature has given, those of present cells first, in cell order.
  VEXBrpRenaming(std::vector<VEXBrpNode*> names, const VEXBrpScope&, const VEXBody*, const VEXHDKJournalList*,
                 const std::vector<VEXBrpScope*>& inputs);
  const std::vector<NewCell>& GetCells() const { return _cells; }

private:
  using Names = std::vector<VEXBrpNode*>;
  using Cells = std::vector<NewCell*>;
  using FormerPlaces = std::vector<std::pair<VEXBrpNode*, VEXCellPlace>>;
  using NewPlaces = std::vector<std::pair<NewCell*, VEXCellPlace>>;

  void FindSources(NewCell&, const VEXBrpScope&, const std::vector<VEXBrpScope*>& inputs) const;
  bool IsMoved() const;
  bool HangsTogether() const;
  bool AreExchanged() const;
  bool KeepOrder(const VEXBrpScope&); // false: it was put together in another way
  void KeepPlaces(int dimension);
  void TakeCommon(const FormerPlaces&, const NewPlaces&, double reach);
  void FindPieces(const FormerPlaces&, const NewPlaces&);
  bool Take(VEXBrpNode*, NewCell&);
  void KeepSame(const VEXBrpScope&);
  void FollowFormer();
  void FollowOrigins();
  void FollowDivided();
  void StayInPlace();
  void TakeNearest(const Cells&, const Names&, double limit);

  Names _names;
  const VEXHDKJournalList* _journal;
  bool _hasInputs;
  std::vector<NewCell> _cells;
  std::set<const VEXBrpNode*> _taken;
};
