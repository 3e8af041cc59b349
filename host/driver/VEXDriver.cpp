/*
 * Drives the application as a user would, with a part, its editor and a view that it opens itself.
 * Actions run inside Act and end in Refuse when they cannot be done; the code after a Refuse
 * relies on its not returning. A spot becomes a pixel in PixelOf, and Mouse checks that pixel,
 * remembers it in _mouse and passes it to the view pointed at. Down, Up and the later parts of a
 * click act at the remembered place. Geometry enters the part as datum features through the Add
 * methods.
 */
#include "VEXDriver.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "VEXCldBody.h"
#include "VEXDiaNoEngine.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDriverAct.h"
#include "VEXIPHKFactory.h"
#include "VEXMouseEvent.h"
#include "VEXReadBodies.h"
#include "VEXSysSettingRepository.h"
#include "VEXTopCreation.h"

using namespace vex_driver;

VEXDriver::Desk::Desk() : read(VEXDlgNotify::GetRecords().size()) {
  // At this point the driver has not made its own frame, so one that exists belongs to somebody
  // else.
  if (VEXApplicationFrame::GetFrame())
    Refuse("Another driver is at work.");
  VEXSysSettingRepository::StartAfresh();
  // Queued answers are used up in order, one for each notice, and an empty queue answers 1. With 2
  // and 3 queued, three notices get 2, 3 and 1.
  VEXDlgNotify::SetResponder([this](const VEXDlgNotifyRecord&) {
    if (answers.empty())
      return 1;
    const int answer = answers.front();
    answers.pop_front();
    return answer;
  });
}

// The responder captures this desk, so it must be taken away before the desk is gone.
VEXDriver::Desk::~Desk() { VEXDlgNotify::SetResponder({}); }

VEXDriver::VEXDriver(int width, int height)
    : _frame(width, height), _document(VEXDocument_var::Take(VEXDocument::CreatePart("Part"))),
      _editor(VEXFrmEditor_var::Take(new VEXFrmEditor(_document, _document->GetPart()))), _width(width),
      _height(height) {
  OpenView();
}

VEXDriver::~VEXDriver() {
  {
    // Cancelling the commands and ending the panels share this scope. The inner block closes it
    // before CloseEditor runs, so the editor is still there while they are dealt with.
    const VEXEventScope event;
    VEXCommandSelector::GetCommandSelectorInstance()->CancelAll();
    for (VEXDlgWindow* panel : Panels())
      panel->RequestDelayedDestruction();
  }
  CloseEditor();
}

// The part

VEXFrmEditor& VEXDriver::OpenEditor() const {
  if (!_editor)
    Refuse("The part is closed.");
  return *_editor;
}

VEXISpecObject_var VEXDriver::Add(VEXBody* body) {
  return Act([&] { return VEXIPHKFactory_var(_document->GetPartContainer())->CreateDatum(body); });
}

VEXISpecObject_var VEXDriver::Add(VEXCldBody* cloud) {
  // The cast selects the CreateDatum that takes a geometry.
  return Act(
      [&] { return VEXIPHKFactory_var(_document->GetPartContainer())->CreateDatum(static_cast<VEXGeometry*>(cloud)); });
}

namespace {

/// Runs an operator and answers its body; the geometry it stands on then belongs to the body alone.
VEXBody* Run(VEXGeoFactory& factory, VEXTopOperator& made, VEXGeometry* geometry) {
  made.Run();
  VEXBody* body = made.GetResult();
  factory.Remove(geometry);
  return body;
}

} // namespace

VEXISpecObject_var VEXDriver::Add(VEXCurve* curve) {
  VEXTopData data;
  VEXEdgeOperator edge(Factory(), &data, curve);
  // Run answers a body, so this calls the Add for bodies and does not recurse.
  return Add(Run(*Factory(), edge, curve));
}

VEXISpecObject_var VEXDriver::Add(VEXSurface* surface) {
  VEXTopData data;
  VEXSurLimits limits;
  // The skin is cut to the surface's own limits, so the whole surface is added.
  surface->GetLimits(limits);
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(Factory(), &data, surface, limits));
  return Add(Run(*Factory(), *skin, surface));
}

