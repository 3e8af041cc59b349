/*
 * Gives the tests of interactive components a common stage: a driver for mouse, menus and panels,
 * a witness that records notifications, and makers of flat curves and surfaces. The view is fixed
 * so that places in the model convert to pixels by a simple rule. Tests find a tag through its
 * place in the model, act on it through the driver, and read the drawn texts again.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "VEXDriver.h"
#include "VEXNurbs.h"
#include "VEXPqxSettings.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

/// Ends a component as its owners do.
struct EndComponent {
  template <class Component> void operator()(Component* ended) const {
    // Dependencies are cut while the component is still whole; its destruction is then requested
    // instead of being done by delete.
    ended->CleanDependencies();
    ended->RequestDelayedDestruction();
  }
};
// In a reset the new component is built before the former one is ended, so both exist for a
// moment.
template <class Component> using Ended = std::unique_ptr<Component, EndComponent>;

/// A person looks straight down on flat shapes between (0, 0) and (100, 100), and on the tags beside them.
class ShapesInView : public testing::Test {
protected:
  ShapesInView() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    // Half a unit per pixel, so one unit takes two pixels.
    hand.Scale(0.5);
    hand.Centre({50, 50, 0});
  }
  // Settings are global and would reach the next test. Members of derived fixtures are gone by
  // now, so their components end before the reset.
  ~ShapesInView() override { VEXPqxSettings::Reset(); }

  VEXNurbsSurface* Sheet(const VEXKnotVector& u, const VEXKnotVector& v) {
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < u.GetNumberOfVertices(); ++i)
      for (int j = 0; j < v.GetNumberOfVertices(); ++j)
        grid(i, j) = {100 * u.ParameterAssociatedToVertexRank(i + 1), 100 * v.ParameterAssociatedToVertexRank(j + 1),
                      0};
    return hand.Factory()->CreateNurbsSurface(u, v, 0, grid, nullptr);
  }
  VEXNurbsCurve* Curve(const VEXKnotVector& knots) {
    VEXMathSetOfPoints points(knots.GetNumberOfVertices());
    for (int i = 0; i < knots.GetNumberOfVertices(); ++i)
      points.SetPoint(i, {100 * knots.ParameterAssociatedToVertexRank(i + 1), 0, 0});
    return hand.Factory()->CreateNurbsCurve(knots, 0, points, nullptr);
  }
  std::vector<VEXDrawnItem> Writings() const {
    std::vector<VEXDrawnItem> writings;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        writings.push_back(item);
    return writings;
  }
  std::vector<std::string> Texts() const {
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : Writings())
      texts.push_back(item.text.ConvertToChar());
    return texts;
  }
  /// Where the tag stands that belongs to a point.
  VEXSpot Tag(double x, double y) const {
    // Pixels grow downwards, so y is turned round: (100, 0) stands at (500, 400).
    const VEXMathPoint2Df point(static_cast<float>(300 + 2 * x), static_cast<float>(400 - 2 * y));
    const auto distance = [&](const VEXDrawnItem& item) {
      return std::hypot(item.pixels[0].x - point.x, item.pixels[0].y - point.y);
    };
    const std::vector<VEXDrawnItem> all = Writings();
    const auto nearest = std::ranges::min_element(all, {}, distance);
    if (nearest == all.end())
      throw std::runtime_error("There is no tag.");
    return {nearest->pixels[0].x, nearest->pixels[0].y};
  }
  std::vector<std::string> MenuAt(const VEXSpot& tag) {
    hand.RightClick(tag);
    std::vector<std::string> titles;
    for (const VEXDlgMenuItem* item : hand.Menu())
      titles.push_back(item->GetTitle().ConvertToChar());
    return titles;
  }
  void Choose(const VEXSpot& tag, const char* item) {
    hand.RightClick(tag);
    hand.Choose(item);
  }

  // Declared before the driver and therefore destroyed after it.
  VEXWitness ear;
  VEXDriver hand;
};
