/*
 * Gathers surface parameters as two-dimensional points and turns them into a curve on that surface
 * by interpolation, as control points or by fitting. SetParam has to come before each Run, since a
 * run resets the points when it is done. The interpolation and the fitted curve are kept between
 * runs so that the next one can use them again.
 */
#include "VEXKyCrvOnSurfOper.h"

#include "VEXXHContext.h"

void VEXKyCrvOnSurfOper::SetParam(VEXSurParam params[], int count, int) {
  if (!params)
    return;
  _points.emplace(2, count, VEXMathVector(0, 0, 0), VEXMathVector(0, 0, 0));
  for (int i = 0; i < count; ++i)
    _points->AddPoint(std::array{params[i].GetU(), params[i].GetV()}.data());
}

void VEXKyCrvOnSurfOper::Run() {
  const int number = _points ? _points->GetNumberOfPoints() : 0;
  if (!_surface || number == 0)
    return;
  if (number == 1)
    return CleanOp();
  if (_mode == 2)
    _result = Interpolate();
  else if (_mode == 3)
    _result = TakeAsControlPoints();
  else if (_mode == 1)
    _result = Fit();
  _points->Reset();
}

VEXPCurve* VEXKyCrvOnSurfOper::Interpolate() {
  if (!_interpolation) {
    _interpolation.reset(VEXPGMCreateInterpolPtToPNurbs(_surface->GetContainer(), &*_points, 0, 1, 2, _surface, 0));
  } else {
    _interpolation->SetPoints(&*_points, 0, 1, 2, _surface);
    _interpolation->Run();
  }
  return _interpolation->GetCurve();
}

VEXPCurve* VEXKyCrvOnSurfOper::TakeAsControlPoints() const {
  // A single arc through n control points has degree n - 1, so 4 points make a cubic; 20 points
  // are held to degree 15, which takes 16 of them.
  const int degree = std::min(_points->GetNumberOfPoints() - 1, 15);
  const std::vector<double> weights(static_cast<std::size_t>(degree) + 1, 1.0);
  return _surface->GetContainer()->CreatePNurbs(VEXKnotVector(degree, 0, 1, 0.0, 1.0, 0), 0, _points->GetCoord(),
                                                weights.data(), _surface, 1);
}

VEXPCurve* VEXKyCrvOnSurfOper::Fit() {
  _fitting.reset(CreateFitting(*_points, 0.01, 1));
  const int number = _points->GetNumberOfPoints();
  _fitting->SetOption(2);
  _fitting->SetNumberOfPoints(number);
  _fitting->SetPoints(1, *_points);
  _fitting->SetSurface(_surface);
  // The degree stays below the number of points: 3 points with degree 3 asked for give 2. Two
  // points still get 2.
  _fitting->SetDegree(number == 2 ? 2 : std::min(_degree, number - 1));
  _fitting->SetLastOption();
  const bool isDone = VEXXHContext::Run([&] {
    _fitting->Run();
    const std::unique_ptr<VEXFrFNurbsMultiForm> form(_fitting->GetNurbs());
    // While the earlier curve is still in a container it is given the new shape in place;
    // otherwise a new one is made.
    if (_fitted && _fitted->GetContainer())
      form->SetGlobalNurbsCurve(_fitted, 1);
    else
      _fitted = _surface->GetContainer()->CreatePNurbs(form.get(), _surface);
  });
  return isDone ? static_cast<VEXPNurbs*>(_fitted) : nullptr;
}

void VEXKyCrvOnSurfOper::CleanOp() {
  _result = nullptr;
  _fitted = nullptr;
  _points.reset();
  _interpolation.reset();
  _fitting.reset();
}
