/*
 * Keeps the names of cells while bodies are replaced. A scope owns its nodes in _nodes and removes
 * none before it ends, so plain pointers between names of one feature hold; _live lists those that
 * have a cell. Rename lets VEXBrpRenaming match old names to new cells and then writes the result
 * through SetState, which keeps the lists at the cells and at the parents in step.
 */
#include "VEXBrpNode.h"

#include <algorithm>
#include <set>

#include "VEXBRepAccess.h"
#include "VEXBrpRenaming.h"

namespace {

/// The names that a cell has in all features, the oldest first; kept with it.
struct NamesOfCell {
  std::vector<VEXBrpNode*> names;
};

// Names of other features can end before this one, so expired ones are skipped.
std::vector<VEXBrpNode*> Present(const std::vector<std::weak_ptr<VEXBrpNode>>& nodes) {
  std::vector<VEXBrpNode*> present;
  for (const auto& node : nodes)
    if (const auto there = node.lock())
      present.push_back(there.get());
  return present;
}

} // namespace

// The entry for this node at its parents has expired by now, which is why SetState erases expired
// children as well.
VEXBrpNode::~VEXBrpNode() { SetState({}); }

std::vector<VEXBrpNode*> VEXBrpNode::FindAll(const VEXGeometry* cell) {
  return cell ? cell->Keep<NamesOfCell>().names : std::vector<VEXBrpNode*>();
}

std::vector<VEXBrpNode*> VEXBrpNode::GetParents() const { return Present(_state.parents); }
std::vector<VEXBrpNode*> VEXBrpNode::GetChildren() const { return Present(_children); }

void VEXBrpNode::SetState(State state) {
  // With the same cell the name keeps its position in the cell's list, so the order of age holds.
  if (_state.cell != state.cell) {
    if (_state.cell)
      std::erase(_state.cell->Keep<NamesOfCell>().names, this);
    if (state.cell)
      state.cell->Keep<NamesOfCell>().names.push_back(this);
  }
  // Must run before _state is replaced, as GetParents reads the old parents from it.
  for (VEXBrpNode* parent : GetParents())
    std::erase_if(parent->_children,
                  [this](const auto& child) { return child.expired() || child.lock().get() == this; });
  _state = std::move(state);
  for (VEXBrpNode* parent : GetParents())
    parent->_children.push_back(weak_from_this());
}

void VEXBrpNode::ShareWith(VEXBrpNode* other) {
  // A name that still has its cell was split, one without was replaced; so all cells must be given
  // out before this is called.
  std::vector<VEXBrpNode*>& others = _state.cell ? _state.parts : _state.heirs;
  if (other != this && other->_dimension == _dimension &&
      std::find(others.begin(), others.end(), other) == others.end())
    others.push_back(other);
}

std::vector<VEXBrpNode*> VEXBrpNode::GetStanding() const {
  std::vector<VEXBrpNode*> standing;
  std::set<const VEXBrpNode*> seen;
  // A stack, filled in reverse so that the first comes off first, and parts before heirs. A name
  // without a cell, with part 3 and heir 4, gives 3, then 4 if both have cells.
  std::vector<VEXBrpNode*> front{const_cast<VEXBrpNode*>(this)};
  while (!front.empty()) {
    VEXBrpNode* node = front.back();
    front.pop_back();
    if (!seen.insert(node).second)
      continue;
    if (node->_state.cell)
      standing.push_back(node);
    else
      front.insert(front.end(), node->_state.heirs.rbegin(), node->_state.heirs.rend());
    front.insert(front.end(), node->_state.parts.rbegin(), node->_state.parts.rend());
  }
  return standing;
}

VEXBrpScope::~VEXBrpScope() {
  // Others may still hold an access, whose plain pointers would dangle.
  for (const auto& node : _nodes)
    if (node->_access)
      node->_access->Forget();
}

VEXBrpNode* VEXBrpScope::GetNode(int i) const {
  return i >= 1 && i <= GetNbNodes() ? _live[static_cast<std::size_t>(i - 1)] : nullptr;
}

VEXBrpNode* VEXBrpScope::FindNode(const VEXCell* cell) const {
  for (VEXBrpNode* node : VEXBrpNode::FindAll(cell))
    if (&node->_scope == this)
      return node;
  return nullptr;
}

