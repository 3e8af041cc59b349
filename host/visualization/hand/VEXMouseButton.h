#pragma once

/// Whether somebody holds the button down in a view, as during a drag.
bool VEXIsMouseButtonDown();
