/*
 * Remembers from which start, constraints and edits a NURBS shape was made, so that it can be made
 * again and can follow undo and redo. In a turn, Follow first tells foreign writing by the change
 * count, TakeStartFor picks the start, MatchStart and AddEdit rebuild the shape from it, and Write
 * or Refuse settles the result. _origin tells what the shape is made from, _latest is the origin
 * whose shape the source still has, and _steps keeps the state before and after a step under its
 * number. GoBack restores from these states instead of matching again.
 */
#include "VEXKyCstMatchedShape.h"

#include <algorithm>
#include <utility>

#include "VEXDiaNoEngine.h"
#include "VEXKyNurbsComparison.h"
#include "VEXSurfaceChange.h"
#include "VEXTemporary.h"

namespace {

VEXNurbsSurface* CopyIn(VEXGeoFactory* factory, const VEXNurbsSurface* like) {
  return factory->CreateNurbsSurface(like);
}
VEXNurbsCurve* CopyIn(VEXGeoFactory* factory, const VEXNurbsCurve* like) { return factory->CreateNurbsCurve(like); }

// Takes the kernel of a fresh copy, not that of the recorded shape itself.
template <class Nurbs> void SetTo(Nurbs& shape, const Nurbs& like) {
  shape.Set(VEXKyCstMatchedShape<Nurbs>::Copy(like)->GetKernel());
}

} // namespace

template <class Nurbs> VEXVar<Nurbs> VEXKyCstMatchedShape<Nurbs>::Copy(const Nurbs& shape) {
  return VEXVar<Nurbs>(static_cast<Nurbs*>(VEXTemporary<Nurbs>(CopyIn(shape.GetHome(), &shape))));
}

// What has become of it

/// What is done without a step belongs to the one that comes next, or to none if undo or redo comes before that. The
/// engine forgets steps from both ends.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::ForgetGone() {
  const int last = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number;
  // With step 5 at work, an entry whose outcome has number 7 and still stands is gone, while an
  // undone 7 is kept for redo. An expired outcome is gone in either case.
  const auto isGone = [last](const auto& one) {
    const auto outcome = one.second.outcome.lock();
    return !outcome || (outcome->stands && outcome->number > last);
  };
  while (!_steps.empty() && isGone(*_steps.begin()))
    _steps.erase(_steps.begin());
  while (!_steps.empty() && isGone(*_steps.rbegin()))
    _steps.erase(std::prev(_steps.end()));
}

// The first call in a step records what was before, and later calls find that entry again. So
// callers need it before they change _latest or _refused.
template <class Nurbs> typename VEXKyCstMatchedShape<Nurbs>::Step& VEXKyCstMatchedShape<Nurbs>::GetStepAtWork() {
  const VEXDiaNoEngine& engine = *VEXDiaNoEngine::GetNoEngine();
  const auto step = engine.GetOutcomeAtWork();
  if (const auto found = _steps.find(step->number); found != _steps.end())
    return found->second;
  ForgetGone();
  return _steps[step->number] = {engine.IsReplaying() ? State() : State{_latest, _refused}, {}, step};
}

// In a replay the entries must stay as the steps left them, since GoBack reads them.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::KeepState() {
  if (!VEXDiaNoEngine::GetNoEngine()->IsReplaying())
    GetStepAtWork().after = {_latest, _refused};
}

/// Neighbours may have changed without any need for another shape: then several steps have led to it, and the last one
/// that stands counts.
template <class Nurbs>
const typename VEXKyCstMatchedShape<Nurbs>::State* VEXKyCstMatchedShape<Nurbs>::FindFormer(const Nurbs& source) const {
  constexpr double little = 1e-4;
  // The sum is a cheap sieve before the full comparison: 12.00003 and 12.00008 differ by 0.00005
  // and are compared, 12.0 and 12.1 are not.
  const double sum = VEXKySumUp(source).front();
  const State* undone = nullptr;
  for (auto one = _steps.rbegin(); one != _steps.rend(); ++one)
    for (const State* state : {&one->second.after, &one->second.before})
      if (const Origin* origin = state->origin.get();
          origin && std::abs(origin->sum - sum) <= little && VEXKyIsSame(*origin->made, source)) {
        const auto outcome = one->second.outcome.lock();
        if (!outcome || outcome->stands)
          return state;
        // Going from the newest step back, the first undone match is kept, but a step further back
        // that stands still wins over it.
        if (!undone)
          undone = state;
      }
  return undone;
}

/// Where a skin is moved sheet by sheet, neighbours that went first have warped this one: that it moves as a whole
/// shows only beside what it was before the step.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::StopPull(const FindBorders& findBorders, Nurbs& source) {
  // Must run before Follow, which clears _latest and takes over the change count; both still
  // describe the shape before the foreign writing here.
  if constexpr (IsSurface) {
    if (!_latest || _seen == source.GetChangeCount() || FindFormer(source))
      return;
    const auto step = _steps.find(VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number);
    const SharedOrigin before = step != _steps.end() ? step->second.before.origin : nullptr;
    if (!before || !VEXKyCstMatchPull::IsOfTheWhole(*before->made, source))
      _pull.Stop(_latest->made, findBorders, source);
  }
}

