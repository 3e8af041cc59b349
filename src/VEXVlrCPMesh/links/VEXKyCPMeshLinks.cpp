/*
 * Keeps at most one link for each of the four borders of a mesh and answers what lies beyond them.
 * AddLink and GetLink turn a direction and an index into a slot number through FindBorder;
 * searches by mesh run over the slots and turn the number back with DirectionOf. GetLink and
 * GetLinkToMesh answer with the default values of the link structs when nothing fits, so changing
 * those defaults changes what callers see.
 */
#include "VEXKyCPMeshLinks.h"

#include <array>
#include <optional>

namespace {

struct VEXKyCPLink {
  int otherMesh = -1, otherDirection = 0, otherIndex = -1, orientation = 1;
  friend bool operator==(const VEXKyCPLink&, const VEXKyCPLink&) = default;
};

class VEXKyCPMeshLinksImpl : public VEXKyCPMeshLinks {
public:
  explicit VEXKyCPMeshLinksImpl(int mesh) : _mesh(mesh) {}

  // A second link on the same border replaces the first. A direction other than 1 or 2, or a
  // negative index, is dropped silently.
  void AddLink(const int& ownMesh, const int& ownDirection, const int& ownIndex, const int& otherMesh,
               const int& otherDirection, const int& otherIndex, const int& orientation) override {
    const int border = FindBorder(ownDirection, ownIndex);
    if (border >= 0)
      _links[border] = Own{{otherMesh, otherDirection, otherIndex, orientation}, ownMesh, ownIndex};
  }
  void GetLink(int direction, int index, int& otherMesh, int& otherDirection, int& otherIndex,
               int& orientation) const override {
    const int border = FindBorder(direction, index);
    const Own link = border >= 0 && _links[border] ? *_links[border] : Own();
    otherMesh = link.otherMesh;
    Give(link, otherDirection, otherIndex, orientation);
  }
  void GetLinkToMesh(int mesh, int& ownDirection, int& ownIndex, int& otherMesh, int& otherDirection, int& otherIndex,
                     int& orientation) const override {
    const int border = FindLinkTo(mesh);
    const Own link = border >= 0 ? *_links[border] : Own();
    ownDirection = border >= 0 ? DirectionOf(border) : 0;
    // The index as AddLink got it: a last row added as 7 comes back as 7, not as 1.
    ownIndex = link.index;
    otherMesh = link.otherMesh;
    Give(link, otherDirection, otherIndex, orientation);
  }
  bool GetLinkToMeshInfo(int mesh, int& otherDirection, int& otherIndex, int& orientation) const override {
    for (const auto& link : _links)
      if (link) {
        // Written before the test, which is what leaves the last link's values behind on failure.
        // With no link at all the arguments stay untouched.
        Give(*link, otherDirection, otherIndex, orientation);
        if (link->otherMesh == mesh)
          return true;
      }
    return false;
  }
  bool IsLinkedToMesh(int mesh) const override { return FindLinkTo(mesh) >= 0; }
  bool IsEqual(VEXKyCPMeshLinks*) const override;
  int GetMeshIndex() const override { return _mesh; }
  bool GetFirstLinkedBorder(int& border) const override {
    const auto first = std::find_if(_links.begin(), _links.end(), [](const auto& link) { return link.has_value(); });
    border = first == _links.end() ? -1 : static_cast<int>(first - _links.begin()) + 1;
    return border > 0;
  }

private:
  struct Own : VEXKyCPLink {
    int mesh = 0, index = -1;
  };

  // First row, last row, first column, last column.
  static int FindBorder(int direction, int index) {
    // Direction 2 with index 7 gives 2 * 1 + 1 = 3, and DirectionOf(3) leads back to 2.
    return (direction == 1 || direction == 2) && index >= 0 ? 2 * (direction - 1) + (index > 0) : -1;
  }
  static int DirectionOf(int border) { return border / 2 + 1; }
  static void Give(const VEXKyCPLink& link, int& otherDirection, int& otherIndex, int& orientation) {
    otherDirection = link.otherDirection, otherIndex = link.otherIndex, orientation = link.orientation;
  }
  // Where several borders lead to the same mesh, the lowest slot wins.
  int FindLinkTo(int mesh) const {
    for (int border = 0; border < 4; ++border)
      if (_links[border] && _links[border]->otherMesh == mesh)
        return border;
    return -1;
  }

  int _mesh;
  std::array<std::optional<Own>, 4> _links;
};

bool VEXKyCPMeshLinksImpl::IsEqual(VEXKyCPMeshLinks* other) const {
  if (!other)
    return false;
  for (int border = 0; border < 4; ++border) {
    const auto& own = _links[border];
    VEXKyCPLink same;
    other->GetLink(DirectionOf(border), border % 2, same.otherMesh, same.otherDirection, same.otherIndex,
                   same.orientation);
    // Only the VEXKyCPLink part is compared, so own indices 3 and 7, both meaning the last line,
    // make no difference. An empty slot has to match the defaults that GetLink gives.
    if (own ? own->mesh != _mesh || same != *own : same != VEXKyCPLink())
      return false;
  }
  return true;
}

} // namespace

VEXKyCPMeshLinks* VEXCreateKyCPMeshLinks(int mesh) { return new VEXKyCPMeshLinksImpl(mesh); }
