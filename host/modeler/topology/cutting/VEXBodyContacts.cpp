/*
 * Finds the points where two bodies meet, provided that they share nothing larger than points. The
 * bodies are broken down into vertices, edges and faces, and each cell of the first is tried
 * against each of the second. A search by the dimensions of the pair adds contacts to one common
 * list, or answers false, which ends the whole computation without a result. At the end the list
 * is sorted so that contacts follow one another along the edges.
 */
#include "VEXBodyContacts.h"

#include "VEXCommonStretch.h"
#include "VEXCurveMeeting.h"
#include "VEXEdgeSearch.h"
#include "VEXFacePosition.h"
#include "VEXSurfaceContact.h"

namespace {

/// Looks for the contacts of cells. False when these have more than points in common.
class Contacts {
public:
  explicit Contacts(double tolerance) : _tolerance(tolerance) {}

  bool Search(VEXCell* a, VEXCell* b) {
    VEXMathBox boxA, boxB;
    a->GetBoundingBox(boxA);
    b->GetBoundingBox(boxB);
    if (!boxA.IsIntersecting(boxB, _tolerance))
      return true;
    const int dimension = a->GetDimension() + b->GetDimension();
    if (a->GetDimension() == 0)
      return SearchVertex(static_cast<VEXVertex*>(a), b, false);
    if (b->GetDimension() == 0)
      return SearchVertex(static_cast<VEXVertex*>(b), a, true);
    // A vertex and a face also add up to 2, but pairs with a vertex have been dealt with above, so
    // here 2 means two edges.
    if (dimension == 2)
      return SearchEdges(static_cast<VEXEdge*>(a), static_cast<VEXEdge*>(b));
    if (dimension == 3)
      return a->GetDimension() == 1 ? SearchFace(static_cast<VEXEdge*>(a), static_cast<VEXFace*>(b), false)
                                    : SearchFace(static_cast<VEXEdge*>(b), static_cast<VEXFace*>(a), true);
    return false;
  }

  std::vector<VEXBodyContact> all;

private:
  void Add(const VEXBodyContact& contact, bool swapped) {
    all.push_back(contact);
    // The searches put the cell of lower dimension first; this restores the order in which the
    // pair was given.
    if (swapped)
      std::swap(all.back().cells[0], all.back().cells[1]);
  }

  bool SearchVertex(VEXVertex* vertex, VEXCell* other, bool swapped) {
    const VEXMathPoint point = vertex->GetMathPoint();
    VEXBodyContact contact{point, {vertex, other}};
    if (const auto* edge = dynamic_cast<VEXEdge*>(other)) {
      const VEXCurvePart part = VEXPartOf(edge);
      // The foot is sought within the edge's range, so a point beyond its end is measured to that
      // end.
      const auto foot = part.search.Find(point, &part.range);
      contact.param = edge->GetCurve()->CreateParam(foot.parameter);
      if (foot.distance <= _tolerance)
        Add(contact, swapped);
    } else if (auto* face = dynamic_cast<VEXFace*>(other)) {
      // A foot on the surface can lie outside the face, so further feet are tried. The first that
      // fits is enough: a vertex gives one contact with a face.
      for (const auto& foot : VEXSearch(face->GetSurface()).FindFeet(point, _tolerance))
        if (foot.distance <= _tolerance && LiesOn(face, foot, contact)) {
          Add(contact, swapped);
          break;
        }
    } else if (static_cast<VEXVertex*>(other)->GetMathPoint().DistanceTo(point) <= _tolerance) {
      Add(contact, swapped);
    }
    return true;
  }

  bool SearchEdges(VEXEdge* a, VEXEdge* b) {
    const VEXCurvePart partA = VEXPartOf(a), partB = VEXPartOf(b);
    // A common stretch has no single meeting point, so it is ruled out before meetings are looked
    // for.
    if (!VEXStretchesOf(partA, partB, VEXEndsOf(partA, partB), _tolerance).empty())
      return false;
    for (const VEXApproach& meeting : VEXFindMeetings(partA, partB, _tolerance))
      Add({meeting.point[0], {a, b}, a->GetCurve()->CreateParam(meeting.t[0])}, false);
    return true;
  }

