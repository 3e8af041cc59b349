/*
 * Lays out a dialog from a first frame, further analysis frames and up to two switches. The first
 * frame fills the dialog while it is alone; with a further one, all move to the pages of a tab
 * container. AddFrame and RemoveFrame change only the list, so UpdateDialogBox must follow to
 * renew the layout. A change on a button or menu item ends in one callback, which stores the state
 * and notifies the father.
 */
#include "VEXKyBaseDialog.h"

#include "VEXCleaner.h"
#include "VEXDlgCheckItem.h"
#include "VEXDlgContextualMenu.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr const char* catalogue = "VEXKyBaseDialog";
constexpr const char* names[] = {"PorcupineCurvature", "CurveConnectChecker"}; // by analysis, from 1

void Fill(VEXDialog* parent, VEXDialog* content) {
  parent->SetGridRowResizable(0);
  parent->SetGridColumnResizable(0);
  content->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
}

} // namespace

VEXKyBaseDialog::VEXKyBaseDialog(VEXDialog* parent, const VEXString& name, VEXDlgFrame* firstFrame, int offered)
    : VEXClass(parent, name, 0x1440C01), _valueChanged(new VEXKyBaseDialogNotification), _firstFrame(firstFrame) {
  BuildSwitches(offered);
  // Comes after BuildSwitches because it places the switch frame. There are no further frames yet,
  // so -1 selects nothing.
  UpdateDialogBox(-1);
}

// The notification may still be on its way when the dialog ends, so its deletion waits for the end
// of the transaction.
VEXKyBaseDialog::~VEXKyBaseDialog() { VEXCleaner::DeleteOnTransactionEnd(_valueChanged); }

void VEXKyBaseDialog::BuildSwitches(int offered) {
  _switchFrame = new VEXDlgFrame(this, "AnalysisOnAnalysis", 1);
  // Each value is a bit of offered and, less 1, also an index into names and a grid column. That
  // works for 1 and 2; a third bit, 4, would reach past the names.
  for (const int analysis : {Porcupine, Connection}) {
    if (!(offered & analysis))
      continue;
    auto* button = new VEXDlgCheckButton(_switchFrame, names[analysis - 1]);
    button->SetGridConstraints(0, analysis - 1, 1, 1, VEXFillsCell);
    AddAnalyseNotificationCB(button, button->GetChkBModifyNotification(), &VEXKyBaseDialog::AnalysisOnAnalysisCB,
                             VEXDataOfInt(analysis));
    SwitchOf(analysis).button = button;
  }
}

HRESULT VEXKyBaseDialog::AddFrame(VEXDlgFrame* frame, int analysis) {
  if (frame)
    _further.push_back({frame, analysis});
  return S_OK;
}

HRESULT VEXKyBaseDialog::RemoveFrame(VEXDlgFrame* frame) {
  const auto known =
      std::find_if(_further.begin(), _further.end(), [frame](const Further& it) { return it.frame == frame; });
  // A frame that was never added is no error.
  if (known == _further.end())
    return S_OK;
  frame->SetParent(nullptr); // its page ends with all that is on it
  _further.erase(known);
  return S_OK;
}

HRESULT VEXKyBaseDialog::UpdateDialogBox(int selected) {
  // Frames that are about to end are forgotten before anything is placed, as they must not be
  // given a new parent.
  if (_firstFrame && _firstFrame->IsEnding())
    _firstFrame = nullptr;
  std::erase_if(_further, [](const Further& it) { return it.frame->IsEnding(); });
  // The member is cleared here because no new container is made when only the first frame is left.
  VEXDlgTabContainer* const former = std::exchange(_container, nullptr);
  if (_further.empty() && _firstFrame) {
    _firstFrame->SetParent(this);
    Fill(this, _firstFrame);
  } else if (!_further.empty())
    PlaceOnTabs(selected);
  if (former) // once nothing is left on its pages
    former->RequestDelayedDestruction();
  _switchFrame->SetGridConstraints(1, 0, 1, 1, VEXFillsCell);
  _switchFrame->SetGridRowResizable(0);
  return S_OK;
}

