/*
 * Plays the file while active, then silences the ambience only if still its own.
 */
#include "game/services/Ambience.h"

#include "game/services/SoundManager.h"

void Ambience::OnActivated() { SoundManager::Instance().PlayAmbience(file); }

void Ambience::OnDeactivated()
{
	if (SoundManager* sounds = SoundManager::Find(); sounds != nullptr && sounds->Ambience() == file)
		sounds->PlayAmbience({});
}