/// A step that began with somebody else's work doesn't know what was before.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Follow(const Nurbs& source, const Matches& holders) {
  // Set even if the shape is unchanged, because Refuse and IsRefused compare these holders.
  _holders = holders;
  if (_seen == source.GetChangeCount())
    return;
  _seen = source.GetChangeCount();
  _latest = nullptr;
  GetStepAtWork();
  if (const State* former = FindFormer(source))
    return Take(*former, source), KeepState();
  if constexpr (IsSurface)
    if (_origin && _origin->made && !_origin->matches.empty() && VEXKyHaveSameFrame(*_origin->made, source)) {
      // The constraints stay listed, since TakeStartFor asks which ones shaped the source, but
      // their targets are dropped because the written shape no longer meets them for certain.
      Matches unseen = _origin->matches;
      for (VEXKyCstMatchSeen& match : unseen)
        match.target.clear();
      // The start is kept and the written shape is only noted; AddEdit turns it into a change once
      // the start has been matched.
      return Begin({.start = _origin->start, .matches = unseen, .edited = Copy(source)});
    }
  Begin({.start = Copy(source)});
}

/// What the next step has found is certain, whatever somebody has written since.
template <class Nurbs>
const typename VEXKyCstMatchedShape<Nurbs>::State* VEXKyCstMatchedShape<Nurbs>::FindLast(bool isWritten) const {
  // With steps 3 and 6 recorded and 4 at work, the state before 6 is the answer. If that is empty,
  // the state after 3 doesn't count, as 3 is neither at work nor the last one recorded.
  const int last = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number;
  const auto next = _steps.upper_bound(last);
  if (next != _steps.end() && next->second.before.origin)
    return &next->second.before;
  const bool isKnown = !isWritten && next != _steps.begin() && (std::prev(next)->first == last || next == _steps.end());
  return isKnown && std::prev(next)->second.after.origin ? &std::prev(next)->second.after : nullptr;
}

