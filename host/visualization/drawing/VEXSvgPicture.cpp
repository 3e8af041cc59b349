/*
 * Writes a whole SVG document from back to front, as later elements cover earlier ones: the
 * ground, what belongs to the scene, then what lies over it. In each of these two rounds the faces
 * in space become triangles, of which VEXHiddenSurfaces settles what is painted. Figures follow,
 * and in the scene those that are not flat are tested against the same surfaces.
 */
#include "VEXSvgPicture.h"

#include <ostream>

#include "VEXHiddenSurfaces.h"
#include "VEXPlainNumbers.h"
#include "VEXSvgPaint.h"
#include "VEXSvgWriter.h"

namespace {
/// In space it is seen also where others coincide with it.
bool IsLit(const VEXDrawnItem& item) { return item.attributes.IsHighlight() && !item.isFlat; }
} // namespace

void VEXSvgPicture::Write(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  out << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << VEXSvgNumber(_width) << "\" height=\""
      << VEXSvgNumber(_height) << "\">\n";
  VEXSvgWriter writer(out, _scene, _width, _height, _lighting);
  writer.WriteGround(_ground);
  for (const bool overScene : {false, true}) {
    std::vector<VEXScreenTriangle> triangles;
    // The index goes along with the triangles, so WriteFaces must get this same list to find their
    // items again.
    for (const bool isLit : {true, false}) // of faces that coincide the first is painted
      for (std::size_t i = 0; i < _items.size(); ++i)
        if (_items[i].overScene == overScene && _items[i].kind == VEXDrawnItem::Faces && !_items[i].isFlat &&
            IsLit(_items[i]) == isLit)
          writer.AddTriangles(_items[i], static_cast<int>(i), triangles);
    // Rounded up, so that a width of 100.5 has 101 columns and the broken one at the border counts
    // too.
    const VEXHiddenSurfaces surfaces(std::move(triangles), static_cast<int>(std::ceil(_width)),
                                     static_cast<int>(std::ceil(_height)));
    writer.WriteFaces(_items, surfaces);
    for (const bool isLabel : {false, true}) // which hides the lines behind it
      for (const bool isLit : {false, true})
        for (const VEXDrawnItem& item : _items)
          if (item.overScene == overScene && isLabel == (item.kind == VEXDrawnItem::Writing && !item.isFlat) &&
              IsLit(item) == isLit)
            writer.WriteFigure(item, overScene || item.isFlat ? nullptr : &surfaces);
  }
  out << "</svg>\n";
}
