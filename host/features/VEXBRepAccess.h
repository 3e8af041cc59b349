#pragma once

#include <functional>

#include "VEXIBRepAccess.h"
#include "VEXIGeometricalElement.h"
#include "VEXIMfBRep.h"

class VEXBrpNode;
class VEXBrpScope;
class VEXSpecObject;

/// What a name refers to, for callers that keep it.
class VEXNamingReference {
public:
  explicit VEXNamingReference(VEXBrpNode* node) : _node(node) {}
  VEXBrpNode* GetNode() const { return _node; }

private:
  VEXBrpNode* _node;
};

/// The access to a cell through its name. It answers what its cell and its geometry answer, too.
class VEXBRepAccess : public VEXClass<VEXBRepAccess, VEXIBRepAccess> {
public:
  VEXBRepAccess(VEXSpecObject* feature, VEXBrpNode* node) : _feature(feature), _node(node), _reference(node) {}
  HRESULT QueryInterface(const GUID&, void** out) override;

  VEXBody* GetBody() override;
  VEXCell* GetSelectedCell() override;
  void GetCells(VEXListPtrVEXCell&, int dimension = -1) override;
  int GetDimension() override;
  int IsUsable() override;
  VEXISpecObject_var GetFeature() override;
  VEXISpecObject_var GetSelectedFeature() override;
  VEXISpecObject_var GetFallbackFeature(int n) override;
  VEXNamingReference* GetNamingReference() override { return &_reference; }
  void GetAccessesRelativeTo(const VEXISpecObject_var&, int flag, VEXListValVEXBaseUnknown_var&) override;

  void Forget() {
    _feature = nullptr, _node = nullptr, _reference = VEXNamingReference(nullptr);
  } // the feature has ended
  VEXSpecObject* GetOwner() const { return _feature; }
  const VEXBrpNode* GetNode() const { return _node; }

private:
  VEXCell* Cell() const;
  void VisitAround(const VEXCell&, int dimension, const std::function<void(VEXCell*)>&) const;
  VEXSpecObject* _feature;
  VEXBrpNode* _node;
  VEXNamingReference _reference;
};

/// The access of a cell in a feature, or null.
VEXBaseUnknown_var VEXBRepDecode(const VEXCell_var&, const VEXIGeometricalElement_var&);
VEXBaseUnknown_var VEXBRepDecode(VEXBrpNode*, VEXBrpScope*);
void VEXBRepDecode(VEXNamingReference*, const VEXIGeometricalElement_var&, VEXListValVEXBaseUnknown_var&);

struct VEXMfGNServices {
  static VEXBrpScope* GetScope(const VEXISpecObject_var&, void* graph, int); // null without a body
  static VEXCell* GetFirstCell(VEXBrpNode*);
  static void GetNodes(VEXBrpScope*, VEXCell*, VEXListPtr<VEXBrpNode>&);
  static void GetParents(VEXBrpNode*, VEXListPtr<VEXBrpNode>&);
  static void GetChildrens(VEXBrpNode*, VEXListPtr<VEXBrpNode>&);
};

struct VEXMfBRepServices {
  static void GetCellsOfSameLabel(const VEXISpecObject_var&, VEXCell*, VEXListPtrVEXCell&);
};