  // Collects candidate points first, then checks whether the edge runs along the surface between
  // neighbours, and only then drops the points that are off the face.
  bool SearchFace(VEXEdge* edge, VEXFace* face, bool swapped) {
    const VEXCurvePart part = VEXPartOf(edge);
    const VEXNearestOnSurface& surface = VEXSearch(face->GetSurface());
    std::vector<VEXContact> contacts;
    double slack = _tolerance;
    const auto* line = dynamic_cast<VEXLine*>(edge->GetCurve()->GetReferenceCurve());
    if (!line)
      contacts = VEXFindContacts(part, surface, _tolerance);
    else {
      // When this fails it may have left some contacts behind; the full search then replaces the
      // list.
      const bool isQuick = Pierce(*line, part.range, face, contacts);
      if (isQuick) // a line that only grazes a bent face comes as near between two holes
        slack /= 10;
      else
        contacts = VEXFindContacts(PartBeside(*line, part, face), surface, _tolerance);
      // A line lying in the surface may give no piercing at all. Its passages over the borders
      // then serve as the ends between which the stretch is tested.
      if (!isQuick || contacts.empty())
        PassBorders(*line, part, face, contacts);
      // Border passages are appended at the end, while the test below needs true neighbours along
      // the edge.
      std::sort(contacts.begin(), contacts.end(), [](const VEXContact& a, const VEXContact& b) { return a.t < b.t; });
    }
    // Adding to i, instead of taking 1 from the unsigned size, keeps an empty list from wrapping
    // round.
    for (std::size_t i = 0; i + 1 < contacts.size(); ++i)
      if (RunsOn(part, surface, contacts[i].t, contacts[i + 1].t, slack))
        return false;
    const double length = part.range.high - part.range.low; // of a closed one, the way over its start too
    // With a range of 0 to 10 and contacts at 1 and 9, the way from 9 to 11 is tested. Contacts at
    // 0 and 10 are the same point of the closed edge and leave no way to test; a single contact
    // leaves the whole round.
    if (edge->GetStartVertex() == edge->GetEndVertex() && !contacts.empty() &&
        contacts.front().t + length - contacts.back().t > 1e-6 * length &&
        RunsOn(part, surface, contacts.back().t, contacts.front().t + length, slack))
      return false;
    for (const VEXContact& found : contacts) {
      VEXBodyContact contact{found.foot.point, {edge, face}, edge->GetCurve()->CreateParam(found.t)};
      if (LiesOn(face, found.foot, contact))
        Add(contact, swapped);
    }
    return true;
  }

  /// A line may be endless, and a search along it miss the face.
  static VEXCurvePart PartBeside(const VEXLine& line, VEXCurvePart part, const VEXFace* face) {
    VEXMathBox box;
    face->GetBoundingBox(box);
    const VEXMathPoint middle = box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5;
    // The box's middle is projected onto the line, and the reach is a little over half the
    // diagonal: 6.1 for a diagonal of 10.
    const double at = (middle - line.GetMathLine().GetOrigin()) * VEXMathVector(line.GetMathLine().GetDirection()),
                 reach = 0.51 * box.GetLow().DistanceTo(box.GetHigh()) + 1;
    // Clamping keeps the part within the edge. With a range of 0 to 20 and a middle at 50, both
    // ends become 20.
    part.range = {std::clamp(at - reach, part.range.low, part.range.high),
                  std::clamp(at + reach, part.range.low, part.range.high)};
    return part;
  }

  /// Where a line passes the borders of a face.
  void PassBorders(const VEXLine& line, const VEXCurvePart& part, const VEXFace* face,
                   std::vector<VEXContact>& contacts) const {
    // The box of a straight border can be flat, and a line passing within the tolerance would miss
    // it.
    const VEXMathVector margin(_tolerance, _tolerance, _tolerance);
    for (const auto& border : face->GetBorders()) {
      VEXMathBox box;
      border.cell->GetBoundingBox(box);
      if (line.GetMathLine().Cross(VEXMathBox(box.GetLow() - margin, box.GetHigh() + margin)))
        for (const VEXApproach& at : VEXFindMeetings(part, VEXPartOf(static_cast<VEXEdge*>(border.cell)), _tolerance)) {
          // The foot is taken from the point on the border, not from the one on the line, as the
          // border belongs to the face.
          const auto foot = VEXSearch(face->GetSurface()).Find(at.point[1]);
          contacts.push_back({at.t[0], foot});
        }
    }
  }

