#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "VEXKyCstMatchPull.h"
#include "VEXKyCstMatchSeen.h"
#include "VEXUndoRequest.h"

/// Kept with a curve or surface that is matched: what its shape was made from. Constraints start from the shape that
/// somebody else has left, so that what they do doesn't add up. Where somebody moves control points of a surface that
/// constraints have made, it keeps its start, and only that edit is added to what they make of it: the knots that
/// they needed don't stay. A shape that comes back, by undo or by hand, brings its start along. What constraints have
/// made comes back with the step itself: in circles it can't be found again from what others are.
template <class Nurbs> class VEXKyCstMatchedShape {
public:
  using Matches = std::vector<VEXKyCstMatchSeen>;
  static VEXVar<Nurbs> Copy(const Nurbs&); // which is in no factory

  using FindBorders = VEXKyCstMatchPull::FindBorders;
  /// Somebody who has pulled at control points beside matched borders has moved them as far as these let them go.
  void StopPull(const FindBorders&, Nurbs& source);
  /// Somebody else may have written it. These hold it, or would if they could.
  void Follow(const Nurbs& source, const Matches& holders);
  bool IsMadeBy(const Matches& matches) const { return Contain(_origin->matches, matches); }
  /// What a constraint has done that holds no longer stays, until it holds again.
  const Nurbs& TakeStartFor(const Matches&, const Nurbs& source);
  /// The same constraints made it last, whatever has become of their targets.
  bool IsHeldAsBefore(const Matches& matches) const {
    return VEXKyGetNumbers(_origin->matches) == VEXKyGetNumbers(matches);
  }
  /// It was made by these, and others, when it became the start.
  bool IsStartMadeBy(const Matches& matches) const {
    return _origin->earlier && Contain(_origin->earlier->matches, matches);
  }
  /// What constraints make of the start is the same again and again while a hand pulls at it.
  void MatchStart(const Matches&, Nurbs& start, const std::function<void()>& match);
  /// What somebody has changed since may have a higher degree than what the constraints have made: each knot of this
  /// would come several times with it. Then they begin again here, with that degree. Null if they need not.
  VEXVar<Nurbs> GetStartForEdit(const Nurbs& made) const;
  /// Adds to what the constraints have made of the start what somebody has changed since. False if that is nothing.
  bool AddEdit(Nurbs& made);
  /// Where the constraints can't hold the start, they may hold what somebody has written since. False if that is
  /// nothing.
  bool StartFromWritten(Nurbs& made);
  /// In a circle it is made from the source as it is. What becomes of it counts as somebody else's edit: it stays
  /// when the circle is opened.
  void GoOn(const Nurbs& source, Nurbs& made);

  void Write(const Matches&, const Nurbs* made, Nurbs& source); // null: it stays as it is
  /// To what it was at the end of the step that is last now, unless somebody else has written it. Who couldn't be kept
  /// then is refused again.
  void GoBack(Nurbs& source);

  /// A holder couldn't be kept. The source stays made from what it was.
  void Refuse(int constraint, const VEXUnicodeString& reason, const Nurbs& source);
  void Leave(const Nurbs& source); // as it is, because of that
  void Accept(int constraint);     // it was refused, and is kept again
  /// Whether that is still so: it would start from the same, and no holder has come, gone or got another target.
  bool IsRefused(int constraint) const;
  VEXUnicodeString GetReason(int constraint) const; // empty: it isn't refused

private:
  struct Origin {
    VEXVar<Nurbs> start;
    std::shared_ptr<const Origin> earlier = {}; // of the start, when others held it, too
    Matches matches = {};                       // that have made it from there
    VEXVar<Nurbs> made = {};                    // by them, or left as it was; null until it is known
    double sum = 0;                             // which tells it from most others
    VEXVar<Nurbs> edited = {};                  // by somebody else, until it is known what that adds
    VEXKernelRef edit = {};
  };
  using SharedOrigin = std::shared_ptr<const Origin>;
  struct Refusal {
    VEXVar<Nurbs> start;
    Matches holders;
    VEXUnicodeString reason;
  };
  struct State {
    SharedOrigin origin = {};            // null: unknown
    std::map<int, Refusal> refused = {}; // by the number of the constraint
  };
  struct Step {
    State before, after;
    std::weak_ptr<const VEXUndoOutcome> outcome; // gone when nobody can undo or redo it
  };
  static constexpr bool IsSurface = std::is_same_v<Nurbs, VEXNurbsSurface>;
  static bool Contain(const Matches& all, const Matches&);
  void Begin(Origin origin) { _origin = std::make_shared<Origin>(std::move(origin)); }
  Step& GetStepAtWork();
  void Keep(Origin, const Nurbs& source);
  void KeepState();                            // as what the step at work leads to
  void ForgetGone();                           // steps that nobody can undo or redo
  const State* FindFormer(const Nurbs&) const; // null possible
  const State* FindLast(bool isWritten) const; // at the end of the step that is last now; null possible
  const State* FindRedone() const;             // at the end of the step that is done again; null possible
  void Take(const State&, const Nurbs& source);

  std::uint64_t _seen = 0;        // the change count
  SharedOrigin _origin, _untried; // as it was before the last start was asked for
  VEXVar<Nurbs> _tried;           // that start
  Origin _matched;                // the last start, when they had matched it
  VEXKyCstMatchPull _pull;
  SharedOrigin _latest;       // of what constraints have left; null until they had a turn
  std::map<int, Step> _steps; // by the number of the step
  Matches _holders;
  std::map<int, Refusal> _refused;
};
