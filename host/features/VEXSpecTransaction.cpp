/*
 * Keeps what one undo step did to the features of one part, and plays it back. GetCurrent opens
 * one transaction for each container and step number, and the features register their records
 * there. Most records exchange a former state with the present one, so the same function undoes
 * and redoes. Undo runs them from last to first and Redo from first to last, with announcements
 * held back; afterwards the dependent features follow, and then the document's listeners are told.
 */
#include "VEXSpecTransaction.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>

#include "VEXCallbackManager.h"
#include "VEXDiaNoEngine.h"
#include "VEXDocument.h"
#include "VEXFeatureAnnouncement.h"
#include "VEXFeatureChange.h"
#include "VEXIDocEvents.h"
#include "VEXSpecNotification.h"
#include "VEXSpecObjServices.h"

namespace {

class Exchange : public VEXClass<Exchange, VEXSpecModification> {
public:
  Exchange(VEXSpecObject& feature, std::function<void()> exchange)
      : _feature(&feature), _exchange(std::move(exchange)) {}
  VEXSpecObject* GetFeature() const { return static_cast<VEXSpecObject*>(_feature->GetImpl()); }
  void mRefuse(VEXOsmSetOfVEXISpecObject** touched) override { Act(0, touched); }
  void mRedo(int, VEXOsmSetOfVEXISpecObject** touched) override { Act(1, touched); }

private:
  // State 0 means done and 1 undone. Undo acts only on 0 and redo only on 1, so a repeated call
  // does nothing. The state turns after the exchange, so an exchange that throws leaves it
  // unchanged.
  void Act(unsigned expectedState, VEXOsmSetOfVEXISpecObject** touched) {
    if (_state != expectedState)
      return;
    _exchange();
    _state ^= 1;
    if (touched && *touched)
      (*touched)->Add(_feature);
  }
  VEXISpecObject_var _feature;
  std::function<void()> _exchange;
};

/// It came or went: it is in the part or not, as it was before.
struct Membership : Exchange {
  // This has to be made after the feature has come or gone, because the opposite of its present
  // state is taken as the former one.
  Membership(VEXSpecObject& feature, std::function<void()> turn)
      : Exchange(feature, [this] { Turn(); }), wasThere(!IsThere()), turn(std::move(turn)) {}
  bool IsThere() const { return GetFeature()->GetPartContainer(); }
  bool IsToLeave() const { return IsThere() && !wasThere; }
  void Turn() {
    const bool isThere = IsThere();
    // For a feature that came, wasThere is false. Undo finds it there, stores true and turns it
    // out; redo finds it gone, stores false and turns it back in. Were it gone already at the
    // undo, both values would be false and nothing would turn.
    if (std::exchange(wasThere, isThere) != isThere) // else it has come or gone outside any step as well
      turn();
  }
  bool wasThere;
  std::function<void()> turn;
};

/// It has another father or place in the tree.
struct Move : Exchange {
  // Unlike a Membership, this has to be made before the change, since it reads the father and
  // place to return to.
  explicit Move(VEXSpecObject& feature)
      : Exchange(feature, [this] { Turn(); }), father(feature.GetFatherFeature()), place(feature.GetPlace()) {}
  void Turn() {
    VEXSpecObject& feature = *GetFeature();
    const VEXSpecObject_var to = std::exchange(father, feature.GetFatherFeature());
    // Both present values are read before SetFather runs, so the record then holds the way back.
    // Without a former father, null takes the feature out of the tree.
    feature.SetFather(to, std::exchange(place, feature.GetPlace()));
  }
  VEXSpecObject_var father; // the former one; null possible
  int place;
};

template <class Kind> Kind* As(VEXSpecModification* record) { return dynamic_cast<Kind*>(record); }

/// The tree as it was before the last moves.
class FormerTree {
public:
  using Features = std::vector<VEXSpecObject*>;
  /// Its brothers from then on, itself included; none where it had no father.
  Features* TakeBack(const Move& move) {
    VEXSpecObject* feature = move.GetFeature();
    // The first move met for a feature starts from its real father; later ones go on from the
    // father worked out so far.
    VEXSpecObject*& father = _fathers.try_emplace(feature, feature->GetFatherFeature()).first->second;
    if (father)
      std::erase(ChildrenOf(father), feature);
    father = move.father;
    if (!father)
      return nullptr;
    Features& brothers = ChildrenOf(father);
    // Places count from 1. The index is capped at the end of the list: place 3 with one brother
    // left goes to index 1.
    brothers.insert(brothers.begin() + std::min<std::ptrdiff_t>(move.place - 1, std::ssize(brothers)), feature);
    return &brothers;
  }

private:
  Features& ChildrenOf(VEXSpecObject* father) {
    // The real children are copied at the first request, so working backwards does not touch the
    // tree itself.
    const auto [children, isNew] = _children.try_emplace(father);
    if (isNew)
      for (const VEXISpecObject_var& child : father->GetChildren())
        children->second.push_back(static_cast<VEXSpecObject*>(child->GetImpl()));
    return children->second;
  }
  std::map<const VEXSpecObject*, Features> _children;
  std::map<const VEXSpecObject*, VEXSpecObject*> _fathers;
};

} // namespace

