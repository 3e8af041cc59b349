/*
 * Keeps track of which constraints belong together in a block, and updates them. A constraint
 * holds its block by reference, while the block and the root list their members by plain pointers,
 * so a block ends when nobody holds it any more and then strikes itself off the root. Membership
 * changes through SetBloc, which keeps both directions in step; removing a constraint and merging
 * two blocks both go through it.
 */
#include "VEXKyBlocs.h"

#include <algorithm>

#include "VEXFeatureFace.h"
#include "VEXIKyCst.h"
#include "VEXIKyFreeFormBloc.h"
#include "VEXIKyRootBlocOnPart.h"
#include "VEXUpdateUI.h"

void VEXKyRootBloc::GetBlocs(VEXListValVEXBaseUnknown_var& found) {
  for (VEXKyFreeFormBloc* bloc : blocs)
    found.Append(VEXBaseUnknown_var(bloc));
}

void VEXKyRootBloc::Update(const VEXBaseUnknown_var&) {
  VEXListValVEXBaseUnknown_var constraints;
  for (VEXKyFreeFormBloc* bloc : blocs)
    bloc->GetConstraints(constraints);
  // The updater is given back with Release and not with delete, also when Run throws.
  const std::unique_ptr<VEXUpdateUI, void (*)(VEXUpdateUI*)> update(VEXUpdateUI::CreateUpdateUI(),
                                                                    [](VEXUpdateUI* it) { it->Release(); });
  for (const VEXBaseUnknown_var& constraint : constraints)
    update->AddElement(VEXISpecObject_var(constraint));
  update->Run();
}

// A constraint outside a part is passed over but stays a member, so it is found again once it is
// back.
void VEXKyFreeFormBloc::GetConstraints(VEXListValVEXBaseUnknown_var& found) {
  for (VEXSpecObject* constraint : _constraints)
    if (constraint->GetPartContainer())
      found.Append(VEXBaseUnknown_var(constraint));
}

void VEXKyFreeFormBloc::ApplyConstraint(VEXICst* constraint) {
  if (const VEXISpecObject_var feature = constraint; feature)
    feature->Update();
}

void VEXKyFreeFormBloc::RemoveConstraint(VEXICst* constraint, int) {
  const VEXIKyCst_var member = constraint;
  // A constraint of another block is left alone. Letting go of the last one can end this block, so
  // nothing may touch it after this call.
  if (member && member->GetBloc() == this)
    member->SetBloc({});
}

// Looks at the direct inputs of the constraints, not at what those depend on.
bool VEXKyFreeFormBloc::Uses(const VEXSpecObject* feature) const {
  return std::any_of(_constraints.begin(), _constraints.end(), [feature](const VEXSpecObject* constraint) {
    const std::vector<VEXSpecObject*> inputs = constraint->GetInputs();
    return std::find(inputs.begin(), inputs.end(), feature) != inputs.end();
  });
}

void VEXKyFreeFormBloc::TakeFrom(VEXKyFreeFormBloc& other) {
  // The other block would end as soon as its last constraint moves over; this holds it until the
  // loop is done.
  const VEXKyFreeFormBloc_var kept = &other;
  // Runs over a copy, because SetBloc erases the constraint from the list of the other block.
  for (VEXSpecObject* constraint : std::vector(other._constraints))
    VEXIKyCst_var(constraint)->SetBloc(VEXBaseUnknown_var(this));
}

/// The block of a constraint.
class VEXKyCst : public VEXFeatureFace<VEXKyCst, VEXIKyCst> {
public:
  static constexpr const char* Extends = "KyCstSuperType";
  ~VEXKyCst() override { Leave(); }
  VEXBaseUnknown_var GetBloc() override { return _bloc; }
  // Leave has to come first, as it finds the former block through _bloc. A null block just takes
  // the constraint out.
  void SetBloc(const VEXBaseUnknown_var& bloc) override {
    Leave();
    _bloc = bloc;
    // The address is remembered so that Leave, which the destructor calls too, can strike out the
    // same entry without asking for the feature.
    if (auto* entered = OwnKind())
      entered->_constraints.push_back(_feature = &Feature());
  }

private:
  // Null for no block and for one of another kind. The latter is held but gets no entry.
  VEXKyFreeFormBloc* OwnKind() const { return dynamic_cast<VEXKyFreeFormBloc*>(static_cast<VEXBaseUnknown*>(_bloc)); }
  void Leave() {
    if (auto* left = OwnKind())
      std::erase(left->_constraints, _feature);
  }
  VEXBaseUnknown_var _bloc;
  VEXSpecObject* _feature = nullptr;
};

namespace {

class FreeFormOfBloc : public VEXTIE<VEXIKyFreeFormBloc, VEXKyFreeFormBloc> {
public:
  using VEXTIE::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* bloc) { return new FreeFormOfBloc(bloc); }
  void ApplyConstraint(VEXICst* constraint) override { Self()->ApplyConstraint(constraint); }
  void RemoveConstraint(VEXICst* constraint, int mode) override { Self()->RemoveConstraint(constraint, mode); }
};

class RootBlocOfPart : public VEXFeatureFace<RootBlocOfPart, VEXIKyRootBlocOnPart> {
public:
  static constexpr const char* Extends = "VEXPart";
  void GetRootBloc(VEXIKyRootBloc_var& root) override { root = _root; }

private:
  VEXIKyRootBloc_var _root = VEXIKyRootBloc_var::Take(new VEXKyRootBloc);
};

const VEXFillDictionary boundBlocs[]{
    {VEXKyFreeFormBloc::MetaObject(), VEXIKyFreeFormBloc::MetaObject(), &FreeFormOfBloc::Create},
    VEXBind<VEXKyCst, VEXIKyCst>(),
    VEXBind<RootBlocOfPart, VEXIKyRootBlocOnPart>(),
};

} // namespace
