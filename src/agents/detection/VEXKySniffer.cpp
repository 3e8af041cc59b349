/*
 * Decodes what was picked: the path becomes a body and a cell, or a bare geometry, is replaced by
 * its image if it comes from another part, and goes to _operator, which holds the result. The
 * authorized kinds and modes are read during decoding, so they have to be set before it. A new
 * decoding drops the former result and its imported body, but the marks stay until they are hidden
 * or redrawn.
 */
#include "VEXKySniffer.h"

#include "VEXFrmEditor.h"
#include "VEXISpecImportManager.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXMmuPartAgent.h"
#include "VEXXHContext.h"

// The marks are hidden first, because the shown bag may contain the lines that live in the net.
VEXKySniffer::~VEXKySniffer() {
  Reset();
  if (_net.lines)
    _net.lines->Destroy();
}

void VEXKySniffer::Reset() {
  Forget();
  HideSniffer();
}

void VEXKySniffer::Forget() {
  // The result goes before the body that it may stand on. The exchange empties the member, so a
  // second call finds nothing to erase.
  _operator.ResetResult();
  if (const VEXBody_var imported = std::exchange(_importedBody, VEXBody_var()))
    EraseBody(imported);
}

void VEXKySniffer::HideSniffer() { _shown.Hide(); }

// Another value than 0 or 1 leaves the dimension as it was, but the result is dropped all the
// same. Otherwise a result found for points could be drawn as wires.
void VEXKySniffer::SetDimensionAcquisition(int dimension) {
  _operator.ResetResult();
  if (dimension == 0 || dimension == 1)
    _dimensionAcquisition = dimension;
}

int VEXKySniffer::Decode(VEXGeoFactory* factory, VEXPathElement* path, const VEXMathLine& mouse,
                         const VEXMathPoint& point, int kept, VEXMmuPartAgent* importAgent) {
  if (!factory)
    return 1;
  _factory = factory;
  Forget();
  if (!path)
    return 1;
  Picked picked;
  if (!VEXXHContext::Run([&] { GetBodyAndCellFromPath(path, picked.cell, picked.body); }))
    return 100;
  // A failure doesn't end the decoding, as it is also the answer when nothing needs importing. An
  // element that still belongs to another container is refused by DecodeCell with 1.
  const HRESULT imported = ImportForDecode(path, importAgent, picked.body, picked.cell);
  if (!picked.cell)
    picked.geometry = path;
  unsigned options[5];
  FillOptions(options, kept);
  const int code = DecodeCell(picked, mouse, point, options);
  if (SUCCEEDED(imported))
    _operator.ResetRemoteBody();
  return code;
}

int VEXKySniffer::DecodeCell(const Picked& picked, const VEXMathLine& mouse, const VEXMathPoint& point,
                             unsigned* options) {
  VEXGeometry* element = picked.cell ? static_cast<VEXCell*>(picked.cell) : static_cast<VEXGeometry*>(picked.geometry);
  if (!element)
    return 7;
  if (element->GetContainer() != _factory)
    return 1;
  VEXCell* cell = picked.cell;
  auto* face = dynamic_cast<VEXFace*>(cell);
  auto* edge = dynamic_cast<VEXEdge*>(cell);
  auto* vertex = dynamic_cast<VEXVertex*>(cell);
  if (cell && !face && !edge && !vertex)
    return 6;
  const struct {
    bool isPicked;
    unsigned bit;
    int refusal;
  } kinds[] = {{face != nullptr, 8, 2}, {edge != nullptr, 4, 3}, {vertex != nullptr, 2, 4}};
  // With 12 authorized, which is 8 + 4, a picked vertex fails the test for bit 2 and gives 4.
  for (const auto& kind : kinds)
    if (kind.isPicked && !(_authorizedDimension & kind.bit))
      return kind.refusal;
  return _operator.Decode(_factory, picked.body, face, edge, vertex, picked.geometry, mouse, point,
                          _dimensionAcquisition, options);
}

void VEXKySniffer::FillOptions(unsigned options[5], int kept) const {
  int setting = 0;
  if (auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings(); settings && _dashboardReaction)
    settings->GetAutoDetectSnapMode(setting);
  const unsigned snap = setting ? static_cast<unsigned>(setting) : 1;
  // The snap setting narrows the authorized modes only if they overlap; otherwise all of them are
  // passed on. With a setting of 4, modes 6 give 4 but modes 3 stay 3. A setting of 0, or one that
  // is ignored, counts as 1. The neighbor modes are narrowed to 2 in the same way.
  options[0] = _authorizedRemoteModes & snap ? snap : _authorizedRemoteModes;
  options[1] = _authorizedNeighborModes & 2 ? 2 : _authorizedNeighborModes;
  options[2] = _onTheFlyMode ? 1 : 0;
  options[3] = 2;
  options[4] = static_cast<unsigned>(kept);
}

/// Replaces what was picked in another part by its image in the edited one. Fails when there is none.
HRESULT VEXKySniffer::ImportForDecode(VEXPathElement* path, VEXMmuPartAgent* agent, VEXBody_var& body,
                                      VEXCell_var& cell) {
  VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  if (!agent || !path || !_factory || !editor)
    return E_FAIL;
  VEXPathElement context(editor->GetUIActivePath());
  const VEXISpecImportManager_var manager = context.Search(VEXISpecImportManager::ClassId());
  if (!manager || !manager->NeedsImport(path, &context))
    return E_FAIL;
  const auto object = VEXBaseUnknown_var::Take(manager->ImportGeometry(path, &context));
  const VEXBody_var imported = object;
  // An import that can't be used is taken out of the model again, here or by Remove, since nothing
  // would refer to it later.
  if (!imported || !body) {
    if (imported)
      EraseBody(imported);
    else
      _factory->Remove(VEXGeometry_var(object));
    return E_FAIL;
  }
  _importedBody = body = imported;
  // The picked cell stays if the image contains it. If not, the first cell of the same dimension
  // stands in for it, and without such a cell Decode goes on with the path as geometry.
  if (cell) {
    VEXListPtrVEXCell cells;
    imported->GetAllCells(cells, cell->GetDimension());
    if (!cells.Size())
      cell = nullptr;
    else if (!cells.Locate(cell))
      cell = cells[1];
  }
  return S_OK;
}
