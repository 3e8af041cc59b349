#pragma once

#include <gtest/gtest.h>

#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXError.h"
#include "VEXIDescendants.h"
#include "VEXKyCPServices.h"
#include "VEXKyModelServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXKyTransitionNotification.h"

inline std::string InOrder(std::initializer_list<std::string> told) { // a sum may be made in any order
  std::string all;
  for (const std::string& each : told)
    all += each;
  return all;
}

/// Tells what it hears: the state, what is selected there, and why.
struct Picking : VEXKySelectionBaseStateCommand {
  using Command = VEXKySelectionBaseStateCommand;
  using Features = VEXListValVEXISpecObject_var;

  explicit Picking(unsigned flags = 0, std::uint64_t behaviour = 0) : Command("Picking", behaviour, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel | flags;
    _panel = new VEXDlgDialog(nullptr, "Panel", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    InitCommand();
  }
  void BuildGraph() override {
    CreateSelectionStates(2, nullptr);
    Command::BuildGraph();
  }
  HRESULT GetSelectionType(short state, VEXListValVEXString& types) override {
    types.Append(state == 1 ? "VEXIMfMonoDimResult" : "VEXIMfBiDimResult");
    return S_OK;
  }
  unsigned char IsTransitionOK(short, short) override { return mayLeave; }
  unsigned char IsFeatureToBeApproximated(const VEXISpecObject_var&) override { return Fail("choice") == S_OK; }
  void OkModification() override {
    Fail("ok");
    Command::OkModification();
  }
  HRESULT FeatureSelected(const Features& features, const Features& supports) override {
    EXPECT_EQ(features.Size(), supports.Size());
    int state = 0;
    GetPseudoState(state);
    told += std::to_string(state) + letters(features) + (IsFeatureSelectedCalledFromUndoRedo() ? "* " : " ");
    return Fail("selected");
  }
  HRESULT StateChanged(short state) override {
    told += "to" + std::to_string(state) + (IsStateChangedFromUndo() ? "u " : IsStateChangedFromRedo() ? "r " : " ");
    return Fail("state");
  }
  std::function<std::string(const Features&)> letters;
  std::string told;
  bool mayLeave = true;
  const char* failing = ""; // the next time

private:
  void RetrieveSubElements() override { Fail("conversion"); }
  HRESULT Fail(const char* where) {
    if (std::string_view(where) == failing) {
      failing = "";
      throw VEXError("No sweep along this one");
    }
    return S_OK;
  }
};

/// Curves a to c at y = 0, 10, 20, of which c is a line and no spline, and the sheet s below them.
struct SelectionCommandTest : testing::Test {
  using Features = VEXListValVEXISpecObject_var;

  SelectionCommandTest() {
    for (const double y : {0.0, 10.0})
      elements.push_back(hand.AddCurve({{0, y, 0}, {5, y + 1, 0}, {10, y, 0}}));
    VEXLine* line = hand.Factory()->CreateLine(VEXMathPoint(0, 20, 0), VEXMathPoint(10, 20, 0));
    line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(10)));
    elements.push_back(hand.Add(line));
    elements.push_back(hand.AddSurface(Net(-20)));
    hand.Scale(0.1);
    hand.Centre({5, 0, 0});
  }
  static VEXMathGridOfPoints Net(double y) { // of a square
    VEXMathGridOfPoints poles(2, 2);
    for (int n = 0; n < 4; ++n)
      poles.SetPoint(n / 2, n % 2, {10.0 * (n / 2), y + 10.0 * (n % 2), 0});
    return poles;
  }
  template <class Started = Picking, class... Arguments> void Start(Arguments... arguments) {
    command = new Started(arguments...);
    command->letters = [this](const Features& features) { return Letters(features); };
    hand.Start(command);
  }
  std::string Letters(const Features& features) const { // n: a new one
    std::string letters;
    for (const VEXISpecObject_var& one : features) {
      const auto found = std::ranges::find(elements, one);
      letters += found == elements.end() ? 'n' : "abcst"[found - elements.begin()];
    }
    return letters;
  }
  std::string Told() { return std::exchange(command->told, ""); }
  std::string Pick(char letter, VEXKeys keys = VEXNoKey) { // . is the background
    const VEXMathPoint spots[] = {{5, 0.5, 0}, {5, 10.5, 0}, {5, 20, 0}, {5, -15, 0}, {5, 5, 0}};
    hand.Click(spots[std::string("abcs.").find(letter)], keys);
    return Told();
  }
  std::string Undo() { return hand.Undo(), Told(); }
  std::string Redo() { return hand.Redo(), Told(); }
  template <class Notification> std::string Send(const std::function<void(Notification&)>& fill = {}) {
    const auto notification = VEXVar<Notification>::Take(new Notification);
    if (fill)
      fill(*notification);
    VEXCommand field(command, "Field"); // somewhere in the panel
    field.SendNotification(command, notification);
    return Told();
  }
  std::string AskFor(int state) {
    return Send<VEXKyTransitionNotification>([state](auto& wish) { wish.SetValue(state); });
  }
  Features Selected() const {
    Features selected;
    for (const VEXPathElement_var& path : hand.Editor()->GetCSO()->GetElements())
      selected.Append(GetFeature(path));
    return selected;
  }
  static double HeightOf(const VEXISpecObject_var& curve) {
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(curve, poles, 1, 0);
    return poles(0, 0).z;
  }
  static void Raise(const VEXISpecObject_var& curve, double height) {
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(curve, poles, 1, 0);
    for (int i = 0; i < poles.GetNbRows(); ++i)
      poles(i, 0).z += height;
    const VEXKnotVector arc(poles.GetNbRows() - 1);
    VEXKyCPServices::ModifyGeometry(curve, poles, &arc, nullptr, 0, nullptr, 1, 0);
  }
  int CountElements() { return VEXIDescendants_var(hand.Document()->GetPart())->GetNumberOfChildren(); }

  VEXDriver hand;
  std::vector<VEXISpecObject_var> elements;
  Picking* command = nullptr;
};
