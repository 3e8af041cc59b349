/*
 * Keeps the features of a part in order, with the part itself first, and takes them in and out.
 * Create and Remove go through Enter and Leave, which keep the plain pointers in _followers and
 * _movers in step with _features, the list that holds the references. Both changes are recorded in
 * an open transaction, so that a step can be taken back and done again through the same two
 * methods. Clear lets go of everything when the document ends.
 */
#include "VEXPartContainer.h"

#include <algorithm>

#include "VEXCallbackManager.h"
#include "VEXDocument.h"
#include "VEXError.h"
#include "VEXFeatureAnnouncement.h"
#include "VEXFeatureTypes.h"
#include "VEXFrmEditor.h"
#include "VEXI3DGeoVisu.h"
#include "VEXMMUpdateSettings.h"
#include "VEXRep.h"
#include "VEXSpecTransaction.h"
#include "VEXXHContext.h"

VEXPartContainer& VEXPartContainer::RequireOpen() {
  if (!_document)
    throw VEXError("The part is closed.");
  return *this;
}

VEXGeoFactory* VEXPartContainer::GetGeoFactory() const { return _document ? _document->GetGeoFactory() : nullptr; }

namespace {
bool MayStandOnOthers(const VEXSpecObject& feature) { return !feature.GetAttributes().empty(); }
} // namespace

const std::vector<VEXSpecObject*>& VEXPartContainer::GetFollowers() const {
  if (!std::exchange(_followersAreInOrder, true)) {
    _followers.clear();
    for (const VEXSpecObject_var& feature : _features)
      if (MayStandOnOthers(*feature))
        _followers.push_back(feature);
  }
  return _followers;
}

/// Neighbours share borders, curves lie on surfaces.
std::vector<VEXSpecObject_var> VEXPartContainer::FindWritten() const {
  std::vector<VEXSpecObject_var> written;
  std::copy_if(_features.begin(), _features.end(), std::back_inserter(written),
               [](const VEXSpecObject_var& feature) { return !feature->IsBuilding() && feature->IsWritten(); });
  return written;
}

std::vector<VEXSpecObject*> VEXPartContainer::GetUsersOf(const VEXSpecObject* used) const {
  std::vector<VEXSpecObject*> users;
  std::copy_if(GetFollowers().begin(), GetFollowers().end(), std::back_inserter(users),
               [used](const VEXSpecObject* feature) { return feature->HasInput(used); });
  return users;
}

namespace {
/// The class without the room that it comes from.
std::string KindOf(VEXStartUp& type) {
  std::string_view kind = type.GetMetaObject()->GetName();
  for (const std::string_view room : {"VEX", "PHK", "Cld", "Ky"})
    if (kind.starts_with(room))
      kind.remove_prefix(room.size());
  // VEXPHKCurveFeature gives Curve. A class of which only Feature remains keeps that word, so that
  // there is something to number.
  if (constexpr std::string_view usual = "Feature"; kind.ends_with(usual) && kind != usual)
    kind.remove_suffix(usual.size());
  return std::string(kind);
}
} // namespace

VEXUnicodeString VEXPartContainer::NameNext(const std::string& kind) {
  // The count of a kind only goes up, so after Curve.3 is removed the next one is Curve.4.
  return (kind + '.' + std::to_string(++_named[kind])).c_str();
}

VEXSpecObject_var VEXPartContainer::Create(VEXStartUp& type, const VEXUnicodeString& name) {
  // The first feature is the part itself: it gets no made-up name, no father and no record in the
  // step.
  const bool isNamed = !name.IsEmpty() || !GetPart();
  const auto feature = VEXSpecObject_var::Take(new VEXSpecObject(type, *this, isNamed ? name : NameNext(KindOf(type))));
  if (VEXSpecObject* part = GetPart())
    feature->SetFather(part);
  Enter(*feature, _features.size());
  if (feature->GetFatherFeature()) // a step may take back what stands in the part, never the part itself
    RecordMembership(*feature, 0);
  return feature;
}

namespace {
bool Hide(VEXSpecObject& feature) { // false: it was not shown
  const VEXI3DGeoVisu_var shown(&feature);
  VEXRep* rep = shown ? shown->GetRep() : nullptr;
  if (!rep)
    return false;
  shown->UnreferenceRep();
  rep->Destroy();
  return true;
}
} // namespace

void VEXPartContainer::Remove(VEXSpecObject& feature) {
  std::vector<VEXSpecObject_var> left;
  TakeOut(feature, left);
  // Done only after the whole tree is out, so that a moved feature that went with it is passed
  // over.
  for (const VEXSpecObject_var& moved : left)
    if (moved->GetPartContainer() && VEXMMUpdateSettings::IsAutomatic())
      LeaveToOthers(*moved);
}

