/// The sound of one button or toggle, or one that is heard whenever its object appears or goes. Whatever can be clicked has
/// the usual click without it; a number of 0 keeps it quiet.
#pragma once

#include "engine/scene/Class.h"
#include "engine/scene/Object.h"

enum class eSOUNDTRIGGER
{
	OnClick,
	OnEnable,
	OnDisable,
};
ENUM_NAMES(eSOUNDTRIGGER, OnClick, OnEnable, OnDisable)

class FSound : public Component
{
public:
	FIELDS(FSound, kTrigger, kKey)

	eSOUNDTRIGGER kTrigger = eSOUNDTRIGGER::OnClick;
	int kKey = kUsualClick; // in the sound table

	static constexpr int kUsualClick = 1;
	static constexpr int kToggleClick = 42;
	/// For every click on the screen.
	static void PlayClickOn(const Object& clicked);

private:
	void OnActivated() override { PlayAt(eSOUNDTRIGGER::OnEnable); }
	void OnDeactivated() override { PlayAt(eSOUNDTRIGGER::OnDisable); }
	void PlayAt(eSOUNDTRIGGER trigger) const;
};