namespace {

VEXKnotVector Knots(int poles, int degree) {
  // A degree below the number of poles keeps poles - degree at 1 or more.
  if (poles < 2 || degree < 0 || degree >= poles)
    Refuse("No spline of degree " + std::to_string(degree) + " has " + std::to_string(poles) + " control points.");
  // Five poles of degree 3 pass 3, 0 and 2, as such a spline has 5 - 3 = 2 spans. Degree 0 takes
  // the other constructor, with poles - 1.
  return degree ? VEXKnotVector(degree, 0, poles - degree) : VEXKnotVector(poles - 1);
}

/// Adds geometry that is of no other use: refused, it goes.
template <class G> VEXISpecObject_var AddNew(VEXDriver& driver, G* geometry) {
  try {
    // The type of G decides between the Add for curves and the one for surfaces.
    return driver.Add(geometry);
  } catch (...) {
    driver.Factory()->Remove(geometry);
    throw;
  }
}

} // namespace

VEXISpecObject_var VEXDriver::AddCurve(const std::vector<VEXMathPoint>& poles, int degree) {
  VEXMathSetOfPoints set(static_cast<int>(poles.size()));
  for (std::size_t i = 0; i < poles.size(); ++i)
    set.SetPoint(static_cast<int>(i), poles[i]);
  return AddNew(*this, Factory()->CreateNurbsCurve(Knots(set.GetNumberOfPoints(), degree), 0, set, nullptr));
}

VEXISpecObject_var VEXDriver::AddSurface(const VEXMathGridOfPoints& poles, int degreeU, int degreeV) {
  // Rows of the grid run with U and columns with V, so each degree is checked against its own
  // count.
  return AddNew(*this, Factory()->CreateNurbsSurface(Knots(poles.GetNbRows(), degreeU),
                                                     Knots(poles.GetNbColumns(), degreeV), 0, poles, nullptr));
}

std::vector<VEXISpecObject_var> VEXDriver::Open(const std::string& file) {
  return Act([&] {
    std::vector<VEXISpecObject_var> features;
    const VEXIPHKFactory_var factory(_document->GetPartContainer());
    // The features come back in the order in which the bodies were read.
    for (VEXBody* body : VEXReadBodies(Factory(), file))
      features.push_back(factory->CreateDatum(body));
    return features;
  });
}

void VEXDriver::Place(const VEXMathTransformation& placement) {
  Act([&] { OpenEditor().SetModelTransformation(placement); });
}

// The view

VEXFrmWindow* VEXDriver::Window() const {
  VEXFrmWindow* window = _frame.GetLayout()->GetCurrentWindow();
  if (!window)
    Refuse("No view is open.");
  return window;
}

VEXViewer* VEXDriver::View() const { return Window()->GetViewer(); }

VEX3DViewpoint& VEXDriver::Camera() const { return *View()->GetMain3DViewpoint(); }

void VEXDriver::Look(const VEXMathDirection& sight, const VEXMathDirection& up, bool perspective) {
  Act([&] {
    VEX3DViewpoint& camera = Camera();
    camera.BeginModification();
    camera.SetDirections(VEXMathDirectionf(sight), VEXMathDirectionf(up));
    camera.SetProjectionType(perspective ? VEXConicProjection : VEXParallelProjection);
    // Reframing waits until directions and projection are set, because what fits into the view
    // depends on both.
    View()->Reframe();
    camera.EndModification();
  });
}

void VEXDriver::Scale(double lengthOfPixel) {
  // Written this way round, the test refuses NaN as well as zero and negative lengths.
  if (!(lengthOfPixel > 0))
    Refuse("A pixel needs a length.");
  // A pixel of 0.5 with 0.25 millimetres to the support unit gives a zoom of 1 / 0.125 = 8.
  Act([&] { Camera().SetZoom(static_cast<float>(1 / (lengthOfPixel * View()->GetMMInSupportUnit()))); });
}