void VEXKyBaseDialog::PlaceOnTabs(int selected) {
  _container = new VEXDlgTabContainer(this, "Container");
  Fill(this, _container);
  // This page is made even if the first frame has ended, and is then empty.
  VEXDlgTabPage* const planes = AddPage("CuttingPlanesPage", _firstFrame);
  std::vector<VEXDlgTabPage*> pages;
  VEXDlgTabPage* wanted = nullptr;
  for (const auto& [frame, analysis] : _further) {
    pages.push_back(AddPage(analysis & Porcupine ? "PorcupineCurvaturePage" : "CurveCCKPage", frame));
    if (analysis == selected && !wanted)
      wanted = pages.back();
  }
  // Without a page for the selected analysis, a positive value takes the first further page, 0 the
  // cutting planes and a negative value the page added last. The list is not empty here, since
  // tabs are used only when there are further frames.
  if (!wanted)
    wanted = selected > 0 ? pages.front() : selected == 0 ? planes : pages.back();
  _container->SetSelectedPage(wanted, 0);
}

VEXDlgTabPage* VEXKyBaseDialog::AddPage(const char* name, VEXDlgFrame* content) {
  auto* page = new VEXDlgTabPage(_container, name, 1);
  if (content) {
    content->SetParent(page);
    Fill(page, content);
  }
  return page;
}

// Only the value 1 means on. The state is kept even for an analysis that has no button.
HRESULT VEXKyBaseDialog::SetParameters(const unsigned char& porcupine, const unsigned char& connection) {
  SwitchOf(Porcupine).isOn = porcupine == 1;
  SwitchOf(Connection).isOn = connection == 1;
  for (const Switch& each : _switches)
    if (each.button)
      each.button->SetState(each.isOn ? VEXDlgCheck : VEXDlgUncheck, 0);
  return S_OK;
}

// Level 0 is this class's own catalogue; higher levels go to the base class one lower, so 1
// arrives there as 0.
const char* VEXKyBaseDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : catalogue;
}

void VEXKyBaseDialog::AnalysisCtxMenuCB(VEXCommand* command, VEXNotification*, void*) {
  auto* menu = dynamic_cast<VEXDlgContextualMenu*>(command);
  if (!menu)
    return;
  for (const int analysis : {Porcupine, Connection}) {
    const Switch& known = SwitchOf(analysis);
    if (!known.button)
      continue;
    // For the first analysis the title is looked up under
    // AnalysisOnAnalysisCtxMenu.PorcupineCurvature.Title.
    const VEXString name = names[analysis - 1], key = VEXString("AnalysisOnAnalysisCtxMenu.") + name;
    auto* item = new VEXDlgCheckItem(menu, name);
    item->SetFather(this);
    item->SetTitle(VEXMsgCatalog::BuildMessage(catalogue, key + ".Title"));
    item->SetIconName(VEXMsgCatalog::BuildMessage(catalogue, key + ".Icon").ConvertToChar());
    item->SetState(known.isOn ? VEXDlgCheck : VEXDlgUncheck, 0);
    AddAnalyseNotificationCB(item, item->GetMenuIModifyNotification(), &VEXKyBaseDialog::AnalysisOnAnalysisCB,
                             VEXDataOfInt(analysis));
  }
}

void VEXKyBaseDialog::AnalysisOnAnalysisCB(VEXCommand* changed, VEXNotification*, void* analysis) {
  // Buttons and menu items share this callback, so at most one of the two casts succeeds.
  const auto* button = dynamic_cast<VEXDlgCheckButton*>(changed);
  const auto* item = dynamic_cast<VEXDlgCheckItem*>(changed);
  const int which = VEXIntOfData(analysis);
  if ((!button && !item) || (which != Porcupine && which != Connection))
    return;
  Switch& known = SwitchOf(which);
  known.isOn = (button ? button->GetState() : item->GetState()) == VEXDlgCheck;
  // After a change in the menu the button has to follow, while menu items take their state from
  // the switch whenever they are built.
  if (known.button)
    known.button->SetState(known.isOn ? VEXDlgCheck : VEXDlgUncheck, 0);
  // One object serves for all changes, so a receiver must read it at once: the next change
  // overwrites it.
  _valueChanged->SetDlgObjectName(which);
  _valueChanged->SetValue(known.isOn);
  SendNotification(GetFather(), _valueChanged);
}
