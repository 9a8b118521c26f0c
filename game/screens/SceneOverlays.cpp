/*
 * Runs the cover of a scene change, the sweep within a summoning, the ring of a long press and the
 * buttons over a cut scene. The cover has pictures only after Init has loaded them; each Show
 * draws some, picks a tip that fits them and gives them to the widgets, all by way of the end of
 * _loadingTexList. Cover and sweep return the length of their animation, so a caller can wait for
 * it.
 */
#include "game/screens/SceneOverlays.h"

#include "game/base/UISounds.h"
#include "game/rules/UnLock.h"
#include "game/screens/UIEffects.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

#include <algorithm>

static constexpr int kCoverSound = 78;

// The cover of a scene change ----------------------------------------------------------------------------------------

Task UISceneChangeUnit::Init()
{
	_loadingTexList.clear();
	// A copy of its own: names[i] is read after the wait and must still match the textures by
	// index.
	const std::vector<std::string> names = GameInfo::Instance().GameConfig.LoadingImageList;
	std::vector<TaskOf<TexturePtr>> loads;
	for (const std::string& name : names)
		loads.push_back(ResourceMgr::Instance().LoadAssetAsync<Texture>("Icon/Loading/" + name + ".png", eResourceLoadType::Any));
	const std::vector<TexturePtr> textures = co_await All(std::move(loads));
	// A picture that did not load is left out, so the list may be shorter than the configured one,
	// or empty.
	for (size_t i = 0; i < textures.size(); i++)
		if (textures[i])
			_loadingTexList.push_back({ names[i], textures[i] });
}

float UISceneChangeUnit::Show(eBattleType battleType)
{
	_hide.Cancel();
	UISounds::Instance().PlayUISnd(kCoverSound);
	for (Object* decoration : kLoadingEff)
		decoration->SetLocalEuler({ 0, 0, GameInfo::Instance().GetTransitionRot() });
	// The order matters: ShowTip chooses by the pictures just drawn and may reorder them, and
	// ShowPictures puts the result into the widgets.
	DrawPictures();
	ShowTip(battleType);
	ShowPictures();
	SetActive(true);
	Anim().Play("IN_LoadingPopup_New");
	return Anim().Length("IN_LoadingPopup_New");
}

/// Each picture at most once; places stay empty when there are not enough. Whoever was seen goes to the end of the list, and
/// only its first half is drawn from, so no picture comes again soon.
void UISceneChangeUnit::DrawPictures()
{
	const auto count = static_cast<int>(_loadingTexList.size());
	for (size_t i = 0; i < Drawn().size(); i++)
	{
		// With eight pictures the index is 0 to 3; with one, max keeps the range at 0 to 0. The
		// rotate moves the drawn one to the end and those behind it one place forward, so this
		// show's pictures gather where Drawn reads them.
		const auto drawn = _loadingTexList.begin() + GameInfo::Instance().Random.IntInclusive(0, std::max(count / 2, 1) - 1);
		std::rotate(drawn, drawn + 1, _loadingTexList.end());
	}
}

std::span<UISceneChangeUnit::Photo> UISceneChangeUnit::Drawn()
{
	return std::span(_loadingTexList).last(std::min(_loadingTexList.size(), kLoadingUnitTexs.size()));
}

void UISceneChangeUnit::ShowPictures()
{
	const std::span<Photo> photos = Drawn();
	for (size_t i = 0; i < kLoadingUnitTexs.size(); i++)
	{
		kLoadingUnitTexs[i]->Owner().SetActive(i < photos.size());
		if (i < photos.size())
			kLoadingUnitTexs[i]->SetTexture(photos[i].texture);
	}
}

/// The icon of the figure after whom a tip is named. It contains the name of her picture.
static std::string_view SubjectOf(const GameInfo& info, const LoadingToolTipRow& tip)
{
	// A tip whose name is no unit's gets an empty subject and fits any set of pictures.
	const UnitRow* unit = info.GameTable->FindUnit([&tip](const UnitRow& row) { return row.Name == tip.Name; });
	return unit ? unit->Icon.View() : "";
}

void UISceneChangeUnit::ShowTip(eBattleType battleType)
{
	const GameInfo& info = GameInfo::Instance();
	const std::span<Photo> photos = Drawn();
	const auto tipsFor = [&](eBattleType type) {
		return info.GameClientTable->FindAllLoadingToolTip([&](const LoadingToolTipRow& row) {
			const std::string_view subject = SubjectOf(info, row);
			return row.Type == type && IsCheckUnLock(info, row.UnLockType, row.UnLockValue) &&
				(subject.empty() || std::ranges::any_of(photos, [&](const Photo& photo) { return photo.Shows(subject); }));
		});
	};
	std::vector<const LoadingToolTipRow*> tips = tipsFor(battleType);
	// With no tip for this battle, those whose type has the value 0 are tried under the same
	// conditions.
	if (tips.empty())
		tips = tipsFor({});

	kLoadingTitleLabel->Owner().SetActive(!tips.empty());
	kLoadingDescLabel->Owner().SetActive(!tips.empty());
	if (tips.empty())
		return;
	const auto wasShown = [this](const LoadingToolTipRow* row) { return std::ranges::count(_shownTips, row->Desc) > 0; };
	// When every candidate has been seen, the memory is cleared but for its newest entry, so that
	// a tip does not come twice running: after A, B and C, only A and B may follow. A single
	// candidate has no alternative, so everything is forgotten and it may repeat.
	if (std::ranges::all_of(tips, wasShown))
		_shownTips.erase(_shownTips.begin(), _shownTips.end() - (tips.size() > 1 ? 1 : 0));
	std::erase_if(tips, wasShown);
	const LoadingToolTipRow& tip = *tips[static_cast<size_t>(info.Random.IntInclusive(0, static_cast<int>(tips.size()) - 1))];
	_shownTips.emplace_back(tip.Desc);
	const std::string_view subject = SubjectOf(info, tip);
	// photos is a view into _loadingTexList, so this reorders the list itself; the others keep
	// their order.
	std::ranges::stable_partition(photos, [&](const Photo& photo) { return !photo.Shows(subject); }); // the last is in the middle
	kLoadingTitleLabel->SetKey(tip.Name);
	kLoadingDescLabel->SetKey(tip.Desc);
}