void VEXDriver::Centre(const VEXMathPoint& point) {
  // The point is given in the part, but the camera stands in the scene, so the model
  // transformation that Place sets is applied first.
  Act([&] { Camera().SetTarget(VEXMathPointf(OpenEditor().GetModelTransformation() * point)); });
}

void VEXDriver::Turn(const VEXMathDirection& axis, double degrees) {
  Act([&] { Camera().UserTurn(axis, degrees); });
}

void VEXDriver::Resize(int width, int height) {
  Act([&] {
    if (!Window()->UserResize(width, height))
      Refuse("A view cannot have this size.");
  });
}

void VEXDriver::OpenView() {
  // The pointer is not kept here; Window asks the frame's layout for the current window each time.
  Act([&] { new VEXFrmWindow(&OpenEditor(), "Part", _width, _height); });
}

void VEXDriver::CloseView() {
  Act([&] { Window()->UserClose(); });
}

void VEXDriver::CloseEditor() {
  // The field is emptied before Close runs, so OpenEditor already refuses during the closing and a
  // second call does nothing.
  if (const VEXFrmEditor_var editor = std::exchange(_editor, VEXFrmEditor_var()))
    editor->Close();
}

// Mouse and keys

VEXViewer* VEXDriver::Pointed() const {
  if (!_panelView)
    return View();
  const std::vector<VEXViewer*>& viewers = VEXViewer::GetViewers();
  // The panel may have ended since its view was chosen. The pointer is therefore looked up among
  // the present viewers before IsReachable is called through it.
  if (std::find(viewers.begin(), viewers.end(), _panelView) == viewers.end() || !_panelView->IsReachable())
    Refuse("The view of the panel is not there, or greyed.");
  return _panelView;
}

VEX2DViewpoint& VEXDriver::FlatView() const {
  VEX2DViewpoint* flat = Pointed()->GetMain2DViewpoint();
  if (!flat)
    Refuse("The mouse is in no flat view.");
  return *flat;
}

void VEXDriver::Pan(float dx, float dy) {
  Act([&] { FlatView().UserPan(dx, dy); });
}

void VEXDriver::Zoom(float factor) {
  Act([&] { FlatView().UserZoom(factor); });
}

void VEXDriver::DragCompass(int mode, const VEXSpot& from, const VEXSpot& to) {
  Act([&] { OpenEditor().Get3DCompass()->UserDrag(mode, PixelOf(from), PixelOf(to)); });
}

void VEXDriver::PickInTree(const VEXISpecObject_var& feature, VEXKeys keys) {
  Act([&] { OpenEditor().UserPickInTree(feature, keys); });
}

VEXMathPoint2Df VEXDriver::PixelOf(const VEXSpot& spot) const {
  if (spot.isPixel)
    return spot.pixel;
  // A pixel has been answered above for either kind of view. A point needs the camera of the
  // part's view, so it has no meaning in a panel.
  if (_panelView)
    Refuse("The view of a panel is pointed at by pixels.");
  float width, height;
  View()->GetGraphicSize(width, height);
  const VEXMathPoint inScene = OpenEditor().GetModelTransformation() * spot.point;
  VEXMathPoint2Df pixel;
  Camera().ComputePixelFromModel(inScene, width, height, View()->GetMMInSupportUnit(), pixel.x, pixel.y,
                                 Camera().GetStretchRatio());
  return pixel;
}

void VEXDriver::Mouse(int act, const VEXMathPoint2Df& at, VEXKeys keys) {
  float width, height;
  Pointed()->GetGraphicSize(width, height);
  const bool isInside = at.x >= 0 && at.x <= width && at.y >= 0 && at.y <= height;
  // Moves and releases may lie outside, as a drag can leave the view, but presses may not. The
  // edges count as inside: in a view 800 wide a press at 800 passes and one at 801 is refused. A
  // refusal leaves _mouse as it was.
  if (!isInside && act != VEXMouseMove && act != VEXMouseRelease)
    Refuse("The pixel " + std::to_string(at.x) + ", " + std::to_string(at.y) + " lies outside of the view.");
  _mouse = at;
  Pointed()->UserMouse(act, at.x, at.y, keys);
}

