/*
 * Plots the lengths of given vectors over the way along their base points, and reports cursor
 * moves and closing to the father. Vectors count from 1 and samples from 0, so every passage
 * between the two shifts by one.
 */
#include "VEXKyDynDistanceDiagram2D.h"

namespace {

constexpr int NegativeSide = 2; // status of a vector

VEXMathPoint BaseOf(const VEXCldVectors_var& vectors, int i) {
  float base[3];
  vectors->GetBasePoint(i, base);
  return VEXMathPoint(VEXMathPointf(base));
}

VEXMathPoint EndOf(const VEXCldVectors_var& vectors, int i) {
  float end[3];
  vectors->GetEndPoint(i, end);
  return VEXMathPoint(VEXMathPointf(end));
}

} // namespace

VEXKyDynDistanceDiagram2D::VEXKyDynDistanceDiagram2D(VEXCommand* father)
    : VEXClass(father, "VEXKyDynDistanceDiagram2D") {
  CreateNew2DDiagram();
}

// Bases at 0, 2 and 5 on a line give samples at 0, 2 and 5. Samples are appended, but the vectors
// kept for the cursor are replaced by the latest ones.
void VEXKyDynDistanceDiagram2D::AddData(VEXCldVectors_var vectors) {
  _vectors = vectors;
  double way = 0;
  for (int i = 1; _vectors && i <= _vectors->GetNumberOfVectors(1); ++i) {
    const VEXMathPoint base = BaseOf(_vectors, i);
    if (i > 1)
      way += base.DistanceTo(BaseOf(_vectors, i - 1));
    const double distance = base.DistanceTo(EndOf(_vectors, i));
    _samples.Add(way, _vectors->GetStatus(i) == NegativeSide ? -distance : distance);
  }
}

HRESULT VEXKyDynDistanceDiagram2D::SetSpecSourceElements(const VEXListValVEXISpecObject_var& features) {
  _measured = features;
  return S_OK;
}

void VEXKyDynDistanceDiagram2D::CleanDependencies() {
  _samples.Clear();
  RemoveNew2DDiagram();
}

void VEXKyDynDistanceDiagram2D::SetCursorActivity(unsigned char on) {
  if (_diagram)
    _diagram->Active2DCursor(on);
}

void VEXKyDynDistanceDiagram2D::SetCursorPosition(int vector) {
  if (_vectors && vector <= _vectors->GetNumberOfVectors(1))
    PutCursorAt(vector - 1, [this](int sample) { return BaseOf(_vectors, sample + 1); });
}

void VEXKyDynDistanceDiagram2D::CallbackRunningPointFromDiagram(VEXCommand*, VEXNotification* event, void*) {
  auto* moved = dynamic_cast<VEXKy2DDiagramRunningPointNotification*>(event);
  if (!moved || !_samples.GetSize())
    return;
  const int sample = _samples.FindNear(moved->GetXValue(), true);
  // The number is written into the event before it is passed on: sample 0 becomes vector 1, and
  // none stays -1.
  moved->SetIndexValue(sample < 0 ? -1 : sample + 1);
  SendNotification(GetFather(), moved);
}

void VEXKyDynDistanceDiagram2D::CBCloseDiagram(VEXCommand*, VEXNotification* event, void*) {
  // The father hears of it first and may end the diagram in answer.
  SendNotification(GetFather(), event);
  ShowNew2DDiagram(false); // unless the father has ended it
}
