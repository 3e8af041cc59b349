// Two sheets that meet are edited as one: a common line of their control points is dragged, the others follow by the
// law that the panel has; another law bends the same drag anew, and one step back undoes it all.

#include <cmath>
#include <optional>
#include <string>

#include "ControlPointWriter.h"
#include "VEXDriver.h"
#include "VEXFrmDialog.h"
#include "VEXWitness.h"

namespace {

constexpr int Rows = 7, Columns = 5;
constexpr double Step = 15; // millimetres between control points

VEXMathGridOfPoints Sheet(int firstRow) {
  VEXMathGridOfPoints poles(Rows, Columns);
  for (int i = 0; i < Rows; ++i)
    for (int j = 0; j < Columns; ++j)
      poles.SetPoint(i, j, {Step * (firstRow + i), Step * j, 6 * std::sin(j * 0.8)});
  return poles;
}

/// The command in whose panel the set stands.
class EditingCommand : public VEXWitness {
public:
  explicit EditingCommand(const VEXListValVEXISpecObject_var& features) {
    auto* panel = new VEXFrmDialog(nullptr, "Control Points", VEXDlgDiaOK | VEXDlgDiaCancel);
    panel->SetFather(this);
    panel->SetTitle("Control Points");
    _points = new VEXKySetOfCPs(this, panel, 1, 1, 1, 0, 0, 0);
    _writer.emplace(*_points);
    Then([this](VEXCommand*, VEXNotification* event) { _writer->Hear(event); });
    _points->SetSelection(features);
    panel->SetVisibility(VEXDlgShow);
  }

private:
  VEXKySetOfCPs* _points;
  std::optional<ControlPointWriter> _writer;
};

} // namespace

int main(int argc, char** argv) {
  const std::string pictures = (argc > 1 ? argv[1] : ".") + std::string("/joined_sheets_");
  VEXDriver driver(1000, 640);
  VEXListValVEXISpecObject_var sheets;
  sheets.Append(driver.AddSurface(Sheet(0), 3, 3));
  sheets.Append(driver.AddSurface(Sheet(Rows - 1), 3, 3));
  driver.Look({-0.45, 0.75, -0.5}, {0, 0, 1});
  driver.Scale(0.23); // with room for the labels

  EditingCommand command(sheets);
  driver.Push("SelectAllButton");
  driver.Push("FilterMeshButton");
  driver.Push("GlobalButton");
  driver.Push("LinkButton"); // the law across decides alone
  driver.Push("CrossLinearLawButton");
  driver.Save(pictures + "1_before.svg");

  const VEXMathPoint onCommonLine = Sheet(0)(Rows - 1, 2);
  driver.Move(onCommonLine);
  driver.Drag(onCommonLine, onCommonLine + VEXMathVector(0, 0, 40));
  driver.Save(pictures + "2_dragged.svg");
  driver.Push("CrossConcavLawButton");
  driver.Save(pictures + "3_another_law.svg");
  driver.Undo(2);
  driver.Save(pictures + "4_undone.svg");
}
