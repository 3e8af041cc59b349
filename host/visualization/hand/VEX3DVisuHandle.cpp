/*
 * Draws something that can be dragged as a bag of reps and keeps chains of such handles moving as
 * one. SetFather nests the bags as the handles are nested, so placing an outer bag carries the
 * inner ones along. GetTarget leads to the topmost handle; its Tell notes which part was hit, and
 * InterpretNotification moves it by the leader's style and geometry before the father hears of it.
 * The bag turns a position in the scene into a placement relative to the bags around it.
 */
#include "VEX3DVisuHandle.h"

#include "VEXFillDictionary.h"
#include "VEXI3DGeoVisu.h"
#include "VEXModelNotifications.h"

/// What a handle shows. Bags of one chain may have been given the same matrix: it counts once.
class VEX3DVisuHandle::Bag : public VEX3DBagRep {
public:
  void HangIn(Bag* outer) {
    if (_outer)
      _outer->RemoveChild(this);
    _outer = outer;
    if (outer)
      outer->AddChild(this);
    // What the own matrix counts for depends on the outer bag, so the product is built anew after
    // each change of it.
    Arrange();
  }
  Bag* GetOuter() const { return _outer; }
  void PutAt(const VEXMathAxis& inScene) {
    const VEXMathTransformation place(inScene.GetFirstDirection(), inScene.GetSecondDirection(),
                                      inScene.GetThirdDirection(), inScene.GetOrigin() - VEXMathPoint());
    // Solves around * placement = place. With an outer bag shifted by 10 along x and no matrix of
    // its own, a position at x = 15 gives a placement of 5.
    const VEXMathTransformation around = (_outer ? _outer->GetTotal() : VEXMathTransformation()) * GetOwnMatrix();
    SetPlacement(VEX4x4Matrix(around.GetInverse() * place));
  }

protected:
  void Arrange() override {
    Place(VEX4x4Matrix(GetOwnMatrix() * GetPlacement().GetTransformation()));
    // Inner bags compare their matrix with this one, so a change here can alter what theirs counts
    // for.
    for (int i = 0; i < GetNbChildren(); ++i)
      if (auto* inner = dynamic_cast<Bag*>(GetChild(i)))
        inner->Arrange();
  }

private:
  VEXMathTransformation GetOwnMatrix() const {
    // If this bag and the one directly outside both have a shift of 10, this one yields identity
    // and the total is 10, not 20.
    return _outer && _outer->GetMatrix() == GetMatrix() ? VEXMathTransformation() : GetMatrix().GetTransformation();
  }
  VEXMathTransformation GetTotal() const {
    const VEXMathTransformation own = GetOwnMatrix() * GetPlacement().GetTransformation();
    return _outer ? _outer->GetTotal() * own : own;
  }
  VEXVar<Bag> _outer;
};

namespace {

/// Handles are shown like objects of a model: by their bag, which follows a VEXModifyMatrix.
struct HandleVisu : VEXTIE<VEXI3DGeoVisu, VEX3DVisuHandle> {
  using VEXTIE::VEXTIE;
  VEXRep* GiveRep() override { return GetRep(); }
  int ModifyRep(const VEXNotification& event) override {
    if (const auto* moved = dynamic_cast<const VEXModifyMatrix*>(&event))
      Self()->GetRep()->SetPlacement(moved->GetMatrix());
    return 1;
  }
  void UnreferenceRep() override {}
  VEXRep* GetRep() override { return Self()->GetRep(); }
};
const VEXFillDictionary shown(VEX3DVisuHandle::MetaObject(), VEXI3DGeoVisu::MetaObject(),
                              [](VEXBaseUnknown* handle) -> VEXBaseUnknown* { return new HandleVisu(handle); });

} // namespace

VEX3DVisuHandle::VEX3DVisuHandle(VEXCommand* father, const VEXString& name, int, int, int, VEX3DRep* rep,
                                 ManipulationStyle style, VEXManipulator* manipulator)
    : VEX3DVisuHandle(father, name, 0, style, rep, NoManipulation, nullptr, manipulator) {}

