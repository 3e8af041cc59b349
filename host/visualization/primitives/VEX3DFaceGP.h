#pragma once

#include <memory>
#include <vector>

#include "VEX3DBoundingSphere.h"
#include "VEXGraphicPrimitive.h"
#include "VEXPixelImage.h"
#include "VEXProjector.h"
#include "VEXSharedRow.h"

/// A face as triangles. All indices are offsets into the coordinates: 0, 3, 6 are the first three points.
class VEX3DFaceGP : public VEXClass<VEX3DFaceGP, VEXGraphicPrimitive> {
public:
  /// Counts of vertices and normals are numbers of coordinates. A strip or fan is a run of its size in the indices.
  VEX3DFaceGP(const float* vertices, int vertexFloats, const float* normals, int normalFloats, const int* triangles,
              int triangleCount, const int* strips = nullptr, int stripCount = 0, const int* stripSizes = nullptr,
              const int* fans = nullptr, int fanCount = 0, const int* fanSizes = nullptr, int = 3, int = 21);

  void Get(const float*& vertices, int& vertexFloats, const float*& normals, int& normalFloats, const int*& triangles,
           int& triangleCount, const int*& strips, int& stripCount, const int*& stripSizes, const int*& fans,
           int& fanCount, const int*& fanSizes) const;
  VEX3DBoundingSphere ComputeBox() const;

  const std::vector<float>& GetVertices() const { return _vertices; }
  const std::vector<float>& GetNormals() const { return _normals; }
  /// Unit normal at a point; a planar face has one for all.
  VEXMathVectorf GetNormal(int offset) const;

  // For each vertex its two parameters on the surface and its three coordinates in an image, of which the first runs
  // along it from 0 to 1. Null: none.
  void SetUVs(const float* uvs) { Copy(uvs, 2, _uvs); }
  const float* GetUVs() const { return _uvs.empty() ? nullptr : _uvs.data(); }
  void SetTextureCoordinates(const float* coordinates) { Copy(coordinates, 3, _textureCoordinates); }
  const float* GetTextureCoordinates() const {
    return _textureCoordinates.empty() ? nullptr : _textureCoordinates.data();
  }
  /// The image that it is painted with; null: it has the colour of its attributes.
  void SetTexture(VEXPixelImage* image) { _texture = image; }
  VEXPixelImage* GetTexture() const { return _textureCoordinates.empty() ? nullptr : _texture; }

  /// Calls f with the three offsets of each triangle.
  template <class F> void ForEachTriangle(F f) const;

  /// The triangles in runs with a box around each, made when first asked for.
  struct Run {
    VEXMathPointf low, high;
    std::vector<int> corners; // three a triangle
  };
  const std::vector<Run>& GetRuns() const;
  /// As it was seen last; most faces are drawn many times from one place.
  struct Seen {
    VEXProjector by;
    bool reachesBehindEye = false;
    VEXSharedRow<VEXMathPoint> pixels;
    VEXSharedRow<VEXMathVectorf> normals;
    VEXSharedRow<int> corners; // three pixels a triangle, from 0
  };
  const Seen& See(const VEXProjector&) const;

  static constexpr std::size_t TrianglesInARun = 64;
  /// One run would hold it: its box costs more than it saves.
  bool IsSmall() const { return _triangles.size() / 3 + _strips.size() + _fans.size() <= TrianglesInARun; }

protected:
  void DrawOn(VEXRender&) override;

private:
  void Copy(const float* from, std::size_t perVertex, std::vector<float>& to) const {
    to.assign(from, from ? from + _vertices.size() / 3 * perVertex : from);
  }

  std::vector<float> _vertices, _normals, _uvs, _textureCoordinates;
  VEXVar<VEXPixelImage> _texture;
  std::vector<int> _triangles, _strips, _stripSizes, _fans, _fanSizes;
  mutable std::vector<Run> _runs;
  mutable std::unique_ptr<const Seen> _seen;
};

/// A flat face: one normal for all its points.
class VEX3DPlanarFaceGP : public VEXClass<VEX3DPlanarFaceGP, VEX3DFaceGP> {
public:
  using VEXClass::VEXClass;
};

template <class F> void VEX3DFaceGP::ForEachTriangle(F f) const {
  for (std::size_t i = 0; i + 2 < _triangles.size(); i += 3)
    f(_triangles[i], _triangles[i + 1], _triangles[i + 2]);
  const int* corner = _strips.data();
  for (const int size : _stripSizes) {
    for (int i = 2; i < size; ++i) // every second one the other way round
      f(corner[i - 2 + i % 2], corner[i - 1 - i % 2], corner[i]);
    corner += size;
  }
  corner = _fans.data();
  for (const int size : _fanSizes) {
    for (int i = 2; i < size; ++i)
      f(corner[0], corner[i - 1], corner[i]);
    corner += size;
  }
}