VEXSpecTransaction* VEXSpecObjServices::GetCurrentTransaction(const VEXISpecObject_var& feature) {
  return feature ? VEXSpecTransaction::GetCurrent(static_cast<VEXSpecObject*>(feature->GetImpl())->GetPartContainer())
                 : nullptr;
}

/// Steps that become one are open again under their old number, perhaps without this part of them.
VEXSpecTransaction::~VEXSpecTransaction() {
  // The container holds a plain pointer, which must not outlive this object. One that already
  // points to another transaction stays.
  if (_container->openTransaction.transaction == this)
    _container->openTransaction = {};
}

VEXSpecTransaction* VEXSpecTransaction::GetCurrent(VEXPartContainer* container) {
  const VEXUndoRequest* step =
      container && container->GetDocument() ? VEXDiaNoEngine::GetCurrentTransaction() : nullptr;
  if (!step)
    return nullptr;
  auto& [number, transaction] = container->openTransaction;
  // A new step number means that the remembered transaction belongs to another step. The pointer
  // is noted before ownership passes to the undo engine.
  if (number != step->GetUndoNumber()) {
    auto made = std::make_unique<VEXSpecTransaction>(*container);
    number = step->GetUndoNumber();
    transaction = made.get();
    VEXDiaNoEngine::GetNoEngine()->Add(std::move(made));
  }
  return transaction;
}

void VEXSpecTransaction::Register(VEXSpecModification* record) {
  // Adopts the reference of the caller, who must not release it.
  if (record)
    _records.push_back(VEXVar<VEXSpecModification>::Take(record));
}

void VEXSpecTransaction::Record(VEXSpecObject& feature, std::function<void()> exchange) {
  Register(new Exchange(feature, std::move(exchange)));
}

void VEXSpecTransaction::Touch(VEXSpecObject& feature) {
  // The empty exchange alters nothing, but a replay then counts the feature as changed and lets
  // others follow it.
  Record(feature, [] {});
}

void VEXSpecTransaction::RecordMembership(VEXSpecObject& feature, std::function<void()> exchange) {
  Register(new Membership(feature, std::move(exchange)));
}

void VEXSpecTransaction::RecordMove(VEXSpecObject& feature) { Register(new Move(feature)); }

/// Features that came and went are forgotten. Places among brothers no more count them.
bool VEXSpecTransaction::Settle() {
  std::map<const VEXSpecObject*, bool> cameAndWent;
  // For a feature created and deleted in one step, the first record says it was not there, and now
  // it is not there either, so it is forgotten. One that existed before the step has true in its
  // first record and stays.
  for (const VEXVar<VEXSpecModification>& record : _records)
    if (const auto* membership = As<Membership>(record)) // the first one counts
      cameAndWent.try_emplace(membership->GetFeature(), !membership->wasThere && !membership->IsThere());
  std::erase_if(cameAndWent, [](const auto& one) { return !one.second; });
  const auto isGone = [&](const VEXSpecObject* feature) { return cameAndWent.contains(feature); };
  if (cameAndWent.empty())
    return !_records.empty();

  FormerTree tree;
  // Going backwards gives the brothers as they were before each move. If G came and went and F was
  // recorded at place 2 of G, F, one brother before F is gone, so its place becomes 1. TakeBack
  // has used the old place by then.
  for (const VEXVar<VEXSpecModification>& record : std::views::reverse(_records))
    if (Move* move = As<Move>(record))
      if (const FormerTree::Features* brothers = tree.TakeBack(*move); brothers && !isGone(move->GetFeature()))
        move->place -= static_cast<int>(std::count_if(
            brothers->begin(), std::find(brothers->begin(), brothers->end(), move->GetFeature()), isGone));
  // Records of other kinds name no feature here, so they stay. A false result means that nothing
  // is left to undo.
  std::erase_if(_records, [&](const VEXVar<VEXSpecModification>& record) {
    const Exchange* exchange = As<Exchange>(record);
    return exchange && isGone(exchange->GetFeature());
  });
  return !_records.empty();
}

