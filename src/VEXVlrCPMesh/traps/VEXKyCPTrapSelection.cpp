/*
 * Keeps one rectangle and a list of meshes for all who share the object. The indicator in the
 * current view reports each drag: BeginManipulate sets the first corner and reads Control and the
 * part's placement, Manipulate draws the rectangle anew and tests every mesh against it, and
 * EndManipulate stops the trap command, if one runs. Each step also dispatches an event, at which
 * owners can register their meshes or fetch what was caught. A mesh must be registered with its
 * points before its initial selection can be set or its result asked for.
 */
#include "VEXKyCPTrapSelection.h"

#include "VEXCompanion.h"
#include "VEXFrmLayout.h"
#include "VEXKy3DIndicator.h"
#include "VEXKyScreen.h"
#include "VEXMouseEvent.h"

namespace {

// Holds no reference: the last release destroys the object, and CleanUp then clears this pointer.
VEXKyCPTrapSelection* instance = nullptr;

bool IsControlHeld(VEXCommand& from, VEXNotification* notification) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(&from, notification);
  return mouse && mouse->GetModifier() & VEXControl;
}

/// In: what was caught. Out: the initial points that were not, then what was caught and not among them.
void Toggle(const VEXKyCPTrapSelectionData& mesh, VEXRawCollint& rows, VEXRawCollint& columns) {
  // 0 is not caught, 1 caught, 2 caught and selected at the start. If (0, 0) and (0, 1) were
  // selected and (0, 1) and (0, 2) are caught, (0, 1) becomes 2 and drops out, which leaves (0, 0)
  // and (0, 2).
  VEXMathGrid<char> isCaught(mesh.GetGrid().GetNbRows(), mesh.GetGrid().GetNbColumns());
  for (int k = 1; k <= rows.Size(); ++k)
    isCaught(rows[k], columns[k]) = 1;
  VEXRawCollint initialRows, initialColumns, toggledRows, toggledColumns;
  mesh.GetInitialSelection(initialRows, initialColumns);
  const auto append = [&](int row, int column) {
    toggledRows.Append(row);
    toggledColumns.Append(column);
  };
  for (int k = 1; k <= initialRows.Size(); ++k) {
    const int row = initialRows[k], column = initialColumns[k];
    // The initial selection is stored unchecked against the grid. Points outside it can't be
    // caught, so they stay selected and aren't looked up.
    const bool isIn = row >= 0 && row < isCaught.GetNbRows() && column >= 0 && column < isCaught.GetNbColumns();
    if (isIn && isCaught(row, column))
      isCaught(row, column) = 2;
    else
      append(row, column);
  }
  for (int k = 1; k <= rows.Size(); ++k)
    if (isCaught(rows[k], columns[k]) == 1)
      append(rows[k], columns[k]);
  rows = toggledRows;
  columns = toggledColumns;
}

} // namespace

VEXKyCPTrapSelection* VEXKyCPTrapSelection::GetInstance() {
  if (instance)
    instance->AddRef();
  else
    instance = new VEXKyCPTrapSelection;
  return instance;
}

VEXKyCPTrapSelection::VEXKyCPTrapSelection() {
  CreateIndicator();
  VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  for (const char* event : {VEXFrmLayout::WINDOW_ACTIVATED, VEXFrmLayout::VIEWPOINT_CHANGED})
    AddCallback(layout, event, &VEXKyCPTrapSelection::ViewChanged);
  for (const char* name : {"TrapSelect", "TrapSelectIntersect"}) {
    VEXCommandHeader* header = VEXCommandHeader::Find(name);
    AddCallback(header, VEXCommandHeader::COMMAND_STARTED, &VEXKyCPTrapSelection::TrapStarted, header);
    AddCallback(header, VEXCommandHeader::COMMAND_CANCELLED, &VEXKyCPTrapSelection::TrapCancelled, header);
  }
}

VEXKyCPTrapSelection::~VEXKyCPTrapSelection() { CleanUp(); }

void VEXKyCPTrapSelection::CleanUp() {
  // After an explicit CleanUp, GetInstance may already have made another object, which the
  // destructor of this one must not forget.
  if (instance == this)
    instance = nullptr;
  auto* onGeometry = dynamic_cast<VEXCheckHeader*>(VEXCommandHeader::Find("TrapSelectionOnGeometry"));
  if (_header && onGeometry)
    onGeometry->SetState(0);
  EndSubscriptions();
  _header = nullptr;
  _mode = 0;
  RemoveIndicator();
  _meshes.clear();
  _trap.Reset();
}