VEXBrpNode* VEXBrpScope::FindNumber(int number) const {
  return number >= 1 && number <= static_cast<int>(_nodes.size()) ? _nodes[static_cast<std::size_t>(number - 1)].get()
                                                                  : nullptr;
}

// Another feature can have the same number, so the pointers are compared too.
bool VEXBrpScope::Has(const VEXBrpNode* node) const { return node && FindNumber(node->GetNumber()) == node; }

std::vector<VEXCell*> VEXBrpScope::GetCellsOf(const VEXBrpNode* name) const {
  std::vector<VEXCell*> cells;
  for (const VEXBrpNode* node : Has(name) ? name->GetStanding() : std::vector<VEXBrpNode*>())
    cells.push_back(node->GetCell());
  return cells;
}

VEXBrpScope::Names VEXBrpScope::GetNames() const {
  Names names{_live, {}};
  for (const auto& node : _nodes)
    names.states.push_back(node->_state);
  return names;
}

void VEXBrpScope::SetNames(const Names& names) {
  // With 3 states and 5 nodes, 4 and 5 lose cell, label and heirs but stay in _nodes, so their
  // numbers aren't given again.
  for (std::size_t i = 0; i < _nodes.size(); ++i) // later ones keep what they came from, in case it comes again
    _nodes[i]->SetState(i < names.states.size()
                            ? names.states[i]
                            : VEXBrpNode::State{nullptr, "", _nodes[i]->_state.parents, _nodes[i]->_state.parts, {}});
  _live = names.live;
}

VEXBRepAccess* VEXBrpScope::GetAccess(VEXBrpNode* node) {
  if (!node->_access)
    node->_access.reset(new VEXBRepAccess(_feature, node), [](VEXBRepAccess* access) { access->Release(); });
  return node->_access.get();
}

VEXBrpNode* VEXBrpScope::Make(int dimension) {
  _nodes.push_back(std::make_shared<VEXBrpNode>(*this, static_cast<int>(_nodes.size()) + 1, dimension));
  return _nodes.back().get();
}

namespace {
/// The information number of the order that made a cell.
VEXUnicodeString LabelIn(const VEXHDKJournalList& journal, const VEXCell* cell) {
  VEXUnicodeString label;
  VEXListPtrVEXHDKJournal orders;
  journal.GetOrders(cell, orders);
  // Of several orders with an information the last one decides.
  for (VEXHDKJournal* order : orders)
    if (const auto* item = dynamic_cast<VEXHDKJournalItem*>(order); item && item->GetInfo())
      label.BuildFromNum(item->GetInfo()->GetNumber());
  return label;
}
} // namespace

void VEXBrpScope::Rename(const VEXBody* body, const VEXHDKJournalList* journal,
                         const std::vector<VEXBrpScope*>& inputs) {
  // Live names first, in cell order, then those without a cell: the renaming compares names and
  // new cells by position.
  std::vector<VEXBrpNode*> all = _live;
  for (const auto& node : _nodes)
    if (!node->GetCell())
      all.push_back(node.get());
  // Has to be done while the names still have their former cells, which it compares with the new
  // ones.
  const VEXBrpRenaming renaming(std::move(all), *this, body, journal, inputs);
  for (VEXBrpNode* node : _live)
    node->SetState({nullptr, node->_state.label, node->_state.parents, node->_state.parts, {}});
  _live.clear();
  for (const VEXBrpRenaming::NewCell& made : renaming.GetCells()) {
    VEXBrpNode* node = made.name ? made.name : Make(made.cell->GetDimension());
    VEXBrpNode::State state = node->_state;
    state.cell = made.cell;
    if (journal)
      state.label = LabelIn(*journal, made.cell);
    // A name taken over without origins keeps its parents; a new one without origins descends from
    // the former names.
    if (const auto& parents = made.origins.empty() ? made.former : made.origins; !made.name || !made.origins.empty()) {
      state.parents.clear();
      for (VEXBrpNode* parent : parents)
        state.parents.push_back(parent->weak_from_this());
    }
    node->SetState(std::move(state));
    _live.push_back(node);
  }
  // Face 5 split in two: the first piece keeps 5, the second gets a new number and becomes a part
  // of 5. Faces 5 and 6 merged under 5: 6 has no cell, so 5 becomes its heir.
  for (std::size_t i = 0; i < _live.size(); ++i)
    for (VEXBrpNode* former : renaming.GetCells()[i].former)
      former->ShareWith(_live[i]);
}
