// CartelRowLook.h: what rows of cartels and of their members have in common.
#pragma once

class UIBorder;

/// Every other row has the alternative colour.
void ColourCartelRow(UIBorder& background, bool useAlternative);
