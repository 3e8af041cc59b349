/*
 * Measures the greatest deviation between two bodies and shows it as a line in the viewer. The
 * setters only store what to compare; the getters go through Read, which measures again if
 * something has changed since the last time. Show and Hide set a flag and redraw with the result
 * at hand, so after Show the line appears once a getter has measured.
 */
#include "VEX3DLineRep.h"
#include "VEXBodyDeviation.h"
#include "VEXFrmEditor.h"
#include "VEXIKyInteractiveComponentFactory.h"
#include "VEXKy3DISO.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

namespace {

class MaxDeviationOp : public VEXClass<MaxDeviationOp, VEXIKyMaxDeviationOp> {
public:
  // The viewer's set would otherwise go on showing the line after the operator is gone.
  ~MaxDeviationOp() override { Hide(); }
  HRESULT SetReference(VEXBody* body) override { return _reference = body, S_OK; }
  HRESULT SetCurrent(VEXBody* body) override { return _current = body, S_OK; }
  HRESULT SetQuality(int quality, int) override { return _density = quality >= 3 ? 30 : 10, S_OK; }
  HRESULT Show(int, int, int) override {
    _isShown = true;
    Draw();
    return S_OK;
  }
  HRESULT Hide() override {
    _isShown = false;
    Draw();
    return S_OK;
  }

  HRESULT GetMaximum(double& maximum) override {
    return Read([&] { maximum = _result->distance; });
  }
  HRESULT GetMaximumPosition(VEXMathPoint& position) override {
    return Read([&] { position = _result->point; });
  }
  HRESULT GetMaximumDirections(VEXMathDirection& first, VEXMathDirection& second) override {
    return Read([&] {
      first = VEXMathDirection(_result->point - _result->foot);
      // The second direction is square to the first. If the first runs along X, the product with X
      // vanishes and Y is used instead: (1, 0, 0) ^ (0, 1, 0) gives (0, 0, 1).
      const VEXMathVector across = first ^ VEXMathVector(1, 0, 0);
      second = VEXMathDirection(across.Norm() > 1e-6 ? across : first ^ VEXMathVector(0, 1, 0));
    });
  }

private:
  // Everything the result depends on. The change counts are needed because a body edited in place
  // is still the same pointer.
  struct Question {
    VEXBody_var reference, current;
    std::uint64_t referenceAt = 0, currentAt = 0; // change counts
    int density = 0;
    bool operator==(const Question&) const = default;
  };

  template <class F> HRESULT Read(F read) {
    Measure();
    if (!_result)
      return E_FAIL;
    read();
    return S_OK;
  }
  void Measure();
  void Draw();

  VEXBody_var _reference, _current;
  int _density = 10;
  Question _asked; // last
  std::optional<VEXBodyDeviation> _result;
  bool _isShown = false;
  VEXISO_var _set; // where the line is shown
  VEXKy3DISO_var _line;
};

void MaxDeviationOp::Measure() {
  // Stays empty while a body is missing. That equals the initial _asked, so nothing happens at
  // first; if a body is taken away later, the old result and its line go.
  Question question;
  if (_reference && _current)
    question = {_reference, _current, _reference->GetChangeCount(), _current->GetChangeCount(), _density};
  if (question == _asked)
    return;
  // Noted before measuring, so a measurement that fails isn't tried again at each call until a
  // body or the density changes.
  _asked = question;
  _result.reset();
  if (_reference && _current)
    VEXXHContext::Run([&] { _result = VEXFindDeviation(_current, _reference, _density); });
  Draw();
}

void MaxDeviationOp::Draw() {
  // The line is taken out of the set it was added to, since the current editor may be another one
  // by now.
  if (_set && _line)
    _set->RemoveElement(_line);
  _line = nullptr;
  const VEXFrmEditor* editor = _isShown && _result ? VEXFrmEditor::GetCurrentEditor() : nullptr;
  if (!editor)
    return;
  auto* line = new VEX3DLineRep(VEXMathPointf(_result->foot), VEXMathPointf(_result->point));
  line->SetColor(VEXPalette::Crimson);
  line->SetPickMode(1);
  line->SetMatrix(VEX4x4Matrix(editor->GetModelTransformation()));
  _line = VEXKy3DISO_var::Take(new VEXKy3DISO(line));
  _set = editor->GetISO();
  _set->AddElement(_line);
}

class InteractiveComponentFactory : public VEXClass<InteractiveComponentFactory, VEXIKyInteractiveComponentFactory> {
public:
  VEXIKyMaxDeviationOp* CreateMaxDeviationOp(VEXGeoFactory*) override { return new MaxDeviationOp; }
};

} // namespace

VEXIKyInteractiveComponentFactory* VEXCreateKyInteractiveComponentFactory() { return new InteractiveComponentFactory; }
