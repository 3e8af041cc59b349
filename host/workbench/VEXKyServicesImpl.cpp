/*
 * Converts, rewrites and announces the geometry of faces and data for callers that reach it
 * through VEXIKyCPServices. ModifySurface changes a NURBS surface in place and then tells the
 * owner of the body, while UpdateDatum gives a feature a new body or tells it that its present one
 * has changed. Errors thrown while computing mostly become E_FAIL through VEXXHContext::Run.
 */
#include <memory>

#include "VEXError.h"
#include "VEXFillDictionary.h"
#include "VEXFrFNurbsBipar.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCPServices.h"
#include "VEXMargins.h"
#include "VEXXHContext.h"

namespace {

/// The component behind VEXIKyCPServices, made by its name.
class VEXKyServicesImpl : public VEXClass<VEXKyServicesImpl, VEXIKyCPServices> {
public:
  HRESULT GetDeextrapolatedSurface(VEXGeoFactory* factory, VEXTopData*, VEXBody*, VEXFace* face, void*, void*, void*,
                                   VEXSurface*& out) override {
    const VEXNurbsSurface_var surface(face ? face->GetSurface() : nullptr);
    if (!surface)
      return E_FAIL;
    VEXSurLimits initial;
    surface->GetInitialLimits(initial);
    const bool done = VEXXHContext::Run([&] {
      // The initial limits are handed over only if the surface hides margins; otherwise the form
      // is made without limits.
      const VEXFrFNurbsBipar form(nullptr, surface, VEXHidesMargins(surface) ? &initial : nullptr);
      out = form.ConvertToNurbsSurface(factory);
    });
    return done && out ? S_OK : E_FAIL;
  }

  HRESULT ModifySurface(VEXGeoFactory*, VEXTopData*, VEXBody* body, VEXFace* face, const VEXMathGridOfPoints& poles,
                        const VEXKnotVector* u, const VEXKnotVector* v, void*, unsigned char* report) override {
    const VEXNurbsSurface_var surface(face ? face->GetSurface() : nullptr);
    if (!surface || !u || !v)
      return E_INVALIDARG;
    // Announced after writing, so that whoever reacts finds the new geometry.
    const auto write = [&] {
      Write(*surface, poles, *u, *v);
      Announce(VEXIGeometricalElement::FindOwner(body));
    };
    // A report of 1 on entry runs the change outside VEXXHContext::Run, so an error reaches the
    // caller instead of turning into E_FAIL.
    if (report && *report == 1) {
      write();
      return S_OK;
    }
    return VEXXHContext::Run(write) ? S_OK : E_FAIL;
  }

  HRESULT Unused() override { return S_OK; }

  HRESULT UpdateDatum(const VEXISpecObject_var& datum, const VEXBody* body, const VEXTopData* data) override {
    const VEXIGeometricalElement_var element(datum);
    if (!element)
      return E_FAIL;
    const VEXHDKJournalList* journal = data ? data->GetJournal() : nullptr;
    // A body that the element already holds, or none at all, only needs the announcement. A new
    // one is set together with the journal, provided that the journal has an entry.
    if (body && body != element->GetBody())
      element->SetBody(const_cast<VEXBody*>(body), journal && journal->Next() ? journal : nullptr);
    else
      element->GeometryChanged();
    return S_OK;
  }

private:
  static void Announce(const VEXISpecObject_var& owner) {
    if (const VEXIGeometricalElement_var element(owner); element)
      element->GeometryChanged();
  }

  /// The weights stay when there are as many control points as before.
  static void Write(VEXNurbsSurface& surface, const VEXMathGridOfPoints& poles, const VEXKnotVector& u,
                    const VEXKnotVector& v) {
    // Both counts must be read before Set replaces the knots.
    const int rows = surface.GetKnotVectorU()->GetNumberOfVertices();
    const int columns = surface.GetKnotVectorV()->GetNumberOfVertices();
    std::vector<double> weights;
    if (surface.IsRational() && rows == poles.GetNbRows() && columns == poles.GetNbColumns())
      for (int j = 1; j <= columns; ++j)
        for (int i = 1; i <= rows; ++i)
          weights.push_back(surface.GetOneWeight(i, j));
    surface.Set(u, v, !weights.empty(), poles, weights.empty() ? nullptr : weights.data());
  }
};

const VEXFillDictionary creator("VEXKyServicesImpl", [](void*) -> VEXBaseUnknown* { return new VEXKyServicesImpl; });

} // namespace