  /// The quick way for a line, as long as it touches nowhere.
  bool Pierce(const VEXLine& line, const VEXNearestOnCurve::Range& range, const VEXFace* face,
              std::vector<VEXContact>& contacts) const {
    // The range is widened so that an end just short of the surface still counts. With a range of
    // 0 to 10 and a tolerance of 0.01, a piercing at 10.005 is kept at parameter 10.
    for (const VEXPiercing& at :
         VEXFindPiercings(face->GetSurface(), line.GetMathLine(), range.low - _tolerance, range.high + _tolerance)) {
      if (at.touches)
        return false;
      contacts.push_back({std::clamp(at.t, range.low, range.high), {at.u, at.v, at.point, 0}});
    }
    return true;
  }

  static bool RunsOn(const VEXCurvePart& part, const VEXNearestOnSurface& surface, double from, double to,
                     double slack) {
    // The ends are contacts already, so only points between them are tried; one that is too far
    // off settles it. Past the end of a closed edge the parameter wraps: with a range of 0 to 10,
    // 10.5 is read at 0.5.
    for (const double ratio : {0.5, 0.25, 0.75}) {
      const double t = from + ratio * (to - from),
                   at = t > part.range.high ? t - (part.range.high - part.range.low) : t;
      if (surface.Find(VEXFromKernel(part.search.GetCurve().Value(at))).distance > slack)
        return false;
    }
    return true;
  }

  /// Inside the face or near its border.
  bool LiesOn(VEXFace* face, const VEXNearestOnSurface::Answer& foot, VEXBodyContact& contact) const {
    const int position = VEXPositionOnFace(face, foot.u, foot.v);
    // Place and flag are filled in even when the answer is false. A point outside but within the
    // tolerance of a border is accepted, with the flag false.
    contact.isInside = position < 0;
    contact.place = face->GetSurface()->CreateParam(foot.u, foot.v);
    if (position <= 0)
      return true;
    for (const auto& border : face->GetBorders()) {
      const VEXCurvePart part = VEXPartOf(static_cast<VEXEdge*>(border.cell));
      if (part.search.Find(foot.point, &part.range).distance <= _tolerance)
        return true;
    }
    return false;
  }

  double _tolerance;
};

/// What a body is made of, volumes by their faces.
VEXListPtrVEXCell CellsOfDomains(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  // A volume of dimension 3 is asked for its cells of dimension 2, a wire for its edges.
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    for (VEXCell* cell : body->GetDomain(i)->Collect(std::min<int>(2, body->GetDomain(i)->GetDimension())))
      cells.Append(cell);
  return cells;
}

} // namespace

std::optional<std::vector<VEXBodyContact>> VEXFindBodyContacts(const VEXBody* first, const VEXBody* second,
                                                               double tolerance) {
  // No value means that the bodies can't be described by points alone; an empty list means that
  // they don't touch.
  if (std::min(first->GetDimension(), second->GetDimension()) > 1)
    return std::nullopt;
  return VEXGuard([&]() -> std::optional<std::vector<VEXBodyContact>> {
    Contacts contacts(tolerance);
    VEXListPtrVEXCell cells = CellsOfDomains(first);
    const VEXListPtrVEXCell ofSecond = CellsOfDomains(second);
    for (VEXCell* a : cells)
      for (VEXCell* b : ofSecond)
        if (!contacts.Search(a, b))
          return std::nullopt;
    // From here on the list covers both bodies and only serves to give cells a rank for sorting,
    // those of the first body before the second's.
    cells.Append(ofSecond);
    const auto place = [&](const VEXBodyContact& contact) { // along the wires
      // The edge of the pair gives the rank. Of two edges it is the first, whose curve the
      // parameter belongs to; without an edge it is also the first cell.
      const bool isFirst = contact.cells[0]->GetDimension() == 1 || contact.cells[1]->GetDimension() != 1;
      return std::pair(cells.Locate(contact.cells[isFirst ? 0 : 1]), contact.param.GetParam());
    };
    // Contacts with equal rank and parameter keep the order in which they were found.
    std::stable_sort(contacts.all.begin(), contacts.all.end(),
                     [&](const VEXBodyContact& a, const VEXBodyContact& b) { return place(a) < place(b); });
    // The list is a member, not a local variable, so a plain return would copy it.
    return std::move(contacts.all);
  });
}
