#pragma once

#include "VEXKyCPMesh.h"
#include "VEXKyPTOnSpec.h"

/// The control points of a curve that lies on a surface, and stays there while they are moved.
class VEXKyCPMeshOnSpec : public VEXClass<VEXKyCPMeshOnSpec, VEXKyCPMesh> {
public:
  VEXKyCPMeshOnSpec(VEXCommand* father, unsigned char stackTransactions)
      : VEXClass(father, 1, 1, stackTransactions, 0) {}
  ~VEXKyCPMeshOnSpec() override { CleanDependancies(); }
  void CleanDependancies() override;

  // Where the points lie. The feature counts before the geometry. E_FAIL before the mesh is built: then it is kept.
  HRESULT SetSupportFeature(const VEXISpecObject_var&);
  HRESULT SetSupportGeometry(VEXGeometry*);

  HRESULT CreatePT(VEXKyPT*&) override;
  HRESULT HandlePreactivated() override;
  HRESULT CreateMainRep(const VEXMathGridOfPoints&, VEX3DRep*&) override;
  using VEXKyCPMesh::ComputePTPosition;
  HRESULT ComputePTPosition(const VEXMathGridOfPoints&, int row, int column, VEXMathPoint&) override;
  HRESULT ComputeManipulationDirections(int row, int column, VEXKyPTSupportType, VEXMathVector*& directions,
                                        short& count) override;
  HRESULT ComputeClosestPoint(const VEXMathPlane&, const VEXMathPoint& mouse, const VEXMathGridOfPoints&, VEXMathPoint&,
                              int& row, int& column, double& squareDistance, VEXKyManipulationFilter, int& referenceRow,
                              int& referenceColumn) override;

private:
  void TellSupport() const;

  VEXKyPTOnSpec* _pt = nullptr; // the handle of the set
  VEXISpecObject_var _surfaceFeature;
  VEXVar<VEXGeometry> _surface;
};