// The view

void VEXKyCPTrapSelection::CreateIndicator() {
  // The old indicator ends before the viewer is asked, because the one found then is the one to be
  // restored later. _mode outlasts the change, so a running trap command goes on in the new view.
  RemoveIndicator();
  VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (!viewer || !viewer->GetMain3DViewpoint())
    return;
  _indicator = new VEXKy3DIndicator(this, "CPTrapIndicator", viewer->GetMain3DViewpoint());
  _indicator->SetMultiSelectionBehavior(1);
  int mode = 0;
  VEXIndicator* previous = viewer->GetIndicator(mode);
  _indicator->SetPreviousIndicator(previous, mode);
  viewer->SetIndicator(_indicator, _mode);
}

void VEXKyCPTrapSelection::RemoveIndicator() {
  if (!_indicator)
    return;
  // The indicator may outlive this call, so it must first lose its pointer to this object.
  _indicator->SetListener(nullptr);
  _indicator->Destroy();
  _indicator = nullptr;
}

void VEXKyCPTrapSelection::SetMode(int mode) {
  // Recorded even without an indicator, for the next CreateIndicator.
  _mode = mode;
  if (VEXVizViewer* viewer = _indicator ? _indicator->GetViewpoint()->GetViewer() : nullptr)
    viewer->SetIndicator(_indicator, _mode);
}

void VEXKyCPTrapSelection::TrapStarted(const char*, void*, VEXNotification*, void* header, int) {
  _header = static_cast<VEXCommandHeader*>(header);
  SetMode(1);
}

void VEXKyCPTrapSelection::TrapCancelled(const char*, void*, VEXNotification*, void* header, int) {
  // When one trap command replaces the other, the cancel of the first may come after the start of
  // the second and must not end its mode.
  if (_header && _header != static_cast<VEXCommandHeader*>(header))
    return;
  _header = nullptr;
  SetMode(0);
}

// The drag

void VEXKyCPTrapSelection::BeginManipulate(VEXKy3DIndicator* indicator, VEXNotification* notification) {
  // Control and the placement are read once, so the whole drag is judged alike even if the key is
  // let go.
  _isToggling = IsControlHeld(*indicator, notification);
  _part = VEXKyPartPlacement::GetCurrent();
  _trap.Reset();
  Screen screen;
  DrawTrap(indicator, notification, screen);
  DispatchCallbacks(GetBeginManipulateEvent(), notification, this);
}

void VEXKyCPTrapSelection::Manipulate(VEXKy3DIndicator* indicator, VEXNotification* notification) {
  Screen screen;
  // The meshes are tested before the event goes out, so that its listeners can ask for the new
  // result. If no rectangle could be drawn, the former result stands.
  if (DrawTrap(indicator, notification, screen))
    for (const VEXVar<VEXKyCPTrapSelectionData>& mesh : _meshes)
      Catch(*mesh, screen);
  DispatchCallbacks(GetManipulateEvent(), notification, this);
}

void VEXKyCPTrapSelection::EndManipulate(VEXKy3DIndicator*, VEXNotification* notification) {
  DispatchCallbacks(GetEndManipulateEvent(), notification, this);
  // Held locally, since stopping the command can lead to TrapCancelled, which clears _header.
  if (const VEXVar<VEXCommandHeader> header = _header; header)
    header->StopCommand(); // one rectangle for each command
}

/// From where the drag began to the mouse, along the sides of the screen. All in the part.
bool VEXKyCPTrapSelection::DrawTrap(VEXKy3DIndicator* indicator, VEXNotification* notification, Screen& screen) {
  VEXKyScreen view;
  view.plane.SetOrigin(VEXMathPoint(view.viewpoint.GetTarget())); // never behind the eye
  VEXMathPoint mouse;
  if (view.width <= 0 || FAILED(GetMousePosition(indicator, notification, view.plane, mouse)))
    return false;
  screen.plane = _part.ToPart(view.plane);
  if (view.viewpoint.GetProjectionType() == VEXConicProjection)
    screen.eye = _part.ToPart(VEXMathPoint(view.viewpoint.GetOrigin()));
  mouse = _part.ToPart(mouse);
  if (_trap.GetNumberOfPoints() == 0) {
    _trap.AddPoint(mouse);
    return true;
  }
  VEXMathPoint first;
  _trap.GetPoint(0, first);
  const VEXMathDirection right = screen.plane.GetFirstDirection();
  // The share of the diagonal along the screen's first direction. From (0, 0) to (3, 2) it is (3,
  // 0), so the corners are (0, 0), (3, 0), (3, 2) and (0, 2), and the third lies opposite the
  // first, as the test expects.
  const VEXMathVector across = right * ((mouse - first) * right);
  _trap.Resize(1);
  for (const VEXMathPoint& corner : {first + across, mouse, mouse - across})
    _trap.AddPoint(corner);
  return true;
}

