// Finding match constraints and applying them.

#include "VEXIBloc.h"
#include "VEXICst.h"
#include "VEXIDescendants.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFreeFormBloc.h"
#include "VEXIKyLocalMechProperties.h"
#include "VEXIKyRootBloc.h"
#include "VEXIKyRootBlocOnPart.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIPrtContainer.h"
#include "VEXKyConstraintElements.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyUpdateFeatures.h"
#include "VEXMMUpdateSettings.h"
#include "VEXScopeExit.h"

namespace {

VEXISpecObject_var CurrentPart() {
  const VEXIPrtContainer_var container = GetPartContainer(nullptr);
  return container ? container->GetPart() : VEXISpecObject_var();
}

VEXIKyRootBloc_var RootBlocOf(const VEXISpecObject_var& part) {
  VEXIKyRootBloc_var root;
  if (const VEXIKyRootBlocOnPart_var holder(part); holder)
    holder->GetRootBloc(root);
  return root;
}

VEXListValVEXBaseUnknown_var BlocsOf(const VEXISpecObject_var& part) {
  VEXListValVEXBaseUnknown_var blocs;
  if (const VEXIKyRootBloc_var root = RootBlocOf(part); root)
    root->GetBlocs(blocs);
  return blocs;
}

VEXListValVEXBaseUnknown_var ConstraintsOf(const VEXBaseUnknown_var& bloc) {
  VEXListValVEXBaseUnknown_var constraints;
  if (const VEXIBloc_var holder(bloc); holder)
    holder->GetConstraints(constraints);
  return constraints;
}

bool IsInactive(const VEXBaseUnknown_var& object) {
  const VEXIMechanicalProperties_var activity(object);
  return activity && activity->IsInactive();
}

// A null object, or one without mechanical properties, is passed over; Awake relies on this.
void SetActive(const VEXBaseUnknown_var& object, bool active) {
  if (const VEXIMechanicalProperties_var activity(object); activity)
    active ? activity->Activate() : activity->Inactivate();
}

/// Activates an inactive object for as long as it stands.
class Awake {
public:
  // The object is kept only if it was inactive. For one that is already active null is kept, so
  // the destructor does not put to sleep what was awake before.
  explicit Awake(const VEXBaseUnknown_var& object) : _object(IsInactive(object) ? object : VEXBaseUnknown_var()) {
    SetActive(_object, true);
  }
  ~Awake() { SetActive(_object, false); }
  Awake(const Awake&) = delete;
  Awake& operator=(const Awake&) = delete;

private:
  VEXBaseUnknown_var _object;
};

// The constraint must not be null. When its bloc is not a free form bloc nothing is applied, and
// the AfterApply calls, which have to follow the application, are left out too.
void HandToBloc(const VEXIKyCstMatch_var& constraint) {
  VEXBaseUnknown_var bloc;
  constraint->GetBloc(bloc);
  const VEXIKyFreeFormBloc_var applying(bloc);
  if (!applying)
    return;
  VEXXHContext::Run([&] { applying->ApplyConstraint(VEXICst_var(constraint)); });
  constraint->AfterApply(0);
  constraint->AfterApply(1);
}

void UpdateFeature(const VEXBaseUnknown_var& object) {
  if (const VEXISpecObject_var feature(object); feature)
    VEXXHContext::Run([&] { feature->Update(); });
}

} // namespace

// Lists count from 1, so this is the first root node among the children of the part, or null when
// there is none.
VEXIKyCstRootNode_var GetFreeFormConstraintRootNode() {
  VEXListValVEXISpecObject_var nodes;
  if (const VEXIDescendants_var children(CurrentPart()); children)
    children->GetChildren(VEXIKyCstRootNode::ClassName(), nodes);
  return VEXIKyCstRootNode_var(nodes.Size() ? nodes[1] : VEXISpecObject_var());
}

