/*
 * Splits a body into new bodies, one for each domain in mode 1 and one for each piece otherwise.
 * Run fills the list of bodies and the list of failed pieces, and GetResult hands both over. Until
 * then the operator owns the bodies: a second Run or the destructor removes them from the factory.
 */
#include "VEXKyDeassembleBodyOper.h"

#include "VEXKyCellExtraction.h"
#include "VEXKyJournalServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

/// Tells a progress task of each whole per cent.
class Progress {
public:
  Progress(VEXIProgressTaskUI* task, int steps) : _task(task), _last(std::max(steps - 1, 0)) {
    if (_task)
      _task->SetRange(0, _last);
  }
  void Step() {
    // Reports only when the whole per cent changes. With _last = 200, step 1 stays at 0 and is
    // silent, step 2 reaches 1 and is shown.
    if (_task && _last > 0 && 100 * _step / _last != 100 * (_step - 1) / _last)
      _task->SetPosition(_step);
    ++_step;
  }

private:
  VEXIProgressTaskUI* _task;
  int _last, _step = 0;
};

class VEXKyDeassembleBodyOperImpl : public VEXKyDeassembleBodyOper {
public:
  using VEXKyDeassembleBodyOper::VEXKyDeassembleBodyOper;
  ~VEXKyDeassembleBodyOperImpl() override { RemoveUntaken(); }

  void SetBody(VEXBody* body) override { _body = body; }
  void SetMode(unsigned char mode) override { _mode = mode; }
  void SetProgressTask(VEXIProgressTaskUI* task) override { _task = task; }
  int Run() override;
  HRESULT GetResult(VEXListPtrVEXBody& bodies, VEXListPtrVEXGeometry* failed) override;

private:
  void TakeDomains();
  void TakeCells(int level);
  void RemoveUntaken();

  VEXBody_var _body;
  unsigned char _mode = 0;
  VEXIProgressTaskUI* _task = nullptr;
  bool _taken = false;
  std::vector<VEXBody_var> _bodies;
  VEXListPtrVEXGeometry _failed;
};

// Once GetResult has handed the bodies over, they are only forgotten here, not removed.
void VEXKyDeassembleBodyOperImpl::RemoveUntaken() {
  VEXTopologicalOperator remove(GetFactory(), GetTopData());
  for (VEXBody* body : _bodies)
    if (!_taken)
      remove.RemoveBody(body);
  _bodies.clear();
}

int VEXKyDeassembleBodyOperImpl::Run() {
  RemoveUntaken();
  _taken = false;
  _failed.RemoveAll();
  if (!_body)
    return 0;
  if (_mode == 1)
    TakeDomains();
  else
    TakeCells(VEXKyGetLevel(GetTopData()->GetSoftwareConfiguration(), ModifDeassembleBody));
  // Judges failures alone: a body without pieces gives 1 here, yet E_FAIL from GetResult.
  return _failed.Size() == 0;
}

void VEXKyDeassembleBodyOperImpl::TakeDomains() {
  Progress progress(_task, _body->GetNumberOfDomains());
  for (int i = 1; i <= _body->GetNumberOfDomains(); ++i) {
    VEXBody* made = GetFactory()->CreateBody(1, "Unknown");
    made->AddDomain(_body->GetDomain(i), 3);
    _bodies.emplace_back(made);
    progress.Step();
  }
}

void VEXKyDeassembleBodyOperImpl::TakeCells(int level) {
  const std::vector<VEXCell*> pieces = VEXKyGetPieces(_body);
  Progress progress(_task, static_cast<int>(pieces.size()));
  for (VEXCell* piece : pieces) {
    VEXBody* made = nullptr;
    VEXXHContext::Run([&] {
      // The orders must enter the journal before the piece is extracted.
      if (level >= 1 && piece->GetDimension() > 0)
        VEXKyJournalServices().InsertBoundedCellsOrders(GetTopData()->GetJournal(), piece, _body);
      made = VEXKyExtractPiece(GetFactory(), GetTopData(), piece);
    });
    // An error inside the guarded call leaves made null, so the piece is listed as failed and the
    // loop goes on.
    if (made)
      _bodies.emplace_back(made);
    else
      _failed.Append(piece);
    progress.Step();
  }
}

HRESULT VEXKyDeassembleBodyOperImpl::GetResult(VEXListPtrVEXBody& bodies, VEXListPtrVEXGeometry* failed) {
  _taken = true;
  bodies.RemoveAll();
  for (VEXBody* body : _bodies)
    bodies.Append(body);
  // Without failures the caller's list keeps its old content.
  if (failed && _failed.Size() > 0)
    *failed = _failed;
  return bodies.Size() > 0 ? S_OK : E_FAIL;
}

} // namespace

// The caller owns the operator. A null body is accepted here, and Run then answers 0.
VEXKyDeassembleBodyOper* VEXCreateTopKyDeassembleBodyOper(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                          unsigned char mode, VEXIProgressTaskUI* task) {
  if (!factory || !data)
    return nullptr;
  auto made = std::make_unique<VEXKyDeassembleBodyOperImpl>(factory, data);
  made->SetBody(body);
  made->SetMode(mode);
  made->SetProgressTask(task);
  return made.release();
}
