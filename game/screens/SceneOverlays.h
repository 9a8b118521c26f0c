/// Overlays that are downloaded with the content: the cover while scenes change, the sweep between the parts of a
/// summoning, the ring of a long press, and the buttons of cut scenes.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/ScreenEnums.h"
#include "schema/StageEnums.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

/// Covers the change from one scene to the next with pictures and a hint for what comes.
class UISceneChangeUnit : public FUnit
{
	FIELDS(UISceneChangeUnit, kLoadingEff, kLoadingUnitTexs, kLoadingTitleLabel, kLoadingDescLabel)

public:
	/// Loads the pictures.
	Task Init();
	/// Gives the seconds until it covers everything.
	float Show(eBattleType battleType);
	void Hide() { _hide.Start(DelayHide()); }

private:
	struct Photo
	{
		std::string name;
		TexturePtr texture;
		bool Shows(std::string_view icon) const { return icon.find(name) != std::string_view::npos; }
	};

	Task DelayHide();
	void DrawPictures();
	/// Those for this time.
	std::span<Photo> Drawn();
	/// One about a figure comes only with her picture.
	void ShowTip(eBattleType battleType);
	void ShowPictures();
	ClipPlayer& Anim() const { return *Owner().Find<ClipPlayer>(); }

	std::vector<Object*> kLoadingEff; // turned by another angle each time
	std::vector<Picture*> kLoadingUnitTexs;
	Label* kLoadingTitleLabel = nullptr;
	Label* kLoadingDescLabel = nullptr;
	std::vector<Photo> _loadingTexList;  // those that were seen last at the end
	std::vector<std::string> _shownTips; // the last one at the end; they come again when all have been seen
	TaskSlot _hide;
};

/// Sweeps over the screen between two parts of a summoning. The richer what comes, the more splendid.
class UITransitionUnit : public FUnit
{
	FIELDS(UITransitionUnit, kOutPar, kChangePar, kEpicOutPar, kLegendOutPar)

public:
	/// Gives its seconds. After half of them it covers everything: the time to change what is below.
	float Show(eTransitionType type);
	void Hide();

private:
	Object& SweepOf(eTransitionType type) const;
	Task HideAfter(float seconds);

	Object* kOutPar = nullptr; // each moves by its own tweens
	Object* kChangePar = nullptr;
	Object* kEpicOutPar = nullptr;
	Object* kLegendOutPar = nullptr;
	TaskSlot _hide;
};

/// Fills while the player keeps pressing something. What a long press does happens once it is full.
class UITouchHoldUnit : public FUnit
{
	FIELDS(UITouchHoldUnit, kUnitObj, kHoldTex)

public:
	void Play(Object& target, std::function<void()> callback);
	void Stop();

private:
	Task PlayAnim();
	void Reset();

	static constexpr float kDuration = 0.25f;
	Object* kUnitObj = nullptr;
	ImageWidget* kHoldTex = nullptr;
	std::function<void()> _callback;
	TaskSlot _filling;
};

/// Buttons over a cut scene, and its captions.
class UIDirectorCommonUnit : public FUnit
{
	FIELDS(UIDirectorCommonUnit, kSkipBtn, kSkipAllBtn, kConfirmBtn, kTapToNextBtn, kTapToNext, kCaptionLabel)
	OPERATIONS(UIDirectorCommonUnit, OnClick_SkipBtn, OnClick_SkipAllBtn, OnClick_ConfirmBtn, OnClick_TapToNextBtn)

public:
	void Show(eDirectorButtonType type);
	/// Below the skip button, which then leads only to the next stop, until the next Show.
	void OfferSkipAll(bool isOffered);
	void ShowCaption(const std::string& captionKey);
	void HideCaption() { kCaptionLabel->Owner().SetActive(false); }
	/// What all its buttons do: the cut scene that runs goes on to its next part or its end.
	std::function<void()> onSkip;
	std::function<void()> onSkipAll;

private:
	void OnClick_SkipBtn();
	void OnClick_SkipAllBtn();
	void OnClick_ConfirmBtn() { OnClick_SkipBtn(); }
	void OnClick_TapToNextBtn() { OnClick_SkipBtn(); }

	Object* kSkipBtn = nullptr;
	Object* kSkipAllBtn = nullptr;
	Object* kConfirmBtn = nullptr;
	Object* kTapToNextBtn = nullptr;
	Object* kTapToNext = nullptr;
	Label* kCaptionLabel = nullptr;
};
