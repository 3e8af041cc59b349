// The view and, beside or below it, what is open in front of it.

#include <algorithm>
#include <fstream>
#include <sstream>
#include <vector>

#include "VEXDlgContextualMenu.h"
#include "VEXDriver.h"
#include "VEXDriverAct.h"

using namespace vex_driver;

namespace {

/// Small things stand to the right of the view, the others in rows below it: a picture much wider than the view would
/// be shown so small that nobody could read its texts.
class Sheet {
public:
  Sheet(const VEXViewer& view, const std::vector<const VEXDialog*>& open) {
    _picture.imbue(std::locale::classic());
    int viewWidth = 0, viewHeight = 0;
    view.GetSize(viewWidth, viewHeight);
    Put(view, 0, 0, viewWidth, viewHeight);
    std::vector<const VEXDialog*> below;
    for (const VEXDialog* widget : open) {
      const auto [width, height] = SizeOf(*widget);
      if (_width + Gap + width <= std::max(viewWidth * 7 / 5, 1000))
        Put(*widget, _width + Gap, 0, width, height);
      else
        below.push_back(widget);
    }
    int x = 0, y = _height + Gap;
    for (const VEXDialog* widget : below) {
      const auto [width, height] = SizeOf(*widget);
      if (x > 0 && x + width > _width) {
        x = 0;
        y = _height + Gap;
      }
      Put(*widget, x, y, width, height);
      x += width + Gap;
    }
  }

  void Write(std::ostream& out) const {
    out << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << _width << "\" height=\"" << _height
        << "\" font-family=\"sans-serif\" font-size=\"13\">\n"
        << _picture.str() << "</svg>\n";
  }

private:
  static constexpr int Gap = 20;

  static std::pair<int, int> SizeOf(const VEXDialog& widget) {
    int width = 0, height = 0;
    widget.GetSize(width, height);
    return {width, height};
  }
  void Put(const auto& drawn, int x, int y, int width, int height) {
    _picture << "<g transform=\"translate(" << x << " " << y << ")\">\n";
    drawn.WriteSvg(_picture);
    _picture << "</g>\n";
    _width = std::max(_width, x + width);
    _height = std::max(_height, y + height);
  }

  std::ostringstream _picture;
  int _width = 0, _height = 0;
};

} // namespace

void VEXDriver::Save(const std::string& file) {
  std::vector<const VEXDialog*> open;
  for (const VEXDlgWindow* panel : Panels())
    open.push_back(panel);
  if (const VEXDlgContextualMenu* menu = VEXDlgContextualMenu::GetOpened())
    open.push_back(menu);
  const Sheet sheet(*View(), open);
  std::ofstream out(file);
  out.imbue(std::locale::classic());
  sheet.Write(out);
  out.close();
  if (!out)
    Refuse("The picture cannot be written to " + file);
}
