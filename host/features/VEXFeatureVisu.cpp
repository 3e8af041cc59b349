/*
 * Turns results of features into display reps, and a document into a bag of those reps. For a
 * body, a sag is first derived from its size, then faces that lie reversed are noted, and then its
 * cells are meshed and added as triangles, lines and markers, each tied to its cell. A cloud
 * becomes one marker. The document's rep asks each feature for its own through VEXI3DGeoVisu, and
 * later takes up the features listed in the part's unseen list while keeping the children in
 * feature order.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "VEX3DBagRep.h"
#include "VEX3DEdgeGP.h"
#include "VEX3DFaceGP.h"
#include "VEX3DLineGP.h"
#include "VEX3DMarkerGP.h"
#include "VEXCloudPoints.h"
#include "VEXDocument.h"
#include "VEXEdgeMesh.h"
#include "VEXEdgeParts.h"
#include "VEXExtIVisu.h"
#include "VEXFaceLines.h"
#include "VEXFaceMesh.h"
#include "VEXFeatureModes.h"
#include "VEXFeatureNotifications.h"
#include "VEXFloats.h"
#include "VEXIVisProperties.h"
#include "VEXPalette.h"
#include "VEXPartTolerance.h"
#include "VEXSurfacicRep.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

constexpr double Angle = 0.2;
constexpr double ExtentOfEndless = 50; // an unlimited plane is shown as a square of twice this size

/// A thousandth of the body's size, as its edges and control points show it. In steps, so that a body whose border is
/// moved keeps its meshes but for the faces that change.
double SagFor(const VEXBody& body) {
  // The sag is rounded down to a power of the square root of two. A diagonal of 100 gives 0.1,
  // whose doubled logarithm -6.64 is floored to -7, so the sag is 2^-3.5, about 0.088. Diagonals
  // from about 88.4 up to 125 share that value. The lower bound of 1e-4 keeps the logarithm finite
  // for a body without size.
  VEXMathBox box;
  VEXListPtrVEXCell cells;
  body.GetAllCells(cells);
  for (VEXCell* cell : cells)
    VEXXHContext::Run([&] {
      if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
        box.Add(VEXRoughBoxOf(edge));
      else if (const auto* face = dynamic_cast<const VEXFace*>(cell); face && !face->IsInfinite())
        box.Add(VEXRoughBoxOf(face));
    });
  return std::exp2(std::floor(2 * std::log2(std::max(box.GetDiagonal() / 1000, 1e-4))) / 2);
}

/// The coordinates of points or directions, one after the other.
template <class Triple> std::vector<float> Floats(const std::vector<Triple>& triples) {
  std::vector<float> floats(3 * triples.size());
  float* next = floats.data();
  for (const Triple& triple : triples)
    for (const double coordinate : {triple.x, triple.y, triple.z})
      *next++ = static_cast<float>(coordinate);
  return floats;
}

// Returns the primitive it was given, so that one can be made, tied to its cell and added in a
// single expression.
template <class Primitive> Primitive* Show(Primitive* primitive, VEXBaseUnknown* cell) {
  primitive->SetModelObject(cell);
  return primitive;
}

/// The colour in which a feature wants its faces, lines or points to be seen.
VEXGraphicAttributeSet LookOf(VEXSpecObject& feature, VEXIVisProperties::Geometry geometry) {
  VEXVisPropertiesValues values;
  VEXIVisProperties_var(&feature)->GetPropertiesAtt(values, VEXIVisProperties::Colour, geometry);
  unsigned r, g, b;
  values.GetColor(r, g, b);
  VEXGraphicAttributeSet look;
  look.SetColor(VEXPalette::ByParts);
  look.SetColorRGBA(r, g, b);
  return look;
}

/// Fills a rep with the cells of a feature's body.
class BodyPicture {
public:
  // All the work is done here, so a temporary is enough to fill the rep. The turned faces must be
  // known before the first cell is added, because AddTriangles looks them up.
  BodyPicture(VEXSurfacicRep& rep, VEXSpecObject& feature)
      : _rep(rep), _body(*feature.GetBody()), _sag(SagFor(_body)),
        _ofFaces(LookOf(feature, VEXIVisProperties::Surfaces)), _ofLines(LookOf(feature, VEXIVisProperties::Lines)) {
    const VEXBody& body = _body;
    for (int i = 1; i <= body.GetNumberOfDomains(); ++i)
      NoteTurnedFaces(*body.GetDomain(i));
    VEXListPtrVEXCell cells;
    body.GetAllCells(cells);
    for (VEXCell* cell : cells) // one that cannot be dissolved leaves the others visible
      VEXXHContext::Run([&] { Add(cell); });
  }

private:
  // A volume is entered through its shells, since it is there that its faces have an orientation.
  // Reversed cells of other kinds are noted too, which does no harm: only faces are looked up.
  void NoteTurnedFaces(const VEXDomain& domain) {
    for (int i = 1; i <= domain.GetNumberOfCells(); ++i) {
      const VEXCell* cell = domain.GetCell(i);
      if (const auto* volume = dynamic_cast<const VEXVolume*>(cell))
        for (const VEXDomain* shell : volume->GetShells())
          NoteTurnedFaces(*shell);
      else if (domain.GetCellOrientation(i) < 0)
        _turned.insert(cell);
    }
  }

  // An edge that bounds something in this body is passed over here, as AddFace draws it from the
  // face's mesh. Volumes add nothing themselves; their faces come as cells of their own.
  void Add(VEXCell* cell) {
    if (auto* face = dynamic_cast<VEXFace*>(cell))
      face->IsInfinite() ? AddEndless(face) : AddFace(face);
    else if (auto* edge = dynamic_cast<VEXEdge*>(cell); edge && edge->GetCurve() && !HasUsers(edge))
      AddLine(edge, CurveOf(edge), VEXSurfacicRep::WireEdge);
    else if (auto* vertex = dynamic_cast<VEXVertex*>(cell); vertex && vertex->GetPoint())
      AddPoint(vertex);
  }

  bool HasUsers(const VEXCell* cell) const {
    VEXListPtrVEXCell users;
    cell->GetUsers(&_body, users);
    return users.Size() > 0;
  }

  void AddFace(VEXFace* face) {
    const std::shared_ptr<const VEXFaceMesh> mesh = VEXMeshOf(face, {_sag, Angle});
    AddTriangles(face, *mesh);
    for (const VEXFaceMesh::Border& border : mesh->borders) {
      // The first face to bring an edge draws it, from points of its own mesh, so the line runs
      // exactly along the sides of that face's triangles.
      if (!_drawn.insert(border.edge).second)
        continue; // its other face has it
      if (IsEdgeDegenerate(nullptr, border.edge, VEXToleranceOf(border.edge).GetResolution()))
        continue; // a pole can't be seen, nor picked for a line
      std::vector<VEXMathPoint> line;
      for (const int i : border.points)
        line.push_back(mesh->points[static_cast<std::size_t>(i)]);
      AddLine(border.edge, line, VEXSurfacicRep::FaceBorder);
    }
  }

  void AddEndless(VEXFace* face) {
    // The square lies around the face's centre, with sides of 100. An endless face on another
    // surface than a plane is not shown.
    VEXMathPoint centre;
    face->GetCentre(centre);
    const auto* plane = dynamic_cast<VEXPlane*>(face->GetSurface());
    if (!plane)
      return;
    VEXFaceMesh mesh;
    const VEXMathVector u = VEXMathVector(plane->GetMathPlane().GetFirstDirection()) * ExtentOfEndless;
    const VEXMathVector v = VEXMathVector(plane->GetMathPlane().GetSecondDirection()) * ExtentOfEndless;
    mesh.points = {centre - u - v, centre + u - v, centre + u + v, centre - u + v};
    mesh.normals.assign(4, plane->GetMathPlane().GetNormal());
    mesh.triangles = {{0, 1, 2}, {0, 2, 3}};
    for (const VEXMathPoint& point : mesh.points) {
      // u and v are 50 long, so dividing by 50 leaves the distance from the plane's origin along
      // each direction. With the centre at the origin, the first corner gets (-50, -50) and the
      // third (50, 50).
      const VEXMathVector place = point - plane->GetMathPlane().GetOrigin();
      mesh.params.emplace_back(place * u / ExtentOfEndless, place * v / ExtentOfEndless);
    }
    AddTriangles(face, mesh);
  }

  void AddTriangles(VEXFace* face, const VEXFaceMesh& mesh) {
    const std::vector<float> points = Floats(mesh.points);
    std::vector<float> normals = Floats(mesh.normals);
    std::vector<int> corners;
    corners.reserve(3 * mesh.triangles.size());
    for (const auto& triangle : mesh.triangles)
      for (const int i : triangle)
        corners.push_back(3 * i);
    // Normals and winding have to turn together, or they would contradict each other. Reversing
    // the whole list turns each triangle: 0 3 6, 0 6 9 becomes 9 6 0, 6 3 0.
    if (_turned.count(face)) {
      for (float& coordinate : normals)
        coordinate = -coordinate;
      std::reverse(corners.begin(), corners.end());
    }
    std::vector<float> uvs;
    for (const VEXMathPoint2D& param : mesh.params)
      uvs.insert(uvs.end(), {static_cast<float>(param.x), static_cast<float>(param.y)});
    // Points and normals are counted in floats here, the corners in triangles.
    auto* gp =
        new VEX3DFaceGP(points.data(), static_cast<int>(points.size()), normals.data(),
                        static_cast<int>(normals.size()), corners.data(), static_cast<int>(mesh.triangles.size()));
    gp->SetUVs(uvs.data());
    _rep.AddGeomFace(Show(gp, face), &_ofFaces);
    Include(mesh.points);
  }

  std::vector<VEXMathPoint> CurveOf(const VEXEdge* edge) const {
    // Takes just the stretch of the curve that the edge covers. The edge must have a curve, which
    // Add has checked.
    const auto [low, high] = VEXRangeOf(edge);
    return VEXMeshOf(edge->GetCurve(), low, high, {_sag, Angle}).points;
  }

  void AddLine(VEXEdge* edge, const std::vector<VEXMathPoint>& points, VEXSurfacicRep::Kind kind) {
    const std::vector<float> line = Floats(points);
    // Here the length is counted in points, not floats. Only free edges get the feature's line
    // colour; borders of faces are given no look of their own.
    _rep.AddGeomElt(Show(new VEX3DLineGP(line.data(), static_cast<int>(points.size()), 1, 1), edge), kind,
                    kind == VEXSurfacicRep::WireEdge ? &_ofLines : nullptr);
    Include(points);
  }

  /// Corners can be picked, but only points by themselves are seen.
  void AddPoint(VEXVertex* vertex) {
    VEXGraphicAttributeSet unseen;
    unseen.SetColorRGBA(0, 0, 0, 0);
    unseen.SetColor(VEXPalette::ByParts);
    const VEXMathPoint point = vertex->GetPoint()->GetMathPoint();
    const std::vector<float> place = Floats(std::vector{point});
    _rep.AddGeomElt(Show(new VEX3DMarkerGP(place.data(), 1, VEXSymbolCross), vertex), VEXSurfacicRep::Point,
                    HasUsers(vertex) ? &unseen : nullptr);
    Include({point});
  }

  void Include(const std::vector<VEXMathPoint>& points) {
    VEXMathBox box;
    for (const VEXMathPoint& point : points)
      box.Add(point);
    // Without points there is no centre to compute, so the bounds stay as they are.
    if (box.IsEmpty())
      return;
    // The sphere around the box's middle with half its diagonal holds the whole box. For points
    // (0, 0, 0) and (2, 4, 4) the centre is (1, 2, 2) and the radius 3.
    const VEXMathPoint centre = box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5;
    _rep.AddBoundingElement({VEXMathPointf(centre), static_cast<float>(box.GetDiagonal() / 2)});
  }

  VEXSurfacicRep& _rep;
  // Has to stay declared before _sag, which is computed from it during construction.
  const VEXBody& _body;
  double _sag;
  VEXGraphicAttributeSet _ofFaces, _ofLines;
  std::set<VEXEdge*> _drawn;
  std::set<const VEXCell*> _turned; // the body has them the other way round, as a solid whose normals lead outwards
};

void ShowCloud(VEXSurfacicRep& rep, VEXGeometry* cloud) {
  std::vector<float> points;
  // All points go into one marker tied to the cloud as a whole, three floats to a point. An empty
  // cloud adds nothing.
  VEXVisitPoints(cloud, [&](const VEXMathPoint& point) { VEXAppendFloats(points, point); });
  if (!points.empty())
    rep.AddGeomElt(Show(new VEX3DMarkerGP(points.data(), static_cast<int>(points.size() / 3), VEXSymbolPoint), cloud),
                   VEXSurfacicRep::Point);
}

/// Shows a feature by its result.
class VEXFeatureVisu : public VEXClass<VEXFeatureVisu, VEXExtIVisu> {
public:
  static constexpr const char* Extends = "VEXSpecObject";
  ~VEXFeatureVisu() override {
    if (_rep)
      _rep->Destroy();
  }
  VEXRep* BuildRep() override {
    auto& feature = static_cast<VEXSpecObject&>(*GetImpl());
    // A feature with neither body nor cloud has no rep; one with both shows both in the same rep.
    if (!feature.GetBody() && !feature.GetCloud())
      return nullptr;
    auto* rep = new VEXSurfacicRep;
    rep->SetNewId(VEXModelIdentificator(&feature));
    if (feature.GetBody())
      BodyPicture(*rep, feature);
    if (feature.GetCloud())
      ShowCloud(*rep, feature.GetCloud());
    // Comes last, when the rep already holds what the result shows.
    VEXFeatureModes::Draw(feature, *rep);
    return rep;
  }
  int ModifyRep(const VEXNotification& event) override {
    // A change of attributes is answered with 1 and leaves the rep untouched; other events go to
    // the base class.
    return event.IsAKindOf(VEXModifyAttribut::ClassName()) ||
           VEXExtIVisu::ModifyRep(event); // the same result as before
  }
};

/// Shows a document: a bag of what its features show.
class VEXDocumentVisu : public VEXClass<VEXDocumentVisu, VEXExtIVisu> {
public:
  static constexpr const char* Extends = "VEXDocument";
  ~VEXDocumentVisu() override {
    if (_rep)
      _rep->Destroy();
  }
  VEXRep* BuildRep() override {
    auto* bag = new VEX3DBagRep;
    // Children are added in the order of the features, which ModifyRep later preserves.
    for (const VEXSpecObject_var& feature : GetDocument().GetPartContainer()->GetFeatures())
      bag->AddChild(RepOf(feature));
    return bag;
  }
  /// Features come and go; the bag stays. What comes back stands where it was: of two at one place the later is picked.
  int ModifyRep(const VEXNotification&) override {
    VEXPartContainer& part = *GetDocument().GetPartContainer();
    std::set<const VEXSpecObject*> coming;
    // The list is emptied before the loop, so features noted while it runs wait for the next call.
    // Those that have left the part or have nothing to show are dropped.
    for (const VEXSpecObject_var& feature : std::exchange(part.unseen, {}))
      if (feature->GetPartContainer() && RepOf(feature))
        coming.insert(feature);
    auto* bag = static_cast<VEX3DBagRep*>(_rep);
    std::vector<VEXRep*> behind; // the last one first
    // Walks back from the last feature until all that are coming have been met, taking each rep
    // out of the bag, then adds them again in forward order. With features A, B, C, D and B coming
    // back, D, C and B are taken out and B, C, D added; A is not touched. If nothing is coming,
    // the bag keeps its order.
    for (auto at = part.GetFeatures().rbegin(); !coming.empty() && at != part.GetFeatures().rend(); ++at) {
      behind.push_back(RepOf(*at));
      bag->RemoveChild(behind.back());
      coming.erase(*at);
    }
    std::for_each(behind.rbegin(), behind.rend(), [bag](VEXRep* rep) { bag->AddChild(rep); });
    return 1;
  }

private:
  const VEXDocument& GetDocument() const { return *static_cast<VEXDocument*>(GetImpl()); }
  static VEXRep* RepOf(const VEXSpecObject_var& feature) { // null: nothing to show
    const VEXI3DGeoVisu_var shown(feature);
    return shown ? shown->GiveRep() : nullptr;
  }
};

// Binds both classes to the interface through which RepOf asks a feature for its rep.
const VEXFillDictionary boundDisplay[]{
    {VEXFeatureVisu::MetaObject(), VEXI3DGeoVisu::MetaObject(), &VEXVisuAdapter<VEXI3DGeoVisu>::Create},
    {VEXDocumentVisu::MetaObject(), VEXI3DGeoVisu::MetaObject(), &VEXVisuAdapter<VEXI3DGeoVisu>::Create},
};

} // namespace
