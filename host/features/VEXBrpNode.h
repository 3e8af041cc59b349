#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXUnicodeString.h"

class VEXBRepAccess;
class VEXBrpScope;
class VEXSpecObject;

/// The name of a cell, which outlives the cell: what replaces it takes over its number, or descends from it.
class VEXBrpNode : public std::enable_shared_from_this<VEXBrpNode> {
public:
  VEXBrpNode(VEXBrpScope& scope, int number, int dimension) : _scope(scope), _number(number), _dimension(dimension) {}
  ~VEXBrpNode();
  int GetNumber() const { return _number; }
  int GetDimension() const { return _dimension; }
  VEXCell* GetCell() const { return _state.cell; }           // null when it is gone
  VEXUnicodeString GetLabel() const { return _state.label; } // the information number of its journal order, or empty
  /// What its cell came from: cells of other features, else former ones of its own.
  std::vector<VEXBrpNode*> GetParents() const;
  std::vector<VEXBrpNode*> GetChildren() const;
  /// Who stands for it now: itself, what was split from it, and who took its place when it has no cell.
  std::vector<VEXBrpNode*> GetStanding() const;
  const VEXBrpScope& GetScope() const { return _scope; }

  static std::vector<VEXBrpNode*> FindAll(const VEXGeometry* cell); // the names of a cell in all features

private:
  friend class VEXBrpScope;
  using Others = std::vector<std::weak_ptr<VEXBrpNode>>; // of features that may end
  /// What changes with the body, and comes back with it.
  struct State {
    VEXCell_var cell;
    VEXUnicodeString label;
    Others parents;
    std::vector<VEXBrpNode*> parts, heirs; // names of its own feature
  };
  void SetState(State);
  void ShareWith(VEXBrpNode*); // which came from the same cell

  VEXBrpScope& _scope;
  int _number, _dimension;
  State _state;
  Others _children;
  std::shared_ptr<VEXBRepAccess> _access; // counted, made when first asked for
};
using VEXListPtrVEXBrpNode = VEXListPtr<VEXBrpNode>;

/// The names that a feature has given; numbers are never used again.
class VEXBrpScope {
public:
  explicit VEXBrpScope(VEXSpecObject* feature) : _feature(feature) {}
  ~VEXBrpScope();
  VEXBrpScope(const VEXBrpScope&) = delete;
  VEXBrpScope& operator=(const VEXBrpScope&) = delete;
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

  /// The names as they are, to be put back later.
  struct Names {
    std::vector<VEXBrpNode*> live;
    std::vector<VEXBrpNode::State> states;
  };
  Names GetNames() const;
  void SetNames(const Names&);

private:
  VEXBrpNode* Make(int dimension);

  VEXSpecObject* _feature;
  std::vector<std::shared_ptr<VEXBrpNode>> _nodes;
  std::vector<VEXBrpNode*> _live; // in cell order
};
