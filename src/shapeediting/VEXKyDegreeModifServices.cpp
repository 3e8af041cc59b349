/*
 * Reads the numbers of control points, degrees and arcs from knot vectors, finds the degrees that
 * may be offered and words a text for each. The numbers pass from GetUVParameters to GetUVMinMax,
 * and with the range found there to GetOrderMessages; the functions keep no state between calls.
 * Ranges are half open, and texts name orders, one more than the degree. Wording and FindLowest
 * count control points by the same rule, so a change to one must be made in the other.
 */
#include "VEXKyDegreeModifServices.h"

#include "VEXKyDegreeModificationKeys.h"
#include "VEXMsgCatalog.h"
#include "VEXNurbs.h"

namespace {

using Keys = VEXKyDegreeModificationKeys;

VEXUnicodeString Read(const VEXString& key) { return VEXMsgCatalog::BuildMessage(Keys::Catalogue, key); }

VEXUnicodeString Write(int number) {
  VEXUnicodeString text;
  text.BuildFromNum(number);
  return text;
}

/// The words of one direction.
struct Wording {
  // Either the title or the ending is read, and the other stays empty, so GetShort can join both
  // without asking for the type.
  Wording(VEXKyGeomType type, bool isU, int nbCP, int degree, int arcs) : nbCP(nbCP), degree(degree), arcs(arcs) {
    if (type == VEXKyNurbsSurfaceType || type == VEXKyFreePlaceType)
      title = Read(isU ? Keys::TitleU : Keys::TitleV);
    else if (type == VEXKyNurbsCurveType)
      title = Read(Keys::Title);
    else
      ending = Read(Keys::ParametricCurveMessage);
  }
  // 8 control points of degree 5 in 3 arcs become 8 + (6 - 5) * 3 = 11 at degree 6.
  VEXUnicodeString CountPoints(int wanted) const { return Write(nbCP + (wanted - degree) * arcs); }
  VEXUnicodeString GetItem(int wanted) const {
    // With a single arc the number of control points is the order itself, degree plus one, so it
    // needs no further words.
    if (arcs < 2)
      return CountPoints(wanted);
    return CountPoints(wanted) + " " + Read(Keys::DegreeMessage) + Write(wanted + 1) + " " + Read(Keys::ArcsMessage) +
           Write(arcs) + ending;
  }
  VEXUnicodeString GetShort(int wanted) const {
    if (arcs < 2)
      return title + CountPoints(wanted) + ending;
    return title + CountPoints(wanted) + " (" + Read(Keys::ArcsMessage) + Write(arcs) + ")";
  }

  int nbCP, degree, arcs;
  VEXUnicodeString title, ending;
};

/// Several arcs need a cubic at least, and enough control points to bend each of them.
int FindLowest(int maxOrder, int nbCP, int degree, int arcs) {
  if (arcs < 2)
    return 1;
  const auto count = [&](int wanted) { return nbCP + (wanted - degree) * arcs; };
  int lowest = 3;
  // With 8 control points, degree 5 and 3 arcs, degree 3 would leave 2 and degree 4 would leave 5,
  // which is not more than 4 + 1; degree 5 has 8 and is the lowest. The search ends at maxOrder at
  // the latest, and with an upper bound of maxOrder the range is then empty.
  if (count(lowest) < 5)
    do {
      if (lowest >= maxOrder)
        break;
      ++lowest;
    } while (count(lowest) <= lowest + 1);
  return lowest;
}

void FindRange(int maxOrder, int nbCP, int degree, int arcs, int& lowest, int& upper) {
  lowest = FindLowest(maxOrder, nbCP, degree, arcs);
  // The caller sets the upper bound beforehand. One arc with 20 control points and degree 19
  // exceeds a greatest order of 16, so the bound becomes 20 and the present degree is still
  // offered.
  if (arcs < 2 && nbCP > maxOrder)
    upper = degree + 1;
}

HRESULT ReadKnots(const VEXKnotVector* knots, int& nbCP, int& degree, int& arcs) {
  if (!knots)
    return E_FAIL;
  nbCP = knots->GetNumberOfVertices();
  degree = knots->GetDegree();
  arcs = knots->GetNumberOfArcs();
  return S_OK;
}

} // namespace

