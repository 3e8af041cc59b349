#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXUnicodeString.h"

class VEXBRepAccess;
class VEXSpecObject;

/// The name of a cell, which outlives the cell: what replaces it takes over its number, or descends from it.
class VEXBrpNode {
public:
  VEXBrpNode(int number, VEXCell* cell) : _number(number), _dimension(cell->GetDimension()), _cell(cell) {}
  int GetNumber() const { return _number; }
  int GetDimension() const { return _dimension; }
  VEXCell* GetCell() const { return _cell; }           // null when it is gone
  VEXUnicodeString GetLabel() const { return _label; } // the information number of its journal order, or empty
  const std::vector<VEXBrpNode*>& GetParents() const { return _parents; } // of this feature, or of its inputs
  const std::vector<VEXBrpNode*>& GetChildren() const { return _children; }

private:
  friend class VEXBrpScope;
  friend class VEXBRepAccess;
  int _number, _dimension;
  VEXCell_var _cell;
  VEXUnicodeString _label;
  std::vector<VEXBrpNode*> _parents, _children;
  std::shared_ptr<VEXBRepAccess> _access; // counted, made when first asked for
};
using VEXListPtrVEXBrpNode = VEXListPtr<VEXBrpNode>;

/// The names that a feature has given; numbers are never used again.
class VEXBrpScope {
public:
  explicit VEXBrpScope(VEXSpecObject* feature) : _feature(feature) {}
  ~VEXBrpScope();
  int GetNbNodes() const { return static_cast<int>(_live.size()); }
  VEXBrpNode* GetNode(int i) const; // from 1, those whose cell is there
  VEXBrpNode* FindNode(const VEXCell*) const;
  VEXBrpNode* FindNumber(int number) const;
  bool Has(const VEXBrpNode*) const;
  /// The cells that a name stands for now: its own and those descended from it.
  std::vector<VEXCell*> GetCellsOf(const VEXBrpNode*) const;
  VEXSpecObject* GetFeature() const { return _feature; }
  VEXBRepAccess* GetAccess(VEXBrpNode*); // the one of this node, no reference added

  /// Names the cells of a new body after what they come from: by the journal, else the same or the nearest cell.
  void Rename(const VEXBody* body, const VEXHDKJournalList*, const std::vector<VEXBrpScope*>& inputs);

  /// The names of the present cells, to be put back later.
  using Names = std::vector<std::pair<VEXBrpNode*, VEXCell_var>>;
  Names GetNames() const;
  void SetNames(const Names&);

private:
  class Renaming;
  VEXBrpNode* Make(VEXCell*);
  static void Link(VEXBrpNode* parent, VEXBrpNode* child);

  VEXSpecObject* _feature;
  std::vector<std::unique_ptr<VEXBrpNode>> _nodes;
  std::vector<VEXBrpNode*> _live;
};
