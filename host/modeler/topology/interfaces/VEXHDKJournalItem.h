#pragma once

#include "VEXHDKJournal.h"