/// A command may bring back what it wrote before constraints followed.
template <class Nurbs>
const typename VEXKyCstMatchedShape<Nurbs>::State* VEXKyCstMatchedShape<Nurbs>::FindRedone() const {
  const auto isRedone = [](const auto& one) {
    const auto outcome = one.second.outcome.lock();
    return outcome && VEXDiaNoEngine::GetNoEngine()->IsRedoing(*outcome);
  };
  const auto found = std::find_if(_steps.rbegin(), _steps.rend(), isRedone);
  return found != _steps.rend() && found->second.after.origin ? &found->second.after : nullptr;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::GoBack(Nurbs& source) {
  ForgetGone();
  const bool isWritten = _seen != source.GetChangeCount();
  const State* redone = isWritten ? FindRedone() : nullptr;
  const State* state = redone ? nullptr : FindLast(isWritten);
  if (isWritten) {
    _latest = nullptr; // no hand has pulled it from there
    // Written shapes are first looked up among the known ones; what a redone step left is the last
    // resort. If nothing is found, _seen stays behind, so that the next Follow treats the source
    // as changed.
    state = state ? state : FindFormer(source);
    state = state ? state : redone;
  }
  if (!state)
    return;
  if (!VEXKyIsSame(*state->origin->made, source))
    SetTo(source, *state->origin->made);
  // Comes after SetTo, so that the change count it notes includes this writing.
  Take(*state, source);
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Take(const State& state, const Nurbs& source) {
  _seen = source.GetChangeCount();
  _latest = _origin = state.origin;
  _refused = state.refused;
}

// What it is made from

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::Contain(const Matches& all, const Matches& matches) {
  return std::all_of(matches.begin(), matches.end(), [&](const VEXKyCstMatchSeen& match) {
    return std::find(all.begin(), all.end(), match) != all.end();
  });
}

template <class Nurbs>
const Nurbs& VEXKyCstMatchedShape<Nurbs>::TakeStartFor(const Matches& matches, const Nurbs& source) {
  // Compares constraints alone, not their targets: a moved target needs no new start, a missing
  // constraint does.
  const auto hold = [&matches](const Matches& former) {
    return std::all_of(former.begin(), former.end(), [&](const VEXKyCstMatchSeen& one) {
      return std::any_of(matches.begin(), matches.end(),
                         [&](const VEXKyCstMatchSeen& match) { return match.constraint == one.constraint; });
    });
  };
  // Kept so that Refuse and StartFromWritten can return to what was there before this attempt.
  _untried = _origin;
  // If constraints 1 and 2 made the shape and 2 drops out, the present shape becomes the start and
  // the old origin waits as the earlier one. When 2 is back, the loop below takes up the old start
  // again.
  if (!hold(_origin->matches))
    Begin({.start = Copy(source), .earlier = _origin});
  while (_origin->earlier && hold(_origin->earlier->matches)) { // which has made another shape
    const Origin& earlier = *_origin->earlier;
    Begin({.start = earlier.start, .earlier = earlier.earlier, .edited = earlier.edited, .edit = earlier.edit});
  }
  return *(_tried = _origin->start);
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::MatchStart(const Matches& matches, Nurbs& start, const std::function<void()>& match) {
  if (_matched.start == _origin->start && _matched.matches == matches)
    return SetTo(start, *_matched.made);
  match();
  // Not reached if the match throws, so a failed match is never reused.
  _matched = {.start = _origin->start, .matches = matches, .made = Copy(start)};
}

template <class Nurbs> VEXVar<Nurbs> VEXKyCstMatchedShape<Nurbs>::GetStartForEdit(const Nurbs& made) const {
  VEXVar<Nurbs> start;
  if constexpr (IsSurface)
    if (_origin->edit.Get() && VEXMultipliesKnots(_origin->edit, made)) {
      // A copy, because the recorded start must not change. An empty result, as for curves, lets
      // the caller go on with what it has matched.
      start = Copy(*_origin->start);
      VEXTakeDegrees(_origin->edit, start);
    }
  return start;
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::AddEdit(Nurbs& made) {
  if constexpr (IsSurface) {
    // Here made is the matched start, so its difference from the written shape is the edit alone.
    // It is taken once and then added again whenever the start is matched anew.
    if (_origin->edited) {
      Origin known = *_origin;
      known.edit = VEXChangeBetween(&made, known.edited, made.GetHome()->GetResolution(0));
      // Without a change to add, the written shape itself becomes the start. True tells the caller
      // to match the borders again.
      if (!known.edit.Get())
        known.start = known.edited;
      known.edited = nullptr;
      Begin(known);
      if (!known.edit.Get())
        return SetTo(made, *known.start), true;
    }
    if (_origin->edit.Get())
      return VEXAddChange(_origin->edit, &made), true;
  }
  return false;
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::StartFromWritten(Nurbs& made) {
  // Asks _untried, since AddEdit may already have cleared the written shape in _origin.
  if (!_untried->edited)
    return false;
  Begin({.start = _untried->edited});
  SetTo(made, *_origin->start);
  return true;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::GoOn(const Nurbs& source, Nurbs& made) {
  SetTo(made, source);
  Origin origin = *_origin;
  // Keeps the old start and notes the present shape as written, so that AddEdit can later find the
  // edit between them.
  origin.edited = Copy(source);
  Begin(origin);
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Write(const Matches& matches, const Nurbs* made, Nurbs& source) {
  GetStepAtWork(); // knows what was before
  if (made)
    source.Set(made->GetKernel());
  // Read after Set, or Follow would take this writing for somebody else's.
  _seen = source.GetChangeCount();
  if (made)
    _latest = nullptr;
  Origin done = *_origin;
  done.matches = matches;
  Keep(done, source);
  KeepState();
}

/// Steps that leave it as it is share one shape.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Keep(Origin origin, const Nurbs& source) {
  origin.made = _latest ? _latest->made : Copy(source);
  // A written shape still waiting for AddEdit is replaced by what has been made of it.
  if (origin.edited)
    origin.edited = origin.made;
  origin.sum = _latest ? _latest->sum : VEXKySumUp(source).front();
  Begin(origin);
  _latest = _origin;
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Refuse(int constraint, const VEXUnicodeString& reason, const Nurbs& source) {
  GetStepAtWork(); // knows what was before
  // Drops the starts and edits that the failed attempt has put into _origin.
  _origin = _untried;
  _refused[constraint] = {_tried, _holders, reason};
  Leave(source);
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Leave(const Nurbs& source) {
  // After foreign writing there is no _latest yet, and the step would otherwise record a state
  // without a shape.
  if (!_latest)
    Keep(*_origin, source);
  KeepState();
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Accept(int constraint) {
  if (!_refused.contains(constraint))
    return;
  GetStepAtWork(); // knows what was before
  _refused.erase(constraint);
  KeepState();
}

// A refusal lasts while the holders are the same and its start is still in the chain. If A was
// refused and B now stands before it with A as the earlier one, the walk from B reaches A and the
// refusal holds.
template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::IsRefused(int constraint) const {
  const auto found = _refused.find(constraint);
  if (found == _refused.end() || found->second.holders != _holders)
    return false;
  const Origin* origin = _origin.get();
  while (origin && origin->start != found->second.start)
    origin = origin->earlier.get();
  return origin;
}

// Empty if nothing is recorded, which the caller going back takes for no error. Unlike IsRefused,
// it checks neither holders nor start.
template <class Nurbs> VEXUnicodeString VEXKyCstMatchedShape<Nurbs>::GetReason(int constraint) const {
  const auto found = _refused.find(constraint);
  return found != _refused.end() ? found->second.reason : VEXUnicodeString();
}

// The members are defined here and not in the header, so other sources can link just these two
// kinds.
template class VEXKyCstMatchedShape<VEXNurbsSurface>;
template class VEXKyCstMatchedShape<VEXNurbsCurve>;
