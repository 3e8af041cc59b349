#pragma once

/// What is picked: something like a point, which curves carry, or like a curve, which surfaces carry.
enum VEXElemAndSuppAcquType : unsigned { VEXPointOnCurves = 0, VEXCurveOnSurfaces = 1 };

/// One of the options of agents for an element and its support: a sole one is offered too, and another can be picked.
constexpr unsigned VEXKyOffersAnotherSupport = 8;
