/*
 * Declares the match feature, stores what it connects and runs its update. SetElements writes
 * source, target and their supports into attributes, from which the queries answer later. Build
 * first decides whether the constraint has to work at all, then gathers the constraints around the
 * feature of the source and passes them to MatchSource, and finally records the change and
 * announces the source. While that goes on, borders already looked up are shared through the
 * static _found.
 */
#include "VEXKyCstMatch.h"

#include "VEXBRepDecode.h"
#include "VEXError.h"
#include "VEXFeatureChange.h"
#include "VEXFeatureOf.h"
#include "VEXICst.h"
#include "VEXIFeaturize.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCst.h"
#include "VEXIKyCstRootNode.h"
#include "VEXIKyLocalMechProperties.h"
#include "VEXMMUpdateSettings.h"
#include "VEXPartContainer.h"
#include "VEXScopeExit.h"
#include "VEXSpecTransaction.h"

namespace {

constexpr const char *Catalogue = "VEXKyConstraintsStartUps.feat", *SuperType = "KyCstSuperType";

// Gives "?" where the attribute is empty or the element has no owner, so that an error text can be
// made in any case.
VEXUnicodeString NameOfOwner(const VEXSpecObject& match, const char* element) {
  const std::vector<VEXISpecObject_var>& values = match.GetAttribute(element)->values;
  const VEXSpecObject* owner = values.empty() ? nullptr : VEXOwnerOf(VEXBaseUnknown_var(values.front()));
  return owner ? owner->GetAlias() : "?";
}

} // namespace

VEXStartUp& VEXKyCstMatch::StartUp() {
  // Being local to the function, the type is declared on the first call, whichever file makes it
  // during start-up.
  static VEXStartUp& declaredMatch = [&]() -> VEXStartUp& {
    VEXStartUp::Declare(SuperType, Catalogue);
    VEXStartUp& declared = VEXStartUp::Declare(Extends, Catalogue, SuperType);
    for (const char* element : {First, Second, SourceSupport, TargetSupport})
      declared.Attribute(element, VEXSpecObject::Attribute::Feature, 1);
    return declared.Attribute(Features, VEXSpecObject::Attribute::List, 1)
        .Build([](VEXSpecObject& feature) {
          const VEXIKyCstMatch_var match(&feature);
          try {
            static_cast<VEXKyCstMatch*>(static_cast<VEXIKyCstMatch*>(match))->Build();
          } catch (const VEXError& error) {
            // Puts the names in front of the reason. With aliases A and B a lost target reads "A
            // does not follow B: The target of the match is gone."
            throw VEXError(NameOfOwner(feature, First) + " does not follow " + NameOfOwner(feature, Second) + ": " +
                           error.GetText());
          }
        })
        .Moves([](VEXSpecObject& feature) {
          // Names the feature that Build changes, which is that of the source and not the match
          // itself. Null while no source is set.
          const std::vector<VEXISpecObject_var>& source = feature.GetAttribute(First)->values;
          const VEXIMfBRep_var element(source.empty() ? VEXISpecObject_var() : source.front());
          return element ? element->GetFeature() : VEXISpecObject_var();
        });
  }();
  return declaredMatch;
}

// Elements

void VEXKyCstMatch::SetElements(const VEXISpecObject_var& source, const VEXISpecObject_var& target, int continuity) {
  _continuity = continuity;
  const VEXIMfBRep_var from(source), to(target);
  const auto set = [this](const char* attribute, std::vector<VEXISpecObject_var> values) {
    // A missing support leaves the attribute empty instead of holding a null entry, and Read then
    // answers null.
    std::erase(values, nullptr);
    Feature().GetAttribute(attribute)->values = std::move(values);
  };
  set(First, {source});
  set(Second, {target});
  set(Features, {from->GetFeature(), to->GetFeature()});
  set(SourceSupport, {MakeSupport(from)});
  set(TargetSupport, {MakeSupport(to)});
  SeeWhatIsMeant();
  RecordShape();
}

/// What carries an element: the face of an edge, the edge of a vertex. It goes with the constraint.
VEXISpecObject_var VEXKyCstMatch::MakeSupport(const VEXIMfBRep_var& element) {
  VEXListPtrVEXEdge edges;
  VEXListPtrVEXFace faces;
  element->GetDimension() == 0 ? element->GetEdges(edges) : element->GetFaces(faces);
  // Just one of the lists has been asked for, so the size of edges tells a vertex from an edge. A
  // vertex may have several edges and FindStraightOn chooses; of the faces the first is taken.
  const VEXCell_var support = edges.Size() ? static_cast<VEXCell*>(FindStraightOn(edges)) : faces[1];
  const VEXIFeaturize_var access(support ? VEXBRepDecode(support, VEXIGeometricalElement_var(element->GetFeature()))
                                         : VEXBaseUnknown_var());
  const VEXISpecObject_var made = access ? access->Featurize(0) : VEXISpecObject_var();
  if (made)
    VEXFeatureOf(made)->SetFather(&Feature());
  return made;
}

