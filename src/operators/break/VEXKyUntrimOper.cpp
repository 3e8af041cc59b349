/*
 * Runs an untrim at the level of the software configuration: from 18 up the host operator does it,
 * below that three own steps do. These cut back extrapolated geometry, construct the untrimmed
 * body and name its cells in the journal. SetBody must come before Run and GetUntrimmedBody after
 * it. A result that was not fetched is removed by the next Run or the destructor.
 */
#include "VEXKyUntrimOper.h"

#include <memory>

#include "VEXKyErrorManager.h"
#include "VEXKyGeomFilter.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyUntrimConstruction.h"
#include "VEXKyUntrimNaming.h"
#include "VEXMsgCatalog.h"
#include "VEXTemporary.h"
#include "VEXTopUntrimOperator.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

void TellIncomplete() {
  VEXUnicodeString text = VEXMsgCatalog::BuildMessage("VEXKyUntrimOper", "VEXKyUntrimOper.NotCompleteUntrim.Message");
  (new VEXKyErrorManager(text, MessageType::Error))->RequestDelayedDestruction();
}

} // namespace

VEXKyUntrimOper::VEXKyUntrimOper(VEXGeoFactory* factory, VEXTopData* data) : _factory(factory), _data(data) {}
VEXKyUntrimOper::~VEXKyUntrimOper() { DropResult(); }

void VEXKyUntrimOper::DropResult() {
  if (_result && !_isTaken && _factory && _data)
    VEXTopologicalOperator(_factory, _data).RemoveBody(_result);
  _result = nullptr;
  _isTaken = false;
}

HRESULT VEXKyUntrimOper::SetBody(const VEXBody* body, const VEXListPtrVEXCell& cells) {
  if (!body)
    return E_FAIL;
  _body = const_cast<VEXBody*>(body);
  _cells = cells;
  return S_OK;
}

HRESULT VEXKyUntrimOper::GetUntrimmedBody(VEXBody*& result) {
  // From here DropResult only forgets the body and no longer removes it, since the caller owns it.
  _isTaken = true;
  result = _result;
  return result ? S_OK : E_FAIL;
}

HRESULT VEXKyUntrimOper::GetSoftwareConfiguration(VEXSoftwareConfiguration*& configuration) const {
  if (!_data)
    return E_FAIL;
  configuration = _data->GetSoftwareConfiguration();
  return S_OK;
}

HRESULT VEXKyUntrimOper::Run() {
  const int level = VEXKyGetLevel(_data ? _data->GetSoftwareConfiguration() : nullptr, ModifUntrim);
  // Comes before the checks, so a run that fails them leaves no earlier result behind.
  DropResult();
  _error = 0;
  if (!_body || !_data || !_factory)
    return E_FAIL;
  return level >= 18 ? RunHostOperator() : RunOwnWay(level);
}

HRESULT VEXKyUntrimOper::RunHostOperator() {
  bool isIncomplete = false;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXTopUntrimOperator> untrim(
        VEXPGMCreateTopUntrimOperator(_factory, _data->GetSoftwareConfiguration(), _body, _cells, _data->GetJournal()));
    untrim->Run();
    _result = untrim->GetResult();
    _error = untrim->GetErrorCode();
    isIncomplete = untrim->IsIncomplete() != 0;
  });
  if (isIncomplete)
    TellIncomplete();
  return _result ? S_OK : E_FAIL;
}

/// As parts of older levels were computed. What the geometry hides beyond the body is cut off first, for this run.
HRESULT VEXKyUntrimOper::RunOwnWay(int level) {
  HRESULT status = E_FAIL;
  VEXBody* body = _body;
  VEXListPtrVEXCell cells = _cells;
  VEXKyGeomFilter filter(_factory, _data);
  VEXBody* cutBack = nullptr;
  VEXXHContext::Run([&] {
    // Without extrapolated geometry cutBack stays null and the body and cells are used as they
    // were set; status remains E_FAIL, which is returned if the construction gives nothing.
    if (!filter.IsExtrapolated(_body, nullptr, nullptr))
      return;
    status = filter.SetBody(_body, nullptr);
    if (level >= 7)
      status = filter.UseOriginalLimits(1);
    status = filter.Run();
    filter.GetFilteredBody(cutBack);
  });
  // Must last to the end of the method, as body points to it in the construction and in the
  // naming.
  const VEXTemporary<VEXBody> held(cutBack, 1, _data->GetJournal());
  if (cutBack) {
    body = cutBack;
    cells.RemoveAll();
    for (const VEXCell* cell : _cells) {
      // The selected cells belong to the body before the cut, so their images take their place.
      VEXListPtrVEXGeometry images;
      filter.GetCorrespondingGeometry(cell, images);
      for (VEXGeometry* image : images)
        if (auto* there = dynamic_cast<VEXCell*>(image))
          cells.Append(there);
    }
  }
  VEXKyUntrimConstruction construction(_factory, _data, level);
  VEXXHContext::Run([&] { _result = construction.Run(body, cells); });
  _error = construction.IsOnSeveral();
  if (!_result)
    return status;
  VEXXHContext::Run([&] {
    if (level >= 1)
      VEXKyUntrimNaming(_data, level, construction.IsGlobal()).Report(body, _result);
    _result->Complete();
  });
  // An incomplete result still counts: the message is shown and the caller gets S_OK.
  if (construction.IsIncomplete())
    TellIncomplete();
  return S_OK;
}