void VEXDriver::Move(const VEXSpot& spot, VEXKeys keys) {
  Act([&] { Mouse(VEXMouseMove, PixelOf(spot), keys); });
}

void VEXDriver::Down(VEXKeys keys) {
  Act([&] { Mouse(VEXMousePress, _mouse, keys); });
}

void VEXDriver::Up(VEXKeys keys) {
  Act([&] { Mouse(VEXMouseRelease, _mouse, keys); });
}

void VEXDriver::Click(const VEXSpot& spot, VEXKeys keys) {
  Act([&] {
    // The move comes first because it sets _mouse, where the press and the release then happen.
    Mouse(VEXMouseMove, PixelOf(spot), keys);
    Mouse(VEXMousePress, _mouse, keys);
    Mouse(VEXMouseRelease, _mouse, keys);
  });
}

void VEXDriver::DoubleClick(const VEXSpot& spot, VEXKeys keys) {
  Act([&] {
    // A whole click comes first, so the view gets a move, press, release, second press and
    // release, all at one pixel.
    Click(spot, keys);
    Mouse(VEXMouseSecondPress, _mouse, keys);
    Mouse(VEXMouseRelease, _mouse, keys);
  });
}

void VEXDriver::RightClick(const VEXSpot& spot, VEXKeys keys) {
  Act([&] {
    Mouse(VEXMouseMove, PixelOf(spot), keys);
    Mouse(VEXMouseRightPress, _mouse, keys);
  });
}

void VEXDriver::Drag(const VEXSpot& from, const VEXSpot& to, VEXKeys keys, int moves) {
  if (moves < 1)
    Refuse("A drag needs moves.");
  Act([&] {
    // Both ends become pixels before the press. If the drag changes the camera or the model, the
    // end does not shift under way.
    const VEXMathPoint2Df start = PixelOf(from), end = PixelOf(to);
    Mouse(VEXMouseMove, start, keys);
    Mouse(VEXMousePress, start, keys);
    for (int i = 1; i <= moves; ++i) {
      const float part = static_cast<float>(i) / static_cast<float>(moves);
      // From x = 10 to 50 in 4 moves the mouse goes to 20, 30, 40 and 50. At part 1 std::lerp
      // gives the end exactly, so the release below happens there.
      Mouse(VEXMouseMove, {std::lerp(start.x, end.x, part), std::lerp(start.y, end.y, part)}, keys);
    }
    Mouse(VEXMouseRelease, _mouse, keys);
  });
}

void VEXDriver::Key(int code) {
  Act([&] {
    // Keys go to the part's view even while the mouse is in a panel's view, because this asks View
    // and not Pointed.
    for (const int state : {1, 0})
      View()->GetSupport()->UserKey(code, state);
  });
}

// Commands

void VEXDriver::Start(VEXCommand* command) {
  Act([&] { _frame.UserStart(command); });
}

void VEXDriver::Start(const char* header) {
  Act([&] { _frame.UserPress(header); });
}

void VEXDriver::Escape() {
  Act([&] { _frame.UserCancel(); });
}

void VEXDriver::Undo(int steps) {
  // Each step is an Act of its own. If 3 are asked for and only 2 can be undone, those 2 stay
  // undone when the third is refused.
  for (int i = 0; i < steps; ++i)
    if (!Act([] { return VEXDiaNoEngine::GetNoEngine()->UserUndo(); }))
      Refuse("There is nothing to undo.");
}

void VEXDriver::Redo(int steps) {
  // As with Undo, steps already redone stay so after a refusal, and a count of 0 or less does
  // nothing.
  for (int i = 0; i < steps; ++i)
    if (!Act([] { return VEXDiaNoEngine::GetNoEngine()->UserRedo(); }))
      Refuse("There is nothing to redo.");
}
