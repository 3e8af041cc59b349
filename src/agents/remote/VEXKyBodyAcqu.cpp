#include "VEXKyBodyAcqu.h"

#include "VEXHybIntersect.h"
#include "VEXKySplitOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXXHContext.h"

VEXKyBodyAcqu::VEXKyBodyAcqu(VEXGeoFactory* factory, const VEXString& name)
    : VEXKyRemoteAcqu(factory, name, 1),
      _messageText(VEXMsgCatalog::BuildMessage("VEXKyBodyAcqu", "VEXKyBodyAcqu.Indication01.Message")) {
  SetOnTheFlyMode(0);
  SetAuthorizedRemoteModes(1);
  ForceDecodeOnMouseMove();
}

VEXKyBodyAcqu::~VEXKyBodyAcqu() { VEXKyBodyAcqu::ResetAll(); }

void VEXKyBodyAcqu::SetDimension(int dimension) {
  _dimension = dimension;
  SetDimensionAcquisition(dimension);
}

void VEXKyBodyAcqu::Reset() {
  VEXKyRemoteAcqu::Reset();
  EndPreview();
}

void VEXKyBodyAcqu::EndPreview() {
  if (std::exchange(_isPreviewed, false))
    ShowSolution();
}

VEXStatusChangeRC VEXKyBodyAcqu::Desactivate(VEXCommand* by, VEXNotification* notification) {
  EndPreview();
  return VEXKyRemoteAcqu::Desactivate(by, notification);
}

VEXStatusChangeRC VEXKyBodyAcqu::Cancel(VEXCommand* by, VEXNotification* notification) {
  RemoveSelections();
  return VEXKyRemoteAcqu::Cancel(by, notification);
}

void VEXKyBodyAcqu::ResetAll() {
  VEXKyRemoteAcqu::ResetAll();
  RemoveSelections();
}

void VEXKyBodyAcqu::RemoveSelections() {
  _isPreviewed = false;
  for (int i = 0; i < static_cast<int>(_selections.size()); ++i)
    RemoveASelection(i);
  _selections.clear();
  _count = 0;
  HideSolution();
}

// What a pick gives

int VEXKyBodyAcqu::FindASolution(VEX3DRep*& figure) {
  const VEXKyAutoDetectionOper* found = GetResult();
  if (!found)
    return 0;
  if (!found->HasASolution()) {
    _message.End();
    return 1;
  }
  if (_count && !((GetModifier() & VEXControl) && _dimension == 1))
    return 1;
  const VEXKyTopologicalContext context;
  Body element = TakeElement(context);
  if (!element)
    return 1;
  VEXMathPoint picked;
  found->GetPosition(picked, 3);
  if (GetProjectionSupport() && !BringOntoSupport(context, element, picked))
    return 1;
  Body chain;
  _numberOfMeetings = 0;
  if (_count) {
    VEXBody* wires[2] = {GetCurrentBody(), element};
    VEXMathPoint sides[2] = {_selections[static_cast<std::size_t>(_count - 1)].picked, picked};
    unsigned diagnostic;
    chain = context.Temporary(
        VEXKySplitOper(GetFactory(), context).TrimWires(wires, sides, _meetings, _numberOfMeetings, diagnostic));
    if (!chain)
      return 1;
  }
  if (GetMouseAction() == VEXKyActivated)
    Select(std::move(element), std::move(chain), picked);
  else
    figure = BuildAdditionnalRep(chain ? chain : element);
  return 0;
}

/// A copy of what was found: the original stays whole.
VEXKyBodyAcqu::Body VEXKyBodyAcqu::TakeElement(const VEXKyTopologicalContext& context) const {
  const VEXKyAutoDetectionOper& found = *GetResult();
  if (const VEXBody_var made = found.GetOnTheFlyBody())
    return context.Temporary(CreateCloneFromBody(made, nullptr));
  if (_dimension == 0) {
    const VEXVertex_var vertex = found.GetReferenceVertex() ? found.GetReferenceVertex() : found.GetRemoteVertex();
    return vertex ? MakePoint(context, vertex->GetMathPoint()) : Body();
  }
  const VEXEdge_var edge = found.GetReferenceEdge() ? found.GetReferenceEdge() : found.GetRemoteEdge();
  VEXBody* wire = nullptr;
  CreateBodyFromCell(GetFactory(), edge, 0, wire);
  const Body holder = context.Temporary(wire);
  return context.Temporary(wire ? CreateCloneFromBody(wire, nullptr) : nullptr);
}

