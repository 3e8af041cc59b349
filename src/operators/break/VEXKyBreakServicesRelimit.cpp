/*
 * Makes new bodies from a single face or a single edge. An edge goes straight to a new curve and
 * edge; a face is first converted if its surface isn't a NURBS surface, then passed to FaceCut,
 * which makes the body and reports on it. The method for several bodies calls the one for a single
 * body in turn and keeps the list of pieces level with the results.
 */
#include <algorithm>

#include "VEXCellHistory.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXKyBodyTools.h"
#include "VEXKyFaceCut.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

HRESULT VEXKyBreakServices::ConvertToNurbsBody(VEXGeoFactory*& factory, VEXTopData*& data, VEXBody*& body,
                                               VEXBody*& converted) {
  converted = nullptr;
  // A surface that is NURBS already counts as a failure here, so the caller must test for it
  // before.
  if (!factory || !body || GetCells(body, 2).Size() != 1 || dynamic_cast<VEXNurbsSurface*>(GetSurfaceFromBody(body)))
    return E_FAIL;
  int report = 0;
  VEXKySegmentationOper conversion(factory, body, nullptr, report, data);
  conversion.Run();
  converted = conversion.GetResult();
  return converted ? S_OK : E_FAIL;
}

/// On the part of its curve that it covers.
VEXBody* VEXKyBreakServices::BreakEdge(VEXGeoFactory* factory, VEXTopData* data, VEXEdge* edge) {
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  // An edge on any other kind of curve yields nothing, as no conversion is tried for it.
  if (!dynamic_cast<VEXNurbsCurve*>(curve) || !GetLimitsOfEdge(edge, curve, start, end))
    return nullptr;
  const VEXCrvLimits part(std::min(start, end), std::max(start, end));
  VEXBody* made = nullptr;
  VEXXHContext::Run([&] {
    // A basic edge uses its curve as it is. For others the converted curve covers just the part
    // between the edge's limits, so the new edge needs no limits of its own.
    const VEXTemporary<VEXCurve> own(
        IsABasicEdge(edge)
            ? nullptr
            : VEXFrFNurbsMultiForm(data->GetSoftwareConfiguration(), curve, &part).ConvertToNurbsCurve(factory));
    VEXEdge* newEdge = nullptr;
    made = CreateEdgeFromCurve(factory, own ? static_cast<VEXCurve*>(own) : curve, newEdge, nullptr, data);
    if (!made || !data->GetJournal())
      return;
    VEXCellHistory history;
    history.Note(VEXHDKJournal::Modification, edge, newEdge);
    history.NoteBorders({newEdge});
    history.Write(data->GetJournal());
  });
  return made;
}

int VEXKyBreakServices::BreakBody(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body, int orderU, int orderV,
                                  VEXBody*& made, unsigned char computeDeviation, double& deviation,
                                  VEXMathPoint& deviationPoint, unsigned char keepOwnOrders) {
  made = nullptr;
  // For a single edge it stays 0, since nothing is measured on that way.
  deviation = 0;
  if (!factory || !data || !body)
    return 0;
  const VEXListPtrVEXCell faces = GetCells(body, 2), edges = GetCells(body, 1);
  if (faces.Size() == 0 && edges.Size() == 1)
    made = BreakEdge(factory, data, static_cast<VEXEdge*>(edges[1]));
  if (faces.Size() != 1)
    return made != nullptr;
  VEXXHContext::Run([&] {
    auto *given = const_cast<VEXBody*>(body), *converted = given;
    if (!dynamic_cast<VEXNurbsSurface*>(static_cast<VEXFace*>(faces[1])->GetSurface()) &&
        ConvertToNurbsBody(factory, data, given, converted) != S_OK)
      return;
    // The temporary holds nothing when no conversion took place, as the body is then the caller's
    // and must outlive this call.
    const VEXTemporary<VEXBody> temporary(converted == given ? nullptr : converted, 1, data->GetJournal());
    FaceCut cut(factory, data, converted, static_cast<VEXFace*>(GetCells(converted, 2)[1]));
    made = cut.Run(orderU, orderV, keepOwnOrders != 0);
    if (made)
      cut.Report(made, computeDeviation != 0, deviation, deviationPoint);
  });
  return made != nullptr;
}

int VEXKyBreakServices::RelimitBodiesGeometry(VEXGeoFactory* factory, VEXTopData* data, const VEXListPtrVEXBody& bodies,
                                              int orderU, int orderV, VEXListPtrVEXBody& made,
                                              unsigned char computeDeviation, double& deviation,
                                              VEXMathPoint& deviationPoint, unsigned char keepOwnOrders,
                                              VEXListPtrVEXPieceToKeep** pieces) {
  VEXListPtrVEXPieceToKeep* kept = pieces ? *pieces : nullptr;
  // It moves on only after a success, because removing a record shifts the later ones down. If the
  // second of three bodies fails, its record is deleted, the third one's moves to place 2, and
  // place is still 2 when its turn comes.
  int answer = 0, place = 1; // of the record that goes with the body
  for (const VEXBody* body : bodies) {
    VEXBody* relimited = nullptr;
    // A body that is passed over leaves the answer of the one before it, but loses its record like
    // one that failed.
    if (IsAValidBody(body))
      answer = BreakBody(factory, data, body, orderU, orderV, relimited, computeDeviation, deviation, deviationPoint,
                         keepOwnOrders);
    if (relimited) {
      made.Append(relimited);
      ++place;
    } else if (kept && place <= kept->Size()) {
      delete (*kept)[place];
      kept->RemovePosition(place);
    }
  }
  return answer;
}
