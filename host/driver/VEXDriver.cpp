#include "VEXDriver.h"

#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "VEXCldBody.h"
#include "VEXEventScope.h"
#include "VEXIPHKFactory.h"
#include "VEXMouseEvent.h"
#include "VEXReadBodies.h"
#include "VEXSysSettingRepository.h"
#include "VEXTopCreation.h"

namespace {

[[noreturn]] void Refuse(const std::string& why) { throw std::runtime_error(why); }

/// Runs an operator and answers its body; the geometry it stands on then belongs to the body alone.
VEXBody* Run(VEXGeoFactory& factory, VEXTopOperator& made, VEXGeometry* geometry) {
  made.Run();
  VEXBody* body = made.GetResult();
  factory.Remove(geometry);
  return body;
}

VEXKnotVector Knots(int poles, int degree) {
  if (poles < 2 || degree >= poles)
    Refuse("A spline of degree " + std::to_string(degree) + " needs more than " + std::to_string(poles) +
           " control points.");
  return degree ? VEXKnotVector(degree, 0, poles - degree) : VEXKnotVector(poles - 1);
}

} // namespace

VEXDriver::CleanStart::CleanStart() {
  if (VEXApplicationFrame::GetFrame())
    Refuse("Another driver is at work.");
  VEXSysSettingRepository::StartAfresh();
}

VEXDriver::VEXDriver(int width, int height)
    : _frame(width, height), _document(VEXDocument_var::Take(VEXDocument::CreatePart("Part"))),
      _editor(VEXFrmEditor_var::Take(new VEXFrmEditor(_document, _document->GetPart()))), _width(width),
      _height(height) {
  _read = VEXDlgNotify::GetRecords().size();
  VEXDlgNotify::SetResponder([this](const VEXDlgNotifyRecord&) {
    if (_answers.empty())
      return 1;
    const int answer = _answers.front();
    _answers.pop_front();
    return answer;
  });
  OpenView();
}

VEXDriver::~VEXDriver() {
  CloseEditor();
  VEXDlgNotify::SetResponder({});
  const VEXEventScope act;
  for (VEXDlgWindow* window : VEXDlgWindow::GetWindows())
    if (window != _frame.GetMainWindow())
      window->RequestDelayedDestruction();
}

VEXFrmWindow* VEXDriver::Window() const {
  VEXFrmWindow* window = _frame.GetLayout()->GetCurrentWindow();
  return window ? window : (Refuse("No view is open."), nullptr);
}

VEXViewer* VEXDriver::View() const { return Window()->GetViewer(); }

VEX3DViewpoint& VEXDriver::Camera() const { return *View()->GetMain3DViewpoint(); }

VEXISpecObject_var VEXDriver::Add(VEXBody* body) {
  const VEXEventScope act;
  return VEXIPHKFactory_var(_document->GetPartContainer())->CreateDatum(body);
}

VEXISpecObject_var VEXDriver::Add(VEXCurve* curve) {
  VEXTopData data;
  VEXEdgeOperator edge(Factory(), &data, curve);
  return Add(Run(*Factory(), edge, curve));
}

VEXISpecObject_var VEXDriver::Add(VEXSurface* surface) {
  VEXTopData data;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(Factory(), &data, surface, limits));
  return Add(Run(*Factory(), *skin, surface));
}

VEXISpecObject_var VEXDriver::Add(VEXCldBody* cloud) {
  const VEXEventScope act;
  return VEXIPHKFactory_var(_document->GetPartContainer())->CreateDatum(static_cast<VEXGeometry*>(cloud));
}

VEXISpecObject_var VEXDriver::AddCurve(const std::vector<VEXMathPoint>& poles, int degree) {
  VEXMathSetOfPoints set(static_cast<int>(poles.size()));
  for (std::size_t i = 0; i < poles.size(); ++i)
    set.SetPoint(static_cast<int>(i), poles[i]);
  return Add(Factory()->CreateNurbsCurve(Knots(set.GetNumberOfPoints(), degree), 0, set, nullptr));
}

VEXISpecObject_var VEXDriver::AddSurface(const VEXMathGridOfPoints& poles, int degreeU, int degreeV) {
  return Add(Factory()->CreateNurbsSurface(Knots(poles.GetNbRows(), degreeU), Knots(poles.GetNbColumns(), degreeV), 0,
                                           poles, nullptr));
}

std::vector<VEXISpecObject_var> VEXDriver::Open(const std::string& file) {
  const VEXEventScope act;
  std::vector<VEXISpecObject_var> features;
  for (VEXBody* body : VEXReadBodies(Factory(), file))
    features.push_back(Add(body));
  return features;
}

void VEXDriver::Place(const VEXMathTransformation& placement) {
  const VEXEventScope act;
  _editor->SetModelTransformation(placement);
}

void VEXDriver::Look(const VEXMathDirection& sight, const VEXMathDirection& up, bool perspective) {
  VEX3DViewpoint& camera = Camera();
  camera.BeginModification();
  camera.SetDirections(VEXMathDirectionf(sight), VEXMathDirectionf(up));
  camera.SetProjectionType(perspective ? VEXConicProjection : VEXParallelProjection);
  View()->Reframe();
  camera.EndModification();
}

