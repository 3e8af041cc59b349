/*
 * Lets a feature and a node of its scope stand for a cell of the feature's body. The cell isn't
 * kept but looked up in the scope at each use, so an answer follows the present state of the body.
 * QueryInterface decides by that cell which interfaces are granted; the extension classes in the
 * unnamed namespace implement them and are bound to VEXBRepAccess by the dictionary objects. The
 * functions at the end lead from cells, nodes and labels to accesses, again through the scope of
 * the feature.
 */
#include "VEXBRepAccess.h"

#include "VEXBRepDecode.h"
#include "VEXBRepFeature.h"
#include "VEXBrpNode.h"
#include "VEXCarriers.h"
#include "VEXFeatureOf.h"
#include "VEXFeatureResult.h"
#include "VEXFillDictionary.h"
#include "VEXIBorderFVertex.h"
#include "VEXIBorderREdge.h"
#include "VEXIFVertex.h"
#include "VEXIFeaturize.h"
#include "VEXIMove.h"
#include "VEXIPathAccess.h"
#include "VEXIREdge.h"
#include "VEXIRSur.h"
#include "VEXIWireFVertex.h"
#include "VEXIWireREdge.h"
#include "VEXMfBRepServices.h"
#include "VEXMfGNServices.h"
#include "VEXSpecObject.h"

