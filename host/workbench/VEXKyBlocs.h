#pragma once

#include <vector>

#include "VEXIBloc.h"
#include "VEXICst.h"
#include "VEXIKyRootBloc.h"
#include "VEXSpecObject.h"

class VEXKyFreeFormBloc;

/// The blocks of a part, as long as they have constraints.
class VEXKyRootBloc : public VEXClass<VEXKyRootBloc, VEXIKyRootBloc> {
public:
  void GetBlocs(VEXListValVEXBaseUnknown_var&) override;
  void Update(const VEXBaseUnknown_var&) override; // all constraints; the first error is thrown at the end
  std::vector<VEXKyFreeFormBloc*> blocs;
};

/// A network of constraints: they share features. Constraints hold their block, which ends with the last of them.
class VEXKyFreeFormBloc : public VEXClass<VEXKyFreeFormBloc, VEXIBloc> {
public:
  explicit VEXKyFreeFormBloc(VEXKyRootBloc* root) : _root(root) { root->blocs.push_back(this); }
  ~VEXKyFreeFormBloc() override { std::erase(_root->blocs, this); }

  void GetConstraints(VEXListValVEXBaseUnknown_var&) override; // those in the document
  void ApplyConstraint(VEXICst*);
  void RemoveConstraint(VEXICst*, int);

  bool Uses(const VEXSpecObject* feature) const;
  void TakeFrom(VEXKyFreeFormBloc&); // all constraints

private:
  friend class VEXKyCst;
  VEXVar<VEXKyRootBloc> _root;
  std::vector<VEXSpecObject*> _constraints;
};
using VEXKyFreeFormBloc_var = VEXVar<VEXKyFreeFormBloc>;
