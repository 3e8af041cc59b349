/*
 * Makes a feature that stands for one cell of another feature, its support, and answers questions
 * about that cell. Create builds the feature in the part container of the support and hands the
 * access to the CellsOfFeature bound to it. From then on cells, body and dimension are asked of
 * this access at each call and nothing is copied, while the tags look at the same access to tell
 * which kind of cell it is.
 */
#include "VEXBRepFeature.h"

#include "VEXBRepAccess.h"
#include "VEXFeatureFace.h"
#include "VEXIBorderREdge.h"
#include "VEXIMfBorderRedge.h"
#include "VEXIMfFedge.h"
#include "VEXIMfRedge.h"
#include "VEXIMfRsur.h"
#include "VEXIMfWireRedge.h"
#include "VEXIREdge.h"
#include "VEXIRSur.h"
#include "VEXIWireREdge.h"
#include "VEXPartContainer.h"

namespace {

constexpr const char* Type = "VEXBRepFeature";
constexpr const char* Support = "Support";

VEXStartUp& StartUp() {
  static VEXStartUp& startUp = VEXStartUp::Declare(Type, "VEXPartStartUps.feat")
                                   .Attribute(Support, VEXSpecObject::Attribute::Feature, 1)
                                   .Build([](VEXSpecObject&) {}); // who stands on it follows the support
  return startUp;
}

class CellsOfFeature : public VEXFeatureFace<CellsOfFeature, VEXIMfBRep> {
public:
  static constexpr const char* Extends = Type;
  // Has to come before any question: without an access the lists stay empty, the objects are null
  // and the dimension is -1.
  void StandFor(VEXBRepAccess* access) { _access = access; }

  void GetCells(const VEXISpecObject_var&, VEXListValVEXCell_var& cells) override {
    for (VEXCell* cell : Cells())
      cells.Append(VEXCell_var(cell));
  }
  void GetDecodedAccesses(const VEXISpecObject_var&, VEXListValVEXBaseUnknown_var& accesses) override {
    if (_access)
      accesses.Append(VEXBaseUnknown_var(_access));
  }
  VEXISpecObject_var GetFeature() override { return _access ? _access->GetFeature() : VEXISpecObject_var(); }
  VEXISpecObject_var GetDesignatedFeature() override { return GetFeature(); }
  VEXISpecObject_var GetSupport() override { return GetFeature(); }
  VEXBody* GetBody() override { return _access ? _access->GetBody() : nullptr; }
  int GetDimension() override { return _access ? _access->GetDimension() : -1; }
  void GetEdges(VEXListPtrVEXEdge& edges) override { Collect(edges, 1); }
  void GetFaces(VEXListPtrVEXFace& faces) override { Collect(faces, 2); }

private:
  VEXListPtrVEXCell Cells() const {
    VEXListPtrVEXCell cells;
    if (_access)
      _access->GetCells(cells);
    return cells;
  }
  /// The cells themselves, else what bounds them or what they bound.
  template <class Cell> void Collect(VEXListPtr<Cell>& found, int dimension) const {
    // The cast drops cells of another kind, and Locate those already found, since two faces can
    // share an edge.
    const auto add = [&](VEXCell* cell) {
      auto* one = dynamic_cast<Cell*>(cell);
      if (one && !found.Locate(one))
        found.Append(one);
    };
    const VEXBody_var body = VEXBody_var::Take(_access ? _access->GetBody() : nullptr);
    for (VEXCell* cell : Cells()) {
      add(cell);
      // Asked for edges (1), a face (2) gives its borders and a vertex (0) its users in the body;
      // an edge gives just itself, as neither condition holds.
      if (cell->GetDimension() > dimension)
        for (const auto& border : cell->GetBorders())
          add(border.cell);
      VEXListPtrVEXCell users;
      if (cell->GetDimension() < dimension)
        cell->GetUsers(body, users);
      for (VEXCell* user : users)
        add(user);
    }
  }
  VEXVar<VEXBRepAccess> _access;
};
const VEXFillDictionary boundCells = VEXBind<CellsOfFeature, VEXIMfBRep>();

/// A tag that such a feature has while the access to its cell has another one.
template <class Tag, class OfAccess> class TagOfCells : public VEXFeatureFace<TagOfCells<Tag, OfAccess>, Tag> {
public:
  static constexpr const char* Extends = Type;
  // Null means that the feature doesn't have the tag. GetDecodedAccesses gives one access at most,
  // and the list counts from 1, so accesses[1] decides. The reference added is the caller's.
  static VEXBaseUnknown* Answer(VEXBaseUnknown* tag) {
    const VEXIMfBRep_var cells(tag->GetImpl());
    VEXListValVEXBaseUnknown_var accesses;
    cells->GetDecodedAccesses(VEXISpecObject_var(), accesses);
    if (!accesses.Size() || !VEXVar<OfAccess>(accesses[1]))
      return nullptr;
    tag->AddRef();
    return tag;
  }
  static VEXFillDictionary Bind() { return {TagOfCells::MetaObject(), Tag::MetaObject(), &Answer}; }
};
// VEXIMfRedge and VEXIMfFedge both depend on VEXIREdge, so an access with that has the two tags
// together.
const VEXFillDictionary tags[]{
    TagOfCells<VEXIMfRsur, VEXIRSur>::Bind(),           TagOfCells<VEXIMfRedge, VEXIREdge>::Bind(),
    TagOfCells<VEXIMfFedge, VEXIREdge>::Bind(),         TagOfCells<VEXIMfBorderRedge, VEXIBorderREdge>::Bind(),
    TagOfCells<VEXIMfWireRedge, VEXIWireREdge>::Bind(),
};

} // namespace

VEXISpecObject_var VEXBRepFeature::Create(VEXBRepAccess& access) {
  VEXSpecObject* support = access.GetOwner();
  // The owner is null once the access has been told to forget its feature.
  if (!support || !support->GetPartContainer())
    return {};
  const VEXSpecObject_var feature = support->GetPartContainer()->Create(StartUp(), "");
  feature->SetFather(nullptr); // people see the cell, not this feature
  feature->GetAttribute(Support)->values = {VEXISpecObject_var(support)};
  const VEXIMfBRep_var cells(feature);
  // The casts rely on boundCells, which binds CellsOfFeature as the VEXIMfBRep of this type;
  // another class bound there would break them.
  static_cast<CellsOfFeature*>(static_cast<VEXIMfBRep*>(cells))->StandFor(&access);
  return VEXISpecObject_var(feature);
}