namespace {

// For a vertex a face counts once for each of its edges there: a corner of a box gives 3 edges
// with 2 faces each, so 6. That is why the total for a vertex is only compared with 0. Meant for
// dimensions 0 and 1.
int CountFaces(const VEXCell& cell, const VEXBody* body) { // next to an edge, or next to the edges of a vertex
  VEXListPtrVEXCell users;
  cell.GetUsers(body, users);
  if (cell.GetDimension() == 1)
    return users.Size();
  int faces = 0;
  for (const VEXCell* edge : users)
    faces += CountFaces(*edge, body);
  return faces;
}

// An edge with exactly one face is free. The corner of a single rectangular face has such edges,
// the corner of a closed box has none, as each edge there lies between two faces.
bool HasFreeBorder(const VEXCell& vertex, const VEXBody* body) {
  VEXListPtrVEXCell edges;
  vertex.GetUsers(body, edges);
  for (const VEXCell* edge : edges)
    if (CountFaces(*edge, body) == 1)
      return true;
  return false;
}

/// Whether a cell lets its access answer this interface.
bool Allows(const VEXCell* cell, const VEXBody* body, const VEXMetaClass* asked) {
  // Without a cell the dimension is -1, which fails each test below. As the dimension is tested
  // first, neither the null cell nor a null body is then touched.
  const int dimension = cell ? cell->GetDimension() : -1;
  if (asked == VEXIRSur::MetaObject())
    return dimension == 2;
  if (asked == VEXIREdge::MetaObject())
    return dimension == 1;
  if (asked == VEXIBorderREdge::MetaObject())
    return dimension == 1 && CountFaces(*cell, body) == 1;
  if (asked == VEXIWireREdge::MetaObject())
    return dimension == 1 && CountFaces(*cell, body) == 0;
  if (asked == VEXIFVertex::MetaObject())
    return dimension == 0;
  if (asked == VEXIBorderFVertex::MetaObject())
    return dimension == 0 && HasFreeBorder(*cell, body);
  if (asked == VEXIWireFVertex::MetaObject())
    return dimension == 0 && CountFaces(*cell, body) == 0;
  // Interfaces not named above don't depend on the cell and are left to the normal lookup.
  return true;
}

// Adds nothing to the interface: being bound is enough for the access to answer it, and Allows
// narrows down for which cells.
template <class Tag> class TagOfAccess : public VEXClass<TagOfAccess<Tag>, Tag> {
public:
  static constexpr const char* Extends = "VEXBRepAccess";
};
template <class... Tags> struct AccessTags {
  // One binding for each tag, made by constructing the array elements from the expanded pack.
  VEXFillDictionary bindings[sizeof...(Tags)]{
      VEXFillDictionary(TagOfAccess<Tags>::MetaObject(), Tags::MetaObject())...};
};
// Exists for the effect of its constructors, which run at static initialisation; so do the other
// dictionary objects below.
const AccessTags<VEXIREdge, VEXIBorderREdge, VEXIWireREdge, VEXIFVertex, VEXIBorderFVertex, VEXIWireFVertex> accessTags;

class FaceOfAccess : public VEXClass<FaceOfAccess, VEXIRSur> {
public:
  static constexpr const char* Extends = "VEXBRepAccess";
  VEXISpecObject_var GetFeature() override { return Access().GetFeature(); }
  VEXBody* GetBody() override { return Access().GetBody(); }
  void GetFaces(VEXListPtrVEXFace& faces) override {
    VEXListPtrVEXCell cells;
    Access().GetCells(cells);
    // The cast to a face rests on Allows, which grants this interface only if the first cell of
    // the access has dimension 2.
    for (VEXCell* cell : cells)
      faces.Append(static_cast<VEXFace*>(cell));
  }

private:
  // The object extended is a VEXBRepAccess, as Extends says, which is what permits the downcast.
  VEXBRepAccess& Access() const { return *static_cast<VEXBRepAccess*>(GetImpl()); }
};
class OriginsOfAccess : public VEXClass<OriginsOfAccess, VEXIMove> {
public:
  static constexpr const char* Extends = "VEXBRepAccess";
  void GetFeatures(VEXListValVEXISpecObject_var& features) override {
    const auto* access = static_cast<VEXBRepAccess*>(GetImpl());
    if (access->GetNode())
      Collect(*access->GetNode(), access->GetOwner(), features);
  }

private:
  /// From its own former cells on to those of others.
  static void Collect(const VEXBrpNode& node, const VEXSpecObject* owner, VEXListValVEXISpecObject_var& features) {
    // Parents within the same feature are followed further; at the first parent of another feature
    // the climb stops and that feature is noted. A feature reached on several ways is listed once,
    // and one without a container is left out.
    for (const VEXBrpNode* parent : node.GetParents()) {
      const VEXISpecObject_var feature = parent->GetScope().GetFeature();
      if (feature == owner)
        Collect(*parent, owner, features);
      else if (feature && feature->GetContainer() && !features.Locate(feature))
        features.Append(feature);
    }
  }
};
const VEXFillDictionary face(FaceOfAccess::MetaObject(), VEXIRSur::MetaObject());
const VEXFillDictionary origins(OriginsOfAccess::MetaObject(), VEXIMove::MetaObject());

class FeaturizeOfAccess : public VEXClass<FeaturizeOfAccess, VEXIFeaturize> {
public:
  static constexpr const char* Extends = "VEXBRepAccess";
  VEXISpecObject_var Featurize(int) override { return VEXBRepFeature::Create(*static_cast<VEXBRepAccess*>(GetImpl())); }
};
class PathOfAccess : public VEXClass<PathOfAccess, VEXIPathAccess> {
public:
  static constexpr const char* Extends = "VEXBRepAccess";
  VEXPathElement* GetPath() override {
    // Null if there is no feature or it doesn't answer the interface; the path then starts empty.
    const VEXIPathAccess_var feature(static_cast<VEXBRepAccess*>(GetImpl())->GetFeature());
    VEXPathElement* path = feature ? feature->GetPath() : new VEXPathElement;
    // The access comes last, behind the feature it belongs to.
    path->AddChild(GetImpl());
    return path;
  }
};
const VEXFillDictionary path(PathOfAccess::MetaObject(), VEXIPathAccess::MetaObject());

const VEXFillDictionary featurize(FeaturizeOfAccess::MetaObject(), VEXIFeaturize::MetaObject());

} // namespace

// Three ways: geometry is answered by the cell's geometry, interfaces that depend on the cell are
// checked first, and the rest goes to the base class. The same access may answer differently after
// its feature has changed.
HRESULT VEXBRepAccess::QueryInterface(const GUID& id, void** out) {
  const VEXMetaClass* asked = VEXMetaClass::Find(id);
  if (!asked || !out)
    return VEXClass::QueryInterface(id, out);
  if (VEXFeatureResult::IsGeometryClass(asked)) {
    // The pointer handed out belongs to the geometry, not to the access, so it doesn't lead back
    // to feature or node.
    VEXBaseUnknown* geometry = Cell() ? VEXFeatureResult::GetGeometry(*Cell(), asked) : nullptr;
    return geometry ? geometry->QueryInterface(id, out) : (*out = nullptr, E_NOINTERFACE);
  }
  // Must come before the base class: the bindings hold for the class as a whole and would grant an
  // edge interface to a face too.
  if (!Allows(Cell(), _feature ? _feature->GetBody() : nullptr, asked))
    return *out = nullptr, E_NOINTERFACE;
  return VEXClass::QueryInterface(id, out);
}