VEXISpecObject_var VEXKyCstMatch::Read(const char* attribute) const {
  const std::vector<VEXISpecObject_var>& values = Feature().GetAttribute(attribute)->values;
  return values.empty() ? VEXISpecObject_var() : values.front();
}

VEXISpecObject_var VEXKyCstMatch::GetElement(int i) const {
  return i == 1 ? Read(First) : i == 2 ? Read(Second) : VEXISpecObject_var();
}

namespace {
// Without an element the caller's variable keeps what it had, so callers have to set it
// beforehand.
void Answer(VEXBaseUnknown_var& out, const VEXISpecObject_var& element) {
  if (element)
    out = VEXBaseUnknown_var(element);
}
} // namespace

void VEXKyCstMatch::GetBloc(VEXBaseUnknown_var& bloc) {
  if (const VEXBaseUnknown_var own = VEXIKyCst_var(&Feature())->GetBloc(); own)
    bloc = own;
}
void VEXKyCstMatch::GetFirstElement(VEXBaseUnknown_var& element) { Answer(element, Read(First)); }
void VEXKyCstMatch::GetSecondElement(VEXBaseUnknown_var& element) { Answer(element, Read(Second)); }
HRESULT VEXKyCstMatch::GetSourceSide(int& side) { return side = 1, S_OK; }
void VEXKyCstMatch::GetSourceSupport(VEXBaseUnknown_var& support) { Answer(support, Read(SourceSupport)); }
void VEXKyCstMatch::GetTargetSupport(VEXBaseUnknown_var& support, int target) {
  // Any other number leaves the variable as it was.
  if (target == 2)
    Answer(support, Read(TargetSupport));
}
void VEXKyCstMatch::GetPlaneTarget(unsigned char& isPlane) {
  // Where the target is no face, such as an edge, the flag is not written.
  if (const VEXVar<VEXFace> face = Find<VEXFace>(Second); face)
    isPlane = dynamic_cast<VEXPlane*>(face->GetSurface()) != nullptr;
}
void VEXKyCstMatch::GetTargetElementFlag(int& flag) { // the edge of a matched end is that of its support
  const VEXIMfBRep_var target(Read(Second));
  flag = target && target->GetDimension() > 0;
}
void VEXKyCstMatch::GetFeatures(VEXListValVEXISpecObject_var& features) {
  for (const VEXISpecObject_var& feature : Feature().GetAttribute(Features)->values)
    features.Append(feature);
}

// What it holds

int VEXKyCstMatch::GetLevel() const {
  int level = -1;
  // Counts up to the highest of the four low bits. 5 is 0101 and gives 2; a mask without any of
  // these bits gives -1, with which Build does nothing.
  for (int bits = _continuity & 15; bits; bits >>= 1)
    ++level;
  return level;
}

VEXSpecObject* VEXKyCstMatch::GetOwner(const char* element) const {
  return VEXOwnerOf(VEXBaseUnknown_var(Read(element)));
}

/// Elements of features that have left the part can still be read.
bool VEXKyCstMatch::IsInPart(const char* element) const {
  const VEXSpecObject* owner = GetOwner(element);
  return owner && owner->GetPartContainer();
}

bool VEXKyCstMatch::IsBelowInactiveNode() const {
  // Climbs as long as the fathers are root nodes and stops at the first that is none, so an
  // inactive feature further up does not count.
  for (VEXSpecObject* node = Feature().GetFatherFeature(); node && VEXIKyCstRootNode_var(node);
       node = node->GetFatherFeature())
    if (node->isInactive)
      return true;
  return false;
}

bool VEXKyCstMatch::IsPassedOver() const { return VEXIKyLocalMechProperties_var(&Feature())->IsInactive(); }

/// The constraints at work that hold the feature of the source or follow it, in the order of the tree.
VEXKyCstMatch::Matches VEXKyCstMatch::FindMatches() const {
  Matches matches;
  // The users of the feature include constraints that have it as their target. A user that is no
  // match is dropped by the null test, and one whose target has left the part is passed over, so
  // that it does not stop the others.
  for (VEXSpecObject* user : Feature().GetPartContainer()->GetUsersOf(GetOwner(First))) {
    const VEXIKyCstMatch_var match(user);
    const auto* one = dynamic_cast<VEXKyCstMatch*>(static_cast<VEXIKyCstMatch*>(match));
    if (one && one->_isAtWork && !user->isInactive && !one->IsBelowInactiveNode() && one->IsInPart(Second))
      matches.push_back(one);
  }
  return matches;
}