// A node is returned even when the parent cannot take children; it is then not attached to
// anything. Without a factory the result is null.
VEXIKyCstRootNode_var CreateAndInsertCstRootNode(const VEXIKyCstRootNode_var& parent) {
  const auto factory = VEXIKyCstFactory_var::Take(GetKyConstraintsFactory(nullptr));
  const VEXIKyCstRootNode_var node = factory ? factory->CreateRootNode(0) : VEXIKyCstRootNode_var();
  if (const VEXIDescendants_var children(parent); children && node)
    children->Append(VEXISpecObject_var(node));
  return node;
}

// Appends to the list without emptying it first.
void GetAllMatchConstraints(VEXListValVEXBaseUnknown_var& all) {
  for (const VEXBaseUnknown_var& bloc : BlocsOf(CurrentPart()))
    all.Append(ConstraintsOf(bloc));
}

// A match counts as inactive through its local flag, through its own activity, or through an
// inactive root node above it.
unsigned char GetCstInactivityStatus(const VEXIKyCstMatch_var& constraint) {
  if (const VEXIKyLocalMechProperties_var local(constraint); local && local->IsInactive())
    return 1;
  if (IsInactive(VEXBaseUnknown_var(constraint)))
    return 1;
  for (VEXIMechanicalFeature_var at(constraint); at;) {
    const VEXIMechanicalProperties_var node(VEXIKyCstRootNode_var(at->GetFather()));
    // The climb ends at an inactive node, giving 1, or at a father that is no root node, giving 0.
    // For a match under an active node that sits under an inactive one, the first pass moves up
    // and the second returns 1.
    if (!node || node->IsInactive())
      return bool(node);
    at = VEXIMechanicalFeature_var(node);
  }
  return 0;
}

HRESULT GetCstUpdateStamp(const VEXIKyCstMatch_var& constraint, VEXRawCollVEXLONG32& stamps) {
  stamps.RemoveAll();
  if (!constraint)
    return E_FAIL;
  const VEXKyConstraintElements elements(constraint);
  // There is a stamp for each of the three elements, in this order, and 0 where there is no owner,
  // so positions stay fixed. They are filled in even when the result is a failure.
  for (const VEXIMfBRep_var& element : {elements.source, elements.target, elements.alternative}) {
    const VEXISpecObject_var owner = VEXKyOwnerOf(element);
    stamps.Append(owner ? owner->GetUpdateStamp() : 0);
  }
  return elements.result;
}

namespace {

/// Takes the other constraints out of updates for as long as it stands.
class OthersAside {
public:
  // Sets only the local flag and leaves the activity of the match alone. Those already inactive
  // either way are skipped, so the destructor clears just the flags that were set here.
  OthersAside(const VEXListValVEXBaseUnknown_var& all, const VEXIKyCstMatch_var& but) {
    for (const VEXBaseUnknown_var& one : all) {
      const VEXIKyLocalMechProperties_var local(one);
      if (one == but || !local || local->IsInactive() || IsInactive(one))
        continue;
      local->SetInactive(1);
      _aside.push_back(local);
    }
  }
  ~OthersAside() {
    for (const VEXIKyLocalMechProperties_var& local : _aside)
      local->SetInactive(0);
  }
  OthersAside(const OthersAside&) = delete;
  OthersAside& operator=(const OthersAside&) = delete;

private:
  std::vector<VEXIKyLocalMechProperties_var> _aside;
};

/// A match that sleeps follows nothing when a step goes back: the step has to record what it does.
void ApplySleeping(const VEXIKyCstMatch_var& constraint) {
  VEXMMUpdateSettings* const settings = VEXMMUpdateSettings::GetUpdateSettings();
  const int isAutomatic = settings ? settings->GetAutomaticUpdate() : 0;
  if (!isAutomatic || !GetCstInactivityStatus(constraint))
    return;
  // Locals go in reverse order: automatic update is restored first, then the match and the root
  // node fall asleep again.
  const Awake root{VEXBaseUnknown_var(GetFreeFormConstraintRootNode())}, own{VEXBaseUnknown_var(constraint)};
  const VEXScopeExit back([&] { settings->SetAutomaticUpdate(isAutomatic); });
  settings->SetAutomaticUpdate(0); // or nothing is recorded
  UpdateFeature(VEXBaseUnknown_var(constraint));
}

} // namespace

