#pragma once

class VEXPathElement;

/// Whether a path leads anywhere: what was picked a while ago may have been removed since.
bool VEXKyIsStillThere(VEXPathElement*);
