#pragma once

#include <variant>

#include "VEX3DCustomRep.h"
#include "VEXGeoFactory.h"
#include "VEXKy3DLineGP.h"
#include "VEXKyHiddenAreaGP.h"

/// A small mark at a point: branches of constant length on the screen, branches that reach a part of the way to other
/// points, a circle or a symbol. An area around it can be hit.
class VEXKy3DCrossRep : public VEXClass<VEXKy3DCrossRep, VEX3DCustomRep, VEX3DRep> {
public:
  enum VEXKyCrossType : int { VEXKyBranches = 0, VEXKyCircle = 1, VEXKySymbol = 2 }; // others: nothing but the area

  /// Branches go a length-th part of the way to each point; with length 0 all of it.
  VEXKy3DCrossRep(const VEXMathPoint& origin, float length, const VEXMathPoint* towards, short n,
                  float areaInMillimetres, VEXKyCrossType);
  /// Branches are so many millimetres long; null vectors have none.
  VEXKy3DCrossRep(const VEXMathPoint& origin, float length, const VEXMathVector* along, short n,
                  float areaInMillimetres, VEXKyCrossType);
  VEXKy3DCrossRep(const VEXKy3DCrossRep&) = delete;

  // Null keeps the branches, if there are as many of that kind.
  void ModifyDirections(const VEXMathVector* along, short n);
  void ModifyPoints(const VEXMathPoint* towards, short n);
  void ModifyLength(float);
  void ModifyOrigin(const VEXMathPoint&);
  void ModifySizeOfPicking(float areaInMillimetres); // 0: no area

  void DrawShading(VEXRender&, int) override;

private:
  friend class VEXKy3DGridRep; // changes all at once, and asks the part only once for many crosses
  using Branches = std::variant<std::vector<VEXMathVector>, std::vector<VEXMathPoint>>;
  explicit VEXKy3DCrossRep(float area) : _area(area) {}
  void Modify(const VEXMathPoint& origin, float length, const Branches&, const VEXGeoFactory*);

  template <class Item> void Replace(const Item*, short n);
  void CreateGPs();
  void CreateGPs(const VEXGeoFactory*);
  void Add(VEXGraphicPrimitive*);
  template <class Primitive, class... Arguments> void Put(const Arguments&...);
  void DropAfter(int n);
  void AddBranchesAlong(const std::vector<VEXMathVector>&, double shortestSquare);
  void AddBranchesTowards(const std::vector<VEXMathPoint>&);
  float GetScreenReach() const;

  VEXMathPoint _origin;
  float _length = 0, _area = 0;
  Branches _branches;
  VEXKyCrossType _type = VEXKyBranches;
  int _put = 0; // primitives, while they are created
};