const VEXBaseUnknown* VEXSpecTransaction::GetDocument() const { return _container->GetDocument(); }

namespace {
std::vector<VEXSpecObject*> InPart(const VEXOsmSetOfVEXISpecObject& touched) {
  std::vector<VEXSpecObject*> present;
  // Features without a container have left the part and cannot be followed.
  for (const VEXISpecObject_var& feature : touched.GetFeatures())
    if (auto* own = static_cast<VEXSpecObject*>(feature->GetImpl()); own->GetPartContainer())
      present.push_back(own);
  return present;
}
} // namespace

void VEXSpecTransaction::Undo() { Replay(std::views::reverse(_records), false); }

void VEXSpecTransaction::Redo() { Replay(std::views::all(_records), true); }

bool VEXSpecTransaction::TakeOver(VEXUndoItem& next) {
  auto* other = dynamic_cast<VEXSpecTransaction*>(&next);
  if (!other || !(other->_container == _container))
    return false;
  // The later records go to the end, so undo takes them back first. A transaction of another
  // container is refused above.
  std::move(other->_records.begin(), other->_records.end(), std::back_inserter(_records));
  other->_records.clear();
  return true;
}

template <class Records> void VEXSpecTransaction::Replay(Records records, bool forwards) {
  const VEXVar<VEXDocument> document = _container->GetDocument();
  if (!document)
    return;
  // Errors are gathered and thrown at the end, so that a failing record does not keep the others
  // from being played.
  VEXFirstError errors;
  Touched changed;
  Touched placed;   // came, went or moved in the tree
  Touched followed; // others have followed these already
  {
    // The hold ends with this block, before the final spread.
    const VEXFeatureAnnouncement::Hold hold(changed);
    bool isChanged = false; // some result since then
    for (VEXSpecModification* record : records) {
      const Membership* membership = As<Membership>(record);
      // When redo has changed A and is about to delete B, those that stand on B must follow A
      // first. The flag is tested last, so it is cleared only when this spread really takes place.
      if (forwards && membership && membership->IsToLeave() && std::exchange(isChanged, false)) {
        // When the feature has left, nobody can follow it, or through it, any more.
        errors.Run([&] { VEXFeatureChange::SpreadReplayed(InPart(changed), InPart(placed), {}, false); });
        // Emptying both sets leaves the final spread only what comes after this point.
        followed.Add(std::exchange(changed, {}));
        followed.Add(std::exchange(placed, {}));
      }
      const bool isPlace = membership || As<Move>(record);
      Touched* set = isPlace ? &placed : &changed;
      errors.Run([&] { forwards ? record->mRedo(0, &set) : record->mRefuse(&set); });
      isChanged |= !isPlace;
    }
  }
  Touched touched = followed;
  touched.Add(changed);
  touched.Add(placed);
  VEXListValVEXBaseUnknown_var all;
  for (const VEXISpecObject_var& feature : touched.GetFeatures())
    all.Append(VEXBaseUnknown_var(feature));
  // The dependent features follow before the listeners hear of it, so these find the results up to
  // date.
  errors.Run([&] { VEXFeatureChange::SpreadReplayed(InPart(changed), InPart(placed), InPart(followed), true); });
  errors.Run([&] {
    // The notification only points to the list, which therefore has to live until the dispatch is
    // over.
    VEXSpecNotification notification(&all);
    document->GetCallbackManager()->DispatchCallbacks(VEXIDocEvents_var(document)->GetUndoRedoEvent(), &notification);
  });
  errors.Throw();
}
