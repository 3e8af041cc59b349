/*
 * Creates match constraints and sorts them into blocks. CreateMatch makes the feature in the open
 * container, puts it below the root node of the part, gives it its elements and attaches it to the
 * block that CreateBloc finds for the owners of these elements. Constraints on a common feature
 * thus end up in one block, and a constraint between two blocks merges them.
 */
#include "VEXIKyCstFactory.h"

#include "VEXDocument.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureOf.h"
#include "VEXIDescendants.h"
#include "VEXIKyCst.h"
#include "VEXIKyRootBlocOnPart.h"
#include "VEXKyBlocs.h"
#include "VEXKyCstMatch.h"

namespace {

VEXStartUp& RootNodeType() {
  static VEXStartUp& type = VEXStartUp::Declare("KyCstRootNodeFeature", "VEXKyConstraintsStartUps.feat");
  return type;
}

class RootNodeTag : public VEXFeatureFace<RootNodeTag, VEXIKyCstRootNode> {
public:
  static constexpr const char* Extends = "KyCstRootNodeFeature";
};

class VEXKyCstFactory : public VEXClass<VEXKyCstFactory, VEXIKyCstFactory> {
public:
  static constexpr const char* Extends = "VEXPartContainer";

  VEXIKyCstRootNode_var CreateRootNode(int) override {
    return VEXIKyCstRootNode_var(OpenContainer().Create(RootNodeType(), ""));
  }

  /// The network that has one of the elements; those that they join become one.
  VEXBaseUnknown_var CreateBloc(int, const VEXBaseUnknown_var& first, const VEXBaseUnknown_var& second,
                                const VEXBaseUnknown_var& third) override {
    VEXIKyRootBloc_var root;
    VEXIKyRootBlocOnPart_var(OpenContainer().GetPart())->GetRootBloc(root);
    // The cast relies on the part answering the root block that RootBlocOfPart made.
    auto& all = *static_cast<VEXKyRootBloc*>(static_cast<VEXIKyRootBloc*>(root));
    const VEXSpecObject* owners[] = {VEXOwnerOf(first), VEXOwnerOf(second), VEXOwnerOf(third)};
    VEXKyFreeFormBloc_var found;
    // Runs over a copy, because a block that TakeFrom empties can end and then erases itself from
    // the list of the root.
    for (VEXKyFreeFormBloc* bloc : std::vector(all.blocs)) {
      if (std::none_of(std::begin(owners), std::end(owners), [&](const auto* one) { return one && bloc->Uses(one); }))
        continue;
      // The first block that fits takes in the others. If block A uses feature 1 and block B
      // feature 2, a constraint between 1 and 2 finds A, moves the constraints of B there and
      // returns A.
      if (found)
        found->TakeFrom(*bloc);
      else
        found = bloc;
    }
    // The new block enters itself in the root, which does not hold it. The returned reference
    // alone keeps it until a constraint is attached.
    return VEXBaseUnknown_var(found ? found : VEXKyFreeFormBloc_var::Take(new VEXKyFreeFormBloc(&all)));
  }

  void AttachToBloc(const VEXISpecObject_var& constraint, const VEXBaseUnknown_var& bloc) override {
    if (const VEXIKyCst_var member(constraint); member)
      member->SetBloc(bloc);
  }

  VEXISpecObject_var CreateMatch(const VEXISpecObject_var& source, const VEXISpecObject_var& target,
                                 int continuity) override {
    // Checked before anything is created, so a refusal leaves no feature behind. SetElements
    // relies on both being there.
    if (!VEXIMfBRep_var(source) || !VEXIMfBRep_var(target))
      return {};
    const VEXSpecObject_var made = OpenContainer().Create(VEXKyCstMatch::StartUp(), "");
    made->SetFather(RootNode());
    const VEXIKyCstMatch_var match(made);
    static_cast<VEXKyCstMatch*>(static_cast<VEXIKyCstMatch*>(match))->SetElements(source, target, continuity);
    AttachToBloc(VEXISpecObject_var(made), CreateBloc(VEXKyCstMatch::CstType, VEXBaseUnknown_var(source),
                                                      VEXBaseUnknown_var(target), VEXBaseUnknown_var()));
    return VEXISpecObject_var(made);
  }

private:
  VEXPartContainer& OpenContainer() const { return static_cast<VEXPartContainer*>(GetImpl())->RequireOpen(); }
  VEXSpecObject* RootNode() {
    VEXListValVEXISpecObject_var nodes;
    VEXIDescendants_var(OpenContainer().GetPart())->GetChildren(VEXIKyCstRootNode::ClassName(), nodes);
    // Lists count from 1. The first root node of the part is used again, and one is made just
    // where there is none.
    const VEXISpecObject_var node = nodes.Size() ? nodes[1] : VEXISpecObject_var(CreateRootNode(0));
    return static_cast<VEXSpecObject*>(node->GetImpl());
  }
};

const VEXFillDictionary boundConstraints[]{
    VEXBind<RootNodeTag, VEXIKyCstRootNode>(),
    {VEXKyCstFactory::MetaObject(), VEXIKyCstFactory::MetaObject()},
};

} // namespace
