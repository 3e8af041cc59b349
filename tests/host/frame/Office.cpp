/*
 * Gives the model classes of Office.h their behaviour through extension classes, each tied to one
 * of them by its Extends string. Paths climb from the plate to its part and from the part to its
 * product, while representations nest the other way: the model's bag takes in what each plate's
 * own visualization gives. The table at the end pairs each extension with the interface it answers
 * for.
 */
#include "Office.h"

namespace office {
namespace {

struct PathOfPart : VEXClass<PathOfPart, VEXIPathAccess> {
  static constexpr const char* Extends = "office::Part";
  VEXPathElement* GetPath() override {
    auto* path = new VEXPathElement(GetImpl());
    // The product is empty for a part as Model makes it, so null is passed here until a test sets
    // one.
    path->AddFather(static_cast<Part*>(GetImpl())->product);
    return path;
  }
};
struct PathOfPlate : VEXClass<PathOfPlate, VEXIPathAccess> {
  static constexpr const char* Extends = "office::Plate";
  VEXPathElement* GetPath() override {
    auto* path = new VEXPathElement(GetImpl());
    path->AddFather(static_cast<Plate*>(GetImpl())->part);
    return path;
  }
};
struct PartsOfPlate : VEXClass<PartsOfPlate, VEXISubElements> {
  static constexpr const char* Extends = "office::Plate";
  VEXBaseUnknown* GetSubElement(VEXBaseUnknown* cell) override {
    // The caller gets a reference of its own, though the cell handed back is the one that came in.
    cell->AddRef();
    return cell;
  }
};
struct VisuOfPlate : VEXClass<VisuOfPlate, VEXExtIVisu> {
  static constexpr const char* Extends = "office::Plate";
  ~VisuOfPlate() override {
    // The pointer is empty if no representation was built before the extension goes.
    if (_rep)
      _rep->Destroy();
  }
  VEXRep* BuildRep() override {
    auto* plate = static_cast<Plate*>(GetImpl());
    auto* rep = new VEXSurfacicRep;
    auto* face = Square(plate->place);
    // The face stands for the cell and not for the plate, so a pick on it gives a path that ends
    // one element below the plate.
    face->SetModelObject(plate->face);
    rep->AddGeomFace(face);
    rep->SetBoundingElement({plate->place, 10});
    rep->SetNewId(VEXModelIdentificator(plate));
    return rep;
  }
};
struct VisuOfModel : VEXClass<VisuOfModel, VEXExtIVisu> {
  static constexpr const char* Extends = "office::Model";
  ~VisuOfModel() override {
    if (_rep)
      _rep->Destroy();
  }
  VEXRep* BuildRep() override {
    auto* bag = new VEX3DBagRep;
    // Asking through the interface leaves each plate's representation with that plate's own
    // extension, where it can be renewed alone.
    for (const VEXVar<Plate>& plate : static_cast<Model*>(GetImpl())->plates)
      bag->AddChild(VEXI3DGeoVisu_var(plate)->GiveRep());
    return bag;
  }
};

const VEXFillDictionary bindings[] = {
    {PathOfPart::MetaObject(), VEXIPathAccess::MetaObject()},
    {PathOfPlate::MetaObject(), VEXIPathAccess::MetaObject()},
    {PartsOfPlate::MetaObject(), VEXISubElements::MetaObject()},
    {VisuOfPlate::MetaObject(), VEXI3DGeoVisu::MetaObject(), &VEXVisuAdapter<VEXI3DGeoVisu>::Create},
    {VisuOfModel::MetaObject(), VEXI3DGeoVisu::MetaObject(), &VEXVisuAdapter<VEXI3DGeoVisu>::Create}};

} // namespace
} // namespace office