/// Where the points are seen on the screen: in a perspective along the lines to the eye, and nowhere behind it.
VEXMathGridOfPoints VEXKyCPTrapSelection::GetSeen(const VEXMathGridOfPoints& grid, const Screen& screen) {
  VEXMathGridOfPoints seen = grid;
  if (!screen.eye)
    return seen;
  VEXMathVector sight = screen.plane.GetNormal();
  if ((screen.plane.GetOrigin() - *screen.eye) * sight < 0)
    sight = -sight; // the part is mirrored
  // If the eye is 10 from the plane, a point at depth 5 and 1 aside is seen 1 * 10 / 5 = 2 aside.
  const double toScreen = (screen.plane.GetOrigin() - *screen.eye) * sight;
  // So far out that no rectangle reaches it. The point still fills its place in the grid, so rows
  // and columns stay those of the mesh.
  const VEXMathPoint aside = screen.plane.EvalPoint(VEXMathInfinite, 0);
  for (int i = 0; i < seen.GetNbRows(); ++i)
    for (int j = 0; j < seen.GetNbColumns(); ++j) {
      const VEXMathVector way = seen(i, j) - *screen.eye;
      const double depth = way * sight;
      seen(i, j) = depth > 0 ? *screen.eye + way * (toScreen / depth) : aside;
    }
  return seen;
}

void VEXKyCPTrapSelection::Catch(VEXKyCPTrapSelectionData& mesh, const Screen& screen) const {
  _test->SetPlane(screen.plane);
  _test->SetTrapPoints(_trap);
  _test->SetGrid(GetSeen(mesh.GetGrid(), screen));
  if (FAILED(_test->Run()))
    return;
  VEXRawCollint rows, columns;
  _test->GetResult(rows, columns);
  // Each move starts again from the initial selection, so points that the rectangle leaves get
  // their first state back.
  if (_isToggling)
    Toggle(mesh, rows, columns);
  mesh.SetSelection(rows, columns);
}

// The meshes

VEXKyCPTrapSelectionData* VEXKyCPTrapSelection::Find(int index, const VEXBaseUnknown* object) const {
  for (const VEXVar<VEXKyCPTrapSelectionData>& mesh : _meshes)
    if (object && mesh->GetIndex() == index && object->IsEqual(mesh->GetObject()))
      return mesh;
  return nullptr;
}

HRESULT VEXKyCPTrapSelection::UpdateTrapSelection(int index, const VEXBaseUnknown* object,
                                                  const VEXMathGridOfPoints& grid) {
  // A mesh already known gets new points but keeps both its selections.
  VEXKyCPTrapSelectionData* mesh = Find(index, object);
  if (!mesh) {
    _meshes.push_back(VEXVar<VEXKyCPTrapSelectionData>::Take(mesh = new VEXKyCPTrapSelectionData));
    mesh->SetIndex(index);
    mesh->SetObject(object);
  }
  mesh->SetGrid(grid);
  return S_OK;
}

HRESULT VEXKyCPTrapSelection::UpdateTrapSelection(int index, const VEXBaseUnknown* object, const VEXRawCollint& rows,
                                                  const VEXRawCollint& columns) {
  VEXKyCPTrapSelectionData* mesh = Find(index, object);
  if (!mesh || rows.Size() != columns.Size())
    return E_FAIL;
  mesh->SetInitialSelection(rows, columns);
  return S_OK;
}

HRESULT VEXKyCPTrapSelection::GetTrapSelection(int index, const VEXBaseUnknown* object, VEXRawCollint& rows,
                                               VEXRawCollint& columns) const {
  const VEXKyCPTrapSelectionData* mesh = Find(index, object);
  // On failure, rows and columns stay as the caller passed them.
  if (!mesh)
    return E_FAIL;
  mesh->GetSelection(rows, columns);
  return S_OK;
}

void VEXKyCPTrapSelection::RemoveTrapSelection(const VEXBaseUnknown* object) {
  std::erase_if(_meshes, [object](const auto& mesh) { return object && object->IsEqual(mesh->GetObject()); });
}
