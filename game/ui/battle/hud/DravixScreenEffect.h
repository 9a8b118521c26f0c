/// The HUD's full-screen effects: round banners, the wipe between rounds, the total damage counter, the skill cut-in, victory
/// and defeat, and a fade to white. All run on game time. Template: Battle/Hud/ScreenEffect.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"

#include <functional>

class DravixScreenEffect : public Component
{
	FIELDS(DravixScreenEffect, kSkill_FaceEffect, kFaceTex, kRoundStartAnim, kRoundLabel, kRoundStartSingleAnim, kNextRoundEffArr,
		kWhiteTex, kTotalDmgAnimRoot, kTotalDmgTop, kTotalDmgBt, kWinAnim, kLoseAnim, kRevengeAnim)

public:
	/// Gives the banner's length in seconds.
	float ShowRoundStartEffect(int round, bool isSingleRound);
	/// Gives how long the caller is to wait, which is less than the wipe takes.
	float ShowNextRoundEffect(int playIdx);
	/// Adds to the counter, which starts from 0 after HideTotalDmg. It lies in the lower right corner, or above what is there.
	void ShowTotalDmg(int damage, bool isCornerTaken);
	void HideTotalDmg();
	/// Also while it leaves.
	bool IsTotalShown() const { return kTotalDmgAnimRoot->Owner().IsActiveSelf(); }
	void ShowFaceEffect(std::string_view fileName);
	/// Ends with the animation.
	Task ShowGameEndAnim(bool isWin);
	/// The screen stays white.
	void ShowWhiteScreen(float delay, float duration, std::function<void()> callBack);

private:
	void SetTotalText(int value);
	Task CountUp();
	Task HideTotalObj();
	Task FadeToWhite(float delay, float duration, std::function<void()> callBack);

	Object* kSkill_FaceEffect = nullptr;
	Picture* kFaceTex = nullptr;
	ClipPlayer *kRoundStartAnim = nullptr, *kRoundStartSingleAnim = nullptr, *kTotalDmgAnimRoot = nullptr;
	ClipPlayer *kWinAnim = nullptr, *kLoseAnim = nullptr, *kRevengeAnim = nullptr;
	std::vector<ClipPlayer*> kNextRoundEffArr;
	Widget* kWhiteTex = nullptr;
	Label *kRoundLabel = nullptr, *kTotalDmgTop = nullptr, *kTotalDmgBt = nullptr;
	int _totalDamage = 0;
	int _totalText = 0;
	bool _isTotalShown = false;
	TaskSlot _totalCr; // the count-up, or the wait for the counter's exit
	TaskSlot _banner;
	TaskSlot _white;
};
