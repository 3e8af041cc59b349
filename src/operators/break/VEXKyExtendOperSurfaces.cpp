/*
 * Makes a face on a longer or shorter surface, or a strip along the border of a body. ExtendFace
 * gets its surface from ExtrapolateSurface or ChangeRange, makes a face of it and turns that like
 * the old one, while CreateStrip leaves the shape to a topological blend. Rectangle ties these
 * together by its numbering of the borders, which serves to find the border, to move it and to
 * measure from it to another. Lengths across are measured along the surface and not through space.
 */
#include <algorithm>
#include <cmath>

#include "VEXFrFNurbsBipar.h"
#include "VEXKyExtendOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXSurParametricExtend.h"
#include "VEXTopologicalBlend.h"

namespace {

/// The whole range of a surface. Its borders count 0 to 3: low u, high u, low v, high v.
struct Rectangle {
  // Low and high of one direction are neighbours, so border ^ 1 is the opposite border: 0 and 1
  // belong together, and so do 2 and 3.
  double bounds[4];

  explicit Rectangle(const VEXSurface* surface) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    // The limits come as low u, low v, high u, high v, hence the crossed order of the indices.
    limits.GetExtremities(bounds[0], bounds[2], bounds[1], bounds[3]);
  }
  /// -1 when the parameter lies on none.
  int FindBorder(const VEXSurParam& at, double near) const {
    // The u borders are tried first, so a parameter in a corner counts as lying on a u border.
    for (int border = 0; border < 4; ++border)
      if (std::abs((border < 2 ? at.GetU() : at.GetV()) - bounds[border]) < near)
        return border;
    return -1;
  }
  VEXSurParam PutOnBorder(const VEXSurface* surface, const VEXSurParam& at, int border) const {
    // The parameter is made anew on the given surface. Without a border it keeps both numbers, so
    // it measures as not having moved.
    return border < 0   ? surface->CreateParam(at.GetU(), at.GetV())
           : border < 2 ? surface->CreateParam(bounds[border], at.GetV())
                        : surface->CreateParam(at.GetU(), bounds[border]);
  }
};

/// Along the straight line between two parameters.
double MeasureAcross(VEXSurface* surface, const VEXSurParam& from, const VEXSurParam& to) {
  // A line between equal parameters would have no length, so none is made.
  if (from == to)
    return 0;
  const VEXTemporary<VEXCurve> line(surface->GetContainer()->CreatePLine(surface, from, to));
  return VEXMassProperties1D(line, nullptr).GetLength();
}

/// The only face of a body, with all that holds it. A body of more has none.
struct OnlyFace {
  VEXDomain* shell = nullptr;
  VEXFace* face = nullptr;
  VEXLoop* loop = nullptr;
  short orientation = 1, sense = 1; // of the face in the shell, of the surface in the face

  explicit OnlyFace(const VEXBody* body) { GetDataFromBody(body); }

private:
  void GetDataFromBody(const VEXBody* body) {
    VEXDomain* domain = body->GetNumberOfDomains() == 1 ? body->GetDomain(1) : nullptr;
    // For a body of another kind the pointers stay null and both orientations 1, so that later
    // steps turn nothing.
    if (!domain || domain->GetDimension() != 2 || domain->GetNumberOfCells() != 1)
      return;
    shell = domain;
    orientation = shell->GetCellOrientation(1);
    face = static_cast<VEXFace*>(shell->GetCell(1));
    face->GetSurface(&sense);
    // A face with several loops, such as one with a hole, leaves the loop null.
    loop = face->GetNumberOfDomains() == 1 ? face->GetDomain(1) : nullptr;
  }
};

void InvertFaceOrientations(const VEXBody* body, short faceOrientation, short surfaceOrientation) {
  const OnlyFace changed(body);
  // Loop and sense are turned as a pair: with only one of them changed, the border would run the
  // wrong way round for its face.
  if (surfaceOrientation == -1 && changed.loop) {
    changed.loop->Invert();
    changed.face->SetSurface(changed.face->GetSurface(), static_cast<short>(-changed.sense));
  }
  if (faceOrientation == -1 && changed.shell)
    changed.shell->Invert();
}

void ManageOrientationsOfExtendedBody(const VEXBody* body, const VEXBody* extended) {
  const OnlyFace own(body);
  // The old face's orientations are applied on top of those the new one was made with, so 1 and 1
  // change nothing.
  InvertFaceOrientations(extended, own.orientation, own.sense);
}

} // namespace

VEXBody* VEXKyExtendOper::ExtendFace() {
  const auto* face = dynamic_cast<VEXFace*>(_body->GetDomain(1)->GetCell(1));
  auto* own = face ? dynamic_cast<VEXNurbsSurface*>(face->GetSurface()) : nullptr;
  if (!own)
    return nullptr;
  const VEXTemporary<VEXNurbsSurface> changed(_type == 5 ? ExtrapolateSurface(own) : ChangeRange(own));
  VEXFace* made = nullptr;
  VEXBody* result = CreateFaceFromSurface(_factory, changed, made, nullptr, 0);
  if (result)
    ManageOrientationsOfExtendedBody(_body, result);
  return result;
}