VEX3DVisuHandle::VEX3DVisuHandle(VEXCommand* father, const VEXString& name, int, ManipulationStyle first,
                                 VEX3DRep* firstRep, ManipulationStyle, VEX3DRep* secondRep,
                                 VEXManipulator* manipulator)
    : VEXClass(nullptr, name), _bag(VEXVar<Bag>(new Bag)), _manipulator(manipulator), _style(first) {
  AddRepToManipulate(_bag);
  for (VEX3DRep* rep : {firstRep, secondRep})
    _bag->AddChild(rep);
  if (manipulator)
    manipulator->SetFather(this);
  // The base was given a null father, so the father is set here, once _bag exists and can be hung
  // in that of the father.
  VEX3DVisuHandle::SetFather(father);
}

VEX3DVisuHandle::~VEX3DVisuHandle() { _bag->Destroy(); }

void VEX3DVisuHandle::SetFather(VEXCommand* father) {
  // Must be read before the base replaces the father. Setting a null father twice keeps the handle
  // taken out; a father that is not null makes it a target again.
  const bool wasInChain = dynamic_cast<VEX3DVisuHandle*>(GetFather()) || _isTakenOut;
  VEXManipulator::SetFather(father);
  _isTakenOut = wasInChain && !father;
  // Without a father the bag stays hung where it was, which keeps the handle drawn.
  if (father) {
    auto* handle = dynamic_cast<VEX3DVisuHandle*>(father);
    _bag->HangIn(handle ? static_cast<Bag*>(handle->_bag) : nullptr);
  }
}

void VEX3DVisuHandle::SetPosition(const VEXMathAxis& position) {
  _position = position;
  _bag->PutAt(position);
}

VEX3DBagRep* VEX3DVisuHandle::GetRep() const { return _bag; }

void VEX3DVisuHandle::SwitchVisibility(VEXCommand*, VEXNotification*, void*) {
  _bag->SetShowMode(!_bag->IsHidden());
  _bag->TellChange();
}

VEXManipulator* VEX3DVisuHandle::GetTarget() {
  if (auto* above = dynamic_cast<VEX3DVisuHandle*>(GetFather()))
    return above->GetTarget();
  return _isTakenOut ? nullptr : this;
}

VEX3DVisuHandle::ManipulationStyle VEX3DVisuHandle::GetStyle() const {
  const auto* lending = dynamic_cast<VEX3DManipulator*>(GetManipulator());
  return lending ? lending->GetStyle() : _style;
}

const VEX3DVisuHandle& VEX3DVisuHandle::GetLeader(const VEXCommand* part) const {
  const auto* handle = dynamic_cast<const VEX3DVisuHandle*>(part);
  while (handle && handle != this && !handle->GetStyle()) // one without a style follows the one above it
    handle = dynamic_cast<const VEX3DVisuHandle*>(handle->GetFather());
  // A part that is no handle, or a climb that runs past the top, ends at this handle.
  return handle ? *handle : *this;
}

VEXVueSender::DragStart VEX3DVisuHandle::GetDragStart(const VEXVueSender& part) const {
  return GetLeader(&part).GetStyle() ? DragStart::AtPress : DragStart::Never;
}

void VEX3DVisuHandle::Tell(VEXVueNotification& notification, VEXVueSender& part) {
  // Set before sending, so that a father who asks during the notification learns which part was
  // hit.
  _activeChild = &part == this ? nullptr : dynamic_cast<VEX3DVisuHandle*>(&part);
  InterpretNotification(&part, &notification, nullptr);
  if (notification.IsAKindOf(GetVEXEndPreactivate()))
    _activeChild = VEXVar<VEX3DVisuHandle>();
}

void VEX3DVisuHandle::InterpretNotification(VEXCommand* from, VEXNotification* notification, void*) {
  const auto* drag = dynamic_cast<VEXManipulate*>(notification);
  if (const VEXViewAct* act = drag ? drag->GetAct() : nullptr) {
    const VEX3DVisuHandle& leader = GetLeader(from);
    // Each step is applied to the present position, so one that the father sets in mid-drag is
    // kept and built upon.
    SetPosition(leader.GetMotion(leader.GetStyle(), act->GetStep(_position.GetOrigin())) * _position);
  }
  SendNotification(GetFather(), notification);
}
