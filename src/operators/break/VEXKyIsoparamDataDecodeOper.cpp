/*
 * Collects the faces of a body that lie along the edges of a cell, leaving out one given face. Run
 * takes the cell's borders of dimension 1, finds the cells of the body that carry them, and passes
 * these and the faces around them through Add. The list is emptied at the start of every Run.
 */
#include "VEXKyIsoparamDataDecodeOper.h"

namespace {

class VEXKyIsoparamDataDecodeOperImpl : public VEXKyIsoparamDataDecodeOper {
public:
  VEXKyIsoparamDataDecodeOperImpl(VEXGeoFactory* factory, VEXTopData* data)
      : VEXKyIsoparamDataDecodeOper(factory, data), _factory(factory) {}

  HRESULT SetBody(VEXBody* const& body) override { return (_body = body) ? S_OK : E_FAIL; }
  HRESULT SetCell(VEXCell* const& cell) override { return (_cell = cell) ? S_OK : E_FAIL; }
  HRESULT SetFace(VEXFace* const& face) override { return (_face = face) ? S_OK : E_FAIL; }
  HRESULT GetNeighbourFaces(VEXListPtrVEXFace& faces) override {
    faces = _neighbours;
    return S_OK;
  }
  int Run() override;

private:
  void Add(VEXCell*);

  VEXGeoFactory_var _factory; // lives as long as the operator
  VEXBody_var _body;
  VEXCell_var _cell;
  VEXFace_var _face;
  VEXListPtrVEXFace _neighbours;
};

// Cells that are no faces are ignored, and a neighbour that meets the cell along two edges is
// listed once.
void VEXKyIsoparamDataDecodeOperImpl::Add(VEXCell* cell) {
  if (auto* face = dynamic_cast<VEXFace*>(cell); face && face != _face && !_neighbours.Locate(face))
    _neighbours.Append(face);
}

int VEXKyIsoparamDataDecodeOperImpl::Run() {
  _neighbours.RemoveAll();
  if (!_body || !_cell || !_face)
    return 0;
  std::vector<VEXCell*> edges;
  for (const auto& border : _cell->GetBorders())
    if (border.cell->GetDimension() == 1)
      edges.push_back(border.cell);
  if (edges.size() < 2)
    return 0;
  for (const VEXCell* edge : edges) {
    VEXListPtrVEXCell carriers, faces;
    edge->GetSupportCells(_body, carriers);
    for (VEXCell* carrier : carriers) {
      Add(carrier);
      // A carrier of dimension 2 has just been added itself. One of dimension 1 is an edge of the
      // body, and the faces that use it are the neighbours.
      if (carrier->GetDimension() != 1)
        continue;
      carrier->GetUsers(_body, faces);
      for (VEXCell* face : faces)
        Add(face);
    }
  }
  return 1;
}

} // namespace

VEXKyIsoparamDataDecodeOper* VEXCreateKyIsoparamDataDecodeOper(VEXGeoFactory* factory, VEXTopData* data) {
  return factory && data ? new VEXKyIsoparamDataDecodeOperImpl(factory, data) : nullptr;
}