VEXKyBodyAcqu::Body VEXKyBodyAcqu::MakePoint(const VEXKyTopologicalContext& context, const VEXMathPoint& at) const {
  const VEXTemporary<VEXPoint> point(GetFactory()->CreatePoint(at)); // the vertex keeps it
  return context.Temporary(CreateVertexFromPoint(point));
}

bool VEXKyBodyAcqu::BringOntoSupport(const VEXKyTopologicalContext& context, Body& element, VEXMathPoint& picked) {
  _isOnSupport = 0;
  VEXMathPoint crossing;
  _isCrossing = _dimension == 0 && _hasLabel && FindCrossing(context, crossing);
  if (_isCrossing) {
    element = MakePoint(context, crossing);
    GetResult()->GetPosition(_labelPoint, 1);
    return true;
  }
  int diagnostic = 0;
  element = context.Temporary(
      VEXKySplitOper(GetFactory(), context)
          .CreateProjectionBodyOnBody(GetProjectionSupport(), element, GetProjectionDirection(), picked, diagnostic));
  constexpr int liesThere = 2;
  _isOnSupport = diagnostic == liesThere && _count == 0;
  return element;
}

/// Where the picked element goes through the support, next to the mouse.
bool VEXKyBodyAcqu::FindCrossing(const VEXKyTopologicalContext& context, VEXMathPoint& crossing) const {
  const VEXBody_var picked = GetResult()->GetRemoteBody();
  if (!picked || picked == GetProjectionSupport() || !picked->GetDomain(1) ||
      picked->GetDomain(1)->GetNumberOfCells() != 1)
    return false;
  VEXMathPoint mouse;
  GetResult()->GetPosition(mouse, 1);
  double least = VEXMathInfinite;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXHybIntersect> intersect(
        VEXCreateTopIntersect(GetFactory(), context, GetProjectionSupport(), picked));
    intersect->Run();
    const Body common = context.Temporary(intersect->GetResult());
    for (int i = 1; common && i <= common->GetNumberOfDomains(); ++i)
      if (const auto* vertex = dynamic_cast<VEXVertex*>(common->GetDomain(i)->GetCell(1)))
        if (const double distance = vertex->GetMathPoint().DistanceTo(mouse); distance < least) {
          least = distance;
          crossing = vertex->GetMathPoint();
        }
  });
  return least < VEXMathInfinite;
}

// The selections

void VEXKyBodyAcqu::Select(Body element, Body chain, const VEXMathPoint& picked) {
  const auto index = static_cast<std::size_t>(_count);
  RemoveASelection(_count);
  if (index >= _selections.size())
    _selections.resize(index + 1);
  VEXBody* joined = chain ? chain.Keep() : CreateCloneFromBody(element, nullptr);
  _selections[index] = {element.Keep(), joined, picked};
  ++_count;
  ShowSolution();
}

void VEXKyBodyAcqu::RemoveASelection(int index) {
  if (index < 0 || index >= static_cast<int>(_selections.size()))
    return;
  Selection& gone = _selections[static_cast<std::size_t>(index)];
  EraseBody(gone.element);
  EraseBody(gone.chain);
  gone = {};
}

VEXBody* VEXKyBodyAcqu::GetCurrentBody() const {
  return _count ? static_cast<VEXBody*>(_selections[static_cast<std::size_t>(_count - 1)].chain) : nullptr;
}

void VEXKyBodyAcqu::UndoSelection() {
  if (!_count)
    return;
  --_count;
  ShowSolution();
}

void VEXKyBodyAcqu::RedoSelection() {
  if (_count >= static_cast<int>(_selections.size()))
    return;
  ++_count;
  ShowSolution();
}
