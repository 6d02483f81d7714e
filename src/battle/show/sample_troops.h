// Stands in for the event scripts, which will say who fights on a map and where.
#pragma once

void PlaceSampleTroops();
