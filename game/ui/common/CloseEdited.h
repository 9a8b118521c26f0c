#pragma once

class FComponent;

/// For a form's CloseUI: asks first if the player's edits would be lost.
void CloseEdited(FComponent& form, bool isEdited);