/// Those that have matched a curve or surface.
VEXKyCstMatch::Matches VEXKyCstMatch::GetHolders(const Matches& all, const VEXGeometry* source) const {
  const VEXSpecObject* owner = GetOwner(First);
  Matches holders = all;
  // Left out are constraints on another feature or another geometry of it, and those with
  // neighbours at their border.
  std::erase_if(holders, [&](const VEXKyCstMatch* match) {
    return match->GetOwner(First) != owner || match->FindSource() != source || match->HasNeighboursThere();
  });
  return holders;
}

/// Whether the target is this feature or follows it, be it through others.
bool VEXKyCstMatch::IsLedBy(const VEXSpecObject* feature) const {
  const VEXSpecObject* target = GetOwner(Second);
  return target == feature || VEXFeatureChange::Reaches(feature, target);
}

/// Of several constraints on one border the one that was made last holds it.
bool VEXKyCstMatch::IsReplacedBy(const VEXKyCstMatch* other) const {
  // Numbers rise in the order in which the objects are made: of 3 and 5 on one border, 3 gives way
  // to 5. As the comparison is strict, a constraint never replaces itself.
  return _number < other->_number && IsOnBorderOf(*other);
}

void VEXKyCstMatch::Build() {
  // These cases end quietly and leave the source alone. They come before the test of the target,
  // so an inactive match reports no error for a target that is gone.
  if (IsPassedOver() || IsBelowInactiveNode() || GetLevel() < 0 || !IsInPart(First))
    return;
  if (!IsInPart(Second))
    throw VEXError("The target of the match is gone.");
  bool gaveWay = false; // one of those that hold the source
  const bool isFollowed = VEXMMUpdateSettings::IsAutomatic();
  std::function<void()> goBack = [] {};
  {
    Borders found;
    // The guard puts the former map back also when an error is thrown, so _found never points to a
    // map that has ended. An update inside another gets a map of its own.
    const VEXScopeExit over([outer = std::exchange(_found, &found)] { _found = outer; });
    RecordShape();
    // Has to be set before FindMatches, which passes over constraints that are not at work and
    // would miss this one.
    _isAtWork = _hasSource;
    // Taken before MatchSource moves anything, so that going back leads to the shape before this
    // update. With automatic updates goBack stays the empty function.
    if (!isFollowed)
      goBack = KeepShape();
    const Matches all = FindMatches();
    // Asked before the matching, so it tells of errors that the constraints had when this update
    // reached them.
    gaveWay = std::any_of(all.begin(), all.end(), [](const auto* match) { return match->Feature().GetError(); });
    MatchSource(all);
  }
  VEXSpecObject& source = *VEXFeatureOf(VEXIMfBRep_var(Read(First))->GetFeature());
  // What follows others goes back with these, unless updates wait for people. Where somebody asks anew who gives way,
  // only the step tells of it.
  if (source.IsWritten() && (!isFollowed || (gaveWay && !VEXFeatureChange::IsFollowing(&Feature()))))
    if (VEXSpecTransaction* step = VEXSpecTransaction::GetCurrent(Feature().GetPartContainer()))
      step->Record(source, goBack);
  // Comes last, when the borders looked up for the former shape are out of use and the step has
  // its record. An error in the matching skips it, and nothing is announced.
  source.GeometryChanged();
}

namespace {

// Answers the general constraint interface on the same feature by passing on to the match.
class CstOfMatch : public VEXFeatureFace<CstOfMatch, VEXICst> {
public:
  static constexpr const char* Extends = "KyCstMatchFeature";
  int GetCstType() override { return VEXKyCstMatch::CstType; }
  VEXISpecObject_var GetElement(int i) override {
    const VEXIKyCstMatch_var match(&Feature());
    return static_cast<VEXKyCstMatch*>(static_cast<VEXIKyCstMatch*>(match))->GetElement(i);
  }
};

// Bound to the super type, so the types derived from it have the flag as well. IsPassedOver reads
// it, and Build then returns at once.
class LocalActivity : public VEXFeatureFace<LocalActivity, VEXIKyLocalMechProperties> {
public:
  static constexpr const char* Extends = "KyCstSuperType";
  int IsInactive() override { return _inactive; }
  void SetInactive(int inactive) override { _inactive = inactive; }

private:
  int _inactive = 0;
};

// Declares the type when the program loads, without waiting for the first match to be created.
const VEXStartUp& declaredMatch = VEXKyCstMatch::StartUp();
const VEXFillDictionary boundMatch[]{
    VEXBind<VEXKyCstMatch, VEXIKyCstMatch>(),
    VEXBind<CstOfMatch, VEXICst>(),
    VEXBind<LocalActivity, VEXIKyLocalMechProperties>(),
};

} // namespace