// Applies one match by itself: the others are set aside while its bloc applies it and the part or
// root bloc is updated. The root node stays awake until the end, so the closing updates run under
// it as well.
void ApplyConstraint(const VEXIKyCstMatch_var& constraint) {
  ApplySleeping(constraint);
  const Awake root{VEXBaseUnknown_var(GetFreeFormConstraintRootNode())};
  VEXListValVEXBaseUnknown_var all;
  GetAllMatchConstraints(all);
  if (!all.Size())
    return;
  const VEXISpecObject_var part = CurrentPart();
  const VEXMMUpdateSettings* settings = VEXMMUpdateSettings::GetUpdateSettings();
  const bool isAutomatic = !settings || settings->GetAutomaticUpdate();
  {
    // A match that belongs to no bloc of the part is neither woken nor handed over, but the update
    // below still runs.
    const Awake own(all.Locate(VEXBaseUnknown_var(constraint)) ? VEXBaseUnknown_var(constraint) : VEXBaseUnknown_var());
    const OthersAside others(all, constraint);
    if (all.Locate(VEXBaseUnknown_var(constraint)))
      HandToBloc(constraint);
    const VEXIKyRootBloc_var root = RootBlocOf(part);
    // Missing settings count as automatic. Automatic mode updates the whole part, manual mode only
    // the root bloc.
    if (part && isAutomatic)
      VEXKyUpdateFeatures({part}, 3);
    else if (root)
      VEXXHContext::Run([&] { root->Update(VEXBaseUnknown_var()); });
  }
  // By now the others are back in updates and the match has its former activity. Automatic mode
  // brings every match up to date, since the others were left out above; manual mode touches only
  // this one.
  if (!isAutomatic)
    UpdateFeature(VEXBaseUnknown_var(constraint));
  else
    for (const VEXBaseUnknown_var& one : all)
      UpdateFeature(one);
}

// Applies a match together with the others of its bloc, which stay as they are; active matches of
// other blocs sleep during the part update.
void ApplyNetwork(const VEXIKyCstMatch_var& constraint) {
  ApplySleeping(constraint);
  const Awake root{VEXBaseUnknown_var(GetFreeFormConstraintRootNode())};
  const VEXISpecObject_var part = CurrentPart();
  const VEXListValVEXBaseUnknown_var blocs = BlocsOf(part);
  VEXBaseUnknown_var own;
  if (constraint)
    constraint->GetBloc(own);
  // A null constraint leaves the bloc null and ends here, so the code below can use the constraint
  // freely.
  if (!own || !blocs.Locate(own))
    return;
  const VEXListValVEXBaseUnknown_var network = ConstraintsOf(own);
  HandToBloc(constraint);
  // Has to be read before Awake changes the activity.
  const bool wasInactive = IsInactive(VEXBaseUnknown_var(constraint));
  {
    const Awake awake{VEXBaseUnknown_var(constraint)};
    std::vector<VEXBaseUnknown_var> asleep;
    {
      // Declared after the list and before the loop, so the matches put to sleep so far are woken
      // even if the loop or the update throws.
      const VEXScopeExit wake([&] {
        for (const VEXBaseUnknown_var& one : asleep)
          SetActive(one, true);
      });
      for (const VEXBaseUnknown_var& bloc : blocs)
        if (!(bloc == own))
          for (const VEXBaseUnknown_var& one : ConstraintsOf(bloc))
            if (!IsInactive(one)) {
              SetActive(one, false);
              asleep.push_back(one);
            }
      VEXKyUpdateFeatures({part}, 3);
    }
    // These missed the part update, so they are updated now that they are awake again, while the
    // applied match is still active.
    for (const VEXBaseUnknown_var& one : asleep)
      UpdateFeature(one);
  }
  // The match has just gone back to sleep, so it is updated once more in that state.
  if (wasInactive)
    UpdateFeature(VEXBaseUnknown_var(constraint));
  for (const VEXBaseUnknown_var& one : network)
    UpdateFeature(one);
}
