/*
 * Takes a body apart into new bodies, one for each piece or one for each domain. Pieces are
 * extracted one by one, so a failure costs only that piece; domains are taken from a single copy,
 * so the original keeps its own.
 */
#include "VEXIProgressTaskUI.h"
#include "VEXKyCellExtraction.h"
#include "VEXKyCloneManager.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

namespace {

// Goes on after a failure: the answer turns 0, the piece is noted if a list is given, and the
// bodies already made stay in the output.
int TakeCells(VEXBody* body, VEXListPtrVEXBody& bodies, VEXIProgressTaskUI* progress, VEXListPtrVEXGeometry* failed,
              VEXTopData* data) {
  int allDone = 1, count = 0;
  const std::vector<VEXCell*> pieces = VEXKyGetPieces(body);
  if (progress)
    progress->SetRange(0, static_cast<int>(pieces.size()) - 1);
  for (VEXCell* piece : pieces) {
    VEXBody* made = nullptr;
    VEXXHContext::Run([&] { made = VEXKyExtractPiece(body->GetContainer(), data, piece); });
    if (made) {
      bodies.Append(made);
    } else {
      allDone = 0;
      if (failed)
        failed->Append(piece);
    }
    if (progress)
      progress->SetPosition(count++);
  }
  return allDone;
}

int TakeDomains(VEXBody* body, VEXListPtrVEXBody& bodies, VEXIProgressTaskUI* progress,
                const VEXKyTopologicalContext& context) {
  VEXGeoFactory* factory = body->GetContainer();
  VEXBody* image = nullptr;
  VEXXHContext::Run([&] {
    VEXKyCloneManager clones(factory, context, 100);
    clones.Add(body);
    clones.Run();
    image = static_cast<VEXBody*>(clones.ReadImage(body));
  });
  // The copy is only a carrier: its domains go into the new bodies, and the copy is removed at the
  // end.
  const VEXTemporary<VEXBody> copy = context.Temporary(image);
  if (!copy)
    return 0;
  if (progress)
    progress->SetRange(0, copy->GetNumberOfDomains() - 1);
  for (int i = 1; i <= copy->GetNumberOfDomains(); ++i) {
    VEXBody* made = factory->CreateBody(1, "Unknown");
    made->AddDomain(copy->GetDomain(i), 3);
    bodies.Append(made);
  }
  return 1;
}

} // namespace

// The output list is emptied before the container is checked, so earlier contents are lost even
// when 0 is returned there.
int DeassembleBody(VEXBody* body, VEXListPtrVEXBody* bodies, unsigned char byDomains, VEXIProgressTaskUI* progress,
                   VEXListPtrVEXGeometry* failed, VEXTopData* data) {
  if (!body || !bodies)
    return 0;
  bodies->RemoveAll();
  if (!body->GetContainer())
    return 0;
  const VEXKyTopologicalContext context(data);
  return byDomains ? TakeDomains(body, *bodies, progress, context)
                   : TakeCells(body, *bodies, progress, failed, context);
}
