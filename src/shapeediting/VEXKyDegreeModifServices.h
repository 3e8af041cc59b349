#pragma once

#include "VEXGeometry.h"
#include "VEXResult.h"
#include "VEXUnicodeString.h"

/// What an order belongs to.
enum VEXKyGeomType {
  VEXKyNoGeomType = 0,
  VEXKyNurbsSurfaceType = 1,
  VEXKyNurbsCurveType = 2,
  VEXKyPNurbsType = 3,   // a NURBS curve in the parameters of a surface
  VEXKyFreePlaceType = 4 // nothing yet: worded like a surface
};

/// Which orders a curve or surface may be given, and how they are worded. With the same arcs, each degree more brings
/// one control point for each arc. E_FAIL without geometry.
struct VEXKyDegreeModifServices {
  /// Another kind leaves the type as it is.
  static HRESULT GetGeometryType(const VEXGeometry*, VEXKyGeomType&);
  /// Number of control points, degree and arcs in each direction. A curve has no arcs in V.
  static HRESULT GetUVParameters(const VEXGeometry*, int& nbCPU, int& degreeU, int& arcsU, int& nbCPV, int& degreeV,
                                 int& arcsV);
  /// Degrees from the lowest up to, but without, the upper one. That stays as it is unless one arc has more control
  /// points than the greatest order.
  static HRESULT GetUVMinMax(int maxOrder, int nbCPU, int degreeU, int arcsU, int& lowestU, int& upperU, int nbCPV,
                             int degreeV, int arcsV, int& lowestV, int& upperV);

  /// The items of a menu and what the tag shows for each. With link: "edit", the orders, "link"; the automatic order is
  /// the last. No more than "count".
  static HRESULT GetOrderMessages(VEXKyGeomType, unsigned char isU, int nbCP, int degree, int arcs, int lowest,
                                  int upper, int count, VEXUnicodeString* items, VEXUnicodeString* shortTexts,
                                  unsigned char autoDegree, unsigned char linkOption);
  static HRESULT GetShortMessage(VEXKyGeomType, unsigned char isU, int nbCP, int degree, int arcs, int wantedDegree,
                                 VEXUnicodeString& text);
};