// A node may stand for several cells; the first represents it. Null without a feature or when the
// node has no cell in the body, which is what IsUsable reports.
VEXCell* VEXBRepAccess::Cell() const {
  if (!_feature)
    return nullptr;
  const std::vector<VEXCell*> cells = _feature->GetScope().GetCellsOf(_node);
  return cells.empty() ? nullptr : cells.front();
}

VEXBody* VEXBRepAccess::GetBody() {
  VEXBody* body = _feature ? _feature->GetBody() : nullptr;
  // The caller receives a reference of its own and has to release it, as with GetSelectedCell.
  if (body)
    body->AddRef();
  return body;
}

VEXCell* VEXBRepAccess::GetSelectedCell() {
  VEXCell* cell = Cell();
  if (cell)
    cell->AddRef();
  return cell;
}

// Dimension -1 takes the cells of the node as they are; another value also gathers the cells of
// that dimension around them.
void VEXBRepAccess::GetCells(VEXListPtrVEXCell& cells, int dimension) {
  const auto add = [&](VEXCell* cell) {
    // Locate keeps out repeats: asked for the vertices of a rectangular face, the walk meets each
    // corner through two edges but lists it once.
    if ((dimension == -1 || cell->GetDimension() == dimension) && !cells.Locate(cell))
      cells.Append(cell);
  };
  for (VEXCell* cell : _feature ? _feature->GetScope().GetCellsOf(_node) : std::vector<VEXCell*>()) {
    add(cell);
    // The cell's own dimension must be kept out. From a face asked for faces, VisitAround would go
    // down to the edges and up again, and so add the neighbours.
    if (dimension != -1 && dimension != cell->GetDimension())
      VisitAround(*cell, dimension, add);
  }
}

/// What bounds a cell, and what bounds that; or what it bounds, and so on.
void VEXBRepAccess::VisitAround(const VEXCell& cell, int dimension, const std::function<void(VEXCell*)>& visit) const {
  VEXListPtrVEXCell next;
  // Upwards the cells that use this one are next, downwards its borders. From a face to dimension
  // 0 the first step gives edges, which don't fit, and the second their vertices. Needs _feature,
  // which GetCells ensures by calling only for cells found through it.
  if (dimension > cell.GetDimension())
    cell.GetUsers(_feature->GetBody(), next);
  else
    for (const VEXCellIterator::Entry& border : cell.GetBorders())
      next.Append(border.cell);
  for (VEXCell* one : next)
    if (one->GetDimension() == dimension)
      visit(one);
    else
      VisitAround(*one, dimension, visit);
}

// Read from the node, so it still answers when the node has no cell any more.
int VEXBRepAccess::GetDimension() { return _node ? _node->GetDimension() : -1; }

int VEXBRepAccess::IsUsable() { return Cell() != nullptr; }

VEXISpecObject_var VEXBRepAccess::GetFeature() { return VEXISpecObject_var(_feature); }

VEXISpecObject_var VEXBRepAccess::GetSelectedFeature() {
  const VEXCell* cell = Cell();
  // A cell implies a feature, so _feature needs no test of its own here.
  if (!cell || cell->GetDimension() != VEXFeatureResult::GetDimension(*_feature))
    return {};
  VEXListPtrVEXCell same;
  _feature->GetBody()->GetAllCells(same, cell->GetDimension());
  // The cell stands for the whole feature only if it is the sole one of its dimension: the face of
  // a surface with one face does, a face of a surface with two gives null.
  return same.Size() == 1 ? GetFeature() : VEXISpecObject_var();
}

// Counts from 1: with two inputs, 1 and 2 give a feature, 0 and 3 give null.
VEXISpecObject_var VEXBRepAccess::GetFallbackFeature(int n) {
  const std::vector<VEXSpecObject*> inputs = _feature ? _feature->GetInputs() : std::vector<VEXSpecObject*>();
  return n >= 1 && n <= static_cast<int>(inputs.size()) ? VEXISpecObject_var(inputs[static_cast<std::size_t>(n - 1)])
                                                        : VEXISpecObject_var();
}

