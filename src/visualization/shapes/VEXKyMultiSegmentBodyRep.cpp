/*
 * Builds child reps for the cells of the highest dimension that a body has: faces, else edges,
 * else vertices. Each change of body, mode or texts stores its arguments and runs CreateReps,
 * which throws the old children away and builds all anew. KeepSimple learns the number of pieces
 * before the children are made and may replace the mode that they then read. The body and the
 * texts are held by plain pointers and read again at each rebuild, so they must outlive later
 * changes.
 */
#include "VEXKyMultiSegmentBodyRep.h"

#include "VEXKy3DPointRep.h"
#include "VEXKyMultiArcCurveRep.h"
#include "VEXKyMultiPatchSurfaceRep.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

namespace {
enum SegmentMode { SegmentTexts = 0x80, WithOutlines = 0x200, OutlinesOnly = 0x400 };
constexpr std::size_t mostPieces = 500;
} // namespace

VEXKyMultiSegmentBodyRep::VEXKyMultiSegmentBodyRep(VEXBody* body, int mode, int build) : _body(body), _mode(mode) {
  SetInheritanceMode(Colour | Thickness);
  SetColor(VEXPalette::Red);
  if (build)
    CreateReps();
}

void VEXKyMultiSegmentBodyRep::Modify(VEXBody* body) {
  _body = body;
  CreateReps();
}

void VEXKyMultiSegmentBodyRep::SetMode(int mode) {
  _mode = mode;
  CreateReps();
}

void VEXKyMultiSegmentBodyRep::SetCustomTextRep(int shift, int index, VEXUnicodeString* text1, int position2,
                                                VEXUnicodeString* text2) {
  _shift = shift, _index = index, _text1 = text1, _position2 = position2, _text2 = text2;
  CreateReps();
}

void VEXKyMultiSegmentBodyRep::CreateReps() {
  // The loop ends only because Destroy takes a child out of its parent.
  while (GetNbChildren() > 0)
    GetChild(GetNbChildren() - 1)->Destroy();
  if (!_body)
    return;
  VEXListPtrVEXCell cells[3];
  for (int dimension = 0; dimension < 3; ++dimension)
    _body->GetAllCells(cells[dimension], dimension);
  if (cells[2].Size() > 0)
    AddFaces(cells[2]);
  else if (cells[1].Size() > 0)
    AddEdges(cells[1]);
  else
    AddVertices(cells[0]);
  PassColourOn();
}

// Replaces the whole mode, the bit for texts included, so it must run before a loop reads _mode;
// 500 pieces keep their mode, 501 lose it.
void VEXKyMultiSegmentBodyRep::KeepSimple(std::size_t pieces) {
  if (pieces > mostPieces)
    _mode = OutlinesOnly;
}

void VEXKyMultiSegmentBodyRep::AddFaces(const VEXListPtrVEXCell& faces) {
  KeepSimple(static_cast<std::size_t>(faces.Size()));
  for (VEXCell* cell : faces) {
    const auto* face = static_cast<VEXFace*>(cell);
    const auto* surface = dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
    if (!surface)
      continue;
    // The surface rep takes 0x400 as an order to build nothing before its next change, so that the
    // outline asked for below stands alone.
    auto* patches = new VEXKyMultiPatchSurfaceRep(surface, _mode);
    VEXSurLimits limits;
    if (_mode & (WithOutlines | OutlinesOnly) && VEXXHContext::Run([&] { face->GetLimits(limits); }))
      patches->DisplayUserSurfLimits(&limits, _mode & OutlinesOnly);
    if (_mode & SegmentTexts)
      patches->SetCustomTextRep(_shift, _index, _text1, _position2, _text2);
    AddChild(patches);
  }
}

void VEXKyMultiSegmentBodyRep::AddEdges(const VEXListPtrVEXCell& edges) {
  struct Piece {
    VEXCurve* curve;
    VEXEdge* edge;
  };
  std::vector<Piece> pieces;
  for (VEXCell* cell : edges) {
    auto* edge = static_cast<VEXEdge*>(cell);
    if (!edge->GetCurve())
      return;
    for (VEXCurve* curve = edge->GetCurve()->GetNext(); curve; curve = edge->GetCurve()->GetNext(curve))
      pieces.push_back({curve, edge});
  }
  KeepSimple(pieces.size());
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    auto* arcs = new VEXKyMultiArcCurveRep(nullptr, _mode);
    arcs->Modify(pieces[i].curve, pieces[i].edge);
    // The number counts pieces across the edges: if the first edge yields three and the second
    // two, 4 is the first piece of the second edge.
    if (_mode & SegmentTexts && (pieces.size() == 1 || _index == static_cast<int>(i) + 1))
      arcs->SetCustomTextRep(_shift, _index, _text1);
    AddChild(arcs);
  }
}

void VEXKyMultiSegmentBodyRep::AddVertices(const VEXListPtrVEXCell& vertices) {
  KeepSimple(static_cast<std::size_t>(vertices.Size()));
  for (VEXCell* vertex : vertices)
    AddChild(new VEXKy3DPointRep(static_cast<VEXVertex*>(vertex)->GetMathPoint(), VEXSymbolDetectedPoint, 5));
}