void VEXDriver::Scale(double lengthOfPixel) {
  if (!(lengthOfPixel > 0))
    Refuse("A pixel needs a length.");
  Camera().SetZoom(static_cast<float>(1 / (lengthOfPixel * View()->GetMMInSupportUnit())));
}

void VEXDriver::Centre(const VEXMathPoint& point) { Camera().SetTarget(VEXMathPointf(point)); }

void VEXDriver::Resize(int width, int height) {
  Window()->UserResize(width, height);
  View()->SetGraphicSize(static_cast<float>(width), static_cast<float>(height));
}

void VEXDriver::OpenView() {
  const VEXEventScope act;
  if (!_editor)
    Refuse("The part is closed.");
  new VEXFrmWindow(_editor, "Part", _width, _height);
}

void VEXDriver::CloseView() { Window()->UserClose(); }

void VEXDriver::CloseEditor() {
  if (!_editor)
    return;
  _editor->Close();
  _editor = VEXFrmEditor_var();
}

VEXMathPoint2Df VEXDriver::PixelOf(const VEXSpot& spot) const {
  if (spot.isPixel)
    return spot.pixel;
  float width, height;
  View()->GetGraphicSize(width, height);
  const VEXMathPoint inScene = _editor->GetModelTransformation() * spot.point;
  VEXMathPoint2Df pixel;
  Camera().ComputePixelFromModel(inScene, width, height, View()->GetMMInSupportUnit(), pixel.x, pixel.y,
                                 Camera().GetStretchRatio());
  return pixel;
}

void VEXDriver::Mouse(int act, const VEXMathPoint2Df& at, VEXKeys keys) {
  _mouse = at;
  View()->UserMouse(act, at.x, at.y, keys);
}

void VEXDriver::Move(const VEXSpot& spot, VEXKeys keys) { Mouse(VEXMouseEvent::Move, PixelOf(spot), keys); }
void VEXDriver::Down(VEXKeys keys) { Mouse(VEXMouseEvent::Press, _mouse, keys); }
void VEXDriver::Up(VEXKeys keys) { Mouse(VEXMouseEvent::Release, _mouse, keys); }

void VEXDriver::Click(const VEXSpot& spot, VEXKeys keys) {
  Move(spot, keys);
  Down(keys);
  Up(keys);
}

void VEXDriver::DoubleClick(const VEXSpot& spot, VEXKeys keys) {
  Click(spot, keys);
  Mouse(VEXMouseEvent::SecondPress, _mouse, keys);
  Up(keys);
}

void VEXDriver::Drag(const VEXSpot& from, const VEXSpot& to, VEXKeys keys, int moves) {
  const VEXMathPoint2Df start = PixelOf(from), end = PixelOf(to);
  Move(from, keys);
  Down(keys);
  for (int i = 1; i <= moves; ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(moves);
    Mouse(VEXMouseEvent::Move, {start.x + (end.x - start.x) * part, start.y + (end.y - start.y) * part}, keys);
  }
  Up(keys);
}

void VEXDriver::Close(const char* name) {
  const std::vector<VEXDlgWindow*> windows = VEXDlgWindow::GetWindows();
  for (auto window = windows.rbegin(); window != windows.rend(); ++window)
    if (!name || (*window)->GetName() == name) {
      if (!(*window)->UserClose())
        Refuse("The window " + std::string((*window)->GetName().ConvertToChar()) + " cannot be closed.");
      return;
    }
  std::string shown;
  for (const VEXDlgWindow* window : windows)
    shown += std::string(" ") + window->GetName().ConvertToChar();
  Refuse("No such window; there are:" + shown);
}

std::vector<VEXDlgNotifyRecord> VEXDriver::Messages() {
  const std::vector<VEXDlgNotifyRecord>& all = VEXDlgNotify::GetRecords();
  const std::vector<VEXDlgNotifyRecord> unread(all.begin() + static_cast<std::ptrdiff_t>(std::min(_read, all.size())),
                                               all.end());
  _read = all.size();
  return unread;
}

void VEXDriver::Save(const std::string& file) {
  constexpr int Gap = 20;
  std::ostringstream picture;
  int x = 0, height = 0;
  const auto put = [&](const auto& drawn, int w, int h) {
    picture << "<g transform=\"translate(" << x << ")\">\n";
    drawn.WriteSvg(picture);
    picture << "</g>\n";
    x += w + Gap;
    height = std::max(height, h);
  };
  int w = 0, h = 0;
  View()->GetSize(w, h);
  put(*View(), w, h);
  for (const VEXDlgWindow* window : VEXDlgWindow::GetWindows())
    if (!dynamic_cast<const VEXFrmWindow*>(window)) {
      window->GetSize(w, h);
      put(*window, w, h);
    }
  std::ofstream out(file);
  out << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << x - Gap << "\" height=\"" << height
      << "\" font-family=\"sans-serif\" font-size=\"13\">\n"
      << picture.str() << "</svg>\n";
  out.close();
  if (!out)
    Refuse("The picture cannot be written to " + file);
}