Task UISceneChangeUnit::DelayHide()
{
	UISounds::Instance().PlayUISnd(kCoverSound);
	Anim().Play("OUT_LoadingPopup_New");
	co_await Until([this] { return !Anim().IsPlaying(); });
	SetActive(false);
}

// Between two parts of a summoning -----------------------------------------------------------------------------------

Object& UITransitionUnit::SweepOf(eTransitionType type) const
{
	switch (type)
	{
	case eTransitionType::CHANGE:
		return *kChangePar;
	case eTransitionType::OUT_EPIC:
		return *kEpicOutPar;
	case eTransitionType::OUT_LEGEND:
		return *kLegendOutPar;
	// Plain OUT and any unlisted value end at kOutPar below.
	case eTransitionType::OUT:
		break;
	}
	return *kOutPar;
}

float UITransitionUnit::Show(eTransitionType type)
{
	// A sweep from an earlier Show must not stay on beside the new one.
	for (Object* sweep : { kOutPar, kChangePar, kEpicOutPar, kLegendOutPar })
		sweep->SetActive(false);
	Object& sweep = SweepOf(type);
	sweep.SetLocalEuler({ 0, 0, GameInfo::Instance().GetTransitionRot() });
	SetActive(true);
	const float seconds = TweenerPlay(sweep);
	_hide.Start(HideAfter(seconds));
	return seconds;
}

Task UITransitionUnit::HideAfter(float seconds)
{
	co_await Seconds(seconds);
	SetActive(false);
}

void UITransitionUnit::Hide()
{
	_hide.Cancel();
	SetActive(false);
}

// The ring of a long press -------------------------------------------------------------------------------------------

void UITouchHoldUnit::Play(Object& target, std::function<void()> callback)
{
	_callback = std::move(callback);
	kUnitObj->SetPosition(target.Position());
	SetActive(true);
	_filling.Start(PlayAnim());
}

Task UITouchHoldUnit::PlayAnim()
{
	for (float elapsed = 0; elapsed < kDuration;)
	{
		co_await NextFrame();
		elapsed += GetWorld().RealFrameTime(); // rows are held on the pause screen too
		kHoldTex->SetFillAmount(elapsed / kDuration);
	}
	// Taken out first because Reset clears _callback, and called last, so the callback finds the
	// ring already put away.
	const std::function<void()> callback = std::move(_callback);
	Reset();
	if (callback)
		callback();
}

void UITouchHoldUnit::Stop()
{
	// Stopping early drops the callback: Reset clears it uncalled.
	_filling.Cancel();
	Reset();
}

void UITouchHoldUnit::Reset()
{
	_callback = nullptr;
	kHoldTex->SetFillAmount(0);
	SetActive(false);
}

// Cut scenes ---------------------------------------------------------------------------------------------------------

void UIDirectorCommonUnit::Show(eDirectorButtonType type)
{
	using enum eDirectorButtonType;
	const bool isTap = type == TAPTONEXT || type == SKIP_TAPTONEXT;
	HideCaption();
	// Also gives the skip button its plain text back, in case the last use offered to skip all.
	OfferSkipAll(false);
	kSkipBtn->SetActive(type == SKIP || type == SKIP_TAPTONEXT);
	kConfirmBtn->SetActive(type == CONFIRM);
	kTapToNextBtn->SetActive(isTap);
	kTapToNext->SetActive(isTap);
	SetActive(true);
}

void UIDirectorCommonUnit::OfferSkipAll(bool isOffered)
{
	kSkipAllBtn->SetActive(isOffered);
	// Only the words change; the button calls onSkip in both cases.
	kSkipBtn->FindInTree<Label>(true)->SetKey(isOffered ? "UI_SkipToNext" : "UI_Skip");
}

void UIDirectorCommonUnit::ShowCaption(const std::string& captionKey)
{
	kCaptionLabel->SetKey(captionKey);
	kCaptionLabel->Owner().SetActive(true);
}

void UIDirectorCommonUnit::OnClick_SkipBtn()
{
	// Calling an empty std::function throws, so a button without a handler does nothing instead.
	if (onSkip)
		onSkip();
}

void UIDirectorCommonUnit::OnClick_SkipAllBtn()
{
	if (onSkipAll)
		onSkipAll();
}
