#pragma once

/// Reads the number with which a text begins, in any language: one comma between digits is the decimal mark. Answers
/// where it ends; null, and the number untouched, for what is none or isn't finite.
const char* VEXReadNumber(const char* text, double& number);
