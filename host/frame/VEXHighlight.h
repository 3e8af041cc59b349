#pragma once

class VEXPathElement;

/// The rep of the leaf, or of a sub-element only its own primitive, if it is shown by now.
void VEXHighlight(const VEXPathElement&, int on);
