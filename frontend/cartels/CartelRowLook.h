// CartelRowLook.h: what rows of cartels and of their members have in common, and questions about them.
#pragma once

class ModalDialog_GenericConfirmation;
class UIBorder;

/// Every other row has the alternative colour.
void ColourCartelRow(UIBorder& background, bool useAlternative);

/// For the payload's onUpdate: what the player agrees to can't be undone.
void WarnByColour(ModalDialog_GenericConfirmation& question);
