/*
 * Passes the request for a redraw on to the viewers' DrawMarked.
 */
#include "VEXInteractiveApplication.h"

#include "VEXVizViewer.h"

void VEXInteractiveApplication::UpdateDisplay() { VEXVizViewer::DrawMarked(); }