// Goes from the closest relation to the loosest: the node itself, the other feature's node for the
// same cell, direct parents in its scope, and finally carriers.
void VEXBRepAccess::GetAccessesRelativeTo(const VEXISpecObject_var& other, int,
                                          VEXListValVEXBaseUnknown_var& accesses) {
  VEXSpecObject* feature = VEXFeatureOf(other);
  if (!feature || !_node)
    return;
  VEXBrpScope& scope = feature->GetScope();
  if (scope.Has(_node))
    accesses.Append(VEXBaseUnknown_var(this));
  else if (VEXBrpNode* shared = scope.FindNode(Cell()))
    accesses.Append(VEXBaseUnknown_var(scope.GetAccess(shared)));
  else
    for (VEXBrpNode* parent : _node->GetParents())
      if (scope.Has(parent))
        accesses.Append(VEXBaseUnknown_var(scope.GetAccess(parent)));
  // Reached when nodes show no relation. Carriers are cells of the other body, so each is turned
  // into a node of that feature's scope before it gets an access.
  if (!accesses.Size())
    for (VEXCell* carrier : VEXFindCarriers(Cell(), feature->GetBody()))
      accesses.Append(VEXBaseUnknown_var(scope.GetAccess(scope.FindNode(carrier))));
}

VEXBaseUnknown_var VEXBRepDecode(const VEXCell_var& cell, const VEXIGeometricalElement_var& element) {
  VEXSpecObject* feature = VEXFeatureOf(element);
  return feature ? VEXBRepDecode(feature->GetScope().FindNode(cell), &feature->GetScope()) : VEXBaseUnknown_var();
}

// An access is made only for a node that the scope has; a node of another feature gives null.
VEXBaseUnknown_var VEXBRepDecode(VEXBrpNode* node, VEXBrpScope* scope) {
  return scope && scope->Has(node) ? VEXBaseUnknown_var(scope->GetAccess(node)) : VEXBaseUnknown_var();
}

void VEXBRepDecode(VEXNamingReference* label, const VEXIGeometricalElement_var& element,
                   VEXListValVEXBaseUnknown_var& accesses) {
  VEXSpecObject* feature = VEXFeatureOf(element);
  if (!feature || !label || !feature->GetScope().Has(label->GetNode()))
    return;
  // The node of a label may have several cells, and each yields an access through its own node.
  for (VEXCell* cell : feature->GetScope().GetCellsOf(label->GetNode()))
    accesses.Append(VEXBRepDecode(feature->GetScope().FindNode(cell), &feature->GetScope()));
}

VEXBrpScope* VEXMfGNServices::GetScope(const VEXISpecObject_var& element, void*, int) {
  VEXSpecObject* feature = VEXFeatureOf(element);
  // A feature without a body counts as having no scope.
  return feature && feature->GetBody() ? &feature->GetScope() : nullptr;
}

VEXCell* VEXMfGNServices::GetFirstCell(VEXBrpNode* node) { return node ? node->GetCell() : nullptr; }

// Appends one node at most; without a scope or a node for the cell the list stays as it was.
void VEXMfGNServices::GetNodes(VEXBrpScope* scope, VEXCell* cell, VEXListPtr<VEXBrpNode>& nodes) {
  if (VEXBrpNode* node = scope ? scope->FindNode(cell) : nullptr)
    nodes.Append(node);
}

void VEXMfGNServices::GetParents(VEXBrpNode* node, VEXListPtr<VEXBrpNode>& parents) {
  for (VEXBrpNode* parent : node ? node->GetParents() : std::vector<VEXBrpNode*>())
    parents.Append(parent);
}

void VEXMfGNServices::GetChildrens(VEXBrpNode* node, VEXListPtr<VEXBrpNode>& children) {
  for (VEXBrpNode* child : node ? node->GetChildren() : std::vector<VEXBrpNode*>())
    children.Append(child);
}

void VEXMfBRepServices::GetCellsOfSameLabel(const VEXISpecObject_var& element, VEXCell* cell,
                                            VEXListPtrVEXCell& cells) {
  VEXSpecObject* feature = VEXFeatureOf(element);
  const VEXBrpNode* named = feature ? feature->GetScope().FindNode(cell) : nullptr;
  // Nodes count from 1. Without a node for the cell the loop ends at once, before feature is used.
  // An empty label makes nodes no kin: a cell without a label then finds just itself.
  for (int i = 1; named && i <= feature->GetScope().GetNbNodes(); ++i)
    if (const VEXBrpNode* node = feature->GetScope().GetNode(i);
        node == named || (!named->GetLabel().IsEmpty() && node->GetLabel() == named->GetLabel()))
      cells.Append(node->GetCell());
}
