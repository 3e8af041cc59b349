#include "VEXBrpNode.h"

#include <algorithm>
#include <map>
#include <set>

#include "VEXBRepAccess.h"
#include "VEXXHContext.h"

VEXBrpScope::~VEXBrpScope() {
  for (const auto& node : _nodes) {
    if (node->_access)
      node->_access->Forget();
    for (VEXBrpNode* child : node->_children) // of features made from this one
      std::erase(child->_parents, node.get());
    for (VEXBrpNode* parent : node->_parents)
      std::erase(parent->_children, node.get());
  }
}

VEXBrpNode* VEXBrpScope::GetNode(int i) const {
  return i >= 1 && i <= GetNbNodes() ? _live[static_cast<std::size_t>(i - 1)] : nullptr;
}

VEXBrpNode* VEXBrpScope::FindNode(const VEXCell* cell) const {
  for (VEXBrpNode* node : _live)
    if (cell && node->_cell == cell)
      return node;
  return nullptr;
}

VEXBrpNode* VEXBrpScope::FindNumber(int number) const {
  return number >= 1 && number <= static_cast<int>(_nodes.size()) ? _nodes[static_cast<std::size_t>(number - 1)].get()
                                                                  : nullptr;
}

bool VEXBrpScope::Has(const VEXBrpNode* node) const { return node && FindNumber(node->GetNumber()) == node; }

std::vector<VEXCell*> VEXBrpScope::GetCellsOf(const VEXBrpNode* name) const {
  std::vector<VEXCell*> cells;
  std::set<const VEXBrpNode*> seen;
  std::vector<const VEXBrpNode*> front{name};
  while (!front.empty()) {
    const VEXBrpNode* node = front.back();
    front.pop_back();
    if (!Has(node) || node->_dimension != name->_dimension || !seen.insert(node).second)
      continue;
    if (node->_cell)
      cells.push_back(node->_cell);
    front.insert(front.end(), node->_children.rbegin(), node->_children.rend());
  }
  return cells;
}

VEXBrpScope::Names VEXBrpScope::GetNames() const {
  Names names;
  for (VEXBrpNode* node : _live)
    names.emplace_back(node, node->_cell);
  return names;
}

void VEXBrpScope::SetNames(const Names& names) {
  for (VEXBrpNode* node : _live)
    node->_cell = nullptr;
  _live.clear();
  for (const auto& [node, cell] : names) {
    node->_cell = cell;
    _live.push_back(node);
  }
}

VEXBRepAccess* VEXBrpScope::GetAccess(VEXBrpNode* node) {
  if (!node->_access)
    node->_access.reset(new VEXBRepAccess(_feature, node), [](VEXBRepAccess* access) { access->Release(); });
  return node->_access.get();
}

VEXBrpNode* VEXBrpScope::Make(VEXCell* cell) {
  _nodes.push_back(std::make_unique<VEXBrpNode>(static_cast<int>(_nodes.size()) + 1, cell));
  return _nodes.back().get();
}

void VEXBrpScope::Link(VEXBrpNode* parent, VEXBrpNode* child) {
  if (parent == child || std::find(child->_parents.begin(), child->_parents.end(), parent) != child->_parents.end())
    return;
  child->_parents.push_back(parent);
  parent->_children.push_back(child);
}

/// Finds for each cell of a new body the name that it takes over and those that it comes from.
class VEXBrpScope::Renaming {
public:
  Renaming(const std::vector<VEXBrpNode*>& former, const VEXBody* body) {
    if (body)
      body->GetAllCells(cells);
    for (VEXBrpNode* node : former)
      _formerOf[node->GetCell()] = node;
    for (VEXCell* cell : cells)
      if (const auto same = _formerOf.find(cell); same != _formerOf.end())
        Take(same->second, cell);
  }

  /// Of several successors the first keeps the number.
  void Follow(const VEXHDKJournalList& journal, const std::vector<VEXBrpScope*>& inputs) {
    for (VEXCell* cell : cells) {
      if (names.contains(cell))
        continue;
      VEXListPtrVEXGeometry sources;
      journal.FindFirsts(cell, sources);
      for (VEXGeometry* source : sources) {
        if (const auto own = _formerOf.find(source); own != _formerOf.end() && !Take(own->second, cell))
          parents[cell].push_back(own->second);
        for (const VEXBrpScope* input : inputs)
          if (VEXBrpNode* node = input->FindNode(dynamic_cast<VEXCell*>(source)))
            parents[cell].push_back(node);
      }
    }
  }

  /// Each former name goes to the nearest new cell of its dimension.
  void TakeNearest() {
    std::map<VEXBrpNode*, VEXMathPoint> centres;
    for (const auto& [cell, node] : _formerOf)
      if (!_taken.contains(node))
        VEXXHContext::Run([&] { node->GetCell()->GetCentre(centres[node]); });
    for (VEXCell* cell : cells) {
      VEXMathPoint centre;
      if (names.contains(cell) || !VEXXHContext::Run([&] { cell->GetCentre(centre); }))
        continue;
      VEXBrpNode* nearest = nullptr;
      for (const auto& [node, point] : centres)
        if (!_taken.contains(node) && node->GetDimension() == cell->GetDimension() &&
            (!nearest || point.DistanceTo(centre) < centres[nearest].DistanceTo(centre)))
          nearest = node;
      if (nearest)
        Take(nearest, cell);
    }
  }

  VEXListPtrVEXCell cells;
  std::map<VEXCell*, VEXBrpNode*> names;
  std::map<VEXCell*, std::vector<VEXBrpNode*>> parents;

private:
  bool Take(VEXBrpNode* node, VEXCell* cell) {
    if (names.contains(cell) || node->GetDimension() != cell->GetDimension() || !_taken.insert(node).second)
      return false;
    names[cell] = node;
    return true;
  }
  std::map<const VEXGeometry*, VEXBrpNode*> _formerOf;
  std::set<VEXBrpNode*> _taken;
};

namespace {
/// The information number of the order that made a cell.
VEXUnicodeString LabelIn(const VEXHDKJournalList& journal, const VEXCell* cell) {
  VEXUnicodeString label;
  VEXListPtrVEXHDKJournal orders;
  journal.GetOrders(cell, orders);
  for (VEXHDKJournal* order : orders)
    if (const auto* item = dynamic_cast<VEXHDKJournalItem*>(order); item && item->GetInfo())
      label.BuildFromNum(item->GetInfo()->GetNumber());
  return label;
}
} // namespace

void VEXBrpScope::Rename(const VEXBody* body, const VEXHDKJournalList* journal,
                         const std::vector<VEXBrpScope*>& inputs) {
  Renaming renaming(_live, body);
  if (journal)
    renaming.Follow(*journal, inputs);
  else
    renaming.TakeNearest();
  for (VEXBrpNode* node : _live)
    node->_cell = nullptr;
  _live.clear();
  for (VEXCell* cell : renaming.cells) {
    VEXBrpNode* node = renaming.names.contains(cell) ? renaming.names[cell] : Make(cell);
    node->_cell = cell;
    for (VEXBrpNode* parent : renaming.parents[cell])
      Link(parent, node);
    if (journal)
      node->_label = LabelIn(*journal, cell);
    _live.push_back(node);
  }
}