// Gives S_OK for other kinds too, without writing the type: set it to VEXKyNoGeomType first and
// test it afterwards.
HRESULT VEXKyDegreeModifServices::GetGeometryType(const VEXGeometry* geometry, VEXKyGeomType& type) {
  if (!geometry)
    return E_FAIL;
  if (dynamic_cast<const VEXNurbsSurface*>(geometry))
    type = VEXKyNurbsSurfaceType;
  else if (dynamic_cast<const VEXNurbsCurve*>(geometry))
    type = VEXKyNurbsCurveType;
  else if (dynamic_cast<const VEXPNurbs*>(geometry))
    type = VEXKyPNurbsType;
  return S_OK;
}

HRESULT VEXKyDegreeModifServices::GetUVParameters(const VEXGeometry* geometry, int& nbCPU, int& degreeU, int& arcsU,
                                                  int& nbCPV, int& degreeV, int& arcsV) {
  if (const auto* surface = dynamic_cast<const VEXNurbsSurface*>(geometry)) {
    const HRESULT result = ReadKnots(surface->GetKnotVectorU(), nbCPU, degreeU, arcsU);
    return FAILED(result) ? result : ReadKnots(surface->GetKnotVectorV(), nbCPV, degreeV, arcsV);
  }
  // Null geometry ends here as well, since the type then stays as it was set.
  VEXKyGeomType type = VEXKyNoGeomType;
  GetGeometryType(geometry, type);
  if (type == VEXKyNoGeomType)
    return E_FAIL;
  // The number of control points and the degree in V are not written for a curve, so the caller
  // has to give them a value first.
  arcsV = 0;
  return ReadKnots(dynamic_cast<const VEXCurve*>(geometry)->GetKnotVector(), nbCPU, degreeU, arcsU);
}

HRESULT VEXKyDegreeModifServices::GetUVMinMax(int maxOrder, int nbCPU, int degreeU, int arcsU, int& lowestU,
                                              int& upperU, int nbCPV, int degreeV, int arcsV, int& lowestV,
                                              int& upperV) {
  FindRange(maxOrder, nbCPU, degreeU, arcsU, lowestU, upperU);
  FindRange(maxOrder, nbCPV, degreeV, arcsV, lowestV, upperV);
  return S_OK;
}

HRESULT VEXKyDegreeModifServices::GetOrderMessages(VEXKyGeomType type, unsigned char isU, int nbCP, int degree,
                                                   int arcs, int lowest, int upper, int count, VEXUnicodeString* items,
                                                   VEXUnicodeString* shortTexts, unsigned char autoDegree,
                                                   unsigned char linkOption) {
  if (type == VEXKyNoGeomType || !items || !shortTexts)
    return E_FAIL;
  const Wording wording(type, isU, nbCP, degree, arcs);
  int next = 0;
  // Both arrays are filled in step and must hold "count" texts. With link and automatic order,
  // degrees 1 up to 4 give six entries: edit at 0, the orders at 1 to 3, link at 4, automatic at
  // 5.
  const auto add = [&](const VEXUnicodeString& item, const VEXUnicodeString& shown) {
    if (next >= count)
      return;
    items[next] = item;
    shortTexts[next++] = shown;
  };
  if (linkOption)
    add(Read(Keys::EditOrders), Read(Keys::EditOrders));
  for (int wanted = lowest; wanted < upper; ++wanted)
    add(wording.GetItem(wanted), wording.GetShort(wanted));
  if (linkOption)
    add(Read(Keys::LinkOrders), Read(Keys::LinkOrders));
  if (autoDegree)
    add(Read(Keys::AutoDegreeMessage), Read(Keys::AutoDegree) + " (" + wording.GetShort(degree) + ")");
  return S_OK;
}

// Words a single degree without regard to any range, so it also serves for one that the menu
// doesn't offer.
HRESULT VEXKyDegreeModifServices::GetShortMessage(VEXKyGeomType type, unsigned char isU, int nbCP, int degree, int arcs,
                                                  int wantedDegree, VEXUnicodeString& text) {
  if (type == VEXKyNoGeomType)
    return E_FAIL;
  text = Wording(type, isU, nbCP, degree, arcs).GetShort(wantedDegree);
  return S_OK;
}
