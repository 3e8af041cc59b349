/*
 * Stands a text at the middle face or edge of a body and turns a click on it or a choice in its
 * menu into one notification for the father. The constructor makes the text, hidden until the
 * father shows it. Without a place or a current editor _text stays null, and the setters then do
 * nothing.
 */
#include "VEXKyApproxManagerVisu.h"

#include "VEXFrmEditor.h"
#include "VEXKy3DTextOption.h"
#include "VEXKyElementCells.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"
#include "VEXVueNotification.h"

namespace {

/// On the middle one of its faces or, without any, of its edges.
std::optional<VEXMathPoint> FindAnchor(const VEXBody* body) {
  // The list counts from 1, so five cells give the third and four give the second.
  const VEXListPtrVEXCell cells = VEXKyFacesOrEdges(body);
  VEXCell* middle = cells[(cells.Size() + 1) / 2];
  return VEXKyPlaceOn(middle, middle && middle->GetDimension() == 2 ? 1 / 2.0 : 1 / 3.0);
}

} // namespace

VEXUnicodeString VEXKyApproxManagerVisu::Read(const char* key, const char* usual) {
  return VEXMsgCatalog::BuildMessage("VEXKyApproxManagerVisu", VEXString("VEXKyApproxManagerVisu.") + key, usual);
}

VEXKyApproxManagerVisu::VEXKyApproxManagerVisu(VEXCommand* father, VEXBody* body)
    : VEXClass(father, "VEXKyApproxManagerVisu"), _body(body) {
  CreateVisu();
}

VEXKyApproxManagerVisu::~VEXKyApproxManagerVisu() { CleanDependencies(); }

void VEXKyApproxManagerVisu::CleanDependencies() {
  RemoveVisu();
  _body = nullptr;
}

void VEXKyApproxManagerVisu::RemoveVisu() {
  // _text is emptied first, so a second call, such as the destructor's after CleanDependencies,
  // finds nothing to do. The destruction is delayed because the request can come from a callback
  // of the text itself.
  const auto text = std::exchange(_text, nullptr);
  if (!text)
    return;
  text->CleanDependencies();
  text->RequestDelayedDestruction();
}

void VEXKyApproxManagerVisu::CreateVisu() {
  const std::optional<VEXMathPoint> anchor = FindAnchor(_body);
  if (!anchor || !VEXFrmEditor::GetCurrentEditor())
    return;
  const VEXUnicodeString item = Read("Edit.Message", "__ Edit : ");
  // Has to be set before the first SetShortText, which falls back on it.
  _usualText = Read(IsANupbsBody(_body, 1) ? "Segmentation.Message" : "Approx.Message", " ");
  _text = new VEXKy3DTextOption(this, *anchor, 1, &item, 1, 0, 0, VEXMiddleCenter, 1, 0);
  AddAnalyseNotificationCB(_text, _text->GetItemSelectedNotification(), &VEXKyApproxManagerVisu::TextOptionModified);
  AddAnalyseNotificationCB(_text, VEXEdit::ClassName(), &VEXKyApproxManagerVisu::TextOptionModified);
  SetTextColor(VEXPalette::Green);
  SetShortText("");
  SetVisibility(VEXKyApproxManager::Hidden);
}

void VEXKyApproxManagerVisu::SetShortText(const VEXUnicodeString& text) {
  if (_text)
    _text->SetShortText(1, text.IsEmpty() ? &_usualText : &text, 1);
}

void VEXKyApproxManagerVisu::SetTextColor(unsigned int colour) {
  if (_text)
    _text->SetColor(colour);
}

void VEXKyApproxManagerVisu::SetVisibility(VEXKyApproxManager::VEXKyShowMode mode) {
  // The modes below Hidden all count as visible here.
  if (_text)
    _text->SetVisibility(mode < VEXKyApproxManager::Hidden, 1);
}

void VEXKyApproxManagerVisu::TextOptionModified(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _edited);
}
