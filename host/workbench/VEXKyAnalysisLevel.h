#pragma once

/// How far an analysis goes. Each analysis numbers its further levels itself.
enum VEXKyAnalysisLevel : int { VEXKyBasicAnalysis = 0 };