VEXNurbsSurface* VEXKyExtendOper::ExtrapolateSurface(VEXNurbsSurface* own) {
  // The asked length is reported here, not a measured one.
  _length = _extrapolation;
  const std::unique_ptr<VEXFrFExtrapolNurbsSur> longer(VEXCreateFrFExtrapolNurbsSur(
      _factory, own, _surfaceParam ? *_surfaceParam : VEXSurParam(), _side, _extrapolation));
  longer->Init();
  _bothSides ? longer->SetBothSides() : longer->SetOneSide();
  longer->SetLength(_extrapolation);
  longer->Run();
  return longer->GetSurface();
}

/// Null when the surface can't run on so far, or nothing is left of it.
VEXNurbsSurface* VEXKyExtendOper::ChangeRange(const VEXNurbsSurface* own) {
  if (!_surfaceParam)
    return nullptr;
  // The surface is lengthened or cut in place below, so this works on a copy and leaves the body's
  // own surface as it is.
  VEXTemporary<VEXNurbsSurface> surface(_factory->CreateNurbsSurface(own));
  surface->CopyMargins({}); // the new face shows all of it
  Rectangle range(surface);
  const int border = range.FindBorder(*_surfaceParam, _factory->GetResolution());
  // A parameter within the resolution of a border is moved exactly onto it, so that the measuring
  // starts right there.
  const VEXSurParam at = range.PutOnBorder(surface, *_surfaceParam, border);
  if (_value > 0) {
    const std::unique_ptr<VEXSurParametricExtend> longer(VEXPGMCreateSurParametricExtend(surface, at, _value, 1));
    if (longer->Run() != 0)
      return nullptr;
    // The limits are read again from the lengthened surface, and the way from the old border to
    // the new one is the gain.
    if (_report)
      _length = MeasureAcross(surface, at, Rectangle(surface).PutOnBorder(surface, at, border));
    return surface.Keep();
  }
  // A parameter inside the surface names no border to pull in, so the copy goes back unchanged.
  if (border < 0)
    return surface.Keep();
  // The first is a reference into the range, so moving it changes the later limits too; the second
  // is a plain copy.
  double &moved = range.bounds[border], opposite = range.bounds[border ^ 1];
  // On a range from 0 to 10 a value of -20 moves the high border to 8 and the low one to 2. From
  // -100 on the border lands on the opposite one and nothing is left.
  moved = _value <= -100 ? opposite : moved + (moved - opposite) * _value / 100;
  // Measured before the cut, while the old border still lies on the surface.
  _length = MeasureAcross(surface, at, range.PutOnBorder(surface, at, border));
  if (moved == opposite)
    return nullptr;
  const VEXSurLimits kept(surface->CreateParam(range.bounds[0], range.bounds[2]),
                          surface->CreateParam(range.bounds[1], range.bounds[3]));
  VEXFrFNurbsBipar(nullptr, surface, &kept).SetGlobalNurbsSurface(surface, 1);
  return surface.Keep();
}

namespace {

/// From the middle of the border that lies on an edge to the middle of the opposite one.
double MeasureWidth(const VEXBody* strip, VEXEdge* along) {
  const VEXCurve* curve = GetFirstCurve(along);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  VEXCrvParam middle;
  middle.SetParam(0.5, limits);
  const VEXMathPoint start = curve->EvalPoint(middle);
  VEXSurface* surface = GetSurfaceFromBody(const_cast<VEXBody*>(strip));
  const Rectangle range(surface);
  const VEXSurParam centre =
      surface->CreateParam((range.bounds[0] + range.bounds[1]) / 2, (range.bounds[2] + range.bounds[3]) / 2);
  const auto distance = [&](int border) {
    return surface->EvalPoint(range.PutOnBorder(surface, centre, border)).DistanceTo(start);
  };
  // This order makes a v border win when several are near enough.
  const int borders[] = {2, 3, 0, 1};
  const double near = 2 * surface->GetContainer()->GetResolution();
  const int* attached = std::find_if(borders, borders + 4, [&](int border) { return distance(border) < near; });
  // When no border is within twice the resolution the nearest one serves, so there is one to
  // measure from in either case.
  if (attached == borders + 4)
    attached = std::min_element(borders, borders + 4, [&](int a, int b) { return distance(a) < distance(b); });
  return MeasureAcross(surface, range.PutOnBorder(surface, centre, *attached),
                       range.PutOnBorder(surface, centre, *attached ^ 1));
}

} // namespace

VEXBody* VEXKyExtendOper::CreateStrip() {
  const VEXKyTopologicalContext context;
  const std::unique_ptr<VEXTopologicalBlend> blend(VEXCreateTopologicalBlend(_factory, context, _body, _second));
  blend->SetContinuity(1, _type == 2 || _type == 4 ? 2 : 1);
  if (_type == 3 || _type == 4)
    blend->SetCurvatureMode(1);
  blend->SetBorderMode(1);
  // For types 0 and 2 a value of -5 becomes a width of 5 on the other side. Types 3 and 4 keep the
  // side and pass the negative width on.
  const bool turnsBack = _value < 0 && (_type == 0 || _type == 2);
  blend->SetSide(1, turnsBack ? -1 : 1);
  const VEXTemporary<VEXLaw> width(_factory->CreateLaw(0, turnsBack ? -_value : _value, 1));
  blend->SetWidthLaw(width);
  blend->Run();
  VEXBody* strip = blend->GetResult();
  VEXListPtrVEXCell edges;
  _body->GetAllCells(edges, 1);
  // The width is taken from the first edge of the first body, and only if the blend gave a strip.
  if (_report && strip && edges.Size() > 0)
    _length = MeasureWidth(strip, static_cast<VEXEdge*>(edges[1]));
  return strip;
}
