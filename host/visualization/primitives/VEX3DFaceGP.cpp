/*
 * Keeps a face's triangles, strips and fans as given and derives from them what drawing needs: a
 * bounding sphere, runs of triangles with boxes, and the face as seen through a projector. Runs
 * and the last view are kept in mutable members that const methods fill on demand. They need no
 * reset, because points and indices don't change after construction; code that changes them would
 * have to clear both.
 */
#include "VEX3DFaceGP.h"

#include <cstring>
#include <numeric>
#include <type_traits>

#include "VEXMathBox.h"
#include "VEXRender.h"

VEX3DFaceGP::VEX3DFaceGP(const float* vertices, int vertexFloats, const float* normals, int normalFloats,
                         const int* triangles, int triangleCount, const int* strips, int stripCount,
                         const int* stripSizes, const int* fans, int fanCount, const int* fanSizes, int, int)
    : _vertices(vertices, vertices + vertexFloats), _normals(normals, normals + normalFloats),
      _triangles(triangles, triangles + 3 * triangleCount), _stripSizes(stripSizes, stripSizes + stripCount),
      _fanSizes(fanSizes, fanSizes + fanCount) {
  // The index rows have no length of their own: it is the sum of the sizes, so those must be
  // copied first. Sizes 4 and 5 mean 9 indices.
  _strips.assign(strips, strips + std::accumulate(_stripSizes.begin(), _stripSizes.end(), 0));
  _fans.assign(fans, fans + std::accumulate(_fanSizes.begin(), _fanSizes.end(), 0));
}

// Counts have the units of the constructor: coordinates for vertices and normals, but whole
// triangles, strips and fans. The pointers lead into the face's own rows and are good only while
// it lives.
void VEX3DFaceGP::Get(const float*& vertices, int& vertexFloats, const float*& normals, int& normalFloats,
                      const int*& triangles, int& triangleCount, const int*& strips, int& stripCount,
                      const int*& stripSizes, const int*& fans, int& fanCount, const int*& fanSizes) const {
  vertices = _vertices.data();
  vertexFloats = static_cast<int>(_vertices.size());
  normals = _normals.data();
  normalFloats = static_cast<int>(_normals.size());
  triangles = _triangles.data();
  triangleCount = static_cast<int>(_triangles.size() / 3);
  strips = _strips.data();
  stripCount = static_cast<int>(_stripSizes.size());
  stripSizes = _stripSizes.data();
  fans = _fans.data();
  fanCount = static_cast<int>(_fanSizes.size());
  fanSizes = _fanSizes.data();
}

VEX3DBoundingSphere VEX3DFaceGP::ComputeBox() const {
  VEXMathBox box;
  for (std::size_t i = 0; i < _vertices.size(); i += 3)
    box.Add(VEXMathPoint(VEXMathPointf(&_vertices[i])));
  // Without points the sphere stays unset, which stands for holding everything.
  if (box.IsEmpty())
    return {};
  const VEXMathPoint centre = box.GetLow() + (box.GetHigh() - box.GetLow()) / 2;
  // Half the diagonal reaches the corners of the box: one of 2 by 2 by 1 has diagonal 3 and radius
  // 1.5.
  return {VEXMathPointf(centre), static_cast<float>(box.GetDiagonal() / 2)};
}

VEXMathVectorf VEX3DFaceGP::GetNormal(int offset) const {
  // Exactly three coordinates mean one normal for all points; otherwise a normal has the same
  // offset as its vertex.
  if (_normals.size() == 3)
    return VEXMathVectorf(_normals.data());
  return offset + 2 < static_cast<int>(_normals.size()) ? VEXMathVectorf(&_normals[offset]) : VEXMathVectorf();
}

const std::vector<VEX3DFaceGP::Run>& VEX3DFaceGP::GetRuns() const {
  if (_runs.empty())
    ForEachTriangle([&](int a, int b, int c) {
      // A run is full at 192 corners, so 130 triangles give runs of 64, 64 and 2. Its box starts
      // as a single point of its first triangle and grows from there.
      if (_runs.empty() || _runs.back().corners.size() == 3 * TrianglesInARun)
        _runs.push_back({VEXMathPointf(&_vertices[a]), VEXMathPointf(&_vertices[a]), {}});
      Run& run = _runs.back();
      for (const int corner : {a, b, c}) {
        run.corners.push_back(corner);
        const VEXMathPointf p(&_vertices[corner]);
        run.low = {std::min(run.low.x, p.x), std::min(run.low.y, p.y), std::min(run.low.z, p.z)};
        run.high = {std::max(run.high.x, p.x), std::max(run.high.y, p.y), std::max(run.high.z, p.z)};
      }
    });
  return _runs;
}

namespace {

std::vector<int> CornersOf(const VEX3DFaceGP& face) {
  std::vector<int> corners;
  corners.reserve(face.GetVertices().size() * 2); // a grid has twice as many triangles as points
  face.ForEachTriangle([&corners](int a, int b, int c) {
    // Offsets into coordinates become numbers of points, 6 becoming 2, since pixels are stored one
    // per point.
    for (const int corner : {a, b, c})
      corners.push_back(corner / 3);
  });
  return corners;
}

} // namespace

const VEX3DFaceGP::Seen& VEX3DFaceGP::See(const VEXProjector& projector) const {
  static_assert(std::is_trivially_copyable_v<VEXProjector>);
  // Compares bytes, so any difference at all in the projector leads to a new view.
  if (_seen && std::memcmp(&_seen->by, &projector, sizeof projector) == 0)
    return *_seen;
  auto seen = std::make_unique<Seen>();
  seen->by = projector;
  std::vector<VEXMathPoint> pixels;
  std::vector<VEXMathVectorf> normals;
  pixels.reserve(_vertices.size() / 3);
  normals.reserve(_vertices.size() / 3);
  // Turning a direction is linear, so the three turned axes, weighted by a normal's parts, give
  // the turned normal without a projector call per point.
  const VEXMathVectorf x(projector.ToScreen({1, 0, 0})), y(projector.ToScreen({0, 1, 0})),
      z(projector.ToScreen({0, 0, 1})); // once for all
  for (std::size_t i = 0; i + 2 < _vertices.size(); i += 3) {
    pixels.push_back(projector.ToPixel(VEXMathPointf(&_vertices[i])));
    const VEXMathVectorf normal(GetNormal(static_cast<int>(i)));
    normals.push_back(x * normal.x + y * normal.y + z * normal.z);
    // One point behind the eye is enough to mark the whole face.
    seen->reachesBehindEye |= projector.IsBehindEye(pixels.back());
  }
  seen->corners = _seen ? _seen->corners : VEXSharedRow(CornersOf(*this)); // the same from everywhere
  seen->pixels = std::move(pixels);
  seen->normals = std::move(normals);
  // Replaced only now, as the corners above come from the old view. References from an earlier
  // call end here.
  _seen = std::move(seen);
  return *_seen;
}

void VEX3DFaceGP::DrawOn(VEXRender& render) { render.DrawFace(*this); }
