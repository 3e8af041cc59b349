#include "VEXSpecTransaction.h"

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
  Exchange(VEXSpecObject& feature, std::function<void()> exchange, bool isMembership)
      : _feature(&feature), _exchange(std::move(exchange)), _isMembership(isMembership) {}
  VEXSpecObject* GetFeature() const { return static_cast<VEXSpecObject*>(_feature->GetImpl()); }
  bool IsMembership() const { return _isMembership; }
  void mRefuse(VEXOsmSetOfVEXISpecObject** touched) override { Act(0, touched); }
  void mRedo(int, VEXOsmSetOfVEXISpecObject** touched) override { Act(1, touched); }

private:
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
  bool _isMembership;
};

} // namespace

VEXSpecTransaction* VEXSpecObjServices::GetCurrentTransaction(const VEXISpecObject_var& feature) {
  return feature ? VEXSpecTransaction::GetCurrent(static_cast<VEXSpecObject*>(feature->GetImpl())->GetPartContainer())
                 : nullptr;
}

/// Steps that become one are open again under their old number, perhaps without this part of them.
VEXSpecTransaction::~VEXSpecTransaction() {
  if (_container->openTransaction.transaction == this)
    _container->openTransaction = {};
}

VEXSpecTransaction* VEXSpecTransaction::GetCurrent(VEXPartContainer* container) {
  const VEXUndoRequest* step =
      container && container->GetDocument() ? VEXDiaNoEngine::GetCurrentTransaction() : nullptr;
  if (!step)
    return nullptr;
  auto& [number, transaction] = container->openTransaction;
  if (number != step->GetUndoNumber()) {
    auto made = std::make_unique<VEXSpecTransaction>(*container);
    number = step->GetUndoNumber();
    transaction = made.get();
    VEXDiaNoEngine::GetNoEngine()->Add(std::move(made));
  }
  return transaction;
}

void VEXSpecTransaction::Register(VEXSpecModification* record) {
  if (record)
    _records.push_back(VEXVar<VEXSpecModification>::Take(record));
}

void VEXSpecTransaction::Record(VEXSpecObject& feature, std::function<void()> exchange) {
  Register(new Exchange(feature, std::move(exchange), false));
}

void VEXSpecTransaction::RecordMembership(VEXSpecObject& feature, std::function<void()> exchange) {
  Register(new Exchange(feature, std::move(exchange), true));
}

/// A feature that came and went has an even number of memberships, and is gone.
bool VEXSpecTransaction::Settle() {
  const auto read = [](VEXSpecModification* record) { return dynamic_cast<const Exchange*>(record); };
  std::map<const VEXSpecObject*, int> memberships;
  for (const VEXVar<VEXSpecModification>& record : _records)
    if (const Exchange* exchange = read(record); exchange && exchange->IsMembership())
      ++memberships[exchange->GetFeature()];
  std::erase_if(_records, [&](const VEXVar<VEXSpecModification>& record) {
    const Exchange* exchange = read(record);
    const auto found = exchange ? memberships.find(exchange->GetFeature()) : memberships.end();
    return found != memberships.end() && found->second % 2 == 0 && !found->first->GetPartContainer();
  });
  return !_records.empty();
}

void VEXSpecTransaction::Undo() {
  Replay(std::views::reverse(_records),
         [](VEXSpecModification& record, Touched** touched) { record.mRefuse(touched); });
}

void VEXSpecTransaction::Redo() {
  Replay(std::views::all(_records), [](VEXSpecModification& record, Touched** touched) { record.mRedo(0, touched); });
}

bool VEXSpecTransaction::TakeOver(VEXUndoItem& next) {
  auto* other = dynamic_cast<VEXSpecTransaction*>(&next);
  if (!other || !(other->_container == _container))
    return false;
  std::move(other->_records.begin(), other->_records.end(), std::back_inserter(_records));
  other->_records.clear();
  return true;
}

template <class Records>
void VEXSpecTransaction::Replay(Records records, const std::function<void(VEXSpecModification&, Touched**)>& act) {
  const VEXVar<VEXDocument> document = _container->GetDocument();
  if (!document)
    return;
  VEXFirstError errors;
  Touched touched;
  {
    const VEXFeatureAnnouncement::Hold hold(touched);
    Touched* set = &touched;
    for (const VEXVar<VEXSpecModification>& record : records)
      errors.Run([&] { act(*record, &set); });
  }
  std::vector<VEXSpecObject*> present;
  VEXListValVEXBaseUnknown_var all;
  for (const VEXISpecObject_var& feature : touched.GetFeatures()) {
    all.Append(VEXBaseUnknown_var(feature));
    if (auto* own = static_cast<VEXSpecObject*>(feature->GetImpl()); own->GetPartContainer())
      present.push_back(own);
  }
  errors.Run([&] { VEXFeatureChange::Spread(present); });
  errors.Run([&] {
    VEXSpecNotification notification(&all);
    document->GetCallbackManager()->DispatchCallbacks(VEXIDocEvents_var(document)->GetUndoRedoEvent(), &notification);
  });
  errors.Throw();
}