void VEXPartContainer::TakeOut(VEXSpecObject& feature, std::vector<VEXSpecObject_var>& left) {
  // Leave drops the container's reference, and this one keeps the feature alive until its
  // membership is recorded.
  const VEXSpecObject_var kept = &feature;
  if (feature.GetPartContainer() != this)
    return;
  feature.GetCallbackManager()->DispatchCallbacks(VEXFeatureTypes::DeleteEvent);
  // The last child is asked for anew each time, since listeners and the calls below change the
  // list.
  while (!feature.GetChildren().empty()) {
    const VEXSpecObject_var child = static_cast<VEXSpecObject*>(feature.GetChildren().back()->GetImpl());
    TakeOut(*child, left);
    child->SetFather(nullptr); // one that was no more in the document
  }
  if (feature.GetPartContainer() != this)
    return; // a listener has removed it
  // This must come before Leave, which drops the feature from _movers. What it moved, or what a
  // mover that uses it moved, is noted once.
  for (VEXSpecObject* mover : _movers)
    if (mover == &feature || mover->HasInput(&feature))
      if (VEXSpecObject* moved = mover->GetMoved(); moved && std::find(left.begin(), left.end(), moved) == left.end())
        left.emplace_back(moved);
  feature.SetFather(nullptr);
  RecordMembership(feature, Leave(feature));
}

/// What one that has gone did to a feature ends. One that is built is made anew, another goes to whoever moves it as
/// well and has stood back so far, and those that it led in a circle are free; redo does that again.
void VEXPartContainer::LeaveToOthers(VEXSpecObject& moved) {
  if (moved.HasBuild())
    VEXXHContext::Run([&] { moved.Update(); });
  else if (std::none_of(_movers.begin(), _movers.end(), [&](const auto* other) { return other->HasInput(&moved); }))
    return;
  else if (VEXSpecTransaction* open = VEXSpecTransaction::GetCurrent(this))
    open->Touch(moved);
  moved.Announce();
}

void VEXPartContainer::Enter(VEXSpecObject& feature, std::size_t place) {
  // A feature that comes back returns to its old place; if the list is shorter than that by now,
  // it goes to the end.
  _features.insert(_features.begin() + static_cast<std::ptrdiff_t>(std::min(place, _features.size())), &feature);
  feature._container = this;
  if (feature._type.GetMoves())
    _movers.push_back(&feature);
  if (!MayStandOnOthers(feature))
    return;
  _followers.push_back(&feature);
  // A feature brought back into the middle, say to place 2 of 5, still stands last in _followers,
  // so the order counts as lost until GetFollowers rebuilds the list.
  _followersAreInOrder &= _features.back() == &feature;
}

std::size_t VEXPartContainer::Leave(VEXSpecObject& feature) {
  // The feature has to be in the list, as erase needs a valid position; the callers ask for its
  // container first.
  const auto at =
      std::find_if(_features.begin(), _features.end(), [&](const VEXSpecObject* one) { return one == &feature; });
  const auto place = static_cast<std::size_t>(at - _features.begin());
  if (current && current->IsEqual(&feature))
    current = VEXISpecObject_var();
  _features.erase(at);
  std::erase(_followers, &feature);
  std::erase(_movers, &feature);
  feature.Forget();
  VEXFrmEditor::Forget(&feature);
  if (Hide(feature))
    VEXFeatureAnnouncement::MembersChanged(*_document);
  return place;
}

void VEXPartContainer::RecordMembership(VEXSpecObject& feature, std::size_t place) {
  // One function works both ways, as the container tells whether the feature is in. After Create
  // the place 0 is only a placeholder: the first call takes the feature out and notes the real
  // place for the next.
  if (VEXSpecTransaction* open = VEXSpecTransaction::GetCurrent(this))
    open->RecordMembership(feature, [this, &feature, place]() mutable {
      if (feature.GetPartContainer())
        place = Leave(feature);
      else
        Enter(feature, place);
    });
}

void VEXPartContainer::Clear() {
  _followers.clear();
  _movers.clear();
  unseen.clear();
  current = VEXISpecObject_var();
  // The local list keeps the features alive until the end, while the container is already empty.
  // When the destructor calls this again, no feature is left to let go.
  const std::vector<VEXSpecObject_var> features = std::move(_features);
  _features.clear();
  for (const VEXSpecObject_var& feature : features) {
    for (const auto& attribute : feature->GetAttributes())
      attribute->values.clear(); // they may hold each other
    feature->SetFather(nullptr);
    Hide(*feature); // what shows it ends with the document
    feature->Forget();
  }
  _document = nullptr;
}
